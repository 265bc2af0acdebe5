#pragma once

#include "config/GoodType.h"

#include <cstdint>
#include <functional>
#include <map>

namespace standin {

class Role;

// All that a role owns, from its gold to what is in its bag: one purse for lobby and battle. Only money isn't there:
// each battle has its own (Staff.h). Features take and bring with Pay and Give (Role.h) alone, which know the reason
// when there is too little.
class Purse {
public:
    using Goods = std::map<int32_t, int32_t>; // numbers, by the goods' ids

    int32_t Count(int32_t id) const;
    // What the cost asks too much of; 0 when there is enough of everything.
    int32_t FindLacking(const Goods& cost) const;
    const Goods& All() const { return goods; }
    // As a new role begins.
    void Set(int32_t id, int32_t number);

    std::function<void()> onChange;

private:
    friend int32_t Pay(Role& role, const Goods& cost);
    friend void Give(Role& role, const Goods& goods);

    void Take(const Goods& cost);
    void Add(const Goods& more);

    Goods goods{{qv::GT_GOLD, 20000},
                {qv::GT_DIAMOND, 300},
                {qv::GT_CRYSTAL, 50},
                {2001, 2},
                {2002, 3},
                {2004, 1},
                {2005, 3},
                {2007, 1},
                {2008, 4},
                {2201, 10},
                {2202, 2},
                {2301, 150},
                {2302, 30},
                {8017, 20},
                {2401, 1},   // hands out the points of research anew
                {18001, 12}, // call officers
                {18002, 1},  // opens a plan
                {18101, 1},  // officers
                {18102, 1},
                {18106, 1},
                {18107, 1},
                {18204, 12}, // what unlocks them
                {18212, 30},
                {2421, 1},   // makes up a day
                {2422, 9},   // turn the wheel of fortune
                {2790, 40}}; // flip cards and draw prizes
};

}
