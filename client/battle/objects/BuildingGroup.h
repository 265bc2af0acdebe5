#pragma once

#include "engine/object/Ref.h"

#include <vector>

class Actor;

// A centre building, as a city, and those of its owner around it.
class BuildingGroup {
public:
    static bool IsOnesSubBuilding(const Actor& sub, const Actor& centre);
    static void GetSubBuildings(const Actor& centre, std::vector<engine::Ref<Actor>>& list);
    // One is its own. None when there is none near.
    static engine::Ref<Actor> GetActorCenterBuilding(Actor& building);
    static void GetAllBuildingsInGroup(Actor& building, bool includeCentre, std::vector<engine::Ref<Actor>>& list);
};
