#include "client/profile/seasons/PanelSeason.h"

#include "client/profile/seasons/PanelSeasonGangRank.h"
#include "client/profile/seasons/PanelSeasonInfo.h"
#include "client/profile/seasons/PanelSeasonRoleRank.h"
#include "client/ui/PanelTitleResource.h"

PANEL(PanelSeason, nodes(TabCom, Tab0, TitleResourceCom), clicks(OnCloseClick));

void PanelSeason::JumpTab(Tab tab)
{
    _jumpTab = tab;
    if (IsStart()) _tabController->SetSelectedIndex(_jumpTab);
}

void PanelSeason::Start()
{
    AddTab<PanelSeasonInfo>(Info);
    AddTab<PanelSeasonRoleRank>(RoleRank);
    AddTab<PanelSeasonGangRank>(GangRank);
    _tabController->SetSelectedIndex(_jumpTab);
    InitTabs();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetStart();
}
