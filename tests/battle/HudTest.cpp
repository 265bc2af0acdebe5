#include "client/battle/hud/PanelCharacterHead.h"
#include "client/battle/hud/PanelPlayDescMain.h"
#include "client/battle/hud/commands/PanelCommands.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/SelectHandler.h"
#include "client/session/GameManager.h"
#include "client/session/PanelBattleSettingManager.h"
#include "config/tables/entry.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "protocol/messages/ls/situation.h"
#include "tests/battle/MapTest.h"
#include "tests/ui/fixtures/Content.h"

// The battle's screen, with the player's troops and a foe in sight.
class HudTest : public MapTest {
protected:
    HudTest()
    {
        const auto scene = Object::Make("screen");
        scene->Add<GameManager>();
        scene->Add<SelectHandler>();
        scene->Add<CommandManager>();
        UIManager::Instance()->AddSceneUI<PanelCharacterHead>();
        Settle();
        Tell(SynRelationship::Data{.enemies = {Foe}});
        Enter({Unit(Id(Me, 1), {Meadow.x, Meadow.z}), Unit(Id(Me, 2), {Meadow.x + 20, Meadow.z}),
               Unit(Id(Foe), {Meadow.x + 60, Meadow.z})});
    }

    static PanelCharacterHead& Screen() { return *PanelCharacterHead::Instance(); }
    static std::string Page(const char* controller)
    {
        return Screen().Panel->GetController(controller)->GetSelectedPage();
    }
    void Select(int32_t unit)
    {
        Selector::Instance()->SetSingleSelection(PickInfo::Of(*Find(Id(Me, unit))));
        Settle();
    }
};

TEST_F(HudTest, WhatIsOpenBesideThePlainScreenClosesAgain)
{
    Picture("hud_plain.png");
    Click(&Screen(), "OnPolicyClick");
    EXPECT_EQ(Page("state"), "policy");
    Picture("hud_policy.png");
    Click(&Screen(), "GMoreFuncBtn");
    EXPECT_EQ(Page("state"), "functions");
    Picture("hud_functions.png");
    Click(&Screen(), "GMoreFuncBtn");
    EXPECT_EQ(Page("state"), "plain");
    Screen().SetState(PanelCharacterHead::State::Troops);
    Settle();
    Picture("hud_troops.png");
    Click(Screen().TouchCom);
    EXPECT_EQ(Page("state"), "plain");
}

TEST_F(HudTest, CommandsTakeTheLowerCornerWhenThereAreAny)
{
    EXPECT_TRUE(IsShown(Screen().City));
    Select(1);
    EXPECT_FALSE(IsShown(Screen().City));
    Picture("hud_selected.png");
    Screen().ShowCancel("Move", "Tap the place.", [] {});
    EXPECT_EQ(Page("ShowCommandBar"), "off");
    Picture("hud_cancel.png");
    Screen().ShowCmdPanel(false);
    Screen().ShowBuildFacility(
        1003, [] {}, [] {});
    Settle();
    Picture("hud_facility.png");
    Screen().ShowCmdPanel(false);
    EXPECT_EQ(Page("ShowCommandBar"), "on");
}
