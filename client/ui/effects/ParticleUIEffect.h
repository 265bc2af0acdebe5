#pragma once

#include "client/names.h"
#include "engine/object/Object.h"
#include "toolkit/stage/Container.h"

// Sparks on a panel, in the colour of what they celebrate.
class ParticleUIEffect : public Component {
public:
    // Seconds until it goes.
    float _duration = 1;

    void SetColor(Colour colour);
    // In the middle of a panel that has just appeared; below 1 in a colour of its own.
    static void BurstOn(const Ref<ui::Container>& panel, int32_t quality);

protected:
    void Start() override;
};
