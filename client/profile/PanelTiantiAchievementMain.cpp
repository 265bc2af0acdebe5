/*
 * Requests the player's ladder achievements and lists them by season, the latest first. Start
 * registers for the reply before it starts the protocol; the reply is sorted into _tiantiData,
 * from which UpdateView fills the list. PanelMMRAchievementsMain inherits all of this and has its
 * own PANEL entry.
 */
#include "client/profile/PanelTiantiAchievementMain.h"

#include "client/core/ResourceLoader.h"
#include "client/profile/PanelMMRAchievementsMain.h"
#include "client/profile/PanelTiantiAchievementItem.h"
#include "client/session/GameLobbyManager.h"
#include "client/session/LobbyRequest.h"
#include "client/ui/SkeinTools.h"
#include "config/tables/ranking.h"

#include <algorithm>

PANEL(PanelTiantiAchievementMain, nodes(GItemList), controllers(IsEmpty));
PANEL(PanelMMRAchievementsMain, nodes(GItemList), controllers(IsEmpty));

void PanelTiantiAchievementMain::Start()
{
    Listen<LobbySeasonAchievementRep>(&PanelTiantiAchievementMain::OnLobbySeasonAchievementRep);
    SetProtocol();
    SetData();
    SetStart();
}

// One of several pages: it fills itself without stopping the player.
void PanelTiantiAchievementMain::SendProtocol()
{
    LobbyRequest<LobbySeasonAchievementReq>();
}

// An activity without a row counts as season 0 and so sorts behind all seasons above it.
static int32_t SeasonOf(int32_t activity)
{
    const RankActivity* row = ResourceLoader::GetConfig<TRankActivity>().Get(activity);
    return row ? row->season : 0;
}

void PanelTiantiAchievementMain::OnLobbySeasonAchievementRep(const LobbySeasonAchievementRep::Data& reply)
{
    std::vector<std::pair<int32_t, Shared<SeasonAchievement>>> seasons;
    for (const auto& [activity, achievement] : reply.seasonAchievements)
        seasons.emplace_back(SeasonOf(activity), achievement);
    // Stable, so that achievements of the same season keep the order of the reply: seasons 3, 1, 3
    // become 3, 3, 1, with the two of season 3 as they came.
    std::ranges::stable_sort(seasons, std::greater(), [](const auto& each) { return each.first; });
    _tiantiData.clear();
    for (const auto& [season, achievement] : seasons)
        _tiantiData.push_back(achievement);
    // With the list received, its reminder is set back to 0.
    GameLobbyManager::RemindMap[static_cast<int32_t>(RemindType::TiantiAchievement)] = 0;
    UpdateAfterProtocol();
}

void PanelTiantiAchievementMain::UpdateView()
{
    // Index 1 means that there are achievements, 0 that there are none.
    Panel->GetController("IsEmpty")->SetSelectedIndex(!_tiantiData.empty());
    SkeinTools::SetGListData<PanelTiantiAchievementItem>(
        GItemList, _tiantiData, [](auto& item, const auto& achievement, int32_t) { item.SetData(*achievement); });
}
