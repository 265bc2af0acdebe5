/*
 * Runs the transport window of one city: two pages of existing lines and three for making new
 * ones. The city comes from the selection or from SetData, which has to be called before Start if
 * the first request is to use its city. The reply is kept in _data and feeds both list pages,
 * while a page for new lines is filled when its tab is chosen. Whether the city is a gang's
 * decides which kinds of transport are offered.
 */
#include "client/battle/transport/PanelTransportMain.h"

#include "client/battle/cities/FunctionOpening.h"
#include "client/battle/select/Selector.h"
#include "client/battle/transport/PanelTransportAddPage.h"
#include "client/battle/transport/PanelTransportListPage.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelTransportMain, nodes(TabCom, Tab0, TitleResourceCom), clicks(OnCloseClick));

void PanelTransportMain::OnCreate()
{
    // Without a selection _currId keeps its default until SetData replaces it.
    if (const PickInfo* selected = Selector::Instance()->ActiveSelection()) _currId = selected->_id;
}

// Stores without drawing: the city is used by the request, the tab once the reply is there.
void PanelTransportMain::SetData(MapObjId id, std::function<void()> closed, int32_t tab)
{
    _currId = id;
    _onCloseAction = std::move(closed);
    _toSelectedTab = tab;
}

int32_t PanelTransportMain::GetValueLimit()
{
    return FunctionOpening::LevelOf(FunctionOpening::Transport);
}

void PanelTransportMain::Start()
{
    _csSend = AddTab<PanelTransportListPage>(e_send);
    _csReceive = AddTab<PanelTransportListPage>(e_receive, true);
    _csTransport = AddTab<PanelTransportAddPage>(e_transport);
    _csAssignAndDonate = AddTab<PanelTransportAddPage>(e_assignAndDonate, true);
    _csNuclearTransport = AddTab<PanelTransportAddPage>(e_nuclearCity, true);
    InitTabs();
    SetProtocol();
    SkeinPanel::SetData();
    SetStart();
}

void PanelTransportMain::SendProtocol()
{
    AskToShow<TransportListReq, TransportListRes>(this, {.tradeId = _currId}, &PanelTransportMain::OnTransportListRes);
}

void PanelTransportMain::RequestLines()
{
    SetProtocol();
}

void PanelTransportMain::OnTransportListRes(const Shared<TransportListRes::Data>& reply)
{
    _data = reply;
    UpdateAfterProtocol();
}

void PanelTransportMain::UpdateView()
{
    const bool isLeague = _currId.isGang();
    TabCom->GetController("isLeagueCity")->SetSelectedIndex(isLeague);
    // Stays at 0 for a gang's city, even if the reply names a nuclear city.
    TabCom->GetController("HaveMissile")->SetSelectedIndex(!isLeague && _data->nuclearCityId.owner > 0);
    _csSend->SetData(this, _data, true);
    _csReceive->SetData(this, _data, false);
    ShowResources();
    // The wanted tab is reset as it is read, so it is applied once. Later replies find e_send here
    // and leave the player on the current tab.
    if (const int32_t tab = std::exchange(_toSelectedTab, e_send); tab != e_send) _tabController->SetSelectedIndex(tab);
}

// What lines cost is paid with money.
void PanelTransportMain::ShowResources()
{
    const int32_t tab = _tabController->GetSelectedIndex();
    if (tab == e_nuclearCity) return;
    // Stays empty for the two list tabs.
    std::vector<eGoodType> shown;
    if (tab != e_send && tab != e_receive) shown = {GT_DIAMOND, GT_MONEY};
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData({}, shown);
}

void PanelTransportMain::OnTabChanged()
{
    // Ignores changes made while Start is still setting the tabs up.
    if (!IsStart()) return;
    ShowResources();
    const int32_t tab = _tabController->GetSelectedIndex();
    // Coming back to a list asks the server anew, so a line made meanwhile can show up; ChangeTab
    // relies on this.
    if (tab == e_send || tab == e_receive) return RequestLines();
    ShowAddPage(tab);
}

void PanelTransportMain::ShowAddPage(int32_t tab)
{
    const bool isLeague = _currId.isGang();
    if (tab == e_transport)
        _csTransport->SetData(this, isLeague ? TransType::GangTrade : TransType::MyselfCity);
    else if (tab == e_assignAndDonate)
        _csAssignAndDonate->SetData(this, isLeague ? TransType::Assign : TransType::Donate);
    else
        _csNuclearTransport->SetData(this, TransType::NuclearTrade);
}

void PanelTransportMain::OnCloseClick(ui::Event&)
{
    // Taken out before Close, as the members of the window may be gone afterwards.
    const auto closed = std::move(_onCloseAction);
    Close();
    if (closed) closed();
}
