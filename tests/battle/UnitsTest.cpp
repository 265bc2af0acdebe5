/*
 * Drives battle units, effects and show objects through simulated messages and time steps, then
 * checks positions, turns, visibility and spawned objects. Most cases enter units, change their
 * state or tell a message, let time run with Pass, and look the results up again by id or in the
 * scene. Effects are sampled at moments chosen on both sides of a change, so the lengths of the
 * Pass calls are part of what is tested. Long flights are stepped in tenths of a second, because
 * their checks concern the whole path and not just its end.
 */
#include "client/battle/objects/StackedModels.h"
#include "client/battle/view/ScoutCarPresenter.h"
#include "client/battle/view/ShipPresenter.h"
#include "client/battle/view/TransportPresenter.h"
#include "client/battle/view/effects/NuclearExplode.h"
#include "client/battle/view/effects/ParticleSpawner.h"
#include "client/battle/view/effects/PathFly.h"
#include "client/battle/view/effects/SimBullet.h"
#include "engine/Scene.h"
#include "engine/assets/Prefab.h"
#include "engine/device/Device.h"
#include "engine/draw/Window.h"
#include "engine/model/AnimationPlayer.h"
#include "engine/model/Renderer.h"
#include "protocol/messages/client/attack.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "tests/fixtures/OnMap.h"

#include <set>

class UnitsTest : public WithObjects {
protected:
    static constexpr Vector2D Place{500, 500};

    // Enters the unit at Place under Id(Me), which is how the tests and Attack find it afterwards.
    // The caller must pick a T that fits the weapon number, such as PlanePresenter for 1101 or
    // ShipPresenter for 1201.
    template <class T>
    Ref<T> Make(int32_t weapon)
    {
        Enter({Unit(Id(Me), Place, weapon)});
        Pass(0.1);
        return Find(Id(Me))->CurrentPresenter().As<T>();
    }
    static void Attack(const MapObjId& target)
    {
        // The target is set before the state, so it is already known when the unit turns to
        // attacking. States are bits in a mask, hence the shift.
        Find(Id(Me))->SetAttackTarget(target, Place, false);
        Find(Id(Me))->SetState(1 << MapObjState::ATTACK);
    }
    static bool IsDrawn(const MapObjId& id)
    {
        // An id that is no longer on the map counts as not drawn, since the first test stops the
        // second from using an empty result. The first Renderer below the unit stands for its
        // whole model.
        return Find(id) && Find(id)->CurrentPresenter()->GetGameObject().GetBelow<Renderer>()->enabled;
    }
};

TEST_F(UnitsTest, OfUnitsThatStandOnOneAnotherOneCanBeSeenAlone)
{
    Object::Make("keys")->Add<StackedModels>();
    // Units 1 to 3 share kind and place and so form the stack; 4 differs by weapon, 5 by two units
    // of distance, and the last by its owner.
    Enter({Unit(Id(Me, 1), Place), Unit(Id(Me, 2), Place), Unit(Id(Me, 3), Place), Unit(Id(Me, 4), Place, 1001),
           Unit(Id(Me, 5), {Place.x + 2, Place.y}), Unit(Id(Foe), Place)});
    Find(Id(Foe))->SetExposed(true);
    Pass(0.1);
    const auto shown = [] {
        std::set<int32_t> units;
        for (int32_t each = 1; each <= 5; each++)
            if (IsDrawn(Id(Me, each))) units.insert(each);
        return units;
    };
    Device::OtherKey().Raise(Key::Left);
    const std::set<int32_t> some = shown();
    // One of the units 1 to 3, plus 4 and 5.
    EXPECT_EQ(some.size(), 3u);
    EXPECT_TRUE(some.contains(4) && some.contains(5)) << "another kind, and another place";
    EXPECT_TRUE(IsDrawn(Id(Foe))) << "another player's";
    Device::OtherKey().Raise(Key::Right);
    EXPECT_EQ(shown().size(), 5u);

    // Nobody loses sight of who marches off, or is left alone.
    Device::OtherKey().Raise(Key::Left);
    // The set is ordered, so its first element is the stacked unit that stayed visible, whichever
    // of 1 to 3 that is. The other one is hidden at this point: 2 if the first is 1, otherwise 1.
    const int32_t first = *some.begin(), second = first == 1 ? 2 : 1;
    Find(Id(Me, second))->SetTransformPos({Place.x, 0, Place.y + 1});
    Pass(0.1);
    EXPECT_TRUE(shown().contains(second));
    // Drawn now are the first, the one that moved away, 4 and 5; the third of the stack is still
    // hidden.
    EXPECT_EQ(shown().size(), 4u);
    Tell(MoveToLeave::Data{.leaveList = {Id(Me, first)}});
    Pass(0.1);
    // The visible unit has left and the last hidden one takes its place, so the count stays at
    // four.
    EXPECT_EQ(shown().size(), 4u);
}

TEST_F(UnitsTest, AFallenUnitNeitherHidesTheLivingNorStandsThereAgain)
{
    Object::Make("keys")->Add<StackedModels>();
    Enter({Unit(Id(Me, 1), Place), Unit(Id(Me, 2), Place), Unit(Id(Me, 3), Place)});
    Pass(0.1);
    Device::OtherKey().Raise(Key::Left);
    std::vector<MapObjId> hidden;
    for (int32_t each = 1; each <= 3; each++)
        if (!IsDrawn(Id(Me, each))) hidden.push_back(Id(Me, each));
    ASSERT_EQ(hidden.size(), 2u);
    // The instances 1, 2 and 3 add up to 6, so taking away the two hidden ones leaves the visible
    // one: with 2 and 3 hidden, 6 - 2 - 3 = 1. This relies on exactly two being hidden, which the
    // assertion above ensures.
    const MapObjId shown = Id(Me, 6 - hidden[0].instance - hidden[1].instance);
    // The visible unit and one hidden unit fall, so hidden[1] is the sole survivor and must come
    // into view.
    for (const MapObjId& fallen : {shown, hidden[0]})
        Find(fallen)->SetState(1 << MapObjState::DEAD);
    Pass(0.1);
    EXPECT_TRUE(IsDrawn(hidden[1]));
    Device::OtherKey().Raise(Key::Right);
    EXPECT_FALSE(IsDrawn(hidden[0]));
}

// The player taps an aircraft where he sees it.
TEST_F(UnitsTest, AnAircraftTakesItsObjectAlong)
{
    const auto plane = Make<PlanePresenter>(1101);
    float farthest = 0, flown = 0;
    for (int i = 0; i < 200; i++) {
        const Vector3 before = Find(Id(Me))->TransformPos();
        Pass(0.1);
        EXPECT_EQ(Find(Id(Me))->TransformPos(), plane->Owner().Position());
        // Adds up the short distances of 200 steps, 20 seconds in all. A long path together with a
        // small greatest distance shows that the aircraft flies about without leaving its place.
        flown += glm::distance(before, plane->Owner().Position());
        farthest = std::max(farthest, Off(Id(Me), {Place.x, Place.y}));
    }
    EXPECT_GT(flown, 100);
    EXPECT_LT(farthest, 90);
}

TEST_F(UnitsTest, AnAircraftCirclesOverWhatItGuards)
{
    const auto plane = Make<PlanePresenter>(1101);
    plane->PlayMoving(); // there
    Find(Id(Me))->SetState(1 << MapObjState::SpecialBehavior1);
    const Vector3 before = plane->Owner().Position();
    Pass(1);
    EXPECT_GT(glm::distance(before, plane->Owner().Position()), 5);
}

TEST_F(UnitsTest, AircraftHitWhatLiesOnTheirWay)
{
    // The first entry spells out std::pair so that the element type can be deduced; the second can
    // then be plain braces.
    for (const auto& [weapon, range] : {std::pair(1101, 30), {1102, 10}}) {
        Enter({Unit(Id(Foe), {Place.x + float(range), Place.y})});
        Make<PlanePresenter>(weapon);
        Attack(Id(Foe));
        // A bullet lives through several steps, and the set counts its address once. A later
        // bullet at a reused address adds nothing, so the size is a lower bound.
        std::set<const Bullet*> shots;
        for (int i = 0; i < 300; i++) {
            Pass(0.1);
            // It stays around its own place, and its sight with it.
            EXPECT_LT(Off(Id(Me), {Place.x, Place.y}), 75);
            for (const auto& shot : Scene::GetAll<Bullet>())
                shots.insert(shot.Address());
        }
        EXPECT_GT(shots.size(), 3u) << weapon;
        // Both units leave so that the next weapon can enter them again under the same ids.
        Tell(MoveToLeave::Data{.leaveList = {Id(Me), Id(Foe)}});
    }
}

TEST_F(UnitsTest, ABomberBombardsAPlaceBelowItsLoops)
{
    Make<PlanePresenter>(1102);
    MapStartAoeAttack::Data order{.attackerId = Id(Me), .targetPos = {Place.x - 9, Place.y - 6}};
    order.curState.value = 1 << MapObjState::ATTACK | 1 << MapObjState::SpecialBehavior2;
    Tell(order);
    Ref<Bullet> bomb;
    // Waits up to 15 seconds but stops at the first bomb, so the distance below is measured in the
    // step where the bomb appears.
    for (int i = 0; i < 150 && !bomb; i++) {
        Pass(0.1);
        bomb = Scene::Get<Bullet>();
    }
    ASSERT_TRUE(bomb);
    EXPECT_LT(Off(Id(Me), {Place.x - 9, Place.y - 6}), 35);
}

TEST_F(UnitsTest, AShipFiresOverItsSideAndSwingsBackWhenItSails)
{
    Enter({Unit(Id(Foe), {Place.x, Place.y + 60})});
    const auto ship = Make<ShipPresenter>(1201);
    Attack(Id(Foe));
    Pass(4);
    EXPECT_NEAR(ship->Owner().LocalEuler().y, 77, 0.5f);
    // Idling alone must not turn the ship back; the angle holds until PlayMoving is called.
    Find(Id(Me))->SetState(1 << MapObjState::IDLE);
    Pass(1.5);
    EXPECT_NEAR(ship->Owner().LocalEuler().y, 77, 0.5f);
    ship->PlayMoving();
    Pass(1.5);
    EXPECT_NEAR(ship->Owner().LocalEuler().y, 0, 0.5f);
}

TEST_F(UnitsTest, AScoutCarShowsThatItHasBeenFoundForAWhile)
{
    const auto car = Make<ScoutCarPresenter>(1002);
    car->PlayScan();
    EXPECT_TRUE(car->_scanCircle->IsActive());
    car->EndScanning();
    EXPECT_FALSE(car->_scanCircle->IsActive());
    car->PlayBeScaned();
    Pass(2);
    car->PlayBeScaned(); // the server tells it again with each change
    Pass(2);
    EXPECT_TRUE(car->_beScanedEffect->IsActive());
    // The effect was still on 2 seconds after the second call and must be off 3.5 seconds after
    // it.
    Pass(1.5);
    EXPECT_FALSE(car->_beScanedEffect->IsActive());
}

TEST_F(UnitsTest, ATransportPlaneDropsSuppliesUntilItDoesSomethingElse)
{
    const auto plane = Make<TransportPresenter>(1103);
    std::set<const Object*> dropped;
    const auto fly = [&](int tenths) {
        for (int i = 0; i < tenths; i++) {
            Pass(0.1);
            // Asks for supplies once in every ten steps, at i = 5, 15, 25 and so on, which makes
            // seven calls in the 70 steps below.
            if (i % 10 == 5) plane->StartSupply();
            if (const auto supplies = Scene::Find("supplies")) dropped.insert(supplies.Address());
        }
    };
    fly(70);
    EXPECT_GE(dropped.size(), 1u);
    plane->PlayMoving();
    Pass(6);
    EXPECT_FALSE(Scene::Find("supplies"));
}

TEST_F(UnitsTest, AnAircraftThatIsShotDownHitsTheGroundBeforeItsObjectGoes)
{
    Make<PlanePresenter>(1101);
    Find(Id(Me))->SetState(1 << MapObjState::DEAD);
    Pass(2);
    EXPECT_FALSE(Find(Id(Me))->Owner().FindFirst("explosion"));
    Pass(2);
    const Ref<Object> explosion = Find(Id(Me))->Owner().FindFirst("explosion");
    ASSERT_TRUE(explosion);
    EXPECT_NEAR(explosion->Position().y, 0, 1.5f);
    // The explosion hangs below the unit, so a parent scale other than 1 would change its size
    // too.
    EXPECT_EQ(explosion->Parent()->LocalScale(), Vector3(1));
}

// Two cities in the area, one of them protected, and one in another area.
TEST_F(OnMap, ANuclearStrikeHitsWhatStandsInItsArea)
{
    const auto& areas = TerrainDatabase::MapSet()->_subarea.subarea;
    // Returns the first key that the map lists for an area. The area must occur in the map,
    // because the result of the search is used directly.
    const auto in = [&](int area) {
        return std::ranges::find_if(areas, [&](auto& each) { return each.second == area; })->first;
    };
    std::vector<EnterAttr> cities;
    for (int i = 0; i < 3; i++) {
        cities.push_back(Unit(Id(Foe, i + 1), {Meadow.x + float(i) * 50, Meadow.z}, 2005));
        cities.back().belong = in(i == 2 ? 2 : 1);
    }
    cities[1].objAttr.nbuffs.push_back(Share(PNBuff{.buffId = 2, .lifetime = 100}));
    Enter(cities);
    const Ref<Object> strike = Object::Make("strike");
    strike->Add<NuclearExplode>()->NuClearFireAreaId = 1;
    strike->Get<NuclearExplode>()->_effectHit = std::make_shared<Prefab>("object hit\n    ParticleSpawner");
    // Hit and miss share one prefab, so the child count does not depend on which of the two a city
    // gets.
    strike->Get<NuclearExplode>()->_effectMiss = strike->Get<NuclearExplode>()->_effectHit;
    Pass(3);
    EXPECT_EQ(strike->ChildCount(), 2u); // with the first explosion
    EXPECT_EQ(strike->Child(1)->Get<ParticleSpawner>()->scale, 2);
}

TEST_F(UnitsTest, TheRocketStandsInItsLauncherUntilItIsFired)
{
    const Ref<Object> launcher = Prefab("object launcher\n"
                                        "    NuclearController _rocketObj=rocket _time=2 _toY=90\n"
                                        "    object rocket position=\"0 3 0\"")
                                     .Make();
    const Ref<Object> rocket = launcher->Find("rocket");
    const auto news = [&](int32_t resource) {
        Tell(NuclearCityMessageBroadcastRes::Data{.messageType = 6, .resource = resource});
    };
    news(99);
    EXPECT_FALSE(rocket->IsActive());
    news(100);
    EXPECT_TRUE(rocket->IsActive());
    Tell(LogicNuclearBombAttackRes::Data{.areaId = 1});
    // The same news would hide a waiting rocket, as 99 did above, so the launch has to be told
    // first.
    news(0); // it is on its way
    Pass(1.5);
    EXPECT_TRUE(rocket->IsActive());
    EXPECT_GT(rocket->Position().y, 40);
    // Now 2.5 seconds after the launch, past the _time of 2, the rocket is gone.
    Pass(1);
    EXPECT_FALSE(rocket->IsActive());
    news(100);
    // The flight moved the rocket upwards, so it has to be put back at its starting position
    // before it is shown again.
    EXPECT_EQ(rocket->LocalPosition(), Vector3(0, 3, 0));
}

TEST_F(ClientTest, AShellForShowFliesALowArc)
{
    const auto shot = std::make_shared<Prefab>("object shot\n    SimBullet");
    const Ref<SimBullet> bullet = shot->Make()->Get<SimBullet>();
    bullet->_groundHit = std::make_shared<Prefab>("object hit");
    bullet->Fly({0, 2, 0}, {0, 0, 64}, false);
    Pass(0.5);
    // The arc is 0.15 of the distance high: 0.15 * 64 = 9.6 after half a second.
    EXPECT_NEAR(bullet->Owner().Position().y, 0.15f * 64, 0.5f);
    Pass(0.6);
    EXPECT_FALSE(bullet);
    ASSERT_TRUE(Scene::Find("hit"));
    EXPECT_EQ(Scene::Find("hit")->Position(), Vector3(0, 0, 64));
}

TEST_F(ClientTest, AModelForShowIdlesFacesNorthAndGoes)
{
    const Ref<Object> model = Prefab("object model\n"
                                     "    SimTroop _animation=.\n"
                                     "    SimParticle _duration=2\n"
                                     "    AssetsValidator\n"
                                     "    AnimationPlayer\n"
                                     "        clip idle 1\n"
                                     "    object wall\n"
                                     "        FixForward")
                                  .Make();
    model->SetRotation(FromEuler({0, 90, 0}));
    Pass(1);
    EXPECT_TRUE(model->Get<AnimationPlayer>()->IsPlaying("idle"));
    // The root is turned by 90 degrees, yet the wall must still look along positive z.
    EXPECT_NEAR(model->Find("wall")->Forward().z, 1, 0.01f);
    // This brings the total to 2.1 seconds, just past the _duration of 2.
    Pass(1.1);
    EXPECT_FALSE(model);
}

TEST_F(ClientTest, AFlightPassesItsPosesInTime)
{
    const Quaternion east = FromEuler({0, 90, 0});
    // The last number of a pose is the time of the leg that leads to it, so the poses are reached
    // after 0, 1, 3 and 4 seconds. A quaternion and its negative describe the same rotation, so
    // -east must not cause a turn.
    const std::vector<PathFly::MyTransform> poses = {
        {{0, 0, 0}, NoRotation, 0}, {{10, 0, 0}, east, 1}, {{10, 0, 10}, -east, 2}, {{0, 5, 10}, east, 1}};
    const Ref<PathFly> flight = Object::Make("flight")->Add<PathFly>();
    int ends = 0;
    flight->StartFly(poses, [&] { ends++; });
    Pass(1);
    EXPECT_LT(glm::distance(flight->Owner().Position(), poses[1].position), 1);
    Pass(1); // the same rotation with another sign is no turn
    EXPECT_NEAR(flight->Owner().Euler().y, 90, 12);
    Pass(1);
    EXPECT_LT(glm::distance(flight->Owner().Position(), poses[2].position), 1);
    EXPECT_EQ(ends, 0);
    // At 4.1 seconds the flight is over: it rests exactly on the last pose and has called back
    // once.
    Pass(1.1);
    EXPECT_EQ(flight->Owner().Position(), poses[3].position);
    EXPECT_EQ(ends, 1);
    EXPECT_THROW(flight->StartFly({poses[0]}), std::runtime_error);
}
