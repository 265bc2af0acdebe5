/*
 * Reads the reward tiers of a ranking from its table and finds the one that applies to a position.
 * Tiers keep the order of the table, and Find returns the first match.
 */
#include "client/profile/ladder/RankRewardItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "config/tables/ranking.h"
#include "toolkit/design/Format.h"

#include <algorithm>

std::string RankRewardItem::GetTitle() const
{
    return ui::Format(Localization::Get(_places.IsOpen() ? "panelSituation_ranknum1" : "panelSituation_ranknum"),
                      {_places.Text()});
}

static void Add(std::vector<config::GoodsCount>& rewards, const config::GoodsCount& more)
{
    // Goods listed twice in a tier become one entry: 2 and then 3 of the same id give a single
    // count of 5.
    const auto there = std::ranges::find(rewards, more.goodsId, &config::GoodsCount::goodsId);
    if (there == rewards.end())
        rewards.push_back(more);
    else
        there->count += more.count;
}

std::vector<RankRewardItem> RankRewardItem::Load(int32_t rankId)
{
    std::vector<RankRewardItem> tiers;
    for (const RankReward& row : Config<TRankReward>()._data) {
        if (row.id != rankId) continue;
        // This reference holds only until the next emplace_back, so it must not be used beyond its
        // own pass of the loop.
        RankRewardItem& tier = tiers.emplace_back(RankRewardItem{._places = config::Places::Read(row.rank())});
        for (const config::GoodsCount& goods : config::ReadGoods(row.goods(), '|', ','))
            Add(tier._rewards, goods);
    }
    return tiers;
}

const RankRewardItem* RankRewardItem::Find(const std::vector<RankRewardItem>& tiers, int32_t position)
{
    const auto found = std::ranges::find_if(tiers, [position](const RankRewardItem& tier) {
        return position < 1 ? tier._places.IsOpen() : tier._places.Has(position);
    });
    // Points into the caller's vector, which has to stay alive and unchanged while the result is
    // used.
    return found == tiers.end() ? nullptr : &*found;
}
