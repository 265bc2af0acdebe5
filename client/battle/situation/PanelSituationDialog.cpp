/*
 * Fills the window with the rules for one kind of battlefield and the goods the player's future
 * income would bring. The rules depend on the type handed to SetData, while the goods come from
 * the server, which Start asks. The answer goes straight to the reward list and doesn't touch the
 * text.
 */
#include "client/battle/situation/PanelSituationDialog.h"

#include "client/core/texts/Localization.h"
#include "client/ui/goods/PanelPartFlagGoods.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"

PANEL(PanelSituationDialog, nodes(GRewardsList, GRulesText), clicks(OnCloseClick), controllers(income));

void PanelSituationDialog::SetData(int32_t type)
{
    _type = type;
    SkeinPanel::SetData();
}

void PanelSituationDialog::Start()
{
    AskToShow<CheckMyFutureIncomeReq, CheckMyFutureIncomeRep>(this, {}, &PanelSituationDialog::OnCheckMyFutureIncome);
    SetStart();
}

void PanelSituationDialog::UpdateView()
{
    GRulesText->SetText(Localization::Get(_type == Battlefield::Personal
                                              ? "panelSituation_info_gerenzhanchangguize"
                                              : "panelSituation_info_juntuanzhanchangguize"));
}

void PanelSituationDialog::OnCheckMyFutureIncome(const CheckMyFutureIncomeRep::Data& reply)
{
    // An answer without goods turns to page none, so the player doesn't face a blank list.
    SetPage("income", reply.rewardMap.empty() ? "none" : "some");
    SkeinTools::SetGListData<PanelPartFlagGoods>(
        GRewardsList, reply.rewardMap,
        [](auto& item, const auto& goods, int32_t) { item.SetData(goods.first, goods.second, 0); });
}

void PanelSituationDialog::OnCloseClick(ui::Event&)
{
    Close();
}
