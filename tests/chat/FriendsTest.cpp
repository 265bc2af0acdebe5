/*
 * Checks how the friend and block lists follow the lobby's messages, and how the friends panel
 * asks before it moves somebody between them. The lists come with the login, so the answer has to
 * be set before OpenLobby. Later changes are sent with Change, which wraps players into a lobby
 * message and lets it settle, and Names reads back the resulting order.
 */
#include "client/chat/friends/FriendsManager.h"
#include "client/chat/friends/PanelAddFriend.h"
#include "client/chat/friends/PanelFriendsMain.h"
#include "client/core/RoleManager.h"
#include "client/ui/boxes/PanelCommonMenuDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "tests/fixtures/InLobby.h"

class FriendsTest : public InLobby {
protected:
    static Shared<LobbyFriendResume> Player(int64_t id, const std::string& name, bool online = true)
    {
        return Share(LobbyFriendResume{.roleId = id, ._name = name, ._head = "head_1", .online = online});
    }
    // A code other than 0 makes the message a refusal, which must leave the lists alone.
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
    FriendsManager::Instance()->OnFriendsOnlineCountChange.Add(&FriendsManager::Instance()->Owner(),
                                                               [&](int32_t count) { online = count; });
    EXPECT_EQ(Names(GroupType::FriendList), (Lines{"Ann", "Bo"}));

    // Who comes online is there once, and first.
    Change(LobbyFriendRes::AddFriend, {Player(2, "Bo"), Player(3, "Cid", false)});
    // Bo was in the list as offline and is moved to the front, not added twice. Cid is offline and
    // goes to the end, and he leaves the block list because nobody stands in both.
    EXPECT_EQ(Names(GroupType::FriendList), (Lines{"Bo", "Ann", "Cid"}));
    EXPECT_EQ(Names(GroupType::BlackList), Lines{});
    // Ann and Bo. Cid is a friend now but offline.
    EXPECT_EQ(online, 2);

    Change(LobbyFriendRes::AddBlack, {Player(1, "Ann")});
    EXPECT_EQ(Names(GroupType::FriendList), (Lines{"Bo", "Cid"}));
    // Names are compared with their capitals, so "ann" is somebody else.
    EXPECT_TRUE(FriendsManager::Instance()->IsInBlack("Ann"));
    EXPECT_FALSE(FriendsManager::Instance()->IsInBlack("ann"));
    EXPECT_THAT(TakeNotice(), testing::HasSubstr("Ann"));

    Change(LobbyFriendRes::Remove, {Player(2, "Bo")}, 1203);
    EXPECT_TRUE(FriendsManager::Instance()->IsInFriendList(2)) << "refused";
    // One message takes Bo from the friends and Ann from the block list, so Remove has to look in
    // both.
    Change(LobbyFriendRes::Remove, {Player(2, "Bo"), Player(1, "Ann")});
    EXPECT_EQ(Names(GroupType::FriendList), Lines{"Cid"});
    EXPECT_FALSE(FriendsManager::Instance()->IsInBlack(1));
}

TEST_F(FriendsTest, AnotherRoleHasNoneOfThem)
{
    server.Answer<LobbyFriendListReq>(LobbyFriendListRes::Data{.blackList = {Player(3, "Cid")}});
    OpenLobby();
    EXPECT_TRUE(FriendsManager::Instance()->IsInBlack(3));
    GameUtils::EndRole();
    // The instance is fetched anew after the role has ended, and the block list must not reach the
    // next role.
    EXPECT_FALSE(FriendsManager::Instance()->IsInBlack(3));
}

TEST_F(FriendsTest, ThePanelAsksBeforeItTakesSomebodyFromOneListToTheOther)
{
    server.Answer<LobbyFriendListReq>(
        LobbyFriendListRes::Data{.friendsList = {Player(1, "Ann"), Player(2, "Cornelius van der Meer", false)},
                                 .blackList = {Player(3, "Cid", false)}});
    const auto lobby = OpenLobby();
    Click(lobby, "OnFriendsClick");
    const auto panel = Scene::Get<PanelFriendsMain>();
    EXPECT_EQ(Text(panel->GFriendsBtn), "Friends  [1/2]");
    EXPECT_EQ(Text(panel->GBlackListBtn), "Blocked  [1]");
    EXPECT_EQ(Texts(panel->GFriendList)[0], "Ann  Online");
    Picture("friends.png");

    ClickItem(panel->GFriendList, 0);
    Picture("friend_menu.png");
    ClickItem(Opened<PanelCommonMenuDialog>()->GItemList, 3);
    // The menu item only opens the question. The request goes out once it is agreed to.
    EXPECT_EQ(server.Count<LobbyAddBlackReq>(), 0);
    Agree();
    EXPECT_EQ(server.Last<LobbyAddBlackReq>()->targetName(), "Ann");
    const auto mark = [&] {
        return panel->GFriendList->GetChild(0).As<ui::Container>()->GetController("Selected_status")->GetSelectedPage();
    };
    // The page while Ann is selected. After closing and opening the panel, her item must show
    // another one, so the selection isn't kept.
    const std::string marked = mark();
    for (int i = 0; i < 2; i++)
        Click(lobby, "OnFriendsClick"); // closed, and opened again
    EXPECT_NE(mark(), marked);

    // Every request to add somebody is answered with 1401, which becomes the notice at the end.
    server.Answer<LobbyAddFriendByPushReq>(
        LobbyRequestRes::Data{.reqType = LobbyAddFriendByPushReq::PROTOCOL_TYPE, .ret = 1401});
    // Eve is on no list and is asked for at once. Cid is blocked, so a question comes first.
    for (const auto& [name, isAskedFirst] : {std::pair("Eve", false), {"Cid", true}}) {
        Click(panel, "OnAddFriendsTitleClick");
        Type(Opened<PanelAddFriend>()->GAddInput, name);
        Picture("friend_add.png");
        Click(Opened<PanelAddFriend>(), "OnAddFriendClick");
        EXPECT_EQ(IsOpen<PanelConsumeDialog>(), isAskedFirst);
    }
    // Still Eve's request: Cid's waits for an answer to the question, which isn't given here.
    EXPECT_EQ(server.Last<LobbyAddFriendByPushReq>()->targetRoleName(), "Eve");
    EXPECT_EQ(TakeNotice(), "There is nobody of that name.");
}
