/*
 * Plays orders from the finger to the server: units enter the map, get selected, a command is
 * pressed, a tap gives its place or target, and the request that arrived is compared with what the
 * player meant. Most tests keep that sequence, because the buttons depend on the selection and the
 * meaning of a tap on the command that waits. Others cover swipes that draw a way, taps in haste,
 * queues of orders, the card of the selected object, building, and news. Replies are either told
 * by hand after a request or prepared with Answer before it.
 */
#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/TouchManager.h"
#include "client/battle/camera/Zoom.h"
#include "client/battle/construction/PanelConstructs.h"
#include "client/battle/construction/PanelMilitaryFacilityMain.h"
#include "client/battle/construction/PanelRepairDialog.h"
#include "client/battle/construction/PanelSelectToBuildFacility.h"
#include "client/battle/emotes/PanelExpressionMain.h"
#include "client/battle/hud/PanelCharacterHead.h"
#include "client/battle/hud/commands/PanelCommands.h"
#include "client/battle/hud/commands/PanelCommandsQueueItem.h"
#include "client/battle/hud/selection/PanelSelectInfoMain.h"
#include "client/battle/objects/MapObjInfo.h"
#include "client/battle/objects/OrderQueues.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/SelectHandler.h"
#include "client/battle/select/Selector.h"
#include "client/battle/select/TapTaker.h"
#include "client/battle/view/DynamicLeader.h"
#include "client/battle/view/PanelSceneSingleIcon.h"
#include "client/core/Session.h"
#include "client/session/player/Reminders.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/Game.h"
#include "client/ui/boxes/PanelConsumeCrystalDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "config/GoodType.h"
#include "config/tables/battlefield.h"
#include "engine/Scene.h"
#include "engine/device/Screen.h"
#include "engine/draw/Window.h"
#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/client/order_queue.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/army_order.h"
#include "protocol/messages/ls/facilities.h"
#include "protocol/messages/ls/giftPackage.h"
#include "protocol/messages/ls/globallist_affairs.h"
#include "protocol/messages/ls/quick.h"
#include "protocol/messages/ls/view.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"

#include <cmath>
#include <optional>

// The player selects, presses a command and taps the map.
class OrdersTest : public InBattle {
protected:
    // Press looks a button up by its number written as text, so a value here has to equal the name
    // of an item in the list of commands.
    static constexpr int32_t Stop = 1, Cannonade = 35, CancelWork = 57, FinishQuickly = 59;

    // The tests also use own units 1 and 2 and one foe without entering them, so these come with
    // the base class. Units that a test adds need other instances, as entering a known id again is
    // how a test changes that unit.
    OrdersTest() { Enter({At(Id(Me, 3), 30)}); }

    // So far east of the meadow's middle.
    static EnterAttr At(const MapObjId& id, float east) { return Unit(id, {Meadow.x + east, Meadow.z}); }

    // By instance.
    void Select(const std::vector<int32_t>& units)
    {
        // Each unit has to be on the map already, since what Find returns is dereferenced at once.
        // The settling at the end lets the bar take the buttons of the new selection, which Press
        // needs.
        std::vector<PickInfo> picks;
        for (int32_t each : units)
            picks.push_back(PickInfo::Of(*Find(Id(Me, each))));
        Selector::Instance()->SetMultiSelections(picks);
        Settle();
    }
    void Press(int32_t command) { Click(PanelCommands::Instance()->ItemList->GetChild(std::to_string(command))); }
    // A finger that always taps there, whatever is there by then.
    auto FingerOn(const ui::Node& node, Vector2 share = {0.5f, 0.5f})
    {
        // The place is worked out once, while the node still stands there, and is kept by value.
        // Later calls hit the same spot even if the node is hidden or moved. The share is a part
        // of the node's size, so 0.5 and 0.5 mean its middle, and the stage's scale turns stage
        // units into those of the input.
        return [this, place = node.ToStage(node.GetSize() * share) * ui::Stage::GetScale()] {
            for (const auto kind : {InputEvent::Kind::TouchBegin, InputEvent::Kind::TouchEnd})
                ui::Stage::Take({.kind = kind, .place = place});
            Settle();
        };
    }
    // What is left is its place.
    void ChooseBunker(int32_t engineers);
    static std::string Bar() { return Text(PanelCommands::Instance()->Panel); }
};

TEST_F(OrdersTest, AMoveTakesAllWhoCanGo)
{
    // One is stuck; the player is told why it stays.
    EnterAttr stuck = At(Id(Me, 2), 20);
    // This buff is what keeps unit 2 where it is: three units are selected below, but the request
    // holds two, and the second of them is unit 3.
    stuck.objAttr.buffs = {2};
    stuck.lastUpdateTime = 2000;
    Tell(NotifyChange::Data{.mapObj = stuck});
    Select({1, 2, 3});
    Press(CommandId::Move);
    EXPECT_EQ(Bar(), "Cancel  Move  Tap the place where your units should go.");

    // While an order waits for a place, a selection that brings none is refused. It must neither
    // send anything nor end the order, because the tap that follows still has to find it waiting.
    EXPECT_FALSE(Selector::Instance()->SetSingleSelection(PickInfo::Of(*Find(Id(Foe))))); // from a list: no place
    EXPECT_FALSE(server.Last<MoveFindPathReqBatch>());
    Tap(Meadow + Vector3(0, 0, 40));
    const auto move = server.Last<MoveFindPathReqBatch>();
    ASSERT_TRUE(move);
    ASSERT_EQ(move->beans.size(), 2u);
    EXPECT_EQ(move->beans[1]->id, Id(Me, 3));
    EXPECT_EQ(move->beans[1]->curPos, (Vector2D{Meadow.x + 30, Meadow.z}));
    const Vector2D place = move->beans[1]->despos;
    // Units that go together get places beside one another, so unit 3 may end up to 8.1 from the
    // tapped point. The y of a Vector2D is the z of the world, hence the comparison with Meadow.z.
    EXPECT_LT(std::hypot(place.x - Meadow.x, place.y - Meadow.z - 40), 8.1f);
    EXPECT_EQ(Selector::Instance()->Selections().size(), 3u);
    Pass(0.6);
    Picture("hud_moved.png");

    // Alone it leaves nothing behind, as if it went.
    Pass(5);
    // The marks of the first order have to be gone by now, or the checks below would find those
    // instead of showing that a unit which can't move makes none.
    Select({2});
    Press(CommandId::Move);
    Tap(Meadow + Vector3(0, 0, 40));
    EXPECT_FALSE(Scene::Find("Arrow"));
    EXPECT_FALSE(Scene::Find("Ring"));

    // From the farthest, the place alone is marked.
    TerrainCamera::Instance()->StartLayerTween(Zoom::Farthest);
    // The camera needs this time to arrive; the tap has to come when the view is already the
    // farthest one, as that decides which marks are shown.
    Pass(3);
    Select({1});
    Press(CommandId::Move);
    Tap(Meadow + Vector3(0, 0, 40));
    EXPECT_FALSE(Scene::Find("Arrow"));
    EXPECT_TRUE(Scene::Find("Ring"));
}

TEST_F(OrdersTest, ATapBetweenTheButtonsKeepsTheSelection)
{
    Select({1, 2, 3});
    const auto first = PanelCommands::Instance()->ItemList->GetChild(0);
    // Two units to the left of the first button and at half its height: on the bar, but on no
    // button. If the tap fell through to the ground, the three units would no longer be selected.
    const Vector2 beside = first->ToStage({-2, first->GetHeight() / 2}) * ui::Stage::GetScale();
    for (const auto kind : {InputEvent::Kind::TouchBegin, InputEvent::Kind::TouchEnd})
        ui::Stage::Take({.kind = kind, .place = beside});
    Settle();
    EXPECT_EQ(Selector::Instance()->Selections().size(), 3u);
}

// A thumb finds them again without a look, whichever troops are selected.
TEST_F(OrdersTest, MoveAndAttackKeepTheirPlaces)
{
    Enter({Unit(Id(Me, 4), {Meadow.x + 40, Meadow.z}, 1101), Unit(Id(Me, 5), {Meadow.x + 60, Meadow.z}, 1001)});
    const auto places = [this](const std::vector<int32_t>& units) {
        Select(units);
        std::vector<Vector2> places;
        // The zero point of a button, brought to the stage, is its own corner. Equal vectors
        // therefore mean that both buttons stand exactly where they stood for the first selection.
        for (const int32_t order : {CommandId::Move, CommandId::AttackTo})
            places.push_back(PanelCommands::Instance()->ItemList->GetChild(std::to_string(order))->ToStage({}));
        return places;
    };
    const std::vector<Vector2> tank = places({1});
    // std::vector{4} is a list with the one element 4, not four elements. It also settles the type
    // as which the bare braces after it are read.
    for (const std::vector<int32_t>& units : {std::vector{4}, {5}, {1, 2, 3}, {1, 4, 5}})
        EXPECT_EQ(places(units), tank) << units.size() << " from " << units.front();
}

// The buttons are gone by then, and the ground shows below them.
TEST_F(OrdersTest, WhoTapsAnOrderTwiceHasNotYetChosenItsPlace)
{
    Select({1});
    // The finger is made before the first tap, while the button is still there to be measured; the
    // later taps land where it was.
    const auto tap = FingerOn(*PanelCommands::Instance()->ItemList->GetChild(std::to_string(CommandId::March)));
    tap();
    // Counted from the first, the taps come at 0, 0.2, 0.4 and 0.9 seconds. The second and third
    // are taken for haste and send nothing, and the fourth gives the place. A march sends
    // MoveFindPathReq, unlike Move, which sends the batch.
    for (int more = 0; more < 2; more++) {
        Pass(0.2);
        tap();
        EXPECT_FALSE(server.Last<MoveFindPathReq>());
    }
    Pass(0.5);
    tap();
    EXPECT_TRUE(server.Last<MoveFindPathReq>()) << "now he has read what to do";
}

// The emotes come where "Cancel" was.
TEST_F(OrdersTest, WhoTapsCancelTwiceGivesNoOrder)
{
    Select({1});
    Press(CommandId::Move);
    Click(PanelCommands::Instance(), "OnCancelClick");
    ASSERT_FALSE(CommandManager::Instance()->WaitingForTap());
    // Half a second after the cancel a tap on the same spot still opens nothing; after another
    // half second it counts. Both waits are needed to show that the spot is blocked for a while
    // and then works again.
    Pass(0.5);
    TapAgain();
    EXPECT_FALSE(UIManager::Instance()->Popuping());
    Pass(0.5);
    TapAgain();
    EXPECT_TRUE(IsOpen<PanelExpressionMain>()) << "now it is meant";
}

// Together they have fewer orders, and the ground shows again there.
TEST_F(OrdersTest, WhoTapsCancelOfSeveralTwiceKeepsThemSelected)
{
    Enter({Unit(Id(Me, 4), {Meadow.x + 40, Meadow.z}, 1101)});
    Select({1, 4});
    Press(CommandId::Move);
    Click(PanelCommands::Instance(), "OnCancelClick");
    ASSERT_FALSE(CommandManager::Instance()->WaitingForTap());
    // This is the same wait after which the test above gets nothing from its second tap. Here the
    // ground lies under the finger, and a tap that reached it would leave neither unit selected.
    Pass(0.5);
    TapAgain();
    EXPECT_EQ(Selector::Instance()->Selections().size(), 2u);
}

// Ground that stops the first of them doesn't stop the next.
TEST_F(OrdersTest, OneWhoCannotPassLeavesTheOthersTheirOrder)
{
    Enter({Unit(Id(Me, 4), {Meadow.x + 40, Meadow.z}, 1101)});
    const int32_t tank = Find(Id(Me, 1))->ArmyType(), aircraft = Find(Id(Me, 4))->ArmyType();
    // Walks the map in steps of 5 until it meets a point that stops the tank but not the aircraft
    // and isn't sea. Both loops also test the result, so the first hit ends them together. No
    // coordinates are written down, so the test survives changes of the terrain as long as such a
    // point exists.
    std::optional<Vector3> rock;
    for (float x = 0; x < 2000 && !rock; x += 5)
        for (float z = 0; z < 2000 && !rock; z += 5)
            if (!GameUtils::CanPass({x, z}, tank) && GameUtils::CanPass({x, z}, aircraft) &&
                !TerrainDatabase::IsSea({x, 0, z}))
                rock = Vector3(x, 0, z);
    ASSERT_TRUE(rock);
    // The camera goes there first, so that the tap meets the place on the screen.
    TerrainCamera::Instance()->LookAtLogicPosImmediate(*rock);

    Select({1, 4});
    Press(CommandId::Move);
    Tap(*rock);
    const auto move = server.Last<MoveFindPathReqBatch>();
    ASSERT_TRUE(move);
    ASSERT_EQ(move->beans.size(), 1u);
    EXPECT_EQ(move->beans[0]->id, Id(Me, 4));

    // This request names a single unit, so the first of the selection can't simply be taken: unit
    // 1 is selected first but can't go there, and the order has to carry unit 4.
    Press(CommandId::AttackTo);
    Tap(*rock);
    const auto attack = server.Last<AttackToReq>();
    ASSERT_TRUE(attack);
    EXPECT_EQ(attack->id, Id(Me, 4));
}

// The place of the tap decides, not the one that each gets beside it.
TEST_F(OrdersTest, AnArmyStaysTogetherWhereNobodyCanGo)
{
    const int32_t tank = Find(Id(Me, 1))->ArmyType();
    // Looks for a point on land that stops the tanks and has sea 5 further east. Places given
    // around such a tap lie on different kinds of ground, so a decision made for each unit by its
    // own place would split the army.
    std::optional<Vector3> shallows;
    for (float x = 0; x < 2000 && !shallows; x += 5)
        for (float z = 0; z < 2000 && !shallows; z += 5)
            if (!GameUtils::CanPass({x, z}, tank) && !TerrainDatabase::IsSea({x, 0, z}) &&
                TerrainDatabase::IsSea({x + 5, 0, z}))
                shallows = Vector3(x, 0, z);
    ASSERT_TRUE(shallows);
    std::vector<int32_t> army;
    // Twenty units, 11 to 30, each as far east of the middle as its number says. So many need
    // places over a wide area around the tap.
    for (int32_t i = 11; i <= 30; i++) {
        Enter({At(Id(Me, i), static_cast<float>(i))});
        army.push_back(i);
    }
    TerrainCamera::Instance()->LookAtLogicPosImmediate(*shallows);
    Select(army);
    Press(CommandId::Move);
    Tap(*shallows);
    EXPECT_EQ(TakeNotice(), "Your units can't go there.");
    EXPECT_FALSE(server.Last<MoveFindPathReqBatch>());
}

// The finger that is on him covers the ground behind him.
TEST_F(OrdersTest, AFoeBeforeARockCanBeAttacked)
{
    const int32_t tank = Find(Id(Me, 1))->ArmyType();
    // The foe's place can be entered, but the ground 1 and 8 to the north can't, and it isn't sea
    // there. The inner loop goes in steps of 1 because only the last free point before the edge
    // fits, and steps of 5 would pass over most edges.
    std::optional<Vector2D> foot;
    for (float x = 0; x < 2000 && !foot; x += 5)
        for (float z = 0; z < 2000 && !foot; z += 1)
            if (GameUtils::CanPass({x, z}, tank) && !GameUtils::CanPass({x, z + 1}, tank) &&
                !GameUtils::CanPass({x, z + 8}, tank) && !TerrainDatabase::IsSea({x, 0, z + 8}))
                foot = Vector2D{x, z};
    ASSERT_TRUE(foot);
    Enter({Unit(Id(Foe, 2), *foot)});
    Find(Id(Foe, 2))->SetExposed(true);
    TerrainCamera::Instance()->LookAtLogicPosImmediate({foot->x, 0, foot->y});
    Pass(0.5);
    Select({1});
    // The finger points 3 above the foe's foot. On the screen that spot covers ground behind him,
    // which is the rock.
    const Vector3 finger = Find(Id(Foe, 2))->TransformPos() + Vector3(0, 3, 0);
    // As long as he is a friend, the tap can't mean him and falls on the ground behind, where the
    // tank is refused. This shows that the finger really covers blocked ground, so the second half
    // proves that a foe under the finger goes before it.
    Tell(SynRelationship::Data{.friends = {Foe}}); // to whom nobody can go
    Press(CommandId::AttackTo);
    Tap(finger);
    EXPECT_EQ(TakeNotice(), "Your units can't go there.");

    Tell(SynRelationship::Data{.enemies = {Foe}});
    Press(CommandId::AttackTo);
    Tap(finger);
    ASSERT_TRUE(server.Last<AttackToReq>()) << TakeNotice();
    EXPECT_EQ(server.Last<AttackToReq>()->targetId, Id(Foe, 2));
}

// Its units stay selected, whatever else the player touches.
TEST_F(OrdersTest, AWaitingOrderTakesTapsAlone)
{
    Tap(Meadow + Vector3(0, 0, 40));
    Select({1});
    Press(CommandId::Move);
    // This and the next three calls would each replace, widen or drop the selection if no order
    // waited. The box spans the whole screen, so it would take in unit 2 as well.
    Select({1, 2}); // a card, or the list of troops
    Click(PanelCharacterHead::Instance(), "OnSelectAllTroopsClick");
    Selector::Instance()->BoxPickTroops({0, 0}, Screen::Size());
    Selector::Instance()->ClearSelection();
    EXPECT_FALSE(server.Last<MoveFindPathReqBatch>());
    // One unit is left from the first Select, so none of the four calls got through.
    EXPECT_EQ(Selector::Instance()->Selections().size(), 1u);

    // A slow finger taps too.
    Touch(InputEvent::Kind::TouchBegin, Meadow + Vector3(0, 0, 40));
    Pass(0.5);
    Touch(InputEvent::Kind::TouchEnd, Meadow + Vector3(0, 0, 40));
    ASSERT_TRUE(server.Last<MoveFindPathReqBatch>());
    EXPECT_EQ(server.Last<MoveFindPathReqBatch>()->beans.size(), 1u);
    EXPECT_EQ(Selector::Instance()->Selections().size(), 1u);
}

// Its commands would go to the units of the order.
TEST_F(OrdersTest, AWaitingOrderGivesWayToAWindow)
{
    Select({1});
    Press(CommandId::Move);
    // TurnTo differs from the calls in the test above: it changes the selection although an order
    // waits, and ends that order. If the order lived on, the next tap would send a unit that is no
    // longer selected.
    Selector::Instance()->TurnTo(PickInfo::Of(*Find(Id(Me, 2))));
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 2));
    EXPECT_FALSE(CommandManager::Instance()->WaitingForTap());
    Tap(Meadow + Vector3(0, 0, 40));
    EXPECT_FALSE(server.Last<MoveFindPathReqBatch>());
}

TEST_F(OrdersTest, InAMeleeTheFoeIsAttacked)
{
    Enter({At(Id(Foe, 2), 3)}); // beside the own unit
    Find(Id(Foe, 2))->SetExposed(true);
    Pass(0.5);
    Select({1});
    Press(CommandId::AttackTo);
    // The tap lies 1 from the foe's middle, within his radius of 3. The first one completes the
    // order. The second finds none waiting, and must neither attack again nor select something
    // else.
    for (int i = 0; i < 2; i++) // in haste
        Tap(Meadow + Vector3(2, 0, 0));
    EXPECT_EQ(server.Count<AttackToReq>(), 1);
    EXPECT_EQ(server.Last<AttackToReq>()->targetId, Id(Foe, 2));
    Pass(0.2);
    EXPECT_EQ(Selector::Instance()->Selections().size(), 1u);
}

TEST_F(OrdersTest, OrdersTellTheServerWhatTheyMean)
{
    const Vector3 place = Meadow + Vector3(0, 0, 40);
    Select({1});
    // The type tells attacks apart: 1 is an assault, 0 an attack towards a place and 2 an attack
    // on a unit, as the checks below show. With a place, the target stays the empty id.
    Press(CommandId::Assault);
    Tap(place);
    EXPECT_EQ(server.Last<AttackToReq>()->type, 1);
    Press(CommandId::AttackTo);
    Tap(place);
    EXPECT_EQ(server.Last<AttackToReq>()->type, 0);
    EXPECT_EQ(server.Last<AttackToReq>()->targetId, MapObjId());
    Press(CommandId::Hold);
    Tap(place);
    // A single unit that is to hold gets the tapped place itself, within 0.1, not one beside it as
    // in a group.
    EXPECT_LT(std::abs(server.Last<MapObjHoldReq>()->dest.y - place.z), 0.1f);
    Press(CommandId::March);
    Tap(place);
    EXPECT_EQ(server.Last<MoveFindPathReq>()->type, 1);
    Press(Stop);
    // Stopping needs no place, so the request is there right after the press, without a tap.
    EXPECT_EQ(server.Last<StopAttackBatch>()->attackerIds, std::vector{Id(Me, 1)});

    Press(CommandId::AttackTo);
    Find(Id(Foe))->SetExposed(true);
    Pass(0.5);
    Tap(Find(Id(Foe))->TransformPos() + Vector3(0, 1, 0));
    EXPECT_EQ(server.Last<AttackToReq>()->type, 2);
    EXPECT_EQ(server.Last<AttackToReq>()->targetId, Id(Foe));
    Pass(0.6);
    Picture("hud_attack.png");

    // Cancelled: nobody goes.
    const int moves = server.Count<MoveFindPathReqBatch>();
    Press(CommandId::Move);
    Click(PanelCommands::Instance(), "OnCancelClick");
    // DragPath runs while no order waits for a tap: a swipe from the unit then draws its way.
    // Seeing it here means that the cancelled order is gone.
    EXPECT_EQ(CommandManager::Instance()->RunningCommandId(), CommandId::DragPath);
    EXPECT_EQ(server.Count<MoveFindPathReqBatch>(), moves);
}

TEST_F(OrdersTest, NewOrdersWaitBehindTheOthers)
{
    // Tells unit 1's whole list of orders, which takes the place of the one before, so an empty
    // list clears it. Each order ends at the same place, 1000 and 1600.
    const auto queue = [this](std::vector<int32_t> orders) {
        AddExecuteListRep::Data reply{.id = Id(Me, 1)};
        for (int32_t order : orders)
            reply.eventList.push_back(Share(ExecuteListBean{.eventType = order, .despos = {1000, 1600}}));
        Tell(reply);
    };
    queue({CommandId::Move, CommandId::AttackTo});
    Select({1});
    const Ref<PanelCommands> bar = PanelCommands::Instance();
    Tell(QueryAllEventListRep::Data{.eventNum = 6});
    // Of the two orders one counts as waiting, and eventNum is the limit, which gives 1/6.
    EXPECT_EQ(Text(bar->Editor), "1/6");
    Click(bar, "OnEditorClick");
    Picture("hud_queue.png");
    // The orders are copied before the world is entered anew, so that the server can send the same
    // ones again, whatever becomes of the queue in between.
    const OrderQueues::Orders known = *OrderQueues::Instance()->GetExecuteQueue(Id(Me, 1));
    Game::OnEnterWorld.Raise();
    Tell(QueryAllEventListRep::Data{.eventLists = {Share(ExecuteListBeans{Id(Me, 1), known})}, .eventNum = 6});
    EXPECT_TRUE(bar->IsSettingQueue()) << "also after a lost connection: the next order would replace them all";
    Press(CommandId::Move);
    Tap(Meadow);
    const auto move = server.Last<AddExecuteListReqBatch>();
    ASSERT_TRUE(move);
    EXPECT_EQ(move->eventType, CommandId::Move);
    // The new leg begins where the last order in the queue ends, not where the unit stands at the
    // moment.
    EXPECT_EQ(move->beans[0]->curPos, (Vector2D{1000, 1600}));

    // Whoever is to hold a place goes nowhere after that.
    queue({CommandId::Move, CommandId::Hold});
    // The press is refused at once because the queue ends with Hold: no order waits for a tap, and
    // DragPath runs as before.
    Press(CommandId::Move);
    EXPECT_EQ(CommandManager::Instance()->RunningCommandId(), CommandId::DragPath);
    queue({});
    EXPECT_FALSE(bar->IsSettingQueue());
}

// One of them is to capture a city that nobody sees from here.
TEST_F(OrdersTest, WhatWaitsForTheFirstOfSeveralIsShownAndCanBeRemoved)
{
    const auto queue = [this](int32_t unit, std::vector<int32_t> orders) {
        AddExecuteListRep::Data reply{.id = Id(Me, unit)};
        for (int32_t order : orders)
            reply.eventList.push_back(Share(ExecuteListBean{.eventType = order}));
        Tell(reply);
    };
    queue(1, {CommandId::AttackTo, CommandId::Move});
    queue(2, {CommandId::AttackTo, CommandId::Move, CommandId::Capture});
    // The picks are made while both units are on the map, as Find has to return them. After
    // MoveToLeave the selection rests on these picks alone.
    const std::vector<PickInfo> both = {PickInfo::Of(*Find(Id(Me, 1))), PickInfo::Of(*Find(Id(Me, 2)))};
    Tell(MoveToLeave::Data{.leaveList = {Id(Me, 1), Id(Me, 2)}});
    Selector::Instance()->SetMultiSelections(both);
    Settle();
    const Ref<PanelCommands> bar = PanelCommands::Instance();
    EXPECT_TRUE(IsShown(bar->Editor));
    // The count is that of the first selected unit: its two orders give one that waits, while the
    // three of unit 2 would give two.
    EXPECT_EQ(Text(bar->Editor), "1/5");
    Click(bar, "OnEditorClick");
    // One click removes the waiting order from both units, so two requests go out, although the
    // button belongs to a queue that shows the first unit's orders.
    Click(bar->Queue1->Owner().Get<PanelCommandsQueueItem>(), "OnDelClick");
    EXPECT_EQ(server.Count<RemoveExecuteListReq>(), 2) << "the other one would march on";
}

TEST_F(OrdersTest, TheCardTellsOfWhatIsSelectedNow)
{
    // Sends the details of one unit as the server would. Each type of entry reads other values:
    // CurWithTopLimit the first two, Noraml the first, and Yield the third, which holds hours.
    const auto tell = [this](int32_t instance, const std::string& name) {
        ShortcutInfoRes::Data info{.targetId = Id(Me, instance), ._name = name};
        const auto add = [&](int32_t key, int32_t type, const char* one, const char* two, const char* three) {
            info.attrs.push_back(
                Share(PostBoy{.key = key, .type = type, ._value1 = one, ._value2 = two, ._value3 = three}));
        };
        add(ShortcutInfoRes::Moral, PostBoy::CurWithTopLimit, "45", "100", "");
        add(ShortcutInfoRes::killNum, PostBoy::Noraml, "12345", "", "");
        add(ShortcutInfoRes::Food, PostBoy::Yield, "", "", "2.5");
        add(ShortcutInfoRes::Bullet, PostBoy::Yield, "", "", "0.25");
        add(ShortcutInfoRes::Fuel, PostBoy::Yield, "", "", "0");
        Tell(info);
    };
    const auto card = Scene::Get<PanelSelectInfoMain>();
    Select({1});
    Select({2});
    tell(2, "Iron Fist");
    // This answer belongs to unit 1, which was selected before. It arrives after unit 2's, and the
    // card has to drop it, or it would show the wrong name.
    tell(1, "Old Guard"); // late
    // 45 of 100 reads as 45%. The yields become the time that is left: 2.5 hours stay hours, 0.25
    // hours become 15 minutes, and 0 reads 0M without the sign for less.
    EXPECT_EQ(Text(card->Panel), "1  Iron Fist  100/100  45%  12345  <2.5H  <15M  0M  --");
    Tell(MoveBroadcast::Data{.id = Id(Me, 2), .curPos = {1110, 1700}, .toList = {{1110, 1000}}});
    Pass(0.2);
    // From 1700 to 1000 are 700, which at the speed of 10 that Unit gives take 70 seconds, so one
    // whole minute is shown.
    EXPECT_EQ(Text(card->TroopSpeed), "1M");
    Picture("hud.png");

    // Counted before the selection goes to the ground and back: the name has to come back without
    // a new question, from the answer that is already known.
    const int questions = server.Count<ShortcutInfoReq>();
    Selector::Instance()->TurnTo(PickInfo::Ground(Meadow));
    EXPECT_EQ(Text(card->Panel), "");
    Select({2});
    EXPECT_EQ(Text(card->TroopNameText), "Iron Fist");
    EXPECT_EQ(server.Count<ShortcutInfoReq>(), questions);
    EXPECT_TRUE(IsShown(card->TroopHPBar));
    // The pick is filled in by hand, as Find would have no such unit. Nothing is known of its
    // health, so the bar is hidden rather than shown empty.
    Selector::Instance()->TurnTo({._id = Id(Me, 77), ._weaponType = 1003, ._armyType = 1}); // never seen
    Tell(ShortcutInfoRes::Data{.targetId = Id(Me, 77)});
    EXPECT_FALSE(IsShown(card->TroopHPBar)) << "it would look destroyed";
}

TEST_F(OrdersTest, TheCardOfAFoeTellsWhatItBrings)
{
    Selector::Instance()->TurnTo(PickInfo::Of(*Find(Id(Foe))));
    Tell(ShortcutInfoRes::Data{.targetId = Id(Foe),
                               ._name = "Raiders",
                               ._roleName = "Oduya",
                               .specialDropGoodsId = 5,
                               .specialDropGoodsNum = 3});
    const auto card = Scene::Get<PanelSelectInfoMain>();
    EXPECT_EQ(Text(card->Panel), "1  Raiders  Belongs to: Oduya  100/100  Rubber  3  --  --  --  --  --  --");
    Picture("hud_foe.png");
}

TEST_F(OrdersTest, TheCardOfACityTellsWhatItHas)
{
    const MapObjId city = Id(Me, 9);
    CityInfo info{.id = city};
    info.resMap[GT_STEEL] = Share(ResInfo{.num = 1200, .rate = 60, .max = 5000});
    // A stock below zero is shown as 0, so -3 of 900 reads 0/900, while the rate keeps its sign
    // and reads -20/h.
    info.resMap[GT_PEOPLE] = Share(ResInfo{.num = -3, .rate = -20, .max = 900});
    // The stocks come from the player's own list of cities, matched by id, and not from the object
    // on the map or from the answer told below.
    PlayerManager::MainPlayer()._cityinfos = {Share(info)};
    EnterAttr northbank = Unit(city, {Meadow.x, Meadow.z + 30}, 2005);
    northbank._name = "Northbank";
    Enter({northbank});
    Select({9});
    Tell(ShortcutInfoRes::Data{.targetId = city, ._name = "Northbank"});
    EXPECT_EQ(Text(Scene::Get<PanelSelectInfoMain>()->Panel),
              "Lv.1  Northbank  100/100  0/900  -20/h  1200/5000  60/h  --  --  --  --");
    Picture("hud_city.png");
}

TEST_F(OrdersTest, TanksDontFollowAircraft)
{
    Enter({Unit(Id(Me, 4), {Meadow.x + 40, Meadow.z}, 1101)});
    Select({1, 2});
    Press(CommandId::Follow);
    // While Follow waits, a selection made by a tap names the one to follow instead of replacing
    // who is selected. The aircraft is refused and the order goes on waiting, so the next call
    // needs no second press.
    Selector::Instance()->SetMultiSelections({PickInfo::Of(*Find(Id(Me, 4)))}, SelectedBy::Tap);
    EXPECT_FALSE(server.Last<FollowToReq>());
    Selector::Instance()->SetMultiSelections({PickInfo::Of(*Find(Id(Me, 3)))}, SelectedBy::Tap);
    const auto follow = server.Last<FollowToReq>();
    ASSERT_TRUE(follow);
    EXPECT_EQ(follow->followIds, (std::vector{Id(Me, 1), Id(Me, 2)}));
    EXPECT_EQ(follow->followTargetId, Id(Me, 3));

    // Of several the player reads who stays behind.
    Enter({Unit(Id(Me, 5), {Meadow.x + 50, Meadow.z}, 1101)});
    // Takes away what earlier refusals left, so that the notice checked below can only come from
    // this order.
    TakeNotice();
    Select({1, 5});
    Pass(1);
    Press(CommandId::Follow);
    Selector::Instance()->SetMultiSelections({PickInfo::Of(*Find(Id(Me, 4)))}, SelectedBy::Tap);
    EXPECT_EQ(TakeNotice(), "Your ground units can't follow this troop.");
    // The order goes out all the same for the aircraft of the pair, with the refused tank left
    // behind.
    EXPECT_EQ(server.Last<FollowToReq>()->followTargetId, Id(Me, 4));

    // It stands among others, which it can follow.
    Select({1});
    Pass(1);
    Press(CommandId::Follow);
    EXPECT_FALSE(Selector::Instance()->SetSingleSelection(PickInfo::Of(*Find(Id(Me, 2))))); // from a list
    EXPECT_NE(TakeNotice(), "");
    // A tap may hit several units at once. Unit 1 is among them but can't follow itself, so the
    // next one, unit 2, becomes the target.
    Selector::Instance()->SetMultiSelections({PickInfo::Of(*Find(Id(Me, 1))), PickInfo::Of(*Find(Id(Me, 2)))},
                                             SelectedBy::Tap);
    EXPECT_EQ(server.Last<FollowToReq>()->followTargetId, Id(Me, 2));
}

TEST_F(OrdersTest, AnAircraftOverACityIsFollowed)
{
    // City and aircraft share this point on the ground and differ in height. The first tap goes to
    // the ground, where the city is, and the second to the position of the aircraft itself.
    const Vector2D place{Meadow.x, Meadow.z + 60};
    Enter(
        {Unit(Id(Me, 4), {Meadow.x + 40, Meadow.z}, 1101), Unit(Id(Me, 5), place, 1101), Unit(Id(Me, 9), place, 2005)});
    Select({4});
    Press(CommandId::Follow);
    Tap({place.x, 0, place.y});
    EXPECT_FALSE(server.Last<FollowToReq>()) << "the city below it";
    Tap(Find(Id(Me, 5))->TransformPos());
    ASSERT_TRUE(server.Last<FollowToReq>());
    EXPECT_EQ(server.Last<FollowToReq>()->followTargetId, Id(Me, 5));
}

TEST_F(OrdersTest, NewUnitsGatherNearTheirBase)
{
    Enter({Unit(Id(Me, 9), {Meadow.x, Meadow.z + 30}, 2001)});
    Select({9});
    Press(CommandId::Assembly);
    // 200 from the middle is too far from the base, 40 is not. The refused tap leaves the order
    // waiting, so the second needs no new press, only the camera back over the meadow.
    const Vector3 far = Meadow + Vector3(200, 0, 0), near = Meadow + Vector3(40, 0, 0);
    TerrainCamera::Instance()->LookAtLogicPosImmediate(far);
    Tap(far);
    EXPECT_FALSE(server.Last<BuildingBaseRallyPointReq>());
    TerrainCamera::Instance()->LookAtLogicPosImmediate(Meadow);
    Picture("hud_gather.png");
    Tap(near);
    const auto gather = server.Last<BuildingBaseRallyPointReq>();
    ASSERT_TRUE(gather);
    EXPECT_EQ(gather->buildingId, Id(Me, 9));
    EXPECT_LT(std::hypot(gather->dest.x - near.x, gather->dest.y - near.z), 0.1f);
}

TEST_F(OrdersTest, SpecialBehavioursBeginAndEnd)
{
    // One row is one press: the weapon and the state it is in, the button, and the behaviour that
    // the server has to read. isAtPlace means that a tap must follow, isCancel that the press ends
    // what the unit is doing.
    struct Case {
        int32_t weapon, state, command, behavior;
        bool isAtPlace, isCancel;
    };
    constexpr int32_t Dug = 1 << MapObjState::SpecialBehavior1, Firing = 1 << MapObjState::SpecialBehavior2;
    // To begin and to end are different commands with the same behaviour: 31 and 32 both carry 21,
    // as 35 and 36 both carry 22. Which of the two is offered depends on the state bit, so the
    // rows that cancel start with that bit set.
    constexpr Case cases[] = {{1001, 0, 31, 21, false, false},
                              {1001, Dug, 32, 21, false, true},
                              {1003, 0, 33, 21, true, false},
                              {1004, 0, 35, 22, true, false},
                              {1004, Firing, 36, 22, false, true}};
    int32_t instance = 20;
    for (const Case& each : cases) {
        EnterAttr army = Unit(Id(Me, ++instance), {Meadow.x, Meadow.z + 20}, each.weapon);
        army.objAttr.curState.value |= each.state;
        // The tap goes to the middle of the meadow, 20 away from the unit, so a range of 50 keeps
        // it in reach.
        army.objAttr.range = 50;
        Enter({army});
        Select({instance});
        Pass(1); // one stands where the last was pressed
        Press(each.command);
        if (each.isAtPlace) Tap(Meadow);
        if (each.isCancel) {
            ASSERT_TRUE(server.Last<ArmyCancelSpecialBehavior>()) << each.command;
            EXPECT_EQ(server.Last<ArmyCancelSpecialBehavior>()->behavior, each.behavior);
            EXPECT_EQ(server.Last<ArmyCancelSpecialBehavior>()->srcid, army.id);
            continue;
        }
        ASSERT_TRUE(server.Last<ArmySpecialBehavior>()) << each.command;
        EXPECT_EQ(server.Last<ArmySpecialBehavior>()->behavior, each.behavior);
        // The id ties the message to this row, because Last could still return the one from a row
        // before.
        EXPECT_EQ(server.Last<ArmySpecialBehavior>()->srcid, army.id);
        // A behaviour without a place leaves the position at zero, so a position other than zero
        // has to appear exactly in the rows with a tap.
        EXPECT_EQ(server.Last<ArmySpecialBehavior>()->targetPos != Vector2D(), each.isAtPlace);
    }
}

TEST_F(OrdersTest, WhateverTheyAreDoingAllTakeTheSameOrder)
{
    constexpr int32_t First = 1 << MapObjState::SpecialBehavior1, Second = 1 << MapObjState::SpecialBehavior2;
    // Each row puts a busy unit beside an idle one of the same weapon. Only the state differs, so
    // if one of them is missing from the request, it is the state that kept it out.
    struct Case {
        const char* name;
        int32_t weapon, state;
    };
    constexpr Case cases[] = {{"digging in", 1001, 1 << MapObjState::Executing},
                              {"dug in", 1001, First},
                              {"on guard", 1003, First},
                              {"shelling", 1004, Second},
                              {"a truck on a march", 1005, First},
                              {"engineers on a march", 1006, First},
                              {"bombing", 1102, Second},
                              {"a plane on a march", 1103, First},
                              {"storming", 1201, First},
                              {"dived", 1202, First}};
    for (int32_t instance = 20; const Case& each : cases) {
        EnterAttr busy = Unit(Id(Me, ++instance), {Meadow.x, Meadow.z + 20}, each.weapon);
        // The value is set, not added to, so the idle bit that Unit gives is gone and the unit is
        // nothing but busy.
        busy.objAttr.curState.value = each.state;
        const EnterAttr idle = Unit(Id(Me, ++instance), {Meadow.x + 10, Meadow.z + 20}, each.weapon);
        // The leader has the same weapon, as ground units are refused when they are to follow
        // aircraft.
        const EnterAttr leader = Unit(Id(Me, ++instance), {Meadow.x, Meadow.z + 60}, each.weapon);
        Enter({busy, idle, leader});
        Select({busy.id.instance, idle.id.instance});
        Pass(1);
        Press(CommandId::Follow);
        Selector::Instance()->SetMultiSelections({PickInfo::Of(*Find(leader.id))}, SelectedBy::Tap);
        ASSERT_TRUE(server.Last<FollowToReq>()) << each.name;
        EXPECT_EQ(server.Last<FollowToReq>()->followIds, (std::vector{busy.id, idle.id})) << each.name;
    }
}

TEST_F(OrdersTest, GunsShellOnlyWhatTheyReach)
{
    EnterAttr gun = Unit(Id(Me, 20), {Meadow.x, Meadow.z}, 1004);
    // With a range of 30 the tap at 40 is out of reach and the one at 20 within it. The first is
    // refused without ending the order, so the button is pressed once.
    gun.objAttr.range = 30;
    Enter({gun});
    Select({20});
    Press(Cannonade);
    Tap(Meadow + Vector3(0, 0, 40));
    EXPECT_FALSE(server.Last<ArmySpecialBehavior>());
    Tap(Meadow + Vector3(0, 0, 20));
    EXPECT_TRUE(server.Last<ArmySpecialBehavior>());
}

TEST_F(OrdersTest, TheNearestUnitTakesTheCity)
{
    EnterAttr city = Unit(Id(Foe, 9), {Meadow.x + 60, Meadow.z - 5}, 2005);
    city.objAttr.coliRadius = 21;
    Enter({city});
    Select({1, 2, 3});
    Press(CommandId::Capture);
    Tap(Meadow + Vector3(-60, 0, 0));
    EXPECT_FALSE(server.Last<OccupyReq>()) << "nothing is there";
    Tap(Meadow + Vector3(20, 0, 0)); // its border, where one of them stands
    ASSERT_TRUE(server.Last<OccupyReq>());
    // Unit 3 stands at 30 east and the city at 60 east and 5 south, about 30.4 apart. The others
    // are further west, and one request for the nearest is enough.
    EXPECT_EQ(server.Last<OccupyReq>()->srcid, Id(Me, 3));
    EXPECT_EQ(server.Last<OccupyReq>()->dstid, Id(Foe, 9));
}

// It would turn round, and the first one would never be taken.
TEST_F(OrdersTest, WhoeverTakesACityIsNotSentToTheNext)
{
    Enter({Unit(Id(Foe, 9), {Meadow.x + 60, Meadow.z - 5}, 2005),
           Unit(Id(Foe, 10), {Meadow.x + 60, Meadow.z + 45}, 2005)});
    Select({1, 2, 3});
    Press(CommandId::Capture);
    Tap(Meadow + Vector3(60, 0, -5));
    ASSERT_EQ(server.Last<OccupyReq>()->srcid, Id(Me, 3));
    // Entering unit 3 again under its old id moves it into the first city and marks it as
    // occupying.
    EnterAttr taking = Unit(Id(Me, 3), {Meadow.x + 60, Meadow.z - 5});
    taking.objAttr.curState.value = 1 << MapObjState::Occupying;
    Enter({taking});
    Press(CommandId::Capture);
    Tap(Meadow + Vector3(60, 0, 45));
    // Unit 3 would be the nearest again, 50 from the second city, but whoever is occupying is
    // passed over, so unit 2 is sent.
    EXPECT_EQ(server.Last<OccupyReq>()->srcid, Id(Me, 2));
    EXPECT_EQ(server.Last<OccupyReq>()->dstid, Id(Foe, 10));
}

// A box around a fight.
TEST_F(OrdersTest, TroopsTakeACityAlsoWhenAFoeIsSelectedBeforeThem)
{
    Enter({Unit(Id(Foe, 9), {Meadow.x + 60, Meadow.z - 5}, 2005)});
    // The foe comes first in the selection. The command has to be offered all the same, and the
    // request must name the own unit, not simply the first one.
    Selector::Instance()->SetMultiSelections({PickInfo::Of(*Find(Id(Foe))), PickInfo::Of(*Find(Id(Me, 3)))},
                                             SelectedBy::Box);
    Settle();
    Press(CommandId::Capture);
    Tap(Meadow + Vector3(60, 0, -5));
    ASSERT_TRUE(server.Last<OccupyReq>());
    EXPECT_EQ(server.Last<OccupyReq>()->srcid, Id(Me, 3));
}

TEST_F(OrdersTest, BasesThatTakeUnitsInAreMarked)
{
    Enter({Unit(Id(Me, 9), {Meadow.x, Meadow.z + 30}, 2001)});
    Select({1, 2});
    Press(CommandId::Enter);
    Tap(Meadow + Vector3(20, 0, 0));
    EXPECT_FALSE(server.Last<EnterReq>()) << "a troop takes nobody in";
    ASSERT_EQ(Scene::GetAll<PanelSceneSingleIcon>().size(), 1u);
    Picture("hud_enter.png");
    Enter({Unit(Id(Me, 10), {Meadow.x + 300, Meadow.z}, 2001), Unit(Id(Foe, 11), {Meadow.x - 300, Meadow.z}, 2001)});
    // Marks also appear for bases that come into view while the order waits. Three bases are there
    // by now but only two marks, because the foe's base gets none.
    EXPECT_EQ(Scene::GetAll<PanelSceneSingleIcon>().size(), 2u) << "the player looks for one elsewhere";
    ui::Event click;
    // A click on a mark does what a tap on its base would do. Both selected units are sent, one
    // request each, and the marks go away with the order.
    Scene::Get<PanelSceneSingleIcon>()->OnIconClick(click);
    ASSERT_EQ(server.Count<EnterReq>(), 2);
    EXPECT_EQ(server.Last<EnterReq>()->dstid, Id(Me, 9));
    EXPECT_TRUE(Scene::GetAll<PanelSceneSingleIcon>().empty());
}

// Raises a finished gesture at the touch manager, without the touches that would make one. The
// place goes from the map to the screen, then to the interface, and is divided by the stage's
// scale, the reverse of what FingerOn does. A way takes a Begin, at least one Move and an End.
static void Swipe(ui::Event::Phase phase, Vector3 place)
{
    ui::Event gesture;
    gesture.phase = phase;
    gesture.place = Screen::ToUi(Vector2(TerrainCamera::Instance()->LogicPosToScreen(place))) / ui::Stage::GetScale();
    TouchManager::Instance()->OnSwipe.Raise(gesture);
}

TEST_F(OrdersTest, AFingerDrawsTheWay)
{
    Select({1});
    Swipe(ui::Event::Phase::Begin, Meadow);
    Swipe(ui::Event::Phase::Move, Meadow + Vector3(0, 0, 10));
    Swipe(ui::Event::Phase::Move, Meadow + Vector3(0, 0, 500));
    Picture("hud_way.png");
    const auto way = Scene::Get<DynamicLeader>();
    ASSERT_TRUE(way);
    EXPECT_TRUE(way->mesh && way->material) << "nobody sees it";
    Swipe(ui::Event::Phase::End, Meadow + Vector3(0, 0, 500));
    const auto move = server.Last<MoveTo>();
    ASSERT_TRUE(move);
    // The finger leaps from 10 to 500, yet the way consists of close points: the third lies 12
    // north of the start. The list stops at 75 of them, long before the finger does.
    EXPECT_EQ(move->toList.size(), 75u) << "no longer than that";
    EXPECT_NEAR(move->toList[2].y, Meadow.z + 12, 0.1f);
    EXPECT_EQ(TerrainCamera::Instance()->TargetLogicPos(), Meadow) << "the camera stays";
}

TEST_F(OrdersTest, ASwipeBesideAUnitMovesTheMapWhileOrdersAreLinedUp)
{
    // Begins in the middle of the meadow, where the unit stands, then moves and ends 60 further
    // north. Outside the queue editor this is a way, as the last check shows.
    const auto swipe = [] {
        for (const auto phase : {ui::Event::Phase::Begin, ui::Event::Phase::Move, ui::Event::Phase::End})
            Swipe(phase, Meadow + Vector3(0, 0, phase == ui::Event::Phase::Begin ? 0 : 60));
    };
    Select({1});
    const auto move = Share(ExecuteListBean{.eventType = CommandId::Move, .despos = {1000, 1600}});
    Tell(AddExecuteListRep::Data{.id = Id(Me, 1), .eventList = {move, move}});
    Click(PanelCommands::Instance(), "OnEditorClick");
    swipe();
    EXPECT_FALSE(server.Last<MoveTo>()) << "both orders would be lost";
    // The second click leaves the editor again. Now the same swipe is an order, which takes the
    // place of the two in the queue.
    Click(PanelCommands::Instance(), "OnEditorClick");
    swipe();
    EXPECT_TRUE(server.Last<MoveTo>());
}

// The player zooms around the unit, one finger a moment before the other, or is called on the phone.
TEST_F(OrdersTest, OnlyAFingerThatLiftsSendsAUnitOnItsWay)
{
    using enum InputEvent::Kind;
    const Vector3 north = Meadow + Vector3(0, 0, 60), east = Meadow + Vector3(60, 0, 0);
    Select({1});
    // The first round ends with a touch that the system cancels, the second with another finger on
    // the glass. In both the way has to vanish without a request.
    for (const bool isZoom : {false, true}) {
        Touch(TouchBegin, Meadow);
        Touch(TouchMove, glm::mix(Meadow, north, 0.15f));
        Touch(TouchMove, north);
        EXPECT_TRUE(Scene::Get<DynamicLeader>());
        if (isZoom) {
            Touch(TouchBegin, east, 1);
            // This scales the whole position, not just the 60 from the middle, so the second
            // finger moves by a fiftieth of its map coordinates.
            Touch(TouchMove, east * 1.02f, 1);
            // The second finger lifts first, then the one that drew. That last lift must not count
            // as the end of the way, or the unit would leave when the player only wanted to zoom.
            Touch(TouchEnd, east * 1.02f, 1);
            Touch(TouchEnd, north);
        } else {
            Touch(TouchCancel, north);
        }
        Settle();
        EXPECT_FALSE(Scene::Get<DynamicLeader>());
        EXPECT_FALSE(server.Last<MoveTo>());
    }
}

// The next swipe moves the map: it doesn't go on with that way.
TEST_F(OrdersTest, AWindowEndsTheWayThatAFingerDraws)
{
    Select({1});
    Swipe(ui::Event::Phase::Begin, Meadow);
    Swipe(ui::Event::Phase::Move, Meadow + Vector3(0, 0, 50));
    // The window opens in the middle of the gesture, so no End ever comes for it. The way has to
    // be dropped right here, not at the next touch.
    UIManager::Instance()->ShowTextDialog("News");
    Settle();
    EXPECT_FALSE(Scene::Get<DynamicLeader>());
    UIManager::Instance()->RemoveAllPopPanel();
    // This swipe stays at one place away from the unit. If the old way were still kept, its End
    // would send it.
    for (const auto phase : {ui::Event::Phase::Begin, ui::Event::Phase::Move, ui::Event::Phase::End})
        Swipe(phase, Meadow + Vector3(60, 0, 60));
    EXPECT_FALSE(server.Last<MoveTo>());
}

TEST_F(OrdersTest, DiamondsFinishAnUpgrade)
{
    EnterAttr camp = Unit(Id(Me, 9), {Meadow.x, Meadow.z + 30}, 2001);
    camp.objAttr.curState.value |= 1 << MapObjState::Leveluping;
    Enter({camp});
    Select({9});
    // The press asks only for the price, and the state decides what is asked for: Leveluping gives
    // BuildUpLevel. The answer opens the box, and not until it is confirmed does the request to
    // finish go out.
    Press(FinishQuickly);
    EXPECT_EQ(server.Last<QuickProgressDiamondReq>()->qucickFunction.type, QuickFunction::BuildUpLevel);
    Tell(QuickProgressDiamondRes::Data{.id = Id(Me, 9), .diamond = 20});
    ASSERT_TRUE(IsOpen<PanelConsumeCrystalDialog>());
    Picture("hud_quick.png");
    Click(Opened<PanelConsumeCrystalDialog>(), "OnConfirmClick");
    EXPECT_EQ(server.Last<QuickProgressReq>()->id, Id(Me, 9));
}

TEST_F(OrdersTest, ThePlayerReadsWhyWorkCantEndEarly)
{
    constexpr int32_t NotUsable = 1307;
    EnterAttr camp = Unit(Id(Me, 9), {Meadow.x, Meadow.z + 30}, 2001);
    // Prepared before the press, so the box with the price opens by itself, without the Tell that
    // the test above needs.
    server.Answer<QuickProgressDiamondReq>(QuickProgressDiamondRes::Data{.id = camp.id});
    camp.objAttr.curState.value = 1 << MapObjState::Buiding;
    Enter({camp});
    Select({9});
    Press(FinishQuickly);
    Click(Opened<PanelConsumeCrystalDialog>(), "OnConfirmClick");
    Tell(QuickProgressRes::Data{.retCode = NotUsable, .id = camp.id});
    EXPECT_EQ(TakeNotice(), "This can't be used here.");

    // The request to cancel names the work by its state, Buiding, as the number of the bit and not
    // as the shifted value.
    Press(CancelWork);
    Click(Opened<PanelConsumeDialog>(), "ConfirmBtn");
    EXPECT_EQ(server.Last<CancelProcessReq>()->type, MapObjState::Buiding);
}

TEST_F(OrdersTest, ADamagedBuildingIsRepaired)
{
    EnterAttr camp = Unit(Id(Me, 9), {Meadow.x, Meadow.z + 30}, 2001);
    camp.objAttr.curHp = 40;
    Enter({camp});
    // The row is put in place before the command is pressed, so that the cost in the dialog
    // doesn't depend on the numbers in content.
    Content::SetRows<TInitGConfig>({{.battlefieldId = 1, .eRepairHp = 100, .eRepairCost = 0.3f}});
    Select({9});
    Press(CommandId::Repair);
    const auto dialog = Opened<PanelRepairDialog>();
    ASSERT_TRUE(dialog);
    EXPECT_EQ(Text(dialog->GCostText), "30");
    Picture("hud_repair.png");
    Click(dialog, "OnRepairClick");
    EXPECT_EQ(server.Last<StartRepairReq>()->targetId, Id(Me, 9));
    EXPECT_FALSE(IsOpen<PanelRepairDialog>());
}

// Opens the list of what can be built, and takes the first that can.
static BuildingListRes::Data OfferOf(int32_t weapon)
{
    // The first entry is locked, so a commit without a choice has to go to the second. That one is
    // affordable: 500 of 5000 money and 100 of 500 steel.
    return {.money = 5000,
            .maxPoint = 10,
            .ress = {{GT_STEEL, 500}},
            .createUnitInfoList = {Share(CreateUnitInfo{.type = 2002, .state = {ToBuildState::locked}, .maxnum = 1}),
                                   Share(CreateUnitInfo{.type = weapon,
                                                        .state = {ToBuildState::can},
                                                        .money = 500,
                                                        .time = 10,
                                                        .ress = {{GT_STEEL, 100}},
                                                        .maxnum = 3})}};
}

TEST_F(OrdersTest, BuildingsStandAroundTheirCity)
{
    const int32_t point = TerrainDatabase::MapSet()->_map._keyPoints.front();
    // A key point packs a square of the map: the low 14 bits are its column and the next 14 its
    // row. Squares are 64 wide, and the half leads to the middle. The number 32771, for example,
    // is 2 times 16384 plus 3, so column 3 and row 2, with the middle at 224 and 160.
    const Vector2D centre{(static_cast<float>(point & 0x3FFF) + 0.5f) * 64,
                          (static_cast<float>(point >> 14 & 0x3FFF) + 0.5f) * 64};
    const auto* slots = TerrainDatabase::TryGetBuildingSlot(centre);
    ASSERT_TRUE(slots);
    // The first slot gets a building below, the last stays free for the player.
    const Vec2Int taken = slots->begin()->first, free = (slots->end() - 1)->first;
    TerrainCamera::Instance()->LookAtLogicPosImmediate({centre.x, 0, centre.y});
    Enter({Unit(Id(Me, 8), centre, 2005),
           Unit(Id(Me, 9), {static_cast<float>(taken.x), static_cast<float>(taken.y)}, 2001)});
    Select({8});
    Press(CommandId::Construct);
    Tell(OfferOf(2001));
    Picture("hud_construct.png");
    Click(Opened<PanelConstructs>(), "OnCommitClick");
    Picture("hud_slots.png");
    const Vector3 place(free.x, 0, free.y);
    // The middle of the city is no slot, so nothing is sent and the choice goes on; the next tap
    // needs no new press.
    Tap({centre.x, 0, centre.y});
    EXPECT_FALSE(server.Last<CreateCommonBuildingReq>());
    Tap(place);
    ASSERT_TRUE(server.Last<CreateCommonBuildingReq>());
    EXPECT_EQ(server.Last<CreateCommonBuildingReq>()->type, 2001);
    // The positions are compared without a tolerance because the request carries the slot's own
    // place, not the point that the finger hit.
    EXPECT_EQ(server.Last<CreateCommonBuildingReq>()->pos, (Vector2D{place.x, place.z}));
    EXPECT_FALSE(Selector::Instance()->ActiveSelection()->IsObject()) << "what comes next is for the city no more";
    EnterAttr site = Unit(Id(Me, 10), {place.x, place.z}, 2001);
    Enter({site});
    // The new site becomes selected by itself, since the player has chosen nothing else after the
    // tap. Further below unit 1 is chosen before the site arrives, and stays selected.
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, site.id);

    // The player goes on with his troops.
    Tell(DelMapObject::Data{.leaveList = {site.id}});
    Select({8});
    Press(CommandId::Construct);
    Tell(OfferOf(2001));
    Click(Opened<PanelConstructs>(), "OnCommitClick");
    Tap(place);
    EXPECT_EQ(server.Count<CreateCommonBuildingReq>(), 2);
    Select({1});
    // A new id makes this another building, not the return of the one that was just deleted.
    site.id.instance++;
    Enter({site});
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 1));

    // Then every place is taken.
    int32_t instance = 100;
    // Fills each slot, the one already taken too, with numbers from 100 on, which none of the
    // other objects here uses.
    for (const auto& [slot, direction] : *slots)
        Enter({Unit(Id(Me, instance++), {static_cast<float>(slot.x), static_cast<float>(slot.y)}, 2001)});
    Select({8});
    Press(CommandId::Construct);
    Tell(OfferOf(2001));
    Click(Opened<PanelConstructs>(), "OnCommitClick");
    EXPECT_EQ(TakeNotice(), "There is no free place around this city.");
    EXPECT_FALSE(CommandManager::Instance()->WaitingForTap());

    // The city is taken while its owner still chooses.
    Select({8});
    Press(CommandId::Construct);
    Tell(OfferOf(2001));
    // The city goes after the offer has come but before the commit, so the commit has to look for
    // it again instead of relying on what was there when the window opened.
    Tell(DelMapObject::Data{.leaveList = {Id(Me, 8)}});
    Click(Opened<PanelConstructs>(), "OnCommitClick");
    EXPECT_EQ(TakeNotice(), "The city is not in view any more.");
}

void OrdersTest::ChooseBunker(int32_t engineers)
{
    // Goes the whole way to the choice of a place: press, the server's offer, commit. From then on
    // a model stands on the map, taps move it, and the panel's own commit sends the order. The
    // unit has to be on the map and able to build, as units of weapon 1006 are here.
    Select({engineers});
    Press(CommandId::ConstructFacility);
    Tell(OfferOf(2501));
    Click(Opened<PanelMilitaryFacilityMain>(), "OnCommitClick");
}

TEST_F(OrdersTest, EngineersBuildWhereTheGroundAllowsIt)
{
    Enter({Unit(Id(Me, 9), {Meadow.x - 60, Meadow.z}, 1006)});
    ChooseBunker(9);
    const auto bar = Scene::Get<PanelSelectToBuildFacility>();
    Tap(Meadow + Vector3(-50, 0, 40));
    Pass(1);
    Picture("hud_facility.png");
    Click(bar, "OnCommitClick");
    const auto order = server.Last<CreateCommonBuildingReq>();
    ASSERT_TRUE(order);
    EXPECT_EQ(order->armyId, Id(Me, 9));
    // The remainder is zero when x is 4 more than a multiple of 8. At 1060, for example, 1072 is
    // 134 times 8.
    EXPECT_EQ(std::fmod(order->pos.x + 12, 8), 0) << "its middle stands at a corner of squares";

    // Nobody sees from afar where it would stand.
    TerrainCamera::Instance()->StartLayerTween(3);
    Pass(3);
    ChooseBunker(9);
    Pass(3);
    EXPECT_EQ(TerrainCamera::Instance()->LayerIndex(), 1);
    Click(bar, "OnCancelClick");

    // Not over another one.
    Enter({Unit(Id(Me, 10), {Meadow.x, Meadow.z + 40}, 2501)});
    ChooseBunker(9);
    Tap(Meadow + Vector3(0, 0, 40));
    Pass(1);
    // The commit is refused while the model stands on the other facility, so the count stays at 1.
    // The choice goes on, and the next tap only moves the model.
    Click(bar, "OnCommitClick");
    EXPECT_EQ(server.Count<CreateCommonBuildingReq>(), 1);
    Tap(Meadow + Vector3(-50, 0, 40));
    Pass(1);
    Click(bar, "OnCommitClick");
    EXPECT_EQ(server.Count<CreateCommonBuildingReq>(), 2) << "beside it, without beginning anew";
}

TEST_F(OrdersTest, ATapBesideTheMapPlacesNothing)
{
    const Vector3 edge(40, 0, Meadow.z);
    Enter({Unit(Id(Me, 9), {edge.x, edge.z}, 1006)});
    TerrainCamera::Instance()->LookAtLogicPosImmediate(edge);
    ChooseBunker(9);
    const Vector3 place = Scene::Find("tempModel")->Position();
    // x is below zero here, outside the map, while the camera looks at its edge at 40. The model
    // must stay where it was, because nothing can be built out there.
    Tap({-20, 0, edge.z});
    EXPECT_FALSE(Selector::Instance()->ActiveSelection()->IsObject()) << "it selects, as elsewhere";
    EXPECT_EQ(Scene::Find("tempModel")->Position(), place);

    // The engineers still wait for it.
    TerrainCamera::Instance()->LookAtLogicPosImmediate(Meadow);
    // The selection went away with the tap before, so the unit that builds has to be remembered by
    // the choice itself and not read from what is selected.
    Tap(Meadow + Vector3(-50, 0, 40));
    Pass(1);
    Click(Scene::Get<PanelSelectToBuildFacility>(), "OnCommitClick");
    ASSERT_TRUE(server.Last<CreateCommonBuildingReq>());
    EXPECT_EQ(server.Last<CreateCommonBuildingReq>()->armyId, Id(Me, 9));
}

TEST_F(OrdersTest, WhoCancelsAFacilityTwiceKeepsTheEngineersSelected)
{
    Enter({Unit(Id(Me, 9), {Meadow.x - 60, Meadow.z}, 1006)});
    ChooseBunker(9);
    Pass(1);
    // The panel is kept so that its visibility can be checked after the cancel, and the finger is
    // measured while it is still open.
    const auto bar = Scene::Get<PanelSelectToBuildFacility>()->Panel;
    const auto tap = FingerOn(*bar, {0.25f, 0.8f}); // "Cancel"
    tap();
    ASSERT_FALSE(bar->IsVisible());
    Pass(0.5);
    tap();
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 9));
    // The tap half a second after the cancel was ignored. This one comes 0.6 seconds after that
    // and reaches the ground, which clears the selection.
    Pass(0.6);
    tap();
    EXPECT_FALSE(Selector::Instance()->ActiveSelection()->IsObject()) << "now the ground is meant";
}

// The details of objects come without their names.
TEST_F(OrdersTest, DetailsBelongToTheObjectThatWasAskedFor)
{
    std::vector<std::pair<int32_t, int32_t>> told;
    const Ref<MapObjInfo> infos = MapObjInfo::Instance();
    infos->OnInfo.Add(&*infos, [&](const MapObjId& id, const Shared<LCMapObjInfoRes::Data>& info) {
        told.push_back({id.instance, info->level});
    });
    // Two questions are open at once, and the answers say only which weapon they are about. The
    // last question counts: an answer goes to unit 2 if its weapon fits, and is dropped otherwise.
    infos->Ask(Id(Me, 1));
    infos->Ask(Id(Me, 2));
    EXPECT_EQ(server.Last<CLMapObjInfoReq>()->id, Id(Me, 2));
    Tell(LCMapObjInfoRes::Data{.weaponId = 2001, .level = 10}); // of something else
    Tell(LCMapObjInfoRes::Data{.weaponId = Find(Id(Me, 2))->WeaponType(), .level = 20});
    EXPECT_EQ(told, (std::vector<std::pair<int32_t, int32_t>>{{2, 20}}));
}

TEST_F(OrdersTest, DetailsThatWereForgedAreReported)
{
    // Stands in for the analytics service and keeps the values of the last report, so that an
    // empty map means that nothing was reported.
    struct : AnalyticsService {
        void Track(const std::string&, const ReportValues& values) override { last = values; }
        ReportValues last;
    } reports;
    AnalyticsService::Set(&reports);
    Monitor::IsInit = true;
    LCMapObjInfoRes::Data info{.weaponId = 2001};
    Tell(info);
    EXPECT_TRUE(reports.last.empty());
    // 5 is not the code that belongs to these details, so they are reported, with their weapon.
    // The same details with the code left at its default made no report.
    info.encryptHashCode = 5;
    Tell(info);
    EXPECT_EQ(reports.last["title"], ReportValue("LCMapObjInfoRes hash changed"));
    EXPECT_EQ(reports.last["weaponType"], ReportValue(2001));
    // The service is a local of this test and must not stay set after it. The checks above are of
    // the kind that goes on after a failure, so this line is reached.
    AnalyticsService::Set(nullptr);
}

TEST_F(OrdersTest, EngineersAreAskedBeforeTheyForgetWhatToBuild)
{
    Enter({Unit(Id(Me, 9), {Meadow.x - 60, Meadow.z}, 1006)});
    const PickInfo engineers = PickInfo::Of(*Find(Id(Me, 9)));
    Selector::Instance()->SetMultiSelections({engineers, PickInfo::Of(*Find(Id(Me, 2)))});
    Settle();
    // Just the engineers are asked about; unit 2 is selected with them but has no such queue.
    EXPECT_EQ(server.Last<LogicFacilityBuildQueueReq>()->armyId, std::vector{engineers._id});
    LogicFacilityBuildQueueRep::Data reply{.taskId = 1};
    reply.buildQueue[engineers._id] = Share(FacilityBuildQueue{.queueItem = {Share(FacilityBuildQueueInfo{})}});
    Tell(reply);
    // Its queue is empty but its task is another one. If it were taken for the answer to the
    // selection, the question below would not come.
    Tell(LogicFacilityBuildQueueRep::Data{.taskId = 2}); // a window's

    Press(Stop);
    Settle();
    EXPECT_FALSE(server.Last<StopAttackBatch>());
    UIManager::Instance()->RemovePopupPanel(); // by the back key
    Settle();
    // Closing the box without an answer counts as a no: the command ends, and the button works
    // again for the next press.
    EXPECT_EQ(CommandManager::Instance()->RunningCommandId(), 0);
    Press(Stop);
    const auto box = Scene::Get<PanelConsumeDialog>();
    ASSERT_TRUE(box);
    Click(box, "ConfirmBtn");
    Settle();
    EXPECT_TRUE(server.Last<StopAttackBatch>());

    // They have forgotten it by now, and nobody asks about it again.
    Tell(AddExecuteListRep::Data{.id = engineers._id});
    Tell(LogicFacilityBuildQueueRep::Data{.taskId = 1});
    Press(Stop);
    EXPECT_EQ(server.Count<StopAttackBatch>(), 2);
}

// It was meant for the map, perhaps.
TEST_F(OrdersTest, ASwipeBesideEngineersDoesNotMakeThemForgetWhatToBuild)
{
    const Vector3 place = Meadow - Vector3(60, 0, 0);
    Enter({Unit(Id(Me, 9), {place.x, place.z}, 1006)});
    LogicFacilityBuildQueueRep::Data reply{.taskId = 1};
    reply.buildQueue[Id(Me, 9)] = Share(FacilityBuildQueue{.queueItem = {Share(FacilityBuildQueueInfo{})}});
    // Has to be set before Select, since selecting engineers is what asks for their queue.
    server.Answer<LogicFacilityBuildQueueReq>(reply);
    Select({9});
    const auto swipe = [&] {
        Swipe(ui::Event::Phase::Begin, place);
        for (const auto phase : {ui::Event::Phase::Move, ui::Event::Phase::End})
            Swipe(phase, place + Vector3(0, 0, 30));
        Settle();
    };
    // The order matters: the first round refuses, and the check at the top of the second shows
    // that nothing was sent by it. The second agrees, which gives the single request counted
    // below.
    for (const char* answer : {"CancelBtn", "ConfirmBtn"}) {
        swipe();
        EXPECT_FALSE(server.Last<MoveTo>());
        const auto question = Scene::Get<PanelConsumeDialog>();
        ASSERT_TRUE(question);
        Click(question, answer);
        Settle();
    }
    EXPECT_EQ(server.Count<MoveTo>(), 1);

    // They have forgotten it by now, and nobody asks about it again.
    server.Answer<LogicFacilityBuildQueueReq>(LogicFacilityBuildQueueRep::Data{.taskId = 1});
    Tell(AddExecuteListRep::Data{.id = Id(Me, 9), .eventList = {Share(ExecuteListBean{.eventType = CommandId::Move})}});
    // Gives the client time to ask for the queue again. It gets the empty answer set above, so the
    // swipe below needs no consent.
    Pass(1.5);
    swipe();
    EXPECT_EQ(server.Count<MoveTo>(), 2);
}

TEST_F(OrdersTest, EngineersWhoAreSentElsewhereKeepTheFlagThere)
{
    Enter({Unit(Id(Me, 9), {Meadow.x - 60, Meadow.z}, 1006)});
    LogicFacilityBuildQueueRep::Data reply{.taskId = 1};
    // The place of this work is what the build flag marks as soon as the engineers are selected.
    FacilityBuildQueueInfo work{.type = FacilityWorkType::Create, .pos = {Meadow.x, Meadow.z + 20}};
    reply.buildQueue[Id(Me, 9)] = Share(FacilityBuildQueue{.queueItem = {Share(work)}});
    server.Answer<LogicFacilityBuildQueueReq>(reply);
    Select({9});
    ASSERT_TRUE(Scene::Find("target_buildFacility"));

    Press(CommandId::Move);
    // The consent only lets the command begin. It then waits for its place like any other move,
    // which is why a tap follows.
    Click(Scene::Get<PanelConsumeDialog>(), "ConfirmBtn");
    Settle();
    Tap(Meadow + Vector3(0, 0, 40));
    ASSERT_TRUE(server.Last<MoveFindPathReqBatch>());
    // From here on the server knows of no work. Without this the next question would bring the old
    // place back, and the flag with it.
    server.Answer<LogicFacilityBuildQueueReq>(LogicFacilityBuildQueueRep::Data{.taskId = 1});
    Tell(AddExecuteListRep::Data{
        .id = Id(Me, 9), .eventList = {Share(ExecuteListBean{.eventType = CommandId::Move, .despos = {1100, 1740}})}});
    Pass(1.5); // their queue is asked for again
    EXPECT_FALSE(Scene::Find("target_buildFacility"));
    EXPECT_TRUE(Scene::Find("target_move"));
}

TEST_F(OrdersTest, NewsReachThePlayerInABattle)
{
    Tell(LogicConditionMarqueeRes::Data{.id = 7, ._marquee = "The northern bridge has fallen."});
    EXPECT_EQ(Text(PanelCharacterHead::Instance()->AnnouncementCom), "The northern bridge has fallen.");
    Pass(2);
    Picture("hud_news.png");
}

TEST_F(OrdersTest, NewsOfAPlaceLeadThere)
{
    // The first number in the link is the battle it belongs to, so it has to be the one the player
    // is in.
    Session::EnterBattleData->id = 77;
    Tell(LogicConditionMarqueeRes::Data{.id = 7, ._marquee = "[url=77,1,14,12]The mill[/url] is yours."});
    Pass(3);
    Click(PanelCharacterHead::Instance()->AnnouncementCom);
    Pass(2);
    const Vector3 seen = TerrainCamera::Instance()->TargetLogicPos();
    // The last two numbers of the link count hundreds: 14 and 12 lead to 1400 and 1200. The camera
    // may stop up to 1 away from there.
    EXPECT_LT(glm::distance(Vector2(seen.x, seen.z), Vector2(1400, 1200)), 1);
}

// Mail, battle history and pushed messages share a button, and so do the two reasons to look at the units.
TEST_F(OrdersTest, ARedPointStaysAsLongAsAnythingIsNew)
{
    // Reads the red points of both buttons as a pair, messages first and units second, with 1 for
    // shown.
    const auto points = [] {
        const auto isOn = [](const Ref<ui::Button>& button) {
            return button->GetController("red")->GetSelectedIndex();
        };
        const auto screen = PanelCharacterHead::Instance();
        return std::pair(isOn(screen->MessageBtn), isOn(screen->TechBtn));
    };
    // Each of the three reminders is sent with a plain yes or no, so a poll also takes back what
    // an earlier one had set. Pushed messages come as a number beside them.
    const auto poll = [&](std::initializer_list<RemindType> reminds, int32_t pushed) {
        LobbySynPoolRep::Data reply{.totalPushNum = pushed};
        for (const RemindType each : {RemindType::Mail, RemindType::SkinCombinationTab, RemindType::TechmoneyPoint})
            reply.remindMap[static_cast<int32_t>(each)] = std::ranges::count(reminds, each) > 0;
        Reminders::TakeReminders(reply);
        return points();
    };
    using enum RemindType;
    EXPECT_EQ(poll({Mail}, 3), std::pair(1, 0));
    // The mail has been read, but the three pushed messages keep the first point on, while the
    // second one comes on for its own reason.
    EXPECT_EQ(poll({SkinCombinationTab}, 3), std::pair(1, 1));
    Reminders::Set(PushMessage, false);
    EXPECT_EQ(points(), std::pair(0, 1)) << "the player has read them";
    EXPECT_EQ(poll({}, 0), std::pair(0, 0));
}
