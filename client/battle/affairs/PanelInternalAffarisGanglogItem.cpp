/*
 * Shows one log line with its age, worked out when it is drawn; nothing here refreshes it as time
 * passes.
 */
#include "client/battle/affairs/PanelInternalAffarisGanglogItem.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/PlayerState.h"
#include "toolkit/design/Format.h"

PANEL(PanelInternalAffarisGanglogItem, nodes(GNameText, GTimeText));

void PanelInternalAffarisGanglogItem::SetData(const GangLog::Line& line)
{
    _info = line;
    SkeinPanel::SetData();
}

void PanelInternalAffarisGanglogItem::UpdateView()
{
    constexpr int64_t Minute = 60;
    GNameText->SetText(_info.content);
    // Milliseconds become whole seconds: 59,999 gives 59 and the fixed text, 60,000 gives 60 and a
    // worded age. A time slightly ahead of the clock gives 0 or less, and so the fixed text too.
    const int64_t age = (ServerClock::Now() - _info.time) / 1000;
    GTimeText->SetText(age < Minute ? Localization::Get("Country_ResourcesLogTime1")
                                    : ui::Format(Localization::Get("Country_ResourcesLogTime2"),
                                                 {UtilityTools::TimeParseToDayOrHourOrMinute(age)}));
}
