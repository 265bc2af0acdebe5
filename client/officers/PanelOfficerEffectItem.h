#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

// One figure that an officer improves, and by how much.
class PanelOfficerEffectItem : public SkeinPanel {
public:
    struct Line {
        std::string icon, name; // a page of the design; the text as it is shown
        float num = 0, nextNum = 0, maxNum = 0;
        bool isPercent = false, isGangOfficerPara = false;
    };

    Ref<ui::Text> GNameText, GValueText, GExtraValueText;
    Ref<ui::ProgressBar> GCurValueProgress, GNextValueProgress;

    void SetData(const Line& line);
};
