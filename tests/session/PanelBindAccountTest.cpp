/*
 * Opens the question about an account that somebody already holds, and checks what it tells of the
 * holder and what it reports back: true for changing, false for keeping.
 */
#include "client/session/login/PanelBindAccount.h"

#include "tests/fixtures/ClientTest.h"

#include <gmock/gmock.h>

TEST_F(ClientTest, APlayerSeesWhoHoldsAnAccountAndAnswersOnce)
{
    std::vector<bool> answers;
    const auto ask = [&] {
        const auto panel = Open<PanelBindAccount>();
        panel->Init({.title = "Facebook", .name = "Ann", .curExp = 30, .maxExp = 100, .level = 12},
                    [&](bool changes) { answers.push_back(changes); });
        Settle();
        return panel;
    };
    const auto panel = ask();
    EXPECT_THAT(Text(panel->Panel), testing::HasSubstr("This Facebook account already has a commander"));
    EXPECT_THAT(Text(panel->Panel), testing::HasSubstr("Level 12"));
    Picture("PanelBindAccount.png");
    Click(panel, "OnChangeClick");
    Settle();
    EXPECT_FALSE(IsOpen<PanelBindAccount>());
    Click(ask(), "OnKeepClick");
    // Two panels give two entries, so a second call from either would show here.
    EXPECT_EQ(answers, (std::vector{true, false}));
}
