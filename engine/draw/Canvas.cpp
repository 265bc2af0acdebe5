/*
 * Keeps the drawing state and hands shapes to a Batch that all canvases share. Push, Pop, the
 * transforms, clips and tints change just the batch's current look, which later shapes take on
 * when they are added. Most drawing calls pass straight on, while Pie and Line first build the two
 * sides of a strip in buffers shared by the whole file. Begin resets the look and End sends out
 * what was gathered, so one canvas has to reach End before another begins.
 */
#include "engine/draw/Canvas.h"

#include "engine/draw/Batch.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Outlines.h"
#include "engine/draw/Texture.h"
#include "engine/text/TextLayout.h"

#include <glm/trigonometric.hpp>

#include <algorithm>
#include <cmath>
#include <vector>

namespace engine {

namespace {

// Kept for their memory.
std::vector<Vector2> left, right;

}

Canvas::Canvas()
{
    // The static pointer is weak, so the batch with its programs and atlas goes away with the last
    // canvas, and the next canvas makes a new one.
    static std::weak_ptr<Batch> shared;
    batch = shared.lock();
    if (!batch) shared = batch = std::make_shared<Batch>();
}

Canvas::~Canvas() = default;

// Maps x from 0..width to -1..1 and y from 0..height to 1..-1, as y runs down here but up in clip
// space. A surface 3840 wide with a size of 1920 gives density 2. Density comes from the width
// alone, so the size needs the surface's proportions for edges to be crisp downwards too.
void Canvas::Begin(Vector2 size)
{
    Matrix toClip(1);
    toClip[0][0] = 2 / size.x;
    toClip[1][1] = -2 / size.y;
    toClip[3] = {-1, 1, 0, 1};
    batch->Begin(toClip, true, gpu::SurfaceSize().x / size.x);
}

void Canvas::Begin(const Matrix& toClip)
{
    // Measures one unit down from the origin on the surface, after dividing by w, to learn how
    // many pixels a unit covers. The result is rounded up to a power of two between 0.25 and 8: 3
    // pixels give 4, 20 give 8.
    const Vector4 origin = toClip * Vector4(0, 0, 0, 1), next = toClip * Vector4(0, 1, 0, 1);
    const Vector2 step = Vector2(next) / next.w - Vector2(origin) / origin.w;
    const float pixels = glm::length(step * gpu::SurfaceSize() / 2.f);
    // In steps, so that a moving camera doesn't need new glyphs all the time.
    const float density = pixels > 0.25f ? std::exp2(std::ceil(std::log2(std::min(pixels, 8.f)))) : 0.25f;
    // False turns off rounding to pixels, which has no meaning on a plane in space.
    batch->Begin(toClip, false, density);
}

void Canvas::End()
{
    batch->Flush();
}

void Canvas::Push()
{
    batch->stack.push_back(batch->now);
}

// Needs a Push since the last Begin: taking from an empty stack is undefined.
void Canvas::Pop()
{
    batch->now = batch->stack.back();
    batch->stack.pop_back();
}

void Canvas::Move(Vector2 by)
{
    // The step goes through the transform so far: after Scale by 2, moving by 10 shifts by 20.
    batch->now.place.origin = batch->now.place(by);
}

void Canvas::Scale(Vector2 by)
{
    batch->now.place.x *= by.x;
    batch->now.place.y *= by.y;
}

void Canvas::Rotate(float degrees)
{
    Flat& place = batch->now.place;
    const float angle = glm::radians(degrees), sine = std::sin(angle), cosine = std::cos(angle);
    // Both axes are copied first, since the new y needs the old x. At 90 degrees x turns to where
    // y pointed, which is down, hence clockwise.
    const Vector2 x = place.x, y = place.y;
    place.x = x * cosine + y * sine;
    place.y = y * cosine - x * sine;
}

void Canvas::Clip(const Rect& rect)
{
    Batch::Look& now = batch->now;
    const Batch::Quad quad = batch->Place(rect);
    // The box is a quick outer bound that further clips narrow. For a turned rectangle it is too
    // large at the corners, so the quad itself is kept as well and cut by later.
    now.clip = now.clipped ? now.clip.Common(quad.Box()) : quad.Box();
    now.clipped = true;
    if (!now.place.IsUpright()) now.aslant.push_back(quad);
}

void Canvas::Alpha(float factor)
{
    // Factors multiply, so 0.5 within 0.5 leaves 0.25.
    batch->now.tint.a *= factor;
}
void Canvas::Tint(Colour factor)
{
    batch->now.tint = Times(batch->now.tint, factor);
}
void Canvas::Grey()
{
    batch->now.grey = true;
}

bool Canvas::Shows(const Rect& rect) const
{
    if (batch->now.tint.a <= 0) return false;
    // Compares outer boxes and leaves turned clips aside, so it may say true for something hidden,
    // but the rectangle isn't rounded first.
    return !batch->now.clipped || batch->Place(rect, false).Box().Touches(batch->now.clip);
}

void Canvas::Fill(const Rect& rect, const Paint& paint, const Corners& corners)
{
    batch->AddShape(Batch::Mode::Box, rect, paint, corners, 0, 0);
}

void Canvas::Outline(const Rect& rect, float width, const Paint& paint, const Corners& corners)
{
    batch->AddShape(Batch::Mode::Box, rect, paint, corners, width, 0);
}

void Canvas::Shadow(const Rect& rect, float blur, Colour colour, const Corners& corners)
{
    batch->AddShape(Batch::Mode::Box, rect, colour, corners, 0, blur);
}

void Canvas::Ellipse(const Rect& rect, const Paint& paint, float line)
{
    batch->AddShape(Batch::Mode::Ellipse, rect, paint, {}, line, 0);
}

void Canvas::Pie(Vector2 centre, float radius, float from, float to, const Paint& paint, float innerRadius)
{
    // An end before the start gives 0 and draws nothing; more than a full turn is cut to one.
    const float turn = std::clamp(to - from, 0.f, 360.f);
    if (!(turn > 0 && radius > 0)) return;
    const Flat& place = batch->now.place;
    // Steps grow with the arc: a quarter of radius 100 at scale 1 gets 25, a full disc of radius
    // 200 is held at 90.
    const int steps = std::clamp(static_cast<int>(turn / 360 * radius * place.Size()), 8, 90);
    left.clear();
    right.clear();
    for (int i = 0; i <= steps; i++) {
        const float angle = glm::radians(from + turn * static_cast<float>(i) / static_cast<float>(steps));
        // Angle 0 points up, as y runs down. With an inner radius of 0 the right side stays at the
        // centre and the strip becomes a fan.
        const Vector2 way(std::sin(angle), -std::cos(angle));
        left.push_back(place(centre + way * radius));
        right.push_back(place(centre + way * innerRadius));
    }
    // The paint spans the whole disc, not just the slice, so slices of one disc match. The box is
    // transformed because the points are already.
    const Rect around{centre.x - radius, centre.y - radius, 2 * radius, 2 * radius};
    Outlines::AddStrip(*batch, left, right, paint, batch->Place(around, false).Box());
}

void Canvas::Line(std::span<const Vector2> points, float width, Colour colour, bool closed)
{
    const size_t count = points.size();
    if (count < 2) return;
    const Flat& place = batch->now.place;
    // At least one pixel wide in all, so thin lines stay visible. Points are transformed before
    // the sides are added, which keeps the width even when x and y scale differently.
    const float half = std::max(width * place.Size(), 1 / batch->GetDensity()) / 2;
    left.clear();
    right.clear();
    // A closed line takes one more step, back to the first point, to join up its strip.
    for (size_t i = 0; i < count + closed; i++) {
        const Vector2 at = place(points[i % count]);
        Vector2 before = place(points[(i + count - 1) % count]), after = place(points[(i + 1) % count]);
        // An open end has no neighbour, so the other one is mirrored through it, as if the line
        // ran straight on.
        if (!closed && i == 0) before = at * 2.f - after;
        if (!closed && i + 1 == count) after = at * 2.f - before;
        const Vector2 side = Outlines::Mitre(before, at, after) * half;
        left.push_back(at + side);
        right.push_back(at - side);
    }
    Outlines::AddStrip(*batch, left, right, colour, {});
}

void Canvas::Icon(std::string_view path, const Rect& rect, const Paint& paint)
{
    if (rect.IsEmpty()) return;
    const float side = std::min(rect.width, rect.height);
    // A square of the shorter side, centred: in 40 by 20 at the origin the side is 20 and the
    // bottom left is (10, 20).
    batch->AddIcon(path, rect.Centre() + Vector2(-side, side) * 0.5f, side, paint);
}

void Canvas::Image(Texture& texture, const Rect& rect, Colour tint)
{
    Image(texture, Rect{0, 0, float(texture.GetWidth()), float(texture.GetHeight())}, rect, tint);
}

void Canvas::Image(Texture& texture, const Rect& source, const Rect& rect, Colour tint)
{
    batch->AddPicture(texture, source, rect, tint);
}

void Canvas::NineParts(Texture& texture, const Rect& source, const Rect& middle, const Rect& rect, Colour tint)
{
    // Corners shrink when there is no room for them.
    const float wide = std::min(1.f, rect.width / std::max(1.f, source.width - middle.width));
    const float high = std::min(1.f, rect.height / std::max(1.f, source.height - middle.height));
    // One factor for both directions, so that corners keep their proportions.
    const float fit = std::min(wide, high);
    const float sourceX[] = {0, middle.x, middle.Right(), source.width};
    const float sourceY[] = {0, middle.y, middle.Bottom(), source.height};
    // With a source 30 wide, a middle from 10 to 20 and a rectangle 10 wide, fit is 0.5 and the
    // borders are 0, 5, 5, 10: the corners fill it and the middle has no width.
    const float x[] = {0, middle.x * fit, rect.width - (source.width - middle.Right()) * fit, rect.width};
    const float y[] = {0, middle.y * fit, rect.height - (source.height - middle.Bottom()) * fit, rect.height};
    for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
            batch->AddPicture(texture,
                              {source.x + sourceX[column], source.y + sourceY[row],
                               sourceX[column + 1] - sourceX[column], sourceY[row + 1] - sourceY[row]},
                              {rect.x + x[column], rect.y + y[row], x[column + 1] - x[column], y[row + 1] - y[row]},
                              tint);
}

void Canvas::Text(const TextLayout& text, Vector2 topLeft)
{
    // Goes through the glyphs once for each layer, so that the shadow or outline of one glyph
    // can't cover the face of its neighbour. Shadows take the outline's width to match the
    // outlined shape.
    const auto& styles = text.GetStyles();
    for (const TextLayout::Glyph& glyph : text.GetGlyphs())
        if (const TextStyle& style = styles[glyph.style]; style.shadow.a > 0)
            batch->AddGlyph(glyph, topLeft + glyph.place + style.shadowOffset, style, style.outlineWidth, style.shadow);
    for (const TextLayout::Glyph& glyph : text.GetGlyphs())
        if (const TextStyle& style = styles[glyph.style]; style.outlineWidth > 0)
            batch->AddGlyph(glyph, topLeft + glyph.place, style, style.outlineWidth, style.outline);
    for (const TextLayout::Glyph& glyph : text.GetGlyphs())
        batch->AddGlyph(glyph, topLeft + glyph.place, styles[glyph.style], 0, styles[glyph.style].colour);
    for (const TextLayout::Box& stroke : text.GetStrokes())
        Fill(stroke.rect.Moved(topLeft), styles[stroke.number].colour);
}

}
