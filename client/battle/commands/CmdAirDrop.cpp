/*
 * Sends the units to drop at the tapped point, after checking the ground there. On a refusal
 * nothing is sent and Finish isn't reached, so the tap doesn't end the order.
 */
#include "client/battle/commands/BehaviorOrder.h"
#include "client/ui/boxes/Confirm.h"

// Drops paratroops, on firm ground alone.
class CmdAirDrop : public BehaviorPickOrder<MapObjState::SpecialBehavior1> {
public:
    CmdAirDrop() : BehaviorPickOrder("AIRDROP") {}

protected:
    void OnPick(MapTap& tap) override
    {
        if (!TerrainDatabase::IsFirm(TerrainDatabase::getPassabilityType(tap.Point()))) return Tell("Error_CmdAirDrop");
        for (const PickInfo& unit : Executors())
            SendTo(unit, tap.Point2D());
        ShowWayToGround(tap, ArrowCreator::ArrowType::Blue);
        Finish();
    }
};
COMPONENT(CmdAirDrop);
