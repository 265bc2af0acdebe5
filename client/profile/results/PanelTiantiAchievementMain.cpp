/*
 * Asks the server for the player's past ladder seasons and lists them, the latest first. The reply
 * is sorted into _tiantiData, and UpdateView builds one item for each entry or shows the empty
 * page. One set of methods serves both panels registered here.
 */
#include "client/profile/results/PanelTiantiAchievementMain.h"

#include "client/profile/results/LadderSeasons.h"
#include "client/profile/results/PanelMMRAchievementsMain.h"
#include "client/profile/results/PanelTiantiAchievementItem.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelTiantiAchievementMain, nodes(GItemList), controllers(IsEmpty));
PANEL(PanelMMRAchievementsMain, nodes(GItemList), controllers(IsEmpty));

void PanelTiantiAchievementMain::Start()
{
    SetProtocol();
    SetData();
    SetStart();
}

void PanelTiantiAchievementMain::SendProtocol()
{
    AskQuietly<LobbySeasonAchievementReq, LobbySeasonAchievementRep>(
        this, {}, &PanelTiantiAchievementMain::OnLobbySeasonAchievementRep);
}

void PanelTiantiAchievementMain::OnLobbySeasonAchievementRep(const LobbySeasonAchievementRep::Data& reply)
{
    std::vector<std::pair<int32_t, Shared<SeasonAchievement>>> seasons;
    for (const auto& [activity, achievement] : reply.seasonAchievements)
        seasons.emplace_back(LadderSeasons::NumberOf(activity), achievement);
    // Descending by season number: 3, 5, 4 becomes 5, 4, 3. Being stable, the sort keeps entries
    // with the same number in the order of the reply.
    std::ranges::stable_sort(seasons, std::greater(), [](const auto& each) { return each.first; });
    _tiantiData.clear();
    for (const auto& [season, achievement] : seasons)
        _tiantiData.push_back(achievement);
    // The list has now been fetched, so the reminder for it goes out.
    Reminders::Set(RemindType::TiantiAchievement, false);
    UpdateAfterProtocol();
}

void PanelTiantiAchievementMain::UpdateView()
{
    // Despite the controller's name page 0 is the empty one and page 1 the list.
    Panel->GetController("IsEmpty")->SetSelectedIndex(!_tiantiData.empty());
    SkeinTools::SetGListData<PanelTiantiAchievementItem>(
        GItemList, _tiantiData, [](auto& item, const auto& achievement, int32_t) { item.SetData(*achievement); });
}
