#pragma once

#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

#include <string>
#include <vector>

// A row of icons over a city: what grows there, or whether it can be reached.
class PanelSceneListIcon : public SkeinPanel {
public:
    Ref<ui::List> IconList;

    // Their addresses.
    void SetData(std::vector<std::string> urls);
    Ref<SceneUIScaleAndRotation> UIScaleAndRotation() const { return Owner().Get<SceneUIScaleAndRotation>(); }

protected:
    void UpdateView() override;
    void OnFirstOpen() override { Owner().Add<SceneUIScaleAndRotation>(); }

private:
    std::vector<std::string> _urls;
};
