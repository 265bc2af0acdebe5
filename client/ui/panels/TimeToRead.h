#pragma once

#include "engine/Clock.h"

#include <cstdint>
#include <optional>
#include <utility>

// A button stands for something else than a moment ago, or has another price. Whoever taps on hastily doesn't mean
// that, but would pay for it or lose it: for a second the button takes no tap.
class TimeToRead {
public:
    static constexpr float Seconds = 1;

    void Begin() { _end = engine::Clock::Now() + Seconds; }
    // For a row of a list. It stands for another one when those above it come or go.
    void BeginIfOther(int64_t id)
    {
        if (std::exchange(_about, id).value_or(id) != id) Begin();
    }
    void Skip() { _end = 0; }
    bool IsOver() const { return engine::Clock::HasCome(_end); }

private:
    double _end = 0;
    std::optional<int64_t> _about;
};
