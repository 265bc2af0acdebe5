/*
 * Fills one entry of a day's list from a planned battle: icon and name come from the battlefield,
 * type and description from the calendar row, the times from the span, and the bonus from
 * FirstWin. SetData copies the battle before the base call, as UpdateView reads that copy.
 */
#include "client/events/calendar/PanelBattleCalendarDayDetailItem.h"

#include "client/core/texts/Localization.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/activity.h"
#include "config/tables/battlefield.h"
#include "toolkit/design/Format.h"

PANEL(PanelBattleCalendarDayDetailItem,
      nodes(GBattleIconLoader, GBattleNameText, GStartTimeValueText, GEndTimeValueText, FirstWinLongText, GDescText,
            GDescBtn),
      controllers(type, rewardTimes_show));

void PanelBattleCalendarDayDetailItem::SetData(const PlannedBattle& shown)
{
    _battle = shown;
    SkeinPanel::SetData();
}

void PanelBattleCalendarDayDetailItem::UpdateView()
{
    // The battlefield may be null, and icon and name are then set to empty. The row has to be
    // there; PlannedBattle::All sets it in each entry.
    const Battlefield* field = _battle.battlefield;
    ShowIcon(GBattleIconLoader, field ? field->icon() : "");
    GBattleNameText->SetText(field ? field->name() : "");
    SetPage("type", _battle.row->type);
    GStartTimeValueText->SetText(Span::ToText(_battle.span.start));
    GEndTimeValueText->SetText(Span::ToText(_battle.span.end));
    GDescText->SetText(ui::Marked{_battle.row->desc()});
    const int32_t firstWin = _battle.FirstWin();
    SetPage("rewardTimes_show", firstWin > 0);
    FirstWinLongText->SetText(ui::Format(Localization::Get("FIRST_WIN_TIMES"), {firstWin}));
    GDescBtn->SetTooltip(ui::Format(Localization::Get("FIRST_VICTORY_REWARD_TIPS"), {firstWin}));
}
