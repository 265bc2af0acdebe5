/*
 * Plays the server to the windows where engineers are chosen for work at a facility and where
 * their queues are put in order. The fixture puts a bunker on the map; a test then opens a window,
 * tells it of armies, queues or remaining times, and checks its rows or the requests it sends. The
 * window has to be open first, because it is filled by the messages that follow. The taskId of a
 * queue reply says whom it is for: the choosing window goes by 3, the queue window by 2.
 */
#include "client/battle/construction/PanelBuildingUpgradeMain.h"
#include "client/battle/construction/PanelContinueConstructMain.h"
#include "client/battle/construction/PanelFacilityBuildChooseMain.h"
#include "client/battle/construction/PanelFacilityBuildQueueMain.h"
#include "client/battle/objects/FacilityTempItem.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "config/tables/building.h"
#include "engine/Scene.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/facilities.h"
#include "tests/battle/HudTest.h"

// Facilities are the work of engineers, who have a queue.
class EngineersTest : public HudTest {
protected:
    enum Weapon { Engineers = 1006, Tank = 1003, Bunker = 2501 };

    EngineersTest()
    {
        bunker = Unit(Id(Me, 20), {Meadow.x, Meadow.z + 30}, Bunker);
        bunker._name = "Bunker";
        Enter({bunker});
    }

    // Stands on the same z as the bunker, so away is its distance from it. The name, E and the
    // instance number, is what the tests look for in a row.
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
    // The idx counts from 0 in the order given, as the size is read before push_back adds the
    // entry: the second work gets 1. The move and delete requests are checked against these
    // numbers.
    static Shared<FacilityBuildQueue> Queue(const Works& works)
    {
        FacilityBuildQueue queue;
        for (const auto& [type, facility] : works)
            queue.queueItem.push_back(Share(FacilityBuildQueueInfo{
                .idx = static_cast<int32_t>(queue.queueItem.size()), .type = type, .facilityId = facility}));
        return Share(queue);
    }
    // The bunker must already be on the map, since what Find returns is dereferenced; the
    // constructor has entered it.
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
    // Needs the dialog to be open, so it follows a click that asks the player first.
    void Agree()
    {
        Click(Scene::Get<PanelConsumeDialog>(), "ConfirmBtn");
        Settle();
    }

    EnterAttr bunker;
};

TEST_F(EngineersTest, TheBestForTheWorkComeFirst)
{
    const MapObjId other = Id(Me, 30);
    // Five works fill a queue, which puts E1 last although it is among the nearest.
    const Works full(5, {FacilityWorkType::Create, MapObjId()});
    LogicFacilityBuildQueueRep::Data queues{.taskId = 3};
    queues.buildQueue[Id(Me, 1)] = Queue(full);
    queues.buildQueue[Id(Me, 2)] = Queue({});
    // The upgrade asked for is already in this queue, which lifts E3 to the front from 900 away.
    queues.buildQueue[Id(Me, 3)] = Queue({{FacilityWorkType::Repair, other}, {FacilityWorkType::Upgrade, bunker.id}});
    queues.buildQueue[Id(Me, 4)] = Queue({{FacilityWorkType::Repair, bunker.id}}); // not what is asked for
    queues.buildQueue[Id(Me, 5)] = Queue({});
    const auto window = Choose<PanelFacilityBuildChooseMain>(FacilityBuildChooseType::e_upgrade);
    EXPECT_EQ(server.Last<FacilityRemainTimesReq>()->buildId, bunker.id);
    Tell(FacilityRemainingTimesRes::Data{.remainTimes = 600});
    // Seven armies are told but five get a row: E6 has no queue in the reply, and E7 is a tank,
    // however near.
    TellArmies({Army(1, 100), Army(2, 300), Army(3, 900), Army(4, 200), Army(5, 500, FacilityWorkState::ToCreate),
                Army(6, 100), Army(7, 10, 0, Tank)});
    EXPECT_EQ(window->GItemList->CountChildren(), 0) << "not before the queues are known";
    auto others = queues;
    // The same queues under another taskId are the answer to some other question and must leave
    // the list empty.
    others.taskId = 1;
    Tell(others);
    EXPECT_EQ(window->GItemList->CountChildren(), 0);
    Tell(queues);
    Lines order;
    // Cuts each row down to the E and one digit, so instances here have to stay below 10.
    for (const std::string& line : Texts(window->GItemList))
        order.push_back(line.substr(line.find('E'), 2));
    // E3 has the work already. E5 and E2 have empty queues, and E5 goes first in spite of 500
    // against 300 because of its work state. E4 is nearer at 200 but has a work waiting, and E1 is
    // full.
    EXPECT_EQ(order, (Lines{"E3", "E5", "E2", "E4", "E1"}));
    Picture("engineers_queued.png");
    // Row 1 is E5, and the 600 seconds told above show as 10M.
    ClickItem(window->GItemList, 1);
    EXPECT_NE(Text(window->GTimeTipsText).find("10M"), std::string::npos) << Text(window->GTimeTipsText);
    Picture("engineers.png");

    // The price is told before the order goes out, to the engineers that were chosen.
    Click(window->GIsTopBtn);
    Click(window, "OnOperateClick");
    Settle();
    const auto upgrade = Opened<PanelBuildingUpgradeMain>();
    ASSERT_TRUE(upgrade);
    CommonBuildLevelUpInfoRes::Data info{
        .id = bunker.id, .level = 1, .maxFacilityPoint = 10, .usedFacilityPoint = 11, .kindFacilityPoint = 3};
    Tell(info);
    EXPECT_FALSE(upgrade->UpgradeBtn->IsEnabled()) << "too many points";
    // Using exactly the maximum, 10 of 10, is still allowed; 11 was not.
    info.usedFacilityPoint = 10;
    Tell(info);
    Picture("upgrade_facility.png");
    Click(upgrade, "OnUpgradeClick");
    const auto order5 = server.Last<UpgradeFacilityReq>();
    ASSERT_TRUE(order5);
    EXPECT_EQ(order5->armyId, Id(Me, 5));
    EXPECT_EQ(order5->buildId, bunker.id);
    EXPECT_EQ(order5->priority, 1);
    // Sending the order also selects the engineers who got it.
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 5));
}

// A repair of this bunker is second in the queue: it can come first, or be forgotten.
TEST_F(EngineersTest, WhatIsInAQueueCanBeMovedOrForgotten)
{
    LogicFacilityBuildQueueRep::Data queues{.taskId = 3};
    queues.buildQueue[Id(Me, 1)] =
        Queue({{FacilityWorkType::Repair, Id(Me, 30)}, {FacilityWorkType::Repair, bunker.id}});
    // Each order closes the window, so it is opened and told everything again for the next one.
    // The queues told are the same both times, hence idx 1 in both requests.
    const auto open = [&] {
        const auto window = Choose<PanelFacilityBuildChooseMain>(FacilityBuildChooseType::e_repair);
        TellArmies({Army(1, 100)});
        Tell(queues);
        return window;
    };
    Click(open(), "OnTopPriorityClick");
    EXPECT_EQ(server.Last<LogicFacilityBuildQueueChangeIndexReq>()->idx, 1);
    EXPECT_FALSE(IsOpen<PanelFacilityBuildChooseMain>());
    // Forgetting a work asks the player first, while moving it to the top goes out at once.
    Click(open(), "OnCancelClick");
    Agree();
    EXPECT_EQ(server.Last<LogicFacilityBuildQueueDeleteReq>()->idx, 1);
    EXPECT_FALSE(IsOpen<PanelFacilityBuildChooseMain>());
}

// Only those who have planned it build a planned facility, whatever others have under the same key.
TEST_F(EngineersTest, APlanBelongsToItsEngineers)
{
    const auto plan = Object::Make("plan")->Add<FacilityTempItem>();
    // Ties the plan to E2. E1 is nearer and has a creation with the same empty facility id, so
    // neither distance nor id could tell the two apart.
    plan->_armyId = Id(Me, 2);
    const auto window = UIManager::Instance()->AddPopupPanel<PanelFacilityBuildChooseMain>();
    window->SetData({._weaponType = Bunker, ._armyType = 501, ._plan = plan}, FacilityBuildChooseType::e_construct);
    Settle();
    LogicFacilityBuildQueueRep::Data queues{.taskId = 3};
    for (const int32_t army : {1, 2})
        queues.buildQueue[Id(Me, army)] = Queue({{FacilityWorkType::Create, MapObjId()}});
    TellArmies({Army(1, 100), Army(2, 300)});
    Tell(queues);
    // Stops here if the list is empty, since front() below needs a row.
    ASSERT_EQ(window->GItemList->CountChildren(), 1);
    EXPECT_EQ(Texts(window->GItemList).front().find("E1"), std::string::npos);
}

// No row is tapped and no queue is told: the window picks by distance alone, E2 at 100 before E1
// at 300. The 90 seconds show as 1M30S.
TEST_F(EngineersTest, APlainChoiceSendsTheNearest)
{
    const auto window =
        Choose<PanelContinueConstructMain>(PanelContinueConstructMain::CommondType::e_continueConstruct);
    TellArmies({Army(1, 300), Army(2, 100)});
    Tell(FacilityRemainingTimesRes::Data{.remainTimes = 90});
    EXPECT_NE(Text(window->GTipsText).find("1M30S"), std::string::npos) << Text(window->GTipsText);
    Picture("engineers_plain.png");
    Click(window, "OnOperateClick");
    EXPECT_EQ(server.Last<CreateCommonBuildingReq>()->armyId, Id(Me, 2));
    EXPECT_EQ(server.Last<CreateCommonBuildingReq>()->facilityId, bunker.id);
}

TEST_F(EngineersTest, AQueueIsPutInOrder)
{
    const MapObjId army = Id(Me, 9);
    const auto window = UIManager::Instance()->AddPopupPanel<PanelFacilityBuildQueueMain>();
    window->SetData(army);
    Settle();
    const auto tell = [&](const Works& works) {
        LogicFacilityBuildQueueRep::Data reply{.taskId = 2};
        reply.buildQueue[army] = Queue(works);
        // The queue window writes its rows from targetInfo, which Queue leaves unset, so it is
        // filled in here.
        for (auto& work : reply.buildQueue[army]->queueItem)
            work->targetInfo = {._name = "Work " + std::to_string(work->type),
                                .level = 2,
                                .currHp = 50,
                                .maxHp = 100,
                                .weapType = Bunker};
        Tell(reply);
    };
    tell({{FacilityWorkType::Create, {}},
          {FacilityWorkType::Repair, bunker.id},
          {FacilityWorkType::Upgrade, bunker.id}});
    // It has no queues at all, so the list would lose its rows if this were taken for an answer.
    Tell(LogicFacilityBuildQueueRep::Data{.taskId = 3}); // about others
    // Places are shown from 1 although idx starts at 0. A creation is listed without a level, even
    // though level 2 was told for it too.
    EXPECT_EQ(Texts(window->GItemList), (Lines{"1  Work 1", "2  Work 3  Lv.2", "3  Work 5  Lv.2"}));
    Picture("engineers_queue.png");

    // The list changes while the player is asked: what he has tapped is meant.
    const auto row = window->GItemList->Owner().GetAllBelow<SkeinPanel>().at(1);
    Click(row, "OnChangeToTopClick");
    tell({{FacilityWorkType::Upgrade, bunker.id}});
    Agree();
    // The list now has a single entry with idx 0, so a 1 can only come from the row as it was when
    // tapped. The target 0 is the top.
    EXPECT_EQ(server.Last<LogicFacilityBuildQueueChangeIndexReq>()->idx, 1);
    EXPECT_EQ(server.Last<LogicFacilityBuildQueueChangeIndexReq>()->targetIndex, 0);

    // Set up before the click, so that the request made on agreeing finds its answer and the list
    // empties.
    server.Answer<LogicFacilityBuildQueueClearReq>(LogicFacilityBuildQueueClearRep::Data{});
    Click(window, "OnClearQueueClick");
    Agree();
    EXPECT_EQ(window->GItemList->CountChildren(), 0);
    Picture("engineers_idle.png");
}
