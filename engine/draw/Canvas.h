#pragma once

#include "engine/maths/Colour.h"
#include "engine/maths/Rect.h"

#include <memory>
#include <span>
#include <string_view>

namespace engine {

class Batch;
class TextLayout;
class Texture;

// One colour, or two with an even change from one to the other.
struct Paint {
    enum class Way : uint8_t { Down, Right };

    Colour from, to;
    Way way = Way::Down;

    Paint(Colour colour) : from(colour), to(colour) {}
    Paint(Colour from, Colour to, Way way = Way::Down) : from(from), to(to), way(way) {}
};

struct Corners {
    float topLeft = 0, topRight = 0, bottomRight = 0, bottomLeft = 0;

    Corners() = default;
    Corners(float all) : topLeft(all), topRight(all), bottomRight(all), bottomLeft(all) {}
    Corners(float topLeft, float topRight, float bottomRight, float bottomLeft)
        : topLeft(topLeft), topRight(topRight), bottomRight(bottomRight), bottomLeft(bottomLeft)
    {
    }
};

// Draws flat pictures: panels over the screen or in the world. Units are pixels, with the origin at the top left, as
// the transform says. Everything between Begin and End goes out in a few calls; edges are smooth at any scale. All
// canvases share their glyphs: one draws after the other.
class Canvas {
public:
    Canvas();
    ~Canvas();

    // Over the whole of what is being drawn on, so many units wide and high.
    void Begin(Vector2 size);
    // On a plane in space: the matrix leads from units (y down) to clip space.
    void Begin(const Matrix& toClip);
    void End();

    // Everything below holds until the Pop that belongs to the last Push.
    void Push();
    void Pop();
    void Move(Vector2 by);
    void Scale(Vector2 by);
    // Degrees, clockwise.
    void Rotate(float degrees);
    // Draws only within the rectangle, and within the clips before.
    void Clip(const Rect& rect);
    void Alpha(float factor);
    void Tint(Colour factor);
    void Grey();

    // False when nothing in the rectangle would show: a reason not to draw it at all.
    bool Shows(const Rect& rect) const;

    void Fill(const Rect& rect, const Paint& paint, const Corners& corners = {});
    // The line lies inside the rectangle.
    void Outline(const Rect& rect, float width, const Paint& paint, const Corners& corners = {});
    // A soft copy of the shape that reaches out by the blur; for below what casts it.
    void Shadow(const Rect& rect, float blur, Colour colour, const Corners& corners = {});

    // With a line of its own width, or filled.
    void Ellipse(const Rect& rect, const Paint& paint, float line = 0);
    // Part of a disc or, with an inner radius, of a ring. Degrees, clockwise from the top.
    void Pie(Vector2 centre, float radius, float from, float to, const Paint& paint, float innerRadius = 0);
    void Line(std::span<const Vector2> points, float width, Colour colour, bool closed = false);

    // A shape of one colour, told as a path within 24 by 24 units ("M4 12L20 4V20Z": M, L, H, V, C, Q and Z, small
    // letters count from the last point). It fits into the rectangle without being stretched.
    void Icon(std::string_view path, const Rect& rect, const Paint& paint);

    void Image(Texture& texture, const Rect& rect, Colour tint = {});
    // The source is in pixels of the texture, from its top left.
    void Image(Texture& texture, const Rect& source, const Rect& rect, Colour tint = {});
    // The corners keep their size, the middle (a part of the source, from the source's top left) stretches.
    void NineParts(Texture& texture, const Rect& source, const Rect& middle, const Rect& rect, Colour tint = {});

    void Text(const TextLayout& text, Vector2 topLeft);

private:
    std::shared_ptr<Batch> batch;
};

}
