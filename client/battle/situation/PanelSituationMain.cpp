/*
 * Builds the tabbed window of the situation once the server has answered about special NPCs. Start
 * sets that question going, the answer is kept for the map, and UpdateView then adds the pages the
 * battlefield offers and selects the one SetData named. Later answers only replace the list. The
 * story page is remembered on its own, since a change of tab and the button for its dialog both
 * reach into it.
 */
#include "client/battle/situation/PanelSituationMain.h"

#include "client/battle/situation/PanelBattleRank.h"
#include "client/battle/situation/PanelGangSituationMap.h"
#include "client/battle/situation/PanelPlotRecord.h"
#include "client/battle/situation/PanelSituation.h"
#include "client/battle/situation/PanelSituationBattlePlot.h"
#include "client/battle/situation/PanelSituationSpecialProduct.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelSituationMain, nodes(TabCom, Tab0, TitleResourceCom), clicks(OnBtnCloseClick, OnShowPlotDialogClick),
      controllers(Exclamation));

Ref<PanelSituationMain> PanelSituationMain::_instance;

static int32_t At(PanelSituationMain::TabName tab)
{
    return static_cast<int32_t>(tab);
}

void PanelSituationMain::SetData(TabName tabName, int32_t tab2Index)
{
    _curTabName = tabName;
    _tab2Index = tab2Index;
    SkeinPanel::SetData();
}

void PanelSituationMain::Start()
{
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetProtocol();
    SetStart();
}

void PanelSituationMain::SendProtocol()
{
    AskToShow<SpecialNpcShowReq, SpecialNpcShowRes>(this, {}, &PanelSituationMain::OnSpecialNpcShowRes);
}

void PanelSituationMain::OnSpecialNpcShowRes(const SpecialNpcShowRes::Data& reply)
{
    // Kept first, because the pages that UpdateAfterProtocol may bring about read it through
    // NpcShowList.
    _serverNpcShowList = reply.npcs;
    UpdateAfterProtocol();
}

// Once: later lists are for the map alone.
void PanelSituationMain::UpdateView()
{
    if (_tabController) return;
    AddPages();
    PanelSituation::SendVoteDetail();
}

void PanelSituationMain::AddPages()
{
    AddTab<PanelSituation>(At(TabName::PanelSituation));
    AddTab<PanelBattleRank>(At(TabName::PanelBattleRank))->SetData(static_cast<PanelBattleRank::TabName>(_tab2Index));
    // Each page has the fixed index of its TabName, so one left out doesn't shift the others:
    // PanelBattleRank stays 2 without a story.
    if (Offers("Campaign_IsShow", BattleKinds::IsPlotBattlefield(CurrentBattle::Id())))
        _panelSituationBattle = AddTab<PanelSituationBattlePlot>(At(TabName::PanelSituationBattlePlot));
    if (Offers("Race_IsShow", GameUtils::CanShowPlotRecord()))
        AddTab<PanelPlotRecord>(At(TabName::PanelRecordSituation));
    if (Offers("Produce_isShow", GameUtils::IsShowProduceGoods()))
        AddTab<PanelSituationSpecialProduct>(At(TabName::PanelSituationSpecialProduct));
    AddTab<PanelGangSituationMap>(At(TabName::PanelGangSituationMap));
    _tabController->SetSelectedIndex(At(_curTabName));
    InitTabs();
}

bool PanelSituationMain::Offers(const char* controller, bool isOffered) const
{
    // False is page 0 and true page 1, so the tab is switched off as well as on.
    TabCom->GetController(controller)->SetSelectedIndex(isOffered);
    return isOffered;
}

void PanelSituationMain::OnTabChanged()
{
    const bool isPlot = _tabController->GetSelectedIndex() == At(TabName::PanelSituationBattlePlot);
    SetPage("Exclamation", isPlot);
    // Without a story there's no page to fill; with one, each change to this tab asks the server
    // again.
    if (isPlot && _panelSituationBattle) _panelSituationBattle->SetData();
}

void PanelSituationMain::OnShowPlotDialogClick(ui::Event&)
{
    if (_panelSituationBattle) _panelSituationBattle->OnShowPlotDialog();
}

void PanelSituationMain::OnBtnCloseClick(ui::Event&)
{
    Close();
}
