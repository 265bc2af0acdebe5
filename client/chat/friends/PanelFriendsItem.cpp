/*
 * Shows a role from the friend list or the black list and opens a menu when the row is clicked.
 * Choose asks for confirmation before blocking or removing and leaves the other entries to
 * RoleMenu. A click also reports the role's id to the list's owner, which may fill the row anew at
 * once.
 */
#include "client/chat/friends/PanelFriendsItem.h"

#include "client/chat/friends/LastSeen.h"
#include "client/chat/friends/RoleMenu.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"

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
    SkeinTools::LoadCharacterIcon(GIconLoader, _resume->_head, 0);
    GOffLineTimeText->SetText(LastSeen(_resume->lastLoginTime));
    SetPage("Selected_status", _isSelected);
    // The black list has its own page, whether the role is online or not.
    SetPage("Online_status", _groupType == GroupType::BlackList ? "black" : _resume->online ? "online" : "offline");
}

// Kept here and not in RoleMenu, because the question asked depends on the list in which the row
// stands.
static constexpr const char* Remove = "POPUP_MENU_REMOVE";

static void Choose(const std::string& entry, const LobbyFriendResume& role, GroupType group)
{
    const auto friends = FriendsManager::Instance();
    // The question is tied to the manager and not to the row, which may show somebody else by the
    // time the player answers.
    const auto ask = [&](const std::string& title, const char* key, std::function<void()> confirmed) {
        Confirm(friends.Get(), title, Localization::Rich(key, {role._name}), std::move(confirmed));
    };
    if (entry == RoleMenu::Block)
        ask("MESSAGE_BOX_TITLE", "MsgBox_Friends_PlayerInFriendList",
            [friends, name = role._name] { friends->RequestAddBlack(name); });
    else if (entry == Remove)
        ask("",
            group == GroupType::FriendList ? "MsgBox_Friends_RemoveFromFriendList"
                                           : "MsgBox_Friends_RemoveFromBlackList",
            [friends, id = role.roleId] { friends->RequestRemovePlayer(id); });
    else
        RoleMenu::Choose(entry, {role.roleId, role._name});
}

void PanelFriendsItem::ClickItem(ui::Event& event)
{
    // Somebody on the black list can be looked up or taken off it; the longer menu is for friends.
    std::vector<std::string> entries{RoleMenu::Details, Remove};
    if (_groupType == GroupType::FriendList) {
        entries = {RoleMenu::PrivateChat, RoleMenu::Mail, RoleMenu::Details, RoleMenu::Block, Remove};
        // Without an alliance of his own the player has nothing to invite to.
        if (Session::EnterBattleData->gangId > 0) entries.push_back(RoleMenu::InviteToGang);
    }
    // The role and the group are captured as they are now, so the choice concerns the role that
    // was clicked even if the row has changed since.
    UIManager::Instance()->ShowCommonPopUpMenu(
        event.place, std::move(entries),
        [role = _resume, group = _groupType](int32_t, const std::string& entry) { Choose(entry, *role, group); });
    // Called through a copy, since SetData assigns _selectedCallback and would destroy the
    // function while it runs.
    const auto selected = _selectedCallback; // which gives the row new data
    selected(_resume->roleId);
}
