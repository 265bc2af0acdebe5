/*
 * Decides which foes a side may attack where only neighbours are allowed. Reachable lists the
 * hostile centres beside its land, and other buildings are judged by the centre of the city they
 * belong to.
 */
#include "standin/battle/field/Borders.h"

#include <algorithm>

namespace standin {

using namespace qv;

// Whoever has no foe beside his land, or no land left, takes some wherever his army stands.
std::vector<MapObjId> Borders::Reachable(const Side& side) const
{
    const auto touchesOwn = [&](int32_t territory) {
        return std::ranges::any_of(ground.borders, [&](const auto& border) {
            const auto [one, other] = border;
            // A border is a pair in no set order: for territory 7, both (4, 7) and (7, 4) give 4.
            // Land without a known owner doesn't count as the side's own.
            const int32_t* beyond = one == territory ? &other : other == territory ? &one : nullptr;
            const int64_t* owner = beyond ? land.KnownOwners().Get(*beyond) : nullptr;
            return owner && side.Holds(*owner);
        });
    };
    std::vector<MapObjId> centres, beside;
    for (const Unit& unit : forces.units)
        if (BranchOf(unit.state) == Branch::Centre && diplomacy.AreFoes(side.id, unit.state.id.owner)) {
            centres.push_back(unit.state.id);
            if (touchesOwn(ground.LandAt(unit.state.curpos))) beside.push_back(unit.state.id);
        }
    return beside.empty() ? centres : beside;
}

bool Borders::MayAttack(int64_t side, const Unit& foe) const
{
    // The exceptions come first, so the side is looked up, which throws for an unknown id, only
    // when its borders matter.
    return !onlyNeighbours || side == Forces::Enemy || side == Forces::Raiders || IsTroop(foe.state) ||
           IsInReach(forces.sides.at(side), foe);
}

bool Borders::IsInReach(const Side& side, const Unit& foe) const
{
    if (!onlyNeighbours) return true;
    const MapObjId centre = BranchOf(foe.state) == Branch::Centre ? foe.state.id : land.CityOf(foe);
    // What a beaten player has left behind lies on somebody's land.
    return centre == MapObjId() || std::ranges::count(Reachable(side), centre) > 0;
}

}
