#pragma once

#include "client/names.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"

// A place in the queue of a unit's orders.
class PanelCommandsQueueItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    void OnDelClick(ui::Event& event);
    void OnOpenShopMain(ui::Event& event);

    // Filled. The last one has the cross, which takes back all that waits for the selected units.
    void SetData(int32_t command, bool isLast);
    // Free, or one that the player does not have yet.
    void SetData(bool isFree);
};
