/*
 * Shows the inviter's code, how many have used it and the invitation tasks, and copies the code at
 * a click.
 */
#include "client/events/comeback/PanelComebackInvitePage.h"

#include "client/core/texts/Localization.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/activity.h"

PANEL(PanelComebackInvitePage, nodes(GTaskList, GCodeText, GInviteNumText), clicks(OnCopyClick), controllers(Invite));

void PanelComebackInvitePage::UpdateView()
{
    const ActivityInfo& row = *_activeInfo->active_info;
    GCodeText->SetText(_activeInfo->_ranCode);
    SetPage("Invite", !_activeInfo->_ranCode.empty());
    GInviteNumText->Fill({_activeInfo->userNum, row.useNum});
    // Everyone but a returned player sees his own tasks here, type 0 included. Returned players
    // see those listed in the activity's row.
    CreateTaskList(GetTasks(Invitation, _activeInfo->_invitePlayerType != Returned, row.taskId()));
}

void PanelComebackInvitePage::OnCopyClick(ui::Event&)
{
    Utility::CopyToClipborad(GCodeText->GetText());
    Tell("PanelGiftCode_CopyOK");
}
