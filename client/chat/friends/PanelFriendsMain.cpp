/*
 * Shows the friends and the black list from FriendsManager and lets the player add roles to
 * either. Opening the panel asks the lobby for the lists and listens for changes; UpdateView then
 * fills both groups anew. A name to add comes from PanelAddFriend through AskForName to
 * RequestAddPlayer, which may ask the player first. The rows report clicks back, and _selected
 * decides which one is marked.
 */
#include "client/chat/friends/PanelFriendsMain.h"

#include "client/chat/friends/PanelAddFriend.h"
#include "client/chat/friends/PanelFriendsItem.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/waiting/Ask.h"

#include <fmt/format.h>

PANEL(PanelFriendsMain, nodes(GFriendsBtn, GBlackListBtn, GFriendList, GBlackList),
      clicks(OnFriendsTitleClick, OnBlackListTitleClick, OnAddFriendsTitleClick, OnAddBlackTitleClick),
      controllers(State_Change, Friends_IsEmpty, Black_IsEmpty));

void PanelFriendsMain::OnEnable()
{
    // No role has the id 0 here, so the panel opens with no row marked.
    _selected = 0;
    FriendsManager::Instance()->OnFriendsChange.Add(this, &PanelFriendsMain::TryUpdateView);
    SetProtocol();
    SkeinPanel::SetData();
}

// The manager keeps the lists.
void PanelFriendsMain::SendProtocol()
{
    AskToShow<LobbyFriendListReq, LobbyFriendListRes>(this, {}, [this](const auto&) { UpdateAfterProtocol(); });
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
    // With 12 friends, 3 of them online, the button reads [3/12]; the black list shows just its
    // size.
    if (areFriends)
        GFriendsBtn->SetText(fmt::format("[{}/{}]", manager->GetOnlineCount(), players.size()));
    else
        GBlackListBtn->SetText(fmt::format("[{}]", players.size()));
    SetPage(areFriends ? "Friends_IsEmpty" : "Black_IsEmpty", players.empty());

    // The lambda captures a copy of the list, although players is a reference. A row filled later
    // thus still finds its index, even if the manager's list has become shorter.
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
    // The name may come when this panel is already gone, so the reference is tested before use.
    UIManager::Instance()->AddPopupPanel<PanelAddFriend>()->SetData(
        group, [panel = Ref(this)](const std::string& name, GroupType group) {
            if (panel) panel->RequestAddPlayer(name, group);
        });
}

void PanelFriendsMain::RequestAddPlayer(const std::string& playerName, GroupType group)
{
    const auto friends = FriendsManager::Instance();
    const bool isForFriends = group == GroupType::FriendList;
    // Captures by value, as it may run after this method has returned, when the player has
    // confirmed.
    const auto request = [friends, isForFriends, playerName] {
        isForFriends ? friends->RequestAddFriend(playerName) : friends->RequestAddBlack(playerName);
    };
    // Adding to one list takes the role off the other once the lobby agrees, so the player is
    // asked before that happens.
    const bool isInOther = isForFriends ? friends->IsInBlack(playerName) : friends->IsInFriendList(playerName);
    if (!isInOther) return request();
    const char* question = isForFriends ? "MsgBox_Friends_PlayerInBlackList" : "MsgBox_Friends_PlayerInFriendList";
    Confirm(this, "", Localization::Rich(question, {playerName}), request);
}
