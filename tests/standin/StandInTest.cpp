#include "standin/StandIn.h"

#include "client/core/Session.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/map.h"
#include "config/tables/mission.h"
#include "config/tables/officer.h"
#include "config/tables/settings.h"
#include "config/tables/shop.h"
#include "config/tables/skin.h"
#include "config/tables/tech.h"
#include "engine/assets/Download.h"
#include "protocol/messages/auth/auth.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/effect.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/client/order_queue.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/gate/gate.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/battle_history.h"
#include "protocol/messages/lobby/battle_room.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/gang.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "protocol/messages/lobby/gang_duty.h"
#include "protocol/messages/lobby/gang_join.h"
#include "protocol/messages/lobby/gang_tech.h"
#include "protocol/messages/lobby/gang_techtree.h"
#include "protocol/messages/lobby/log.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/lobby/officer.h"
#include "protocol/messages/lobby/push.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "protocol/messages/lobby/role_activity.h"
#include "protocol/messages/lobby/social.h"
#include "protocol/messages/lobby/social_mail.h"
#include "protocol/messages/lobby/tournament.h"
#include "protocol/messages/ls/area.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/army_formation.h"
#include "protocol/messages/ls/army_order.h"
#include "protocol/messages/ls/army_production.h"
#include "protocol/messages/ls/army_stock.h"
#include "protocol/messages/ls/army_transport.h"
#include "protocol/messages/ls/army_village.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "protocol/messages/ls/battletechtrees.h"
#include "protocol/messages/ls/bubble.h"
#include "protocol/messages/ls/bubble_gift.h"
#include "protocol/messages/ls/buff.h"
#include "protocol/messages/ls/build.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"
#include "protocol/messages/ls/gang.h"
#include "protocol/messages/ls/gang_goods.h"
#include "protocol/messages/ls/gang_member.h"
#include "protocol/messages/ls/globallist_affairs.h"
#include "protocol/messages/ls/globallist_build.h"
#include "protocol/messages/ls/globallist_city.h"
#include "protocol/messages/ls/globallist_mark.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/login_limit.h"
#include "protocol/messages/ls/market.h"
#include "protocol/messages/ls/mission.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "protocol/messages/ls/policy.h"
#include "protocol/messages/ls/quick.h"
#include "protocol/messages/ls/relation.h"
#include "protocol/messages/ls/role.h"
#include "protocol/messages/ls/role_officer.h"
#include "protocol/messages/ls/situation.h"
#include "protocol/messages/ls/supply.h"
#include "protocol/messages/ls/supplyArmy.h"
#include "protocol/messages/ls/view.h"
#include "protocol/messages/ls/view_protect.h"
#include "protocol/messages/ls/view_supply.h"
#include "standin/battle/Nuclear.h"
#include "standin/battle/Prices.h"
#include "standin/battle/Reports.h"
#include "standin/battle/Techs.h"
#include "standin/goods/KnownPolicies.h"
#include "standin/goods/Officers.h"
#include "standin/goods/TechTrees.h"
#include "standin/goods/Wardrobe.h"
#include "standin/people/AllianceRecords.h"
#include "standin/world/Battles.h"
#include "standin/world/Inbox.h"
#include "standin/world/Looks.h"
#include "standin/world/Refusals.h"
#include "standin/world/RoleBattles.h"
#include "standin/world/TextAbout.h"
#include "tests/core/NetworkTest.h"
#include "tests/standin/TestContent.h"

namespace {

class StandInTest : public NetworkTest {
protected:
    static constexpr int32_t River = 1, Isles = 2, Ladder = 3, AlliancesWar = 4;

    void SetUp() override
    {
        NetworkTest::SetUp();
        servers = std::make_unique<standin::StandIn>(TestContent());
    }

    template <class Reply>
    Shared<typename Reply::Data> Hear(const std::function<void()>& ask)
    {
        const auto ear = Ear<Reply>::Make();
        ask();
        EXPECT_TRUE(Wait([&] { return !ear->heard.empty(); }));
        return ear->heard.empty() ? Share(typename Reply::Data{}) : ear->heard[0];
    }
    template <class Request, class Reply>
    Shared<typename Reply::Data> AskLobby(const typename Request::Data& request)
    {
        return Hear<Reply>([&] { network->SendHttpProtocol<Request>(request); });
    }
    template <class Request, class Reply>
    Shared<typename Reply::Data> AskBattle(const typename Request::Data& request)
    {
        return Hear<Reply>([&] { network->SendProtocol<Request>(request); });
    }
    static std::string Load(const std::shared_ptr<Download>& download)
    {
        EXPECT_TRUE(Wait([&] { return download->IsDone(); }));
        EXPECT_EQ(download->Error(), "");
        return download->TakeBody();
    }

    void FindLobby()
    {
        const auto fields = config::Split(Load(Download::PostForm(servers->Gateway(), {{"id", "1"}})), '|');
        ASSERT_EQ(fields.size(), 6u);
        SocketWorker::_ServerIP = fields[1];
        SocketWorker::_ServerPort = std::stoi(fields[2]);
        assets = fields[3];
        network->ConnectLobby();
    }
    Shared<LobbyLoginRep::Data> LogIn(const std::string& account = "D@1", const std::string& name = "Ann")
    {
        const int32_t user = AskLobby<AuthReq, AuthRep>({._xid = account})->userId;
        AskLobby<LobbyCreateRoleReq, LobbyCreateRoleRep>({._roleName = name, .userId = user});
        return AskLobby<LobbyLoginReq, LobbyLoginRep>({.roleId = user});
    }
    // Ann leads it, and Bo has joined.
    int64_t OpenRoomForTwo()
    {
        FindLobby();
        LogIn();
        LogIn("D@2");
        const int64_t room =
            AskLobby<LobbyCreateRoomReq, LobbyCreateRoomRep>({.roleId = 1, .roomType = 1, .battlePrototypeId = Ladder})
                ->roomId;
        AskLobby<LobbyJoinRoomReq, LobbyJoinRoomRep>({.roleId = 2, .battlePrototypeId = Ladder});
        return room;
    }
    // On other servers, where roles begin as that file in starts/ says.
    void Begin(const std::string& start)
    {
        const std::string file = InSource("standin/starts/") + start + ".txt";
        servers = std::make_unique<standin::StandIn>(TestContent(), standin::Start(file));
        FindLobby();
    }
    std::vector<Shared<LobbyBattlecopyBean>> Battles(int64_t role = 1)
    {
        return AskLobby<RoleDoingBattlecopyListReq, RoleDoingBattlecopyListRep>({.roleId = role})->battlecopyList;
    }
    static void Pass(int64_t time) { engine::Clock::SetDeviceTime(engine::Clock::DeviceTime() + time); }
    static void PassAMinute() { Pass(standin::Minute); }
    // On the isles.
    static void PassUntilVote() { Pass(standin::Hour / 2); }
    ViewParam Enter(const LobbyBattlecopyBean& battle, int64_t role = 1, const std::string& name = "Ann")
    {
        Hear<Challenge>([&] { network->ConnectBattleField(battle._ip + ":" + battle._port); });
        return AskBattle<EnterBattleFromLobbyReq, SynRoleView>(
                   {._userName = name, .roleId = role, .battleId = battle.battleId})
            ->view;
    }
    // As the only player, who begins as that file says, in a new battle.
    void Fight(int32_t battlefield, const std::string& start)
    {
        Begin(start);
        LogIn();
        AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 1, .battlefieldPrototypeId = battlefield});
        const auto battles = Battles();
        const auto battle = std::ranges::find(battles, battlefield, &LobbyBattlecopyBean::battleId);
        ASSERT_NE(battle, battles.end());
        Enter(**battle);
    }
    std::string Poll(const std::string& session)
    {
        return AskLobby<LobbySynPoolReq, LobbySynPoolRep>({.roleId = 1, ._sessionId = session})->_sessionId;
    }

    std::unique_ptr<standin::StandIn> servers;
    const Ref<SocketWorker> network = SocketWorker::Instance();
    std::string assets;
};

}

TEST_F(StandInTest, HandsOutWhatAClientLoads)
{
    FindLobby();
    const auto urls = AskLobby<DataURLReq, DataURLRep>({});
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
    EXPECT_NE(bo->_sessionId, ann->_sessionId);
}

TEST_F(StandInTest, AnInvitationWaitsForWhoeverHasAnAlliance)
{
    FindLobby();
    LogIn();
    const auto messages = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
    const auto invitation = std::ranges::find(messages, standin::Inbox::GangRequest, &LobbyPushInfo::type);
    ASSERT_NE(invitation, messages.end());
    const auto accept = [&] {
        return AskLobby<LobbyHandleGangInviteReq, LobbyRequestRes>({.roleId = 1, .id = (*invitation)->id})->ret;
    };
    AskLobby<LobbyCreateGangReq, LobbyCreateGangRep>({.roleId = 1, ._name = "Otters"});
    EXPECT_EQ(accept(), standin::LeaveAllianceFirst);
    AskLobby<LobbyQuitGangReq, LobbyQuitGangRep>({.roleId = 1});
    EXPECT_EQ(accept(), 0);
    EXPECT_EQ((AskLobby<LobbySynRoleInfoReq, LobbySynRoleInfoRep>({.roleId = 1})->_gangName), "Iron Legion");
}

TEST_F(StandInTest, WhoeverAppliesIsTakenInAlsoWhereNobodyPlaysTheChief)
{
    FindLobby();
    const std::string session = LogIn()->_sessionId;
    const auto found = AskLobby<LobbyGangRankReq, LobbyGangRankRep>({.roleId = 1, ._name = "River"})->gangRanks;
    AskLobby<LobbyApplyJoinGangReq, LobbyApplyJoinGangRep>({.roleId = 1, .gangId = found.at(0)->gangId});
    const auto alliance = [this] { return AskLobby<LobbySynRoleInfoReq, LobbySynRoleInfoRep>({.roleId = 1})->gangId; };
    EXPECT_EQ(alliance(), 0) << "it waits for an answer";
    Poll(session);
    EXPECT_EQ(alliance(), found[0]->gangId);
}

TEST_F(StandInTest, RolesBecomeFriendsAndWriteToEachOther)
{
    FindLobby();
    const auto enter = [this](const std::string& name) {
        const int32_t user = AskLobby<AuthReq, AuthRep>({._xid = name})->userId;
        const int64_t role =
            AskLobby<LobbyCreateRoleReq, LobbyCreateRoleRep>({._roleName = name, .userId = user})->roleId;
        AskLobby<LobbyLoginReq, LobbyLoginRep>({.roleId = role});
        return role;
    };
    const int64_t ann = enter("Ann"), bo = enter("Bob");
    EXPECT_EQ((AskLobby<LobbyAddFriendByPushReq, LobbyRequestRes>({.roleId = ann, ._targetRoleName = "ann"})->ret),
              standin::OwnName);
    AskLobby<LobbyAddFriendByPushReq, LobbyRequestRes>({.roleId = ann, ._targetRoleName = "Bob"});
    const auto inbox = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = bo})->lobbyPushInfoList;
    AskLobby<LobbyHandleAddFriendReq, LobbyRequestRes>({.roleId = bo, .id = inbox.back()->id});
    EXPECT_EQ((AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = ann})->lobbyPushInfoList.back()->id), bo)
        << "nobody has told her of her new friend";
    for (const auto& [role, other] : {std::pair(ann, "Bob"), {bo, "Ann"}}) {
        const auto friends = AskLobby<LobbyFriendListReq, LobbyFriendListRes>({.roleId = role})->friendsList;
        ASSERT_EQ(friends.size(), 1u);
        EXPECT_EQ(friends[0]->name(), other);
    }

    AskLobby<LobbySendPersionalMailReq, LobbySendPersionalMailRes>(
        {.roleId = ann, ._receiverName = "Bob", ._title = "Tonight", ._content = "At eight"});
    const auto mails = AskLobby<LobbyMailListReq, LobbyMailListRes>({.roleId = bo})->mailList;
    const auto read = [&](const auto& mail) {
        return AskLobby<LobbyReadMailReq, LobbyReadMailRes>({.roleId = bo, .mailId = mail->id});
    };
    EXPECT_EQ(read(mails.back())->content(), "At eight");
    EXPECT_EQ(mails.back()->senderId, ann);

    AskLobby<LobbyRemoveFriendReq, LobbyFriendRes>({.roleId = ann, .targetId = bo});
    for (const int64_t role : {ann, bo})
        EXPECT_TRUE((AskLobby<LobbyFriendListReq, LobbyFriendListRes>({.roleId = role})->friendsList.empty()));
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
    AskLobby<LobbyAddBlackReq, LobbyFriendRes>({.roleId = ann, ._targetName = "Bob"});
    EXPECT_EQ(write(bob, "Ann"), standin::BlockedByThem);
    EXPECT_EQ(write(ann, "Bob"), standin::BlockedByYou);
    EXPECT_EQ((AskLobby<LobbyAddFriendByPushReq, LobbyRequestRes>({.roleId = bob, ._targetRoleName = "Ann"})->ret),
              standin::BlockedByThem);
    AskLobby<LobbyRemoveFriendReq, LobbyFriendRes>({.roleId = ann, .targetId = bob});
    EXPECT_EQ(write(bob, "Ann"), 0);
}

TEST_F(StandInTest, WhoeverStandsInARankingCanBeAskedForHisFriendship)
{
    FindLobby();
    LogIn();
    const auto ask = [&](const std::string& name) {
        return AskLobby<LobbyAddFriendByPushReq, LobbyRequestRes>({.roleId = 1, ._targetRoleName = name})->ret;
    };
    EXPECT_EQ(ask("Private Lund"), 0);
    EXPECT_EQ(ask("newcomer 12"), 0);
    EXPECT_EQ(ask("bo"), 0) << "Bo";
    EXPECT_EQ(ask("Bo"), standin::AreFriends);
    EXPECT_EQ(ask("Private Nobody"), standin::NobodyOfThatName);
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
    const auto enter = [this, number = Battles(2)[0]->id] {
        return AskLobby<EnterBattlecopyReq, EnterBattlecopyRep>({.roleId = 2, .id = number})->errCode;
    };
    EXPECT_EQ(enter(), standin::NotNow) << "nobody has begun it";
    AskLobby<LobbyRoomIntoQueue, LobbyRequestRes>({.roleId = 1, .roomId = room});
    EXPECT_EQ(enter(), 0);
    std::set<int32_t> battles;
    for (const int64_t role : {1, 2})
        for (const auto& battle : Battles(role))
            if (battle->state == LobbyBattlecopyBean::Open) battles.insert(battle->id);
    EXPECT_EQ(battles.size(), 1u);
}

TEST_F(StandInTest, WhoeverHasLeftARoomCantBeSentOutOfHisOwnBattle)
{
    const int64_t room = OpenRoomForTwo();
    const auto sendOut = [&] {
        AskLobby<LobbyKickRoomReq, LobbyRequestRes>({.roleId = 1, .roomId = room, .targetRoleId = 2});
        return Battles(2).empty();
    };
    EXPECT_TRUE(sendOut());
    AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 2, .battlefieldPrototypeId = Ladder});
    EXPECT_FALSE(sendOut()) << "the leader's list was older";
}

TEST_F(StandInTest, WhoeverOpensARoomIsNotLedIntoTheBattleOfThoseWhoHaveBegun)
{
    const int64_t begun = OpenRoomForTwo();
    AskLobby<LobbyRoomIntoQueue, LobbyRequestRes>({.roleId = 1, .roomId = begun});
    LogIn("D@3");
    EXPECT_NE((AskLobby<LobbyJoinRoomReq, LobbyJoinRoomRep>({.roleId = 3, .battlePrototypeId = Ladder})->resultCode), 0)
        << "the list was older";
    AskLobby<LobbyCreateRoomReq, LobbyCreateRoomRep>({.roleId = 3, .roomType = 1, .battlePrototypeId = Ladder});
    ASSERT_EQ(Battles(3).size(), 1u);
    EXPECT_EQ(Battles(3)[0]->state, LobbyBattlecopyBean::InRoom) << "others can still come";
}

TEST_F(StandInTest, WhoeverStartsAloneIsNoLongerShownInHisRoom)
{
    const int64_t room = OpenRoomForTwo();
    const std::string session = LogIn()->_sessionId;
    const auto hasNews = [&] {
        return AskLobby<LobbySynPoolReq, LobbySynPoolRep>({.roleId = 1, ._sessionId = session})
            ->isRefreshRoleActiveBattles;
    };
    EXPECT_TRUE(hasNews());
    EXPECT_FALSE(hasNews());
    AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 2, .battlefieldPrototypeId = Ladder});
    EXPECT_TRUE(hasNews()) << "the other one's window asks for the members only then";
    EXPECT_EQ((AskLobby<LobbyRoomInfoReq, LobbyRoomInfoRep>({.roleId = 1, .roomId = room})->members.size()), 1u);
}

TEST_F(StandInTest, AnAllianceIsCalledAsLongAsItHasCoins)
{
    constexpr int32_t Coins = 20000, Price = 1000;
    Begin("chief");
    LogIn();
    const auto call = [this] {
        return AskLobby<LobbyCreateRoomReq, LobbyCreateRoomRep>(
            {.roleId = 1, .roomType = 2, .battlePrototypeId = AlliancesWar});
    };
    const auto leave = [this](int64_t room) {
        AskLobby<LobbyLeaveRoomReq, LobbyRequestRes>({.roleId = 1, .roomId = room});
    };
    leave(call()->roomId); // before the battle has begun that takes nothing
    for (int32_t left = Coins; left > 0; left -= Price) {
        const auto room = call();
        EXPECT_EQ(room->retCode, 0);
        AskLobby<LobbyRoomIntoQueue, LobbyRequestRes>({.roleId = 1, .roomId = room->roomId});
        leave(room->roomId);
    }
    EXPECT_EQ(call()->retCode, standin::LackCoins);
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
    EXPECT_NE((AskBattle<DeclareWinVoteReq, DeclareWinVoteRep>({.voteType = 1})->retCode), 0) << "nothing is declared";
    EXPECT_EQ((AskBattle<DeclareWinReq, DeclareWinRep>({})->retCode), 0);
    const auto battles = [this] {
        return AskLobby<LobbyRoleInfoReq, LobbyRoleInfoRep>({.roleId = 1, .targetRoleId = 1})
            ->dataStatistics.joinBattleCount;
    };
    EXPECT_EQ(battles(), 0) << "none is lost that still runs";
    EXPECT_EQ((AskBattle<DeclareWinVoteReq, NotifyBattlefieldClose>({.voteType = 1})->result), 1);
    EXPECT_EQ(Battles()[0]->state, LobbyBattlecopyBean::Ended);
    EXPECT_EQ(victories(), (std::vector{1, ForAVictory, 1, 1}));
    EXPECT_EQ(battles(), 1);
    const auto alliance = AskLobby<LobbySelfGangInfoReq, LobbySelfGangInfoRep>({.roleId = 1});
    EXPECT_EQ(std::pair(alliance->enterBattleCount, alliance->championNum), std::pair(1, 1));
    const auto tournament = AskLobby<TournamentGangScoreRankInfoReq, TournamentGangScoreRankInfoRep>({.roleId = 1});
    EXPECT_EQ(tournament->myRank.championCount, 1);
    EXPECT_GT(tournament->myRank.totalCityCnt, 0);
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
    const auto call = [this](int64_t role) {
        return AskLobby<LobbyCreateRoomReq, LobbyCreateRoomRep>(
                   {.roleId = role, .roomType = 2, .battlePrototypeId = AlliancesWar})
            ->retCode;
    };
    EXPECT_EQ(call(Member), standin::NotAllowed);
    EXPECT_EQ(call(Chief), 0);
    EXPECT_EQ(call(Member), 0);
}

TEST_F(StandInTest, WhoeverHasLeftHisAllianceBeginsNoBattleForIt)
{
    Begin("member");
    const std::string session = LogIn()->_sessionId;
    const auto room = AskLobby<LobbyCreateRoomReq, LobbyCreateRoomRep>(
        {.roleId = 1, .roomType = 2, .battlePrototypeId = AlliancesWar});
    EXPECT_EQ(room->retCode, 0) << "nobody plays his chief, who would never call";
    constexpr int32_t OfWars = 3;
    const auto duties = AskLobby<LobbyGangPrivilegeReq, LobbyGangPrivilegeRep>({.roleId = 1})->jobPrivilege;
    EXPECT_TRUE(duties.at(GangDuty::Member)
                    ->groupPrivilege.at(OfWars)
                    ->usablePrivilege.at(standin::AllianceRecord::CallToBattle)
                    ->isOpen);
    EXPECT_EQ((AskLobby<LobbyQuitGangReq, LobbyQuitGangRep>({.roleId = 1})->retCode), 0);
    const auto begin = [&] {
        return AskLobby<LobbyRoomIntoQueue, LobbyRequestRes>({.roleId = 1, .roomId = room->roomId})->ret;
    };
    EXPECT_EQ(begin(), standin::CalledByOthers);
    EXPECT_EQ((AskLobby<LobbyCreateGangReq, LobbyCreateGangRep>({.roleId = 1, ._name = "Otters"})->retCode), 0);
    EXPECT_EQ(begin(), standin::CalledByOthers) << "another one has paid for it";
    const auto waits = [this] {
        return std::ranges::any_of(Battles(), [](const auto& battle) { return battle->battleId == AlliancesWar; });
    };
    EXPECT_TRUE(waits());
    Poll(session);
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
    AskLobby<LobbyCreateRoomReq, LobbyCreateRoomRep>({.roleId = 1, .roomType = 2, .battlePrototypeId = AlliancesWar});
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
    EXPECT_EQ(Hear<CheckMyVoteBoxStateRep>(found)->myVoteBoxState, CheckMyVoteBoxStateRep::VOTEBOX_STATE_HUANGGUAN);
}

TEST_F(StandInTest, NobodyWinsTheFirstBattleByAVoteAgainstIt)
{
    constexpr int32_t No = 2;
    Fight(River, "chief");
    Pass(standin::Hour);
    EXPECT_EQ((AskBattle<DeclareWinReq, DeclareWinRep>({})->retCode), 0);
    EXPECT_EQ((AskBattle<DeclareWinVoteReq, RequestRes>({.voteType = No})->ret), standin::TooFewForVictory);
}

TEST_F(StandInTest, ABattleGivenUpIsNoMoreAmongThoseOfTheAlliance)
{
    Begin("chief");
    LogIn();
    const auto call = AskLobby<LobbyCreateRoomReq, LobbyCreateRoomRep>(
        {.roleId = 1, .roomType = 2, .battlePrototypeId = AlliancesWar});
    AskLobby<LobbyRoomIntoQueue, LobbyRequestRes>({.roleId = 1, .roomId = call->roomId});
    const auto count = [this] {
        return AskLobby<LobbyGangBattleInfoReq, LobbyGangBattleInfoRep>({.roleId = 1})->gangBattleList.size();
    };
    Enter(*Battles()[0]);
    EXPECT_EQ(count(), 1u);
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    EXPECT_EQ(count(), 0u);
}

TEST_F(StandInTest, WhoeverHasGivenUpABattleBeginsAnotherOne)
{
    for (const int32_t battlefield : {River, Isles}) {
        Fight(battlefield, "new");
        const int32_t givenUp = Battles()[0]->id;
        AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
        network->DisconnectBattleField();
        AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 1, .battlefieldPrototypeId = battlefield});
        EXPECT_NE(Battles()[0]->id, givenUp);
    }
    LogIn("D@2");
    AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 2, .battlefieldPrototypeId = Isles});
    EXPECT_EQ(Battles(2)[0]->id, Battles()[0]->id) << "everybody meets there";
}

TEST_F(StandInTest, WhoeverHasGivenUpAWarDoesNotComeBackWhileHisAllianceFights)
{
    enum { Running = 2, Left = 5 };
    Begin("chief");
    LogIn();
    LogIn("D@2");
    const auto call = AskLobby<LobbyCreateRoomReq, LobbyCreateRoomRep>(
        {.roleId = 1, .roomType = 2, .battlePrototypeId = AlliancesWar});
    AskLobby<LobbyJoinRoomReq, LobbyJoinRoomRep>({.roleId = 2, .battlePrototypeId = AlliancesWar});
    AskLobby<LobbyRoomIntoQueue, LobbyRequestRes>({.roleId = 1, .roomId = call->roomId});
    const LobbyBattlecopyBean war = *Battles()[0];
    Enter(war, 2, "Bo");
    Enter(war);
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    for (const auto& [role, state] : {std::pair(1, Left), {2, Running}}) {
        const auto listed = AskLobby<LobbyGangBattleInfoReq, LobbyGangBattleInfoRep>({.roleId = role})->gangBattleList;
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
    const int64_t begun = standin::Now();
    LogIn();
    const auto messages = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
    const auto question = std::ranges::find(messages, standin::Inbox::BeChallenged, &LobbyPushInfo::type);
    ASSERT_NE(question, messages.end());
    EXPECT_GE((*question)->time, begun) << "the alliance may have been founded just before";
    AskLobby<LobbyMeetbattleAcceptChallengeReq, LobbyRequestRes>({.roleId = 1, .id = (*question)->id});
    const int32_t war = standin::Battles().On(AlliancesWar, 1);
    AskLobby<LobbyHandleMeetBattleReq, LobbyHandleMeetBattleRep>({.roleId = 1, .instanceId = war, .join = true});
    Enter(*Battles()[0]);
    const auto listed = AskLobby<LobbyGangBattleInfoReq, LobbyGangBattleInfoRep>({.roleId = 1})->gangBattleList;
    ASSERT_EQ(listed.size(), 1u);
    EXPECT_EQ(listed[0]->battleInstanceId, war);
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
    const auto find = [this](int32_t kind) {
        const auto messages = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
        const auto found = std::ranges::find(messages, kind, &LobbyPushInfo::type);
        return found == messages.end() ? nullptr : *found;
    };
    AskLobby<LobbyMeetbattleAcceptChallengeReq, LobbyRequestRes>(
        {.roleId = 1, .id = find(standin::Inbox::BeChallenged)->id});
    standin::Battles wars;
    wars.End(wars.On(AlliancesWar, 1));
    const LobbyHandleMeetBattleReq::Data join{.roleId = 1, .instanceId = wars.On(AlliancesWar, 1), .join = true};
    EXPECT_EQ((AskLobby<LobbyHandleMeetBattleReq, LobbyRequestRes>(join)->ret), standin::NotNow);
    EXPECT_TRUE(find(standin::Inbox::JoinChallengedBattle));
    AskLobby<LobbyCollectBattlefiledRewardReq, LobbyCollectBattlefiledRewardRes>(
        {.roleId = 1, .instanceId = Battles()[0]->id});
    EXPECT_EQ((AskLobby<LobbyHandleMeetBattleReq, LobbyHandleMeetBattleRep>(join)->battleDetail.battleId),
              AlliancesWar);
    EXPECT_FALSE(find(standin::Inbox::JoinChallengedBattle));
}

TEST_F(StandInTest, AVoteDoesNotWaitForTheLandOfAnAlliance)
{
    constexpr int32_t No = 2;
    Fight(AlliancesWar, "owner");
    const auto own = AskBattle<EnterWorld, SynCityList>({})->cities;
    ASSERT_EQ(own.size(), 2u);
    AskBattle<CreateGangCityReq, SynCityList>({.id = own[1]->id});
    PassUntilVote();
    for (int vote = 0; vote < 2; vote++) {
        EXPECT_EQ((AskBattle<DeclareWinReq, DeclareWinRep>({})->retCode), 0);
        EXPECT_EQ((AskBattle<DeclareWinVoteReq, RequestRes>({.voteType = No})->ret), standin::TooFewForVictory);
    }
}

TEST_F(StandInTest, AChiefIsNotRefusedHisOwnCommand)
{
    Fight(AlliancesWar, "chief");
    const auto refusals = Ear<RequestRes>::Make();
    network->SendProtocol<ChangeGangMemberDuty>({.targetId = 1, .duty = {GangDuty::Chief}});
    AskBattle<LogicGangMembersReq, LogicGangMembersRep>({});
    EXPECT_TRUE(refusals->heard.empty());
}

TEST_F(StandInTest, WhoeverIsMadeASoldierInABattleIsNoOfficerInTheLobby)
{
    static constexpr int64_t Bo = 2;
    Fight(AlliancesWar, "chief");
    LogIn("D@2");
    const auto dutyAfter = [this](uint8_t given) {
        network->SendProtocol<ChangeGangMemberDuty>({.targetId = Bo, .duty = {given}});
        AskBattle<LogicGangMembersReq, LogicGangMembersRep>({});
        const auto members = AskLobby<LobbySelfGangInfoReq, LobbySelfGangInfoRep>({.roleId = 1})->memberList;
        return (*std::ranges::find(members, Bo, &LobbyGangMember::id))->duty.value;
    };
    EXPECT_EQ(dutyAfter(GangDuty::Official), GangDuty::Member);
    EXPECT_EQ(dutyAfter(GangDuty::DeputyChief), GangDuty::DeputyChief);
    EXPECT_EQ(dutyAfter(GangDuty::Official), GangDuty::Official);
}

TEST_F(StandInTest, TheMembersOfAnAllianceAreTheSameInABattle)
{
    Begin("member");
    LogIn();
    Enter(*Battles()[0]);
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
    EXPECT_EQ(takePart(), (std::map<std::string, bool>{{"Ann", false}, {"Captain Lind", false}}));
}

TEST_F(StandInTest, WhoeverLeavesAnAllianceAfterABattleIsNoMemberInItAnyMore)
{
    static constexpr int64_t Bo = 2;
    Fight(Isles, "chief");
    const LobbyBattlecopyBean battle = *Battles()[0];
    LogIn("D@2");
    Enter(battle, Bo, "Bo");
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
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
    const auto changes = Ear<NotifyChange>::Make();
    AskLobby<LobbySaveNameReq, LobbySaveNameRep>({.roleId = 1, ._name = "Dora"});
    AskBattle<NotifyChangeNameReq, NotifyChangeNameRep>({});
    EXPECT_EQ(known(), "Dora");
    const auto isDoras = [](const auto& change) { return change->mapObj._pName == "Dora"; };
    EXPECT_TRUE(std::ranges::any_of(changes->heard, isDoras)); // the raiders' change meanwhile, too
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
    EXPECT_TRUE(std::ranges::any_of(AskBattle<BattlefieldAllGangsReq, BattlefieldAllGangsRes>({})->gangList, isFull));
    EXPECT_TRUE(std::ranges::none_of(AskBattle<GangRecommendReq, GangRecommendRes>({})->gangList, isFull));
}

TEST_F(StandInTest, PeaceNeedsBothPlayers)
{
    FindLobby();
    LogIn();
    LogIn("D@2", "Bob");
    for (const auto& [role, name] : {std::pair(1, "Ann"), {2, "Bob"}}) {
        AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = role, .battlefieldPrototypeId = Isles});
        Enter(*Battles(role)[0], role, name);
    }
    // Gives what was before.
    const auto ask = [this](int32_t relation) {
        return AskBattle<ReqAddRelation, AddRelationRes>({.typeId = relation, ._addname = "Ann"})->fromRelationType;
    };
    ask(ReqAddRelation::ToEnemy);
    ask(ReqAddRelation::ToNeutral);
    EXPECT_EQ(ask(ReqAddRelation::ToNeutral), ReqAddRelation::ToEnemy) << "she hasn't agreed";
    const auto told = AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList;
    const auto& asked = told.back();
    EXPECT_THAT(asked->_content, testing::HasSubstr("TOLD_NEUTRALITY"));
    EXPECT_THAT(told.at(told.size() - 2)->_content, testing::HasSubstr("TOLD_WAR"));
    AskBattle<ResponseRelation, RelationChange>({.select = ResponseRelation::Agree,
                                                 .typeId = ReqAddRelation::ToNeutral,
                                                 .srcRole = asked->id,
                                                 .sceneId = Battles()[0]->id,
                                                 .roleId = 1});
    EXPECT_EQ(ask(ReqAddRelation::ToNeutral), ReqAddRelation::ToNeutral);
}

TEST_F(StandInTest, TheEnemyProposesPeaceOnce)
{
    FindLobby();
    LogIn();
    AskLobby<LobbySingleRoleIntoQueue, LobbyRequestRes>({.roleId = 1, .battlefieldPrototypeId = 1});
    const auto proposal = [this] {
        return AskLobby<LobbyPushInfoReq, LobbyPushInfoRep>({.roleId = 1})->lobbyPushInfoList.back();
    };
    const auto first = proposal();
    EXPECT_TRUE(first->isNew);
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
    EXPECT_EQ(Battles()[0]->state, LobbyBattlecopyBean::Ended) << "a room has hidden it";
    for (const bool isFirst : {true, false}) {
        const auto reply = AskLobby<LobbyCollectBattlefiledRewardReq, LobbyCollectBattlefiledRewardRes>(
            {.roleId = 1, .instanceId = battles[0]->id});
        EXPECT_EQ(reply->retCode == 0, isFirst);
        EXPECT_EQ((AskLobby<LobbySynRoleInfoReq, LobbySynRoleInfoRep>({.roleId = 1})->money),
                  before + result().lobbyMoney);
    }
    EXPECT_TRUE(result().state);
    const auto history = AskLobby<LobbyBattlefieldHistoryReq, LobbyBattlefieldHistoryRes>({.roleId = 1})->battlefields;
    EXPECT_EQ(std::ranges::count(history, battles[0]->id, &BattlefieldHistoryCard::id), 1);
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
        const Vector2D corner{view.target.x - 100, view.target.y - 100};
        auto seen =
            AskBattle<EnterWorld, MoveToEnter>({.view = {.bottomLeft = corner, .viewSize = {200, 200}}})->enterList;
        std::erase_if(seen, [](const auto& object) { return object->id.owner != 1; }); // the enemy patrols
        return seen;
    };
    const auto troops = enter();
    ASSERT_FALSE(troops.empty());
    const auto& state = *troops.front();
    AskBattle<MoveTo, MoveBroadcast>({.id = state.id, .toList = {{state.curpos.x + 9, state.curpos.y}}});

    servers->CutBattles();
    ASSERT_TRUE(Wait([&] { return !boxes.empty(); }));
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
    const auto city = std::ranges::find_if(shared, [](const auto& seen) { return MapObjId::isGang(seen->id.owner); });
    ASSERT_NE(city, shared.end());
    EXPECT_NE((AskBattle<AbandonCityAndMiracleToNpcReq, RequestRes>({.id = own[0]->id})->ret), 0) << "the last one";
    EXPECT_EQ((AskBattle<ReturnCityAndMiracleToRoleReq, SynCityList>({.id = (*city)->id})->cities.size()), 2u);
}

TEST_F(StandInTest, ABattleRefusesWhatCantBe)
{
    constexpr int32_t Tank = 1003;
    const standin::Published content(TestContent());
    standin::World world(content, thread, {});
    standin::BattleServer battles(thread, world, [] { return std::string(); });
    Hear<Challenge>([&] { network->ConnectBattleField(battles.Address()); });
    AskBattle<EnterBattleFromLobbyReq, SynRoleView>({._userName = "Ann", .roleId = 1, .battleId = Isles});
    const auto cities = AskBattle<EnterWorld, SynCityList>({})->cities;
    ASSERT_EQ(cities.size(), 1u);

    const BubbleEvent taxes{.type = BubbleEvent::Type_Tax, .id = cities[0]->id, .state = BubbleEvent::State_Trigger};
    for (const bool isFirst : {true, false})
        EXPECT_NE((AskBattle<BubbleEventOprateReq, BubbleEventOprateRes>({.bubble = taxes})->goods.empty()), isFirst);

    EXPECT_NE((AskBattle<CreateCommonBuildingReq, RequestRes>({.type = Tank, .pos = cities[0]->pos})->ret), 0);

    // Whoever has lost all centres keeps what stood around them.
    MapObjId market;
    thread.Run([&] {
        standin::Player& ann = battles.battles->begin()->second.players.at(1);
        std::vector<MapObjId> centres;
        for (const standin::Unit& unit : ann.field.Units())
            if (unit.state.id.owner == 1) {
                if (standin::BranchOf(unit.state) == standin::Branch::Centre) centres.push_back(unit.state.id);
                if (unit.state.objAttr.weaType == standin::Weapon::Market) market = unit.state.id;
            }
        for (const MapObjId& centre : centres)
            ann.field.conquests.Give(ann.side, centre, standin::Forces::Raiders);
    });
    EXPECT_NE((AskBattle<UpgradeBuildingReq, RequestRes>({.targetId = market})->ret), 0);
    thread.Run([&] {
        const auto& told = world.Make(1).Kept<standin::Inbox>().messages;
        EXPECT_EQ(told.back()->type, standin::Inbox::PlayerOwnNoneCity) << "and hears of it in the lobby, too";
    });
}

// --- What a battle offers

namespace {

using standin::Purse;

class BattleOffersTest : public StandInTest {
protected:
    void SetUp() override
    {
        constexpr int64_t Year2026 = 1'780'000'000'000; // what the tables offer for a time is on
        NetworkTest::SetUp();
        engine::Clock::SetDeviceTime(Year2026);
        Session::EnterBattleData =
            Share(EnterBattleFromLobbyReq::Data{.battleId = battle}); // the client watches its line
        thread.Run([&] { world.Make(1).cities = 2; });
        Hear<Challenge>([&] { network->ConnectBattleField(battles.Address()); });
        AskBattle<EnterBattleFromLobbyReq, SynRoleView>({._userName = "Ann", .roleId = 1, .battleId = battle});
        AskBattle<EnterWorld, SynCityList>({});
        thread.Run([&] {
            Give(Ann(), {{GT_MONEY, 90000}, {GT_STEEL, 9000}, {GT_PEOPLE, 3000}, {GT_DIAMOND, 900}, {GT_CRYSTAL, 900}});
        });
    }

    void TearDown() override
    {
        NetworkTest::TearDown();
        Session::EnterBattleData = nullptr;
    }

    standin::Player& Ann() { return battles.battles->begin()->second.players.at(1); }
    void PlayAs(int64_t role)
    {
        Hear<Challenge>([&] { network->ConnectBattleField(battles.Address()); });
        AskBattle<EnterBattleFromLobbyReq, SynRoleView>({.roleId = role, .battleId = battle});
    }
    // A level of the lobby's trees.
    void Learn(int32_t tech)
    {
        thread.Run([&] { Give(Ann(), {{GT_GOLD, 900}}); });
        AskBattle<LobbyTechTreesUpLevelReq, LobbyTechTreesRep>({.techId = tech});
        for (int i = 0; i < 2; i++) // a minute is free
            AskBattle<LobbyTechTreesQuickReq, LobbyTechTreesRep>({.techId = tech});
    }
    // How good what she owns makes her troops, by weapon.
    std::map<int32_t, standin::Levels::Strength> Strengths()
    {
        network->SendProtocol<NoticeTechChangeReq>({.roleId = 1});
        AskBattle<NationalInfoReq, NationalInfoRes>({});
        std::map<int32_t, standin::Levels::Strength> strengths;
        thread.Run([&] { strengths = Ann().side.techs; });
        return strengths;
    }
    // Her battle would hear of it within a second.
    const standin::Alliance& JoinAlliance()
    {
        standin::Alliance& own = world.alliances.Found("Red Wolves", "");
        world.alliances.Join(1, own);
        Ann().side.alliance = own.id;
        return own;
    }
    // There is one that an alliance can build on: the enemy's.
    MapObjId Centre()
    {
        return std::ranges::find(Ann().field.Units(), int32_t{standin::Weapon::AllianceCentre},
                                 [](const auto& unit) { return unit.state.objAttr.weaType; })
            ->state.id;
    }
    MapObjId TakeCentre(int64_t by = 1)
    {
        MapObjId taken;
        thread.Run([&] {
            constexpr float Everything = 1e6;
            auto& field = Ann().field;
            field.fights.Devastate(by, field.Sides().at(standin::Forces::Enemy).area, Everything);
            field.conquests.Capture(by, Centre());
            field.Pass(0.2f);
            taken = Centre();
        });
        return taken;
    }
    // With the nuclear weapon.
    void AimAtEnemy()
    {
        int32_t area = 0;
        thread.Run([&] {
            auto& field = Ann().field;
            const EnterAttr citadel = field.land.Citadel()->state;
            field.conquests.Give(field.Join(citadel.id.owner, ""), citadel.id, 1);
            CompleteWeapon(Ann());
            area = field.Sides().at(standin::Forces::Enemy).area;
        });
        AskBattle<LogicNuclearChooseAreaReq, LogicNuclearChooseAreaRes>({.areaId = area});
    }
    Purse::Goods Owned()
    {
        Purse::Goods all;
        thread.Run([&] {
            all = Ann().role.purse.All();
            all[GT_MONEY] = Ann().staff.money; // gold is another
            for (const auto& [id, count] : StockOf(Ann()))
                all[id] += count;
        });
        return all;
    }
    // What an order takes. What it brings is below 0.
    Purse::Goods CostOf(const std::function<void()>& order)
    {
        Purse::Goods cost = Owned();
        order();
        for (const auto& [id, count] : Owned())
            cost[id] -= count;
        std::erase_if(cost, [](const auto& each) { return each.second == 0; });
        return cost;
    }
    // For requests that nobody answers when all is well.
    template <class Request>
    Purse::Goods CostOf(const typename Request::Data& request)
    {
        return CostOf([&] {
            network->SendProtocol<Request>(request);
            AskBattle<NationalInfoReq, NationalInfoRes>({}); // nobody is told that unasked
        });
    }
    template <class Offer>
    static Purse::Goods Shown(const Offer& offer)
    {
        Purse::Goods price;
        if (offer.money > 0) price[GT_MONEY] = offer.money;
        for (const auto& [id, count] : offer.ress)
            price[id] += count;
        return price;
    }
    // All of that kind, the newest last. Whatever is being done to buildings is done then.
    std::vector<MapObjId> FindAll(int32_t weapon)
    {
        std::vector<MapObjId> found;
        thread.Run([&] {
            standin::Player& ann = Ann();
            for (const auto& unit : std::vector(ann.field.Units()))
                ann.field.works.Finish(ann.side, unit.state.id);
            ann.field.Pass(0.2f);
            for (const auto& unit : ann.field.Units())
                if (unit.state.id.owner == 1 && unit.state.objAttr.weaType == weapon) found.push_back(unit.state.id);
        });
        return found;
    }
    MapObjId Find(int32_t weapon) { return FindAll(weapon).back(); }
    EnterAttr Look(const MapObjId& id)
    {
        EnterAttr state;
        thread.Run([&] { state = Ann().field.Find(id)->state; });
        return state;
    }

    int32_t battle = 2; // Three Isles
    const standin::Published content{TestContent()};
    standin::World world{content, thread, {}};
    standin::BattleServer battles{thread, world, [] { return std::string(); }};
};

class FirstBattleTest : public BattleOffersTest {
protected:
    FirstBattleTest() { battle = 1; }
};

}

// The client has a way to the place for these kinds alone.
TEST_F(BattleOffersTest, WhoIsAttackedCanLookAtThePlace)
{
    thread.Run([&] {
        const auto& units = Ann().field.Units();
        standin::Unit city = *std::ranges::find(units, 1, [](const auto& unit) { return unit.state.id.owner; });
        city.seenBy.clear();
        for (const int64_t by : {standin::Forces::Enemy, standin::Forces::Raiders, standin::Forces::Raiders})
            Ann().field.fights.onAttack(by, city);
        std::vector<Vector2D> places;
        for (const auto& told : Ann().role.Kept<standin::Inbox>().messages)
            if (told->type == standin::Inbox::BuildUnderAttack) places.push_back(told->pos);
        EXPECT_EQ(places, std::vector(2, city.state.curpos)) << "one for players, one for raiders";
    });
}

TEST_F(BattleOffersTest, NobodyGetsTheLandThatVotesWithoutAFight)
{
    thread.Run([&] {
        standin::Battlefield& field = Ann().field;
        const auto land = [&] {
            return std::ranges::count(field.land.Holders(), 1, [](const auto& each) { return each.second; });
        };
        const auto before = land();
        std::vector<EnterAttr> villages;
        for (const standin::Unit& unit : field.Units())
            if (unit.state.objAttr.weaType == standin::Weapon::Works && MapObjId::isNpc(unit.state.id.owner))
                villages.push_back(unit.state);
        EXPECT_FALSE(villages.empty());
        for (const EnterAttr& village : villages) {
            field.Drop(Ann().side, standin::Weapon::Infantry, {village.curpos.x + 30, village.curpos.y});
            const MapObjId id = field.Units().back().state.id;
            field.marches.Order(
                Ann().side, id,
                {.eventType = standin::Marches::Capture, .despos = village.curpos, .targetId = village.id});
        }
        for (int second = 0; second < 30; ++second)
            field.Pass(1);
        EXPECT_EQ(land(), before);
    });
}

TEST_F(FirstBattleTest, WhoeverHasReachedAllGoalsWinsAlsoWithoutClaimingThem)
{
    thread.Run([&] {
        for (const Mission& mission : content.ReadTable<TMission>("tmission")._data)
            if (mission.battleId == battle) Ann().staff.reached.insert(mission.id);
    });
    const auto pass = [&] {
        thread.Run([&] {
            Ann().told = {};
            Ann().battle.nextLook = 0;
        });
    };
    Hear<SynRoleInfo>(pass);
    EXPECT_EQ(Ann().staff.submitted.size(), 0u) << "he may still claim them";
    PassAMinute();
    Hear<NotifyBattlefieldClose>(pass);
    EXPECT_EQ(Ann().staff.submitted.size(), Ann().staff.reached.size());
}

TEST_F(FirstBattleTest, ABuildingCountsWhenItStands)
{
    constexpr int32_t SupplyFactory = 2024;
    thread.Run([&] { Ann().staff.submitted = {1, 2}; });
    const auto state = [&] {
        return AskBattle<LogicSynMissionDataReq, LogicSynMissionDataRep>({})->curMissionList.front()->state;
    };
    const Vector2D place = Look(Find(standin::Weapon::City)).curpos;
    CostOf<CreateCommonBuildingReq>({.type = SupplyFactory, .pos = place});
    EXPECT_EQ(state(), 0);
    const MapObjId factory = Find(SupplyFactory);
    EXPECT_EQ(state(), 1);
    thread.Run([&] { Ann().field.conquests.Give(Ann().side, factory, standin::Forces::Raiders); });
    EXPECT_EQ(state(), 1) << "what was reached stays so";
}

TEST_F(BattleOffersTest, PeaceIsMadeForOneBattle)
{
    const auto isAtWar = [this] {
        bool areFoes = false;
        thread.Run([&] { areFoes = Ann().field.diplomacy.AreFoes(1, standin::Forces::Enemy); });
        return areFoes;
    };
    const auto agree = [this](int32_t where) {
        CostOf<ResponseRelation>({.select = ResponseRelation::Agree,
                                  .typeId = ResponseRelation::ToNeutral,
                                  .srcRole = standin::Forces::Enemy,
                                  .sceneId = where,
                                  .roleId = 1});
    };
    const auto comeBack = [this] {
        Hear<Challenge>([&] { network->ConnectBattleField(battles.Address()); });
        AskBattle<EnterBattleFromLobbyReq, SynRoleView>({._userName = "Ann", .roleId = 1, .battleId = battle});
    };
    agree(standin::Battles::FirstBattlefield);
    EXPECT_TRUE(isAtWar());
    comeBack();
    EXPECT_TRUE(isAtWar());
    agree(world.Kept<standin::Battles>().On(battle, 1));
    EXPECT_FALSE(isAtWar());
    AskBattle<ReqAddRelation, AddRelationRes>({.typeId = ReqAddRelation::ToEnemy, ._addname = "Marshal Oduya"});
    EXPECT_TRUE(isAtWar());
    comeBack();
    EXPECT_TRUE(isAtWar()) << "it was he who has ended it";

    agree(world.Kept<standin::Battles>().On(battle, 1));
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    network->DisconnectBattleField();
    ASSERT_TRUE(Wait([&] {
        bool isOver = false;
        thread.Run([&] { isOver = battles.battles->empty(); });
        return isOver;
    }));
    comeBack();
    EXPECT_TRUE(isAtWar()) << "whoever has given up begins anew";
}

TEST_F(BattleOffersTest, OfficersGoAlongIntoTheNextBattle)
{
    thread.Run([&] { EXPECT_FALSE(Ann().staff.officers.empty()) << "she has still to choose"; });
    CostOf<LogicOfficerModifyReq>({.officerList = {101, 102}});
    thread.Run([&] {
        const standin::Player next(Ann().role, Ann().battle, Ann().side);
        EXPECT_EQ(next.staff.officers, (std::set<int32_t>{101, 102}));
    });
}

TEST_F(BattleOffersTest, OfficersRiseWithTheVictoriesOfTheirTroops)
{
    constexpr int32_t Fighting = 101, Resting = 102;
    thread.Run([&] {
        for (const int32_t officer : {Fighting, Resting})
            Give(Ann(), {{standin::Officers::ItemOf(officer), 1}});
    });
    CostOf<LogicOfficerModifyReq>({.officerList = {Fighting}});
    thread.Run([&] {
        for (int i = 0; i < 11; i++)
            Ann().field.fights.onLoss(1, {.id = {standin::Forces::Enemy, 1}});
    });
    std::map<int32_t, std::pair<int32_t, int32_t>> levels;
    for (const auto& officer : AskBattle<LogicOfficerReq, LogicOfficerRep>({})->officerList)
        levels[officer->id] = {officer->level, officer->exp};
    EXPECT_EQ(levels[Fighting], std::pair(2, 20));
    EXPECT_EQ(levels[Resting], std::pair(1, 0));
}

TEST_F(BattleOffersTest, AnOfficerMakesACityOfTheAllianceStrongerAsLongAsItHasIt)
{
    constexpr int32_t Officer = 101;
    const auto cities = [this] { return AskBattle<QueryAllGangOfficerReq, QueryAllGangOfficerRep>({})->gangCityList; };
    const auto officerSent = [this] { return AskBattle<LogicOfficerReq, LogicOfficerRep>({})->gangOfficerId; };
    MapObjId city = Find(standin::Weapon::City);
    thread.Run([&] {
        JoinAlliance();
        Give(Ann(), {{standin::Officers::ItemOf(Officer), 1}});
    });
    EXPECT_TRUE(cities().empty()) << "the player's own city isn't the alliance's";
    thread.Run([&] {
        Ann().field.conquests.Share(Ann().side, city);
        city = Ann().field.Units().back().state.id;
    });
    ASSERT_EQ(cities().size(), 1u);
    const int32_t hitPoints = Look(city).objAttr.maxHp;
    const AddGangOfficerBattleReq::Data order{.officerId = Officer, .cityId = cities()[0]->cityId};
    EXPECT_EQ((AskBattle<AddGangOfficerBattleReq, AddGangOfficerBattleRep>(order)->retCode), 0);
    EXPECT_EQ(officerSent(), Officer);
    EXPECT_EQ(cities()[0]->officerInfoList.size(), 1u);
    EXPECT_EQ(Look(city).objAttr.maxHp, hitPoints * 11 / 10);
    thread.Run([&] { Ann().field.conquests.Give(Ann().field.Join(city.owner, ""), city, 1); });
    EXPECT_EQ(officerSent(), 0) << "he is back, too";
}

// Another tree costs gems.
TEST_F(BattleOffersTest, WhatIsLearntDuringABattleChoosesTheTreeOfTheNext)
{
    constexpr int32_t Tech = 301;
    const auto chosen = [this] { return AskBattle<ChooseTechTreesDiamondReq, ChooseTechTreesDiamondRep>({})->type; };
    EXPECT_EQ(chosen(), standin::Tankers);
    Learn(Tech);
    EXPECT_EQ(chosen(), standin::Tankers);
    thread.Run([&] {
        standin::Player next(Ann().role, Ann().battle, Ann().side);
        EXPECT_EQ(TreeOf(next, content.ReadTable<TTechTreesInfo>("ttech_trees_info")), standin::Gunners);
    });
}

TEST_F(BattleOffersTest, TheFirstTreeOfOnesOwnCostsNothingAndNothingIsLostWithoutOne)
{
    const auto tree = [this] { return *AskBattle<ChooseTechTreesDiamondReq, ChooseTechTreesDiamondRep>({}); };
    const auto reset = [this] { return AskBattle<ChooseTechTreesReq, ChooseTechTreesRep>({})->code; };
    EXPECT_EQ(tree().diamond, 0);
    EXPECT_EQ(reset(), 0);
    EXPECT_EQ(tree().type, standin::Tankers) << "the given one, until there is another";
    AskBattle<SyncTechTreesReq, SyncTechTreesRep>({.type = standin::Gunners});
    EXPECT_EQ(tree().type, standin::Gunners);
    EXPECT_GT(tree().diamond, 0);
    EXPECT_EQ(reset(), 0);
    EXPECT_EQ(tree().type, standin::Gunners) << "he has closed the window";
    EXPECT_EQ(tree().diamond, 0) << "he has paid for the next one";
}

TEST_F(BattleOffersTest, ComradesSeeWithWhichTreeSheFights)
{
    thread.Run([&] { JoinAlliance(); });
    AskBattle<SyncTechTreesReq, SyncTechTreesRep>({.type = standin::Gunners});
    EXPECT_EQ((AskBattle<LogicGangMembersReq, LogicGangMembersRep>({})->gangMemberList.at(0)->treeType),
              standin::Gunners);
}

TEST_F(BattleOffersTest, WhoeverLosesACityAgainKeepsTheRewardOfTheStory)
{
    static constexpr int32_t Bridges = 2;
    const auto state = [this] {
        return AskBattle<LogicBattlePlotReq, LogicBattlePlotRep>({})->battlePlotReward.at(Bridges)->state;
    };
    EXPECT_EQ(state(), 0);
    thread.Run([&] {
        for (int i = 0; i < 10; i++)
            Ann().field.fights.onLoss(1, {.id = {standin::Forces::Enemy, 1}});
    });
    EXPECT_EQ(state(), 1);
    thread.Run([&] {
        standin::Player& ann = Ann();
        const MapObjId lost = ann.field.land.CitiesOf(ann.side).cities.front()->id;
        ann.field.conquests.Give(ann.side, lost, standin::Forces::Raiders);
    });
    EXPECT_EQ(state(), 1);
}

TEST_F(BattleOffersTest, WhoeverComesBackReadsWhatHappened)
{
    AskBattle<LogicBattlePlotReq, LogicBattlePlotRep>({}); // all that greeted him has come
    thread.Run([&] {
        standin::AllianceRecord::Of(world, JoinAlliance()).Tell(LobbyLog::eGangmMember, "##ALLIANCE_LOG_LEFT", "Bo");
        for (const int32_t instance : {1, 2})
            Ann().field.fights.onLoss(1, {.id = {standin::Forces::Enemy, instance}});
    });
    const auto attacks = [this] { return AskBattle<EnterWorld, SynRoleLog>({})->logListMap.at(1)->logs; };
    const auto told = attacks();
    ASSERT_EQ(told.size(), 2u);
    EXPECT_GT(told[0]->id, told[1]->id) << "the newest first";
    const auto alliances = AskBattle<GangLogListReq, GangLogListRes>({.type = 9})->logs;
    ASSERT_EQ(alliances.size(), 2u);
    EXPECT_GT(alliances[0]->id, alliances[1]->id) << "there, too";
    const auto notices = AskBattle<GangLogListReq, GangLogListRes>({.type = 12})->logs;
    ASSERT_EQ(notices.size(), 1u) << "what the lobby tells";
    EXPECT_LT(notices[0]->id, told[1]->id) << "whoever opens it hasn't read an event of his own";
    AskBattle<DelRoleLogReq, DelRoleLogRes>({.ids = {told[0]->id}});
    EXPECT_EQ(attacks().size(), 1u);
}

TEST_F(BattleOffersTest, TheEventsNameWhatWasTakenAndWhatTheNuclearWeaponHit)
{
    AskBattle<LogicBattlePlotReq, LogicBattlePlotRep>({}); // all that greeted her has come
    const auto events = [this] {
        std::vector<std::string> titles;
        for (const auto& event : AskBattle<EnterWorld, SynRoleLog>({})->logListMap.at(1)->logs)
            titles.push_back(event->_title);
        return titles;
    };
    const std::string name = Look(TakeCentre())._name;
    const auto titles = events();
    EXPECT_EQ(titles.front(), standin::TextAbout("Ann", "##LOG_CAPTURED", name));
    EXPECT_GT(std::ranges::count(titles, standin::TextAbout("##WEAPON_1003", "##LOG_WON_TROOP")), 0);
    AimAtEnemy();
    PassAMinute();
    EXPECT_TRUE(Wait([&] {
        return std::ranges::any_of(events(), [](const auto& title) { return title.find("LOG_STRIKE") != title.npos; });
    }));
    // What she has shared with her alliance is hers, too.
    thread.Run([&] {
        JoinAlliance();
        Ann().field.conquests.Share(Ann().side, Centre());
    });
    TakeCentre(standin::Forces::Enemy);
    EXPECT_EQ(events().front(), standin::TextAbout("Marshal Oduya", "##LOG_CAPTURED", name));
}

TEST_F(BattleOffersTest, EachBattleTellsItsStoryFromTheBeginning)
{
    static constexpr int32_t Landing = 1;
    thread.Run([&] { Ann().staff.done.Add(battle, standin::DeedKind::KillArmy, 0, 3); });
    AskBattle<LogicTakeBattlePlotRewardReq, LogicTakeBattlePlotRewardRep>({.plotId = Landing});
    EXPECT_NE((AskBattle<LogicTakeBattlePlotRewardReq, RequestRes>({.plotId = Landing})->ret), 0);
    thread.Run([&] {
        world.Kept<standin::Battles>().End(Ann().battle.id);
        battles.battles->clear();
    });
    AskBattle<EnterBattleFromLobbyReq, SynRoleView>({._userName = "Ann", .roleId = 1, .battleId = battle});
    const auto story = AskBattle<LogicBattlePlotReq, LogicBattlePlotRep>({});
    EXPECT_EQ(story->curId, Landing);
    EXPECT_EQ(story->battlePlotReward.at(Landing)->state, 0);
}

TEST_F(BattleOffersTest, BuildingsCostWhatTheListsShow)
{
    constexpr int32_t MostLevels = 3;
    Vector2D place = Look(Find(standin::Weapon::City)).curpos;
    const auto list = AskBattle<BuildBuildingListReq, BuildingListRes>({.id = Find(standin::Weapon::City)});
    ASSERT_FALSE(list->createUnitInfoList.empty());
    for (const auto& offer : list->createUnitInfoList) {
        place.x += 10;
        EXPECT_EQ(CostOf<CreateCommonBuildingReq>({.type = offer->type, .pos = place}), Shown(*offer)) << offer->type;
        const MapObjId id = Find(offer->type);
        for (int32_t level = 1; level < MostLevels; level++) {
            const auto next = AskBattle<CommonBuildLevelupInfoReq, CommonBuildLevelUpInfoRes>({.id = id});
            if (next->money == 0) break;
            const int32_t hitPoints = Look(id).objAttr.maxHp;
            EXPECT_EQ(CostOf<UpgradeBuildingReq>({.targetId = id}), Shown(*next)) << offer->type;
            Find(offer->type);
            EXPECT_EQ(Look(id).level, level + 1);
            EXPECT_GT(Look(id).objAttr.maxHp, hitPoints) << "a better building stands more";
        }
    }
}

TEST_F(BattleOffersTest, ACityOffersTheSameOnTheMapAsInItsWindow)
{
    for (const auto& city : AskBattle<EnterWorld, SynCityList>({})->cities) {
        const auto count = [](const auto& list) { return list->createUnitInfoList.front()->currnum; };
        EXPECT_EQ(count(AskBattle<BuildBuildingListReq, BuildingListRes>({.id = city->id})),
                  count(AskBattle<BuildListInfoReq, BuildListInfoRes>({.id = city->id})))
            << city->name();
    }
}

TEST_F(BattleOffersTest, WorksStandInTheAreaOfTheirCity)
{
    const auto citiesOfWorks = [&] {
        std::vector<MapObjId> cities;
        for (const auto& area : AskBattle<BuildCityListReq, BuildCityListRep>({})->citys) {
            const auto city =
                std::ranges::find(area->centers, int32_t{standin::Weapon::City}, &CityAreaCenter::weapType);
            for (const auto& centre : area->centers)
                if (centre->weapType == standin::Weapon::Works) cities.push_back((*city)->id);
        }
        return cities;
    };
    const MapObjId works = Find(standin::Weapon::Works);
    for (const MapObjId& city : FindAll(standin::Weapon::City)) {
        AskBattle<VillageOwnerChangeReq, VillageOwnerChangeRes>({.id = works, .newCityId = city});
        EXPECT_EQ(citiesOfWorks(), std::vector{city});
    }
}

TEST_F(BattleOffersTest, CentresHaveAsManyPlacesForBuildingsAsTheirWindowSays)
{
    const std::string setting =
        content.ReadTable<TClientConfig>("tclient_config").Text("eNumberOfBuildingPositions", "");
    std::map<int32_t, size_t> told;
    for (const auto& [centre, places] : config::ReadGoods(setting, ',', '|'))
        told[centre] = static_cast<size_t>(places);
    const auto map = content.ReadMap<MapDataSet>("isles");
    thread.Run([&] {
        constexpr int32_t BlockSide = 64, First = 1 << 28;
        for (const standin::Unit& unit : Ann().field.Units()) {
            if (standin::BranchOf(unit.state) != standin::Branch::Centre) continue;
            const int32_t column = static_cast<int32_t>(unit.state.curpos.x) / BlockSide,
                          row = static_cast<int32_t>(unit.state.curpos.y) / BlockSide;
            const Slot* places = map._map._slots.Get(column | row << 14 | First);
            EXPECT_EQ(told[unit.state.objAttr.weaType], places ? places->affiliatedBuilding.size() : 0)
                << unit.state._name;
        }
    });
}

TEST_F(BattleOffersTest, NothingElseIsBuiltWhereABuildingStandsOrWaits)
{
    AskBattle<InternalAffairsBuyReq, RequestRes>({.isNeedBuy = true}); // two can wait
    const Vector2D city = Look(Find(standin::Weapon::City)).curpos;
    const auto buildAt = [&](float aside) {
        return CostOf<CreateCommonBuildingReq>({.type = standin::Weapon::Camp, .pos = {city.x + aside, city.y}});
    };
    const Purse::Goods price = buildAt(10);
    EXPECT_EQ(buildAt(10), Purse::Goods()) << "it has just been begun";
    buildAt(20);
    EXPECT_EQ(buildAt(30), price) << "both queues are busy: it waits";
    EXPECT_EQ(buildAt(30), Purse::Goods());
    EXPECT_EQ(buildAt(40), price);
    const CreateCommonBuildingReq::Data again{.type = standin::Weapon::Camp, .pos = {city.x + 40, city.y}};
    EXPECT_EQ((AskBattle<CreateCommonBuildingReq, RequestRes>(again)->ret), standin::QueueIsFull)
        << "elsewhere there is room";
}

TEST_F(BattleOffersTest, WhatWaitsIsNotOrderedAgain)
{
    const MapObjId city = Find(standin::Weapon::City);
    for (const float aside : {10.f, 20.f})
        CostOf<CreateCommonBuildingReq>(
            {.type = standin::Weapon::Camp, .pos = {Look(city).curpos.x + aside, Look(city).curpos.y}});
    const UpgradeBuildingReq::Data upgrade{.targetId = city};
    EXPECT_NE(CostOf<UpgradeBuildingReq>(upgrade), Purse::Goods()) << "it waits";
    EXPECT_EQ((AskBattle<UpgradeBuildingReq, RequestRes>(upgrade)->ret), standin::WaitsAlready);
    EXPECT_EQ(CostOf<UpgradeBuildingReq>(upgrade), Purse::Goods());
}

TEST_F(BattleOffersTest, FactoriesAndCampsTakeWhatTheyShowAndGiveItBack)
{
    CostOf<CreateCommonBuildingReq>({.type = standin::WeaponFactory, .pos = Look(Find(standin::Weapon::City)).curpos});
    const MapObjId factory = Find(standin::WeaponFactory), camp = FindAll(standin::Weapon::Camp).front();
    const GoodsType armament{GoodsType::Armament};
    const auto wares = AskBattle<ManufactureInfoReq, ManufactureInfoRes>({.factoryId = factory});
    for (const auto& ware : wares->amyList) {
        if (!ware->conditions.empty()) continue;
        const auto order = [&] {
            AskBattle<ManufactureReq, ManufactureInfoRes>(
                {.factoryId = factory, .goodsType = armament, .type = ware->goodsId});
        };
        EXPECT_EQ(CostOf(order), Shown(*ware)) << ware->goodsId;
        EXPECT_EQ(CostOf([&] {
                      order();
                      AskBattle<CancelQueueReq, ManufactureInfoRes>(
                          {.factoryId = factory, .goodsType = armament, .type = ware->goodsId, .index = 1});
                  }),
                  Purse::Goods());
        const QuickFunction all{QuickFunction::Armament};
        const auto quick =
            AskBattle<QuickQueueAllDiamondReq, QuickQueueAllDiamondRes>({.buildId = factory, .qucickFunction = all});
        EXPECT_EQ(
            CostOf([&] { AskBattle<QuickQueueAllReq, QuickQueueAllRes>({.buildId = factory, .qucickFunction = all}); }),
            (Purse::Goods{{ware->goodsId, -1}, {GT_CRYSTAL, quick->diamond}}));
    }

    for (const auto& troop : AskBattle<BuildListReq, BuildListRes>({.factoryId = camp})->buildList) {
        const Purse::Goods price{
            {GT_MONEY, troop->money}, {GT_PEOPLE, troop->people}, {troop->goodsId, troop->goodsNum}};
        const auto form = [&] {
            AskBattle<CreateArmy, BuildListRes>({.factoryId = camp, .type = troop->type, .level = 1});
        };
        EXPECT_TRUE(wares->ress.contains(troop->goodsId)) << troop->type << " can't be made of anything";
        thread.Run([&] { Give(Ann(), {{troop->goodsId, 2 * troop->goodsNum}}); });
        EXPECT_EQ(CostOf(form), price) << troop->type;
        EXPECT_EQ(CostOf([&] {
                      form();
                      AskBattle<CancelCreateArmy, BuildListRes>({.factoryId = camp, .type = troop->type, .index = 1});
                  }),
                  Purse::Goods());
        CostOf([&] { AskBattle<CancelCreateArmy, BuildListRes>({.factoryId = camp, .type = troop->type}); });
    }

    // Who sends his infantry home gets the promised part of it.
    const auto inside = AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp});
    const auto whole = std::ranges::find_if(inside->loadList, [](const auto& each) {
        return each->type.weapType == standin::Weapon::Artillery && each->currHp == each->maxHp;
    });
    ASSERT_NE(whole, inside->loadList.end());
    const auto home = [&] { AskBattle<SeveranceArmyReq, StockInfoRep>({.factory = camp, .mapObjId = {(*whole)->id}}); };
    EXPECT_EQ(CostOf(home), (Purse::Goods{{GT_MONEY, -175}, {GT_PEOPLE, -10}, {GT_STEEL, -35}}));
    EXPECT_EQ(CostOf(home), Purse::Goods()) << "once";
}

// The player reads it in the factory, and looks for nothing elsewhere.
TEST_F(BattleOffersTest, TheBuildingThatAWeaponNeedsIsTheFactoryItself)
{
    CostOf<CreateCommonBuildingReq>({.type = standin::WeaponFactory, .pos = Look(Find(standin::Weapon::City)).curpos});
    const MapObjId factory = Find(standin::WeaponFactory);
    const auto need = [&] {
        const auto planes = AskBattle<ManufactureInfoReq, ManufactureInfoRes>({.factoryId = factory})->airList;
        return (*std::ranges::find(planes, standin::Weapon::Bomber, &CreateUnitInfo::goodsId))->conditions.at(0);
    };
    EXPECT_EQ(need()->id, standin::WeaponFactory);
    EXPECT_FALSE(need()->state);
    CostOf<UpgradeBuildingReq>({.targetId = factory});
    Find(standin::WeaponFactory);
    EXPECT_TRUE(need()->state);
}

TEST_F(BattleOffersTest, WhoeverCancelsWhatIsReadyMeanwhileKeepsTheNext)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front(), factory = Find(standin::Weapon::Works);
    const CreateArmy::Data troop{.factoryId = camp, .type = 1001, .level = 1};
    const ManufactureReq::Data weapon{.factoryId = factory, .goodsType = {GoodsType::Armament}, .type = 1001};
    thread.Run([&] { Give(Ann(), {{1001, 10}}); });
    for (int i = 0; i < 2; i++) {
        AskBattle<CreateArmy, BuildListRes>(troop);
        AskBattle<ManufactureReq, ManufactureInfoRes>(weapon);
    }
    const auto finish = [this](const MapObjId& id, int32_t what) {
        return AskBattle<QuickQueueSingleReq, QuickQueueSingleRes>({.buildId = id, .qucickFunction = {what}})->retCode;
    };
    ASSERT_EQ(finish(camp, QuickFunction::ArmyForm), 0);
    ASSERT_EQ(finish(factory, QuickFunction::Armament), 0);
    const auto troops = AskBattle<CancelCreateArmy, BuildListRes>({.factoryId = camp, .type = 1001});
    EXPECT_EQ(troops->queueinfo.buildList.size(), 1u);
    const auto weapons = AskBattle<CancelQueueReq, ManufactureInfoRes>(
        {.factoryId = factory, .goodsType = weapon.goodsType, .type = 1001});
    EXPECT_EQ(weapons->queueinfo.buildList.size(), 1u);
}

TEST_F(BattleOffersTest, WhoeverPaysForAnEntryGetsThatOneOrPaysNothing)
{
    const MapObjId factory = Find(standin::Weapon::Works);
    for (const int32_t supply : {GT_FOOD, GT_FUEL, GT_BULLET})
        AskBattle<ManufactureReq, SupplyProductListRes>(
            {.factoryId = factory, .goodsType = {GoodsType::Supply}, .type = supply});
    // The player doesn't see yet what has left the queue.
    const auto finish = [&](int32_t index) {
        return CostOf([&] {
            const auto reply = AskBattle<QuickQueueSingleReq, QuickQueueSingleRes>(
                {.buildId = factory, .index = index, .qucickFunction = {QuickFunction::Supplies}});
            EXPECT_EQ(reply->retCode, 0);
        });
    };
    EXPECT_EQ(finish(0), (Purse::Goods{{GT_CRYSTAL, 5}, {GT_FOOD, -100}}));
    EXPECT_EQ(finish(0), Purse::Goods());
    EXPECT_EQ(finish(2), (Purse::Goods{{GT_CRYSTAL, 5}, {GT_BULLET, -100}}));
}

TEST_F(BattleOffersTest, NobodyFormsWhatHeHasStillToUnlock)
{
    constexpr int32_t Artillery = 1004, Engineers = 1006;
    const MapObjId camp = Find(standin::Weapon::Camp); // it makes weapons, too, when it is asked
    const auto canForm = [&] {
        return std::ranges::any_of(AskBattle<BuildListReq, BuildListRes>({.factoryId = camp})->buildList,
                                   [](const auto& troop) { return troop->type == Engineers; });
    };
    const auto missingForWeapons = [&](int32_t weapon) {
        const auto offers = AskBattle<ManufactureInfoReq, ManufactureInfoRes>({.factoryId = camp})->amyList;
        std::vector<int32_t> missing;
        for (const auto& condition : (*std::ranges::find(offers, weapon, &CreateUnitInfo::goodsId))->conditions)
            if (!condition->state) missing.push_back(condition->type.value);
        return missing;
    };
    AskBattle<LobbyTechInfoTreeReq, LobbyTechInfoTreeRep>({});
    EXPECT_FALSE(canForm());
    const std::vector<int32_t> research{UnLockType::science};
    EXPECT_EQ(missingForWeapons(Engineers), research);
    EXPECT_EQ(missingForWeapons(Artillery), research) << "its lock can't be lifted yet";
    thread.Run([&] { Ann().role.rank.level = 9; });
    AskBattle<LobbyTechInfoUnLockReq, LobbyTechInfoUnLockRep>({.techId = Engineers});
    EXPECT_TRUE(canForm());
    EXPECT_EQ(missingForWeapons(Engineers), std::vector<int32_t>());
}

TEST_F(BattleOffersTest, WhoeverBeginsHasWeaponsToRefillAllHisTroops)
{
    const auto costs = content.ReadTable<TArmyProductCost>("tarmy_product_cost");
    thread.Run([&] {
        Purse::Goods stock = standin::StockOf(Ann());
        for (const auto& unit : Ann().field.Units()) {
            const auto* cost = unit.state.id.owner == 1 ? costs.Get(unit.state.objAttr.weaType) : nullptr;
            EXPECT_TRUE(!cost || stock[cost->goodsId] > 0) << unit.state.objAttr.weaType;
        }
    });
}

TEST_F(BattleOffersTest, EachDayHasItsEmotes)
{
    constexpr int32_t Smiles = 2201;
    const auto left = [this] { return AskBattle<QueryExpressionReq, QueryExpressionRep>({})->count; };
    thread.Run([&] { Give(Ann(), {{Smiles, 1}}); });
    const int32_t all = left();
    AskBattle<SendExpressionReq, SysExpressionRep>({.expressionId = 1});
    EXPECT_EQ(left(), all - 1);
    const int64_t today = engine::Clock::DeviceTime() / standin::Day;
    engine::Clock::SetDeviceTime((today + 1) * standin::Day);
    EXPECT_EQ(left(), all);
}

TEST_F(BattleOffersTest, TheResultTellsWhatWasHeldAndLostAgain)
{
    constexpr int32_t City = standin::Weapon::City;
    const MapObjId city = Find(City);
    NotifyBattlefieldClose::Data result;
    thread.Run([&] {
        const int32_t before = battles.OutcomeOf(Ann(), "", true).centres[City];
        Ann().field.conquests.Give(Ann().side, city, standin::Forces::Raiders);
        battles.OutcomeOf(Ann(), "", true).WriteInto(result);
        EXPECT_EQ(result.builds[City]->total, before);
        EXPECT_EQ(result.builds[City]->curr, before - 1);
    });
}

TEST_F(BattleOffersTest, WhoeverWaitsInACampForAWeaponSeesThatItIsMade)
{
    constexpr int32_t Infantry = standin::Weapon::Infantry;
    const MapObjId camp = Find(standin::Weapon::Camp); // it makes them, too, when it is asked
    const int32_t before = AskBattle<BuildListReq, BuildListRes>({.factoryId = camp})->ress.at(Infantry);
    AskBattle<ManufactureReq, ManufactureInfoRes>(
        {.factoryId = camp, .goodsType = {GoodsType::Armament}, .type = Infantry});
    EXPECT_EQ(Hear<BuildListRes>(PassAMinute)->ress.at(Infantry), before + 1);
}

TEST_F(BattleOffersTest, TheMarketSellsWhatItShows)
{
    for (const auto& ware : AskBattle<TradingMarketInfoReq, TradingMarketInfoRes>({})->wares) {
        const auto buy = [&] {
            return AskBattle<TradingMarketBuyReq, TradingMarketBuyRes>({.wareId = ware->instanceId})->retCode;
        };
        EXPECT_EQ(CostOf([&] { EXPECT_EQ(buy(), 0); }),
                  (Purse::Goods{{ware->costId, ware->costNumber}, {ware->goodsId, -ware->goodsNumber}}));
        EXPECT_EQ(CostOf([&] { EXPECT_NE(buy(), 0); }), Purse::Goods()) << "it is sold out";
    }
}

TEST_F(BattleOffersTest, ATruceThatOutlastsTheBattleIsPaidForOnce)
{
    constexpr int32_t Truce = 2004;
    const auto cooldown = [&] { return AskBattle<ProtectSystemInfoReq, ProtectSystemInfoRep>({})->cd; };
    const ProtectSystemBuyReq::Data order{.isNeedBuy = true, .goodsId = Truce};
    EXPECT_EQ(cooldown(), 0);
    EXPECT_GT(CostOf<ProtectSystemBuyReq>(order)[GT_DIAMOND], 0);
    EXPECT_GT(cooldown(), 0);
    EXPECT_EQ(CostOf<ProtectSystemBuyReq>(order), Purse::Goods());
}

TEST_F(BattleOffersTest, GiftPacksAndPolicyCardsCostWhatTheyShow)
{
    constexpr int32_t ForGems = 1, ForItems = 2, Permit = 2411, FirstLevel = 1, TooHigh = 5, Card = 8086;
    const auto packs = content.ReadTable<TBattlefieldGiftpackage>("tbattlefield_giftpackage");
    const auto levels = content.ReadTable<TBattlefieldGiftpackageInfo>("tbattlefield_giftpackage_info");
    const auto shop = content.ReadTable<TLobbyShop>("tlobby_shop");
    const auto buy = [&](int32_t pack) {
        return CostOf([&] { AskBattle<GiftPackageBuyReq, GiftPackageBuyRep>({.giftId = pack}); });
    };
    EXPECT_EQ(buy(ForGems), (Purse::Goods{{GT_DIAMOND, packs.Get(ForGems)->diamond}}));
    EXPECT_EQ(buy(ForGems), Purse::Goods()) << "it is the player's already";
    thread.Run([&] { Give(Ann(), {{Permit, 1}}); });
    EXPECT_EQ(buy(ForItems),
              (Purse::Goods{{Permit, 1},
                            {GT_DIAMOND, (packs.Get(ForItems)->itemNum - 1) * shop.Get(Permit)->originalPrice}}));
    Purse::Goods prize;
    for (const auto& [id, count] : config::ReadGoods(levels.Get({ForGems, FirstLevel})->prize(), '|', ','))
        prize[id] -= count;
    const auto take = [&](int32_t level) {
        return CostOf([&] { AskBattle<GiftRecieveReq, GiftRecieveRep>({.giftId = ForGems, .levels = {level}}); });
    };
    EXPECT_EQ(take(TooHigh), Purse::Goods());
    EXPECT_EQ(take(FirstLevel), prize);

    thread.Run([&] { Give(Ann(), {{Card, 1}}); });
    int32_t points = Ann().staff.policyPoints;
    for (const bool isForGems : {true, false})
        EXPECT_EQ(CostOf([&] {
                      EXPECT_EQ(
                          (AskBattle<CheckPolicyItemReq, CheckPolicyItemRep>({.diamond = isForGems, .goodsId = Card})
                               ->policyNum),
                          ++points);
                  }),
                  (isForGems ? Purse::Goods{{GT_DIAMOND, shop.Get(Card)->originalPrice}} : Purse::Goods{{Card, 1}}));
    thread.Run([&] { Ann().staff.policyPoints = 10; });
    EXPECT_EQ((AskBattle<CheckPolicyItemReq, RequestRes>({.diamond = true, .goodsId = Card})->ret),
              standin::PointsAreFull);
}

// As its window says: a victory comes before the last levels.
TEST_F(BattleOffersTest, AGiftPackGoesOnInTheNextBattle)
{
    constexpr int32_t Isles = 2, FirstLevel = 1, Permit = 2411;
    thread.Run([&] { Give(Ann(), {{Permit, 4}}); });
    AskBattle<GiftPackageBuyReq, GiftPackageBuyRep>({.giftId = Isles});
    AskBattle<GiftRecieveReq, GiftRecieveRep>({.giftId = Isles, .levels = {FirstLevel}});
    thread.Run([&] {
        world.Kept<standin::Battles>().End(Ann().battle.id);
        battles.battles->clear();
    });
    AskBattle<EnterBattleFromLobbyReq, SynRoleView>({._userName = "Ann", .roleId = 1, .battleId = battle});
    const auto unasked = Hear<GiftPackageRecieveListRep>([&] {
        AskBattle<EnterWorld, SynCityList>({});
        thread.Run([&] { Ann().battle.nextLook = 0; }); // no second passes by itself
    });
    EXPECT_EQ(unasked->recieveList, std::vector{FirstLevel}) << "the client offers the pack by that";
    const auto pack = AskBattle<GiftPackageRecieveListReq, GiftPackageRecieveListRep>({.giftId = Isles});
    EXPECT_TRUE(pack->bought);
    EXPECT_EQ(pack->recieveList, std::vector{FirstLevel});
}

TEST_F(BattleOffersTest, GiftPacksPromiseNothingForLevelsThatNobodyReaches)
{
    const auto packs = content.ReadTable<TBattlefieldGiftpackage>("tbattlefield_giftpackage");
    const auto roleLevels = content.ReadTable<TRoleLevel>("trole_level");
    for (const auto& gift : content.ReadTable<TBattlefieldGiftpackageInfo>("tbattlefield_giftpackage_info")._data)
        EXPECT_TRUE(roleLevels.Get({packs.Get(gift.id)->sceneId, gift.level})) << gift.id << " " << gift.level;
}

TEST_F(BattleOffersTest, APolicyForATimeIsGoneWhenThatIsOver)
{
    static constexpr int32_t ForHours = 10;
    const auto hasPolicy = [this] {
        const auto known = AskBattle<UpdatePolicyMapReq, UpdatePolicyMapRep>({});
        return known->policyMap.contains(ForHours);
    };
    EXPECT_TRUE(hasPolicy());
    thread.Run([&] {
        for (auto& [id, until] : Ann().role.Kept<standin::KnownPolicies>().untils)
            until = standin::Now();
    });
    EXPECT_FALSE(hasPolicy());
    EXPECT_NE((AskBattle<ApplyPolicyReq, RequestRes>({.id = ForHours})->ret), 0);
}

TEST_F(BattleOffersTest, CoverIsOverWhenItsTimeIs)
{
    constexpr int32_t Cover = 2;
    thread.Run([&] { Ann().role.Kept<standin::KnownPolicies>().ids.insert(Cover); });
    const auto before = AskBattle<BattlefieldBuffListReq, BattlefieldBuffListRep>({.roleId = 1})->buffIds.size();
    const MapObjId tank = Find(standin::Weapon::Tank);
    EXPECT_EQ((AskBattle<ApplyPolicyReq, BattlefieldBuffListRep>({.id = Cover, .mapObjId = tank})->buffIds.size()),
              before + 1);
    const auto passFiveMinutes = [] {
        engine::Clock::SetDeviceTime(engine::Clock::DeviceTime() + 5 * standin::Minute);
    };
    EXPECT_EQ(Hear<BattlefieldBuffListRep>(passFiveMinutes)->buffIds.size(), before);
}

TEST_F(BattleOffersTest, CoverRepairsACityWithItsBuildingsAndStrengthensThem)
{
    constexpr int32_t Cover = 2;
    const std::vector<MapObjId> camps = FindAll(standin::Weapon::Camp);
    const auto isWhole = [this](const MapObjId& id) {
        const MapObjAttr state = Look(id).objAttr;
        return state.curHp == state.maxHp;
    };
    qvio::Map<MapObjId, MapObjId> cities;
    thread.Run([&] {
        for (const MapObjId& camp : camps) {
            Ann().field.bases.Hurt(camp, 0.3f);
            cities[camp] = Ann().field.land.CityOf(*Ann().field.Find(camp));
        }
    });
    const MapObjId city = cities.begin()->second;
    AskBattle<ApplyPolicyReq, BattlefieldBuffListRep>({.id = Cover, .mapObjId = city});
    for (const MapObjId& camp : camps) {
        EXPECT_EQ(isWhole(camp), cities[camp] == city);
        thread.Run([&] {
            const float defence = Ann().field.StrengthOf(*Ann().field.Find(camp)).defence;
            EXPECT_EQ(defence > 1, cities[camp] == city);
        });
    }
}

TEST_F(BattleOffersTest, CoverIsNeitherForFoesNorForRuins)
{
    constexpr int32_t Cover = 2;
    const MapObjId fallen = Ann().side.city;
    thread.Run([&] {
        auto& field = Ann().field;
        field.fights.Bombard(field.Join(standin::Forces::Enemy, ""), field.Find(fallen)->state.curpos, 1, 1e6);
    });
    for (const MapObjId& city : {Centre(), fallen}) {
        const auto usable =
            AskBattle<CheckPolicyUsabilityReq, CheckPolicyUsabilityRep>({.id = Cover, .mapObjId = city});
        EXPECT_EQ(usable->usability, standin::NotUsable);
        EXPECT_EQ((AskBattle<ApplyPolicyReq, RequestRes>({.id = Cover, .mapObjId = city})->ret), standin::NotUsable);
    }
}

TEST_F(BattleOffersTest, ADearerPolicyBringsMoreMoney)
{
    for (const auto& [policy, money] : {std::pair(3, 1000), {10, 1000}, {7, 2000}, {11, 3000}}) {
        thread.Run([&] { Ann().role.Kept<standin::KnownPolicies>().ids.insert(policy); });
        EXPECT_EQ(CostOf<ApplyPolicyReq>({.id = policy}), (Purse::Goods{{GT_MONEY, -money}})) << policy;
    }
}

TEST_F(BattleOffersTest, TechnologyMakesTroopsStronger)
{
    CostOf<LogicOfficerModifyReq>({}); // nobody helps
    Strengths();
    const MapObjId tank = Find(standin::Weapon::Tank);
    EXPECT_EQ(Look(tank).objAttr.maxHp, 400);
    thread.Run([&] { Ann().role.Kept<standin::Wardrobe>().units[standin::Weapon::Tank].level = 5; });
    network->SendProtocol<NoticeTechChangeReq>({.roleId = 1, .techId = standin::Weapon::Tank});
    AskBattle<NationalInfoReq, NationalInfoRes>({});
    EXPECT_EQ(Look(tank).objAttr.maxHp, 560) << "as the technology window says";
    thread.Run([&] { EXPECT_FLOAT_EQ(Ann().field.StrengthOf(*Ann().field.Find(tank)).attack, 416.f / 260); });

    constexpr int32_t WinterTank = 32;
    thread.Run([&] { Ann().role.Kept<standin::Wardrobe>().worn[standin::Weapon::Tank].effect = WinterTank; });
    network->SendProtocol<NoticeTechChangeReq>({.roleId = 1, .techId = standin::Weapon::Tank});
    AskBattle<NationalInfoReq, NationalInfoRes>({});
    EXPECT_EQ(Look(tank).objAttr.maxHp, 588) << "5% more, as its skin says";
}

TEST_F(BattleOffersTest, WhatIsBoughtInTheLobbyHelpsTheTroops)
{
    constexpr int32_t Armour = 201, Tank = standin::Weapon::Tank;
    constexpr float Speed = 7; // of a tank alone
    const MapObjId tank = Find(Tank);
    const auto alone = Strengths();
    Learn(Armour);
    EXPECT_FLOAT_EQ(Strengths()[Tank].defence, alone.at(Tank).defence * 1.02f) << "as the tree says";
    const auto taught = Strengths();
    for (const OfficerInfoNew& officer : content.ReadTable<TOfficerInfoNew>("tofficer_info_new")._data) {
        thread.Run([&] { Give(Ann(), {{standin::Officers::ItemOf(officer.id), 1}}); });
        CostOf<LogicOfficerModifyReq>({.officerList = {officer.id}});
        EXPECT_NE(Strengths(), taught) << officer.id;
        EXPECT_FLOAT_EQ(Look(tank).objAttr.speed, Speed * Strengths()[Tank].speed) << "also while it rests";
    }
    constexpr int32_t Wall = 112, Gatekeeper = 114, Infantry = standin::Weapon::Infantry;
    CostOf<LogicOfficerModifyReq>({.officerList = {Wall, Gatekeeper}});
    EXPECT_FLOAT_EQ(Strengths()[Infantry].defence, (10 + 2 + 2) / 10.f) << "each promises two points more";
    CostOf<LogicOfficerModifyReq>({});
    for (const SkinSet& set : content.ReadTable<TSkinSet>("tskin_set")._data) {
        thread.Run([&] { Ann().role.Kept<standin::Wardrobe>().sets = {{set.id, 1}}; });
        EXPECT_NE(Strengths(), taught) << set.id;
    }
}

TEST_F(BattleOffersTest, EveryBattlefieldHasItsRules)
{
    const auto levels = content.ReadTable<TRoleLevel>("trole_level");
    const auto camps = content.ReadTable<TArmyBuildingProduct>("tarmy_building_product");
    for (const qv::Battlefield& row : content.ReadTable<TBattlefield>("tbattlefield")._data) {
        EXPECT_TRUE(levels.Get({row.id, 1})) << row.id;
        EXPECT_TRUE(camps.Get({row.id, standin::Weapon::Camp, 1})) << row.id;
        EXPECT_TRUE(battles.buildings.Get({row.id, standin::Weapon::Camp, 1})) << row.id;
        EXPECT_TRUE(battles.centres.Get({row.id, standin::Weapon::City, 1})) << row.id;
    }
}

TEST_F(BattleOffersTest, APartOfEveryTroopComesBackWhenItIsSentHome)
{
    const auto weapons = content.ReadTable<TWeaponProductCost>("tweapon_product_cost");
    for (const ArmyProductCost& troop : content.ReadTable<TArmyProductCost>("tarmy_product_cost")._data)
        EXPECT_TRUE(weapons.Get(troop.goodsId)) << troop.weaponId;
}

TEST_F(BattleOffersTest, GemsMakeUpForMissingCrystals)
{
    thread.Run([&] { Ann().role.purse.Set(GT_CRYSTAL, 10); });
    const auto pay = [&] { thread.Run([&] { EXPECT_EQ(Pay(Ann(), {{GT_CRYSTAL, 35}}), 0); }); };
    EXPECT_EQ(CostOf(pay), (Purse::Goods{{GT_CRYSTAL, 10}, {GT_DIAMOND, 25}}));
}

TEST_F(BattleOffersTest, TheResultCountsWhatWasSpentToo)
{
    const int32_t steel = Owned()[GT_STEEL];
    const MapObjId city = Find(standin::Weapon::City);
    thread.Run([&] {
        EXPECT_EQ(Pay(Ann(), {{GT_STEEL, 200}}), 0);
        // The nuclear weapon takes some, too.
        standin::Donate(Ann(), {{GT_STEEL, Ann().field.land.DepotAt(city)->Take(GT_STEEL, 100)}});
        LobbyBattlefieldHistoryDetailRes::Data result;
        battles.OutcomeOf(Ann(), standin::BattleServer::ByTime, false).WriteInto(result);
        EXPECT_EQ((*result.resources.Get(GT_STEEL))->total, steel);
        EXPECT_EQ((*result.resources.Get(GT_STEEL))->curr, steel - 300);
    });
}

TEST_F(BattleOffersTest, WhoeverHasDestroyedTheMostLeadsInCombatWhateverHeHolds)
{
    thread.Run([&] {
        const auto& sides = Ann().field.Sides();
        const auto rival = std::ranges::find_if(sides, [](const auto& side) {
            return side.first > 1 && !MapObjId::isNpc(side.first) && !MapObjId::isGang(side.first);
        });
        ASSERT_NE(rival, sides.end());
        Ann().field.Join(rival->first, rival->second.name).destroyed = 5;
    });
    const auto first = [](const auto& reply) { return reply->allMemberList.front()->roleId; };
    EXPECT_EQ(first(AskBattle<LogicAllMemberRankReq, LogicAllMemberRankRep>({})), 1);
    EXPECT_NE(first(AskBattle<LogicAllMemberBattleRankReq, LogicAllMemberBattleRankRep>({})), 1);
}

TEST_F(BattleOffersTest, TheRankingShowsThePlayersPicture)
{
    thread.Run([&] { standin::Looks::Of(Ann().role) = {.head = "head_7", .frame = 2501}; });
    const auto all = AskBattle<LogicAllMemberRankReq, LogicAllMemberRankRep>({})->allMemberList;
    const auto own = std::ranges::find(all, 1, &LogicMemnberRankInfo::roleId);
    ASSERT_NE(own, all.end());
    EXPECT_EQ((*own)->_roleIcon, "head_7");
    EXPECT_EQ((*own)->headFrame, 2501);
}

TEST_F(BattleOffersTest, TheFirstVictoryOnABattlefieldBringsMore)
{
    constexpr int32_t Ranked = 3;
    for (const bool isFirst : {true, false}) {
        EXPECT_EQ((AskBattle<EnterBattleFromLobbyReq, EnterBattleFromLobbyRep>(
                       {._userName = "Ann", .roleId = 1, .battleId = Ranked})
                       ->firstWinId != 0),
                  isFirst);
        thread.Run([&] {
            const int32_t id = world.Kept<standin::Battles>().On(Ranked, 1);
            battles.Close(battles.battles->at(id), standin::BattleServer::ByGoal, {});
            standin::Outcome& outcome = world.Make(1).Kept<standin::RoleBattles>().Find(id)->outcome;
            const auto usual = standin::Outcome::RewardFor(content, Ranked, outcome.rank);
            for (const auto& [goods, count] : usual)
                EXPECT_EQ(outcome.reward[goods] - outcome.without[goods], isFirst ? count : 0) << goods;
            LobbyBattlefieldHistoryDetailRes::Data told;
            outcome.WriteInto(told);
            EXPECT_EQ(told.privateIncome.money.campWinAddition, isFirst ? 100 : 0);
        });
    }
}

TEST_F(BattleOffersTest, WhoeverHasComeThroughAStageOfTheStoryHearsOfItsReward)
{
    const auto story = Hear<LogicBattlePlotRep>([&] {
        thread.Run([&] {
            Ann().staff.done.Add(battle, standin::DeedKind::KillArmy, 0, 3);
            Ann().battle.nextLook = 0; // no second passes by itself
        });
    });
    EXPECT_EQ(story->battlePlotReward.begin()->second->state, 1);
}

TEST_F(BattleOffersTest, FarmersAndWorksFillTheStoresAsAMissionAsks)
{
    const auto stored = [this] {
        const auto missions = AskBattle<LogicSynMissionDataReq, LogicSynMissionDataRep>({})->curMissionList;
        return (*std::ranges::find(missions, 116, [](const auto& each) { return each->id; }))->progress1;
    };
    AskBattle<BubbleEventOprateReq, BubbleEventOprateRes>({.bubble = {.type = BubbleEvent::Type_Affairs}});
    const int32_t fromFarmers = stored();
    EXPECT_GT(fromFarmers, 0);
    PassAMinute();
    EXPECT_TRUE(Wait([&] { return stored() > fromFarmers; }));
}

TEST_F(BattleOffersTest, WhoeverHoldsMoreThanHeCanLeadReadsWhatItStillBrings)
{
    const auto income = [this] {
        int32_t sum = 0;
        for (const auto& source : AskBattle<NationalInfoReq, NationalInfoRes>({})->outputBuildingList)
            sum += source->value;
        return sum;
    };
    const auto ofCity = [this] {
        return AskBattle<CLMapObjInfoReq, LCMapObjInfoRes>({.id = Ann().side.city})
            ->centerBuildingInfo.front()
            ->moneyProduct;
    };
    const int32_t whole = income(), wholeOfCity = ofCity();
    EXPECT_GT(wholeOfCity, 0);
    thread.Run([&] { Ann().staff.study.points = -1000; });
    EXPECT_EQ(income(), whole / 2);
    EXPECT_EQ(ofCity(), wholeOfCity / 2);
}

TEST_F(BattleOffersTest, ACityIsHeldWithTheLeadershipThatItsWindowNames)
{
    const auto leftAfter = [&](const std::function<void()>& change) {
        return Hear<SynRoleInfo>([&] {
                   thread.Run([&] {
                       change();
                       Ann().told = {};
                       Ann().battle.nextLook = 0;
                   });
               })
            ->curLeaderPower;
    };
    const int32_t before = leftAfter([] {});
    const int32_t after = leftAfter([&] {
        auto& field = Ann().field;
        const EnterAttr citadel = field.land.Citadel()->state;
        field.conquests.Give(field.Join(citadel.id.owner, ""), citadel.id, 1);
    });
    EXPECT_EQ(after, before) << "the alliance's is what the citadel takes";
}

TEST_F(BattleOffersTest, NobodyIsSentToTakeWhatStillFights)
{
    const OccupyReq::Data order{.srcid = Find(standin::Weapon::Infantry), .dstid = Centre()};
    EXPECT_EQ((AskBattle<OccupyReq, RequestRes>(order)->ret), standin::NotInRuins);
    thread.Run([&] {
        constexpr float Everything = 1e6;
        Ann().field.fights.Devastate(1, Ann().field.Sides().at(standin::Forces::Enemy).area, Everything);
    });
    EXPECT_EQ((AskBattle<OccupyReq, MoveToTargetThenActionStateOfOccupy>(order)->weapType), standin::Weapon::Infantry);
}

// Who stands beside it would fire at it at once, and nothing would have happened.
TEST_F(BattleOffersTest, OrderReturnsOnceNoFoesAreThere)
{
    const MapObjId city = Ann().side.city;
    thread.Run([&] {
        auto& field = Ann().field;
        standin::Side& enemy = field.Join(standin::Forces::Enemy, "");
        const Vector2D place = field.Find(city)->state.curpos;
        field.fights.Bombard(enemy, place, 1, 1e6);
        field.Drop(enemy, standin::Weapon::Infantry, {place.x + 40, place.y});
    });
    EXPECT_EQ((AskBattle<StartPacifyReq, RequestRes>({.targetId = city})->ret), standin::FoesAround);
    thread.Run([&] { Ann().field.diplomacy.Relate(1, standin::Forces::Enemy, RelationType::Neutrality); });
    CostOf<StartPacifyReq>({.targetId = city});
    EXPECT_TRUE(standin::Has(Look(city), MapObjState::Pacifying));
}

TEST_F(BattleOffersTest, WhatWaitsInLineLeadsToWhatItIsMeantFor)
{
    const MapObjId infantry = Find(standin::Weapon::Infantry), camp = Find(standin::Weapon::Camp), foreign = Centre();
    for (const auto& [order, target] : {std::pair(standin::Marches::Enter, camp), {standin::Marches::Capture, foreign}})
        EXPECT_EQ((AskBattle<AddExecuteListReq, AddExecuteListRep>(
                       {.eventType = order, .id = infantry, .targetId = target, .roleId = 1})
                       ->eventList.back()
                       ->despos),
                  Look(target).curpos)
            << order;
}

TEST_F(BattleOffersTest, AsManyOrdersWaitAsATroopCanKeepInMind)
{
    const MapObjId tank = Find(standin::Weapon::Tank);
    const Vector2D start = Look(tank).curpos;
    AskBattle<MoveTo, AddExecuteListRep>({.id = tank, .toList = {{start.x, start.y + 50}}});
    const AddExecuteListReq::Data back{.eventType = standin::Marches::Move, .id = tank, .despos = start};
    for (int waiting = 1; waiting <= 5; waiting++)
        EXPECT_EQ((AskBattle<AddExecuteListReq, AddExecuteListRep>(back)->eventList.size()), waiting + 1u);
    EXPECT_EQ((AskBattle<AddExecuteListReq, RequestRes>(back)->ret), standin::QueueIsFull);
}

TEST_F(BattleOffersTest, AfterTheFallOfTheCapitalTaxesWaitInTheNextOne)
{
    CostOf<BubbleEventReq>({});
    MapObjId fallen, capital;
    const auto news = Hear<BubbleEventRes>([&] {
        thread.Run([&] {
            fallen = Ann().side.city;
            Ann().field.conquests.Give(Ann().side, fallen, standin::Forces::Raiders);
            Ann().battle.nextLook = 0; // no second passes by itself
        });
    });
    thread.Run([&] { capital = Ann().side.city; });
    ASSERT_EQ(news->bubleEventList.size(), 2u);
    EXPECT_NE(capital, fallen);
    EXPECT_EQ(news->bubleEventList[0]->id, capital);
    EXPECT_EQ(news->bubleEventList[1]->id, fallen);
    EXPECT_EQ(news->bubleEventList[1]->state, BubbleEvent::State_End);

    const BubbleEvent pause{.type = BubbleEvent::Type_MoveCapital, .id = fallen, .state = BubbleEvent::State_CD};
    const auto over = AskBattle<BubbleEventOprateReq, BubbleEventOprateRes>({.bubble = pause});
    EXPECT_EQ(over->bubble.id, capital) << "where the client believes the capital to be";
}

TEST_F(BattleOffersTest, BuildingsAreRepairedByThemselvesIfThePlayerWantsIt)
{
    const auto hit = [this] { thread.Run([&] { Ann().field.bases.Hurt(Ann().side.city, 0.3f); }); };
    const auto isRepairedAfter = [this](const std::function<void()>& choice) {
        choice();
        Hear<SynRoleInfo>([&] {
            thread.Run([&] {
                Ann().told = {};
                Ann().battle.nextLook = 0;
            });
        });
        bool isRepaired = false;
        thread.Run(
            [&] { isRepaired = standin::Has(Ann().field.Find(Ann().side.city)->state, MapObjState::Repairing); });
        return isRepaired;
    };
    EXPECT_FALSE(isRepairedAfter(hit));
    std::vector<MapObjId> foes;
    EXPECT_FALSE(isRepairedAfter([&] {
        AskBattle<LogicSaveSettingReq, LogicSaveSettingRep>({.saveMap = {{EBattleSettingType::AutoRepair, 1}}});
        thread.Run([&] {
            auto& field = Ann().field;
            for (int i = 0; i < 20; i++) {
                field.Drop(field.Join(standin::Forces::Enemy, ""), standin::Weapon::Truck,
                           field.Find(Ann().side.city)->state.curpos);
                foes.push_back(field.Units().back().state.id);
            }
        });
    })) << "it fires at those who come near";
    EXPECT_TRUE(isRepairedAfter([&] {
        thread.Run([&] {
            auto& field = Ann().field;
            for (const MapObjId& foe : foes)
                field.marches.Disband(field.Join(foe.owner, ""), foe);
        });
    }));
    EXPECT_FALSE(isRepairedAfter([&] {
        AskBattle<CancelProcessReq, CancelProcessRes>({.type = MapObjState::Repairing, .id = Ann().side.city});
    })) << "whoever stops it would pay anew each time";
    EXPECT_TRUE(isRepairedAfter(hit));
    const MapObjId city = Ann().side.city;
    const int32_t hitPoints = Look(city).objAttr.curHp;
    EXPECT_TRUE((AskBattle<UpgradeBuildingReq, InternalAffairsRequestRes>({.targetId = city})))
        << "it needn't be whole for that";
    EXPECT_GT(Look(city).objAttr.curHp, hitPoints) << "and nobody has paid for the repair in vain";
}

// He isn't asked, nor told that anything is lost.
TEST_F(BattleOffersTest, WhoStopsARepairHasPaidNothing)
{
    const MapObjId city = Ann().side.city;
    thread.Run([&] { Ann().field.bases.Hurt(city, 0.3f); });
    const int32_t price = CostOf<StartRepairReq>({.targetId = city})[GT_MONEY];
    EXPECT_GT(price, 0);
    EXPECT_EQ(
        CostOf([&] { AskBattle<CancelProcessReq, CancelProcessRes>({.type = MapObjState::Repairing, .id = city}); }),
        (Purse::Goods{{GT_MONEY, -price}}));
}

TEST_F(BattleOffersTest, TheNuclearWeaponStrikesAlsoWhenWhoeverAimedItHasGivenUp)
{
    AimAtEnemy();
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    PassAMinute();
    EXPECT_TRUE(Wait([&] {
        int32_t lost = 0;
        thread.Run([&] { lost = Ann().field.Sides().at(standin::Forces::Enemy).lost; });
        return lost > 0;
    }));
}

TEST_F(BattleOffersTest, TheRewardOfADayComesOnceInWhateverBattle)
{
    const auto offer = [&] { return AskBattle<BattlefiledDayRewardReq, BattlefiledDayRewardRes>({}); };
    const auto take = [&] {
        return AskBattle<BattlefieldDayRewardReceiveReq, BattlefieldDayRewardReceiveRes>({})->retCode;
    };
    EXPECT_TRUE(offer()->state) << "she has just come";
    PlayAs(1);
    const int32_t gold = offer()->gold;
    EXPECT_GT(gold, 0);
    const auto expected = [&] {
        int32_t sum = 0;
        thread.Run([&] { sum = battles.OutcomeOf(Ann(), "", false).reward[GT_GOLD]; });
        return sum;
    };
    const int32_t before = expected();
    EXPECT_EQ(CostOf([&] { EXPECT_EQ(take(), 0); })[GT_GOLD], -gold);
    EXPECT_EQ(expected(), before - gold) << "it would have come with the result";
    EXPECT_EQ(take(), standin::NothingToClaim);

    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    for (int times = 0; times < 2; times++)
        PlayAs(1);
    EXPECT_TRUE(offer()->state) << "another battle, on the same day";
    thread.Run([&] { world.Make(1).Kept<standin::RoleBattles>().rewardedOn--; });
    EXPECT_FALSE(offer()->state) << "it was yesterday";
}

TEST_F(BattleOffersTest, TheRewardOfADayIsNotLostWithTheBattle)
{
    const auto reward = [&] {
        int32_t gold = 0;
        thread.Run([&] {
            standin::Battle& last = battles.battles->rbegin()->second;
            battles.Close(last, standin::BattleServer::ByTime, {});
            gold = world.Make(1).Kept<standin::RoleBattles>().Find(last.id)->outcome.reward[GT_GOLD];
        });
        return gold;
    };
    const int32_t first = reward();
    PlayAs(1);
    EXPECT_LT(reward(), first) << "it came with the first one";
}

TEST_F(BattleOffersTest, ADefeatIsToldOtherwiseThanAVictory)
{
    const auto tell = [this](bool hasWon) {
        LobbyBattlefieldHistoryDetailRes::Data result;
        thread.Run([&] { battles.OutcomeOf(Ann(), "", hasWon).WriteInto(result); });
        return result;
    };
    EXPECT_NE(tell(true).reward.grade, tell(false).reward.grade);
    EXPECT_EQ(tell(true).otherGangVPointDetail._gangName, "") << "whom she has beaten isn't the best";
    EXPECT_NE(tell(false).otherGangVPointDetail._gangName, "");
}

TEST_F(BattleOffersTest, RewardsThatWaitAreNotLostWithTheBattle)
{
    constexpr int32_t SupplyBox = 2003, Beaten = 12; // for two stages of the story, and a mission
    Purse::Goods cost = CostOf([&] {
        thread.Run([&] {
            Ann().staff.done.Add(battle, standin::DeedKind::KillArmy, 0, Beaten);
            battles.Close(Ann().battle, standin::BattleServer::ByVote, {});
        });
    });
    EXPECT_EQ(cost[SupplyBox], -1);
    EXPECT_LE(cost[GT_MONEY], -500 - 1000 - 500) << "the mission's money is among it";
}

TEST_F(BattleOffersTest, EngineersWhoAreSentElsewhereBringTheirPriceBack)
{
    const MapObjId engineers = Find(standin::Weapon::Engineers);
    const Vector2D place = Look(engineers).curpos;
    const auto queue = [&] {
        return AskBattle<LogicFacilityBuildQueueReq, LogicFacilityBuildQueueRep>({.armyId = {engineers}})
            ->buildQueue.at(engineers)
            ->queueItem.size();
    };
    const auto list = AskBattle<FacilitiesListReq, BuildingListRes>({.type = FacilitiesListReq::Build});
    const auto& bunker = *list->createUnitInfoList.front();
    const CreateCommonBuildingReq::Data order{
        .type = bunker.type, .pos = {place.x + 300, place.y}, .armyId = engineers};
    EXPECT_EQ(CostOf<CreateCommonBuildingReq>(order), Shown(bunker));
    EXPECT_EQ(queue(), 1u);
    Purse::Goods back = CostOf([&] {
        network->SendProtocol<MoveTo>({.id = engineers, .toList = {{place.x + 9, place.y}}});
        queue(); // whoever else sets out tells of it, too: only this answer says that they have heard
        thread.Run([&] { Ann().field.Pass(0.2f); });
    });
    for (auto& [id, count] : back)
        count = -count;
    EXPECT_EQ(back, Shown(bunker));
    EXPECT_EQ(queue(), 0u);
}

TEST_F(BattleOffersTest, EngineersTakeAsManyJobsAsTheirWindowSays)
{
    constexpr size_t Most = 5;
    const MapObjId engineers = Find(standin::Weapon::Engineers);
    const Vector2D place = Look(engineers).curpos;
    const auto list = AskBattle<FacilitiesListReq, BuildingListRes>({.type = FacilitiesListReq::Build});
    const auto& bunker = *list->createUnitInfoList.front();
    CreateCommonBuildingReq::Data order{.type = bunker.type, .pos = {place.x + 300, place.y}, .armyId = engineers};
    for (size_t job = 0; job < Most; job++) {
        EXPECT_EQ(CostOf<CreateCommonBuildingReq>(order), Shown(bunker)) << job;
        order.pos.x += 40;
    }
    EXPECT_EQ((AskBattle<CreateCommonBuildingReq, RequestRes>(order)->ret), standin::QueueIsFull);
    EXPECT_EQ(CostOf<CreateCommonBuildingReq>(order), Purse::Goods());
    const MapObjId hit = Find(standin::Weapon::Bunker);
    EXPECT_EQ((AskBattle<StartRepairReq, RequestRes>({.targetId = hit, .armyId = engineers})->ret),
              standin::QueueIsFull);
}

TEST_F(BattleOffersTest, EngineersDoNotPlanTwoBunkersInOnePlace)
{
    const MapObjId engineers = Find(standin::Weapon::Engineers);
    const Vector2D place = Look(engineers).curpos;
    const CreateCommonBuildingReq::Data order{
        .type = standin::Weapon::Bunker, .pos = {place.x + 300, place.y}, .armyId = engineers};
    EXPECT_NE(CostOf<CreateCommonBuildingReq>(order), Purse::Goods());
    EXPECT_EQ((AskBattle<CreateCommonBuildingReq, RequestRes>(order)->ret), standin::WaitsAlready);
    EXPECT_EQ(CostOf<CreateCommonBuildingReq>(order), Purse::Goods());
}

TEST_F(BattleOffersTest, EngineersDoNotBuildInTheMidstOfACity)
{
    const MapObjId engineers = Find(standin::Weapon::Engineers);
    const CreateCommonBuildingReq::Data order{
        .type = standin::Weapon::Bunker, .pos = Look(Find(standin::Weapon::City)).curpos, .armyId = engineers};
    EXPECT_EQ((AskBattle<CreateCommonBuildingReq, RequestRes>(order)->ret), standin::PlaceIsTaken);
}

TEST_F(BattleOffersTest, AnUpgradeThatEngineersHaveStillToDoIsNotSoldTwice)
{
    const UpgradeFacilityReq::Data order{.armyId = Find(standin::Weapon::Engineers),
                                         .buildId = Find(standin::Weapon::Bunker)};
    EXPECT_NE(CostOf<UpgradeFacilityReq>(order), Purse::Goods());
    EXPECT_EQ((AskBattle<UpgradeFacilityReq, RequestRes>(order)->ret), standin::NotNow);
}

TEST_F(BattleOffersTest, EngineersUpgradeAsFastAsThePlayerIsTold)
{
    constexpr float Factor = 0.5f; // of a level, for the client
    const MapObjId engineers = Find(standin::Weapon::Engineers), bunker = Find(standin::Weapon::Bunker);
    const auto told = AskBattle<FacilityRemainTimesReq, FacilityRemainingTimesRes>({.buildId = bunker})->remainTimes;
    for (const int32_t level : {1, 2, 5})
        thread.Run([&] {
            standin::Battlefield& field = Ann().field;
            field.works.GiveUp(Ann().side, bunker);
            field.bases.Raise(engineers, level);
            field.engineers.Assign(Ann().side,
                                   {.army = engineers, .type = FacilityWorkType::Upgrade, .facility = bunker}, true);
            const auto queue = field.engineers.QueueOf(Ann().side, engineers).queueItem;
            field.engineers.Come(Ann().roleId, queue.front()->idx);
            field.engineers.Pass();
            ASSERT_TRUE(field.Find(bunker)->work);
            EXPECT_FLOAT_EQ(field.Find(bunker)->work->left, static_cast<float>(told) / (Factor * level)) << level;
        });
}

TEST_F(BattleOffersTest, FacilityPointsAreTakenUpByWhatIsOrdered)
{
    const auto list = [this] {
        return AskBattle<FacilitiesListReq, BuildingListRes>({.type = FacilitiesListReq::Build});
    };
    const MapObjId engineers = Find(standin::Weapon::Engineers), bunker = Find(standin::Weapon::Bunker);
    const Vector2D place = Look(engineers).curpos;
    const int32_t before = list()->usedPoint, each = list()->createUnitInfoList.front()->costFacilityPoint;
    CostOf<CreateCommonBuildingReq>(
        {.type = standin::Weapon::Bunker, .pos = {place.x + 300, place.y}, .armyId = engineers});
    const int32_t planned = list()->usedPoint;
    EXPECT_EQ(planned, before + each);
    const int32_t better =
        AskBattle<CommonBuildLevelupInfoReq, CommonBuildLevelUpInfoRes>({.id = bunker})->usedFacilityPoint;
    EXPECT_GT(better, planned);
    CostOf<UpgradeFacilityReq>({.armyId = engineers, .buildId = bunker});
    EXPECT_EQ(list()->usedPoint, better);
    thread.Run([&] {
        Ann().field.engineers.Drop(Ann().side, engineers);
        Ann().field.works.WorkOn(Ann().side, bunker, MapObjState::Leveluping);
    });
    EXPECT_EQ(list()->usedPoint, better - each) << "without the planned one";
}

TEST_F(BattleOffersTest, AllCitiesOfAPlayerCarryTheEmblemThatHeHasChosen)
{
    constexpr int32_t Gear = 3;
    AskBattle<SaveCityLogoReq, SaveCityLogoRep>({.iconId = Gear});
    thread.Run([&] {
        standin::Battlefield& field = Ann().field;
        standin::Side& enemy = field.Join(standin::Forces::Enemy, "");
        const auto emblems = [&](int64_t owner) {
            std::vector<int32_t> all;
            for (const standin::Unit& unit : field.Units())
                if (unit.state.id.owner == owner && unit.state.objAttr.weaType == standin::Weapon::City)
                    all.push_back(unit.state.cityLogoIconId);
            return all;
        };
        const MapObjId hers = Ann().side.city, his = field.land.CitiesOf(enemy).cities.front()->id;
        field.conquests.Give(enemy, his, 1);
        field.conquests.Give(Ann().side, hers, standin::Forces::Enemy);
        EXPECT_THAT(emblems(1), testing::Each(Gear));
        EXPECT_THAT(emblems(standin::Forces::Enemy), testing::Each(0));
    });
}

TEST_F(BattleOffersTest, AVoteIsCountedAgainAndWaitsForNobodyWhoIsAway)
{
    constexpr int64_t Bo = 2;
    constexpr int32_t Yes = 1;
    PlayAs(Bo);
    PlayAs(1);
    thread.Run([&] { JoinAlliance(); });
    PassUntilVote();
    const auto declare = [this] { return AskBattle<DeclareWinReq, DeclareWinRep>({})->retCode; };
    EXPECT_EQ(declare(), 0);
    EXPECT_EQ((AskBattle<DeclareWinVoteReq, RequestRes>({.voteType = Yes})->ret), standin::TooFewForVictory);

    thread.Run([&] { Ann().battle.players.at(Bo).connection = Ann().connection; });
    EXPECT_EQ(declare(), 0);
    EXPECT_EQ((AskBattle<DeclareWinVoteReq, DeclareWinVoteRep>({.voteType = Yes})->retCode), 0);
    const auto conquer = [&] {
        thread.Run([&] {
            auto& field = Ann().field;
            std::vector<MapObjId> cities;
            for (const auto& unit : field.Units())
                if (unit.state.objAttr.weaType == standin::Weapon::City) cities.push_back(unit.state.id);
            for (const MapObjId& city : cities)
                field.conquests.Give(field.Join(city.owner, ""), city, 1);
        });
        PassAMinute();
    };
    EXPECT_EQ(Hear<NotifyBattlefieldClose>(conquer)->result, 1);
}

TEST_F(BattleOffersTest, EachMemberMarksSoManyPlacesForHisAlliance)
{
    constexpr int32_t Most = 5;
    constexpr int64_t Bo = 2;
    thread.Run([&] {
        JoinAlliance();
        world.alliances.Join(Bo, *world.alliances.Of(1));
    });
    for (const int64_t member : {Bo, int64_t{1}}) {
        PlayAs(member);
        for (int32_t mark = 0; mark <= Most; mark++)
            EXPECT_EQ((AskBattle<PointMarkAddReq, PointMarkAddRes>({.label = PointMark::Hostile})->retCode != 0),
                      mark == Most)
                << member << ": " << mark;
    }
}

TEST_F(BattleOffersTest, OnlyWhatHasAnotherLevelHasTheOrderToUpgrade)
{
    constexpr int32_t Upgrade = 52, SecondLevel = 2;
    const auto kinds = content.ReadTable<TCombatArmyType>("tcombatarmytype");
    const auto weapons = content.ReadTable<TCombatWeaponInfo>("tcombat_weapon_info");
    const auto levels = content.ReadTable<TBuildingCost>("tbuilding_cost");
    for (const auto& [type, kind] : kinds.armyTypeMap) {
        const bool hasAnother = std::ranges::any_of(weapons._data, [&](const CombatWeaponInfo& weapon) {
            return weapon.armyType == type && levels.Get({battle, weapon.id, SecondLevel});
        });
        EXPECT_EQ(std::ranges::count(kind.cmdNormal, Upgrade) > 0, hasAnother) << type;
    }
}

TEST_F(BattleOffersTest, OnlyWhatCanBeGivenUpHasTheOrderForIt)
{
    constexpr int32_t GiveUp = 66;
    const auto kinds = content.ReadTable<TCombatArmyType>("tcombatarmytype");
    const auto weapons = content.ReadTable<TCombatWeaponInfo>("tcombat_weapon_info");
    thread.Run([&] {
        auto& field = Ann().field;
        const auto village = std::ranges::find(field.Units(), int32_t{standin::Weapon::Works},
                                               [](const auto& unit) { return unit.state.objAttr.weaType; });
        field.conquests.Give(field.Join(village->state.id.owner, ""), village->state.id, 1);
    });
    for (const int32_t weapon : {standin::Weapon::Works, standin::Weapon::Camp, standin::Weapon::City}) {
        const std::vector<MapObjId> own = FindAll(weapon);
        ASSERT_FALSE(own.empty()) << weapon;
        CostOf<AbandonCityAndMiracleToNpcReq>({.id = own.back()});
        const auto& orders = kinds.armyTypeMap.Get(weapons.Get(weapon)->armyType)->cmdNormal;
        EXPECT_EQ(std::ranges::count(orders, GiveUp) > 0, FindAll(weapon).size() < own.size()) << weapon;
    }
}

TEST_F(BattleOffersTest, EachTechCostsWhatItsTableSays)
{
    for (const BattleTechTreesCost& tech : content.ReadTable<TBattleTechTreesCost>("tbattle_tech_trees_cost")._data) {
        int32_t atOnce = 0;
        const auto research = [&] {
            atOnce = AskBattle<UnlockBattleTechTreesReq, BattleTechTreesRep>({.id = tech.techId})->lableCrystal1;
        };
        EXPECT_EQ(CostOf(research), (Purse::Goods{{GT_CRYSTAL, tech.costCrystal}})) << tech.techId;
        EXPECT_EQ(CostOf([&] { AskBattle<QuickBattleTechTreesReq, BattleTechTreesRep>({.id = tech.techId}); }),
                  (Purse::Goods{{GT_CRYSTAL, atOnce}}));
    }
}

TEST_F(BattleOffersTest, EachLayerOfResearchHasEnoughToOpenTheNext)
{
    const std::string setting = content.ReadTable<TClientConfig>("tclient_config").Text("eBattleTechUnlockNum", "");
    const auto techs = content.ReadTable<TBattleTechTreesInfo>("tbattle_tech_trees_info");
    for (const auto& [layer, needed] : config::ReadGoods(setting, ',', '|'))
        EXPECT_GE(std::ranges::count(techs._data, layer - 1, &BattleTechTreesInfo::branch), needed) << layer;
}

TEST_F(BattleOffersTest, WhoeverDoesntLookAtTheResearchHearsThatItIsDone)
{
    constexpr int32_t Repel = 1101;
    AskBattle<UnlockBattleTechTreesReq, BattleTechTreesRep>({.id = Repel});
    EXPECT_TRUE(Hear<BattleTechTreesRep>(PassAMinute)->battleTechTreesMap.contains(Repel));
}

TEST_F(BattleOffersTest, ResearchAndSkillsHelpAsTheyPromise)
{
    constexpr int32_t Plates = 1102, Decimate = 13;
    const MapObjId tank = Find(standin::Weapon::Tank);
    const auto strength = [&] {
        standin::Levels::Strength now;
        thread.Run([&] { now = Ann().field.StrengthOf(*Ann().field.Find(tank)); });
        return now;
    };
    const auto before = strength();
    AskBattle<UnlockBattleTechTreesReq, BattleTechTreesRep>({.id = Plates});
    Hear<BattleTechTreesRep>(PassAMinute);
    EXPECT_FLOAT_EQ(Strengths()[standin::Weapon::Tank].defence, before.defence * 1.05f);
    EXPECT_FLOAT_EQ(strength().attack, before.attack);
    AskBattle<UserSkillReq, UserSkillRep>({.skillId = Decimate, .instanceId = tank.instance});
    EXPECT_GT(strength().attack, before.attack);
    thread.Run([&] { Ann().field.Pass(11); });
    EXPECT_FLOAT_EQ(strength().attack, before.attack) << "for a while only";
}

TEST_F(BattleOffersTest, WhoeverComesBackHearsWhichSkillsStillRecover)
{
    constexpr int32_t Repel = 1, Tank = 5;
    AskBattle<UserSkillReq, UserSkillRep>({.skillId = Repel, .instanceId = Tank});
    const auto told = AskBattle<SelectBattleTechTreesReq, ArmySkillRep>({}); // the battle's screen asks so
    ASSERT_TRUE(told && told->armys.Get(Tank));
    EXPECT_TRUE((*told->armys.Get(Tank))->skilMap.Get(Repel));
}

TEST_F(BattleOffersTest, LeadershipIsStudiedWithTheGoodsOfTheChosenCity)
{
    const auto offer = [&] { return AskBattle<LeaderMaxLimitReq, LeaderMaxLimitRep>({})->studyCityList; };
    const auto before = offer();
    ASSERT_EQ(before.size(), 2u);
    const auto& chosen = *before.back();
    EXPECT_EQ((AskBattle<StudyLeaderReq, RequestRes>({.id = chosen.id, .steel = chosen.steel + 1})->ret),
              standin::LackGoods);
    AskBattle<StudyLeaderReq, StudyLeaderRep>({.id = chosen.id, .steel = chosen.steel});
    const auto after = offer();
    EXPECT_EQ(after.front()->steel, before.front()->steel);
    EXPECT_EQ(after.back()->steel, 0);

    constexpr int32_t Rich = 9'999'999, MostToLearn = 310'001;
    thread.Run([&] { Ann().staff.money = Rich; });
    const auto learnt = AskBattle<StudyLeaderReq, StudyLeaderRep>({.id = chosen.id, .fortune = Rich});
    EXPECT_EQ(learnt->studyLeader, 5);
    EXPECT_EQ(learnt->fortune, Rich - (MostToLearn - chosen.steel));
}

TEST_F(BattleOffersTest, GoodsGoFromCityToCity)
{
    const auto offer = AskBattle<PlayerCityListReq, PlayerCityListRes>({.tradeId = Find(standin::Weapon::Works)});
    std::vector<MapObjId> cities;
    for (const auto& city : offer->myCities)
        cities.push_back(city->cityId);
    ASSERT_EQ(cities, FindAll(standin::Weapon::City)) << "what goes to the works comes back to their city";
    EXPECT_EQ(std::ranges::count(cities, offer->cityId), 1);
    const auto stored = [&](const MapObjId& city) {
        int32_t steel = 0;
        thread.Run([&] { steel = Ann().field.land.DepotAt(city)->goods[GT_STEEL]; });
        return steel;
    };
    const int32_t before = stored(cities[1]);
    const TransportLineAddReq::Data order{.srcCityId = cities[0],
                                          .destCityId = cities[1],
                                          .rate = -1,
                                          .goodsList = {Share(TransportAddItem{.goodsId = GT_STEEL, .num = 100})}};
    const auto info =
        AskBattle<TransportGetLineInfoReq, TransportGetLineInfoRes>({.srcCityId = cities[0], .destCityId = cities[1]});
    EXPECT_EQ(CostOf([&] { AskBattle<TransportLineAddReq, RequestRes>(order); }),
              (Purse::Goods{{GT_MONEY, info->money}, {GT_STEEL, 100}}));
    const auto coming = [&] {
        return AskBattle<TransportListReq, TransportListRes>({.tradeId = cities[1]})->receiveList.size();
    };
    EXPECT_EQ(coming(), 1u);
    Frame(61);
    EXPECT_TRUE(Wait([&] { return coming() == 0; }));
    EXPECT_GE(stored(cities[1]), before + 100);
}

TEST_F(BattleOffersTest, SenderAndReceiverReadWhatBecameOfATransport)
{
    constexpr int64_t Bo = 2;
    static constexpr int32_t Transports = 2;
    constexpr int32_t AllianceTransports = 6;
    const auto events = [this] { return AskBattle<EnterWorld, SynRoleLog>({})->logListMap.at(Transports)->logs; };
    const std::vector<MapObjId> cities = FindAll(standin::Weapon::City);
    PlayAs(Bo);
    MapObjId his;
    thread.Run([&] {
        standin::Side& side = Ann().battle.players.at(Bo).side;
        side.alliance = JoinAlliance().id;
        world.alliances.Join(Bo, *world.alliances.Of(1));
        his = Ann().field.land.CitiesOf(side).cities.front()->id;
    });
    PlayAs(1);
    const auto send = [&](const MapObjId& city) {
        AskBattle<TransportLineAddReq, RequestRes>(
            {.srcCityId = cities[0],
             .destCityId = city,
             .rate = -1,
             .goodsList = {Share(TransportAddItem{.goodsId = GT_STEEL, .num = 100})}});
    };

    send(his);
    const auto arrived = Hear<UpdateRoleLog>(PassAMinute);
    EXPECT_EQ(arrived->type, Transports);
    network->SendProtocol<ReadRoleLog>({.id = arrived->log.id});
    ASSERT_EQ(events().size(), 1u);
    EXPECT_TRUE(events()[0]->isRead);
    const auto alliances = AskBattle<GangLogListReq, GangLogListRes>({.type = AllianceTransports});
    EXPECT_EQ(alliances->logs.size(), 1u) << "once for both";

    send(cities[1]);
    thread.Run([&] { Ann().field.conquests.Give(Ann().side, cities[1], standin::Forces::Raiders); });
    EXPECT_NE(Hear<UpdateRoleLog>(PassAMinute)->log.template_, arrived->log.template_) << "it came back";
    AskBattle<DelRoleLogReq, DelRoleLogRes>({.ids = {arrived->log.id}});
    EXPECT_EQ(events().size(), 1u);

    PlayAs(Bo);
    ASSERT_EQ(events().size(), 1u);
    EXPECT_FALSE(events()[0]->isRead);
}

TEST_F(BattleOffersTest, NobodyBringsGoodsForTheWeaponOfAFoe)
{
    MapObjId citadel;
    thread.Run([&] {
        auto& field = Ann().field;
        citadel = field.land.Citadel()->state.id;
        field.conquests.Give(field.Join(citadel.owner, ""), citadel, 1);
        citadel = field.land.Citadel()->state.id;
    });
    AskBattle<TransportLineAddReq, RequestRes>(
        {.srcCityId = FindAll(standin::Weapon::City).front(),
         .destCityId = citadel,
         .rate = -1,
         .transPath = {TransPath::Nuclear},
         .goodsList = {Share(TransportAddItem{.goodsId = GT_STEEL, .num = 100})}});
    thread.Run([&] { Ann().field.conquests.Give(Ann().side, citadel, standin::Forces::Raiders); });
    Hear<UpdateRoleLog>(PassAMinute);
    EXPECT_TRUE((AskBattle<LogicNuclearInfoReq, LogicNuclearInfoRes>({})->rankingBeanList.empty()));
}

TEST_F(BattleOffersTest, ACampTakesThePeopleOfItsCity)
{
    const std::vector<MapObjId> cities = FindAll(standin::Weapon::City), camps = FindAll(standin::Weapon::Camp);
    ASSERT_EQ(cities.size(), 2u);
    const auto people = [&] {
        std::vector<int32_t> all;
        thread.Run([&] {
            for (const MapObjId& city : cities)
                all.push_back(Ann().field.land.DepotAt(city)->goods[GT_PEOPLE]);
        });
        return all;
    };
    for (const MapObjId& camp : camps) {
        std::vector<int32_t> left = people();
        MapObjId own;
        thread.Run([&] { own = Ann().field.land.CityOf(*Ann().field.Find(camp)); });
        const CreateArmy::Data infantry{.factoryId = camp, .type = standin::Weapon::Infantry, .level = 1};
        const Purse::Goods cost = CostOf([&] { AskBattle<CreateArmy, BuildListRes>(infantry); });
        left[own == cities[1]] -= cost.at(GT_PEOPLE);
        EXPECT_EQ(people(), left);
    }
}

TEST_F(BattleOffersTest, WhatIsLinedUpInACampComesBackWhenItCantBeDone)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    const auto inside = [&] { return AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp})->loadList; };
    const auto troops = inside();
    const auto hurt = std::ranges::find_if(troops, [](const auto& each) { return each->currHp < each->maxHp; });
    ASSERT_NE(hurt, troops.end());
    const auto second = [this] {
        Hear<SynRoleInfo>([&] {
            thread.Run([&] {
                Ann().told = {};
                Ann().battle.nextLook = 0;
            });
        });
    };
    const auto refill = [&] {
        AskBattle<SupplyArmyReq, SupplyArmyListRep>({.armys = {(*hurt)->id}, .mapObjId = camp});
    };
    const auto goHome = [&] {
        thread.Run([&] {
            Ann().field.marches.Disband(Ann().side, (*hurt)->id);
            Ann().field.Pass(0.2f);
        });
        second();
    };
    EXPECT_EQ(CostOf([&] { refill(), goHome(); }), Purse::Goods());

    const auto form = [&] {
        AskBattle<CreateArmy, BuildListRes>({.factoryId = camp, .type = standin::Weapon::Infantry, .level = 1});
    };
    const auto pullDown = [&] {
        CostOf<DestroyBuildingReq>({.targetId = camp});
        FindAll(standin::Weapon::Camp);
        thread.Run([&] { Ann().field.Pass(0.2f); });
        second();
    };
    EXPECT_EQ(CostOf([&] { form(), pullDown(); }), Purse::Goods());
}

TEST_F(BattleOffersTest, WorkOnATroopIsSeenAlsoWhenItHasLeftItsCamp)
{
    constexpr int32_t Higher = 2;
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    const auto troops = AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp})->loadList;
    const auto hurt = std::ranges::find_if(troops, [](const auto& each) { return each->currHp < each->maxHp; });
    ASSERT_NE(hurt, troops.end());
    const MapObjId id = (*hurt)->id;
    AskBattle<SupplyArmyReq, SupplyArmyListRep>({.armys = {id}, .mapObjId = camp});
    AskBattle<UpLevelArmyReq, SupplyArmyListRep>({.armys = {Share(UpLevelBean{id, Higher})}, .mapObjId = camp});
    AskBattle<UnloadReq, UnloadRep>({.depotId = camp, .downList = {id}, .type = UnloadReq::Sortie});
    const auto changes = Ear<NotifyChange>::Make();
    PassAMinute();
    const auto isDone = [&](const auto& change) {
        const EnterAttr& state = change->mapObj;
        return state.id == id && state.level == Higher && state.objAttr.curHp == state.objAttr.maxHp;
    };
    EXPECT_TRUE(Wait([&] { return std::ranges::any_of(changes->heard, isDone); }));
}

TEST_F(BattleOffersTest, NobodyGetsMoreTroopsThanHeCanLead)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    const auto most = static_cast<size_t>(AskBattle<TroopsMaxLimitReq, TroopsMaxLimitRep>({})->totalArmy);
    const auto count = [&] { return Troops(Ann().field, 1).size(); };
    thread.Run([&] {
        while (count() < most)
            Ann().field.Drop(Ann().side, standin::Weapon::Infantry, Ann().side.home);
    });
    for (int troops = 0; troops < 2; troops++)
        AskBattle<CreateArmy, BuildListRes>({.factoryId = camp, .type = standin::Weapon::Infantry, .level = 1});
    const auto waiting = [&] {
        return AskBattle<BuildListReq, BuildListRes>({.factoryId = camp})->queueinfo.buildList.size();
    };
    PassAMinute();
    EXPECT_EQ(waiting(), 2u);
    const auto finishAll = [&] {
        return AskBattle<QuickQueueAllReq, QuickQueueAllRes>(
                   {.buildId = camp, .qucickFunction = {QuickFunction::ArmyForm}})
            ->retCode;
    };
    const QuickQueueAllDiamondReq::Data priceOfAll{.buildId = camp, .qucickFunction = {QuickFunction::ArmyForm}};
    EXPECT_EQ((AskBattle<QuickQueueAllDiamondReq, RequestRes>(priceOfAll)->ret), standin::TroopsAreFull)
        << "no price of 0";
    EXPECT_EQ((AskBattle<QuickQueueSingleDiamondReq, RequestRes>(
                   {.buildId = camp, .qucickFunction = {QuickFunction::ArmyForm}})
                   ->ret),
              standin::TroopsAreFull);
    EXPECT_EQ(finishAll(), standin::TroopsAreFull);
    const auto sendOneHome = [&] {
        const MapObjId infantry = Find(standin::Weapon::Infantry);
        thread.Run([&] {
            Ann().field.marches.Disband(Ann().side, infantry);
            Ann().field.Pass(0.2f);
        });
    };
    sendOneHome();
    EXPECT_EQ(waiting(), 1u);
    thread.Run([&] { EXPECT_EQ(count(), most); });

    AskBattle<CreateArmy, BuildListRes>({.factoryId = camp, .type = standin::Weapon::Infantry, .level = 1});
    sendOneHome();
    const auto crystals = [&] { return Ann().role.purse.Count(GT_CRYSTAL); };
    const int32_t before = crystals();
    const auto price = AskBattle<QuickQueueAllDiamondReq, QuickQueueAllDiamondRes>(priceOfAll);
    EXPECT_EQ(price->diamond, 5) << "only for the one whom he can lead";
    EXPECT_EQ(finishAll(), 0);
    EXPECT_EQ(before - crystals(), price->diamond);
    EXPECT_EQ(waiting(), 1u);
}

TEST_F(BattleOffersTest, ACampLinesUpNoMoreThanItsQueuesHold)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    const CreateArmy::Data infantry{.factoryId = camp, .type = standin::Weapon::Infantry, .level = 1};
    for (size_t waiting = 1; waiting <= 3; waiting++)
        EXPECT_EQ((AskBattle<CreateArmy, BuildListRes>(infantry)->queueinfo.buildList.size()), waiting);
    EXPECT_EQ((AskBattle<CreateArmy, CreateArmyRes>(infantry)->retCode), standin::QueueIsFull);

    UpLevelArmyReq::Data raise{.mapObjId = camp};
    for (const auto& troop : AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp})->loadList)
        raise.armys.push_back(Share(UpLevelBean{troop->id, 2}));
    EXPECT_EQ((AskBattle<UpLevelArmyReq, SupplyArmyListRep>(raise)->supplyQueue.size()), 1u);
}

TEST_F(BattleOffersTest, ACityShowsItsIdleCampsAndNoFactoryWhereNoneStands)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    const auto centre = [this] {
        return AskBattle<BuildCityListReq, BuildCityListRep>({})->citys.at(0)->centers.at(0);
    };
    const int32_t idle = centre()->armyQueue.idleNum;
    EXPECT_GT(idle, 0);
    EXPECT_NE(centre()->armamentQueue.state, 0);
    AskBattle<CreateArmy, BuildListRes>({.factoryId = camp, .type = standin::Weapon::Infantry, .level = 1});
    EXPECT_EQ(centre()->armyQueue.idleNum, idle - 1);
}

TEST_F(BattleOffersTest, ACampWhoseTroopsLeaveByThemselvesKeepsNone)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    const auto stock = [&] { return AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp}); };
    const auto formOne = [&] {
        AskBattle<CreateArmy, BuildListRes>({.factoryId = camp, .type = standin::Weapon::Infantry, .level = 1});
        PassAMinute();
        return AskBattle<BuildListReq, BuildListRes>({.factoryId = camp})->isAutoActive;
    };
    ASSERT_FALSE(stock()->loadList.empty());
    EXPECT_TRUE((AskBattle<BuildAutoSortieChangeReq, StockInfoRep>({.id = camp, .flag = true})->loadList.empty()));
    EXPECT_FALSE(formOne()) << "the two ticks of a camp agree";
    EXPECT_TRUE(stock()->loadList.empty());
    network->SendProtocol<BuildingBaseArmyAutoEnter>({.buildingId = camp, .isActive = true});
    EXPECT_TRUE(formOne());
    EXPECT_EQ(stock()->loadList.size(), 1u);
    EXPECT_FALSE(stock()->autoSortie);
    AskBattle<BuildingBaseRallyPointReq, BuildingBaseRallyPointRep>({.buildingId = camp, .dest = {500, 500}});
    EXPECT_TRUE(stock()->autoSortie) << "whoever says where they gather wants them there";
    EXPECT_EQ(Hear<UpdateRoleLog>(formOne)->log._title, "##LOG_FORMED");
    EXPECT_EQ(stock()->loadList.size(), 1u) << "the one that was told to stay";
}

TEST_F(BattleOffersTest, ACampHasRoomForAllWhomItTakesIn)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    const int32_t most = AskBattle<TroopsMaxLimitReq, TroopsMaxLimitRep>({})->totalArmy;
    thread.Run([&] {
        while (std::ssize(Ann().field.bases.In(camp)) < most)
            Ann().field.bases.PutInto(Ann().side, standin::Weapon::Infantry, 1, camp);
    });
    const auto inside = AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp});
    EXPECT_EQ(inside->curLoad, most);
    EXPECT_GE(inside->maxLoad, inside->curLoad);
}

TEST_F(BattleOffersTest, TheOwnerOfACampSendsHisGuestsAway)
{
    constexpr int64_t Bo = 2;
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    MapObjId guest;
    thread.Run([&] {
        auto& field = Ann().field;
        guest = field.bases.PutInto(field.Join(Bo, "Bo"), standin::Weapon::Infantry, 1, camp).state.id;
    });
    const auto guests = [&] {
        return AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp})->alliesLoadList.size();
    };
    EXPECT_EQ(guests(), 1u);
    AskBattle<UnloadReq, UnloadRep>({.depotId = camp, .downList = {guest}, .type = UnloadReq::Expel});
    EXPECT_EQ(guests(), 0u);
}

TEST_F(BattleOffersTest, AnArmyThatMarchesStandsSideBySideThere)
{
    const std::vector<MapObjId> tanks = FindAll(standin::Weapon::Tank);
    const Vector2D goal{Look(tanks[0]).curpos.x, Look(tanks[0]).curpos.y + 200};
    for (int march = 0; march < 2; march++)
        for (const MapObjId& tank : tanks)
            CostOf<MoveFindPathReq>({.id = tank, .despos = goal, .type = 1});
    thread.Run([&] {
        const auto placeOf = [&](const MapObjId& tank) { return Ann().field.Find(tank)->orders.back()->despos; };
        for (size_t i = 1; i < tanks.size(); i++)
            for (size_t other = 0; other < i; other++)
                EXPECT_GT(standin::Distance(placeOf(tanks[i]), placeOf(tanks[other])), standin::Gap / 2);
    });
}

TEST_F(BattleOffersTest, WhatIsMadeOrCalledOffBesideACityLiesThere)
{
    constexpr int32_t SupplyFactory = 2024;
    const MapObjId city = FindAll(standin::Weapon::City)[1];
    const auto stored = [&](int32_t goods) {
        int32_t count = 0;
        thread.Run([&] { count = Ann().field.land.DepotAt(city)->goods[goods]; });
        return count;
    };
    const CreateCommonBuildingReq::Data order{.type = SupplyFactory, .pos = Look(city).curpos};
    const int32_t steel = stored(GT_STEEL), price = CostOf<CreateCommonBuildingReq>(order).at(GT_STEEL);
    MapObjId site;
    thread.Run([&] {
        const auto kind = [](const standin::Unit& unit) { return unit.state.objAttr.weaType; };
        site = std::ranges::find(Ann().field.Units(), SupplyFactory, kind)->state.id; // raiders may have come since
    });
    AskBattle<CancelProcessReq, CancelProcessRes>({.id = site});
    EXPECT_EQ(stored(GT_STEEL), steel - price / 2);

    const int32_t oil = stored(GT_OIL);
    AskBattle<TransportLineAddReq, RequestRes>({.srcCityId = city,
                                                .destCityId = FindAll(standin::Weapon::City)[0],
                                                .rate = -1,
                                                .goodsList = {Share(TransportAddItem{.goodsId = GT_OIL, .num = 100})}});
    EXPECT_EQ(stored(GT_OIL), oil - 100);
    const auto line = AskBattle<TransportListReq, TransportListRes>({.tradeId = city})->sendList.at(0)->id;
    CostOf<TransListItemDelReq>({.tradeCenterId = city, .lineId = line});
    EXPECT_EQ(stored(GT_OIL), oil);

    CostOf<CreateCommonBuildingReq>(order);
    const MapObjId factory = Find(SupplyFactory);
    const int32_t food = stored(GT_FOOD);
    AskBattle<ManufactureReq, SupplyProductListRes>(
        {.factoryId = factory, .goodsType = {GoodsType::Supply}, .type = GT_FOOD});
    AskBattle<QuickQueueAllReq, QuickQueueAllRes>({.buildId = factory, .qucickFunction = {QuickFunction::Supplies}});
    EXPECT_EQ(stored(GT_FOOD), food + 100);
}

TEST_F(BattleOffersTest, TroopsAreFilledAsFarAsTheStoreGoes)
{
    constexpr int32_t Left = 10;
    const MapObjId city = FindAll(standin::Weapon::City).front();
    thread.Run([&] { Ann().field.land.DepotAt(city)->goods[GT_FOOD] = Left; });
    const auto list = AskBattle<SupplyListReq, SupplyListRes>({.id = city});
    const auto hungry =
        std::ranges::find_if(list->myList, [](const auto& each) { return each->maxfood - each->food > Left; });
    ASSERT_NE(hungry, list->myList.end());
    const Purse::Goods cost = CostOf<MultiSupplyReq>({.srcId = city, .armyList = {(*hungry)->id}});
    EXPECT_EQ(cost.at(GT_FOOD), Left);
    const auto after = AskBattle<SupplyListReq, SupplyListRes>({.id = city});
    const auto fed = std::ranges::find(after->myList, (*hungry)->id, [](const auto& each) { return each->id; });
    EXPECT_EQ((*fed)->food, (*hungry)->food + Left);
    EXPECT_EQ((*fed)->bullet, (*fed)->maxbullet);
    const auto card = AskBattle<ShortcutInfoReq, ShortcutInfoRes>({.targetId = (*fed)->id});
    EXPECT_TRUE(std::ranges::any_of(card->attrs, [&](const auto& each) {
        return each->key == ShortcutInfoRes::Food && each->_value1 == std::to_string((*fed)->food);
    })) << "every window says the same";
}

TEST_F(BattleOffersTest, ADropOfSuppliesSaysWhatItHasBrought)
{
    const MapObjId city = FindAll(standin::Weapon::City).front();
    const StartSpecialSupplyReq::Data drop{.srcId = city, .dstId = city};
    std::map<std::string, std::string> told;
    const Purse::Goods cost = CostOf([&] {
        for (const auto& each : AskBattle<StartSpecialSupplyReq, UpdateRoleLog>(drop)->log.paramMap)
            told[each->_key] = each->_value;
    });
    std::string load;
    for (const auto& [id, count] : cost)
        load += fmt::format("{}|{}|", id, count);
    EXPECT_EQ(told["{load}"], load);
    EXPECT_GT(std::stoi(told["{troops}"]), 0);
    EXPECT_EQ((AskBattle<StartSpecialSupplyReq, RequestRes>(drop)->ret), standin::NobodyLacksSupplies);
}

TEST_F(BattleOffersTest, TroopsUseWhatTheirWindowSays)
{
    const MapObjId truck = Find(standin::Weapon::Truck);
    constexpr int32_t Loaded = 400, Hours = 3;
    thread.Run([&] { Ann().field.bases.Supply(truck, {.food = Loaded, .fuel = 1, .bullets = Loaded}); });
    const auto look = [&] { return *AskBattle<CLMapObjInfoReq, LCMapObjInfoRes>({.id = truck})->armedForces[0]; };
    const PArmedForcesInfo before = look();
    Frame(Hours * 3600);
    EXPECT_TRUE(Wait([&] { return look().curCarryFuel == 0; }));
    const PArmedForcesInfo after = look();
    EXPECT_NEAR(after.curCarryFood, Loaded - Hours * before.normalCostFood, Hours) << "it says whole numbers";
    EXPECT_NEAR(after.foodTime, before.foodTime - Hours, 0.1);
    EXPECT_EQ(after.curCarryBullet, Loaded) << "it has no guns";
}

TEST_F(BattleOffersTest, ATruckGivesOthersWhatItHasWithIt)
{
    constexpr int32_t Loaded = 500, Left = 30;
    const MapObjId truck = Find(standin::Weapon::Truck);
    thread.Run([&] { Ann().field.bases.Supply(truck, {.food = Left, .fuel = Loaded, .bullets = Loaded}); });
    const auto list = AskBattle<SupplyListReq, SupplyListRes>({.id = truck});
    EXPECT_EQ(list->food, Left);
    const auto find = [](const auto& troops, const MapObjId& id) {
        return std::ranges::find(troops, id, [](const auto& each) { return each->id; });
    };
    EXPECT_EQ(find(list->myList, truck), list->myList.end());
    const auto hungry = std::ranges::find_if(list->myList, [](const auto& each) {
        return each->maxfood - each->food > Left && each->maxbullet > each->bullet;
    });
    ASSERT_NE(hungry, list->myList.end());

    EXPECT_EQ(CostOf<MultiSupplyReq>({.srcId = truck, .armyList = {truck, (*hungry)->id}}), Purse::Goods());
    const auto after = AskBattle<SupplyListReq, SupplyListRes>({.id = truck});
    const auto fed = find(after->myList, (*hungry)->id);
    EXPECT_EQ((*fed)->food, (*hungry)->food + Left);
    EXPECT_EQ((*fed)->bullet, (*fed)->maxbullet);
    EXPECT_EQ(after->food, 0);
    EXPECT_EQ(after->bullet, Loaded - (*hungry)->maxbullet + (*hungry)->bullet);
}

TEST_F(BattleOffersTest, ATroopOfAHigherLevelIsStrongerAndARestedOneHasMoreSpirit)
{
    constexpr int32_t Higher = 2;
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    const auto inside = AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp});
    const auto guns = std::ranges::find_if(
        inside->loadList, [](const auto& each) { return each->type.weapType == standin::Weapon::Artillery; });
    ASSERT_NE(guns, inside->loadList.end());
    const MapObjId id = (*guns)->id;
    const float growth = battles.troopLevels.Get(Higher)->factor;
    const auto raise = [&] {
        AskBattle<UpLevelArmyReq, SupplyArmyListRep>({.armys = {Share(UpLevelBean{id, Higher})}, .mapObjId = camp});
    };
    EXPECT_EQ(CostOf(raise), (Purse::Goods{{GT_MONEY, 175}, {GT_PEOPLE, 10}, {standin::Weapon::Artillery, 1}}));
    AskBattle<QuickQueueAllReq, QuickQueueAllRes>({.buildId = camp, .qucickFunction = {QuickFunction::ArmyAugment}});
    EXPECT_EQ(Look(id).level, Higher);
    EXPECT_NEAR(static_cast<float>(Look(id).objAttr.maxHp), static_cast<float>((*guns)->maxHp) * (1 + growth), 1);

    const auto list = AskBattle<MoraleListReq, MoraleListRep>({});
    const auto tired = std::ranges::find_if(list->myList, [](const auto& each) { return each->morale > 0; });
    ASSERT_NE(tired, list->myList.end());
    const auto rest = [&] { AskBattle<AddMoraleReq, MoraleListRep>({.armyList = {*tired}}); };
    EXPECT_EQ(CostOf(rest), (Purse::Goods{{GT_MONEY, config::ReadInts(list->nums(), ',').at(1)}}));
    EXPECT_EQ(Look((*tired)->id).objAttr.morale, (*tired)->curMorale + (*tired)->morale);
    const auto rested = AskBattle<CLMapObjInfoReq, LCMapObjInfoRes>({.id = id})->buffList;
    ASSERT_EQ(rested.size(), 1u);
    EXPECT_EQ(rested[0]->lifetime, 0) << "as long as its morale: no time runs down";
}

TEST_F(BattleOffersTest, NobodyPaysForARestThatGivesNothing)
{
    thread.Run([&] {
        for (const standin::Unit& unit : Ann().field.Units())
            if (standin::IsTroop(unit.state)) Ann().field.bases.Encourage(unit.state.id, 100);
    });
    const auto list = AskBattle<MoraleListReq, MoraleListRep>({});
    EXPECT_EQ((AskBattle<AddMoraleReq, RequestRes>({.armyList = list->myList})->ret), standin::MoraleIsFull);
    EXPECT_EQ((AskBattle<RemoveMoraleTimeReq, RemoveMoraleTimeRep>({})->retCode), standin::MoraleIsFull);
}

TEST_F(BattleOffersTest, AnEmptyPlaneSaysSoAndPicksUpWhoeverIsSentBelowIt)
{
    const MapObjId plane = Find(standin::Weapon::Transport), camp = FindAll(standin::Weapon::Camp).front();
    const Vector2D meadow{Look(camp).curpos.x, Look(camp).curpos.y + 100};
    const ArmySpecialBehavior::Data drop{
        .srcid = plane, .behavior = MapObjState::SpecialBehavior1, .targetPos = meadow};
    const auto fly = [&] {
        thread.Run([&] {
            for (int second = 0; second < 60; second++)
                Ann().field.Pass(1);
        });
    };
    const auto countLanded = [&] {
        return std::ranges::count_if(FindAll(standin::Weapon::Infantry), [&](const MapObjId& company) {
            return standin::Distance(Look(company).curpos, meadow) < 2 * standin::Gap;
        });
    };
    const auto before = countLanded();
    CostOf<ArmySpecialBehavior>(drop);
    fly();
    EXPECT_EQ(countLanded(), before + 2);
    CostOf<MoveTo>({.id = plane, .toList = {Look(camp).curpos}});
    fly();
    EXPECT_EQ((AskBattle<ArmySpecialBehavior, RequestRes>(drop)->ret), standin::NobodyAboard)
        << "who is in the camp stays there";
    const auto inside = AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp})->loadList;
    const auto chosen = std::ranges::find_if(
        inside, [](const auto& troop) { return troop->type.weapType == standin::Weapon::Infantry; });
    ASSERT_NE(chosen, inside.end());
    AskBattle<UnloadReq, UnloadRep>({.depotId = camp, .downList = {(*chosen)->id}, .type = UnloadReq::Sortie});
    CostOf<MapObjHoldReq>({.id = (*chosen)->id, .dest = Look((*chosen)->id).curpos}); // until the plane comes
    fly();
    CostOf<ArmySpecialBehavior>(drop);
    const auto aboard = AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = plane});
    ASSERT_EQ(aboard->loadList.size(), 1u);
    EXPECT_EQ(aboard->loadList[0]->id, (*chosen)->id);
    EXPECT_EQ(aboard->maxLoad, 2);
    fly();
    EXPECT_EQ(countLanded(), before + 3);
}

TEST_F(BattleOffersTest, NobodyAboardIsSentHomeWithHisPlane)
{
    const MapObjId plane = Find(standin::Weapon::Transport);
    thread.Run([&] { Ann().field.bases.PutInto(Ann().side, standin::Weapon::Infantry, 1, plane); });
    EXPECT_EQ((AskBattle<DissolveObjectReq, RequestRes>({.choosedObjectsList = {plane}})->ret),
              standin::CarriersAreLoaded);
    EXPECT_EQ(Find(standin::Weapon::Transport), plane);
}

TEST_F(BattleOffersTest, ACitysWindowTellsTheMoneyThatTheOthersTell)
{
    const MapObjId city = Find(standin::Weapon::City);
    const auto details = AskBattle<CLMapObjInfoReq, LCMapObjInfoRes>({.id = city});
    const auto sources = AskBattle<NationalInfoReq, NationalInfoRes>({})->outputBuildingList;
    const auto source = std::ranges::find(sources, city, &OutputBuildingInfo::buildingId);
    ASSERT_NE(source, sources.end());
    const PCenterBuildingInfo& centre = *details->centerBuildingInfo.at(0);
    EXPECT_EQ(centre.moneyProduct, (*source)->value);
    EXPECT_EQ(centre.curTotalMoney, Owned()[GT_MONEY]);
}

TEST_F(BattleOffersTest, ACitysWindowTellsHowLongItIsProtectedWhosesoeverItIs)
{
    const auto city = [this](int64_t role) {
        MapObjId id;
        thread.Run([&] { id = Ann().field.Sides().at(role).city; });
        return id;
    };
    const auto secondsLeft = [&](int64_t role) {
        const auto details = AskBattle<CLMapObjInfoReq, LCMapObjInfoRes>({.id = city(role)});
        return details->centerBuildingInfo.at(0)->remainProtectTime;
    };
    EXPECT_EQ(secondsLeft(standin::Forces::Enemy), 0);
    thread.Run([&] { Ann().field.shields.Raise(Ann().field.Join(standin::Forces::Enemy, ""), 600); });
    EXPECT_GT(secondsLeft(standin::Forces::Enemy), 0);
    EXPECT_EQ(secondsLeft(1), 0);
}

TEST_F(BattleOffersTest, TheListOfCitiesThatBringTroopsTellsTheirLevels)
{
    CostOf<UpgradeBuildingReq>({.targetId = Find(standin::Weapon::City)});
    const EnterAttr city = Look(Find(standin::Weapon::City));
    ASSERT_GT(city.level, 1);
    const auto listed = AskBattle<TroopsMaxLimitReq, TroopsMaxLimitRep>({})->cityList;
    const auto row = std::ranges::find(listed, city._name, &TroopsCityInfo::_name);
    ASSERT_NE(row, listed.end());
    EXPECT_EQ((*row)->level, city.level);
}

TEST_F(BattleOffersTest, TheCountrysWindowCountsTheLandThatTheMapShowsAsOwn)
{
    const MapObjId lost = Find(standin::Weapon::Works);
    thread.Run([&] { Ann().field.conquests.Give(Ann().side, lost, standin::Forces::Raiders); });
    constexpr int Player = 2; // who holds it stands in the upper half
    const auto map = AskBattle<SituationDiagramReq, SituationDiagramRes>({})->cities;
    const auto own = std::ranges::count_if(map, [](const auto& each) { return each.second >> 4 == Player; });
    EXPECT_EQ((AskBattle<NationalInfoReq, NationalInfoRes>({})->areaNum), own);
}

TEST_F(BattleOffersTest, RaidersAreCalledSoInThePlayersLanguage)
{
    const MapObjId lost = Find(standin::Weapon::Works);
    thread.Run([&] {
        Ann().field.conquests.Give(Ann().side, lost, standin::Forces::Raiders);
        const auto& units = Ann().field.Units();
        const auto village = std::ranges::find(units, standin::Forces::Raiders,
                                               [](const standin::Unit& unit) { return unit.state.id.owner; });
        ASSERT_NE(village, units.end());
        EXPECT_TRUE(village->state._pName.starts_with("##")) << village->state._pName;
    });
}

TEST_F(BattleOffersTest, WhomNobodyPlaysTakesNobodysPlaceByFighting)
{
    using standin::Forces;
    thread.Run([&] {
        standin::Side& enemy = Ann().field.Join(Forces::Enemy, "");
        enemy.destroyed = 3;
        enemy.lost = 2;
    });
    const auto all = AskBattle<LogicAllMemberRankReq, LogicAllMemberRankRep>({})->allMemberList;
    const auto enemy = std::ranges::find(all, Forces::Enemy, &LogicMemnberRankInfo::roleId);
    ASSERT_NE(enemy, all.end());
    EXPECT_EQ((*enemy)->kill, 3);
    EXPECT_EQ((*enemy)->totalScore, 100) << "for his city alone";
    const auto figures =
        AskBattle<ShowBattleRoleInfoReq, ShowbattleRoleInfoRep>({.targetId = Forces::Enemy})->dataStatistics;
    EXPECT_EQ(figures.killCount, 3);
    EXPECT_EQ(figures.deadCount, 2);
}

TEST_F(BattleOffersTest, AnAlliancesCentreGoesToTheAllianceOfWhoeverTakesIt)
{
    int64_t alliance = 0;
    thread.Run([&] { alliance = JoinAlliance().id; });
    const MapObjId taken = TakeCentre();
    EXPECT_EQ(taken.owner, alliance);
    EXPECT_EQ((AskBattle<NationalInfoReq, NationalInfoRes>({})->gangCityNum), 1);
    EXPECT_EQ((AskBattle<ReturnCityAndMiracleToRoleReq, RequestRes>({.id = taken})->ret), standin::OwnConquest);
    EXPECT_GT(CostOf<StartRepairReq>({.targetId = taken})[GT_MONEY], 0) << "its members can repair it";
    EXPECT_EQ((AskBattle<CancelProcessReq, CancelProcessRes>({.id = taken})->code), 0);
    EXPECT_GT(CostOf<CreateGangMiracleReq>({.id = taken})[GT_MONEY], 0) << "and build a wonder there";
}

TEST_F(BattleOffersTest, WhoeverTakesACentreAloneBringsItIntoHisAlliance)
{
    EXPECT_EQ(TakeCentre().owner, 1);
    thread.Run([&] { Give(Ann(), {{GT_GOLD, standin::AllianceRecord::Price}}); });
    const int64_t own = AskBattle<LogicPlayerCreateGangReq, LogicPlayerCreateGangRes>({._name = "Otters"})->gangId;
    thread.Run([&] { EXPECT_EQ(Centre().owner, own); });
    AskBattle<BattlefieldQuitGangReq, BattlefieldQuitGangRes>({});
    thread.Run([&] { EXPECT_EQ(Centre().owner, 1) << "there is no alliance that could have it"; });
}

TEST_F(BattleOffersTest, ACitadelThatAnAllianceSharesStillHasAChief)
{
    MapObjId citadel;
    thread.Run([&] {
        JoinAlliance();
        auto& field = Ann().field;
        const MapObjId id = field.land.Citadel()->state.id;
        field.conquests.Give(field.Join(id.owner, ""), id, 1);
        citadel = field.land.Citadel()->state.id;
    });
    EXPECT_EQ((AskBattle<LogicNuclearOpenChooseReq, LogicNuclearOpenChooseRes>({})->chiefId), 1);
    CostOf<CreateGangCityReq>({.id = citadel});
    EXPECT_EQ((AskBattle<LogicNuclearOpenChooseReq, LogicNuclearOpenChooseRes>({})->chiefId), 1);
}

// Whoever only held the citadel until the vote won without having met him.
TEST_F(BattleOffersTest, TheOpponentGoesForFreeLandAndForTheCitadel)
{
    constexpr int64_t Opponent = standin::Forces::Enemy;
    thread.Run([&] {
        auto& field = Ann().field;
        const MapObjId raided = field.land.Citadel()->state.id;
        field.conquests.Give(field.Join(raided.owner, ""), raided, 1);
        field.bases.Hurt(field.land.Citadel()->state.id, 0.9f); // of what is left
    });
    const auto see = [&](const auto& look) { thread.Run([&] { look(Ann().field); }); };
    bool hasAll = false;
    for (int company = 0; company < 5 && !hasAll; company++) {
        int32_t before = 0, now = 0;
        see([&](auto& field) { before = field.Sides().at(Opponent).made; });
        Pass(10 * standin::Minute);
        ASSERT_TRUE(Wait([&] {
            see([&](auto& field) { now = field.Sides().at(Opponent).made; });
            return now > before;
        }));
        see([&](auto& field) {
            for (int step = 0; step < 6 * 60 * 5; step++)
                field.Pass(0.2f);
            const auto holders = field.land.Holders();
            const auto isFree = [](const auto& land) { return MapObjId::isNpc(land.second); };
            hasAll = field.land.Citadel()->state.id.owner == Opponent && std::ranges::none_of(holders, isFree);
        });
    }
    EXPECT_TRUE(hasAll);
}

TEST_F(BattleOffersTest, ASharedCityIsStillListedWhenItIsAWonder)
{
    const auto shared = [this] {
        const auto cities = AskBattle<CityAndResReq, CityAndResRep>({})->cityList;
        const auto found = std::ranges::find_if(cities, [](const auto& city) { return city->id.isGang(); });
        return found == cities.end() ? MapObjId() : (*found)->id;
    };
    thread.Run([&] {
        JoinAlliance();
        auto& field = Ann().field;
        field.conquests.Share(Ann().side, field.land.CitiesOf(Ann().side).cities.back()->id);
    });
    const MapObjId city = shared();
    ASSERT_TRUE(city.isGang());
    EXPECT_GT(CostOf<CreateGangMiracleReq>({.id = city})[GT_MONEY], 0);
    thread.Run([&] {
        constexpr float UntilItStands = 11; // seconds
        Ann().field.Pass(UntilItStands);
        EXPECT_EQ(Ann().field.Find(city)->state.objAttr.weaType, standin::Weapon::Wonder);
    });
    EXPECT_EQ(shared(), city) << "with what it has in store";
    EXPECT_EQ((AskBattle<NationalInfoReq, NationalInfoRes>({})->gangCityNum), 1);
}

TEST_F(BattleOffersTest, ASharedCityCountsForItsAlliance)
{
    thread.Run([&] {
        const int64_t own = JoinAlliance().id;
        const auto score = [&] {
            const auto all = standin::RankAlliances(Ann().battle);
            return (*std::ranges::find(all, own, [](const auto& each) { return each->gangId; }))->score;
        };
        const int32_t before = score();
        auto& field = Ann().field;
        field.conquests.Share(Ann().side, field.land.CitiesOf(Ann().side).cities.back()->id);
        EXPECT_EQ(score(), before);
    });
}

TEST_F(BattleOffersTest, ASharedCityComesBackWhenItsAllianceEndsOrIsLeft)
{
    constexpr int64_t Comrade = 77;
    const auto count = [this] {
        int32_t cities = 0;
        thread.Run([&] { cities = Ann().field.land.CountCities(Ann().side); });
        return cities;
    };
    for (const bool isLastMember : {true, false}) {
        thread.Run([&] {
            standin::Alliance& own = *world.alliances.Find(JoinAlliance().id);
            if (!isLastMember) world.alliances.Join(Comrade, own);
            own.members[1] = GangDuty::Official;
            auto& field = Ann().field;
            field.conquests.Share(Ann().side, field.land.CitiesOf(Ann().side).cities.back()->id);
        });
        EXPECT_EQ(count(), 1);
        AskBattle<BattlefieldQuitGangReq, BattlefieldQuitGangRes>({});
        EXPECT_EQ(count(), 2) << isLastMember;
    }
}

TEST_F(BattleOffersTest, AnAlliancesLogTellsWhatABattleHasChanged)
{
    thread.Run([&] { Give(Ann(), {{GT_GOLD, standin::AllianceRecord::Price}}); });
    AskBattle<LogicPlayerCreateGangReq, LogicPlayerCreateGangRes>({._name = "Otters"});
    const int64_t applicant = AskBattle<GangApprovalInfoReq, GangApprovalInfoRes>({})->memberApplys.at(0)->id;
    AskBattle<BattlefieldApproveGangReq, BattlefiedlApproveGangRes>({.targetId = applicant, .operationCode = 1});
    AskBattle<BattlefieldKickOffGangReq, BattlefieldKickOffGangRes>({.targetRoleId = applicant});
    std::vector<std::string> told;
    for (const auto& notice : AskBattle<GangLogListReq, GangLogListRes>({.type = 12})->logs)
        told.push_back(notice->_title);
    ASSERT_EQ(told.size(), 3u);
    EXPECT_NE(told[0].find("EXPELLED"), std::string::npos) << told[0];
    EXPECT_NE(told[2].find("FOUNDED"), std::string::npos) << told[2];
}

TEST_F(BattleOffersTest, ApplicantsAreToldAsInTheLobby)
{
    thread.Run([&] { Give(Ann(), {{GT_GOLD, standin::AllianceRecord::Price}}); });
    AskBattle<LogicPlayerCreateGangReq, LogicPlayerCreateGangRes>({._name = "Otters"});
    const auto lobby = AskBattle<LobbyGangApprovalInfoReq, LobbyGangApprovalInfoRep>({})->memberApplys.at(0);
    const auto here = AskBattle<GangApprovalInfoReq, GangApprovalInfoRes>({})->memberApplys.at(0);
    EXPECT_EQ(here->roleLevel, lobby->level);
    EXPECT_EQ(here->roleIcon(), lobby->roleIcon());
    EXPECT_EQ(here->battleLevel, 0) << "fights elsewhere";
}

// Also the computer's, which is in none of the lobby's lists.
TEST_F(BattleOffersTest, EachAllianceOfTheRankingCanBeLookedAt)
{
    const auto ranked = AskBattle<LogicGangRankReq, LogicGangRankRep>({})->gangRankInfoList;
    ASSERT_FALSE(ranked.empty());
    for (const auto& alliance : ranked) {
        EXPECT_EQ((AskBattle<LobbySelfGangInfoReq, LobbySelfGangInfoRep>({.gangId = alliance->gangId})->name()),
                  alliance->name());
        EXPECT_EQ((AskBattle<LogicGangMembersReq, LogicGangMembersRep>({.gangId = alliance->gangId})->gangMembersTop),
                  alliance->battleMax);
    }
    const auto marshal =
        AskBattle<LobbyRoleInfoReq, LobbyRoleInfoRep>({.targetRoleId = standin::Forces::Enemy})->gangName();
    EXPECT_TRUE(std::ranges::any_of(ranked, [&](const auto& each) { return each->name() == marshal; })) << marshal;
}

TEST_F(BattleOffersTest, WhoeverBeginsElsewhereLeavesAllBehind)
{
    const auto count = [&] {
        ptrdiff_t own = 0;
        thread.Run([&] {
            own = std::ranges::count_if(Ann().field.Units(), [](const auto& each) {
                return each.state.id.owner == 1 && !standin::Has(each.state, MapObjState::DEAD);
            });
        });
        return own;
    };
    const ptrdiff_t before = count();
    const auto areas = AskBattle<AreaCheckReq, AreaCheckRep>({});
    for (const auto& [area, places] : areas->areaMap)
        if (places->currNum == 0) {
            AskBattle<AreaJoinReq, AreaJoinRep>({.index = area});
            break;
        }
    EXPECT_LE(count(), before);
    EXPECT_EQ((AskBattle<EnterWorld, SynCityList>({})->cities.size()), 1u);
}

// The plainest of plans is enough: everybody goes for the nearest enemy on land, and infantry takes what lies in ruins.
TEST_F(BattleOffersTest, ANewPlayerCanWinTheFirstBattle)
{
    using standin::BranchOf, standin::Distance, standin::Has, standin::IsTroop, standin::Marches;
    constexpr int32_t First = 1;
    const standin::Ground ground(content.ReadMap<MapDataSet>("river"));
    standin::Battlefield field(ground, battles.weapons, battles.kinds, {battles.troopLevels, battles.buildings, First});
    standin::Side& ann = field.Join(1, "Ann");
    ASSERT_TRUE(field.settlers.Settle(ann, 0));
    std::map<int32_t, int> captured;
    field.conquests.onCapture = [&](int64_t by, const EnterAttr& lost) { captured[lost.objAttr.weaType] += by == 1; };
    const auto nearest = [&](const EnterAttr& from, const std::function<bool(const EnterAttr&)>& isMeant) {
        const standin::Unit* found = nullptr;
        for (const auto& unit : field.Units())
            if (field.diplomacy.AreFoes(1, unit.state.id.owner) && !unit.house && isMeant(unit.state) &&
                (!found || Distance(unit.state.curpos, from.curpos) < Distance(found->state.curpos, from.curpos)))
                found = &unit;
        return found;
    };
    int minutes = 0;
    for (; minutes < 60 && (captured[standin::Weapon::City] == 0 || captured[standin::Weapon::Works] == 0); minutes++) {
        for (const auto& unit : std::vector(field.Units())) {
            const EnterAttr& troop = unit.state;
            if (troop.id.owner != 1 || !IsTroop(troop) || BranchOf(troop) != standin::Branch::Land || unit.house ||
                unit.target || !unit.orders.empty() || troop.objAttr.range <= 0)
                continue;
            const bool isInfantry = troop.objAttr.weaType == standin::Weapon::Infantry;
            const auto* ruin = nearest(troop, [](const auto& each) { return Has(each, MapObjState::RUIN); });
            const auto* foe = nearest(troop, [](const auto& each) {
                return !Has(each, MapObjState::RUIN) && BranchOf(each) != standin::Branch::Sea;
            });
            if (isInfantry && ruin)
                field.marches.GoTo(ann, troop.id, Marches::Capture, ruin->state.id);
            else if (foe)
                field.marches.GoTo(ann, troop.id, Marches::Attack, foe->state.id);
        }
        for (int step = 0; step < 300; step++)
            field.Pass(0.2f);
    }
    EXPECT_LT(minutes, 30);
}
