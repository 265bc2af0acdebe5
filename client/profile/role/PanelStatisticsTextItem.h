#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "client/ui/panels/SkeinTools.h"
#include "toolkit/widgets/Text.h"

// A figure with its name.
class PanelStatisticsTextItem : public SkeinPanel {
public:
    Ref<ui::Text> TitleText, ValueText;

    void SetData(const std::string& title, const std::string& value);

    // Names are keys of texts.
    using Figures = std::vector<std::pair<const char*, std::string>>;
    static void Fill(const Ref<ui::List>& list, const Figures& figures);
};
