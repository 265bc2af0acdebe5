#pragma once

#include "config/tables/Lists.h"
#include "standin/world/Role.h"

namespace standin {

// Puts a reward into the purse, so many times.
inline void Give(Role& role, const std::vector<config::GoodsCount>& reward, int32_t times = 1)
{
    for (const auto& [id, count] : reward)
        Give(role, Purse::Goods{{id, count * times}});
}

}
