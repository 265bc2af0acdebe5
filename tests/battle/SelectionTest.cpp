/*
 * Follows the selection from the finger to the marks on the map. Taps, double taps and a dragged
 * box go in at one end; the server's messages about units that change, leave or come back go in at
 * the other, and both end in the list held by the Selector. The tests compare that list by
 * instance number. Marks such as rings and flags exist only in tests that add a SelectHandler to
 * the scene, and they follow with a delay, hence the waits before looking at them.
 */
#include "client/battle/camera/TouchManager.h"
#include "client/battle/select/SelectHandler.h"
#include "client/battle/select/TapTaker.h"
#include "engine/Scene.h"
#include "engine/device/Screen.h"
#include "engine/model/Mesh.h"
#include "engine/model/Renderer.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/order_queue.h"
#include "tests/fixtures/OnMap.h"
#include "toolkit/stage/Stage.h"

#include <gmock/gmock.h>

using testing::StartsWith, testing::UnorderedElementsAre;

class SelectionTest : public OnMap {
protected:
    // Instances of the selected objects.
    static std::vector<int32_t> Selected()
    {
        std::vector<int32_t> ids;
        for (const PickInfo& pick : Selector::Instance()->Selections())
            ids.push_back(pick._id.instance);
        return ids;
    }
    // Places units on one line through the meadow, so that a single offset tells how far apart
    // they are.
    static EnterAttr At(const MapObjId& id, float east) { return Unit(id, {Meadow.x + east, Meadow.z}); }
    void Tap(float east) { TapMap(Meadow + Vector3(east, 0, 0)); }
    // Raises the signal directly, past the recognition of gestures. The pixel is turned into stage
    // units first, since that is what listeners get from real events.
    static void Touch(ui::Signal& signal, ui::Event::Phase phase, Vector2 pixel)
    {
        ui::Event gesture;
        gesture.phase = phase;
        gesture.place = Screen::ToUi(pixel) / ui::Stage::GetScale();
        signal.Raise(gesture);
    }
};
using Ids = std::vector<int32_t>;

TEST_F(SelectionTest, TapAfterTapMeansWhatLiesBelow)
{
    Enter({At(Id(Foe, 1), 0), At(Id(Me, 2), 0), At(Id(Me, 4), 0), At(Id(Me, 3), 30)});
    // A foe has to be exposed before a tap can select it.
    Find(Id(Foe, 1))->SetExposed(true);
    // The player's own units at the place come first, 2 and then 4, after them the foe 1, and then
    // it begins again with 2. Unit 3 stands 30 away and never joins in.
    for (const int32_t expected : {2, 4, 1, 2}) {
        Tap(0);
        EXPECT_EQ(Selected(), Ids{expected});
    }
    Tap(-30);
    EXPECT_FALSE(Selector::Instance()->ActiveSelection()->IsObject()) << "the ground";
}

TEST_F(SelectionTest, OfTwoNeighboursTheOneUnderTheFingerIsMeant)
{
    Enter({At(Id(Me, 1), 0)});
    // The distance is taken from the real radius, so both units cover the ground between them
    // whatever their size. At 0.8 of it the second is nearer, at 0.2 the first.
    const float reach = Find(Id(Me, 1))->ColiRadius();
    Enter({At(Id(Me, 2), reach)});
    Tap(reach * 0.8f);
    EXPECT_EQ(Selected(), Ids{2});
    // A tap on the ground comes between, so that the next one is a fresh choice and no repetition
    // at the same place.
    Tap(-30);
    Tap(reach * 0.2f);
    EXPECT_EQ(Selected(), Ids{1});
}

TEST_F(SelectionTest, WhoeverComesBackToAPlaceMeansItsFirstAgain)
{
    Enter({At(Id(Foe, 1), 0), At(Id(Me, 2), 0), At(Id(Me, 3), 30)});
    Find(Id(Foe, 1))->SetExposed(true);
    Tap(0);
    Tap(0);
    // Two taps have led to the foe. Turning to unit 3 breaks the series, and the next tap at the
    // old place starts with 2.
    Selector::Instance()->TurnTo(PickInfo::Of(*Find(Id(Me, 3)))); // in a list
    Tap(0);
    EXPECT_EQ(Selected(), Ids{2});
}

TEST_F(SelectionTest, ALongPressDrawsABoxAroundTroops)
{
    EnterAttr busy = At(Id(Me, 3), 20);
    // Unit 3 stands inside the box but is under repair, so it has to be left out. Unit 4 is left
    // out because it stands beyond the box.
    busy.objAttr.curState.value |= 1 << MapObjState::Repairing;
    Enter({At(Id(Me, 1), 0), At(Id(Me, 2), 10), busy, At(Id(Me, 4), 60)});
    TouchManager& touches = *TouchManager::Instance();
    const Vector2 from = PixelOf(Meadow + Vector3(30, 0, 10)), to = PixelOf(Meadow + Vector3(-10, 0, -10));
    Touch(touches.OnLongPress, ui::Event::Phase::Begin, from);
    Touch(touches.OnSwipe, ui::Event::Phase::Begin, from);
    Touch(touches.OnSwipe, ui::Event::Phase::Move, to);
    EXPECT_EQ(Camera().TargetLogicPos(), Meadow) << "the camera stays";
    Touch(touches.OnSwipe, ui::Event::Phase::End, to);
    EXPECT_EQ(Selected(), (Ids{1, 2}));
}

TEST_F(SelectionTest, ADoubleTapSelectsAllOfItsKind)
{
    // Unit 2 is far off but of the same kind. Unit 3 is near but of another type, and 4 is a foe,
    // so neither may join.
    Enter({At(Id(Me, 1), 0), At(Id(Me, 2), 300), Unit(Id(Me, 3), {1120, 1700}, 1001), At(Id(Foe, 4), 30)});
    Tap(0);
    Selector::Instance()->HandleDoubleTap(PixelOf(Meadow));
    Settle();
    EXPECT_EQ(Selected(), (Ids{2, 1}));
}

// As the toolkit tells it: as a double tap.
TEST_F(SelectionTest, QuickTapsOnTwoNeighboursSelectTheSecond)
{
    // The second tap lands on a unit of another type 20 away. It must neither select everything
    // like unit 1, such as 3, nor leave unit 1 selected.
    Enter({At(Id(Me, 1), 0), Unit(Id(Me, 2), {Meadow.x + 20, Meadow.z}, 1001), At(Id(Me, 3), 300)});
    Tap(0);
    Selector::Instance()->HandleDoubleTap(PixelOf(Meadow + Vector3(20, 0, 0)));
    Settle();
    EXPECT_EQ(Selected(), Ids{2});
}

TEST_F(SelectionTest, TheSelectionGoesAlongAndNotIntoTheFog)
{
    Object::Make("marks")->Add<SelectHandler>();
    EnterAttr foe = At(Id(Foe, 2), 40);
    foe.objAttr.range = 100;
    Enter({At(Id(Me, 1), 0), foe});
    Tap(0);
    // This is a copy, as an order would keep it. It still has to report the place where the unit
    // is now, not where it was picked.
    const PickInfo ordered = *Selector::Instance()->ActiveSelection();
    Find(Id(Me, 1))->SetTransformPos({1050, 0, 1650});
    EXPECT_EQ(ordered.LogicPos(), Vector3(1050, 0, 1650)) << "also for whom an order was given";

    Find(Id(Foe, 2))->SetExposed(true);
    Tap(40);
    ASSERT_TRUE(Scene::Find("rangeShow"));
    // Once the foe is hidden, its move must not be given away: the ring of its range vanishes and
    // the selection stays where the foe was last seen.
    Find(Id(Foe, 2))->SetExposed(false);
    Find(Id(Foe, 2))->SetTransformPos({1300, 0, 1700});
    Settle();
    EXPECT_FALSE(Scene::Find("rangeShow")->IsActive());
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->LogicPos(), Meadow + Vector3(40, 0, 0));
}

TEST_F(SelectionTest, WhatIsGoneIsNotSelected)
{
    Enter({At(Id(Me, 4), 0)});
    Tap(0);
    EnterAttr wreck = At(Id(Me, 4), 0);
    wreck.objAttr.curState.value = 1 << MapObjState::DEAD;
    // The later time marks this as news compared with what came when the unit entered.
    wreck.lastUpdateTime++;
    Tell(NotifyChange::Data{.mapObj = wreck});
    EXPECT_TRUE(Find(Id(Me, 4)));
    EXPECT_FALSE(Selector::Instance()->ActiveSelection()->IsObject()) << "it takes no orders any more";

    Enter({At(Id(Me, 1), 0), At(Id(Me, 2), 10)});
    Selector::Instance()->SelectAllVisibleTroops();
    ASSERT_EQ(Selected(), (Ids{1, 2}));
    Ids shown;
    // Reads the selection inside the notification, which proves that listeners already find the
    // new list and not the old one.
    Selector::Instance()->OnSelectionChange.Add(&*Selector::Instance(), [&] { shown = Selected(); });
    Tell(DelMapObject::Data{.leaveList = {Id(Me, 1)}});
    EXPECT_EQ(Selected(), Ids{2});
    EXPECT_EQ(shown, Ids{2});
    EXPECT_EQ(Selector::Instance()->ChangedBy(), SelectedBy::Server) << "no reason to greet the others";
    Tell(DelFacility::Data{.id = Id(Me, 2)});
    ASSERT_EQ(Selected().size(), 1);
    EXPECT_FALSE(Selector::Instance()->ActiveSelection()->IsObject());

    Enter({At(Id(Me, 3), 0)});
    Tap(0);
    ASSERT_EQ(Selected(), Ids{3});
    int changes = 0;
    Selector::Instance()->OnSelectionChange.Add(&Camera(), [&] { changes++; });
    // While this object lives it takes the taps on the map for itself. The loss of the selected
    // unit must get through nonetheless, and be announced just once.
    const TapTaker order({.take = [](const auto&) { return true; }});
    Tell(DelMapObject::Data{.leaveList = {Id(Me, 3)}});
    EXPECT_FALSE(Selector::Instance()->ActiveSelection()->IsObject()) << "also while an order waits for its target";
    EXPECT_EQ(changes, 1);
}

// A new connection doesn't name what has gone since the old one was lost.
TEST_F(SelectionTest, AfterAReconnectTheServerFillsTheMapAnew)
{
    Enter({At(Id(Me, 1), 0), At(Id(Me, 2), 10)});
    // Gives unit 2 an order before the connection is lost, in order to see at the end that its
    // queue is still known.
    Tell(AddExecuteListRep::Data{.id = Id(Me, 2), .eventList = {Share(ExecuteListBean{.eventType = 2})}});
    Selector::Instance()->SelectAllVisibleTroops();
    Game::OnEnterWorld.Raise();
    Tell(QueryAllEventListRep::Data{});
    // Only unit 2 comes back, and at another place. Unit 1 is gone from the map but keeps its
    // place in the selection.
    Enter({At(Id(Me, 2), 400)});
    EXPECT_FALSE(Find(Id(Me, 1)));
    EXPECT_LT(Off(Id(Me, 2), {Meadow.x + 400, Meadow.z}), 1) << "where it has come to meanwhile";
    EXPECT_EQ(Selected(), (Ids{1, 2})) << "the army stays together";
    EXPECT_TRUE(OrderQueues::Instance()->GetExecuteQueue(Id(Me, 2)));
}

TEST_F(SelectionTest, TheServerIsAskedForThoseOutOfView)
{
    Enter({At(Id(Me, 1), 0), At(Id(Me, 2), 10)});
    Selector::Instance()->SelectAllVisibleTroops();
    // Out of view is not gone: the unit stays selected, but its state no longer arrives by itself.
    // Within the 11 seconds one query goes out, and it names only the unit that left.
    Tell(MoveToLeave::Data{.leaveList = {Id(Me, 2)}});
    Pass(11);
    ASSERT_EQ(server.Count<MapObjectsStateReq>(), 1);
    EXPECT_EQ(server.Last<MapObjectsStateReq>()->mapobjects, (std::vector<MapObjId>{Id(Me, 2)}));
    int changes = 0;
    Selector::Instance()->OnSelectionStateChange.Add(&Camera(), [&] { changes++; });
    Tell(MapObjectsStateRes::Data{.mapobjectStates = {{Id(Me, 2), 1 << MapObjState::ATTACK}}});
    EXPECT_EQ(changes, 1);
}

TEST_F(SelectionTest, TheMapShowsWhereOrdersLeadAndWhatIsAttacked)
{
    Object::Make("marks")->Add<SelectHandler>();
    Enter({At(Id(Me, 1), 0), At(Id(Foe, 2), 60)});
    Find(Id(Foe, 2))->SetExposed(true);
    Tap(0);
    // Two orders of different types give two different marks. The flat despos {1200, 1650} becomes
    // x and z on the map, with a height of 0.
    Tell(AddExecuteListRep::Data{.id = Id(Me, 1),
                                 .eventList = {Share(ExecuteListBean{.eventType = 2, .despos = {1200, 1650}}),
                                               Share(ExecuteListBean{.eventType = 9, .despos = {1300, 1650}})}});
    ASSERT_TRUE(Scene::Find("target_zhufang"));
    EXPECT_EQ(Scene::Find("target_move")->Position(), Vector3(1200, 0, 1650));
    EXPECT_EQ(Scene::Find("target_zhufang")->Position(), Vector3(1300, 0, 1650));

    Find(Id(Me, 1))->SetState(1 << MapObjState::ATTACK);
    Find(Id(Me, 1))->SetAttackTarget(Id(Foe, 2), {1160, 1700}, false);
    // The marks are not expected at once; a little more than a second lets them catch up with the
    // new state.
    Pass(1.1);
    EXPECT_TRUE(Find(Id(Foe, 2))->Owner().Find("target_gongji"));
    // Both are outlined; the colour tells the sides apart.
    const auto outline = [](const MapObjId& id) {
        const auto& material = Find(id)->CurrentPresenter()->GetGameObject().GetBelow<Renderer>()->material;
        EXPECT_TRUE(material->Has("_Outline"));
        return material->GetColour("_Outline");
    };
    EXPECT_NE(outline(Id(Me, 1)), outline(Id(Foe, 2)));

    // Nothing hides the ring, however large the target is.
    EnterAttr city = Unit(Id(Foe, 3), {Meadow.x - 60, Meadow.z}, 2005);
    Enter({city});
    Find(city.id)->SetExposed(true);
    Find(Id(Me, 1))->SetAttackTarget(city.id, city.curpos, false);
    Pass(1.1);
    // Measures the radius of a ring as drawn, mesh times scale. A ring that is missing counts as
    // 0, so the comparison below fails if the attack ring was never made.
    const auto widthOf = [&](const char* name) {
        const Ref<Object> ring = Find(city.id)->Owner().FindFirst(name);
        const auto shown = ring ? ring->GetBelow<MeshRenderer>() : Ref<MeshRenderer>();
        return shown ? shown->mesh->GetBall().radius * shown->Owner().World()[0].x : 0;
    };
    // The scale may be negative, hence the absolute value. The attack ring has to reach a fifth
    // beyond the target's own circle.
    EXPECT_GT(widthOf("target_gongji"), std::abs(widthOf("circle")) * 1.2f);

    // Only IDLE is set here. It ends the attack but leaves the flag of the move standing, which is
    // looked for again below.
    Find(Id(Me, 1))->SetState(1 << MapObjState::IDLE);
    Pass(1.1);
    EXPECT_FALSE(Find(Id(Me, 1))->HasTarget()) << "the fight is over";
    EXPECT_FALSE(Find(Id(Foe, 2))->Owner().Find("target_gongji"));

    // Whoever has arrived needs no flag any more, also as one of several.
    Enter({At(Id(Me, 4), 30)});
    Selector::Instance()->SetMultiSelections({PickInfo::Of(*Find(Id(Me, 1))), PickInfo::Of(*Find(Id(Me, 4)))});
    ASSERT_TRUE(Scene::Find("target_move"));
    // With STATE_Idle added, the unit counts as arrived and the flag is hidden. The shifts bind
    // tighter than the bitwise or, so both bits are set.
    Find(Id(Me, 1))->SetState(1 << MapObjState::IDLE | 1 << MapObjState::STATE_Idle);
    Pass(1.1);
    EXPECT_FALSE(Scene::Find("target_move")->IsActive());

    // With the ground selected the marks leave the scene altogether, whereas before the flag was
    // merely inactive.
    Tap(-30);
    EXPECT_FALSE(Scene::Find("target_move"));
    EXPECT_FALSE(Scene::Find("target_gongji"));
}
