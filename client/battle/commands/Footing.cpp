/*
 * Decides whether a unit can go from one point to the next, for a way that is built up step by
 * step. The constructor notes whether the unit stands freely; CanStep uses this to let a blocked
 * unit out through buildings at the start. Each step needs a target that can be stood on and, when
 * it runs diagonally, a way past the corner between the squares.
 */
#include "client/battle/commands/Footing.h"

#include "client/battle/map/FacilitySize.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "config/tables/Lists.h"
#include "config/tables/building.h"
#include "config/tables/weapon.h"

#include <algorithm>
#include <cmath>

static constexpr int32_t Around = 128;
static constexpr int32_t Bridge = 3005;
static constexpr size_t WayOut = 3; // points

Footing::Footing(const Actor& unit) : _weapon(unit.WeaponInfo()), _armyType(unit.ArmyType())
{
    // CanStandOn reads the weapon and the army type, so both must be set before this call.
    _isFree = CanStandOn(unit.TransformPosLogic(), false);
}

bool Footing::CanStep(Vector3 from, Vector3 to, size_t points) const
{
    // A unit that is not free ignores buildings while the way has 1 or 2 points, that is for its
    // first two steps; from 3 points on they stop it again.
    const bool passesBuildings = !_isFree && points < WayOut;
    return CanStandOn(to, passesBuildings) && CanPassCorner(from, to, passesBuildings);
}

static bool IsUnder(const Actor& building, Vector3 place)
{
    return FacilitySize::Of(building.WeaponType()).Covers(building.TransformPosLogic(), place);
}

bool Footing::IsStoppedBy(const Actor& building) const
{
    const auto* row = Config<TBuildingCost>().Get({CurrentBattle::Id(), building.WeaponType(), building.InstLevel()});
    // The label is a list of numbers: with "1;4" a building whose block is 4 stops the unit and
    // one with 2 does not. Without a row for this battlefield, type and level nothing is stopped.
    return row && std::ranges::count(config::ReadInts(_weapon.navigateLabel(), ';'), row->block) > 0;
}

bool Footing::CanStandOn(Vector3 place, bool passesBuildings) const
{
    const bool canCross = GameUtils::CanPass({place.x, place.z}, _armyType);
    // A bridge helps over ocean alone; other ground that the unit can't cross stays closed.
    const bool needsBridge = !canCross && TerrainDatabase::getPassabilityType(place) == TerrainDatabase::Ocean;
    bool isStopped = false, isOnBridge = false;
    ActorManager::Instance()->ForeachActorInRange(place, Around, [&](Actor& actor) {
        if (!actor.IsFacilitiyBuilding() || !IsUnder(actor, place)) return false;
        // Over water just finished bridges count, and one being built or raised a level carries
        // nobody.
        if (needsBridge)
            isOnBridge |= actor.WeaponType() == Bridge && !actor.HasState(MapObjState::Buiding) &&
                          !actor.HasState(MapObjState::Leveluping);
        else
            isStopped |= !passesBuildings && IsStoppedBy(actor);
        return isStopped;
    });
    return !isStopped && (canCross || isOnBridge);
}

bool Footing::CanPassCorner(Vector3 from, Vector3 to, bool passesBuildings) const
{
    constexpr float SquareSide = TerrainDatabase::SquareSide;
    const auto square = [](float place) { return std::floor(place / SquareSide); };
    // Within one row or column the step crosses no corner. Past this line x differs, so the slope
    // below never divides by zero.
    if (square(from.x) == square(to.x) || square(from.z) == square(to.z)) return true;
    const bool one = CanStandOn({to.x, 0, from.z}, passesBuildings);
    const bool other = CanStandOn({from.x, 0, to.z}, passesBuildings);
    // Both squares open or both closed settles it without working out the line.
    if (one == other) return one;
    // The way leads through one of the two.
    const Vector2 corner(std::max(square(from.x), square(to.x)) * SquareSide,
                         std::max(square(from.z), square(to.z)) * SquareSide);
    const float slope = (to.z - from.z) / (to.x - from.x);
    // In units of SquareSide, from (0.25, 0.5) to (1.5, 1.25) the slope is 0.6 and the corner (1,
    // 1). At x = 1 the line is at 0.95, below the corner, and rises, so side becomes (1.5, 0.5),
    // the middle of the square that it crosses.
    const bool above = from.z + slope * (corner.x - from.x) > corner.y, rises = slope > 0;
    const Vector2 side = corner + Vector2(above == rises ? -1 : 1, above ? 1 : -1) * (SquareSide / 2);
    return CanStandOn({side.x, 0, side.y}, passesBuildings);
}
