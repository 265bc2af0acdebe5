#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>
#include <string>

// In the order in which they wait for each other: the last kind plays first.
enum class MarqueeType { e_GM, e_nuclear, e_ConditionalTrigger };

// One announcement.
struct CommonMarqueeInfoStruct {
    MarqueeType type = MarqueeType::e_GM;
    int64_t key = 0; // of an announcement that the lobby holds
    std::string content;
    // For whom it is: battlefields, separated by ";". Empty or "0": for everyone.
    std::string battleIds;
    // The place on the battlefield that it tells of, or nothing.
    engine::Vector2 jumpPos{};
    // The later one of a kind plays first.
    int64_t order = 0;
};
