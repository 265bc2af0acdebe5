/*
 * Takes the name of a role and hands it, with the list it is meant for, to the callback from
 * SetData; the panel itself sends nothing. OnChange switches the page while the player types.
 */
#include "client/chat/friends/PanelAddFriend.h"

#include "client/chat/ForbidenPhaseManager.h"
#include "engine/text/Trim.h"

PANEL(PanelAddFriend, nodes(GAddInput), clicks(OnAddFriendClick, OnCloseClick),
      controllers(Enter_IsEmpty, Title_Change));

void PanelAddFriend::Start()
{
    GAddInput->onChange.Add(this, &PanelAddFriend::OnChange);
    GAddInput->onSubmit.Add(this, &PanelAddFriend::OnAddFriendClick);
    SetStart();
}

void PanelAddFriend::SetData(GroupType group, Named named)
{
    _param = group;
    _CallBack = std::move(named);
    SkeinPanel::SetData();
}

void PanelAddFriend::UpdateView()
{
    SetPage("Title_Change", _param == GroupType::FriendList ? "friend" : "black");
    SetPage("Enter_IsEmpty", "empty");
}

void PanelAddFriend::OnChange(ui::Event&)
{
    SetPage("Enter_IsEmpty", Trim(GAddInput->GetText()).empty() ? "empty" : "filled");
}

// Runs for the button and for the input's submit. A name with forbidden words is put back without
// them and the panel stays open, so the player confirms the changed name himself.
void PanelAddFriend::OnAddFriendClick(ui::Event&)
{
    const std::string name = GAddInput->GetText();
    if (name.empty()) return;
    // The player has been told why.
    if (ForbidenPhaseManager::CheckHasForbidenPhase(name, true))
        return GAddInput->SetText(ForbidenPhaseManager::RemoveForbidenPhase(name));
    _CallBack(name, _param);
    Close();
}
