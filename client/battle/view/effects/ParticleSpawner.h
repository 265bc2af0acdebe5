#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

#include <memory>

namespace engine {
class Prefab;
}

// Makes one effect after the other for as long as it is there.
class ParticleSpawner : public Component {
public:
    std::shared_ptr<Prefab> _seed;
    // Seconds until the first, and between two.
    float _delay = 0, _interval = 1;
    float scale = 1;

protected:
    void Start() override;

private:
    Routine Spawn();
};
