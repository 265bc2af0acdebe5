#pragma once

#include "client/battle/objects/Actor.h"

// Whether the player sees an object at all, and the model that it has while that is so.
class BhScout : public IActorBehaviour {
public:
    explicit BhScout(Actor& actor);

    void Begin() override { CheckScout(); }
    void HandleOnChanged() override;
    void HandleOnDiplomacyChange() override { CheckScout(); }
    void HandleOnVisible(bool visible) override;
    void OnLayerChange(int32_t, int32_t) override;

private:
    // What the model was chosen by.
    struct Look {
        int32_t weaponType, level, skinId;
        bool operator==(const Look&) const = default;
    };
    Look GetLook() const;
    void CheckScout();
    void AttachModel();
    void DetachModel();

    Look _look;
    DiplomacyType _diplomacyType;
};
