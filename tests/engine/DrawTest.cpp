/*
 * Draws into a 200 by 100 window without a screen and compares single pixels of the picture read
 * back. Canvas tests paint through Draw, while world tests place boxes and run a whole engine
 * frame through DrawWorld. Both leave their result in picture, which At reads, so a check needs a
 * draw before it. The surroundings and the quality level are global, so tests that change them set
 * them again before they end.
 */
#include "tests/engine/EngineTest.h"

#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Window.h"
#include "engine/model/DetailLevels.h"
#include "engine/model/ParticleSystem.h"
#include "engine/model/Quality.h"
#include "engine/model/Renderer.h"
#include "engine/model/Shapes.h"
#include "engine/model/World.h"
#include "engine/space/Camera.h"
#include "engine/text/TextLayout.h"

#include <functional>

namespace {

// White is whatever Colour is by default, and the tests count on that being full white, which as a
// tint leaves another colour unchanged.
const Colour Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, Black{0, 0, 0, 1}, White;

}

class DrawTest : public EngineTest {
protected:
    // The same size as in canvas.Begin, so one canvas unit is one pixel and the checks can name
    // pixels directly.
    std::unique_ptr<Window> window = Window::OpenWithoutScreen(200, 100);
    // Empty until the first Draw or DrawWorld. Its rows count from the bottom, so At reads y 0
    // from row 99.
    std::shared_ptr<Texture> picture;

    // From the top left.
    Colour At(Vector2 place) const { return picture->GetPixel(int(place.x), picture->GetHeight() - 1 - int(place.y)); }

    // Runs draw before it returns, so lambdas may capture locals by reference. The picture is
    // taken after End, so it holds the finished canvas.
    void Draw(const std::function<void(Canvas&)>& draw)
    {
        Canvas canvas;
        window->BeginFrame();
        canvas.Begin({200, 100});
        draw(canvas);
        canvas.End();
        picture = window->TakePicture();
    }
    void DrawWorld()
    {
        window->BeginFrame();
        Frame();
        picture = window->TakePicture();
    }
};

TEST_F(DrawTest, StatesHoldUntilTheirPop)
{
    Texture texture(2, 1);
    texture.SetPixel(0, 0, Red);
    texture.SetPixel(1, 0, Green);
    texture.SetFilter(Texture::Filter::Sharp);
    Draw([&](Canvas& canvas) {
        canvas.Push();
        // Set before the move and the scale, so the clip stays at 10 to 40 in window units. The
        // fill below covers 20 to 120 and is cut at 40: 15 is black, 25 red and 45 black again.
        canvas.Clip({10, 10, 30, 30});
        canvas.Move({20, 20});
        canvas.Scale({2, 2});
        canvas.Fill({0, 0, 50, 50}, Red);
        EXPECT_TRUE(canvas.Shows({0, 0, 5, 5}));
        // Shows takes the units in force here: 11 becomes 20 + 11 * 2 = 42, past the clip's end at
        // 40.
        EXPECT_FALSE(canvas.Shows({11, 0, 5, 5}));
        canvas.Pop();
        canvas.Push();
        canvas.Tint(Green);
        canvas.Alpha(0.5f);
        canvas.Fill({60, 10, 10, 10}, White);
        canvas.Pop();
        canvas.Push();
        canvas.Grey();
        // 0.587 is the usual weight of green in a brightness sum, so pure green turns into that
        // grey.
        canvas.Fill({80, 10, 10, 10}, Green);
        canvas.Pop();
        // Two pixels stretched over 40 units: the left one fills 100 to 120, the right one 120 to
        // 140. The sharp filter keeps them from blending.
        canvas.Image(texture, {100, 10, 40, 20});
        canvas.Image(texture, Rect{1, 0, 1, 1}, Rect{150, 10, 10, 10});
    });
    EXPECT_EQ(At({15, 15}), Black) << "left of what was drawn";
    EXPECT_EQ(At({25, 25}), Red);
    EXPECT_EQ(At({45, 25}), Black) << "clipped";
    EXPECT_NEAR(At({65, 15}).g, 0.5, 0.01);
    EXPECT_EQ(At({65, 15}).r, 0);
    EXPECT_NEAR(At({85, 15}).r, 0.587, 0.01);
    EXPECT_EQ(At({110, 20}), Red);
    EXPECT_EQ(At({130, 20}), Green);
    EXPECT_EQ(At({155, 15}), Green);
}

TEST_F(DrawTest, ClipsTurnWithWhatTheyCut)
{
    Draw([](Canvas& canvas) {
        canvas.Move({100, 50});
        canvas.Rotate(45);
        // The strip reaches 40 along and 10 across its turned axes. The point (125, 75) lies 35
        // along and 0 across, so it is kept. (125, 50) lies 18 across and (80, 65) 25 across, so
        // both are cut, though an upright box around the strip would let them through.
        canvas.Clip({-40, -10, 80, 20});
        canvas.Fill({-40, -40, 80, 80}, Red);
    });
    EXPECT_EQ(At({100, 50}), Red);
    EXPECT_EQ(At({125, 75}), Red) << "to the right, which now leads down";
    EXPECT_EQ(At({125, 50}), Black);
    EXPECT_EQ(At({80, 65}), Black);
}

// A half turn in several steps can end exactly there.
TEST_F(DrawTest, TextStandsOnItsHead)
{
    Draw([](Canvas& canvas) {
        canvas.Move({100, 50});
        // Turns the text about its own origin: the block that would reach right and down from
        // (100, 50) now reaches left and up.
        canvas.Scale({-1, -1});
        canvas.Text(TextLayout("█", {.size = 40, .colour = Red}), {});
    });
    EXPECT_EQ(At({90, 30}), Red);
    EXPECT_EQ(At({110, 30}), Black);
}

TEST_F(DrawTest, MoreTextThanTheAtlasHolds)
{
    // That makes 76 sizes of one solid block. The 75 before the last are red, so green in the
    // middle shows that the last one still got its glyph after the many before it.
    Draw([&](Canvas& canvas) {
        // Each as large as the picture, and black but for the last.
        for (int size = 400; size <= 700; size += 4)
            canvas.Text(TextLayout("█", {.size = float(size), .colour = size == 700 ? Green : Red}), {-60, -200});
    });
    EXPECT_EQ(At({100, 50}), Green);
}

TEST_F(DrawTest, PicturesSurviveTheirFile)
{
    Texture texture(3, 2);
    texture.SetPixel(0, 0, {1, 0, 0, 0.2f});
    texture.SetPixel(2, 1, Blue);
    const auto read = Texture::FromPng(texture.ToPng());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->GetPixel(0, 0), texture.GetPixel(0, 0)) << "the colour below a thin one too";
    EXPECT_EQ(read->GetPixel(2, 1), Blue);
    // Half a file and no bytes at all must both come back as an empty result, not as an exception.
    std::vector<uint8_t> cut = texture.ToPng();
    cut.resize(cut.size() / 2);
    EXPECT_FALSE(Texture::FromPng(cut));
    EXPECT_FALSE(Texture::FromPng({}));
}

class WorldTest : public DrawTest {
protected:
    Ref<Camera> camera = Object::Make("camera")->Add<Camera>();
    // The tint is white until a test changes it, so the colours written in the shapes come out as
    // they are.
    std::shared_ptr<Material> plain = std::make_shared<Material>(std::make_shared<Shader>("tint _Color #FFFFFF"));

    void SetUp() override
    {
        DrawTest::SetUp();
        // From here the middle of the view meets the ground near (4.7, 0, -0.2), about 14 away.
        // The slight turn to the east means that the camera's axes are not those of the world.
        camera->Owner().SetPosition({3, 10, -10});
        camera->Owner().SetEuler({45, 10, 0});
    }
    Ref<MeshRenderer> Put(const char* shapes, Vector3 place)
    {
        const auto renderer = Object::Make("thing")->Add<MeshRenderer>();
        renderer->mesh = MakeShapes(shapes);
        renderer->material = plain;
        renderer->Owner().SetPosition(place);
        return renderer;
    }
    // Hides the At of DrawTest, hence the full name in the call. It reads whatever is nearest
    // along the line of sight to that point, with the camera as it stands now.
    Colour At(Vector3 world) const { return DrawTest::At(Screen::ToUi(Vector2(camera->ToScreen(world)))); }
};

// East is right and north is up, the camera's points are where things are drawn, and the near hides the far.
TEST_F(WorldTest, ThingsAreDrawnWhereTheCameraSaysTheyAre)
{
    Put("box 1 1 1 #FF0000", {4, 0, 1});
    Put("box 1 1 1 #00FF00", {0, 0, 3});
    Put("box 1 1 1 #0000FF", {0, 0, 1.5f});
    DrawWorld();
    EXPECT_EQ(At({4, 0, 1}), Red);
    // The top of the green box. The line of sight passes the blue box's back edge at a height of
    // 1.2, well above its top at 0.5.
    EXPECT_EQ(At({0, 0.5f, 3}), Green);
    EXPECT_EQ(At({0, 0, 1.5f}), Blue);
    EXPECT_GT(camera->ToScreen({4, 0, 1}).x, camera->ToScreen({0, 0, 1}).x);
}

TEST_F(WorldTest, TheGroundDoesNotCutTheSmokeThatStandsOnIt)
{
    Put("box 20 1 20 #0000FF", {0, -0.5f, 0});
    const auto smoke = Object::Make("smoke")->Add<ParticleSystem>();
    smoke->material = plain;
    smoke->burst = 1;
    // With no rate, speed or radius, the burst leaves a single particle resting at the origin,
    // level with the ground's top.
    smoke->rate = smoke->speed = smoke->radius = 0;
    smoke->life = 100;
    smoke->size = smoke->endSize = 4;
    smoke->colour = smoke->endColour = Red;
    DrawWorld();
    // In a particle turned to the camera this point lies about 0.5 below the ground's top, where a
    // plain depth test would show blue.
    EXPECT_EQ(At({0, 0, -1}), Red);
    EXPECT_EQ(At({0, 0, -5}), Blue);
}

TEST_F(WorldTest, MaterialsAreSharedUntilAnOwnCopyIsAskedFor)
{
    const auto first = Put("box 1 1 1 #FFFFFF", {0, 0, 0}), second = Put("box 1 1 1 #FFFFFF", {3, 0, 0});
    plain->SetColour("_Color", Red);
    DrawWorld();
    EXPECT_EQ(At({0, 0, 0}), Red);
    EXPECT_EQ(At({3, 0, 0}), Red);
    second->OwnMaterial()->SetColour("_Color", Blue);
    second->OwnMaterial()->SetColour("_Missing", Green);
    DrawWorld();
    EXPECT_EQ(At({0, 0, 0}), Red);
    EXPECT_EQ(At({3, 0, 0}), Blue);
    EXPECT_FALSE(second->material->Has("_Missing"));
    // Made while the original is blue. The original turns green afterwards, and the copy must not
    // follow.
    const auto copy = second->Owner().Copy()->Get<MeshRenderer>();
    second->OwnMaterial()->SetColour("_Color", Green);
    EXPECT_EQ(copy->material->GetColour("_Color"), Blue) << "what was the original's own is not the copy's";
    first->material = nullptr;
    DrawWorld();
    EXPECT_EQ(At({0, 0, 0}), Black);
}

TEST_F(WorldTest, EqualThingsAreDrawnInOneCall)
{
    for (int i = 0; i < 500; i++)
        Put("box 0.1 0.1 0.1", {float(i % 25) * 0.2f, 0, float(i / 25) * 0.2f});
    // Without shadows there is no extra pass whose calls would be counted too.
    World::GetSurroundings().shadows = 0;
    // Taking the count also resets it, so this drops what earlier drawing left behind.
    gpu::TakeDrawCalls();
    DrawWorld();
    EXPECT_EQ(gpu::TakeDrawCalls(), 1);
    World::GetSurroundings() = {};
}

TEST_F(WorldTest, WhatStandsBesideThePictureIsDrawnForItsShadowAlone)
{
    const Vector3 edge = camera->ToWorld({0, Screen::Size().y / 2, 14});
    // The left edge of the view lies at x 0 on the screen. Two units further left, a box whose
    // corners reach 0.87 from its middle is wholly outside.
    Put("box 1 1 1", edge - camera->Owner().Right() * 2.f);
    for (const float shadows : {100.f, 0.f}) {
        World::GetSurroundings().shadows = shadows;
        gpu::TakeDrawCalls();
        DrawWorld();
        EXPECT_EQ(gpu::TakeDrawCalls() > 0, shadows > 0);
    }
    World::GetSurroundings() = {};
}

// A picture that reaches the card in the middle of a frame takes nobody's place there.
TEST_F(WorldTest, ANewPictureLeavesTheOthersAlone)
{
    const auto makePicture = [](Colour colour) {
        auto made = std::make_shared<Texture>(1, 1);
        made->SetPixel(0, 0, colour);
        return made;
    };
    Surroundings& around = World::GetSurroundings();
    around.shade = makePicture({0, 0, 0, 0});
    // At full darkness the empty pixel set above leaves the box red, while the white one set later
    // turns it black.
    around.shadeDarkness = 1;
    const auto thing = Put("box 1 1 1 #FFFFFF", {0, 0, 0});
    thing->material = std::make_shared<Material>(std::make_shared<Shader>("picture _MainTex"));
    thing->material->SetMainTexture(makePicture(Red));
    DrawWorld();
    EXPECT_EQ(At({0, 0, 0}), Red);
    around.shade = makePicture(White);
    DrawWorld();
    EXPECT_EQ(At({0, 0, 0}), Black);
    around = {};
}

TEST_F(WorldTest, WhatStandsStillIsNotDrawnAgain)
{
    // Ends the frame without taking a picture, since a picture asks for pixels even when nothing
    // has changed.
    const auto draws = [&] {
        gpu::TakeDrawCalls();
        window->BeginFrame();
        Frame();
        window->EndFrame();
        return gpu::TakeDrawCalls() > 0;
    };
    const auto thing = Put("box 1 1 1 #FF0000", {0, 0, 0});
    // The first of them also brought what is needed to the card.
    draws();
    draws();
    EXPECT_FALSE(draws());
    thing->Owner().SetPosition({3, 0, 0});
    EXPECT_TRUE(draws());
    EXPECT_FALSE(draws());
    // Nothing moved, but a change to the shared material must count as a change to the box as
    // well.
    plain->SetColour("_Color", {0, 1, 0, 1});
    EXPECT_TRUE(draws());
    // But it can be looked at.
    plain->SetColour("_Color", White);
    draws();
    DrawWorld();
    // The green tint had made the red box black, so red shows that the picture also has the latest
    // tint.
    EXPECT_EQ(At({3, 0, 0}), Red);
}

TEST_F(WorldTest, WhatNobodySeesCostsNoPixel)
{
    Put("box 1 1 1 #FF0000", {0, 0, 0});
    DrawWorld();
    EXPECT_EQ(At({0, 0, 0}), Red);
    // Green marks pixels that the world has not touched, so a frame drawn while unseen can be told
    // from a skipped one.
    Draw([](Canvas& canvas) { canvas.Fill({0, 0, 200, 100}, Green); });
    window->SetSeen(false);
    DrawWorld();
    EXPECT_EQ(At({0, 0, 0}), Green);
    window->SetSeen(true);
    DrawWorld();
    EXPECT_EQ(At({0, 0, 0}), Red);
}

TEST(Quality, FollowsLateFramesStepByStep)
{
    // Spreads the late frames evenly: with 3, the frames 0 to 2 of each ten are late.
    const auto pass = [](int frames, int lateOfTen) {
        for (int i = 0; i < frames; i++)
            Quality::Judge(i % 10 < lateOfTen);
        return Quality::GetLevel();
    };
    Quality::Choose(5);
    EXPECT_EQ(pass(1000, 3), 5) << "a hitch now and then";
    EXPECT_EQ(pass(40, 10), 4);
    // Far more late frames than the remaining levels need, so this also checks that the level
    // stops at 0.
    EXPECT_EQ(pass(1000, 10), 0);
    EXPECT_EQ(pass(2000, 0), 1) << "and up again";
    Quality::Choose(2);
    EXPECT_EQ(pass(2000, 0), 2) << "not above what was chosen";
    // The level outlives this test, and what runs later should not be held at 2.
    Quality::Choose(5);
}

TEST_F(WorldTest, ShowsOneLevelOfDetail)
{
    const auto fine = Put("box 1 1 1 #FF0000", {0, 0, 0}), plainer = Put("box 1 1 1 #00FF00", {0, 0, 0});
    const Ref<Object> unit = Object::Make("unit");
    fine->Owner().SetParent(unit);
    plainer->Owner().SetParent(unit);
    const auto levels = unit->Add<DetailLevels>();
    // Finest first. Each height belongs to the object at the same index and is the least size at
    // which that one is shown; below the last, nothing is.
    levels->levels = {&fine->Owner(), &plainer->Owner()};
    levels->heights = {0.2f, 0.02f};
    // With -1 the size decides. A forced 0 shows the fine box at a scale that would pick the
    // plainer one, and a forced 1 the reverse.
    const struct {
        int forced;
        float scale;
        Colour seen;
    } cases[] = {{-1, 4, Red}, {-1, 0.5f, Green}, {-1, 0.01f, Black}, {0, 0.5f, Red}, {1, 4, Green}};
    for (const auto& each : cases) {
        levels->Force(each.forced);
        unit->SetLocalScale(Vector3(each.scale));
        DrawWorld();
        EXPECT_EQ(At({0, 0, 0}), each.seen) << each.forced << ", " << each.scale;
    }
}
