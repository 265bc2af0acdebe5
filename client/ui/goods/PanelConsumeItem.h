#pragma once

#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// Goods that something costs, or the time that it takes.
class PanelConsumeItem : public SkeinPanel {
public:
    Ref<ui::Loader> IconLoader;
    Ref<ui::Text> ConsumeText;

    void SetData(const ConsumeData& cost);
};
