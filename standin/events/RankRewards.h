#pragma once

#include "config/tables/Lists.h"
#include "config/tables/Places.h"
#include "config/tables/ranking.h"
#include "standin/world/World.h"

namespace standin {

// What a place in a ranking brings; nothing without a row of that group for it.
inline std::vector<config::GoodsCount> RankReward(const World& world, int32_t group, int32_t place)
{
    const auto rows = world.content.ReadTable<qv::TRankReward>("trank_reward");
    for (const qv::RankReward& row : rows._data)
        if (row.id == group && config::Places::Read(row._rank).Has(place))
            return config::ReadGoods(row._goods, '|', ',');
    return {};
}

}
