#include "client/battle/view/ScoutCarPresenter.h"
#include "client/battle/view/ShipPresenter.h"
#include "client/battle/view/TransportPresenter.h"
#include "client/battle/view/effects/PathFly.h"
#include "engine/Scene.h"
#include "tests/battle/ObjectsTest.h"

#include <set>

class UnitsTest : public ObjectsTest {
protected:
    static constexpr Vector2D Place{500, 500};

    template <class T>
    Ref<T> Make(int32_t weapon)
    {
        Enter({Unit(Id(Me), Place, weapon)});
        Pass(0.1);
        return Find(Id(Me))->CurrentPresenter().As<T>();
    }
    static void Attack(const MapObjId& target)
    {
        Find(Id(Me))->SetAttackTarget(target, Place, false);
        Find(Id(Me))->SetState(1 << MapObjState::ATTACK);
    }
};

// The player taps an aircraft where he sees it.
TEST_F(UnitsTest, AnAircraftTakesItsObjectAlong)
{
    const auto plane = Make<PlanePresenter>(1101);
    float farthest = 0, flown = 0;
    for (int i = 0; i < 200; i++) {
        const Vector3 before = Find(Id(Me))->TransformPos();
        Pass(0.1);
        EXPECT_EQ(Find(Id(Me))->TransformPos(), plane->Owner().Position());
        flown += glm::distance(before, plane->Owner().Position());
        farthest = std::max(farthest, Off(Id(Me), {Place.x, Place.y}));
    }
    EXPECT_GT(flown, 300);
    EXPECT_LT(farthest, 90);
}

TEST_F(UnitsTest, AircraftHitWhatLiesOnTheirWay)
{
    Enter({Unit(Id(Foe), {Place.x + 15, Place.y})});
    for (const int32_t weapon : {1101, 1102}) {
        Make<PlanePresenter>(weapon);
        Attack(Id(Foe));
        std::set<const Bullet*> shots;
        for (int i = 0; i < 300; i++) {
            Pass(0.1);
            for (const auto& shot : Scene::GetAll<Bullet>())
                shots.insert(shot.Address());
        }
        EXPECT_GT(shots.size(), 3u) << weapon;
        Tell(MoveToLeave::Data{.leaveList = {Id(Me)}});
    }
}

TEST_F(UnitsTest, AShipFiresOverItsSideAndSwingsBack)
{
    Enter({Unit(Id(Foe), {Place.x, Place.y + 60})});
    const auto ship = Make<ShipPresenter>(1201);
    Attack(Id(Foe));
    Pass(4);
    EXPECT_NEAR(ship->Owner().LocalEuler().y, 77, 0.5f);
    Find(Id(Me))->SetState(1 << MapObjState::IDLE);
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

TEST_F(ClientTest, AFlightPassesItsPosesInTime)
{
    const Quaternion east = FromEuler({0, 90, 0});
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
    Pass(1.1);
    EXPECT_EQ(flight->Owner().Position(), poses[3].position);
    EXPECT_EQ(ends, 1);
    EXPECT_THROW(flight->StartFly({poses[0]}), std::runtime_error);
}
