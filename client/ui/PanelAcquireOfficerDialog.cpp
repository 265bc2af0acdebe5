/*
 * Presents an officer with portrait, name and description, and goes on to a given callback once it
 * is closed.
 */
#include "client/ui/PanelAcquireOfficerDialog.h"

#include "client/ui/PanelPartOfficer.h"
#include "client/ui/SkeinManager.h"
#include "config/tables/officer.h"

PANEL(PanelAcquireOfficerDialog, nodes(GOfficerLoader, GNameText, GDescText), clicks(OnCloseClick),
      controllers(bgState));

void PanelAcquireOfficerDialog::SetData(const OfficerInfoNew& officer, std::function<void()> onClose)
{
    // Only the address is kept, so the officer has to outlive the dialog's use of it.
    _officerInfo = &officer;
    _onClose = std::move(onClose);
    SkeinPanel::SetData();
}

void PanelAcquireOfficerDialog::UpdateView()
{
    if (const auto portrait = SkeinManager::CreateGLoaderObject<PanelPartOfficer>(GOfficerLoader))
        portrait->SetData(_officerInfo->id);
    GNameText->SetText(_officerInfo->name());
    GDescText->SetText(_officerInfo->dec());
    // Qualities count from 1 and pages from 0: quality 4 selects page 3.
    Panel->GetController("bgState")->SetSelectedIndex(_officerInfo->qualityAssets - 1);
}

void PanelAcquireOfficerDialog::OnCloseClick(ui::Event&)
{
    // Taken out before closing, so the callback can run only once.
    const auto next = std::exchange(_onClose, nullptr);
    Close();
    if (next) next();
}
