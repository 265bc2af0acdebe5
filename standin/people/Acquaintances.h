#pragma once

#include <cstdint>
#include <vector>

namespace standin {

// By their ids: role.Kept<Acquaintances>().
struct Acquaintances {
    std::vector<int64_t> friends, blocked;
};

}
