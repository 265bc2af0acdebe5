#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/lobby/social.h"

#include <string>
#include <vector>

enum class GroupType { FriendList = 1, BlackList = 2 };

// The player's friends, and those whom the player doesn't want to hear. The lobby keeps both lists and tells each
// change.
class FriendsManager : public Component {
public:
    using List = std::vector<Shared<LobbyFriendResume>>;

    static Ref<FriendsManager> Instance();

    // As the lobby sent them; a new friend who is online comes first. Empty before the first reply.
    const List& FriendList() const { return _data->friendsList; }
    const List& BlackList() const { return _data->blackList; }
    const List& Players(GroupType group) const;
    // Names count letter by letter, as the lobby has them.
    bool IsInFriendList(int64_t playerId) const;
    bool IsInFriendList(const std::string& playerName) const;
    bool IsInBlack(int64_t playerId) const;
    bool IsInBlack(const std::string& playerName) const;
    int32_t GetOnlineCount() const;

    void RequestFriendList();
    // The other role is asked and answers with ResponseAddFriend.
    void RequestAddFriend(const std::string& targetName);
    static void ResponseAddFriend(int64_t msgId, bool agree);
    void RequestAddBlack(const std::string& targetName);
    // From either list.
    void RequestRemovePlayer(int64_t targetId);

    // The lists have changed.
    Signal<> OnFriendsChange;
    Signal<int32_t> OnFriendsOnlineCountChange;

protected:
    void OnCreate() override;

private:
    void OnLobbyFriendListRes(const Shared<LobbyFriendListRes::Data>& reply);
    void OnLobbyFriendRes(const LobbyFriendRes::Data& reply);
    void AddPlayer(const Shared<LobbyFriendResume>& player, List& list);
    void RemovePlayer(int64_t roleId, List& list);
    void TellChange();

    Shared<LobbyFriendListRes::Data> _data = Share(LobbyFriendListRes::Data{});
    int32_t _onlineCount = 0;
};
