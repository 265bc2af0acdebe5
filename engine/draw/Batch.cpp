/*
 * Turns boxes, ellipses, glyph masks and pictures into corners that carry colour and shape data,
 * and gathers them in one list of triangles. Shapes are placed by the transform in now, take its
 * tint and grey into their corners, and end in Add, which cuts them by the clips and puts them
 * into a run for one of three programs. Flush uploads the textures and draws the runs in the order
 * they came, so that later shapes lie over earlier ones. Begin sets the matrix and density that
 * the rest relies on. A change of picture or a full atlas forces a Flush midway.
 */
#include "engine/draw/Batch.h"

#include "engine/draw/Texture.h"

#include <algorithm>

namespace engine {

namespace {

// One source for three programs: PLAIN fills, PICTUREs, and all the rest with its edges.
const char* const VertexShader = R"(
uniform mat4 toClip;
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 inside;
layout(location = 2) in vec4 cornerColour;
layout(location = 3) in vec2 halfSize;
layout(location = 4) in vec4 cornerRadii;
layout(location = 5) in vec2 lineAndBlur;
layout(location = 6) in vec2 modeAndGrey;
out vec4 colour;
#ifndef PLAIN
out vec2 uv;
#ifndef PICTURE
flat out vec2 extent;
flat out vec4 radii;
flat out vec2 edge;
flat out ivec2 mode;
#endif
#endif
void main()
{
    gl_Position = toClip * vec4(place, 0.0, 1.0);
    colour = cornerColour;
#ifndef PLAIN
    uv = inside;
#ifndef PICTURE
    extent = halfSize;
    radii = cornerRadii / 8.0;
    edge = lineAndBlur / 8.0;
    mode = ivec2(modeAndGrey);
#endif
#endif
}
)";

// The numbers compared with mode.x are those of Batch::Mode, so both have to change together.
// Colours are multiplied by their alpha first; after that coverage or a mask can scale all four
// channels alike. Distances are negative inside a shape and zero on its border. Without blur,
// coverage falls from 1 to 0 over about one pixel and is 0.5 on the border; with blur it falls
// from full blur inside to full blur outside. A line is the shape less the same shape drawn in by
// the line's width.
const char* const FragmentShader = R"(
uniform sampler2D masks;
uniform sampler2D image;
in vec4 colour;
out vec4 result;
#if defined PLAIN
void main()
{
    result = vec4(colour.rgb * colour.a, colour.a);
}
#elif defined PICTURE
in vec2 uv;
void main()
{
    result = vec4(colour.rgb * colour.a, colour.a) * texture(image, uv);
}
#else
in vec2 uv;
flat in vec2 extent;
flat in vec4 radii;
flat in vec2 edge;
flat in ivec2 mode;

float boxDistance()
{
    vec2 side = uv.x < 0.0 ? radii.xw : radii.yz;
    float radius = uv.y < 0.0 ? side.x : side.y;
    vec2 beyond = abs(uv) - extent + radius;
    return min(max(beyond.x, beyond.y), 0.0) + length(max(beyond, 0.0)) - radius;
}

float ellipseDistance()
{
    float near = length(uv / extent);
    return near * (near - 1.0) / max(length(uv / (extent * extent)), 0.0001);
}

float coverage()
{
    float pixel = max(length(vec2(length(dFdx(uv)), length(dFdy(uv)))) * 0.7071, 0.0001);
    float distance = mode.x == 1 ? boxDistance() : ellipseDistance();
    if (edge.y > 0.0) return 1.0 - smoothstep(-edge.y, edge.y, distance);
    float covered = clamp(0.5 - distance / pixel, 0.0, 1.0);
    return edge.x > 0.0 ? covered - clamp(0.5 - (distance + edge.x) / pixel, 0.0, 1.0) : covered;
}

void main()
{
    vec4 mixed = vec4(colour.rgb * colour.a, colour.a);
    if (mode.x == 1 || mode.x == 2) mixed *= coverage();
    if (mode.x == 3) mixed *= texture(masks, uv).r;
    if (mode.x == 4) mixed *= texture(image, uv);
    if (mode.y == 1) mixed.rgb = vec3(dot(mixed.rgb, vec3(0.299, 0.587, 0.114)));
    result = mixed;
}
#endif
)";

// In pixels: from here on a program of its own is worth another call.
constexpr float LargeArea = 10000;

// The point at share t of the way from a to b, for cutting an edge. Extent, radii, line, blur,
// mode and grey come from a unchanged: the shader reads them flat, and the corners of one shape
// share them.
Batch::Corner Between(const Batch::Corner& a, const Batch::Corner& b, float t)
{
    Batch::Corner result = a;
    result.place = a.place + (b.place - a.place) * t;
    result.inside = a.inside + (b.inside - a.inside) * t;
    // The bytes widen to int before the subtraction, so a falling channel gives a negative step
    // and doesn't wrap.
    for (int i = 0; i < 4; i++)
        result.colour[i] = static_cast<uint8_t>(std::lround(a.colour[i] + (b.colour[i] - a.colour[i]) * t));
    return result;
}

// Fixed point for the shorts in a corner; the vertex shader divides by 8 again. Fractions are cut
// off: 5.3 gives 42, which is read back as 5.25. The clamp keeps the cast in range, up to
// 8191.875.
uint16_t Eighths(float value)
{
    return static_cast<uint16_t>(std::clamp(value * 8, 0.f, 65535.f));
}

}

// t isn't clamped here: callers keep it between 0 and 1.
Colour Mix(Colour a, Colour b, float t)
{
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

Colour Times(Colour a, Colour b)
{
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

// The ways stand in the order of Kind, since Flush picks them by its number. The attributes stand
// in the order of the shader's locations 0 to 6. Two of them read on into the next field: line
// brings blur along, and mode brings grey.
Batch::Batch()
    : ways{Way(""), Way("#define PLAIN\n"), Way("#define PICTURE\n")},
      mesh(sizeof(Corner), {{gpu::Attribute::Type::Float, 2, offsetof(Corner, place)},
                            {gpu::Attribute::Type::Float, 2, offsetof(Corner, inside)},
                            {gpu::Attribute::Type::ByteAsFraction, 4, offsetof(Corner, colour)},
                            {gpu::Attribute::Type::Float, 2, offsetof(Corner, extent)},
                            {gpu::Attribute::Type::Short, 4, offsetof(Corner, radii)},
                            {gpu::Attribute::Type::Short, 2, offsetof(Corner, line)},
                            {gpu::Attribute::Type::Byte, 2, offsetof(Corner, mode)}})
{
}

// The define goes in front of both shaders, so that their outputs and inputs match. The program is
// declared before toClip in the class and is therefore built when Find is called on it.
Batch::Way::Way(const std::string& kind)
    : program(kind + VertexShader, kind + FragmentShader, {"masks", "image"}), toClip(program.Find("toClip"))
{
}

// One matrix serves a whole Flush, so whatever was gathered under the last one must be flushed
// before this call. Transform, clips and tint start afresh, and looks left on the stack are
// dropped.
void Batch::Begin(const Matrix& matrix, bool screen, float pixels)
{
    toClip = matrix;
    onScreen = screen;
    density = pixels;
    now = {};
    stack.clear();
}

void Batch::Flush()
{
    if (triangles.empty()) return;
    // Without a picture the second texture unit gets the masks too, so that something is bound
    // there. Unit 0 holds the masks and unit 1 the picture, the order in which Way names them.
    const uint32_t masks = atlas.Upload(), colours = image ? image->Upload() : masks;
    gpu::UseTexture(1, colours);
    gpu::UseTexture(0, masks);
    // What is written over the world can be read whatever stands before it.
    gpu::Set({gpu::State::Blend::Over, false, false, gpu::State::Cull::None});
    mesh.SetCorners(std::as_bytes(std::span(corners)), true);
    mesh.SetTriangles(triangles, true);
    for (size_t i = 0; i < runs.size(); i++) {
        // A run stores just its start: it ends where the next one begins, the last one at the end
        // of the list.
        const size_t first = runs[i].first, end = i + 1 < runs.size() ? runs[i + 1].first : triangles.size();
        // Add opens a run before it clips, so a shape that was cut away whole can leave a run
        // without triangles.
        if (first == end) continue;
        const Way& way = ways[static_cast<size_t>(runs[i].kind)];
        way.program.Use();
        gpu::Program::Set(way.toClip, toClip);
        mesh.Draw(first, end - first);
    }
    runs.clear();
    corners.clear();
    triangles.clear();
    // The next picture can now take the place without another Flush. The batch keeps just the
    // address of a texture, so a texture has to live until its triangles are drawn.
    image = nullptr;
}

// The tint goes in here, at the time of adding; later changes to now don't touch corners already
// made. Clamping comes before the cast because a tint may lift a channel above 1, and the added
// half rounds: 0.5 becomes 128.
void Batch::SetColour(Corner& corner, Colour colour) const
{
    const Colour mixed = Times(colour, now.tint);
    const float parts[] = {mixed.r, mixed.g, mixed.b, mixed.a};
    for (int i = 0; i < 4; i++)
        corner.colour[i] = static_cast<uint8_t>(std::clamp(parts[i], 0.f, 1.f) * 255 + 0.5f);
}

// Starts from zeros, so fields that a mode doesn't need have a fixed value.
Batch::Corner Batch::Make(Mode mode) const
{
    Corner corner{};
    corner.mode = static_cast<uint8_t>(mode);
    corner.grey = now.grey;
    return corner;
}

Batch::Corner Batch::MakeCorner(Vector2 place, const Paint& paint, const Rect& box, bool clear) const
{
    Corner corner = Make(Mode::Plain);
    corner.place = place;
    // The lower bound on the divisor keeps a box without height or width from dividing by zero.
    const float t = paint.way == Paint::Way::Down ? (place.y - box.y) / std::max(box.height, 0.0001f)
                                                  : (place.x - box.x) / std::max(box.width, 0.0001f);
    Colour colour = Mix(paint.from, paint.to, std::clamp(t, 0.f, 1.f));
    // Just the alpha goes to zero: the colour stays, so an edge fades out without shifting to
    // another hue.
    if (clear) colour.a = 0;
    SetColour(corner, colour);
    return corner;
}

// A small shape that needs little goes along with what came before it.
void Batch::Add(std::span<const Corner> shape, Kind least)
{
    // The full program can draw each mode, so it is the fallback. A simpler one is taken when the
    // last run uses it already, which costs no extra call, or when the rectangle is large: 50 by
    // 60 units at density 2 cover 12000 pixels, above LargeArea. The area comes from corners 0, 1
    // and 3, so it has to be worked out before clipping, which may leave fewer.
    Kind kind = Kind::All;
    if (least != Kind::All) {
        const float area = glm::length(shape[1].place - shape[0].place) * glm::length(shape[3].place - shape[0].place);
        if (area * density * density > LargeArea || (!runs.empty() && runs.back().kind == least)) kind = least;
    }
    if (runs.empty() || runs.back().kind != kind) runs.push_back({kind, triangles.size()});
    if (now.clipped) shape = Clip(shape);
    const auto first = static_cast<uint32_t>(corners.size());
    corners.insert(corners.end(), shape.begin(), shape.end());
    // A fan round the first corner: four corners give 0 1 2 and 0 2 3. This needs a shape without
    // dents, and cutting by straight lines keeps it so. With nothing left after clipping the loop
    // doesn't run.
    for (uint32_t i = 2; i < shape.size(); i++)
        triangles.insert(triangles.end(), {first, first + i - 1, first + i});
}

// Cuts by one straight side after another, which changes the corners but needs no new draw call.
// The result lies either in the given shape or in cut, so it has to be copied before the next
// clipping, as Add does.
std::span<const Batch::Corner> Batch::Clip(std::span<const Corner> shape)
{
    const Rect& clip = now.clip;
    shape = CutOff(shape, [&](const Corner& at) { return at.place.x - clip.x; });
    shape = CutOff(shape, [&](const Corner& at) { return clip.Right() - at.place.x; });
    shape = CutOff(shape, [&](const Corner& at) { return at.place.y - clip.y; });
    shape = CutOff(shape, [&](const Corner& at) { return clip.Bottom() - at.place.y; });
    for (const Quad& quad : now.aslant) {
        // Turns an offset from the quad's origin into shares of its two sides. Inside, both shares
        // lie between 0 and 1; a share of 1.2 gives 1 - 1.2 = -0.2 and is cut off.
        const glm::mat2 toShares = glm::inverse(glm::mat2(quad.right, quad.down));
        const auto shares = [&](const Corner& at) { return toShares * (at.place - quad.origin); };
        shape = CutOff(shape, [&](const Corner& at) { return shares(at).x; });
        shape = CutOff(shape, [&](const Corner& at) { return 1 - shares(at).x; });
        shape = CutOff(shape, [&](const Corner& at) { return shares(at).y; });
        shape = CutOff(shape, [&](const Corner& at) { return 1 - shares(at).y; });
    }
    return shape;
}

// Takes off the part of a shape where the distance is below zero.
template <class Distance>
std::span<const Batch::Corner> Batch::CutOff(std::span<const Corner> shape, Distance distance)
{
    // The common case: a shape wholly inside is handed back without a copy. An empty one also ends
    // here.
    if (std::all_of(shape.begin(), shape.end(), [&](const Corner& at) { return distance(at) >= 0; })) return shape;
    left.clear();
    for (size_t i = 0; i < shape.size(); i++) {
        const Corner &from = shape[i], &to = shape[(i + 1) % shape.size()];
        const float a = distance(from), b = distance(to);
        if (a >= 0) left.push_back(from);
        // The edge crosses the border between these two corners, so a new corner goes there.
        // Distances change evenly along an edge: 3 at one end and -1 at the other put it at 3 / 4
        // of the way. The signs differ, so the divisor isn't zero.
        if ((a >= 0) != (b >= 0)) left.push_back(Between(from, to, a / (a - b)));
    }
    // The shape read above may itself lie in cut, from the side before. That is why the result is
    // built in left and swapped in only at the end.
    cut.swap(left);
    return cut;
}

// After a turn or a mirroring any corner may be the outermost, so all four are compared.
Rect Batch::Quad::Box() const
{
    const Vector2 corners[] = {origin, origin + right, origin + down, origin + right + down};
    Vector2 low = origin, high = origin;
    for (Vector2 corner : corners) {
        low = glm::min(low, corner);
        high = glm::max(high, corner);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Batch::Quad Batch::Place(const Rect& rect, bool crisp) const
{
    const Flat& place = now.place;
    Quad quad{place({rect.x, rect.y}), place.x * rect.width, place.y * rect.height};
    if (!crisp || !IsCrisp()) return quad;
    // Both ends are rounded, not the size, so that neighbours meet without gap or overlap. At
    // density 1 a rectangle from 0.4 to 10.7 becomes 0 to 11, and one that starts at 10.7 starts
    // at 11 as well. Setting right.x and down.y is enough, since an upright transform leaves the
    // other two parts zero.
    const Vector2 end = quad.origin + quad.right + quad.down;
    quad.origin = {Snap(quad.origin.x), Snap(quad.origin.y)};
    quad.right.x = Snap(end.x) - quad.origin.x;
    quad.down.y = Snap(end.y) - quad.origin.y;
    // Thin lines never vanish.
    if (rect.width > 0 && quad.right.x == 0) quad.right.x = 1 / density;
    if (rect.height > 0 && quad.down.y == 0) quad.down.y = 1 / density;
    return quad;
}

// Makes one rectangle, or five for a large box, on which the shader works out the form from the
// distance to the middle. Line, blur and radii come in canvas units and are scaled here, as the
// extent is measured after the transform.
void Batch::AddShape(Mode mode, const Rect& rect, const Paint& paint, const Corners& radii, float line, float blur)
{
    if (rect.IsEmpty()) return;
    const Quad quad = Place(rect, blur == 0);
    const Vector2 size{glm::length(quad.right), glm::length(quad.down)};
    // Written as a negation so that sizes that aren't numbers are refused too.
    if (!(size.x > 0 && size.y > 0)) return;
    const float scale = now.place.Size(), most = std::min(size.x, size.y) / 2;
    // The rectangle reaches beyond the shape by the blur and one pixel; without this the soft
    // outer half of the edge would be cut off.
    const float margin = blur * scale + 1 / density;
    const Vector2 middle = quad.origin + (quad.right + quad.down) * 0.5f;

    Corner corner = Make(mode);
    corner.extent = size * 0.5f;
    const float all[] = {radii.topLeft, radii.topRight, radii.bottomRight, radii.bottomLeft};
    // How far inwards from the border the shader still matters: the greatest of line, blur and
    // radii.
    float edge = std::max(line, blur) * scale;
    for (int i = 0; i < 4; i++) {
        // Half the blur is added to each radius, so a radius of 8 with a blur of 10 gives 13 at
        // scale 1. Half the shorter side is the limit, where two corners meet.
        const float radius = std::min(all[i] * scale + blur * scale / 2, most);
        corner.radii[i] = Eighths(radius);
        edge = std::max(edge, radius);
    }
    corner.line = Eighths(line * scale);
    corner.blur = Eighths(blur * scale);

    const Vector2 whole = corner.extent + margin;
    const auto add = [&](Vector2 low, Vector2 high) {
        Corner shape[4];
        const Vector2 sides[] = {{low.x, low.y}, {high.x, low.y}, {high.x, high.y}, {low.x, high.y}};
        for (int i = 0; i < 4; i++) {
            corner.inside = sides[i];
            corner.place = middle + quad.right / size.x * sides[i].x + quad.down / size.y * sides[i].y;
            // The share is taken of the whole rectangle with its margin, even for a part of it, so
            // that a change of colour runs on across the parts without a seam.
            const Vector2 way = sides[i] / whole * 0.5f + 0.5f;
            SetColour(corner, Mix(paint.from, paint.to, paint.way == Paint::Way::Down ? way.y : way.x));
            shape[i] = corner;
        }
        // Only the full program can turn colours grey, so a grey shape goes there even if it is
        // plain.
        Add(shape, corner.mode == static_cast<uint8_t>(Mode::Plain) && !now.grey ? Kind::Plain : Kind::All);
    };
    if (!IsCrisp() || mode != Mode::Box) return add(-whole, whole);
    // Its borders lie between pixels and nothing is rounded or soft, so neither margin nor
    // distances are needed.
    if (edge == 0) {
        corner.mode = static_cast<uint8_t>(Mode::Plain);
        return add(-corner.extent, corner.extent);
    }
    // Only the edges of a large box have to be worked out: what lies safely inside is plain, or empty within a line.
    const Vector2 inner = corner.extent - std::ceil(edge * density + 1) / density;
    // With a box of 400 by 200, a radius of 10.5 and density 1, the band is 12 wide and inner is
    // 188 by 88: 66176 pixels, enough to split. A middle that is small or gone isn't worth more
    // corners.
    if (inner.x <= 0 || inner.y <= 0 || inner.x * inner.y * 4 * density * density < LargeArea)
        return add(-whole, whole);
    // Top and bottom take the full width, left and right just the height between them. The parts
    // must not overlap, or a colour that lets light through would be laid on twice.
    add(-whole, {whole.x, -inner.y});
    add({-whole.x, -inner.y}, {-inner.x, inner.y});
    add({inner.x, -inner.y}, {whole.x, inner.y});
    add({-whole.x, inner.y}, whole);
    if (line > 0) return;
    // add reads corner when it is called, so the mode may change only after the four edge parts
    // are made.
    corner.mode = static_cast<uint8_t>(Mode::Plain);
    add(-inner, inner);
}

void Batch::AddPicture(Texture& texture, const Rect& source, const Rect& rect, Colour tint)
{
    if (rect.IsEmpty()) return;
    // The triangles gathered so far are drawn with a single picture. They have to go out before
    // image changes, or they would show the new one.
    if (image != &texture) {
        if (image) Flush();
        image = &texture;
    }
    const Vector2 size(texture.GetWidth(), texture.GetHeight());
    AddTextured(Mode::Image, Place(rect),
                {source.x / size.x, source.y / size.y, source.width / size.x, source.height / size.y}, tint);
}

// Source is in shares of the texture, from 0 to 1. The sides are 0 or 1, so each corner has
// exactly one of the paint's two colours and the card blends between them.
void Batch::AddTextured(Mode mode, const Quad& quad, const Rect& source, const Paint& paint)
{
    Corner corner = Make(mode);
    Corner shape[4];
    const Vector2 sides[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    for (int i = 0; i < 4; i++) {
        corner.place = quad.origin + quad.right * sides[i].x + quad.down * sides[i].y;
        corner.inside = {source.x + source.width * sides[i].x, source.y + source.height * sides[i].y};
        SetColour(corner, (paint.way == Paint::Way::Down ? sides[i].y : sides[i].x) == 0 ? paint.from : paint.to);
        shape[i] = corner;
    }
    Add(shape, mode == Mode::Image && !now.grey ? Kind::Picture : Kind::All);
}

// From the atlas; a full one is emptied and asked again.
template <class Get>
const Atlas::Place* Batch::Fetch(Get get)
{
    // Gathered corners point at places in the atlas, so they have to be drawn before it is
    // emptied. The second answer can be null as well, which is why callers check it.
    if (const Atlas::Place* place = get()) return place;
    Flush();
    atlas.Empty();
    return get();
}

// The pen is in canvas units.
void Batch::AddMask(const Atlas::Place& mask, Vector2 pen, const Paint& paint)
{
    if (mask.width == 0) return;
    const float scale = now.place.Size() * density;
    // right and down are the steps for one pixel of the mask. On a crisp canvas that is exactly
    // one pixel of the surface; else it follows the transform, whose scale is divided out because
    // the mask was made at that size already.
    const Vector2 right = IsCrisp() ? Vector2(1 / density, 0) : now.place.x / scale;
    const Vector2 down = IsCrisp() ? Vector2(0, 1 / density) : now.place.y / scale;
    const Quad quad{pen + right * float(mask.left) - down * float(mask.top), right * float(mask.width),
                    down * float(mask.height)};
    // A float, since the places are whole numbers: 512 / 2048 has to give 0.25, not 0.
    constexpr float Size = Atlas::Size;
    AddTextured(Mode::Mask, quad, {mask.x / Size, mask.y / Size, mask.width / Size, mask.height / Size}, paint);
}

void Batch::AddGlyph(const TextLayout::Glyph& glyph, Vector2 place, const TextStyle& style, float outline,
                     Colour colour)
{
    const float scale = now.place.Size() * density;
    // Size and outline go in quarters of a pixel, 13.4 becoming 13.5, so that slightly different
    // scales share masks in the atlas.
    Fonts::Look look{std::round(style.size * scale * 4) / 4};
    look.outline = std::round(outline * scale * 4) / 4;
    look.italic = style.italic;
    Vector2 pen = now.place(place);
    if (IsCrisp()) {
        // Across, the pen keeps quarters of a pixel: 10.3 becomes 10.25, drawn from pixel 10 with
        // a mask shifted by 0.25. Spacing stays even that way, at up to four masks for a glyph.
        // Down, whole pixels are enough.
        const float x = std::round(pen.x * density * 4) / 4;
        look.shift = x - std::floor(x);
        pen = {std::floor(x) / density, Snap(pen.y)};
    }
    // Most lines of a long text lie outside its window.
    const float reach = 2 * look.size / density;
    // The test allows two font sizes round the pen and comes before Fetch, so that hidden glyphs
    // take no room in the atlas. What is left is cut exactly in Add.
    if (look.size < 1 || (now.clipped && !Rect{pen.x, pen.y}.Inset(-reach).Touches(now.clip))) return;
    if (const auto* mask = Fetch([&] { return atlas.Glyph(glyph.face, glyph.index, look); }))
        AddMask(*mask, pen, colour);
}

void Batch::AddIcon(std::string_view path, Vector2 bottomLeft, float side, const Paint& paint)
{
    // Whole pixels and at least one, so that an icon changing its size smoothly needs few masks.
    const float size = std::max(1.f, std::round(side * now.place.Size() * density));
    Vector2 pen = now.place(bottomLeft);
    if (IsCrisp()) pen = {Snap(pen.x), Snap(pen.y)};
    if (const auto* mask = Fetch([&] { return atlas.Icon(path, size); })) AddMask(*mask, pen, paint);
}

}
