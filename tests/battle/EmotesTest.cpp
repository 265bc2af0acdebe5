/*
 * Opens the emote window on answers prepared beforehand, checks that the use button is held back
 * until the wait has passed, then sends an emote for the unit.
 */
#include "client/battle/emotes/PanelExpressionMain.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/ls/common.h"
#include "tests/fixtures/InBattle.h"

class EmotesTest : public InBattle {};

TEST_F(EmotesTest, AnEmoteWaitsForTheLastOne)
{
    server.Answer<LobbyBagListReq>(
        LobbyBagListRep::Data{.itemList = {Share(OfficerBagBean{.itemId = 2201, .itemNum = 7})}});
    server.Answer<QueryExpressionReq>(QueryExpressionRep::Data{.count = 3, .time = 5500, .itemId = 2201});
    const auto window = Open<PanelExpressionMain>(Id(Me, 1), 1, 1003);
    EXPECT_EQ(Text(window->GPromptText), "Each costs 1.  3 left today, you own 7.");
    const auto waits = [&] { return window->Panel->GetController("UseBtn_Disabled")->GetSelectedPage() == "on"; };
    // The 5500 of the reply still holds the button here; Pass(6) outlasts it.
    EXPECT_TRUE(waits());
    Picture("emotes.png");
    Pass(6);
    EXPECT_FALSE(waits());
    EXPECT_EQ(Text(window->GTimeText), "60S");
    ClickItem(window->GExpressionList, 7);
    Click(window, "OnUseClick");
    // Rows count from 0 and expressions from 1, so row 7 sends 8.
    EXPECT_EQ(server.Last<SendExpressionReq>()->expressionId, 8);
    EXPECT_EQ(server.Last<SendExpressionReq>()->id, Id(Me, 1));
}
