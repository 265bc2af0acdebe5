#pragma once

#include "client/battle/view/BasePresenter.h"

// Warships and submarines. Their guns fire over the side: for a volley the hull swings round.
class ShipPresenter : public BasePresenter {
public:
    ShipPresenter();

    // Degrees from the bow to where it fires.
    float _defaultRotationY = 77;
    // How deep it lies when it has dived.
    float _defaultPosY = 0;

    // It is drawn as one that its enemies can't see: a boat under water.
    bool CheckIsInVisiabled() const;
    // 0 at the surface, 1 all the way down.
    void CheckPositionY(float scale);

    void Reset() override;
    bool CheckInvisable(Actor& actor) override;

    void Update() override;

private:
    float _turned = 0, _goal = 0;
};
