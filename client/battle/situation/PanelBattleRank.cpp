/*
 * Shows one ranking at a time and asks the server for it when its tab is first needed. Replies are
 * stored by tab, and the view is then built from what is stored for the current tab, so a reply
 * may come in after the player has moved on. Besides the list, a separate row shows the player's
 * own place. The commander and alliance rankings also pass the player's ranks on to GameManager.
 */
#include "client/battle/situation/PanelBattleRank.h"

#include "client/battle/situation/PanelBattleRankItem.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/scenes/GameManager.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelBattleRank, nodes(ItemList, TabComponent, MyRankComponent), clicks(OnBtnInfo, OnBtnJoinGangClick),
      controllers(Title_Change, myInfoState, list));

// The values are page numbers of the controller myInfoState, so their order matters.
enum OwnRow { Hidden, WithoutGang, Shown };

void PanelBattleRank::SetData(TabName tab)
{
    _tabName = tab;
    // Before the start it is enough to keep the tab: Start selects it from the field.
    if (IsStart()) TabComponent->GetController("tab")->SetSelectedIndex(tab);
    SkeinPanel::SetData();
}

void PanelBattleRank::Start()
{
    _myPanelBattleRank = SkeinManager::AddComponentScript<PanelBattleRankItem>(MyRankComponent);
    TabComponent->GetController("produce_show")->SetSelectedIndex(GameUtils::IsShowProduceGoods());
    // The battle's screen shows the player's rank.
    Request(Rank_Commander);
    const auto tabs = TabComponent->GetController("tab");
    // The listener is added before the tab is selected, so that a change raised by the selection
    // reaches it.
    tabs->onChange.Add(this, [this](ui::Event&) { OnTabChanged(); });
    tabs->SetSelectedIndex(_tabName);
    SetStart();
}

void PanelBattleRank::OnTabChanged()
{
    _tabName = static_cast<TabName>(TabComponent->GetController("tab")->GetSelectedIndex());
    // The enum's value serves as the page number here, as it does for the tab controller.
    SetPage("Title_Change", _tabName);
    RequestMissing();
    TryUpdateView();
    ItemList->GetScroll()->ScrollToTop();
}

void PanelBattleRank::RequestMissing()
{
    // An empty ranking counts as told, since the test is whether a reply is stored and not whether
    // it has rows. Coming back to a tab before its reply has arrived asks again.
    if (_tabName == PanelWarNews_Rank_Gang ? !_data_gang : !_members.contains(_tabName)) Request(_tabName);
}

// --- What the server tells

void PanelBattleRank::Request(TabName tab)
{
    switch (tab) {
    case Rank_Commander:
        return RequestMembers<LogicAllMemberRankReq, LogicAllMemberRankRep>(tab);
    case PanelWarNews_Rank_City:
        return RequestMembers<LogicAllMemberCityRankReq, LogicAllMemberCityRankRep>(tab);
    case PanelWarNews_Rank_Fight:
        return RequestMembers<LogicAllMemberBattleRankReq, LogicAllMemberBattleRankRep>(tab);
    case PanelWarNews_Rank_Gang:
        return RequestGangs();
    case Special_Product_Rank:
        return RequestMembers<LogicAllMemberGoodsRankReq, LogicAllMemberGoodsRankRep>(tab);
    }
}

template <class Row>
static void SortByRank(std::vector<Shared<Row>>& rows)
{
    // Rows of equal rank keep the order in which the server sent them.
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->rank; });
}

template <class Request, class Reply>
void PanelBattleRank::RequestMembers(TabName tab)
{
    AskToShow<Request, Reply>(this, {}, [this, tab](const auto& reply) {
        // The reply goes under the tab it was asked for, which need not be the one that shows by
        // now. A second reply replaces the first.
        Members& members = _members[tab] = reply.allMemberList;
        if (tab != Special_Product_Rank) SortByRank(members); // that one is sent in its order
        TryUpdateView();
    });
}

void PanelBattleRank::RequestGangs()
{
    AskToShow<LogicGangRankReq, LogicGangRankRep>(this, {}, [this](const auto& reply) {
        _data_gang = reply.gangRankInfoList;
        SortByRank(*_data_gang);
        TryUpdateView();
    });
}

// --- What shows

void PanelBattleRank::UpdateView()
{
    // The player's own row is hidden first and comes back once it is found, so that it can't keep
    // showing the place from another tab.
    SetPage("myInfoState", Hidden);
    if (_tabName == PanelWarNews_Rank_Gang && _data_gang) return ShowGangs(*_data_gang);
    if (const auto members = _members.find(_tabName); members != _members.end()) return ShowMembers(members->second);
    // Nothing has been told for this tab yet, so the rows of the previous one must go.
    ItemList->ReturnItems();
    SetPage("list", "waits");
}

void PanelBattleRank::ShowMembers(const Members& members)
{
    SetPage("list", members.empty() ? "empty" : "filled");
    // The function that fills the rows holds its own copies of the tab and the list, so it doesn't
    // depend on the panel's fields changing later. The rows themselves are shared, not copied.
    SetGListRows<PanelBattleRankItem>(ItemList, members.size(), [tab = _tabName, members](auto& item, int32_t index) {
        item.SetData(tab, index, members[index]);
    });
    const auto own = std::ranges::find_if(
        members, [](const auto& member) { return member->roleId == PlayerManager::MainPlayer()._id; });
    if (own == members.end()) return;
    // The place comes from the position in the sorted list, as for the rows above, not from the
    // rank field.
    _myPanelBattleRank->SetData(_tabName, static_cast<int32_t>(own - members.begin()), *own);
    SetPage("myInfoState", Shown);
    const auto game = GameManager::Instance();
    // SetRankData takes both ranks, so the alliance's is passed back as it was. ShowGangs does the
    // same the other way round.
    if (_tabName == Rank_Commander) game->SetRankData((*own)->rank, game->RankData().gangRank);
}

void PanelBattleRank::ShowGangs(const Gangs& gangs)
{
    const int64_t ownId = GameUtils::GangId();
    SetPage("list", gangs.empty() ? "empty" : "filled");
    // A player without an alliance gets a page of its own. One whose alliance isn't in the list
    // sees no row at all.
    SetPage("myInfoState", ownId > 0 ? Hidden : WithoutGang);
    SetGListRows<PanelBattleRankItem>(ItemList, gangs.size(),
                                      [gangs](auto& item, int32_t index) { item.SetData(index, gangs[index]); });
    const auto own = std::ranges::find_if(gangs, [ownId](const auto& gang) { return gang->gangId == ownId; });
    if (own == gangs.end()) return;
    _myPanelBattleRank->SetData(static_cast<int32_t>(own - gangs.begin()), *own);
    SetPage("myInfoState", Shown);
    GameManager::Instance()->SetRankData(GameManager::Instance()->RankData().roleRank, (*own)->rank);
}

// --- What the player does

void PanelBattleRank::OnBtnInfo(ui::Event&)
{
    const char* key = _tabName == Rank_Commander           ? "HELP_BATTLE_ROLE_RANK"
                      : _tabName == PanelWarNews_Rank_City ? "HELP_BATTLE_CITY_RANK"
                      : _tabName == PanelWarNews_Rank_Gang ? "HELP_BATTLE_GANG_RANK"
                                                           : "HELP_BATTLE_FIGHT_RANK";
    UIManager::Instance()->ShowTextDialog(key);
}

void PanelBattleRank::OnBtnJoinGangClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelJoinGangDialog");
}
