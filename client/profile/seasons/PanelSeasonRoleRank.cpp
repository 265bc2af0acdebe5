/*
 * Fills the season ranking with players. The base class chooses a season and calls RequestSeason;
 * the reply is stored and SetData leads to UpdateView, which draws the list and the player's own
 * row with the same item class.
 */
#include "client/profile/seasons/PanelSeasonRoleRank.h"

#include "client/profile/seasons/PanelSeasonRoleRankItem.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelSeasonRoleRank, nodes(ItemList, TabList, MyRankItem, Title, SeasonName, SeasonTime), clicks(OnBtnInfo),
      controllers(myRanking_show, NoContent));

void PanelSeasonRoleRank::RequestSeason(int32_t season)
{
    AskToShow<LobbyCompetitionRoleRanklistReq, LobbyRoleRanklistRep>(this, {.seasonNum = season},
                                                                     &PanelSeasonRoleRank::OnLobbyRoleRanklistRep);
}

void PanelSeasonRoleRank::OnLobbyRoleRanklistRep(const LobbyRoleRanklistRep::Data& reply)
{
    _places = Places(reply.roleRankListMap);
    _selfRankPosition = reply.selfRankPosition;
    _selfRankInfo = Share(reply.selfRankInfo);
    SetData();
}

void PanelSeasonRoleRank::UpdateView()
{
    // The base draws the season's name and time left, which this class would otherwise lose by
    // overriding.
    SeasonRanking::UpdateView();
    SetPage("NoContent", _places.empty() ? "empty" : "filled");
    // The index starts at 0 and places at 1, so the first row gets place 1.
    SetGListRows<PanelSeasonRoleRankItem>(
        ItemList, _places.size(),
        [this, season = Season()](auto& item, int32_t index) { item.SetData(_places[index].bean, index + 1, season); });
    // A position below 1 means that the player has no place; his row is then left unfilled.
    SetPage("myRanking_show", _selfRankPosition >= 1);
    if (_selfRankPosition >= 1)
        SkeinManager::AddComponentScript<PanelSeasonRoleRankItem>(MyRankItem)
            ->SetData(_selfRankInfo, _selfRankPosition, Season());
}

void PanelSeasonRoleRank::OnBtnInfo(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog("PanelNewSeaonRoleRank_Info");
}
