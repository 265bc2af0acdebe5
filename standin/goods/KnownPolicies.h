#pragma once

#include "standin/world/Now.h"

#include <map>
#include <set>

namespace standin {

// What a role has learned, in the lobby's tree and on battlefields. One of each three to begin with.
struct KnownPolicies {
    std::set<int32_t> ids{1, 2, 4};
    std::map<int32_t, int64_t> untils{{10, Now() + 5 * 3'600'000}}; // those for a time

    // As long as that isn't over.
    const std::map<int32_t, int64_t>& ForATime();
};

}
