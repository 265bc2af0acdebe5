/*
 * Invites the owner of the selected object into the player's alliance, leaving the request itself
 * to Joining.
 */
#include "client/alliance/Joining.h"
#include "client/battle/commands/Order.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/select/Selector.h"
#include "client/core/Session.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"

// Asks the owner of the selected object into the player's alliance.
class CmdGangInvite : public Order {
public:
    bool CanRun() override
    {
        if (Session::IsTeachBattle || !BattleKinds::IsInPersonalBattle()) return false;
        const PickInfo* pick = Selector::Instance()->ActiveSelection();
        if (!pick || !pick->IsObject() || ActorKind::IsMyId(pick->_id.owner) || !ActorKind::IsPlayerId(pick->_id.owner))
            return false;
        // The reverse of CmdGangApply: the owner must be without an alliance and the player in
        // one, as with ids 0 and 5.
        return pick->_gangId < 1 && GameUtils::GangId() > 0;
    }
    void Run() override
    {
        // The selection is fetched again, and without one the order merely finishes.
        if (const PickInfo* pick = Selector::Instance()->ActiveSelection())
            Joining::InviteInBattle(pick->_id.owner, "CmdGangInvite");
        Finish();
    }
};
COMPONENT(CmdGangInvite);
