/*
 * Checks two calendars: one draws activities as bars over the days of a month, the other lists
 * battles day by day. Both depend on the clock, so the tests fill the tables, log in at a chosen
 * time of the servers and only then open the page. Positions are compared with the columns of the
 * page itself rather than with fixed pixels.
 */
#include "client/events/calendar/PanelActivityCalendar.h"
#include "client/events/calendar/PanelActivityCalendarBtnItem.h"
#include "client/events/calendar/PanelActivityCalendarIntro.h"
#include "client/events/calendar/PanelBattleCalendar.h"
#include "client/events/calendar/PanelBattleCalendarDayDetail.h"
#include "config/tables/activity.h"
#include "tests/events/DaysTest.h"

class CalendarsTest : public DaysTest {
protected:
    // Joins the texts of the first and the last column; the list must not be empty.
    static std::string Days(const Ref<PanelActivityCalendar>& page)
    {
        const Lines days = Texts(page->GItemList);
        return days.front() + " to " + days.back();
    }
};

TEST_F(CalendarsTest, ActivitiesStandOnTheirDays)
{
    using Row = ActivityLobbyCalendar;
    // The row on the screen follows from the id: ids 1 to 5 get rows 2 to 6 and id 6 gets row 1,
    // so no two bars share one.
    const auto row = [](int32_t id, const char* start, const char* end, int32_t team = 0, const char* levels = "") {
        return Row{.id = id,
                   .queryId = 1101,
                   ._lobbyRoleLevel = levels,
                   .teamId = team,
                   .showRow = id % 6 + 1,
                   ._startTime = start,
                   ._endTime = end};
    };
    // The role is at level 12, inside the levels of row 5 but outside those of rows 4 and 6. Four
    // bars are expected all the same, so levels that don't fit are not enough to drop a row.
    Content::SetRows<TActivityLobbyCalendar>(
        {row(1, "2025-12-01", "2026-03-01"), row(2, "2026-01-02", "2026-01-07 23:00"), // over
         row(3, "2026-01-10 13:00", "2026-01-12 12:00"), row(4, "2026-01-20", "2026-01-21", 5, "1,10"),
         row(5, "2026-01-20", "2026-01-21", 5, "11,99"), row(6, "2026-01-22", "2026-01-23", 6, "50,60")});
    const auto page = Open<PanelActivityCalendar>();
    Picture("calendar_activities.png");
    // It is 10 January, and the columns begin two days before today.
    EXPECT_EQ(Days(page), "Thursday  1/8 to Saturday  1/31");
    const auto bars = page->GBtnParentCom->Owner().GetAllBelow<PanelActivityCalendarBtnItem>();
    ASSERT_EQ(bars.size(), 4u);
    const auto column = [&](int i) { return page->GItemList->GetChild(i); };
    // Runs from December to March and is cut to the columns shown.
    EXPECT_FLOAT_EQ(bars[0]->Panel->GetWidth(), page->GItemList->GetWidth());
    // The columns begin on the 8th, so column 2 is the 10th and column 4 the 12th. Days that are
    // only partly covered, from 13:00 and until 12:00, are drawn whole.
    EXPECT_FLOAT_EQ(bars[1]->Panel->GetX(), column(2)->GetX());
    EXPECT_FLOAT_EQ(bars[1]->Panel->GetWidth(), column(4)->GetX() + column(4)->GetWidth() - column(2)->GetX());

    // It is 12:00 and the activity begins at 13:00.
    EXPECT_EQ(bars[1]->GOperateBtn->GetController("color")->GetSelectedPage(), "coming");
    Click(bars[1]->GOperateBtn);
    Picture("calendar_activity.png");
    EXPECT_EQ(Text(Opened<PanelActivityCalendarIntro>()->GEndTimeText), "2026-01-12 12:00:00");

    // The first column never lies before the 1st. On the 25th seven days are left, today included,
    // and the columns still begin two days earlier, on the 23rd. From the 26th on fewer are left,
    // and the last seven days are shown, not the 24th.
    for (const auto& [today, days] : std::map<int, std::string>{{2, "Thursday  1/1 to Saturday  1/31"},
                                                                {25, "Friday  1/23 to Saturday  1/31"},
                                                                {26, "Sunday  1/25 to Saturday  1/31"},
                                                                {31, "Sunday  1/25 to Saturday  1/31"}}) {
        LogInAt(NewYear + (today - 1) * Day);
        EXPECT_EQ(Days(Open<PanelActivityCalendar>()), days) << today;
    }
}

TEST_F(CalendarsTest, WhatLastsAllMonthIsExplainedOnTheScreen)
{
    Content::SetRows<TActivityLobbyCalendar>(
        {{.id = 1, .queryId = 1101, .showRow = 1, ._startTime = "2025-12-01", ._endTime = "2026-03-01"}});
    LogInAt(NewYear);
    const auto month = Open<PanelActivityCalendar>()->GBtnParentCom;
    ui::Event tap;
    // The bar is as wide as the month, so an explanation placed by its far end could leave the
    // screen.
    month->Owner().GetAllBelow<PanelActivityCalendarBtnItem>().front()->OnBtnClick(tap);
    Settle();
    const auto intro = Opened<PanelActivityCalendarIntro>();
    EXPECT_LE(intro->Bg->GetX() + intro->Bg->GetWidth(), intro->Panel->GetWidth());
}

TEST_F(CalendarsTest, BattlesArePlannedByTheMonth)
{
    using Row = ActivityBattlefieldCalendar;
    // Filed under month 6, though it runs in May. It touches three days, from 22:00 on the 3rd to
    // 2:00 on the 5th, and is expected on each of them in the list for May.
    std::vector<Row> rows{{.id = 1,
                           .battlefieldId = 1,
                           .year = 2026,
                           .month = 6,
                           ._startTime = "2026-05-03 22:00",
                           ._endTime = "2026-05-05 2:00",
                           .firstWin = 1}};
    // Five battles on one day, ids 2 to 6, of which only id 5 has a first win.
    for (int32_t id = 2; id < 7; id++)
        rows.push_back({.id = id,
                        .battlefieldId = 3,
                        .year = 2026,
                        .month = 5,
                        ._startTime = "2026-05-01",
                        ._endTime = "2026-05-01 12:00",
                        .firstWin = id == 5});
    Content::SetRows<TActivityBattlefieldCalendar>(rows);
    LogInAt(NewYear + 150 * Day + 23 * Hour); // the last of May, a Sunday
    const auto page = Open<PanelBattleCalendar>();
    Pass(1);
    Picture("calendar_battles.png");
    ASSERT_EQ(page->GItemList->CountChildren(), 2);
    const auto days = page->GItemList->GetChild(0).As<ui::Container>()->GetChild<ui::List>("GItemList");
    // The weeks begin on Sunday and 1 May 2026 is a Friday, so five empty cells come first. Day d
    // is then at index Blank + d - 1, for example 7 for the 3rd.
    constexpr int Blank = 5;
    // Five battles are too many for one cell, so the text is shortened, yet the x2 of a single one
    // of them is kept.
    EXPECT_THAT(Texts(days)[Blank], testing::AllOf(testing::StartsWith("1"), testing::EndsWith("...  x2")));
    for (const int day : {3, 4, 5})
        EXPECT_THAT(Texts(days)[Blank + day - 1], testing::HasSubstr("x2")) << day;
    EXPECT_GT(page->GItemList->GetScroll()->GetPosition().y, 0) << "at today";
    ClickItem(days, Blank);
    // The details list all five that the cell cuts short.
    EXPECT_EQ(Opened<PanelBattleCalendarDayDetail>()->GItemList->CountChildren(), 5);
    Picture("calendar_battle.png");
}
