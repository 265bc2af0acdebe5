/*
 * Tells how long the lobby still offers a gift bag, and settles once, from the dates in its row,
 * whether that counts as forever.
 */
#include "client/events/LobbyGiftInfo.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "config/tables/shop.h"

LobbyGiftInfo::LobbyGiftInfo(int32_t id, int64_t endTime) : _id(id), _endTime(endTime)
{
    const LobbyGiftbag* gift = Config<TLobbyGiftbag>().Get(id);
    constexpr int32_t WhileTheLobbySaysSo = 2;
    if (!gift || gift->status != WhileTheLobbySaysSo) return;
    const auto start = UtilityTools::ReadDate(gift->limitTimeStartTime());
    const auto end = UtilityTools::ReadDate(gift->limitTimeEndTime());
    // Both dates must be readable. A span of 300 days is enough, 299 are not.
    _isForeverLibao = start && end && *end - *start >= 300 * UtilityTools::MILLIS_IN_DAY;
}

int64_t LobbyGiftInfo::GetLeftTime() const
{
    return _endTime - ServerClock::Now();
}
