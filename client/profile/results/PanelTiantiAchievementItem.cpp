/*
 * Draws one past season from the configuration tables and the player's own achievement. SetData
 * copies the achievement, and UpdateView looks up its row, medal and first step.
 */
#include "client/profile/results/PanelTiantiAchievementItem.h"

#include "client/core/ConfigSets.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/role.h"

PANEL(PanelTiantiAchievementItem, nodes(GIconLoader, GTitleText, GSessionNumText, GDescText, GRankText, GScoreText));

void PanelTiantiAchievementItem::SetData(const SeasonAchievement& info)
{
    _info = info;
    SkeinPanel::SetData();
}

void PanelTiantiAchievementItem::UpdateView()
{
    const LobbyAchievement* row = Config<TLobbyAchievement>().Get(_info.achievementId);
    // Without a row nothing is written, rank and score included.
    if (!row) return;
    if (const auto* medal = Config<TLobbyAchievementMetal>().Get(row->awardMetalId))
        ShowIcon(GIconLoader, medal->icon());
    GTitleText->SetText(row->name());
    GSessionNumText->SetText(row->taps());
    if (const auto* step = Config<TLobbyAchievementSteps>().Get(row->id, 1)) GDescText->SetText(step->description());
    // A negative rank stands for none and is shown as "--"; 0 would be written as it is.
    GRankText->SetText(_info.rank < 0 ? "--" : std::to_string(_info.rank));
    GScoreText->SetText(std::to_string(_info.seasonScore));
}
