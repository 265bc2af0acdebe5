/*
 * Two panels share the work: the list decides from the points which heads are open, and its items
 * keep no data of their own beyond their widgets.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// The heads that achievement points open.
class PanelPortraitUnlockMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Text> GProgressText;

    void SetData(int32_t achievementPoints);
};

class PanelPortraitUnlockItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GConsumeText;

    void SetData(const std::string& head, int32_t achievementPoints, bool isUnlock);
};
