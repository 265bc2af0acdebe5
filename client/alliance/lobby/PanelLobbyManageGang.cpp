/*
 * Holds the tabs for the player's own alliance and feeds them from a single record. Refresh asks
 * the lobby for it, OnLobbySelfGangInfoRep stores the answer, and OnTabChanged hands it to the tab
 * in view. The other tabs get theirs when they are opened. The details, members and approvals
 * raise OnChanged after a change, which leads back to Refresh.
 */
#include "client/alliance/lobby/PanelLobbyManageGang.h"

#include "client/alliance/Joining.h"
#include "client/alliance/league/PanelGangBattle.h"
#include "client/alliance/lobby/PanelLobbyGangApproval.h"
#include "client/alliance/lobby/PanelLobbyGangDetail.h"
#include "client/alliance/lobby/PanelLobbyGangLog.h"
#include "client/alliance/lobby/PanelLobbyGangMember.h"
#include "client/alliance/lobby/PanelLobbyGangPrivilege.h"
#include "client/core/Session.h"
#include "client/session/player/Membership.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelLobbyManageGang, nodes(TabCom, Tab0), clicks(OnCloseClick));

void PanelLobbyManageGang::SetData(int64_t gangId)
{
    _gangId = gangId;
    if (!_myGangData) Panel->SetVisible(false);
    // Before Start there are no tabs to fill, and Start ends with a Refresh of its own.
    if (IsStart()) Refresh();
}

void PanelLobbyManageGang::JumpTab(int32_t index)
{
    // Kept for Start, in case the tabs don't exist yet. JumpTab(4) before that makes Start open
    // Privilege.
    _selectType = index;
    if (IsStart()) _tabController->SetSelectedIndex(index);
}

void PanelLobbyManageGang::Start()
{
    TabCom->GetController("isOwner")->SetSelectedIndex(_gangId == Session::RoleData->gangId);
    _panelLobbyGangDetail = AddTab<PanelLobbyGangDetail>(MyGang);
    _gangMember = AddTab<PanelLobbyGangMember>(GangMember);
    _gangLogPanel = AddTab<PanelLobbyGangLog>(MyGangLog);
    AddTab<PanelLobbyGangApproval>(GangApproval)->OnChanged.Add(this, &PanelLobbyManageGang::Refresh);
    _gangPrivilegePanel = AddTab<PanelLobbyGangPrivilege>(Privilege);
    _gangBattle = AddTab<PanelGangBattle>(GangBattle);
    _panelLobbyGangDetail->OnChanged.Add(this, &PanelLobbyManageGang::Refresh);
    _gangMember->OnChanged.Add(this, &PanelLobbyManageGang::Refresh);
    // Closes the panel when the player's membership changes and he is left without an alliance.
    Membership::Changed().Add(this, [this] {
        if (!GameUtils::HaveGang()) Close();
    });
    _tabController->SetSelectedIndex(_selectType);
    InitTabs();
    SetStart();
    Refresh();
}

void PanelLobbyManageGang::Refresh()
{
    // Refusals have to reach the handler too, since it decides by retCode whether the panel stays.
    // Once there is a record to show, later requests are made quietly.
    const auto show = [this](const auto& reply) { OnLobbySelfGangInfoRep(reply); };
    AskToShow<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(this, {}, EvenRefused(show), {},
                                                          _myGangData ? Asking::Quietly : Asking::Seen);
}

void PanelLobbyManageGang::OnLobbySelfGangInfoRep(const LobbySelfGangInfoRep::Data& reply)
{
    constexpr int32_t WithoutAlliance = 110;
    // This refusal means the player has no alliance and goes to Joining. Any other code except 0
    // just closes the panel.
    if (reply.retCode == WithoutAlliance) return Joining::HasEnded();
    if (reply.retCode != 0) return Close();
    _myGangData = Share(reply);
    SkeinPanel::SetData();
    Panel->SetVisible(true);
    // The tab in view has to be filled here, because it may have been chosen before there was a
    // record.
    OnTabChanged();
}

void PanelLobbyManageGang::OnTabChanged()
{
    // Nothing to hand out yet; the lobby's answer calls this again.
    if (!_myGangData) return;
    const int32_t tab = _tabController->GetSelectedIndex();
    if (tab == MyGang) _panelLobbyGangDetail->SetData(_myGangData);
    // These are the player's own fellow members, so there is no button for joining and no
    // callback.
    if (tab == GangMember) _gangMember->SetData(_myGangData, false, {});
    if (tab == MyGangLog) _gangLogPanel->SetData(_myGangData->_leaderName == Session::RoleData->_roleName);
    if (tab == Privilege) _gangPrivilegePanel->SetData(_myGangData);
}
