/*
 * Checks that a computed trajectory ends at its target even where no ballistic path exists, and
 * that a bullet flying along one disappears on arrival.
 */
#include "client/battle/view/Bullet.h"
#include "tests/fixtures/ClientTest.h"

TEST(Trajectory, LeadsToItsTarget)
{
    struct Case {
        const char* what;
        Vector3 target;
        float gravity = -20;
        float speed = 64;
    };
    // Targets are offsets from the gun. With speed 64 and gravity 20 the reach on level ground is
    // 64 * 64 / 20 = 204.8, so 204 just fits and 300 does not. The greatest height is half of
    // that, 102.4, hence 150 is out of reach.
    const Case cases[] = {{"near", {30, 0, 40}},
                          {"at the end of the reach", {0, 0, 204}},
                          {"too far for its speed", {0, 0, 300}},
                          {"an aircraft", {60, 50, 0}},
                          {"higher than it can climb", {5, 150, 0}},
                          {"straight above", {0, 50, 0}},
                          {"below", {0, -30, 20}},
                          {"without gravity", {80, 3, 10}, 0},
                          {"its own place", {0, 0, 0}},
                          {"without speed", {0, 0, 80}, -20, 0}};
    for (const Case& each : cases) {
        const Vector3 gun(100, 2, 100), target = gun + each.target;
        const Trajectory way = Trajectory::Find(gun, target, each.speed, each.gravity);
        EXPECT_LT(glm::distance(gun + way.At(way.lifeTime), target), 0.2f) << each.what;
        EXPECT_LT(way.lifeTime, 12) << each.what;
    }
}

// Boats lie lower than the map.
TEST_F(ClientTest, ATorpedoReachesItsTargetUnderWater)
{
    const Ref<Bullet> torpedo = Object::Make("torpedo")->Add<Bullet>();
    torpedo->_isMissile = true;
    const Vector3 tube(0, -3, 0), hull(60, -3, 0);
    torpedo->Fly(tube, Trajectory::Find(tube, hull, 30, 0));
    // At speed 30 the 60 units take 2 seconds: after 1.9 it is at 57, after 2.2 it has to be gone.
    Pass(1.9);
    ASSERT_TRUE(torpedo);
    EXPECT_NEAR(torpedo->Owner().Position().x, 57, 2);
    Pass(0.3);
    EXPECT_FALSE(torpedo);
}
