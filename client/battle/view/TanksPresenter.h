#pragma once

#include "client/battle/view/BasePresenter.h"

// Tanks, and other vehicles that are one model.
class TanksPresenter : public BasePresenter {
public:
    TanksPresenter();

    // Changes into its other stance.
    void PlaySpecialMove();
};
