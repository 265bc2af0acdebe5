/*
 * Joins four ladder panels as tabs of one window. SetData may come before or after Start: it
 * stores the tab, and whichever runs later selects it.
 */
#include "client/profile/ladder/PanelTiantiMain.h"

#include "client/profile/ladder/PanelHistoryTiantiRankMain.h"
#include "client/profile/ladder/PanelHistoryToptenMain.h"
#include "client/profile/ladder/PanelTiantiRankMain.h"
#include "client/profile/results/PanelMMRAchievementsMain.h"
#include "client/ui/goods/PanelTitleResource.h"

PANEL(PanelTiantiMain, nodes(TabCom, Tab0, TitleResourceCom), clicks(OnCloseClick));

void PanelTiantiMain::SetData(int32_t tab)
{
    _showTab = tab;
    // Before the start the tab is only remembered, and Start selects it once the tabs are added.
    if (IsStart()) _tabController->SetSelectedIndex(_showTab);
}

void PanelTiantiMain::Start()
{
    AddTab<PanelHistoryTiantiRankMain>(e_hallOfFameTab);
    AddTab<PanelHistoryToptenMain>(e_MMRTopTab);
    AddTab<PanelMMRAchievementsMain>(e_MMRTab);
    AddTab<PanelTiantiRankMain>(e_MMRRank);
    _tabController->SetSelectedIndex(_showTab);
    InitTabs();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetStart();
}
