/*
 * Plays the client against a running battle and checks that what the offers, windows and lists
 * tell agrees with what orders cost and do. Most tests send a request with AskBattle and read the
 * answer, or wrap an action in CostOf, which yields goods spent as positive and goods received as
 * negative counts. Where no request can bring about a situation, thread.Run reaches into the
 * battlefield, and a later question or Hear shows what the client learns of it. Ids are looked up
 * with Find or FindAll first, and have to be read again once a thing has changed hands.
 */
#include "tests/standin/StandInTest.h"

#include "config/tables/map.h"
#include "config/tables/settings.h"
#include "config/tables/territory.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/army_order.h"
#include "protocol/messages/ls/army_production.h"
#include "protocol/messages/ls/army_transport.h"
#include "protocol/messages/ls/army_village.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/bubble.h"
#include "protocol/messages/ls/buff.h"
#include "protocol/messages/ls/build.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"
#include "protocol/messages/ls/gang_goods.h"
#include "protocol/messages/ls/gang_member.h"
#include "protocol/messages/ls/globallist_build.h"
#include "protocol/messages/ls/globallist_city.h"
#include "protocol/messages/ls/login_limit.h"
#include "protocol/messages/ls/market.h"
#include "protocol/messages/ls/mission.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "protocol/messages/ls/policy.h"
#include "protocol/messages/ls/quick.h"
#include "protocol/messages/ls/situation.h"
#include "protocol/messages/ls/supply.h"
#include "protocol/messages/ls/view.h"
#include "protocol/messages/ls/view_supply.h"
#include "standin/battle/Reports.h"
#include "standin/goods/KnownPolicies.h"
#include "standin/world/Refusals.h"

using standin::Purse;

// Each offered building is bought once and then raised step by step, and every price is compared
// with the one shown just before. The purchase comes first because the upgrade part needs the id
// of a building that stands.
TEST_F(BattleOffersTest, BuildingsCostWhatTheListsShow)
{
    // The loop below starts at level 1 and stops before this number, so a building is raised at
    // most twice: from 1 to 2 and from 2 to 3.
    constexpr int32_t MostLevels = 3;
    Vector2D place = Look(Find(standin::Weapon::City)).curpos;
    const auto list = AskBattle<BuildBuildingListReq, BuildingListRes>({.id = Find(standin::Weapon::City)});
    ASSERT_FALSE(list->createUnitInfoList.empty());
    for (const auto& offer : list->createUnitInfoList) {
        // The shift adds up over the loop, so the offers go to 10, 20, 30 and so on beside the
        // city. With one place for all of them the second order would meet the first building and
        // cost nothing.
        place.x += 10;
        EXPECT_EQ(CostOf<CreateCommonBuildingReq>({.type = offer->type, .pos = place}), Shown(*offer)) << offer->type;
        const MapObjId id = Find(offer->type);
        for (int32_t level = 1; level < MostLevels; level++) {
            const auto next = AskBattle<CommonBuildLevelupInfoReq, CommonBuildLevelUpInfoRes>({.id = id});
            // A price of 0 money is taken as the sign that no further level is for sale. Without
            // this exit the order below would be sent for a building at its last level and the
            // level check would fail.
            if (next->money == 0) break;
            // Read before the order, since the comparison further down needs the maximum of the
            // old level.
            const int32_t hitPoints = Look(id).objAttr.maxHp;
            EXPECT_EQ(CostOf<UpgradeBuildingReq>({.targetId = id}), Shown(*next)) << offer->type;
            Find(offer->type);
            EXPECT_EQ(Look(id).level, level + 1);
            EXPECT_GT(Look(id).objAttr.maxHp, hitPoints) << "a better building stands more";
        }
    }
}

// The same city is asked about through two different requests, and both have to name the same
// current number for their first entry.
TEST_F(BattleOffersTest, ACityOffersTheSameOnTheMapAsInItsWindow)
{
    for (const auto& city : AskBattle<EnterWorld, SynCityList>({})->cities) {
        // Takes the first entry without a check, so both answers must offer at least one thing. It
        // is generic because the two answers are of different types that share these member names.
        const auto count = [](const auto& list) { return list->createUnitInfoList.front()->currnum; };
        EXPECT_EQ(count(AskBattle<BuildBuildingListReq, BuildingListRes>({.id = city->id})),
                  count(AskBattle<BuildListInfoReq, BuildListInfoRes>({.id = city->id})))
            << city->name();
    }
}

// A window that is open when its object falls during a lost connection still asks about it.
TEST_F(BattleOffersTest, QuestionsAboutWhatIsLostAreRefused)
{
    // An id that is well formed but belongs to nothing on the map: the instance 1 << 30 is
    // 1073741824, far beyond what a battle hands out in these tests.
    const MapObjId lost{.owner = 7, .instance = 1 << 30};
    EXPECT_EQ((AskBattle<CommonBuildLevelupInfoReq, RequestRes>({.id = lost})->ret), standin::IsLost);
    EXPECT_EQ((AskBattle<SupplyListReq, RequestRes>({.id = lost})->ret), standin::IsLost);
    EXPECT_EQ((AskBattle<VillageOwnerInfoReq, RequestRes>({.id = lost})->ret), standin::IsLost);
    // This order is refused with another code than its neighbours: it names no new city either,
    // and the answer is NotUsable instead of IsLost.
    EXPECT_EQ((AskBattle<VillageOwnerChangeReq, RequestRes>({.id = lost})->ret), standin::NotUsable);
    EXPECT_EQ((AskBattle<MultiSupplyReq, RequestRes>({.srcId = lost})->ret), standin::IsLost);
    EXPECT_EQ((AskBattle<StartSpecialSupplyReq, RequestRes>({.dstId = lost})->ret), standin::IsLost);
    EXPECT_EQ((AskBattle<UpgradeFacilityReq, RequestRes>({.buildId = lost})->ret), standin::IsLost);
}

// The works are assigned to each city in turn, and after each change the list of areas has to show
// them under that city and nowhere else.
TEST_F(BattleOffersTest, WorksStandInTheAreaOfTheirCity)
{
    // Collects one city id for each works found in an area, namely the id of the city in the same
    // area. Two works under one city would give that id twice, so the result tells both where the
    // works are and how many are listed.
    const auto citiesOfWorks = [&] {
        std::vector<MapObjId> cities;
        for (const auto& area : AskBattle<BuildCityListReq, BuildCityListRep>({})->citys) {
            // The result is dereferenced only once works turn up in the area, so an area without a
            // city does no harm as long as it has no works. The city is searched for first because
            // it may stand behind the works in the list.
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
        // Comparing with a vector of one element checks two things at once: the works have moved
        // to the new city, and they are gone from the area of the previous one.
        EXPECT_EQ(citiesOfWorks(), std::vector{city});
    }
}

// Its orders would be paid from there.
TEST_F(BattleOffersTest, WorksThatAreTakenNoLongerBelongToTheCityOfTheirFormerOwner)
{
    const MapObjId works = Find(standin::Weapon::Works);
    // Ties the works to one of the player's cities on purpose. Otherwise the check below could
    // pass simply because there was no former tie to undo.
    AskBattle<VillageOwnerChangeReq, VillageOwnerChangeRes>({.id = works, .newCityId = Find(standin::Weapon::City)});
    thread.Run([&] {
        auto& field = Ann().field;
        // The check goes on with what HandOver returns and not with the old id, because an id
        // holds the owner and the works have just got another one.
        const auto& taken = field.conquests.HandOver(works, field.Join(standin::Forces::Enemy, ""));
        EXPECT_EQ(field.land.CityOf(taken).owner, standin::Forces::Enemy);
    });
}

// Compares two sources of the same number: the client's setting, which its window reads, and the
// slots of the map, where the buildings are really placed.
TEST_F(BattleOffersTest, CentresHaveAsManyPlacesForBuildingsAsTheirWindowSays)
{
    const std::string setting =
        content.ReadTable<TClientConfig>("tclient_config").Text("eNumberOfBuildingPositions", "");
    // Filled from the setting and read with operator[] below, so a kind of centre that the setting
    // doesn't mention counts as having 0 places instead of ending the test.
    std::map<int32_t, size_t> told;
    for (const auto& [centre, places] : config::ReadGoods(setting, ',', '|'))
        told[centre] = static_cast<size_t>(places);
    const auto map = content.ReadMap<MapDataSet>("isles");
    thread.Run([&] {
        // The key of a slot is made of the column in the low bits, the row shifted by 14 and this
        // fixed bit. A centre at (130, 70) lies in column 130 / 64 = 2 and row 70 / 64 = 1, which
        // gives 2 + 16384 + 268435456 = 268451842.
        constexpr int32_t BlockSide = 64, First = 1 << 28;
        for (const standin::Unit& unit : Ann().field.Units()) {
            if (standin::BranchOf(unit.state) != standin::Branch::Centre) continue;
            // The coordinate is cut to a whole number before the division, so both steps round
            // towards zero and a centre anywhere within a block finds the same key.
            const int32_t column = static_cast<int32_t>(unit.state.curpos.x) / BlockSide,
                          row = static_cast<int32_t>(unit.state.curpos.y) / BlockSide;
            const Slot* places = map._map._slots.Get(column | row << 14 | First);
            // No slot at the key means no places. That agrees with a kind missing from the
            // setting, since both sides are then 0.
            EXPECT_EQ(told[unit.state.objAttr.weaType], places ? places->affiliatedBuilding.size() : 0)
                << unit.state._name;
        }
    });
}

// Walks the queue through all its stages: under way at 10 and 20, waiting at 30 and 40, then full.
// After the first and the third order the same place is tried again and must cost nothing.
TEST_F(BattleOffersTest, NothingElseIsBuiltWhereABuildingStandsOrWaits)
{
    AskBattle<InternalAffairsBuyReq, RequestRes>({.isNeedBuy = true}); // two can wait
    const Vector2D city = Look(Find(standin::Weapon::City)).curpos;
    const auto buildAt = [&](float aside) {
        return CostOf<CreateCommonBuildingReq>({.type = standin::Weapon::Camp, .pos = {city.x + aside, city.y}});
    };
    // The first order sets the price that the later ones are measured against. Work that has to
    // wait is paid at once and costs the same as work that begins at once.
    const Purse::Goods price = buildAt(10);
    EXPECT_EQ(buildAt(10), Purse::Goods()) << "it has just been begun";
    // Its cost isn't checked: it is here to occupy the second queue, so that the next order has to
    // wait.
    buildAt(20);
    EXPECT_EQ(buildAt(30), price) << "both queues are busy: it waits";
    EXPECT_EQ(buildAt(30), Purse::Goods());
    EXPECT_EQ(buildAt(40), price);
    // Repeats the place of the last order. With two camps under way and two waiting there is no
    // room for a fifth, and the answer names the full queue although the place is taken as well.
    const CreateCommonBuildingReq::Data again{.type = standin::Weapon::Camp, .pos = {city.x + 40, city.y}};
    EXPECT_EQ((AskBattle<CreateCommonBuildingReq, RequestRes>(again)->ret), standin::QueueIsFull)
        << "elsewhere there is room";
}

// An upgrade that waits behind two camps is paid once. Repeating it is refused with a code of its
// own, and the purse is compared separately because a refusal alone wouldn't show that nothing was
// taken.
TEST_F(BattleOffersTest, WhatWaitsIsNotOrderedAgain)
{
    const MapObjId city = Find(standin::Weapon::City);
    // Two camps at different places keep both queues busy. With a free queue the upgrade would
    // begin at once and the test would no longer be about waiting.
    for (const float aside : {10.f, 20.f})
        CostOf<CreateCommonBuildingReq>(
            {.type = standin::Weapon::Camp, .pos = {Look(city).curpos.x + aside, Look(city).curpos.y}});
    const UpgradeBuildingReq::Data upgrade{.targetId = city};
    EXPECT_NE(CostOf<UpgradeBuildingReq>(upgrade), Purse::Goods()) << "it waits";
    EXPECT_EQ((AskBattle<UpgradeBuildingReq, RequestRes>(upgrade)->ret), standin::WaitsAlready);
    EXPECT_EQ(CostOf<UpgradeBuildingReq>(upgrade), Purse::Goods());
}

// Covers a request that crosses with the start of the work it means. The client asks to remove the
// first waiting entry, but that one has moved up in the meantime.
TEST_F(BattleOffersTest, WhoeverTakesOutWaitingWorkThatHasJustBegunKeepsTheNext)
{
    AskBattle<InternalAffairsBuyReq, RequestRes>({.isNeedBuy = true}); // two can wait
    const MapObjId city = Find(standin::Weapon::City);
    // Four orders for two queues: the camps at 10 and 20 begin and those at 30 and 40 wait, which
    // is the 2 that is asserted next.
    for (const float aside : {10.f, 20.f, 30.f, 40.f})
        CostOf<CreateCommonBuildingReq>(
            {.type = standin::Weapon::Camp, .pos = {Look(city).curpos.x + aside, Look(city).curpos.y}});
    ASSERT_EQ((AskBattle<BuildListInfoReq, BuildListInfoRes>({.id = city})->waitQueue.size()), 2u);
    thread.Run([&] {
        auto& field = Ann().field;
        const auto site = std::ranges::find_if(field.Units(), [](const auto& unit) { return standin::IsBusy(unit); });
        // Finishing a site frees its queue, and the short step that follows lets the first waiting
        // camp begin. The search result is used unchecked, which relies on the assertion above: if
        // two wait, something must be busy.
        field.works.Finish(Ann().side, site->state.id);
        field.Pass(0.2f);
    });
    LookAround();
    const BuildDelQueueReq::Data first{.centerBuildingId = city, .type = MapObjState::Buiding};
    // After the step one camp is left waiting. The first request means the camp that has begun, so
    // it must leave that one alone and the count stays 1. The same request sent again then means
    // the camp that still waits, and the count falls to 0.
    EXPECT_EQ((AskBattle<BuildDelQueueReq, BuildDelQueueRep>(first)->waitQueue.size()), 1u);
    EXPECT_EQ((AskBattle<BuildDelQueueReq, BuildDelQueueRep>(first)->waitQueue.size()), 0u);
}

// Each ware is bought twice: the first purchase must move exactly the goods that were shown, the
// second must fail and move nothing.
TEST_F(BattleOffersTest, TheMarketSellsWhatItShows)
{
    for (const auto& ware : AskBattle<TradingMarketInfoReq, TradingMarketInfoRes>({})->wares) {
        const auto buy = [&] {
            return AskBattle<TradingMarketBuyReq, TradingMarketBuyRes>({.wareId = ware->instanceId})->retCode;
        };
        // Spent goods count as positive and received ones as negative: a ware that costs 50 of one
        // kind and brings 3 of another has to give {first: 50, second: -3}. The whole set is
        // compared, so any further change to the purse fails as well.
        EXPECT_EQ(CostOf([&] { EXPECT_EQ(buy(), 0); }),
                  (Purse::Goods{{ware->costId, ware->costNumber}, {ware->goodsId, -ware->goodsNumber}}));
        EXPECT_EQ(CostOf([&] { EXPECT_NE(buy(), 0); }), Purse::Goods()) << "it is sold out";
    }
}

// On a slow line he still sees the old ones.
TEST_F(BattleOffersTest, WhoeverBuysAsTheMarketChangesItsWaresGetsNoneOfTheNewOnes)
{
    const auto look = [this] { return AskBattle<TradingMarketInfoReq, TradingMarketInfoRes>({}); };
    const int32_t ware = look()->wares.front()->instanceId;
    Pass(5 * standin::Minute);
    // The answer is dropped on purpose. The market is asked again so that its new wares are in
    // place before the order with the old id arrives.
    look();
    EXPECT_NE((AskBattle<TradingMarketBuyReq, TradingMarketBuyRes>({.wareId = ware})->retCode), 0);
}

TEST_F(BattleOffersTest, CoverIsOverWhenItsTimeIs)
{
    constexpr int32_t Cover = 2;
    // The policy has to be among those the player knows before it can be applied, so it is added
    // directly instead of being earned.
    thread.Run([&] { Ann().role.Kept<standin::KnownPolicies>().ids.insert(Cover); });
    // The test counts from whatever buffs are there already: one more after the policy, and the
    // same number as before when it has run out.
    const auto before = AskBattle<BattlefieldBuffListReq, BattlefieldBuffListRep>({.roleId = 1})->buffIds.size();
    const MapObjId tank = Find(standin::Weapon::Tank);
    EXPECT_EQ((AskBattle<ApplyPolicyReq, BattlefieldBuffListRep>({.id = Cover, .mapObjId = tank})->buffIds.size()),
              before + 1);
    // Moves the clock of the device and sends no request. The list that Hear then receives has to
    // come from the battle by itself, which is how a client learns that the cover is over.
    const auto passFiveMinutes = [] {
        engine::Clock::SetDeviceTime(engine::Clock::DeviceTime() + 5 * standin::Minute);
    };
    EXPECT_EQ(Hear<BattlefieldBuffListRep>(passFiveMinutes)->buffIds.size(), before);
}

// Camps of several cities are damaged alike, and the policy is applied to one city. Camps of that
// city must be whole and stronger, the others must still be damaged and no stronger.
TEST_F(BattleOffersTest, CoverRepairsACityWithItsBuildingsAndStrengthensThem)
{
    constexpr int32_t Cover = 2;
    const std::vector<MapObjId> camps = FindAll(standin::Weapon::Camp);
    const auto isWhole = [this](const MapObjId& id) {
        const MapObjAttr state = Look(id).objAttr;
        return state.curHp == state.maxHp;
    };
    // Notes which city each camp belongs to, so that afterwards both the covered camps and the
    // rest can be told apart.
    qvio::Map<MapObjId, MapObjId> cities;
    thread.Run([&] {
        for (const MapObjId& camp : camps) {
            Ann().field.bases.Hurt(camp, 0.3f);
            cities[camp] = Ann().field.land.CityOf(*Ann().field.Find(camp));
        }
    });
    // Takes the city of the first noted camp and so needs at least one camp. Choosing a city by
    // way of a camp makes sure that the covered city has a building to repair.
    const MapObjId city = cities.begin()->second;
    AskBattle<ApplyPolicyReq, BattlefieldBuffListRep>({.id = Cover, .mapObjId = city});
    for (const MapObjId& camp : camps) {
        // An equality of two truths and not just a demand for repair: a camp of another city that
        // came out whole would fail here too.
        EXPECT_EQ(isWhole(camp), cities[camp] == city);
        thread.Run([&] {
            const float defence = Ann().field.StrengthOf(*Ann().field.Find(camp)).defence;
            EXPECT_EQ(defence > 1, cities[camp] == city);
        });
    }
}

// Three targets that the policy must not reach are tried in turn: the centre, the player's own
// fallen city and an id that belongs to nothing. The question whether it is usable and the order
// itself have to give the same answer.
TEST_F(BattleOffersTest, CoverIsNeitherForFoesNorForRuins)
{
    constexpr int32_t Cover = 2;
    // The id of the own city is noted before it is bombarded, and the same id is then used for the
    // ruin.
    const MapObjId fallen = Ann().side.city, gone{1, 999};
    thread.Run([&] {
        auto& field = Ann().field;
        field.fights.Bombard(field.Join(standin::Forces::Enemy, ""), field.Find(fallen)->state.curpos, 1, 1e6);
    });
    for (const MapObjId& city : {Centre(), fallen, gone}) {
        const auto usable =
            AskBattle<CheckPolicyUsabilityReq, CheckPolicyUsabilityRep>({.id = Cover, .mapObjId = city});
        EXPECT_EQ(usable->usability, standin::NotUsable);
        EXPECT_EQ((AskBattle<ApplyPolicyReq, RequestRes>({.id = Cover, .mapObjId = city})->ret), standin::NotUsable);
    }
}

TEST_F(BattleOffersTest, FarmersAndWorksFillTheStoresAsAMissionAsks)
{
    const auto stored = [this] {
        const auto missions = AskBattle<LogicSynMissionDataReq, LogicSynMissionDataRep>({})->curMissionList;
        // Looks up mission 116 by its id and reads its progress. The result isn't checked, so the
        // mission has to be in the current list whenever this is called.
        return (*std::ranges::find(missions, 116, [](const auto& each) { return each->id; }))->progress1;
    };
    AskBattle<BubbleEventOprateReq, BubbleEventOprateRes>({.bubble = {.type = BubbleEvent::Type_Affairs}});
    // What the farmers have brought is the base for the second half: the works must then raise the
    // progress beyond it, not merely above 0.
    const int32_t fromFarmers = stored();
    EXPECT_GT(fromFarmers, 0);
    PassAMinute();
    // The deliveries needn't have arrived when the minute has been passed, so the progress is
    // asked for until it has grown.
    EXPECT_TRUE(Wait([&] { return stored() > fromFarmers; }));
}

TEST_F(BattleOffersTest, WhoeverHoldsMoreThanHeCanLeadReadsWhatItStillBrings)
{
    // Adds up the sources of the country's window, so that the total can be compared before and
    // after the loss of leadership.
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
    // Both figures are read before the points are changed, as there is no other record of the full
    // income afterwards.
    const int32_t whole = income(), wholeOfCity = ofCity();
    EXPECT_GT(wholeOfCity, 0);
    // Sets the points far below zero, which leaves the player holding more than he can lead. Both
    // windows must then show half, by whole-number division: 75 would become 37.
    thread.Run([&] { Ann().staff.study.points = -1000; });
    EXPECT_EQ(income(), whole / 2);
    EXPECT_EQ(ofCity(), wholeOfCity / 2);
}

TEST_F(BattleOffersTest, ACityIsHeldWithTheLeadershipThatItsWindowNames)
{
    // Makes a change and returns the leadership that the client is then told. Clearing what was
    // told makes the role's data go out again even when it hasn't changed, and setting nextLook to
    // 0 makes the next look due at once. Without these two the wait for the message could be in
    // vain.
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
    // An empty change gives the starting value by the same road as the real one, so both numbers
    // come from the same kind of message.
    const int32_t before = leftAfter([] {});
    const int32_t after = leftAfter([&] {
        auto& field = Ann().field;
        // A copy, because the unit itself changes when the citadel is given away while its former
        // owner and id are still needed for the call.
        const EnterAttr citadel = field.land.Citadel()->state;
        field.conquests.Give(field.Join(citadel.id.owner, ""), citadel.id, 1);
    });
    EXPECT_EQ(after, before) << "the alliance's is what the citadel takes";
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
        // The infantry stands 40 beside the ruin and is put there after the bombardment, so that
        // it is certainly present when the first attempt is made.
        field.Drop(enemy, standin::Weapon::Infantry, {place.x + 40, place.y});
    });
    EXPECT_EQ((AskBattle<StartPacifyReq, RequestRes>({.targetId = city})->ret), standin::FoesAround);
    // The infantry stays where it is and merely stops being hostile. That the order now succeeds
    // shows that the relation counts, not the presence of foreign troops.
    thread.Run([&] { Ann().field.diplomacy.Relate(1, standin::Forces::Enemy, RelationType::Neutrality); });
    CostOf<StartPacifyReq>({.targetId = city});
    EXPECT_TRUE(standin::Has(Look(city), MapObjState::Pacifying));
}

TEST_F(BattleOffersTest, AfterTheFallOfTheCapitalTaxesWaitInTheNextOne)
{
    // Asks for the events once before the capital falls, so that the news that follows is a change
    // to what the client already has.
    CostOf<BubbleEventReq>({});
    MapObjId fallen, capital;
    const auto news = Hear<BubbleEventRes>([&] {
        thread.Run([&] {
            // Noted before the city is given away: afterwards the same field names the new
            // capital, which is what the later read relies on.
            fallen = Ann().side.city;
            Ann().field.conquests.Give(Ann().side, fallen, standin::Forces::Raiders);
            Ann().battle.nextLook = 0; // no second passes by itself
        });
    });
    thread.Run([&] { capital = Ann().side.city; });
    ASSERT_EQ(news->bubleEventList.size(), 2u);
    EXPECT_NE(capital, fallen);
    // The order of the news matters here: the event of the new capital comes first, and the one of
    // the fallen city follows, marked as ended.
    EXPECT_EQ(news->bubleEventList[0]->id, capital);
    EXPECT_EQ(news->bubleEventList[1]->id, fallen);
    EXPECT_EQ(news->bubleEventList[1]->state, BubbleEvent::State_End);

    // Sent as a client would that still knows the fallen city as its capital. The answer has to
    // name the new one, or the client would go on looking in the wrong place.
    const BubbleEvent pause{.type = BubbleEvent::Type_MoveCapital, .id = fallen, .state = BubbleEvent::State_CD};
    const auto over = AskBattle<BubbleEventOprateReq, BubbleEventOprateRes>({.bubble = pause});
    EXPECT_EQ(over->bubble.id, capital) << "where the client believes the capital to be";
}

// One city goes through a chain of situations, each built on the one before: setting off, setting
// on with foes near, foes gone, repair stopped by hand, hit again. The steps can't be reordered or
// left out singly.
TEST_F(BattleOffersTest, BuildingsAreRepairedByThemselvesIfThePlayerWantsIt)
{
    const auto hit = [this] { thread.Run([&] { Ann().field.bases.Hurt(Ann().side.city, 0.3f); }); };
    // Carries out a choice, lets the client look around and then reads from the battlefield
    // whether the city is under repair. The state is read there directly, so the result doesn't
    // depend on what the client was told.
    const auto isRepairedAfter = [this](const std::function<void()>& choice) {
        choice();
        LookAround();
        bool isRepaired = false;
        thread.Run(
            [&] { isRepaired = standin::Has(Ann().field.Find(Ann().side.city)->state, MapObjState::Repairing); });
        return isRepaired;
    };
    EXPECT_FALSE(isRepairedAfter(hit));
    std::vector<MapObjId> foes;
    EXPECT_FALSE(isRepairedAfter([&] {
        // The setting is switched on here and stays on for the rest of the test. The following
        // steps differ in what happens around the city, not in the setting.
        AskBattle<LogicSaveSettingReq, LogicSaveSettingRep>({.saveMap = {{EBattleSettingType::AutoRepair, 1}}});
        thread.Run([&] {
            auto& field = Ann().field;
            for (int i = 0; i < 20; i++) {
                field.Drop(field.Join(standin::Forces::Enemy, ""), standin::Weapon::Truck,
                           field.Find(Ann().side.city)->state.curpos);
                // A new unit stands at the end of the list, so its id has to be taken right after
                // the drop, before the next truck is added.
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
    // Stopping by hand must hold although the setting is still on and the city still damaged. Only
    // the new hit in the next step starts a repair again.
    EXPECT_FALSE(isRepairedAfter([&] {
        AskBattle<CancelProcessReq, CancelProcessRes>({.type = MapObjState::Repairing, .id = Ann().side.city});
    })) << "whoever stops it would pay anew each time";
    EXPECT_TRUE(isRepairedAfter(hit));
    const MapObjId city = Ann().side.city;
    // This is the maximum of the old level, read while the repair is running. After the upgrade
    // has been ordered the current hit points must equal it, which shows that the repair already
    // paid for was completed and not dropped.
    const int32_t hitPoints = Look(city).objAttr.maxHp;
    EXPECT_TRUE((AskBattle<UpgradeBuildingReq, InternalAffairsRequestRes>({.targetId = city})))
        << "it needn't be whole for that";
    EXPECT_EQ(Look(city).objAttr.curHp, hitPoints) << "and nobody has paid in vain for a repair, which is a whole one";
}

TEST_F(BattleOffersTest, WorksHaveTheNameThatTheMapGivesTheirLand)
{
    thread.Run([&] {
        for (const auto& land : Ann().field.land.Territories())
            for (const auto& unit : Ann().field.Units()) {
                // Positions are compared exactly, without a tolerance. Works belong to a territory
                // when they stand on the very point that the territory names.
                const bool isThere = unit.state.curpos == land.place;
                if (isThere && unit.state.objAttr.weaType == standin::Weapon::Works) {
                    EXPECT_EQ(unit.state._name, land.name);
                }
            }
    });
}

// There he builds. The map of the battle shows it as his, too.
TEST_F(BattleOffersTest, LandBelongsToWhoeverHasTakenItsWorks)
{
    thread.Run([&] {
        auto& field = Ann().field;
        for (const auto& territory : field.land.Territories()) {
            // Searched afresh for each territory and not remembered, because the gift in the
            // previous round may have changed the list of units.
            const auto works = std::ranges::find_if(field.Units(), [&](const auto& unit) {
                return unit.state.curpos == territory.place && unit.state.objAttr.weaType == standin::Weapon::Works;
            });
            if (works == field.Units().end()) continue;
            field.conquests.Give(field.Join(works->state.id.owner, ""), works->state.id, 1);
            EXPECT_EQ(field.land.KnownOwners().at(territory.id), 1) << territory.name;
        }
    });
}

// He isn't asked, nor told that anything is lost.
TEST_F(BattleOffersTest, WhoStopsARepairHasPaidNothing)
{
    const MapObjId city = Ann().side.city;
    thread.Run([&] { Ann().field.bases.Hurt(city, 0.3f); });
    const int32_t price = CostOf<StartRepairReq>({.targetId = city})[GT_MONEY];
    EXPECT_GT(price, 0);
    // The price has to come back in full and as the only change: a repair for 120 money must give
    // {GT_MONEY: -120} when it is stopped.
    EXPECT_EQ(
        CostOf([&] { AskBattle<CancelProcessReq, CancelProcessRes>({.type = MapObjState::Repairing, .id = city}); }),
        (Purse::Goods{{GT_MONEY, -price}}));
}

// On a slow line he still sees the repair.
TEST_F(BattleOffersTest, WhoStopsARepairKeepsTheUpgradeThatHasTakenItsPlace)
{
    const MapObjId city = Ann().side.city;
    thread.Run([&] { Ann().field.bases.Hurt(city, 0.3f); });
    CostOf<StartRepairReq>({.targetId = city});
    // The upgrade is ordered while the repair is still running and takes its place. The cancelling
    // request after it names the repair, so it must not touch the work that is there now.
    AskBattle<UpgradeBuildingReq, InternalAffairsRequestRes>({.targetId = city});
    AskBattle<CancelProcessReq, CancelProcessRes>({.type = MapObjState::Repairing, .id = city});
    EXPECT_TRUE(standin::Has(Look(city), MapObjState::Leveluping));
}

TEST_F(BattleOffersTest, WhoeverHasPaidForARepairHasItsPriceBackWhenAnAllyStopsIt)
{
    constexpr int64_t Bo = 2;
    MapObjId shared;
    thread.Run([&] {
        // The two players are put into one alliance before the city is shared, so that the second
        // one is entitled to stop a repair there.
        JoinAlliance();
        world.alliances.Join(Bo, *world.alliances.Of(1));
        Ann().field.conquests.Share(Ann().side, Ann().side.city);
        // Sharing adds the alliance's city at the end of the units. It has an id of its own, and
        // that one has to be used from here on.
        shared = Ann().field.Units().back().state.id;
        Ann().field.bases.Hurt(shared, 0.3f);
    });
    const int32_t price = CostOf<StartRepairReq>({.targetId = shared})[GT_MONEY];
    EXPECT_GT(price, 0);
    // From here the requests come from the other player. The repair was ordered by the first, and
    // its price must still come back in full.
    PlayAs(Bo);
    EXPECT_EQ(
        CostOf([&] { AskBattle<CancelProcessReq, CancelProcessRes>({.type = MapObjState::Repairing, .id = shared}); }),
        (Purse::Goods{{GT_MONEY, -price}}));
}

// Covers both kinds of city in one loop: an own one and one shared with the alliance. In either
// case the price of a repair that is cut short by the fall comes back whole.
TEST_F(BattleOffersTest, ARepairOfWhatFallsMeanwhileCostsNothing)
{
    const std::vector<MapObjId> own = FindAll(standin::Weapon::City);
    // The first city stays the player's own and the last one is shared, so they have to be
    // different cities.
    ASSERT_GT(own.size(), 1u);
    MapObjId shared;
    thread.Run([&] {
        JoinAlliance();
        Ann().field.conquests.Share(Ann().side, own.back());
        shared = Ann().field.Units().back().state.id;
    });
    for (const MapObjId& city : {own.front(), shared}) {
        thread.Run([&] { Ann().field.bases.Hurt(city, 0.3f); });
        const int32_t price = CostOf<StartRepairReq>({.targetId = city})[GT_MONEY];
        EXPECT_GT(price, 0);
        // Passed to CostOf as the action to measure. The price was read before, so just the refund
        // at the fall is counted and the payment isn't.
        const auto fall = [&] {
            thread.Run([&] {
                auto& field = Ann().field;
                field.fights.Bombard(field.Join(standin::Forces::Enemy, ""), field.Find(city)->state.curpos, 1, 1e6);
            });
        };
        EXPECT_EQ(CostOf(fall), (Purse::Goods{{GT_MONEY, -price}}));
    }
}

// A job is paid when it is ordered, although the engineers still have to walk 300 to the place.
// Sending them elsewhere empties their queue and returns what was paid.
TEST_F(BattleOffersTest, EngineersWhoAreSentElsewhereBringTheirPriceBack)
{
    const MapObjId engineers = Find(standin::Weapon::Engineers);
    const Vector2D place = Look(engineers).curpos;
    // Counts the jobs of this one army. It also serves as a question whose answer proves that
    // everything sent before it has been handled.
    const auto queue = [&] {
        return AskBattle<LogicFacilityBuildQueueReq, LogicFacilityBuildQueueRep>({.armyId = {engineers}})
            ->buildQueue.at(engineers)
            ->queueItem.size();
    };
    const auto list = AskBattle<FacilitiesListReq, BuildingListRes>({.type = FacilitiesListReq::Build});
    // A reference into the answer, which therefore has to live as long as the price is compared.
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
    // A refund is counted as negative, while the offer shows a positive price: -80 is turned into
    // 80 before the two are compared.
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
    // The bunkers go to 300, 340, 380, 420 and 460 beside the engineers. The sixth order is then
    // for 500, a place of its own, so what stops it is the number of jobs and not the ground.
    for (size_t job = 0; job < Most; job++) {
        EXPECT_EQ(CostOf<CreateCommonBuildingReq>(order), Shown(bunker)) << job;
        order.pos.x += 40;
    }
    EXPECT_EQ((AskBattle<CreateCommonBuildingReq, RequestRes>(order)->ret), standin::QueueIsFull);
    EXPECT_EQ(CostOf<CreateCommonBuildingReq>(order), Purse::Goods());
    const MapObjId hit = Find(standin::Weapon::Bunker);
    // Repairs share the queue with new bunkers, so a full queue refuses them with the same code.
    EXPECT_EQ((AskBattle<StartRepairReq, RequestRes>({.targetId = hit, .armyId = engineers})->ret),
              standin::QueueIsFull);
}

// The place is taken by an order that hasn't begun yet: the engineers are still 300 away. The
// repeated order must be refused by their queue, since nothing stands there so far.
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

TEST_F(BattleOffersTest, EngineersDoNotBuildOnAnotherBunker)
{
    const MapObjId engineers = Find(standin::Weapon::Engineers);
    const Vector2D place = Look(Find(standin::Weapon::Bunker)).curpos;
    constexpr float Half = standin::Engineers::FacilityHalf;
    // Shifted from the bunker by FacilityHalf on both axes. The two centres differ, so a test for
    // equal positions wouldn't be enough to refuse the order: it takes one for overlapping ground.
    const CreateCommonBuildingReq::Data order{
        .type = standin::Weapon::Bunker, .pos = {place.x - Half, place.y - Half}, .armyId = engineers};
    EXPECT_EQ((AskBattle<CreateCommonBuildingReq, RequestRes>(order)->ret), standin::PlaceIsTaken);
}

TEST_F(BattleOffersTest, AnUpgradeThatEngineersHaveStillToDoIsNotSoldTwice)
{
    const UpgradeFacilityReq::Data order{.armyId = Find(standin::Weapon::Engineers),
                                         .buildId = Find(standin::Weapon::Bunker)};
    EXPECT_NE(CostOf<UpgradeFacilityReq>(order), Purse::Goods());
    // An upgrade that is merely planned already blocks a second one. The code is NotNow, unlike
    // the WaitsAlready for a bunker planned twice in one place.
    EXPECT_EQ((AskBattle<UpgradeFacilityReq, RequestRes>(order)->ret), standin::NotNow);
}

// The client gets one remaining time and works out the rest from the level of the engineers. The
// battlefield must arrive at the same figure for each level that is tried.
TEST_F(BattleOffersTest, EngineersUpgradeAsFastAsThePlayerIsTold)
{
    constexpr float Factor = 0.5f; // of a level, for the client
    const MapObjId engineers = Find(standin::Weapon::Engineers), bunker = Find(standin::Weapon::Bunker);
    const auto told = AskBattle<FacilityRemainTimesReq, FacilityRemainingTimesRes>({.buildId = bunker})->remainTimes;
    for (const int32_t level : {1, 2, 5})
        thread.Run([&] {
            standin::Battlefield& field = Ann().field;
            // Removes the upgrade left by the previous round. Without it the bunker would still be
            // busy and the next level couldn't start from the full time.
            field.works.GiveUp(Ann().side, bunker);
            field.bases.Raise(engineers, level);
            field.engineers.Assign(Ann().side,
                                   {.army = engineers, .type = FacilityWorkType::Upgrade, .facility = bunker}, true);
            const auto queue = field.engineers.QueueOf(Ann().side, engineers).queueItem;
            // Reports the engineers as arrived at their job, which saves their march, and the pass
            // that follows turns the job into work on the bunker.
            field.engineers.Come(Ann().roleId, queue.front()->idx);
            field.engineers.Pass();
            // A failed assertion leaves just this lambda, so the missing work isn't read below but
            // the next level is still tried.
            ASSERT_TRUE(field.Find(bunker)->work);
            // The told time is divided by half the level. If 60 is told, level 1 needs 60 / 0.5 =
            // 120, level 2 needs 60 and level 5 needs 60 / 2.5 = 24.
            EXPECT_FLOAT_EQ(field.Find(bunker)->work->left, static_cast<float>(told) / (Factor * level)) << level;
        });
}

// Others upgrade it, or were quicker at the place.
TEST_F(BattleOffersTest, EngineersWaitForABusyBunkerAndBuildNoneInAnother)
{
    const std::vector<MapObjId> engineers = FindAll(standin::Weapon::Engineers);
    const MapObjId bunker = Find(standin::Weapon::Bunker);
    // A copy of the bunker as it was, needed to compare the level at the end. It has to be damaged
    // at the start, or there would be nothing for the repair to do.
    const EnterAttr hurt = Look(bunker);
    ASSERT_LT(hurt.objAttr.curHp, hurt.objAttr.maxHp);
    const auto pass = [this](int steps) {
        thread.Run([&] {
            while (steps-- > 0)
                Ann().field.Pass(0.2f);
        });
    };
    // Reports the army as arrived for every job in its queue and then lets the engineers act once,
    // so no march has to be waited for.
    const auto arrive = [&](const MapObjId& army) {
        thread.Run([&] {
            for (const auto& job : Ann().field.engineers.QueueOf(Ann().side, army).queueItem)
                Ann().field.engineers.Come(1, job->idx);
            Ann().field.engineers.Pass();
        });
    };
    ASSERT_GT(engineers.size(), 1u);
    CostOf<UpgradeFacilityReq>({.armyId = engineers[1], .buildId = bunker});
    arrive(engineers[1]);
    // The bunker is being upgraded by the other engineers at this moment. The repair is accepted
    // and paid all the same and has to wait for its turn.
    EXPECT_NE(CostOf<StartRepairReq>({.targetId = bunker, .armyId = engineers[0]}), Purse::Goods()) << "it is offered";
    arrive(engineers[0]);
    // A hundred steps of 0.2 make 20 in all, time enough for the upgrade and the repair after it.
    // The level and the hit points checked next show that neither was lost.
    pass(100);
    EXPECT_EQ(Look(bunker).level, hurt.level + 1);
    EXPECT_EQ(Look(bunker).objAttr.curHp, Look(bunker).objAttr.maxHp);

    const Vector2D place{Look(engineers[0]).curpos.x + 300, Look(engineers[0]).curpos.y};
    // Measures the order and its failure together. The payment at the order and the refund at the
    // arrival have to cancel out, which leaves no goods at all.
    const Purse::Goods cost = CostOf([&] {
        CostOf<CreateCommonBuildingReq>({.type = standin::Weapon::Bunker, .pos = place, .armyId = engineers[0]});
        thread.Run([&] {
            // The enemy's bunker is put up between the order and the arrival. It is 20 off on both
            // axes, so the place is spoilt by overlap and not by standing on the same point.
            Ann().field.works.Construct(Ann().field.Join(standin::Forces::Enemy, ""), standin::Weapon::Bunker,
                                        {place.x + 20, place.y + 20}, {});
        });
        arrive(engineers[0]);
    });
    EXPECT_EQ(cost, Purse::Goods());
}

// Follows the points through three stages: a planned bunker, a planned upgrade on top, and an
// upgrade under way without the planned bunker.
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
    // Asked while the bunker is already planned, so the figure includes its points. That is why
    // the list must show exactly this number once the upgrade is ordered, too.
    const int32_t better =
        AskBattle<CommonBuildLevelupInfoReq, CommonBuildLevelUpInfoRes>({.id = bunker})->usedFacilityPoint;
    EXPECT_GT(better, planned);
    CostOf<UpgradeFacilityReq>({.armyId = engineers, .buildId = bunker});
    EXPECT_EQ(list()->usedPoint, better);
    // Takes both jobs from the engineers and starts the upgrade directly. With 10 points at first,
    // 5 for a bunker and 18 foretold, the list must now show 18 - 5 = 13: work under way still
    // counts and a dropped plan doesn't.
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
        // Collects the emblems of an owner's cities from the battlefield at the moment of the
        // call, so it has to be called after the cities have changed hands.
        const auto emblems = [&](int64_t owner) {
            std::vector<int32_t> all;
            for (const standin::Unit& unit : field.Units())
                if (unit.state.id.owner == owner && unit.state.objAttr.weaType == standin::Weapon::City)
                    all.push_back(unit.state.cityLogoIconId);
            return all;
        };
        // Both ids are noted before either city is given away, because each gift changes who owns
        // what.
        const MapObjId hers = Ann().side.city, his = field.land.CitiesOf(enemy).cities.front()->id;
        field.conquests.Give(enemy, his, 1);
        field.conquests.Give(Ann().side, hers, standin::Forces::Enemy);
        // The city taken from the enemy has to carry the emblem 3 although the choice was made
        // before it was taken. The city lost to the enemy has to drop it and show 0.
        EXPECT_THAT(emblems(1), testing::Each(Gear));
        EXPECT_THAT(emblems(standin::Forces::Enemy), testing::Each(0));
    });
}

// Checks the tables against each other in both directions: a kind with a second level must have
// the order, and a kind without one must not.
TEST_F(BattleOffersTest, OnlyWhatHasAnotherLevelHasTheOrderToUpgrade)
{
    constexpr int32_t Upgrade = 52, SecondLevel = 2;
    const auto kinds = content.ReadTable<TCombatArmyType>("tcombatarmytype");
    const auto weapons = content.ReadTable<TCombatWeaponInfo>("tcombat_weapon_info");
    const auto levels = content.ReadTable<TBuildingCost>("tbuilding_cost");
    for (const auto& [type, kind] : kinds.armyTypeMap) {
        // A kind is shared by several weapons, so one of them having costs for level 2 is enough.
        // Get yields nothing for a missing row, which counts as false here.
        const bool hasAnother = std::ranges::any_of(weapons._data, [&](const CombatWeaponInfo& weapon) {
            return weapon.armyType == type && levels.Get({battle, weapon.id, SecondLevel});
        });
        EXPECT_EQ(std::ranges::count(kind.cmdNormal, Upgrade) > 0, hasAnother) << type;
    }
}

TEST_F(BattleOffersTest, TheRuinsOfAnAllianceCanBeRestored)
{
    using standin::Weapon;
    constexpr int32_t Restore = 65;
    // The alliance has to exist before the centre is taken, so that what falls afterwards is the
    // alliance's and not the player's own.
    thread.Run([&] { JoinAlliance(); });
    const MapObjId centre = TakeCentre();
    thread.Run([&] {
        auto& field = Ann().field;
        field.fights.Bombard(field.Join(standin::Forces::Enemy, ""), field.Find(centre)->state.curpos, 1, 1e6);
    });
    ASSERT_TRUE(standin::Has(Look(centre), MapObjState::RUIN));
    CostOf<StartPacifyReq>({.targetId = centre});
    EXPECT_TRUE(standin::Has(Look(centre), MapObjState::Pacifying));

    const auto kinds = content.ReadTable<TCombatArmyType>("tcombatarmytype");
    const auto weapons = content.ReadTable<TCombatWeaponInfo>("tcombat_weapon_info");
    for (const int32_t weapon : {Weapon::City, Weapon::Works, Weapon::AllianceCentre, Weapon::AllianceCity,
                                 Weapon::Wonder, Weapon::Stronghold}) {
        const auto& orders = kinds.armyTypeMap.Get(weapons.Get(weapon)->armyType)->cmdNormal;
        // The order must be there exactly once. A plain test for its presence would let a doubled
        // entry pass.
        EXPECT_EQ(std::ranges::count(orders, Restore), 1) << weapon;
    }
}

// Tries to give up one thing of each kind and compares the outcome with the orders in the table,
// so the menu can neither offer what is refused nor hide what works.
TEST_F(BattleOffersTest, OnlyWhatCanBeGivenUpHasTheOrderForIt)
{
    constexpr int32_t GiveUp = 66;
    const auto kinds = content.ReadTable<TCombatArmyType>("tcombatarmytype");
    const auto weapons = content.ReadTable<TCombatWeaponInfo>("tcombat_weapon_info");
    thread.Run([&] {
        auto& field = Ann().field;
        const auto village = std::ranges::find(field.Units(), int32_t{standin::Weapon::Works},
                                               [](const auto& unit) { return unit.state.objAttr.weaType; });
        // Makes sure that the player holds works at all. Otherwise the list for the first kind
        // could be empty and the assertion in the loop would fail.
        field.conquests.Give(field.Join(village->state.id.owner, ""), village->state.id, 1);
    });
    for (const int32_t weapon : {standin::Weapon::Works, standin::Weapon::Camp, standin::Weapon::City}) {
        const std::vector<MapObjId> own = FindAll(weapon);
        ASSERT_FALSE(own.empty()) << weapon;
        CostOf<AbandonCityAndMiracleToNpcReq>({.id = own.back()});
        const auto& orders = kinds.armyTypeMap.Get(weapons.Get(weapon)->armyType)->cmdNormal;
        // Success is read from the count: 3 before and 2 after means that it was given up and the
        // order must be listed; 3 and 3 means that it was refused and the order must be missing.
        EXPECT_EQ(std::ranges::count(orders, GiveUp) > 0, FindAll(weapon).size() < own.size()) << weapon;
    }
}

TEST_F(BattleOffersTest, GoodsGoFromCityToCity)
{
    const auto offer = AskBattle<PlayerCityListReq, PlayerCityListRes>({.tradeId = Find(standin::Weapon::Works)});
    std::vector<MapObjId> cities;
    for (const auto& city : offer->myCities)
        cities.push_back(city->cityId);
    // Compared with the order of the entries included, and stops the test on a difference, because
    // the first two cities are used by index from here on.
    ASSERT_EQ(cities, FindAll(standin::Weapon::City)) << "what goes to the works comes back to their city";
    EXPECT_EQ(std::ranges::count(cities, offer->cityId), 1);
    const auto stored = [&](const MapObjId& city) {
        int32_t steel = 0;
        // Reads the store of one city on the battlefield. The purse that CostOf watches wouldn't
        // tell in which city the steel lies.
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
    // The freight is asked for before the order, and the sender has to lose exactly that money and
    // the 100 steel.
    EXPECT_EQ(CostOf([&] { AskBattle<TransportLineAddReq, RequestRes>(order); }),
              (Purse::Goods{{GT_MONEY, info->money}, {GT_STEEL, 100}}));
    const auto coming = [&] {
        return AskBattle<TransportListReq, TransportListRes>({.tradeId = cities[1]})->receiveList.size();
    };
    EXPECT_EQ(coming(), 1u);
    Frame(61);
    EXPECT_TRUE(Wait([&] { return coming() == 0; }));
    // At least 100 more, not exactly: the stores also fill by themselves as time passes.
    EXPECT_GE(stored(cities[1]), before + 100);
}

// One transport arrives and a second one comes back because its destination falls. In between the
// records are read and deleted by one player, and the other's copy must stay as it was.
TEST_F(BattleOffersTest, SenderAndReceiverReadWhatBecameOfATransport)
{
    constexpr int64_t Bo = 2;
    // Static, so that the lambda below can use it although it captures nothing but this.
    static constexpr int32_t Transports = 2;
    constexpr int32_t AllianceTransports = 6;
    const auto events = [this] { return AskBattle<EnterWorld, SynRoleLog>({})->logListMap.at(Transports)->logs; };
    const std::vector<MapObjId> cities = FindAll(standin::Weapon::City);
    // The other player has to enter the battle before his side can be looked up among the players,
    // and the first one returns once the alliance is made.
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
    // The log entry is kept for later: its id serves to mark and delete the record, and its
    // template to tell an arrival from a return.
    const auto arrived = Hear<UpdateRoleLog>(PassAMinute);
    EXPECT_EQ(arrived->type, Transports);
    network->SendProtocol<ReadRoleLog>({.id = arrived->log.id});
    ASSERT_EQ(events().size(), 1u);
    EXPECT_TRUE(events()[0]->isRead);
    const auto alliances = AskBattle<GangLogListReq, GangLogListRes>({.type = AllianceTransports});
    EXPECT_EQ(alliances->logs.size(), 1u) << "once for both";

    send(cities[1]);
    const auto destination = [&] {
        return AskBattle<TransportListReq, TransportListRes>({.tradeId = cities[0]})->sendList.at(0)->destName();
    };
    // The name is noted while the city is still the player's own. The list must go on showing it
    // after the city has fallen to the raiders, as that is where the goods were sent.
    const std::string name = destination();
    thread.Run([&] { Ann().field.conquests.Give(Ann().side, cities[1], standin::Forces::Raiders); });
    EXPECT_EQ(destination(), name);
    EXPECT_NE(Hear<UpdateRoleLog>(PassAMinute)->log.template_, arrived->log.template_) << "it came back";
    AskBattle<DelRoleLogReq, DelRoleLogRes>({.ids = {arrived->log.id}});
    // Two records existed, the arrival and the return. With the arrival deleted, the return is
    // left.
    EXPECT_EQ(events().size(), 1u);

    PlayAs(Bo);
    ASSERT_EQ(events().size(), 1u);
    // The receiver still has his record, and unread: marking and deleting by the sender have
    // touched only the sender's own.
    EXPECT_FALSE(events()[0]->isRead);
}

TEST_F(BattleOffersTest, AnAllianceReadsWhatItWasGivenAndWhatItsMembersBuild)
{
    constexpr int32_t Resources = 5, Buildings = 7;
    const auto titles = [this](int32_t kind) {
        std::vector<std::string> all;
        for (const auto& event : AskBattle<GangLogListReq, GangLogListRes>({.type = kind})->logs)
            all.push_back(event->_title);
        return all;
    };
    MapObjId own, shared;
    thread.Run([&] {
        shared = JoinComrade();
        own = Ann().field.land.CitiesOf(Ann().side).cities.front()->id;
        auto& works = Ann().field.works;
        works.Construct(Ann().side, standin::Weapon::Camp, Ann().field.Find(own)->state.curpos, {});
        works.WorkOn(Ann().side, own, MapObjState::Leveluping);
        // One step as long as the building time completes both works together, the new camp and
        // the higher level of the city.
        Ann().field.Pass(standin::Works::BuildingTime);
    });
    // Sends steel both ways, from the own city to the shared one and back, so the alliance's list
    // must get two entries.
    for (const auto& [from, to] : {std::pair(own, shared), std::pair(shared, own)})
        AskBattle<TransportLineAddReq, RequestRes>(
            {.srcCityId = from,
             .destCityId = to,
             .rate = -1,
             .goodsList = {Share(TransportAddItem{.goodsId = GT_STEEL, .num = 100})}});
    PassAMinute();
    EXPECT_TRUE(Wait([&] { return titles(Resources).size() == 2; }));
    // Compared without regard to order, because both works end in the same step.
    EXPECT_THAT(titles(Buildings),
                testing::UnorderedElementsAre("##PUSH_MSG_TITLE_BUILD_COMPLETE", "##PUSH_MSG_TITLE_BUILD_LEVEL_UP"));
}

// It stands in no list any more: nobody could call it off.
TEST_F(BattleOffersTest, TheLineOfALostCityHoldsNoTeam)
{
    const std::vector<MapObjId> cities = FindAll(standin::Weapon::City);
    AskBattle<TransportLineAddReq, RequestRes>(
        {.srcCityId = cities[1],
         .destCityId = cities[0],
         .rate = 1,
         .goodsList = {Share(TransportAddItem{.goodsId = GT_STEEL, .num = 100})}});
    thread.Run([&] { Ann().field.conquests.Give(Ann().side, cities[1], standin::Forces::Raiders); });
    // Waits for the record of the transport that was on its way. Only then is the team home, and
    // the number of lines in use can be expected to be 0.
    Hear<UpdateRoleLog>(PassAMinute);
    EXPECT_EQ((AskBattle<TransportListReq, TransportListRes>({.tradeId = cities[0]})->currTransLines), 0);
}

TEST_F(BattleOffersTest, ALineFromAnAlliancesCityEndsWhenItsPlayerLeaves)
{
    MapObjId shared;
    thread.Run([&] { shared = JoinComrade(); });
    const auto lines = [this] { return AskBattle<TransportListReq, TransportListRes>({})->currTransLines; };
    AskBattle<TransportLineAddReq, RequestRes>(
        {.srcCityId = shared,
         .destCityId = Find(standin::Weapon::City),
         .rate = 1,
         .goodsList = {Share(TransportAddItem{.goodsId = GT_STEEL, .num = 100})}});
    Hear<UpdateRoleLog>(PassAMinute);
    // The first trip is over and recorded, yet the line is still counted. This shows that the
    // later 0 comes from leaving the alliance and not from the end of a trip.
    EXPECT_EQ(lines(), 1);
    AskBattle<BattlefieldQuitGangReq, BattlefieldQuitGangRes>({});
    PassAMinute();
    EXPECT_TRUE(Wait([&] { return lines() == 0; }));
}

TEST_F(BattleOffersTest, WhatSomebodyHasSentWhoHasLeftTheBattleStillArrives)
{
    constexpr int64_t Bo = 2;
    const MapObjId city = Find(standin::Weapon::City);
    const auto coming = [&] {
        return AskBattle<TransportListReq, TransportListRes>({.tradeId = city})->receiveList.size();
    };
    PlayAs(Bo);
    MapObjId his;
    thread.Run([&] {
        standin::Side& side = Ann().battle.players.at(Bo).side;
        side.alliance = JoinAlliance().id;
        world.alliances.Join(Bo, *world.alliances.Of(1));
        his = side.city;
    });
    AskBattle<TransportLineAddReq, RequestRes>(
        {.srcCityId = his,
         .destCityId = city,
         .rate = -1,
         .goodsList = {Share(TransportAddItem{.goodsId = GT_FOOD, .num = 100})}});
    // The sender leaves while the goods are on their way. They are already paid for and have left
    // his city, so the receiver must still see them coming.
    AskBattle<QuitBattlefieldReq, QuitBattlefieldRes>({});
    PlayAs(1);
    EXPECT_EQ(coming(), 1u);
    const auto arrive = [&] {
        PassAMinute();
        EXPECT_TRUE(Wait([&] { return coming() == 0; }));
    };
    // The minute and the waiting are measured as one action. Received goods are negative, so the
    // 100 food appear as -100.
    EXPECT_EQ(CostOf(arrive)[GT_FOOD], -100);
}

TEST_F(BattleOffersTest, ASpecialCityOfTheAllianceBringsItsMembersWhatItsCardSays)
{
    const auto held = [this] {
        return AskBattle<LogicSpecialProductInfoReq, LogicSpecialProductInfoRes>({})->cityMap.size();
    };
    MapObjId citadel;
    thread.Run([&] {
        auto& field = Ann().field;
        citadel = field.land.Citadel()->state.id;
        field.conquests.Give(Ann().side, citadel, 1);
        // Read a second time after the gift, because the citadel's id holds its owner and the old
        // one no longer fits.
        citadel = field.land.Citadel()->state.id;
    });
    ASSERT_EQ(held(), 1);
    thread.Run([&] {
        JoinAlliance();
        Ann().field.conquests.Share(Ann().side, citadel);
    });
    // Still one after the citadel has been shared: the city is now held by way of the alliance and
    // must be neither lost nor counted twice.
    EXPECT_EQ(held(), 1);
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
    // The citadel changes hands after the goods have left and before they arrive. When the record
    // of the trip comes, the list of contributors must be empty.
    thread.Run([&] { Ann().field.conquests.Give(Ann().side, citadel, standin::Forces::Raiders); });
    Hear<UpdateRoleLog>(PassAMinute);
    EXPECT_TRUE((AskBattle<LogicNuclearInfoReq, LogicNuclearInfoRes>({})->rankingBeanList.empty()));
}

TEST_F(BattleOffersTest, WhatTheNuclearWeaponDoesNotNeedGoesBackToItsCity)
{
    MapObjId city = FindAll(standin::Weapon::City)[1], citadel;
    thread.Run([&] {
        auto& field = Ann().field;
        const MapObjId id = field.land.Citadel()->state.id;
        field.conquests.Give(field.Join(id.owner, ""), id, 1);
        citadel = field.land.Citadel()->state.id;
        // Completes the weapon beforehand, so that it needs no more goods and whatever is brought
        // has to go back.
        standin::CompleteWeapon(Ann());
    });
    // The own city comes first and the shared one second. Sharing isn't undone, so the two rounds
    // can't change places, and the variable holds the alliance's city from the second round on.
    for (const bool isAlliances : {false, true}) {
        constexpr int32_t Before = 500;
        thread.Run([&] {
            auto& field = Ann().field;
            if (isAlliances) {
                JoinAlliance();
                field.conquests.Share(Ann().side, city);
                city = field.Units().back().state.id;
            }
            field.land.DepotAt(city)->goods[GT_STEEL] = Before;
        });
        AskBattle<TransportLineAddReq, RequestRes>(
            {.srcCityId = city,
             .destCityId = citadel,
             .rate = -1,
             .transPath = {TransPath::Nuclear},
             .goodsList = {Share(TransportAddItem{.goodsId = GT_STEEL, .num = 400})}});
        const auto load = Hear<UpdateRoleLog>(PassAMinute)->log.paramMap.back();
        EXPECT_EQ(load->_value, "") << "it isn't told as brought there";
        // 500 lie there, 400 leave and 100 remain; at least 500 afterwards means that the load is
        // back. More is allowed, since other goods may have come in meanwhile.
        thread.Run([&] { EXPECT_GE(Ann().field.land.DepotAt(city)->goods[GT_STEEL], Before) << isAlliances; });
    }
}

// Uses the second city on purpose: with the first one it wouldn't show whether goods go to the
// city beside the work or simply to the first in the list.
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
    // The stock is read before the order is placed, since the two variables are initialised in
    // this order.
    const int32_t steel = stored(GT_STEEL), price = CostOf<CreateCommonBuildingReq>(order).at(GT_STEEL);
    MapObjId site;
    thread.Run([&] {
        const auto kind = [](const standin::Unit& unit) { return unit.state.objAttr.weaType; };
        site = std::ranges::find(Ann().field.Units(), SupplyFactory, kind)->state.id; // raiders may have come since
    });
    AskBattle<CancelProcessReq, CancelProcessRes>({.id = site});
    // Half of the price comes back to this city: with 200 in store and a price of 80, 120 are left
    // after the order and 160 after it is called off, which is 200 - 80 / 2.
    EXPECT_EQ(stored(GT_STEEL), steel - price / 2);

    const int32_t oil = stored(GT_OIL);
    AskBattle<TransportLineAddReq, RequestRes>({.srcCityId = city,
                                                .destCityId = FindAll(standin::Weapon::City)[0],
                                                .rate = -1,
                                                .goodsList = {Share(TransportAddItem{.goodsId = GT_OIL, .num = 100})}});
    EXPECT_EQ(stored(GT_OIL), oil - 100);
    const auto line = AskBattle<TransportListReq, TransportListRes>({.tradeId = city})->sendList.at(0)->id;
    CostOf<TransListItemDelReq>({.tradeCenterId = city, .lineId = line});
    // Unlike a building, a transport that is called off returns its whole load: the 100 oil are
    // back in the store they came from.
    EXPECT_EQ(stored(GT_OIL), oil);

    CostOf<CreateCommonBuildingReq>(order);
    const MapObjId factory = Find(SupplyFactory);
    const int32_t food = stored(GT_FOOD);
    AskBattle<ManufactureReq, RequestRes>({.factoryId = factory, .goodsType = {GoodsType::Supply}, .type = GT_FOOD});
    AskBattle<QuickQueueAllReq, QuickQueueAllRes>({.buildId = factory, .qucickFunction = {QuickFunction::Supplies}});
    EXPECT_EQ(stored(GT_FOOD), food + 100);
}

TEST_F(BattleOffersTest, ACitysWindowTellsTheMoneyThatTheOthersTell)
{
    const MapObjId city = Find(standin::Weapon::City);
    const auto details = AskBattle<CLMapObjInfoReq, LCMapObjInfoRes>({.id = city});
    const auto sources = AskBattle<NationalInfoReq, NationalInfoRes>({})->outputBuildingList;
    // The search compares the member given last in each entry with the city's id. The assertion
    // after it has to stay, as the result is dereferenced below.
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
    // Shows that the city isn't protected at first, so the positive time after the shield is
    // raised can only come from that shield.
    EXPECT_EQ(secondsLeft(standin::Forces::Enemy), 0);
    thread.Run([&] { Ann().field.shields.Raise(Ann().field.Join(standin::Forces::Enemy, ""), 600); });
    EXPECT_GT(secondsLeft(standin::Forces::Enemy), 0);
    // The own city must still show 0. A window that told the same time for whichever city is asked
    // about would fail here.
    EXPECT_EQ(secondsLeft(1), 0);
}

TEST_F(BattleOffersTest, TheListOfCitiesThatBringTroopsTellsTheirLevels)
{
    // Raised first, because at level 1 a list that never fills in the level properly could look
    // right by chance.
    CostOf<UpgradeBuildingReq>({.targetId = Find(standin::Weapon::City)});
    const EnterAttr city = Look(Find(standin::Weapon::City));
    ASSERT_GT(city.level, 1);
    const auto listed = AskBattle<TroopsMaxLimitReq, TroopsMaxLimitRep>({})->cityList;
    // The rows are matched by the name of the city, so the city's name must not occur twice in the
    // list.
    const auto row = std::ranges::find(listed, city._name, &TroopsCityInfo::_name);
    ASSERT_NE(row, listed.end());
    EXPECT_EQ((*row)->level, city.level);
}

TEST_F(BattleOffersTest, TheCountrysWindowCountsTheLandThatTheMapShowsAsOwn)
{
    const MapObjId lost = Find(standin::Weapon::Works);
    // Takes away one piece of land first, so that a count kept from the beginning of the battle
    // would differ from the map.
    thread.Run([&] { Ann().field.conquests.Give(Ann().side, lost, standin::Forces::Raiders); });
    constexpr int Player = 2; // who holds it stands in the upper half
    const auto map = AskBattle<SituationDiagramReq, SituationDiagramRes>({})->cities;
    // The upper half holds the owner: 35 is 2 * 16 + 3 and gives 2 after the shift, so it counts;
    // 31 gives 1 and doesn't. The lower four bits are left out of the comparison.
    const auto own = std::ranges::count_if(map, [](const auto& each) { return each.second >> 4 == Player; });
    EXPECT_EQ((AskBattle<NationalInfoReq, NationalInfoRes>({})->areaNum), own);
}

TEST_F(BattleOffersTest, EveryKindOfSpecialCityTellsInItsWindowWhatItIs)
{
    // The id of the row is printed on failure, since the table is checked in one loop and the text
    // itself says nothing when it is empty.
    for (const SpecialCityRules& city : content.ReadTable<TSpecialCityRules>("tspecial_city_rules")._data)
        EXPECT_NE(city._information, "") << city.id;
}
