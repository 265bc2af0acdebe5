/*
 * Calls functions at a later time, once or again and again, for as long as their owner lives.
 * Timers::Add puts a State in the list, which owns it, while Timer handles only watch it. Run
 * calls what is due and at its end drops what is over.
 */
#include "engine/object/Timer.h"

#include "engine/Clock.h"
#include "engine/object/Step.h"
#include "engine/object/Timers.h"

#include <algorithm>
#include <vector>

namespace engine {

struct Timer::State {
    Life owner;
    double due;
    double period;
    std::function<void()> call;
    bool stopped = false;

    bool IsOver() const { return stopped || !owner.IsAlive(); }
    void PutOff();
};

namespace {

std::vector<std::shared_ptr<Timer::State>> timers;

}

// Keeps its beat, but never calls twice in a frame, however long that took.
void Timer::State::PutOff()
{
    if (period == Timers::Once) {
        stopped = true;
    } else {
        // With a period of 1 and due at 5, a run at 5.2 sets 6, but one at 7.5 sets 8.5.
        due += period;
        if (due <= Clock::Now()) due = Clock::Now() + std::max(period, 0.0);
    }
}

void Timer::Stop() const
{
    if (auto timer = state.lock()) timer->stopped = true;
}

bool Timer::IsRunning() const
{
    auto timer = state.lock();
    return timer && !timer->IsOver();
}

Timer Timers::Add(const Tracked& owner, double first, double period, std::function<void()> call)
{
    if (period != Once) period = std::max(period, 0.0);
    timers.push_back(std::make_shared<Timer::State>(owner.GetLife(), Clock::Now() + first, period, std::move(call)));
    return Timer(timers.back());
}

void Timers::Run()
{
    // Those that are added meanwhile wait for the next frame.
    const size_t count = timers.size();
    for (size_t i = 0; i < count; i++) {
        std::shared_ptr<Timer::State> timer = timers[i];
        if (timer->IsOver() || !Clock::HasCome(timer->due)) continue;
        // Before the call, so that a Once timer already counts as over inside it.
        timer->PutOff();
        RunStep(timer->call);
    }
    std::erase_if(timers, [](const auto& timer) { return timer->IsOver(); });
}

}
