/*
 * Draws one card of the hall of fame from the record that SetData keeps. A level below 1 marks a
 * free place, which is how PanelHistoryTiantiRankMain pads its rows.
 */
#include "client/profile/ladder/PanelHistoryTiantiRankItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/role.h"
#include "toolkit/design/Format.h"

PANEL(PanelHistoryTiantiRankItem, nodes(GBadgeLoader, GIconLoader, GNameText, GRankLabel, GRecordLabel, GTimeText),
      clicks(), controllers(Empty));

void PanelHistoryTiantiRankItem::SetData(const Shared<SeasonAchievementKing>& info)
{
    _info = info;
    SkeinPanel::SetData();
}

void PanelHistoryTiantiRankItem::UpdateView()
{
    SetPage("Empty", _info->level < 1 ? "free" : "taken");
    // For a free place only the page is switched; the widgets keep their former content.
    if (_info->level < 1) return;
    const auto* medal = Config<TLobbyAchievementMetal>().Get(_info->achieveid);
    // An unknown medal gives an empty icon name, and the rest of the card is still filled.
    ShowIcon(GBadgeLoader, medal ? medal->icon() : "");
    SkeinTools::LoadCharacterIcon(GIconLoader, _info->head(), _info->headFrame);
    GNameText->SetText(_info->name());
    SkeinTools::SetRoleLevelData(GRankLabel, _info->level);
    SkeinTools::SetRoleBattleLevelData(GRecordLabel, _info->battleScore);
    // Moved to server time before formatting, since the shift can change the day.
    const std::string day = ui::Format("{0:yyyy-MM-dd}", {ui::Moment{UtilityTools::UtcToServerTime(_info->time)}});
    GTimeText->SetText(ui::Format(Localization::Get("SEASON_RANK_TIP3"), {day}));
}
