/*
 * Makes the tabs of the events' window out of the tables, the catalogue, the activities and the
 * lobby's replies. The functions keep nothing between calls: each hands back finished tabs, and
 * PanelEvents::Add takes them in. GiftBags reads the Catalogue and Activities reads the
 * DeadlineMissionManager, so both of these must have been filled from the lobby's reply before the
 * calls. What a tab carries (gifts, draw, notice, activity) later decides in PanelEvents::ShowPage
 * what its page opens with.
 */
#include "client/events/EventTabs.h"

#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/events/DeadlineMissionManager.h"
#include "client/session/notices/Notices.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/Offers.h"
#include "config/tables/Lists.h"
#include "config/tables/activity.h"
#include "config/tables/shop.h"

#include <algorithm>
#include <map>
#include <set>

using Tab = PanelEvents::Tab;
using Group = PanelEvents::Tab1Type;
using Kind = PanelEvents::Tab2Type;
using Mark = PanelEvents::TabSuperscript;

Group EventTabs::GroupOf(const std::string& tab)
{
    // Text that is no number gives 0, which is None. A number that the enum doesn't have passes
    // through as it is: "12" becomes a group without a button, and PanelEvents::Add then moves the
    // tab to Common.
    return static_cast<Group>(config::ReadInt(tab).value_or(0));
}

EventTabs::Tabs EventTabs::Always()
{
    // The priority stays 0, so the sort in PanelEvents puts these ahead of the sign-in, which has
    // 1.
    return {{.name = Localization::Get("SUBSCRIBE_TAB_TITLE"),
             .panelName = "PanelSubscribeMain",
             .type = Kind::Subscribe,
             .newType = Group::Subscribe},
            {.name = Localization::Get("CALENDAR_ACTIVITY_TAB_TITLE"),
             .panelName = "PanelActivityCalendar",
             .type = Kind::ActivityCalendar,
             .newType = Group::Calendar},
            {.name = Localization::Get("CALENDAR_BATTLE_TAB_TITLE"),
             .panelName = "PanelBattleCalendar",
             .type = Kind::BattleCalendar,
             .newType = Group::Calendar}};
}

EventTabs::Tabs EventTabs::Draws()
{
    const int64_t now = ServerClock::Calendar();
    Tabs tabs;
    // By reference, because the tab keeps the address of its row: a copy would be gone after the
    // loop. The priority is moved up by 2, so a row of order 0 gets 2 and stands behind the
    // sign-in.
    for (const RandomActivity& row : Config<TRandomActivity>()._data) {
        const auto opens = UtilityTools::ReadDate(row.limitTimeOpenTime());
        const auto closes = UtilityTools::ReadDate(row.limitTimeCloseTime());
        // The opening moment belongs to the time, the closing one doesn't. A row with a date that
        // can't be read makes no tab.
        if (opens && closes && *opens <= now && now < *closes)
            tabs.push_back({.name = row.tabTitle(),
                            .panelName = "PanelRandomdrawMain",
                            .priority = row.order + 2,
                            .type = Kind::Randomdraw,
                            .newType = Group::Common,
                            .draw = &row});
    }
    return tabs;
}

Tab EventTabs::SignIn()
{
    // One choice decides title, panel and kind together. Both forms carry DAILY_ID, by which
    // JumpDailySign finds the tab whichever it is.
    const bool isNew = GameUtils::IsShowDailySignInNew();
    return {.name = Localization::Get(isNew ? "DAILYSIGNIN_TAB_TITLE" : "PanelDailyCheckIn_TabCheckIn"),
            .panelName = isNew ? "PanelDailySignInMain" : "PanelDailyCheckIn",
            .priority = 1,
            .type = isNew ? Kind::DailySignIn : Kind::DailyCheckIn,
            .newType = Group::Special,
            .deadlinemission_id = PanelEvents::DAILY_ID};
}

// --- Gift bags

enum BagType { ForSpins = 19, TakeLead = 20, CustomGift = 42, DailyDeal = 43 };

static Tab TabOf(const LobbyGiftbag& row)
{
    // Starts as a plain gift shop, and the types below change only what differs. A spin keeps the
    // shop's panel under a kind of its own; a custom gift keeps the shop's kind but has its own
    // panel.
    Tab tab{.name = row.typeName(),
            .panelName = "PanelEventsGiftStore",
            .priority = row.order,
            .type = Kind::GiftStore,
            .newType = EventTabs::GroupOf(row.tab())};
    if (row.type == ForSpins) tab.type = Kind::Spin;
    if (row.type == CustomGift) tab.panelName = "PanelActivityCustomGiftMain";
    if (row.type == TakeLead) {
        tab.panelName = "PanelTakeLeadMain";
        tab.type = Kind::TakeLead;
    }
    if (row.type == DailyDeal) {
        tab.panelName = "PanelDailyDealMain";
        tab.type = Kind::DailyDeal;
    }
    return tab;
}

static Mark MarkOf(const LobbyGiftbag& row)
{
    // A row may have more than one flag set, but a tab has room for one mark, so the first that
    // matches wins: hot and new together show Hot.
    if (row.isHot == 1) return Mark::Hot;
    if (row.isNew == 1) return Mark::New;
    return row.isLimitTime == 1 ? Mark::DeadLine : Mark::None;
}

EventTabs::Tabs EventTabs::GiftBags()
{
    // The map also puts the tabs in the order of their types, which the stable sort in PanelEvents
    // keeps between tabs of equal priority.
    std::map<int32_t, PanelEvents::Gifts> byType;
    for (const auto& gift : Catalogue::GetGiftBags())
        byType[Catalogue::GetGiftBag(*gift)->type].push_back(gift);
    Tabs tabs;
    for (auto& [type, group] : byType) {
        // Moves the bags that can still be bought to the front and otherwise keeps their order:
        // bought 1 of 1, 0 of 1 and 2 of 3 become second, third, first.
        std::ranges::stable_partition(
            group, [](const auto& gift) { return gift->buyCount < Catalogue::GetGiftBag(*gift)->limitSingleCount; });
        // The first bag speaks for its whole type: name, group, priority and mark come from its
        // row.
        const LobbyGiftbag& row = *Catalogue::GetGiftBag(*group.front());
        // After the partition a first bag that is bought out means that all of them are. Only this
        // type loses its tab then; the others go on showing what was bought.
        if (type == TakeLead && group.front()->buyCount >= row.limitSingleCount) continue;
        Tab& tab = tabs.emplace_back(TabOf(row));
        tab.superscript = MarkOf(row);
        tab.gifts = group;
    }
    return tabs;
}

EventTabs::Tabs EventTabs::DailyDeal()
{
    const auto& combos = Config<TComboGiftbag>()._data;
    // Only the first combination of type 0 counts. Without one, without a row for its bag, or
    // outside the bag's time there is no tab.
    const auto single = std::ranges::find(combos, 0, &ComboGiftbag::type);
    if (single == combos.end()) return {};
    const LobbyGiftbag* bag = Config<TLobbyGiftbag>().Get(config::ReadInt(single->giftbagIds()).value_or(0));
    return bag && GameUtils::IsGiftBagBetweenLimiteTime(*bag) ? Tabs{TabOf(*bag)} : Tabs();
}

// --- From the lobby

EventTabs::Tabs EventTabs::Activities()
{
    // The number is checked against the first and last mark of the enum, so 3 gives New and 4
    // gives None. A mark added behind New has to widen this range.
    const auto markOf = [](const DeadlineActiveInfo& activity) {
        const auto mark = static_cast<Mark>(activity.GetSuperscript());
        return mark >= Mark::None && mark <= Mark::New ? mark : Mark::None;
    };
    std::set<int32_t> growing; // groups of chapters: the first that isn't done stands for all
    Tabs tabs;
    for (const auto& activity : DeadlineMissionManager::Instance()->GetActiveMissions()) {
        const ActivityInfo* row = activity->active_info;
        const int32_t type = activity->GetType();
        if (!row || type == ActivityType::Season) continue;
        // The order of the tests matters: a chapter whose final reward was taken must not enter
        // its group. With chapters A (taken), B and C in group 7, A is skipped, B enters 7 and
        // gets the tab, and C finds 7 there already.
        if (type == ActivityType::Growth && (activity->IsFinalRewardTaken() || !growing.insert(row->group).second))
            continue;
        if (type == ActivityType::FirstCharge && activity->AllIsComplete()) continue;
        tabs.push_back({.name = activity->GetTabTitle(),
                        .panelName = activity->GetPrefabName(),
                        .priority = activity->GetPrioprity(),
                        .type = Kind::DeadlinmeMission,
                        .newType = GroupOf(row->tab()),
                        .deadlinemission_id = activity->activityId,
                        .superscript = markOf(*activity),
                        .activity = activity});
    }
    return tabs;
}

EventTabs::Tabs EventTabs::Notices(const LobbyVersionNoticeRes::Data& reply)
{
    Tabs tabs;
    // The priority is the count of notices already in the list: 0, 1, 2. So they stay newest first
    // if they arrive before the window sorts its tabs.
    for (const auto& notice : Notices::NewestFirst(reply))
        tabs.push_back({.name = notice->title(),
                        .panelName = "PanelAnnouncementMain",
                        .priority = static_cast<int32_t>(tabs.size()),
                        .newType = Group::Notify,
                        .notice = notice});
    return tabs;
}

// One for each group that has cards.
EventTabs::Tabs EventTabs::MonthCards(const GetMonthcardListRep::Data& reply)
{
    // With isCheckServer set, cards show only if the switch is on, and it is off unless
    // configured.
    if (Session::RoleData->isCheckServer && !GameUtils::Switch("ShowMonthCard", false)) return {};
    std::set<int32_t> groups;
    Tabs tabs;
    for (const auto& card : reply.monthcardList) {
        const Monthcard* row = Config<TMonthcard>().Get(card->id);
        // The row is tested first, so a card without one doesn't take up a group. Cards in groups
        // 3, 3 and 5 make two tabs.
        if (row && groups.insert(row->tab).second)
            tabs.push_back({.name = Localization::Get("MONTH_CARD_TAB"),
                            .panelName = "PanelMonthCard",
                            .priority = 2,
                            .type = Kind::MonthCard,
                            .newType = static_cast<Group>(row->tab)});
    }
    return tabs;
}
