#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A kind of facility, and how many of its points are taken up.
class PanelInternalAffarisFacilityTabItem : public SkeinPanel {
public:
    Ref<ui::Text> Count;

    void SetData(int32_t id, int32_t cur, int32_t max, std::function<void()> click);

protected:
    void Start() override;
    void UpdateView() override;

private:
    int32_t _id = 0, _cur = 0, _max = 0;
    std::function<void()> _click;
};
