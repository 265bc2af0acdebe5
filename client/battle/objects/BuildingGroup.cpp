/*
 * Finds which buildings belong together by searching around one actor and testing each pair for
 * the same owner, the right roles and a short distance. From a member it goes to the centre first,
 * then gathers the sub-buildings around that.
 */
#include "client/battle/objects/BuildingGroup.h"

#include "client/battle/objects/ActorManager.h"

static constexpr float Reach = 150;
static constexpr int32_t Around = 200;

bool BuildingGroup::IsOnesSubBuilding(const Actor& sub, const Actor& centre)
{
    // The distance must be below 150; one at exactly 150 is out.
    return sub.PlayerId() == centre.PlayerId() && sub.IsSubBuilding() && centre.IsCenterBuilding() &&
           glm::distance(sub.TransformPosLogic(), centre.TransformPosLogic()) < Reach;
}

void BuildingGroup::GetSubBuildings(const Actor& centre, std::vector<Ref<Actor>>& list)
{
    ActorManager::Instance()->ForeachActorInRange(centre.TransformPos(), Around, [&](Actor& actor) {
        if (IsOnesSubBuilding(actor, centre)) list.emplace_back(&actor);
        return false;
    });
}

Ref<Actor> BuildingGroup::GetActorCenterBuilding(Actor& building)
{
    if (building.IsCenterBuilding()) return &building;
    Ref<Actor> centre;
    ActorManager::Instance()->ForeachActorInRange(building.TransformPos(), Around, [&](Actor& actor) {
        if (!IsOnesSubBuilding(building, actor)) return false;
        centre = &actor;
        return true;
    });
    return centre;
}

void BuildingGroup::GetAllBuildingsInGroup(Actor& building, bool includeCentre, std::vector<Ref<Actor>>& list)
{
    const Ref<Actor> centre = GetActorCenterBuilding(building);
    // Without a centre nothing is added, not even the building itself. What the list held before
    // stays in it either way.
    if (!centre) return;
    GetSubBuildings(*centre, list);
    if (includeCentre) list.push_back(centre);
}
