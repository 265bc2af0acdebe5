/*
 * Finds what lies at a place by going from logic units to a block of the map, from there to the
 * terrain model and its cell, and then to one of the cell's squares. The map and the tile set are
 * shared by all callers and change separately: ChangeMap replaces the first, LevelBattle drops the
 * second, which is read again at the next question. Pointers and references handed out here belong
 * to them and mustn't be kept beyond such a change. Questions about bridges and changed ground go
 * to the actors instead.
 */
#include "client/battle/map/TerrainDatabase.h"

#include "client/battle/map/FacilitySize.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "config/tables/battlefield.h"
#include "config/tables/building.h"
#include "config/tables/map.h"
#include "config/tables/settings.h"
#include "config/tables/terrain.h"
#include "engine/Log.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace {

constexpr int32_t Outside = 11;
constexpr int32_t BridgeType = 503;
constexpr int32_t MostSlots = 5;
// No facility is larger.
constexpr int32_t FacilityReach = 64;

std::shared_ptr<const MapDataSet> map;

struct Tiles {
    TerrainTileSet set;
    uint8_t seaId = 0;
};
std::optional<Tiles> tiles;

// Newer maps have a tile set of their own.
std::string TilesName()
{
    const Battlefield* battlefield = CurrentBattle::Row();
    const std::string newer = Config<TClientConfig>().Text("eNewTilesBytesMapName", "");
    // The setting is one text with the names of all newer maps, so the map file is looked for
    // inside it.
    const bool isNew = battlefield && !newer.empty() && newer.find(battlefield->mapFile()) != newer.npos;
    return isNew ? "tiles2.bytes" : "tiles.bytes";
}

Tiles LoadTiles()
{
    Tiles loaded;
    const auto file = ResourceLoader::LoadFromKernelBundle<TextAsset>("Map", TilesName());
    if (!file) {
        Log::Error("There is no {}", TilesName());
        // The empty set is kept like a loaded one, so the file isn't tried again before
        // LevelBattle.
        return loaded;
    }
    qvio::OctetsStream bytes({reinterpret_cast<const uint8_t*>(file->bytes.data()), file->bytes.size()});
    loaded.set.Unmarshal(bytes);
    for (const auto& [id, model] : loaded.set._tiles)
        if (model.__name == "Ter_sea") {
            loaded.seaId = model._id;
            break;
        }
    return loaded;
}

const Tiles& GetTiles()
{
    if (!tiles) tiles = LoadTiles();
    return *tiles;
}

int32_t BlockOf(float place)
{
    return ToInt(place / TerrainDatabase::BlockSide);
}

bool Covers(const Actor& facility, const Vector2D& point)
{
    // The second coordinate of a map point is z in the world, here and in the calls below.
    return facility.IsFacilitiyBuilding() &&
           FacilitySize::Of(facility.WeaponType()).Covers(facility.TransformPos(), {point.x, 0, point.y});
}

template <class Test>
bool IsCovered(const Vector2D& point, Test test)
{
    const Ref<ActorManager> actors = ActorManager::Instance();
    if (!actors) return false;
    bool found = false;
    // The result is that of the last actor asked, so it relies on the walk ending at the first
    // true; a later actor would overwrite it.
    actors->ForeachActorInRange({point.x, 0, point.y}, FacilityReach,
                                [&](Actor& actor) { return found = Covers(actor, point) && test(actor); });
    return found;
}

}

void TerrainDatabase::ChangeMap(std::shared_ptr<const MapDataSet> data)
{
    map = std::move(data);
}

const MapDataSet* TerrainDatabase::MapSet()
{
    return map.get();
}

int32_t TerrainDatabase::Side()
{
    return map ? map->_map._width : 0;
}

bool TerrainDatabase::IsInside(const Vector2D& point)
{
    // The far edges are outside: with 100 blocks, 6400 is no longer on the map. Without a map the
    // side is 0 and nothing is inside.
    const float side = static_cast<float>(Side()) * BlockSide;
    return point.x >= 0 && point.y >= 0 && point.x < side && point.y < side;
}

const Map<uint8_t, TerrainModel>& TerrainDatabase::TerrainModels()
{
    return GetTiles().set._tiles;
}

uint8_t TerrainDatabase::SeaId()
{
    return GetTiles().seaId;
}

void TerrainDatabase::LevelBattle()
{
    tiles.reset();
}

const MapCell* TerrainDatabase::FindBlock(int32_t column, int32_t row)
{
    const int32_t side = Side();
    const size_t index = static_cast<size_t>(row) * side + column;
    // The order matters: without a map the side is 0, so the comparisons fail before the map is
    // touched, and a negative row is refused before its index is used. With a side of 100, column
    // 7 in row 3 is cell 307.
    const bool isInside = column >= 0 && row >= 0 && column < side && row < side && index < map->_map._cells.size();
    return isInside ? &map->_map._cells[index] : nullptr;
}

const TerrainCell* TerrainDatabase::FindCell(int32_t column, int32_t row)
{
    const MapCell* block = FindBlock(column, row);
    const TerrainModel* model = block ? TerrainModels().Get(block->_mid) : nullptr;
    if (!model) return nullptr;
    // The block's _mid names the model, its _gid the part of that model which lies on it.
    const auto cell = std::ranges::find(model->_cells, block->_gid, &TerrainCell::_id);
    return cell == model->_cells.end() ? nullptr : &*cell;
}

int32_t TerrainDatabase::getTerrainId(Vector3 logicPos)
{
    if (!IsInside({logicPos.x, logicPos.z})) return Outside;
    const MapCell* block = FindBlock(BlockOf(logicPos.x), BlockOf(logicPos.z));
    return block ? block->_mid : Outside;
}

bool TerrainDatabase::IsSea(Vector3 logicPos)
{
    // Blocks outside the map are no sea here, although getPassabilityType calls that region Ocean.
    const MapCell* block = FindBlock(BlockOf(logicPos.x), BlockOf(logicPos.z));
    return block && block->_mid == SeaId();
}

bool TerrainDatabase::IsBridge(Vector3 logicPos)
{
    return IsCovered({logicPos.x, logicPos.z}, [](const Actor& actor) { return actor.ArmyType() == BridgeType; });
}

bool TerrainDatabase::IsTerrainChanged(const Vector2D& point)
{
    return IsCovered(point, [](const Actor& actor) {
        // The row depends on the level too, so an upgrade can change the answer. Without a row the
        // ground counts as unchanged.
        const auto* row = Config<TBuildingCost>().Get({CurrentBattle::Id(), actor.WeaponType(), actor.InstLevel()});
        return row && (row->terTypeChange != 0 || row->block != 0);
    });
}

const Map<Vec2Int, Vec2>* TerrainDatabase::TryGetBuildingSlot(const Vector2D& centre)
{
    const int32_t column = BlockOf(centre.x), row = BlockOf(centre.y);
    const TerrainCell* cell = FindCell(column, row);
    if (!cell) return nullptr;
    // Taking away the cell's offset leads to the model's first block, from whichever of its blocks
    // the centre lies in. The column fills the lower 14 bits, the row the next 14, and the slot
    // number those from bit 28: column 7 and row 3 with an offset of 1 and 0 give 6 + 3 * 16384 =
    // 49158.
    const int32_t origin = (column - cell->_x) | (row - cell->_y) << 14;
    // The lowest slot that exists wins. The map is there, since FindCell found a cell on it.
    for (int32_t slot = 1; slot <= MostSlots; slot++)
        if (const Slot* found = map->_map._slots.Get(origin | slot << 28)) return &found->affiliatedBuilding;
    return nullptr;
}

int32_t TerrainDatabase::getPassabilityType(Vector3 logicPos)
{
    if (!IsInside({logicPos.x, logicPos.z})) return Ocean;
    const TerrainCell* cell = FindCell(BlockOf(logicPos.x), BlockOf(logicPos.z));
    // Relies on the check above, as a negative remainder can't become an index. For x = 150 and z
    // = 90 the remainders 22 and 26 give squares 2 and 3, so the index is 2 + 8 * 3 = 26.
    const auto square = [](float along) { return static_cast<size_t>(std::fmod(along, BlockSide) / SquareSide); };
    const size_t index = square(logicPos.x) + 8 * square(logicPos.z);
    // Inside the map, a place without a known cell or with too short a grid counts as plain, so
    // troops aren't stopped by missing data.
    return cell && index < cell->_grid.size() ? cell->_grid[index] : int32_t{Plain};
}
