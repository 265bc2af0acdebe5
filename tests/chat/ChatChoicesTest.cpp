/*
 * Drives two choosing panels against canned server answers: one for the chat frame, one for
 * picking a role. The answers have to be set before Connect and Open, because the panels fill
 * their lists from them. What was chosen is then checked where it ends up: in the last request,
 * the role data, the next chat message or the picker's callback.
 */
#include "client/chat/frames/PanelChangeChatFrame.h"
#include "client/chat/friends/PanelFriendsToSelectMain.h"
#include "client/ui/people/PanelGangFlag.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/social.h"
#include "tests/chat/ChatTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

class ChatChoicesTest : public ChatTest {};

TEST_F(ChatChoicesTest, AFrameIsChosen)
{
    LobbyChatFrameListRes::Data frames;
    // The first frame runs out 2 days and 1 hour after Morning, and its item shows that as "2D"
    // below. The others carry -1 for their time.
    frames.chatFrameList = {Share(ChatFrameBean{.chatFrameId = 2102, .time = Morning + 2 * 86400000 + 3600000}),
                            Share(ChatFrameBean{.chatFrameId = 2101, .time = -1}),
                            Share(ChatFrameBean{.chatFrameId = 4711, .time = -1})};
    server.Answer<LobbyChatFrameListReq>(frames);
    server.Answer<LobbySaveChatFrameReq>(LobbyRequestRes::Data{.reqType = LobbySaveChatFrameReq::PROTOCOL_TYPE});
    role.honorInfo.gangFlagBean = {._gangIcon = "gang_Badge_1008", .flagLevel = 10021};
    role._gangName = "Red Wolves";
    Connect();
    const auto page = Open<PanelChangeChatFrame>();
    page->SetData();
    Settle();
    const auto state = [&] { return page->Panel->GetController("BTN_State")->GetSelectedPage(); };
    ASSERT_EQ(page->GItemList->CountChildren(), 4);
    EXPECT_EQ(state(), "used");
    EXPECT_EQ(page->GCurUsedFrameName->GetText(), "Plain");
    EXPECT_THAT(page->GGangFlagLoader->Owner().GetBelow<PanelGangFlag>()->BgBadage->GetUrl(), HasSubstr("gold"));
    ClickItem(page->GItemList, 3);
    EXPECT_EQ(state(), "notOwned");
    // Item 2 is frame 2102, as the saved id shows. It has to be the last one clicked, since the
    // save sends whichever item is selected.
    ClickItem(page->GItemList, 2);
    EXPECT_EQ(state(), "owned");
    EXPECT_THAT(Texts(page->GItemList)[2], HasSubstr("2D"));
    Picture("chat_frames.png");

    Click(page, "OnSaveClick");
    EXPECT_EQ(server.Last<LobbySaveChatFrameReq>()->chatFrameId, 2102);
    EXPECT_EQ(state(), "used");
    EXPECT_EQ(Session::RoleData->chatMsgBgId, 2102);
    chat->SendChatMsg(World, "", Normal, "look", true);
    EXPECT_THAT(service->sent.back().message._fromHead, HasSubstr("#2102"));
}

TEST_F(ChatChoicesTest, ARoleIsPicked)
{
    LobbyFriendListRes::Data lists;
    // Bo's last login is given in milliseconds and Cy's in seconds. Both lie 7200 seconds back, so
    // both must read "2 h ago".
    lists.friendsList = {
        Share(LobbyFriendResume{.roleId = Ann, ._name = "Ann", ._gangName = "Red Wolves"}),
        Share(LobbyFriendResume{.roleId = Bo, ._name = "Bo", .lastLoginTime = Morning - 7200000, .online = false}),
        Share(LobbyFriendResume{.roleId = 13, ._name = "Cy", .lastLoginTime = Morning / 1000 - 7200, .online = false})};
    server.Answer<LobbyFriendListReq>(lists);
    LobbyGangMemberListRes::Data members;
    members.members = {Share(Contact{.roleId = 21, ._name = "Di", .online = false})};
    server.Answer<LobbyGangMemberListReq>(members);
    Connect();
    std::string picked;
    // The callback appends, so a second call for the same click would show up in the text.
    const auto picker = Open<PanelFriendsToSelectMain>(
        [&](const std::string& name, int64_t id) { picked += name + std::to_string(id); });
    EXPECT_THAT(Texts(picker->GFriendList), ElementsAre("Ann  Red Wolves", "Bo  2 h ago", "Cy  2 h ago"));
    EXPECT_EQ(picker->GFriendOnline->GetText(), "[1/3]");
    Picture("friend_picker.png");
    Click(picker, "OnBlackListTitleClick");
    ClickItem(picker->GGangList, 0);
    EXPECT_EQ(picked, "Di21");
    EXPECT_FALSE(IsOpen<PanelFriendsToSelectMain>());
}
