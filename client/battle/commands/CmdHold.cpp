/*
 * Sends the attackers to hold the tapped place, at once or as queue entries.
 */
#include "client/battle/commands/PickOrder.h"
#include "client/core/Session.h"
#include "protocol/messages/client/order.h"

// Keeps a place against whoever comes.
class CmdHold : public PickOrder {
public:
    CmdHold() : PickOrder("HOLD") {}

protected:
    void OnPick(MapTap& tap) override
    {
        // Spread is called anew for each unit, not once for all of them. Without attackers the
        // order just finishes.
        for (const PickInfo& unit : Attackers())
            SendTo(unit, tap.Spread());
        Finish();
    }

private:
    static void SendTo(const PickInfo& unit, const Vector2D& place)
    {
        if (!IsQueued()) return Send<MapObjHoldReq>({.id = unit._id, .dest = place});
        Queue(CommandId::Hold, unit, {.despos = place, .roleId = Session::RoleId()});
    }
};
COMPONENT(CmdHold);
