/*
 * Keeps all alliances by id and finds them by member or name with a search through the map. A role
 * is in one alliance at most, because Join leaves the old one first. Pointers from Of and Find
 * hold until Leave erases that alliance.
 */
#include "standin/world/Alliances.h"

#include "protocol/messages/common/kinds.h"
#include "standin/text/FindName.h"
#include "standin/world/Enemies.h"

#include <algorithm>

namespace standin {

using qv::GangDuty;

Alliance* Alliances::Of(int64_t role)
{
    const auto found = std::ranges::find_if(all, [role](auto& each) { return each.second.members.contains(role); });
    return found == all.end() ? nullptr : &found->second;
}

Alliance* Alliances::Find(int64_t id)
{
    const auto found = all.find(id);
    return found == all.end() ? nullptr : &found->second;
}

Alliance* Alliances::Find(const std::string& name)
{
    const auto found = std::ranges::find_if(all, [&](auto& each) { return IsNamed(each.second.name, name); });
    return found == all.end() ? nullptr : &found->second;
}

bool Alliances::IsTaken(const std::string& name)
{
    return Find(name) || IsNamed(Enemies::Everywhere, name);
}

Alliance& Alliances::Found(const std::string& name, const std::string& badge)
{
    // `last` only grows, so the id of an ended alliance isn't given out again.
    ++last;
    return all.emplace(last, Alliance{last, name, badge}).first->second;
}

void Alliances::Join(int64_t role, Alliance& alliance)
{
    if (alliance.members.contains(role)) return;
    // Leave can erase an alliance, so the new one is looked up again by id. The right side is
    // evaluated before members[role] adds the entry; otherwise nobody would find it empty and
    // become chief.
    const int64_t id = alliance.id;
    Leave(role);
    if (Alliance* joined = Find(id))
        joined->members[role] = joined->members.empty() ? GangDuty::Chief : GangDuty::Member;
}

void Alliances::Leave(int64_t role)
{
    Alliance* alliance = Of(role);
    if (!alliance) return;
    // Read before the erasure. A leaving chief's duty goes to the member with the lowest duty
    // number, among equals to the lowest role id.
    const int32_t duty = alliance->members[role];
    alliance->members.erase(role);
    if (alliance->members.empty())
        all.erase(alliance->id);
    else if (duty == GangDuty::Chief)
        std::ranges::min_element(alliance->members, {}, [](auto& member) { return member.second; })->second = duty;
}

}
