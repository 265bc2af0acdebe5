/*
 * Tells for each square of the map whether the chosen facility may stand there, and if not, why.
 * SetFacility comes first, as it reads what the facility needs; then Fill looks at a whole window
 * and WhyNot at the squares under one facility. Both use Look, which judges the land by blocks,
 * the ground by squares, and then the objects on it. Where several reasons meet the greatest is
 * kept, so the order of the Reason values matters.
 */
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
#include <cmath>

static constexpr int32_t PerBlock = PlacementGrid::Squares / PlacementGrid::Blocks;
// Terrain models on which nothing can be built.
static constexpr uint8_t Barren[] = {2, 3, 5, 27, 28, 29, 44};

// Leaves the squares of the last Fill as they were, so Fill has to be called again for the new
// facility.
void PlacementGrid::SetFacility(int32_t weaponId)
{
    const int32_t battle = CurrentBattle::Id();
    const auto* building = Config<TBuildingCost>().Get({battle, weaponId, 1});
    const auto* needs = Config<TFacilitiesBuildCondition>().Get(weaponId);
    _blockId = building ? building->block : 0;
    // With an empty list no ground fits, and free land is then reported as Terrain.
    mapTerrainNeedList = needs ? config::ReadInts(needs->mapTerrainNeed(), ';') : std::vector<int32_t>();
    domainNeedList = needs ? config::ReadInts(needs->domainNeed(), ';') : std::vector<int32_t>();
    _size = FacilitySize::Of(weaponId);
}

void PlacementGrid::Fill(int32_t column, int32_t row)
{
    _squares = Look({column * PerBlock, row * PerBlock, Squares, Squares});
}

PlacementGrid::Reason PlacementGrid::WhyNot(const Vector2D& middle) const
{
    // A facility without a size covers no squares, and there must be at least one to take the
    // greatest of.
    return _size ? std::ranges::max(Look(Part::Around(middle, _size))) : Free;
}

PlacementGrid::Part PlacementGrid::Part::Around(const Vector2D& middle, FacilitySize size)
{
    const auto square = [](float place) { return ToInt(std::floor(place / TerrainDatabase::SquareSide)); };
    // Halves are rounded down: around square 10 a width of 3 covers 9 to 11, and a width of 4
    // covers 8 to 11.
    return {square(middle.x) - size.width / 2, square(middle.y) - size.depth / 2, size.width, size.depth};
}

PlacementGrid::Part PlacementGrid::Part::Shared(const Part& other) const
{
    // Parts that do not meet give a width or depth of 0 or less: 0 to 4 and 6 to 8 give -2.
    // ForSquares then visits nothing, so callers need no test.
    const int32_t x = std::max(left, other.left), z = std::max(bottom, other.bottom);
    return {x, z, std::min(left + width, other.left + other.width) - x,
            std::min(bottom + depth, other.bottom + other.depth) - z};
}

template <class Visit>
void PlacementGrid::Part::ForSquares(Visit visit) const
{
    for (int32_t z = bottom; z < bottom + depth; z++)
        for (int32_t x = left; x < left + width; x++)
            visit(x, z);
}

static int32_t BlockOf(int32_t square)
{
    // Rounds down, so that square -1 is in block -1. Whole division would put it in block 0,
    // inside the map.
    return ToInt(std::floor(static_cast<float>(square) / PerBlock));
}

std::vector<PlacementGrid::Reason> PlacementGrid::Look(const Part& part) const
{
    std::vector<Reason> found(static_cast<size_t>(part.width) * part.depth);
    const auto at = [&](int32_t x, int32_t z) -> Reason& {
        return found[x - part.left + static_cast<size_t>(z - part.bottom) * part.width];
    };
    for (int32_t row = BlockOf(part.bottom); row <= BlockOf(part.bottom + part.depth - 1); row++)
        for (int32_t column = BlockOf(part.left); column <= BlockOf(part.left + part.width - 1); column++) {
            const Part block{column * PerBlock, row * PerBlock, PerBlock, PerBlock};
            const Reason land = OfLand(column, row);
            const TerrainCell* cell = land == Free ? TerrainDatabase::FindCell(column, row) : nullptr;
            block.Shared(part).ForSquares([&](int32_t x, int32_t z) {
                // The place of the square within its own block, row by row, which is how the
                // cell's grid is read.
                const int32_t square = x - block.left + (z - block.bottom) * PerBlock;
                const bool isFit = cell && std::ranges::count(mapTerrainNeedList, cell->_grid.at(square)) > 0;
                at(x, z) = land != Free || isFit ? land : Terrain;
            });
        }
    // Objects come last and can only raise a reason. Cutting them to the part keeps the index
    // within the list.
    ForObjects(part, [&](const Part& covered, Reason reason) {
        covered.Shared(part).ForSquares([&](int32_t x, int32_t z) { at(x, z) = std::max(at(x, z), reason); });
    });
    return found;
}

// What holds for a whole block.
PlacementGrid::Reason PlacementGrid::OfLand(int32_t column, int32_t row) const
{
    const int32_t side = TerrainDatabase::Side();
    // Has to come first, so that nothing below is asked about blocks outside the map.
    if (column < 0 || row < 0 || column >= side || row >= side) return Bound;
    const auto frontiers = FrontierLoader::Instance();
    // Without a FrontierLoader the owner of the land does not matter.
    if (frontiers && !frontiers->IsOpenTo(domainNeedList, column, row)) return Relation;
    const TerrainCell* cell = TerrainDatabase::FindCell(column, row);
    return !cell || std::ranges::count(Barren, cell->_mid) > 0 ? Terrain : Free;
}

template <class Take>
void PlacementGrid::ForObjects(const Part& part, Take take) const
{
    const auto actors = ActorManager::Instance();
    if (!actors) return;
    constexpr float Side = TerrainDatabase::SquareSide, Largest = 64; // logic units, the second of an object
    const Vector2 size = Vector2(part.width, part.depth) * Side,
                  middle = Vector2(part.left, part.bottom) * Side + size * 0.5f;
    // The circle reaches the corners of the part, and 64 units more for objects whose middle is
    // outside but whose edge reaches in. A part of 30 by 40 squares has a half diagonal of 25
    // squares.
    actors->ForeachActorInRange({middle.x, 0, middle.y}, ToInt(glm::length(size) / 2 + Largest), [&](Actor& actor) {
        // A facility covers its full size, even unseen while it is in the state Buiding. A visible
        // troop covers one square, and only if its navigateLabel lists the block id of the chosen
        // facility.
        const Vector2D place{actor.TransformPos().x, actor.TransformPos().z};
        if (actor.IsFacilitiyBuilding() && (actor.IsVisible() || actor.HasState(MapObjState::Buiding)))
            take(Part::Around(place, FacilitySize::Of(actor.WeaponType())), Build);
        else if (actor.IsTroop() && actor.IsVisible() &&
                 std::ranges::count(config::ReadInts(actor.WeaponInfo().navigateLabel(), ';'), _blockId) > 0)
            take(Part::Around(place, {1, 1}), Army);
        return false;
    });
}
