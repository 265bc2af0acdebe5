#include "engine/model/Shapes.h"

#include "engine/maths/Quaternion.h"
#include "engine/model/Mesh.h"
#include "engine/model/TextLines.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <optional>
#include <unordered_map>
#include <vector>

namespace engine {

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

struct Shape {
    Vector3 at{0}, turn{0};
    std::optional<Vector2> top;
    Vector2 lean{0};
    bool mirror = false, round = false, open = false, team = false;
    Colour colour{0.6f, 0.6f, 0.6f, 1};
};

// Of what is round: the thinner, the fewer can be seen.
int SidesOf(float width, int most)
{
    return std::clamp(static_cast<int>(6 + 4 * width), 6, most);
}

class Builder {
public:
    explicit Builder(Mesh& mesh) : mesh(mesh) {}

    // Between two outlines with as many corners, the lower one first.
    void Loft(const Shape& shape, const std::vector<Vector3>& bottom, const std::vector<Vector3>& top)
    {
        const size_t count = bottom.size();
        for (size_t i = 0; i < count; i++) {
            const size_t j = (i + 1) % count;
            const Vector3 flat = Normal(bottom, top, i);
            const Vector3 left = shape.round ? Normalized(flat + Normal(bottom, top, (i + count - 1) % count)) : flat;
            const Vector3 right = shape.round ? Normalized(flat + Normal(bottom, top, j)) : flat;
            Add(shape, {{{bottom[i], left, {0, 1}},
                         {top[i], left, {0, 0}},
                         {top[j], right, {1, 0}},
                         {bottom[j], right, {1, 1}}}});
        }
        if (shape.open) return;
        Cap(shape, bottom, false);
        Cap(shape, top, true);
    }

    void Ball(const Shape& shape, Vector3 size)
    {
        const int sides = SidesOf(std::max({size.x, size.y, size.z}), 14), rings = sides / 2 + 1;
        auto at = [&](int ring, int side) {
            const float up = Pi * ring / rings, around = -2 * Pi * side / sides;
            const Vector3 way(std::sin(up) * std::sin(around), -std::cos(up), std::sin(up) * std::cos(around));
            return Corner{way * size * 0.5f, Normalized(way / size), {float(side) / sides, 1 - float(ring) / rings}};
        };
        for (int ring = 0; ring < rings; ring++)
            for (int side = 0; side < sides; side++)
                Add(shape, {at(ring, side), at(ring + 1, side), at(ring + 1, side + 1), at(ring, side + 1)});
    }

private:
    struct Corner {
        Vector3 point, normal;
        // In a picture that covers the side.
        Vector2 place;
    };
    using Side = std::array<Corner, 4>;

    // Of the side that begins at a corner.
    static Vector3 Normal(const std::vector<Vector3>& bottom, const std::vector<Vector3>& top, size_t i)
    {
        const size_t j = (i + 1) % bottom.size();
        // Either triangle may have no surface.
        const Vector3 first = glm::cross(top[i] - bottom[i], top[j] - bottom[i]);
        const Vector3 second = glm::cross(top[j] - bottom[i], bottom[j] - bottom[i]);
        return Normalized(first + second);
    }
    void Cap(const Shape& shape, const std::vector<Vector3>& outline, bool up)
    {
        Vector3 low = outline[0], high = low;
        for (const Vector3& point : outline) {
            low = glm::min(low, point);
            high = glm::max(high, point);
        }
        const Vector3 size = glm::max(high - low, Vector3(0.0001f));
        auto at = [&](size_t i) {
            const Vector3 part = (outline[i] - low) / size;
            return Corner{outline[i], {0, up ? 1 : -1, 0}, {up ? part.x : 1 - part.x, 1 - part.z}};
        };
        const size_t count = outline.size();
        for (size_t i = 1; i + 1 < count; i += 2) {
            const size_t last = std::min(i + 2, count - 1);
            Add(shape, {at(0), at(up ? last : i), at(i + 1), at(up ? i : last)});
        }
    }
    void Add(const Shape& shape, Side side)
    {
        const Quaternion turn = FromEuler(shape.turn);
        for (Corner& corner : side) {
            corner.point = shape.at + turn * corner.point;
            corner.normal = turn * corner.normal;
        }
        AddPlaced(shape, side);
        if (!shape.mirror) return;
        for (Corner& corner : side) {
            corner.point.x = -corner.point.x;
            corner.normal.x = -corner.normal.x;
        }
        std::swap(side[1], side[3]);
        AddPlaced(shape, side);
    }
    void AddPlaced(const Shape& shape, const Side& side)
    {
        const auto first = static_cast<uint32_t>(mesh.points.size());
        for (const Corner& corner : side) {
            mesh.points.push_back(corner.point);
            mesh.normals.push_back(corner.normal);
            mesh.places.push_back(corner.place);
            mesh.colours.push_back(shape.colour);
            mesh.team.push_back(shape.team ? 255 : 0);
        }
        auto differ = [&](int a, int b, int c) {
            return side[a].point != side[b].point && side[b].point != side[c].point && side[c].point != side[a].point;
        };
        if (differ(0, 1, 2)) mesh.triangles.insert(mesh.triangles.end(), {first, first + 1, first + 2});
        if (differ(0, 2, 3)) mesh.triangles.insert(mesh.triangles.end(), {first, first + 2, first + 3});
    }

    Mesh& mesh;
};

// The corners of an end, counter-clockwise as seen from above.
std::vector<Vector3> CornersOf(int sides, Vector2 size, float height, Vector2 lean)
{
    std::vector<Vector3> points;
    if (sides == 4)
        for (Vector2 corner : {Vector2(-1, -1), Vector2(1, -1), Vector2(1, 1), Vector2(-1, 1)})
            points.push_back({corner.x * size.x / 2 + lean.x, height, corner.y * size.y / 2 + lean.y});
    else
        for (int i = 0; i < sides; i++) {
            const float angle = -2 * Pi * (i + 0.5f) / sides;
            points.push_back({std::sin(angle) * size.x / 2 + lean.x, height, std::cos(angle) * size.y / 2 + lean.y});
        }
    return points;
}

void ReadOptions(TextLine& line, Shape& shape)
{
    for (std::string_view word = line.Word(); !word.empty(); word = line.Word()) {
        if (word == "at") {
            shape.at = line.Place();
        } else if (word == "turn") {
            shape.turn = line.Place();
        } else if (word == "top") {
            const std::vector<float> sizes = line.Numbers(1, 2);
            shape.top = {sizes.front(), sizes.back()};
        } else if (word == "lean") {
            const std::vector<float> ways = line.Numbers(2, 2);
            shape.lean = {ways[0], ways[1]};
        } else if (word == "mirror") {
            shape.mirror = true;
        } else if (word == "round") {
            shape.round = true;
        } else if (word == "open") {
            shape.open = true;
        } else if (word == "team") {
            shape.team = true;
        } else if (const auto colour = Colour::FromText(word)) {
            shape.colour = *colour;
        } else {
            line.Fail("has a word that means nothing to a shape");
        }
    }
}

void Add(TextLine line, Builder& builder)
{
    const std::string_view kind = line.Word();
    Shape shape;
    if (kind == "ball") {
        const std::vector<float> sizes = line.Numbers(1, 3);
        ReadOptions(line, shape);
        return builder.Ball(shape, {sizes.front(), sizes[sizes.size() / 2], sizes.back()});
    }
    int sides = 4;
    Vector3 size;
    if (kind == "box") {
        size = line.Place();
    } else if (kind == "cylinder" || kind == "prism") {
        shape.round = kind == "cylinder";
        if (kind == "prism") sides = static_cast<int>(std::clamp(line.Number(), 3.f, 64.f));
        size.x = size.z = line.Number();
        size.y = line.Number();
    } else {
        line.Fail("is no shape");
    }
    ReadOptions(line, shape);
    const Vector2 bottom(size.x, size.z), top = shape.top.value_or(bottom);
    if (kind == "cylinder") sides = SidesOf(std::max(bottom.x, top.x), 16);
    builder.Loft(shape, CornersOf(sides, bottom, -size.y / 2, {0, 0}),
                 CornersOf(sides, top, size.y / 2, shape.lean));
}

}

std::shared_ptr<Mesh> MakeShapes(std::string_view text)
{
    static auto& known = *new std::unordered_map<std::string, std::weak_ptr<Mesh>>;
    std::weak_ptr<Mesh>& place = known[std::string(text)];
    if (auto mesh = place.lock()) return mesh;
    auto mesh = std::make_shared<Mesh>();
    Builder builder(*mesh);
    for (const TextLine& line : TextLines(text))
        Add(line, builder);
    place = mesh;
    return mesh;
}

}
