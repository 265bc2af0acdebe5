#include "engine/draw/Canvas.h"

#include "engine/draw/Atlas.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Texture.h"
#include "engine/text/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace engine {

namespace {

enum class Mode : uint8_t { Plain, Box, Ellipse, Mask, Image };

const char* const VertexShader = R"(
uniform mat4 toClip;
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 inside;
layout(location = 2) in vec4 cornerColour;
layout(location = 3) in vec2 halfSize;
layout(location = 4) in vec4 cornerRadii;
layout(location = 5) in vec2 lineAndBlur;
layout(location = 6) in vec2 modeAndGrey;
out vec2 uv;
out vec4 colour;
flat out vec2 extent;
flat out vec4 radii;
flat out vec2 edge;
flat out ivec2 mode;
void main()
{
    gl_Position = toClip * vec4(place, 0.0, 1.0);
    uv = inside;
    colour = cornerColour;
    extent = halfSize;
    radii = cornerRadii / 8.0;
    edge = lineAndBlur / 8.0;
    mode = ivec2(modeAndGrey);
}
)";

const char* const FragmentShader = R"(
uniform sampler2D masks;
uniform sampler2D image;
in vec2 uv;
in vec4 colour;
flat in vec2 extent;
flat in vec4 radii;
flat in vec2 edge;
flat in ivec2 mode;
out vec4 result;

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
)";

struct Corner {
    Vector2 place;
    // From the middle of a shape, or in the texture.
    Vector2 inside;
    uint8_t colour[4];
    Vector2 extent;
    uint16_t radii[4]; // eighths
    uint16_t line, blur;
    uint8_t mode, grey;
    uint16_t unused;
};

struct Flat {
    Vector2 x{1, 0}, y{0, 1}, origin{0, 0};

    Vector2 operator()(Vector2 point) const { return x * point.x + y * point.y + origin; }
    bool IsUpright() const { return x.y == 0 && y.x == 0; }
    float Size() const { return std::sqrt(std::abs(x.x * y.y - x.y * y.x)); }
};

struct Look {
    Flat place;
    Rect clip{-INFINITY, -INFINITY, INFINITY, INFINITY};
    bool clipped = false;
    bool grey = false;
    Colour tint;
};

Colour Mix(Colour a, Colour b, float t)
{
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

Colour Times(Colour a, Colour b)
{
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

Corner Between(const Corner& a, const Corner& b, float t)
{
    Corner result = a;
    result.place = a.place + (b.place - a.place) * t;
    result.inside = a.inside + (b.inside - a.inside) * t;
    for (int i = 0; i < 4; i++)
        result.colour[i] = static_cast<uint8_t>(std::lround(a.colour[i] + (b.colour[i] - a.colour[i]) * t));
    return result;
}

uint16_t Eighths(float value)
{
    return static_cast<uint16_t>(std::clamp(value * 8, 0.f, 65535.f));
}

}

struct Canvas::Batch {
    gpu::Program program{VertexShader, FragmentShader, {"masks", "image"}};
    gpu::Mesh mesh{sizeof(Corner),
                   {{gpu::Attribute::Type::Float, 2, offsetof(Corner, place)},
                    {gpu::Attribute::Type::Float, 2, offsetof(Corner, inside)},
                    {gpu::Attribute::Type::ByteAsFraction, 4, offsetof(Corner, colour)},
                    {gpu::Attribute::Type::Float, 2, offsetof(Corner, extent)},
                    {gpu::Attribute::Type::Short, 4, offsetof(Corner, radii)},
                    {gpu::Attribute::Type::Short, 2, offsetof(Corner, line)},
                    {gpu::Attribute::Type::Byte, 2, offsetof(Corner, mode)}}};
    int toClipPlace = program.Find("toClip");
    Atlas atlas;

    Matrix toClip{1};
    bool onScreen = true;
    // Pixels for one unit.
    float density = 1;
    Look now;
    std::vector<Look> stack;
    Texture* image = nullptr;
    std::vector<Corner> corners;
    std::vector<uint32_t> triangles;
    // Kept for their memory.
    std::vector<Vector2> points, outline;
    std::vector<uint32_t> order;
    std::vector<Corner> cut, left;

    void Begin(const Matrix& matrix, bool screen, float pixels)
    {
        toClip = matrix;
        onScreen = screen;
        density = pixels;
        now = {};
        stack.clear();
    }

    void Flush()
    {
        if (triangles.empty()) return;
        const uint32_t masks = atlas.Upload(), colours = image ? image->Upload() : masks;
        gpu::UseTexture(1, colours);
        gpu::UseTexture(0, masks);
        program.Use();
        gpu::Program::Set(toClipPlace, toClip);
        gpu::Set({gpu::State::Blend::Over, !onScreen, false, gpu::State::Cull::None});
        mesh.SetCorners(std::as_bytes(std::span(corners)), true);
        mesh.SetTriangles(triangles, true);
        mesh.Draw(0, triangles.size());
        corners.clear();
        triangles.clear();
        image = nullptr;
    }

    void SetColour(Corner& corner, Colour colour) const
    {
        const Colour mixed = Times(colour, now.tint);
        const float parts[] = {mixed.r, mixed.g, mixed.b, mixed.a};
        for (int i = 0; i < 4; i++)
            corner.colour[i] = static_cast<uint8_t>(std::clamp(parts[i], 0.f, 1.f) * 255 + 0.5f);
    }
    Corner Make(Mode mode) const
    {
        Corner corner{};
        corner.mode = static_cast<uint8_t>(mode);
        corner.grey = now.grey;
        return corner;
    }

    // Corners in order round a shape that has no dents.
    void Add(std::span<const Corner> shape)
    {
        if (now.clipped) shape = Clip(shape);
        const auto first = static_cast<uint32_t>(corners.size());
        corners.insert(corners.end(), shape.begin(), shape.end());
        for (uint32_t i = 2; i < shape.size(); i++)
            triangles.insert(triangles.end(), {first, first + i - 1, first + i});
    }
    std::span<const Corner> Clip(std::span<const Corner> shape)
    {
        const Rect& clip = now.clip;
        shape = CutOff(shape, [&](const Corner& at) { return at.place.x - clip.x; });
        shape = CutOff(shape, [&](const Corner& at) { return clip.Right() - at.place.x; });
        shape = CutOff(shape, [&](const Corner& at) { return at.place.y - clip.y; });
        return CutOff(shape, [&](const Corner& at) { return clip.Bottom() - at.place.y; });
    }
    // Takes off the part of a shape where the distance is below zero.
    template <class Distance>
    std::span<const Corner> CutOff(std::span<const Corner> shape, Distance distance)
    {
        if (std::all_of(shape.begin(), shape.end(), [&](const Corner& at) { return distance(at) >= 0; })) return shape;
        left.clear();
        for (size_t i = 0; i < shape.size(); i++) {
            const Corner &from = shape[i], &to = shape[(i + 1) % shape.size()];
            const float a = distance(from), b = distance(to);
            if (a >= 0) left.push_back(from);
            if ((a >= 0) != (b >= 0)) left.push_back(Between(from, to, a / (a - b)));
        }
        cut.swap(left);
        return cut;
    }

    // Where a rectangle lies after the transform: crisp edges fall between pixels.
    struct Frame {
        Vector2 origin, right, down;
    };
    float Snap(float value) const { return std::round(value * density) / density; }
    Frame Place(const Rect& rect, bool crisp = true) const
    {
        const Flat& place = now.place;
        Frame frame{place({rect.x, rect.y}), place.x * rect.width, place.y * rect.height};
        if (!crisp || !onScreen || !place.IsUpright()) return frame;
        const Vector2 end = frame.origin + frame.right + frame.down;
        frame.origin = {Snap(frame.origin.x), Snap(frame.origin.y)};
        frame.right.x = Snap(end.x) - frame.origin.x;
        frame.down.y = Snap(end.y) - frame.origin.y;
        // Thin lines never vanish.
        if (rect.width > 0 && frame.right.x == 0) frame.right.x = 1 / density;
        if (rect.height > 0 && frame.down.y == 0) frame.down.y = 1 / density;
        return frame;
    }

    void Shape(Mode mode, const Rect& rect, const Paint& paint, const Corners& radii, float line, float blur)
    {
        if (rect.IsEmpty()) return;
        const Frame frame = Place(rect, blur == 0);
        const Vector2 size{glm::length(frame.right), glm::length(frame.down)};
        if (!(size.x > 0 && size.y > 0)) return;
        const float scale = now.place.Size(), most = std::min(size.x, size.y) / 2;
        const float margin = blur * scale + 1 / density;
        const Vector2 middle = frame.origin + (frame.right + frame.down) * 0.5f;

        Corner corner = Make(mode);
        corner.extent = size * 0.5f;
        const float all[] = {radii.topLeft, radii.topRight, radii.bottomRight, radii.bottomLeft};
        for (int i = 0; i < 4; i++)
            corner.radii[i] = Eighths(std::min(all[i] * scale + blur * scale / 2, most));
        corner.line = Eighths(line * scale);
        corner.blur = Eighths(blur * scale);

        Corner shape[4];
        const Vector2 sides[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
        for (int i = 0; i < 4; i++) {
            corner.inside = sides[i] * (corner.extent + margin);
            corner.place = middle + frame.right / size.x * corner.inside.x + frame.down / size.y * corner.inside.y;
            SetColour(corner, (paint.way == Paint::Way::Down ? sides[i].y : sides[i].x) < 0 ? paint.from : paint.to);
            shape[i] = corner;
        }
        Add(shape);
    }

    void Picture(Texture& texture, const Rect& source, const Rect& rect, Colour tint)
    {
        if (rect.IsEmpty()) return;
        if (image != &texture) {
            if (image) Flush();
            image = &texture;
        }
        const Vector2 size(texture.GetWidth(), texture.GetHeight());
        Textured(Mode::Image, Place(rect),
                 {source.x / size.x, source.y / size.y, source.width / size.x, source.height / size.y}, tint);
    }
    void Textured(Mode mode, const Frame& frame, const Rect& source, const Paint& paint)
    {
        Corner corner = Make(mode);
        Corner shape[4];
        const Vector2 sides[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
        for (int i = 0; i < 4; i++) {
            corner.place = frame.origin + frame.right * sides[i].x + frame.down * sides[i].y;
            corner.inside = {source.x + source.width * sides[i].x, source.y + source.height * sides[i].y};
            SetColour(corner, (paint.way == Paint::Way::Down ? sides[i].y : sides[i].x) == 0 ? paint.from : paint.to);
            shape[i] = corner;
        }
        Add(shape);
    }

    // From the atlas; a full one is emptied and asked again.
    template <class Get>
    const Atlas::Place* Fetch(Get get)
    {
        if (const Atlas::Place* place = get()) return place;
        Flush();
        atlas.Empty();
        return get();
    }
    // The pen is in canvas units.
    void Masked(const Atlas::Place& mask, Vector2 pen, const Paint& paint)
    {
        if (mask.width == 0) return;
        const float scale = now.place.Size() * density;
        const Vector2 right = onScreen && now.place.IsUpright() ? Vector2(1 / density, 0) : now.place.x / scale;
        const Vector2 down = onScreen && now.place.IsUpright() ? Vector2(0, 1 / density) : now.place.y / scale;
        const Frame frame{pen + right * float(mask.left) - down * float(mask.top), right * float(mask.width),
                          down * float(mask.height)};
        constexpr float Size = Atlas::Size;
        Textured(Mode::Mask, frame, {mask.x / Size, mask.y / Size, mask.width / Size, mask.height / Size}, paint);
    }

    void Glyph(const TextLayout::Glyph& glyph, Vector2 place, const TextStyle& style, float outline, Colour colour)
    {
        const float scale = now.place.Size() * density;
        Fonts::Look look{std::round(style.size * scale * 4) / 4};
        look.outline = std::round(outline * scale * 4) / 4;
        look.italic = style.italic;
        Vector2 pen = now.place(place);
        if (onScreen && now.place.IsUpright()) {
            const float x = std::round(pen.x * density * 4) / 4;
            look.shift = x - std::floor(x);
            pen = {std::floor(x) / density, Snap(pen.y)};
        }
        // Most lines of a long text lie outside its window.
        const float reach = 2 * look.size / density;
        if (look.size < 1 || (now.clipped && !Rect{pen.x, pen.y}.Inset(-reach).Touches(now.clip))) return;
        if (const auto* mask = Fetch([&] { return atlas.Glyph(glyph.face, glyph.index, look); }))
            Masked(*mask, pen, colour);
    }

    // Between two rows of points, with smooth edges along them.
    void Strip(std::span<const Vector2> a, std::span<const Vector2> b, const Paint& paint, const Rect& box)
    {
        const float half = 0.5f / density;
        Corner before[4];
        for (size_t i = 0; i < a.size(); i++) {
            const Vector2 across = (b[i] - a[i]) / std::max(glm::length(b[i] - a[i]), 0.0001f) * half;
            const Vector2 places[] = {a[i] - across, a[i] + across, b[i] - across, b[i] + across};
            Corner row[4];
            for (int j = 0; j < 4; j++)
                row[j] = At(places[j], paint, box, j == 1 || j == 2);
            for (int j = 0; i > 0 && j < 3; j++)
                Add(std::initializer_list<Corner>{before[j], before[j + 1], row[j + 1], row[j]});
            std::copy(row, row + 4, before);
        }
    }
    Corner At(Vector2 place, const Paint& paint, const Rect& box, bool full) const
    {
        Corner corner = Make(Mode::Plain);
        corner.place = place;
        const float t = paint.way == Paint::Way::Down ? (place.y - box.y) / std::max(box.height, 0.0001f)
                                                      : (place.x - box.x) / std::max(box.width, 0.0001f);
        Colour colour = Mix(paint.from, paint.to, std::clamp(t, 0.f, 1.f));
        if (!full) colour.a = 0;
        SetColour(corner, colour);
        return corner;
    }
};

namespace {

Rect BoxOf(std::span<const Vector2> points)
{
    Vector2 low(INFINITY), high(-INFINITY);
    for (Vector2 point : points) {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

float Cross(Vector2 a, Vector2 b)
{
    return a.x * b.y - a.y * b.x;
}

Vector2 Unit(Vector2 vector)
{
    const float length = glm::length(vector);
    return length > 0 ? vector / length : Vector2(0);
}

// Leads from a corner outwards, so far that both sides move by one.
Vector2 Mitre(Vector2 before, Vector2 at, Vector2 after)
{
    const Vector2 in = Unit(at - before), out = Unit(after - at);
    const Vector2 a(in.y, -in.x), b(out.y, -out.x), sum = a + b;
    const float length = glm::dot(sum, sum);
    if (length == 0) return a;
    return sum * std::min(2 / length, 3 / std::sqrt(length));
}

bool IsInside(Vector2 point, Vector2 a, Vector2 b, Vector2 c)
{
    return Cross(b - a, point - a) >= 0 && Cross(c - b, point - b) >= 0 && Cross(a - c, point - c) >= 0;
}

// Whether the corner can be taken off a shape that goes round clockwise on the screen.
bool IsEar(std::span<const Vector2> points, std::span<const uint32_t> order, size_t i)
{
    const size_t count = order.size();
    const uint32_t a = order[(i + count - 1) % count], b = order[i], c = order[(i + 1) % count];
    if (Cross(points[b] - points[a], points[c] - points[b]) <= 0) return false;
    return std::none_of(order.begin(), order.end(), [&](uint32_t each) {
        return each != a && each != b && each != c && IsInside(points[each], points[a], points[b], points[c]);
    });
}

}

Canvas::Canvas()
{
    static std::weak_ptr<Batch> shared;
    batch = shared.lock();
    if (!batch) shared = batch = std::make_shared<Batch>();
}

Canvas::~Canvas() = default;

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
    const Vector4 origin = toClip * Vector4(0, 0, 0, 1), next = toClip * Vector4(0, 1, 0, 1);
    const Vector2 step = Vector2(next) / next.w - Vector2(origin) / origin.w;
    const float pixels = glm::length(step * gpu::SurfaceSize() / 2.f);
    // In steps, so that a moving camera doesn't need new glyphs all the time.
    const float density = std::exp2(std::ceil(std::log2(std::clamp(pixels, 0.25f, 8.f))));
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

void Canvas::Pop()
{
    batch->now = batch->stack.back();
    batch->stack.pop_back();
}

void Canvas::Move(Vector2 by)
{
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
    const float angle = degrees * std::numbers::pi_v<float> / 180, sine = std::sin(angle), cosine = std::cos(angle);
    const Vector2 x = place.x, y = place.y;
    place.x = x * cosine + y * sine;
    place.y = y * cosine - x * sine;
}

void Canvas::Clip(const Rect& rect)
{
    const Batch::Frame frame = batch->Place(rect);
    const Vector2 points[] = {frame.origin, frame.origin + frame.right, frame.origin + frame.down,
                              frame.origin + frame.right + frame.down};
    const Rect box = BoxOf(points);
    batch->now.clip = batch->now.clipped ? batch->now.clip.Common(box) : box;
    batch->now.clipped = true;
}

void Canvas::Alpha(float factor)
{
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
    if (!batch->now.clipped) return true;
    const Batch::Frame frame = batch->Place(rect, false);
    const Vector2 points[] = {frame.origin, frame.origin + frame.right, frame.origin + frame.down,
                              frame.origin + frame.right + frame.down};
    return !batch->now.clip.Common(BoxOf(points)).IsEmpty();
}

void Canvas::Fill(const Rect& rect, const Paint& paint, const Corners& corners)
{
    batch->Shape(Mode::Box, rect, paint, corners, 0, 0);
}

void Canvas::Outline(const Rect& rect, float width, const Paint& paint, const Corners& corners)
{
    batch->Shape(Mode::Box, rect, paint, corners, width, 0);
}

void Canvas::Shadow(const Rect& rect, float blur, Colour colour, const Corners& corners)
{
    batch->Shape(Mode::Box, rect, colour, corners, 0, blur);
}

void Canvas::Ellipse(const Rect& rect, const Paint& paint, float line)
{
    batch->Shape(Mode::Ellipse, rect, paint, {}, line, 0);
}

void Canvas::Pie(Vector2 centre, float radius, float from, float to, const Paint& paint, float innerRadius)
{
    const float turn = std::clamp(to - from, 0.f, 360.f);
    if (!(turn > 0 && radius > 0)) return;
    const int steps = std::clamp(static_cast<int>(turn / 360 * radius * batch->now.place.Size()), 8, 90);
    std::vector<Vector2>&outer = batch->points, &inner = batch->outline;
    outer.clear();
    inner.clear();
    for (int i = 0; i <= steps; i++) {
        const float angle = (from + turn * i / steps) * std::numbers::pi_v<float> / 180;
        const Vector2 way(std::sin(angle), -std::cos(angle));
        outer.push_back(batch->now.place(centre + way * radius));
        inner.push_back(batch->now.place(centre + way * innerRadius));
    }
    const Vector2 corner(radius, radius);
    const Vector2 ends[] = {batch->now.place(centre - corner), batch->now.place(centre + corner)};
    batch->Strip(outer, inner, paint, BoxOf(ends));
}

void Canvas::Polygon(std::span<const Vector2> points, const Paint& paint)
{
    if (points.size() < 3) return;
    std::vector<Vector2>&placed = batch->points, &inner = batch->outline;
    placed.clear();
    float area = 0;
    for (size_t i = 0; i < points.size(); i++) {
        placed.push_back(batch->now.place(points[i]));
        area += Cross(batch->now.place(points[i]), batch->now.place(points[(i + 1) % points.size()]));
    }
    if (area < 0) std::reverse(placed.begin(), placed.end());

    // The edge fades over one pixel.
    const Rect box = BoxOf(placed);
    const size_t count = placed.size();
    const float half = 0.5f / batch->density;
    inner.clear();
    for (size_t i = 0; i < count; i++)
        inner.push_back(placed[i] - Mitre(placed[(i + count - 1) % count], placed[i], placed[(i + 1) % count]) * half);
    for (size_t i = 0; i < count; i++) {
        const size_t j = (i + 1) % count;
        batch->Add(std::initializer_list<Corner>{batch->At(inner[i], paint, box, true),
                                                 batch->At(inner[j], paint, box, true),
                                                 batch->At(placed[j] * 2.f - inner[j], paint, box, false),
                                                 batch->At(placed[i] * 2.f - inner[i], paint, box, false)});
    }

    std::vector<uint32_t>& order = batch->order;
    order.resize(count);
    for (uint32_t i = 0; i < count; i++)
        order[i] = i;
    while (order.size() > 2) {
        size_t ear = 0;
        while (ear < order.size() && !IsEar(inner, order, ear))
            ear++;
        if (ear == order.size()) ear = 0; // corners in one line
        const size_t left = order.size();
        batch->Add(std::initializer_list<Corner>{batch->At(inner[order[(ear + left - 1) % left]], paint, box, true),
                                                 batch->At(inner[order[ear]], paint, box, true),
                                                 batch->At(inner[order[(ear + 1) % left]], paint, box, true)});
        order.erase(order.begin() + static_cast<ptrdiff_t>(ear));
    }
}

void Canvas::Line(std::span<const Vector2> points, float width, Colour colour, bool closed)
{
    const size_t count = points.size();
    if (count < 2) return;
    std::vector<Vector2>&left = batch->points, &right = batch->outline;
    left.clear();
    right.clear();
    const float half = std::max(width * batch->now.place.Size(), 1 / batch->density) / 2;
    for (size_t i = 0; i < count + closed; i++) {
        const Vector2 at = batch->now.place(points[i % count]);
        Vector2 before = batch->now.place(points[(i + count - 1) % count]),
                after = batch->now.place(points[(i + 1) % count]);
        if (!closed && i == 0) before = at * 2.f - after;
        if (!closed && i + 1 == count) after = at * 2.f - before;
        const Vector2 side = Mitre(before, at, after) * half;
        left.push_back(at + side);
        right.push_back(at - side);
    }
    batch->Strip(left, right, colour, {});
}

void Canvas::Icon(std::string_view path, const Rect& rect, const Paint& paint)
{
    if (rect.IsEmpty()) return;
    const float side = std::min(rect.width, rect.height);
    const Vector2 corner = rect.Centre() + Vector2(-side, side) * 0.5f;
    const float size = std::max(1.f, std::round(side * batch->now.place.Size() * batch->density));
    const Atlas::Place* mask = batch->Fetch([&] { return batch->atlas.Icon(path, size); });
    if (!mask) return;
    Vector2 pen = batch->now.place(corner);
    if (batch->onScreen) pen = {batch->Snap(pen.x), batch->Snap(pen.y)};
    batch->Masked(*mask, pen, paint);
}

void Canvas::Image(Texture& texture, const Rect& rect, Colour tint)
{
    Image(texture, Rect{0, 0, float(texture.GetWidth()), float(texture.GetHeight())}, rect, tint);
}

void Canvas::Image(Texture& texture, const Rect& source, const Rect& rect, Colour tint)
{
    batch->Picture(texture, source, rect, tint);
}

void Canvas::NineParts(Texture& texture, const Rect& source, const Rect& middle, const Rect& rect, Colour tint)
{
    // Corners shrink when there is no room for them.
    const float wide = std::min(1.f, rect.width / std::max(1.f, source.width - middle.width));
    const float high = std::min(1.f, rect.height / std::max(1.f, source.height - middle.height));
    const float fit = std::min(wide, high);
    const float sourceX[] = {0, middle.x, middle.Right(), source.width};
    const float sourceY[] = {0, middle.y, middle.Bottom(), source.height};
    const float x[] = {0, middle.x * fit, rect.width - (source.width - middle.Right()) * fit, rect.width};
    const float y[] = {0, middle.y * fit, rect.height - (source.height - middle.Bottom()) * fit, rect.height};
    for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
            batch->Picture(texture,
                           {source.x + sourceX[column], source.y + sourceY[row], sourceX[column + 1] - sourceX[column],
                            sourceY[row + 1] - sourceY[row]},
                           {rect.x + x[column], rect.y + y[row], x[column + 1] - x[column], y[row + 1] - y[row]}, tint);
}

void Canvas::Text(const TextLayout& text, Vector2 topLeft)
{
    const auto& styles = text.GetStyles();
    for (const TextLayout::Glyph& glyph : text.GetGlyphs())
        if (const TextStyle& style = styles[glyph.style]; style.shadow.a > 0)
            batch->Glyph(glyph, topLeft + glyph.place + style.shadowOffset, style, style.outlineWidth, style.shadow);
    for (const TextLayout::Glyph& glyph : text.GetGlyphs())
        if (const TextStyle& style = styles[glyph.style]; style.outlineWidth > 0)
            batch->Glyph(glyph, topLeft + glyph.place, style, style.outlineWidth, style.outline);
    for (const TextLayout::Glyph& glyph : text.GetGlyphs())
        batch->Glyph(glyph, topLeft + glyph.place, styles[glyph.style], 0, styles[glyph.style].colour);
    for (const TextLayout::Box& stroke : text.GetStrokes())
        Fill(stroke.rect.Moved(topLeft), styles[stroke.number].colour);
}

}
