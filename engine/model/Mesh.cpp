/*
 * Packs the separate lists of a mesh into corners for the graphics card and measures a ball around
 * the points. Both are done when first asked for and then kept, until Changed drops the two flags.
 * Writing into the lists without that call leaves the old ball and the old upload in use. The
 * buffers themselves are made once and filled again later.
 */
#include "engine/model/Mesh.h"

#include "engine/draw/Gpu.h"
#include "engine/model/Copy.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <unordered_map>

namespace engine {

namespace {

// The attributes in Upload name these fields by offset and have to change with them. The team byte
// has to follow the normal directly: the two are sent as one attribute of four bytes.
struct Corner {
    Vector3 point;
    Vector2 place;
    uint8_t colour[4];
    uint8_t normal[3], team;
    // Where an outline moves the corner: the same for all corners at one place, so that it has no gaps.
    uint8_t outward[4];
};

// Brings -1 to 1 into a byte: 0 becomes 128, and 1 comes to 255.5 and is held at 255.
void Pack(Vector3 way, uint8_t* bytes)
{
    for (int i = 0; i < 3; i++)
        bytes[i] = static_cast<uint8_t>(std::clamp(way[i] * 127.5f + 128, 0.f, 255.f));
}

struct HashPoint {
    size_t operator()(const Vector3& point) const
    {
        uint32_t parts[3];
        std::memcpy(parts, &point, sizeof parts);
        return (parts[0] * 0x9E3779B1u ^ parts[1]) * 0x85EBCA77u ^ parts[2];
    }
};

}

// Both stand here because the header only declares gpu::Mesh, and the unique_ptr needs the whole
// type to delete it.
Mesh::Mesh() = default;
Mesh::~Mesh() = default;

void Mesh::Clear()
{
    points.clear();
    triangles.clear();
    normals.clear();
    places.clear();
    colours.clear();
    team.clear();
    Changed();
}

const Mesh::Ball& Mesh::GetBall()
{
    if (measured) return ball;
    measured = true;
    ball = {};
    if (points.empty()) return ball;
    // Starting from the first point rather than from 0 keeps the origin out of the box when the
    // mesh lies elsewhere.
    Vector3 low = points[0], high = points[0];
    for (const Vector3& point : points) {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    // The middle of the box and half its diagonal. A flat square with sides of 1 gets a radius of
    // about 0.71.
    ball = {(low + high) * 0.5f, glm::length(high - low) * 0.5f};
    return ball;
}

const gpu::Mesh& Mesh::Upload()
{
    using Type = gpu::Attribute::Type;
    if (uploadedAll) return *uploaded;
    // Only the first upload sums up the normals at each place. When the mesh is filled again, a
    // corner's own normal is its way outward.
    const bool again = uploaded != nullptr;
    if (!uploaded)
        uploaded.reset(new gpu::Mesh(sizeof(Corner),
                                     {{Type::Float, 3, offsetof(Corner, point)},
                                      {Type::Float, 2, offsetof(Corner, place)},
                                      {Type::ByteAsFraction, 4, offsetof(Corner, colour)},
                                      {Type::ByteAsFraction, 4, offsetof(Corner, normal)},
                                      {Type::ByteAsFraction, 4, offsetof(Corner, outward)}},
                                     sizeof(Copy),
                                     {{Type::Float, 4, 0},
                                      {Type::Float, 4, sizeof(Vector4)},
                                      {Type::Float, 4, 2 * sizeof(Vector4)},
                                      {Type::Float, 4, 3 * sizeof(Vector4)}}));
    uploadedAll = true;

    std::unordered_map<Vector3, Vector3, HashPoint> outward;
    auto normalOf = [&](size_t i) { return i < normals.size() ? normals[i] : Vector3(0, 1, 0); };
    // Three faces of a cube that meet at a corner add up to (1, 1, 1); normalized that is 0.577
    // each, packed as 201.
    if (!again)
        for (size_t i = 0; i < points.size(); i++)
            outward[points[i]] += normalOf(i);

    std::vector<Corner> corners(points.size());
    for (size_t i = 0; i < points.size(); i++) {
        const Colour colour = i < colours.size() ? colours[i] : Colour();
        Corner& corner = corners[i];
        corner.point = points[i];
        corner.place = i < places.size() ? places[i] : Vector2(0);
        const float parts[] = {colour.r, colour.g, colour.b, colour.a};
        // Clamped first, as a part above 1 would not fit the byte. The added 0.5 rounds: 0.5
        // becomes 128.
        for (int j = 0; j < 4; j++)
            corner.colour[j] = static_cast<uint8_t>(std::clamp(parts[j], 0.f, 1.f) * 255 + 0.5f);
        Pack(normalOf(i), corner.normal);
        corner.team = i < team.size() ? team[i] : 0;
        const auto side = outward.find(points[i]);
        Pack(Normalized(side == outward.end() ? normalOf(i) : side->second), corner.outward);
    }
    uploaded->SetCorners(std::as_bytes(std::span(corners)), again);
    uploaded->SetTriangles(triangles, again);
    return *uploaded;
}

}
