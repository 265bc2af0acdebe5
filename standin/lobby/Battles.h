#pragma once

#include <cstdint>

namespace standin {

// Which battles there are. The first battlefield is learnt on alone; on each other one everybody meets.
struct Battles {
    static constexpr int32_t FirstBattlefield = 1;

    // The number of the battle, as clients name it.
    static int32_t On(int32_t battlefield, int64_t role)
    {
        return battlefield == FirstBattlefield ? static_cast<int32_t>(role) : Shared + battlefield;
    }

private:
    static constexpr int32_t Shared = 1000000;
};

}
