/*
 * Shows an officer's portrait and name, and opens the details on a click.
 */
#include "client/officers/draw/PanelPreviewOfficerItem.h"

#include "client/officers/PanelOfficerDetailMain.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelPartOfficer.h"
#include "config/tables/officer.h"

PANEL(PanelPreviewOfficerItem, nodes(GItemLoader, GNameText), clicks(OnDetailClick));

void PanelPreviewOfficerItem::SetData(const OfficerInfoNew& officer)
{
    // Keeps the address and no copy, so the officer must outlive this item. A click dereferences
    // it, hence SetData has to come first.
    _officer = &officer;
    GNameText->SetText(officer.name());
    if (const auto portrait = SkeinManager::CreateGLoaderObject<PanelPartOfficer>(GItemLoader))
        portrait->SetData(officer.id);
}

void PanelPreviewOfficerItem::OnDetailClick(ui::Event&)
{
    PanelOfficerDetailMain::Open(*_officer);
}
