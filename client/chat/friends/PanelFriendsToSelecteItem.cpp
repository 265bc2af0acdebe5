/*
 * Shows one role that can be picked, with its name, alliance, head and online state. SetData
 * stores the role and the callback, UpdateView draws them, and a click passes the name and the id
 * on.
 */
#include "client/chat/friends/PanelFriendsToSelecteItem.h"

#include "client/chat/friends/LastSeen.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelFriendsToSelecteItem, nodes(GPlayerNameText, GGangText, GIconLoader, GOffLineTimeText),
      controllers(Online_status));

void PanelFriendsToSelecteItem::SetData(const Shared<LobbyFriendResume>& friendResume, Selected selected)
{
    _friendResume = friendResume;
    _selected = std::move(selected);
    SkeinPanel::SetData();
}

void PanelFriendsToSelecteItem::Start()
{
    Panel->onClick.Add(this, &PanelFriendsToSelecteItem::OnSelectedClick);
    SetStart();
}

void PanelFriendsToSelecteItem::UpdateView()
{
    GPlayerNameText->SetText(_friendResume->name());
    GGangText->SetText(_friendResume->gangName());
    SkeinTools::LoadCharacterIcon(GIconLoader, _friendResume->head(), 0);
    SetPage("Online_status", _friendResume->online);
    // The last login matters just for somebody offline; LastSeen gives an empty text where the
    // time isn't known.
    GOffLineTimeText->SetText(_friendResume->online ? "" : LastSeen(_friendResume->lastLoginTime));
}

void PanelFriendsToSelecteItem::OnSelectedClick(ui::Event&)
{
    _selected(_friendResume->_name, _friendResume->roleId);
}
