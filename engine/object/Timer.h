#pragma once

#include <memory>

namespace engine {

// A call that Component::After or Component::Every has put off.
class Timer {
public:
    struct State;

    Timer() = default;
    explicit Timer(std::weak_ptr<State> state) : state(std::move(state)) {}
    void Stop() const;
    bool IsRunning() const;

private:
    std::weak_ptr<State> state;
};

}
