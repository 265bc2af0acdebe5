#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/Text.h"

// The title of a few lines of an object's details.
class PanelRowTitle : public SkeinPanel {
public:
    Ref<ui::Text> TitleText;

    void SetData(const std::string& title) { TitleText->SetText(title); }
};
