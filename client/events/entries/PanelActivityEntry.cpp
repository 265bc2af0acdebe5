/*
 * Draws one event button from its config row, with its dot, its new mark and its countdown.
 * SetData has to come first, since the other methods use the row without a test. The manager
 * supplies the dot and receives the tap, and a derived button can override where these come from
 * or lead to.
 */
#include "client/events/entries/PanelActivityEntry.h"

#include "client/core/time/ServerClock.h"
#include "client/core/time/ServerDate.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/entry.h"

PANEL(PanelActivityEntry, nodes(GTimeText), clicks(OnJumpClick), controllers(countdown, red, new));

void PanelActivityEntry::SetData(const EntryIndex& row)
{
    _entry = &row;
    SkeinPanel::SetData();
}

void PanelActivityEntry::UpdateView()
{
    Panel->SetText(_entry->name());
    Panel->SetIcon(SkeinManager::GetLocalUrl(SkeinManager::Icons, _entry->icon()));
    SetPage("new", ActiviteButtonManager::Instance()->IsNew(_entry->id));
    // The page number is the value of Dot: 0 for none, 1 for red, 2 for blue.
    SetPage("red", static_cast<int32_t>(GetDot()));
    const int64_t end = GetEndTime();
    const bool isRunning = end > ServerClock::Now();
    SetPage("countdown", isRunning);
    // When time runs out, RefreshView raises Changed so that the buttons are worked out again.
    if (isRunning)
        Countdown::Show(
            GTimeText, end, [] { ActiviteButtonManager::Instance()->RefreshView(); }, GetTimeFormat());
    else
        Countdown::Stop(GTimeText);
}

PanelActivityEntry::Dot PanelActivityEntry::GetDot() const
{
    return ActiviteButtonManager::Instance()->GetJumpData(*_entry).dot;
}

int64_t PanelActivityEntry::GetEndTime() const
{
    const auto end = UtilityTools::ReadDate(_entry->endCountTime());
    const auto showsFrom = UtilityTools::ReadDate(_entry->endCountShowTime());
    const int64_t now = ServerClock::Calendar();
    const bool isShown = _entry->endCountShowTime().empty() || (showsFrom && now > *showsFrom);
    // The row's dates follow the servers' calendar, so they are compared with Calendar above, and
    // the end is converted before UpdateView compares it with ServerClock::Now.
    return end && isShown ? ServerDate::ToServerTime(*end) : 0;
}

void PanelActivityEntry::Jump()
{
    ActiviteButtonManager::Instance()->OnJumpClick(*_entry);
}
