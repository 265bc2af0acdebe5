#pragma once

#include "config/tables/Lists.h"
#include "config/tables/Places.h"

// What the places of a ranking are rewarded with, from one to another.
struct RankRewardItem {
    config::Places _places;
    std::vector<config::GoodsCount> _rewards;

    std::string GetTitle() const;

    // Of a ranking, as the table has them.
    static std::vector<RankRewardItem> Load(int32_t rankId);
    // Who has no place (-1) gets what is there for all others. There may be nothing.
    static const RankRewardItem* Find(const std::vector<RankRewardItem>& tiers, int32_t position);
};
