#pragma once

#include "client/names.h"
#include "client/ui/panels/ISkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

// A line of a list of costs or supplies: how much there is, and of how much.
class PanelTroopsRowInfo : public Component, public ISkeinPanel {
public:
    Ref<ui::Loader> IconLoader;
    Ref<ui::RichText> CurValueText;
    Ref<ui::RichText> MaxValueText;

    struct Values {
        int32_t current = 0;
        // Below 0: only what there is counts.
        int32_t most = -1;
        bool isEnough = true;
        // In place of the number.
        std::string text{};
    };
    void InitData(const std::string& iconName, const Values& values);
};
