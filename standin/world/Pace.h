#pragma once

#include <cstdint>

namespace standin {

// How time passes in battles, so that nobody has to wait for a long march or for a vote.
struct Pace {
    int32_t times = 1;    // that of troops, while everybody else's passes once
    int32_t hasBegun = 0; // minutes before the first player comes
};

}
