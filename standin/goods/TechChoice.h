#pragma once

#include <cstdint>

namespace standin {

// With which of its trees of the lobby a role fights: the one that it knows best, until it chooses. So nobody has to be
// asked, and the screen stays free.
struct TechChoice {
    int32_t tree = 2; // 1 airman, 2 tanker, 3 cannoneer; 0: none
    bool isOfPlayer = false;
};

}
