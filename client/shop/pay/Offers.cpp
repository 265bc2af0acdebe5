/*
 * Picks the gifts and shop goods on offer now by comparing the dates in the config tables with the
 * server's calendar clock, and derives from that pick how long the offer lasts and whether its
 * advert shows. Gifts and goods go through the same templates, so a change to the rules reaches
 * both. The seven-day gifts and the two text counters stand apart from this.
 */
#include "client/shop/pay/Offers.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/player/RoleProgress.h"
#include "config/tables/activity.h"
#include "config/tables/settings.h"
#include "config/tables/shop.h"
#include "engine/Log.h"
#include "toolkit/design/Format.h"
#include "toolkit/stage/Node.h"

#include <algorithm>

namespace {

// Of the two times of an offer; none, with an error in the log, when a time is no date.
std::optional<int64_t> ReadTime(const std::string& text, int32_t offer)
{
    const auto time = UtilityTools::ReadDate(text);
    if (!time) Log::Once(LogLevel::Error, fmt::format("The limited offer {} has the time \"{}\".", offer, text));
    return time;
}

// Gifts and goods of the store are limited in the same way.
template <class Row>
bool IsOnOffer(const Row& row)
{
    if (row.isLimitTime != 1) return true;
    // Both dates are read before either is judged, so each bad one gets its own error. One bad
    // date is enough to take the row off offer.
    const auto start = ReadTime(row.limitTimeStartTime(), row.id), end = ReadTime(row.limitTimeEndTime(), row.id);
    const int64_t now = ServerClock::Calendar();
    // Both ends count: an offer from 1000 to 2000 is on at 1000 and at 2000, but not at 2001.
    return start && end && *start <= now && now <= *end;
}

template <class Table>
auto FindLimited()
{
    const auto& rows = Config<Table>()._data;
    // IsOnOffer says yes to rows without a limit, so isLimitTime has to be tested here as well. Of
    // several matches the first in table order wins.
    const auto found = std::ranges::find_if(
        rows, [](const auto& row) { return row.status == 1 && row.isLimitTime == 1 && IsOnOffer(row); });
    return found == rows.end() ? nullptr : &*found;
}

template <class Row>
int64_t TimeLeft(const Row& row)
{
    const auto end = ReadTime(row.limitTimeEndTime(), row.id);
    // An end that can't be read gives 0, the same as the callers return when there is no offer.
    return end ? *end - ServerClock::Calendar() : 0;
}

}

bool GameUtils::IsGiftBagBetweenLimiteTime(const LobbyGiftbag& gift)
{
    return IsOnOffer(gift);
}

bool GameUtils::IsGameStoreBetweenLimiteTime(const LobbyShop& item)
{
    return IsOnOffer(item);
}

const LobbyGiftbag* GameUtils::GetFirstValidLimitGiftBag()
{
    return FindLimited<TLobbyGiftbag>();
}

const LobbyShop* GameUtils::GetFirstValidLimitGameStore()
{
    return FindLimited<TLobbyShop>();
}

int64_t GameUtils::GetLimitGiftBagLeftTime()
{
    const LobbyGiftbag* gift = GetFirstValidLimitGiftBag();
    return gift ? TimeLeft(*gift) : 0;
}

int64_t GameUtils::GetLimitGameStoreLeftTime()
{
    const LobbyShop* item = GetFirstValidLimitGameStore();
    return item ? TimeLeft(*item) : 0;
}

int64_t GameUtils::GetGiftLimiteTime(const LobbyGiftbag& gift)
{
    return TimeLeft(gift);
}

bool GameUtils::GetShowAd()
{
    const LobbyGiftbag* gift = GetFirstValidLimitGiftBag();
    return gift && gift->showType == 1;
}

bool GameUtils::GetShowAdt()
{
    const LobbyShop* item = GetFirstValidLimitGameStore();
    return item && item->showType == 2;
}

bool GameUtils::IsSeasonTask(int32_t activityType)
{
    constexpr int32_t SeasonTask = 11;
    return activityType == SeasonTask;
}

// --- Days

namespace {

enum DayState { NotYet, CanTake, Taken };

template <class Test>
bool HasDay(Test test)
{
    // One matching day is enough; with an empty table the answer is no.
    return std::ranges::any_of(Config<TActivitySevendaysLogin>()._data, [test](const auto& day) {
        return test(RoleProgress::OnGetSevendaysLogionStateByday(day.id));
    });
}

}

bool GameUtils::IsShowSevendaysEntry()
{
    return HasDay([](int32_t state) { return state != Taken; }) && RoleProgress::IsShowSevendayaLogin();
}

bool GameUtils::IsHaveCanGetSevendays()
{
    return HasDay([](int32_t state) { return state == CanTake; });
}

bool GameUtils::IsShowDailySignInNew()
{
    const auto since = UtilityTools::ReadDate(Config<TClientConfig>().Text("eLobbySignInNewTime", ""));
    return since && ServerClock::Calendar() > *since;
}

// --- Counting

Routine GameUtils::ProcessSeasonTimeLeft(Ref<ui::Node> text, int64_t seconds, std::string format)
{
    while (text) {
        int64_t wait = 1;
        // A hidden text is looked at again after a second, and nothing is taken off the count
        // meanwhile.
        if (text->IsShown()) {
            text->SetText(ui::Format(format, {UtilityTools::SetTimeText(wait, seconds)}));
            // At the end the dashes replace the time that was just written, and the routine is
            // over.
            if (seconds < 1) {
                text->SetText("--");
                co_return;
            }
            seconds -= wait;
        }
        co_await Seconds(static_cast<double>(wait));
    }
}

Routine GameUtils::ProcessSeasonTimeAdd(Ref<ui::Node> text, int64_t seconds, std::string format)
{
    while (text) {
        int64_t wait = 1;
        const std::string time = UtilityTools::SetTimeText(wait, seconds);
        // The format is left out while the count is below 1. Unlike the countdown, this one goes
        // on while the text is hidden.
        text->SetText(seconds < 1 ? time : ui::Format(format, {time}));
        seconds += wait;
        co_await Seconds(static_cast<double>(wait));
    }
}
