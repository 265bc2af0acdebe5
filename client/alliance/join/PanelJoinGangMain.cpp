/*
 * Holds the tabs for joining and founding, and feeds both from one lobby reply. Start builds the
 * tabs and sends the first request; each reply is kept in _data, and OnTabChanged hands the
 * selected page its part, the list of alliances or the price. The join page comes back here for
 * another page or a name.
 */
#include "client/alliance/join/PanelJoinGangMain.h"

#include "client/alliance/join/PanelCreateGangPage.h"
#include "client/alliance/join/PanelJoinGangPage.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelJoinGangMain, nodes(TabCom, Tab0, TitleResourceCom), clicks(OnCloseClick));

void PanelJoinGangMain::SetData(EEnterType eEnterType)
{
    // Just stored: Start and the reply handler read it to pick the tab.
    _enterType = eEnterType;
}

void PanelJoinGangMain::Start()
{
    _csJoinGangPage = AddTab<PanelJoinGangPage>(static_cast<int32_t>(EEnterType::e_join));
    _csCreateGangPage = AddTab<PanelCreateGangPage>(static_cast<int32_t>(EEnterType::e_create));
    _tabController->SetSelectedIndex(static_cast<int32_t>(_enterType));
    InitTabs();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetStart();
    OnLobbyGangRankReq({});
}

void PanelJoinGangMain::OnRecommendClick()
{
    // Counts on from the last reply: after page 1, page 2 is asked for.
    OnLobbyGangRankReq({.pageNum = _pageNum + 1});
}

void PanelJoinGangMain::OnRefresh(const std::string& name)
{
    OnLobbyGangRankReq({._name = name});
}

void PanelJoinGangMain::OnLobbyGangRankReq(const LobbyGangRankReq::Data& request)
{
    Ask<LobbyGangRankReq, LobbyGangRankRep>(this, request, &PanelJoinGangMain::OnLobbyGangRankRep, [this] {
        // A failure closes the window while there is nothing to show; later ones leave the earlier
        // list standing.
        if (!_data) Close();
    });
}

void PanelJoinGangMain::OnLobbyGangRankRep(const LobbyGangRankRep::Data& reply)
{
    _data = Share(reply);
    _pageNum = reply.pageNum;
    SkeinPanel::SetData();
    const auto first = static_cast<int32_t>(_enterType);
    // If the tab is selected already, there is no change to wait for, so it is filled directly.
    if (_tabController->GetSelectedIndex() == first) return OnTabChanged();
    _tabController->SetSelectedIndex(first);
}

void PanelJoinGangMain::OnTabChanged()
{
    if (!_data) return;
    if (_tabController->GetSelectedIndex() == static_cast<int32_t>(EEnterType::e_create))
        _csCreateGangPage->SetData(_data->createNeedMoney);
    else
        _csJoinGangPage->SetData(_data->gangRanks, this);
}
