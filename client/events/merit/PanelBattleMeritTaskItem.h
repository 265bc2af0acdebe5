/*
 * Declares the list entry for a merit task; SetData has to come before UpdateView, which reads the
 * row unchecked.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct DailyMeritTask;
}

// Something that earns merit.
class PanelBattleMeritTaskItem : public SkeinPanel {
public:
    Ref<ui::Text> GTaskTitleText, GTaskValueText;

    void SetData(const DailyMeritTask& meritTask);

protected:
    void UpdateView() override;

private:
    const DailyMeritTask* _meritTask = nullptr;
};
