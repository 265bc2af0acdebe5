/*
 * Holds the texts made from durations, dates, sizes, prices and names to exact strings, mostly as
 * tables of input and expected output. One date test sets the zone through Clock::Take, another
 * releases the clock and sets the TZ of the process. The fixture creates Localization first and
 * takes the failures that causes, so that a test counting failures sees only its own.
 */
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/core/texts/TextOperations.h"
#include "client/core/time/UtilityTools.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/files/Files.h"
#include "tests/engine/EngineTest.h"

#include <cstdlib>
#include <ctime>

// Durations are in seconds, but the two dates below are in milliseconds, hence the factors of 1000
// in the tests.
static constexpr int64_t Hour = 3600, Day = 24 * Hour, Age = 1000000000000;
static constexpr int64_t One = Day + Hour + 60 + 1; // one of each
static constexpr int64_t Winter = 1704416700000;    // 5 January 2024, 1:05 UTC
static constexpr int64_t Summer = 1720141500000;    // 5 July 2024, 1:05 UTC

class Formats : public EngineTest {
protected:
    Formats()
    {
        Localization::Instance();
        TakeFailures(); // there are no texts here
    }
};

TEST_F(Formats, Durations)
{
    using Text = std::string (*)(int64_t);
    // Some formats take seconds, others milliseconds. Units are cut, not rounded: 59 seconds are
    // "0M". Hours run past 24 where no days are shown, so 90061 seconds are "25:01:01". Age meets
    // a ceiling: 256204778:48:05 is 922337203685 seconds, the most that a signed 64-bit count of
    // 100-nanosecond ticks can hold.
    const struct {
        Text format;
        int64_t time;
        const char* text;
    } cases[] = {
        {UtilityTools::TimeParseToHmOrMs, Hour - 1, "59M59S"},
        {UtilityTools::TimeParseToHmOrMs, One, "25H01M"},
        {UtilityTools::TimeParseToHmOrMs, -5, "00M-05S"},
        {UtilityTools::VideoTimeParse, 59, "00:59"},
        {UtilityTools::VideoTimeParse, 3725, "01:02:05"},
        {UtilityTools::TimeParseToHMS, One, "25:01:01"},
        {UtilityTools::TimeParseToHMS, Age, "256204778:48:05"},
        {UtilityTools::TimeParseToHms, One * 1000, "25:01:01"},
        {UtilityTools::TimeParseToDHOrHM, One * 1000, "01D01H"},
        {UtilityTools::TimeParseToDHOrHM, (One - Day) * 1000, "01H01M"},
        {UtilityTools::TimeParseTod_h_m_s, One * 1000, "1D 01:01:01"},
        {UtilityTools::TimeParseTod_h_m_s, (One - Day) * 1000, "01:01:01"},
        {UtilityTools::TimeParseToDHMOrHMOrM, One, "1D1H"},
        {UtilityTools::TimeParseToDHMOrHMOrM, 3660, "1H1M"},
        {UtilityTools::TimeParseToDHMOrHMOrM, 59, "0M"},
        {UtilityTools::TimeParseToDOrHOrMOrS, One, "1D"},
        {UtilityTools::TimeParseToDOrHOrMOrS, 61, "1M"},
        {UtilityTools::TimeParseToDOrHOrMOrS, 59, "59S"},
        {UtilityTools::TimeParseToDOrHOrMOrS, -5, "-1"},
    };
    for (const auto& each : cases)
        EXPECT_EQ(each.format(each.time), each.text) << each.time;
}

TEST_F(Formats, TimeThatIsLeftSaysHowLongItIsTrue)
{
    // The wait is in seconds and follows the smallest unit shown: 1 while seconds are visible, 60
    // for hours and minutes, 3600 from a day on.
    const struct {
        int64_t time;
        const char* text;
        int64_t wait;
    } cases[] = {{0, "--", 1},      {59, "59S", 1},      {61, "1M1S", 1}, {3661, "1H1M", 60},
                 {Day, "1D", 3600}, {One, "1D1H", 3600}, {Age, "", 1}};
    for (const auto& each : cases) {
        int64_t wait = 0;
        EXPECT_EQ(UtilityTools::SetTimeText(wait, each.time), each.text);
        EXPECT_EQ(wait, each.wait) << each.time;
    }
    // The loop leaves a single failure behind; Age is the one time that gets no text.
    EXPECT_EQ(TakeFailures().size(), 1);
    int64_t wait = 0;
    EXPECT_EQ(UtilityTools::SetTimeText(wait, One, true), "1D");
}

TEST_F(Formats, DatesAreThoseOfTheDevice)
{
    // Zones are in minutes, so 330 is five and a half hours. West of UTC the date may be the day
    // before, and a zone of zero is written with a minus.
    const struct {
        int zone;
        const char* text;
    } cases[] = {{480, "Jan.5  9:05 (UTC +08:00)"},
                 {330, "Jan.5  6:35 (UTC +05:30)"},
                 {0, "Jan.5  1:05 (UTC -00:00)"},
                 {-300, "Jan.4  20:05 (UTC -05:00)"}};
    for (const auto& each : cases) {
        Clock::Take(0, each.zone);
        EXPECT_EQ(UtilityTools::GetFormatTimeText(Winter, true), each.text);
    }
    // In the zone of -300 minutes Winter is 20:05, so midnight is 3 hours 55 minutes later. These
    // checks need the clock as the loop left it.
    const int64_t midnight = Winter + (3 * 60 + 55) * 60000; // of the last zone
    EXPECT_FALSE(UtilityTools::isSameDayOfMillis(midnight - 1, midnight));
    EXPECT_TRUE(UtilityTools::isSameDayOfMillis(midnight + 23 * Hour * 1000, midnight));
    EXPECT_FALSE(UtilityTools::isSameDayOfMillis(midnight + Day * 1000, midnight));
    // Days are whole spans of 24 hours: a millisecond less is 0, and going backwards gives a
    // negative number.
    EXPECT_EQ(UtilityTools::GetDaysBetweenTimestamp(0, Day * 1000 - 1), 0);
    EXPECT_EQ(UtilityTools::GetDaysBetweenTimestamp(Day * 1000, 0), -1);
}

TEST_F(Formats, DatesKnowSummerTime)
{
    const char* before = std::getenv("TZ");
    // Copied because setenv may invalidate the pointer from getenv.
    const std::string zone = before ? before : "";
    ::setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    ::tzset();
    // The zone set above is an hour ahead of UTC, and two from the last Sunday of March to the
    // last Sunday of October.
    Clock::Release();
    EXPECT_EQ(UtilityTools::GetFormatTimeText(Winter, true), "Jan.5  2:05 (UTC +01:00)");
    EXPECT_EQ(UtilityTools::GetFormatTimeText(Summer, true), "Jul.5  3:05 (UTC +02:00)");
    // TZ belongs to the whole process, so it is put back, or removed if there was none, for the
    // tests that follow.
    before ? ::setenv("TZ", zone.c_str(), 1) : ::unsetenv("TZ");
    ::tzset();
}

TEST_F(Formats, DatesOfTables)
{
    constexpr int64_t Evening = 1769889600000; // 31 January 2026, 20:00
    // Twelve AM is midnight, 20 hours before Evening, and so is a date without a time. Spaces
    // around the text are ignored. An impossible hour or day, such as 13 PM or 30 February, gives
    // no date instead of a shifted one.
    const std::pair<const char*, std::optional<int64_t>> cases[] = {
        {"2026-01-31 20:00:00", Evening},
        {"2026/1/31 20:00", Evening},
        {"2026-01-31T20:00:00", Evening},
        {" 1/31/2026 8:00:00 PM ", Evening},
        {"1/31/2026 12:00 AM", Evening - 20 * Hour * 1000},
        {"1/31/2026", Evening - 20 * Hour * 1000},
        {"1/31/2026 13:00 PM", {}},
        {"2026/2/30", {}},
        {"soon", {}},
        {"", {}},
    };
    for (const auto& [text, time] : cases)
        EXPECT_EQ(UtilityTools::ReadDate(text), time) << text;
}

TEST_F(Formats, Sizes)
{
    constexpr uint64_t Mega = 1024 * 1024;
    // Bytes and kilobytes are whole numbers, larger units have two decimals, and all are cut:
    // rounding would turn the last size into 17179869184.00GB. Nothing goes beyond GB.
    const struct {
        uint64_t size;
        const char* text;
    } cases[] = {{1023, "1023B"},
                 {1024, "1KB"},
                 {Mega - 1, "1023KB"},
                 {Mega, "1.00MB"},
                 {Mega + 52 * 1024, "1.05MB"},
                 {Mega * 3 / 2, "1.50MB"},
                 {Mega * 2048, "2.00GB"},
                 {UINT64_MAX, "17179869183.99GB"}};
    for (const auto& each : cases)
        EXPECT_EQ(GameUtils::GetComputeSize(each.size), each.text);
}

TEST_F(Formats, Texts)
{
    // The number starts at the first digit and ends at a space or at a second separator in a row,
    // so "5,.9" gives "5,". Without a digit the text comes back as it is.
    const std::pair<const char*, const char*> prices[] = {{"US$4.99", "4.99"}, {"1.234,56 €", "1.234,56"},
                                                          {"¥ 12 000", "12"},  {"R$.,5,.9", "5,"},
                                                          {"free", "free"},    {"", ""}};
    for (const auto& [price, number] : prices)
        EXPECT_EQ(GameUtils::ExtractPriceFromLocalPrice(price), number);
    // The first letter may take several bytes, as "é" does. A byte that isn't valid UTF-8 is left
    // alone.
    const std::pair<const char*, const char*> names[] = {
        {"a", "A"}, {"élan vital", "Élan vital"}, {"中文", "中文"}, {"", ""}, {"\xFFx", "\xFFx"}};
    for (const auto& [name, upper] : names)
        EXPECT_EQ(GameUtils::ToFirstUpperStr(name), upper);
    // One Chinese character is enough, but Japanese kana don't count.
    const std::pair<const char*, bool> texts[] = {
        {"Skein/base", false}, {"", false}, {"base包", true}, {"かな", false}};
    for (const auto& [text, isChinese] : texts)
        EXPECT_EQ(GameUtils::ContainsChinese(text), isChinese) << text;
    EXPECT_EQ(UtilityTools::GetFormatNum(-1234567), "-1,234,567");
}
