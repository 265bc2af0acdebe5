#pragma once

#include "client/events/calendar/LobbyActivity.h"
#include "client/ui/boxes/PanelTip.h"
#include "toolkit/widgets/RichText.h"

// What an activity of the calendar is about. While it goes on, a button leads to it.
class PanelActivityCalendarIntro : public PanelTip {
public:
    Ref<ui::Text> GTitleText, GStartTimeText, GEndTimeText;
    Ref<ui::RichText> GDescText;
    void OnGoClick(ui::Event& event);

    void SetData(const LobbyActivity& activity, Ref<ui::Container> target);

protected:
    void UpdateView() override;

private:
    void Go() const;

    LobbyActivity _activity;
    Ref<ui::Container> _target;
};
