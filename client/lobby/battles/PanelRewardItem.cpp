/*
 * Draws one row of rewards: SetData keeps the rank and its goods, and UpdateView turns the rank
 * into readable text and the goods into icons.
 */
#include "client/lobby/battles/PanelRewardItem.h"

#include "client/ui/goods/RewardIcons.h"
#include "config/tables/Places.h"
#include "toolkit/widgets/Text.h"

PANEL(PanelRewardItem, nodes(RankText, GItemList));

void PanelRewardItem::SetData(std::string givenRank, std::vector<config::GoodsCount> givenGoods)
{
    _rank = std::move(givenRank);
    _goods = std::move(givenGoods);
    SkeinPanel::SetData();
}

void PanelRewardItem::UpdateView()
{
    RankText->SetText(config::Places::Read(_rank).Text());
    ShowRewards(GItemList, _goods);
}
