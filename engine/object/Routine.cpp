/*
 * Runs coroutines in stretches, from one wait to the next. Start puts a routine in the list and
 * resumes it at once; a co_await in its body then stores in its State what it waits for and
 * suspends. Run goes over the list and resumes those whose wait is over, while a routine that
 * waits for another is resumed by Finish when the other ends. A State owns its coroutine frame,
 * and it is in the list exactly as long as its running flag is set.
 */
#include "engine/object/Routine.h"

#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/object/Component.h"
#include "engine/object/Routines.h"
#include "engine/object/Step.h"

#include <algorithm>
#include <vector>

namespace engine {

struct Routine::State {
    explicit State(std::coroutine_handle<promise_type> frame) : frame(frame) {}
    ~State() { FreeFrame(); }
    void FreeFrame()
    {
        if (frame) frame.destroy();
        frame = nullptr;
        // After the frame, whose locals may still use what was kept while they are destroyed.
        needed.clear();
    }

    std::vector<std::shared_ptr<void>> needed;
    std::coroutine_handle<promise_type> frame;
    Component* owner = nullptr;
    // Whose method it is, and whether another component runs it.
    Component* self = nullptr;
    bool lent = false;
    bool wasStarted = false;
    bool running = false;
    bool resuming = false;
    bool done = false;
    // Another routine waits for its end.
    bool awaited = false;

    bool HasTimeCome() const { return Clock::FrameCount() >= dueFrame && Clock::HasCome(dueTime); }

    // It goes on when all of these allow it.
    int64_t dueFrame = 0;
    double dueTime = 0;
    std::function<bool()> condition;
    std::shared_ptr<State> other;
};

namespace {

// A stopped one leaves a hole until the next frame.
std::vector<std::shared_ptr<Routine::State>> running;

}

void Routine::Stop() const
{
    // The frame stays suspended where it is, so Start can resume it; what was left of its wait is
    // dropped then.
    if (state && state->running) Routines::Remove(*state);
}

bool Routine::IsRunning() const
{
    return state && state->running;
}

bool Routine::IsDone() const
{
    return state && state->done;
}

void Routine::Keep(std::shared_ptr<void> needed) const
{
    if (state) state->needed.push_back(std::move(needed));
}

Routine Routine::promise_type::get_return_object()
{
    auto made = std::make_shared<State>(std::coroutine_handle<promise_type>::from_promise(*this));
    made->self = self;
    state = made.get();
    return Routine(made);
}

void Routine::promise_type::unhandled_exception()
{
    Step::LogFailure();
}

Routine::promise_type::Wait Routine::promise_type::await_transform(NextFrame)
{
    return await_transform(Frames(1));
}

Routine::promise_type::Wait Routine::promise_type::await_transform(Frames frames)
{
    // At frame 100, Frames(3) is due at 103, and Frames(0) at 101.
    state->dueFrame = Clock::FrameCount() + std::max(frames.count, 1);
    return {};
}

Routine::promise_type::Wait Routine::promise_type::await_transform(Seconds seconds)
{
    if (seconds.seconds > 0) state->dueTime = Clock::Now() + seconds.seconds;
    return await_transform(NextFrame());
}

Routine::promise_type::Wait Routine::promise_type::await_transform(Until until)
{
    state->condition = std::move(until.condition);
    return await_transform(NextFrame());
}

Routine::promise_type::Wait Routine::promise_type::await_transform(Routine other)
{
    if (!other) return GoOn();
    if (!other.state->wasStarted && state->owner) Routines::Start(*state->owner, other);
    // The other has run to its first wait within Start and may have ended there, in which case no
    // Finish would come to resume this one.
    if (other.IsDone()) return GoOn();
    other.state->awaited = true;
    state->other = other.state;
    return {};
}

Routine::promise_type::Wait Routine::promise_type::GoOn() const
{
    return {state->running};
}

void Routines::Start(Component& owner, const Routine& routine)
{
    const State& state = routine.state;
    if (!state || state->running || state->done || !owner.IsAlive()) return;
    if (!owner.IsActive()) {
        Log::Warning("a routine of a hidden component is not started");
        return;
    }
    state->owner = &owner;
    state->wasStarted = state->running = true;
    owner.routines++;
    state->lent = state->self && state->self != &owner;
    if (state->lent) state->self->lentRoutines++;
    running.push_back(state);
    // One that stops and starts itself is in the middle of its resume, and a coroutine that isn't
    // suspended must not be resumed.
    if (!state->resuming) Resume(state);
}

void Routines::StopAll(Component& owner)
{
    for (size_t i = 0; owner.routines > 0 && i < running.size(); i++)
        if (running[i] && running[i]->owner == &owner) Remove(*running[i]);
}

void Routines::EndMethods(Component& self)
{
    for (size_t i = 0; self.lentRoutines > 0 && i < running.size(); i++)
        if (const State state = running[i]; state && state->lent && state->self == &self) {
            Remove(*state);
            state->done = true;
        }
}

// Only for a running one: its owner and its entry in the list are used unchecked. The entry is
// emptied, not erased, so that loops over the list keep their indices.
void Routines::Remove(Routine::State& state)
{
    state.running = false;
    state.owner->routines--;
    state.owner = nullptr;
    if (std::exchange(state.lent, false)) state.self->lentRoutines--;
    // Its frame may be the one that runs now, so whoever resumes it holds it too.
    std::ranges::find(running, &state, &State::get)->reset();
}

void Routines::Resume(State state)
{
    // Cleared before the resume, since the next co_await fills them in while the frame runs.
    state->dueTime = 0;
    state->dueFrame = 0;
    state->condition = nullptr;
    state->other = nullptr;
    state->resuming = true;
    RunStep([&] { state->frame.resume(); });
    state->resuming = false;
    // A failure gets here too: after unhandled_exception the coroutine stands at its final
    // suspend, where done() is true.
    if (state->frame.done()) Finish(state);
}

// The reference must be to the caller's own copy, as Remove empties the one in the list.
void Routines::Finish(const State& state)
{
    if (state->running) Remove(*state);
    state->done = true;
    state->FreeFrame();
    if (!state->awaited) return;
    for (size_t i = 0; i < running.size(); i++)
        if (running[i] && running[i]->other == state && running[i]->owner->IsAlive()) Resume(running[i]);
}

bool Routines::IsDue(Routine::State& state)
{
    return !state.other && state.HasTimeCome() && (!state.condition || state.condition());
}

void Routines::Run()
{
    // Those that are started meanwhile have run up to their first wait.
    const size_t count = running.size();
    for (size_t i = 0; i < count; i++) {
        if (!running[i] || !running[i]->HasTimeCome()) continue;
        const State state = running[i];
        if (!state->owner->IsAlive()) continue;
        bool due = false;
        const bool failed = !RunStep([&] { due = IsDue(*state); });
        // The condition may have stopped the routine, so running is checked again. If it threw,
        // the routine ends and those waiting for it go on.
        if (failed && state->running)
            Finish(state);
        else if (due && state->running)
            Resume(state);
    }
    std::erase(running, nullptr);
}

}
