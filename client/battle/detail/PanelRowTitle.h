#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// The title of a few lines of an object's details.
class PanelRowTitle : public SkeinPanel {
public:
    Ref<ui::Text> TitleText;

    void SetData(const std::string& title) { TitleText->SetText(title); }
};
