#include "client/battle/map/PlacementGrid.h"

#include "client/battle/map/FrontierLoader.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "config/tables/Lists.h"
#include "config/tables/building.h"
#include "config/tables/terrain.h"
#include "config/tables/weapon.h"

#include <algorithm>

static constexpr int32_t PerBlock = PlacementGrid::Squares / PlacementGrid::Blocks;
// Terrain models on which nothing can be built.
static constexpr uint8_t Barren[] = {2, 3, 5, 27, 28, 29, 44};

void PlacementGrid::SetFacility(int32_t weaponId)
{
    const int32_t battle = CurrentBattle::Id();
    const auto* building = Config<TBuildingCost>().Get({battle, weaponId, 1});
    const auto* needs = Config<TFacilitiesBuildCondition>().Get(weaponId);
    blockId = building ? building->block : 0;
    mapTerrainNeedList = needs ? config::ReadInts(needs->mapTerrainNeed(), ';') : std::vector<int32_t>();
    domainNeedList = needs ? config::ReadInts(needs->domainNeed(), ';') : std::vector<int32_t>();
    size = FacilitySize::Of(weaponId);
}

void PlacementGrid::Fill(int32_t column, int32_t row)
{
    minCol = column;
    minRow = row;
    for (int32_t z = 0; z < Blocks; z++)
        for (int32_t x = 0; x < Blocks; x++) {
            const Reason land = OfLand(column + x, row + z);
            const TerrainCell* cell = land == Free ? TerrainDatabase::FindCell(column + x, row + z) : nullptr;
            for (int32_t i = 0; i < PerBlock * PerBlock; i++) {
                const bool isFit =
                    cell && std::ranges::count(mapTerrainNeedList, cell->_grid.at(static_cast<size_t>(i))) > 0;
                const int32_t at = x * PerBlock + i % PerBlock + (z * PerBlock + i / PerBlock) * Squares;
                squares[static_cast<size_t>(at)] = land != Free || isFit ? land : Terrain;
            }
        }
    AddObjects();
}

// What holds for a whole block.
PlacementGrid::Reason PlacementGrid::OfLand(int32_t column, int32_t row) const
{
    const int32_t side = TerrainDatabase::Side();
    if (column < 0 || row < 0 || column >= side || row >= side) return Bound;
    const auto frontiers = FrontierLoader::Instance();
    if (frontiers && !frontiers->IsOpenTo(domainNeedList, column, row)) return Relation;
    const TerrainCell* cell = TerrainDatabase::FindCell(column, row);
    return !cell || std::ranges::count(Barren, cell->_mid) > 0 ? Terrain : Free;
}

template <class Visit>
void PlacementGrid::ForSquares(const Vector2D& middle, FacilitySize size, Visit visit) const
{
    const auto square = [](float place, int32_t block) {
        return ToInt(place / TerrainDatabase::SquareSide) - block * PerBlock;
    };
    const int32_t left = square(middle.x, minCol) - size.width / 2, bottom = square(middle.y, minRow) - size.depth / 2;
    for (int32_t z = std::max(bottom, 0); z < std::min(bottom + size.depth, Squares); z++)
        for (int32_t x = std::max(left, 0); x < std::min(left + size.width, Squares); x++)
            visit(static_cast<size_t>(x + z * Squares));
}

void PlacementGrid::AddObjects()
{
    const auto actors = ActorManager::Instance();
    if (!actors) return;
    actors->ForeachActor([this](Actor& actor) {
        const Vector2D place{actor.TransformPos().x, actor.TransformPos().z};
        const auto take = [this](Reason reason) { return [=, this](size_t square) { squares[square] = reason; }; };
        if (actor.IsFacilitiyBuilding() && (actor.IsVisible() || actor.HasState(MapObjState::Buiding)))
            ForSquares(place, FacilitySize::Of(actor.WeaponType()), take(Build));
        else if (actor.IsTroop() && actor.IsVisible() &&
                 std::ranges::count(config::ReadInts(actor.WeaponInfo().navigateLabel(), ';'), blockId) > 0)
            ForSquares(place, {1, 1}, take(Army));
        return false;
    });
}

PlacementGrid::Reason PlacementGrid::WhyNot(const Vector2D& middle) const
{
    Reason worst = Free;
    ForSquares(middle, size, [&](size_t square) { worst = std::max(worst, squares[square]); });
    return worst;
}
