#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct Mission;
}

// A mission is accomplished. The player claims its rewards, which submits it; closed otherwise it stays open.
class PanelTaskComplete : public SkeinPanel {
public:
    Ref<ui::Text> TaskDesc;
    Ref<ui::List> RewardList;
    void OnRewardClick(ui::Event& event);

    void SetData(const Mission& mission, std::function<void()> submit);

protected:
    void UpdateView() override;

private:
    const Mission* _mission = nullptr;
    std::function<void()> _SubmitCallback;
};
