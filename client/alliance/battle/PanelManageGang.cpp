/*
 * Holds the three tabs about the player's alliance and fetches the member list for the first.
 * Refresh asks, the reply is kept in _members, and OnTabChanged passes it on to the detail tab. A
 * change in the detail or approval tab leads back to Refresh.
 */
#include "client/alliance/battle/PanelManageGang.h"

#include "client/alliance/battle/PanelGangApproval.h"
#include "client/alliance/battle/PanelGangDetail.h"
#include "client/alliance/battle/PanelGangDiplomacy.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/Membership.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelManageGang, nodes(TabCom, Tab0, TitleRes), clicks(OnCloseClick, OnShowDescClick));

void PanelManageGang::SetData(int64_t id)
{
    _gangId = id;
    // Before Start only the id is noted, as Start ends with a Refresh of its own.
    if (IsStart()) Refresh();
}

void PanelManageGang::Start()
{
    _panelGangDetail = AddTab<PanelGangDetail>(Detail);
    AddTab<PanelGangDiplomacy>(Diplomacy);
    AddTab<PanelGangApproval>(Approval)->OnChanged.Add(this, &PanelManageGang::Refresh);
    _panelGangDetail->OnChanged.Add(this, &PanelManageGang::Refresh);
    // The panel closes once the player has no alliance, whichever way he lost it.
    Membership::Changed().Add(this, [this] {
        if (!GameUtils::HaveGang()) Close();
    });
    InitTabs();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleRes)->SetData();
    SetStart();
    Refresh();
}

void PanelManageGang::Refresh()
{
    AskToShow<LogicGangMembersReq, LogicGangMembersRep>(this, {.gangId = _gangId},
                                                        &PanelManageGang::OnLogicGangMembersRep);
}

void PanelManageGang::OnLogicGangMembersRep(const LogicGangMembersRep::Data& reply)
{
    _members = Share(reply);
    SkeinPanel::SetData();
    OnTabChanged();
}

void PanelManageGang::OnTabChanged()
{
    // This also runs when a reply comes. Before the first one there is nothing to pass on, and a
    // reply that comes on another tab waits in _members until Detail is chosen.
    if (_members && _tabController->GetSelectedIndex() == Detail) _panelGangDetail->SetData(_gangId, _members);
}

void PanelManageGang::OnShowDescClick(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog(Localization::Get("HELP_BATTLE_GANG"));
}
