#pragma once

#include "client/battle/commands/PickOrder.h"
#include "protocol/messages/common/map_object.h"
#include "protocol/messages/ls/army_order.h"

// Orders that put the selected armies into a special state of their kind, or take them out of it. Each kind has its
// own: what SpecialBehavior1 means to a submarine is no trench.

// At once, where they are.
template <int32_t Behavior>
class BehaviorOrder : public Order {
public:
    void Run() override
    {
        for (const PickInfo& unit : Executors())
            SendTo(unit);
        Finish();
    }

protected:
    static void SendTo(const PickInfo& unit)
    {
        Send<ArmySpecialBehavior>({.srcid = unit._id, .weaponType = unit._weaponType, .behavior = Behavior});
    }
};

// At a place.
template <int32_t Behavior>
class BehaviorPickOrder : public PickOrder {
protected:
    using PickOrder::PickOrder;

    void OnPick(MapTap& tap) override
    {
        for (const PickInfo& unit : Executors())
            SendTo(unit, tap.Spread());
        Finish();
    }
    static void SendTo(const PickInfo& unit, const Vector2D& place)
    {
        Send<ArmySpecialBehavior>(
            {.srcid = unit._id, .weaponType = unit._weaponType, .behavior = Behavior, .targetPos = place});
    }
};

template <int32_t Behavior>
class CancelOrder : public Order {
public:
    void Run() override
    {
        for (const PickInfo& unit : Executors())
            Send<ArmyCancelSpecialBehavior>({.srcid = unit._id, .weaponType = unit._weaponType, .behavior = Behavior});
        Finish();
    }
};
