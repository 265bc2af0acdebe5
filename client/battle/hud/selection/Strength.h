#pragma once

#include "client/names.h"

#include <cstdint>
#include <optional>

namespace qv {
struct MapObjId;
}

struct Strength {
    int32_t level = 0;
    int64_t points = 0, most = 0;

    // From the map, or else as the list of the player's troops has told it. None when neither knows the object.
    static std::optional<Strength> Of(const MapObjId& id);
};
