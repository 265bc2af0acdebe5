#pragma once

#include "engine/maths/Quaternion.h"

#include <algorithm>
#include <cmath>

// In degrees.
inline float AngleBetween(engine::Quaternion a, engine::Quaternion b)
{
    const float same = std::min(std::abs(glm::dot(a, b)), 1.0f);
    return same > 0.999999f ? 0 : glm::degrees(2 * std::acos(same));
}

// The short way, a share of it: cheap, and good for small steps.
inline engine::Quaternion Blend(engine::Quaternion from, engine::Quaternion to, float share)
{
    share = std::clamp(share, 0.0f, 1.0f);
    return glm::normalize(from * (1 - share) + to * (glm::dot(from, to) < 0 ? -share : share));
}

inline engine::Quaternion TurnTowards(engine::Quaternion from, engine::Quaternion to, float degrees)
{
    const float angle = AngleBetween(from, to);
    return angle <= degrees ? to : glm::slerp(from, to, degrees / angle);
}
