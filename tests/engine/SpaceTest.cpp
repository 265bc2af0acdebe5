/*
 * Pins down the conventions of space: which way angles turn, how numbers are cut to integers, how
 * screen and world map onto each other, what a ray hits and how wreck parts fly. Objects are made
 * afresh in each test and placed by hand, so the expected figures can be worked out on paper. The
 * camera test also needs the fixed screen size that the fixture sets.
 */
#include "tests/engine/EngineTest.h"

#include "engine/device/Screen.h"
#include "engine/space/Camera.h"
#include "engine/space/Collider.h"
#include "engine/space/Wreck.h"

#include <cmath>
#include <limits>

namespace {

class SpaceTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        // The camera test counts on this size: half of it, 800 by 450, turns pixels into the range
        // from -1 to 1.
        Screen::SetSize({1600, 900});
    }
    static void ExpectNear(Vector3 a, Vector3 b, float most = 1e-3f)
    {
        EXPECT_LT(glm::distance(a, b), most) << a.x << " " << a.y << " " << a.z;
    }
};

TEST_F(SpaceTest, PitchLooksDownAndYawTurnsNorthTowardsEast)
{
    const Vector3 north(0, 0, 1);
    ExpectNear(FromEuler({90, 0, 0}) * north, {0, -1, 0});
    ExpectNear(FromEuler({0, 90, 0}) * north, {1, 0, 0});
    ExpectNear(FromEuler({0, 0, 90}) * Vector3(1, 0, 0), {0, 1, 0});
    // Roll first, yaw last.
    ExpectNear(FromEuler({30, 90, 90}) * Vector3(1, 0, 0), {0.5f, std::cos(glm::radians(30.f)), 0});

    // Angles come back between 0 and 360, so -10 becomes 350. A pitch beyond 90 is told as another
    // turn to the same place: 100 becomes 80 with yaw and roll at 180. Straight down or up, yaw
    // and roll turn about the same axis, so roll becomes 0 and yaw takes it in: 50 - 20 = 30 at
    // 90, 50 + 20 = 70 at -90.
    struct {
        Vector3 in, out;
    } const cases[] = {
        {{10, 20, 30}, {10, 20, 30}}, {{-10, -20, -30}, {350, 340, 330}}, {{100, 0, 0}, {80, 180, 180}},
        {{90, 50, 20}, {90, 30, 0}},  {{-90, 50, 20}, {270, 70, 0}},      {{0, 360, 0}, {0, 0, 0}},
    };
    for (const auto& each : cases)
        ExpectNear(ToEuler(FromEuler(each.in)), each.out, 0.1f);
}

TEST_F(SpaceTest, LookingAtAPointTurnsForwardThere)
{
    auto object = Object::Make("a");
    object->SetPosition({1, 2, 3});
    // The second and third points lie straight above and below, where the view runs along the up
    // axis and gives no sideways direction by itself.
    for (const Vector3 to : {Vector3(5, 2, 3), Vector3(1, 9, 3), Vector3(1, -9, 3), Vector3(0, 0, 0)}) {
        object->LookAt(to);
        ExpectNear(object->Forward(), Normalized(to - Vector3(1, 2, 3)));
    }
}

TEST_F(SpaceTest, AFloatIsCutKeptInRangeAndNeverNothing)
{
    struct {
        double in;
        int32_t out;
    } const cases[] = {{2.9, 2},
                       {-2.9, -2},
                       {1e10, 2147483647},
                       {-1e10, -2147483647 - 1},
                       {2147483647.5, 2147483647},
                       {INFINITY, 2147483647},
                       {NAN, 0}};
    for (const auto& each : cases)
        EXPECT_EQ(ToInt(each.in), each.out) << each.in;
    // 9.3e18 lies just above the largest 64-bit value, about 9.22e18.
    EXPECT_EQ(ToLong(9.3e18), std::numeric_limits<int64_t>::max());
}

TEST_F(SpaceTest, ACameraLeadsFromScreenToWorldAndBack)
{
    auto camera = Object::Make("camera")->Add<Camera>();
    camera->Owner().SetPosition({10, 20, -30});
    camera->Owner().SetEuler({30, 45, 0});
    // The same round trip has to hold with an orthographicSize of zero and with a positive one.
    for (const float size : {0.f, 12.f}) {
        camera->orthographicSize = size;
        // The third number is the depth in front of the camera, and it has to survive the way back
        // as well.
        const Vector3 place = camera->ToWorld({400, 700, 25});
        ExpectNear(camera->ToScreen(place), {400, 700, 25}, 0.05f);
        const Ray ray = camera->RayThrough({400, 700});
        ExpectNear(Normalized(place - ray.origin), ray.direction);

        // What draws agrees with what picks.
        const Vector4 clip = camera->Projection() * camera->View() * Vector4(place, 1);
        EXPECT_NEAR(clip.x / clip.w, 400 / 800.f - 1, 1e-3);
        EXPECT_NEAR(clip.y / clip.w, 700 / 450.f - 1, 1e-3);
    }
    // A point behind the camera keeps its negative depth, by which callers can tell it from one in
    // front.
    const Vector3 behind = camera->Owner().Position() - camera->Owner().Forward() * 5.f;
    EXPECT_NEAR(camera->ToScreen(behind).z, -5, 1e-3);
    // The interface counts from the top: 900 - 700 = 200.
    EXPECT_EQ(Screen::ToUi({400, 700}), Vector2(400, 200));
}

TEST_F(SpaceTest, ARayHitsTheNearestThatIsThere)
{
    const auto box = [](const char* name, float z) {
        auto collider = Object::Make(name)->Add<BoxCollider>();
        collider->Owner().SetPosition({0, 0, z});
        return collider;
    };
    // The three boxes at 1, 2 and 3 stand nearer than the one that should be hit, each ruled out
    // in its own way.
    auto disabled = box("disabled", 1);
    disabled->enabled = false;
    box("hidden", 2)->Owner().SetActive(false);
    auto turned = box("turned", 6);
    turned->Owner().SetEuler({0, 45, 0});
    turned->Owner().SetLocalScale(Vector3(2));
    auto chip = Object::Make("chip")->Add<SphereCollider>();
    chip->Owner().SetPosition({0, 0.2f, 10});
    chip->layer = "chips";
    // No frame runs before the ray is cast, so a destroyed object has to be passed over at once.
    box("gone", 3)->Owner().Destroy();

    const Ray ray{{0, 0, 0}, {0, 0, 1}};
    const RayHit hit = CastRay(ray);
    EXPECT_EQ(hit.collider, turned);
    // Scaled by 2, the box reaches 1 from its centre to each side. Turned by 45 degrees, it points
    // an edge at the ray, the square root of 2 before its centre.
    EXPECT_NEAR(hit.distance, 6 - std::sqrt(2.f), 1e-4);
    EXPECT_EQ(CastRay(ray, "chips").collider, chip);
    // The sphere's near side lies beyond 9, so the ray ends before it.
    EXPECT_FALSE(CastRay(ray, "chips", 9));
    EXPECT_FALSE(CastRay({{0, 0, 0}, {0, 0, -1}}));
}

TEST_F(SpaceTest, AnExplosionThrowsTheNearPartsUpAndTheyComeToRest)
{
    auto wreck = Object::Make("wreck");
    const auto part = [&](float x) {
        auto made = Object::Make("part", wreck)->Add<WreckPart>();
        made->Owner().SetPosition({x, 0, 0});
        return made;
    };
    auto near = part(1), far = part(50);
    Explode(*wreck, {0, 0, 0}, 1000, 10, 1);
    Frames(0.2);
    EXPECT_GT(near->Owner().Position().y, 0.5f);
    EXPECT_GT(near->Owner().Position().x, 1.5f);
    Frames(20);
    const Vector3 rest = near->Owner().Position();
    // At rest means exactly the same position a frame later, not merely a slow drift.
    Frame();
    EXPECT_EQ(near->Owner().Position(), rest);
    EXPECT_EQ(rest.y, 0);
    EXPECT_EQ(far->Owner().Position(), Vector3(50, 0, 0));
}

}
