/*
 * Checks which commands are offered for a planned facility and for bare ground, and what a double
 * tap on the player's own units sets off. The fixture fills the command table with rows that share
 * one stub script, then builds the managers and the character panel that the tests rely on. A test
 * turns the Selector to something, lets the scene settle, and reads either the buttons by name or
 * the numbers noted by the stub.
 */
#include "client/battle/BattleManagers.h"
#include "client/battle/hud/PanelCharacterHead.h"
#include "client/battle/hud/commands/PanelCommands.h"
#include "client/battle/objects/FacilityTempItem.h"
#include "client/battle/select/CommandManager.h"
#include "client/session/scenes/GameManager.h"
#include "config/tables/skill.h"
#include "engine/device/Preferences.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/OnMap.h"

namespace {

struct CmdTestAtOnce : Component, ICommand {
    bool CanRun() override { return true; }
    void Run() override {}
    void Stop() override {}
    // Notes the instance number of what it was run for. The list is static because the test names
    // the script by a string and never holds the component itself.
    void RunAtOnce(Actor& building) override { done.push_back(building.InstId()); }
    static inline std::vector<int32_t> done;
};
COMPONENT(CmdTestAtOnce);

// What the selection can do.
class CommandsTest : public OnMap {
protected:
    CommandsTest()
    {
        std::vector<CommandType> rows;
        // The order is the negated id, so rows sorted by it run from the highest id down: 86 (-86)
        // stands before 10 (-10).
        for (const int32_t id : {5, 10, 78, 79, 80, 86, 102})
            rows.push_back({.id = id, .order = -id, ._script = "CmdTestAtOnce"});
        Content::SetRows<TCommandType>(rows);
        Preferences::SetInt("DoubleTapUpgrade", 1);
        const auto scene = Object::Make("commands");
        scene->Add<GameManager>();
        scene->Add<CommandManager>();
        AddBattleManagers(*scene);
        UIManager::Instance()->AddSceneUI<PanelCharacterHead>();
        Settle();
    }

    // Ids, from left to right.
    static Lines Offered()
    {
        Lines ids;
        const auto list = PanelCommands::Instance()->ItemList;
        for (int i = 0; i < list->CountChildren(); i++)
            ids.push_back(list->GetChild(i)->GetName());
        return ids;
    }
};

}

TEST_F(CommandsTest, APlannedFacilityHasCommandsOfItsOwn)
{
    const auto plan = Object::Make("plan")->Add<FacilityTempItem>();
    for (const int64_t owner : {Me, Foe}) {
        plan->_roleId = owner;
        Selector::Instance()->TurnTo({._weaponType = 2501, ._armyType = 501, ._plan = plan});
        Settle();
        // A plan's commands keep an order of their own: by the table, 102 would stand before 5.
        EXPECT_EQ(Offered(), owner == Me ? (Lines{"5", "102"}) : (Lines{"78", "79", "80", "86"}));
        EXPECT_FALSE(IsShown(PanelCommands::Instance()->Editor)) << "it takes no orders";
    }
    Selector::Instance()->ClearSelection();
    Settle();
    EXPECT_EQ(Offered(), (Lines{"86", "80", "79", "78", "10"})) << "the ground";
}

TEST_F(CommandsTest, DevelopersSkipTheQuestions)
{
    Enter({Unit(Id(Me, 3), {1100, 1700}, 2501), Unit(Id(Me, 4), {1200, 1700})});
    Selector::Instance()->TurnTo(PickInfo::Of(*Find(Id(Me, 3))));
    for (const int32_t instance : {3, 4})
        Selector::Instance()->OnActorDoubleTap.Raise(*Find(Id(Me, instance)));
    EXPECT_FALSE(CmdTestAtOnce::done.empty());
    EXPECT_EQ(std::ranges::count(CmdTestAtOnce::done, 4), 0) << "a tank is no building";
}
