/*
 * Checks the helpers that list what a building costs, look up levels in tables and put times into
 * words. The tables are set row by row in each test, so the results rest on nothing but the
 * numbers given here.
 */
#include "client/ui/goods/CostList.h"
#include "client/core/time/UtilityTools.h"
#include "config/GoodType.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/building.h"
#include "config/tables/gang.h"
#include "config/tables/goods.h"
#include "protocol/messages/ls/login.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"

#include <fmt/format.h>

using CostListTest = ClientTest;

// Puts the costs into one line as type:cost/owned, so that a comparison also covers their order.
static std::string Told(const std::vector<ConsumeData>& costs)
{
    std::string text;
    for (const ConsumeData& each : costs)
        text += fmt::format("{}:{}/{} ", each.GoodType, each.ConsumeCount, each.OwnerCount);
    return text;
}

TEST_F(CostListTest, ABuildingsCostsStandNextToWhatTheCityHas)
{
    Content::SetRows<TGoods>({{.id = GT_MONEY}, {.id = 7}, {.id = 9}});
    // The time of 5 becomes 300, and the money of 200.9 is cut to 200. Key 7 comes twice and ends
    // at 25, not 35: the later number replaces the earlier. The 3 has no key and is dropped, while
    // key 9 has no number and is listed with 0.
    const BuildingCost cost{.costTime = 5,
                            .costMoney = 200.9f,
                            .resIdKey1 = 7,
                            .numValue1 = 10,
                            .numValue2 = 3,
                            .resIdKey3 = 9,
                            .resIdKey4 = 7,
                            .numValue4 = 25};
    CityInfo city;
    city.resMap[GT_MONEY] = Share(ResInfo{.num = 500});
    city.resMap[7] = Share(ResInfo{.num = 20});
    EXPECT_EQ(Told(GameUtils::GetCostListByCost(cost, &city)), "0:300/0 1:200/500 7:25/20 9:0/0 ");
    EXPECT_EQ(Told(GameUtils::GetCostListByCost(cost, nullptr)), "0:300/0 1:200/0 7:25/0 9:0/0 ");
    EXPECT_EQ(Told(GameUtils::GetCostListByCost({.costPeople = 8}, &city)), "2:8/0 ");
}

TEST_F(CostListTest, LevelsOfTables)
{
    // The rows of id 1 are given out of order and have to come back by level.
    Content::SetRows<TBattlefieldGiftpackageInfo>(
        {{.id = 1, .level = 2}, {.id = 2, .level = 1}, {.id = 1, .level = 1}});
    const auto levels = GameUtils::GetBattlefieldGiftPackageInfoList(1);
    ASSERT_EQ(levels.size(), 2);
    EXPECT_EQ(levels[0]->level, 2);

    Content::SetRows<TLobbyGangBattlescoreLevel>({{.level = 0}, {.level = 1}, {.level = 4}});
    // Stars run from 1 to 3 and begin again: score 4 has three, score 5 one. They are set even
    // where no level is found, which the -1 below would show.
    const struct {
        int32_t score, stars;
        bool isKnown;
    } cases[] = {{INT32_MIN, 0, false}, {0, 0, false}, {1, 0, true}, {2, 1, false}, {4, 3, true}, {5, 1, false}};
    for (const auto& each : cases) {
        int32_t stars = -1;
        EXPECT_EQ(GameUtils::GetScoreLevel(each.score, stars) != nullptr, each.isKnown) << each.score;
        EXPECT_EQ(stars, each.stars) << each.score;
    }
    EXPECT_EQ(Global::GetGoodsTypeString(3), "Arms");
    EXPECT_EQ(Global::GetGoodsTypeString(7), "");
}

TEST_F(CostListTest, TimesInWords)
{
    // Units are cut, not rounded: 25 hours are one day and 59 seconds no minute.
    EXPECT_EQ(UtilityTools::TimeParseToDayOrHourOrMinute(25 * 3600), "1 d");
    EXPECT_EQ(UtilityTools::TimeParseToDayOrHourOrMinute(59), "0 min");
    EXPECT_EQ(UtilityTools::TimeParseToDayOrHourOrMinuteBefore(3 * 3600), "3 h ago");
}
