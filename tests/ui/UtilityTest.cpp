/*
 * Checks that seconds become a text of at most two units, in one form down to seconds and in
 * another down to minutes.
 */
#include "client/ui/Utility.h"

#include "tests/engine/EngineTest.h"

#include <cmath>

using UtilityTest = EngineTest;

TEST_F(UtilityTest, TimeThatIsLeftInTwoParts)
{
    constexpr double Hour = 3600, Day = 24 * Hour, Age = 1e12;
    // 59.9999 is rounded up to a whole minute, while 0.4 reads 0S or <1M.
    const struct {
        double time;
        const char *text, *minutes;
    } cases[] = {{0, "--", ""},      {NAN, "--", ""},        {0.4, "0S", "<1M"}, {59.9999, "1M0S", "1M"},
                 {3600, "1H", "1H"}, {3660, "1H1M", "1H1M"}, {Day, "1D", "1D"},  {25. * Hour, "1D1H", "1D1H"},
                 {Age, "NA", "NA"}};
    for (const auto& each : cases) {
        EXPECT_EQ(Utility::SecondsToTimeLeftString(each.time), each.text) << each.time;
        EXPECT_EQ(Utility::SecondsToTimeLeftMinuteString(each.time), each.minutes) << each.time;
    }
    TakeFailures();
}
