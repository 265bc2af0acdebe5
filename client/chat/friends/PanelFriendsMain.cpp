#include "client/chat/friends/PanelFriendsMain.h"

#include "client/chat/friends/PanelAddFriend.h"
#include "client/chat/friends/PanelFriendsItem.h"
#include "client/chat/friends/RoleMenu.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/panels/UIManager.h"
#include "toolkit/design/Format.h"

PANEL(PanelFriendsMain, nodes(GFriendsBtn, GBlackListBtn, GFriendList, GBlackList),
      clicks(OnFriendsTitleClick, OnBlackListTitleClick, OnAddFriendsTitleClick, OnAddBlackTitleClick),
      controllers(State_Change, Friends_IsEmpty, Black_IsEmpty));

// What is known shows at once; the lobby is asked who is online now.
void PanelFriendsMain::OnEnable()
{
    FriendsManager::Instance()->OnFriendsChange.Add(this, &PanelFriendsMain::TryUpdateView);
    FriendsManager::Instance()->RequestFriendList();
    SkeinPanel::SetData();
}

void PanelFriendsMain::UpdateView()
{
    UpdateGroup(GroupType::FriendList);
    UpdateGroup(GroupType::BlackList);
}

void PanelFriendsMain::UpdateGroup(GroupType group)
{
    const auto manager = FriendsManager::Instance();
    const bool areFriends = group == GroupType::FriendList;
    const FriendsManager::List& players = manager->Players(group);
    if (areFriends)
        GFriendsBtn->SetText(ui::Format(
            "{0} [{1}/{2}]", {Localization::Get("FRIENDS_TITLE"), manager->GetOnlineCount(), players.size()}));
    else
        GBlackListBtn->SetText(ui::Format("{0} [{1}]", {Localization::Get("FRIENDS_BLACK_TITLE"), players.size()}));
    SetPage(areFriends ? "Friends_IsEmpty" : "Black_IsEmpty", players.empty() && manager->IsKnown());

    SetGListRows<PanelFriendsItem>(
        areFriends ? GFriendList : GBlackList, players.size(), [this, players, group](auto& item, int32_t index) {
            item.SetData(players[index], group, players[index]->roleId == _selected, [this](int64_t roleId) {
                _selected = roleId;
                TryUpdateView();
            });
        });
}

void PanelFriendsMain::AskForName(GroupType group)
{
    UIManager::Instance()->AddPopupPanel<PanelAddFriend>()->SetData(
        group, [panel = Ref(this)](const std::string& name, GroupType group) {
            if (panel) panel->RequestAddPlayer(name, group);
        });
}

void PanelFriendsMain::RequestAddPlayer(const std::string& playerName, GroupType group)
{
    if (group == GroupType::BlackList) return RoleMenu::Choose(RoleMenu::Block, {.name = playerName});
    RoleMenu::Choose(RoleMenu::AddFriend, {.name = playerName});
}
