/*
 * Sorts actors into square cells by their place on the map, so that searches and screen areas look
 * at cells and not at every actor. Each custom range remembers which occupied cells lie inside its
 * area, and events tell which actors came in or went out. AddObj has to come before UpdateObj and
 * RemObj, which rely on the cell it stored in the actor.
 */
#include "client/battle/objects/ActorGridManager.h"

#include "client/battle/objects/Actor.h"
#include "client/battle/objects/MyListPool.h"

#include <algorithm>
#include <cmath>

// Whatever the server says: nothing stands farther off.
int32_t ActorGridManager::GetPlace(float coordinate)
{
    // Floor rather than a plain cast puts a coordinate just below 0 into place -1 and not into 0.
    // The clamp keeps the value within what an int32_t can hold.
    return ToInt(std::clamp(std::floor(coordinate / GROUP_SIZE), -1e6f, 1e6f));
}

// The column takes the upper 32 bits, the row the lower. The casts to unsigned keep a negative row
// from spilling into the column: column 2, row -1 gives 0x00000002FFFFFFFF.
uint64_t ActorGridManager::GetGroupID(int32_t column, int32_t row)
{
    return uint64_t{static_cast<uint32_t>(column)} << 32 | static_cast<uint32_t>(row);
}

void ActorGridManager::AddObj(Actor& actor)
{
    const Vector3 position = actor.TransformPos();
    actor._cell = GetGroupID(GetPlace(position.x), GetPlace(position.z));
    auto& group = _groups[actor._cell];
    group.push_back(&actor);
    for (auto& [type, range] : m_customRange) {
        // Ranges know occupied cells only, so a cell is tested when its first actor arrives; later
        // ones share its answer. The event is raised for every actor added, so one that changes
        // cells may hear the same answer again.
        if (group.size() == 1) range.Update(actor._cell);
        RaiseRange(type, actor);
    }
}

void ActorGridManager::RemObj(Actor& actor)
{
    const auto group = _groups.find(actor._cell);
    std::erase(group->second, &actor);
    // Empty cells are dropped from the map and from all ranges. No leave event is raised here.
    if (!group->second.empty()) return;
    _groups.erase(group);
    for (auto& [type, range] : m_customRange)
        range.inside.erase(actor._cell);
}

void ActorGridManager::UpdateObj(Actor& actor)
{
    const Vector3 position = actor.TransformPos();
    if (GetGroupID(GetPlace(position.x), GetPlace(position.z)) == actor._cell) return;
    RemObj(actor);
    AddObj(actor);
}

// Adds to the list without clearing it. Height doesn't count, and an actor exactly at the range is
// left out.
void ActorGridManager::GetObj(Vector3 centre, int32_t range, std::vector<Actor*>& found) const
{
    const float reach = float(range);
    for (int32_t row = GetPlace(centre.z - reach); row <= GetPlace(centre.z + reach); row++)
        for (int32_t column = GetPlace(centre.x - reach); column <= GetPlace(centre.x + reach); column++) {
            const auto group = _groups.find(GetGroupID(column, row));
            if (group == _groups.end()) continue;
            for (Actor* actor : group->second) {
                const Vector3 way = actor->TransformPos() - centre;
                if (way.x * way.x + way.z * way.z < reach * reach) found.push_back(actor);
            }
        }
}

// A border that trembles moves nobody in and out.
bool ActorGridManager::CustomRange::Update(uint64_t group)
{
    // The square is widened by 4 to come in but by 6 to stay in, so at a gap of 5 a cell remains
    // whatever it was.
    constexpr float SCREEN_IN_OFFSET = 4, SCREEN_OUT_OFFSET = 6;
    const bool was = inside.contains(group);
    const auto column = static_cast<int32_t>(group >> 32), row = static_cast<int32_t>(group);
    const engine::Rect square{float(column) * GROUP_SIZE, float(row) * GROUP_SIZE, GROUP_SIZE, GROUP_SIZE};
    if (square.Inset(was ? -SCREEN_OUT_OFFSET : -SCREEN_IN_OFFSET).Touches(area) == was) return false;
    if (was)
        inside.erase(group);
    else
        inside.insert(group);
    return true;
}

void ActorGridManager::RaiseRange(int32_t type, Actor& actor)
{
    const bool isInside = m_customRange[type].inside.contains(actor._cell);
    (isInside ? OnObjEnterRange : OnObjLeaveRange).Raise(type, actor);
}

void ActorGridManager::UpdateCustomRange(int32_t type, const engine::Rect& area)
{
    CustomRange& range = m_customRange[type];
    range.area = area;
    // The actors are gathered first and told afterwards, as a listener that adds or moves one
    // would change the map during the walk.
    const PooledList<Actor*> crossed;
    for (const auto& [id, group] : _groups)
        if (range.Update(id)) crossed->insert(crossed->end(), group.begin(), group.end());
    for (Actor* actor : *crossed)
        RaiseRange(type, *actor);
}
