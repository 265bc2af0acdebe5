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
    const auto found = pacts.find(std::minmax(one, other));
    return found == pacts.end() ? 0 : found->second;
}

int32_t Diplomacy::RelationOf(const Side& one, const Side& other) const
{
    const auto found = relations.find(std::minmax(one.id, other.id));
    if (found != relations.end()) return found->second;
    if (one.area != other.area) return RelationType::Hostile;
    return one.area == 0 ? RelationType::Neutrality : RelationType::Alliance;
}

bool Diplomacy::AreFoes(int64_t one, int64_t other) const
{
    const auto a = forces.sides.find(one), b = forces.sides.find(other);
    if (a == forces.sides.end() || b == forces.sides.end()) return false;
    if (a->second.alliance > 0 && a->second.alliance == b->second.alliance) return false;
    if (const int32_t pact = PactOf(a->second.alliance, b->second.alliance)) return pact == RelationType::Hostile;
    return RelationOf(a->second, b->second) == RelationType::Hostile;
}

}
