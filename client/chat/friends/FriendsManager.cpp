/*
 * Keeps the friend list and the black list from the lobby's last whole reply and applies the
 * single changes that come afterwards. Requests leave the lists as they are: a change is made when
 * OnLobbyFriendRes brings it, and both reply handlers end in TellChange. Whoever shows the lists
 * reads them anew on OnFriendsChange; a reference to a list may dangle once the next whole reply
 * has replaced _data.
 */
#include "client/chat/friends/FriendsManager.h"

#include "client/core/RoleManager.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/AfterLogin.h"
#include "client/ui/waiting/Ask.h"
#include "toolkit/design/Format.h"

#include <algorithm>

// Asks without any panel, so that checks such as IsInBlack have data before the friends panel has
// been opened.
static const AfterLogin friends([] { FriendsManager::Instance()->RequestFriendList(); });

Ref<FriendsManager> FriendsManager::Instance()
{
    static Ref<FriendsManager> instance;
    return GameUtils::AddRoleManager(instance);
}

void FriendsManager::OnCreate()
{
    // Both messages are listened for from the start, because a change can also come when another
    // role answers, long after the request.
    SocketWorker::AddProtListener<LobbyFriendListRes>(this, &FriendsManager::OnLobbyFriendListRes);
    SocketWorker::AddProtListener<LobbyFriendRes>(this, &FriendsManager::OnLobbyFriendRes);
}

// --- Who is where

const FriendsManager::List& FriendsManager::Players(GroupType group) const
{
    return group == GroupType::FriendList ? FriendList() : BlackList();
}

static bool Holds(const FriendsManager::List& list, int64_t roleId)
{
    return std::ranges::any_of(list, [&](const auto& player) { return player->roleId == roleId; });
}

static bool Holds(const FriendsManager::List& list, const std::string& name)
{
    return std::ranges::any_of(list, [&](const auto& player) { return player->_name == name; });
}

bool FriendsManager::IsInFriendList(int64_t playerId) const
{
    return Holds(FriendList(), playerId);
}

bool FriendsManager::IsInFriendList(const std::string& playerName) const
{
    return Holds(FriendList(), playerName);
}

bool FriendsManager::IsInBlack(int64_t playerId) const
{
    return Holds(BlackList(), playerId);
}

bool FriendsManager::IsInBlack(const std::string& playerName) const
{
    return Holds(BlackList(), playerName);
}

int32_t FriendsManager::GetOnlineCount() const
{
    return static_cast<int32_t>(std::ranges::count_if(FriendList(), [](const auto& player) { return player->online; }));
}

// --- What the player asks for

void FriendsManager::RequestFriendList()
{
    AskQuietly<LobbyFriendListReq, LobbyFriendListRes>(this);
}

void FriendsManager::RequestAddFriend(const std::string& targetName)
{
    LobbyRequest<LobbyAddFriendByPushReq>({._targetRoleName = targetName});
}

void FriendsManager::ResponseAddFriend(int64_t msgId, bool agree)
{
    LobbyRequest<LobbyHandleAddFriendReq>({.agree = agree, .id = msgId});
}

// What changes comes to OnLobbyFriendRes, asked for or not.
void FriendsManager::RequestAddBlack(const std::string& targetName)
{
    Ask<LobbyAddBlackReq, LobbyFriendRes>(this, {._targetName = targetName}, [](const auto&) {});
}

void FriendsManager::RequestRemovePlayer(int64_t targetId)
{
    Ask<LobbyRemoveFriendReq, LobbyFriendRes>(this, {.targetId = targetId}, [](const auto&) {});
}

// --- What the lobby tells

void FriendsManager::OnLobbyFriendListRes(const Shared<LobbyFriendListRes::Data>& reply)
{
    // Later single changes are made inside this same object, until the next whole reply takes its
    // place.
    _data = reply;
    TellChange();
}

void FriendsManager::OnLobbyFriendRes(const LobbyFriendRes::Data& reply)
{
    // A refused change leaves the lists alone and raises no signal.
    if (reply.retCode != 0) return;
    for (const auto& [roleId, player] : reply.friendResume) {
        switch (reply.flag) {
        case LobbyFriendRes::AddFriend:
            // Taken off the other list first, so that a role stands in one of the two lists at a
            // time.
            RemovePlayer(player->roleId, _data->blackList);
            AddPlayer(player, _data->friendsList);
            break;
        case LobbyFriendRes::AddBlack:
            RemovePlayer(player->roleId, _data->friendsList);
            AddPlayer(player, _data->blackList);
            UIManager::Instance()->ShowErrorMessage(
                ui::Format(Localization::Get("Friends_Msg_AddBlack"), {player->name()}));
            break;
        case LobbyFriendRes::Remove:
            // The reply doesn't say which list is meant; erasing a role that isn't there does
            // nothing.
            RemovePlayer(player->roleId, _data->friendsList);
            RemovePlayer(player->roleId, _data->blackList);
        }
    }
    TellChange();
}

void FriendsManager::AddPlayer(const Shared<LobbyFriendResume>& player, List& list)
{
    // A role whose online state is unchanged keeps its place and just gets the new data. Otherwise
    // it moves: a friend at place 3 who comes online is removed and inserted at 0, one who goes
    // offline lands at the end.
    const auto held = std::ranges::find(list, player->roleId, &LobbyFriendResume::roleId);
    if (held != list.end() && (*held)->online == player->online) {
        *held = player;
        return;
    }
    RemovePlayer(player->roleId, list);
    list.insert(player->online ? list.begin() : list.end(), player);
}

void FriendsManager::RemovePlayer(int64_t roleId, List& list)
{
    std::erase_if(list, [&](const auto& player) { return player->roleId == roleId; });
}

void FriendsManager::TellChange()
{
    const int32_t online = GetOnlineCount();
    // A change in the black list or of an offline friend leaves the count as it was, and then just
    // OnFriendsChange is raised. The new count is stored before the signal, so a listener that
    // causes another change is compared with the right number.
    if (online != _onlineCount) {
        _onlineCount = online;
        OnFriendsOnlineCountChange.Raise(online);
    }
    OnFriendsChange.Raise();
}
