/*
 * Checks how the terrain camera answers swipes, pinches and jumps, and when it asks the map server
 * for another view. The fixture first tells the player's place. Gestures then go in through the
 * touch manager or straight to the camera, time passes, and the tests compare the camera's target
 * and layer with the number and content of the view requests. One test also lays the ground around
 * the camera.
 */
#include "client/battle/camera/TouchManager.h"
#include "client/battle/map/TerrainLoader.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/ui/boxes/PanelTextDialog.h"
#include "engine/Loop.h"
#include "engine/device/Screen.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/ls/login.h"
#include "tests/fixtures/OnMap.h"
#include "toolkit/stage/Stage.h"

class CameraTest : public OnMap {
protected:
    CameraTest()
    {
        // The map server tells where the player is: before, nobody is asked for a view.
        EXPECT_EQ(server.Count<ChangeViewSet>(), 0);
        Tell(SynRoleView::Data{.mapId = {0, 0}, .view = {.target = {1100, 1700}, .distance = 140}});
    }

    static void Swipe(ui::Event::Phase phase, Vector2 moved = {0, 0})
    {
        // The gesture is raised directly on the touch manager, in the middle of the stage. Begin,
        // Move and End have to come in the order a real finger would give them.
        ui::Event gesture;
        gesture.phase = phase;
        gesture.place = ui::Stage::GetSize() / 2.f;
        gesture.moved = moved;
        TouchManager::Instance()->OnSwipe.Raise(gesture);
    }
};

TEST_F(CameraTest, TheMapFollowsTheFingerAndTheServerHearsWhereItRests)
{
    const Vector3 begin = Camera().TargetLogicPos();
    Swipe(ui::Event::Phase::Begin);
    Swipe(ui::Event::Phase::Move, {100, 0});
    const float moved = begin.x - Camera().TargetLogicPos().x;
    // Both places are projected with the camera as it stands now, so their distance is how far the
    // ground moved on the screen. The finger's 100 are stage units and need the scale to become
    // pixels.
    const float pixels = PixelOf(begin).x - PixelOf(Camera().TargetLogicPos()).x;
    EXPECT_NEAR(pixels, 100 * ui::Stage::GetScale(), 2);
    // Even an explicit request has to wait while the finger is down.
    Camera().RequestCameraViewSet();
    Pass(1);
    EXPECT_EQ(server.Count<ChangeViewSet>(), 0) << "while it moves";

    Swipe(ui::Event::Phase::Move, {100, 0});
    Swipe(ui::Event::Phase::End);
    Pass(5);
    // Two equal moves alone would give twice the distance, so what lies beyond that comes from the
    // glide after the release.
    EXPECT_GT(begin.x - Camera().TargetLogicPos().x, moved * 2.1f) << "it has some momentum";
    EXPECT_EQ(server.Count<ChangeViewSet>(), 1);
    EXPECT_EQ(server.Last<ChangeViewSet>()->view.target.x, Camera().TargetLogicPos().x);
}

// Land that has come into view is empty until the server has told of it.
TEST_F(CameraTest, SoonAfterASwipeTheMapRests)
{
    Swipe(ui::Event::Phase::Begin);
    for (int i = 0; i < 5; i++) {
        Swipe(ui::Event::Phase::Move, {120, 0});
        Pass(0.05);
    }
    Swipe(ui::Event::Phase::End);
    // The glide must be over within this time, as the server hears of the new place no sooner than
    // that.
    Pass(1.2);
    EXPECT_FALSE(Camera().Moving());
    EXPECT_EQ(server.Count<ChangeViewSet>(), 1);
}

// The window takes the touch away: its end never comes.
TEST_F(CameraTest, AWindowEndsASwipe)
{
    Swipe(ui::Event::Phase::Begin);
    Swipe(ui::Event::Phase::Move, {100, 0});
    UIManager::Instance()->ShowTextDialog("News", "Title");
    Pass(5);
    EXPECT_FALSE(Camera().Moving());
    EXPECT_EQ(server.Count<ChangeViewSet>(), 1);
}

TEST_F(CameraTest, RequestsAreMerged)
{
    Pass(1);
    // No time passes between these jumps, so they end in one request. The next jump comes too soon
    // after it and is held back for a moment, then sent with the place that is current by then.
    for (int i = 0; i < 3; i++)
        Camera().LookAtLogicPosImmediate({1000.f + static_cast<float>(i), 0, 1700});
    Settle();
    EXPECT_EQ(server.Count<ChangeViewSet>(), 1);
    Camera().LookAtLogicPosImmediate({900, 0, 1700});
    Settle();
    EXPECT_EQ(server.Count<ChangeViewSet>(), 1) << "not yet";
    Pass(0.2);
    EXPECT_EQ(server.Count<ChangeViewSet>(), 2);
    EXPECT_EQ(server.Last<ChangeViewSet>()->view.target.x, 900);
}

TEST_F(CameraTest, PinchesLeadFromLayerToLayer)
{
    Camera().SetViewParam({.target = {1100, 1700}, .distance = 0});
    ASSERT_EQ(Camera().LayerIndex(), 0);
    std::vector<std::pair<int, int>> changes;
    Camera().OnLayerChange.Add(&Camera(), [&](int32_t from, int32_t to) { changes.emplace_back(from, to); });
    // The second pinch falls into the change that the first began and must not add a step: one
    // change, from 0 to 1, is recorded.
    Camera().DoPinch(-10);
    Camera().DoPinch(-10); // it is still on its way
    Pass(6);
    EXPECT_EQ(changes, (std::vector<std::pair<int, int>>{{0, 1}}));
    // More pinches than there are layers, so the surplus ones must leave the camera at layer 4.
    for (int i = 0; i < 10; i++) {
        Camera().DoPinch(-10);
        Pass(6);
    }
    EXPECT_EQ(Camera().LayerIndex(), 4);
    Camera().DoPinch(10);
    Pass(6);
    EXPECT_EQ(Camera().LayerIndex(), 3);
}

TEST_F(CameraTest, TheServerHearsOnceOfAZoomAndNotOfSmallOnes)
{
    // Finds the ground under a pixel and tests whether the last request covers it. The y values of
    // the view stand for z on the map. The near edge is not tested.
    const auto asksFor = [this](Vector2 pixel) {
        const Vector3 place = Camera().ScreenToGroundPoint(pixel);
        const ViewParam& view = server.Last<ChangeViewSet>()->view;
        return place.x > view.bottomLeft.x && place.x < view.bottomLeft.x + view.viewSize.x &&
               place.z < view.bottomLeft.y + view.viewSize.y;
    };
    engine::Screen::SetSize({1600, 1200});
    Camera().DoPinch(-0.05f); // out of the nearest layer
    Pass(3);
    EXPECT_EQ(server.Count<ChangeViewSet>(), 1);
    // None of these small steps may cause a request, so the one before them must have asked for
    // more land than it showed.
    for (int i = 0; i < 6; i++) {
        Camera().DoPinch(-0.01f); // within the layer
        Pass(0.2);
    }
    EXPECT_EQ(server.Count<ChangeViewSet>(), 1);
    EXPECT_TRUE(asksFor({0, 1200}) && asksFor({1600, 1200})) << "it has told of all that this one shows";
}

// Without them nobody would see the enemies beside them, which are in the picture.
TEST_F(CameraTest, TheServerAlsoTellsOfScoutsBesideThePicture)
{
    Camera().LookAtLogicPosImmediate({900, 0, 1700});
    Pass(1);
    Vector2 low, size;
    Camera().CalculateVisibleRectInLogic(low, size, 0);
    const ViewParam& view = server.Last<ChangeViewSet>()->view;
    constexpr float Sight = 90;
    // The requested area has to reach more than 90 beyond the visible one on the left, the near
    // and the far side.
    EXPECT_LT(view.bottomLeft.x, low.x - Sight);
    EXPECT_LT(view.bottomLeft.y, low.y - Sight);
    EXPECT_GT(view.bottomLeft.y + view.viewSize.y, low.y + size.y + Sight);
}

TEST_F(CameraTest, AFingerThatRestsThrowsNothing)
{
    Swipe(ui::Event::Phase::Begin);
    Swipe(ui::Event::Phase::Move, {100, 0});
    const Vector3 place = Camera().TargetLogicPos();
    // The pause between the last move and the release is what matters: without it, the same swipe
    // would end in a glide.
    Pass(1);
    Swipe(ui::Event::Phase::End);
    Pass(3);
    EXPECT_EQ(Camera().TargetLogicPos(), place);
}

TEST_F(CameraTest, AJumpEndsAGlide)
{
    Camera().LookAtLogicPos({1500, 0, 1700});
    Pass(0.3);
    // A glide and a zoom are both under way when the jump comes. The jump must stop the glide, or
    // the target would drift off from 900, but let the zoom reach its distance.
    Camera().StartLayerTween(1);
    Camera().LookAtLogicPosImmediate({900, 0, 1700});
    Pass(2);
    EXPECT_EQ(Camera().TargetLogicPos(), Vector3(900, 0, 1700));
    EXPECT_EQ(Camera().GetViewParam().distance, Camera().Layer()._disMiddle) << "but not a zoom";
}

TEST_F(CameraTest, TheViewStaysOnTheMap)
{
    const float side = static_cast<float>(TerrainDatabase::Side()) * TerrainDatabase::BlockSide;
    // Each coordinate is judged by itself, and one that is off the map keeps its former value: x
    // stays at 1100, z becomes 200, and the height is dropped. Below, z is equal to the side,
    // which is already outside, so it stays at 200 while x changes.
    Camera().SetTargetLogicPos({-5, 7, 200});
    EXPECT_EQ(Camera().TargetLogicPos(), Vector3(1100, 0, 200));
    Camera().SetTargetLogicPos({100, 0, side});
    EXPECT_EQ(Camera().TargetLogicPos(), Vector3(100, 0, 200));
    const auto blocks = Camera().CalculateVisibleRectInBasicBlock(100);
    EXPECT_EQ(blocks, (TerrainCamera::Blocks{0, TerrainDatabase::Side() - 1, 0, TerrainDatabase::Side() - 1}));
}

// A battle begins only then.
TEST_F(CameraTest, TheGroundIsLaidAroundTheCamera)
{
    // The change goes into a copy, which then replaces the map in use as a whole.
    auto map = std::make_shared<MapDataSet>(*TerrainDatabase::MapSet());
    map->_map._cells[17 + 26 * 40]._mid = 200; // which no tile set knows
    TerrainDatabase::ChangeMap(map);
    Expect("terrain model of 200");
    Object::Make("ground")->Add<TerrainLoader>();
    Loop::Frame();
    EXPECT_FALSE(TerrainLoader::IsIdle());
    // The number of frames is limited, so a loader that never finishes fails the test instead of
    // hanging it.
    for (int i = 0; i < 100 && !TerrainLoader::IsIdle(); i++)
        Loop::Frame();
    EXPECT_TRUE(TerrainLoader::IsIdle());
}
