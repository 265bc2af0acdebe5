/*
 * Fills a dialog with four fixed explanations from the localization table, one for each text node;
 * nothing is asked of the server, and the close click is handled in the class itself.
 */
#include "client/battle/affairs/PanelFacilityInfoDialog.h"

#include "client/core/texts/Localization.h"

PANEL(PanelFacilityInfoDialog, nodes(GPointDescText, GTypePointDescText, GIconDescText, GInvalidDescText),
      clicks(OnCloseClick));

void PanelFacilityInfoDialog::Start()
{
    SetStart();
    SetData();
}

void PanelFacilityInfoDialog::UpdateView()
{
    GPointDescText->SetText(Localization::Get("PanelFacilityInfo_Tips1"));
    GTypePointDescText->SetText(Localization::Get("PanelFacilityInfo_Tips2"));
    GIconDescText->SetText(Localization::Get("PanelFacilityInfo_Tips3"));
    GInvalidDescText->SetText(Localization::Get("PanelFacilityInfo_Tips4"));
}
