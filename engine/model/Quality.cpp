#include "engine/model/Quality.h"

#include <algorithm>

namespace engine {

namespace {

constexpr Quality::Look Looks[] = {
    {0, false, 0.5f}, {0, false, 0.75f}, {0, false, 1}, {0, true, 1}, {2, true, 1}, {4, true, 1},
};
// Late frames, less those in time, that are too many; and how many in time are enough.
constexpr int Patience = 30, Calm = 1800;

int chosen = Quality::Highest, lost = 0;
int lateFrames = 0, calmFrames = 0;

}

void Quality::Choose(int level)
{
    level = std::clamp(level, 0, Highest);
    if (level != chosen) lost = lateFrames = calmFrames = 0;
    chosen = level;
}

int Quality::GetLevel()
{
    return chosen - lost;
}

const Quality::Look& Quality::GetLook()
{
    return Looks[GetLevel()];
}

void Quality::Judge(bool late)
{
    lateFrames = std::clamp(lateFrames + (late ? 1 : -1), 0, Patience + 1);
    calmFrames = lateFrames > 0 ? 0 : calmFrames + 1;
    if (lateFrames > Patience && GetLevel() > 0)
        lost++;
    else if (calmFrames > Calm && lost > 0)
        lost--;
    else
        return;
    lateFrames = calmFrames = 0;
}

}
