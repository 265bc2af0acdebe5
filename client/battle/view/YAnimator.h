#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

// Lets its object bob up and down, wherever what it belongs to is taken.
class YAnimator : public Component {
public:
    float yOffset = 1;
    float speed = 2;

    void Update() override;

protected:
    void Start() override { normalPosition = Owner().LocalPosition(); }

private:
    Vector3 normalPosition{0};
    float passedTime = 0;
};
