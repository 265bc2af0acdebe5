/*
 * Draws one alliance's standing in a tournament, both for list rows and for the player's own
 * alliance. An entry without a rank gets only the "unranked" page.
 */
#include "client/profile/rankings/PanelTournamentRankItem.h"

#include "client/core/Session.h"
#include "client/session/battlefield/LeagueCup.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelGangFlag.h"

#include <cstdlib>

PANEL(PanelTournamentRankItem,
      nodes(GRankText, GChangeText, GGangFlagLoader, GGangNameText, GNameText, GChampionCountText, GTotalCityText,
            GCupNumText),
      clicks(), controllers(rankChange, rank, Cup_Type, Tips, OnRanking));

void PanelTournamentRankItem::SetData(const TournamentGangScoreRankInfo& gang, int32_t battleId)
{
    _bean = gang;
    _battleId = battleId;
    SkeinPanel::SetData();
}

void PanelTournamentRankItem::UpdateView()
{
    SetPage("Tips", _bean.rank < 1 ? "unranked" : "ranked");
    // Nothing below runs for an unranked entry, so ShowPlace gets 1 or more here and never writes
    // "--".
    if (_bean.rank < 1) return;
    SetPage("OnRanking", _bean.gangId == Session::RoleData->gangId);
    ShowPlace(_bean.rank, GRankText);
    ShowChange(_bean.rankChange);
    // Without its sign, as the "rankChange" page carries the direction: -3 reads "3".
    GChangeText->SetText(std::to_string(std::abs(_bean.changeNumber)));
    SkeinManager::CreateGLoaderObject<PanelGangFlag>(GGangFlagLoader)->SetData(_bean.gangFlagBean);
    GGangNameText->SetText(_bean.name());
    GNameText->SetText(_bean.leader());
    GChampionCountText->SetText(std::to_string(_bean.championCount));
    GTotalCityText->SetText(std::to_string(_bean.totalCityCnt));
    GCupNumText->SetText(std::to_string(_bean.cupNum));
    // The cup comes from the battlefield's id, not from the bean.
    SetPage("Cup_Type", LeagueCup::PageOf(_battleId));
}
