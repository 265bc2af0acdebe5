#include "tests/battle/HudTest.h"
#include "client/battle/hud/PanelPlayDescMain.h"
#include "client/battle/hud/commands/PanelCommands.h"
#include "client/session/PanelBattleSettingManager.h"
#include "config/tables/entry.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "protocol/messages/ls/situation.h"
#include "tests/ui/fixtures/Content.h"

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
