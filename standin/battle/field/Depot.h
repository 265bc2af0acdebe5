#pragma once

#include "config/GoodType.h"
#include "standin/world/Purse.h"

#include <algorithm>

namespace standin {

// What lies in a city: resources, supplies and weapons, also those that beginners can't make yet: their troops are
// refilled with them. All else is in its owner's purse.
struct Depot {
    Purse::Goods goods{{qv::GT_PEOPLE, 1200},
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
                       {1005, 4},
                       {1006, 4},
                       {1101, 4},
                       {1102, 2},
                       {1103, 2},
                       {1201, 2},
                       {1202, 2}};

    static bool Holds(int32_t id)
    {
        constexpr int32_t FirstWeapon = 1001, LastWeapon = 1299;
        return (id >= qv::GT_PEOPLE && id <= qv::GT_OIL) || (id >= qv::GT_FOOD && id <= qv::GT_BULLET) ||
               (id >= FirstWeapon && id <= LastWeapon);
    }

    // What a city brings in by itself.
    static constexpr int32_t Grown[] = {qv::GT_PEOPLE, qv::GT_STEEL, qv::GT_OIL, qv::GT_RUBBER};
    static constexpr int32_t AMinute = 10, Most = 5000;

    // Gives what has come.
    Purse::Goods Grow()
    {
        Purse::Goods more;
        for (const int32_t id : Grown)
            goods[id] += more[id] = std::clamp(Most - goods[id], 0, AMinute);
        return more;
    }
    // As much as there is, if it is less.
    int32_t Take(int32_t id, int32_t count)
    {
        const int32_t taken = std::clamp(count, 0, goods[id]);
        goods[id] -= taken;
        return taken;
    }
};

}
