/*
 * Plays a battle through the messages that a player's game sends, and compares what camps,
 * factories, cities and troops offer with what they then charge, refuse or change. A test usually
 * looks up ids with Find or FindAll, arranges the field inside thread.Run, and then sends requests
 * with AskBattle, whose second type names the kind of reply that must come: a refusal often comes
 * as another type than a success. CostOf runs an action and gives what it took from the stocks, so
 * goods that were gained are negative. Ann, owner 1, is the player unless PlayAs says otherwise.
 * Time is moved by hand with PassAMinute, Frame or the field's Pass, so work in a queue is looked
 * at before and after such a step.
 */
#include "tests/standin/StandInTest.h"

#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/client/order_queue.h"
#include "protocol/messages/lobby/gang_tech.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/army_formation.h"
#include "protocol/messages/ls/army_order.h"
#include "protocol/messages/ls/army_production.h"
#include "protocol/messages/ls/army_stock.h"
#include "protocol/messages/ls/build.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/gang_member.h"
#include "protocol/messages/ls/globallist_build.h"
#include "protocol/messages/ls/login_limit.h"
#include "protocol/messages/ls/policy.h"
#include "protocol/messages/ls/quick.h"
#include "protocol/messages/ls/role_officer.h"
#include "protocol/messages/ls/supply.h"
#include "protocol/messages/ls/supplyArmy.h"
#include "protocol/messages/ls/view.h"
#include "protocol/messages/ls/view_supply.h"
#include "standin/battle/Reports.h"
#include "standin/goods/KnownPolicies.h"
#include "standin/world/Refusals.h"
#include "standin/world/Reminders.h"

using standin::Purse;

// The choice of officers has to outlive the Player object that it was made with, or a new battle
// would begin without them.
TEST_F(BattleOffersTest, OfficersGoAlongIntoTheNextBattle)
{
    CostOf<LogicOfficerModifyReq>({.officerList = {101, 102}});
    thread.Run([&] {
        // A second Player made of the same role, battle and side stands for the next battle. It is
        // given nothing of the first one's staff, so the two officers must come from where the
        // choice was kept.
        const standin::Player next(Ann().role, Ann().battle, Ann().side);
        EXPECT_EQ(next.staff.officers, (std::set<int32_t>{101, 102}));
    });
}

// Two things are needed for the reminder, an idle officer and a free place, and the test takes
// them away in turn. With four chosen, Wall is idle and has a place. With five chosen nobody is
// idle. When 103 joins there is an idle one again, but the five fill the places.
TEST_F(BattleOffersTest, WhoeverHasAnIdleOfficerAndAPlaceForHimIsReminded)
{
    constexpr int32_t Wall = 112; // his files are all there: a reason of its own
    thread.Run([&] { Give(Ann(), {{standin::Officers::ItemOf(Wall), 1}}); });
    // The poll is answered from the state of the world, hence thread.Run. The entry for officers
    // is read without a check, so it has to be in the map also when there is nothing to remind of;
    // its value is 0 then.
    const auto isReminded = [this] {
        LobbySynPoolRep::Data reply;
        thread.Run([&] { world.CompletePoll(Ann().role, reply); });
        return *reply.remindMap.Get(static_cast<int32_t>(standin::Reminder::Officer)) != 0;
    };
    const auto choose = [this](const std::vector<int32_t>& officers) {
        CostOf<LogicOfficerModifyReq>({.officerList = officers});
    };
    EXPECT_TRUE(isReminded()) << "nobody fights before he is chosen";
    choose({101, 102, 106, 107});
    EXPECT_TRUE(isReminded());
    choose({101, 102, 106, 107, Wall});
    EXPECT_FALSE(isReminded()) << "all fight";
    thread.Run([&] { Give(Ann(), {{standin::Officers::ItemOf(103), 1}}); });
    EXPECT_FALSE(isReminded()) << "there is no place for another";
    // Everybody is idle and all places are free again, which by itself calls for the reminder. So
    // if it goes out after the connection is cut, that is because the player is in the lobby. It
    // may take a moment until the cut is noticed, hence Wait.
    choose({});
    network->DisconnectBattleField();
    EXPECT_TRUE(Wait([&] { return !isReminded(); })) << "in the lobby nobody is chosen";
}

// Both officers are owned, but only Fighting is chosen, so Resting shows that owning an officer is
// not enough for him to gain experience.
TEST_F(BattleOffersTest, OfficersRiseWithTheVictoriesOfTheirTroops)
{
    constexpr int32_t Fighting = 101, Resting = 102;
    thread.Run([&] {
        for (const int32_t officer : {Fighting, Resting})
            Give(Ann(), {{standin::Officers::ItemOf(officer), 1}});
    });
    CostOf<LogicOfficerModifyReq>({.officerList = {Fighting}});
    // The handler for losses is called by hand, with owner 1 as the victor and something of the
    // enemy's as the loss, so nobody has to fight. The choice above has to come first, since the
    // victories count for those who are chosen at that time.
    thread.Run([&] {
        for (int i = 0; i < 11; i++)
            Ann().field.fights.onLoss(1, {.id = {standin::Forces::Enemy, 1}});
    });
    // Level and experience by officer. One who is missing in the reply is read as (0, 0) below,
    // which fails both comparisons, as even the resting one is to be of level 1.
    std::map<int32_t, std::pair<int32_t, int32_t>> levels;
    for (const auto& officer : AskBattle<LogicOfficerReq, LogicOfficerRep>({})->officerList)
        levels[officer->id] = {officer->level, officer->exp};
    EXPECT_EQ(levels[Fighting], std::pair(2, 20));
    EXPECT_EQ(levels[Resting], std::pair(1, 0));
}

// What a window shows as the price must be what is taken, and a cancelled order must give back all
// of it. Weapons are tried in a new factory, troops in a camp, and last a troop is sent home,
// which gives back only a part.
TEST_F(BattleOffersTest, FactoriesAndCampsTakeWhatTheyShowAndGiveItBack)
{
    // CostOf serves here only to send the order; its result is dropped. The factory has to stand
    // before Find can give its id in the next line.
    CostOf<CreateCommonBuildingReq>({.type = standin::WeaponFactory, .pos = Look(Find(standin::Weapon::City)).curpos});
    const MapObjId factory = Find(standin::WeaponFactory), camp = FindAll(standin::Weapon::Camp).front();
    const GoodsType armament{GoodsType::Armament};
    const auto wares = AskBattle<ManufactureInfoReq, ManufactureInfoRes>({.factoryId = factory});
    for (const auto& ware : wares->amyList) {
        // What still has an unmet or met condition is left out, so the loop orders only what needs
        // nothing else.
        if (!ware->conditions.empty()) continue;
        const auto order = [&] {
            AskBattle<ManufactureReq, RequestRes>({.factoryId = factory, .goodsType = armament, .type = ware->goodsId});
            AskBattle<ManufactureInfoReq, ManufactureInfoRes>({.factoryId = factory}); // as its window does
        };
        // This order stays in the queue as entry 0. The next check adds entry 1 and cancels just
        // that one, so a single entry is left for the quick finish at the end of the loop, which
        // is why exactly one ware is gained there.
        EXPECT_EQ(CostOf(order), Shown(*ware)) << ware->goodsId;
        EXPECT_EQ(CostOf([&] {
                      order();
                      AskBattle<CancelQueueReq, RequestRes>(
                          {.factoryId = factory, .goodsType = armament, .type = ware->goodsId, .index = 1});
                  }),
                  Purse::Goods());
        const QuickFunction all{QuickFunction::Armament};
        // The price of finishing is asked for while the entry still waits, as there is nothing
        // left to ask about afterwards. The ware was paid for when it was ordered, so the finish
        // itself costs only the crystals.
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
            AskBattle<CreateArmy, RequestRes>({.factoryId = camp, .type = troop->type, .level = 1});
        };
        // The weapon that a troop is made of has to be among the goods that the factory's window
        // lists, or the player could not see where to get it.
        EXPECT_TRUE(wares->ress.contains(troop->goodsId)) << troop->type << " can't be made of anything";
        // Two troops of a kind are in the queue at the same time below. If one needs 3 weapons, 6
        // are given: 3 go into entry 0, whose price is checked, and 3 into entry 1, which is
        // cancelled and gives them back.
        thread.Run([&] { Give(Ann(), {{troop->goodsId, 2 * troop->goodsNum}}); });
        EXPECT_EQ(CostOf(form), price) << troop->type;
        EXPECT_EQ(CostOf([&] {
                      form();
                      AskBattle<CancelCreateArmy, RequestRes>({.factoryId = camp, .type = troop->type, .index = 1});
                  }),
                  Purse::Goods());
        // Takes back entry 0, too, so the queue is empty for the next kind of troop. Otherwise
        // entries would pile up until the camp refuses more, and index 1 would no longer be the
        // one just added.
        CostOf([&] { AskBattle<CancelCreateArmy, RequestRes>({.factoryId = camp, .type = troop->type}); });
    }

    // Who sends his infantry home gets the promised part of it.
    const auto inside = AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp});
    // The amounts below are those of an artillery troop with all its health, so a hurt one must
    // not be picked.
    const auto whole = std::ranges::find_if(inside->loadList, [](const auto& each) {
        return each->type.weapType == standin::Weapon::Artillery && each->currHp == each->maxHp;
    });
    ASSERT_NE(whole, inside->loadList.end());
    const auto home = [&] { AskBattle<SeveranceArmyReq, StockInfoRep>({.factory = camp, .mapObjId = {(*whole)->id}}); };
    // Negative amounts are gains: 175 money, 10 people and 35 steel come back. The weapon itself
    // isn't among them. The same id is sent a second time in the next line and must yield nothing,
    // as the troop is gone.
    EXPECT_EQ(CostOf(home), (Purse::Goods{{GT_MONEY, -175}, {GT_PEOPLE, -10}, {GT_STEEL, -35}}));
    EXPECT_EQ(CostOf(home), Purse::Goods()) << "once";
}

// The player reads it in the factory, and looks for nothing elsewhere.
TEST_F(BattleOffersTest, TheBuildingThatAWeaponNeedsIsTheFactoryItself)
{
    CostOf<CreateCommonBuildingReq>({.type = standin::WeaponFactory, .pos = Look(Find(standin::Weapon::City)).curpos});
    const MapObjId factory = Find(standin::WeaponFactory);
    // Asks anew at each call, since the state of a condition is a part of the reply. The bomber
    // has to be on offer, as the search is not checked, and a condition that is met has to stay in
    // the list with its state turned true: at(0) would throw if it were dropped after the upgrade.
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

// The player cancels an entry that has been finished a moment ago, before his window shows it. The
// cancel must not fall on the entry that has moved up into its place.
TEST_F(BattleOffersTest, WhoeverCancelsWhatIsReadyMeanwhileKeepsTheNext)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front(), factory = Find(standin::Weapon::Works);
    const CreateArmy::Data troop{.factoryId = camp, .type = 1001, .level = 1};
    const ManufactureReq::Data weapon{.factoryId = factory, .goodsType = {GoodsType::Armament}, .type = 1001};
    thread.Run([&] { Give(Ann(), {{1001, 10}}); });
    // Two entries each for camp and factory. One is finished, one has to be left: a size of 0 at
    // the end would mean that the late cancel took the second.
    for (int i = 0; i < 2; i++) {
        AskBattle<CreateArmy, RequestRes>(troop);
        AskBattle<ManufactureReq, RequestRes>(weapon);
    }
    // Finishes one entry without naming its index and gives the code of the reply. It has to be 0,
    // as a cancel proves nothing here unless an entry was finished before it.
    const auto finish = [this](const MapObjId& id, int32_t what) {
        return AskBattle<QuickQueueSingleReq, QuickQueueSingleRes>({.buildId = id, .qucickFunction = {what}})->retCode;
    };
    ASSERT_EQ(finish(camp, QuickFunction::ArmyForm), 0);
    ASSERT_EQ(finish(factory, QuickFunction::Armament), 0);
    AskBattle<CancelCreateArmy, RequestRes>({.factoryId = camp, .type = 1001});
    const auto troops = AskBattle<BuildListReq, BuildListRes>({.factoryId = camp});
    EXPECT_EQ(troops->queueinfo.buildList.size(), 1u);
    AskBattle<CancelQueueReq, RequestRes>({.factoryId = factory, .goodsType = weapon.goodsType, .type = 1001});
    const auto weapons = AskBattle<ManufactureInfoReq, ManufactureInfoRes>({.factoryId = factory});
    EXPECT_EQ(weapons->queueinfo.buildList.size(), 1u);
}

// The index in a request counts in the queue as the player last saw it. The list isn't asked for
// between the calls, so the numbers keep their first meaning although the queue gets shorter: 0 is
// food, 1 fuel, 2 bullets.
TEST_F(BattleOffersTest, WhoeverPaysForAnEntryGetsThatOneOrPaysNothing)
{
    const MapObjId factory = Find(standin::Weapon::Works);
    for (const int32_t supply : {GT_FOOD, GT_FUEL, GT_BULLET})
        AskBattle<ManufactureReq, RequestRes>({.factoryId = factory, .goodsType = {GoodsType::Supply}, .type = supply});
    // The player doesn't see yet what has left the queue.
    const auto finish = [&](int32_t index) {
        // A success is asked for each time, also when the entry is gone already. Whether anything
        // was bought shows only in the cost.
        return CostOf([&] {
            const auto reply = AskBattle<QuickQueueSingleReq, QuickQueueSingleRes>(
                {.buildId = factory, .index = index, .qucickFunction = {QuickFunction::Supplies}});
            EXPECT_EQ(reply->retCode, 0);
        });
    };
    // The first call pays 5 crystals for 100 food. The second one names the same entry, which is
    // done, so it costs nothing and doesn't slip on to the fuel. The third still means bullets by
    // 2, though only two entries are left by then and counting afresh would put them at 1.
    EXPECT_EQ(finish(0), (Purse::Goods{{GT_CRYSTAL, 5}, {GT_FOOD, -100}}));
    EXPECT_EQ(finish(0), Purse::Goods());
    EXPECT_EQ(finish(2), (Purse::Goods{{GT_CRYSTAL, 5}, {GT_BULLET, -100}}));
}

// A troop is offered in a camp only after its research, while its weapon is listed before that,
// too, with the lock as a condition. Both must change together when the lock is lifted.
TEST_F(BattleOffersTest, NobodyFormsWhatHeHasStillToUnlock)
{
    constexpr int32_t Artillery = 1004, Engineers = 1006;
    const MapObjId camp = Find(standin::Weapon::Camp); // it makes weapons, too, when it is asked
    const auto canForm = [&] {
        return std::ranges::any_of(AskBattle<BuildListReq, BuildListRes>({.factoryId = camp})->buildList,
                                   [](const auto& troop) { return troop->type == Engineers; });
    };
    // Gives the types of those conditions of a weapon that are not met; empty means that it can be
    // made at once. The weapon has to be among the offers, since the result of the search is used
    // without a check.
    const auto missingForWeapons = [&](int32_t weapon) {
        const auto offers = AskBattle<ManufactureInfoReq, ManufactureInfoRes>({.factoryId = camp})->amyList;
        std::vector<int32_t> missing;
        for (const auto& condition : (*std::ranges::find(offers, weapon, &CreateUnitInfo::goodsId))->conditions)
            if (!condition->state) missing.push_back(condition->type.value);
        return missing;
    };
    AskBattle<LobbyTechInfoTreeReq, LobbyTechInfoTreeRep>({});
    EXPECT_FALSE(canForm());
    // Research is to be the one thing that is missing. A second condition in the list, or the same
    // one twice, would fail the comparison.
    const std::vector<int32_t> research{UnLockType::science};
    EXPECT_EQ(missingForWeapons(Engineers), research);
    EXPECT_EQ(missingForWeapons(Artillery), research) << "its lock can't be lifted yet";
    // The level is raised before the unlocking is asked for, by hand and in the world's own
    // thread. Afterwards the same camp must offer the troop, and the weapon must have no open
    // condition.
    thread.Run([&] { Ann().role.rank.level = 9; });
    AskBattle<LobbyTechInfoUnLockReq, LobbyTechInfoUnLockRep>({.techId = Engineers});
    EXPECT_TRUE(canForm());
    EXPECT_EQ(missingForWeapons(Engineers), std::vector<int32_t>());
}

// Looks at each unit of the player that has a row in the table of troop costs and asks whether at
// least one piece of what that troop is made of is in the stock at the start.
TEST_F(BattleOffersTest, WhoeverBeginsHasWeaponsToRefillAllHisTroops)
{
    const auto costs = content.ReadTable<TArmyProductCost>("tarmy_product_cost");
    thread.Run([&] {
        Purse::Goods stock = standin::StockOf(Ann());
        for (const auto& unit : Ann().field.Units()) {
            // Units of others and things without a row, such as buildings that aren't formed from
            // goods, give a null pointer and pass. For the rest, goods that the stock doesn't name
            // count as 0 and fail.
            const auto* cost = unit.state.id.owner == 1 ? costs.Get(unit.state.objAttr.weaType) : nullptr;
            EXPECT_TRUE(!cost || stock[cost->goodsId] > 0) << unit.state.objAttr.weaType;
        }
    });
}

// The window of the camp is open while the weapon is being made. No second request is sent: Hear
// takes the list that arrives while the minute passes, and it must show one weapon more than
// before.
TEST_F(BattleOffersTest, WhoeverWaitsInACampForAWeaponSeesThatItIsMade)
{
    constexpr int32_t Infantry = standin::Weapon::Infantry;
    const MapObjId camp = Find(standin::Weapon::Camp); // it makes them, too, when it is asked
    const int32_t before = AskBattle<BuildListReq, BuildListRes>({.factoryId = camp})->ress.at(Infantry);
    AskBattle<ManufactureReq, RequestRes>({.factoryId = camp, .goodsType = {GoodsType::Armament}, .type = Infantry});
    EXPECT_EQ(Hear<BuildListRes>(PassAMinute)->ress.at(Infantry), before + 1);
}

// Compares two tables and sends nothing. Each row of troop costs names a weapon, and that weapon
// needs a row of its own in the table of weapon costs.
TEST_F(BattleOffersTest, APartOfEveryTroopComesBackWhenItIsSentHome)
{
    const auto weapons = content.ReadTable<TWeaponProductCost>("tweapon_product_cost");
    for (const ArmyProductCost& troop : content.ReadTable<TArmyProductCost>("tarmy_product_cost")._data)
        EXPECT_TRUE(weapons.Get(troop.goodsId)) << troop.weaponId;
}

// The same order is sent twice, and only the state of the place differs. While it stands the order
// is refused; once it is in ruins the reply is of another type, and names the kind of troop that
// goes.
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

// The player's own city is wrecked first by the enemy. Otherwise the order could be refused for
// not being aimed at ruins, and the test wouldn't show that owning the place is a reason, too. It
// must hold for an order that begins at once and for one that waits in line.
TEST_F(BattleOffersTest, NobodyIsSentToTakeWhatIsHisAlready)
{
    const MapObjId infantry = Find(standin::Weapon::Infantry), city = Ann().side.city;
    thread.Run([&] {
        auto& field = Ann().field;
        field.fights.Bombard(field.Join(standin::Forces::Enemy, ""), field.Find(city)->state.curpos, 1, 1e6);
    });
    EXPECT_EQ((AskBattle<OccupyReq, RequestRes>({.srcid = infantry, .dstid = city})->ret), standin::IsYours);
    const AddExecuteListReq::Data later{.eventType = standin::Marches::Capture, .id = infantry, .targetId = city};
    EXPECT_EQ((AskBattle<AddExecuteListReq, RequestRes>(later)->ret), standin::IsYours);
}

// The request names only the target, but the entry in the list must carry the target's position as
// its destination. A city of another owner and a camp of one's own are tried.
TEST_F(BattleOffersTest, WhatWaitsInLineLeadsToWhatItIsMeantFor)
{
    const MapObjId infantry = Find(standin::Weapon::Infantry), camp = Find(standin::Weapon::Camp), foreign = Centre();
    for (const auto& [order, target] : {std::pair(standin::Marches::Capture, foreign), {standin::Marches::Enter, camp}})
        EXPECT_EQ((AskBattle<AddExecuteListReq, AddExecuteListRep>(
                       {.eventType = order, .id = infantry, .targetId = target, .roleId = 1})
                       ->eventList.back()
                       ->despos),
                  Look(target).curpos)
            << order;
    // This move has neither a target nor a place to go to, so it is refused and not lined up.
    const AddExecuteListReq::Data back{.eventType = standin::Marches::Move, .id = infantry};
    EXPECT_EQ((AskBattle<AddExecuteListReq, RequestRes>(back)->ret), standin::StaysThere);
}

TEST_F(BattleOffersTest, AnAttackThatIsToWaitIsRefusedLikeOneThatBegins)
{
    AddExecuteListReq::Data later{.eventType = standin::Marches::Attack, .id = Find(standin::Weapon::Tank)};
    // With onlyNeighbours set, some foes lie beyond what the player may attack. The loop keeps the
    // last such unit it meets; if there were none, the id would stay empty and the ASSERT below
    // would stop the test before it proves nothing.
    thread.Run([&] {
        auto& field = Ann().field;
        field.borders.onlyNeighbours = true;
        for (const auto& unit : field.Units())
            if (field.diplomacy.AreFoes(1, unit.state.id.owner) && !field.borders.MayAttack(1, unit))
                later.targetId = unit.state.id;
    });
    ASSERT_NE(later.targetId, MapObjId());
    // The same attack is sent once to begin now and once to wait. The reason must be the same,
    // though the first refusal comes in the attack's own reply and the second in the general one.
    EXPECT_EQ((AskBattle<AttackToReq, AttackToRep>({.id = later.id, .targetId = later.targetId})->retCode),
              standin::TooFarToAttack);
    EXPECT_EQ((AskBattle<AddExecuteListReq, RequestRes>(later)->ret), standin::TooFarToAttack);
}

// When only neighbours can be taken, a player could be shut in for good by giving land away. Three
// cases are tried: a city shared with allies, no city left at all, and a map where nobody else has
// settled nearby.
TEST_F(BattleOffersTest, WhoeverSharesOrLosesLandOnTheIslesCanStillTakeMore)
{
    thread.Run([&] {
        auto& field = Ann().field;
        const size_t before = field.borders.Reachable(Ann().side).size();
        JoinAlliance();
        field.conquests.Share(Ann().side, field.land.CitiesOf(Ann().side).cities.back()->id);
        EXPECT_EQ(field.borders.Reachable(Ann().side).size(), before);

        Ann().side.alliance = -1;
        // Goes through a copy of the units, as Give changes whom they belong to while the loop
        // runs. Loops that only read, like those in other tests, use the list itself.
        for (const auto& unit : std::vector(field.Units()))
            if (standin::BranchOf(unit.state) == standin::Branch::Centre)
                field.conquests.Give(Ann().side, unit.state.id, standin::Forces::Enemy);
        // ASSERT leaves only the lambda, not the whole test: what comes after thread.Run is still
        // done when it fails.
        ASSERT_TRUE(field.land.CitiesOf(Ann().side).cities.empty());
        EXPECT_FALSE(field.borders.Reachable(Ann().side).empty());
    });

    // A map made just for this, with two places 1000 apart and a battlefield of its own. It has
    // nothing to do with the world that the server runs, so it is used without thread.Run. Ann is
    // the only one who joins.
    const standin::Ground isles({{1, 1, {100, 100}, true}, {2, 2, {1100, 100}, true}});
    standin::Battlefield apart(isles, battles.weapons, battles.kinds);
    standin::Side& ann = apart.Join(1, "Ann");
    ASSERT_TRUE(apart.settlers.Settle(ann, 0));
    EXPECT_FALSE(apart.borders.Reachable(ann).empty()) << "nobody else is on her isle";
}

// Bo settles and then loses each of his centres to Ann, so he has no city that could make him a
// neighbour. His bunker is still there and must not become out of reach because of that.
TEST_F(BattleOffersTest, TheBunkerOfABeatenPlayerCanBeAttackedOnTheIsles)
{
    constexpr int64_t Bo = 2;
    MapObjId bunker;
    thread.Run([&] {
        auto& field = Ann().field;
        field.borders.onlyNeighbours = true;
        standin::Side& bo = field.Join(Bo, "Bo");
        ASSERT_TRUE(field.settlers.Settle(bo, 0));
        for (const auto& unit : std::vector(field.Units()))
            if (unit.state.id.owner == Bo && standin::BranchOf(unit.state) == standin::Branch::Centre)
                field.conquests.Give(bo, unit.state.id, 1);
        for (const auto& unit : field.Units())
            if (unit.state.id.owner == Bo && unit.state.objAttr.weaType == standin::Weapon::Bunker)
                bunker = unit.state.id;
    });
    // Also catches a settling that failed: the ASSERT inside the lambda would end only the lambda,
    // and the id of the bunker would be empty here.
    ASSERT_NE(bunker, MapObjId());
    const AttackToReq::Data attack{.id = Find(standin::Weapon::Tank), .targetId = bunker};
    EXPECT_EQ((AskBattle<AttackToReq, AddExecuteListRep>(attack)->eventList.size()), 1u);
}

TEST_F(BattleOffersTest, WhoeverIsToTakeACityLaterIsNamed)
{
    // Nothing has wrecked the city in this test. An order to take it at once would be refused for
    // that, but one that waits in line is accepted, and the reply names the kind of troop as it
    // does for an order that begins now.
    const AddExecuteListReq::Data order{
        .eventType = standin::Marches::Capture, .id = Find(standin::Weapon::Infantry), .targetId = Centre()};
    EXPECT_EQ((AskBattle<AddExecuteListReq, MoveToTargetThenActionStateOfOccupy>(order)->weapType),
              standin::Weapon::Infantry);
}

// The march under way counts as an entry of the list, so the sizes go from 2 to 6 while one to
// five orders wait. The next one is refused.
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

TEST_F(BattleOffersTest, EngineersStayAtHomeWhileTheArmyStillFightsOnItsWay)
{
    const MapObjId tank = Find(standin::Weapon::Tank), engineers = Find(standin::Weapon::Engineers);
    const Vector2D start = Look(tank).curpos;
    // Sends one order to move to the engineers and the tank together and gives how many orders the
    // engineers have then. It is a total and not a difference, so whatever they had before has to
    // be cleared for the next call to mean anything.
    const auto moveLater = [&] {
        AddExecuteListReqBatch::Data order{.eventType = standin::Marches::Move};
        for (const MapObjId& id : {engineers, tank})
            order.beans.push_back(qvio::Share(MoveBean{.id = id, .despos = start}));
        AskBattle<AddExecuteListReqBatch, AddExecuteListRep>(order);
        size_t waiting = 0;
        thread.Run([&] { waiting = Ann().field.Find(engineers)->orders.size(); });
        return waiting;
    };
    // The tank goes to a place to attack on its way, so the engineers are left out. Once it is
    // stopped the same order takes them along.
    AskBattle<AttackToReq, AddExecuteListRep>({.id = tank, .dest = {start.x, start.y + 50}});
    EXPECT_EQ(moveLater(), 0);
    AskBattle<StopAttackBatch, AddExecuteListRep>({.attackerIds = {tank}});
    EXPECT_EQ(moveLater(), 1) << "all go";
    // Clears the one order that the engineers got from the last call. The tank then has a plain
    // move with an attack waiting behind it, and that attack is reason enough to leave the
    // engineers out, though the tank isn't fighting yet.
    AskBattle<StopAttackBatch, AddExecuteListRep>({.attackerIds = {engineers}});
    AskBattle<MoveTo, AddExecuteListRep>({.id = tank, .toList = {{start.x, start.y + 50}}});
    AskBattle<AddExecuteListReq, AddExecuteListRep>({.eventType = standin::Marches::Attack, .id = tank});
    EXPECT_EQ(moveLater(), 0) << "it moves before it attacks";
}

// The order to attack that goes to all troops reaches them, too.
TEST_F(BattleOffersTest, SoldiersOnTheirWayToAnAirDropStayInThePlane)
{
    MapObjId plane, company, foe;
    thread.Run([&] {
        auto& field = Ann().field;
        const Vector2D home = field.Find(Ann().side.city)->state.curpos;
        const auto beside = [&](float x, float y) { return Vector2D{home.x + x, home.y + y}; };
        field.Drop(Ann().side, standin::Weapon::Transport, beside(40, 40));
        // What was dropped last stands at the end of the list, so its id has to be read before the
        // next Drop. The same is done for the foe below.
        plane = field.Units().back().state.id;
        company = field.bases.PutInto(Ann().side, standin::Weapon::Infantry, 1, plane).state.id;
        field.Drop(field.Join(standin::Forces::Enemy, ""), standin::Weapon::Infantry, beside(80, 40));
        foe = field.Units().back().state.id;
        qv::ExecuteListBean away{.eventType = standin::Marches::Move, .despos = beside(300, 300)};
        field.marches.Order(Ann().side, plane, away);
    });
    // The foe stands 40 from where the plane starts, so it is close by. The refusal is due to the
    // company being aboard a plane that has an order to fly on, and the last check shows that it
    // hasn't got out.
    const AttackToReq::Data attack{.id = company, .targetId = foe};
    EXPECT_EQ((AskBattle<AttackToReq, AttackToRep>(attack)->retCode), standin::OutOfReach);
    thread.Run([&] { EXPECT_EQ(Ann().field.Find(company)->house, plane); });
}

TEST_F(BattleOffersTest, ShipsAreNotSentAgainstWhatTheyDontReach)
{
    const MapObjId ship = Find(standin::Weapon::Warship);
    // Puts one thing of the enemy's at a place and gives its id. Join is called here to get the
    // enemy's side, which Drop needs.
    const auto meet = [this](int32_t weapon, const Vector2D& place) {
        MapObjId foe;
        thread.Run([&] {
            auto& field = Ann().field;
            field.Drop(field.Join(standin::Forces::Enemy, ""), weapon, place);
            foe = field.Units().back().state.id;
        });
        return foe;
    };
    const MapObjId inland = meet(standin::Weapon::Infantry, Look(Find(standin::Weapon::City)).curpos);
    EXPECT_EQ((AskBattle<AttackToReq, AttackToRep>({.id = ship, .targetId = inland})->retCode), standin::OutOfReach);
    const AddExecuteListReq::Data later{.eventType = standin::Marches::Attack, .id = ship, .targetId = inland};
    EXPECT_EQ((AskBattle<AddExecuteListReq, RequestRes>(later)->ret), standin::OutOfReach);
    // The counterpart: the same ship does get its order when the foe is on the water beside it, so
    // the refusals above are about the target and not about the ship.
    const MapObjId beside = meet(standin::Weapon::Warship, Look(ship).curpos);
    EXPECT_EQ((AskBattle<AttackToReq, AddExecuteListRep>({.id = ship, .targetId = beside})->eventList.size()), 1u);
}

// While the enemy's shield is up, each way to strike his city has to be refused with the same
// reason: an attack now, one that waits, bombs, a policy, and at the end the march to occupy it. A
// refused policy must cost no points.
TEST_F(BattleOffersTest, AShieldIsNotAttackedInVain)
{
    using standin::IsShielded;
    constexpr int32_t Barrage = 1;
    MapObjId city, tank;
    Vector2D place;
    const auto raise = [&] {
        standin::Battlefield& field = Ann().field;
        field.shields.Raise(field.Join(standin::Forces::Enemy, ""), 600);
    };
    thread.Run([&] {
        standin::Battlefield& field = Ann().field;
        const auto isCity = [](const standin::Unit& unit) {
            return unit.state.id.owner == standin::Forces::Enemy && unit.state.objAttr.weaType == standin::Weapon::City;
        };
        const EnterAttr state = std::ranges::find_if(field.Units(), isCity)->state;
        city = state.id, place = state.curpos;
        // The shield goes up before the bombardment, so the city outlasts it while everything
        // unshielded around it is cleared away. Were something left there, the barrage would have
        // a target that it can hit and would not be refused.
        raise();
        field.fights.Bombard(Ann().side, place, 100, 1e6); // whatever else is there
        field.Drop(Ann().side, standin::Weapon::Tank, place);
        tank = field.Units().back().state.id;
        Ann().role.Kept<standin::KnownPolicies>().ids.insert(Barrage);
        Ann().staff.policyPoints = 10;
    });
    const AddExecuteListReq::Data later{.eventType = standin::Marches::Attack, .id = tank, .targetId = city};
    const ArmySpecialBehavior::Data bombs{.srcid = tank, .behavior = MapObjState::SpecialBehavior2, .targetPos = place};
    const auto barrage = [&] {
        return AskBattle<CheckPolicyUsabilityReq, CheckPolicyUsabilityRep>({.id = Barrage, .position = place})
            ->usability;
    };
    EXPECT_EQ((AskBattle<AttackToReq, AttackToRep>({.id = tank, .targetId = city})->retCode), IsShielded);
    EXPECT_EQ((AskBattle<AddExecuteListReq, RequestRes>(later)->ret), IsShielded);
    EXPECT_EQ((AskBattle<ArmySpecialBehavior, RequestRes>(bombs)->ret), IsShielded);
    EXPECT_EQ(barrage(), IsShielded);
    EXPECT_EQ((AskBattle<ApplyPolicyReq, RequestRes>({.id = Barrage, .position = place})->ret), IsShielded);
    EXPECT_EQ(Ann().staff.policyPoints, 10);
    // One unshielded troop of the enemy's beside the city is enough to make the barrage usable:
    // the check asks whether there is anything to hit, and not whether something there is
    // shielded.
    thread.Run(
        [&] { Ann().field.Drop(Ann().field.Join(standin::Forces::Enemy, ""), standin::Weapon::Infantry, place); });
    EXPECT_EQ(barrage(), 0) << "those beside it can be hit";

    // Ruins under a shield are needed for the last check, and a shielded city can't be wrecked. So
    // the shield is ended, the city is bombed, and the shield is raised again. Without the ruins
    // the order to occupy could be refused for a different reason.
    thread.Run([&] {
        standin::Battlefield& field = Ann().field;
        field.Join(standin::Forces::Enemy, "").shieldEnd = 0;
        field.Pass(0.2f);
        field.fights.Bombard(Ann().side, place, 1, 1e6);
        raise();
    });
    EXPECT_EQ((AskBattle<OccupyReq, RequestRes>({.srcid = tank, .dstid = city})->ret), IsShielded);
}

// Each camp has to take people from the city it belongs to. CostOf tells how many were taken but
// not from where, so the stores of both cities are compared as well.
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
        const Purse::Goods cost = CostOf([&] { AskBattle<CreateArmy, RequestRes>(infantry); });
        // The comparison serves as the index: false is 0 and true is 1, which works only for two
        // cities, hence the ASSERT above. If the camp belongs to the second city and the troop
        // costs 10 people, {100, 100} becomes {100, 90}.
        left[own == cities[1]] -= cost.at(GT_PEOPLE);
        EXPECT_EQ(people(), left);
    }
}

// A refill is paid for and then its troop goes; a troop is paid for and then its camp goes. In
// both cases payment and return lie within one CostOf, so an empty result means that all of the
// price has come back and nothing on top of it.
TEST_F(BattleOffersTest, WhatIsLinedUpInACampComesBackWhenItCantBeDone)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    const auto inside = [&] { return AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp})->loadList; };
    const auto troops = inside();
    const auto hurt = std::ranges::find_if(troops, [](const auto& each) { return each->currHp < each->maxHp; });
    ASSERT_NE(hurt, troops.end());
    const auto refill = [&] {
        AskBattle<SupplyArmyReq, SupplyArmyListRep>({.armys = {(*hurt)->id}, .mapObjId = camp});
    };
    // The troop is disbanded behind the back of the queue, without a request. The short Pass lets
    // the field act on it before LookAround and the count of the goods.
    const auto goHome = [&] {
        thread.Run([&] {
            Ann().field.marches.Disband(Ann().side, (*hurt)->id);
            Ann().field.Pass(0.2f);
        });
        LookAround();
    };
    EXPECT_EQ(CostOf([&] { refill(), goHome(); }), Purse::Goods());

    const auto form = [&] {
        AskBattle<CreateArmy, RequestRes>({.factoryId = camp, .type = standin::Weapon::Infantry, .level = 1});
    };
    // The inner CostOf only sends the order to pull down; the outer one does the counting. As the
    // sum must be empty, the camp itself gives nothing back, either.
    const auto pullDown = [&] {
        CostOf<DestroyBuildingReq>({.targetId = camp});
        FindAll(standin::Weapon::Camp);
        thread.Run([&] { Ann().field.Pass(0.2f); });
        LookAround();
    };
    EXPECT_EQ(CostOf([&] { form(), pullDown(); }), Purse::Goods());
}

// They can't come in.
TEST_F(BattleOffersTest, PlanesThatWaitAroundACampAreRefilledThere)
{
    const std::vector<MapObjId> camps = FindAll(standin::Weapon::Camp);
    const MapObjId camp = camps.front(), fighter = FindAll(standin::Weapon::Fighter).front();
    const auto isWhole = [&] {
        bool is = false;
        thread.Run([&] {
            const MapObjAttr& state = Ann().field.Find(fighter)->state.objAttr;
            is = state.curHp == state.maxHp;
        });
        return is;
    };
    // Whether the list of those who can be refilled at a place names the fighter. It must not when
    // the plane lacks nothing, and neither when a refill has been ordered already.
    const auto isListed = [&](const MapObjId& place) {
        const auto list = AskBattle<SupplyArmyListReq, SupplyArmyListRep>({.type = 1, .mapObjId = place});
        return std::ranges::any_of(list->supplyList, [&](const auto& each) { return each->army == fighter; });
    };
    EXPECT_FALSE(isListed(camp)) << "it lacks nothing";
    thread.Run([&] { Ann().field.bases.Hurt(fighter, 0.5f); });
    EXPECT_TRUE(isListed(camp));
    AskBattle<SupplyArmyReq, SupplyArmyListRep>({.armys = {fighter}, .mapObjId = camp});
    // The refill is under way here but not done, so the plane is still hurt. It must be gone from
    // the lists of all camps, as more than one may be near enough to offer it, and each offer
    // would be paid for.
    for (const MapObjId& each : camps)
        EXPECT_FALSE(isListed(each)) << "nobody pays twice";
    PassAMinute();
    EXPECT_FALSE(isListed(camp));
    // An empty list alone could also mean that the refill is still going on, so the health is
    // checked, too.
    EXPECT_TRUE(isWhole());
}

// The river is far from their city.
TEST_F(FirstBattleTest, ShipsOnTheRiverAreRefilledByACamp)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front(), ship = FindAll(standin::Weapon::Warship).front();
    // A ship with all its health wouldn't be listed at all, so it is hurt first.
    thread.Run([&] { Ann().field.bases.Hurt(ship, 0.5f); });
    const auto list = AskBattle<SupplyArmyListReq, SupplyArmyListRep>({.type = 1, .mapObjId = camp});
    EXPECT_TRUE(std::ranges::any_of(list->supplyList, [&](const auto& each) { return each->army == ship; }));
}

TEST_F(BattleOffersTest, AGuestWhoseRefillIsCalledOffHasItsPriceBack)
{
    constexpr int64_t Bo = 2;
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    // Makes Bo the one who sends the requests. It has to come before money() and the setup below,
    // since at() throws for a player who isn't in the battle.
    PlayAs(Bo);
    MapObjId guest;
    const auto money = [&] {
        int32_t owned = 0;
        thread.Run([&] { owned = Ann().battle.players.at(Bo).staff.money; });
        return owned;
    };
    thread.Run([&] {
        auto& field = Ann().field;
        // Bo has to be an ally both on the field, by the number on his side, and in the world's
        // alliances. Only then can his troop be a guest in Ann's camp.
        standin::Side& bo = Ann().battle.players.at(Bo).side;
        bo.alliance = JoinAlliance().id;
        world.alliances.Join(Bo, *world.alliances.Of(1));
        guest = field.bases.PutInto(bo, standin::Weapon::Infantry, 1, camp).state.id;
        field.bases.Hurt(guest, 0.5f);
    });
    const int32_t before = money();
    AskBattle<SupplyArmyReq, SupplyArmyListRep>({.armys = {guest}, .mapObjId = camp});
    EXPECT_LT(money(), before);
    // Ann, who owns the camp, calls off what Bo has paid for. The money has to go to him and not
    // to her, so it is his that is compared with what he had before.
    PlayAs(1);
    AskBattle<CancelSupplyArmyReq, SupplyArmyListRep>({.armys = guest, .mapObjId = camp});
    EXPECT_EQ(money(), before);
}

// A refill and a rise in level are ordered while the troop is in the camp, and then it is sent
// out. The work goes on, and whoever watches the field must be told of its result.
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
    // The ear has to be there before the minute passes, or the notice could come while nobody
    // listens. One single change must show both the new level and the full health.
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
    // Fills the player's army up to the limit that the server has named. Infantry is dropped onto
    // the field directly, so the camp's queue stays empty.
    thread.Run([&] {
        while (count() < most)
            Ann().field.Drop(Ann().side, standin::Weapon::Infantry, Ann().side.home);
    });
    // Orders are accepted although the army is full. The limit holds back only those who are
    // ready: after the minute both still wait.
    for (int troops = 0; troops < 2; troops++)
        AskBattle<CreateArmy, RequestRes>({.factoryId = camp, .type = standin::Weapon::Infantry, .level = 1});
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
    // Finishing would bring nobody onto the field, so even the question for the price is refused,
    // for all entries and for a single one.
    EXPECT_EQ((AskBattle<QuickQueueAllDiamondReq, RequestRes>(priceOfAll)->ret), standin::TroopsAreFull)
        << "no price of 0";
    EXPECT_EQ((AskBattle<QuickQueueSingleDiamondReq, RequestRes>(
                   {.buildId = camp, .qucickFunction = {QuickFunction::ArmyForm}})
                   ->ret),
              standin::TroopsAreFull);
    EXPECT_EQ(finishAll(), standin::TroopsAreFull);
    // Makes room for one. The Pass afterwards is what lets a troop that is ready take the place:
    // two have waited, one is left, and the army is at its limit again.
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

    // Now two wait again and there is room for one. The price is 5 for that one alone, just this
    // is taken, and the other entry stays in the queue.
    AskBattle<CreateArmy, RequestRes>({.factoryId = camp, .type = standin::Weapon::Infantry, .level = 1});
    sendOneHome();
    const auto crystals = [&] { return Ann().role.purse.Count(GT_CRYSTAL); };
    const int32_t before = crystals();
    const auto price = AskBattle<QuickQueueAllDiamondReq, QuickQueueAllDiamondRes>(priceOfAll);
    EXPECT_EQ(price->diamond, 5) << "only for the one whom he can lead";
    EXPECT_EQ(finishAll(), 0);
    EXPECT_EQ(before - crystals(), price->diamond);
    EXPECT_EQ(waiting(), 1u);
}

// The camp takes three troops to form and refuses the fourth. For a rise in level it has a queue
// of its own: each troop inside is named in one request, and still a single one is lined up,
// without a refusal of the whole.
TEST_F(BattleOffersTest, ACampLinesUpNoMoreThanItsQueuesHold)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    const CreateArmy::Data infantry{.factoryId = camp, .type = standin::Weapon::Infantry, .level = 1};
    for (int waiting = 1; waiting <= 3; waiting++)
        EXPECT_EQ((AskBattle<CreateArmy, RequestRes>(infantry)->ret), 0);
    EXPECT_EQ((AskBattle<CreateArmy, CreateArmyRes>(infantry)->retCode), standin::QueueIsFull);

    UpLevelArmyReq::Data raise{.mapObjId = camp};
    for (const auto& troop : AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp})->loadList)
        raise.armys.push_back(Share(UpLevelBean{troop->id, 2}));
    EXPECT_EQ((AskBattle<UpLevelArmyReq, SupplyArmyListRep>(raise)->supplyQueue.size()), 1u);
}

TEST_F(BattleOffersTest, ACityShowsItsIdleCampsAndNoFactoryWhereNoneStands)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    // Asks afresh at each call, so the count of idle camps can be compared before and after.
    const auto centre = [this] {
        return AskBattle<BuildCityListReq, BuildCityListRep>({})->citys.at(0)->centers.at(0);
    };
    const auto isMarked = [&] {
        const LogicBuildingStateShownReq::Data signs{.buildings = {Share(BuildingStateShown{camp, 403})}};
        return AskBattle<LogicBuildingStateShownReq, LogicBuildingStateShownRep>(signs)->buildings.at(0)->shown > 0;
    };
    const int32_t idle = centre()->armyQueue.idleNum;
    EXPECT_GT(idle, 0);
    EXPECT_TRUE(isMarked());
    // The test takes any state but 0 as the sign that there is no factory to give work to.
    EXPECT_NE(centre()->armamentQueue.state, 0);
    AskBattle<CreateArmy, RequestRes>({.factoryId = camp, .type = standin::Weapon::Infantry, .level = 1});
    // One camp gets work, so the count of the idle ones falls by one and the sign on that camp
    // goes out. The two come by different messages and have to agree.
    EXPECT_EQ(centre()->armyQueue.idleNum, idle - 1);
    EXPECT_FALSE(isMarked());
}

TEST_F(BattleOffersTest, ACampWhoseTroopsLeaveByThemselvesKeepsNone)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    const auto stock = [&] { return AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp}); };
    // Lets a camp form one troop to the end and gives its setting as the list of troops reports
    // it. That flag says that the troops stay, while autoSortie in the stock says that they leave,
    // so the two must be opposites.
    const auto formOne = [&] {
        AskBattle<CreateArmy, RequestRes>({.factoryId = camp, .type = standin::Weapon::Infantry, .level = 1});
        PassAMinute();
        return AskBattle<BuildListReq, BuildListRes>({.factoryId = camp})->isAutoActive;
    };
    ASSERT_FALSE(stock()->loadList.empty());
    EXPECT_TRUE((AskBattle<BuildAutoSortieChangeReq, StockInfoRep>({.id = camp, .flag = true})->loadList.empty()));
    EXPECT_FALSE(formOne()) << "the two ticks of a camp agree";
    EXPECT_TRUE(stock()->loadList.empty());
    // No reply is waited for here. That the message has arrived shows in what formOne gives: the
    // setting is turned, and the new troop stays inside.
    network->SendProtocol<BuildingBaseArmyAutoEnter>({.buildingId = camp, .isActive = true});
    EXPECT_TRUE(formOne());
    EXPECT_EQ(stock()->loadList.size(), 1u);
    EXPECT_FALSE(stock()->autoSortie);
    AskBattle<BuildingBaseRallyPointReq, BuildingBaseRallyPointRep>({.buildingId = camp, .dest = {500, 500}});
    EXPECT_TRUE(stock()->autoSortie) << "whoever says where they gather wants them there";
    // Forms another one, now with a gathering place, and takes the entry in the log that comes
    // meanwhile. The new troop leaves by itself; the one from before stays, as setting a place
    // sends out nobody who is in already.
    EXPECT_EQ(Hear<UpdateRoleLog>(formOne)->log._title, "##LOG_FORMED");
    EXPECT_EQ(stock()->loadList.size(), 1u) << "the one that was told to stay";
}

TEST_F(BattleOffersTest, ACampHasRoomForAllWhomItTakesIn)
{
    const MapObjId camp = FindAll(standin::Weapon::Camp).front();
    const int32_t most = AskBattle<TroopsMaxLimitReq, TroopsMaxLimitRep>({})->totalArmy;
    // As many as the player may lead are put into one camp, directly and without an order. The
    // room that the camp reports has to be enough for them, so that no window shows more inside
    // than fit.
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
    // Brings one troop of Bo's into the camp and keeps its id. Bo takes over the number of Ann's
    // alliance at that moment, so she must have joined one before. It is called twice, as the
    // first guest is sent away.
    const auto enter = [&] {
        thread.Run([&] {
            auto& field = Ann().field;
            standin::Side& bo = field.Join(Bo, "Bo");
            bo.alliance = Ann().side.alliance;
            guest = field.bases.PutInto(bo, standin::Weapon::Infantry, 1, camp).state.id;
        });
    };
    const auto guests = [&] {
        return AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp})->alliesLoadList.size();
    };
    thread.Run([&] { JoinAlliance(); });
    enter();
    EXPECT_EQ(guests(), 1u);
    AskBattle<UnloadReq, UnloadRep>({.depotId = camp, .downList = {guest}, .type = UnloadReq::Expel});
    EXPECT_EQ(guests(), 0u);
    enter();
    EXPECT_EQ(guests(), 1u);
    // Nobody sends the second guest out. Ann leaves the alliance, and with the next Pass the field
    // itself has to put him out of a camp that is no longer an ally's.
    AskBattle<BattlefieldQuitGangReq, BattlefieldQuitGangRes>({});
    thread.Run([&] { Ann().field.Pass(0.2f); });
    EXPECT_EQ(guests(), 0u) << "he could not open the camp any more";
}

// Several troops that are sent to one point must each get a place of their own, at least half a
// Gap from the others, whichever kind of order it is: move, attack, hold, or a move for all in one
// message.
TEST_F(BattleOffersTest, AnArmyStandsSideBySideWhereverItIsSent)
{
    const std::vector<MapObjId> tanks = FindAll(standin::Weapon::Tank);
    const std::vector ships{Find(standin::Weapon::Warship), Find(standin::Weapon::Submarine),
                            Find(standin::Weapon::Carrier)};
    const Vector2D meadow{Look(tanks[0]).curpos.x, Look(tanks[0]).curpos.y + 200};
    const auto expectApart = [&](const std::vector<MapObjId>& army) {
        thread.Run([&] {
            // Compares where the troops will end up, not where they are now: the last point of the
            // way, or the present place for those who have none left.
            const auto placeOf = [&](const MapObjId& id) {
                const auto& state = Ann().field.Find(id)->state;
                return state.destList.empty() ? state.curpos : state.destList.back(); // some have arrived
            };
            // Looks at each pair once; three ships make three comparisons.
            for (size_t i = 1; i < army.size(); i++)
                for (size_t other = 0; other < i; other++)
                    EXPECT_GT(standin::Distance(placeOf(army[i]), placeOf(army[other])), standin::Gap / 2);
        });
    };
    std::vector mixed = tanks;
    for (const int32_t weapon : {standin::Weapon::Infantry, standin::Weapon::Truck, standin::Weapon::Fighter,
                                 standin::Weapon::Bomber, standin::Weapon::Transport})
        mixed.push_back(Find(weapon));
    // A ship lies on the water, where a tank can't stand. PlaceFor turns its position into the
    // place that the tank would get, and the mixed army is sent there, so land and air troops
    // crowd at the edge.
    Vector2D shore = Look(ships[0]).curpos;
    thread.Run([&] { shore = Ann().field.marches.PlaceFor(*Ann().field.Find(tanks[0]), shore); });
    for (const auto& [army, goal] : {std::pair(tanks, meadow), {ships, meadow}, {mixed, shore}}) {
        // The second march goes to the same goal while the places there are already given to this
        // very army. They still have to be apart after it.
        for (int march = 0; march < 2; march++)
            for (const MapObjId& id : army)
                CostOf<MoveFindPathReq>({.id = id, .despos = goal, .type = 1});
        expectApart(army);
        for (const MapObjId& id : army)
            CostOf<AttackToReq>({.id = id, .dest = goal});
        expectApart(army);
        for (const MapObjId& id : army)
            CostOf<MapObjHoldReq>({.id = id, .dest = goal});
        expectApart(army);
        MoveFindPathReqBatch::Data together;
        for (const MapObjId& id : army)
            together.beans.push_back(Share(MoveBean{.id = id, .despos = goal}));
        CostOf<MoveFindPathReqBatch>(together);
        expectApart(army);
    }
}

// The city has 10 food left and the troop lacks more than that. It must get those 10, not be
// refused, and lack of food must not keep it from getting all its bullets.
TEST_F(BattleOffersTest, TroopsAreFilledAsFarAsTheStoreGoes)
{
    constexpr int32_t Left = 10;
    const MapObjId city = FindAll(standin::Weapon::City).front();
    thread.Run([&] { Ann().field.land.DepotAt(city)->goods[GT_FOOD] = Left; });
    const auto list = AskBattle<SupplyListReq, SupplyListRes>({.id = city});
    // Only a troop that lacks more than what is left empties the store. One that lacks 5 would
    // take 5, and the amounts below would be wrong.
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

TEST_F(BattleOffersTest, WhatIsNotEnoughForAllIsSharedOut)
{
    const MapObjId city = FindAll(standin::Weapon::City).front();
    const auto look = [&] { return AskBattle<SupplyListReq, SupplyListRes>({.id = city})->myList; };
    std::vector<MapObjId> all;
    int32_t lacking = 0;
    const auto before = look();
    for (const auto& each : before) {
        all.push_back(each->id);
        lacking += each->maxfood - each->food;
    }
    // The store has half of what all lack together. If three troops lack 60, 30 and 10, it holds
    // 50, and they are to get about 30, 15 and 5 and not the first one all of it. As only whole
    // units are given, a small difference is allowed.
    thread.Run([&] { Ann().field.land.DepotAt(city)->goods[GT_FOOD] = lacking / 2; });
    EXPECT_EQ(CostOf<MultiSupplyReq>({.srcId = city, .armyList = all}).at(GT_FOOD), lacking / 2);
    const auto after = look();
    ASSERT_GT(after.size(), 2u);
    // Troops are matched by their place in the two lists, so the city has to name them in the same
    // order both times.
    for (size_t i = 0; i < after.size(); i++)
        EXPECT_NEAR(after[i]->food - before[i]->food, (before[i]->maxfood - before[i]->food) / 2, after.size()) << i;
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
    // Writes the cost as the log does, number and amount each followed by a bar: 30 of goods 2 and
    // 40 of goods 5 give "2|30|5|40|". The log must name the goods in the same order.
    for (const auto& [id, count] : cost)
        load += fmt::format("{}|{}|", id, count);
    EXPECT_EQ(told["{load}"], load);
    EXPECT_GT(std::stoi(told["{troops}"]), 0);
    // The first drop has filled all who lacked something, so the same one again is refused and
    // costs nothing.
    EXPECT_EQ((AskBattle<StartSpecialSupplyReq, RequestRes>(drop)->ret), standin::NobodyLacksSupplies);
}

TEST_F(BattleOffersTest, TroopsUseWhatTheirWindowSays)
{
    const MapObjId truck = Find(standin::Weapon::Truck);
    constexpr int32_t Loaded = 400, Hours = 3;
    // Food and bullets are plenty, but there is only 1 fuel. When it is gone, the hours have been
    // worked through by the server, and the test can read the rest.
    thread.Run([&] { Ann().field.marches.Supply(truck, {.food = Loaded, .fuel = 1, .bullets = Loaded}); });
    const auto look = [&] { return *AskBattle<CLMapObjInfoReq, LCMapObjInfoRes>({.id = truck})->armedForces[0]; };
    const PArmedForcesInfo before = look();
    Frame(Hours * 3600);
    EXPECT_TRUE(Wait([&] { return look().curCarryFuel == 0; }));
    const PArmedForcesInfo after = look();
    // What the window names as the use per hour has to be what is used. With 12 an hour, three
    // hours leave 364 of 400, give or take one for each hour because of rounding. The time that
    // the food lasts is in hours, too, and falls by 3.
    EXPECT_NEAR(after.curCarryFood, Loaded - Hours * before.normalCostFood, Hours) << "it says whole numbers";
    EXPECT_NEAR(after.foodTime, before.foodTime - Hours, 0.1);
    EXPECT_EQ(after.curCarryBullet, Loaded) << "it has no guns";
}

TEST_F(BattleOffersTest, ATruckGivesOthersWhatItHasWithIt)
{
    constexpr int32_t Loaded = 500, Left = 30;
    const MapObjId truck = Find(standin::Weapon::Truck);
    thread.Run([&] { Ann().field.marches.Supply(truck, {.food = Left, .fuel = Loaded, .bullets = Loaded}); });
    const auto list = AskBattle<SupplyListReq, SupplyListRes>({.id = truck});
    EXPECT_EQ(list->food, Left);
    const auto find = [](const auto& troops, const MapObjId& id) {
        return std::ranges::find(troops, id, [](const auto& each) { return each->id; });
    };
    EXPECT_EQ(find(list->myList, truck), list->myList.end());
    // The troop has to lack more than the 30 food on the truck, so that this is used up, and at
    // least one bullet, so that something is seen to be filled from the truck's 500.
    const auto hungry = std::ranges::find_if(list->myList, [](const auto& each) {
        return each->maxfood - each->food > Left && each->maxbullet > each->bullet;
    });
    ASSERT_NE(hungry, list->myList.end());

    // The truck's own id is in the list of those to be filled and must change nothing. The goods
    // come out of the truck, so the stores of the player stay as they are.
    EXPECT_EQ(CostOf<MultiSupplyReq>({.srcId = truck, .armyList = {truck, (*hungry)->id}}), Purse::Goods());
    const auto after = AskBattle<SupplyListReq, SupplyListRes>({.id = truck});
    const auto fed = find(after->myList, (*hungry)->id);
    EXPECT_EQ((*fed)->food, (*hungry)->food + Left);
    EXPECT_EQ((*fed)->bullet, (*fed)->maxbullet);
    EXPECT_EQ(after->food, 0);
    // Only what the troop lacked is gone: if it had 80 of 100 bullets, the truck keeps 480.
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
    // The rise is paid for with money, people and one more weapon of the troop's kind. It only
    // waits in the queue then, so it is finished at once below, before the level is looked at.
    EXPECT_EQ(CostOf(raise), (Purse::Goods{{GT_MONEY, 175}, {GT_PEOPLE, 10}, {standin::Weapon::Artillery, 1}}));
    AskBattle<QuickQueueAllReq, QuickQueueAllRes>({.buildId = camp, .qucickFunction = {QuickFunction::ArmyAugment}});
    EXPECT_EQ(Look(id).level, Higher);
    // The health grows by the factor of the new level: with 0.1, a maximum of 200 would become
    // 220. The old maximum is from the list that was asked for before the rise.
    EXPECT_NEAR(static_cast<float>(Look(id).objAttr.maxHp), static_cast<float>((*guns)->maxHp) * (1 + growth), 1);

    const auto list = AskBattle<MoraleListReq, MoraleListRep>({});
    const auto tired = std::ranges::find_if(list->myList, [](const auto& each) { return each->morale > 0; });
    ASSERT_NE(tired, list->myList.end());
    const auto rest = [&] { AskBattle<AddMoraleReq, MoraleListRep>({.armyList = {*tired}}); };
    // The price of a rest is the second number in the list's row of numbers. The entry's morale is
    // what the rest would add and curMorale what the troop has, so their sum is what it must have
    // afterwards.
    EXPECT_EQ(CostOf(rest), (Purse::Goods{{GT_MONEY, config::ReadInts(list->nums(), ',').at(1)}}));
    EXPECT_EQ(Look((*tired)->id).objAttr.morale, (*tired)->curMorale + (*tired)->morale);
    const auto rested = AskBattle<CLMapObjInfoReq, LCMapObjInfoRes>({.id = id})->buffList;
    ASSERT_EQ(rested.size(), 1u);
    EXPECT_EQ(rested[0]->lifetime, 0) << "as long as its morale: no time runs down";
}

TEST_F(BattleOffersTest, NobodyPaysForARestThatGivesNothing)
{
    // Lifts the morale of all troops as far as it goes. The two ways to buy a rest must both be
    // refused then; the list is sent back just as the server gave it.
    thread.Run([&] {
        for (const standin::Unit& unit : Ann().field.Units())
            if (standin::IsTroop(unit.state)) Ann().field.bases.Encourage(unit.state.id, 100);
    });
    const auto list = AskBattle<MoraleListReq, MoraleListRep>({});
    EXPECT_EQ((AskBattle<AddMoraleReq, RequestRes>({.armyList = list->myList})->ret), standin::MoraleIsFull);
    EXPECT_EQ((AskBattle<RemoveMoraleTimeReq, RemoveMoraleTimeRep>({})->retCode), standin::MoraleIsFull);
}

TEST_F(BattleOffersTest, SoldiersFarFromTheShoreStayAboardWhereverTheyAreSent)
{
    MapObjId plane, company;
    thread.Run([&] {
        auto& field = Ann().field;
        field.Drop(Ann().side, standin::Weapon::Transport, {-2000, -2000});
        plane = field.Units().back().state.id;
        company = field.bases.PutInto(Ann().side, standin::Weapon::Infantry, 1, plane).state.id;
    });
    MoveFindPathReqBatch::Data move;
    move.beans = {Share(MoveBean{.id = company, .despos = Ann().side.home})};
    EXPECT_EQ((AskBattle<MoveFindPathReqBatch, RequestRes>(move)->ret), standin::NoShore);
    EXPECT_EQ((AskBattle<AttackToReq, AttackToRep>({.id = company, .dest = Ann().side.home})->retCode),
              standin::NoShore);
    // The first argument only tells the type of the request: the second can be written in braces
    // then, as its type follows from the first. It serves the orders that are refused with the
    // general reply; those with a reply of their own are checked one by one.
    const auto isRefused = [&]<class Request>(const Request&, const typename Request::Data& order) {
        EXPECT_EQ((AskBattle<Request, RequestRes>(order)->ret), standin::NoShore) << Request::PROTOCOL_TYPE;
    };
    const Vector2D home = Ann().side.home;
    isRefused(MoveTo(), {.id = company, .toList = {home}});
    isRefused(FollowToReq(), {.followIds = {company}, .followTargetId = Find(standin::Weapon::Tank)});
    isRefused(MapObjHoldReq(), {.id = company, .dest = home});
    isRefused(EnterReq(), {.srcid = company, .dstid = Find(standin::Weapon::Camp)});
    isRefused(ArmySpecialBehavior(), {.srcid = company, .behavior = MapObjState::SpecialBehavior1});
    isRefused(AddExecuteListReq(), {.eventType = standin::Marches::Move, .id = company, .despos = home});
    // Even being told to get out is refused, as there is no land below. After all these orders the
    // company must still have the plane as its house.
    EXPECT_EQ((AskBattle<UnloadReq, UnloadRep>({.depotId = plane, .downList = {company}})->code), standin::NoShore);
    thread.Run([&] { EXPECT_TRUE(Ann().field.Find(company)->house); });
}

// The same order does two things, depending on who is there: a loaded plane drops its troops at
// the place, an empty one first takes aboard whoever stands below it. With nobody inside or below,
// it is refused.
TEST_F(BattleOffersTest, AnEmptyPlaneSaysSoAndPicksUpWhoeverIsSentBelowIt)
{
    const MapObjId plane = Find(standin::Weapon::Transport), camp = FindAll(standin::Weapon::Camp).front();
    const Vector2D meadow{Look(camp).curpos.x, Look(camp).curpos.y + 100};
    const ArmySpecialBehavior::Data drop{
        .srcid = plane, .behavior = MapObjState::SpecialBehavior1, .targetPos = meadow};
    // Lets a minute pass in steps of one second, enough for the flights in this test.
    const auto fly = [&] {
        thread.Run([&] {
            for (int second = 0; second < 60; second++)
                Ann().field.Pass(1);
        });
    };
    // Counts the infantry close to the meadow. Others may be there from the start, so only the
    // growth is compared: two who were aboard at first, then the one who is picked up, which makes
    // three.
    const auto countLanded = [&] {
        return std::ranges::count_if(FindAll(standin::Weapon::Infantry), [&](const MapObjId& company) {
            return standin::Distance(Look(company).curpos, meadow) < 2 * standin::Gap;
        });
    };
    const auto before = countLanded();
    CostOf<ArmySpecialBehavior>(drop);
    fly();
    EXPECT_EQ(countLanded(), before + 2);
    // The plane is empty now and flies to the camp. The troops inside are right below it, but they
    // don't count as standing there.
    CostOf<MoveTo>({.id = plane, .toList = {Look(camp).curpos}});
    fly();
    EXPECT_EQ((AskBattle<ArmySpecialBehavior, RequestRes>(drop)->ret), standin::NobodyAboard)
        << "who is in the camp stays there";
    const auto inside = AskBattle<StockInfoReq, StockInfoRep>({.mapObjId = camp})->loadList;
    const auto chosen = std::ranges::find_if(
        inside, [](const auto& troop) { return troop->type.weapType == standin::Weapon::Infantry; });
    ASSERT_NE(chosen, inside.end());
    AskBattle<UnloadReq, UnloadRep>({.depotId = camp, .downList = {(*chosen)->id}, .type = UnloadReq::Sortie});
    // Keeps the troop where it has come out, so that it is still there when the plane arrives.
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
    // Makes sure that somebody is aboard. The plane can't be sent home then, and must still be on
    // the field after the refusal.
    thread.Run([&] { Ann().field.bases.PutInto(Ann().side, standin::Weapon::Infantry, 1, plane); });
    EXPECT_EQ((AskBattle<DissolveObjectReq, RequestRes>({.choosedObjectsList = {plane}})->ret),
              standin::CarriersAreLoaded);
    EXPECT_EQ(Find(standin::Weapon::Transport), plane);
}
