#pragma once

#include "client/battle/view/Presenter.h"

// The centre of an alliance: shows its badge, or the emblem of the camp that it belongs to.
class GangCenterPresenter : public Presenter {
public:
    void SetTintColor(DiplomacyType type) override;
};
