/*
 * Fetches the first page of a season's ranking for one battlefield, up to 50 alliances, and lists
 * it by rank. SetData keeps the battlefield id beside the request, since each row needs it to pick
 * its cup.
 */
#include "client/alliance/league/PanelTournamentFinalsRank.h"

#include "client/alliance/league/PanelTournamentFinalsRankItem.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelTournamentFinalsRank, nodes(GItemList), clicks(OnCloseClick), controllers(Tips));

void PanelTournamentFinalsRank::SetData(int32_t season, int32_t battleId)
{
    constexpr int32_t Shown = 50;
    _battleId = battleId;
    AskToShow<LobbyLeagueMatchHistoryRankReq, LobbyLeagueMatchHistoryRankRep>(
        this, {.battleId = battleId, .seasonId = season, .page = 1, .count = Shown},
        [this](const LobbyLeagueMatchHistoryRankRep::Data& reply) {
            _data = Share(reply);
            SkeinPanel::SetData();
        });
}

void PanelTournamentFinalsRank::UpdateView()
{
    auto& gangs = _data->tournamentGangScoreRankInfoList;
    // Sorts the kept reply itself, in place. Alliances of equal rank stay in the order in which
    // the lobby sent them.
    std::ranges::stable_sort(gangs, {}, [](const auto& gang) { return gang->rank; });
    SetPage("Tips", !gangs.empty());
    SkeinTools::SetGListData<PanelTournamentFinalsRankItem>(
        GItemList, gangs, [this](auto& item, const auto& gang, int32_t) { item.SetData(gang, _battleId); });
}
