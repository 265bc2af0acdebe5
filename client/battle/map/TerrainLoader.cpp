/*
 * Keeps one tile for each terrain model that begins in the padded view. When the view changes,
 * tiles that left it go hidden into a pool for their model, and the list of missing ones is made
 * anew. Each frame the ground is built first, and only when it has nothing left to do are tiles
 * laid from the list, taken from the pool or copied from a hidden prefab. Idle means that both are
 * finished, which the frame manager is told through level 1.
 */
#include "client/battle/map/TerrainLoader.h"

#include "client/battle/map/FrameUpdateManager.h"
#include "client/battle/map/Ground.h"
#include "client/battle/map/Scatter.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/core/loading/ResourceLoader.h"
#include "config/tables/map.h"
#include "config/tables/terrain.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/assets/Prefab.h"
#include "engine/model/DetailLevels.h"

#include <algorithm>

static constexpr int32_t PADDING = 12; // blocks around the view
static constexpr int32_t INSTANTIATE_PER_FRAME = 500;
static constexpr const char* Meadow = "Ter_caodi_01.prefab";

bool TerrainLoader::_isIdle = false;
MapSwitch TerrainLoader::ShowMiscellaneous("FEN5II_SHOW_SHOWMISCELLANEOUS", true);

void TerrainLoader::OnCreate()
{
    // The flag is shared by all loaders, so a new one must clear what the last one left.
    _isIdle = false;
}

void TerrainLoader::Start()
{
    // Without a map _ground stays empty, so Update does nothing and the loader never becomes idle.
    if (!TerrainDatabase::MapSet()) return Log::Error("The battlefield has no map");
    _ground = Owner().Add<Ground>();
    const auto camera = TerrainCamera::Instance();
    camera->OnLayerChange.Add(this, &TerrainLoader::OnLayerChange);
    ShowMiscellaneous.OnChange.Add(this, &TerrainLoader::OnShowMiscellaneous);
    // Sets the detail level before the first tile is laid, since the event tells only of later
    // changes.
    OnLayerChange(0, camera->LayerIndex());
}

void TerrainLoader::Update()
{
    if (!_ground) return;
    const auto view = TerrainCamera::Instance()->CalculateVisibleRectInBasicBlock(PADDING);
    if (view != _rect) {
        // Both steps below read _rect, and the list leaves out visible tiles, so the trimming has
        // to come before it.
        _rect = view;
        TrimInvisibleTerrains();
        UpdateTerrainsToLoad();
    }
    const bool isGroundMade = !_ground->Build(view);
    if (isGroundMade && !_terrainsToLoad.empty()) LoadTerrains();
    _isIdle = isGroundMade && _terrainsToLoad.empty();
    FrameUpdateManager::Instance().SetState(UpdaterLevel::level1, !_isIdle);
}

bool TerrainLoader::IsInView(const Place& place) const
{
    return place.first >= _rect.minCol && place.first <= _rect.maxCol && place.second >= _rect.minRow &&
           place.second <= _rect.maxRow;
}

void TerrainLoader::TrimInvisibleTerrains()
{
    std::erase_if(_visibleTerrains, [this](const auto& terrain) {
        const auto& [place, tile] = terrain;
        if (IsInView(place)) return false;
        tile.object->SetActive(false);
        // Kept by model, since a hidden tile can only stand in for another of its own kind.
        _terrainPools[tile.model].push_back(tile.object);
        return true;
    });
}

// A model belongs to its first block. The sea has none.
void TerrainLoader::UpdateTerrainsToLoad()
{
    // Places still waiting from the last view are found again below if they are in this one.
    _terrainsToLoad.clear();
    const uint8_t sea = TerrainDatabase::SeaId();
    for (int32_t row = _rect.minRow; row <= _rect.maxRow; row++)
        for (int32_t column = _rect.minCol; column <= _rect.maxCol; column++) {
            const MapCell* cell = TerrainDatabase::FindBlock(column, row);
            if (cell && cell->_gid == 0 && cell->_mid != sea && !_visibleTerrains.contains({column, row}))
                _terrainsToLoad.push_back({{column, row}, cell->_mid});
        }
    // The last are laid first: those in the middle.
    const int32_t middle = (_rect.minRow + _rect.maxRow) / 2;
    // Sorted by distance from the middle row, farthest first, because LoadTerrains takes from the
    // back: with rows 0 to 10, row 0 stands near the front and row 5 at the end. Columns don't
    // matter.
    std::ranges::stable_sort(_terrainsToLoad, std::greater(),
                             [middle](const auto& each) { return std::abs(each.first.second - middle); });
}

void TerrainLoader::LoadTerrains()
{
    _smartPerFrame = FrameUpdateManager::Instance().GetSmartPerFrameCount(_smartPerFrame, INSTANTIATE_PER_FRAME,
                                                                          ResourceLoader::IsHD() ? 100 : 10);
    const int64_t end = FrameUpdateManager::EndOfShare();
    int32_t made = 0;
    // Tiles from the pool don't raise the count, so for them only the time sets a limit. What
    // isn't reached stays in the list for the next frame.
    while (!_terrainsToLoad.empty() && made <= _smartPerFrame && Clock::DeviceTime() < end) {
        const auto [place, model] = _terrainsToLoad.back();
        // Removed before the tile is known: a model without a prefab would otherwise hold up the
        // list and keep the loader from becoming idle.
        _terrainsToLoad.pop_back();
        const Ref<Object> tile = TakeTile(model, made);
        if (!tile) continue;
        const Vector3 corner(place.first, 0, place.second);
        tile->SetPosition(corner * TerrainDatabase::BlockSide);
        tile->SetActive(true);
        // A tile from the pool may still have an older level, as OnLayerChange reaches only the
        // visible ones.
        if (const auto levels = tile->Get<DetailLevels>()) levels->Force(_lodIndex);
        _visibleTerrains[place] = {model, tile};
    }
}

Ref<Object> TerrainLoader::TakeTile(uint8_t model, int32_t& made)
{
    auto& pool = _terrainPools[model];
    if (!pool.empty()) {
        const Ref<Object> tile = pool.back();
        pool.pop_back();
        return tile;
    }
    // Counted even when there is no prefab.
    made++;
    const Ref<Object> prefab = GetPrefab(model);
    return prefab ? prefab->Copy(&Owner()) : Ref<Object>();
}

static void ShowScatter(Object& tile)
{
    for (const auto& scatter : tile.GetAllBelow<Scatter>(true))
        scatter->enabled = TerrainLoader::ShowMiscellaneous.IsOn();
}

void TerrainLoader::OnShowMiscellaneous()
{
    // Those that are there, those that are used again, and those of which more are made.
    for (size_t i = 0; i < Owner().ChildCount(); i++)
        ShowScatter(*Owner().Child(i));
}

// None for a model that the tile set doesn't know: its blocks stay bare.
Ref<Object> TerrainLoader::GetPrefab(uint8_t id)
{
    const auto known = _prefabs.find(id);
    if (known != _prefabs.end()) return known->second;
    // The empty entry is made first, so that a failure is remembered too: an unknown model is
    // logged once and not looked up again.
    Ref<Object>& prefab = _prefabs[id];
    const TerrainModel* model = TerrainDatabase::TerrainModels().Get(id);
    if (!model) {
        Log::Error("Can't find terrain model of {}", id);
        return prefab;
    }
    auto asset = ResourceLoader::GetSharedBattleAsset<Prefab>(model->__name + ".prefab");
    // A model whose own asset is missing is shown as meadow rather than left bare.
    if (!asset) asset = ResourceLoader::GetSharedBattleAsset<Prefab>(Meadow);
    if (!asset) return prefab;
    prefab = asset->Make(&Owner());
    // It is only a pattern for copies, so it stays hidden itself; LoadTerrains shows each copy
    // once it is in place.
    prefab->SetActive(false);
    // The models look south.
    prefab->SetLocalEuler({0, 180, 0});
    // Copies made later start with the current setting.
    ShowScatter(*prefab);
    return prefab;
}

void TerrainLoader::OnLayerChange(int32_t, int32_t to)
{
    // Layers 0 and 1 share the first level, layer 2 has the second, and all from 3 on the third.
    _lodIndex = std::clamp(to - 1, 0, 2);
    for (const auto& [place, tile] : _visibleTerrains)
        if (const auto levels = tile.object->Get<DetailLevels>()) levels->Force(_lodIndex);
}
