#pragma once

#include "client/battle/map/IActiveDeco.h"
#include "engine/object/Object.h"

// Turns a part of its model, such as the sails of a mill.
class TurningDeco : public Component, public IActiveDeco {
public:
    Ref<Object> part;
    // Degrees a second, about its own axes. The map can give another "speed", a share of this one.
    Vector3 turn{0};

    void InitActiveDeco(const Map<std::string, std::string>& paramMap, Vector3 scale) override;
    void Update() override;
};
