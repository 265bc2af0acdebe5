#pragma once

#include "protocol/messages/common/map.h"

#include <cmath>
#include <cstddef>

namespace standin {

// Places and ways on the map, in its units.
inline qv::Vector2D operator+(const qv::Vector2D& a, const qv::Vector2D& b)
{
    return {a.x + b.x, a.y + b.y};
}
inline qv::Vector2D operator-(const qv::Vector2D& a, const qv::Vector2D& b)
{
    return {a.x - b.x, a.y - b.y};
}
inline qv::Vector2D operator*(const qv::Vector2D& way, float factor)
{
    return {way.x * factor, way.y * factor};
}
inline float Length(const qv::Vector2D& way)
{
    return std::hypot(way.x, way.y);
}
inline float Distance(const qv::Vector2D& one, const qv::Vector2D& other)
{
    return Length(one - other);
}

constexpr float BlockSide = 64; // of the map
constexpr float Gap = 22;       // between units

inline bool Touch(const qv::Vector2D& place, const qv::Vector2D& other)
{
    return Distance(place, other) < 0.9f * Gap;
}

// So that troops which are sent to one place together don't stand in each other: a spiral, on which all have the same
// room.
inline qv::Vector2D PlaceInCompany(const qv::Vector2D& centre, size_t index)
{
    constexpr float goldenAngle = 2.4f;
    const float turn = static_cast<float>(index) * goldenAngle, distance = Gap * std::sqrt(static_cast<float>(index));
    return centre + qv::Vector2D{distance * std::cos(turn), distance * std::sin(turn)};
}

}
