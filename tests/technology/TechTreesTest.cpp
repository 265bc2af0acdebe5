/*
 * Takes the technology trees through research, its end, shortening by free time, and the handing
 * out of points anew. The fixture holds the lobby's state in trees; OpenTankers makes it the
 * answer and opens the window on that tree. Where a research ends, the client asks the lobby to
 * sync it, and a test first changes trees to what the lobby would then tell. Times in trees are
 * milliseconds, while Pass takes seconds.
 */
#include "client/core/texts/Localization.h"
#include "client/technology/trees/PanelTechTreeMain.h"
#include "client/technology/trees/PanelUpSucessDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/tech.h"
#include "tests/technology/TechnologyTest.h"

using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

class TechTreesTest : public TechnologyTest {
protected:
    static constexpr int32_t Tankers = 2;
    // The first technologies of the tankers, and one that needs the first of them.
    enum Tech { First = 201, Second = 202, Third = 203, BelowFirst = 204 };

    TechTreesTest()
    {
        // The 33 levels of the tankers are the sum of the four technologies below: 10 + 10 + 9 +
        // 4. Ten is the highest level, so Third is the one of the first three that can still rise.
        trees = {.researchNum = 1,
                 .techNum = {{1, 4}, {Tankers, 33}},
                 .itemId = 2401,
                 .itemNum = 1,
                 .hasNum = 1,
                 .openSlot = 100,
                 .lastTime = -1};
        for (const auto& [tech, level] :
             {std::pair(First, 10), std::pair(Second, 10), std::pair(Third, 9), std::pair(BelowFirst, 4)})
            trees.techMap[tech] = Share(TechAndSkinInfo{.id = tech, .level = level});
    }
    // Uses trees as it is at this moment, so a test sets its running researches before it calls
    // this.
    Ref<PanelTechTreeMain> OpenTankers()
    {
        server.Answer<LobbyTechTreesReq>(trees);
        return Open<PanelTechTreeMain>(Tankers);
    }

    LobbyTechTreesRep::Data trees;
};

TEST(TechTrees, FinishingAResearchNowCostsDiamondsByItsTime)
{
    // The rows lie on straight lines between 60, 3600 and 86400 seconds, with fractions dropped.
    // Past the hour 82800 seconds cost 480 more, so 3945 seconds cost 40 + 345 * 480 / 82800 = 42.
    // One second more than a minute or an hour adds nothing.
    for (const auto& [seconds, diamonds] : std::initializer_list<std::pair<int64_t, int32_t>>{
             {0, 0}, {60, 2}, {61, 2}, {247, 4}, {3600, 40}, {3601, 40}, {3945, 42}, {86400, 520}})
        EXPECT_EQ(TechTrees::GetQuickFinishDiamondCost(seconds), diamonds) << seconds;
}

TEST_F(TechTreesTest, FreeTimeThatIsUsedUpSpeaksThePlayersLanguage)
{
    // The language has to be changed before the window opens, as its texts are filled in then.
    Localization::SetCurLanguage(Language::cn);
    Localization::Instance()->DoBeforeRelogin();
    EXPECT_EQ(Text(OpenTankers()->GLastFreeTime), "00小时00分");
}

TEST_F(TechTreesTest, AResearchGoesOnToItsEnd)
{
    const auto window = OpenTankers();
    EXPECT_THAT(Text(window->TabCom), HasSubstr("Tankers (33)"));
    EXPECT_THAT(Texts(window->GLayerList), testing::ElementsAre(StartsWith("Basics"), StartsWith("Training"),
                                                                StartsWith("Mastery"), StartsWith("Elite")));
    Picture("tech_tree.png");
    const auto layer = window->GLayerList->GetChild(0).As<ui::Container>()->GetChild("GItemList").As<ui::List>();
    // Third, the one at level 9.
    ClickItem(layer, 4);
    EXPECT_EQ(window->GLevelText->GetText(), "Lv.9");

    // The answer to the upgrade already shows the research in the first laboratory, with five
    // seconds to go. Even so short a rest costs 2 diamonds, as a whole minute does.
    trees.id1 = Third, trees.time1 = 5000;
    server.Answer<LobbyTechTreesUpLevelReq>(trees);
    Click(window, "OnUpgradeClick");
    EXPECT_EQ(server.Last<LobbyTechTreesUpLevelReq>()->techId, Third);
    EXPECT_EQ(window->GConsumeDiamondText->GetText(), "2");
    Picture("tech_tree_lab.png");

    // What the lobby knows after the end: the laboratory is empty and both the technology and the
    // sum of the tree have gone up by one. This must be in place before time passes, because the
    // client asks by itself when the five seconds are over.
    trees.id1 = 0, trees.time1 = 0, trees.techMap[Third]->level = 10, trees.techNum[Tankers] = 34;
    server.Answer<LobbyTechTreesReq>(trees);
    server.Answer<LobbySyncTechTreesReq>(LobbySyncTechTreesRep::Data{.techId = Third, .techLevel = 10});
    Pass(6);
    EXPECT_EQ(server.Count<LobbySyncTechTreesReq>(), 1);
    const auto tip = Opened<PanelUpSucessDialog>();
    ASSERT_TRUE(tip);
    EXPECT_EQ(tip->GLevelText->GetText(), "Level: 10");
    Picture("tech_tree_done.png");
    // Told while the dialog is still open, this waits its turn: the first close shows it in the
    // same dialog, and the next tap closes that.
    PanelUpSucessDialog::Tell(BelowFirst, 5); // another lab is done, too
    Click(tip, "OnCloseClick");
    EXPECT_EQ(tip->GLevelText->GetText(), "Level: 5");
    Click(tip->Panel);
    EXPECT_FALSE(IsOpen<PanelUpSucessDialog>()) << "a tap anywhere will do";
    EXPECT_THAT(Text(window->TabCom), HasSubstr("Tankers (34)"));
}

TEST_F(TechTreesTest, AnotherTreeBeginsWithItsFirstTechnologies)
{
    const auto window = OpenTankers();
    ExpectFromTop(window->GLayerList, [&] { Click(window->GAirTabBtn); });
}

TEST_F(TechTreesTest, ResearchesThatEndedMeanwhileAreAskedForOneByOne)
{
    // Both laboratories hold a research without any time left, so both have ended before the
    // window opens. The second must wait until the first is settled.
    trees.researchNum = 2, trees.id1 = Third, trees.id2 = 101;
    OpenTankers();
    Pass(1);
    EXPECT_EQ(server.Count<LobbySyncTechTreesReq>(), 1);
    EXPECT_EQ(server.Last<LobbySyncTechTreesReq>()->techId, Third);
    EXPECT_FALSE(Waiting::IsAny()) << "the player has done nothing";
    // The first laboratory is empty now, so the next sync has to be for the 101 in the second.
    trees.id1 = 0, trees.techMap[Third]->level = 10;
    server.Answer<LobbyTechTreesReq>(trees);
    server.Send(LobbySyncTechTreesRep::Data{.techId = Third, .techLevel = 10});
    Pass(1);
    EXPECT_EQ(server.Count<LobbySyncTechTreesReq>(), 2);
    EXPECT_EQ(server.Last<LobbySyncTechTreesReq>()->techId, 101);
}

// The trees may have been asked for just before: they tell of the same end.
TEST_F(TechTreesTest, AnEndIsAskedAboutOnce)
{
    trees.id1 = Third, trees.time1 = 3000;
    OpenTankers();
    Pass(4);
    EXPECT_EQ(server.Count<LobbySyncTechTreesReq>(), 1);
    // The same research, now told by the lobby as one without time left. The client has already
    // asked when its own three seconds were over and must not do so twice.
    trees.time1 = 0;
    server.Send(trees);
    Pass(1);
    EXPECT_EQ(server.Count<LobbySyncTechTreesReq>(), 1);
}

TEST_F(TechTreesTest, OneTechnologyOfATreeIsResearchedAtATime)
{
    // With two laboratories one is still free, so the refusal can come only from the research that
    // runs in the same tree.
    trees.researchNum = 2, trees.id1 = Third, trees.time1 = 50000;
    const auto window = OpenTankers();
    ClickItem(window->GLayerList->GetChild(1).As<ui::Container>()->GetChild("GItemList").As<ui::List>(), 1);
    Click(window, "OnUpgradeClick");
    EXPECT_EQ(TakeNotice(), "Only one technology of a tree is researched at a time.");
    EXPECT_EQ(server.Count<LobbyTechTreesUpLevelReq>(), 0);
}

TEST_F(TechTreesTest, WhereAllLaboratoriesAreBusyThatIsSaid)
{
    // Third runs in this tree here as well, so both refusals would fit; the one about the
    // laboratories goes first.
    trees.researchNum = 2, trees.id1 = Third, trees.time1 = 50000, trees.id2 = 101, trees.time2 = 50000;
    const auto window = OpenTankers();
    ClickItem(window->GLayerList->GetChild(1).As<ui::Container>()->GetChild("GItemList").As<ui::List>(), 1);
    Click(window, "OnUpgradeClick");
    EXPECT_EQ(TakeNotice(), "All laboratories are busy.");
}

TEST_F(TechTreesTest, FreeTimeFinishesAResearch)
{
    trees.id1 = Third, trees.time1 = 1200000;
    // Twenty minutes are left. Ten free minutes are used up whole, but of thirty only the twenty
    // that are needed: the smaller of the two is what the question names.
    for (const auto& [free, expected] : {std::pair(600000, "Shorten the research now? It uses 10M00S"),
                                         std::pair(1800000, "Shorten the research now? It uses 20M00S")}) {
        trees.lastFreeTime = free;
        const auto window = OpenTankers();
        ClickItem(window->GLayerList->GetChild(0).As<ui::Container>()->GetChild("GItemList").As<ui::List>(), 4);
        Click(window, "OnUpgradeClick");
        const auto question = Opened<PanelConsumeDialog>();
        EXPECT_THAT(Text(question->Panel), HasSubstr(expected));
        Click(question, "ConfirmBtn");
        EXPECT_EQ(server.Last<LobbyTechTreesQuickReq>()->techId, Third);
    }
}

TEST_F(TechTreesTest, ALockedTechnologySaysWhatItNeeds)
{
    const auto window = OpenTankers();
    // A technology of the third layer. The tree has 33 levels, short of the 60 that it needs.
    ClickItem(window->GLayerList->GetChild(2).As<ui::Container>()->GetChild("GItemList").As<ui::List>(), 0);
    EXPECT_EQ(Text(window->GConditionText), "Needs 60 levels of the Tankers");
    Picture("tech_tree_locked.png");
}

// A point for each level: no more than the technology takes, and none may be left.
TEST_F(TechTreesTest, PointsAreHandedOutAnew)
{
    // Twelve points to hand out: Max puts ten into First, which is full then, and two are left.
    trees.techNum[Tankers] = 12;
    const auto window = OpenTankers();
    Click(window, "OnResetClick");
    Click(window, "OnMaxClick");
    EXPECT_EQ(window->GResetPointText->GetText(), "10");
    EXPECT_EQ(window->GFreePointText->GetText(), "2");
    EXPECT_EQ(window->GLevelText->GetText(), "Lv.10");
    EXPECT_THAT(Text(window->Panel), Not(HasSubstr("At the next level"))) << "there is none";
    // While points are handed out this button confirms them instead of starting a research, and it
    // refuses as long as two are free.
    Click(window, "OnUpgradeClick");
    EXPECT_EQ(TakeNotice(), "Hand out all points first.");
    ClickItem(window->GLayerList->GetChild(0).As<ui::Container>()->GetChild("GItemList").As<ui::List>(), 2);
    // Three clicks for two points: the third finds none left, so the level stays at 2.
    for (int i = 0; i < 3; i++)
        Click(window, "OnAddClick");
    EXPECT_EQ(window->GLevelText->GetText(), "Lv.2");
    EXPECT_THAT(Text(window->Panel), HasSubstr("At the next level"));
    EXPECT_THAT(window->GDescText->GetText(), EndsWith("+3%"));
    Picture("tech_tree_redo.png");
    // The trees arrive anew in the middle of it, still with the old levels, and must not overwrite
    // what the player has set.
    AskAgain(NetChannelType::Lobby); // the player comes back from the shop
    Settle();
    EXPECT_TRUE(IsShown(window->GFreePointText)) << "what is handed out stays";
    Click(window, "OnCloseClick");
    Settle();
    ASSERT_TRUE(window) << "first it asks";
    UIManager::Instance()->RemovePopupPanel(); // the question
    Settle();
    Click(window, "OnResetClick"); // the cross below the minus
    EXPECT_TRUE(IsShown(window->GFreePointText)) << "so it does before it takes all points back";
    UIManager::Instance()->RemovePopupPanel();
    Settle();
    // No point is free any more, so now the request goes out, with the new level of each
    // technology by its id.
    Click(window, "OnUpgradeClick");
    const auto request = server.Last<LobbyTechTreesResetReq>();
    ASSERT_TRUE(request);
    EXPECT_EQ(*request->techId.Get(First), 10);
    EXPECT_EQ(*request->techId.Get(Second), 2);
    // The lobby's trees with the new levels end the handing out, and the button is back to
    // starting a research.
    trees.techMap[Second]->level = 2;
    server.Send(trees);
    Settle();
    EXPECT_FALSE(IsShown(window->GFreePointText)) << "the lobby has taken it";
    // A second tap on the same place, 0.2 seconds later, as from a hasty finger: it must not start
    // a research that nobody asked for.
    Pass(0.2);
    TapAgain();
    EXPECT_EQ(server.Count<LobbyTechTreesUpLevelReq>(), 0) << "\"Research\" stands where \"Confirm\" was";
}

TEST_F(TechTreesTest, PointsThatMayBeHandedOutAreNotPaidForAgain)
{
    trees.techNum[Tankers] = 10;
    const auto window = OpenTankers();
    Click(window, "OnResetClick");
    Click(window, "OnMaxClick");
    // The lobby never answers, so the client can't know whether the points were taken. It has to
    // leave the handing out instead of offering to confirm once more.
    server.Ignore<LobbyTechTreesResetReq>();
    Click(window, "OnUpgradeClick");
    Pass(31);
    UIManager::Instance()->RemovePopupPanel(); // that the lobby was silent
    Settle();
    EXPECT_FALSE(IsShown(window->GFreePointText));
}
