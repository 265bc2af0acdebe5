/*
 * Talks to the lobby and battle servers as a game client does and checks what replies, battle
 * lists, inboxes and logs show afterwards. A test first sets the scene with FindLobby, with Begin
 * and a named start, or with Fight, which also leads role 1 into a battle. The order of logins
 * matters, because the tests count on the first device becoming role 1 and D@2 role 2. A lobby
 * request carries the role that acts, whereas AskBattle speaks for whoever entered last, so tests
 * with several players enter again to change sides. Some states change with a poll or with the
 * passing of time, which the tests bring about themselves.
 */
#include "tests/standin/StandInTest.h"

#include "protocol/messages/client/change.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/lobby/battle_history.h"
#include "protocol/messages/lobby/gang.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "protocol/messages/lobby/gang_duty.h"
#include "protocol/messages/lobby/gang_join.h"
#include "protocol/messages/lobby/log.h"
#include "protocol/messages/lobby/officer.h"
#include "protocol/messages/lobby/push.h"
#include "protocol/messages/lobby/ranklist.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "protocol/messages/lobby/role_activity.h"
#include "protocol/messages/lobby/shop.h"
#include "protocol/messages/lobby/social.h"
#include "protocol/messages/lobby/social_mail.h"
#include "protocol/messages/lobby/tournament.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "protocol/messages/ls/bubble.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/gang.h"
#include "protocol/messages/ls/gang_goods.h"
#include "protocol/messages/ls/gang_member.h"
#include "protocol/messages/ls/mission.h"
#include "protocol/messages/ls/relation.h"
#include "protocol/messages/ls/role_officer.h"
#include "protocol/messages/ls/situation.h"
#include "standin/world/Refusals.h"

#include <nlohmann/json.hpp>

TEST_F(StandInTest, HandsOutWhatAClientLoads)
{
    FindLobby();
    const auto urls = AskLobby<DataURLReq, DataURLRep>({});
    // The reply names its folders relative to the prefix, so the slash between them is added here.
    // The assets base is joined without one and has to end in a slash itself.
    for (const std::string& file :
         {urls->_urlPrefix + "/" + urls->_dataFolder, urls->_urlPrefix + "/" + urls->_translateFolder,
          assets + "Android/Android", assets + "Android/Skein/PackageSize.txt"})
        EXPECT_NE(Load(Download::Get(file)), "") << file;
}

TEST_F(StandInTest, KeepsASessionUntilAnotherDeviceTakesOver)
{
    FindLobby();
    const std::string session = LogIn()->_sessionId;
    EXPECT_EQ(Poll(session), session);
    // The same device logs in again, which gives its role a new session. The id kept from the
    // first login must then be turned away at its next poll, which is how the older device learns
    // that it was replaced.
    EXPECT_NE(LogIn()->_sessionId, session);
    EXPECT_EQ(Poll(session), "sessionError");
}

TEST_F(StandInTest, PlayersMeetInTheAllianceThatTheyBeginWith)
{
    Begin("chief");
    const auto ann = LogIn(), bo = LogIn("D@2");
    EXPECT_EQ(ann->gem, 2000);
    EXPECT_EQ(ann->_gangName, "Red Wolves");
    EXPECT_EQ(bo->gangId, ann->gangId);
    // Two devices hold two sessions side by side. Were they equal, the second login would have
    // taken over the first instead of bringing in another player.
    EXPECT_NE(bo->_sessionId, ann->_sessionId);
}

TEST_F(StandInTest, AnInvitationWaitsForWhoeverHasAnAlliance)
{
    FindLobby();
    LogIn();
    // Gives the invitation or null. It asks the server anew at each call, because whether the
    // invitation is listed depends on what role 1 has done in between.
    const auto find = [this] {
        const auto messages = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
        const auto found = std::ranges::find(messages, standin::Inbox::GangRequest, &LobbyPushInfo::type);
        return found == messages.end() ? nullptr : *found;
    };
    const auto invitation = find();
    ASSERT_TRUE(invitation);
    // Uses the id from before the founding, since the invitation is not listed while role 1 has
    // his own alliance and find could not supply it then.
    const auto accept = [&] {
        return AskLobby<LobbyHandleGangInviteReq, LobbyRequestRes>({.roleId = 1, .id = invitation->id})->ret;
    };
    AskLobby<LobbyCreateGangReq, LobbyCreateGangRep>({.roleId = 1, ._name = "Otters"});
    EXPECT_FALSE(find()) << "there is nothing to accept";
    // The refused attempt itself brings the invitation back into the list, although he still has
    // his alliance. The order is therefore fixed: hidden after the founding, refused, shown again,
    // and accepted once he has quit.
    EXPECT_EQ(accept(), standin::LeaveAllianceFirst);
    EXPECT_TRUE(find()) << "he still wants it";
    AskLobby<LobbyQuitGangReq, LobbyQuitGangRep>({.roleId = 1});
    EXPECT_TRUE(find());
    EXPECT_EQ(accept(), 0);
    EXPECT_EQ((AskLobby<LobbySynRoleInfoReq, LobbySynRoleInfoRep>({.roleId = 1})->_gangName), "Iron Legion");
}

TEST_F(StandInTest, AnInvitationNamesAnAllianceWithQuotationMarks)
{
    const std::string name = "The \"Otters\"";
    FindLobby();
    LogIn();
    LogIn("D@2", "Bob");
    AskLobby<LobbyCreateGangReq, LobbyCreateGangRep>({.roleId = 1, ._name = name});
    AskLobby<LobbyGangInviteReq, LobbyRequestRes>({.roleId = 1, .targetRoleId = 2});
    std::vector<std::string> named;
    // The parameters of a message are JSON text, in which the quotation marks of a name have to be
    // escaped. Put in raw, the name would end its string right after "The " and the rest would no
    // longer parse.
    for (const auto& told : AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 2})->lobbyPushInfoList)
        if (told->type == standin::Inbox::GangRequest)
            named.push_back(nlohmann::json::parse(told->_paramObj, nullptr, false).value("toGangName", ""));
    // Looks for the name among the invitations instead of expecting it alone, because a new player
    // already has one from another alliance.
    EXPECT_THAT(named, testing::Contains(name));
}

TEST_F(StandInTest, TheNewestOfTheNewsStandsFirst)
{
    Begin("veteran");
    LogIn();
    const auto messages = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
    // Makes sure that there is something to sort, as a list of one message would pass the next
    // check in whatever order. Messages of the same time may follow each other there, since
    // greater is strict.
    EXPECT_GT(messages.size(), 3u);
    EXPECT_TRUE(std::ranges::is_sorted(messages, std::greater(), &LobbyPushInfo::time));
}

TEST_F(StandInTest, NewsStayNewForWhoeverReadsOfEnemies)
{
    Begin("chief");
    LogIn();
    // Asking is not free of effects: a listing normally counts as having read the news. The three
    // calls below are therefore three different moments and can't be merged or reordered.
    const auto isNew = [this] {
        return AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList.front()->isNew;
    };
    // The ranking excuses one listing from counting as read. The first listing after it leaves the
    // news new, the second reports it as new once more and uses that up, and the third finds it
    // old.
    AskLobby<LobbyEnemyRanklistReq, LobbyEnemyRanklistRep>({.roleId = 1}); // their page asks for both
    EXPECT_TRUE(isNew());
    EXPECT_TRUE(isNew()) << "he has seen none of it";
    EXPECT_FALSE(isNew());
}

TEST_F(StandInTest, WhoeverAppliesIsTakenInAlsoWhereNobodyPlaysTheChief)
{
    FindLobby();
    const std::string session = LogIn()->_sessionId;
    const auto found = AskLobby<LobbyGangRankReq, LobbyGangRankRep>({.roleId = 1, ._name = "River"})->gangRanks;
    // If the search by name finds nothing, at(0) throws and ends the test here, so the later
    // found[0] can rely on an entry.
    AskLobby<LobbyApplyJoinGangReq, LobbyApplyJoinGangRep>({.roleId = 1, .gangId = found.at(0)->gangId});
    const auto alliance = [this] { return AskLobby<LobbySynRoleInfoReq, LobbySynRoleInfoRep>({.roleId = 1})->gangId; };
    EXPECT_EQ(alliance(), 0) << "it waits for an answer";
    // The answer comes with the poll. Neither the application nor the query of the role has
    // brought it, as the check before shows.
    Poll(session);
    EXPECT_EQ(alliance(), found[0]->gangId);
}

TEST_F(StandInTest, AnAccountThatIsToBeClosedIsKeptByWhoeverLogsIn)
{
    FindLobby();
    LogIn();
    // The account is looked up by its user, not by its role, as a client does before it enters. A
    // type other than 0 says that the account is about to be closed.
    const auto isClosing = [this] { return AskLobby<LobbyGetRoleIdReq, LobbyGetRoleIdRep>({.userId = 1})->type != 0; };
    AskLobby<LobbyCancellationReq, LobbyCancellationRep>({.roleId = 1, .type = 0});
    EXPECT_FALSE(isClosing()) << "it was only the first of the questions";
    AskLobby<LobbyCancellationReq, LobbyCancellationRep>({.roleId = 1, .type = 1});
    EXPECT_TRUE(isClosing());
    // Logging in is what withdraws the request, with no message of its own for it. Looking the
    // account up, as isClosing does, must leave the request standing, or the check before this
    // line would already have ended it.
    LogIn();
    EXPECT_FALSE(isClosing());
}

TEST_F(StandInTest, RolesBecomeFriendsAndWriteToEachOther)
{
    FindLobby();
    // Makes an account, a role of the given name and a login by hand, because this test needs
    // names of its own and the ids that belong to them.
    const auto enter = [this](const std::string& name) {
        const int32_t user = AskLobby<AuthReq, AuthRep>({._xid = name})->userId;
        const int64_t role =
            AskLobby<LobbyCreateRoleReq, LobbyCreateRoleRep>({._roleName = name, .userId = user})->roleId;
        AskLobby<LobbyLoginReq, LobbyLoginRep>({.roleId = role});
        return role;
    };
    const int64_t ann = enter("Ann"), bo = enter("Bob");
    // Her own name is recognised in small letters too, so the comparison ignores capitals.
    // Otherwise "ann" would count as somebody else.
    EXPECT_EQ((AskLobby<LobbyAddFriendByPushReq, LobbyRequestRes>({.roleId = ann, ._targetRoleName = "ann"})->ret),
              standin::OwnName);
    AskLobby<LobbyAddFriendByPushReq, LobbyRequestRes>({.roleId = ann, ._targetRoleName = "Bob"});
    const auto inbox = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = bo})->lobbyPushInfoList;
    AskLobby<LobbyHandleAddFriendReq, LobbyRequestRes>({.roleId = bo, .id = inbox.front()->id});
    // The news of an accepted friendship bears the id of the new friend, not a running number,
    // which is why it is compared with bo.
    EXPECT_EQ((AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = ann})->lobbyPushInfoList.front()->id), bo)
        << "nobody has told her of her new friend";
    for (const auto& [role, other] : {std::pair(ann, "Bob"), {bo, "Ann"}}) {
        const auto friends = AskLobby<LobbyFriendListReq, LobbyFriendListRes>({.roleId = role})->friendsList;
        ASSERT_EQ(friends.size(), 1u);
        EXPECT_EQ(friends[0]->name(), other);
    }

    AskLobby<LobbySendPersionalMailReq, LobbySendPersionalMailRes>(
        {.roleId = ann, ._receiverName = "Bob", ._title = "Tonight", ._content = "At eight"});
    // The letter just sent is the last of the list, so back() finds it even if other mail lies
    // there already.
    const auto mails = AskLobby<LobbyMailListReq, LobbyMailListRes>({.roleId = bo})->mailList;
    const auto read = [&](const auto& mail) {
        return AskLobby<LobbyReadMailReq, LobbyReadMailRes>({.roleId = bo, .mailId = mail->id});
    };
    EXPECT_EQ(read(mails.back())->content(), "At eight");
    EXPECT_EQ(mails.back()->senderId, ann);
    // She is renamed after her letter was sent, so the letter still says "Ann" while the role is
    // called "Anna". The answer is addressed with the name from the letter and has to reach her
    // all the same.
    AskLobby<LobbySaveNameReq, LobbySaveNameRep>({.roleId = ann, ._name = "Anna"});
    EXPECT_EQ((AskLobby<LobbySendPersionalMailReq, LobbySendPersionalMailRes>(
                   {.roleId = bo, ._receiverName = mails.back()->_senderName, ._title = "Re: Tonight"})
                   ->retCode),
              0)
        << "her letter has her former name";

    const auto friends = [this](int64_t role) {
        return AskLobby<LobbyFriendListReq, LobbyFriendListRes>({.roleId = role})->friendsList.size();
    };
    // One side is enough to end a friendship. The sum below is 0 only if it has vanished from both
    // lists.
    AskLobby<LobbyRemoveFriendReq, LobbyFriendRes>({.roleId = ann, .targetId = bo});
    EXPECT_EQ(friends(ann) + friends(bo), 0u);
    // Neither request is answered by hand. The second one meets the first coming the other way,
    // and that counts as consent. Bob has to ask for "Anna" now, her current name.
    for (const auto& [role, other] : {std::pair(ann, "Bob"), {bo, "Anna"}})
        AskLobby<LobbyAddFriendByPushReq, LobbyRequestRes>({.roleId = role, ._targetRoleName = other});
    EXPECT_EQ(friends(ann), 1u) << "each has asked the other";
}

TEST_F(StandInTest, WhoeverIsBlockedCannotWriteOrAskForFriendship)
{
    FindLobby();
    const auto enter = [this](const std::string& name) {
        const int32_t user = AskLobby<AuthReq, AuthRep>({._xid = name})->userId;
        return AskLobby<LobbyCreateRoleReq, LobbyCreateRoleRep>({._roleName = name, .userId = user})->roleId;
    };
    const int64_t ann = enter("Ann"), bob = enter("Bob");
    const auto write = [&](int64_t from, const std::string& to) {
        return AskLobby<LobbySendPersionalMailReq, LobbySendPersionalMailRes>({.roleId = from, ._receiverName = to})
            ->retCode;
    };
    // One entry by Ann stops letters both ways, with a different reason for each: Bob is told that
    // she blocks him, and Ann that she herself does.
    AskLobby<LobbyAddBlackReq, LobbyFriendRes>({.roleId = ann, ._targetName = "Bob"});
    EXPECT_EQ(write(bob, "Ann"), standin::BlockedByThem);
    EXPECT_EQ(write(ann, "Bob"), standin::BlockedByYou);
    EXPECT_EQ((AskLobby<LobbyAddFriendByPushReq, LobbyRequestRes>({.roleId = bob, ._targetRoleName = "Ann"})->ret),
              standin::BlockedByThem);
    // The request that removes a friend also lifts a block, though the two have never been friends
    // here. Bob can write again straight away.
    AskLobby<LobbyRemoveFriendReq, LobbyFriendRes>({.roleId = ann, .targetId = bob});
    EXPECT_EQ(write(bob, "Ann"), 0);
}

TEST_F(StandInTest, WhoeverStandsInARankingCanBeAskedForHisFriendship)
{
    FindLobby();
    LogIn();
    // Gives the answer to the request. Where nobody plays the other role, the friendship is there
    // at once, so a second request for the same person is already answered with AreFriends.
    const auto ask = [&](const std::string& name) {
        return AskLobby<LobbyAddFriendByPushReq, LobbyRequestRes>({.roleId = 1, ._targetRoleName = name})->ret;
    };
    EXPECT_EQ(ask("Iris Holm"), 0);
    EXPECT_EQ(ask("newcomer 12"), 0);
    EXPECT_EQ(ask("bo"), 0) << "Bo";
    // Shows that "bo" and "Bo" are one person: the request in small letters has made the
    // friendship that this one runs into.
    EXPECT_EQ(ask("Bo"), standin::AreFriends);
    EXPECT_EQ(ask("Private Nobody"), standin::NobodyOfThatName);
    // Of the five requests three were accepted. The repeated one and the one for an unknown name
    // must leave nothing in the list.
    EXPECT_EQ((AskLobby<LobbyFriendListReq, LobbyFriendListRes>({.roleId = 1})->friendsList.size()), 3u)
        << "they agree, as nobody plays them";
}

TEST_F(StandInTest, ANumberOpensOnlyABattleOfOnesOwn)
{
    FindLobby();
    LogIn();
    LogIn("D@2");
    AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 1, .battlefieldPrototypeId = Ladder});
    const int32_t number = Battles()[0]->id;
    const auto enter = [this](int64_t role, int32_t id) {
        return AskLobby<EnterBattlecopyReq, EnterBattlecopyRep>({.roleId = role, .id = id});
    };
    EXPECT_EQ(enter(1, number)->battleId, Ladder);
    // Two refusals are told apart: a battle that exists but belongs to others, and a number that
    // was not given out. For the second, number + 1 has to stay free, so no further battle may be
    // started before that check.
    EXPECT_EQ(enter(2, number)->errCode, standin::OthersBattle);
    EXPECT_EQ(enter(2, number + 1)->errCode, standin::NoSuchBattle);
}

TEST_F(StandInTest, ARoomLeadsItsMembersIntoOneBattle)
{
    const int64_t room = OpenRoomForTwo();
    AskLobby<LobbyRoomChangeLeaderReq, LobbyRequestRes>({.roleId = 1, .roomId = room, .targetRoleId = 2});
    const auto shown = AskLobby<LobbyRoomInfoReq, LobbyRoomInfoRep>({.roleId = 2, .roomId = room});
    EXPECT_EQ(shown->members.size(), 2u);
    EXPECT_EQ(shown->leaderId, 2);
    // The number is taken once, before the battle has begun, and kept in the lambda. The same
    // number is refused now and accepted later, so beginning the battle must not give it another
    // one.
    const auto enter = [this, number = Battles(2)[0]->id] {
        return AskLobby<EnterBattlecopyReq, EnterBattlecopyRep>({.roleId = 2, .id = number})->errCode;
    };
    EXPECT_EQ(enter(), standin::NotNow) << "nobody has begun it";
    // Role 1 begins the battle although role 2 leads the room by now. A member may do so, not just
    // the leader.
    BeginBattle(1, room);
    EXPECT_EQ(enter(), 0);
    // A set, so that the same battle seen by both roles counts once. Two battles, one for each
    // member, would make it 2.
    std::set<int32_t> battles;
    for (const int64_t role : {1, 2})
        for (const auto& battle : Battles(role))
            if (battle->state == LobbyBattlecopyBean::Open) battles.insert(battle->id);
    EXPECT_EQ(battles.size(), 1u);
}

TEST_F(StandInTest, WhoeverWaitsInARoomIsCalledWhenItsBattleBegins)
{
    const int64_t room = OpenRoomForTwo();
    const std::string session = LogIn()->_sessionId;
    // Asks for the messages of the given role, which is enough to see a call, but the poll that
    // precedes each check of role 1 has to be his own, hence the kept session.
    const auto isCalled = [this](int64_t role) {
        const auto messages = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = role})->lobbyPushInfoList;
        return std::ranges::count(messages, standin::Inbox::CanEnterBattle, &LobbyPushInfo::type) > 0;
    };
    const auto begin = [&] { BeginBattle(2, room); };
    begin();
    Poll(session);
    EXPECT_FALSE(isCalled(1)) << "the room leads him there";
    // Right after the beginning the room itself leads its members, so a call would be one too
    // many. Once a minute has gone by and role 1 still isn't there, he is called. Polls stand on
    // both sides of the minute, so that the time is what makes the difference.
    PassAMinute();
    Poll(session);
    EXPECT_FALSE(isCalled(2)) << "he has begun it himself";
    EXPECT_TRUE(isCalled(1));
    Enter(*Battles(1)[0]);
    EXPECT_FALSE(isCalled(1));
    // A client that got no answer sends the same request again. The repetition must not count as a
    // new beginning, or role 1 would be called to a battle that he has already entered.
    begin(); // the answer was lost
    EXPECT_FALSE(isCalled(1));
}

TEST_F(StandInTest, WhoeverGoesElsewhereWhenTheBattleOfHisRoomBeginsIsCalledThere)
{
    const int64_t room = OpenRoomForTwo();
    const std::string session = LogIn()->_sessionId;
    // He queues for another battlefield than the room's. Queueing for the Ladder would take him
    // out of such a room, as a test further down shows, and then there would be nothing to call
    // him to.
    AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 1, .battlefieldPrototypeId = Isles});
    BeginBattle(2, room);
    Enter(*Battles()[0]);
    PassAMinute();
    Poll(session);
    const auto messages = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
    // Exactly one call is expected, so the check also catches a second message for the same
    // battle.
    EXPECT_EQ(std::ranges::count(messages, standin::Inbox::CanEnterBattle, &LobbyPushInfo::type), 1);
}

TEST_F(StandInTest, WhoeverComesBackFromTheBattleOfHisRoomIsNotCalledThere)
{
    // This start gives role 1 an alliance. Its member list is what tells below where its members
    // are.
    Begin("chief");
    const int64_t room = OpenRoomForTwo();
    const std::string session = LogIn()->_sessionId;
    BeginBattle(2, room);
    Enter(*Battles(1)[0]);
    network->DisconnectBattleField();
    // The servers notice a closed connection a little later. Without the wait the minute could
    // pass while he still counts as fighting, and the missing call would prove nothing about
    // somebody who has come back.
    ASSERT_TRUE(Wait([&] {
        const auto members = AskLobby<LobbySelfGangInfoReq, LobbySelfGangInfoRep>({.roleId = 1})->memberList;
        return std::ranges::count(members, 0, &LobbyGangMember::state) == std::ssize(members);
    })) << "he is in the lobby again";
    PassAMinute();
    Poll(session);
    const auto messages = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
    EXPECT_EQ(std::ranges::count(messages, standin::Inbox::CanEnterBattle, &LobbyPushInfo::type), 0);
}

TEST_F(StandInTest, WhoeverHasLeftARoomCantBeSentOutOfHisOwnBattle)
{
    const int64_t room = OpenRoomForTwo();
    // Sends role 2 out and tells whether he is left without a battle. The room's number stays the
    // same through the whole test, as in a leader's window that still shows an old list.
    const auto sendOut = [&] {
        AskLobby<LobbyKickRoomReq, LobbyRequestRes>({.roleId = 1, .roomId = room, .targetRoleId = 2});
        return Battles(2).empty();
    };
    EXPECT_TRUE(sendOut());
    // He now waits for a battle of his own on the same battlefield. The old list of the leader
    // must not reach it, because role 2 is no longer in that room.
    AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 2, .battlefieldPrototypeId = Ladder});
    EXPECT_FALSE(sendOut()) << "the leader's list was older";

    AskLobby<LobbyRoleCancelQueueReq, LobbyRequestRes>({.roleId = 2, .battlefieldPrototypeId = Ladder});
    // A join names the battlefield and no room; the lobby finds the one that is open. He must
    // cancel his own queue first, so that the entry looked at below is the room's.
    AskLobby<LobbyJoinRoomReq, LobbyJoinRoomRep>({.roleId = 2, .battlePrototypeId = Ladder});
    BeginBattle(2, room);
    EXPECT_FALSE(sendOut()) << "he has just begun it for both";
}

TEST_F(StandInTest, WhoeverOpensARoomIsNotLedIntoTheBattleOfThoseWhoHaveBegun)
{
    const int64_t begun = OpenRoomForTwo();
    BeginBattle(1, begun);
    LogIn("D@3");
    // The room still exists but its battle has begun, so joining is refused. The refusal must
    // leave no entry for role 3, since exactly one is expected after he opens a room himself.
    EXPECT_NE((AskLobby<LobbyJoinRoomReq, LobbyJoinRoomRep>({.roleId = 3, .battlePrototypeId = Ladder})->resultCode), 0)
        << "the list was older";
    AskLobby<LobbyCreateRoomReq, LobbyCreateRoomRep>({.roleId = 3, .roomType = 1, .battlePrototypeId = Ladder});
    ASSERT_EQ(Battles(3).size(), 1u);
    EXPECT_EQ(Battles(3)[0]->state, LobbyBattlecopyBean::InRoom) << "others can still come";
}

TEST_F(StandInTest, MembersOfARoomAreToldWhoLeadsAndWhoStartsAlone)
{
    const int64_t room = OpenRoomForTwo();
    const std::string session = LogIn()->_sessionId;
    // The flag is given out once: asking takes it back. After a single change the first request
    // says yes and the second no, so each expectation below uses up the news that came before it.
    const auto hasNews = [&] {
        return AskLobby<LobbySynPoolReq, LobbySynPoolRep>({.roleId = 1, ._sessionId = session})->isRefreshRoom > 0;
    };
    const auto makeLeader = [&](int64_t leader, int64_t next) {
        return AskLobby<LobbyRoomChangeLeaderReq, LobbyRequestRes>(
                   {.roleId = leader, .roomId = room, .targetRoleId = next})
            ->ret;
    };
    makeLeader(1, 2);
    EXPECT_TRUE(hasNews());
    EXPECT_FALSE(hasNews());
    makeLeader(2, 1);
    EXPECT_TRUE(hasNews()) << "his window asks for the members only then";
    // Queueing alone for the battlefield of the room means leaving the room. The leader's list
    // does not know that yet, so his wish to hand over the lead is refused, and he is told to load
    // the members again.
    AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 2, .battlefieldPrototypeId = Ladder});
    EXPECT_EQ(makeLeader(1, 2), standin::PlayerHasLeft) << "the list was older";
    EXPECT_TRUE(hasNews());
    EXPECT_EQ((AskLobby<LobbyRoomInfoReq, LobbyRoomInfoRep>({.roleId = 1, .roomId = room})->members.size()), 1u);
}

TEST_F(StandInTest, AnAllianceIsCalledAsLongAsItHasCoins)
{
    constexpr int32_t Coins = 20000, Price = 1000;
    Begin("chief");
    LogIn();
    const auto leave = [this](int64_t room) {
        AskLobby<LobbyLeaveRoomReq, LobbyRequestRes>({.roleId = 1, .roomId = room});
    };
    // Leaving here must cost nothing, and the loop depends on it. 20000 coins at 1000 a call last
    // for exactly 20 calls, so if this one had been paid for, the twentieth turn would fail.
    leave(CallToWar()->roomId); // before the battle has begun that takes nothing
    for (int32_t left = Coins; left > 0; left -= Price) {
        const auto room = CallToWar();
        EXPECT_EQ(room->retCode, 0);
        // Beginning the battle is what makes the price final. Each turn then leaves the room, so
        // that the next call opens a new one instead of returning to the old.
        BeginBattle(1, room->roomId);
        leave(room->roomId);
    }
    EXPECT_EQ(CallToWar()->retCode, standin::LackCoins);
}

TEST_F(StandInTest, TheLeadingAllianceEndsTheBattleAndItsVictoryCountsEverywhere)
{
    constexpr int32_t WinABattle = 110203, Conqueror = 4, Merits = 1122, ForAVictory = 300;
    // In the orders of the day, the achievements, the profile and the merits.
    const auto victories = [&] {
        std::vector<int32_t> told;
        for (const auto& activity :
             AskLobby<LobbyRoleActivityListReq, LobbyRoleActivityListRep>({.roleId = 1})->activityList)
            for (const auto& [id, task] : activity->taskMap)
                if (id == WinABattle || (activity->activityId == Merits && told.size() < 2))
                    told.push_back(task->progress);
        told.push_back(
            AskLobby<LobbyAchievementCategorizedReq, LobbyAchievementCategorizedRep>({.roleId = 1, .category = 1})
                ->categorizedAchievements.at(Conqueror)
                ->progress);
        told.push_back(
            AskLobby<LobbyRoleInfoReq, LobbyRoleInfoRep>({.roleId = 1, .targetRoleId = 1})->dataStatistics.winCount);
        return told;
    };
    Begin("victor");
    LogIn();
    EXPECT_EQ(victories(), (std::vector{0, 0, 0, 0}));
    Enter(*Battles()[0]);
    // A vote needs a declaration first. Here it is refused, and the same vote further down
    // succeeds after DeclareWinReq.
    EXPECT_NE((AskBattle<DeclareWinVoteReq, DeclareWinVoteRep>({.voteType = 1})->retCode), 0) << "nothing is declared";
    EXPECT_EQ((AskBattle<DeclareWinReq, DeclareWinRep>({})->retCode), 0);
    const auto battles = [this] {
        return AskLobby<LobbyRoleInfoReq, LobbyRoleInfoRep>({.roleId = 1, .targetRoleId = 1})
            ->dataStatistics.joinBattleCount;
    };
    EXPECT_EQ(battles(), 0) << "none is lost that still runs";
    // One vote in favour is enough here, so the awaited answer is the close of the battle and not
    // a mere reply to the vote.
    EXPECT_EQ((AskBattle<DeclareWinVoteReq, NotifyBattlefieldClose>({.voteType = 1})->result), 1);
    EXPECT_EQ(Battles()[0]->state, LobbyBattlecopyBean::Ended);
    // The order follows the lambda: the daily task, the merits, the achievement and the victories
    // of the profile. The merits rise by 300 for one victory, the others by 1.
    EXPECT_EQ(victories(), (std::vector{1, ForAVictory, 1, 1}));
    EXPECT_EQ(battles(), 1);
    const auto alliance = AskLobby<LobbySelfGangInfoReq, LobbySelfGangInfoRep>({.roleId = 1});
    EXPECT_EQ(std::pair(alliance->enterBattleCount, alliance->championNum), std::pair(1, 1));
    const auto tournament = AskLobby<TournamentGangScoreRankInfoReq, TournamentGangScoreRankInfoRep>({.roleId = 1});
    EXPECT_EQ(tournament->myRank.championCount, 1);
    EXPECT_GT(tournament->myRank.totalCityCnt, 0);
    // The table is ordered by cups, and an alliance with a single one comes after those that have
    // more, so its own entry has to be the last.
    const auto& last = tournament->tournamentGangScoreRankInfoList.back();
    EXPECT_EQ(last->gangId, tournament->myRank.gangId) << "older ones have more cups";
    EXPECT_EQ((AskLobby<LobbyGangLogListReq, LobbyGangLogListRep>({.roleId = 1, .type = LobbyLog::eGang})->logs.size()),
              1u);
}

TEST_F(StandInTest, APlainMemberSpendsNoCoinsOfHisAllianceAndFollowsItsCall)
{
    constexpr int64_t Chief = 1, Member = 2;
    PassAMinute(); // a chief who was there at 0 counts as one whom nobody plays
    Begin("chief");
    LogIn();
    LogIn("D@2", "Bo");
    EXPECT_EQ(CallToWar(Member)->retCode, standin::NotAllowed);
    EXPECT_EQ(CallToWar(Chief)->retCode, 0);
    // The same request that was refused before now leads into the war his chief has called. It
    // opens nothing and spends nothing, so the right to spend coins is not needed.
    EXPECT_EQ(CallToWar(Member)->retCode, 0);
}

TEST_F(StandInTest, MembersComeIntoAWarThatRunsFromTheListOfTheirBattles)
{
    constexpr int64_t Chief = 1, Member = 2;
    // The minute goes by before Begin here as well, so that the chief counts as somebody who is
    // played.
    PassAMinute();
    Begin("chief");
    LogIn();
    LogIn("D@2", "Bo");
    const auto calls = [this](int64_t role) {
        auto messages = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = role})->lobbyPushInfoList;
        std::erase_if(messages, [](const auto& each) { return each->type != standin::Inbox::JoinChallengedBattle; });
        return messages.size();
    };
    const auto question = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = Chief})->lobbyPushInfoList.front();
    AskLobby<LobbyMeetbattleAcceptChallengeReq, LobbyRequestRes>({.roleId = Chief, .id = question->id});
    // The chief alone has accepted, yet both get the call, one message each.
    EXPECT_EQ(std::pair(calls(Chief), calls(Member)), std::pair(size_t{1}, size_t{1}));

    BeginBattle(Chief, CallToWar(Chief)->roomId);
    // The member has not followed the call, so the war reaches him through the list of the
    // alliance. The number from that list must open the battle directly, without a room, and
    // afterwards stand first among his own battles.
    const auto war = Wars(Member)[0];
    const auto way = AskLobby<EnterBattlecopyReq, EnterBattlecopyRep>({.roleId = Member, .id = war->battleInstanceId});
    EXPECT_EQ(way->battleId, AlliancesWar);
    EXPECT_EQ(Battles(Member)[0]->id, war->battleInstanceId);
}

TEST_F(StandInTest, AWarWhoseCallerHasLeftHisAllianceIsOpenToNobodyElse)
{
    constexpr int64_t Caller = 1, Stranger = 2;
    Begin("member");
    LogIn();
    LogIn("D@2", "Bo");
    const int64_t room = CallToWar(Caller)->roomId;
    EXPECT_EQ(BeginBattle(Caller, room), 0);
    // Both quit after the war has begun. It then belongs to no alliance of theirs, and what is
    // left to decide is who may still enter.
    for (const int64_t role : {Caller, Stranger})
        EXPECT_EQ((AskLobby<LobbyQuitGangReq, LobbyQuitGangRep>({.roleId = role})->retCode), 0);
    const int32_t war = Battles(Caller).back()->id;
    // The stranger is turned away on both ways in, by the number of the war and by its
    // battlefield. The caller still gets in with the same number, so the war itself goes on and
    // the refusals depend on who asks.
    EXPECT_NE((AskLobby<EnterBattlecopyReq, EnterBattlecopyRep>({.roleId = Stranger, .id = war})->errCode), 0);
    const auto join =
        AskLobby<LobbyJoinRoomReq, LobbyJoinRoomRep>({.roleId = Stranger, .battlePrototypeId = AlliancesWar});
    EXPECT_NE(join->resultCode, 0);
    EXPECT_EQ((AskLobby<EnterBattlecopyReq, EnterBattlecopyRep>({.roleId = Caller, .id = war})->errCode), 0);
}

TEST_F(StandInTest, AWarIsItsAlliancesAlsoWhenWhoeverHasCalledItHasLeft)
{
    constexpr int64_t Caller = 1, Member = 2;
    constexpr int32_t Coins = 20000;
    Begin("member");
    LogIn();
    const std::string session = LogIn("D@2", "Bo")->_sessionId;
    const auto quit = [this] { AskLobby<LobbyQuitGangReq, LobbyQuitGangRep>({.roleId = Caller}); };
    CallToWar(Caller);
    quit();
    // The caller sends nothing after quitting. It is the member's own request after which the
    // abandoned call is gone from the list.
    AskLobby<LobbySynPoolReq, LobbySynPoolRep>({.roleId = Member, ._sessionId = session});
    EXPECT_TRUE(Wars(Member).empty()) << "he waits no longer, though he is away";
    const auto own = AskLobby<LobbySelfGangInfoReq, LobbySelfGangInfoRep>({.roleId = Member});
    // A call whose battle never began leaves the coins as they were. The second part differs in
    // that the battle begins before the caller quits, and that war stays.
    EXPECT_EQ(own->money, Coins) << "nobody fights for them";

    AskLobby<LobbyApplyJoinGangReq, LobbyApplyJoinGangRep>({.roleId = Caller, .gangId = own->id});
    BeginBattle(Caller, CallToWar(Caller)->roomId);
    quit();
    // With an alliance of his own the caller must not take the war along: his new list is empty,
    // while the member of the old one still finds it and may enter.
    AskLobby<LobbyCreateGangReq, LobbyCreateGangRep>({.roleId = Caller, ._name = "Otters"});
    EXPECT_TRUE(Wars(Caller).empty());
    ASSERT_EQ(Wars(Member).size(), 1u);
    const int32_t war = Wars(Member)[0]->battleInstanceId;
    EXPECT_EQ((AskLobby<EnterBattlecopyReq, EnterBattlecopyRep>({.roleId = Member, .id = war})->errCode), 0);
}

TEST_F(StandInTest, WhoeverFollowsACallToAWarLeadsAllWhoWaitForIt)
{
    Begin("member");
    LogIn();
    LogIn("D@2", "Bo");
    const auto question = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList.front();
    AskLobby<LobbyMeetbattleAcceptChallengeReq, LobbyRequestRes>({.roleId = 1, .id = question->id});
    for (const int64_t role : {1, 2})
        CallToWar(role);
    const int32_t war = Battles(1)[0]->id;
    // Role 1 alone takes up the call. Role 2 does nothing further, yet his waiting entry turns
    // into an open battle, so neither of them is left behind in a room.
    AskLobby<LobbyHandleMeetBattleReq, LobbyHandleMeetBattleRep>({.roleId = 1, .instanceId = war, .join = true});
    EXPECT_EQ(Battles(2)[0]->state, LobbyBattlecopyBean::Open);
}

TEST_F(StandInTest, WhoeverHasLeftHisAllianceBeginsNoBattleForIt)
{
    Begin("member");
    const std::string session = LogIn()->_sessionId;
    const auto room = CallToWar();
    EXPECT_EQ(room->retCode, 0) << "nobody plays his chief, who would never call";
    Poll(session);
    constexpr int32_t OfWars = 3;
    const auto duties = AskLobby<LobbyGangPrivilegeReq, LobbyGangPrivilegeRep>({.roleId = 1})->jobPrivilege;
    // The member's right to call is shown as open, to match the call that has just succeeded. The
    // maps are read with at(), so a missing duty, group or right ends the test instead of being
    // created empty.
    EXPECT_TRUE(duties.at(GangDuty::Member)
                    ->groupPrivilege.at(OfWars)
                    ->usablePrivilege.at(standin::AllianceRecord::CallToBattle)
                    ->isOpen);
    EXPECT_EQ((AskLobby<LobbyQuitGangReq, LobbyQuitGangRep>({.roleId = 1})->retCode), 0);
    // Begins the room from before he quit. The same call is tried without an alliance and again
    // with a new one, because having some alliance must not be enough; it has to be the one that
    // called.
    const auto begin = [&] { return BeginBattle(1, room->roomId); };
    EXPECT_EQ(begin(), standin::CalledByOthers);
    EXPECT_EQ((AskLobby<LobbyCreateGangReq, LobbyCreateGangRep>({.roleId = 1, ._name = "Otters"})->retCode), 0);
    EXPECT_EQ(begin(), standin::CalledByOthers) << "another one has paid for it";
    const auto waits = [this] {
        return std::ranges::any_of(Battles(), [](const auto& battle) { return battle->battleId == AlliancesWar; });
    };
    EXPECT_TRUE(waits());
    // Quitting leaves the old entry in his list. This request clears it and tells the client to
    // load the list again, so waits gives true before it and false after it.
    const auto news = AskLobby<LobbySynPoolReq, LobbySynPoolRep>({.roleId = 1, ._sessionId = session});
    EXPECT_TRUE(news->isRefreshRoleActiveBattles);
    EXPECT_FALSE(waits());
}

TEST_F(StandInTest, TheLogOfAnAllianceNamesWhatItsChiefHasDone)
{
    Begin("chief");
    LogIn();
    AskLobby<LobbyChangeAnnouncementReq, LobbyChangeAnnouncementRep>(
        {.roleId = 1, ._announcement = "Hold the bridge."});
    AskLobby<LobbyChangeBadgeReq, LobbyChangeBadgeRep>({.roleId = 1, ._badge = "gang_Badge_1005"});
    AskLobby<LobbyGangSetApplyStrategy, LobbyRequestRes>({.roleId = 1, .strategy = 2, .strategyLevel = 1});
    AskLobby<LobbyDefaultDutyPrivilegeReq, LobbyDefaultDutyPrivilegeRep>({.roleId = 1, .targetDuty = GangDuty::Member});
    CallToWar();
    // The titles are joined into one text, since what matters is that the five deeds above are
    // named, not in which order or how many entries carry them.
    std::string all;
    for (const auto& entry :
         AskLobby<LobbyGangLogListReq, LobbyGangLogListRep>({.roleId = 1, .type = LobbyLog::eGang})->logs)
        all += entry->_title;
    for (const char* what :
         {"PRIVILEGE_NOTICE", "PRIVILEGE_BADGE", "PRIVILEGE_RULE", "GANG_TAB_DUTIES", "BATTLEFIELD_4"})
        EXPECT_NE(all.find(what), all.npos) << what;
}

TEST_F(StandInTest, WhoeverHasJustBegunHasTooFewVotes)
{
    constexpr int32_t Yes = 1;
    Fight(AlliancesWar, "chief");
    EXPECT_NE((AskBattle<DeclareWinReq, DeclareWinRep>({})->retCode), 0) << "too early";
    Pass(standin::Hour / 4);
    EXPECT_NE((AskBattle<DeclareWinReq, DeclareWinRep>({})->retCode), 0) << "nobody wins a long battle in minutes";
    PassUntilVote();
    // Its reply is not checked here. That the declaration was accepted follows from the vote,
    // which is refused for too few votes and not for want of a declaration.
    AskBattle<DeclareWinReq, DeclareWinRep>({});
    EXPECT_EQ((AskBattle<DeclareWinVoteReq, RequestRes>({.voteType = Yes})->ret), standin::TooFewForVictory);
}

TEST_F(StandInTest, WhoeverFoundsTheLeadingAllianceSeesThatItMayDeclareVictory)
{
    Fight(Isles, "new");
    PassUntilVote();
    const auto found = [this] {
        AskBattle<LogicPlayerCreateGangReq, LogicPlayerCreateGangRes>({._name = "Otters"});
        PassAMinute(); // the server looks at it each second, and may have done so before
    };
    // The founding runs inside Hear, because the server sends this state unasked. Listening only
    // after the founding could miss the message.
    EXPECT_EQ(Hear<CheckMyVoteBoxStateRep>(found)->myVoteBoxState, CheckMyVoteBoxStateRep::VOTEBOX_STATE_HUANGGUAN);
}

TEST_F(StandInTest, NobodyWinsTheFirstBattleByAVoteAgainstIt)
{
    constexpr int32_t No = 2;
    Fight(River, "chief");
    Pass(standin::Hour);
    // An hour is enough on this battlefield, so the declaration passes. The single vote against it
    // must then end in a refusal, not in a victory by default.
    EXPECT_EQ((AskBattle<DeclareWinReq, DeclareWinRep>({})->retCode), 0);
    EXPECT_EQ((AskBattle<DeclareWinVoteReq, RequestRes>({.voteType = No})->ret), standin::TooFewForVictory);
}

TEST_F(StandInTest, ABattleGivenUpIsNoMoreAmongThoseOfTheAlliance)
{
    Begin("chief");
    LogIn();
    BeginBattle(1, CallToWar()->roomId);
    Enter(*Battles()[0]);
    EXPECT_EQ(Wars().size(), 1u);
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    // Nobody else fights in this war, so it leaves the list as he gives up. Where another member
    // fights on, it stays and is marked as left, as a later test shows.
    EXPECT_TRUE(Wars().empty());
}

TEST_F(StandInTest, WhoeverHasGivenUpABattleBeginsAnotherOne)
{
    for (const int32_t battlefield : {River, Isles}) {
        Fight(battlefield, "new");
        const int32_t givenUp = Battles()[0]->id;
        AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
        network->DisconnectBattleField();
        AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 1, .battlefieldPrototypeId = battlefield});
        // Queueing again must not lead him back, so the number of the new battle has to differ
        // from the old one.
        EXPECT_NE(Battles()[0]->id, givenUp);
    }
    // Compares with the battle that role 1 has started in the last turn of the loop. The Isles
    // therefore have to stay last in its list.
    LogIn("D@2");
    AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 2, .battlefieldPrototypeId = Isles});
    EXPECT_EQ(Battles(2)[0]->id, Battles()[0]->id) << "everybody meets there";
}

TEST_F(StandInTest, WhoeverHasGivenUpABattleMeetsHisFriendInAnotherOne)
{
    Fight(Ladder, "new");
    const int32_t givenUp = Battles()[0]->id;
    LogIn("D@2");
    LogIn("D@3");
    AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 3, .battlefieldPrototypeId = Ladder});
    // Role 3 has been put into the battle of role 1 by queueing for the same battlefield. Somebody
    // is left in it after role 1 gives up, which is what the last check looks at.
    Enter(*Battles(3)[0], 3, "Cy");
    // Takes the battle connection back from role 3. Without it the next request would give up the
    // battle in the name of the wrong player.
    Enter(*Battles()[0]);
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    const auto room =
        AskLobby<LobbyCreateRoomReq, LobbyCreateRoomRep>({.roleId = 2, .roomType = 1, .battlePrototypeId = Ladder});
    AskLobby<LobbyJoinRoomReq, LobbyJoinRoomRep>({.roleId = 1, .battlePrototypeId = Ladder});
    BeginBattle(2, room->roomId);
    EXPECT_EQ(Battles(1)[0]->id, Battles(2)[0]->id);
    EXPECT_EQ(Battles(3)[0]->id, givenUp) << "there it goes on";
}

TEST_F(StandInTest, ABattleGivenUpIsRememberedWithoutAReward)
{
    Fight(Isles, "new");
    const int32_t givenUp = Battles()[0]->id;
    Pass(standin::Hour / 4);
    // The repetition must change nothing: the history still has one entry, and the profile counts
    // one battle and one grade.
    for (int times = 0; times < 2; times++) // the first answer may have been lost
        AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    const auto history = AskLobby<LobbyBattlefieldHistoryReq, LobbyBattlefieldHistoryRes>({.roleId = 1})->battlefields;
    ASSERT_EQ(history.size(), 1u);
    EXPECT_EQ(history[0]->id, givenUp);
    EXPECT_EQ(history[0]->currState, BattlefieldHistoryCard::End);
    EXPECT_TRUE(history[0]->state) << "nothing waits";
    const auto result =
        AskLobby<LobbyBattlefieldHistoryDetailReq, LobbyBattlefieldHistoryDetailRes>({.roleId = 1, .id = givenUp});
    EXPECT_EQ(result->result, LobbyBattlefieldHistoryDetailRes::Lost);
    EXPECT_EQ(result->privateIncome.money.totalIncome, 0);
    const auto figures = AskLobby<LobbyRoleInfoReq, LobbyRoleInfoRep>({.roleId = 1, .targetRoleId = 1})->dataStatistics;
    EXPECT_EQ(figures.joinBattleCount, 1);
    // A quarter of an hour is 900 seconds, and 900 / 60 gives 15. The division drops the few
    // seconds that the test itself may add.
    EXPECT_EQ(figures.gameTime / 60, 15);
    EXPECT_EQ(figures.assessMap.at(result->reward.grade), 1);
}

TEST_F(StandInTest, WhoeverHasGivenUpAWarDoesNotComeBackWhileHisAllianceFights)
{
    enum { Running = 2, Left = 5 };
    Begin("chief");
    LogIn();
    LogIn("D@2");
    const auto call = CallToWar();
    AskLobby<LobbyJoinRoomReq, LobbyJoinRoomRep>({.roleId = 2, .battlePrototypeId = AlliancesWar});
    BeginBattle(1, call->roomId);
    // A copy, because both roles enter through the same entry and the list of role 1 changes once
    // he gives up.
    const LobbyBattlecopyBean war = *Battles()[0];
    Enter(war, 2, "Bo");
    // Role 1 enters after role 2, so that the request to give up is his.
    Enter(war);
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    // One war, two views of it: for role 1 it is marked as left, while for role 2 it still runs
    // under the same number.
    for (const auto& [role, state] : {std::pair(1, Left), {2, Running}}) {
        const auto listed = Wars(role);
        ASSERT_EQ(listed.size(), 1u);
        EXPECT_EQ(listed[0]->battleInstanceId, war.id);
        EXPECT_EQ(listed[0]->state, state);
    }
    EXPECT_EQ(
        (AskLobby<LobbyJoinRoomReq, LobbyJoinRoomRep>({.roleId = 1, .battlePrototypeId = AlliancesWar})->resultCode),
        standin::NoSuchRoom);
}

TEST_F(StandInTest, WhoeverChallengesAnAllianceIsMetInTheWarThatItsWindowLists)
{
    Begin("chief");
    // Taken before the login, so that a challenge which dates from before the start of the test
    // would be noticed.
    const int64_t begun = standin::Now();
    LogIn();
    const auto messages = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
    const auto question = std::ranges::find(messages, standin::Inbox::BeChallenged, &LobbyPushInfo::type);
    ASSERT_NE(question, messages.end());
    EXPECT_GE((*question)->time, begun) << "the alliance may have been founded just before";
    AskLobby<LobbyMeetbattleAcceptChallengeReq, LobbyRequestRes>({.roleId = 1, .id = (*question)->id});
    // The qualified name is needed, as Battles alone means the fixture's list. A fresh object
    // gives the same number as the servers do, because it follows from the battlefield, the role
    // and how many such battles have ended.
    const int32_t war = standin::Battles().On(AlliancesWar, 1);
    AskLobby<LobbyHandleMeetBattleReq, LobbyHandleMeetBattleRep>({.roleId = 1, .instanceId = war, .join = true});
    Enter(*Battles()[0]);
    const auto listed = Wars();
    ASSERT_EQ(listed.size(), 1u);
    EXPECT_EQ(listed[0]->battleInstanceId, war);
    // The text of the question names the challenger. At least one alliance of this battle must
    // have its name in that text, or the player would meet somebody other than who has challenged
    // him.
    const auto met = AskBattle<LogicGangRankReq, LogicGangRankRep>({})->gangRankInfoList;
    EXPECT_TRUE(std::ranges::any_of(
        met, [&](const auto& each) { return (*question)->_content.find(each->_name) != std::string::npos; }));
}

TEST_F(StandInTest, ACallToAWarWaitsUntilTheRewardOfTheLastOneIsTaken)
{
    Begin("victor");
    LogIn();
    Enter(*Battles()[0]);
    AskBattle<DeclareWinReq, DeclareWinRep>({});
    AskBattle<DeclareWinVoteReq, NotifyBattlefieldClose>({.voteType = 1});
    LogIn();
    const auto find = [this](int32_t kind) {
        const auto messages = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
        const auto found = std::ranges::find(messages, kind, &LobbyPushInfo::type);
        return found == messages.end() ? nullptr : *found;
    };
    AskLobby<LobbyMeetbattleAcceptChallengeReq, LobbyRequestRes>(
        {.roleId = 1, .id = find(standin::Inbox::BeChallenged)->id});
    standin::Battles wars;
    // The first war of role 1 was won above. Ending it in this local record too makes On give the
    // number of the next one, which the lobby expects for the new call.
    wars.End(wars.On(AlliancesWar, 1));
    const LobbyHandleMeetBattleReq::Data join{.roleId = 1, .instanceId = wars.On(AlliancesWar, 1), .join = true};
    // The refusal comes as a plain RequestRes, the success below as a LobbyHandleMeetBattleRep, so
    // the same request is sent with two types of answer.
    EXPECT_EQ((AskLobby<LobbyHandleMeetBattleReq, LobbyRequestRes>(join)->ret), standin::RewardWaits);
    // A refused attempt must keep the call, or the player would have nothing to follow after he
    // has taken his reward.
    EXPECT_TRUE(find(standin::Inbox::JoinChallengedBattle));
    AskLobby<LobbyCollectBattlefiledRewardReq, LobbyCollectBattlefiledRewardRes>(
        {.roleId = 1, .instanceId = Battles()[0]->id});
    EXPECT_EQ((AskLobby<LobbyHandleMeetBattleReq, LobbyHandleMeetBattleRep>(join)->battleDetail.battleId),
              AlliancesWar);
    EXPECT_FALSE(find(standin::Inbox::JoinChallengedBattle));
}

TEST_F(StandInTest, WhoeverFightsAWarIsNoLongerCalledToIt)
{
    Begin("chief");
    LogIn();
    const auto isCalled = [this] {
        const auto messages = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
        return std::ranges::count(messages, standin::Inbox::JoinChallengedBattle, &LobbyPushInfo::type) > 0;
    };
    const auto question = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList.front();
    AskLobby<LobbyMeetbattleAcceptChallengeReq, LobbyRequestRes>({.roleId = 1, .id = question->id});
    BeginBattle(1, CallToWar()->roomId);
    // Beginning the war from its room does not end the call. It vanishes once he has really
    // entered.
    EXPECT_TRUE(isCalled());
    Enter(*Battles()[0]);
    EXPECT_FALSE(isCalled());
}

TEST_F(StandInTest, WhoeverAcceptsAChallengeIsCalledBackToTheWarThatHeHasBegunMeanwhile)
{
    Begin("chief");
    LogIn();
    const auto messages = [this] {
        return AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
    };
    // Kept from before the war begins, so that the acceptance further down answers a question
    // older than the war.
    const auto question = messages().front();
    ASSERT_EQ(question->type, standin::Inbox::BeChallenged);
    BeginBattle(1, CallToWar()->roomId);
    const int32_t war = Battles()[0]->id;
    AskLobby<LobbyMeetbattleAcceptChallengeReq, LobbyRequestRes>({.roleId = 1, .id = question->id});
    ASSERT_EQ(messages().front()->type, standin::Inbox::JoinChallengedBattle);
    // Both ways into a war meet here: the one he has begun himself and the one he has accepted.
    // They have to be the same battle, so the number first in his list must not change.
    AskLobby<LobbyHandleMeetBattleReq, LobbyHandleMeetBattleRep>({.roleId = 1, .instanceId = war, .join = true});
    EXPECT_EQ(Battles()[0]->id, war);
}

TEST_F(StandInTest, AWarThatWasAcceptedStandsAmongThoseOfTheAllianceAndCostsItNothing)
{
    Begin("chief");
    LogIn();
    const auto coins = [this] { return AskLobby<LobbySelfGangInfoReq, LobbySelfGangInfoRep>({.roleId = 1})->money; };
    EXPECT_TRUE(Wars().empty());
    const auto question = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList.front();
    AskLobby<LobbyMeetbattleAcceptChallengeReq, LobbyRequestRes>({.roleId = 1, .id = question->id});
    ASSERT_EQ(Wars().size(), 1);
    const int32_t war = Wars()[0]->battleInstanceId;
    // Taken after the acceptance, so that the comparison concerns the call alone. The war is there
    // already, and calling for it must neither cost coins nor add a second entry.
    const auto before = coins();
    CallToWar();
    EXPECT_EQ(coins(), before);
    EXPECT_EQ(Wars().size(), 1);
    EXPECT_EQ((AskLobby<EnterBattlecopyReq, EnterBattlecopyRep>({.roleId = 1, .id = war})->battleId), AlliancesWar);
}

TEST_F(StandInTest, WhoeverFightsAWarIsNotChallengedToIt)
{
    Begin("homeless");
    LogIn();
    const auto messages = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
    EXPECT_EQ(std::ranges::count(messages, standin::Inbox::BeChallenged, &LobbyPushInfo::type), 0);
}

TEST_F(StandInTest, WhoeverLeavesHisAllianceIsNotCalledToItsWars)
{
    Begin("member");
    LogIn();
    const auto messages = [this] {
        return AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
    };
    AskLobby<LobbyMeetbattleAcceptChallengeReq, LobbyRequestRes>({.roleId = 1, .id = messages().front()->id});
    // The acceptance has turned the question into a call to the war, which now stands first.
    // Quitting has to remove this one too, as the list is expected to be empty.
    EXPECT_EQ(messages().front()->type, standin::Inbox::JoinChallengedBattle);
    AskLobby<LobbyQuitGangReq, LobbyQuitGangRep>({.roleId = 1});
    EXPECT_TRUE(messages().empty()) << "he would fight there alone";
}

TEST_F(StandInTest, AVoteDoesNotWaitForTheLandOfAnAlliance)
{
    constexpr int32_t No = 2;
    Fight(AlliancesWar, "owner");
    const auto own = AskBattle<EnterWorld, SynCityList>({})->cities;
    ASSERT_EQ(own.size(), 2u);
    // Hands one of his two cities over to the alliance, so that the vote is held while the
    // alliance has land of its own.
    AskBattle<CreateGangCityReq, SynCityList>({.id = own[1]->id});
    PassUntilVote();
    // The second turn shows that a vote that has failed is closed properly: a new declaration is
    // accepted and its vote is counted afresh.
    for (int vote = 0; vote < 2; vote++) {
        EXPECT_EQ((AskBattle<DeclareWinReq, DeclareWinRep>({})->retCode), 0);
        EXPECT_EQ((AskBattle<DeclareWinVoteReq, RequestRes>({.voteType = No})->ret), standin::TooFewForVictory);
    }
}

TEST_F(StandInTest, AChiefIsNotRefusedHisOwnCommand)
{
    Fight(AlliancesWar, "chief");
    const auto refusals = Ear<RequestRes>::Make();
    // The command is sent without waiting, as success has no reply to wait for. The question after
    // it serves as a barrier: once that is answered, a refusal of the earlier command would have
    // been heard as well.
    network->SendProtocol<ChangeGangMemberDuty>({.targetId = 1, .duty = {GangDuty::Chief}});
    AskBattle<LogicGangMembersReq, LogicGangMembersRep>({});
    EXPECT_TRUE(refusals->heard.empty());
}

TEST_F(StandInTest, WhoeverIsMadeASoldierInABattleIsNoOfficerInTheLobby)
{
    static constexpr int64_t Bo = 2;
    Fight(AlliancesWar, "chief");
    LogIn("D@2");
    // Gives Bo a rank in the battle and reads the one he has in the lobby. The request for the
    // members lies between them so that the battle has dealt with the change before the lobby is
    // asked.
    const auto dutyAfter = [this](uint8_t given) {
        network->SendProtocol<ChangeGangMemberDuty>({.targetId = Bo, .duty = {given}});
        AskBattle<LogicGangMembersReq, LogicGangMembersRep>({});
        const auto members = AskLobby<LobbySelfGangInfoReq, LobbySelfGangInfoRep>({.roleId = 1})->memberList;
        return (*std::ranges::find(members, Bo, &LobbyGangMember::id))->duty.value;
    };
    // The same rank is given twice with different results. To a plain member it means nothing in
    // the lobby, so he stays Member; to a deputy it is a step down, so he becomes Official there.
    // The deputy's rank has to come in between.
    EXPECT_EQ(dutyAfter(GangDuty::Official), GangDuty::Member);
    EXPECT_EQ(dutyAfter(GangDuty::DeputyChief), GangDuty::DeputyChief);
    EXPECT_EQ(dutyAfter(GangDuty::Official), GangDuty::Official);
}

TEST_F(StandInTest, TheMembersOfAnAllianceAreTheSameInABattle)
{
    Begin("member");
    LogIn();
    Enter(*Battles()[0]);
    // Maps each name to whether its bearer is in the battle now. Members who aren't fighting are
    // listed too, marked as having quit, so the alliance is complete even if one player alone has
    // entered.
    const auto takePart = [this] {
        std::map<std::string, bool> members;
        for (const auto& member : AskBattle<LogicGangMembersReq, LogicGangMembersRep>({})->gangMemberList)
            members[member->_name] = !member->isQuit;
        return members;
    };
    EXPECT_EQ(takePart(), (std::map<std::string, bool>{{"Ann", true}, {"Captain Lind", false}}));
    for (const auto& member : AskLobby<LobbySelfGangInfoReq, LobbySelfGangInfoRep>({.roleId = 1})->memberList)
        EXPECT_EQ(member->state, member->id == 1 ? LobbyGangMember::ePersonalBattle : LobbyGangMember::eFree);
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    // Giving up changes the mark and not the list: both are still members, and neither takes part.
    EXPECT_EQ(takePart(), (std::map<std::string, bool>{{"Ann", false}, {"Captain Lind", false}}));
}

TEST_F(StandInTest, WhoeverLeavesAnAllianceAfterABattleIsNoMemberInItAnyMore)
{
    static constexpr int64_t Bo = 2;
    Fight(Isles, "chief");
    // Bo enters through this copy of the entry, without queueing himself.
    const LobbyBattlecopyBean battle = *Battles()[0];
    LogIn("D@2");
    Enter(battle, Bo, "Bo");
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    // Asks for the members as role 1 from here on. Bo has given up the battle but still belongs to
    // the alliance and is counted; he drops out of the list when he quits the alliance in the
    // lobby.
    Enter(battle);
    const auto members = [this] { return AskBattle<LogicGangMembersReq, LogicGangMembersRep>({})->gangMemberList; };
    EXPECT_EQ(members().size(), 2u);
    AskLobby<LobbyQuitGangReq, LobbyQuitGangRep>({.roleId = Bo});
    EXPECT_EQ(members().size(), 1u);
}

TEST_F(StandInTest, ANewNameIsKnownInBattlesToo)
{
    Begin("owner");
    LogIn();
    const LobbyBattlecopyBean battle = *Battles()[0];
    Enter(battle);
    const auto known = [this] {
        return AskBattle<LogicGangMembersReq, LogicGangMembersRep>({})->gangMemberList[0]->_name;
    };
    AskBattle<EnterWorld, SynCityList>({});
    // Has to listen before the renaming, because the changes on the map arrive unasked while other
    // answers are awaited.
    const auto changes = Ear<NotifyChange>::Make();
    AskLobby<LobbySaveNameReq, LobbySaveNameRep>({.roleId = 1, ._name = "Dora"});
    AskBattle<NotifyChangeNameReq, NotifyChangeNameRep>({});
    EXPECT_EQ(known(), "Dora");
    const auto isDoras = [](const auto& change) { return change->mapObj._pName == "Dora"; };
    EXPECT_TRUE(std::ranges::any_of(changes->heard, isDoras)); // the raiders' change meanwhile, too
    // The name that comes with entering is taken over as well, without a renaming in the lobby
    // before it.
    Enter(battle, 1, "Cleo");
    EXPECT_EQ(known(), "Cleo");
}

// Nobody could tell them apart.
TEST_F(StandInTest, TwoNamesDifferInMoreThanTheirCapitals)
{
    FindLobby();
    const auto enter = [this](const std::string& name) {
        const int32_t user = AskLobby<AuthReq, AuthRep>({._xid = name})->userId;
        return AskLobby<LobbyCreateRoleReq, LobbyCreateRoleRep>({._roleName = name, .userId = user})->roleId;
    };
    const int64_t ned = enter("Ned");
    enter("Eve");
    const auto rename = [&](const std::string& name) {
        return AskLobby<LobbySaveNameReq, LobbySaveNameRep>({.roleId = ned, ._name = name})->result;
    };
    EXPECT_EQ(rename("eve"), standin::NameIsTaken);
    // His own name is left out of the comparison, so a role may change the capitals of its name.
    // "eve" is refused because that name belongs to another role.
    EXPECT_EQ(rename("NED"), 0);
    for (const char* alliance : {"iron legion", "Iron Circle"}) // of a player, and the computer's
        EXPECT_EQ((AskLobby<LobbyCreateGangReq, LobbyCreateGangRep>({.roleId = ned, ._name = alliance})->retCode),
                  standin::NameIsTaken);
}

TEST_F(StandInTest, AStageOfTheStoryIsRewardedOnceThePlayerHasComeSoFar)
{
    constexpr int32_t Citadel = 3;
    Begin("victor");
    LogIn();
    Enter(*Battles()[0]);
    const auto story = AskBattle<LogicBattlePlotReq, LogicBattlePlotRep>({});
    EXPECT_EQ(story->curId, 1);
    // The third stage already shows progress although the story stands at the first. Its reward
    // must still be refused, as progress alone does not bring the player there.
    EXPECT_EQ(story->battlePlotReward.at(Citadel)->curNum, std::vector{1});
    EXPECT_EQ(story->battlePlotReward.at(Citadel)->state, 0);
    EXPECT_NE((AskBattle<LogicTakeBattlePlotRewardReq, RequestRes>({.plotId = Citadel})->ret), 0);
}

TEST_F(StandInTest, TheMapNamesNobodyWhereNoCityStands)
{
    constexpr int32_t City = 1;
    Fight(AlliancesWar, "chief");
    std::map<std::string, int> cities;
    for (const auto& [territory, state] : AskBattle<SituationDiagramReq, SituationDiagramRes>({})->cities)
        if (territory >> 28 == City)
            cities[AskBattle<CityBelongInfoReq, CityBelongInfoRes>({.terId = territory})->_roleName]++;
    EXPECT_EQ(cities["Ann"], 1) << "the other place of her isle is free";
}

TEST_F(StandInTest, AFullAllianceIsNotRecommended)
{
    Fight(AlliancesWar, "owner");
    const auto isFull = [](const auto& gang) { return gang->memberNum >= gang->memberLimit; };
    // Makes sure that a full alliance exists in this battle. Without one the next check would pass
    // even if nothing were filtered.
    EXPECT_TRUE(std::ranges::any_of(AskBattle<BattlefieldAllGangsReq, BattlefieldAllGangsRes>({})->gangList, isFull));
    EXPECT_TRUE(std::ranges::none_of(AskBattle<GangRecommendReq, GangRecommendRes>({})->gangList, isFull));
}

TEST_F(StandInTest, PeaceNeedsBothPlayers)
{
    const std::string bob = "Bob \"Ace\" Lee";
    FindLobby();
    LogIn();
    LogIn("D@2", bob);
    // Role 2 enters last, so the requests below come from him until role 1 enters again.
    for (const auto& [role, name] : {std::pair(1, std::string("Ann")), {2, bob}}) {
        AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = role, .battlefieldPrototypeId = Isles});
        Enter(*Battles(role)[0], role, name);
    }
    // Gives what was before.
    const auto ask = [this](int32_t relation) {
        return AskBattle<ReqAddRelation, AddRelationRes>({.typeId = relation, ._addname = "Ann"})->fromRelationType;
    };
    ask(ReqAddRelation::ToEnemy);
    ask(ReqAddRelation::ToNeutral);
    // The second request was a proposal, and the relation has stayed hostile, which this third one
    // reports as the former state. It repeats the proposal without adding a message: the
    // declaration of war is still right behind it in her inbox.
    EXPECT_EQ(ask(ReqAddRelation::ToNeutral), ReqAddRelation::ToEnemy) << "she hasn't agreed";
    const auto hear = [this](int64_t role) {
        return AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = role})->lobbyPushInfoList;
    };
    const auto told = hear(1);
    EXPECT_THAT(told.front()->_content, testing::HasSubstr("TOLD_NEUTRALITY"));
    EXPECT_TRUE(nlohmann::json::accept(told.front()->_paramObj)) << "her answer goes to whom that names";
    EXPECT_THAT(told.at(1)->_content, testing::HasSubstr("TOLD_WAR"));
    for (int i = 0; i < 2; i++)
        EXPECT_THAT(told[i]->_content, testing::HasSubstr("BATTLEFIELD_2")) << "she may be in another battle";
    // Answers in the name of role 1, who is named in roleId, although the connection may be the
    // other player's. The id of a proposal is the role that made it, so it serves as srcRole and
    // stays valid for the later answers.
    const auto agree = [&](int32_t relation) {
        AskBattle<ResponseRelation, RelationChange>({.select = ResponseRelation::Agree,
                                                     .typeId = relation,
                                                     .srcRole = told.front()->id,
                                                     .sceneId = Battles()[0]->id,
                                                     .roleId = 1});
    };
    agree(ReqAddRelation::ToNeutral);
    EXPECT_EQ(hear(2).front()->type, standin::Inbox::OfferAccepted);
    EXPECT_EQ(ask(ReqAddRelation::ToFriend), ReqAddRelation::ToNeutral);
    agree(ReqAddRelation::ToFriend);
    // Going from friendship back to neutrality needs no consent: she is told at once that it has
    // ended. The way up, from enemy to neutral to friend, took her agreement at both steps.
    EXPECT_EQ(ask(ReqAddRelation::ToNeutral), ReqAddRelation::ToFriend);
    EXPECT_EQ(hear(1).front()->type, standin::Inbox::FriendshipEnded);

    ask(ReqAddRelation::ToFriend);
    Enter(*Battles(1)[0], 1, "Ann");
    // Now both have proposed friendship to each other. When she accepts his proposal, her own has
    // lost its purpose and must disappear from his inbox.
    AskBattle<ReqAddRelation, AddRelationRes>({.typeId = ReqAddRelation::ToFriend, ._addname = bob});
    const auto isAsked = [&] {
        return std::ranges::count(hear(2), int32_t{standin::Inbox::RelationRequest}, &LobbyPushInfo::type) > 0;
    };
    EXPECT_TRUE(isAsked());
    agree(ReqAddRelation::ToFriend);
    EXPECT_FALSE(isAsked()) << "they are friends already";
}

TEST_F(StandInTest, TheEnemyProposesNoPeaceToWhoHasNeverFought)
{
    FindLobby();
    LogIn();
    AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 1, .battlefieldPrototypeId = 1});
    const auto told = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
    EXPECT_FALSE(std::ranges::count(told, int32_t{standin::Inbox::RelationRequest}, &LobbyPushInfo::type));
}

// He could never end it again.
TEST_F(StandInTest, WhoeverMayNotNegotiateForHisAllianceIsProposedNoPeace)
{
    for (const std::string chief : {"", "chief \"Captain Lind\"\n"}) {
        const auto file = folder / "start.txt";
        std::filesystem::create_directories(folder);
        // The stream is a temporary that closes at the end of this statement, so the whole text is
        // on disk before Start reads the file.
        std::ofstream(file) << "deeds 32: 980\nplays 1\nalliance \"Red Wolves\"\n" << chief;
        // New servers have to be in place before FindLobby, so that the client talks to those that
        // have read this start.
        servers = std::make_unique<standin::StandIn>(TestContent(), standin::Start(file));
        FindLobby();
        LogIn();
        AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 1, .battlefieldPrototypeId = 1});
        const auto told = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
        // Compares a number with a truth value: without a chief line exactly one proposal is
        // expected, with it none.
        EXPECT_EQ(std::ranges::count(told, int32_t{standin::Inbox::RelationRequest}, &LobbyPushInfo::type),
                  chief.empty())
            << chief;
    }
}

TEST_F(StandInTest, TheEnemyProposesPeaceOnce)
{
    Begin("veteran");
    LogIn();
    // The finished battle still holds its reward. It is collected first, so that the player can
    // begin another one.
    AskLobby<LobbyCollectBattlefiledRewardReq, LobbyCollectBattlefiledRewardRes>(
        {.roleId = 1, .instanceId = Battles()[0]->id});
    AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 1, .battlefieldPrototypeId = 1});
    const auto proposal = [this] {
        return AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList.at(0);
    };
    AskLobby<LobbyEnemyRanklistReq, LobbyEnemyRanklistRep>({.roleId = 1});
    EXPECT_TRUE(proposal()->isNew) << "their page may have had its news before that";
    const auto first = proposal();
    EXPECT_TRUE(first->isNew);
    // Lets the clock move, so that a proposal made anew would bear a later time. An equal time
    // then shows that it is still the first one.
    Clock::Pass(1);
    const auto again = proposal();
    EXPECT_FALSE(again->isNew);
    EXPECT_EQ(again->time, first->time);
}

TEST_F(StandInTest, AFinishedBattlePaysOnceWhatItsResultNamesAndIsRemembered)
{
    Begin("veteran");
    const int32_t before = LogIn()->money;
    const auto battles = Battles();
    ASSERT_EQ(battles[0]->state, LobbyBattlecopyBean::Ended);
    const auto result = [&] {
        return AskLobby<LobbyBattlefieldHistoryDetailReq, LobbyBattlefieldHistoryDetailRes>(
                   {.roleId = 1, .id = battles[0]->id})
            ->reward;
    };
    EXPECT_FALSE(result().state) << "it waits";
    AskLobby<LobbyCreateRoomReq, LobbyCreateRoomRep>(
        {.roleId = 1, .roomType = 1, .battlePrototypeId = battles[0]->battleId});
    // The room is for the battlefield of the finished battle. Its entry must not take the place of
    // the one whose reward still waits, or that could not be collected any more.
    EXPECT_EQ(Battles()[0]->state, LobbyBattlecopyBean::Ended) << "a room has hidden it";
    for (const bool isFirst : {true, false}) {
        const auto reply = AskLobby<LobbyCollectBattlefiledRewardReq, LobbyCollectBattlefiledRewardRes>(
            {.roleId = 1, .instanceId = battles[0]->id});
        EXPECT_EQ(reply->retCode == 0, isFirst);
        // The sum is the same in both turns. The first collection adds the reward to what he had
        // at login, the second is refused and must add nothing.
        EXPECT_EQ((AskLobby<LobbySynRoleInfoReq, LobbySynRoleInfoRep>({.roleId = 1})->money),
                  before + result().lobbyMoney);
    }
    EXPECT_TRUE(result().state);
    const auto profile = AskLobby<LobbyRoleInfoReq, LobbyRoleInfoRep>({.roleId = 1, .targetRoleId = 1});
    EXPECT_EQ(profile->dataStatistics.assessMap.at(result().grade), 1);
    const auto history = AskLobby<LobbyBattlefieldHistoryReq, LobbyBattlefieldHistoryRes>({.roleId = 1})->battlefields;
    EXPECT_EQ(std::ranges::count(history, battles[0]->id, &BattlefieldHistoryCard::id), 1);
    // The battle that still runs has to bear the latest stopTime, so that an order by this value
    // puts it above the finished ones.
    const auto first = std::ranges::max_element(history, {}, &BattlefieldHistoryCard::stopTime);
    EXPECT_EQ((*first)->currState, BattlefieldHistoryCard::NotEnd) << "above those that are over";
    EXPECT_TRUE((AskLobby<LobbySelectSceneHistoryReq, LobbySelectSceneHistoryRes>({.roleId = 1})->sceneList.empty()))
        << "all recorded battles are those of others";
}

TEST_F(StandInTest, AnOfficerIsUnlockedOnce)
{
    constexpr int32_t Felix = 112, Fragments = 3;
    FindLobby();
    LogIn();
    const auto unlock = [&] {
        return AskLobby<LobbyBuyOfficerReq, LobbyBuyOfficerRep>({.roleId = 1, .buyType = Fragments, .oid = Felix})
            ->retCode;
    };
    const auto isOwned = [&] {
        const auto roster = AskLobby<LobbyOfficerReq, LobbyOfficerRep>({.roleId = 1});
        // Checks at each call that the officer is either among the fragments or exactly once in
        // the roster, not in both and not in neither.
        EXPECT_NE(roster->fragmentMap.contains(Felix),
                  std::ranges::count(roster->officerList, Felix, &OfficerInfo::id) == 1);
        return !roster->fragmentMap.contains(Felix);
    };
    EXPECT_FALSE(isOwned());
    EXPECT_EQ(unlock(), 0);
    EXPECT_TRUE(isOwned());
    EXPECT_NE(unlock(), 0);
}

TEST_F(StandInTest, LeadsIntoABattleAndBackIntoIt)
{
    FindLobby();
    const auto role = LogIn();
    AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 1, .battlefieldPrototypeId = 1});
    const auto battle = Battles()[0];
    const auto enter = [&] {
        const ViewParam view = Enter(*battle);
        // Puts the middle of the view on the target: for a target at 500, 300 the corner is 400,
        // 200, and 200 each way reaches to 600, 400.
        const Vector2D corner{view.target.x - 100, view.target.y - 100};
        auto seen =
            AskBattle<EnterWorld, MoveToEnter>({.view = {.bottomLeft = corner, .viewSize = {200, 200}}})->enterList;
        std::erase_if(seen, [](const auto& object) { return object->id.owner != 1; }); // the enemy patrols
        return seen;
    };
    const auto troops = enter();
    ASSERT_FALSE(troops.empty());
    const auto& state = *troops.front();
    // A march is under way when the connection is cut, so the return is tested with a moving troop
    // and not just with standing ones.
    AskBattle<MoveTo, MoveBroadcast>({.id = state.id, .toList = {{state.curpos.x + 9, state.curpos.y}}});

    servers->CutBattles();
    ASSERT_TRUE(Wait([&] { return !boxes.empty(); }));
    // The cut was intended. The failures it has reported are taken away here, so that they don't
    // count against what follows.
    TakeFailures();
    EXPECT_EQ(enter().size(), troops.size());
}

TEST_F(StandInTest, WhoeverComesBackIntoAnAssemblyBattleFindsItInTheLobby)
{
    constexpr int32_t Rally = 5;
    FindLobby();
    LogIn();
    const int32_t battle = standin::Battles().On(Rally, 1); // the servers know nothing of it, as after a new start
    AskLobby<LobbyHandleMeetBattleReq, LobbyHandleMeetBattleRep>({.roleId = 1, .instanceId = battle, .join = true});
    // Joining by the number alone must also enter the battle in the lobby's list, as he came here
    // without queueing.
    EXPECT_EQ(Battles()[0]->state, LobbyBattlecopyBean::Playing) << "the lobby's entry leads into no other";
}

TEST_F(StandInTest, ACityIsTheAlliancesUntilItComesBack)
{
    Begin("owner");
    LogIn();
    Enter(*Battles()[0]);
    const auto own = AskBattle<EnterWorld, SynCityList>({})->cities;
    ASSERT_EQ(own.size(), 2u);
    EXPECT_EQ((AskBattle<CreateGangCityReq, SynCityList>({.id = own[1]->id})->cities.size()), 1u);
    const Vector2D corner{own[1]->pos.x - 100, own[1]->pos.y - 100};
    const auto shared =
        AskBattle<EnterWorld, MoveToEnter>({.view = {.bottomLeft = corner, .viewSize = {200, 200}}})->enterList;
    // Searched by its owner, as the city belongs to the alliance now and the id from the first
    // list no longer stands for it.
    const auto city = std::ranges::find_if(shared, [](const auto& seen) { return MapObjId::isGang(seen->id.owner); });
    ASSERT_NE(city, shared.end());
    // Has to come before the city is given back. At this moment he has one city of his own, and
    // after the next line there are two again.
    EXPECT_NE((AskBattle<AbandonCityAndMiracleToNpcReq, RequestRes>({.id = own[0]->id})->ret), 0) << "the last one";
    EXPECT_EQ((AskBattle<ReturnCityAndMiracleToRoleReq, SynCityList>({.id = (*city)->id})->cities.size()), 2u);
}

TEST_F(StandInTest, ABattleRefusesWhatCantBe)
{
    constexpr int32_t Tank = 1003;
    const standin::Published content(TestContent());
    // The test builds its own world and battle server instead of using the fixture's, so that it
    // can reach into their state further down.
    standin::World world(content, thread, {});
    standin::BattleServer battles(thread, world, [] { return std::string(); });
    // The server greets a new connection with a challenge. Waiting for it makes sure that the
    // connection stands before the first request goes out.
    Hear<Challenge>([&] { network->ConnectBattleField(battles.Address()); });
    AskBattle<EnterBattleFromLobbyReq, SynRoleView>({._userName = "Ann", .roleId = 1, .battleId = Isles});
    const auto cities = AskBattle<EnterWorld, SynCityList>({})->cities;
    ASSERT_EQ(cities.size(), 1u);

    const BubbleEvent taxes{.type = BubbleEvent::Type_Tax, .id = cities[0]->id, .state = BubbleEvent::State_Trigger};
    // The same bubble is tapped twice. The first time goods must come, so empty() is false against
    // true; the second time nothing is left, so it is true against false.
    for (const bool isFirst : {true, false})
        EXPECT_NE((AskBattle<BubbleEventOprateReq, BubbleEventOprateRes>({.bubble = taxes})->goods.empty()), isFirst);

    // A tank is no building, so the request is refused even at a place that belongs to the player.
    EXPECT_NE((AskBattle<CreateCommonBuildingReq, RequestRes>({.type = Tank, .pos = cities[0]->pos})->ret), 0);

    // Whoever has lost all centres keeps what stood around them.
    MapObjId market;
    // The battle's state belongs to the servers' thread, so it is read and changed there and not
    // from the test's own.
    thread.Run([&] {
        standin::Player& ann = battles.battles->begin()->second.players.at(1);
        std::vector<MapObjId> centres;
        for (const standin::Unit& unit : ann.field.Units())
            if (unit.state.id.owner == 1) {
                // The centres are just collected here and given away after the loop, since giving
                // one away could change the units that are being walked over.
                if (standin::BranchOf(unit.state) == standin::Branch::Centre) centres.push_back(unit.state.id);
                if (unit.state.objAttr.weaType == standin::Weapon::Market) market = unit.state.id;
            }
        for (const MapObjId& centre : centres)
            ann.field.conquests.Give(ann.side, centre, standin::Forces::Raiders);
    });
    // The market is still his, but with no centre left it can't be upgraded.
    EXPECT_NE((AskBattle<UpgradeBuildingReq, RequestRes>({.targetId = market})->ret), 0);
    thread.Run([&] {
        const auto& told = world.Make(1).Kept<standin::Inbox>().messages;
        EXPECT_EQ(told.back()->type, standin::Inbox::PlayerOwnNoneCity) << "and hears of it in the lobby, too";
    });
}
