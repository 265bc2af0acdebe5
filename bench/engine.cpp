/*
 * Measures what the engine's loop costs without any drawing: a frame of a large, mostly idle
 * scene, and the making and destroying of many short-lived objects. BattleFrame takes the clock
 * and moves it by hand, so routines and timers fall due at the same frames however fast the
 * machine is.
 */
#include "bench/Allocations.h"

#include "engine/Clock.h"
#include "engine/Loop.h"
#include "engine/Scene.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

class Still : public Component {};
class Marked : public Component {};
class Moving : public Component {
public:
    bool moves = false;
    void Update() override
    {
        // The objects that stand still are asked as well, so their calls to Update are part of the
        // cost.
        if (moves) Owner().SetPosition(Owner().Position() + Vector3(Clock::FrameTime(), 0, 0));
    }
};
class Waiting : public Component {
protected:
    void Start() override
    {
        StartRoutine(Wait());
        Every(1, 1, [] {});
    }
    Routine Wait()
    {
        // At sixty frames a second it wakes in about every thirtieth frame and sleeps through the
        // others.
        while (true)
            co_await Seconds(0.5);
    }
};

// A full battle: 3,000 objects of three components, 200 of them moving, 50 routines and 50 timers.
void BattleFrame(benchmark::State& state)
{
    Clock::Take(0);
    for (int i = 0; i < 3000; i++) {
        auto object = Object::Make("unit");
        object->Add<Still>();
        object->Add<Marked>();
        object->Add<Moving>()->moves = i < 200;
        if (i < 50) object->Add<Waiting>();
        // An empty child for each unit brings the scene to 6,000 objects.
        Object::Make("model", object);
    }
    // The first frame, with the start of the components, stays out of the measurement.
    Loop::Frame();
    {
        const CountAllocations count(state);
        for (auto _ : state) {
            Clock::Pass(1 / 60.0);
            Loop::Frame();
        }
    }
    Scene::Clear();
    Clock::Release();
}
BENCHMARK(BattleFrame)->Unit(benchmark::kMicrosecond);

void MakeAndDestroy(benchmark::State& state)
{
    for (auto _ : state) {
        for (int i = 0; i < 1000; i++)
            Object::Make("item")->Add<Moving>()->Owner().Destroy();
        // The frame belongs to the pass, so what the loop does about a thousand destroyed objects
        // is timed with them.
        Loop::Frame();
    }
    Scene::Clear();
}
BENCHMARK(MakeAndDestroy)->Unit(benchmark::kMicrosecond);

}
