#pragma once

#include "engine/object/Object.h"
#include "engine/space/Ray.h"

#include <limits>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// What a ray can hit. Its shape follows its object's place, rotation and scale.
class Collider : public Component {
public:
    bool enabled = true;
    Vector3 centre{0};
    // Rays may look for one layer alone.
    std::string layer;

    // How far along the ray its surface is. A ray that begins inside does not hit.
    virtual std::optional<float> Hit(const Ray& ray) const = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

class BoxCollider final : public Collider {
public:
    Vector3 size{1};
    std::optional<float> Hit(const Ray& ray) const override;
};

class SphereCollider final : public Collider {
public:
    float radius = 0.5f;
    std::optional<float> Hit(const Ray& ray) const override;
};

struct RayHit {
    Ref<Collider> collider;
    Vector3 point{0};
    float distance = 0;
    explicit operator bool() const { return bool(collider); }
};

// The nearest enabled collider on an active object, on all layers or on one.
RayHit CastRay(const Ray& ray, std::string_view layer = {}, float distance = std::numeric_limits<float>::infinity());

}
