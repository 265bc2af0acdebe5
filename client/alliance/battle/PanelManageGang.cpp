#include "client/alliance/battle/PanelManageGang.h"

#include "client/alliance/battle/PanelGangApproval.h"
#include "client/alliance/battle/PanelGangDetail.h"
#include "client/alliance/battle/PanelGangDiplomacy.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/Membership.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelManageGang, nodes(TabCom, Tab0, TitleRes), clicks(OnCloseClick, OnShowDescClick));

void PanelManageGang::OnCreate()
{
    // The player may be sent away.
    Membership::Changed().Add(this, [this] {
        if (GameUtils::GangId() != _gangId) Close();
    });
    Listen<NotifyRoleGangChange>(&PanelManageGang::OnNotifyRoleGangChange);
}

// Others come and go. Whoever reads is not held up by that.
void PanelManageGang::OnNotifyRoleGangChange(const NotifyRoleGangChange::Data& change)
{
    if (change.roleId == PlayerManager::MainPlayer()._id) return;
    const auto isOfRole = [&](const auto& member) { return member->roleId == change.roleId; };
    if (_members && std::ranges::any_of(_members->gangMemberList, isOfRole) != (change.gangId == _gangId))
        Request(Asking::Quietly);
}

void PanelManageGang::SetData(int64_t id)
{
    _gangId = id;
    if (IsStart()) Refresh();
    SkeinPanel::SetData();
}

void PanelManageGang::Start()
{
    _panelGangDetail = AddTab<PanelGangDetail>(Detail);
    AddTab<PanelGangDiplomacy>(Diplomacy);
    AddTab<PanelGangApproval>(Approval)->OnChanged.Add(this, &PanelManageGang::Refresh);
    _panelGangDetail->OnChanged.Add(this, &PanelManageGang::Refresh);
    InitTabs();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleRes)->SetData();
    SetStart();
    Refresh();
}

void PanelManageGang::Refresh()
{
    Request(Asking::Data);
}

void PanelManageGang::Request(Asking how)
{
    const auto giveUp = [this] {
        if (!_members) Close();
    };
    AskToShow<LogicGangMembersReq, LogicGangMembersRep>(this, {.gangId = _gangId},
                                                        &PanelManageGang::OnLogicGangMembersRep, giveUp, how);
}

void PanelManageGang::OnLogicGangMembersRep(const LogicGangMembersRep::Data& reply)
{
    _members = Share(reply);
    if (_tabController->GetSelectedIndex() == Detail) _panelGangDetail->SetData(_gangId, _members);
}

// Allies come and go without a word.
void PanelManageGang::OnTabChanged()
{
    if (IsStart() && _tabController->GetSelectedIndex() == Detail) Refresh();
}

void PanelManageGang::OnShowDescClick(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog(Localization::Get("HELP_BATTLE_GANG"));
}
