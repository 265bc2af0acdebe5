/*
 * Applies the rule of a config row to tell whether a red point shows, and records that the player
 * has seen it. The marks are kept in Preferences, or in SeenSinceLogin for EachLogin, under a key
 * of role, table and row.
 */
#include "client/events/entries/EntryRedPoint.h"

#include "client/core/Session.h"
#include "client/core/time/ServerClock.h"
#include "client/events/entries/ActiviteButtonManager.h"
#include "engine/device/Preferences.h"

#include <fmt/format.h>

static std::string KeyOf(const EntryRedPoint& point)
{
    return fmt::format("{}_{}_{}", Session::RoleId(), point.table, point.id);
}

static int64_t HourNow()
{
    return ServerClock::Now() / 3'600'000;
}

// Kept is 0 once the player has seen it, or the hour in which he did.
bool EntryRedPoint::IsOn(bool isThereSomething) const
{
    switch (rule) {
    case UntilSeen:
        // The default of 1 makes a point that was never stored count as unseen.
        return Preferences::GetInt(KeyOf(*this), 1) == 1;
    case EachLogin:
        return !ActiviteButtonManager::Instance()->SeenSinceLogin.contains(KeyOf(*this));
    case AfterHours:
        // Seen in hour 1000 with 24 hours given, it stays off through hour 1023 and is on from
        // 1024.
        return HourNow() - Preferences::GetInt(KeyOf(*this)) >= hours; // never seen is long ago
    case WhileThereIsSomething:
        return isThereSomething;
    default:
        return false;
    }
}

void EntryRedPoint::SetSeen() const
{
    if (rule == EachLogin) ActiviteButtonManager::Instance()->SeenSinceLogin.insert(KeyOf(*this));
    if (rule == UntilSeen) Preferences::SetInt(KeyOf(*this), 0);
    if (rule == AfterHours) Preferences::SetInt(KeyOf(*this), HourNow());
}
