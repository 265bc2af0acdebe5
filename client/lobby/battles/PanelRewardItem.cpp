#include "client/lobby/battles/PanelRewardItem.h"

#include "client/ui/goods/RewardIcons.h"
#include "toolkit/widgets/Text.h"

#include <algorithm>

PANEL(PanelRewardItem, nodes(RankText, GItemList));

void PanelRewardItem::SetData(std::string givenRank, std::vector<config::GoodsCount> givenGoods)
{
    _rank = std::move(givenRank);
    _goods = std::move(givenGoods);
    SkeinPanel::SetData();
}

void PanelRewardItem::UpdateView()
{
    std::string ranks = _rank;
    std::erase(ranks, '#');
    std::ranges::replace(ranks, ',', '-');
    RankText->SetText(ranks);
    ShowRewards(GItemList, _goods);
}
