#include "client/chat/friends/PanelFriendsItem.h"

#include "client/chat/friends/LastSeen.h"
#include "client/chat/friends/RoleMenu.h"
#include "client/core/Session.h"
#include "client/ui/panels/SkeinTools.h"

PANEL(PanelFriendsItem, nodes(GPlayerNameText, GLeagueText, GOffLineTimeText, GIconLoader), clicks(),
      controllers(League_name, Online_status, Selected_status));

void PanelFriendsItem::Start()
{
    Panel->onClick.Add(this, &PanelFriendsItem::ClickItem);
    SetStart();
}

void PanelFriendsItem::SetData(const Shared<LobbyFriendResume>& resume, GroupType groupType, bool isSelected,
                               Selected selectedCallback)
{
    _resume = resume;
    _groupType = groupType;
    _isSelected = isSelected;
    _selectedCallback = std::move(selectedCallback);
    SkeinPanel::SetData();
}

void PanelFriendsItem::UpdateView()
{
    GPlayerNameText->SetText(_resume->name());
    GLeagueText->SetText(_resume->gangName());
    SetPage("League_name", !_resume->_gangName.empty());
    SkeinTools::LoadCharacterIcon(GIconLoader, _resume->_head, _resume->headFrame);
    GOffLineTimeText->SetText(LastSeen(_resume->lastLoginTime));
    SetPage("Selected_status", _isSelected);
    SetPage("Online_status", _groupType == GroupType::BlackList ? "black" : _resume->online ? "online" : "offline");
}

void PanelFriendsItem::ClickItem(ui::Event& event)
{
    std::vector<std::string> entries{RoleMenu::Details, RoleMenu::Remove};
    if (_groupType == GroupType::FriendList) {
        entries = {RoleMenu::PrivateChat, RoleMenu::Mail, RoleMenu::Details, RoleMenu::Block, RoleMenu::Remove};
        if (Session::EnterBattleData->gangId > 0) entries.push_back(RoleMenu::InviteToGang);
    }
    RoleMenu::Show(event.place, std::move(entries), {_resume->roleId, _resume->_name});
    const auto selected = _selectedCallback; // which gives the row new data
    selected(_resume->roleId);
}
