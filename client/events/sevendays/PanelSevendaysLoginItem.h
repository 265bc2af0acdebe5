#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/activity.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// One of a role's first days, and what it brings.
class PanelSevendaysLoginItem : public SkeinPanel {
public:
    Ref<ui::Loader> GBgLoader, GItemIcon;
    Ref<ui::Text> GDayText, GItemNameText, GItemNumText;
    void OnGetRewardClick(ui::Event& event);
    void OnShowTipsClick(ui::Event& event);

    enum State { NotYet, CanTake, Taken }; // pages of "state", and what the lobby tells of a day
    void SetData(const ActivitySevendaysLogin& day, std::function<void()> claim);

protected:
    void UpdateView() override;

private:
    State GetState() const;

    const ActivitySevendaysLogin* _sevendaysLoginConfig = nullptr;
    std::function<void()> _claim;
};
