/*
 * Checks the rules that config rows add to their plain values: lists packed into text, fallbacks,
 * prices, and choices by state, level or key. Single rows are written as literals and asked
 * directly. Where a rule needs a whole table, TableOf marshals the rows and reads them back
 * through Unmarshal, so the table's own loading takes part in the test.
 */
#include "config/tables/army.h"
#include "config/tables/battlefield.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/building.h"
#include "config/tables/settings.h"
#include "config/tables/shop.h"
#include "config/tables/skill.h"
#include "config/tables/tech.h"
#include "config/tables/weapon.h"
#include "protocol/messages/common/map_object.h"

#include <gtest/gtest.h>

using namespace qv;
using config::GoodsCount;
using Goods = std::vector<GoodsCount>;

namespace config {
// googletest looks for PrintTo in the namespace of the printed type, so it has to stand here for a
// failed comparison to show id and count.
void PrintTo(const GoodsCount& goods, std::ostream* out)
{
    *out << goods.goodsId << "|" << goods.count;
}
}

namespace {

// A table with these rows, read as from its file.
template <class Table, class Row>
Table TableOf(std::initializer_list<Row> rows)
{
    // The layout is the number of rows, then each row as a byte block of its own.
    qvio::OctetsStream os;
    os.Marshal(static_cast<int32_t>(rows.size()));
    for (const Row& row : rows)
        os.Marshal(qvio::ToBytes(row));
    Table table;
    qvio::OctetsStream in(os.Written());
    table.Unmarshal(in);
    return table;
}

}

TEST(Lists, LeaveOutWhatIsMalformed)
{
    // Entries that are empty, no number or too large for 32 bits are dropped; the space behind 7
    // does no harm.
    EXPECT_EQ(config::ReadInts("1001,x,1002,,7 ,-3,99999999999", ','), (std::vector<int32_t>{1001, 1002, 7, -3}));
    // An entry must have exactly the expected number of parts, two unless given: "4" and "1|2|3"
    // are dropped. With four parts, as in the next check, the first two are the id and count.
    EXPECT_EQ(config::ReadGoods("101|2;;102|3;4;a|1;1|2|3", ';', '|'), (Goods{{101, 2}, {102, 3}}));
    EXPECT_EQ(config::ReadGoods("7|5|a|b;8|1|c|d", ';', '|', 4), (Goods{{7, 5}, {8, 1}}));
    // Unlike the readers above, Split keeps empty parts, even the one behind the last separator.
    EXPECT_EQ(config::Split("a||b|", '|'), (std::vector<std::string>{"a", "", "b", ""}));
}

TEST(ClientConfig, FallsBackWhereASettingIsAbsentOrNoNumber)
{
    const auto settings =
        TableOf<TClientConfig, ClientConfig>({{"days", "30"}, {"broken", "soon"}, {"factor", "0.25"}, {"url", ""}});
    EXPECT_EQ(settings.Int("days", 90), 30);
    EXPECT_EQ(settings.Int("broken", 90), 90);
    EXPECT_EQ(settings.Int("absent", 90), 90);
    EXPECT_EQ(settings.Float("factor", 0.5f), 0.25f);
    EXPECT_EQ(settings.Float("absent", 0.5f), 0.5f);
    // An empty setting is still present, so the fallback isn't used.
    EXPECT_EQ(settings.Text("url", "none"), "");
    EXPECT_EQ(settings.Text("absent", "none"), "none");
}

TEST(InitGConfig, ReadsItsLists)
{
    const InitGConfig field{._eDistrictBuildNum = "2001|3,2005|2,2006|x",
                            ._facilityPointArmyTypeMax = "1_20;2_10",
                            ._missileStrikeOrder = "x10,y20|30,40|x1",
                            ._resourceIconLevel = "1|100|500"};
    // The entry for 2006 has no number and counts as 0, just like the absent 2002.
    EXPECT_EQ(field.BuildQueues(2005), 2);
    EXPECT_EQ(field.BuildQueues(2002), 0);
    EXPECT_EQ(field.BuildQueues(2006), 0);
    EXPECT_EQ(field.FacilityPoints(2), 10);
    EXPECT_EQ(InitGConfig().FacilityPoints(1), 0);

    // Areas count from 1, the letter before a coordinate is optional, and values are multiplied by
    // 100: "x10,y20" is 1000 and 2000. The third entry lacks its second coordinate and gives
    // nothing, as do areas outside the list.
    EXPECT_EQ(field.StrikePlace(1), std::pair(1000.0f, 2000.0f));
    EXPECT_EQ(field.StrikePlace(2), std::pair(3000.0f, 4000.0f));
    for (const int32_t area : {0, 3, 4})
        EXPECT_EQ(field.StrikePlace(area), std::nullopt) << area;

    // The two bounds differ: a total of 100 still has grade 1, but 500 already has grade 3. A
    // resource without an entry gets grade 1.
    const std::pair<int32_t, int32_t> grades[] = {{100, 1}, {101, 2}, {499, 2}, {500, 3}};
    for (const auto& [total, grade] : grades)
        EXPECT_EQ(field.ResourceGrade(1, total), grade) << total;
    EXPECT_EQ(field.ResourceGrade(2, 1000), 1);
}

TEST(InitGConfig, SellsLongWaitsCheaper)
{
    const InitGConfig field{.eBuildingQuickProductX = 10};
    // The pairs sit on both sides of 480, 3360, 8640 and 25920 seconds, where the price jumps.
    // Over the whole range a minute gets cheaper: 480 seconds are 8 minutes for 80, or 10 each,
    // while 25920 seconds are 432 minutes for 2232, about 5.2 each. Zero or negative time costs
    // nothing.
    const std::pair<int32_t, int32_t> prices[] = {{-5, 0},      {0, 0},        {1, 10},      {480, 80},
                                                  {481, 123},   {3360, 452},   {3361, 667},  {8640, 1058},
                                                  {8641, 1428}, {25920, 2232}, {25921, 3076}};
    for (const auto& [seconds, price] : prices)
        EXPECT_EQ(field.QuickBuildPrice(seconds), price) << seconds;
}

TEST(CombatWeaponInfo, TakesTheValuesOfEachBattlefield)
{
    auto weapons = TableOf<TCombatWeaponInfo, CombatWeaponInfo>(
        {{.id = 1, .hpFactor = 10, ._artPrefix = "tank"}, {.id = 2, .hpFactor = 20}});
    const auto effects = TableOf<TWeaponMapEffect, WeaponMapEffect>({{.battleId = 7, .weaponId = 1, .hpFactor = 99},
                                                                     {.battleId = 7, .weaponId = 5},
                                                                     {.battleId = 8, .weaponId = 2, .hpFactor = 88}});
    // Held across both battlefields on purpose: the rows change in place, so a pointer taken
    // earlier sees the new values.
    const CombatWeaponInfo* tank = weapons.Get(1);
    // The effect's row replaces the art prefix too, even with an empty text. Weapon 5 isn't in the
    // table, and its effect must do no harm.
    weapons.EnterBattlefield(7, effects);
    EXPECT_EQ(tank->hpFactor, 99);
    EXPECT_EQ(tank->artPrefix(), "");
    EXPECT_EQ(weapons.Get(2)->hpFactor, 20);

    // Entering the next battlefield first undoes the last one: the tank has no row for 8 and
    // returns to 10 and "tank".
    weapons.EnterBattlefield(8, effects);
    EXPECT_EQ(tank->hpFactor, 10);
    EXPECT_EQ(tank->artPrefix(), "tank");
    EXPECT_EQ(weapons.Get(2)->hpFactor, 88);
}

TEST(CombatArmyType, OffersTheCommandsOfItsState)
{
    const CombatArmyType type{
        .cmdNormal = {1}, .cmdExecuting1 = {2}, .cmdState1 = {3}, .cmdExecuting2 = {4}, .cmdState2 = {5}};
    // Makes a mask from bit numbers: each state sets the bit at its own position.
    const auto bits = [](auto... states) { return ((1 << states) | ... | 0); };
    using State = MapObjState;
    EXPECT_EQ(type.Commands(bits(State::MOVE)), type.cmdNormal);
    EXPECT_EQ(type.Commands(bits(State::SpecialBehavior1)), type.cmdState1);
    // Several bits may be set at once. The second behaviour goes before the first, executing goes
    // before a mere state, and the first executing goes before the second.
    EXPECT_EQ(type.Commands(bits(State::SpecialBehavior1, State::SpecialBehavior2)), type.cmdState2);
    EXPECT_EQ(type.Commands(bits(State::SpecialBehavior2, State::Executing2)), type.cmdExecuting2);
    EXPECT_EQ(type.Commands(bits(State::Executing, State::Executing2)), type.cmdExecuting1);
}

TEST(BuildingCost, AsksForTheRightCentre)
{
    struct Case {
        const char *ids, *levels, *moreIds, *moreLevels;
        bool allowed;
    };
    // Ids and levels pair up by position. For centre 2001 at level 4, "2002|2001" with "3|5" asks
    // for 5 and refuses, and a shorter list of levels refuses too, but no levels at all means no
    // demand. Both pairs of lists must agree. When 2001 is named twice with 9 and 4, the 4 lets it
    // pass.
    const Case cases[] = {
        {"2001|2002", "3|5", "", "", true},
        {"2002|2001", "3|5", "", "", false},
        {"2001|2002", "3", "", "", false},
        {"2001", "", "", "", true},
        {"2005", "1", "", "", false},
        {"2001", "3", "2001", "5", false},
        {"2001|2001", "9|4", "2001", "4", true},
    };
    for (const Case& c : cases) {
        const BuildingCost cost{._centerBuildingIds = c.ids,
                                ._centerBuildingLevels = c.levels,
                                ._premissBuildingIds = c.moreIds,
                                ._premissBuildingLevels = c.moreLevels};
        EXPECT_EQ(cost.AllowsCentre(2001, 4), c.allowed) << c.ids << " " << c.levels << " " << c.moreLevels;
    }
}

TEST(Rows, ListTheirGoodsInOrder)
{
    // Goods 5 is named twice: the later count replaces the earlier, and the entry keeps its first
    // place.
    EXPECT_EQ(
        (BuildingCost{.resIdKey1 = 5, .numValue1 = 1, .resIdKey3 = 3, .numValue3 = 2, .resIdKey4 = 5, .numValue4 = 9}
             .Goods()),
        (Goods{{5, 9}, {3, 2}}));
    // Here the order is by id, with the money as goods 1; the resource with id -1 is left out.
    EXPECT_EQ((WeaponLockCost{.costMoney = 50, .resId1 = 8, .num1 = 1, .resId2 = -1, .resId3 = 3, .num3 = 2}.Goods()),
              (Goods{{1, 50}, {3, 2}, {8, 1}}));
    EXPECT_EQ(WeaponLockCost().Goods(), Goods());
    // An amount of zero stays in this list, as goods 15 shows.
    EXPECT_EQ((BattlefieldReward{.gold = 7, .goodsId2 = 101, .num2 = 2}.Goods()), (Goods{{15, 0}, {13, 7}, {101, 2}}));
    // The gold becomes goods 13 with 7, then the text list names 13 again and its 9 wins.
    EXPECT_EQ((BattlefieldDayReward{.gold = 7, .crystal = 1, ._goods = "101|2;13|9"}.Goods()),
              (Goods{{13, 9}, {24, 1}, {101, 2}}));
    EXPECT_EQ((LobbyGiftbag{.diamond = 100, ._goodsIds = "5|6|", ._goodsCounts = "1|2"}.Goods()),
              (Goods{{12, 100}, {5, 1}, {6, 2}}));
}

TEST(FacilitiesClassifiedLabels, FirstClassThatNamesAFacilityIsIts)
{
    const auto classes = TableOf<TFacilitiesClassifiedLabels, FacilitiesClassifiedLabels>(
        {{.id = 2, ._buildingId = "3001;3002"}, {.id = 1, ._buildingId = "3002;3003"}});
    // The order of the rows decides, not their ids: 3002 stands in both and goes to the first row,
    // whose id is 2. Ids are compared whole, so 300 doesn't match 3001.
    EXPECT_EQ(classes.ClassOf(3002)->id, 2);
    EXPECT_EQ(classes.ClassOf(300), nullptr);
}

TEST(TechTreesCost, LastRowHoldsForAllBeyond)
{
    const auto costs =
        TableOf<TTechTreesCost, TechTreesCost>({{.techPoint = 1, .costGold = 10}, {.techPoint = 2, .costGold = 20}});
    EXPECT_EQ(costs.Next(0)->costGold, 10);
    EXPECT_EQ(costs.Next(1)->costGold, 20);
    // Adding one to this argument would overflow, so the end of the table has to be recognised
    // without that.
    EXPECT_EQ(costs.Next(INT32_MAX)->costGold, 20);
    EXPECT_EQ(TTechTreesCost().Next(0), nullptr);
}

TEST(AudioEffectCmd, OnlyTheSelectionIsTranslated)
{
    // Puts brackets around whatever is translated, which tells a translated clip from one passed
    // through. The hook is shared by the whole process and is therefore removed at the end.
    qvio::Localization::Init([](const std::string& text) { return "<" + text + ">"; });
    const AudioEffectCmd sounds{._cmdSelect = "##A", ._cmd33 = "##A", ._cmd52 = "fire"};
    EXPECT_EQ(sounds.Clip(AudioEffectCmd::CMD_SELECT), "<##A>");
    EXPECT_EQ(sounds.Clip(33), "##A");
    EXPECT_EQ(sounds.Clip(52), "fire");
    EXPECT_EQ(sounds.Clip(40), "");
    qvio::Localization::Init(nullptr);
}
