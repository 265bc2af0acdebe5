/*
 * Holds the three ranking pages as tabs and opens on the one asked for. SetData may come before or
 * after Start, and _showTab bridges the gap.
 */
#include "client/profile/rankings/PanelRankingMain.h"

#include "client/profile/rankings/PanelCadetRankingMain.h"
#include "client/profile/rankings/PanelLeagueRankingMain.h"
#include "client/profile/rankings/PanelPersonalRankingMain.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelRankingMain, nodes(TabCom, Tab0, TitleResourceCom), clicks(OnDescClick, OnCloseClick));

void PanelRankingMain::SetData(int32_t tab)
{
    _showTab = tab;
    // Before Start the tabs are not added yet; Start then applies the stored index itself.
    if (IsStart()) _tabController->SetSelectedIndex(_showTab);
}

void PanelRankingMain::Start()
{
    AddTab<PanelPersonalRankingMain>(e_personalTab);
    AddTab<PanelLeagueRankingMain>(e_gangTab);
    AddTab<PanelCadetRankingMain>(e_cadetTab);
    _tabController->SetSelectedIndex(_showTab);
    InitTabs();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetStart();
}

void PanelRankingMain::OnDescClick(ui::Event&)
{
    // Ordered like ERankingTabType, as the selected index picks the key: tab 1 gives
    // HELP_LOBBY_GANG_RANK.
    constexpr const char* Help[] = {"HELP_LOBBY_RANK", "HELP_LOBBY_GANG_RANK", "HELP_LOBBY_NOOB_RANK"};
    UIManager::Instance()->ShowTextDialog(Help[_tabController->GetSelectedIndex()]);
}
