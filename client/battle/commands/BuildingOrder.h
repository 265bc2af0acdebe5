#pragma once

#include "client/battle/commands/Order.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/select/Selector.h"
#include "protocol/messages/common/map_object.h"

#include <initializer_list>

// What the orders for buildings share. They are meant for one selected object.
class BuildingOrder : public Order {
protected:
    // None when it is not one.
    static const PickInfo* Selected()
    {
        const auto& picks = Selector::Instance()->Selections();
        return picks.size() == 1 ? &picks.front() : nullptr;
    }
    // By the constants of MapObjState.
    static bool IsOneOf(const PickInfo& pick, std::initializer_list<int32_t> states)
    {
        for (const int32_t state : states)
            if (ActorKind::MatchState(pick._state, state)) return true;
        return false;
    }
    // Facilities that engineers build on the map.
    static bool IsFacility(const PickInfo& pick);
    // Nothing more is being done to it: no process runs in a ruin.
    static bool IsQuietRuin(const PickInfo& pick);

    static void PlaySound(const char* clip);
};
