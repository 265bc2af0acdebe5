#include "client/profile/seasons/SeasonRanking.h"

#include "client/core/UtilityTools.h"
#include "client/profile/rankings/TabRow.h"
#include "client/profile/seasons/Seasons.h"
#include "client/ui/Countdown.h"

void SeasonRanking::Start()
{
    _competitionSeasons = Seasons::Begun();
    TabList->onItemClick.Add(this, &SeasonRanking::OnTabChanged);
    UpdateTab();
    SetStart();
    if (_competitionSeasons.empty()) return SetPage("NoContent", "empty");
    _curSeasonId = _competitionSeasons.front()->id;
    SeasonName->Fill({_competitionSeasons.front()->name()});
    RequestSeason(_curSeasonId);
}

void SeasonRanking::UpdateTab()
{
    std::vector<std::string> names;
    for (const CompetitionSeason* season : _competitionSeasons)
        names.push_back(season->name());
    ShowTabs(TabList, names, 0);
}

void SeasonRanking::OnTabChanged(ui::Event& event)
{
    _curSeasonId = _competitionSeasons.at(event.origin->GetIndex())->id;
    RequestSeason(_curSeasonId);
}

void SeasonRanking::UpdateView()
{
    SeasonName->Fill({Seasons::NameOf(_curSeasonId)});
    Countdown::Show(SeasonTime, Seasons::EndOf(*_competitionSeasons.front()), {},
                    [](int64_t seconds) { return UtilityTools::SetTimeText(seconds); });
}
