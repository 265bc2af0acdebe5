/*
 * Offers the armies that may capture a target, and sends the chosen one there. CanGo and AddRow
 * supply the rule and the row for the list; a click on capture sends the ids of army and target,
 * clears the flagged target and closes the panel.
 */
#include "client/battle/cities/PanelCaptureMain.h"

#include "client/battle/cities/PanelCaptureItem.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/select/CommandConfig.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/select/SelectHandler.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/weapon.h"
#include "protocol/messages/common/map_object.h"
#include "protocol/messages/ls/army_order.h"

PANEL(PanelCaptureMain, nodes(GItemList), clicks(OnCaptrueClick, OnCloseClick));
PANEL(PanelCaptureItem, nodes(GNameText, GLevelText, GIconLoader, GDistanceText, GArrLoader), clicks(),
      controllers(SkinMirage_Show));

bool PanelCaptureMain::CanGo(const GroupArmy& army, const CombatWeaponInfo& weapon) const
{
    // An army already occupying is left out; the others need a capture command for their type and
    // present state.
    return !ActorKind::MatchState(army.state, MapObjState::Occupying) &&
           CommandConfig::ContainsMapObjCommands(weapon.armyType, army.state, CommandId::Capture);
}

Ref<ArmyPickerItem> PanelCaptureMain::AddRow(const Army&)
{
    return SkeinManager::GListAddItemFromPool<PanelCaptureItem>(GItemList);
}

void PanelCaptureMain::OnCaptrueClick(ui::Event&)
{
    // Without a choice the panel stays open and nothing is sent.
    if (!Chosen()) return;
    Monitor::Occupy(Target()._weaponType);
    SocketWorker::Instance()->SendProtocol<OccupyReq>({.srcid = Chosen()->id, .dstid = Target()._id});
    SelectHandler::Instance()->ClearFlagTarget();
    Close();
}
