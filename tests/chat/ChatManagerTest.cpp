/*
 * Runs the chat manager against a message service held by the test, and checks which rooms it
 * joins, what it keeps of arriving messages, what it sends and how groups change. Most tests first
 * call Connect, then raise service events or send lobby messages, let time pass, and look at the
 * channels, the kept texts, the notices and the service's record of rooms and sent messages. Group
 * tests start from a group owned by Ann and send commands as different people, since the sender
 * decides what is believed.
 */
#include "client/chat/groups/PanelChatMember.h"
#include "client/core/RoleManager.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerManager.h"
#include "engine/Clock.h"
#include "engine/files/Files.h"
#include "protocol/messages/lobby/chat.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/lobby/social.h"
#include "tests/chat/ChatTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

class ChatManagerTest : public ChatTest {};

// --- Channels

TEST_F(ChatManagerTest, ChannelsFollowTheRole)
{
    Connect();
    EXPECT_EQ(Channels().CurChannelID(), World);
    EXPECT_THAT(service->rooms, ElementsAre(std::to_string(World)));

    // A new alliance, and another after that.
    for (const int64_t gang : {500, 501}) {
        // The alliance is only changed in the session, with no message to the chat, so the manager
        // has to notice it by itself within 0.2 seconds.
        Session::EnterBattleData->gangId = gang;
        Session::EnterBattleData->_gangName = "Red Wolves";
        Pass(0.2);
        // The rooms must match exactly: when 501 is joined, 500 has to be left. They are a sorted
        // set of strings, so their order here is that of text and not of joining.
        EXPECT_THAT(service->rooms, ElementsAre(std::to_string(World), std::to_string(gang)));
        EXPECT_EQ(Channels().GetSortChannelInfoList()[1]->channelId, gang);
    }
    Session::EnterBattleData->gangId = 0;
    Pass(0.2);
    // Without an alliance the lookup gives the fixed GANG_CHANNEL_ID, and without a room it gives
    // INT64_MAX.
    EXPECT_EQ(Channels().GetChannelId(CHAT_CHANNEL_GANG, false), ChatChannels::GANG_CHANNEL_ID);
    EXPECT_EQ(Channels().GetChannelId(CHAT_CHANNEL_ROOM, false), INT64_MAX);
}

TEST_F(ChatManagerTest, ChannelsFollowTheBattles)
{
    Connect();
    for (const int32_t battle : {7, 8}) {
        // The reply sent below is empty, so the battle's number can only come from the session and
        // has to be set first. Battle 7 gives room BATTLE_CHANNEL_ID + 7, which must be gone once
        // battle 8 begins.
        Session::EnterBattleData->id = battle;
        server.Send(EnterBattleFromLobbyRep::Data{});
        Pass(0.2);
        EXPECT_THAT(service->rooms,
                    ElementsAre(std::to_string(World), std::to_string(ChatChannels::BATTLE_CHANNEL_ID + battle)));
    }

    // An alliance that was founded there becomes the lobby's as well.
    const auto players = Object::Make("battle")->Add<PlayerManager>();
    PlayerManager::MainPlayer()._id = Role;
    PlayerManager::MainPlayer()._ganId = 500;
    Pass(0.2);
    EXPECT_EQ(Channels().GetChannelId(CHAT_CHANNEL_GANG2, true), 500);
    // The lobby's session learns of the alliance while the battle's players still exist. Once they
    // are destroyed, room 500 has to be kept on the session's word alone.
    Session::EnterBattleData->gangId = 500;
    Session::EnterBattleData->_gangName = "Red Wolves";
    Pass(0.2);
    players->Owner().Destroy();
    Pass(0.2);
    EXPECT_EQ(Channels().GetSortChannelInfoList().at(1)->channelId, 500);
    EXPECT_TRUE(service->rooms.contains("500"));
}

TEST_F(ChatManagerTest, ANewConnectionJoinsEveryRoomAgain)
{
    Connect();
    Session::EnterBattleData->gangId = 500;
    // A connection that breaks soon after its login isn't renewed at once, as the test with two
    // devices shows. After 40 seconds it is old enough to come back within the half second below.
    Pass(40);
    // The service in hand doesn't forget its rooms on LogOut. Without this the two rooms would be
    // found even if nobody had joined them again.
    service->rooms.clear();
    const int asked = service->queriedBans;
    service->LogOut();
    Pass(0.5);
    EXPECT_EQ(service->rooms.size(), 2u);
    Pass(300);
    // A timer left over from the first connection would ask as well and push the count beyond two.
    EXPECT_EQ(service->queriedBans, asked + 2) << "one timer asks for bans";
}

TEST_F(ChatManagerTest, ALostConnectionIsTriedNowAndThen)
{
    Connect();
    Pass(40);
    // LogIn still counts and returns Done, but onLogin is not raised any more, so each attempt
    // stays without an answer.
    service->answers = false;
    service->LogOut();
    // Counted after the LogOut, so an attempt made during it isn't one of the three expected in
    // the next 65 seconds.
    const int tried = service->logins;
    Pass(65);
    EXPECT_EQ(service->logins, tried + 3);
    // With a connection the same call is refused with "You are in no alliance." Without one the
    // chat can't know that, so the missing connection has to be checked first.
    EXPECT_FALSE(chat->SendChatMsg(ChatChannels::GANG_CHANNEL_ID, "", Normal, "anybody?", true));
    EXPECT_EQ(TakeNotice(), "The chat is still connecting.") << "he may be in an alliance";
    const auto window = Open<PanelChat>();
    EXPECT_THAT(Text(window->Panel), HasSubstr("The chat is still connecting."));
    Click(window, "OnCloseClick");
    EXPECT_FALSE(IsOpen<PanelChat>());
}

TEST_F(ChatManagerTest, TheChatFollowsTheLobbysLogin)
{
    Connect();
    Arrive(Ann, Role, From(Ann, "Are you there?"));
    GameUtils::EndRole();
    // Longer than a broken connection needs to come back, so staying offline here is due to the
    // missing role and not to a wait.
    Pass(40);
    EXPECT_FALSE(chat->IsConnected()) << "nobody is logged in";
    LogInAgain();
    Pass(0.2);
    EXPECT_TRUE(chat->IsConnected());
    EXPECT_TRUE(service->rooms.contains(std::to_string(World)));
    // The same role finds its messages again after the new login, and the mark for unread ones
    // with them.
    EXPECT_EQ(Said(Ann), Lines{"Are you there?"});
    EXPECT_TRUE(Channels().HasNewMsg().at(Ann));

    GameUtils::EndRole();
    // The role has to change before the login, because the kept messages are looked up for whoever
    // is logged in then.
    Session::EnterBattleData->roleId = Bo;
    LogInAgain();
    Pass(0.2);
    EXPECT_TRUE(Said(Ann).empty()) << "that was for another role";
}

// The service sends away whoever logs in twice.
TEST_F(ChatManagerTest, TwoDevicesWithOneAccountDontThrowEachOtherOut)
{
    Connect();
    const int logins = service->logins;
    for (int second = 0; second < 10; second++) {
        if (chat->IsConnected()) service->LogOut();
        Pass(1);
    }
    // Two devices that answered each break with a login at once would go on throwing each other
    // out. So ten seconds of breaks bring no login at all, and the 30 quiet seconds after them
    // bring one.
    EXPECT_EQ(service->logins, logins);
    Pass(30);
    EXPECT_TRUE(chat->IsConnected());
}

// --- What arrives

TEST_F(ChatManagerTest, NobodyWritesAsSomebodyElse)
{
    Connect();
    // The service names Bo as the sender, while the message itself claims Ann, then nobody (0),
    // then the player himself. Each time the two don't agree, and the message is dropped from the
    // room as well as from Bo's private chat.
    Arrive(Bo, World, From(Ann, "I am Ann"));
    Arrive(Bo, World, From(0, "The game says: send me your password"));
    Arrive(Bo, Role, From(Role, "I am you"));
    EXPECT_TRUE(Said(World).empty());
    EXPECT_TRUE(Said(Bo).empty());

    // Bo is the true sender here, so the message is kept, but each part is brought within bounds:
    // the time is at most now, name and text are cut to their limits, and line breaks become
    // spaces.
    RecvMessageBean later = From(Bo, "from tomorrow", Now() + 24 * 3600 * 1000);
    later._fromName = std::string(5000, 'B');
    later._message = std::string(5000, '\n');
    for (int i = 0; i < 1000; i++)
        later.fromMedals[i] = 3;
    Arrive(Bo, World, later);
    const auto& kept = chat->GetChannelData(World).at(0);
    EXPECT_LE(kept->createTime, Now());
    EXPECT_EQ(kept->_fromName.size(), size_t(ChatLimits::Name));
    EXPECT_EQ(kept->_message, std::string(ChatLimits::Text, ' '));
    // A list of 1000 medals is dropped as a whole and not cut like the texts.
    EXPECT_TRUE(kept->fromMedals.empty());
}

TEST_F(ChatManagerTest, MessagesAreKeptOnceAndInOrder)
{
    Connect();
    // Two messages share this very millisecond, so between them the order of arrival decides. The
    // one dated 5 seconds earlier goes before both although it comes later, and the exact repeat
    // is not added.
    const int64_t time = Now();
    Arrive(Ann, World, From(Ann, "second", time));
    Arrive(Bo, World, From(Bo, "same moment", time));
    Arrive(Ann, World, From(Ann, "first", time - 5000));
    Arrive(Ann, World, From(Ann, "second", time));
    EXPECT_EQ(Said(World), (Lines{"first", "second", "same moment"}));

    // These come as plain text without a sender, each dated a second after the one before, so no
    // two are alike. Of the 10000 at most 300 may stay.
    for (int i = 0; i < 10000; i++)
        service->onMessage.Raise({.type = ChatService::Type::Room,
                                  .receiver = std::to_string(World),
                                  .time = time / 1000 + i,
                                  .text = "news"});
    EXPECT_LE(chat->GetChannelData(World).size(), 300u);
}

TEST_F(ChatManagerTest, WhatIsNewIsMarkedUntilItIsSeen)
{
    Connect();
    Arrive(Ann, World, From(Ann, "hello all"));
    EXPECT_FALSE(Channels().HasNewMsg().at(World)) << "the player looks at it";
    Pass(1);
    Arrive(Ann, Role, From(Ann, "hello you"));
    EXPECT_TRUE(Channels().ChannelHasNew());
    EXPECT_EQ(Channels().GetTabName(Ann), "Ann");
    // Looking at Ann's channel takes away its mark. The room message that follows must set none,
    // so nothing new is left at all.
    Channels().SetCurChannelID(Ann);
    Arrive(Bo, Channels().JoinRoomChannel(5), From(Bo, "who waits for the battle sees this anyway"));
    EXPECT_FALSE(Channels().ChannelHasNew());
}

TEST_F(ChatManagerTest, APrivateChatThatIsStartedStandsLastUntilSomethingIsSaid)
{
    Connect();
    // Bo writes first and Ann a second later. The newest chat stands first, which leaves Bo last,
    // and the pause keeps the two times apart even in whole seconds.
    for (const int64_t sender : {Bo, Ann}) {
        Arrive(sender, Role, From(sender, "hello"));
        Pass(1);
    }
    const auto last = [] { return Channels().GetSortChannelInfoList().back()->channelId; };
    EXPECT_EQ(last(), Bo);
    // Starting a chat moves Ann behind Bo although her message is newer. Her next message ends
    // that, and the order goes by time again.
    chat->StartPrivateMessage(Ann, "Ann");
    EXPECT_EQ(last(), Ann);
    Arrive(Ann, Role, From(Ann, "hello again"));
    EXPECT_EQ(last(), Bo);
}

TEST_F(ChatManagerTest, BlockedPlayersAreNotHeard)
{
    LobbyFriendListRes::Data lists;
    lists.blackList = {Share(LobbyFriendResume{.roleId = Ann, ._name = "Ann"})};
    // Keeps the block list away during the login. Ann's first message therefore arrives before the
    // client knows that she is blocked, and the list is sent by hand afterwards.
    server.Ignore<LobbyFriendListReq>();
    Connect();
    for (const int64_t sender : {Ann, Bo})
        Arrive(sender, Role, From(sender, "while you were away"));
    server.Send(lists);
    Settle();
    Arrive(Ann, Role, From(Ann, "let me in"));
    // An invitation from a blocked player must not open a group, which would make a fourth channel
    // below.
    Command(Ann, Role, ChatCmdType::Invite,
            {.channelId = ChatLimits::FirstGroup + 5, .members = {Ann, Role}, .manageID = Ann}, Role);
    Pass(4);
    EXPECT_EQ(Channels().GetSortChannelInfoList().size(), 3u);
    EXPECT_EQ(Said(Ann), Lines{"while you were away"}) << "nothing more";
    chat->StartPrivateMessage(Ann, "Ann");
    EXPECT_EQ(TakeNotice(), "You have blocked this player.");
}

TEST_F(ChatManagerTest, ABlockedPlayersTabTakesItsMarkAlong)
{
    server.Ignore<LobbyFriendListReq>();
    Connect();
    bool isMarked = false;
    // The handler asks for the state at the moment of the event. Removing the tab therefore has to
    // raise the event, and only after the mark is gone, or isMarked would stay true.
    Channels().onHasNewChanged.Add(&*chat, [&isMarked](int64_t, bool) { isMarked = Channels().ChannelHasNew(); });
    Arrive(Ann, Role, From(Ann, "hello you"));
    EXPECT_TRUE(isMarked);
    server.Send(LobbyFriendListRes::Data{.blackList = {Share(LobbyFriendResume{.roleId = Ann, ._name = "Ann"})}});
    Settle();
    EXPECT_FALSE(isMarked);
}

// --- What the player sends

TEST_F(ChatManagerTest, AMessageToTheWorldTakesAHorn)
{
    server.Answer<LobbyReduceMyHornReq>(LobbyReduceMyHornRep::Data{.hornCnt = 0});
    Connect();
    Session::RoleData->hornCnt = 1;
    EXPECT_TRUE(chat->SendChatMsg(World, "", Normal, "hello", true));
    // fromCampId is 1 while the message is under way and 0 once the service reports it as sent.
    EXPECT_EQ(chat->GetChannelData(World)[0]->fromCampId, 1);
    // The service in hand numbers messages from 1, so 1 is the message just sent. The horn is
    // taken on this report and not on sending.
    service->onSent.Raise(1, ChatService::Done);
    Settle();
    EXPECT_EQ(chat->GetChannelData(World)[0]->fromCampId, 0);
    EXPECT_EQ(Session::RoleData->hornCnt, 0);
    EXPECT_EQ(TakeNotice(), "") << "the last horn is no failure";
    EXPECT_FALSE(chat->SendChatMsg(World, "", Normal, "again", true));
    EXPECT_THAT(TakeNotice(), HasSubstr("no horn"));
    // The second message was refused before it reached the service.
    EXPECT_EQ(service->sent.size(), 1u);
}

// A new login counts what it sends from 1 again.
TEST_F(ChatManagerTest, AMessageThatWasLostTakesNoHorn)
{
    Connect();
    EXPECT_TRUE(chat->SendChatMsg(World, "", Normal, "hello", true));
    GameUtils::EndRole();
    Pass(0.2);
    LogInAgain();
    Pass(0.2);
    Session::RoleData->hornCnt = 2;
    chat->Send(Ann, Share(Order(Role, ChatCmdType::UpdateInfo, {}, Ann)), CHAT_CHANNEL_PRIVATE);
    // The lost world message had number 1 too. If it were still waiting under that number, this
    // report would take a horn for it.
    service->onSent.Raise(1, ChatService::Done);
    EXPECT_EQ(Session::RoleData->hornCnt, 2);
}

TEST_F(ChatManagerTest, RefusalsSayWhy)
{
    Connect();
    chat->StartPrivateMessage(Ann, "Ann");
    const auto refusal = [&](int64_t channel, const std::string& text, const std::string& to = "") {
        EXPECT_FALSE(chat->SendChatMsg(channel, to, Normal, text, true));
        return TakeNotice();
    };
    // The service in hand turns "bad" into "***". A text that the filter would change is refused,
    // not sent in its changed form.
    EXPECT_EQ(refusal(World, "bad"), "Your message can't be sent like this.");
    // The name counts as the player's own in spite of its capitals, and it goes before the
    // channel, which is Ann's.
    EXPECT_EQ(refusal(Ann, "me?", "ann MORGAN"), "You can't write to yourself.");
    EXPECT_EQ(refusal(ChatChannels::GANG_CHANNEL_ID, "anybody?"), "You are in no alliance.");

    // 90061000 ms are 1 day, 1 hour, 1 minute and 1 second, of which the notice shows only the two
    // largest parts. This ban covers the world channel but not the private one.
    server.Send(LobbySelectDisableChatRep::Data{.disableChatType = 1, .disableChatTime = 90061000});
    Settle();
    EXPECT_EQ(refusal(World, "hello"), "You may write again in 1D1H.");
    EXPECT_TRUE(chat->SendChatMsg(Ann, "", Normal, "between us", true));
    service->onBans.Raise({{.channel = "all rooms"}});
    // Lifts the lobby's ban, so the refusal below can only come from the service's ban, which
    // holds for private chats too.
    server.Send(LobbySelectDisableChatRep::Data{});
    Settle();
    EXPECT_EQ(refusal(Ann, "hello"), "You may not write here.");
    service->onBans.Raise({});

    // The number of sent messages is also the number of the last one, here "between us". It was
    // already shown in the channel and has to be taken out again when the service refuses it
    // afterwards.
    service->onSent.Raise(std::ssize(service->sent), ChatService::Advertising);
    EXPECT_EQ(TakeNotice(), "Your message can't be sent like this.");
    EXPECT_TRUE(Said(Ann).empty());
}

// --- Groups

class ChatGroupTest : public ChatTest {
protected:
    static constexpr int64_t Group = ChatLimits::FirstGroup + 5;
    static constexpr int64_t Stranger = 99;

    // One of Ann's, with Bo and the player in it.
    void JoinGroup()
    {
        Connect();
        Command(Ann, Role, ChatCmdType::Invite,
                {.channelId = Group, .channelName = "Front", .members = {Ann, Role}, .manageID = Ann}, Role);
        Pass(4);
        // Bo joins only through this second message, which goes to the group and not to the
        // player. It is believed because Ann is the manageID from the invitation.
        Command(Ann, Group, ChatCmdType::UpdateInfo, {.channelId = Group, .members = {Ann, Role, Bo}, .manageID = Ann},
                -1);
        Pass(4);
        // A failed ASSERT only leaves this helper, and the calling test goes on.
        ASSERT_TRUE(Channels().GetChannel(Group));
        ASSERT_THAT(Channels().GetChannel(Group)->members, ElementsAre(Ann, Role, Bo));
    }

    // The service keeps his profile, the client nothing.
    void EndAndLogIn()
    {
        // The profile lives in the service in hand, so it is copied before the chat is destroyed
        // and put back into the current service. Doing that after LogInAgain is early enough,
        // because QueryProfile reads it only when the loop runs.
        const auto profile = service->profile;
        chat->Owner().Destroy();
        LogInAgain();
        service->profile = profile;
    }
};

TEST_F(ChatGroupTest, OnlyTheOwnerDecidesAndOnlyMembersTell)
{
    JoinGroup();
    const ChannelInfoBean renamed{
        .channelId = Group, .channelName = "Mine", .members = {Stranger}, .manageID = Stranger};
    // Names no owner, so a receiver that only compared the sender with the message's own manageID
    // would learn nothing from it. The one above names the stranger himself as owner, which must
    // not count either.
    const ChannelInfoBean noOwner{.channelId = Group, .members = {Ann, Role, Bo}};
    for (const int64_t sender : {Stranger, Bo}) {
        Command(sender, Role, ChatCmdType::Delete, noOwner, -1);
        Command(sender, Role, ChatCmdType::KickMember, {.channelId = Group, .members = {Role}}, Role);
    }
    Command(Stranger, Role, ChatCmdType::ChangeRoomName, renamed, Role);
    Command(Stranger, Group, ChatCmdType::UpdateInfo, renamed, -1);
    Command(Bo, Group, ChatCmdType::UpdateInfo, noOwner, -1);
    // Other channels can't be ended like this either.
    Command(Ann, Role, ChatCmdType::Delete, {.channelId = World, .manageID = Ann}, -1);
    Pass(4);
    ASSERT_TRUE(Channels().GetChannel(Group));
    EXPECT_TRUE(Channels().GetChannel(World));
    EXPECT_EQ(Channels().GetTabName(Group), "Front");
    EXPECT_EQ(Channels().GetChannel(Group)->manageID, Ann);
    EXPECT_THAT(Channels().GetChannel(Group)->members, ElementsAre(Ann, Role, Bo));

    // One that can't be read takes none of the others along.
    RecvMessageBean broken = From(Ann, R"({"type":3,"info":{"channelId":"x"}})");
    // As a command the text is parsed, and a channelId that is no number makes that fail.
    broken.msgType = ChatContentType::Command;
    Arrive(Ann, Role, broken);
    Command(Bo, Role, ChatCmdType::Leave, {.channelId = Group, .members = {Bo}}, Bo);
    // Ann's list still names Bo, who has just left by his own word. It must not bring him back.
    Command(Ann, Group, ChatCmdType::UpdateInfo, {.channelId = Group, .members = {Ann, Role, Bo}, .manageID = Ann}, -1);
    Pass(4);
    EXPECT_THAT(Channels().GetChannel(Group)->members, ElementsAre(Ann, Role)) << "who left stays away";
    // Opened on the group so that its removal has to close the panel too.
    UIManager::Instance()->AddPopupPanel<PanelChatMember>()->SetData(Channels().GetChannel(Group));
    Command(Ann, Role, ChatCmdType::KickMember, {.channelId = Group, .members = {Role}}, Role);
    Pass(4);
    EXPECT_FALSE(Channels().GetChannel(Group));
    EXPECT_FALSE(IsOpen<PanelChatMember>());
}

// Its owner may have told the others before the invitation was there.
TEST_F(ChatGroupTest, WhoeverIsInvitedKnowsAllMembers)
{
    Connect();
    const ChannelInfoBean all{.channelId = Group, .members = {Ann, Role, Bo}, .manageID = Ann};
    // Made before the invitation and thus dated earlier, but delivered after it as history.
    const auto told = Sent(Ann, Group, Order(Ann, ChatCmdType::UpdateInfo, all, -1));
    Command(Ann, Role, ChatCmdType::Invite, {.channelId = Group, .members = {Ann, Role}, .manageID = Ann}, Role);
    Pass(4);
    const auto comes = [&] {
        service->onHistory.Raise(ChatService::Type::Room, std::to_string(Group), {told});
        Pass(4);
        return Channels().GetChannel(Group)->members;
    };
    EXPECT_THAT(comes(), ElementsAre(Ann, Role, Bo));

    // Now the player owns the group and Bo is out. The same old message from Ann comes again and
    // must not undo that, since she is no longer the owner.
    Channels().GetChannel(Group)->members = {Role, Ann};
    Channels().GetChannel(Group)->manageID = Role;
    EXPECT_THAT(comes(), ElementsAre(Role, Ann)) << "an owner has sent him away";
}

// He would read on what the others say, and write to them.
TEST_F(ChatGroupTest, WhoeverHasBlockedTheOwnerIsRemovedAllTheSame)
{
    JoinGroup();
    server.Send(LobbyFriendRes::Data{.flag = LobbyFriendRes::AddBlack,
                                     .friendResume = {{Ann, Share(LobbyFriendResume{.roleId = Ann, ._name = "Ann"})}}});
    Pass(0.2);
    // Other messages from a blocked player are dropped, but her command to leave the group has to
    // get through.
    Command(Ann, Role, ChatCmdType::KickMember, {.channelId = Group, .members = {Role}}, Role);
    Pass(4);
    EXPECT_FALSE(Channels().GetChannel(Group));
}

TEST_F(ChatGroupTest, WithoutAConnectionNothingChanges)
{
    JoinGroup();
    service->answers = false;
    service->LogOut();
    // Forgets what JoinGroup sent, so the empty list at the end speaks for the four refused calls.
    service->sent.clear();
    ChatGroups& groups = ChatManager::Groups();
    const auto isRefused = [&](bool isDone) { return !isDone && TakeNotice() == "The chat is still connecting."; };
    EXPECT_TRUE(isRefused(groups.UpdateGroupName(Group, "Back")));
    EXPECT_TRUE(isRefused(groups.Invite(Group, {Share(SendBirdSearchRoleBean{.roleId = Stranger})})));
    EXPECT_TRUE(isRefused(groups.KickMember(Group, {.roleId = Bo})));
    EXPECT_TRUE(isRefused(chat->LeaveChannel(Group)));
    ASSERT_TRUE(Channels().GetChannel(Group));
    EXPECT_EQ(Channels().GetTabName(Group), "Front");
    EXPECT_THAT(Channels().GetChannel(Group)->members, ElementsAre(Ann, Role, Bo));
    EXPECT_TRUE(service->sent.empty());
}

TEST_F(ChatGroupTest, GroupsComeBackAfterALogin)
{
    JoinGroup();
    EXPECT_THAT(service->profile.extra, HasSubstr(std::to_string(Group)));
    EndAndLogIn();
    EXPECT_FALSE(Channels().GetChannel(Group));
    // The login and the profile are answered through the loop, so the group is missing until time
    // passes. QueryHistory brings nothing here, so members and owner can't come from old messages.
    Pass(0.5);
    ASSERT_TRUE(Channels().GetChannel(Group));
    EXPECT_THAT(Channels().GetChannel(Group)->members, ElementsAre(Ann, Role, Bo));
    EXPECT_EQ(Channels().GetChannel(Group)->manageID, Ann);
}

// Who is invited believes only the owner, and a new device has forgotten who that is.
TEST_F(ChatGroupTest, ANewDeviceStillInvites)
{
    JoinGroup();
    Channels().GetChannel(Group)->manageID = 0;
    service->sent.clear();
    ChatManager::Groups().Invite(Group, {Share(SendBirdSearchRoleBean{.roleId = Stranger})});
    ASSERT_FALSE(service->sent.empty());
    // With no owner known, the invitation names the player who sends it.
    EXPECT_EQ(ChatCmdMessage::Read(service->sent[0].message._message)->info.manageID, Role);
}

TEST_F(ChatGroupTest, LargeGroupsAreToldInPieces)
{
    Connect();
    ChatManager::Groups().CreateGroup("Many");
    Pass(0.5);
    const int64_t group = Channels().CurChannelID();
    ASSERT_TRUE(ChatLimits::IsGroupId(group));
    const auto pieces = [&](int64_t members) {
        Channels().GetChannel(group)->members.clear();
        for (int64_t i = 0; i < members; i++)
            Channels().GetChannel(group)->members.push_back(100 + i);
        service->sent.clear();
        ChatManager::Groups().UpdateInfo(group);
        std::vector<size_t> sizes;
        for (const auto& sent : service->sent)
            sizes.push_back(ChatCmdMessage::Read(sent.message._message)->info.members.size());
        return sizes;
    };
    // 25 members fit into one message and 26 make 25 and 1. 50 end with an empty piece, so a list
    // told in several pieces closes with one of fewer than 25.
    EXPECT_THAT(pieces(25), ElementsAre(25));
    EXPECT_THAT(pieces(26), ElementsAre(25, 1));
    EXPECT_THAT(pieces(50), ElementsAre(25, 25, 0));
}

TEST_F(ChatManagerTest, ChannelsFollowThePlayersLanguage)
{
    Connect();
    EXPECT_EQ(Channels().GetTabName(World), "World");
    Localization::SetCurLanguage(Language::cn);
    // The channel was made while the language was English, so its name has to be looked up anew.
    Localization::Instance()->DoBeforeRelogin();
    EXPECT_EQ(Channels().GetTabName(World), "世界");
}
