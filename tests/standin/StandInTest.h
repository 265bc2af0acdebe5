#pragma once

#include "client/core/Session.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/shop.h"
#include "engine/assets/Download.h"
#include "protocol/messages/auth/auth.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/gate/gate.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/battle_room.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "protocol/messages/lobby/gang_techtree.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/ls/globallist_affairs.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "protocol/messages/ls/role.h"
#include "standin/StandIn.h"
#include "standin/battle/Nuclear.h"
#include "standin/battle/Prices.h"
#include "standin/battle/Techs.h"
#include "standin/goods/Officers.h"
#include "standin/goods/Wardrobe.h"
#include "standin/net/Wire.h"
#include "standin/people/AllianceRecords.h"
#include "standin/world/Battles.h"
#include "standin/world/Inbox.h"
#include "standin/world/RoleBattles.h"
#include "tests/core/NetworkTest.h"
#include "tests/standin/TestContent.h"

// The servers of a game, on the thread and the clock of the test.
class StandInTest : private standin::Wire, public NetworkTest {
protected:
    // Ladder and AlliancesWar go to the lobby as battlePrototypeId, so the numbers have to agree
    // with the battlefields in the test content.
    static constexpr int32_t River = 1, Isles = 2, Ladder = 3, AlliancesWar = 4;

    StandInTest() { Clock::Take(0); } // before the servers, whose next steps go by it

    // Whatever takes no time comes while the clock stands still.
    static bool Wait(const std::function<bool()>& condition)
    {
        // The limit counts seconds of the test's clock, not of real time: 60 / 0.05 gives about
        // 1200 steps of 4 frames, so a condition that never holds costs some 4800 frames before
        // false is returned.
        constexpr double Longest = 60, Step = 0.05;
        constexpr int AtOnce = 4; // frames
        for (double passed = 0; passed < Longest; passed += Step) {
            for (int i = 0; i < AtOnce; i++) {
                Frame(0);
                if (condition()) return true;
            }
            Clock::Pass(Step);
        }
        return false;
    }

    void SetUp() override
    {
        NetworkTest::SetUp();
        servers = std::make_unique<standin::StandIn>(TestContent());
    }

    // The listener has to exist before ask() runs, or a reply that comes at once would be missed.
    // Only the first reply is returned. After a timeout the test is marked as failed, yet the
    // caller gets default data instead of null, so helpers can go on reading fields from the
    // result.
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
    // Differs from AskLobby in its channel: this goes over the open battle connection, so
    // ConnectBattleField has to come first, while lobby requests go by HTTP.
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

    // The gateway answers with six fields parted by '|': field 1 is the lobby's host, 2 its port
    // and 3 is kept in assets. With any other count the ASSERT leaves this method only, and the
    // caller carries on without a lobby. The host and port are static, so they outlast the test.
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
        // The user id that authentication returns serves as the role id too, which is why the
        // login below sends it as roleId.
        const int32_t user = AskLobby<AuthReq, AuthRep>({._xid = account})->userId;
        AskLobby<LobbyCreateRoleReq, LobbyCreateRoleRep>({._roleName = name, .userId = user});
        return AskLobby<LobbyLoginReq, LobbyLoginRep>({.roleId = user});
    }
    // Ann leads it, and Bo has joined.
    int64_t OpenRoomForTwo()
    {
        // The requests below count on the two logins having the ids 1 and 2. The join names only
        // the battlefield, so it is the lobby that has to match it with the room just created.
        FindLobby();
        LogIn();
        LogIn("D@2");
        const int64_t room =
            AskLobby<LobbyCreateRoomReq, LobbyCreateRoomRep>({.roleId = 1, .roomType = 1, .battlePrototypeId = Ladder})
                ->roomId;
        AskLobby<LobbyJoinRoomReq, LobbyJoinRoomRep>({.roleId = 2, .battlePrototypeId = Ladder});
        return room;
    }
    // The role calls its alliance to a war: into a room, from which the battle begins.
    Shared<LobbyCreateRoomRep::Data> CallToWar(int64_t role = 1)
    {
        return AskLobby<LobbyCreateRoomReq, LobbyCreateRoomRep>(
            {.roleId = role, .roomType = Battlefield::Alliances, .battlePrototypeId = AlliancesWar});
    }
    // Gives the lobby's reason when it refuses.
    int32_t BeginBattle(int64_t role, int64_t room)
    {
        return AskLobby<LobbyRoomIntoQueue, LobbyRequestRes>({.roleId = role, .roomId = room})->ret;
    }
    // Those of the role's alliance.
    std::vector<Shared<GangBattleBean>> Wars(int64_t role = 1)
    {
        return AskLobby<LobbyGangBattleInfoReq, LobbyGangBattleInfoRep>({.roleId = role})->gangBattleList;
    }
    // On other servers, where roles begin as that file in starts/ says.
    void Begin(const std::string& start)
    {
        // The new servers are built before the assignment destroys the old ones. The gateway is
        // then asked again, because the client still holds the old lobby's address.
        const std::string file = InSource("standin/starts/") + start + ".txt";
        servers = std::make_unique<standin::StandIn>(TestContent(), standin::Start(file));
        FindLobby();
    }
    std::vector<Shared<LobbyBattlecopyBean>> Battles(int64_t role = 1)
    {
        return AskLobby<RoleDoingBattlecopyListReq, RoleDoingBattlecopyListRep>({.roleId = role})->battlecopyList;
    }
    // Adds to the present device time, so repeated calls add up. No frame runs here; the client
    // hears of what has fallen due in a later Wait.
    static void Pass(int64_t time) { engine::Clock::SetDeviceTime(engine::Clock::DeviceTime() + time); }
    static void PassAMinute() { Pass(standin::Minute); }
    // On the isles.
    static void PassUntilVote() { Pass(standin::Hour / 2); }
    ViewParam Enter(const LobbyBattlecopyBean& battle, int64_t role = 1, const std::string& name = "Ann")
    {
        // The entry request goes out only after the server's Challenge has arrived, which shows
        // that the connection is up.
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
        // The battle is picked by a battleId equal to the battlefield's number. The list stays in
        // a local variable because the iterator points into it, and the ASSERT keeps the end
        // iterator from being dereferenced.
        const auto battle = std::ranges::find(battles, battlefield, &LobbyBattlecopyBean::battleId);
        ASSERT_NE(battle, battles.end());
        Enter(**battle);
    }
    std::string Poll(const std::string& session)
    {
        return AskLobby<LobbySynPoolReq, LobbySynPoolRep>({.roleId = 1, ._sessionId = session})->_sessionId;
    }

    // Stays null in BattleOffersTest, whose SetUp doesn't call the one above. FindLobby needs it,
    // so there it can be used only after Begin has made servers.
    std::unique_ptr<standin::StandIn> servers;
    const Ref<SocketWorker> network = SocketWorker::Instance();
    std::string assets;
};

// Ann has just begun a battle.
class BattleOffersTest : public StandInTest {
protected:
    // Calls NetworkTest's SetUp directly and so starts no gateway or lobby. Role 1 is therefore
    // made by hand in the world before it enters, and the goods are given last, since Ann() finds
    // her only once she is in the battle.
    void SetUp() override
    {
        // Milliseconds since 1970: 1,780,000,000 seconds are about 56.4 years, which falls within
        // 2026.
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
        // The field is static and would carry this battle over into the next test.
        Session::EnterBattleData = nullptr;
    }

    // Throws if role 1 has not entered. The state belongs to the servers, so it is used inside
    // thread.Run. Centre, JoinAlliance and JoinComrade don't call Run themselves and leave that to
    // their caller, as TakeCentre does for Centre.
    standin::Player& Ann() { return battles.battles->begin()->second.players.at(1); }
    // What the server does once a second is done after this.
    void LookAround()
    {
        // Zero makes the next look due at once and also serves as a mark: when the server has
        // looked, it sets a new time, and a value above 0 shows that the work is done.
        thread.Run([&] { Ann().battle.nextLook = 0; });
        EXPECT_TRUE(Wait([&] {
            int64_t next = 0;
            thread.Run([&] { next = Ann().battle.nextLook; });
            return next > 0;
        }));
    }
    // Opens a new connection for another role. Ann() still means role 1 afterwards.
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
        // Nothing is awaited for this notice. The answer to the request after it shows that the
        // notice has been dealt with, so the strengths copied below are the new ones.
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
    // A city that another member has shared.
    MapObjId JoinComrade()
    {
        constexpr int64_t Comrade = 77;
        // JoinAlliance returns a const reference, so the alliance is looked up again to be
        // changed.
        standin::Alliance& own = *world.alliances.Find(JoinAlliance().id);
        world.alliances.Join(Comrade, own);
        own.members[1] = GangDuty::Official;
        auto& field = Ann().field;
        standin::Side& comrade = field.Join(Comrade, "");
        comrade.alliance = own.id;
        // Ann's last city goes to the comrade, who then shares it. An id contains its owner, so
        // the old one no longer fits after the handover; the city is read back as the last of the
        // units instead.
        field.conquests.Give(Ann().side, field.land.CitiesOf(Ann().side).cities.back()->id, Comrade);
        field.conquests.Share(comrade, field.Units().back().state.id);
        return field.Units().back().state.id;
    }
    // There is one that an alliance can build on: the enemy's.
    MapObjId Centre()
    {
        return std::ranges::find(Ann().field.Units(), int32_t{standin::Weapon::AllianceCentre},
                                 [](const auto& unit) { return unit.state.objAttr.weaType; })
            ->state.id;
    }
    // The enemy's area is devastated before the capture, and the field then moves on by 0.2.
    // Centre() is asked a second time because the id contains the owner, which the capture
    // changes.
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
            // A copy, so that the owner and id used in the next line are those from before the
            // handover.
            const EnterAttr citadel = field.land.Citadel()->state;
            field.conquests.Give(field.Join(citadel.id.owner, ""), citadel.id, 1);
            CompleteWeapon(Ann());
            area = field.Sides().at(standin::Forces::Enemy).area;
        });
        AskBattle<LogicNuclearChooseAreaReq, LogicNuclearChooseAreaRes>({.areaId = area});
    }
    // Money in the battle replaces the purse's entry, while stock is added to it: 3 of an item in
    // the purse and 2 in stock count as 5.
    standin::Purse::Goods Owned()
    {
        standin::Purse::Goods all;
        thread.Run([&] {
            all = Ann().role.purse.All();
            all[GT_MONEY] = Ann().staff.money; // gold is another
            for (const auto& [id, count] : StockOf(Ann()))
                all[id] += count;
        });
        return all;
    }
    // What an order takes. What it brings is below 0.
    standin::Purse::Goods CostOf(const std::function<void()>& order)
    {
        // Before minus after: money going from 90000 to 89000 gives 1000, and an item gained gives
        // -1. Unchanged goods are dropped, so an order that costs nothing gives an empty map. The
        // order must have taken effect by the time it returns.
        standin::Purse::Goods cost = Owned();
        order();
        for (const auto& [id, count] : Owned())
            cost[id] -= count;
        std::erase_if(cost, [](const auto& each) { return each.second == 0; });
        return cost;
    }
    // For requests that nobody answers when all is well.
    template <class Request>
    standin::Purse::Goods CostOf(const typename Request::Data& request)
    {
        return CostOf([&] {
            network->SendProtocol<Request>(request);
            AskBattle<NationalInfoReq, NationalInfoRes>({}); // nobody is told that unasked
        });
    }
    template <class Offer>
    static standin::Purse::Goods Shown(const Offer& offer)
    {
        // Built to compare with CostOf: money of 0 gets no entry, and repeated goods add up, so
        // steel listed as 20 and 10 becomes 30.
        standin::Purse::Goods price;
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
            // Goes over a copy, since finishing work may change the list of units itself.
            for (const auto& unit : std::vector(ann.field.Units()))
                ann.field.works.Finish(ann.side, unit.state.id);
            ann.field.Pass(0.2f);
            for (const auto& unit : ann.field.Units())
                if (unit.state.id.owner == 1 && unit.state.objAttr.weaType == weapon) found.push_back(unit.state.id);
        });
        return found;
    }
    // There has to be at least one, as back() on an empty list is undefined. Like FindAll, it
    // finishes pending work as a side effect.
    MapObjId Find(int32_t weapon) { return FindAll(weapon).back(); }
    // Returns a snapshot that later changes don't reach. The id must be a current one, since the
    // unit found is dereferenced unchecked.
    EnterAttr Look(const MapObjId& id)
    {
        EnterAttr state;
        thread.Run([&] { state = Ann().field.Find(id)->state; });
        return state;
    }

    int32_t battle = 2; // Three Isles
    // The order of these three matters: the world is built from the content and the battle server
    // from the world, and they are destroyed in reverse.
    const standin::Published content{TestContent()};
    standin::World world{content, thread, {}};
    standin::BattleServer battles{thread, world, [] { return std::string(); }};
};

class FirstBattleTest : public BattleOffersTest {
protected:
    // Early enough, because the number is first read in SetUp, which runs after the constructor.
    FirstBattleTest() { battle = 1; }
};
