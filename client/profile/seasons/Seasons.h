#pragma once

#include "config/tables/season.h"

#include <cstdint>
#include <string>
#include <vector>

using qv::CompetitionSeason;
using qv::CompetitionSeasonRating;

// The competition's seasons, as the servers' calendar says.
class Seasons {
public:
    // Those that have begun, the current one first. One whose beginning can't be read has.
    static std::vector<const CompetitionSeason*> Begun();
    // For a countdown: 0 when the season's end can't be read.
    static int64_t EndOf(const CompetitionSeason& season);

    static std::string NameOf(int32_t season);
    // What a role has reached in a season. None, without an error, for a role that has reached nothing.
    static const CompetitionSeasonRating* RatingOf(int32_t season, int32_t starId);
};
