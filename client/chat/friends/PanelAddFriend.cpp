#include "client/chat/friends/PanelAddFriend.h"

#include "client/chat/ForbidenPhaseManager.h"
#include "client/core/Session.h"
#include "client/ui/boxes/Confirm.h"
#include "engine/text/Trim.h"

PANEL(PanelAddFriend, nodes(GAddInput), clicks(OnAddFriendClick, OnCloseClick),
      controllers(Enter_IsEmpty, Title_Change));

// The last name, for one letter may be wrong. Menus ask for friends, too: nobody has typed theirs.
static std::string typed;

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
    GAddInput->SetText(FriendsManager::Instance()->RefusedName() == typed ? typed : "");
    SetPage("Enter_IsEmpty", GAddInput->GetText().empty() ? "empty" : "filled");
}

void PanelAddFriend::OnChange(ui::Event&)
{
    SetPage("Enter_IsEmpty", Trim(GAddInput->GetText()).empty() ? "empty" : "filled");
}

void PanelAddFriend::OnAddFriendClick(ui::Event&)
{
    const std::string name = Trim(GAddInput->GetText()); // many keyboards end a word with a blank
    if (name.empty()) return;
    // The player has been told why.
    if (ForbidenPhaseManager::CheckHasForbidenPhase(name, true))
        return GAddInput->SetText(ForbidenPhaseManager::RemoveForbidenPhase(name));
    if (name == Session::EnterBattleData->_userName) return Tell("101402"); // as the lobby says it
    typed = name;
    _CallBack(name, _param);
    Close();
}
