#include "client/profile/ladder/RankRewardItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "config/tables/ranking.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <algorithm>

std::string RankRewardItem::GetTitle() const
{
    if (_maxRank == OpenEnd) return ui::Format(Localization::Get("panelSituation_ranknum1"), {_minRank});
    return ui::Format(Localization::Get("panelSituation_ranknum"),
                      {_minRank == _maxRank ? std::to_string(_minRank) : fmt::format("{}-{}", _minRank, _maxRank)});
}

// "#5" is the fifth place alone, "11,20" are ten, and "21" are all from there on.
static RankRewardItem ReadPlaces(std::string_view text)
{
    const bool isOne = text.starts_with('#');
    const std::vector<int32_t> places = config::ReadInts(isOne ? text.substr(1) : text, ',');
    if (places.empty()) return {};
    return {places.front(), isOne ? places.front() : places.size() > 1 ? places[1] : RankRewardItem::OpenEnd};
}

static void Add(std::vector<config::GoodsCount>& rewards, const config::GoodsCount& more)
{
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
        RankRewardItem& tier = tiers.emplace_back(ReadPlaces(row.rank()));
        for (const config::GoodsCount& goods : config::ReadGoods(row.goods(), '|', ','))
            Add(tier._rewards, goods);
    }
    return tiers;
}

const RankRewardItem* RankRewardItem::Find(const std::vector<RankRewardItem>& tiers, int32_t position)
{
    const auto found = std::ranges::find_if(tiers, [position](const RankRewardItem& tier) {
        return position < 1 ? tier._maxRank == OpenEnd : tier._minRank <= position && position <= tier._maxRank;
    });
    return found == tiers.end() ? nullptr : &*found;
}
