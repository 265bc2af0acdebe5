#pragma once

#include "engine/maths/Vector.h"

#include <algorithm>

namespace engine {

// Left, top, width and height, with the origin at the top left.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    float Right() const { return x + width; }
    float Bottom() const { return y + height; }
    Vector2 Centre() const { return {x + width / 2, y + height / 2}; }
    bool IsEmpty() const { return !(width > 0 && height > 0); }
    bool Contains(Vector2 point) const
    {
        return point.x >= x && point.y >= y && point.x < Right() && point.y < Bottom();
    }
    // Smaller by so much on every side; larger for a negative number.
    Rect Inset(float by) const { return {x + by, y + by, width - 2 * by, height - 2 * by}; }
    Rect Moved(Vector2 by) const { return {x + by.x, y + by.y, width, height}; }
    bool Touches(const Rect& other) const
    {
        return x < other.Right() && y < other.Bottom() && other.x < Right() && other.y < Bottom();
    }
    // What both cover; empty when they do not meet.
    Rect Common(const Rect& other) const
    {
        const float left = std::max(x, other.x), top = std::max(y, other.y);
        return {left, top, std::max(0.f, std::min(Right(), other.Right()) - left),
                std::max(0.f, std::min(Bottom(), other.Bottom()) - top)};
    }
    friend bool operator==(const Rect&, const Rect&) = default;
};

}
