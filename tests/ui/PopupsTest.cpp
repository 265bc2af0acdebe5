#include "client/core/GameSwitches.h"
#include "client/session/notices/PanelActivityGuide.h"
#include "client/session/notices/PanelSeasonGuide.h"
#include "client/ui/panels/PopGuidePanelManager.h"
#include "config/tables/entry.h"
#include "engine/Clock.h"
#include "tests/ui/fixtures/ClientTest.h"
#include "tests/ui/fixtures/Content.h"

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
        for (const Ref<Object>& each : {first, second, last})
            EXPECT_EQ(each && each->IsActive(), each == next);
        manager->RemovePopupPanel(next);
    }
    GameSwitches::Set(R"({"PopGuidePanelManagerDisable": true})");
    EXPECT_TRUE(Queue(PanelSeasonGuide)->IsActive());
    GameSwitches::Set("{}");
}

TEST_F(PopupsTest, APromptShowsOnceADayAndLeadsSomewhere)
{
    Content::SetRows<TJumpLogic>({{.id = 1, .type = 1, ._value = "PanelShopMain"},
                                  {.id = 2, .type = 2, ._value = "4"},
                                  {.id = 3, .type = 1, ._value = "PanelTextDialog"}});
    int closed = 0;
    const auto open = [&](const PromptWindow& prompt) {
        manager->AddPopupPanel<PanelActivityGuide>()->SetData(prompt, [&closed] { closed++; });
        Settle();
        return Opened<PanelActivityGuide>();
    };
    PromptWindow prompt{.jumpLogicId = 1,
                        ._icon = "tank",
                        ._titleText = "New season",
                        ._titleText1 = "From Monday",
                        ._describe = "Fight for the first place.",
                        .inspireType = 1};
    // From the last day of a year to the first of the next.
    Clock::Take(Clock::DeviceTime() - 86400000);
    EXPECT_TRUE(open(prompt));
    Picture("prompt.png");
    Click(Opened<PanelActivityGuide>(), "OnLogicClick");
    EXPECT_EQ(TakeNotice(), NotOpenYet); // the shop stands higher
    EXPECT_FALSE(open(prompt));
    EXPECT_EQ(closed, 2);
    Clock::Take(Clock::DeviceTime() + 86400000);
    prompt.jumpLogicId = 2;
    EXPECT_TRUE(open(prompt));
    Click(Opened<PanelActivityGuide>(), "OnLogicClick");
    EXPECT_EQ(TakeNotice(), NotOpenYet); // and so do the events
    prompt.inspireType = 0;
    prompt.jumpLogicId = 3;
    Click(open(prompt), "OnLogicClick");
    EXPECT_TRUE(manager->FindPopup("PanelTextDialog"));
    manager->RemoveAllPopPanel();
    Open<PanelSeasonGuide>(prompt, nullptr);
    Picture("prompt_season.png");
}
