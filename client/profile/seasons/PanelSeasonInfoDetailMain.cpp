/*
 * Shows the full texts of the season matters behind tabs, beginning with the one handed to
 * SetData. UpdateView gathers the matters in _intros and makes the tab names from them in the same
 * order, so a tab's index is also the index of its text.
 */
#include "client/profile/seasons/PanelSeasonInfoDetailMain.h"

#include "client/core/ConfigSets.h"
#include "client/profile/rankings/TabRow.h"

#include <algorithm>

PANEL(PanelSeasonInfoDetailMain, nodes(GTabList, GDescText), clicks(OnCloseClick));

void PanelSeasonInfoDetailMain::SetData(const CompetitionSeasonIntro& intro)
{
    _curIntroConfig = intro;
    SkeinPanel::SetData();
}

void PanelSeasonInfoDetailMain::Start()
{
    GTabList->onItemClick.Add(this, [this](ui::Event& event) { ShowIntro(event.origin->GetIndex()); });
    SetStart();
}

void PanelSeasonInfoDetailMain::UpdateView()
{
    // A copy, since it is sorted next and the table itself must stay as it is.
    _intros = Config<TCompetitionSeasonIntro>()._data;
    std::ranges::stable_sort(_intros, {}, &CompetitionSeasonIntro::introId);
    std::vector<std::string> names;
    for (const CompetitionSeasonIntro& intro : _intros)
        names.push_back(intro.introName());
    const auto chosen = std::ranges::find_if(_intros, [this](const CompetitionSeasonIntro& intro) {
        // Both ids are compared, because the list holds the matters of all seasons.
        return intro.seasonId == _curIntroConfig.seasonId && intro.introId == _curIntroConfig.introId;
    });
    const auto index = static_cast<int32_t>(chosen - _intros.begin());
    ShowTabs(GTabList, names, index);
    ShowIntro(index);
}

void PanelSeasonInfoDetailMain::ShowIntro(int32_t index)
{
    // A search that found nothing gives an index equal to the size; the text then stays as it was.
    if (index < std::ssize(_intros)) GDescText->SetText(ui::Marked{_intros[index].introFull()});
    // Otherwise a new text would open as far down as the last one was scrolled.
    GDescText->GetParent()->GetScroll()->ScrollToTop();
}
