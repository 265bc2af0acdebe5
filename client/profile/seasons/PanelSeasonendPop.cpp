/*
 * Decides whether a season's end is still to be told and shows the player's results in it.
 * FindSeason tests dates, settings and a mark in the preferences; the caller then fetches the
 * results and hands them to SetData with the season. UpdateView writes the mark, which makes later
 * calls of FindSeason give 0 for that role and season.
 */
#include "client/profile/seasons/PanelSeasonendPop.h"

#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/profile/seasons/Seasons.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"
#include "engine/device/Preferences.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelSeasonendPop,
      nodes(GTitleText, GRatingNameText, GPersonalRankText, GGangRankText, GPersonalAddupScoreText, GGangAddupScoreText,
            GRatingLoader),
      clicks(OnCloseClick), controllers(star));

static constexpr const char* LastShown = "P_SEASONENDPOP";

// Role 12 in season 3 gives "12_3", so a season seen by one role does not count as seen by another
// on the same device.
static std::string Mark(int32_t season)
{
    return fmt::format("{}_{}", Session::RoleId(), season);
}

// The last one to begin.
static const CompetitionSeason* FindLatest(int64_t now)
{
    const CompetitionSeason* latest = nullptr;
    std::optional<int64_t> since;
    // An empty optional is less than any value, so the first season that has begun is taken. With
    // now at 50 and starts at 10, 40 and 60, the one at 40 wins.
    for (const CompetitionSeason& season : Config<TCompetitionSeason>()._data)
        if (const auto start = UtilityTools::ReadDate(season.startTime()); start && *start < now && start > since) {
            latest = &season;
            since = start;
        }
    return latest;
}

// Gives 0 if the latest season still runs, a date or the setting is missing, or the role has no
// rank.
int32_t PanelSeasonendPop::FindSeason()
{
    const int64_t now = ServerClock::Calendar();
    const CompetitionSeason* season = FindLatest(now);
    const ClientConfig* days = Config<TClientConfig>().Get("eSeasonEndPopUpDays");
    const auto end = season ? UtilityTools::ReadDate(season->endTime()) : std::nullopt;
    if (!end || !days) return 0;
    // With a setting of 3 the window closes three days after the end. An unreadable value gives 0
    // days, so nothing is shown.
    const int64_t shown = config::ReadInt(days->value()).value_or(0) * UtilityTools::MILLIS_IN_DAY;
    const bool isNew = *end < now && now < *end + shown && Preferences::GetText(LastShown) != Mark(season->id);
    const bool isMeant = Session::RoleData->seasonRank >= 1 && !GameUtils::HasSwitch("UnShowSeasonEndPop");
    return isNew && isMeant ? season->id : 0;
}

void PanelSeasonendPop::SetData(const LobbySeasonEndRankRep::Data& data, int32_t season)
{
    _data = data;
    _seasonId = season;
    SkeinPanel::SetData();
}

void PanelSeasonendPop::UpdateView()
{
    constexpr int32_t Stars = 5;
    const auto show = [](const Ref<ui::Text>& text, int32_t number) {
        // Ranks and scores share this rule, so a score of 0 also reads "--".
        text->SetText(number < 1 ? "--" : std::to_string(number));
    };
    // Marked when drawn and not when found, so a season whose results did not arrive can be found
    // again.
    Preferences::SetText(LastShown, Mark(_seasonId));
    GTitleText->Fill({Seasons::NameOf(_seasonId)});
    SetPage("star", std::clamp(_data.star, 0, Stars));
    const CompetitionSeasonRating* rating = Seasons::RatingOf(_seasonId, _data.starId);
    ShowIcon(GRatingLoader, rating ? rating->icon() : "");
    GRatingNameText->SetText(rating ? rating->name() : "--");
    show(GPersonalRankText, _data.roleRank);
    show(GGangRankText, _data.gangRank);
    show(GPersonalAddupScoreText, _data.roleScore);
    show(GGangAddupScoreText, _data.gangScore);
}
