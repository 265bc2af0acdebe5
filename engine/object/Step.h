#pragma once

#include <functional>

namespace engine {

// Something that the engine or the toolkit calls for a feature: an update, a handler, a stretch of a routine. A failure
// is logged and ends the step alone. What was destroyed meanwhile gets its last steps once the outermost step has
// returned.
class Step {
public:
    Step() { depth++; }
    ~Step()
    {
        if (--depth == 0 && waiting) RunLastSteps();
    }
    Step(const Step&) = delete;

    // Call it inside a catch block.
    static void LogFailure();

private:
    friend class Lifecycle;
    static void RunLastSteps();

    static int depth;
    static bool waiting;
};

// False when it failed.
template <class Function>
bool RunStep(Function&& function)
{
    Step step;
    try {
        function();
        return true;
    } catch (...) {
        Step::LogFailure();
        return false;
    }
}

}
