/*
 * Lists alliances to join, from two sources. In the lobby PanelJoinGangMain passes in one list
 * through SetData, and the tabs filter it; in a battle each tab asks the server for its own list
 * and keeps the answer. OnToggleChange is where both ways start: it reads the selected tab into
 * _tabType, which then decides what is fetched or filtered and which list widget CreateList fills.
 * Refreshing and searching go to the server in a battle, and through the main window in the lobby.
 */
#include "client/alliance/join/PanelJoinGangPage.h"

#include "client/alliance/join/PanelJoinGangMain.h"
#include "client/alliance/join/PanelJoinGangPageBattlefieldItem.h"
#include "client/alliance/join/PanelJoinGangPageItem.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "engine/maths/Random.h"

#include <algorithm>
#include <limits>

PANEL(PanelJoinGangPage, nodes(TabCon, GangNameInput, ItemList, ApplyList, AllList),
      clicks(OnRefreshClick, OnSearchClick), controllers(Contro_TabType, IsEmpty));

// Those without a rank come last.
template <class Gang>
static void SortByRank(std::vector<Shared<Gang>>& gangs, int32_t Gang::*rank)
{
    // A negative rank counts as the largest number: 3, -1, 1 becomes 1, 3, -1. The sort is stable,
    // so those without a rank keep their order among themselves.
    std::ranges::stable_sort(gangs, {}, [rank](const Shared<Gang>& gang) {
        return (*gang).*rank < 0 ? std::numeric_limits<int32_t>::max() : (*gang).*rank;
    });
}

void PanelJoinGangPage::Start()
{
    // The bool serves as the index: 1 in a battle, 0 in the lobby.
    TabCon->GetController("Battlefield_IsShow")->SetSelectedIndex(GameUtils::IsInBattle());
    TabCon->GetController("Contro_GangType")->onChange.Add(this, [this](ui::Event&) { OnToggleChange(); });
    GangNameInput->onSubmit.Add(this, &PanelJoinGangPage::OnSearchClick);
    SetStart();
    // In a battle UpdateView does nothing, so the first list has to be requested here.
    if (GameUtils::IsInBattle()) OnToggleChange();
}

void PanelJoinGangPage::SetData(const LobbyGangs& gangs, Ref<PanelJoinGangMain> panelJoinGangMain)
{
    _allData = gangs;
    _panelJoinGangMain = panelJoinGangMain;
    SkeinPanel::SetData();
}

// New lobby data leads back to the recommended tab. If that is selected already, no change would
// follow, so OnToggleChange is called directly.
void PanelJoinGangPage::UpdateView()
{
    if (GameUtils::IsInBattle()) return;
    const auto tabs = TabCon->GetController("Contro_GangType");
    if (tabs->GetSelectedIndex() == e_recommended) return OnToggleChange();
    tabs->SetSelectedIndex(e_recommended);
}

void PanelJoinGangPage::OnToggleChange()
{
    _tabType = static_cast<EState>(TabCon->GetController("Contro_GangType")->GetSelectedIndex());
    SetPage("Contro_TabType", _tabType);
    // Hides the notice of an empty list while an answer is awaited; CreateList sets the page again
    // once the number is known.
    SetPage("IsEmpty", "filled");
    GameUtils::IsInBattle() ? ShowBattlefieldGangs() : ShowLobbyGangs();
}

template <class Item, class Gangs>
void PanelJoinGangPage::CreateList(const Gangs& gangs)
{
    // In the order of EState, whose value is the index: e_applied is 1 and picks ApplyList. A new
    // state needs its list at the same place.
    const Ref<ui::List> lists[] = {ItemList, ApplyList, AllList};
    SkeinTools::SetGListData<Item>(lists[_tabType], gangs,
                                   [](Item& item, const auto& gang, int32_t index) { item.SetData(index, gang); });
    SetPage("IsEmpty", gangs.empty());
}

// --- In the lobby

// Those that have room, by chance, so that all of them find members.
static PanelJoinGangPage::LobbyGangs RecommendSearch(PanelJoinGangPage::LobbyGangs gangs)
{
    // The list came by value, so dropping the full alliances here and the drawn ones below leaves
    // _allData whole for the other tab and for the next draw.
    std::erase_if(gangs, [](const auto& gang) { return gang->gangersNum == gang->gangersMax; });
    PanelJoinGangPage::LobbyGangs chosen;
    // Each one drawn is removed, so none comes twice. Of 40 with room 30 are chosen; of 12, all
    // 12. The test for empty comes first because a draw needs something to draw from.
    while (!gangs.empty() && chosen.size() < PanelJoinGangPage::SEARCH_MAX_NUM) {
        const auto one = gangs.begin() + static_cast<ptrdiff_t>(RandomBelow(gangs.size()));
        chosen.push_back(*one);
        gangs.erase(one);
    }
    SortByRank(chosen, &LobbyGangRank::rankId);
    return chosen;
}

void PanelJoinGangPage::ShowLobbyGangs()
{
    if (_tabType == e_recommended) return CreateList<PanelJoinGangPageItem>(RecommendSearch(_allData));
    LobbyGangs applied;
    std::ranges::copy_if(_allData, std::back_inserter(applied), [](const auto& gang) { return gang->applyState == 1; });
    CreateList<PanelJoinGangPageItem>(applied);
}

// --- In a battle

// What is known isn't asked for again.
void PanelJoinGangPage::ShowBattlefieldGangs()
{
    const Known& known = _tabType == e_recommended ? _recommendData
                         : _tabType == e_applied   ? _applyGangData
                                                   : _allGangData;
    // An empty answer counts as known too: the optional then holds an empty vector, and the tab
    // isn't requested again.
    if (known) return CreateList<PanelJoinGangPageBattlefieldItem>(*known);
    if (_tabType == e_recommended) Recommend(0);
    if (_tabType == e_applied)
        AskToShow<PlayerApplyGangsReq, PlayerApplyGangsRes>(
            this, {}, [this](const auto& reply) { Show(_applyGangData, reply.gangList); });
    if (_tabType == e_all) Search("");
}

void PanelJoinGangPage::Recommend(int32_t page)
{
    AskToShow<GangRecommendReq, GangRecommendRes>(this, {.pageNum = page}, [this](const auto& reply) {
        // Kept for OnRefreshClick, which asks for the page after it.
        _pageNum = reply.pageNum;
        Show(_recommendData, reply.gangList);
    });
}

void PanelJoinGangPage::Search(const std::string& name)
{
    AskToShow<BattlefieldAllGangsReq, BattlefieldAllGangsRes>(
        this, {._gangName = name}, [this](const auto& reply) { Show(_allGangData, reply.gangList); });
}

// Stores a sorted copy under the given tab's data, then fills the list widget of the tab that is
// selected.
void PanelJoinGangPage::Show(Known& known, const std::vector<Shared<LogicGangRecommendBean>>& gangs)
{
    known = gangs;
    SortByRank(*known, &LogicGangRecommendBean::rank);
    CreateList<PanelJoinGangPageBattlefieldItem>(*known);
}

// --- What the player asks for

void PanelJoinGangPage::OnRefreshClick(ui::Event&)
{
    ItemList->GetScroll()->ScrollToTop();
    // Recommend is called directly, past the data kept for the tab, which would otherwise be shown
    // again.
    GameUtils::IsInBattle() ? Recommend(_pageNum + 1) : _panelJoinGangMain->OnRecommendClick();
}

void PanelJoinGangPage::OnSearchClick(ui::Event&)
{
    const std::string name = GangNameInput->GetText();
    if (name.empty()) return;
    GameUtils::IsInBattle() ? Search(name) : _panelJoinGangMain->OnRefresh(name);
}
