/*
 * Gives both sides the same activity and claim callback, then picks the tab to open.
 */
#include "client/events/comeback/PanelComebackMain.h"

#include "client/events/comeback/PanelComebackInvitePage.h"
#include "client/events/comeback/PanelComebackPage.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelComebackMain, nodes(GTitleText, GTimeText, Tab0, Tab1), clicks(OnShowDescClick), controllers(tab));

// It begins on the player's own side.
void PanelComebackMain::UpdateView()
{
    // Both sides read active_info unchecked, so nothing is filled without it.
    if (!_info->active_info) return;
    GTitleText->Fill({_info->GetTitle()});
    ShowTime(GTimeText);
    const auto claim = [this](const ComebackSide::Tasks& tasks) { Claim(tasks); };
    SkeinManager::AddComponentScript<PanelComebackPage>(Tab0)->SetData(_info, claim);
    SkeinManager::AddComponentScript<PanelComebackInvitePage>(Tab1)->SetData(_info, claim);
    // Otherwise the tab is left alone, so an update doesn't move the player away from it. Type 1
    // opens "comeback", others "invite".
    if (IsAnother()) SetPage("tab", _info->_invitePlayerType == ComebackSide::Returned ? "comeback" : "invite");
}

void PanelComebackMain::OnShowDescClick(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog(_info->GetContent());
}
