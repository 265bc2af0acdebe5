#pragma once

#include "client/ui/panels/SkeinPanel.h"

// How good a kind of troops is at one thing, from 0 to 5.
class PanelTroopPropItem : public SkeinPanel {
public:
    enum Property { AirAttack, LandAttack, SeaAttack, Defence, Speed, HitPoints };
    void SetData(Property property, int32_t stageLevel);
};
