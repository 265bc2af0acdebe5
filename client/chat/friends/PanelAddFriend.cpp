#include "client/chat/friends/PanelAddFriend.h"

#include "client/core/Trim.h"

PANEL(PanelAddFriend, nodes(GAddInput), clicks(OnAddFriendClick, OnCloseClick), controllers(Enter_IsEmpty, Title_Change));

void PanelAddFriend::Start()
{
    GAddInput->onChange.Add(this, &PanelAddFriend::OnChange);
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

void PanelAddFriend::OnAddFriendClick(ui::Event&)
{
    const std::string name = GAddInput->GetText();
    if (name.empty()) return;
    _CallBack(name, _param);
    Close();
}
