#pragma once

#include <cstdint>

namespace standin {

// With which of its trees of the lobby a role fights. One that nobody has asked for leaves the screen free.
struct TechChoice {
    int32_t tree = 2; // 1 airman, 2 tanker, 3 cannoneer; 0: none
};

}
