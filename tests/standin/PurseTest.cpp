/*
 * Checks that a payment is taken whole or refused without touching the purse, and that a gift
 * stops at the largest int32_t.
 */
#include "standin/world/Refusals.h"
#include "standin/world/Role.h"

#include <gtest/gtest.h>

#include <limits>

using namespace qv;
using namespace standin;

TEST(Purse, PaysAllOrSaysWhatIsLacking)
{
    Role role(7);
    int changes = 0;
    role.purse.onChange = [&] { ++changes; };
    const int32_t gold = role.purse.Count(GT_GOLD), gems = role.purse.Count(GT_DIAMOND);
    EXPECT_EQ(Pay(role, {{GT_DIAMOND, gems + 1}, {GT_GOLD, 1}}), LackGem);
    EXPECT_NE(Pay(role, {{GT_GOLD, -5}}), 0);
    EXPECT_EQ(role.purse.Count(GT_GOLD), gold);
    EXPECT_EQ(changes, 0);
    EXPECT_EQ(Pay(role, {{GT_GOLD, gold}}), 0);
    EXPECT_EQ(role.purse.Count(GT_GOLD), 0);
    // The purse is empty by now, so this gift fills it exactly and one more coin would overflow.
    Give(role, {{GT_GOLD, std::numeric_limits<int32_t>::max()}});
    Give(role, {{GT_GOLD, 1}});
    EXPECT_EQ(role.purse.Count(GT_GOLD), std::numeric_limits<int32_t>::max());
}
