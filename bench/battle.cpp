// A crowded battlefield, frame by frame, drawing aside.
#include "bench/Allocations.h"
#include "bench/Crowd.h"

#include <algorithm>
#include <ctime>

namespace {

// In milliseconds: others may keep the machine busy.
double ProcessorTime()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

void Battlefield(benchmark::State& state)
{
    Prepare();
    Crowd crowd(int32_t(state.range(0)));
    const CountAllocations count(state);
    for (auto _ : state)
        crowd.Pass();
}
BENCHMARK(Battlefield)->Arg(300)->Arg(3000)->Arg(10000)->Unit(benchmark::kMillisecond);

// The camera goes from one corner of the map to the other in ten seconds: new ground in each frame.
void CameraCrossesTheMap(benchmark::State& state)
{
    Prepare();
    Crowd crowd(3000);
    constexpr int Frames = 600;
    const float side = float(TerrainDatabase::Side()) * TerrainDatabase::BlockSide;
    double slowest = 0;
    for (int frame = 0; auto _ : state) {
        const float place = side * float(frame++ % Frames) / Frames;
        const double begin = ProcessorTime();
        TerrainCamera::Instance()->LookAtLogicPosImmediate({place, 0, place});
        crowd.Pass();
        slowest = std::max(slowest, ProcessorTime() - begin);
    }
    state.counters["slowest"] = slowest;
}
BENCHMARK(CameraCrossesTheMap)->Iterations(1200)->Unit(benchmark::kMillisecond);

}
