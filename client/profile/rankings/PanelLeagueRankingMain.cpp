#include "client/profile/rankings/PanelLeagueRankingMain.h"

#include "client/profile/rankings/PanelLeagueRankingItem.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelLeagueRankingMain, nodes(GItemList, GMyInfoCom), clicks(), controllers(legion, NoContent));

void PanelLeagueRankingMain::Start()
{
    SetStart();
    RequestRanklist();
}

void PanelLeagueRankingMain::OnEnable()
{
    if (IsStart()) RequestRanklist();
}

void PanelLeagueRankingMain::RequestRanklist()
{
    AskToShow<LobbyGangRanklistReq, LobbyGangRanklistRep>(this, {}, &PanelLeagueRankingMain::OnLobbyGangRanklistRep);
}

void PanelLeagueRankingMain::OnLobbyGangRanklistRep(const LobbyGangRanklistRep::Data& reply)
{
    _places = Places(reply.gangRankListMap);
    _selfGangRankPosition = reply.selfGangRankPosition;
    _selfGangRankInfo = Share(reply.selfGangRankInfo);
    SetData();
}

void PanelLeagueRankingMain::UpdateView()
{
    SetPage("NoContent", _places.empty() ? "empty" : "filled");
    SetGListRows<PanelLeagueRankingItem>(GItemList, _places.size(), [this](auto& item, int32_t index) {
        item.SetData(_places[index].place, _places[index].bean);
    });
    SetPage("legion", _selfGangRankPosition >= 1);
    if (_selfGangRankPosition >= 1)
        SkeinManager::AddComponentScript<PanelLeagueRankingItem>(GMyInfoCom)
            ->SetData(_selfGangRankPosition, _selfGangRankInfo);
}
