/*
 * Runs a tabbed window about one alliance, given by its id. Start builds the lobby's details and,
 * besides them, the battlefield's page in a battle or the member list outside one. The lobby's
 * record is fetched when a tab first needs it, kept in _record and shared by the lobby's tabs;
 * Refresh replaces it after a change. The battlefield's page has a request and a reply of its own.
 */
#include "client/alliance/lobby/PanelGangInfo.h"

#include "client/alliance/Joining.h"
#include "client/alliance/battle/PanelGangDetail.h"
#include "client/alliance/lobby/PanelLobbyGangDetail.h"
#include "client/alliance/lobby/PanelLobbyGangMember.h"
#include "client/core/Session.h"
#include "client/session/player/Membership.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"

PANEL(PanelGangInfo, nodes(TabCom, Tab0, TitleResourceCom), clicks(OnCloseClick));

// What one tab lacks, the others may have.
static constexpr auto StaysOpen = [] {};

void PanelGangInfo::OnCreate()
{
    Listen<BattlefiedlApproveGangRes>(&PanelGangInfo::OnApply);
}

void PanelGangInfo::SetData(int64_t gangId, bool isShowBattleTab)
{
    _gangId = gangId;
    _isShowBattleTab = isShowBattleTab;
    // Drops the record of the alliance shown before, so that OnTabChanged asks for the new one.
    _record = {};
    SkeinPanel::SetData();
}

void PanelGangInfo::Start()
{
    _panelLobbyGangDetail = AddTab<PanelLobbyGangDetail>(Lobby);
    _panelLobbyGangDetail->OnChanged.Add(this, &PanelGangInfo::Refresh);
    // Just one of these two pages is made here, so the pointer to the other stays empty.
    if (GameUtils::IsInBattle()) {
        _panelGangDetail = AddTab<PanelGangDetail>(Battlefield);
    } else {
        _panelLobbyGangMember = AddTab<PanelLobbyGangMember>(Members);
        _panelLobbyGangMember->OnChanged.Add(this, &PanelGangInfo::Refresh);
    }
    InitTabs();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetStart();
}

void PanelGangInfo::UpdateView()
{
    const bool withBattlefield = GameUtils::IsInBattle() && _isShowBattleTab;
    TabCom->GetController("state")->SetSelectedIndex(!withBattlefield);
    TabCom->GetController("membersTab_Show")->SetSelectedIndex(!GameUtils::IsInBattle());
    // The battlefield's figures are asked for on each redraw that shows their tab, whereas the
    // lobby's record waits until one of its own tabs is open.
    if (withBattlefield)
        AskToShow<LogicGangMembersReq, LogicGangMembersRep>(this, {.gangId = _gangId},
                                                            &PanelGangInfo::OnLogicGangMembersRep, StaysOpen);
    const int32_t first = withBattlefield ? Battlefield : Lobby;
    // If the first tab is already selected there is no change to react to, so the handler is
    // called by hand.
    if (_tabController->GetSelectedIndex() == first) return OnTabChanged();
    _tabController->SetSelectedIndex(first);
}

void PanelGangInfo::OnLogicGangMembersRep(const LogicGangMembersRep::Data& reply)
{
    _panelGangDetail->SetData(_gangId, Share(reply));
}

void PanelGangInfo::OnTabChanged()
{
    if (!IsStart() || _tabController->GetSelectedIndex() == Battlefield) return;
    // Refresh comes back to this method through OnLobbySelfGangInfoRep, then with a record to hand
    // to the open tab.
    if (!_record) return Refresh();
    if (_tabController->GetSelectedIndex() == Lobby) return _panelLobbyGangDetail->SetData(_record);
    // A negative id counts as open to joining, 0 does not, and neither does the player's own
    // alliance: if that is 7, an id of 7 gives false and 8 gives true.
    const bool mayJoin = _gangId < 0 || (_gangId > 0 && _gangId != Session::RoleData->gangId);
    _panelLobbyGangMember->SetData(_record, mayJoin, [this] { OnJoinCallback(); });
}

void PanelGangInfo::Refresh()
{
    AskToShow<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(this, {.gangId = _gangId},
                                                          &PanelGangInfo::OnLobbySelfGangInfoRep, StaysOpen);
}

void PanelGangInfo::OnLobbySelfGangInfoRep(const LobbySelfGangInfoRep::Data& reply)
{
    _record = Share(reply);
    OnTabChanged();
}

void PanelGangInfo::OnJoinCallback()
{
    Joining::Apply(this, _gangId, _record->name(), "PanelGangInfo");
}

// The player has been let into an alliance of the battlefield.
void PanelGangInfo::OnApply(const BattlefiedlApproveGangRes::Data& answer)
{
    // A refusal shows its error and leaves the window open.
    if (answer.result != 0) return ErrCodeManager::ShowServerError(answer.result);
    Joining::Report(answer.gangId, static_cast<int32_t>(EJoinGangApplyResult::Success));
    Membership::SetInBattle(answer.gangId);
    Close();
    GameUtils::OpenGangManagePanel();
}
