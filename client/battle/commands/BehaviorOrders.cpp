/*
 * Names the orders that start a special behaviour and ties each to its number. The templates do
 * the work: some orders act at once where the units are, the others wait for a tap on the map and
 * send its place. The same number serves several orders, because its meaning depends on the kind
 * of unit, which is sent with it.
 */
#include "client/battle/commands/BehaviorOrder.h"

// Digs in.
class CmdSetup : public BehaviorOrder<MapObjState::SpecialBehavior1> {};
COMPONENT(CmdSetup);

// Looks for what hides near by.
class CmdScan : public BehaviorOrder<MapObjState::SpecialBehavior2> {};
COMPONENT(CmdScan);

// Keeps a place against whoever comes near.
class CmdGuard : public BehaviorPickOrder<MapObjState::SpecialBehavior1> {
public:
    CmdGuard() : BehaviorPickOrder("GUARD") {}
};
COMPONENT(CmdGuard);

class CmdGuardAir : public BehaviorPickOrder<MapObjState::SpecialBehavior1> {
public:
    CmdGuardAir() : BehaviorPickOrder("GUARDAIR") {}
};
COMPONENT(CmdGuardAir);

// Flies to and fro between here and there.
class CmdPatrol : public BehaviorPickOrder<MapObjState::SpecialBehavior1> {
public:
    CmdPatrol() : BehaviorPickOrder("PATROL") {}

protected:
    void OnPick(MapTap& tap) override
    {
        // Drawn first, because the base's OnPick ends the order with Finish.
        ShowWayToGround(tap, ArrowCreator::ArrowType::Blue);
        BehaviorPickOrder::OnPick(tap);
    }
};
COMPONENT(CmdPatrol);

class CmdBomb : public BehaviorPickOrder<MapObjState::SpecialBehavior2> {
public:
    CmdBomb() : BehaviorPickOrder("BOMB") {}

protected:
    void OnPick(MapTap& tap) override
    {
        ShowWayToGround(tap, ArrowCreator::ArrowType::Red);
        BehaviorPickOrder::OnPick(tap);
    }
};
COMPONENT(CmdBomb);

// Puts ashore whom the ship carries.
class CmdLanding : public BehaviorPickOrder<MapObjState::SpecialBehavior1> {
public:
    CmdLanding() : BehaviorPickOrder("LANDING") {}

protected:
    void OnPick(MapTap& tap) override
    {
        // Replaces the base's loop to send the tapped point itself, where the base would send
        // tap.Spread().
        for (const PickInfo& unit : Executors())
            SendTo(unit, tap.Point2D());
        Finish();
    }
};
COMPONENT(CmdLanding);
