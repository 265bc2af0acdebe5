#include "engine/model/Shapes.h"

#include "engine/maths/Quaternion.h"
#include "engine/model/Mesh.h"
#include "engine/model/TextLines.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

namespace engine {

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

struct Shape {
    Vector3 at{0}, turn{0};
    std::optional<Vector2> top;
    Vector2 lean{0};
    bool mirror = false, round = false, team = false;
    Colour colour{0.6f, 0.6f, 0.6f, 1};
};

class Builder {
public:
    explicit Builder(Mesh& mesh) : mesh(mesh) {}

    // Between two outlines with as many corners, the lower one first.
    void Loft(const Shape& shape, const std::vector<Vector3>& bottom, const std::vector<Vector3>& top)
    {
        const size_t count = bottom.size();
        for (size_t i = 0; i < count; i++) {
            const size_t j = (i + 1) % count;
            const Vector3 corners[] = {bottom[i], top[i], top[j], bottom[j]};
            Vector3 normals[4];
            const Vector3 flat = Normal(corners);
            for (int k = 0; k < 4; k++)
                normals[k] = shape.round ? Across(k == 0 || k == 1 ? i : j, bottom, top) : flat;
            Add(shape, corners, normals);
        }
        Cap(shape, bottom, {0, -1, 0}, true);
        Cap(shape, top, {0, 1, 0}, false);
    }

    void Ball(const Shape& shape, Vector3 size)
    {
        constexpr int Rings = 8, Sides = 14;
        auto at = [](int ring, int side) {
            const float up = Pi * ring / Rings, around = -2 * Pi * side / Sides;
            return Vector3(std::sin(up) * std::sin(around), -std::cos(up), std::sin(up) * std::cos(around));
        };
        for (int ring = 0; ring < Rings; ring++)
            for (int side = 0; side < Sides; side++) {
                const Vector3 ways[] = {at(ring, side), at(ring + 1, side), at(ring + 1, side + 1), at(ring, side + 1)};
                Vector3 corners[4], normals[4];
                for (int i = 0; i < 4; i++) {
                    corners[i] = ways[i] * size * 0.5f;
                    normals[i] = Normalized(ways[i] / size);
                }
                Add(shape, corners, normals);
            }
    }

private:
    static Vector3 Normal(std::span<const Vector3> corners)
    {
        // Either triangle may have no surface.
        const Vector3 first = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
        const Vector3 second = glm::cross(corners[2] - corners[0], corners[3] - corners[0]);
        return Normalized(first + second);
    }
    // Out of a corner of a soft outline.
    static Vector3 Across(size_t i, const std::vector<Vector3>& bottom, const std::vector<Vector3>& top)
    {
        const size_t count = bottom.size(), before = (i + count - 1) % count, after = (i + 1) % count;
        const Vector3 sides[] = {bottom[before], top[before], top[i], bottom[i]};
        const Vector3 next[] = {bottom[i], top[i], top[after], bottom[after]};
        return Normalized(Normal(sides) + Normal(next));
    }
    void Cap(const Shape& shape, const std::vector<Vector3>& outline, Vector3 normal, bool down)
    {
        const size_t count = outline.size();
        for (size_t i = 1; i + 1 < count; i += 2) {
            const size_t last = std::min(i + 2, count - 1);
            Vector3 corners[] = {outline[0], outline[i], outline[i + 1], outline[last]};
            if (!down) std::swap(corners[1], corners[3]);
            const Vector3 normals[] = {normal, normal, normal, normal};
            Add(shape, corners, normals);
        }
    }
    void Add(const Shape& shape, const Vector3* corners, const Vector3* normals)
    {
        const Quaternion turn = FromEuler(shape.turn);
        Vector3 placed[4], turned[4];
        for (int i = 0; i < 4; i++) {
            placed[i] = shape.at + turn * corners[i];
            turned[i] = turn * normals[i];
        }
        AddPlaced(shape, placed, turned);
        if (!shape.mirror) return;
        for (int i = 0; i < 4; i++) {
            placed[i].x = -placed[i].x;
            turned[i].x = -turned[i].x;
        }
        std::swap(placed[1], placed[3]);
        std::swap(turned[1], turned[3]);
        AddPlaced(shape, placed, turned);
    }
    void AddPlaced(const Shape& shape, const Vector3* corners, const Vector3* normals)
    {
        const auto first = static_cast<uint32_t>(mesh.points.size());
        for (int i = 0; i < 4; i++) {
            mesh.points.push_back(corners[i]);
            mesh.normals.push_back(normals[i]);
            mesh.colours.push_back(shape.colour);
            mesh.team.push_back(shape.team ? 255 : 0);
        }
        if (corners[0] != corners[1] && corners[1] != corners[2])
            mesh.triangles.insert(mesh.triangles.end(), {first, first + 1, first + 2});
        if (corners[2] != corners[3] && corners[3] != corners[0])
            mesh.triangles.insert(mesh.triangles.end(), {first, first + 2, first + 3});
    }

    Mesh& mesh;
};

// The corners of an end, counter-clockwise as seen from above.
std::vector<Vector3> Outline(int sides, Vector2 size, float height, Vector2 lean)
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
        sides = shape.round ? 16 : static_cast<int>(std::clamp(line.Number(), 3.f, 64.f));
        size.x = size.z = line.Number();
        size.y = line.Number();
    } else {
        line.Fail("is no shape");
    }
    ReadOptions(line, shape);
    const Vector2 bottom(size.x, size.z);
    builder.Loft(shape, Outline(sides, bottom, -size.y / 2, {0, 0}),
                 Outline(sides, shape.top.value_or(bottom), size.y / 2, shape.lean));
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
