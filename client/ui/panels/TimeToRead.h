#pragma once

#include <cstdint>

// Does nothing any more, and goes: a button that can be seen takes each tap.
class TimeToRead {
public:
    static constexpr float Seconds = 0;

    void Begin() {}
    void BeginIfOther(int64_t) {}
    void Skip() {}
    bool IsOver() const { return true; }
};
