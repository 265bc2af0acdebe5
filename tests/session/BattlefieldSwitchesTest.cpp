/*
 * Asks the battlefield switches of GameUtils under small tables that each test lays down itself.
 * The answers depend on those rows and on the battle in Session::EnterBattleData, which the
 * fixture sets to 12. Some questions also change a state, so the order of the calls in the last
 * test matters.
 */
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/core/Session.h"
#include "client/session/battlefield/GameDataManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/entry.h"
#include "config/tables/settings.h"
#include "config/tables/weapon.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"

using namespace GameUtils;

class BattlefieldSwitchesTest : public LoggedIn {
protected:
    BattlefieldSwitchesTest() { Enter(12); }
    static void Enter(int32_t battle) { Session::EnterBattleData->battleId = battle; }
};

TEST_F(BattlefieldSwitchesTest, SettingsNameBattlefields)
{
    // The lists are read in two ways. As text an entry must be exactly "12", so "012" doesn't
    // count; as a number both "012" and " 12" do. In "x|| 12" the entries "x" and "" match nothing
    // and don't spoil the third.
    const struct {
        const char* list;
        bool asText, asNumber;
    } cases[] = {
        {"3|12", true, true}, {"3|012", false, true}, {"x|| 12", false, true}, {"3", false, false}, {"", false, false}};
    for (const auto& each : cases) {
        Content::SetRows<TClientConfig>({{._enumName = "eBattlePlotStart", ._value = each.list},
                                         {._enumName = "eWinShowChange", ._value = each.list},
                                         {._enumName = "eDelete_GangDiplomacy", ._value = each.list}});
        EXPECT_EQ(CanShowPlotRecord(), each.asText) << each.list;
        EXPECT_EQ(IsHideSurrender(), each.asNumber) << each.list;
        EXPECT_EQ(IsHideCommandInBattle(HideInBattle::GangDiplomacy), each.asNumber) << each.list;
        // No row names this command, so it stays visible.
        EXPECT_FALSE(IsHideCommandInBattle(HideInBattle::GangCity));
    }
}

TEST_F(BattlefieldSwitchesTest, EachBattlefieldHasSwitchesOfItsOwn)
{
    Content::SetRows<TInitGConfig>({{.battlefieldId = 12, .battlefieldMissionReminder = 1, .produceGoods = 5}});
    EXPECT_EQ(GetProduceGoodsId(), 5);
    Session::RoleData->level = 9;
    // The role's level is 9 and must lie below the limit: 10 shows the reminder, 9 no longer does.
    // A limit that is no number shows nothing.
    const std::pair<const char*, bool> limits[] = {{"10", true}, {"9", false}, {"ten", false}};
    for (const auto& [limit, isShown] : limits) {
        Content::SetRows<TClientConfig>({{._enumName = "eMissionReminderRoleLvLimit", ._value = limit}});
        EXPECT_EQ(IsShowMissionReminder(12), isShown) << limit;
        EXPECT_FALSE(IsShowMissionReminder(13));
    }
    // No row belongs to battle 0, which gives -1 rather than the goods of the battle before.
    Enter(0);
    EXPECT_EQ(GetProduceGoodsId(), -1);
}

TEST_F(BattlefieldSwitchesTest, OnlyNpcsShowThePathsOfTheirUnits)
{
    Content::SetRows<TCombatWeaponInfo>({{.id = 3, .showpath = 1}, {.id = 4}});
    // The kind of owner stands in the four highest bits: 1 is an NPC side and 4 a role of a
    // faction. An owner of 7 has zeros there and is a plain role.
    constexpr int64_t Npc = int64_t{1} << 60, Faction = int64_t{4} << 60;
    EXPECT_TRUE(IsShowPath(3, Npc));
    EXPECT_TRUE(IsShowPath(3, Faction));
    EXPECT_FALSE(IsShowPath(4, Npc));
    EXPECT_FALSE(IsShowPath(3, 7));
}

TEST_F(BattlefieldSwitchesTest, AnIntroductionShowsOnceInEachBattle)
{
    EXPECT_FALSE(IsFirstEnterBattle());
    Content::SetRows<TPlayintro>({{.id = 1, .battleId = 12}});
    EXPECT_TRUE(IsFirstEnterBattle());
    RefreshFirstEnterBattleState(false);
    EXPECT_FALSE(IsFirstEnterBattle());
    EXPECT_FALSE(IsFirstEnterBattle(12, false));
    // The second argument is the state that is left behind after the answer. True makes the
    // introduction due again; the later call with false still answers true and uses it up.
    IsFirstEnterBattle(12, true);
    EXPECT_TRUE(IsFirstEnterBattle());
    EXPECT_TRUE(IsFirstEnterBattle(12, false));
    EXPECT_FALSE(IsFirstEnterBattle());

    for (const int32_t instance : {1, 2}) {
        GameDataManager::SetBattleInstanceId(instance);
        // Here the question itself uses up the answer, until another instance id is set.
        EXPECT_TRUE(IsFirstEnterInstanceBattle());
        EXPECT_FALSE(IsFirstEnterInstanceBattle());
    }
}
