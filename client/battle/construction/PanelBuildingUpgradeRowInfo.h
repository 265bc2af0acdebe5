/*
 * A list row that sets a value as it is now beside its value after the upgrade.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

// Something that the next level changes.
class PanelBuildingUpgradeRowInfo : public SkeinPanel {
public:
    Ref<ui::Text> TitleText, CurValueText, NextValueText;

    void InitData(const std::string& title, const std::string& now, const std::string& next);
};
