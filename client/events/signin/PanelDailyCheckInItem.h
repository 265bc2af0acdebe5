#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/daily.h"
#include "toolkit/widgets/Loader.h"

// A reward of the month: for the n-th day on which the player signs in.
class PanelDailyCheckInItem : public SkeinPanel {
public:
    Ref<ui::Loader> Goods;
    void OnGetRewardClick(ui::Event& event);

    enum State { NotYet, CanTake, Taken }; // pages of "State_Change"
    // Without a row the place stays empty.
    void SetData(const DailySign* info, State state, std::function<void()> claim);

protected:
    void UpdateView() override;

private:
    const DailySign* _info = nullptr;
    State _state = NotYet;
    std::function<void()> _claim;
};
