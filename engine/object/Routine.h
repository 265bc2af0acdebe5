#pragma once

#include <coroutine>
#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

namespace engine {

class Component;

// What a routine waits for: co_await Seconds(5). A routine also waits for the end of another routine, and for anything
// shared that tells with IsDone() when it is ready, a download for example.
struct NextFrame {};
struct Frames {
    explicit Frames(int count) : count(count) {}
    int count;
};
// Of scaled time. Zero seconds is the next frame.
struct Seconds {
    explicit Seconds(double seconds) : seconds(seconds) {}
    double seconds;
};
// Asked once a frame. A lambda that captures texts or shared pointers needs a name of its own: g++ 12 destroys one that
// is written inside the co_await twice.
struct Until {
    explicit Until(std::function<bool()> condition) : condition(std::move(condition)) {}
    std::function<bool()> condition;
};

// A function that waits on its way: Routine Panel::Blink() { ... co_await Seconds(1); ... }
// co_await stands in a statement of its own: g++ 12 gets it wrong inside a condition and beside braced temporaries.
// Component::StartRoutine runs it. A component's method ends with its component, whoever started it or waits for it.
// Whoever keeps the routine can stop it, and start it again where it stood.
class Routine {
public:
    struct State;
    class promise_type;

    Routine() = default;
    explicit Routine(std::shared_ptr<State> state) : state(std::move(state)) {}

    // When it stops itself, it runs on to its next wait.
    void Stop() const;
    bool IsRunning() const;
    // It came to its end or failed.
    bool IsDone() const;
    explicit operator bool() const { return state != nullptr; }

    // Keeps something alive as long as the routine may need it.
    void Keep(std::shared_ptr<void> needed) const;

private:
    friend class promise_type;
    friend class Routines;
    std::shared_ptr<State> state;
};

class Routine::promise_type {
public:
    promise_type() = default;
    // A lambda's own type isn't complete here, and g++ 12 takes T for a reference.
    template <class T, class... Args>
    requires std::is_convertible_v < std::remove_reference_t<T>
    *, Component* > explicit promise_type(T& self, Args&&...) : self(&self) {}

    Routine get_return_object();
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();

    struct Wait {
        bool ready = false;
        bool await_ready() const { return ready; }
        void await_suspend(std::coroutine_handle<>) const {}
        void await_resume() const {}
    };
    Wait await_transform(NextFrame);
    Wait await_transform(Frames frames);
    Wait await_transform(Seconds seconds);
    Wait await_transform(Until until);
    // One that was not started yet is started by the same component.
    Wait await_transform(Routine other);
    template <class T>
    Wait await_transform(std::shared_ptr<T> request)
    {
        if (!request || request->IsDone()) return GoOn();
        return await_transform(Until([request] { return request->IsDone(); }));
    }

private:
    // There is nothing to wait for: only one that has stopped itself stays here.
    Wait GoOn() const;

    // It owns the coroutine and so this promise.
    State* state = nullptr;
    // Whose method it is.
    Component* self = nullptr;
};

}
