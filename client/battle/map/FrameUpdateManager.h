#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

// Later ones wait while an earlier one has work.
enum class UpdaterLevel : int32_t { level1, level2, level3, level4, count };

// Lets what fills the battlefield share the frames: ground, objects, roads, borders.
class FrameUpdateManager {
public:
    static FrameUpdateManager& Instance();

    // A level that works holds back all later ones, until each has found out by itself that it has nothing to do.
    void SetState(UpdaterLevel level, bool working);
    bool GetLevelState(UpdaterLevel level) const { return _states[static_cast<size_t>(level)]; }

    // How many items to do in this frame, after so many in the last: a few more while frames are fast, else a few less.
    int32_t GetSmartPerFrameCount(int32_t curPerFrame, int32_t maxPerFrame, int32_t minPerFrame);
    // Whoever makes models stops then as well: one takes far longer on some devices. By Clock::DeviceTime.
    static int64_t EndOfShare();

private:
    std::array<bool, static_cast<size_t>(UpdaterLevel::count)> _states{};
};
