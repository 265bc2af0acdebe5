/*
 * Builds the five tabs of the season panel and keeps the red marks on two of them up to date. A
 * tab asked for before Start is only remembered and gets selected there; later, JumpTab switches
 * at once. The marks are read once in Start and again whenever ActiviteButtonManager reports a
 * change.
 */
#include "client/profile/seasons/PanelSeason.h"

#include "client/events/entries/ActiviteButtonManager.h"
#include "client/profile/seasons/PanelSeasonGangRank.h"
#include "client/profile/seasons/PanelSeasonInfo.h"
#include "client/profile/seasons/PanelSeasonMission.h"
#include "client/profile/seasons/PanelSeasonReward.h"
#include "client/profile/seasons/PanelSeasonRoleRank.h"
#include "client/ui/goods/PanelTitleResource.h"

PANEL(PanelSeason, nodes(TabCom, Tab0, TitleResourceCom, RewardTab, MissionTab), clicks(OnCloseClick));

void PanelSeason::JumpTab(Tab tab)
{
    _jumpTab = tab;
    if (IsStart()) _tabController->SetSelectedIndex(_jumpTab);
}

void PanelSeason::Start()
{
    // Each page is added under its Tab value, the same number that the tab controller takes as its
    // index.
    AddTab<PanelSeasonInfo>(Info);
    // The reward page gets a way to send the player over to the missions.
    AddTab<PanelSeasonReward>(Reward)->SetData([this] { JumpTab(Mission); });
    AddTab<PanelSeasonMission>(Mission);
    AddTab<PanelSeasonRoleRank>(RoleRank);
    AddTab<PanelSeasonGangRank>(GangRank);
    _tabController->SetSelectedIndex(_jumpTab);
    InitTabs();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    ActiviteButtonManager::Instance()->Changed.Add(this, &PanelSeason::UpdateTip);
    UpdateTip();
    // Comes last, so that JumpTab leaves the controller alone until the tabs are there.
    SetStart();
}

// Something can be claimed.
void PanelSeason::UpdateTip()
{
    RewardTab->GetController("red")->SetSelectedIndex(ActiviteButtonManager::Instance()->HasSeasonReward());
    MissionTab->GetController("red")->SetSelectedIndex(DeadlineMissionManager::Instance()->CanGetSeasonReward());
}
