/*
 * Checks what the player sees of buildings and vehicles: shared materials, city signs, the repair
 * mark and the head panel with its progress text. Units come in through Enter, Pass lets game time
 * run so that presenters and panels can catch up, and the tests then read materials, active
 * objects or texts from the scene. Busy and Stopped prepare the entry data of a building whose
 * work is under way or halted.
 */
#include "client/battle/view/PanelActorHead.h"
#include "client/battle/view/Presenter.h"
#include "engine/Scene.h"
#include "engine/model/Renderer.h"
#include "tests/fixtures/WithObjects.h"

class BuildingLooksTest : public WithObjects {
protected:
    // Looks the presenter up anew on every call, so it can be used before and after a change of
    // looks. The unit must have its presenter by then, which is why the tests let time pass after
    // Enter.
    static Ref<MeshRenderer> Body(const MapObjId& id)
    {
        return Find(id)->CurrentPresenter()->GetGameObject().GetBelow<MeshRenderer>();
    }
    // A building at work, of which so much is done.
    static EnterAttr Busy(const MapObjId& id, int32_t state, int32_t done, int32_t total, float factor = 1)
    {
        EnterAttr building = Unit(id, {100, 100}, 2001);
        // The current state is a set of bits, while the processes are keyed by the plain state
        // number. Both must name the same state, or the progress would belong to work that is not
        // going on.
        building.objAttr.curState.value = 1 << state;
        building.objAttr.curState.processes[state] =
            Share(ProcessState{.curTime = done, .totalTime = total, .timeFactor = factor});
        return building;
    }
    static EnterAttr Stopped(EnterAttr building)
    {
        // The bit is added to those already set, so the building still counts as upgrading, say,
        // and its process stays in place. The head needs both to say what was stopped.
        building.objAttr.curState.value |= 1 << MapObjState::STATE_RESERVE1;
        return building;
    }
};

TEST_F(BuildingLooksTest, ModelsThatLookAlikeShareTheirMaterial)
{
    const MapObjId mine = Id(Me), foe = Id(Foe), other = Id(Foe, 2), marked = Id(Foe, 3);
    Enter({Unit(mine, {100, 100}), Unit(foe, {120, 100}), Unit(other, {140, 100}), Unit(marked, {160, 100})});
    Pass(0.1);
    for (const MapObjId& id : {foe, other, marked})
        Find(id)->SetExposed(true);
    Pass(0.1);
    Find(marked)->SetIsSelected(true);
    // The materials themselves are compared, not their colours: equal means that one material
    // serves both models.
    EXPECT_EQ(Body(foe)->material, Body(other)->material);
    EXPECT_NE(Body(foe)->material, Body(mine)->material);
    EXPECT_NE(Body(foe)->material, Body(marked)->material);
    Find(marked)->SetIsSelected(false);
    // Once it is deselected, the unit must come back to the shared material and not keep one of
    // its own that merely looks the same.
    EXPECT_EQ(Body(foe)->material, Body(marked)->material);
}

TEST_F(BuildingLooksTest, OnlyItsRingTellsWhoseAScoutCarIs)
{
    Enter({Unit(Id(Me), {100, 100}, 1002), Unit(Id(Foe), {120, 100}, 1002)});
    Pass(0.1);
    Find(Id(Foe))->SetExposed(true);
    Pass(0.1);
    const auto ring = [](const MapObjId& id) {
        return Find(id)->CurrentPresenter()->GetGameObject().Find("circle")->Get<Renderer>()->material;
    };
    EXPECT_EQ(Body(Id(Me))->material, Body(Id(Foe))->material);
    EXPECT_NE(ring(Id(Me)), ring(Id(Foe)));
}

TEST_F(BuildingLooksTest, OneSignStandsForACityFromAfar)
{
    const MapObjId id = Id(Me);
    Enter({Unit(id, {100, 100}, 2005)});
    Pass(0.1);
    const auto city = Find(id)->CurrentPresenter().As<Presenter>();
    // Joins the names of all signs that are active, so a single expected name also proves that the
    // other three are hidden. A sign that does not exist counts as hidden.
    const auto shown = [&] {
        std::string names;
        for (const char* name : {"icon", "star_city", "gear_city", "iconGod"}) {
            const Ref<Object> sign = city->Owner().Find(name);
            if (sign && sign->IsActive()) names += name;
        }
        return names;
    };
    EXPECT_EQ(shown(), "icon");
    city->ShowCityLogo(true, 2, {}, "");
    EXPECT_EQ(shown(), "star_city");
    city->ShowCityLogo(true, 2, {}, "gear_city");
    EXPECT_EQ(shown(), "gear_city");
    city->ShowGodEffect(true, false, 60, 1);
    EXPECT_EQ(shown(), "iconGod");
    // The end of the effect brings back the logo set before it, so the city has to remember that
    // logo while the other sign covers it.
    city->ShowGodEffect(false, false, 0, 2);
    EXPECT_EQ(shown(), "gear_city");
    city->ShowCityLogo(true, 99, {}, "");
    EXPECT_EQ(shown(), "icon") << "there is no such logo";
}

TEST_F(BuildingLooksTest, NothingCallsForRepairsOnceTheBuildingIsGone)
{
    const MapObjId id = Id(Me);
    EnterAttr camp = Unit(id, {100, 100}, 2001);
    camp.objAttr.curHp = camp.objAttr.maxHp / 2;
    Enter({camp});
    Pass(0.1);
    // The object is held across the change of state, so the last check looks at the very sign that
    // was active before.
    const Ref<Object> wrench = Find(id)->CurrentPresenter()->GetGameObject().Find("repair");
    ASSERT_TRUE(wrench);
    EXPECT_TRUE(wrench->IsActive());
    // Hit points stay at half, so nothing but the new state can take the sign away.
    Find(id)->SetState(1 << MapObjState::DEAD);
    Pass(0.1);
    EXPECT_FALSE(wrench->IsActive());
}

TEST_F(BuildingLooksTest, AHeadTellsHowFarTheWorkIs)
{
    // The time left is total less done, divided by the factor: 300 - 255 = 45 seconds, and (300 -
    // 100) / 2 = 100 seconds, or 1M40S. With 45 seconds left the player's own work is free to
    // finish, with 70 it is not, and a foe's is not even with 45.
    const struct {
        EnterAttr building;
        const char* text;
        bool isFree;
    } cases[] = {
        {Busy(Id(Me, 1), MapObjState::Buiding, 255, 300), "Building  45S (free to finish)", true},
        {Busy(Id(Me, 2), MapObjState::Buiding, 230, 300), "Building  1M10S", false},
        {Busy(Id(Me, 3), MapObjState::Leveluping, 100, 300, 2), "Upgrading  1M40S", false},
        {Busy(Id(Me, 4), MapObjState::Pacifying, 0, 300), "Rebuilding  5M0S", false},
        {Busy(Id(Foe, 5), MapObjState::Buiding, 255, 300), "Building  45S", false},
        {Stopped(Busy(Id(Me, 6), MapObjState::Leveluping, 255, 300)), "Upgrade stopped", false},
    };
    for (const auto& [building, text, isFree] : cases) {
        Enter({building});
        Pass(0.1);
        const Ref<Actor> actor = Find(building.id);
        actor->SetExposed(true);
        Pass(0.1);
        const auto head = actor->Owner().GetBelow<PanelActorHead>();
        ASSERT_TRUE(head) << text;
        EXPECT_EQ(Text(head->Panel), isFree ? std::string(text) + "  Finish" : text);
        // All rows stand on the same spot, so each building leaves before the next one enters.
        Tell(DelMapObject::Data{.leaveList = {building.id}});
    }
}

// After a reconnect the battle tells of it again, though nothing else has changed.
TEST_F(BuildingLooksTest, WorkThatIsToldAgainIsNoFurtherThanItSays)
{
    const MapObjId id = Id(Me);
    Enter({Busy(id, MapObjState::Leveluping, 100, 300)});
    // These 50 seconds bring the local count from 100 to 150, which is what the second message
    // says too. Were they counted on top of it, 200 would be done and the text would read 1M40S.
    Pass(50);
    Enter({Busy(id, MapObjState::Leveluping, 150, 300)});
    Pass(0.1);
    EXPECT_EQ(Text(Find(id)->Owner().GetBelow<PanelActorHead>()->ProcessBarTitle), "2M30S");
}

TEST_F(BuildingLooksTest, WhatIsNearlyDoneCanBeFinishedForNothing)
{
    const MapObjId id = Id(Me);
    Enter({Busy(id, MapObjState::Leveluping, 255, 300)});
    Pass(0.1);
    const auto head = Find(id)->Owner().GetBelow<PanelActorHead>();
    ASSERT_TRUE(head);
    // A click asks for the price first. With a price of 5 the order to finish must not go out,
    // although the button promised it for nothing.
    server.Answer<QuickProgressDiamondReq>(QuickProgressDiamondRes::Data{.id = id, .diamond = 5});
    ui::Event click;
    head->OnFreeButtonClick(click);
    Settle();
    EXPECT_EQ(server.Count<QuickProgressReq>(), 0) << "it has a price";
    server.Answer<QuickProgressDiamondReq>(QuickProgressDiamondRes::Data{.id = id});
    head->OnFreeButtonClick(click);
    Settle();
    ASSERT_EQ(server.Count<QuickProgressReq>(), 1);
    // The order names the kind of work, which here follows from the upgrading state the building
    // came in with.
    EXPECT_EQ(server.Last<QuickProgressReq>()->qucickFunction.type, QuickFunction::BuildUpLevel);
}
