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
    std::ranges::stable_sort(gangs, {}, [rank](const Shared<Gang>& gang) {
        return (*gang).*rank < 0 ? std::numeric_limits<int32_t>::max() : (*gang).*rank;
    });
}

void PanelJoinGangPage::Start()
{
    TabCon->GetController("Battlefield_IsShow")->SetSelectedIndex(GameUtils::IsInBattle());
    TabCon->GetController("Contro_GangType")->onChange.Add(this, [this](ui::Event&) { OnToggleChange(); });
    GangNameInput->onSubmit.Add(this, &PanelJoinGangPage::OnSearchClick);
    SetStart();
    if (GameUtils::IsInBattle()) OnToggleChange();
}

void PanelJoinGangPage::SetData(const LobbyGangs& gangs, Ref<PanelJoinGangMain> panelJoinGangMain)
{
    _allData = gangs;
    _foundInLobby.reset();
    _panelJoinGangMain = panelJoinGangMain;
    SkeinPanel::SetData();
}

void PanelJoinGangPage::UpdateView()
{
    if (!GameUtils::IsInBattle()) Select(e_recommended);
}

void PanelJoinGangPage::Select(EState type)
{
    const auto tabs = TabCon->GetController("Contro_GangType");
    if (tabs->GetSelectedIndex() == type) return OnToggleChange();
    tabs->SetSelectedIndex(type);
}

void PanelJoinGangPage::OnToggleChange()
{
    _tabType = static_cast<EState>(TabCon->GetController("Contro_GangType")->GetSelectedIndex());
    if (_tabType != e_recommended) _foundInLobby.reset();
    if (_tabType != e_all) _foundInBattle.reset();
    SetPage("Contro_TabType", _tabType);
    ShowGangs();
}

void PanelJoinGangPage::ShowGangs()
{
    SetPage("IsEmpty", "filled");
    if (GameUtils::IsInBattle())
        ShowBattlefieldGangs();
    else
        ShowLobbyGangs();
}

template <class Item, class Gangs>
void PanelJoinGangPage::CreateList(const Gangs& gangs)
{
    const Ref<ui::List> lists[] = {ItemList, ApplyList, AllList};
    SkeinTools::SetGListData<Item>(lists[_tabType], gangs,
                                   [](Item& item, const auto& gang, int32_t index) { item.SetData(index, gang); });
    SetPage("IsEmpty", gangs.empty());
}

// --- In the lobby

// Those that have room, by chance, so that all of them find members.
static PanelJoinGangPage::LobbyGangs RecommendSearch(PanelJoinGangPage::LobbyGangs gangs)
{
    std::erase_if(gangs, [](const auto& gang) { return gang->gangersNum == gang->gangersMax; });
    PanelJoinGangPage::LobbyGangs chosen;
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
    if (_tabType == e_recommended) CreateList<PanelJoinGangPageItem>(RecommendSearch(_foundInLobby.value_or(_allData)));
    if (_tabType != e_applied) return;
    LobbyGangs applied;
    std::ranges::copy_if(_allData, std::back_inserter(applied), [](const auto& gang) { return gang->applyState == 1; });
    CreateList<PanelJoinGangPageItem>(applied);
}

void PanelJoinGangPage::ShowFound(const LobbyGangs& gangs)
{
    _foundInLobby = gangs;
    Select(e_recommended);
}

// --- In a battle

const PanelJoinGangPage::Known& PanelJoinGangPage::Shown() const
{
    if (_tabType == e_recommended) return _recommendData;
    if (_tabType == e_applied) return _applyGangData;
    return _foundInBattle ? _foundInBattle : _allGangData;
}

void PanelJoinGangPage::ShowBattlefieldGangs()
{
    if (const Known& gangs = Shown()) return CreateList<PanelJoinGangPageBattlefieldItem>(*gangs);
    if (_tabType == e_recommended) Recommend(0);
    if (_tabType == e_applied) AskFor<PlayerApplyGangsReq, PlayerApplyGangsRes>(_applyGangData);
    if (_tabType == e_all) AskFor<BattlefieldAllGangsReq, BattlefieldAllGangsRes>(_allGangData);
}

void PanelJoinGangPage::Recommend(int32_t page)
{
    Ask<GangRecommendReq, GangRecommendRes>(this, {.pageNum = page}, [this, page](const auto& reply) {
        // After the last page the first one comes again.
        if (page > 0 && reply.gangList.empty()) return Recommend(0);
        _pageNum = page;
        Show(_recommendData, reply.gangList);
    });
}

template <class Request, class Reply>
void PanelJoinGangPage::AskFor(Known& known, typename Request::Data body)
{
    Ask<Request, Reply>(this, body, [this, &known](const auto& reply) { Show(known, reply.gangList); });
}

// The player may look at another list by now.
void PanelJoinGangPage::Show(Known& known, const BattlefieldGangs& gangs)
{
    known = gangs;
    SortByRank(*known, &LogicGangRecommendBean::rank);
    if (&known == &_foundInBattle)
        Select(e_all);
    else if (&known == &Shown())
        ShowGangs();
}

// --- What the player asks for

void PanelJoinGangPage::OnRefreshClick(ui::Event&)
{
    ItemList->GetScroll()->ScrollToTop();
    if (!GameUtils::IsInBattle()) return _panelJoinGangMain ? _panelJoinGangMain->OnRecommendClick() : void();
    Recommend(_pageNum + 1);
}

void PanelJoinGangPage::OnSearchClick(ui::Event&)
{
    const std::string name = GangNameInput->GetText();
    if (name.empty()) return;
    if (GameUtils::IsInBattle())
        AskFor<BattlefieldAllGangsReq, BattlefieldAllGangsRes>(_foundInBattle, {._gangName = name});
    else if (_panelJoinGangMain)
        _panelJoinGangMain->OnRefresh(name);
}
