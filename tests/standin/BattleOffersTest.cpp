#include "tests/standin/StandInTest.h"

#include "config/tables/map.h"
#include "config/tables/mission.h"
#include "config/tables/officer.h"
#include "config/tables/settings.h"
#include "config/tables/skin.h"
#include "config/tables/tech.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/effect.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/client/order_queue.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/lobby/battle_history.h"
#include "protocol/messages/lobby/gang.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "protocol/messages/lobby/gang_duty.h"
#include "protocol/messages/lobby/gang_join.h"
#include "protocol/messages/lobby/gang_tech.h"
#include "protocol/messages/lobby/log.h"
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
#include "protocol/messages/ls/battlearrange_diplomacy.h"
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
#include "protocol/messages/ls/giftPackage.h"
#include "protocol/messages/ls/globallist_build.h"
#include "protocol/messages/ls/globallist_city.h"
#include "protocol/messages/ls/globallist_mark.h"
#include "protocol/messages/ls/login_limit.h"
#include "protocol/messages/ls/market.h"
#include "protocol/messages/ls/mission.h"
#include "protocol/messages/ls/policy.h"
#include "protocol/messages/ls/quick.h"
#include "protocol/messages/ls/relation.h"
#include "protocol/messages/ls/role_officer.h"
#include "protocol/messages/ls/situation.h"
#include "protocol/messages/ls/supply.h"
#include "protocol/messages/ls/supplyArmy.h"
#include "protocol/messages/ls/view.h"
#include "protocol/messages/ls/view_protect.h"
#include "protocol/messages/ls/view_supply.h"
#include "standin/goods/KnownPolicies.h"
#include "standin/goods/TechTrees.h"
#include "standin/world/Looks.h"
#include "standin/world/Refusals.h"
#include "standin/world/RoleBattles.h"
#include "standin/world/TextAbout.h"

using standin::Purse;

// The client has a way to the place for these kinds alone.
TEST_F(BattleOffersTest, WhoIsAttackedCanLookAtThePlace)
{
    thread.Run([&] {
        const auto& units = Ann().field.Units();
        // A copy: clearing seenBy changes what the alarm is told and leaves the real city as it
        // is.
        standin::Unit city = *std::ranges::find(units, 1, [](const auto& unit) { return unit.state.id.owner; });
        city.seenBy.clear();
        // Three attacks make two messages, because the second one by raiders finds an alarm of its
        // kind already there. Both carry the position of the city, which is what the client needs
        // for the way to it.
        for (const int64_t by : {standin::Forces::Enemy, standin::Forces::Raiders, standin::Forces::Raiders})
            Ann().field.fights.onAttack(by, city);
        std::vector<Vector2D> places;
        for (const auto& told : Ann().role.Kept<standin::Inbox>().messages)
            if (told->type == standin::Inbox::BuildUnderAttack) places.push_back(told->pos);
        EXPECT_EQ(places, std::vector(2, city.state.curpos)) << "one for players, one for raiders";
    });
}

// The helper returns all messages of the kind so far, not the new ones. The second 1 therefore
// means that another shot at the same city has added nothing.
TEST_F(BattleOffersTest, WhatTheAlliancesEnemiesDoCanBeReadLater)
{
    const auto attack = [&] {
        standin::Unit city = Ann().field.Units().front();
        city.state.id.owner = 1;
        city.seenBy = {1};
        Ann().field.fights.onAttack(standin::Forces::Enemy, city);
        return std::ranges::count(Ann().role.Kept<standin::Inbox>().messages, standin::Inbox::GangEnemyLog,
                                  &LobbyPushInfo::type);
    };
    thread.Run([&] {
        EXPECT_EQ(attack(), 0) << "she has no alliance";
        JoinAlliance();
        EXPECT_EQ(attack(), 1);
        EXPECT_EQ(attack(), 1) << "not each shot";
    });
}

TEST_F(BattleOffersTest, WhoeverIsAwayHearsOfTheCityThatHeLoses)
{
    thread.Run([&] {
        standin::Player& ann = Ann();
        // Returns a copy of the state, so the result stays valid when the list of units changes
        // afterwards.
        const auto cityOf = [&](int64_t side) {
            return std::ranges::find_if(ann.field.Units(),
                                        [side](const auto& unit) {
                                            return unit.state.id.owner == side &&
                                                   unit.state.objAttr.weaType == standin::Weapon::City;
                                        })
                ->state;
        };
        // Give takes something from the side named first and hands it to the role named last; here
        // Ann gets the opponent's city before the loop reports one of hers as captured.
        ann.field.conquests.Give(ann.field.Join(standin::Forces::Enemy, ""), cityOf(standin::Forces::Enemy).id, 1);
        for (const bool isAway : {false, true}) {
            // A player without a connection counts as away. While she is connected no message is
            // kept, so the count equals isAway: 0, then 1.
            if (isAway) ann.connection.reset();
            ann.field.conquests.onCapture(standin::Forces::Enemy, cityOf(1));
            EXPECT_EQ(std::ranges::count(ann.role.Kept<standin::Inbox>().messages,
                                         standin::Inbox::CenterBuildingDestroyed, &LobbyPushInfo::type),
                      isAway);
        }
    });
}

// The helper returns the whole size of the role's inbox. After the battle is left or closed it
// must be 0, which takes two things: the old alarm is removed, and the new attack adds none. The
// connection plays Bo from here on, so it is he who quits; Ann's alarm stays until the battle
// itself is closed.
TEST_F(BattleOffersTest, AlarmsGoWithTheirBattle)
{
    constexpr int64_t Bo = 2;
    PlayAs(Bo);
    const auto attack = [this](int64_t role, int64_t by) {
        size_t told = 0;
        thread.Run([&] {
            standin::Unit city = Ann().field.Units().front();
            city.state.id.owner = role;
            city.seenBy.clear();
            Ann().field.fights.onAttack(by, city);
            told = world.Make(role).Kept<standin::Inbox>().messages.size();
        });
        return told;
    };
    EXPECT_EQ(attack(1, standin::Forces::Enemy), 1u);
    EXPECT_EQ(attack(Bo, standin::Forces::Enemy), 1u);
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    EXPECT_EQ(attack(Bo, standin::Forces::Raiders), 0u);
    thread.Run([&] { battles.Close(Ann().battle, standin::BattleServer::ByTime, {}); });
    EXPECT_EQ(attack(1, standin::Forces::Raiders), 0u) << "it goes on for a moment";
}

// Villages are Works that belong to nobody's player. They are copied before the loop, as Drop adds
// to the list that is being searched. Each gets infantry 30 units away with the order to capture
// it, and after 30 seconds the number of places held by Ann must be what it was.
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
            // Drop puts the new unit at the end, so this is the infantry just made.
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
        // Written straight into the set of reached missions; nothing is submitted by that, which
        // is what the claim at the end depends on.
        for (const Mission& mission : content.ReadTable<TMission>("tmission")._data)
            if (mission.battleId == battle) Ann().staff.reached.insert(mission.id);
    });
    const auto pass = [&] {
        thread.Run([&] {
            // Forgetting what was told makes the server tell it again, and nextLook 0 makes it
            // look now instead of at its next turn.
            Ann().told = {};
            Ann().battle.nextLook = 0;
        });
    };
    EXPECT_EQ(Hear<LogicConditionMarqueeRes>(pass)->_marquee, standin::TextAbout("1", "##RIVER_ENDS"));
    // Rounded up to whole minutes: anything from one millisecond to a full minute gives 1, so the
    // time that passes during the test doesn't matter.
    EXPECT_EQ((AskBattle<LogicRankReq, LogicRankRep>({})->leftTime + standin::Minute - 1) / standin::Minute, 1);
    EXPECT_EQ(Ann().staff.submitted.size(), 0u) << "he may still claim them";
    PassAMinute();
    Hear<NotifyBattlefieldClose>(pass);
    // What was reached and not claimed is submitted when the battle closes, so the two sets end
    // with the same size.
    EXPECT_EQ(Ann().staff.submitted.size(), Ann().staff.reached.size());
}

// She goes for their city at once, and declares victory.
TEST_F(FirstBattleTest, AGoalReachedBeforeItsTurnIsPaidAtTheEnd)
{
    constexpr int32_t Win = 9, ItsCard = 2001;
    const auto cost = CostOf([&] {
        thread.Run([&] {
            // Emptied so that the deed added next is all she has done. Closing the battle then
            // submits the mission for the occupied city although the missions before it are open,
            // and the cost of -1 is the one card gained.
            Ann().staff.reached.clear();
            Ann().staff.done.Add(battle, standin::DeedKind::Occupy, standin::Weapon::City, 1);
            battles.Close(Ann().battle, standin::BattleServer::ByVote, {});
        });
    });
    EXPECT_EQ(Ann().staff.submitted, std::set<int32_t>{Win});
    EXPECT_EQ(cost.at(ItsCard), -1);
}

// A pack belongs to the battle through the sceneId of its own row, and its levels are rows of the
// info table. Ann has only just begun, so her level here is the one that the battle starts with,
// and each level of the pack must lie within it.
TEST_F(FirstBattleTest, ItsGiftPackGivesAllOfItBeforeTheBattleIsOver)
{
    for (const auto& gift : content.ReadTable<TBattlefieldGiftpackageInfo>("tbattlefield_giftpackage_info")._data)
        if (content.ReadTable<TBattlefieldGiftpackage>("tbattlefield_giftpackage").Get(gift.id)->sceneId == battle) {
            EXPECT_LE(gift.level, Ann().staff.level) << "another level is more than its few enemies bring";
        }
}

TEST_F(FirstBattleTest, ABuildingCountsWhenItStands)
{
    constexpr int32_t SupplyFactory = 2024;
    // With the first two missions out of the way, the one about the factory is at the front of the
    // list that state reads.
    thread.Run([&] { Ann().staff.submitted = {1, 2}; });
    const auto state = [&] {
        return AskBattle<LogicSynMissionDataReq, LogicSynMissionDataRep>({})->curMissionList.front()->state;
    };
    const Vector2D place = Look(Find(standin::Weapon::City)).curpos;
    CostOf<CreateCommonBuildingReq>({.type = SupplyFactory, .pos = place});
    // The order is paid for and the mission still open. It changes to 1 once the factory can be
    // found on the map, and losing the factory to raiders doesn't take that back.
    EXPECT_EQ(state(), 0);
    const MapObjId factory = Find(SupplyFactory);
    EXPECT_EQ(state(), 1);
    thread.Run([&] { Ann().field.conquests.Give(Ann().side, factory, standin::Forces::Raiders); });
    EXPECT_EQ(state(), 1) << "what was reached stays so";
}

TEST_F(BattleOffersTest, PeaceIsMadeForOneBattle)
{
    // The answer is carried out in a local, because the diplomacy may only be read within
    // thread.Run.
    const auto isAtWar = [this] {
        bool areFoes = false;
        thread.Run([&] { areFoes = Ann().field.diplomacy.AreFoes(1, standin::Forces::Enemy); });
        return areFoes;
    };
    // sceneId says for which battle the offer is accepted. With the id of another battle the war
    // here goes on.
    const auto agree = [this](int32_t where) {
        CostOf<ResponseRelation>({.select = ResponseRelation::Agree,
                                  .typeId = ResponseRelation::ToNeutral,
                                  .srcRole = standin::Forces::Enemy,
                                  .sceneId = where,
                                  .roleId = 1});
    };
    // A new connection starts with the server's Challenge; only after it can the battle be
    // entered.
    const auto comeBack = [this] {
        Hear<Challenge>([&] { network->ConnectBattleField(battles.Address()); });
        AskBattle<EnterBattleFromLobbyReq, SynRoleView>({._userName = "Ann", .roleId = 1, .battleId = battle});
    };
    agree(standin::Battles::FirstBattlefield);
    EXPECT_TRUE(isAtWar());
    comeBack();
    EXPECT_TRUE(isAtWar());
    // The id of the running battle, which differs from the number of the battlefield that it is
    // fought on.
    agree(world.Kept<standin::Battles>().On(battle, 1));
    EXPECT_FALSE(isAtWar());
    AskBattle<ReqAddRelation, AddRelationRes>({.typeId = ReqAddRelation::ToEnemy, ._addname = "Marshal Oduya"});
    EXPECT_TRUE(isAtWar());
    comeBack();
    EXPECT_TRUE(isAtWar()) << "it was he who has ended it";

    agree(world.Kept<standin::Battles>().On(battle, 1));
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    // The battle goes away only after she has given up and the connection is closed, and that
    // takes the server a moment. Coming back earlier would lead to the old one.
    network->DisconnectBattleField();
    ASSERT_TRUE(Wait([&] {
        bool isOver = false;
        thread.Run([&] { isOver = battles.battles->empty(); });
        return isOver;
    }));
    comeBack();
    EXPECT_TRUE(isAtWar()) << "whoever has given up begins anew";
}

// The officer's bonus is a tenth: hit points of 1000 would become 1100. It hangs on the alliance's
// ownership, so when the city passes to Ann herself the officer is free again and gangOfficerId
// returns to 0.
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
        // Sharing gives the city a new id with the alliance as its owner, and puts it at the end
        // of the list. The old id finds nothing any more.
        city = Ann().field.Units().back().state.id;
    });
    ASSERT_EQ(cities().size(), 1u);
    const int32_t hitPoints = Look(city).objAttr.maxHp;
    const AddGangOfficerBattleReq::Data order{.officerId = Officer, .cityId = cities()[0]->cityId};
    EXPECT_EQ((AskBattle<AddGangOfficerBattleReq, AddGangOfficerBattleRep>(order)->retCode), 0);
    EXPECT_EQ(officerSent(), Officer);
    EXPECT_EQ(cities()[0]->officerInfoList.size(), 1u);
    EXPECT_EQ(Look(city).objAttr.maxHp, hitPoints * 11 / 10);
    // The city is taken from the side that the alliance has on the field, hence Join with the
    // owner from its id.
    thread.Run([&] { Ann().field.conquests.Give(Ann().field.Join(city.owner, ""), city, 1); });
    EXPECT_EQ(officerSent(), 0) << "he is back, too";
}

// A comrade stays in the alliance, so the city stays shared when Ann leaves. Only her officer
// goes, and the hit points must fall back to what they were before he came.
TEST_F(BattleOffersTest, AnOfficerComesBackFromTheAllianceThatHisPlayerLeaves)
{
    constexpr int32_t Officer = 101;
    MapObjId city;
    thread.Run([&] {
        city = JoinComrade();
        Give(Ann(), {{standin::Officers::ItemOf(Officer), 1}});
    });
    const int32_t hitPoints = Look(city).objAttr.maxHp;
    const auto cities = AskBattle<QueryAllGangOfficerReq, QueryAllGangOfficerRep>({})->gangCityList;
    ASSERT_EQ(cities.size(), 1u);
    const AddGangOfficerBattleReq::Data order{.officerId = Officer, .cityId = cities[0]->cityId};
    EXPECT_EQ((AskBattle<AddGangOfficerBattleReq, AddGangOfficerBattleRep>(order)->retCode), 0);
    AskBattle<BattlefieldQuitGangReq, BattlefieldQuitGangRes>({});
    EXPECT_EQ((AskBattle<LogicOfficerReq, LogicOfficerRep>({})->gangOfficerId), 0);
    EXPECT_EQ(Look(city).objAttr.maxHp, hitPoints) << "the city is still the alliance's";
}

// Another tree costs gems.
TEST_F(BattleOffersTest, WhatIsLearntDuringABattleChoosesTheTreeOfTheNext)
{
    // A technology of the gunners' tree. Learning it leaves the tree of the running battle alone;
    // a second Player made for the same role, as at the start of a battle, is given the new one.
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

// The price goes with the state: 0 for the first choice, more once a tree has been chosen, and 0
// again after the next reset is paid. A reset by itself doesn't take the present tree away, so
// closing the window without choosing leaves Gunners in force.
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

// Ann is the one member, so the first entry of the list is hers. The tree chosen in battle must
// show there at once.
TEST_F(BattleOffersTest, ComradesSeeWithWhichTreeSheFights)
{
    thread.Run([&] { JoinAlliance(); });
    AskBattle<SyncTechTreesReq, SyncTechTreesRep>({.type = standin::Gunners});
    EXPECT_EQ((AskBattle<LogicGangMembersReq, LogicGangMembersRep>({})->gangMemberList.at(0)->treeType),
              standin::Gunners);
}

// State 1 means that the stage is reached and its reward waits. Ten destroyed enemies bring the
// second stage there while she still has her cities; handing one to the raiders afterwards must
// not set it back to 0.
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
        // Told before the two losses, so the notice must have a smaller id than either of them,
        // although it stands in another log. Ids grow with time across all of these lists.
        standin::AllianceRecord::Of(world, JoinAlliance()).Tell(LobbyLog::eGangmMember, "##ALLIANCE_LOG_LEFT", "Bo");
        // Two instances, and so two events: the losses are of different units.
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
    // Deletes the newer of the two, and the older one remains.
    AskBattle<DelRoleLogReq, DelRoleLogRes>({.ids = {told[0]->id}});
    EXPECT_EQ(attacks().size(), 1u);
}

// The newest event stands first, so front() is what the last action caused. Ann's captures name
// the place, the strike of the nuclear weapon appears some time after it was aimed, and what
// others take from her or destroy names them.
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
    // The strike is booked by the server in its own time, so the log is asked for until the event
    // is there.
    EXPECT_TRUE(Wait([&] {
        return std::ranges::any_of(events(), [](const auto& title) { return title.find("LOG_STRIKE") != title.npos; });
    }));
    // What she has shared with her alliance is hers, too.
    thread.Run([&] {
        JoinAlliance();
        // The centre now belongs to her alliance. Its loss must still appear among her own events,
        // with the opponent as the one who took it.
        Ann().field.conquests.Share(Ann().side, Centre());
    });
    TakeCentre(standin::Forces::Enemy);
    EXPECT_EQ(events().front(), standin::TextAbout("Marshal Oduya", "##LOG_CAPTURED", name));
    // One of Ann's units this time, lost to the opponent. Who did it stands in the event's
    // parameter {by}, not in the title.
    thread.Run([&] { Ann().field.fights.onLoss(standin::Forces::Enemy, {.id = {1, 99}}); });
    const auto loss = AskBattle<EnterWorld, SynRoleLog>({})->logListMap.at(1)->logs.front();
    EXPECT_TRUE(std::ranges::any_of(
        loss->paramMap, [](const auto& value) { return value->_key == "{by}" && value->_value == "Marshal Oduya"; }));
}

// Three destroyed enemies complete the first stage. Its reward can be taken once; the second
// request is refused with a code other than 0. After the battle has ended and been removed,
// entering the same battlefield gives a new battle with the stage open again.
TEST_F(BattleOffersTest, EachBattleTellsItsStoryFromTheBeginning)
{
    static constexpr int32_t Landing = 1;
    thread.Run([&] { Ann().staff.done.Add(battle, standin::DeedKind::KillArmy, 0, 3); });
    AskBattle<LogicTakeBattlePlotRewardReq, LogicTakeBattlePlotRewardRep>({.plotId = Landing});
    EXPECT_NE((AskBattle<LogicTakeBattlePlotRewardReq, RequestRes>({.plotId = Landing})->ret), 0);
    thread.Run([&] {
        // Both are needed for a new battle: End closes the entry among the world's battles, and
        // clear removes the running ones from the server.
        world.Kept<standin::Battles>().End(Ann().battle.id);
        battles.battles->clear();
    });
    AskBattle<EnterBattleFromLobbyReq, SynRoleView>({._userName = "Ann", .roleId = 1, .battleId = battle});
    const auto story = AskBattle<LogicBattlePlotReq, LogicBattlePlotRep>({});
    EXPECT_EQ(story->curId, Landing);
    EXPECT_EQ(story->battlePlotReward.at(Landing)->state, 0);
}

TEST_F(BattleOffersTest, WhoeverIsQuickerThroughTheStoryHoldsItsRecord)
{
    const auto record = [this] {
        return AskBattle<LobbyBattlePlotRecordReq, LobbyBattlePlotRecordRep>({.battleId = battle});
    };
    struct {
        int64_t minutes;
        bool isRecord;
    } const ways[] = {{60, false}, {14, true}, {20, false}};
    // A record stands before she begins. Sixty minutes don't beat it, 14 do, and 20 don't beat her
    // own 14, so the third round has to keep both that time and her name. Each round plays a new
    // battle, since the time counts from its beginning.
    for (const auto& way : ways) {
        const auto before = record();
        Pass(way.minutes * standin::Minute);
        const auto story = Hear<LogicBattlePlotRep>([&] {
            thread.Run([&] {
                standin::Player& ann = Ann();
                // Ten destroyed enemies and the citadel together complete the last stage, which a
                // curId of -1 shows.
                ann.staff.done.Add(battle, standin::DeedKind::KillArmy, 0, 10);
                const MapObjId citadel = ann.field.land.Citadel()->state.id;
                ann.field.conquests.Give(ann.field.Join(citadel.owner, ""), citadel, 1);
                ann.battle.nextLook = 0;
            });
        });
        EXPECT_EQ(story->curId, -1);
        const auto now = record();
        // Compared in whole minutes, because the few moments that the requests take are part of
        // the measured time.
        EXPECT_EQ(now->costTime / standin::Minute, way.isRecord ? way.minutes : before->costTime / standin::Minute);
        EXPECT_EQ(now->members.Get("Ann") != nullptr, way.isRecord || before->members.Get("Ann"));
        thread.Run([&] {
            world.Kept<standin::Battles>().End(Ann().battle.id);
            battles.battles->clear();
        });
        AskBattle<EnterBattleFromLobbyReq, SynRoleView>({._userName = "Ann", .roleId = 1, .battleId = battle});
    }
}

// The item opens a set of emotes, and each one sent lowers the count by one. The clock is then set
// to (today + 1) * Day, the first moment of the next day, when the full number must be back.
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

// The outcome is worked out twice, before and after a city goes to the raiders. The total keeps
// counting what was once held, while curr falls by one.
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

// The first order costs gems and starts a cooldown. The same order during that time must leave the
// goods untouched: an empty Purse::Goods means that nothing was paid or gained.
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
    constexpr int32_t ForGems = 1, ForItems = 2, Permit = 2411, FirstLevel = 1, TooHigh = 2, Card = 8086;
    const auto packs = content.ReadTable<TBattlefieldGiftpackage>("tbattlefield_giftpackage");
    const auto levels = content.ReadTable<TBattlefieldGiftpackageInfo>("tbattlefield_giftpackage_info");
    const auto shop = content.ReadTable<TLobbyShop>("tlobby_shop");
    const auto buy = [&](int32_t pack) {
        return CostOf([&] { AskBattle<GiftPackageBuyReq, GiftPackageBuyRep>({.giftId = pack}); });
    };
    EXPECT_EQ(buy(ForGems), (Purse::Goods{{GT_DIAMOND, packs.Get(ForGems)->diamond}}));
    EXPECT_EQ(buy(ForGems), Purse::Goods()) << "it is the player's already";
    thread.Run([&] { Give(Ann(), {{Permit, 1}}); });
    // One permit is there, and the missing ones are paid in gems at the shop's price. If the pack
    // asked for four, she would give the permit and three times that price.
    EXPECT_EQ(buy(ForItems),
              (Purse::Goods{{Permit, 1},
                            {GT_DIAMOND, (packs.Get(ForItems)->itemNum - 1) * shop.Get(Permit)->originalPrice}}));
    Purse::Goods prize;
    // Negative, because CostOf counts what is gained that way. Adding up by id also covers a prize
    // that names the same goods twice.
    for (const auto& [id, count] : config::ReadGoods(levels.Get({ForGems, FirstLevel})->prize(), '|', ','))
        prize[id] -= count;
    const auto take = [&](int32_t level) {
        return CostOf([&] { AskBattle<GiftRecieveReq, GiftRecieveRep>({.giftId = ForGems, .levels = {level}}); });
    };
    // Level 1 allows the first prize alone; the request for level 2 must bring nothing.
    thread.Run([&] { Ann().staff.level = FirstLevel; });
    EXPECT_EQ(take(TooHigh), Purse::Goods());
    EXPECT_EQ(take(FirstLevel), prize);

    thread.Run([&] { Give(Ann(), {{Card, 1}}); });
    int32_t points = Ann().staff.policyPoints;
    // The first round buys a card for gems: the price goes, a card comes and the points stay. The
    // second round uses a card up: one card goes and one point comes, which the ++ before points
    // expects.
    for (const bool isForGems : {true, false})
        EXPECT_EQ(CostOf([&] {
                      EXPECT_EQ(
                          (AskBattle<CheckPolicyItemReq, CheckPolicyItemRep>({.diamond = isForGems, .goodsId = Card})
                               ->policyNum),
                          isForGems ? points : ++points);
                  }),
                  (isForGems ? Purse::Goods{{GT_DIAMOND, shop.Get(Card)->originalPrice}, {Card, -1}}
                             : Purse::Goods{{Card, 1}}));
    constexpr int32_t Larger = 8087;
    thread.Run([&] {
        Give(Ann(), {{Larger, 1}});
        // Ten points are the limit. At 9 the larger card would be partly wasted and is refused
        // without being used up; at 10 even the small card is refused, with a code of its own.
        Ann().staff.policyPoints = 9;
    });
    EXPECT_EQ(CostOf<CheckPolicyItemReq>({.diamond = false, .goodsId = Larger}), Purse::Goods())
        << "it would bring less than it says";
    thread.Run([&] { Ann().staff.policyPoints = 10; });
    EXPECT_EQ((AskBattle<CheckPolicyItemReq, RequestRes>({.diamond = false, .goodsId = Card})->ret),
              standin::PointsAreFull);
}

// As its window says: a victory comes before the last levels.
TEST_F(BattleOffersTest, AGiftPackGoesOnInTheNextBattle)
{
    constexpr int32_t Isles = 2, FirstLevel = 1, Permit = 2411;
    // As many permits as the pack asks for, so it is paid without gems.
    thread.Run([&] { Give(Ann(), {{Permit, 4}}); });
    AskBattle<GiftPackageBuyReq, GiftPackageBuyRep>({.giftId = Isles});
    AskBattle<GiftRecieveReq, GiftRecieveRep>({.giftId = Isles, .levels = {FirstLevel}});
    thread.Run([&] {
        // Ends the battle in which the pack was bought. What is left of the purchase has to be
        // known to the role and not to the battle.
        world.Kept<standin::Battles>().End(Ann().battle.id);
        battles.battles->clear();
    });
    AskBattle<EnterBattleFromLobbyReq, SynRoleView>({._userName = "Ann", .roleId = 1, .battleId = battle});
    // The list is expected without a request for it: entering the world greets her, and the next
    // look sends what she has received.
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
    // Each battle begins at the same level, and has few enemies.
    thread.Run([&] {
        const auto& troops = Ann().field.Units();
        // A copy of one enemy unit, reported as lost sixty times. That gives her the experience
        // for the highest level that so few enemies can bring.
        const EnterAttr enemy = std::ranges::find(troops, int64_t{standin::Forces::Enemy}, [](const auto& unit) {
                                    return unit.state.id.owner;
                                })->state;
        for (int destroyed = 0; destroyed < 60; destroyed++)
            Ann().field.fights.onLoss(1, enemy);
    });
    for (const auto& gift : content.ReadTable<TBattlefieldGiftpackageInfo>("tbattlefield_giftpackage_info")._data) {
        // A level without a row for its battlefield can't be reached at all, so a pack that names
        // one would promise a prize in vain.
        EXPECT_TRUE(roleLevels.Get({packs.Get(gift.id)->sceneId, gift.level})) << gift.id << " " << gift.level;
        EXPECT_LE(gift.level, Ann().staff.level) << gift.id;
    }
}

// The policy is known at first. Setting its end to the present moment makes it run out, after
// which it is missing from the map and can't be applied; the refusal has a code other than 0.
TEST_F(BattleOffersTest, APolicyForATimeIsGoneWhenThatIsOver)
{
    static constexpr int32_t ForHours = 10;
    const auto hasPolicy = [this] {
        const auto known = AskBattle<UpdatePolicyMapReq, UpdatePolicyMapRep>({});
        return known->policyMap.contains(ForHours);
    };
    EXPECT_TRUE(hasPolicy());
    // Changes each policy with a time limit, so the test doesn't depend on which ones the role
    // starts with.
    thread.Run([&] {
        for (auto& [id, until] : Ann().role.Kept<standin::KnownPolicies>().untils)
            until = standin::Now();
    });
    EXPECT_FALSE(hasPolicy());
    EXPECT_NE((AskBattle<ApplyPolicyReq, RequestRes>({.id = ForHours})->ret), 0);
}

// The gains are negative costs: policy 7 brings 2000 and must give exactly {GT_MONEY, -2000}, so a
// fee or another gain would fail, too. The id is added first because only a known policy can be
// applied.
TEST_F(BattleOffersTest, ADearerPolicyBringsMoreMoney)
{
    for (const auto& [policy, money] : {std::pair(3, 1000), {10, 1000}, {7, 2000}, {11, 3000}}) {
        thread.Run([&] { Ann().role.Kept<standin::KnownPolicies>().ids.insert(policy); });
        EXPECT_EQ(CostOf<ApplyPolicyReq>({.id = policy}), (Purse::Goods{{GT_MONEY, -money}})) << policy;
    }
}

TEST_F(BattleOffersTest, TechnologyMakesTroopsStronger)
{
    const MapObjId tank = Find(standin::Weapon::Tank);
    const int32_t untaught = Look(tank).objAttr.maxHp;
    thread.Run([&] { Ann().role.Kept<standin::Wardrobe>().units[standin::Weapon::Tank].level = 5; });
    // This message has no reply. The request after it does, and comes after it on the same
    // connection, so once that is answered the notice has been dealt with.
    network->SendProtocol<NoticeTechChangeReq>({.roleId = 1, .techId = standin::Weapon::Tank});
    AskBattle<NationalInfoReq, NationalInfoRes>({});
    const int32_t taught = Look(tank).objAttr.maxHp;
    EXPECT_GT(taught, untaught);
    // Strength is a factor on the unit's own values, with 1 for an untaught one.
    thread.Run([&] { EXPECT_GT(Ann().field.StrengthOf(*Ann().field.Find(tank)).attack, 1); });

    constexpr int32_t WinterTank = 32;
    thread.Run([&] {
        auto& wardrobe = Ann().role.Kept<standin::Wardrobe>();
        // Owning the skin and wearing it are set apart; the bonus comes from the worn one. It is
        // multiplied onto the level's effect, 1.05 times the hit points of the taught tank.
        wardrobe.skins[WinterTank] = standin::Wardrobe::ForEver;
        wardrobe.worn[standin::Weapon::Tank].effect = WinterTank;
    });
    network->SendProtocol<NoticeTechChangeReq>({.roleId = 1, .techId = standin::Weapon::Tank});
    AskBattle<NationalInfoReq, NationalInfoRes>({});
    EXPECT_FLOAT_EQ(float(Look(tank).objAttr.maxHp), float(taught) * 1.05f) << "as its skin says";
}

TEST_F(BattleOffersTest, WhatIsBoughtInTheLobbyHelpsTheTroops)
{
    constexpr int32_t Armour = 201, Tank = standin::Weapon::Tank;
    constexpr float Speed = 7; // of a tank alone
    const MapObjId tank = Find(Tank);
    // The strengths before anything was learnt. The armour's 2 percent are measured against these,
    // and the officers and sets after it against the taught ones.
    const auto alone = Strengths();
    Learn(Armour);
    EXPECT_FLOAT_EQ(Strengths()[Tank].defence, alone.at(Tank).defence * 1.02f) << "as the tree says";
    const auto taught = Strengths();
    for (const OfficerInfoNew& officer : content.ReadTable<TOfficerInfoNew>("tofficer_info_new")._data) {
        thread.Run([&] { Give(Ann(), {{standin::Officers::ItemOf(officer.id), 1}}); });
        // The list replaces the officers chosen before, so each one is measured alone.
        CostOf<LogicOfficerModifyReq>({.officerList = {officer.id}});
        EXPECT_NE(Strengths(), taught) << officer.id;
        // The tank isn't moving here; its speed must follow the officers all the same, and not
        // wait for the next order.
        EXPECT_FLOAT_EQ(Look(tank).objAttr.speed, Speed * Strengths()[Tank].speed) << "also while it rests";
    }
    constexpr int32_t Wall = 112, Gatekeeper = 114, Infantry = standin::Weapon::Infantry;
    CostOf<LogicOfficerModifyReq>({.officerList = {Wall, Gatekeeper}});
    // The points are added on a base of ten: 10 + 2 + 2 gives 1.4. Multiplying two bonuses of 1.2
    // would give 1.44 and fail.
    EXPECT_FLOAT_EQ(Strengths()[Infantry].defence, (10 + 2 + 2) / 10.f) << "each promises two points more";
    // An empty list sends the officers home, or the sets below would be measured together with
    // them.
    CostOf<LogicOfficerModifyReq>({});
    for (const SkinSet& set : content.ReadTable<TSkinSet>("tskin_set")._data) {
        // Assigned as a whole, so the set of the round before is gone.
        thread.Run([&] { Ann().role.Kept<standin::Wardrobe>().sets = {{set.id, 1}}; });
        EXPECT_NE(Strengths(), taught) << set.id;
    }
}

// Four tables are looked up by battlefield, type and level. A battlefield added to tbattlefield
// without its first rows in one of them would fail here with its id, and not in the middle of a
// battle.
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

// The price is 35 crystals and she has 10. All ten go, and each of the missing 25 costs one gem.
TEST_F(BattleOffersTest, GemsMakeUpForMissingCrystals)
{
    thread.Run([&] { Ann().role.purse.Set(GT_CRYSTAL, 10); });
    const auto pay = [&] { thread.Run([&] { EXPECT_EQ(Pay(Ann(), {{GT_CRYSTAL, 35}}), 0); }); };
    EXPECT_EQ(CostOf(pay), (Purse::Goods{{GT_CRYSTAL, 10}, {GT_DIAMOND, 25}}));
}

// The total is all that she ever had, curr what is left. Paying takes 200, and the depot gives up
// 100 for the weapon, so curr must be 300 below the total, which neither of the two has changed.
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
        // A side of another player: its id is above 1 and belongs neither to raiders nor to an
        // alliance.
        const auto rival = std::ranges::find_if(sides, [](const auto& side) {
            return side.first > 1 && !MapObjId::isNpc(side.first) && !MapObjId::isGang(side.first);
        });
        ASSERT_NE(rival, sides.end());
        Ann().field.Join(rival->first, rival->second.name).destroyed = 5;
    });
    // The same rival is judged by two rankings. His five destroyed units put him before Ann in the
    // one for combat, while the general one still has her at the top.
    const auto first = [](const auto& reply) { return reply->allMemberList.front()->roleId; };
    EXPECT_EQ(first(AskBattle<LogicAllMemberRankReq, LogicAllMemberRankRep>({})), 1);
    EXPECT_NE(first(AskBattle<LogicAllMemberBattleRankReq, LogicAllMemberBattleRankRep>({})), 1);
}

// The head and frame that the role has chosen in the lobby must come with the battle's ranking.
// For the opponent the same picture is asked for in two ways, through the ranking and through the
// lobby's role information, and both must agree.
TEST_F(BattleOffersTest, TheRankingShowsThePlayersPicture)
{
    thread.Run([&] { standin::Looks::Of(Ann().role) = {.head = "head_7", .frame = 2501}; });
    const auto all = AskBattle<LogicAllMemberRankReq, LogicAllMemberRankRep>({})->allMemberList;
    const auto own = std::ranges::find(all, 1, &LogicMemnberRankInfo::roleId);
    ASSERT_NE(own, all.end());
    EXPECT_EQ((*own)->_roleIcon, "head_7");
    EXPECT_EQ((*own)->headFrame, 2501);
    const auto marshal = std::ranges::find(all, standin::Forces::Enemy, &LogicMemnberRankInfo::roleId);
    ASSERT_NE(marshal, all.end());
    EXPECT_EQ((*marshal)->roleIcon(),
              (AskBattle<LobbyRoleInfoReq, LobbyRoleInfoRep>({.targetRoleId = standin::Forces::Enemy})->headId()))
        << "nobody plays him, and he looks everywhere the same";
}

TEST_F(BattleOffersTest, TheFirstVictoryOnABattlefieldBringsMore)
{
    constexpr int32_t Ranked = 3;
    // The battlefield is entered twice. The first time firstWinId is set and the victory adds the
    // usual reward once more, so the difference between reward and without is exactly that; the
    // second time it is 0.
    for (const bool isFirst : {true, false}) {
        EXPECT_EQ((AskBattle<EnterBattleFromLobbyReq, EnterBattleFromLobbyRep>(
                       {._userName = "Ann", .roleId = 1, .battleId = Ranked})
                       ->firstWinId != 0),
                  isFirst);
        thread.Run([&] {
            const int32_t id = world.Kept<standin::Battles>().On(Ranked, 1);
            // The battle is closed as won by its goal, as the first victory needs a victory.
            battles.Close(battles.battles->at(id), standin::BattleServer::ByGoal, {});
            standin::Outcome& outcome = world.Make(1).Kept<standin::RoleBattles>().Find(id)->outcome;
            const auto usual = standin::Outcome::RewardFor(content, Ranked, outcome.rank);
            for (const auto& [goods, count] : usual)
                EXPECT_EQ(outcome.reward[goods] - outcome.without[goods], isFirst ? count : 0) << goods;
            LobbyBattlefieldHistoryDetailRes::Data told;
            outcome.WriteInto(told);
            // In percent: 100 stands for the doubled reward.
            EXPECT_EQ(told.privateIncome.money.campWinAddition, isFirst ? 100 : 0);
        });
    }
}

TEST_F(BattleOffersTest, WhoeverHasComeThroughAStageOfTheStoryHearsOfItsReward)
{
    const auto story = Hear<LogicBattlePlotRep>([&] {
        thread.Run([&] {
            // Three destroyed enemies complete the first stage. The message comes with the next
            // look at the battle, with state 1 for a reward that can be taken.
            Ann().staff.done.Add(battle, standin::DeedKind::KillArmy, 0, 3);
            Ann().battle.nextLook = 0; // no second passes by itself
        });
    });
    EXPECT_EQ(story->battlePlotReward.begin()->second->state, 1);
}

// The weapon is on its way when she gives up. Her leaving must not stop it, which the opponent's
// losses show; they are asked for until the strike has been counted.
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

// Here state is true while there is nothing to take. Taking the gold pays it out at once and
// lowers what the battle's result would have brought by the same amount, so it is counted once in
// all.
TEST_F(BattleOffersTest, TheRewardOfADayComesOnceInWhateverBattle)
{
    const auto offer = [&] { return AskBattle<BattlefiledDayRewardReq, BattlefiledDayRewardRes>({}); };
    const auto take = [&] {
        return AskBattle<BattlefieldDayRewardReceiveReq, BattlefieldDayRewardReceiveRes>({})->retCode;
    };
    EXPECT_TRUE(offer()->state) << "she has just come";
    // Coming back to the battle: at her first arrival the offer wasn't open yet.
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
    // Twice, since a first arrival shows true in any case. Only after the second does it prove
    // that the day's reward is used up in this battle as well.
    for (int times = 0; times < 2; times++)
        PlayAs(1);
    EXPECT_TRUE(offer()->state) << "another battle, on the same day";
    // Moves the day of the last reward back by one, as if the night had passed.
    thread.Run([&] { world.Make(1).Kept<standin::RoleBattles>().rewardedOn--; });
    EXPECT_FALSE(offer()->state) << "it was yesterday";
}

TEST_F(BattleOffersTest, TheRewardOfADayIsNotLostWithTheBattle)
{
    const auto reward = [&] {
        int32_t gold = 0;
        thread.Run([&] {
            // The map is ordered by id, so its last entry is the newest battle, also after PlayAs
            // has begun another.
            standin::Battle& last = battles.battles->rbegin()->second;
            battles.Close(last, standin::BattleServer::ByTime, {});
            gold = world.Make(1).Kept<standin::RoleBattles>().Find(last.id)->outcome.reward[GT_GOLD];
        });
        return gold;
    };
    const int32_t first = reward();
    PlayAs(1);
    // Nobody has claimed the day's gold, so the first result contains it. The second battle ends
    // on the same day and has to bring less.
    EXPECT_LT(reward(), first) << "it came with the first one";
}

// The same battle is reported once as won and once as lost. Grade and best opposing alliance
// depend on that: after a victory the alliance's name is empty, after a defeat it is there.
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
    // Closing the battle pays out what was reached and not taken. The supply box shows as -1, and
    // the money as -2000 or less, since the battle may bring more than the two stages and the
    // mission.
    Purse::Goods cost = CostOf([&] {
        thread.Run([&] {
            Ann().staff.done.Add(battle, standin::DeedKind::KillArmy, 0, Beaten);
            battles.Close(Ann().battle, standin::BattleServer::ByVote, {});
        });
    });
    EXPECT_EQ(cost[SupplyBox], -1);
    EXPECT_LE(cost[GT_MONEY], -500 - 1000 - 500) << "the mission's money is among it";
}

// Giving up already wrote one result. Closing the battle afterwards must not add a second one or
// leave a reward waiting, so there is one result and nothing in the list of open battles.
TEST_F(BattleOffersTest, TheEndOfABattleIsNothingToWhoeverHasGivenItUp)
{
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    thread.Run([&] {
        battles.Close(Ann().battle, standin::BattleServer::ByVote, {}); // she still reads that she has left
        const auto& own = Ann().role.Kept<standin::RoleBattles>();
        EXPECT_TRUE(own.all.empty()) << "no reward stands before the next battle there";
        EXPECT_EQ(own.results.size(), 1u);
    });
}

TEST_F(BattleOffersTest, NobodyIsCalledToAWarThatHasEnded)
{
    using standin::Inbox;
    constexpr int64_t Bo = 2;
    thread.Run([&] {
        auto call = Inbox::Tell(1, Inbox::JoinChallengedBattle, "Come");
        // The call names its battle in its parameters. That is how closing the battle finds it in
        // the inbox of somebody who was never in it.
        call->_paramObj = Inbox::ParamsOf(Ann().battle.id);
        Inbox& inbox = battles.world.Make(Bo).Kept<Inbox>();
        inbox.Put(call);
        battles.Close(Ann().battle, standin::BattleServer::ByVote, {});
        EXPECT_FALSE(inbox.HasCall(Ann().battle.id));
    });
}

TEST_F(BattleOffersTest, WhoeverComesBackAfterTheEndIsLedIntoNoOtherBattle)
{
    int32_t id = 0;
    thread.Run([&] {
        id = Ann().battle.id;
        battles.Close(Ann().battle, standin::BattleServer::ByTime, {});
    });
    // The number asks for one particular battle. With that of the closed one she is refused and
    // not put into another; with the number that the world now has for her on this battlefield she
    // gets in.
    const auto come = [&](int32_t number) {
        return AskBattle<EnterBattleFromLobbyReq, EnterBattleFromLobbyRep>(
                   {._userName = "Ann", .roleId = 1, .id = number, .battleId = battle})
            ->retCode;
    };
    EXPECT_EQ(come(id), standin::BattleIsOver);
    EXPECT_EQ(come(world.Kept<standin::Battles>().On(battle, 1)), 0) << "the next one";
}

// An offer can wait among the messages or among the news, so both are counted. Two roles make the
// offer in turn, once ended by the one who made it giving up and once by the whole battle closing.
// After either way the count must be 0.
TEST_F(BattleOffersTest, AnOfferOfFriendshipEndsWithTheBattleOfThoseTwo)
{
    const auto offersAfter = [this](int64_t from, const std::function<void()>& end) {
        PlayAs(from);
        AskBattle<ReqAddRelation, AddRelationRes>({.typeId = ReqAddRelation::ToNeutral, ._addname = "Ann"});
        const auto count = [&] {
            int64_t all = 0;
            thread.Run([&] {
                const auto& inbox = world.Make(1).Kept<standin::Inbox>();
                for (const auto* list : {&inbox.messages, &inbox.news})
                    all += std::ranges::count(*list, int32_t{standin::Inbox::RelationRequest}, &LobbyPushInfo::type);
            });
            return all;
        };
        // Without this the final 0 would also fit an offer that was never made.
        EXPECT_GT(count(), 0);
        end();
        return count();
    };
    EXPECT_EQ(offersAfter(2, [this] { AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({}); }), 0);
    EXPECT_EQ(
        offersAfter(3, [this] { thread.Run([&] { battles.Close(Ann().battle, standin::BattleServer::ByTime, {}); }); }),
        0);
}

TEST_F(BattleOffersTest, WhoeverHasMoreThanAnyAllianceLeadsAndWinsAlone)
{
    // More than any alliance on the field has. She belongs to none, so the leader's alliance is 0,
    // and when time runs out the victory is hers alone.
    thread.Run([&] { Ann().side.destroyed = 1000; });
    EXPECT_EQ((AskBattle<DeclareWinInfoReq, DeclareWinInfoRep>({})->firstGangId), 0);
    thread.Run([&] {
        battles.Close(Ann().battle, standin::BattleServer::ByTime, {});
        EXPECT_EQ(Ann().role.Kept<standin::RoleBattles>().results.back().outcome.result, standin::Outcome::Champion);
    });
}

TEST_F(BattleOffersTest, AVoteIsCountedAgainAndWaitsForNobodyWhoIsAway)
{
    constexpr int64_t Bo = 2;
    constexpr int32_t Yes = 1;
    // Bo comes first and then Ann, so he is in the battle but has no connection any more.
    PlayAs(Bo);
    PlayAs(1);
    thread.Run([&] { JoinAlliance(); });
    PassUntilVote();
    const auto declare = [this] { return AskBattle<DeclareWinReq, DeclareWinRep>({})->retCode; };
    EXPECT_EQ(declare(), 0);
    // She is the only one there, so her vote completes the count, and there aren't enough
    // conquests for a victory.
    EXPECT_EQ((AskBattle<DeclareWinVoteReq, RequestRes>({.voteType = Yes})->ret), standin::TooFewForVictory);

    // Now Bo counts as present. The vote waits for him, which is why hers is merely accepted, with
    // code 0, and the result stays open.
    thread.Run([&] { Ann().battle.players.at(Bo).connection = Ann().connection; });
    EXPECT_EQ(declare(), 0);
    EXPECT_EQ((AskBattle<DeclareWinVoteReq, DeclareWinVoteRep>({.voteType = Yes})->retCode), 0);
    const auto conquer = [&] {
        thread.Run([&] {
            auto& field = Ann().field;
            // Collected first, because Give changes the list of units while it would be searched.
            std::vector<MapObjId> cities;
            for (const auto& unit : field.Units())
                if (unit.state.objAttr.weaType == standin::Weapon::City) cities.push_back(unit.state.id);
            for (const MapObjId& city : cities)
                field.conquests.Give(field.Join(city.owner, ""), city, 1);
        });
        PassAMinute();
    };
    // The waiting vote is counted again as time passes. With all cities in her hands it now
    // succeeds without another request.
    EXPECT_EQ(Hear<NotifyBattlefieldClose>(conquer)->result, 1);
}

// The others would win by it.
TEST_F(BattleOffersTest, AVoteEndsWhenItsAllianceLeadsNoMore)
{
    constexpr int64_t Bo = 2;
    PlayAs(Bo);
    PlayAs(1);
    thread.Run([&] {
        JoinAlliance();
        standin::Player& bo = Ann().battle.players.at(Bo);
        // His own alliance, so that somebody can overtake hers. The battle takes it over when it
        // next looks around.
        world.alliances.Join(Bo, world.alliances.Found("Blue Foxes", ""));
        bo.connection = Ann().connection; // he could still vote
    });
    LookAround();
    PassUntilVote();
    EXPECT_EQ((AskBattle<DeclareWinReq, DeclareWinRep>({})->retCode), 0);
    const auto overtake = [&] {
        // His alliance takes the lead while the vote is open. The vote has to fail now with the
        // same code as one that lacks conquests.
        thread.Run([&] { Ann().battle.players.at(Bo).side.destroyed = 1000; });
        PassAMinute();
    };
    EXPECT_EQ(Hear<RequestRes>(overtake)->ret, standin::TooFewForVictory);
}

TEST_F(BattleOffersTest, WhoeverHasBeatenEverybodyMayDeclareVictoryAtOnce)
{
    // The time until victory may be declared. It is above 0 as long as an enemy holds a city, and
    // 0 once the last one is taken, without the usual waiting time having passed.
    const auto wait = [this] { return AskBattle<DeclareWinInfoReq, DeclareWinInfoRep>({})->canDeclareTimeRemain; };
    thread.Run([&] { JoinAlliance(); });
    EXPECT_GT(wait(), 0);
    thread.Run([&] {
        auto& field = Ann().field;
        auto& enemy = field.Join(standin::Forces::Enemy, "");
        for (const auto& city : field.land.CitiesOf(enemy).cities)
            field.conquests.Give(enemy, city->id, 1);
    });
    EXPECT_EQ(wait(), 0);
    EXPECT_EQ((AskBattle<DeclareWinReq, DeclareWinRep>({})->retCode), 0);
}

// Allies are settled one after the other until Settle finds no more room and returns false. Though
// the alliance then fills the places for players, the computer's side is still there to be beaten,
// so the time to wait must stay above 0.
TEST_F(BattleOffersTest, AFullAllianceStillHasSomebodyToBeat)
{
    thread.Run([&] {
        JoinAlliance();
        auto& field = Ann().field;
        const auto settle = [&](int64_t ally) {
            standin::Side& side = field.Join(ally, "Ally");
            // Set before settling, so the new side counts as an ally from the start.
            side.alliance = Ann().side.alliance;
            return field.settlers.Settle(side, 0);
        };
        for (int64_t ally = 2; settle(ally);)
            ally++;
    });
    EXPECT_GT((AskBattle<DeclareWinInfoReq, DeclareWinInfoRep>({})->canDeclareTimeRemain), 0);
}

// They lie in a city: whoever loses or leaves it has them no more.
TEST_F(BattleOffersTest, ThePlayerHearsWhenHisProductsAreGone)
{
    // Chooses steel as the special product, of which the first request tells the amount held.
    thread.Run([&] { Ann().battle.product = GT_STEEL; });
    const int32_t held = AskBattle<LogicSpecialProductReq, LogicSpecialProductRes>({})->productGoods;
    EXPECT_GT(held, 0);
    // Starts to listen before anything is taken away, so that the message can't slip by. A
    // negative gift takes it all.
    const auto news = Ear<LogicSpecialProductRes>::Make();
    thread.Run([&] { Give(Ann(), {{GT_STEEL, -held}}); });
    LookAround();
    EXPECT_TRUE(Wait([&] { return !news->heard.empty() && news->heard.back()->productGoods < held; }));
}

// Clients show the list from its end, and what is new at the end of it.
TEST_F(BattleOffersTest, TheNewestMarkComesFirst)
{
    LookAround();
    // The Ford is set last and must stand at index 0.
    for (const char* name : {"Bridge", "Ford"})
        AskBattle<PointMarkAddReq, PointMarkAddRes>({.isGangMark = false, ._name = name});
    const auto marks = AskBattle<PointMarkReq, PointMarkRes>({})->marks;
    ASSERT_EQ(marks.size(), 2u);
    EXPECT_EQ(marks[0]->_name, "Ford");
}

TEST_F(BattleOffersTest, EachMemberMarksSoManyPlacesForHisAlliance)
{
    constexpr int32_t Most = 5;
    constexpr int64_t Bo = 2;
    thread.Run([&] {
        JoinAlliance();
        world.alliances.Join(Bo, *world.alliances.Of(1));
    });
    // Six attempts for each member, numbered 0 to 5: five succeed and the sixth is refused. Bo
    // goes first, and his five marks must leave Ann's own five untouched.
    for (const int64_t member : {Bo, int64_t{1}}) {
        PlayAs(member);
        for (int32_t mark = 0; mark <= Most; mark++)
            EXPECT_EQ((AskBattle<PointMarkAddReq, PointMarkAddRes>({.label = PointMark::Hostile})->retCode != 0),
                      mark == Most)
                << member << ": " << mark;
    }
}

// Ann is the alliance's only member. When she leaves, the client must hear an empty list; without
// that message it would go on showing the bridge.
TEST_F(BattleOffersTest, TheMarksOfAnAllianceComeAndGoWithItsMembers)
{
    thread.Run([&] { JoinAlliance(); });
    AskBattle<PointMarkAddReq, PointMarkAddRes>({.isGangMark = true, ._name = "Bridge"});
    LookAround();
    // Made after LookAround, so that it hears nothing of the mark being set.
    const auto marks = Ear<PointMarkRes>::Make();
    AskBattle<BattlefieldQuitGangReq, BattlefieldQuitGangRes>({});
    LookAround();
    EXPECT_TRUE(Wait([&] { return !marks->heard.empty() && marks->heard.back()->marks.empty(); }));
}

TEST_F(BattleOffersTest, OnlyWhoSetAnAlliancesMarkOrLeadsItChangesTheMark)
{
    constexpr int64_t Chief = 1, Bo = 2;
    // Ann comes first and leads the alliance, Bo is a plain member.
    thread.Run([&] {
        JoinAlliance();
        world.alliances.Join(Bo, *world.alliances.Of(Chief));
    });
    const auto mark = [&] { return AskBattle<PointMarkAddReq, PointMarkAddRes>({.label = PointMark::Hostile})->id; };
    const auto isDeleted = [&](int32_t id) {
        return AskBattle<PointMarkDeleteReq, PointMarkDeleteRes>({.id = id})->retCode == 0;
    };
    PlayAs(Bo);
    // Two marks by Bo: the chief deletes one, and he deletes the other himself. The chief's mark
    // he can neither delete nor change.
    const int32_t ofBo = mark(), other = mark();
    PlayAs(Chief);
    const int32_t ofChief = mark();
    EXPECT_TRUE(isDeleted(ofBo));
    PlayAs(Bo);
    EXPECT_FALSE(isDeleted(ofChief));
    EXPECT_NE((AskBattle<PointMarkReviseReq, PointMarkReviseRes>({.id = ofChief})->retCode), 0);
    EXPECT_TRUE(isDeleted(other));
}

// The reply to the research names the price for finishing it at once. Paying that must cost
// exactly as much, so the number on the button is the number charged. Each tech is finished before
// the next row is begun.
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

// Opening a layer takes a number of techs from the layer before it. If layer 2 needed three, at
// least three rows with branch 1 would have to exist, or nobody could ever open it.
TEST_F(BattleOffersTest, EachLayerOfResearchHasEnoughToOpenTheNext)
{
    const std::string setting = content.ReadTable<TClientConfig>("tclient_config").Text("eBattleTechUnlockNum", "");
    const auto techs = content.ReadTable<TBattleTechTreesInfo>("tbattle_tech_trees_info");
    for (const auto& [layer, needed] : config::ReadGoods(setting, ',', '|'))
        EXPECT_GE(std::ranges::count(techs._data, layer - 1, &BattleTechTreesInfo::branch), needed) << layer;
}

// After the research has begun, nothing more is asked. The message about it has to come by itself
// once the minute has passed.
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
    // Reads the strength of this one tank, which includes a skill used on it, while Strengths
    // gives that of a kind.
    const auto strength = [&] {
        standin::Levels::Strength now;
        thread.Run([&] { now = Ann().field.StrengthOf(*Ann().field.Find(tank)); });
        return now;
    };
    const auto before = strength();
    AskBattle<UnlockBattleTechTreesReq, BattleTechTreesRep>({.id = Plates});
    Hear<BattleTechTreesRep>(PassAMinute);
    // The plates raise the defence by 5 percent and nothing else; the attack must be as before.
    EXPECT_FLOAT_EQ(Strengths()[standin::Weapon::Tank].defence, before.defence * 1.05f);
    EXPECT_FLOAT_EQ(strength().attack, before.attack);
    AskBattle<UserSkillReq, UserSkillRep>({.skillId = Decimate, .instanceId = tank.instance});
    EXPECT_GT(strength().attack, before.attack);
    // Eleven seconds are enough for the skill to wear off, and the attack returns to its old
    // value.
    thread.Run([&] { Ann().field.Pass(11); });
    EXPECT_FLOAT_EQ(strength().attack, before.attack) << "for a while only";
}

// The skill is used by one unit, and the reply lists skills by the instance of the unit. Asking
// for the chosen techs also brings this list, so a client that has just come back can show the
// cooldown.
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
    // Two cities, of which the last one pays. The first must keep its steel.
    ASSERT_EQ(before.size(), 2u);
    const auto& chosen = *before.back();
    // One more than the city has: the request is refused and nothing is taken, so the same city
    // can pay its full amount right after.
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
    // Steel and money count alike towards the most that can be learnt. If the city had given 1000
    // steel, 309'001 of the money would be used and 9'690'998 kept; what goes beyond the limit
    // isn't charged.
    EXPECT_EQ(learnt->fortune, Rich - (MostToLearn - chosen.steel));
}

// A name that begins with ## is a key that the client looks up among its own texts. Written out as
// a word it would look the same in all languages.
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

// The opponent's fights count as kills and losses in his figures, but bring no points for the
// ranking. His 100 come from the city, so three kills can't lift him above a player.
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
    EXPECT_GT(figures.battleMaxExp, 0);
}

// The centre goes directly to the alliance, as its id shows, and counts among the alliance's
// cities. It can't be handed back to a member like a city that was shared, since it was conquered.
// Members may repair it and build on it at their own cost.
TEST_F(BattleOffersTest, AnAlliancesCentreGoesToTheAllianceOfWhoeverTakesIt)
{
    int64_t alliance = 0;
    thread.Run([&] { alliance = JoinAlliance().id; });
    const MapObjId taken = TakeCentre();
    EXPECT_EQ(taken.owner, alliance);
    EXPECT_EQ((AskBattle<NationalInfoReq, NationalInfoRes>({})->gangCityNum), 1);
    EXPECT_EQ((AskBattle<ReturnCityAndMiracleToRoleReq, RequestRes>({.id = taken})->ret), standin::OwnConquest);
    EXPECT_GT(CostOf<StartRepairReq>({.targetId = taken})[GT_MONEY], 0) << "its members can repair it";
    // The repair is called off before the wonder is ordered for the same place.
    EXPECT_EQ((AskBattle<CancelProcessReq, CancelProcessRes>({.id = taken})->code), 0);
    EXPECT_GT(CostOf<CreateGangMiracleReq>({.id = taken})[GT_MONEY], 0) << "and build a wonder there";
}

// Alone she takes the centre for herself, with owner 1. Founding an alliance moves it there, and
// when she leaves as its only member it must return to her and not stay with an alliance that is
// gone.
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
        // Read again, because the new owner is part of the id.
        citadel = field.land.Citadel()->state.id;
    });
    EXPECT_EQ((AskBattle<LogicNuclearOpenChooseReq, LogicNuclearOpenChooseRes>({})->chiefId), 1);
    // Turns the citadel into the alliance's own kind of building, with another weapon type. The
    // right to choose targets must stay with role 1.
    CostOf<CreateGangCityReq>({.id = citadel});
    EXPECT_EQ((AskBattle<LogicNuclearOpenChooseReq, LogicNuclearOpenChooseRes>({})->chiefId), 1);

    constexpr int32_t BuildWeapon = 92, Launch = 94;
    int32_t shared = 0;
    thread.Run([&] { shared = Ann().field.land.Citadel()->state.objAttr.weaType; });
    const auto kinds = content.ReadTable<TCombatArmyType>("tcombatarmytype");
    const auto weapons = content.ReadTable<TCombatWeaponInfo>("tcombat_weapon_info");
    // From the building's type to its army type, and from there to the orders on its menu. Both
    // orders must stand there once: missing, the weapon can't be used; twice, the button appears
    // double.
    const auto& orders = kinds.armyTypeMap.Get(weapons.Get(shared)->armyType)->cmdNormal;
    for (const int32_t order : {BuildWeapon, Launch})
        EXPECT_EQ(std::ranges::count(orders, order), 1) << order;
}

// Whoever only held the citadel until the vote won without having met him.
TEST_F(BattleOffersTest, TheOpponentGoesForFreeLandAndForTheCitadel)
{
    constexpr int64_t Opponent = standin::Forces::Enemy;
    thread.Run([&] {
        auto& field = Ann().field;
        const MapObjId raided = field.land.Citadel()->state.id;
        // The citadel goes to Ann first, so the opponent has to take it from a player and not from
        // raiders. It is weakened to keep the siege short.
        field.conquests.Give(field.Join(raided.owner, ""), raided, 1);
        field.bases.Hurt(field.land.Citadel()->state.id, 0.9f); // of what is left
    });
    const auto see = [&](const auto& look) { thread.Run([&] { look(Ann().field); }); };
    bool hasAll = false;
    // Five companies at most. Each round waits until the opponent has made new troops, then lets
    // them act for a while.
    for (int company = 0; company < 5 && !hasAll; company++) {
        int32_t before = 0, now = 0;
        see([&](auto& field) { before = field.Sides().at(Opponent).made; });
        Pass(10 * standin::Minute);
        ASSERT_TRUE(Wait([&] {
            see([&](auto& field) { now = field.Sides().at(Opponent).made; });
            return now > before;
        }));
        see([&](auto& field) {
            // 1800 steps of 0.2 seconds are six minutes. Small steps matter, as units move and
            // shoot once in each.
            for (int step = 0; step < 6 * 60 * 5; step++)
                field.Pass(0.2f);
            const auto holders = field.land.Holders();
            const auto isFree = [](const auto& land) { return MapObjId::isNpc(land.second); };
            // Both goals count at the same moment: the citadel is his and no place is left without
            // a player or opponent as holder.
            hasAll = field.land.Citadel()->state.id.owner == Opponent && std::ranges::none_of(holders, isFree);
        });
    }
    EXPECT_TRUE(hasAll);
}

TEST_F(BattleOffersTest, ASharedCityIsStillListedWhenItIsAWonderOrAStronghold)
{
    const auto shared = [this] {
        const auto cities = AskBattle<CityAndResReq, CityAndResRep>({})->cityList;
        const auto found = std::ranges::find_if(cities, [](const auto& city) { return city->id.isGang(); });
        // Finds the shared city by its alliance's id; an empty bean means that it is missing from
        // the list, and the comparison of ids below then fails.
        return found == cities.end() ? CityBean() : **found;
    };
    const auto wait = [this](const MapObjId& city, int32_t weapon) {
        // The field is moved on by hand, which finishes the building without waiting. The id stays
        // the same while the type changes.
        constexpr float UntilItStands = 11; // seconds
        thread.Run([&] {
            Ann().field.Pass(UntilItStands);
            EXPECT_EQ(Ann().field.Find(city)->state.objAttr.weaType, weapon);
        });
    };
    thread.Run([&] {
        JoinAlliance();
        auto& field = Ann().field;
        field.conquests.Share(Ann().side, field.land.CitiesOf(Ann().side).cities.back()->id);
    });
    const MapObjId city = shared().id;
    ASSERT_TRUE(city.isGang());
    EXPECT_TRUE(shared().resMap.Get(GT_MONEY));
    EXPECT_GT(CostOf<CreateGangMiracleReq>({.id = city})[GT_MONEY], 0);
    wait(city, standin::Weapon::Wonder);
    EXPECT_EQ(shared().id, city) << "with what it has in store";
    EXPECT_EQ((AskBattle<NationalInfoReq, NationalInfoRes>({})->gangCityNum), 1);

    CostOf<CreateCenterBuildingReq>({.type = standin::Weapon::Stronghold, .targetId = city});
    wait(city, standin::Weapon::Stronghold);
    EXPECT_EQ(shared().id, city) << "members still give something there";
    // The stronghold is reported as a wonder in this list alone; on the field it has its own type,
    // as wait has just checked.
    EXPECT_EQ(shared().type, standin::Weapon::Wonder) << "only an alliance's city has the button to hand it out";
}

// Before, the city counts for the alliance through its member, afterwards through the alliance
// itself. The score must be the same, so it is counted neither twice nor not at all.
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
    // In the first round Ann is the last member, and the alliance ends with her. In the second a
    // comrade keeps it alive. Sharing lowers her own cities from 2 to 1, and in both cases leaving
    // must bring the count back to 2.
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

// One CostOf lies within the other: the inner one shows that the wonder was paid for, the outer
// one that its whole price came back when the city did. Both of her cities must be plain cities
// again.
TEST_F(BattleOffersTest, AWonderThatIsBegunInACityThatComesBackCostsNothing)
{
    MapObjId shared;
    thread.Run([&] {
        JoinAlliance();
        auto& field = Ann().field;
        field.conquests.Share(Ann().side, field.land.CitiesOf(Ann().side).cities.back()->id);
        shared = field.Units().back().state.id;
    });
    const auto begin = [&] {
        EXPECT_GT(CostOf<CreateGangMiracleReq>({.id = shared})[GT_MONEY], 0);
        AskBattle<BattlefieldQuitGangReq, BattlefieldQuitGangRes>({});
    };
    EXPECT_EQ(CostOf(begin)[GT_MONEY], 0);
    EXPECT_EQ(FindAll(standin::Weapon::City).size(), 2u);
}

// He would hold one of its few places for the rest of the battle.
TEST_F(BattleOffersTest, AnOfficerLeavesWithWhoeverGivesUpTheBattle)
{
    MapObjId shared;
    thread.Run([&] {
        shared = JoinComrade();
        // The comrade keeps the alliance and its city in being, so the officer's place can be
        // checked after Ann has gone.
        EXPECT_TRUE(Ann().field.land.SendOfficer(Ann().side, shared, Share(GangOfficer{.officerId = 1})));
    });
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    thread.Run([&] { EXPECT_TRUE(Ann().field.Find(shared)->officers.empty()); });
}

TEST_F(BattleOffersTest, AnAlliancesLogTellsWhatABattleHasChanged)
{
    thread.Run([&] { Give(Ann(), {{GT_GOLD, standin::AllianceRecord::Price}}); });
    AskBattle<LogicPlayerCreateGangReq, LogicPlayerCreateGangRes>(
        {._name = "Otters", .strategy = standin::AllianceRecord::WaitsForApproval});
    // A new alliance that waits for approval finds an applicant at once, without a second player
    // being needed.
    const int64_t applicant = AskBattle<GangApprovalInfoReq, GangApprovalInfoRes>({})->memberApplys.at(0)->id;
    AskBattle<BattlefieldApproveGangReq, BattlefiedlApproveGangRes>({.targetId = applicant, .operationCode = 1});
    const auto expel = [&] {
        return AskBattle<BattlefieldKickOffGangReq, BattlefieldKickOffGangRes>({.targetRoleId = applicant})->result;
    };
    EXPECT_EQ(expel(), 0);
    // The second attempt meets somebody who is no member any more, and is told so by its code.
    EXPECT_EQ(expel(), standin::PlayerHasLeft) << "the list was older";
    std::vector<std::string> told;
    for (const auto& notice : AskBattle<GangLogListReq, GangLogListRes>({.type = 12})->logs)
        told.push_back(notice->_title);
    // Founding, admission and expulsion make three notices; the refused second expulsion adds
    // none. The newest stands first, so the founding is at index 2.
    ASSERT_EQ(told.size(), 3u);
    EXPECT_NE(told[0].find("EXPELLED"), std::string::npos) << told[0];
    EXPECT_NE(told[2].find("FOUNDED"), std::string::npos) << told[2];
}

// The same applicant is asked for through the lobby's message and through the battle's. Level and
// picture must agree; his level in this battle is 0.
TEST_F(BattleOffersTest, ApplicantsAreToldAsInTheLobby)
{
    thread.Run([&] { Give(Ann(), {{GT_GOLD, standin::AllianceRecord::Price}}); });
    AskBattle<LogicPlayerCreateGangReq, LogicPlayerCreateGangRes>(
        {._name = "Otters", .strategy = standin::AllianceRecord::WaitsForApproval});
    const auto lobby = AskBattle<LobbyGangApprovalInfoReq, LobbyGangApprovalInfoRep>({})->memberApplys.at(0);
    const auto here = AskBattle<GangApprovalInfoReq, GangApprovalInfoRes>({})->memberApplys.at(0);
    EXPECT_EQ(here->roleLevel, lobby->level);
    EXPECT_EQ(here->roleIcon(), lobby->roleIcon());
    EXPECT_EQ(here->battleLevel, 0) << "fights elsewhere";
}

// The client shows a box for what others have decided.
TEST_F(BattleOffersTest, WhoeverJoinsAnAllianceAtOnceIsNotToldThatHeWasLetIn)
{
    constexpr int32_t ByOthers = 1;
    const auto join = [this](int32_t rule) {
        int64_t gang = 0;
        thread.Run([&] {
            // Ann leaves the alliance of the round before. The new one is led by somebody who is
            // away, so that the decision comes from the test.
            world.alliances.Leave(1);
            gang = standin::AllianceRecord::Found(world, world.MakeAbsent("Dirk"), "Otters", "", rule, 1).id;
        });
        return Hear<LobbySynRoleInfoRep>([&] {
            AskBattle<BattlefieldJoinGangApplyReq, BattlefieldJoinGangApplyRes>({.gangId = gang});
            // Made under both rules. Where one joins at once she is in already, and the message
            // must not have the state that opens the box.
            thread.Run([&] { standin::AllianceRecord::Decide(world, *world.alliances.Find(gang), 1, true); });
        });
    };
    EXPECT_NE(join(standin::AllianceRecord::JoinsAtOnce)->state, ByOthers);
    EXPECT_EQ(join(standin::AllianceRecord::WaitsForApproval)->state, ByOthers);
}

// Two refusals that the client words differently: the computer's alliance is in the list and
// counts as full, while an id that no alliance has is answered as unknown.
TEST_F(BattleOffersTest, TheOpponentsAllianceExistsButTakesNobody)
{
    const int64_t theirs = AskBattle<BattlefieldAllGangsReq, BattlefieldAllGangsRes>({})->gangList.at(0)->gangId;
    for (const auto& [gang, answer] : {std::pair(theirs, standin::AllianceIsFull), {12345, standin::NoSuchAlliance}})
        EXPECT_EQ((AskBattle<BattlefieldJoinGangApplyReq, BattlefieldJoinGangApplyRes>({.gangId = gang})->result),
                  answer);
}

TEST_F(BattleOffersTest, AWarThatGoesOnIsNotDeclaredAgain)
{
    thread.Run([&] { JoinAlliance(); });
    const auto other = AskBattle<LogicDipSituationReq, LogicDipSituationRep>({})->dipSituationList.at(0);
    ASSERT_EQ(other->relationType, RelationType::Hostile);
    // War is the relation at the start, so declaring it again is refused. After the change to
    // neutrality the same request is valid.
    for (const auto& [relation, answer] : {std::pair(RelationType::Hostile, int32_t{standin::RelatedSo}),
                                           {RelationType::Neutrality, 0},
                                           {RelationType::Hostile, 0}})
        EXPECT_EQ((AskBattle<LogicDipRelationChangeReq, LogicDipRelationChangeRes>(
                       {.gangId = other->gangId, .relationType = relation})
                       ->retCode),
                  answer);
    thread.Run([&] {
        const auto& told = Ann().role.Kept<standin::Inbox>().messages;
        // One message from three requests: the opponent's consent to neutrality. The refused
        // declaration and the real one leave none in her inbox.
        ASSERT_EQ(told.size(), 1u);
        EXPECT_EQ(told[0]->type, standin::Inbox::OfferAccepted);
    });
}

TEST_F(BattleOffersTest, AnAllianceReadsWhatAnotherWantsOfIt)
{
    constexpr int64_t Bo = 2;
    int64_t friends = 0, otters = 0;
    PlayAs(Bo);
    thread.Run([&] {
        friends = JoinAlliance().id;
        standin::Alliance& other = world.alliances.Found("Otters", "");
        world.alliances.Join(Bo, other);
        standin::Side& side = Ann().battle.players.at(Bo).side;
        // The battle keeps its own copy of a player's alliance, set by hand here so that Bo acts
        // for the Otters at once.
        side.alliance = otters = other.id;
        side.allianceName = other.name;
        Ann().field.diplomacy.Agree(friends, other.id, RelationType::Alliance);
    });
    // The present relation decides what a request means. Neutrality ends a friendship when there
    // is one, but is a mere offer during a war, as in the third round.
    for (const auto& [relation, told] : {std::pair(RelationType::Neutrality, standin::Inbox::FriendshipEnded),
                                         {RelationType::Hostile, standin::Inbox::DeclaredWar},
                                         {RelationType::Neutrality, standin::Inbox::NeutralityOffered},
                                         {RelationType::Alliance, standin::Inbox::AllianceOffered}}) {
        AskBattle<LogicDipRelationChangeReq, LogicDipRelationChangeRes>({.gangId = friends, .relationType = relation});
        thread.Run([&] {
            const auto& news = *Ann().role.Kept<standin::Inbox>().messages.back();
            EXPECT_EQ(news.type, told);
            EXPECT_THAT(news._content, testing::HasSubstr("Otters"));
            // The one who acted isn't told of his own step.
            EXPECT_TRUE(Ann().battle.players.at(Bo).role.Kept<standin::Inbox>().news.empty());
        });
    }

    PlayAs(1);
    AskBattle<LogicDipRelationChangeReq, LogicDipRelationChangeRes>(
        {.gangId = otters, .relationType = RelationType::Neutrality}); // both want it
    // The first was already agreed by both offers, so confirming it again must not be reported
    // twice. The second refuses the friendship.
    for (const auto& [relation, agrees] : {std::pair(RelationType::Neutrality, true), {RelationType::Alliance, false}})
        network->SendProtocol<LogicDipRelationChangeConfirmReq>(
            {.gangId = otters, .relationType = relation, .result = agrees});
    // The confirmations have no reply; once this later request is answered, they have been dealt
    // with.
    AskBattle<LogicDipSituationReq, LogicDipSituationRep>({});
    thread.Run([&] {
        std::vector<int32_t> answers;
        for (const auto& told : Ann().battle.players.at(Bo).role.Kept<standin::Inbox>().messages)
            answers.push_back(told->type);
        // Three messages in this order, as seen by Bo: Ann's offer, the consent and the refusal.
        EXPECT_EQ(answers, (std::vector<int32_t>{standin::Inbox::NeutralityOffered, standin::Inbox::OfferAccepted,
                                                 standin::Inbox::OfferRefused}));
    });
    PlayAs(Bo);
    for (const auto& each : AskBattle<LogicDipSituationReq, LogicDipSituationRep>({})->foreignApplyList)
        EXPECT_EQ(each->type, 2) << "nothing is left to decide";

    // War again, then two offers, with peace being the older. Ann accepts the friendship first;
    // accepting peace after it must not lower the relation to neutral.
    for (const int32_t relation : {RelationType::Hostile, RelationType::Neutrality, RelationType::Alliance})
        AskBattle<LogicDipRelationChangeReq, LogicDipRelationChangeRes>({.gangId = friends, .relationType = relation});
    PlayAs(1);
    for (const int32_t relation : {RelationType::Alliance, RelationType::Neutrality})
        network->SendProtocol<LogicDipRelationChangeConfirmReq>(
            {.gangId = otters, .relationType = relation, .result = true});
    AskBattle<LogicDipSituationReq, LogicDipSituationRep>({});
    thread.Run([&] {
        EXPECT_EQ(Ann().field.diplomacy.RelationOf(friends, otters), RelationType::Alliance)
            << "the offer of peace was older than the friendship";
    });
}

// Also the computer's, which is in none of the lobby's lists.
TEST_F(BattleOffersTest, EachAllianceOfTheRankingCanBeLookedAt)
{
    const auto ranked = AskBattle<LogicGangRankReq, LogicGangRankRep>({})->gangRankInfoList;
    ASSERT_FALSE(ranked.empty());
    // The record, the member list and the ranking must agree on name and size for the same
    // alliance. An alliance unknown to one of them would open an empty window in the client.
    for (const auto& alliance : ranked) {
        const auto record = AskBattle<LobbySelfGangInfoReq, LobbySelfGangInfoRep>({.gangId = alliance->gangId});
        EXPECT_EQ(record->name(), alliance->name());
        EXPECT_EQ(record->memberLimit, alliance->battleMax);
        EXPECT_EQ((AskBattle<LogicGangMembersReq, LogicGangMembersRep>({.gangId = alliance->gangId})->gangMembersTop),
                  alliance->battleMax);
    }
    const auto marshal = AskBattle<LobbyRoleInfoReq, LobbyRoleInfoRep>({.targetRoleId = standin::Forces::Enemy});
    // The opponent's own information names his alliance, which must be found in the ranking under
    // that name and with the same flag.
    const auto his = std::ranges::find(ranked, marshal->gangName(), [](const auto& each) { return each->name(); });
    ASSERT_NE(his, ranked.end()) << marshal->gangName();
    EXPECT_EQ(marshal->honorInfo.gangFlagBean.gangIcon(), (*his)->gangFlagBean.gangIcon());
}

// She moves to the first area in which nobody is. What she had in the old one must be gone: no
// more living units than before, and a single city. Dead units are left out, as they stay in the
// list for a while.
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
    // A field of its own, without server or connection, so that an hour of battle can be played as
    // fast as it can be calculated.
    standin::Battlefield field(ground, battles.weapons, battles.kinds, {battles.troopLevels, battles.buildings, First});
    standin::Side& ann = field.Join(1, "Ann");
    ASSERT_TRUE(field.settlers.Settle(ann, 0));
    std::map<int32_t, int> captured;
    // Adds 1 for Ann's captures and 0 for those of others, by the type of what was lost.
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
    // One round is a minute. It goes on until she has taken both a city and a village, or for an
    // hour at most.
    for (; minutes < 60 && (captured[standin::Weapon::City] == 0 || captured[standin::Weapon::Works] == 0); minutes++) {
        // A copy, since the orders given in the loop act on the field's own units.
        for (const auto& unit : std::vector(field.Units())) {
            const EnterAttr& troop = unit.state;
            // Left are Ann's idle land troops that can shoot: a target or an open order means that
            // a unit is still busy with an earlier round's plan.
            if (troop.id.owner != 1 || !IsTroop(troop) || BranchOf(troop) != standin::Branch::Land || unit.house ||
                unit.target || !unit.orders.empty() || troop.objAttr.range <= 0)
                continue;
            const bool isInfantry = troop.objAttr.weaType == standin::Weapon::Infantry;
            const auto* ruin = nearest(troop, [](const auto& each) { return Has(each, MapObjState::RUIN); });
            const auto* foe = nearest(troop, [](const auto& each) {
                return !Has(each, MapObjState::RUIN) && BranchOf(each) != standin::Branch::Sea;
            });
            // Only infantry can capture, so it prefers a ruin to a fight. The others attack the
            // nearest foe still standing, except ships.
            if (isInfantry && ruin)
                field.marches.GoTo(ann, troop.id, Marches::Capture, ruin->state.id);
            else if (foe)
                field.marches.GoTo(ann, troop.id, Marches::Attack, foe->state.id);
        }
        // 300 steps of 0.2 seconds make the minute.
        for (int step = 0; step < 300; step++)
            field.Pass(0.2f);
    }
    // The loop allows twice as long, so a failure tells how many minutes it took and not merely
    // that it was too slow.
    EXPECT_LT(minutes, 30);
}
