/*
 * Collects what one camera draws and puts it in drawing order. Begin takes over the camera's place
 * and matrices and empties the lists, Add records copies with a sort key, and Sort lines them up
 * by key and merges neighbours of equal look. The ranges in the items point into given until Sort
 * rewrites them for copies, so drawing code has to come after it.
 */
#include "engine/model/CameraView.h"

#include "engine/device/Screen.h"
#include "engine/model/Material.h"
#include "engine/model/Mesh.h"
#include "engine/space/Camera.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine {

void CameraView::Begin(const Camera& camera, bool withShadows)
{
    hasShadows = withShadows;
    items.clear();
    given.clear();
    texts.clear();
    const Object& object = camera.Owner();
    eye = object.Position();
    rotation = object.Rotation();
    const Matrix projection = camera.Projection();
    toClip = projection * camera.View();
    flat = camera.orthographicSize > 0;
    // 2 divided by the projection's y scale is the height seen one unit ahead, here shared out
    // among the screen's rows.
    pixel = 2 / (projection[1][1] * std::max(Screen::Size().y, 1.f));

    const Matrix rows = glm::transpose(toClip);
    // Sums and differences of the rows give the clip planes. The far one is left out, so distance
    // alone hides nothing.
    const Vector4 all[] = {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1], rows[3] - rows[1],
                           rows[3] + rows[2]};
    for (int i = 0; i < 5; i++)
        sides[i] = all[i] / glm::length(Vector3(all[i]));
}

float CameraView::PixelAt(Vector3 point) const
{
    return flat ? pixel : pixel * std::max(glm::dot(point - eye, rotation * Vector3(0, 0, 1)), 0.f);
}

bool CameraView::Sees(Vector3 centre, float radius) const
{
    // What stands beside the picture may throw its shadow into it; what is wider than that is no higher.
    constexpr float LongestShadow = 80;
    // With shadows, a radius of 10 reaches 30 and one of 50 reaches 130.
    const float reach = radius + (hasShadows ? std::min(radius * 2, LongestShadow) : 0);
    return std::all_of(sides, sides + 5,
                       [&](const Vector4& side) { return glm::dot(side, Vector4(centre, 1)) > -reach; });
}

std::array<Vector3, 8> CameraView::GetGroundCorners(float farthest) const
{
    std::array<Vector3, 8> corners;
    const Matrix toWorld = glm::inverse(toClip);
    for (int i = 0; i < 4; i++) {
        const Vector2 corner(i % 2 * 2 - 1, i / 2 * 2 - 1);
        const Vector4 near = toWorld * Vector4(corner, -1, 1), far = toWorld * Vector4(corner, 1, 1);
        const Vector3 from = Vector3(near) / near.w, way = Normalized(Vector3(far) / far.w - from);
        // A way that doesn't fall never meets the ground at height 0 and counts as the farthest.
        const float toGround = way.y < 0 ? from.y / -way.y : farthest;
        const float distance = std::clamp(toGround, 0.f, farthest);
        corners[i] = from + way * distance;
        // As high as a tenth of the way: what stands there.
        corners[i + 4] = corners[i] + Vector3(0, distance * 0.1f, 0);
    }
    return corners;
}

void CameraView::Add(Mesh& mesh, const Material& material, std::span<const Copy> added, Vector3 place)
{
    const Shader* shader = material.GetShader().get();
    if (!shader || added.empty()) return;
    const float ahead = std::max(glm::dot(place - eye, rotation * Vector3(0, 0, 1)), 0.f);
    uint32_t distance;
    std::memcpy(&distance, &ahead, sizeof distance);
    // Brings equal looks together. Different looks may share a number, so Sort compares the
    // pointers before it merges.
    const uint64_t look = (reinterpret_cast<uintptr_t>(&mesh) * 31 + reinterpret_cast<uintptr_t>(&material)) >> 4;
    uint64_t key;
    if (shader->blend == Shader::Blend::None) {
        // What is large lies behind the rest: it comes last, so that no hidden pixel is worked out. Equal looks stand
        // together, the nearest first.
        const auto size = static_cast<uint64_t>(std::clamp(std::ilogb(mesh.GetBall().radius + 1), 0, 15));
        // Four bits of size, 24 of look and 20 of distance: together the 48 below the order.
        key = size << 44 | (look & 0xFFFFFF) << 20 | distance >> 12;
    } else {
        // What one can see through goes from the back to the front.
        key = uint64_t{~distance} << 16 | (look & 0xFFFF);
    }
    // The material's order takes 15 bits; the bit above them puts front shaders after all others.
    const auto order = static_cast<uint64_t>(std::clamp(material.GetOrder(), 0, 0x7FFF) | (shader->front ? 0x8000 : 0));
    items.push_back({order << 48 | key, &mesh, &material, static_cast<uint32_t>(given.size()),
                     static_cast<uint32_t>(added.size())});
    given.insert(given.end(), added.begin(), added.end());
}

void CameraView::Sort()
{
    std::ranges::sort(items, {}, &Item::key);
    copies.clear();
    size_t count = 0;
    for (const Item& item : items) {
        const auto first = static_cast<uint32_t>(copies.size());
        // Laid out in sorted order, copies of neighbouring items lie side by side, so one range
        // can cover a merged item.
        copies.insert(copies.end(), given.begin() + item.firstCopy, given.begin() + item.firstCopy + item.copies);
        if (count > 0 && items[count - 1].mesh == item.mesh && items[count - 1].material == item.material)
            items[count - 1].copies += item.copies;
        else
            items[count++] = {item.key, item.mesh, item.material, first, item.copies};
    }
    items.resize(count);
}

}
