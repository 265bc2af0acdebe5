/*
 * Sorts the map's plain decorations into square regions and keeps objects just for those in or
 * near the view. Start fills the regions and makes the active decorations at once. Update notices
 * when the view covers other regions, UpdateRegions then hides what is far and queues what is
 * needed, and a few queued pieces are made each frame. Hidden objects wait in a pool by id and are
 * used again before a prefab is loaded.
 */
#include "client/battle/map/DecorationLoader.h"

#include "client/battle/camera/Zoom.h"
#include "client/battle/map/Common.h"
#include "client/battle/map/Ground.h"
#include "client/battle/map/IActiveDeco.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "config/tables/terrain.h"
#include "engine/Log.h"
#include "engine/assets/Prefab.h"

static constexpr float RegionSide = Common::DECOREGION_WIDTH_IN_BASICBLOCK * TerrainDatabase::BlockSide;
static constexpr int32_t DecorationsPerFrame = 5;
static constexpr int32_t UNLOAD_RANGE = 1; // regions around the view

static void Place(Object& object, const Vec2& place, const Vec2& direction)
{
    // Ground below 0 counts as 0, and so does a missing Ground.
    const float height = Ground::Instance() ? std::max(Ground::Instance()->HeightAt({place.x, place.y}), 0.f) : 0;
    const Vector3 position = {place.x, height, place.y};
    object.SetPosition(position);
    // The target is at the object's own height, so it turns without tilting.
    if (direction.x != 0 || direction.y != 0) object.LookAt(position + Vector3(direction.x, 0, direction.y));
}

void DecorationLoader::Start()
{
    if (!TerrainDatabase::MapSet()) return;
    const Decorations& all = TerrainDatabase::MapSet()->_decorations;
    // With regions of 512, a piece at x 1100 and y 100 goes to {2, 0}. After this loop the vectors
    // must not grow, because _decosToLoad points into them.
    for (const Decoration& each : all.decorations)
        _decoRegions[{ToInt(each.pos.x / RegionSide), ToInt(each.pos.y / RegionSide)}].push_back({each, {}});
    for (const ActiveDecoration& each : all.activeDecos) {
        const Ref<Object> object = LoadDecoFromPrefab(each.modelId);
        if (!object) continue;
        Place(*object, each.pos, each.angle);
        if (const auto active = object->Get<IActiveDeco>())
            active->InitActiveDeco(each.paramMap, {each.scale.x, each.scale.y, each.scale.z});
        else
            Log::Warning("Can't found IActiveDeco of {}", each.id);
    }
}

void DecorationLoader::Update()
{
    const auto camera = TerrainCamera::Instance();
    if (!Ground::Instance() || camera->LayerIndex() > Zoom::Middle) return;
    const auto blocks = camera->CalculateVisibleRectInBasicBlock(0);
    constexpr int32_t Region = Common::DECOREGION_WIDTH_IN_BASICBLOCK;
    const TerrainCamera::Blocks now{blocks.minCol / Region, blocks.maxCol / Region, blocks.minRow / Region,
                                    blocks.maxRow / Region};
    if (now != _view) UpdateRegions(now);
    for (int32_t made = 0; made < DecorationsPerFrame && !_decosToLoad.empty(); made++) {
        CreateDecoObject(*_decosToLoad.back());
        _decosToLoad.pop_back();
    }
}

void DecorationLoader::UpdateRegions(const TerrainCamera::Blocks& now)
{
    _view = now;
    // What was queued for the old view and not made yet is dropped; the loop below queues it again
    // if it is still in view.
    _decosToLoad.clear();
    const auto isWithin = [&](const Region& region, int32_t range) {
        return region.first >= _view.minCol - range && region.first <= _view.maxCol + range &&
               region.second >= _view.minRow - range && region.second <= _view.maxRow + range;
    };
    for (auto& [region, decos] : _decoRegions)
        for (DecorationObj& deco : decos) {
            if (!deco.object && isWithin(region, 0)) _decosToLoad.push_back(&deco);
            // Pieces are made within the view but hidden only beyond one more region, so a camera
            // going to and fro over a border doesn't swap them each time.
            if (!deco.object || isWithin(region, UNLOAD_RANGE)) continue;
            deco.object->SetActive(false);
            _decoPools[deco.decoration.id].push_back(std::exchange(deco.object, {}));
        }
}

void DecorationLoader::CreateDecoObject(DecorationObj& deco)
{
    auto& pool = _decoPools[deco.decoration.id];
    if (pool.empty()) {
        deco.object = LoadDecoFromPrefab(deco.decoration.id);
    } else {
        deco.object = pool.back();
        pool.pop_back();
    }
    // Without a prefab the piece stays empty, and a later change of regions queues it again if it
    // is in view.
    if (!deco.object) return;
    deco.object->SetActive(true);
    // A pooled object still has the scale and place of the piece it last stood for.
    deco.object->SetLocalScale(Vector3(deco.decoration.scale));
    Place(*deco.object, deco.decoration.pos, deco.decoration.angle);
}

Ref<Object> DecorationLoader::LoadDecoFromPrefab(int32_t id)
{
    const TerrainDecoration* row = Config<TTerrainDecoration>().Get(id);
    // Logged once, as the same id may be asked for many times.
    if (!row) Log::Once(LogLevel::Error, "Can't find decoration model of " + std::to_string(id));
    const auto prefab = row ? ResourceLoader::GetSharedBattleAsset<Prefab>(row->decName() + ".prefab") : nullptr;
    return prefab ? prefab->Make(&Owner()) : Ref<Object>();
}
