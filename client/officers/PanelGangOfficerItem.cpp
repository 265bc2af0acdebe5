/*
 * Draws a place in a city directly in SetData, and opens the officer's details on a tap if
 * somebody is there.
 */
#include "client/officers/PanelGangOfficerItem.h"

#include "client/core/ConfigSets.h"
#include "client/officers/PanelOfficerDetailMain.h"
#include "client/ui/people/PanelPartOfficer.h"
#include "config/tables/officer.h"

PANEL(PanelGangOfficerItem, nodes(GIconLoader, GFrameLoader, GNameText, GLevelText), clicks(OnItemClick),
      controllers(officerState));

void PanelGangOfficerItem::SetData(Shared<GangOfficer> officer, State state)
{
    _officer = std::move(officer);
    SetPage("officerState", static_cast<int32_t>(state));
    if (!_officer) return;
    GNameText->SetText(_officer->name());
    GLevelText->SetText(std::to_string(_officer->level));
    // Cleared first, so that a reused row doesn't keep the former officer's picture when the new
    // one has no config row.
    GIconLoader->SetUrl("");
    GFrameLoader->SetUrl("");
    if (const auto* row = Config<TOfficerInfoNew>().Get(_officer->officerId))
        PanelPartOfficer::Show(*row, GIconLoader, GFrameLoader);
}

void PanelGangOfficerItem::OnItemClick(ui::Event& event)
{
    // The event isn't stopped for an empty place, so the tap can still select the city around it.
    if (!_officer) return;
    event.Stop();
    // The details panel takes an OfficerInfo, so one is built from the alliance's data.
    PanelOfficerDetailMain::Open(qvio::Share(
        OfficerInfo{.id = _officer->officerId, .level = _officer->level, .exp = _officer->exp, .use = true}));
}
