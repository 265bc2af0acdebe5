/*
 * Switches a laboratory's time display between idle and a running countdown.
 */
#include "client/technology/trees/LabItem.h"

#include "client/core/time/UtilityTools.h"
#include "client/ui/Countdown.h"
#include "client/ui/panels/ShowIcon.h"

void LabItem::ShowIdle()
{
    Countdown::Stop(GTimeText);
    GTimeBar->SetValue(0);
}

void LabItem::ShowWork(const std::string& icon, int32_t seconds, int64_t end, std::function<void()> over)
{
    ShowIcon(GIconLoader, icon);
    // The bar holds the seconds left, so it starts full and runs down to 0.
    GTimeBar->SetMax(seconds);
    Countdown::Show(GTimeText, end, std::move(over), [this](int64_t left) {
        GTimeBar->SetValue(static_cast<double>(left));
        return UtilityTools::TimeParseToHmOrMs(left);
    });
}
