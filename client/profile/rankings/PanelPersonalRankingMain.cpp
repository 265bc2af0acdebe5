#include "client/profile/rankings/PanelPersonalRankingMain.h"

#include "client/profile/rankings/PanelPersonalRankingItem.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelPersonalRankingMain, nodes(GItemList, GMyInfoCom), clicks(), controllers(status, NoContent));

void PanelPersonalRankingMain::Start()
{
    SetStart();
    RequestRanklist();
}

void PanelPersonalRankingMain::OnEnable()
{
    if (IsStart()) RequestRanklist();
}

void PanelPersonalRankingMain::RequestRanklist()
{
    AskToShow<LobbyRoleRanklistReq, LobbyRoleRanklistRep>(this, {}, &PanelPersonalRankingMain::OnLobbyRoleRanklistRep);
}

void PanelPersonalRankingMain::OnLobbyRoleRanklistRep(const LobbyRoleRanklistRep::Data& reply)
{
    _places = Places(reply.roleRankListMap);
    _selfRankPosition = reply.selfRankPosition;
    _selfRankInfo = Share(reply.selfRankInfo);
    SetData();
}

void PanelPersonalRankingMain::UpdateView()
{
    SetPage("NoContent", _places.empty() ? "empty" : "filled");
    SetGListRows<PanelPersonalRankingItem>(GItemList, _places.size(), [this](auto& item, int32_t index) {
        item.SetData(_places[index].place, _places[index].bean);
    });
    SetPage("status", _selfRankPosition >= 1);
    if (_selfRankPosition >= 1)
        SkeinManager::AddComponentScript<PanelPersonalRankingItem>(GMyInfoCom)
            ->SetData(_selfRankPosition, _selfRankInfo);
}
