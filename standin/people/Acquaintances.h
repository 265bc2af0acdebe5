/*
 * Keeps a role's friends and blocked roles as plain lists of ids, searched one by one.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

namespace standin {

// By their ids: role.Kept<Acquaintances>().
struct Acquaintances {
    std::vector<int64_t> friends, blocked;

    bool HasBlocked(int64_t role) const { return std::ranges::find(blocked, role) != blocked.end(); }
};

}
