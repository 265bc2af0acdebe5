#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

// Over the place of beaten enemies: when others will stand there.
class PanelRefreshPoint : public SkeinPanel {
public:
    Ref<ui::Text> TimeText;
    Ref<ui::ProgressBar> TimeBar;

    // So many seconds from now on.
    void SetData(int64_t refreshTime);

protected:
    void UpdateView() override;

private:
    int64_t _refreshTime = 0, _end = 0;
};
