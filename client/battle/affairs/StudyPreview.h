#pragma once

#include <cstdint>

// What studying leadership would lead to: levels are passed one after the other, each by its own experience.
struct StudyPreview {
    int32_t level = 0;
    int64_t exp = 0; // within that level

    // Experience on top of what was reached, which it includes.
    static StudyPreview Of(int32_t level, int64_t exp);

    static int32_t TopLevel();
    // Leadership that a level gives, and the experience that fills it.
    static int32_t PointsOf(int32_t level);
    static int32_t ExpOf(int32_t level);
};
