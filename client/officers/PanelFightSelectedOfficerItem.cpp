/*
 * Draws one row of the player's own officers, both for the page of fighting officers and for the
 * alliance's page. The owner of the list decides through isSelected and isFull whether he can be
 * chosen; the row only shows that and refuses the tap.
 */
#include "client/officers/PanelFightSelectedOfficerItem.h"

#include "client/core/ConfigSets.h"
#include "client/officers/PanelOfficerDetailMain.h"
#include "client/ui/people/PanelPartOfficer.h"
#include "config/tables/officer.h"

PANEL(PanelFightSelectedOfficerItem, nodes(GIconLoader, GFrameLoader, GNameText, GLevelText, GExpProgress),
      clicks(OnSelectedClick, OnDetailClick), controllers(Lv_max, dispatched_state, addBTN_gray));

void PanelFightSelectedOfficerItem::SetData(Shared<OfficerInfo> officerInfo, bool isSelected, bool isFull,
                                            std::function<void(int32_t)> selectedOfficerCallback)
{
    _officerInfo = std::move(officerInfo);
    _isSelected = isSelected;
    _isFull = isFull;
    _selectedOfficerCallback = std::move(selectedOfficerCallback);
    SkeinPanel::SetData();
}

void PanelFightSelectedOfficerItem::UpdateView()
{
    const OfficerInfoNew* officer = Config<TOfficerInfoNew>().Get(_officerInfo->id);
    // Without a config row the method leaves the row as it was drawn before.
    if (!officer) return;
    GNameText->SetText(officer->name());
    PanelPartOfficer::Show(*officer, GIconLoader, GFrameLoader);
    SetPage("Lv_max", ShowLevel(*officer, *_officerInfo, GLevelText, GExpProgress));
    SetPage("dispatched_state", _isSelected);
    // The same condition as in OnSelectedClick, so the button is gray exactly when a tap on it
    // does nothing. Change both together.
    SetPage("addBTN_gray", _isSelected || _isFull);
}

void PanelFightSelectedOfficerItem::OnSelectedClick(ui::Event& event)
{
    // Keeps the tap on the button from also opening the officer's details.
    event.Stop();
    const auto select = _selectedOfficerCallback; // which gives the row new data
    if (!_isSelected && !_isFull) select(_officerInfo->id);
}

void PanelFightSelectedOfficerItem::OnDetailClick(ui::Event&)
{
    PanelOfficerDetailMain::Open(_officerInfo);
}
