/*
 * Runs the events' window: gathers tabs, shows those of one group and gives the selected page its
 * data. Start puts in the tabs that need no reply; the first reply about activities adds the bulk
 * and sorts them, while notices and month cards add theirs when they come. A jump only leaves a
 * condition in _wanted, which UpdateView hands to FollowJump. From there the way is EnterGroup,
 * SelectGroup, SelectTab, ShowPage. _allTabList, _tab2List and _selected share the same Tab
 * objects, so a change to a tab is seen through each of them.
 */
#include "client/events/PanelEvents.h"

#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/events/DeadlineMissionManager.h"
#include "client/events/EventTabs.h"
#include "client/events/SmartConvert.h"
#include "client/events/entries/ActiviteButtonManager.h"
#include "client/events/entries/EntryRules.h"
#include "client/events/sales/GiftBagsPage.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/reports/Monitor.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/Offers.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/activity.h"
#include "config/tables/shop.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/lobby/compress.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelEvents, nodes(DefaultComponent, TitleRes, Tab1List, Tab2List, GCalendarBtn), clicks(OnBtnCloseClick));

Ref<PanelEvents> PanelEvents::_instance;

void PanelEvents::OnCreate()
{
    _instance = this;
    Listen<GetMonthcardListRep>(&PanelEvents::OnGetMonthcardListRep);
    DeadlineMissionManager::Instance()->FirstOpenDailyCheckIn = true;
    DeadlineMissionManager::AddUpdateFunc(this, &PanelEvents::OnDeadlineMissionUpdate);
}

// What the player had looked at on the situation map of a battle that is over is new in the next one.
static void ForgetSeenPoints()
{
    const auto lobby = LobbyScreen::Current();
    const auto battles = lobby ? lobby->GetBattleListData() : nullptr;
    if (!battles) return;
    // Takes the first battle in the list that has ended. Without one, everything stays remembered.
    const auto closed = std::ranges::find(battles->battlecopyList, LobbyBattlecopyBean::Ended,
                                          [](const auto& battle) { return battle->state; });
    if (closed == battles->battlecopyList.end()) return;
    // A key is the kind, the role and the battle run together: role 12 and battle 7 give
    // "P_npcRefreshPoint_127". Whoever writes these marks must build the same key.
    for (const char* kind : {"P_npcRefreshPoint_", "P_specialNpcPoint_"})
        Preferences::Remove(fmt::format("{}{}{}", kind, Session::RoleId(), (*closed)->battleId));
}

void PanelEvents::Start()
{
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleRes)->SetData();
    // Only marks the place where PageOf puts the pages.
    DefaultComponent->SetVisible(false);
    _tab2Controller = Panel->AddController("page");
    // The index of a button is also its place in _tab2List, because SelectGroup adds the buttons
    // in that order.
    Tab2List->onItemClick.Add(this, [this](ui::Event& event) { SelectTab(_tab2List.at(event.origin->GetIndex())); });
    // The buttons of the list are named by the number of their group: "3" is Common. The
    // calendar's button stands outside the list and is added by itself.
    for (int i = 0; i < Tab1List->CountChildren(); i++) {
        const auto button = Tab1List->GetChild(i).As<ui::Button>();
        AddGroup(button, EventTabs::GroupOf(button->GetName()));
    }
    AddGroup(GCalendarBtn, Tab1Type::Calendar);
    ForgetSeenPoints();
    // Only after all groups have their buttons: Add moves a tab whose group has none to Common.
    Add(EventTabs::Always());
    Add(EventTabs::Draws());
    SetProtocol();
    SetStart();
}

void PanelEvents::AddGroup(Ref<ui::Button> button, Tab1Type group)
{
    _tab1Buttons[group] = button;
    // Hidden until UpdateView finds tabs for the group.
    button->SetVisible(false);
    button->onClick.Add(this, [this, group](ui::Event&) { EnterGroup(group); });
}

// --- What there is

void PanelEvents::SendProtocol()
{
    // The window is there for the activities, and does without the others.
    AskQuietly<LobbyVersionNoticeReq, LobbyVersionNoticeRes>(
        this, {._language = std::string(NameOf(Localization::CurLanguage()))}, &PanelEvents::OnLobbyVersionNoticeRes);
    RequestActivities();
    // No method is named here: the reply comes through the Listen in OnCreate.
    AskQuietly<GetMonthcardListReq, GetMonthcardListRep>(this);
}

void PanelEvents::SendLobbyActivityPageInfoReq()
{
    if (_instance) _instance->RequestActivities();
}

void PanelEvents::RequestActivities()
{
    // Compressed unless the switch turns it off. That request names the reply it wants by
    // protocolId, and both ways end in OnLobbyActivityPageInfoRes.
    if (GameUtils::Switch("UseCompressProtocol", true))
        AskForPage<CompressLobbyActivityPageInfoReq>({.protocolId = LobbyActivityPageInfoRes::PROTOCOL_TYPE});
    else
        AskForPage<LobbyActivityPageInfoReq>({});
}

// The player waits for the first one. Whoever looks at the events goes on while they come anew.
template <class Request>
void PanelEvents::AskForPage(typename Request::Data page)
{
    constexpr int32_t PageOfEvents = 3;
    page.type = PageOfEvents;
    page._language = NameOf(Localization::CurLanguage());
    if (_data)
        AskQuietly<Request, LobbyActivityPageInfoRes>(this, page, &PanelEvents::OnLobbyActivityPageInfoRes);
    else
        AskToShow<Request, LobbyActivityPageInfoRes>(this, page, &PanelEvents::OnLobbyActivityPageInfoRes);
}

void PanelEvents::OnLobbyActivityPageInfoRes(const Shared<LobbyActivityPageInfoRes::Data>& reply)
{
    // Has to be read before the reply is stored, or no reply would count as the first.
    const bool isFirst = !_data;
    _data = reply;
    // The catalogue and the manager come before the tabs: GiftBags and Activities below build from
    // what these two hold.
    Catalogue::Instance()->OnGetGemShopRep(SmartConvert<GetGemShopRep>(reply->gemShop));
    DeadlineMissionManager::Instance()->OnLobbyRoleActivityListRep(
        SmartConvert<LobbyRoleActivityListRep>(reply->activity));
    // Tabs are made once. Later replies only renew what the selected page shows.
    if (isFirst) {
        Add({EventTabs::SignIn()});
        Add(EventTabs::GiftBags());
        Add(EventTabs::Activities());
        Add(EventTabs::DailyDeal());
        // Stable, so equal priorities keep the order in which they were added. Notices and month
        // cards that arrive after this stand at the end.
        std::ranges::stable_sort(_allTabList, {}, [](const auto& tab) { return tab->priority; });
        // Called by its class, as the SetData overloads of PanelEvents hide it.
        SkeinPanel::SetData();
    }
    UpdateAfterProtocol();
    if (!isFirst) ShowPage(*_selected);
}

void PanelEvents::OnLobbyVersionNoticeRes(const LobbyVersionNoticeRes::Data& reply)
{
    if (HasGroup(Tab1Type::Notify)) return; // the player goes on reading
    Add(EventTabs::Notices(reply));
    TryUpdateView();
}

void PanelEvents::OnGetMonthcardListRep(const Shared<GetMonthcardListRep::Data>& reply)
{
    // Stores the reply and looks at the former one: only the first makes tabs, later ones just
    // give the open page new data.
    if (!std::exchange(_monthCardData, reply)) Add(EventTabs::MonthCards(*reply));
    TryUpdateView();
    if (_selected && _selected->type == Tab2Type::MonthCard) ShowPage(*_selected);
}

void PanelEvents::Add(std::vector<Tab> tabs)
{
    for (Tab& tab : tabs) {
        // A tab whose panel has no class could not be opened, so it is left out.
        if (!ui::PanelClass::Find(tab.panelName)) continue;
        // Without a button the group could not be reached. This also catches None, for a row whose
        // tab is no number.
        if (!_tab1Buttons.contains(tab.newType)) tab.newType = Tab1Type::Common;
        // Takes back what FollowJump notes when an activity was asked for and had no tab.
        if (tab.type == Tab2Type::DeadlinmeMission) EntryRules::SetActiviteIdFinish(tab.deadlinemission_id, false);
        _allTabList.push_back(Share(std::move(tab)));
    }
}

// --- Where to begin

void PanelEvents::Jump(Tab1Type to, IsWanted tab)
{
    _jumpTab1Type = to;
    // A newer jump replaces one that still waits.
    _wanted = std::move(tab);
    TryUpdateView();
}

void PanelEvents::JumpTab(Tab1Type to)
{
    Jump(to, [to](const Tab& tab) { return tab.newType == to; });
}

void PanelEvents::JumpGiftTab(int32_t giftBagId, bool locate)
{
    // Kept until ShowPage next gives a gift page its bags, which uses it up.
    if (locate) _locatetoGiftId = giftBagId;
    const LobbyGiftbag* row = Config<TLobbyGiftbag>().Get(giftBagId);
    // The bag's row only gives the group to fall back on. The tab itself is found by the bags it
    // holds.
    Jump(row ? EventTabs::GroupOf(row->tab()) : Tab1Type::None, [giftBagId](const Tab& tab) {
        return std::ranges::any_of(tab.gifts, [&](const auto& gift) { return gift->productId == giftBagId; });
    });
}

void PanelEvents::JumpActivityTab(std::vector<int32_t> activityIds)
{
    if (activityIds.empty()) return;
    // The first id gives the group to fall back on, and is the one noted as finished if nothing
    // matches. Each id of the list can match, though, and the order of the tabs decides between
    // them.
    _waitJumpActivityId = activityIds.front();
    const ActivityInfo* row = Config<TActivityInfo>().Get(_waitJumpActivityId);
    Jump(row ? EventTabs::GroupOf(row->tab()) : Tab1Type::None,
         [activityIds](const Tab& tab) { return std::ranges::count(activityIds, tab.deadlinemission_id) > 0; });
}

void PanelEvents::JumpRandomCard(int32_t randomActivityId)
{
    Jump(Tab1Type::Common, [randomActivityId](const Tab& tab) { return tab.draw && tab.draw->id == randomActivityId; });
}

void PanelEvents::JumpDailySign()
{
    Jump(Tab1Type::Special, [](const Tab& tab) { return tab.deadlinemission_id == DAILY_ID; });
}

bool PanelEvents::HasGroup(Tab1Type which) const
{
    return std::ranges::any_of(_allTabList, [which](const auto& tab) { return tab->newType == which; });
}

void PanelEvents::FollowJump()
{
    // Both are emptied at once, so that the next update of the view doesn't jump again.
    const auto isWanted = std::exchange(_wanted, nullptr);
    const int32_t activity = std::exchange(_waitJumpActivityId, 0);
    // With no condition waiting, nothing is found and the group decides. A window opened without a
    // jump thus tries Newbie, where _jumpTab1Type begins.
    const auto found = std::ranges::find_if(_allTabList, [&](const auto& tab) { return isWanted && isWanted(*tab); });
    if (found != _allTabList.end()) return EnterGroup((*found)->newType, *found);
    if (activity != 0) EntryRules::SetActiviteIdFinish(activity, true); // its button goes
    Tab1Type to = _jumpTab1Type;
    if (!HasGroup(to)) to = Tab1Type::Common;
    if (!HasGroup(to))
        to = std::ranges::find_if(_tab1Buttons, [this](auto& each) { return HasGroup(each.first); })->first;
    EnterGroup(to);
}

// --- The view

void PanelEvents::UpdateView()
{
    if (!_selected) // the groups are those that have tabs at the beginning
        for (const auto& [which, button] : _tab1Buttons)
            button->SetVisible(HasGroup(which));
    // A waiting jump goes before the present selection.
    if (!_selected || _wanted) return FollowJump();
    SelectGroup(_group); // news may have brought tabs
    TryRefreshAllReds();
}

void PanelEvents::EnterGroup(Tab1Type which, Shared<Tab> tab)
{
    // Must come first: it fills _tab2List, from which the first tab is taken and in which
    // SelectTab looks up the place. The group must not be empty.
    SelectGroup(which);
    SelectTab(tab ? tab : _tab2List.front());
    Monitor::SetChangeAcivityTab1(static_cast<int32_t>(which));
}

void PanelEvents::SelectGroup(Tab1Type which)
{
    _group = which;
    for (const auto& [each, button] : _tab1Buttons)
        button->SetSelected(each == which);
    Tabs tabs;
    std::ranges::copy_if(_allTabList, std::back_inserter(tabs), [which](auto& tab) { return tab->newType == which; });
    // The same tabs in the same order keep their buttons; only a real change builds the list anew.
    if (tabs == _tab2List) return;
    _tab2List = std::move(tabs);
    Tab2List->ReturnItems();
    for (const auto& tab : _tab2List)
        ShowTab(Tab2List->AddItem().As<ui::Button>(), tab);
}

void PanelEvents::ShowTab(const Ref<ui::Button>& button, const Shared<Tab>& tab)
{
    button->SetText(tab->name);
    // The number of the mark is the index in the controller, so the enum and the controller's
    // pages must keep the same order.
    button->GetController("CornerMark_Show")->SetSelectedIndex(static_cast<int32_t>(tab->superscript));
    // Matters when news rebuilds the list: the tab selected before stays marked.
    button->SetSelected(tab == _selected);
}

void PanelEvents::SelectTab(const Shared<Tab>& tab)
{
    _selected = tab;
    // The tab must belong to the selected group, or its place would lie behind the last button.
    const auto place = std::ranges::find(_tab2List, tab);
    Tab2List->SetSelectedIndex(static_cast<int>(place - _tab2List.begin()));
    ShowPage(*tab);
    // After ShowPage, which notes the bags of a gift page as seen.
    TryRefreshAllReds();
    Monitor::SetChangeAcivityTab2(tab->name);
}

// --- Pages

// In the place of DefaultComponent, on a page of its own.
Ref<Component> PanelEvents::PageOf(const std::string& panelName)
{
    // A reference into the map: a new name starts out empty here and is filled by the last line.
    // Tabs with the same panel name share one panel, so several kinds of gift bags open the same
    // shop with different data.
    Ref<Component>& panel = _panels[panelName];
    const BindData* data = panel ? nullptr : SkeinManager::LoadBindData(panelName);
    const Ref<ui::Container> page = data ? SkeinTools::CreatePage(*data, DefaultComponent) : Ref<ui::Container>();
    // Either the panel was made before, or it can't be made now. In the second case the entry
    // stays empty and the next call tries again.
    if (!page) return panel;
    _tab2Controller->AddPage(panelName);
    // The page just added is the last one: with 4 pages before, the count is now 5 and the index
    // 4.
    page->ShowOn(_tab2Controller, _tab2Controller->CountPages() - 1);
    _pages[panelName] = page;
    return panel = SkeinManager::AddComponentScript(page, page->Owner(), *data);
}

// Reaches a page only if its panel opens with exactly these types; otherwise nothing happens. A
// gift list with a bag to scroll to needs OpensWith<Gifts, int32_t>, and OpensWith<Gifts> alone
// doesn't match.
template <class... Data>
static void Give(const Ref<Component>& page, Data... data)
{
    if (const auto opened = page.As<OpensWith<Data...>>()) opened->SetData(data...);
}

void PanelEvents::ShowPage(Tab& tab)
{
    const Ref<Component> page = PageOf(tab.panelName);
    _tab2Controller->SetSelectedPage(tab.panelName);
    // Takes the activity as the manager holds it now. If it is no longer listed, the tab keeps the
    // one it had.
    if (auto activity = DeadlineMissionManager::Instance()->GetActiveInfoById(tab.deadlinemission_id))
        tab.activity = std::move(activity);
    // The first that fits decides, so a tab with an activity never reaches the cases below. Tabs
    // that carry nothing, like the calendars, run through to the end with an empty list of gifts.
    if (tab.activity) return Give(page, tab.activity);
    if (tab.notice) return Give(page, tab.notice);
    if (tab.draw) return Give(page, tab.draw);
    if (tab.type == Tab2Type::MonthCard) return Give(page, _monthCardData);
    if (tab.type == Tab2Type::TakeLead) return Give(page, tab.gifts);
    GiftBagsPage::KeepOffered(tab.gifts);
    SetSeen(tab.gifts);
    // The bag to scroll to is used once: a later refresh of the page passes 0.
    Give(page, tab.gifts, std::exchange(_locatetoGiftId, 0));
}

void PanelEvents::ShowNextChapter(const DeadlineActiveInfo& claimed)
{
    // Another chapter of the same group whose final reward is still to be taken.
    const auto isNext = [&](const auto& activity) {
        return activity->GetType() == ActivityType::Growth && !activity->IsFinalRewardTaken() &&
               activity->active_info->group == claimed.active_info->group;
    };
    const auto tab =
        std::ranges::find(_allTabList, claimed.activityId, [](auto& each) { return each->deadlinemission_id; });
    const auto activities = DeadlineMissionManager::Instance()->GetActiveMissions();
    const auto next = std::ranges::find_if(activities, isNext);
    // After the last chapter, or without a tab for the claimed one, the tab stays as it is.
    // Otherwise it only changes its id: when chapter 21 is done and 22 follows, the tab points to
    // 22, and ShowPage fetches that activity by it.
    if (tab == _allTabList.end() || next == activities.end()) return;
    (*tab)->deadlinemission_id = (*next)->activityId;
    // The tab may be what holds the claimed activity, and ShowPage replaces it, so claimed must
    // not be read after this.
    if (*tab == _selected) ShowPage(**tab);
    TryRefreshAllReds();
}
