#pragma once

#include "config/tables/Lists.h"
#include "standin/world/Role.h"

namespace standin {

// What a row of a table promises, so many times.
inline void GiveReward(Role& role, const std::vector<config::GoodsCount>& reward, int32_t times = 1)
{
    for (const auto& [id, count] : reward)
        Give(role, Purse::Goods{{id, count * times}});
}

}
