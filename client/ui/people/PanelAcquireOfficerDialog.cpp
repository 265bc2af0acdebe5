/*
 * Shows one officer with portrait, name, description and a background for its quality, and calls a
 * follow-up once the player has closed the window.
 */
#include "client/ui/people/PanelAcquireOfficerDialog.h"

#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelPartOfficer.h"
#include "config/tables/officer.h"

PANEL(PanelAcquireOfficerDialog, nodes(GOfficerLoader, GNameText, GDescText), clicks(OnCloseClick),
      controllers(bgState));

void PanelAcquireOfficerDialog::SetData(const OfficerInfoNew& officer, std::function<void()> onClose)
{
    // Only the address is kept, so the record must outlive the window.
    _officerInfo = &officer;
    _onClose = std::move(onClose);
    SkeinPanel::SetData();
}

void PanelAcquireOfficerDialog::UpdateView()
{
    if (const auto portrait = SkeinManager::CreateGLoaderObject<PanelPartOfficer>(GOfficerLoader))
        portrait->SetData(_officerInfo->id);
    GNameText->SetText(_officerInfo->name());
    GDescText->SetText(ui::Marked{_officerInfo->dec()});
    // Qualities count from 1 and pages from 0: quality 3 selects page 2.
    SetPage("bgState", _officerInfo->qualityAssets - 1);
}

void PanelAcquireOfficerDialog::OnCloseClick(ui::Event&)
{
    // Taken out before Close, so the call no longer depends on the window's own field.
    const auto next = std::exchange(_onClose, nullptr);
    Close();
    if (next) next();
}
