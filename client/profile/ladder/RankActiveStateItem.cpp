/*
 * Picks the table row whose period contains the present moment and keeps its state and the time at
 * which that state ends.
 */
#include "client/profile/ladder/RankActiveStateItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "config/tables/ranking.h"

void RankActiveStateItem::UpData()
{
    const int64_t now = ServerClock::Calendar();
    _CurrState = CloseState;
    for (const RankActivity& row : Config<TRankActivity>()._data) {
        if (row.rankId != _SelectType) continue;
        const auto open = UtilityTools::ReadDate(row.openTime()), end = UtilityTools::ReadDate(row.endCountTime()),
                   close = UtilityTools::ReadDate(row.closeTime());
        // Each period includes its start and excludes its end: at exactly `end` the state is
        // already RewardState.
        if (!open || !end || !close || now < *open || now >= *close) continue;
        _CurrState = now < *end ? OpenState : RewardState;
        _end = now < *end ? *end : *close;
        return;
    }
}

int64_t RankActiveStateItem::End() const
{
    if (_CurrState == CloseState) return 0;
    // Moves the end from the calendar to the clock of Now: with Now 1000, Calendar 4600 and _end
    // 5000 it gives 1400, still 400 ahead.
    return ServerClock::Now() + _end - ServerClock::Calendar();
}
