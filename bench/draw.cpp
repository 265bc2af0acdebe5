/*
 * Measures the processor's share of drawing: a field of simple models, a screen full of panels
 * with text, and the layout of one text. The two drawing benchmarks open a window without a
 * screen, put a frame together in a lambda and run it twice before they count, so that what is
 * made on first use stays out of the result. SetText needs no window, as it stops at the layout.
 */
#include "bench/Allocations.h"

#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Window.h"
#include "engine/model/Renderer.h"
#include "engine/model/Shapes.h"
#include "engine/model/World.h"
#include "engine/space/Camera.h"
#include "engine/text/TextLayout.h"

#include <memory>

using namespace engine;

// The surface is tiny: what counts is the work before the graphics card.
static void DrawUnits(benchmark::State& state)
{
    const auto window = Window::OpenWithoutScreen(16, 9);
    const auto camera = Object::Make("camera")->Add<Camera>();
    camera->Owner().SetPosition({0, 300, -300});
    camera->Owner().SetEuler({45, 0, 0});
    camera->farthest = 2000;
    World::GetSurroundings().shadows = 0;
    for (int i = 0; i < state.range(0); i++) {
        const auto unit = Object::Make("unit");
        // Rows of 70, four apart, starting from the corner at -140: unit 75 stands at (-120, 0,
        // -136).
        unit->SetPosition({float(i % 70) * 4 - 140, 0, float(i / 70) * 4 - 140});
        unit->Add<MeshRenderer>()->mesh = MakeShapes("box 2 1 3");
        // A child of the unit with its own mesh, so each unit brings two renderers and a position
        // that depends on its parent's.
        const auto turret = Object::Make("turret", unit);
        turret->SetLocalPosition({0, 1, 0});
        turret->Add<MeshRenderer>()->mesh = MakeShapes("box 1 1 1");
    }
    auto frame = [&] {
        window->BeginFrame();
        Loop::Frame();
    };
    frame();
    frame();
    {
        // The inner block ends the count before the scene is cleared.
        const CountAllocations count(state);
        for (auto _ : state)
            frame();
    }
    Scene::Clear();
}
BENCHMARK(DrawUnits)->Arg(1000)->Arg(4000)->Unit(benchmark::kMillisecond);

static void DrawPanels(benchmark::State& state)
{
    const auto window = Window::OpenWithoutScreen(16, 9);
    Canvas canvas;
    // Laid out once, so the frames measure drawing the text and not setting it.
    const TextLayout text("Commander 指挥官 12,345", {.size = 22});
    auto frame = [&] {
        window->BeginFrame();
        canvas.Begin({1920, 1080});
        // Eight columns of 240 fill the width of 1920, and fifty rows of 21 take 1050 of the 1080
        // in height.
        for (int i = 0; i < 400; i++) {
            const Vector2 place(float(i % 8) * 240, float(i / 8) * 21);
            canvas.Fill({place.x, place.y, 230, 20}, Colour{0.2f, 0.3f, 0.3f, 1}, 6);
            canvas.Text(text, place);
        }
        canvas.End();
    };
    frame();
    frame();
    const CountAllocations count(state);
    for (auto _ : state)
        frame();
}
BENCHMARK(DrawPanels)->Unit(benchmark::kMillisecond);

static void SetText(benchmark::State& state)
{
    // A new layout in every pass, held to a width of 300, and its destruction is timed too.
    for (auto _ : state)
        benchmark::DoNotOptimize(
            TextLayout("Attack the city at 120, 45 before midnight", {.size = 22}, {.width = 300}));
}
BENCHMARK(SetText)->Unit(benchmark::kMicrosecond);
