/*
 * Holds an object's level with its current and highest hit points, copied at one moment.
 */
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

    // None out of view.
    static std::optional<Strength> Of(const MapObjId& id);
};
