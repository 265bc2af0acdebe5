#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

#include <memory>

namespace engine {
class Prefab;
}

// The shell of a unit that fires for show. It flies a low arc over ground at height 0.
class SimBullet : public Component {
public:
    // The top of the arc, as a share of the way.
    float _heightRate = 0.15f;
    // Units a second along the ground.
    float _speed = 64;
    std::shared_ptr<Prefab> _groundHit, _groundMiss, _seaHit, _seaMiss;
    // Goes along on the ground.
    Ref<Object> _groundLight;

    void Fly(Vector3 start, Vector3 target, bool targetInSea);

    void LateUpdate() override;

private:
    void Land();

    Vector3 _startPos{0}, _targetPos{0};
    bool _targetInSea = false, _flies = false;
    float _flyTime = 0;
};
