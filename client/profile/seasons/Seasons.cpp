/*
 * Answers questions about competition seasons from the config tables. The row pointers it returns
 * lead into those tables, so callers don't own them.
 */
#include "client/profile/seasons/Seasons.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "engine/Log.h"

#include <algorithm>

std::vector<const CompetitionSeason*> Seasons::Begun()
{
    const int64_t now = ServerClock::Calendar();
    std::vector<const CompetitionSeason*> begun;
    for (const CompetitionSeason& season : Config<TCompetitionSeason>()._data)
        if (UtilityTools::ReadDate(season.startTime()).value_or(now) <= now) begun.push_back(&season);
    // The rows are only turned round, not sorted by date, so the table has to list the oldest
    // season first.
    std::ranges::reverse(begun);
    return begun;
}

int64_t Seasons::EndOf(const CompetitionSeason& season)
{
    const auto end = UtilityTools::ReadDate(season.endTime());
    // Shifts the end from the calendar's scale to that of Now: end 5000, calendar 3000 and Now
    // 10000 give 12000.
    return end ? ServerClock::Now() + *end - ServerClock::Calendar() : 0;
}

std::string Seasons::NameOf(int32_t season)
{
    const CompetitionSeason* row = Config<TCompetitionSeason>().Get(season);
    return row ? row->name() : "--";
}

const CompetitionSeasonRating* Seasons::RatingOf(int32_t season, int32_t starId)
{
    // Returns before the lookup, so that no error is logged.
    if (starId < 1) return nullptr;
    const auto* rating = Config<TCompetitionSeasonRating>().Get(season, starId);
    if (!rating) Log::Error("TCompetitionSeasonRating 里找不到组合key为{}和{}的值", season, starId);
    return rating;
}
