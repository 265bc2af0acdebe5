#pragma once

#include <cstdint>

namespace standin {

// How often the time of troops passes in that of everybody else, so that nobody has to wait for a long march.
struct Pace {
    int32_t times = 1;
};

}
