/*
 * Opens the diplomacy panel for the owner of the selected object, filled from the selection. A
 * second order declared here can't be run and exists beside it without any action of its own.
 */
#include "client/battle/commands/Order.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/relations/PanelDiplomacy.h"
#include "client/battle/select/Selector.h"
#include "client/core/Session.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/panels/UIManager.h"

// How the player wants to stand to the owner of the selected object.
class CmdDiplomacy : public Order {
public:
    bool CanRun() override
    {
        const PickInfo* pick = Selector::Instance()->ActiveSelection();
        // The null test has to come before the fields are read. What remains is an object of
        // another player, outside the player's own gang, whose owner's name is known.
        return !Session::IsTeachBattle && pick && pick->IsObject() &&
               pick->GetDiplomacy() != DiplomacyType::Surrender && !ActorKind::IsMyId(pick->_id.owner) &&
               ActorKind::IsPlayerId(pick->_id.owner) && !ActorKind::IsMyGangId(pick->_gangId) &&
               !pick->_ownerName.empty();
    }
    void Run() override
    {
        // isGangs needs a gang on both sides: with ids 7 and 0 it is false.
        if (const PickInfo* pick = Selector::Instance()->ActiveSelection())
            UIManager::Instance()->AddPopupPanel<PanelDiplomacy>()->SetData(
                {.role = pick->_ownerName,
                 .gang = pick->_gangName,
                 .gangId = pick->_gangId,
                 .isGangs = pick->_gangId > 0 && GameUtils::GangId() > 0,
                 .relation = pick->GetDiplomacy()});
        Finish();
    }
};
COMPONENT(CmdDiplomacy);

// An enemy is made in the window of CmdDiplomacy.
class CmdHostile : public Order {
public:
    bool CanRun() override { return false; }
    void Run() override { Finish(); }
};
COMPONENT(CmdHostile);
