/*
 * Finds the season to show at the present server time and puts its name, dates, background and
 * matters on the page. All of it comes from the config tables, so nothing is requested. The season
 * is looked up anew on each update.
 */
#include "client/profile/seasons/PanelSeasonInfo.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/profile/seasons/PanelSeasonInfoItem.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelSeasonInfo, nodes(GSeasonNameText, GTimeText, GItemList, GBkLoader), clicks(), controllers(HasSeason));

void PanelSeasonInfo::Start()
{
    SetData();
    SetStart();
}

// The last one in the table that is shown now.
static const CompetitionSeason* FindSeason()
{
    const int64_t now = ServerClock::Calendar();
    const CompetitionSeason* found = nullptr;
    for (const CompetitionSeason& season : Config<TCompetitionSeason>()._data) {
        // The span ends at saveTime, not at the endTime that the player reads, which is why a
        // season stays up after its end.
        const auto from = UtilityTools::ReadDate(season.startTime()), to = UtilityTools::ReadDate(season.saveTime());
        // The start belongs to the span, its end does not, and a season with an unreadable date is
        // passed over. The loop goes on after a match, so of two overlapping seasons the later row
        // wins.
        if (from && to && *from <= now && now < *to) found = &season;
    }
    return found;
}

void PanelSeasonInfo::UpdateView()
{
    const CompetitionSeason* season = FindSeason();
    SetPage("HasSeason", season != nullptr);
    // Without a season only the controller changes; the lines below would read through a null
    // pointer.
    if (!season) return;
    GSeasonNameText->SetText(Localization::Rich("SEASON_INFO_NAMECOLOR", {season->name()}));
    GTimeText->SetText(fmt::format("{}-{}", season->startTime(), season->endTime()));
    ShowIcon(GBkLoader, season->bg());
    std::vector<CompetitionSeasonIntro> intros;
    for (const CompetitionSeasonIntro& intro : Config<TCompetitionSeasonIntro>()._data)
        if (intro.seasonId == season->id) intros.push_back(intro);
    // Sorts the copies gathered above, so the table keeps its order. Matters with the same introId
    // stay in table order.
    std::ranges::stable_sort(intros, {}, &CompetitionSeasonIntro::introId);
    SkeinTools::SetGListData<PanelSeasonInfoItem>(GItemList, intros,
                                                  [](auto& item, const auto& intro, int32_t) { item.SetData(intro); });
}
