// The map of the whole battlefield with thousands of territories: what its slowest frame costs when it opens, and when
// a hundred of them have changed hands.
#include "bench/Crowd.h"

#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/situation/PanelSituationMap.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/draw/Window.h"
#include "protocol/messages/ls/situation.h"
#include "tools/content/Panels.h"
#include "tools/folders/Folders.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

namespace {

// Territories form a square of 64 by 64, each 16 pixels wide in a picture of 1024 and 4 blocks
// wide on the map.
constexpr int32_t Rows = 64, PixelsEach = 1024 / Rows, BlocksEach = 4;

int32_t IdOf(int32_t i)
{
    // Column and row are counted in blocks and packed into one number, the row 14 bits up:
    // territory 65 is at (4, 4), which gives 4 + 65536 + (1 << 28). The largest coordinate is 252,
    // so the parts do not run into each other.
    return i % Rows * BlocksEach | i / Rows * BlocksEach << 14 | 1 << 28;
}

std::shared_ptr<const MapDataSet> ManyTerritories()
{
    auto map = std::make_shared<MapDataSet>();
    map->_map._width = Rows * BlocksEach;
    map->_map._cells.resize(size_t(map->_map._width) * map->_map._width);
    for (int32_t i = 0; i < Rows * Rows; i++) {
        // TellHolders uses the same ids, which is how a holder finds its land.
        auto& land = map->_subarea.cuts[IdOf(i)].terList;
        // Walks the territory's square row by row, with 14 bits for x as in the ids: pixel 17 of
        // territory 65 is at (17, 17).
        for (int32_t pixel = 0; pixel < PixelsEach * PixelsEach; pixel++)
            land.push_back((i % Rows * PixelsEach + pixel % PixelsEach) | (i / Rows * PixelsEach + pixel / PixelsEach)
                                                                              << 14);
    }
    return map;
}

void LoadPanels()
{
    content::Bundles packed;
    content::Faults faults;
    content::PackPanels(InSource("content"), packed, faults);
    // Lives as long as the program. The reference taken below holds only until the next bundle is
    // added, since the vector may then move.
    static std::vector<std::shared_ptr<Bundle>> bundles;
    for (const auto& [name, files] : packed) {
        const auto& bundle = bundles.emplace_back(Bundle::Open(content::Zip(files), name));
        ResourceLoader::Instance()->AddBundle(bundle, {.packageName = name, .assetsName = bundle->Files()});
    }
    SkeinManager::Init();
    SkeinManager::InitPackages();
}

void TellHolders(int32_t changed)
{
    SituationDiagramRes::Data holders;
    // Names all 4,096 territories each time, changed or not. The upper four bits are 0 or 1 in
    // turn, and 2 for the first ones that changed: territory 1 goes from 0x11 to 0x21.
    for (int32_t i = 0; i < Rows * Rows; i++)
        holders.cities[IdOf(i)] = uint8_t((i < changed ? 2 : i % 2) << 4 | 1);
    Tell<SituationDiagramRes>(std::move(holders));
}

// In milliseconds: others may keep the machine busy.
double ProcessorTime()
{
    timespec time{};
    // Counts this thread alone, so work done on others is not in it.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

void SituationMap(benchmark::State& state)
{
    const auto window = Window::OpenWithoutScreen(16, 9);
    Prepare();
    LoadPanels();
    Object::Make("DiplomacyManager")->Add<DiplomacyManager>();
    // Comes after Prepare, which sets the ordinary map and would otherwise replace this one.
    TerrainDatabase::ChangeMap(ManyTerritories());
    Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.roleId = Me, .battleId = 1});
    // Gives the longest of sixty frames. What happens is called inside the first of them, so the
    // cost of taking in the message counts as well as the drawing that follows.
    const auto slowest = [&](auto happens) {
        double most = 0;
        for (int frame = 0; frame < 60; frame++) {
            const double begin = ProcessorTime();
            if (frame == 0) happens();
            Clock::Pass(Frame);
            window->BeginFrame();
            Loop::Frame();
            window->EndFrame();
            most = std::max(most, ProcessorTime() - begin);
        }
        return most;
    };
    double opening = 0, change = 0;
    for (auto _ : state) {
        const auto map = UIManager::Instance()->AddSceneUI<PanelSituationMap>();
        // A second of frames with no news lets the new panel settle, and its result is dropped.
        slowest([] {});
        // The first word of who holds what, for every territory at once.
        opening = slowest([] { TellHolders(0); });
        change = slowest([] { TellHolders(100); });
        // The next pass has to open a new panel, with no holders drawn yet.
        map->Owner().Destroy();
    }
    // Both were set anew in each pass, so these are the values of the last one. The time in the
    // report is for a whole pass of 180 frames.
    state.counters["opening"] = opening;
    state.counters["change"] = change;
    Scene::Clear();
}
BENCHMARK(SituationMap)->Iterations(3)->Unit(benchmark::kMillisecond);

}
