#pragma once

#include "config/GoodType.h"
#include "protocol/messages/common/map.h"

#include <algorithm>
#include <cstdint>
#include <map>

namespace standin {

// What a player has on a battlefield, beside the money in his purse. All of his cities share it.
struct Depot {
    std::map<int32_t, int32_t> goods{{qv::GT_PEOPLE, 1200},
                                     {qv::GT_STEEL, 1200},
                                     {qv::GT_RUBBER, 300},
                                     {qv::GT_OIL, 800},
                                     {qv::GT_FOOD, 900},
                                     {qv::GT_FUEL, 700},
                                     {qv::GT_BULLET, 500},
                                     {1001, 30},
                                     {1002, 8},
                                     {1003, 12},
                                     {1004, 6},
                                     {1005, 4}};
    std::map<int32_t, int32_t> made{}; // by factories, so far

    // What cities bring in by themselves.
    static constexpr int32_t Grown[] = {qv::GT_PEOPLE, qv::GT_STEEL, qv::GT_OIL, qv::GT_RUBBER};
    static constexpr int32_t AMinute = 10, Most = 5000;

    void Grow()
    {
        for (const int32_t id : Grown)
            goods[id] = std::min(Most, goods[id] + AMinute);
    }
    void Make(int32_t id, int32_t count)
    {
        goods[id] += count;
        made[id] += count;
    }
    bool Take(int32_t id, int32_t count)
    {
        if (count < 0 || goods[id] < count) return false;
        goods[id] -= count;
        return true;
    }
};
// Of a battle, by role.
using Depots = std::map<int64_t, Depot>;

}
