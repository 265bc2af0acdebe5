/*
 * Keeps which levels of work are busy and tunes how much is done in a frame.
 */
#include "client/battle/map/FrameUpdateManager.h"

#include "client/core/GameSwitches.h"
#include "engine/Clock.h"

FrameUpdateManager& FrameUpdateManager::Instance()
{
    static FrameUpdateManager instance;
    return instance;
}

void FrameUpdateManager::SetState(UpdaterLevel level, bool working)
{
    size_t place = static_cast<size_t>(level);
    _states[place] = working;
    // Work on level2 also marks level3 and level4; ending it clears level2 alone.
    while (working && ++place < _states.size())
        _states[place] = true;
}

int64_t FrameUpdateManager::EndOfShare()
{
    return engine::Clock::DeviceTime() + 8;
}

int32_t FrameUpdateManager::GetSmartPerFrameCount(int32_t curPerFrame, int32_t maxPerFrame, int32_t minPerFrame)
{
    const float frameTime = GameUtils::Switch("frameTime", 0.0618f);
    // At 10 with limits 8 and 20, a fast frame gives 15 and a slow one 5, raised to 8.
    const int32_t next = engine::Clock::FrameTime() < frameTime ? curPerFrame + 5 : curPerFrame - 5;
    if (next < minPerFrame) return minPerFrame;
    return next > maxPerFrame ? maxPerFrame : next;
}
