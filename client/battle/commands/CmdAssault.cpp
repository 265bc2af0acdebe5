/*
 * Sends the selected attackers to a picked place with an attack request, not with a special
 * behaviour as the neighbouring orders do. It then draws the red arrow and ends the order.
 */
#include "client/battle/commands/PickOrder.h"
#include "client/session/scenes/Game.h"
#include "protocol/messages/client/attack.h"

// Storms towards a place and fights whatever is on the way.
class CmdAssault : public PickOrder {
public:
    CmdAssault() : PickOrder("ASSAULT") {}

protected:
    void OnPick(MapTap& tap) override
    {
        for (const PickInfo& unit : Attackers())
            Send<AttackToReq>(
                {.id = unit._id, .mapId = Game::Instance()->CurrentMapId(), .dest = tap.Spread(), .type = 1});
        ShowWayToGround(tap, ArrowCreator::ArrowType::Red);
        Finish();
    }
};
COMPONENT(CmdAssault);
