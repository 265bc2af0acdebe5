/*
 * Lists officers for the player or another role, filtered and sorted by the shared filter. The
 * owned officers come from the lobby, or from the battle if the player looks at his own during
 * one. Each such list is stored first and then filtered, and the view looks up every sorted
 * officer in it to tell owned from locked.
 */
#include "client/officers/PanelOwnerOfficerMain.h"

#include "client/officers/PanelOfficerMain.h"
#include "client/officers/PanelOwnerOfficerItem.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/officer.h"
#include "protocol/messages/ls/role_officer.h"

PANEL(PanelOwnerOfficerMain, nodes(GItemList, GSelectConditionButton, GPanelSelectCondition),
      clicks(OnSelectConditionClick, OnBuyClick), controllers(noofficer, IsOther, scene, showSelectCondition, found));

void PanelOwnerOfficerMain::SetData(int64_t targetId)
{
    // Needed before Start, which picks the pages and the request by whose officers are shown.
    _targetId = targetId;
}

void PanelOwnerOfficerMain::Start()
{
    SetPage("scene", !IsOther() && GameUtils::IsInBattle());
    SetPage("IsOther", IsOther());
    StartFilter(true);
    SendProtocol();
    SetStart();
}

void PanelOwnerOfficerMain::SendProtocol()
{
    // Outside a battle the own role is asked for with the id 0, in a battle with its real id.
    if (IsOther() || !GameUtils::IsInBattle())
        AskToShow<LobbyOfficerReq, LobbyOfficerRep>(this, {.targetRoleId = _targetId},
                                                    [this](const auto& reply) { Show(reply.officerList); });
    else
        // The battle first hears from the lobby what is new.
        AskToShow<LogicSycOfficerReq, LogicSycOfficerRep>(this, {.roleId = PlayerManager::MainPlayer()._id},
                                                          [this](const auto&) { RequestBattleOfficers(); });
}

void PanelOwnerOfficerMain::RequestBattleOfficers()
{
    // Sent from the reply to the sync request, so the battle's list is asked for after the sync
    // has been answered.
    AskToShow<LogicOfficerReq, LogicOfficerRep>(this, {.roleId = PlayerManager::MainPlayer()._id},
                                                [this](const auto& reply) { Show(reply.officerList); });
}

void PanelOwnerOfficerMain::OnLobbyOfficers(const LobbyOfficerRep::Data& reply)
{
    if (!IsStart()) return;
    // Here the lobby's list replaces the shown one. During a battle it is not taken over, and the
    // filter just runs again on the officers it has.
    if (!GameUtils::IsInBattle()) return Show(reply.officerList);
    _panelOfficerSelectCondition->UpdateCondition(); // those that can be unlocked come first
}

void PanelOwnerOfficerMain::Show(const OwnedOfficers& officers)
{
    // Stored before filtering, because UpdateView takes the owned data of each row from here.
    _serverList = officers;
    SkeinPanel::SetData();
    Filter(_serverList, 0);
}

void PanelOwnerOfficerMain::UpdateView()
{
    // Page 0 is left for another role that owns nobody. The player's own page is 1 even with an
    // empty list.
    SetPage("noofficer", !IsOther() || !_serverList.empty());
    SetPage("found", !_sortList.empty());
    SetGListRows<PanelOwnerOfficerItem>(GItemList, _sortList.size(), [this](auto& item, int32_t index) {
        const OfficerInfoNew& officer = *_sortList[index];
        item.SetData(officer, FindOfficer(_serverList, officer.id), IsOther());
    });
}

void PanelOwnerOfficerMain::OnBuyClick(ui::Event&)
{
    constexpr int32_t Officers = 6; // the shop's tab
    UIManager::Instance()->ShowPayStore(Officers);
}
