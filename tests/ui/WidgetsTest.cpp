/*
 * Checks the small widgets that other windows are built from, on one showroom panel. The fixture
 * is itself the PlayerState that they ask, so a test changes purse or AskSelectedCity and sees
 * what the widget makes of it. Tests fill the tables with just the rows they need, attach a script
 * to a node of the showroom, give it data with SetData, and compare texts, addresses and pictures.
 */
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/people/PanelAcquireOfficerDialog.h"
#include "client/ui/people/PanelCharacterIcon.h"
#include "client/ui/people/PanelGangFlag.h"
#include "client/ui/people/PanelPartOfficer.h"
#include "config/tables/gang.h"
#include "config/tables/goods.h"
#include "config/tables/officer.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/PanelShowroom.h"
#include "tools/folders/Folders.h"

#include <gmock/gmock.h>

class WidgetsTest : public ClientTest, protected PlayerState {
protected:
    WidgetsTest()
    {
        // The player state and the content are in place before the showroom opens.
        PlayerState::Set(this);
        Content::Add(InSource("tests/fixtures/content"));
        room = Open<PanelShowroom>();
    }
    ~WidgetsTest() override
    {
        // Without this the registration would point to a destroyed fixture. The city is cleared
        // too, because a test may end with one still set.
        PlayerState::Set(nullptr);
        AskSelectedCity = nullptr;
    }
    Purse GetPurse() override { return purse; }

    Purse purse{.diamond = 1234567, .gold = 500, .crystal = 40, .maxCrystal = 50, .money = 70};
    Ref<PanelShowroom> room;
};

TEST_F(WidgetsTest, TheTitleBarFollowsThePurse)
{
    const auto bar = SkeinManager::AddComponentScript<PanelTitleResource>(room->GTitle);
    bar->SetData();
    Settle();
    // 1234567 diamonds are cut to 1.234M; rounding would give 1.235M.
    EXPECT_EQ(Text(bar->Panel), "500  40  1.234M");
    // 40 of at most 50 crystals fill the bar to 80 percent.
    EXPECT_EQ(bar->GCrystalBar->GetValue(), 80);
    purse.gold = 700;
    // The event alone makes the bar read the purse again, without another SetData.
    PurseChanged().Raise();
    EXPECT_EQ(Text(bar->Panel), "700  40  1.234M");

    AskSelectedCity = [] {
        CityInfo city;
        city.resMap[GT_MONEY] = Share(ResInfo{.num = 1500000});
        return Share(city);
    };
    bar->SetData();
    EXPECT_EQ(Text(bar->Panel), "700  40  1.234M") << "a window about the player has no room for a city's goods";
    // The list picks what the bar shows: only the city's money, with 1500000 written as 1.5M. The
    // costs have texts of their own, where food is written out in full and oil, which isn't given,
    // reads "--".
    bar->SetData({.food = 1234567}, {GT_MONEY});
    EXPECT_EQ(Text(bar->Panel), "1.5M");
    EXPECT_EQ(bar->FoodText->GetText(), "1234567");
    EXPECT_EQ(bar->OilText->GetText(), "--");
    AskSelectedCity = nullptr;
    bar->SetData();
    EXPECT_EQ(Text(bar->Panel), "700  40  1.234M") << "as its design has it";
}

TEST_F(WidgetsTest, TheGoodsOfTheSelectedCityStandBesideTheBattlesMoney)
{
    AskSelectedCity = [] {
        CityInfo city;
        city.resMap[GT_STEEL] = Share(ResInfo{.num = 300});
        return Share(city);
    };
    room->GTitle->GetController("IsShowMoney")->SetSelectedIndex(1);
    const auto bar = SkeinManager::AddComponentScript<PanelTitleResource>(room->GTitle);
    bar->SetData();
    Settle();
    // On page 1 of the controller the goods come first: the city has only steel, so the others
    // read "--". The 70 behind them is the money from the purse, not the city's.
    EXPECT_EQ(Text(bar->Panel), "--  300  --  --  70  40  1.234M");
}

TEST_F(WidgetsTest, AFlagTellsRankAndResults)
{
    Content::SetRows<TLobbyGangBattlescoreLevel>({{.level = 0, ._name = "none"},
                                                  {.level = 2, ._name = "two", ._icon = "gang_star"},
                                                  {.level = 4, ._name = "four", ._icon = "gang_star"},
                                                  {.level = 5, ._name = "five", ._icon = "gang_star"}});
    const auto flag = SkeinManager::AddComponentScript<PanelGangFlag>(room->GFlag);
    flag->SetData({._gangIcon = "tank", .scoreLevel = 2, .flagLevel = 10011}, true);
    Settle();
    EXPECT_EQ(flag->BgBadage->GetUrl(), "ui://图标/bg_gang_org");
    // Levels -1 and 1 have no row and read like level 0, without a star. Level 2 lights one star,
    // level 4 three, and level 5 begins again with one.
    const struct {
        int32_t level;
        const char* name;
        int lit;
    } cases[] = {{-1, "none", 0}, {1, "none", 0}, {2, "two", 1}, {4, "four", 3}, {5, "five", 1}};
    for (const auto& each : cases) {
        EXPECT_EQ(PanelGangFlag::UpdateScoreLevelView(flag->StartList, each.level), each.name);
        // A star that isn't lit is grey, so those from index lit onwards must be.
        for (int i = 0; i < 3; i++)
            EXPECT_EQ(flag->StartList->GetChild(i)->IsGrey(), i >= each.lit) << each.level;
    }
    Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.gangId = 5});
    // The click leads to a window that has no class here, so its message is expected before the
    // click.
    Expect("there is no panel class PanelLobbyManageGang"); // the alliances' windows stand higher
    Click(flag->Panel);
    flag->SetData({._gangIcon = "nobadge"});
    // The flag showed a tank before, so the icon has to be hidden and not just left as it was.
    EXPECT_FALSE(IsShown(flag->GangIcon));
    Click(flag->Panel);
    EXPECT_EQ(TakeNotice(), "");
}

TEST_F(WidgetsTest, ARoleWithoutAKnownHeadStillHasOne)
{
    Content::SetRows<TGoods>({{.id = 5, ._vKey = "bg_quality_5"}});
    const auto head = SkeinTools::CreateGComponentWithScript<PanelCharacterIcon>();
    head->Panel->SetPlace({900, 500});
    // The second argument picks a goods row, whose _vKey names the picture of the frame. Below,
    // "gone" falls back to "user", and 0 has no row and hides the frame.
    head->SetData("tank", 5);
    Settle();
    EXPECT_EQ(head->Icon->GetUrl(), "ui://图标/tank");
    EXPECT_EQ(head->HeadFrame->GetUrl(), "ui://图标/bg_quality_5");
    Picture("head.png");
    head->SetData("gone", 0);
    EXPECT_EQ(head->Icon->GetUrl(), "user");
    EXPECT_FALSE(IsShown(head->HeadFrame));
}

TEST_F(WidgetsTest, Pictures)
{
    Content::SetRows<TOfficerQualityEnum>({{.id = 3, ._letterIcon = "officer_letter_2"}});
    Content::SetRows<TOfficerInfoNew>({{.id = 9,
                                        ._name = "Vera Lind",
                                        ._dec = "Her engineers mend what others leave behind.",
                                        ._icon = "infantry",
                                        .qualityAssets = 3}});
    Content::SetRows<TLobbyGangBattlescoreLevel>({{.level = 3, ._icon = "gang_star"}});
    SkeinManager::AddComponentScript<PanelTitleResource>(room->GTitle)->SetData();
    SkeinManager::AddComponentScript<PanelGangFlag>(room->GFlag)
        ->SetData({._gangIcon = "tank", .scoreLevel = 3, .flagLevel = 10021});
    SkeinManager::AddComponentScript<PanelGangFlag>(room->GNoFlag)->SetData();
    const auto officer = SkeinManager::AddComponentScript<PanelPartOfficer>(room->GOfficer);
    officer->SetData(9);
    Settle();
    // The letter is found in two steps: officer 9 has qualityAssets 3, and row 3 of the quality
    // table names the icon.
    EXPECT_THAT(officer->GLetterIconLoader->GetUrl(), testing::HasSubstr("officer_letter_2"));
    Picture("widgets.png");
    UIManager::Instance()->ShowTextDialog(
        "Artillery outranges tanks, but not for long.\n\nKeep [color=#e2ad48]infantry[/color] in front of it.");
    Settle();
    EXPECT_THAT(Text(UIManager::Instance()->GetTopPanel()), testing::HasSubstr("Artillery outranges tanks"));
    Picture("text.png");
    UIManager::Instance()->RemovePopupPanel();
    // Takes the row set above out of the table, so the dialog gets the same officer as the
    // showroom.
    const auto acquired = Open<PanelAcquireOfficerDialog>(*Config<TOfficerInfoNew>().Get(9));
    EXPECT_THAT(Text(acquired->Panel), testing::HasSubstr("Vera Lind"));
    Picture("officer.png");
}
