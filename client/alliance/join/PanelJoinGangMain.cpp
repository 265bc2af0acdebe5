#include "client/alliance/join/PanelJoinGangMain.h"

#include "client/alliance/join/PanelCreateGangPage.h"
#include "client/alliance/join/PanelJoinGangPage.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelJoinGangMain, nodes(TabCom, Tab0, TitleResourceCom), clicks(OnCloseClick));

void PanelJoinGangMain::SetData(EEnterType eEnterType)
{
    _enterType = eEnterType;
    SkeinPanel::SetData();
}

void PanelJoinGangMain::Start()
{
    _csJoinGangPage = AddTab<PanelJoinGangPage>(static_cast<int32_t>(EEnterType::e_join));
    _csCreateGangPage = AddTab<PanelCreateGangPage>(static_cast<int32_t>(EEnterType::e_create));
    _tabController->SetSelectedIndex(static_cast<int32_t>(_enterType));
    InitTabs();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetStart();
    OnLobbyGangRankReq(0);
}

void PanelJoinGangMain::OnRecommendClick()
{
    OnLobbyGangRankReq(_data ? _data->pageNum + 1 : 0);
}

void PanelJoinGangMain::OnRefresh(const std::string& name)
{
    Ask<LobbyGangRankReq, LobbyGangRankRep>(this, {._name = name},
                                            [this](const auto& reply) { _csJoinGangPage->ShowFound(reply.gangRanks); });
}

void PanelJoinGangMain::OnLobbyGangRankReq(int32_t page)
{
    Ask<LobbyGangRankReq, LobbyGangRankRep>(
        this, {.pageNum = page},
        [this, page](const LobbyGangRankRep::Data& reply) {
            // After the last page the first one comes again.
            const bool isBehindLast = page > 0 && reply.gangRanks.empty();
            isBehindLast ? OnLobbyGangRankReq(0) : OnLobbyGangRankRep(reply);
        },
        [this] {
            if (!_data) Close();
        });
}

// What the player has begun on the other page stays.
void PanelJoinGangMain::OnLobbyGangRankRep(const LobbyGangRankRep::Data& reply)
{
    const bool isFirst = !_data;
    _data = Share(reply);
    if (isFirst || _csJoinGangPage->Panel->IsShown()) OnTabChanged();
}

void PanelJoinGangMain::OnTabChanged()
{
    if (!_data) return;
    if (_tabController->GetSelectedIndex() == static_cast<int32_t>(EEnterType::e_create))
        _csCreateGangPage->SetData(_data->createNeedMoney);
    else
        _csJoinGangPage->SetData(_data->gangRanks, this);
}
