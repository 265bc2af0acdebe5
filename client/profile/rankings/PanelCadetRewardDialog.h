#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// All levels of newcomers with their rewards. One stands out.
class PanelCadetRewardDialog : public SkeinPanel {
public:
    Ref<ui::List> GRewardList;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(int32_t level);

protected:
    void UpdateView() override;

private:
    int32_t _showLevel = 0;
};
