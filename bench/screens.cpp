// What whole screens cost, pixels and all, at 1600 by 900. Without a graphics card the processors draw: their time
// counts.
#include "bench/Crowd.h"

#include "engine/draw/Gpu.h"
#include "engine/draw/Window.h"
#include "toolkit/design/Package.h"
#include "toolkit/stage/Host.h"
#include "toolkit/widgets/Builder.h"
#include "tools/content/Panels.h"
#include "tools/folders/Folders.h"

#include <benchmark/benchmark.h>

#include <stdexcept>

namespace {

// Draws once as it comes, and then as often as asked. The counter tells how many of these frames had anything new.
template <class Pass>
void Watch(benchmark::State& state, Window& window, Pass pass)
{
    const auto frame = [&] {
        window.BeginFrame();
        pass();
        window.EndFrame();
    };
    for (int i = 0; i < 10; i++)
        frame();
    double drawn = 0;
    for (auto _ : state) {
        gpu::TakeDrawCalls();
        frame();
        drawn += gpu::TakeDrawCalls() > 0;
    }
    state.counters["drawn"] = benchmark::Counter(drawn, benchmark::Counter::kAvgIterations);
}

void LoadPanels()
{
    static const bool loaded = [] {
        content::Bundles bundles;
        content::Faults faults;
        content::MakePanels(InSource("content"), bundles, faults);
        ui::Package::SetStrings(bundles["data"]["language_en.txt"]);
        for (const auto& [name, files] : bundles)
            if (files.contains("package.txt")) ui::Package::Add(Bundle::Open(content::Zip(files), name));
        return true;
    }();
    benchmark::DoNotOptimize(loaded);
}

void DrawPanel(benchmark::State& state, const std::string& name)
{
    const auto window = Window::OpenWithoutScreen(1600, 900);
    LoadPanels();
    Ref<ui::Container> panel;
    for (const auto& [package, loaded] : ui::Package::All())
        if (loaded->GetDesign(name)) panel = ui::Builder::CreateFrom("ui://" + package + "/" + name);
    if (!panel) throw std::runtime_error("there is no design " + name);
    Object::Make(name)->Add<ui::Host>()->Show(panel);
    Watch(state, *window, [] { Loop::Frame(); });
    Scene::Clear();
}
BENCHMARK_CAPTURE(DrawPanel, Start, "PanelEnterGameMain")->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawPanel, Lobby, "PanelGameLobby")->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

// From the height at which the player enters, and from where the land out of sight is dark.
void DrawBattle(benchmark::State& state)
{
    const auto window = Window::OpenWithoutScreen(1600, 900);
    Prepare();
    Crowd crowd(3000);
    TerrainCamera::Instance()->SetViewParam({.target = {1000, 300}, .distance = float(state.range(0))});
    for (int i = 0; i < 300; i++)
        crowd.Pass();
    Watch(state, *window, [&] { crowd.Pass(); });
}
BENCHMARK(DrawBattle)->Arg(130)->Arg(650)->Iterations(30)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

}
