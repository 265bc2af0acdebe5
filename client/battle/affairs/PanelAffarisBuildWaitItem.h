#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_build.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A place in the queue of a centre's waiting work.
class PanelAffarisBuildWaitItem : public SkeinPanel {
public:
    Ref<ui::Loader> Icon;
    Ref<ui::Text> State;
    void OnDeleteClick(ui::Event&) { _delete(); }

    // None: the place is empty.
    void SetData(const Shared<WaitQueueBean>& work, std::function<void()> remove);

protected:
    void UpdateView() override;

private:
    Shared<WaitQueueBean> _work;
    std::function<void()> _delete;
};
