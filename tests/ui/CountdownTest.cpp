/*
 * Checks a countdown label against passing time, hiding, clock changes and reuse. Each test gives
 * the label an end in milliseconds and a callback, lets seconds pass and reads the text. What is
 * left in over tells which callbacks ran and how often.
 */
#include "client/ui/Countdown.h"

#include "client/core/time/ServerClock.h"
#include "engine/Clock.h"
#include "tests/fixtures/ClientTest.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/widgets/Builder.h"

class CountdownTest : public ClientTest {
protected:
    CountdownTest()
    {
        const auto panel = ui::Builder::Build(R"(<component><text name="Time"/></component>)");
        ui::Stage::GetRoot()->AddChild(panel);
        text = panel->GetChild("Time");
    }

    Ref<ui::Node> text;
    int over = 0;
};

TEST_F(CountdownTest, SleepsWhileHiddenAndCallsOnce)
{
    // The rest is rounded up to whole seconds: 61.5 reads 1M2S, and 59.5 reads 1M0S two seconds
    // later.
    Countdown::Show(text, Clock::DeviceTime() + 61500, [this] { over++; });
    EXPECT_EQ(text->GetText(), "1M2S");
    Pass(2);
    EXPECT_EQ(text->GetText(), "1M0S");
    text->SetVisible(false);
    Pass(90);
    EXPECT_EQ(text->GetText(), "1M0S");
    EXPECT_EQ(over, 0);
    text->SetVisible(true);
    Pass(2);
    EXPECT_EQ(text->GetText(), "--");
    EXPECT_EQ(over, 1);
}

TEST_F(CountdownTest, WhoSetsHisDevicesClockDoesNotGetThereSooner)
{
    constexpr int64_t Hour = 3600000;
    Countdown::Show(text, ServerClock::Now() + 2 * Hour, [this] { over++; });
    // The first shift alone would pass the end, two hours away, if the device clock were counted.
    for (const int64_t by : {3 * Hour, -30 * Hour}) {
        Clock::SetDeviceTime(Clock::DeviceTime() + by);
        Pass(1);
        EXPECT_EQ(text->GetText(), "1H59M");
    }
    EXPECT_EQ(over, 0);
}

// A row that is used again has the end of its new entry alone, and the end of one may begin the next.
TEST_F(CountdownTest, TheLastOneCounts)
{
    Countdown::Show(text, Clock::DeviceTime() + 1000, [this] { over = 100; });
    Countdown::Show(
        text, Clock::DeviceTime() + 3000,
        [this] { Countdown::Show(text, Clock::DeviceTime() + 5000, [this] { over++; }); },
        [](int64_t seconds) { return "in " + std::to_string(seconds); });
    EXPECT_EQ(text->GetText(), "in 3");
    // At 3 seconds the second callback starts five more, of which 4.5 are left and read 5S.
    Pass(3.5);
    EXPECT_EQ(text->GetText(), "5S");
    EXPECT_EQ(over, 0);
    Countdown::Stop(text);
    Pass(10);
    EXPECT_EQ(over, 0);
}
