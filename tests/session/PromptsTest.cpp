/*
 * Opens prompts through the popup manager, follows one to the panel that its jump row names, and
 * moves the clock by a day to see when a prompt may come again.
 */
#include "client/session/notices/PanelActivityGuide.h"
#include "client/session/notices/PanelSeasonGuide.h"
#include "config/tables/entry.h"
#include "engine/Clock.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"

class PromptsTest : public ClientTest {
protected:
    Ref<UIManager> manager = UIManager::Instance();
};

TEST_F(PromptsTest, APromptShowsOnceADayAndLeadsSomewhere)
{
    Content::SetRows<TJumpLogic>({{.id = 1, .type = 1, ._value = "PanelTextDialog"}});
    // Counts the calls of the callback over both prompts. The second isn't shown on the same day
    // but still reports that it is done, so 2 is right; whoever waits for a prompt must not wait
    // in vain.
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
    EXPECT_TRUE(manager->FindPopup("PanelTextDialog"));
    EXPECT_FALSE(open(prompt));
    EXPECT_EQ(closed, 2);
    Clock::Take(Clock::DeviceTime() + 86400000);
    // Takes away the dialog that the first prompt led to before the season's prompt opens.
    manager->RemoveAllPopPanel();
    Open<PanelSeasonGuide>(prompt, nullptr);
    Picture("prompt_season.png");
}
