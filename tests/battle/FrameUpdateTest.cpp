/*
 * Checks two ways of spreading work over frames: levels that hold back the later ones, and a count
 * per frame that follows the frame's length.
 */
#include "client/battle/map/FrameUpdateManager.h"
#include "tests/engine/EngineTest.h"

using FrameUpdateTest = EngineTest;
using enum UpdaterLevel;

TEST_F(FrameUpdateTest, WorkHoldsBackWhatComesLater)
{
    FrameUpdateManager frames;
    const auto busy = [&frames] {
        std::string text;
        for (const UpdaterLevel level : {level1, level2, level3, level4})
            text += frames.GetLevelState(level) ? 'x' : '-';
        return text;
    };
    EXPECT_EQ(busy(), "----");
    frames.SetState(level2, true);
    EXPECT_EQ(busy(), "-xxx");
    // Clearing level2 frees level2 alone; level3 and level4 stay held.
    frames.SetState(level2, false);
    EXPECT_EQ(busy(), "--xx");
}

TEST_F(FrameUpdateTest, SlowFramesGetLessWork)
{
    // A frame of 0.05 adds 5, one of 0.07 takes 5 away: 498 becomes 503 and is cut to 500. With
    // most below least, 10 still rises to 30 and 40 falls to 20.
    const struct {
        double frame;
        int32_t now, most, least, next;
    } cases[] = {{0.05, 100, 500, 10, 105}, {0.07, 100, 500, 10, 95}, {0.05, 498, 500, 10, 500},
                 {0.07, 12, 500, 10, 10},   {0.05, 10, 20, 30, 30},   {0.05, 40, 20, 30, 20}};
    for (const auto& each : cases) {
        Frame(each.frame);
        EXPECT_EQ(FrameUpdateManager().GetSmartPerFrameCount(each.now, each.most, each.least), each.next);
    }
}
