#include "client/chat/friends/FriendsManager.h"
#include "tests/lobby/LobbyTest.h"

class FriendsTest : public LobbyTest {
protected:
    static Shared<LobbyFriendResume> Player(int64_t id, const std::string& name, bool online = true)
    {
        return Share(LobbyFriendResume{.roleId = id, ._name = name, ._head = "head_1", .online = online});
    }
    void Change(int32_t flag, std::vector<Shared<LobbyFriendResume>> players, int32_t code = 0)
    {
        LobbyFriendRes::Data change{.retCode = code, .flag = flag};
        for (const auto& player : players)
            change.friendResume.insert(player->roleId, player);
        server.Send(change);
        Settle();
    }
    static Lines Names(GroupType group)
    {
        Lines names;
        for (const auto& player : FriendsManager::Instance()->Players(group))
            names.push_back(player->name());
        return names;
    }
};

TEST_F(FriendsTest, TheListsFollowTheLobby)
{
    server.Answer<LobbyFriendListReq>(LobbyFriendListRes::Data{
        .friendsList = {Player(1, "Ann"), Player(2, "Bo", false)}, .blackList = {Player(3, "Cid", false)}});
    OpenLobby();
    int32_t online = -1;
    FriendsManager::Instance()->OnFriendsOnlineCountChange.Add(&FriendsManager::Instance()->Owner(), [&](int32_t count) { online = count; });
    EXPECT_EQ(Names(GroupType::FriendList), (Lines{"Ann", "Bo"}));

    // Who comes online is there once, and first.
    Change(LobbyFriendRes::AddFriend, {Player(2, "Bo"), Player(3, "Cid", false)});
    EXPECT_EQ(Names(GroupType::FriendList), (Lines{"Bo", "Ann", "Cid"}));
    EXPECT_EQ(Names(GroupType::BlackList), Lines{});
    EXPECT_EQ(online, 2);

    Change(LobbyFriendRes::AddBlack, {Player(1, "Ann")});
    EXPECT_EQ(Names(GroupType::FriendList), (Lines{"Bo", "Cid"}));
    EXPECT_TRUE(FriendsManager::Instance()->IsInBlack("Ann"));
    EXPECT_FALSE(FriendsManager::Instance()->IsInBlack("ann"));
    EXPECT_THAT(TakeNotice(), testing::HasSubstr("Ann"));

    Change(LobbyFriendRes::Remove, {Player(2, "Bo")}, 1203);
    EXPECT_TRUE(FriendsManager::Instance()->IsInFriendList(2)) << "refused";
    Change(LobbyFriendRes::Remove, {Player(2, "Bo"), Player(1, "Ann")});
    EXPECT_EQ(Names(GroupType::FriendList), Lines{"Cid"});
    EXPECT_FALSE(FriendsManager::Instance()->IsInBlack(1));
}
