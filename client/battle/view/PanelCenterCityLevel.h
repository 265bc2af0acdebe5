/*
 * Shows a number over a city and hands out the component that places and scales the panel.
 */
#pragma once

#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// The level of a city, over it.
class PanelCenterCityLevel : public SkeinPanel {
public:
    Ref<ui::Text> GLevel;

    void SetData(int32_t level);
    // OnFirstOpen adds it, so it can be asked for only after that.
    Ref<SceneUIScaleAndRotation> UIScaleAndRotation() const { return Owner().Get<SceneUIScaleAndRotation>(); }

protected:
    void OnFirstOpen() override { Owner().Add<SceneUIScaleAndRotation>(); }
};
