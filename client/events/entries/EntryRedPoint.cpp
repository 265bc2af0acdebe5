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

// Kept is the hour in which the player saw it, 0 while he has not.
bool EntryRedPoint::IsOn(bool isThereSomething) const
{
    switch (rule) {
    case UntilSeen:
        return Preferences::GetInt(KeyOf(*this)) == 0;
    case EachLogin:
        return !ActiviteButtonManager::Instance()->SeenSinceLogin.contains(KeyOf(*this));
    case AfterHours: {
        const int64_t seen = Preferences::GetInt(KeyOf(*this));
        return seen == 0 || HourNow() - seen >= hours;
    }
    case WhileThereIsSomething:
        return isThereSomething;
    default:
        return false;
    }
}

void EntryRedPoint::SetSeen() const
{
    if (rule == EachLogin) ActiviteButtonManager::Instance()->SeenSinceLogin.insert(KeyOf(*this));
    if (rule == UntilSeen || rule == AfterHours) Preferences::SetInt(KeyOf(*this), HourNow());
}
