#pragma once

#include "client/battle/view/PlanePresenter.h"

// Aircraft that drop supplies.
class TransportPresenter : public PlanePresenter {
public:
    // What it drops, and how many seconds apart. It takes itself away.
    std::shared_ptr<Prefab> _supplyObj;
    float _timeRate = 2;

    // Until it does something else.
    void StartSupply();

    void Update() override;

private:
    double _nextDrop = 0;
};
