/*
 * Fetches the alliance ranking of a season and draws it. RequestSeason sends the question, the
 * reply handler stores the answer in the members, and SetData has UpdateView draw the list and the
 * player's own alliance from them.
 */
#include "client/profile/seasons/PanelSeasonGangRank.h"

#include "client/profile/seasons/PanelSeasonGangRankItem.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelSeasonGangRank, nodes(ItemList, TabList, MyRankItem, Title, SeasonName, SeasonTime), clicks(),
      controllers(myRanking_show, NoContent));

void PanelSeasonGangRank::RequestSeason(int32_t season)
{
    AskToShow<LobbyCompetitionGangRanklistReq, LobbyGangRanklistRep>(this, {.seasonNum = season},
                                                                     &PanelSeasonGangRank::OnLobbyGangRanklistRep);
}

void PanelSeasonGangRank::OnLobbyGangRanklistRep(const LobbyGangRanklistRep::Data& reply)
{
    // All three members are replaced before SetData, so the view never mixes the list of one
    // season with the own place of another.
    _places = Places(reply.gangRankListMap);
    _selfGangRankPosition = reply.selfGangRankPosition;
    _selfGangRankInfo = Share(reply.selfGangRankInfo);
    SetData();
}

void PanelSeasonGangRank::UpdateView()
{
    SeasonRanking::UpdateView();
    SetPage("NoContent", _places.empty() ? "empty" : "filled");
    // Places follow from the position in the list: index 0 is shown as place 1.
    SetGListRows<PanelSeasonGangRankItem>(
        ItemList, _places.size(), [this](auto& item, int32_t index) { item.SetData(_places[index].bean, index + 1); });
    // Places count from 1. Anything lower means that the own alliance is not ranked; its row is
    // then hidden and its bean is not read.
    SetPage("myRanking_show", _selfGangRankPosition >= 1);
    if (_selfGangRankPosition >= 1)
        SkeinManager::AddComponentScript<PanelSeasonGangRankItem>(MyRankItem)
            ->SetData(_selfGangRankInfo, _selfGangRankPosition);
}
