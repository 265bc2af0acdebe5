#include "client/officers/draw/PanelPreviewOfficerItem.h"

#include "client/officers/PanelOfficerDetailMain.h"
#include "client/ui/PanelPartOfficer.h"
#include "client/ui/SkeinManager.h"
#include "config/tables/officer.h"

PANEL(PanelPreviewOfficerItem, nodes(GItemLoader, GNameText), clicks(OnDetailClick));

void PanelPreviewOfficerItem::SetData(const OfficerInfoNew& officer)
{
    _officer = &officer;
    GNameText->SetText(officer.name());
    if (const auto portrait = SkeinManager::CreateGLoaderObject<PanelPartOfficer>(GItemLoader))
        portrait->SetData(officer.id);
}

void PanelPreviewOfficerItem::OnDetailClick(ui::Event&)
{
    PanelOfficerDetailMain::Open(*_officer);
}
