#pragma once

#include "engine/Clock.h"

// A button stands for something else than a moment ago, or has another price. Whoever taps on hastily doesn't mean
// that, but would pay for it or lose it: for a second the button takes no tap.
class TimeToRead {
public:
    static constexpr float Seconds = 1;

    void Begin() { _end = engine::Clock::Now() + Seconds; }
    void Skip() { _end = 0; }
    bool IsOver() const { return engine::Clock::HasCome(_end); }

private:
    double _end = 0;
};
