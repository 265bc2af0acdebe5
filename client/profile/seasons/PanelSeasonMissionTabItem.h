#pragma once

#include "client/names.h"
#include "client/ui/panels/ISkeinPanel.h"

// What a tab shows beside its title.
enum class TabSuperscript { None, Hot, DeadLine, New, Count };

// A tab with its two marks: a red point where something can be claimed, and "hot".
class PanelSeasonMissionTabItem : public Component, public ISkeinPanel {
public:
    void SetData(const std::string& title, TabSuperscript superscript, bool isClaimable);
};
