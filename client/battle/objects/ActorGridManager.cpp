#include "client/battle/objects/ActorGridManager.h"

#include "client/battle/objects/Actor.h"

#include <algorithm>
#include <cmath>

// Whatever the server says: nothing stands farther off.
int32_t ActorGridManager::GetPlace(float coordinate)
{
    return ToInt(std::clamp(std::floor(coordinate / GROUP_SIZE), -1e6f, 1e6f));
}

uint64_t ActorGridManager::GetGroupID(int32_t column, int32_t row)
{
    return uint64_t{static_cast<uint32_t>(column)} << 32 | static_cast<uint32_t>(row);
}

void ActorGridManager::AddObj(Actor& actor)
{
    const Vector3 position = actor.TransformPos();
    actor._cell = GetGroupID(GetPlace(position.x), GetPlace(position.z));
    groups[actor._cell].push_back(&actor);
}

void ActorGridManager::RemObj(Actor& actor)
{
    const auto group = groups.find(actor._cell);
    std::erase(group->second, &actor);
    if (group->second.empty()) groups.erase(group);
}

void ActorGridManager::UpdateObj(Actor& actor)
{
    const Vector3 position = actor.TransformPos();
    if (GetGroupID(GetPlace(position.x), GetPlace(position.z)) == actor._cell) return;
    RemObj(actor);
    AddObj(actor);
}

void ActorGridManager::GetObj(Vector3 centre, int32_t range, std::vector<Actor*>& found) const
{
    const float reach = float(range);
    for (int32_t row = GetPlace(centre.z - reach); row <= GetPlace(centre.z + reach); row++)
        for (int32_t column = GetPlace(centre.x - reach); column <= GetPlace(centre.x + reach); column++) {
            const auto group = groups.find(GetGroupID(column, row));
            if (group == groups.end()) continue;
            for (Actor* actor : group->second) {
                const Vector3 way = actor->TransformPos() - centre;
                if (way.x * way.x + way.z * way.z < reach * reach) found.push_back(actor);
            }
        }
}
