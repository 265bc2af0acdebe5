#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

// Sparks on a panel, in the colour of what they celebrate.
class ParticleUIEffect : public Component {
public:
    // Seconds until it goes.
    float _duration = 1;

    void SetColor(Colour colour);

protected:
    void Start() override;
};
