/*
 * Checks the panel that tells a player of a higher level: it waits while a guide panel is shown,
 * gives old and new values, and stays away once the player has asked for that.
 */
#include "client/battle/hud/PanelBattleLevelUpMain.h"
#include "client/core/Session.h"
#include "config/tables/battlefield.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"

struct BattleRoot : Component {};

TEST_F(ClientTest, AHigherLevelIsExplainedUntilThePlayerKnows)
{
    Content::SetRows<TInitGConfig>({{.battlefieldId = 4, .battlefieldLvUpReminder = 1}});
    Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.battleId = 4});
    Session::Battle = Object::Make("Battle")->Add<BattleRoot>();
    // The six numbers are pairs of old and new: battle level 2 to 3, troops 10 to 12, leadership
    // 50 to 50. A pair without a change is shown as one number.
    const auto rise = [this] {
        PanelBattleLevelUpMain::AutoShowPanel({2, 3, 10, 12, 50, 50});
        Pass(1);
        return Opened<PanelBattleLevelUpMain>();
    };
    UIManager::Instance()->SetIsShowGuidePanel(true);
    EXPECT_FALSE(rise());
    UIManager::Instance()->SetIsShowGuidePanel(false);
    // The panel held back above opens now, without a second AutoShowPanel.
    Pass(3);
    const auto panel = Opened<PanelBattleLevelUpMain>();
    ASSERT_TRUE(panel);
    EXPECT_EQ(Text(panel->Panel), "You have reached level  3  Troops  10  12  Leadership  50  Battle level  "
                                  "2  3  Don't show this again  OK");
    Picture("level_up.png");
    Click(panel, "OnCloseClick");

    const auto again = rise();
    ASSERT_TRUE(again);
    Click(again, "GSaveBtn");
    Click(again, "OnCloseClick");
    EXPECT_FALSE(rise());
    Session::Battle = nullptr;
}
