/*
 * Breaks the battle's income down into rows of money, experience and battle score. The details
 * panel picks its pages from the battlefield's configuration and the result, then ShowIncome makes
 * one row for each kind in the player's list and, on an alliance battlefield, in the alliance's.
 * Each row keeps its own bean and kind, so it can draw itself without the whole result.
 */
#include "client/profile/results/PanelBattlefieldResultRewardDetails.h"

#include "client/core/ConfigSets.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/battlefield.h"

#include <fmt/format.h>

#include <array>

PANEL(PanelBattlefieldResultRewardDetails, nodes(RewardItemList, GangRewardItemList),
      controllers(Contr_Battlefield_Details, CityRewardTitle));
PANEL(PanelBattlefieldResultPersonalItem,
      nodes(PersonalRankLabel, PersonalScoreLabel, WinLoseIncomeLabel, TotalIncomeLabel), controllers(iconState));
PANEL(PanelBattlefieldResultGangItem, nodes(PersonalRankLabel, TotalIncomeLabel), controllers(iconState));

void PanelBattlefieldResultRewardDetails::SetData(const Shared<BattlefieldResult>& result)
{
    _data = result;
    SkeinPanel::SetData();
}

template <class Item, class Block>
static void ShowIncome(const Ref<ui::List>& list, const Block& block)
{
    // The place in this array is the kind handed to the row, which uses it as the page of
    // "iconState": money is 0, exp 1, battleScore 2. A change of order here has to be matched by
    // the pages.
    SkeinTools::SetGListData<Item>(list, std::array{block.money, block.exp, block.battleScore},
                                   [](Item& item, auto& income, int32_t kind) { item.SetData(income, kind); });
}

void PanelBattlefieldResultRewardDetails::UpdateView()
{
    const Battlefield* battlefield = Config<TBattlefield>().Get(_data->originalType);
    // A battlefield missing from the table counts as one without alliances, so the second list is
    // then not filled.
    const bool isOfGangs = battlefield && battlefield->memberType == Battlefield::Alliances;
    Panel->GetController("Contr_Battlefield_Details")->SetSelectedIndex(!isOfGangs);
    Panel->GetController("CityRewardTitle")
        ->SetSelectedIndex(_data->result != LobbyBattlefieldHistoryDetailRes::Champion);
    ShowIncome<PanelBattlefieldResultPersonalItem>(RewardItemList, _data->privateIncome);
    if (isOfGangs) ShowIncome<PanelBattlefieldResultGangItem>(GangRewardItemList, _data->gangIncome);
}

void PanelBattlefieldResultPersonalItem::SetData(const LobbyPrivateIncomeBean& income, int32_t kind)
{
    _data = income;
    _incometype = kind;
    SkeinPanel::SetData();
}

void PanelBattlefieldResultPersonalItem::UpdateView()
{
    Panel->GetController("iconState")->SetSelectedIndex(_incometype);
    PersonalRankLabel->SetText(std::to_string(_data.privateScore));
    PersonalScoreLabel->SetText(std::to_string(_data.gangRankIncome));
    // The amount comes first and the percentage in brackets: 120 with an addition of 20 reads "120
    // (20%)".
    WinLoseIncomeLabel->SetText(fmt::format("{} ({}%)", _data.campWinIncome, _data.campWinAddition));
    TotalIncomeLabel->SetText(std::to_string(_data.totalIncome));
}

void PanelBattlefieldResultGangItem::SetData(const LobbyGangIncomeBean& income, int32_t kind)
{
    _data = income;
    _incometype = kind;
    SkeinPanel::SetData();
}

void PanelBattlefieldResultGangItem::UpdateView()
{
    Panel->GetController("iconState")->SetSelectedIndex(_incometype);
    PersonalRankLabel->SetText(std::to_string(_data.gangRankIncome));
    TotalIncomeLabel->SetText(std::to_string(_data.totalIncome));
}
