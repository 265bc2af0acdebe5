/*
 * Shows the icon, name and content text of one technology, looked up by its id in the config table
 * whenever the view is updated.
 */
#include "client/battle/techs/PanelStudySuccessDialog.h"

#include "client/core/ConfigSets.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/tech.h"

PANEL(PanelStudySuccessDialog, nodes(GNameText, GDescText, GIconLoader), clicks(OnCloseClick));

void PanelStudySuccessDialog::SetData(int32_t techId)
{
    _techId = techId;
    SkeinPanel::SetData();
}

void PanelStudySuccessDialog::UpdateView()
{
    const auto* tech = Config<TBattleTechTreesInfo>().Get(_techId);
    // An id without a config entry leaves the widgets as they were.
    if (!tech) return;
    ShowIcon(GIconLoader, tech->icon());
    GNameText->SetText(tech->name());
    GDescText->SetText(tech->content());
}
