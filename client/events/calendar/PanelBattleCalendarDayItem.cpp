/*
 * Draws one cell of a month: the day's number, its state against today, and up to four
 * battlefields with their bonuses. The cell keeps all battles of the day, even those without a row
 * of their own, because a click passes the whole list to the detail popup.
 */
#include "client/events/calendar/PanelBattleCalendarDayItem.h"

#include "client/events/calendar/PanelBattleCalendarDayDetail.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/battlefield.h"

PANEL(PanelBattleCalendarDayItem, nodes(GDayNumText, GRow1, GRow2, GRow3, GRow4, GWin1, GWin2, GWin3, GWin4),
      clicks(OnDetailClick), controllers(data_state, isEmpty));

void PanelBattleCalendarDayItem::SetData(const ServerDate& day, PlannedBattle::List battles)
{
    _day = day;
    _showBattlefieldList = std::move(battles);
    SkeinPanel::SetData();
}

void PanelBattleCalendarDayItem::SetEmpty()
{
    // The default date has day 0, the mark that UpdateView tests for an empty place.
    SetData({}, {});
}

void PanelBattleCalendarDayItem::UpdateView()
{
    SetPage("isEmpty", _day.day == 0);
    if (_day.day == 0) return;
    GDayNumText->SetText(std::to_string(_day.day));
    enum { Future, Present, Past };
    const ServerDate today = ServerDate::Today();
    // The order of the enum gives the page numbers: 0 for a day to come, 1 for today, 2 for a past
    // one.
    SetPage("data_state", _day == today ? Present : _day < today ? Past : Future);

    const Ref<ui::Text> rows[] = {GRow1, GRow2, GRow3, GRow4}, wins[] = {GWin1, GWin2, GWin3, GWin4};
    for (size_t i = 0; i < std::size(rows); i++) {
        // Four battles fill the four rows with names. With five, the last row shows dots, which
        // stand for the fourth and the fifth.
        const bool isMore = i + 1 == std::size(rows) && _showBattlefieldList.size() > std::size(rows);
        std::string name = isMore ? "..." : "", win;
        if (i < _showBattlefieldList.size()) {
            const PlannedBattle& battle = _showBattlefieldList[i];
            if (battle.battlefield && !isMore) name = battle.battlefield->name();
            if (battle.FirstWin() > 0) win = "x" + std::to_string(battle.FirstWin());
        }
        // Rows without a battle are set to empty texts too, since a pooled item may still hold
        // those of another day.
        rows[i]->SetText(name);
        wins[i]->SetText(win);
    }
}

void PanelBattleCalendarDayItem::OnDetailClick(ui::Event&)
{
    if (!_showBattlefieldList.empty())
        UIManager::Instance()->AddPopupPanel<PanelBattleCalendarDayDetail>()->SetData(_day, _showBattlefieldList);
}
