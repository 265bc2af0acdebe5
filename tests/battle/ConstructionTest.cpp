/*
 * Drives the windows for building, upgrading and engineers' work with made-up server answers, and
 * checks the rows they show and the requests they send. ConstructionTest feeds offers to the two
 * windows that list what can be built, and compares the upgrade texts with the tables.
 * EngineersTest keeps one bunker on the map and gives the windows their data in separate answers,
 * such as the armies and their queues. The usual path is to open a window, let it settle, tell the
 * answers, click, and read the last request. Where the window asks the player first, Agree has to
 * come before that request is read.
 */
#include "client/battle/construction/PanelBuildingUpgradeMain.h"
#include "client/battle/construction/PanelConstructs.h"
#include "client/battle/construction/PanelContinueConstructMain.h"
#include "client/battle/construction/PanelFacilityBuildChooseMain.h"
#include "client/battle/construction/PanelFacilityBuildQueueItem.h"
#include "client/battle/construction/PanelFacilityBuildQueueMain.h"
#include "client/battle/construction/PanelMilitaryFacilityMain.h"
#include "client/battle/objects/FacilityTempItem.h"
#include "client/core/ConfigSets.h"
#include "config/GoodType.h"
#include "config/tables/Lists.h"
#include "config/tables/army.h"
#include "config/tables/battlefield.h"
#include "config/tables/building.h"
#include "config/tables/weapon.h"
#include "engine/Scene.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/build.h"
#include "protocol/messages/ls/facilities.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"

#include <fmt/format.h>

#include <limits>
#include <map>

// What can be built, what it costs, and what stands in the way.
class ConstructionTest : public InBattle {
protected:
    static constexpr int32_t Turret = 2501, Wall = 2502, Bridge = 2503, Mine = 2504;

    // With the defaults nothing is built yet and three are allowed, so an offer isn't full unless
    // a test says so.
    static CreateUnitInfo Offer(int32_t type, ToBuildState state, int32_t built = 0, int32_t most = 3)
    {
        return {.type = type, .state = state, .currnum = built, .maxnum = most};
    }
    // The level is fixed at 2, which is where the "level 2" in the expected texts comes from. A
    // condition counts as unmet unless isMet is given.
    static const Shared<UnLockCondition> Missing(UnLockType type, int32_t id, bool isMet = false)
    {
        return Share(UnLockCondition{.type = type, .id = id, .level = 2, .state = isMet});
    }
    // The stock is the same for each answer: 1000 money, 100 steel and 10 - 4 = 6 free points. The
    // costs in the tests are chosen to land just on or just over these limits. This Tell hides the
    // one of the base class, so the call below has to name InBattle.
    void Tell(const std::vector<CreateUnitInfo>& offers)
    {
        BuildingListRes::Data reply{.money = 1000, .maxPoint = 10, .usedPoint = 4, .ress = {{GT_STEEL, 100}}};
        for (const CreateUnitInfo& offer : offers)
            reply.createUnitInfoList.push_back(Share(offer));
        InBattle::Tell(reply);
    }
    // Reads the types from the row objects below the list, in the order they stand there. The two
    // kinds of row give their offer through different methods, and if constexpr keeps the branch
    // that doesn't fit from being compiled.
    template <class Item>
    static std::vector<int32_t> Shown(const Ref<ui::List>& list)
    {
        std::vector<int32_t> types;
        for (const Ref<Item>& item : list->Owner().GetAllBelow<Item>())
            if constexpr (std::is_same_v<Item, PanelConstructsItem>)
                types.push_back(item->Data().type);
            else
                types.push_back(item->unitInfo().type);
        return types;
    }
};

TEST_F(ConstructionTest, FacilitiesTellWhatStandsInTheirWay)
{
    // The list runs backwards on purpose, so that its order can't be mistaken for that of the ids
    // or of the answer. A type that isn't in it, like 9999 further down, gets no row.
    Content::SetRows<TBattlefield>({{.id = 1, ._facilityesCreateList = "2504;2503;2502;2501"}});
    Content::SetRows<TInitGConfig>({{.battlefieldId = 1, ._facilityPointArmyTypeMax = "1_20;3_5"}});
    Content::SetRows<TFacilitiesClassifiedLabels>(
        {{.id = 1, ._buildingId = "2501;2503;2504"}, {.id = 3, ._buildingId = "2502"}});
    const auto window = UIManager::Instance()->AddPopupPanel<PanelMilitaryFacilityMain>();
    std::vector<int32_t> answers;
    window->SetData(Id(Me, 1), [&](int32_t weapon) { answers.push_back(weapon); });
    Settle();
    EXPECT_EQ(server.Last<FacilitiesListReq>()->armyId, Id(Me, 1));

    using Obstacle = PanelMilitaryFacilityItem::UnBuildType;
    // A case changes one plain turret and names the first obstacle the row should report. 900 +
    // 100 money is just the 1000 in stock and passes, while 900 + 100.2 doesn't, so the extra cost
    // counts and isn't rounded away. Several obstacles at once show the precedence: too little
    // money is told before too few points, and an unmet condition before too little money.
    const struct {
        std::function<void(CreateUnitInfo&)> change;
        Obstacle obstacle;
    } cases[] = {
        {[](auto& it) { it.money = 900, it.extMoney = 100; }, Obstacle::Default},
        {[](auto& it) { it.money = 900, it.extMoney = 100.2f; }, Obstacle::Res},
        {[](auto& it) {
             // The extra share counts for goods as well: 90 + 20 = 110 steel, against 100 in
             // stock.
             it.ress = {{GT_STEEL, 90}}, it.extRess = {{GT_STEEL, 20.f}};
         },
         Obstacle::Res},
        {[](auto& it) { it.costFacilityPoint = 6, it.costKind = 14; }, Obstacle::Default},
        {[](auto& it) { it.costFacilityPoint = 6, it.costKind = 15; }, Obstacle::Point},
        {[](auto& it) { it.costFacilityPoint = 7; }, Obstacle::Point}, // of all kinds
        {[](auto& it) { it.costFacilityPoint = 7, it.money = 2000; }, Obstacle::Res},
        {[](auto& it) { it.state = {ToBuildState::cannot}, it.currnum = 3; }, Obstacle::Full},
        {[](auto& it) { it.state = {ToBuildState::locked}, it.money = 2000; }, Obstacle::Condition},
    };
    for (const auto& [change, obstacle] : cases) {
        // Built anew for each case, so that no change leaks into the next one.
        CreateUnitInfo turret = Offer(Turret, {ToBuildState::can});
        change(turret);
        Tell({turret});
        EXPECT_EQ(window->GItemList->Owner().GetBelow<PanelMilitaryFacilityItem>()->unBuildType(), obstacle)
            << &change - &cases[0].change;
    }

    // One condition is unmet and the other met, so that the picture has a locked row with both.
    CreateUnitInfo locked = Offer(Mine, {ToBuildState::locked});
    locked.conditions = {Missing({UnLockType::build}, 2001), Missing({UnLockType::build}, 2005, true)};
    CreateUnitInfo dear = Offer(Bridge, {ToBuildState::cannot});
    dear.ress = {{GT_STEEL, 1234567}, {GT_OIL, 5}};
    // The wall is sent after the turret but has to stand before it: both can be built, and between
    // equals the battlefield's list decides, where 2502 comes before 2501. The bridge, which can't
    // be built now, follows them, and the locked mine is last.
    Tell({Offer(Turret, {ToBuildState::can}), locked, dear, Offer(9999, {ToBuildState::can}),
          Offer(Wall, {ToBuildState::can})});
    EXPECT_EQ(Shown<PanelMilitaryFacilityItem>(window->GItemList), (std::vector{Wall, Turret, Bridge, Mine}));
    Picture("hud_facilities.png");
    // No row has been tapped, so the commit takes the first one, the wall. The callback must run
    // just once, and the window closes itself.
    Click(window, "OnCommitClick");
    EXPECT_EQ(answers, std::vector{Wall});
    EXPECT_FALSE(IsOpen<PanelMilitaryFacilityMain>());
}

TEST_F(ConstructionTest, BuildingsStandInTheOrderOfTheirState)
{
    const auto window = UIManager::Instance()->AddPopupPanel<PanelConstructs>();
    std::vector<int32_t> answers;
    window->Init(Id(Me, 1), [&](int32_t weapon) { answers.push_back(weapon); });
    Settle();
    // This offer is bent in several ways at once. The consume list must still come out as "500
    // 100": the extra 70 isn't added, and the money that stands again among the goods isn't told a
    // second time.
    CreateUnitInfo camp = Offer(2001, {ToBuildState::can}, 1);
    camp.money = 500;
    camp.extMoney = 70; // not for buildings
    // An endless time has to get through the window without upsetting it.
    camp.time = std::numeric_limits<float>::infinity();
    camp.ress = {{GT_MONEY, 500}, {GT_STEEL, 100}}; // money may stand twice
    CreateUnitInfo locked = Offer(2002, {ToBuildState::locked}, 0, 1);
    locked.conditions = {Missing({UnLockType::build}, 2001), Missing({UnLockType::build}, 2005)};
    // The offers are sent out of order. What can be built comes first (2001, 2006), then what
    // can't be built now (2004, 2003), then the locked 2002. 2005 is last although its state is
    // "can", since 5 of 5 are built. Among those that can't be built now, 2004 with 2 of 2 stands
    // before 2003 with 0 of 3, though it was sent later.
    Tell({camp, locked, Offer(2003, {ToBuildState::cannot}, 0, 3), Offer(2004, {ToBuildState::cannot}, 2, 2),
          Offer(2005, {ToBuildState::can}, 5, 5), Offer(2006, {ToBuildState::can}, 0, 2)});
    EXPECT_EQ(Shown<PanelConstructsItem>(window->ConstructsList), (std::vector{2001, 2006, 2004, 2003, 2002, 2005}));
    // Row 4 is the locked 2002. Both unmet conditions are told in one sentence, followed by the
    // number built and allowed.
    EXPECT_EQ(Texts(window->ConstructsList)[4], "Works  Needs Camp level 2, City level 2  0/1");
    EXPECT_EQ(Text(window->ConsumeList), "500  100");
    Picture("hud_constructs.png");
    // Going back answers too, with -1 in place of a weapon, so the caller hears of it when nothing
    // was chosen.
    window->OnReturnClick(*std::make_unique<ui::Event>());
    Settle();
    EXPECT_EQ(answers, std::vector{-1});

    const auto missing = [](std::vector<Shared<UnLockCondition>> conditions) {
        return PanelConstructsItem::GetConditionDesc(conditions);
    };
    // The three checks below hold the rules for the text: the same condition given twice is told
    // once, an unmet rank hides an unmet building, and a condition that is met tells nothing.
    const auto rank = Missing({UnLockType::roleRank}, 0), build = Missing({UnLockType::build}, 2001);
    EXPECT_EQ(missing({build, build}), missing({build}));
    EXPECT_EQ(missing({rank, build}), missing({rank}));
    EXPECT_EQ(missing({Missing({UnLockType::build}, 2001, true)}), "");
}

// What the window tells is written by hand, beside the tables that say how strong a building is.
TEST_F(ConstructionTest, AnUpgradeBringsWhatItsWindowTells)
{
    // The second name begins with the first, so a search for the plain name finds both forms. Both
    // are compared with the same number.
    const std::string Leadership = "Leadership to hold it", OfUsualCities = Leadership + " (except the citadel)";
    int told = 0;
    for (const BuildingCost& now : Config<TBuildingCost>()._data) {
        if (now.levelUpResult().empty()) continue;
        // Gathers what the tables say for one level, under the names the texts use. The cost row
        // is used without a check, so a row that has an upgrade text needs a row for the next
        // level too. The other two tables may have no row for a building, which then counts as 0.
        const auto at = [&](int32_t level) {
            const BuildingCost& cost = *Config<TBuildingCost>().Get({now.battlefieldId, now.buildingId, level});
            const auto* troops = Config<TArmyBuildingProduct>().Get({now.battlefieldId, now.buildingId, level});
            const auto* centre = Config<TCityProductRate>().Get({now.battlefieldId, now.buildingId, level});
            return std::map<std::string, float>{
                {"Hit points", 100 * cost.hpFactor},
                {"Sight", cost.viewRadius},
                {"Range", cost.attackRange},
                {"Defence", cost.defenceVal},
                {"Places in the queue", static_cast<float>(troops ? troops->buildQueue : 0)},
                {Leadership, static_cast<float>(centre ? centre->costLeaderShip : 0)},
                {OfUsualCities, static_cast<float>(centre ? centre->costLeaderShip : 0)}};
        };
        // Checked in both directions: a change of leadership must be told, and none may be told
        // where the number stays the same.
        const bool takesMore = at(now.level)[Leadership] != at(now.level + 1)[Leadership];
        EXPECT_EQ(now.levelUpResult().find(Leadership) != std::string::npos, takesMore) << now.buildingId;
        // The entries are parted by '#' and read name|now|next. A sight of 30 that grows to 40,
        // for example, must be written "Sight|30|40". A name that isn't in the map yields 0 for
        // both levels, so a misspelt one fails unless its text says 0 as well.
        for (const std::string& entry : config::Split(now.levelUpResult(), '#')) {
            const std::string name = entry.substr(0, entry.find('|'));
            EXPECT_EQ(entry, fmt::format("{}|{}|{}", name, at(now.level)[name], at(now.level + 1)[name]))
                << now.buildingId << " of level " << now.level;
            told++;
        }
    }
    // Without this the test would pass on tables that hold no upgrade texts.
    EXPECT_GT(told, 0);
}

// --- Engineers

// Facilities are the work of engineers, who have a queue.
class EngineersTest : public InBattle {
protected:
    enum Weapon { Engineers = 1006, Tank = 1003, Bunker = 2501 };

    EngineersTest()
    {
        // The bunker stands 30 north of the meadow's middle and Army uses the same z, so "away" is
        // the exact distance between the two.
        bunker = Unit(Id(Me, 20), {Meadow.x, Meadow.z + 30}, Bunker);
        bunker._name = "Bunker";
        Enter({bunker});
    }

    // The name is "E" and the instance number. The tests recognize rows by it, so the numbers
    // should keep to one digit.
    static Shared<GroupArmy> Army(int32_t instance, float away, int32_t workState = 0, int32_t weapon = Engineers)
    {
        return Share(GroupArmy{.id = Id(Me, instance),
                               .weapType = weapon,
                               ._name = "E" + std::to_string(instance),
                               .level = 2,
                               .pos = {Meadow.x + away, Meadow.z + 30},
                               .workState = workState});
    }
    // What they do: kind of work, at a facility.
    using Works = std::vector<std::pair<int32_t, MapObjId>>;
    // A work's idx is its place in the queue, counted from 0, because the size is read before the
    // work is added.
    static Shared<FacilityBuildQueue> Queue(const Works& works)
    {
        FacilityBuildQueue queue;
        for (const auto& [type, facility] : works)
            queue.queueItem.push_back(Share(FacilityBuildQueueInfo{
                .idx = static_cast<int32_t>(queue.queueItem.size()), .type = type, .facilityId = facility}));
        return Share(queue);
    }
    // Opens a window for the bunker. It must be on the map under its present id, since Find is
    // used without a check, and Settle lets the window send its own requests before the answers
    // are told.
    template <class Window, class Type>
    Ref<Window> Choose(Type type)
    {
        const auto window = UIManager::Instance()->AddPopupPanel<Window>();
        window->SetData(PickInfo::Of(*Find(bunker.id)), type);
        Settle();
        return window;
    }
    void TellArmies(std::vector<Shared<GroupArmy>> armies)
    {
        Tell(ArmyListGroupArmyListRes::Data{.id = -1, .armies = std::move(armies)});
    }

    EnterAttr bunker;
};

TEST_F(EngineersTest, TheBestForTheWorkComeFirst)
{
    const MapObjId other = Id(Me, 30);
    // Five works make E1 the last choice although it is among the nearest.
    const Works full(5, {FacilityWorkType::Create, MapObjId()});
    LogicFacilityBuildQueueRep::Data queues{.taskId = 3};
    queues.buildQueue[Id(Me, 1)] = Queue(full);
    queues.buildQueue[Id(Me, 2)] = Queue({});
    queues.buildQueue[Id(Me, 3)] = Queue({{FacilityWorkType::Repair, other}, {FacilityWorkType::Upgrade, bunker.id}});
    queues.buildQueue[Id(Me, 4)] = Queue({{FacilityWorkType::Repair, bunker.id}}); // not what is asked for
    queues.buildQueue[Id(Me, 5)] = Queue({});
    const auto window = Choose<PanelFacilityBuildChooseMain>(FacilityBuildChooseType::e_upgrade);
    EXPECT_EQ(server.Last<FacilityRemainTimesReq>()->buildId, bunker.id);
    Tell(FacilityRemainingTimesRes::Data{.remainTimes = 600});
    // Distance alone doesn't decide. E3 is 900 away but comes first, as it already has an upgrade
    // of this bunker in its queue. E5, on its way to create something, comes before the nearer E2,
    // and both have empty queues. E4 has one work waiting and follows them, and E1 with five is
    // last. E6 has no queue in the answer and E7 is a tank, so neither gets a row.
    TellArmies({Army(1, 100), Army(2, 300), Army(3, 900), Army(4, 200), Army(5, 500, FacilityWorkState::ToCreate),
                Army(6, 100), Army(7, 10, 0, Tank)});
    EXPECT_EQ(window->GItemList->CountChildren(), 0) << "not before the queues are known";
    // Task 1 is not what this window has asked for. The answer holds the same queues, so only the
    // task can keep it out of the list.
    auto others = queues;
    others.taskId = 1;
    Tell(others);
    EXPECT_EQ(window->GItemList->CountChildren(), 0);
    Tell(queues);
    Lines order;
    // Takes the two characters from the first capital E on, such as "E3". A row without an E would
    // make substr throw.
    for (const std::string& line : Texts(window->GItemList))
        order.push_back(line.substr(line.find('E'), 2));
    EXPECT_EQ(order, (Lines{"E3", "E5", "E2", "E4", "E1"}));
    Picture("engineers_queued.png");
    // Row 1 is E5, which the order at the end must name. The 600 seconds told above read as 10M.
    ClickItem(window->GItemList, 1);
    EXPECT_NE(Text(window->GTimeTipsText).find("10M"), std::string::npos) << Text(window->GTimeTipsText);
    Picture("engineers.png");

    // The price is told before the order goes out, to the engineers that were chosen.
    Click(window->GIsTopBtn);
    Click(window, "OnOperateClick");
    Settle();
    const auto upgrade = Opened<PanelBuildingUpgradeMain>();
    ASSERT_TRUE(upgrade);
    // 11 points of 10 are too many. The second answer has exactly 10 of 10, and the button works
    // again.
    CommonBuildLevelUpInfoRes::Data info{
        .id = bunker.id, .level = 1, .maxFacilityPoint = 10, .usedFacilityPoint = 11, .kindFacilityPoint = 3};
    Tell(info);
    EXPECT_FALSE(upgrade->UpgradeBtn->IsEnabled()) << "too many points";
    info.usedFacilityPoint = 10;
    Tell(info);
    Picture("upgrade_facility.png");
    Click(upgrade, "OnUpgradeClick");
    const auto order5 = server.Last<UpgradeFacilityReq>();
    ASSERT_TRUE(order5);
    EXPECT_EQ(order5->armyId, Id(Me, 5));
    EXPECT_EQ(order5->buildId, bunker.id);
    // Comes from the click on the top button before the order, which has to last through the
    // second window.
    EXPECT_EQ(order5->priority, 1);
    // Once the order is out, the selection goes over to the engineers who received it.
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 5));
}

// A repair of this bunker is second in the queue: it can come first, or be forgotten.
TEST_F(EngineersTest, WhatIsInAQueueCanBeMovedOrForgotten)
{
    LogicFacilityBuildQueueRep::Data queues{.taskId = 3};
    queues.buildQueue[Id(Me, 1)] =
        Queue({{FacilityWorkType::Repair, Id(Me, 30)}, {FacilityWorkType::Repair, bunker.id}});
    // Both actions close the window, so it is opened and fed anew for each.
    const auto open = [&] {
        const auto window = Choose<PanelFacilityBuildChooseMain>(FacilityBuildChooseType::e_repair);
        TellArmies({Army(1, 100)});
        Tell(queues);
        return window;
    };
    // The bunker's repair has idx 1, behind the work at the other facility, and it is this idx
    // that must be sent. Moving it up needs no Agree, while forgetting it does.
    Click(open(), "OnTopPriorityClick");
    EXPECT_EQ(server.Last<LogicFacilityBuildQueueChangeIndexReq>()->idx, 1);
    EXPECT_FALSE(IsOpen<PanelFacilityBuildChooseMain>());
    Click(open(), "OnCancelClick");
    Agree();
    EXPECT_EQ(server.Last<LogicFacilityBuildQueueDeleteReq>()->idx, 1);
    EXPECT_FALSE(IsOpen<PanelFacilityBuildChooseMain>());
}

// Only those who have planned it build a planned facility, whatever others have under the same key.
TEST_F(EngineersTest, APlanBelongsToItsEngineers)
{
    const auto plan = Object::Make("plan")->Add<FacilityTempItem>();
    plan->_armyId = Id(Me, 2);
    const auto window = UIManager::Instance()->AddPopupPanel<PanelFacilityBuildChooseMain>();
    window->SetData({._weaponType = Bunker, ._armyType = 501, ._plan = plan}, FacilityBuildChooseType::e_construct);
    Settle();
    LogicFacilityBuildQueueRep::Data queues{.taskId = 3};
    // Both armies have a work with the same default id, so the id can't tell them apart. The
    // plan's own army id leaves just E2 in the list.
    for (const int32_t army : {1, 2})
        queues.buildQueue[Id(Me, army)] = Queue({{FacilityWorkType::Create, MapObjId()}});
    TellArmies({Army(1, 100), Army(2, 300)});
    Tell(queues);
    ASSERT_EQ(window->GItemList->CountChildren(), 1);
    EXPECT_EQ(Texts(window->GItemList).front().find("E1"), std::string::npos);
}

TEST_F(EngineersTest, APlainChoiceSendsTheNearest)
{
    const auto window =
        Choose<PanelContinueConstructMain>(PanelContinueConstructMain::CommondType::e_continueConstruct);
    // The nearer army is sent second. No row is tapped, so the order must go to E2 because it is
    // only 100 away and not because of its place in the answer.
    TellArmies({Army(1, 300), Army(2, 100)});
    Tell(FacilityRemainingTimesRes::Data{.remainTimes = 90});
    EXPECT_NE(Text(window->GTipsText).find("1M30S"), std::string::npos) << Text(window->GTipsText);
    Picture("engineers_plain.png");
    Click(window, "OnOperateClick");
    EXPECT_EQ(server.Last<CreateCommonBuildingReq>()->armyId, Id(Me, 2));
    EXPECT_EQ(server.Last<CreateCommonBuildingReq>()->facilityId, bunker.id);
}

// Nobody answers for it any more, and the next answer would count for it.
TEST_F(EngineersTest, WhatIsLostTakesNoTimeFromTheNext)
{
    using enum PanelContinueConstructMain::CommondType;
    // The two bunkers get different times, so a mix-up shows: 60 seconds would read 1M0S, and 90
    // seconds read 1M30S.
    server.Answer<FacilityRemainTimesReq>(FacilityRemainingTimesRes::Data{.remainTimes = 60});
    Choose<PanelContinueConstructMain>(e_upgrade);
    TellArmies({Army(1, 100)});
    // The bunker vanishes while its window is open. From here on the server is silent, so what the
    // window still asks about the lost bunker stays without an answer until time has passed.
    Tell(DelFacility::Data{.id = bunker.id});
    server.Ignore<FacilityRemainTimesReq>();
    Pass(11);
    UIManager::Instance()->RemovePopupPanel();
    server.Answer<FacilityRemainTimesReq>(FacilityRemainingTimesRes::Data{.remainTimes = 90});
    // A new id makes this another bunker. It has to be set before Choose, which looks the bunker
    // up by it.
    bunker.id = Id(Me, 21);
    Enter({bunker});
    const auto window = Choose<PanelContinueConstructMain>(e_upgrade);
    TellArmies({Army(1, 100)});
    EXPECT_NE(Text(window->GTipsText).find("1M30S"), std::string::npos) << Text(window->GTipsText);
}

TEST_F(EngineersTest, AQueueIsPutInOrder)
{
    const MapObjId army = Id(Me, 9);
    const auto window = UIManager::Instance()->AddPopupPanel<PanelFacilityBuildQueueMain>();
    window->SetData(army);
    Settle();
    // Tells the queue as it is after the first "begun" works have left it. Queue numbers the works
    // before they are taken out, so the rest keep their idx: with begun = 1, the first one left
    // still has idx 1. begun must not exceed the number of works.
    const auto tell = [&](const Works& works, int begun = 0) {
        LogicFacilityBuildQueueRep::Data reply{.taskId = 2};
        reply.buildQueue[army] = Queue(works);
        auto& waiting = reply.buildQueue[army]->queueItem;
        waiting.erase(waiting.begin(), waiting.begin() + begun);
        for (auto& work : waiting)
            work->targetInfo = {._name = "Work " + std::to_string(work->type),
                                .level = 2,
                                .currHp = 50,
                                .maxHp = 100,
                                .weapType = Bunker};
        Tell(reply);
    };
    const Works works{
        {FacilityWorkType::Create, {}}, {FacilityWorkType::Repair, bunker.id}, {FacilityWorkType::Upgrade, bunker.id}};
    tell(works);
    Tell(LogicFacilityBuildQueueRep::Data{.taskId = 3}); // about others
    // The row's number counts from 1 while idx counts from 0. A work of creation is told without a
    // level.
    EXPECT_EQ(Texts(window->GItemList), (Lines{"1  Work 1", "2  Work 3  Lv.2", "3  Work 5  Lv.2"}));
    Picture("engineers_queue.png");

    // The list changes while the player is asked: what he has tapped is meant.
    const auto row = window->GItemList->Owner().GetAllBelow<SkeinPanel>().at(1);
    Click(row, "OnChangeToTopClick");
    tell(works, 1);
    Agree();
    EXPECT_EQ(server.Last<LogicFacilityBuildQueueChangeIndexReq>()->idx, 1);
    EXPECT_EQ(server.Last<LogicFacilityBuildQueueChangeIndexReq>()->targetIndex, 0);

    Click(window->GItemList->Owner().GetBelow<PanelFacilityBuildQueueItem>(), "OnDelClick"); // the next, at once
    Agree();
    EXPECT_EQ(server.Last<LogicFacilityBuildQueueDeleteReq>()->idx, 1);

    // The answer is laid ready before the click, because the list is checked for being empty right
    // after the player agrees.
    server.Answer<LogicFacilityBuildQueueClearReq>(LogicFacilityBuildQueueClearRep::Data{});
    Click(window, "OnClearQueueClick");
    Agree();
    EXPECT_EQ(window->GItemList->CountChildren(), 0);
    Picture("engineers_idle.png");
}
