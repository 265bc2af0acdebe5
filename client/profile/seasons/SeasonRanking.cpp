/*
 * Runs the season tabs of a ranking and its heading. Start loads the begun seasons and chooses the
 * first; Choose sets _chosen and has the derived class request that season, whose reply leads to
 * UpdateView.
 */
#include "client/profile/seasons/SeasonRanking.h"

#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/profile/rankings/TabRow.h"
#include "client/profile/seasons/Seasons.h"

void SeasonRanking::Start()
{
    _competitionSeasons = Seasons::Begun();
    TabList->onItemClick.Add(this, [this](ui::Event& event) { Choose(event.origin->GetIndex()); });
    // The tabs follow the order of _competitionSeasons, because a click's index is used directly
    // in that list.
    UpdateTab();
    SetStart();
    SeasonName->Fill({_competitionSeasons.empty() ? "" : _competitionSeasons.front()->name()});
    if (_competitionSeasons.empty()) return SetPage("NoContent", "empty");
    Choose(0);
}

void SeasonRanking::UpdateTab()
{
    std::vector<std::string> names;
    for (const CompetitionSeason* season : _competitionSeasons)
        names.push_back(season->name());
    ShowTabs(TabList, names, 0);
}

void SeasonRanking::Choose(int index)
{
    // Set before the request, since Season and UpdateView read _chosen without a null check.
    _chosen = _competitionSeasons.at(index);
    ItemList->ScrollTo(0);
    RequestSeason(_chosen->id);
}

int32_t SeasonRanking::Season() const
{
    return _chosen->id;
}

void SeasonRanking::UpdateView()
{
    SeasonName->Fill({_chosen->name()});
    Title->Fill({""});
    // Milliseconds become whole seconds: 90500 gives 90.
    SeasonTime->SetText(UtilityTools::SetTimeText((Seasons::EndOf(*_chosen) - ServerClock::Now()) / 1000));
}
