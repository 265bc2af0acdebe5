/*
 * Works out from config rows, the servers' calendar and the state of the role which entries show
 * and which id a link leads to. IsShown demands that the time, the condition on the role and at
 * least one link agree, and stops at the first of these that fails. Lists of ids are texts such as
 * 3|8|12 that are read anew at each call; what is stored here is only the finish marks in
 * Preferences.
 */
#include "client/events/entries/EntryRules.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/events/entries/ActiviteButtonManager.h"
#include "client/events/offers/ConditionGiftManager.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/RoleProgress.h"
#include "client/shop/pay/Offers.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/CostList.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/entry.h"
#include "engine/device/Preferences.h"

#include <fmt/format.h>

#include <algorithm>

std::vector<const EntryLinks*> EntryRules::GetEntryLinksList(const EntryIndex& entry)
{
    std::vector<const EntryLinks*> links;
    for (const int32_t id : config::ReadInts(entry.linkIds(), '|'))
        if (const EntryLinks* link = Config<TEntryLinks>().Get(id)) links.push_back(link);
    return links;
}

bool EntryRules::HasLink(const EntryIndex& entry, EntryType type)
{
    return std::ranges::any_of(GetEntryLinksList(entry), [type](const auto* link) { return link->entryType == type; });
}

// --- Which show

static bool IsInTime(const EntryIndex& entry)
{
    const int64_t now = ServerClock::Calendar();
    const auto start = UtilityTools::ReadDate(entry.startTime()), end = UtilityTools::ReadDate(entry.endTime());
    // Both ends are inclusive, and a date that cannot be read sets no limit on its side.
    return (!start || *start <= now) && (!end || now <= *end);
}

static bool IsForRole(const EntryIndex& entry)
{
    enum { RegisteredBefore = 2, OfLevel = 3, FirstDays = 4, SevenDays = 5 };
    const std::string condition = entry.displayCondition();
    switch (entry.displayType) {
    case RegisteredBefore: {
        const auto date = UtilityTools::ReadDate(condition);
        return !date || RoleProgress::RegisterTime() <= *date;
    }
    case OfLevel: {
        const auto levels = config::ReadInts(condition, '|');
        const int32_t level = Session::RoleData ? Session::RoleData->rankLevel : 0;
        // The condition 5|10 admits levels 5 to 10, both included. Anything but two numbers hides
        // the entry, and without role data the level counts as 0.
        return levels.size() == 2 && levels[0] <= level && level <= levels[1];
    }
    case FirstDays: {
        const int64_t days = config::ReadInt(condition).value_or(0);
        // Counts spans of 24 hours from RegisterTime and not calendar days: 3 keeps the entry for
        // 72 hours. Text that is no number counts as 0 days.
        return ServerClock::Calendar() <= RoleProgress::RegisterTime() + days * UtilityTools::MILLIS_IN_DAY;
    }
    case SevenDays:
        return GameUtils::IsShowSevendaysEntry();
    default:
        return true;
    }
}

// Takes the id as text so that IsOpen can pass a link's linkTableId as it stands. It meets the
// mark of SetActiviteIdFinish when the link names a single id.
static std::string FinishKey(const std::string& activity)
{
    return fmt::format("{}_{}Finish", Session::RoleId(), activity);
}

void EntryRules::SetActiviteIdFinish(int32_t activiteId, bool isFinish)
{
    Preferences::SetInt(FinishKey(std::to_string(activiteId)), isFinish);
}

static bool HasGiftsLeft(int32_t package)
{
    // The test for a positive id comes first because GetBattleGiftId returns -1 when no package
    // fits. Of 3 gifts, 2 received leave the link open and 3 close it.
    return package > 0 && ActiviteButtonManager::Instance()->GiftPackageRecieveCount() <
                              GameUtils::GetBattlefieldGiftPackageInfoList(package).size();
}

static bool IsOpen(const EntryLinks& link)
{
    using namespace EntryRules;
    const std::string table = link.linkTableName();
    // The lobby is ruled out first, so that the battle's id and its stored gift count are read
    // only outside it.
    if (table == "battlefield_giftpackage") return !GameUtils::IsInLobby() && HasGiftsLeft(GetBattleGiftId(link));
    if (table == "activity_info" && Preferences::GetInt(FinishKey(link.linkTableId())) == 1) return false;
    switch (link.entryType) {
    case BattleMerit:
        return !GameUtils::IsInLobby();
    case Questionnaire:
        return Session::RoleData && Session::RoleData->questionId > 0;
    case EntryRules::ConditionGift:
        return ConditionGiftManager::Instance()->IsShowConditionGift();
    default:
        return true;
    }
}

bool EntryRules::IsShown(const EntryIndex& entry)
{
    return IsInTime(entry) && IsForRole(entry) &&
           std::ranges::any_of(GetEntryLinksList(entry), [](const EntryLinks* link) { return IsOpen(*link); });
}

// --- Where they lead

int32_t EntryRules::GetJumpId(const std::string& startTime, const EntryLinks& link)
{
    const std::vector<int32_t> ids = config::ReadInts(link.linkTableId(), '|');
    // A text without a separator is a fixed id that holds on any day, so the start date is not
    // needed for it.
    if (link.linkTableId().find('|') == std::string::npos) return ids.empty() ? -1 : ids.front();
    const auto start = UtilityTools::ReadDate(startTime);
    if (!start) return -1;
    constexpr int64_t Day = UtilityTools::MILLIS_IN_DAY;
    // Both times are cut to whole days before the subtraction, so the id changes at the calendar's
    // midnight and not 24 hours after the start. With a start at 20:00 on day 100, 01:00 on day
    // 101 gives 1, which picks 8 from 3|8|12. From day 103 on the list is used up and the result
    // is -1.
    const int64_t day = ServerClock::Calendar() / Day - *start / Day;
    return day >= 0 && day < static_cast<int64_t>(ids.size()) ? ids[static_cast<size_t>(day)] : -1;
}

int32_t EntryRules::GetBattleGiftId(const EntryLinks& link)
{
    for (const int32_t id : config::ReadInts(link.linkTableId(), '|')) {
        const auto* package = Config<TBattlefieldGiftpackage>().Get(id);
        if (package && package->sceneId == CurrentBattle::Id()) return id;
    }
    return -1;
}
