/*
 * Lists the battlefields of one day under its date. SetData moves the list in before the base
 * call, and UpdateView hands each entry to the SetData of an item.
 */
#include "client/events/calendar/PanelBattleCalendarDayDetail.h"

#include "client/events/calendar/PanelBattleCalendarDayDetailItem.h"
#include "client/ui/panels/SkeinTools.h"

#include <fmt/format.h>

PANEL(PanelBattleCalendarDayDetail, nodes(GDayTitleText, GItemList), clicks(OnCloseClick));

void PanelBattleCalendarDayDetail::SetData(const ServerDate& day, PlannedBattle::List battles)
{
    _day = day;
    _showBattlefieldList = std::move(battles);
    SkeinPanel::SetData();
}

void PanelBattleCalendarDayDetail::UpdateView()
{
    // Zeros keep the width fixed: 5 March 2024 reads 2024/03/05.
    GDayTitleText->SetText(fmt::format("{:04}/{:02}/{:02}", _day.year, _day.month, _day.day));
    SkeinTools::SetGListData<PanelBattleCalendarDayDetailItem>(
        GItemList, _showBattlefieldList,
        [](auto& item, const PlannedBattle& battle, int32_t) { item.SetData(battle); });
}
