/*
 * Checks what the player's side can see. Each test adds the scouts first, lets units enter at
 * chosen places and passes time before it looks: one reads the fog picture, the other asks units
 * whether they are exposed. The distances between the units carry the meaning, so moving one can
 * turn an expectation round.
 */
#include "client/battle/sight/ScoutManager.h"
#include "engine/device/Device.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Window.h"
#include "engine/model/World.h"
#include "tests/fixtures/OnMap.h"

class SightTest : public OnMap {};

// How dark the fog is over a place of the map.
static float DarknessAt(Vector3 place)
{
    // The place becomes a share of the shaded area and then a texel: with a corner at 0, a size of
    // 1000 and a picture 100 wide, x = 250 gives 0.25 and texel 25. Nothing clamps it, so the
    // place has to lie within that area.
    const Surroundings& around = World::GetSurroundings();
    const auto picture = around.shade;
    const Vector2 on = (Vector2(place.x, place.z) - around.shadeCorner) / around.shadeSize *
                       Vector2(float(picture->GetWidth()), float(picture->GetHeight()));
    return picture->GetPixel(ToInt(on.x), ToInt(on.y)).a;
}

TEST_F(SightTest, FogLiesWhereTheOwnSideSeesNothing)
{
    Object::Make("scouts")->Add<ScoutManager>();
    Camera().SetViewParam({.target = {Meadow.x, Meadow.z}, .distance = 650});
    const Vector3 east(300, 0, 0), north(0, 0, 200);
    Enter({Unit(Id(Me, 1), {Meadow.x, Meadow.z}), Unit(Id(Me, 2), {Meadow.x + east.x, Meadow.z}),
           Unit(Id(Foe), {Meadow.x, Meadow.z + north.z})});
    Pass(2);
    EXPECT_EQ(DarknessAt(Meadow), 0);
    EXPECT_EQ(DarknessAt(Meadow + east), 0);
    // The middle is 150 away from both units, farther than either of them sees.
    EXPECT_EQ(DarknessAt(Meadow + east * 0.5f), 1);
    Tell(MoveToLeave::Data{.leaveList = {Id(Me, 2)}});
    Pass(2);
    EXPECT_EQ(DarknessAt(Meadow), 0);
}

TEST_F(SightTest, TheOwnSideSeesWhatIsNear)
{
    Object::Make("scouts")->Add<ScoutManager>();
    const auto far = [](int32_t instance, float east) { return Unit(Id(Foe, instance), {1100 + east, 1700}); };
    EnterAttr shooter = far(3, 300);
    EnterAttr scout = Unit(Id(Foe, 4), {1100, 1720}, 1002);
    // He stands 20 away, nearer than the enemy at 30 who is seen, so it isn't the distance that
    // hides him.
    scout.objAttr.curState.value |= 1 << MapObjState::SpecialBehavior1; // in hiding
    Enter({Unit(Id(Me), {1100, 1700}), far(1, 30), far(2, 120), far(5, -58), shooter, scout});
    Pass(1);
    EXPECT_FALSE(Find(Id(Foe, 4))->Exposed());
    EXPECT_TRUE(Find(Id(Me))->Exposed());
    EXPECT_TRUE(Find(Id(Foe, 1))->Exposed());
    EXPECT_FALSE(Find(Id(Foe, 2))->Exposed());
    EXPECT_FALSE(Find(Id(Foe, 3))->Exposed());
    // Squares reach a little further than the eye: who makes the game can compare the two.
    EXPECT_TRUE(Find(Id(Foe, 5))->Exposed());
    Device::Handle({.kind = InputEvent::Kind::KeyDown, .key = engine::Key::ControlG});
    Pass(1);
    EXPECT_FALSE(Find(Id(Foe, 5))->Exposed());
    EXPECT_TRUE(Find(Id(Foe, 1))->Exposed());
    // News of others make nobody vanish, not even for a moment.
    bool stays = false;
    const auto relations = DiplomacyManager::Instance();
    // The listener looks while the news is being told, which catches a gap that would be over once
    // Tell returns. If it is never called, stays remains false and the test fails.
    relations->OnDiplomacyChange.Add(&*relations, [&] { stays = Find(Id(Foe, 1))->Exposed(); });
    Tell(RelationChange::Data{.addenemies = {33}});
    EXPECT_TRUE(stays);
    // Whoever shoots at the own side is seen.
    Find(Id(Foe, 3))->SetState(1 << MapObjState::ATTACK);
    Find(Id(Foe, 3))->SetAttackTarget(Id(Me), {1100, 1700}, false);
    Pass(1);
    EXPECT_TRUE(Find(Id(Foe, 3))->Exposed());
}
