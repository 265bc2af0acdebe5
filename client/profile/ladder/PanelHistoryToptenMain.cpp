/*
 * Offers one tab per past season and lists that season's ranking below. The first reply gives the
 * seasons, latest first, and UpdateView makes tabs of them and requests the first. A click on a
 * tab requests another season, and each ranking goes straight to CreateItem without being stored.
 */
#include "client/profile/ladder/PanelHistoryToptenMain.h"

#include "client/core/texts/Localization.h"
#include "client/profile/ladder/PanelHistoryToptenItem.h"
#include "client/profile/rankings/TabRow.h"
#include "client/profile/results/LadderSeasons.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "toolkit/design/Format.h"

PANEL(PanelHistoryToptenMain, nodes(GTabList, GItemList), clicks(), controllers(Empty));

void PanelHistoryToptenMain::Start()
{
    GTabList->onItemClick.Add(this, [this](ui::Event& event) {
        // Tabs are made in the order of _seasonAchievementKings, so a tab's index finds its
        // season.
        RequestData(_seasonAchievementKings.at(event.origin->GetIndex())->activityId);
        GItemList->ScrollTo(0);
    });
    AskToShow<LobbySeasonAchievementKingReq, LobbySeasonAchievementKingRep>(this, {}, [this](const auto& reply) {
        if (!_seasonAchievementKings.empty()) return; // asked once more: the player may look at another season by now
        _seasonAchievementKings = LadderSeasons::LatestFirst(reply.seasonAchievementKings);
        SetData();
    });
    SetStart();
}

void PanelHistoryToptenMain::UpdateView()
{
    SetPage("Empty", _seasonAchievementKings.empty() ? "empty" : "filled");
    std::vector<std::string> titles;
    for (const auto& king : _seasonAchievementKings)
        titles.push_back(ui::Format(Localization::Get("TianTi_Rank_Tab"), {LadderSeasons::NumberOf(king->activityId)}));
    ShowTabs(GTabList, titles, 0);
    // Fits tab 0, which ShowTabs has just been given. Without seasons there is no front to read,
    // so nothing is requested.
    if (!_seasonAchievementKings.empty()) RequestData(_seasonAchievementKings.front()->activityId);
}

void PanelHistoryToptenMain::RequestData(int32_t season)
{
    AskToShow<LobbySeasonAchievementRankReq, LobbySeasonAchievementRankRep>(
        this, {.seasonId = season}, [this](const auto& reply) { CreateItem(reply.rankList); });
}

void PanelHistoryToptenMain::CreateItem(const std::vector<Shared<SeasonAchievementKing>>& ranked)
{
    // The list counts from 0 and places from 1, so index 0 is place 1.
    SkeinTools::SetGListData<PanelHistoryToptenItem>(
        GItemList, ranked, [](auto& item, const auto& king, int32_t index) { item.SetData(index + 1, king); });
}
