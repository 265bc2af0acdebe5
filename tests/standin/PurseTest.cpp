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
    const int32_t money = role.purse.Count(GT_MONEY), gems = role.purse.Count(GT_DIAMOND);
    EXPECT_EQ(Pay(role, {{GT_MONEY, 1}, {GT_DIAMOND, gems + 1}}), LackGem);
    EXPECT_EQ(Pay(role, {{GT_MONEY, -5}}), LackMoney);
    EXPECT_EQ(role.purse.Count(GT_MONEY), money);
    EXPECT_EQ(changes, 0);
    EXPECT_EQ(Pay(role, {{GT_GOLD, money}}), 0) << "the lobby's name of money";
    EXPECT_EQ(role.purse.Count(GT_MONEY), 0);
    Give(role, {{GT_MONEY, std::numeric_limits<int32_t>::max()}});
    Give(role, {{GT_MONEY, 1}});
    EXPECT_EQ(role.purse.Count(GT_MONEY), std::numeric_limits<int32_t>::max());
}
