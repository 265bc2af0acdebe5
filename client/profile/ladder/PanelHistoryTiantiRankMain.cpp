/*
 * Asks for the first of each season, keeps them latest first and draws them as cards in whole rows
 * of three.
 */
#include "client/profile/ladder/PanelHistoryTiantiRankMain.h"

#include "client/profile/ladder/PanelHistoryTiantiRankItem.h"
#include "client/profile/results/LadderSeasons.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelHistoryTiantiRankMain, nodes(GItemList));

void PanelHistoryTiantiRankMain::Start()
{
    AskToShow<LobbySeasonAchievementKingReq, LobbySeasonAchievementKingRep>(this, {}, [this](const auto& reply) {
        _seasonAchievementKings = LadderSeasons::LatestFirst(reply.seasonAchievementKings);
        SetData();
    });
    SetStart();
}

// Whole rows: places that are still free show as such.
void PanelHistoryTiantiRankMain::UpdateView()
{
    constexpr size_t Columns = 3;
    // A copy, so that the padding stays out of the member.
    auto cards = _seasonAchievementKings;
    // No records give 3 free cards, 4 give 2 more and 6 give none. The test for empty is needed
    // because 0 % 3 is 0 too.
    while (cards.empty() || cards.size() % Columns != 0)
        cards.push_back(Share(SeasonAchievementKing()));
    SkeinTools::SetGListData<PanelHistoryTiantiRankItem>(
        GItemList, cards, [](auto& item, const auto& king, int32_t) { item.SetData(king); });
}
