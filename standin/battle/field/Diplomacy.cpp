/*
 * Works out how two sides stand to each other, from pacts between alliances, relations between
 * players and, where neither is recorded, the areas they are in. StandingOf decides which of these
 * counts, and AreFoes and AreComrades rest on it. Enlist changes the membership that these answers
 * are read from, so the next question already sees it.
 */
#include "standin/battle/field/Diplomacy.h"

#include "protocol/messages/client/change.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/common.h"

#include <algorithm>

namespace standin {

using namespace qv;

void Diplomacy::Enlist(Side& side, int64_t alliance, const std::string& name, const std::string& badge)
{
    side.alliance = alliance;
    side.allianceName = name;
    side.badge = badge;
    // Units carry their own copy of the alliance, so those already on the field have to change
    // with their side.
    for (Unit& unit : forces.units)
        if (unit.state.id.owner == side.id) {
            unit.state.gangId = alliance;
            unit.state._gangName = name;
            unit.state._gangIcon = badge;
        }
    forces.TellAll<NotifyRoleGangChange>(
        {.roleId = side.id, .gangId = alliance, ._gangName = name, ._gangIcon = badge});
}

int32_t Diplomacy::PactOf(int64_t one, int64_t other) const
{
    // The pair is sorted, so 7 and 3 find what was stored for 3 and 7.
    const auto found = pacts.find(std::minmax(one, other));
    return found == pacts.end() ? 0 : found->second;
}

int32_t Diplomacy::RelationOf(const Side& one, const Side& other) const
{
    const auto found = relations.find(std::minmax(one.id, other.id));
    if (found != relations.end()) return found->second;
    // Also whoever has left for good: he has no area any more, and may still stand for his alliance.
    if (one.area != other.area || one.hasGivenUp || other.hasGivenUp) return RelationType::Hostile;
    // Two sides in area 0 are neutral; in another area that they share they are allies.
    return one.area == 0 ? RelationType::Neutrality : RelationType::Alliance;
}

int32_t Diplomacy::RelationOf(int64_t alliance, int64_t other) const
{
    if (const int32_t pact = PactOf(alliance, other)) return pact;
    const auto first = [this](int64_t id) {
        // One member speaks for the alliance, the first that is found. An alliance without any is
        // hostile.
        return std::ranges::find(forces.sides, id, [](const auto& each) { return each.second.alliance; });
    };
    const auto one = first(alliance), another = first(other);
    if (one == forces.sides.end() || another == forces.sides.end()) return RelationType::Hostile;
    return RelationOf(one->second, another->second);
}

int32_t Diplomacy::StandingOf(int64_t one, int64_t other) const
{
    const auto a = forces.sides.find(one), b = forces.sides.find(other);
    // This comes before Self, so an unknown id is neutral even to itself, though AreComrades still
    // says yes to it.
    if (a == forces.sides.end() || b == forces.sides.end()) return RelationType::Neutrality;
    if (one == other) return RelationType::Self;
    if (a->second.alliance > 0 && a->second.alliance == b->second.alliance) return RelationType::League;
    // With just one of them in an alliance, the players' own relation counts.
    const bool haveAlliances = a->second.alliance > 0 && b->second.alliance > 0;
    return haveAlliances ? RelationOf(a->second.alliance, b->second.alliance) : RelationOf(a->second, b->second);
}

bool Diplomacy::AreFoes(int64_t one, int64_t other) const
{
    return StandingOf(one, other) == RelationType::Hostile;
}

bool Diplomacy::AreComrades(int64_t one, int64_t other) const
{
    return one == other || StandingOf(one, other) == RelationType::League;
}

}
