#pragma once

#include "client/battle/view/BasePresenter.h"

// Cities, buildings and turrets.
class Presenter : public BasePresenter {
public:
    Presenter();
};
