/*
 * Wraps a goods panel and adds a badge when the first victory multiplies that reward. Start makes
 * the inner panel, and UpdateView fills it and looks the goods up in the first-win row.
 */
#include "client/ui/goods/PanelPartFlagGoods.h"

#include "client/core/ConfigSets.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/battlefield_reward.h"
#include "toolkit/design/Values.h"

#include <algorithm>

PANEL(PanelPartFlagGoods, nodes(FirstWinText, GoodsLoader), controllers(rewardTimes_show));

void PanelPartFlagGoods::SetData(int32_t goods, int32_t count, int32_t firstWin)
{
    _goodId = goods;
    _num = count;
    _firstWinID = firstWin;
    SkeinPanel::SetData();
}

void PanelPartFlagGoods::Start()
{
    // Must come before SetStart, as UpdateView uses the inner panel.
    _inner = SkeinManager::CreateGLoaderObject<PanelPartGoods>(GoodsLoader);
    SetStart();
}

void PanelPartFlagGoods::UpdateView()
{
    _inner->SetData(_goodId, _num);
    const BattlefieldFirstWin* reward = Config<TBattlefieldFirstWin>().Get(_firstWinID);
    // Whole ids are compared, not parts of the text: in "120|35" the goods 12 are not found.
    // Without a row there is no badge.
    const bool multiplied = reward && std::ranges::count(ui::Split(reward->_goodsId, "|"), std::to_string(_goodId)) > 0;
    Panel->GetController("rewardTimes_show")->SetSelectedIndex(multiplied);
    if (multiplied) FirstWinText->Fill({reward->multiple});
}
