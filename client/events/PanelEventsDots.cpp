/*
 * Decides which dot each tab of the events shows and puts it on the buttons. DotOf judges a single
 * tab; TryRefreshAllReds folds these results into one dot per group, then gives the group buttons
 * and the tab buttons theirs through ShowDot. RefreshReds and RefreshFlipRedPoint start that pass
 * after a change elsewhere, while SetSeen only marks gift bags as looked at and clears the main
 * UI's gift dot.
 */
#include "client/core/ConfigSets.h"
#include "client/core/time/ServerDate.h"
#include "client/events/DeadlineMissionManager.h"
#include "client/events/PanelEvents.h"
#include "client/events/entries/ActiviteButtonManager.h"
#include "client/events/entries/EntryRedPoint.h"
#include "client/session/notices/Notices.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/shop/pay/Catalogue.h"
#include "config/tables/activity.h"
#include "config/tables/shop.h"
#include "engine/device/Preferences.h"

#include <fmt/format.h>

#include <algorithm>

// The points on tabs and groups that hold something to take.

static constexpr const char* DotController = "RedPoint_IsShow";

void PanelEvents::RefreshFlipRedPoint(int32_t flipCardId, bool isHave)
{
    if (_data) _data->flipRedPoint[flipCardId] = isHave;
    TryRefreshAllReds();
}

// Until the player has looked at it today, by the servers' calendar.
static bool IsNewToday(const RandomActivity& draw)
{
    const ServerDate today = ServerDate::Today();
    // The date has no padding, as in 2026/1/5. Whatever stores it must write the same form, or the
    // texts differ and the dot stays on.
    return Preferences::GetText(fmt::format("RANDOMDRAW_REDPOINT_{}", draw.id)) !=
           fmt::format("{}/{}/{}", today.year, today.month, today.day);
}

static EntryRedPoint PointOf(const GemItemBean& bag)
{
    // A bag without a row gets a default EntryRedPoint.
    const LobbyGiftbag* row = Catalogue::GetGiftBag(bag);
    return row ? EntryRedPoint{"lobby_giftbag", row->id, row->redPromptRule, row->redParameter} : EntryRedPoint();
}

static bool IsNewBag(const Shared<GemItemBean>& bag)
{
    return PointOf(*bag).IsOn(false);
}

void PanelEvents::SetSeen(const Gifts& bags)
{
    // With no bags, the readed flag and the main UI's dot stay as they were.
    if (bags.empty()) return;
    for (const auto& bag : bags)
        PointOf(*bag).SetSeen();
    ConfigSets::SetAllLobbyGiftReaded();
    ActiviteButtonManager::FreshMainUILobbyGiftRed(false);
}

// The first source that applies decides: a running activity, then a notice, then a draw, then the
// tab's type. GiftRedState is asked last, for types without a rule of their own.
PanelEvents::Dot PanelEvents::DotOf(const Tab& tab) const
{
    const auto isOn = [](const Map<int32_t, uint8_t>& reds, auto key) {
        // A key that was never reported counts as no dot.
        const uint8_t* red = reds.Get(static_cast<int32_t>(key));
        return red && *red ? Dot::Red : Dot::None;
    };
    if (const auto activity = DeadlineMissionManager::Instance()->GetActiveInfoById(tab.deadlinemission_id)) {
        // Flip cards go by the flags from RefreshFlipRedPoint, whose key is the activity's jumpId
        // and not its activityId.
        if (activity->GetType() == ActivityType::FlipCards)
            return isOn(_data->flipRedPoint, activity->active_info->jumpId);
        bool isBlue = false;
        if (!DeadlineMissionManager::Instance()->GetActiveCanGetById(activity->activityId, isBlue)) return Dot::None;
        // Blue is for GrowthFund alone; other types show red even when isBlue is set.
        return isBlue && activity->GetType() == ActivityType::GrowthFund ? Dot::Blue : Dot::Red;
    }
    if (tab.notice) return Notices::IsRead(*tab.notice) ? Dot::None : Dot::Red;
    if (tab.draw) return IsNewToday(*tab.draw) ? Dot::Red : Dot::None;
    if (tab.type == Tab2Type::MonthCard) return Reminders::Has(RemindType::MonthCard) ? Dot::Red : Dot::None;
    if (tab.type == Tab2Type::GiftStore) return std::ranges::any_of(tab.gifts, IsNewBag) ? Dot::Red : Dot::None;
    return isOn(ActiviteButtonManager::Instance()->GiftRedState, tab.type);
}

void PanelEvents::RefreshReds()
{
    if (_instance) _instance->TryRefreshAllReds();
}

void PanelEvents::TryRefreshAllReds()
{
    // std::max lets the greater Dot win, so the order of that enum decides what a group with mixed
    // tabs shows. A button whose group has no tabs gets the enum's zero value.
    std::map<Tab1Type, Dot> groups;
    for (const auto& tab : _allTabList)
        groups[tab->newType] = std::max(groups[tab->newType], DotOf(*tab));
    for (const auto& [which, button] : _tab1Buttons)
        ShowDot(button, groups[which]);
    // Child i of Tab2List has to be the button of _tab2List[i].
    for (size_t i = 0; i < _tab2List.size(); i++)
        ShowDot(Tab2List->GetChild(static_cast<int>(i)).As<ui::Container>(), DotOf(*_tab2List[i]));
}

void PanelEvents::ShowDot(const Ref<ui::Container>& button, Dot dot)
{
    button->GetController(DotController)->SetSelectedPage(dot == Dot::Red ? "on" : dot == Dot::Blue ? "paid" : "off");
}
