/*
 * Finds the nearest collider that a ray hits. Colliders join one shared list when enabled and
 * leave it when disabled; CastRay goes through the list and asks each for its distance by Hit. The
 * box is tested in its own space, the sphere in the world's.
 */
#include "engine/space/Collider.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace engine {

COMPONENT(BoxCollider, enabled, centre, layer, size);
COMPONENT(SphereCollider, enabled, centre, layer, radius);

namespace {

std::vector<Collider*> colliders;

}

void Collider::OnEnable()
{
    colliders.push_back(this);
}

void Collider::OnDisable()
{
    std::erase(colliders, this);
}

std::optional<float> BoxCollider::Hit(const Ray& ray) const
{
    // In the box's own space the direction is not of length 1, but the distances along it stay the same.
    const Matrix toLocal = glm::inverse(Owner().World());
    const Vector3 origin = Vector3(toLocal * Vector4(ray.origin, 1)) - centre;
    const Vector3 direction = Vector3(toLocal * Vector4(ray.direction, 0));
    const Vector3 half = glm::abs(size) * 0.5f;
    float enter = -std::numeric_limits<float>::infinity(), leave = -enter;
    for (int i = 0; i < 3; i++) {
        // The ray runs parallel to these two sides. It either misses them for good, or this axis
        // sets no limit.
        if (direction[i] == 0) {
            if (std::abs(origin[i]) > half[i]) return {};
            continue;
        }
        // Where the ray crosses the two sides of this axis: with half 0.5, origin -3 and direction
        // 1 at 2.5 and 3.5. A negative direction swaps them, hence min and max below.
        const float a = (-half[i] - origin[i]) / direction[i], b = (half[i] - origin[i]) / direction[i];
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    // The ray is in the box only while it is between the sides on all three axes. A negative entry
    // means that it begins inside or that the box is behind.
    if (enter > leave || enter < 0) return {};
    return enter;
}

std::optional<float> SphereCollider::Hit(const Ray& ray) const
{
    const Vector3 scale = glm::abs(Owner().Scale());
    // Stays a sphere under uneven scale, by the largest axis: radius 0.5 with scale (1, 3, 2)
    // reaches 1.5.
    const float reach = radius * std::max({scale.x, scale.y, scale.z});
    const Vector3 from = ray.origin - Owner().ToWorld(centre);
    const float along = glm::dot(from, ray.direction);
    // This needs a direction of length 1. From 5 units before the centre with reach 1, `along` is
    // -5 and `rest` 25 - 24 = 1, so the hit is at 5 - 1 = 4.
    const float rest = along * along - (glm::dot(from, from) - reach * reach);
    if (rest < 0) return {};
    const float distance = -along - std::sqrt(rest);
    if (distance < 0) return {};
    return distance;
}

RayHit CastRay(const Ray& ray, std::string_view layer, float distance)
{
    // Beginning with the limit as the distance rules out all that is farther. On a miss the
    // collider stays null and the distance is the limit.
    RayHit nearest{.distance = distance};
    for (Collider* collider : colliders) {
        if (!collider->enabled || !collider->IsAlive() || (!layer.empty() && collider->layer != layer)) continue;
        const auto hit = collider->Hit(ray);
        if (hit && *hit <= nearest.distance) nearest = {collider, ray.At(*hit), *hit};
    }
    return nearest;
}

}
