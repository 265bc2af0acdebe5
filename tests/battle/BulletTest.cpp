#include "client/battle/view/Bullet.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Trajectory, LeadsToItsTarget)
{
    struct Case {
        const char* what;
        Vector3 target;
        float gravity = -20;
    };
    const Case cases[] = {
        {"near", {30, 0, 40}},        {"at the end of the reach", {0, 0, 204}},  {"too far for its speed", {0, 0, 300}},
        {"an aircraft", {60, 50, 0}}, {"higher than it can climb", {5, 150, 0}}, {"straight above", {0, 50, 0}},
        {"below", {0, -30, 20}},      {"without gravity", {80, 3, 10}, 0},       {"its own place", {0, 0, 0}}};
    for (const Case& each : cases) {
        const Vector3 gun(100, 2, 100), target = gun + each.target;
        const Trajectory way = Trajectory::Find(gun, target, 64, each.gravity);
        EXPECT_LT(glm::distance(gun + way.At(way.lifeTime), target), 0.2f) << each.what;
        EXPECT_LT(way.lifeTime, 12) << each.what;
    }
}
