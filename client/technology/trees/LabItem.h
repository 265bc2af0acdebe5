#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A laboratory, of the lobby or of a battlefield: to be bought, empty, or at work.
class LabItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GTimeText;
    Ref<ui::ProgressBar> GTimeBar;

protected:
    void ShowIdle();
    // The research takes so many seconds and ends at a moment of the servers; then `over` is called.
    void ShowWork(const std::string& icon, int32_t seconds, int64_t end, std::function<void()> over);
};
