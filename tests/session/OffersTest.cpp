/*
 * Checks which limited gifts are on offer at a given server time, which login days can still be
 * taken, and how countdown texts run. The tests put rows into the config tables or fill the role
 * data, then ask the static functions of GameUtils, which work from those shared places and the
 * clock. They pass the time themselves, so an end can be met to the second.
 */
#include "client/shop/pay/Offers.h"
#include "client/core/Session.h"
#include "client/session/login/LobbySession.h"
#include "config/tables/activity.h"
#include "config/tables/settings.h"
#include "config/tables/shop.h"
#include "engine/Clock.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/widgets/Text.h"

// At the servers it is 1 March 2026, 20:00.
class OffersTest : public LoggedIn {
protected:
    OffersTest() : LoggedIn({.serverTimeWithTimeZone = 1772366400000, .serverTimeOffsetHours = 8}) {}

    static LobbyGiftbag Gift(int32_t id, const char* end, int32_t status = 1)
    {
        return {.id = id,
                .status = status,
                .isLimitTime = 1,
                ._limitTimeStartTime = "2026-02-01",
                ._limitTimeEndTime = end,
                .showType = 1};
    }
};

TEST_F(OffersTest, TheFirstGiftThatIsOnOfferCounts)
{
    LobbyGiftbag always = Gift(1, "0");
    // A gift without a time limit counts as open, yet the search for limited gifts passes over it,
    // although it stands first.
    always.isLimitTime = 0;
    // Gift 2 ended a second ago, gift 3 still runs but has the status 2, and gift 4 ends at this
    // very second, which still counts, with 0 ms left.
    Content::SetRows<TLobbyGiftbag>({always, Gift(2, "2026-03-01 19:59:59"), Gift(3, "2026-03-02 20:00:00", 2),
                                     Gift(4, "2026-03-01 20:00:00"), Gift(5, "2026/3/1 21:00:00")});
    EXPECT_TRUE(GameUtils::IsGiftBagBetweenLimiteTime(always));
    EXPECT_EQ(GameUtils::GetFirstValidLimitGiftBag()->id, 4);
    EXPECT_EQ(GameUtils::GetLimitGiftBagLeftTime(), 0);
    Clock::Pass(1);
    EXPECT_EQ(GameUtils::GetFirstValidLimitGiftBag()->id, 5);
    // From 20:00:01 to 21:00:00 it is 3599 seconds, told in milliseconds. An end with slashes and
    // single digits is read like the others.
    EXPECT_EQ(GameUtils::GetLimitGiftBagLeftTime(), 3599000);
    EXPECT_EQ(GameUtils::GetGiftLimiteTime(Gift(4, "2026-03-01 20:00:00")), -1000);
    EXPECT_TRUE(GameUtils::GetShowAd());
    Clock::Pass(3600);
    EXPECT_EQ(GameUtils::GetFirstValidLimitGiftBag(), nullptr);
    EXPECT_FALSE(GameUtils::GetShowAd());
}

TEST_F(OffersTest, AnOfferWithoutADateIsNone)
{
    // An end that can't be read rules out its own row, and the search goes on to the next.
    Content::SetRows<TLobbyGiftbag>({Gift(1, "soon"), Gift(2, "2026-04-01")});
    Expect("soon");
    EXPECT_EQ(GameUtils::GetFirstValidLimitGiftBag()->id, 2);
}

TEST_F(OffersTest, SevenDaysOfGifts)
{
    Content::SetRows<TActivitySevendaysLogin>({{.id = 1}, {.id = 2}, {.id = 3}});
    Content::SetRows<TClientConfig>({{._enumName = "eSevenDaysLoginRegisterTime", ._value = "2026-01-01"}});
    Session::RoleData->registerTime = 1772366400000;
    const struct {
        // The states of days 2 and 3, while day 1 has 2 throughout. A 1 can be taken, a 2 can't. A
        // third of 0 leaves day 3 out of the map, which keeps the entry shown until that day has
        // its 2 as well.
        int32_t second, third;
        bool isShown, canTake;
    } cases[] = {{2, 0, true, false}, {1, 0, true, true}, {2, 2, false, false}};
    for (const auto& each : cases) {
        Session::RoleData->sevenLoginMap = {};
        Session::RoleData->sevenLoginMap[1] = 2;
        Session::RoleData->sevenLoginMap[2] = each.second;
        if (each.third > 0) Session::RoleData->sevenLoginMap[3] = each.third;
        EXPECT_EQ(GameUtils::IsShowSevendaysEntry(), each.isShown);
        EXPECT_EQ(GameUtils::IsHaveCanGetSevendays(), each.canTake);
    }
}

TEST_F(OffersTest, TimesCountInTheirTexts)
{
    const auto text = ui::Node::Make<ui::Text>();
    const auto count = [&](Routine (*way)(Ref<ui::Node>, int64_t, std::string), int64_t from) {
        UIManager::Instance()->StartRoutine(way(text, from, "Ends in {0}"));
    };
    const auto told = [&](double seconds) {
        Pass(seconds);
        return text->GetText();
    };
    ui::Stage::GetRoot()->AddChild(text);
    count(GameUtils::ProcessSeasonTimeLeft, 62);
    EXPECT_EQ(told(0), "Ends in 1M2S");
    EXPECT_EQ(told(3.1), "Ends in 59S");
    // A hidden text keeps what it said. The 65 seconds after it is shown again exceed the 62 of
    // the start, so the dashes are due by then.
    text->SetVisible(false);
    EXPECT_EQ(told(10), "Ends in 59S");
    text->SetVisible(true);
    EXPECT_EQ(told(65), "--");

    count(GameUtils::ProcessSeasonTimeAdd, 0);
    // Counting up writes nothing at its start, so the dashes of the first count stand until time
    // passes.
    EXPECT_EQ(text->GetText(), "--");
    EXPECT_EQ(told(2.1), "Ends in 2S");
}
