/*
 * Queues windows that open by themselves and checks that they show one at a time, by order first
 * and by arrival within the same order. While the guide flag is set they wait, and removing one
 * brings up the next.
 */
#include "client/core/GameSwitches.h"
#include "client/ui/panels/PopGuidePanelManager.h"
#include "tests/fixtures/ClientTest.h"

class PopupsTest : public ClientTest {
protected:
    Ref<Object> Queue(LobbyPopPanelOrder order)
    {
        const Ref<Object> panel = &manager->AddPopupPanel("PanelTextDialog")->Owner();
        PopGuidePanelManager::Instance()->AddLobbyPopPanel(order, panel);
        return panel;
    }
    Ref<UIManager> manager = UIManager::Instance();
};

TEST_F(PopupsTest, WindowsThatOpenByThemselvesShowOneAfterTheOther)
{
    using enum LobbyPopPanelOrder;
    manager->SetIsShowGuidePanel(true);
    const Ref<Object> last = Queue(PanelCadetChangeDialog), first = Queue(PanelActivityGuide),
                      second = Queue(PanelActivityGuide);
    Settle();
    EXPECT_FALSE(first->IsActive());
    manager->SetIsShowGuidePanel(false);
    for (const Ref<Object>& next : {first, second, last}) {
        Pass(0.3);
        // A removed window's reference turns empty, hence the check before IsActive.
        for (const Ref<Object>& each : {first, second, last})
            EXPECT_EQ(each && each->IsActive(), each == next);
        manager->RemovePopupPanel(next);
    }
    // With this switch on, a window is active at once instead of waiting its turn.
    GameSwitches::Set(R"({"PopGuidePanelManagerDisable": true})");
    EXPECT_TRUE(Queue(PanelSeasonGuide)->IsActive());
    GameSwitches::Set("{}");
}
