#include "engine/model/Ribbon.h"

#include "engine/assets/AssetField.h"
#include "engine/model/Mesh.h"

namespace engine {

COMPONENT(Ribbon, enabled, material, width, pictureLength);

void Ribbon::SetPoints(std::span<const Vector3> points, bool closed)
{
    if (!mesh || mesh.use_count() > 1) mesh = std::make_shared<Mesh>();
    mesh->Clear();
    const size_t count = points.size();
    if (count < 2) return;
    float length = 0;
    for (size_t i = 0; i < count + closed; i++) {
        const Vector3 at = points[i % count];
        const Vector3 before = i > 0 || closed ? points[(i + count - 1) % count] : at;
        const Vector3 after = i + 1 < count || closed ? points[(i + 1) % count] : at;
        const Vector3 in = Normalized(at - before), out = Normalized(after - at), way = Normalized(in + out);
        // Corners are wider, so that the sides keep their distance.
        const float wider = 1 / std::max(glm::dot(way, out == Vector3(0) ? in : out), 0.35f);
        const Vector3 aside = Normalized(glm::cross(Vector3(0, 1, 0), way)) * (width / 2 * wider);
        if (i > 0) length += glm::length(at - before);
        const auto first = static_cast<uint32_t>(mesh->points.size());
        for (const float side : {-1.f, 1.f}) {
            mesh->points.push_back(Owner().ToLocal(at + aside * side));
            mesh->places.push_back({(side + 1) / 2, length});
        }
        if (i > 0)
            mesh->triangles.insert(mesh->triangles.end(),
                                   {first - 2, first, first + 1, first - 2, first + 1, first - 1});
    }
    const float picture = pictureLength > 0 ? pictureLength : length;
    for (Vector2& place : mesh->places)
        place.y /= std::max(picture, 0.0001f);
}

}
