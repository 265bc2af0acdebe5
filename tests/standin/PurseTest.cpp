#include "standin/world/Purse.h"

#include <gtest/gtest.h>

#include <limits>

using namespace qv;
using standin::Purse;

TEST(Purse, PaysAllOrNothing)
{
    Purse purse;
    int changes = 0;
    purse.onChange = [&] { ++changes; };
    const int32_t money = purse.Count(GT_MONEY), gems = purse.Count(GT_DIAMOND);
    EXPECT_FALSE(purse.Pay({{GT_MONEY, 1}, {GT_DIAMOND, gems + 1}}));
    EXPECT_FALSE(purse.Pay({{GT_MONEY, -5}}));
    EXPECT_EQ(purse.Count(GT_MONEY), money);
    EXPECT_EQ(changes, 0);
    EXPECT_TRUE(purse.Pay({{GT_GOLD, money}})) << "the lobby's name of money";
    EXPECT_EQ(purse.Count(GT_MONEY), 0);
    purse.Add({{GT_MONEY, std::numeric_limits<int32_t>::max()}});
    purse.Add({{GT_MONEY, 1}});
    EXPECT_EQ(purse.Count(GT_MONEY), std::numeric_limits<int32_t>::max());
}
