/*
 * Tells about one activity in a popup placed at its target, and takes the player to it on request.
 * SetData stores activity and target before the base call because UpdateView reads both. The state
 * of the span is asked once for the button and again at the click, since time passes in between.
 */
#include "client/events/calendar/PanelActivityCalendarIntro.h"

#include "client/core/texts/Localization.h"
#include "client/events/PanelEvents.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/activity.h"

PANEL(PanelActivityCalendarIntro, nodes(Bg, GTitleText, GStartTimeText, GEndTimeText, GDescText),
      clicks(OnCloseClick, OnGoClick));

void PanelActivityCalendarIntro::SetData(const LobbyActivity& shown, Ref<ui::Container> target)
{
    _activity = shown;
    _target = target;
    SkeinPanel::SetData();
}

void PanelActivityCalendarIntro::UpdateView()
{
    GTitleText->SetText(_activity.GetTitle(false));
    GStartTimeText->SetText(Span::ToText(_activity.span.start));
    GEndTimeText->SetText(Span::ToText(_activity.span.end));
    GDescText->SetText(ui::Marked{_activity.row->desc()});
    const int32_t type = _activity.row->type;
    // Go has a branch for three types. A type inside this range without a branch there would get a
    // button that does nothing but close the popup.
    const bool leadsSomewhere = type >= LobbyActivity::e_activity && type <= LobbyActivity::e_randomCard;
    Bg->GetController("BTN_show")->SetSelectedIndex(leadsSomewhere && _activity.span.GetState() == Span::Running);
    PlaceAt(_target);
}

// It may have ended while the player read.
void PanelActivityCalendarIntro::OnGoClick(ui::Event&)
{
    if (_activity.span.GetState() == Span::Running)
        Go();
    else
        Tell("CALENDAR_ACTIVITY_JUMP_FAILED");
    Close();
}

void PanelActivityCalendarIntro::Go() const
{
    const auto events = PanelEvents::Instance();
    // Without the events panel there is nothing to jump in; OnGoClick closes the popup all the
    // same.
    if (!events) return;
    const int32_t id = _activity.row->queryId;
    if (_activity.row->type == LobbyActivity::e_activity) events->JumpActivityTab({id});
    if (_activity.row->type == LobbyActivity::e_gift) events->JumpGiftTab(id, true);
    if (_activity.row->type == LobbyActivity::e_randomCard) events->JumpRandomCard(id);
}
