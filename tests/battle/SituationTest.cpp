/*
 * Checks the windows about the battle as a whole: choosing an area, the overview with its vote,
 * leaving, rankings, the story and special products. The fixture stands in as the player's state
 * and prepares answers in which the player is Lind of alliance 5. Show opens the situation window
 * on a tab and hands back its page; a test then changes an answer or tells news and reads the
 * texts again. Requests are counted where it matters that something is asked for anew, or isn't.
 */
#include "protocol/messages/ls/situation.h"
#include "client/battle/situation/PanelBattleRank.h"
#include "client/battle/situation/PanelBattleRankItem.h"
#include "client/battle/situation/PanelEnterSituationMapMain.h"
#include "client/battle/situation/PanelPlotRecord.h"
#include "client/battle/situation/PanelSelectArea.h"
#include "client/battle/situation/PanelSituation.h"
#include "client/battle/situation/PanelSituationBattlePlot.h"
#include "client/battle/situation/PanelSituationDialog.h"
#include "client/battle/situation/PanelSituationLeaveBattle.h"
#include "client/battle/situation/PanelSituationLeaveBattleTip.h"
#include "client/battle/situation/PanelSituationSpecialProduct.h"
#include "client/battle/situation/PanelSpecialNpcPoint.h"
#include "client/battle/situation/SeenPoints.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/battle/view/PanelHudText.h"
#include "client/core/time/ServerClock.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/PanelCommonMenuDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/goods/PanelGoodsTip.h"
#include "config/tables/battlefield.h"
#include "config/tables/gang.h"
#include "config/tables/territory.h"
#include "engine/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/files/Files.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/gang_member.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"

// The windows about the battle as a whole.
class SituationTest : public InBattle, protected PlayerState {
protected:
    using Tab = PanelSituationMain::TabName;
    // Times of the battle are in milliseconds, and the two numbers are the ids of the player's
    // alliance and of a rival.
    static constexpr int64_t Minute = 60'000, Own = 5, Other = 6; // alliances

    SituationTest()
    {
        // The fixture itself is registered as the player's state, so it must be taken back before
        // it is destroyed.
        PlayerState::Set(this);
        server.AnswerFrom("PanelSituationMain");
        // This rank, 3, differs on purpose from the 1 in the list of members below, so a test can
        // tell which answer a text comes from.
        server.Answer<DeclareWinInfoReq>(
            DeclareWinInfoRep::Data{.battleTime = 90 * Minute, .selfRank = 3, .voteType = 1});
        server.Answer<LogicAllMemberRankReq>(LogicAllMemberRankRep::Data{
            .allMemberList = {
                Share(LogicMemnberRankInfo{.roleId = Foe, .rank = 2, ._name = "Oduya", .totalScore = 80, .gangId = -1}),
                Share(LogicMemnberRankInfo{
                    .roleId = Me, .rank = 1, ._name = "Lind", .totalScore = 1200, .gangId = Own})}});
        server.Answer<LogicGangRankReq>(LogicGangRankRep::Data{
            .gangRankInfoList = {Share(LogicGangRankInfo{.gangId = Other, .rank = 1, ._name = "Night Owls"}),
                                 Share(LogicGangRankInfo{.gangId = Own, .rank = 2, ._name = "Red Wolves"})}});
        PlayerManager::MainPlayer()._ganId = Own;
    }

    // This body runs before the bases are destroyed, so nobody is left with a pointer to a dead
    // test.
    ~SituationTest() override { PlayerState::Set(nullptr); }

    // The page of the situation window.
    template <class Page>
    Ref<Page> Show(Tab tab, int32_t second = 0)
    {
        // The page is looked for after the answers have settled. If the window didn't open, the
        // result is an empty reference, so tests check it before use.
        SitutationManager::Instance()->ShowPanel(tab, second);
        Settle();
        const auto window = Opened<PanelSituationMain>();
        return window ? window->Owner().GetBelow<Page>() : Ref<Page>();
    }
    static std::string PageOf(const Ref<ui::Container>& component, const char* controller)
    {
        return component->GetController(controller)->GetSelectedPage();
    }
    // Takes pairs of taken and all places, the order in which the window writes them: {4, 6}
    // becomes "4/6". With a limitArea of -1 no area is kept closed by the limit.
    static AreaCheckRep::Data Areas(std::initializer_list<std::pair<int32_t, int32_t>> places, int32_t limitArea = -1)
    {
        AreaCheckRep::Data reply{.limitArea = limitArea};
        // Areas are numbered from 1 in the order given. AreaInfo wants all places first, so the
        // two numbers change sides here.
        for (int32_t area = 1; const auto& [taken, all] : places)
            reply.areaMap[area++] = Share(AreaInfo{all, taken});
        return reply;
    }
};

// --- Where to begin

TEST_F(SituationTest, ThePlayerChoosesWhereToBeginAgain)
{
    server.Answer<AreaCheckReq>(Areas({{5, 5}, {4, 6}}));
    const auto panel = Open<PanelSelectArea>();
    EXPECT_EQ(Texts(panel->ItemList), (Lines{"Area 1: closed  5/5", "Area 2  4/6"}));
    const auto map = panel->Map->GetComponent();
    EXPECT_EQ(PageOf(map, "select"), "2"); // the first with room
    Picture("select_area.png");

    // The first area lies in the north.
    const auto tap = [&](Vector2 part) {
        ui::Event event(map);
        event.place = map->ToStage(map->GetSize() * part);
        map->onClick.Raise(event);
    };
    tap({0.5f, 0.1f});
    // A full area can still be looked at on the map, though the list calls it closed.
    EXPECT_EQ(PageOf(map, "select"), "1");
    tap({1, 1});
    EXPECT_EQ(PageOf(map, "select"), "2");

    server.Answer<AreaJoinReq>(AreaJoinRep::Data{.pos = {600, 700}});
    Click(panel, "OnConfirmClick");
    Pass(2);
    EXPECT_EQ(server.Last<AreaJoinReq>()->index, 2);
    EXPECT_FALSE(IsOpen<PanelSelectArea>());
    // The camera goes to the place from the server's answer, not to where the player tapped.
    EXPECT_NEAR(Camera().TargetLogicPos().x, 600, 1);
}

TEST_F(SituationTest, OnlyOneAreaIsOpenAtFirst)
{
    // Area 1 is empty but closed, because the limit names area 2 as the one that is open.
    auto reply = Areas({{0, 5}, {4, 6}}, 2);
    // In seconds: 3700 is one hour, one minute and 40 seconds, and the window leaves the seconds
    // out.
    reply.nolimitTime = 3700;
    server.Answer<AreaCheckReq>(reply);
    const auto panel = Open<PanelSelectArea>();
    EXPECT_EQ(Texts(panel->ItemList), (Lines{"Area 1: closed  0/5", "Area 2  4/6"}));
    EXPECT_EQ(Text(panel->UnlockTime), "All areas open in 1H1M.");
}

TEST_F(SituationTest, WhoBuildsMapsLooksThroughThemWithTheArrowKeys)
{
    // Just this one map gets an archive, so a step to a battle without one can be told from a step
    // to a battle with one.
    Files::Write(Files::DataFolder() / "Resources/map/isles.zip", content::MakeMap(InSource("content"), "isles"));
    Open<PanelSelectArea>();
    const auto press = [](engine::Key key) { Device::Handle({.kind = InputEvent::Kind::KeyDown, .key = key}); };
    // Kept for comparing addresses: a different pointer means that another map has been loaded.
    const MapDataSet* river = TerrainDatabase::MapSet();
    press(engine::Key::Right);
    EXPECT_EQ(TerrainDatabase::MapSet(), river) << "it has no archive";
    press(engine::Key::Right);
    EXPECT_NE(TerrainDatabase::MapSet(), river);
    EXPECT_EQ(Session::EnterBattleData->battleId, 2);
    // One step to the right and two to the left end one step to the left of battle 2, which is
    // battle 3. That shows that both keys walk the same order.
    press(engine::Key::Right);
    press(engine::Key::Left);
    press(engine::Key::Left);
    EXPECT_EQ(Session::EnterBattleData->battleId, 3);
}

TEST_F(SituationTest, ANewcomerSeesWhereHeHasBeenPlaced)
{
    // The side of the map in units of the world. A quarter of it from the corner lies a quarter
    // from the left and, as the screen counts from the top, three quarters down.
    const float side = static_cast<float>(TerrainDatabase::Side()) * TerrainDatabase::BlockSide;
    server.Answer<AreaCheckAndJoinReq>(AreaCheckAndJoinRep::Data{.pos = {side / 4, side / 4}});
    const auto panel = Open<PanelEnterSituationMapMain>();
    Picture("enter_battle.png");
    const Rect picture = panel->IconLoader->OnStage(), place = panel->MyCityCom->OnStage();
    EXPECT_NEAR(place.x, picture.x + picture.width / 4, 1);
    EXPECT_NEAR(place.y, picture.y + picture.height * 3 / 4, 1);
    Click(panel, "OnEnterGameClick");
    EXPECT_FALSE(IsOpen<PanelEnterSituationMapMain>());
}

TEST_F(SituationTest, WhoeverIsTooLateSeesThatTheAreaIsFull)
{
    // Both numbers are equal, which closes the area even without a limit.
    server.Answer<AreaCheckReq>(Areas({{6, 6}, {4, 6}}));
    const auto panel = Open<PanelSelectArea>();
    EXPECT_EQ(Texts(panel->ItemList), (Lines{"Area 1: closed  6/6", "Area 2  4/6"}));
}

// --- The overview and the vote

TEST_F(SituationTest, TheOverviewTellsHowTheBattleStands)
{
    const auto page = Show<PanelSituation>(Tab::PanelSituation);
    ASSERT_TRUE(page);
    Picture("situation.png");
    EXPECT_EQ(Text(page->BattleTime), "1H30M");
    // The rank comes from the news about the battle, the score from the player's entry among the
    // members, and the alliance's rank from the list of alliances. The page needs all three
    // answers.
    EXPECT_EQ(Text(page->PersonRank), "3");
    EXPECT_EQ(Text(page->PersonScore), "1200");
    EXPECT_EQ(Text(page->GangRank), "2");
    // Both fields are still empty, so the page gives a notice and stays open.
    Click(page, "OnJumpClick");
    EXPECT_EQ(TakeNotice(), "Type both numbers of the place.");
    // A step in these fields is 100 units of the world: 12 and 9 lead to 1200 and 900.
    Type(page->InputX, "12");
    Type(page->InputY, "9");
    Click(page, "OnJumpClick");
    Pass(2);
    EXPECT_FALSE(IsOpen<PanelSituationMain>());
    EXPECT_NEAR(Camera().TargetLogicPos().x, 1200, 1);
    EXPECT_NEAR(Camera().TargetLogicPos().z, 900, 1);
}

TEST_F(SituationTest, AfterAReconnectTheOverviewIsToldAnew)
{
    const auto page = Show<PanelSituation>(Tab::PanelSituation);
    ASSERT_TRUE(page);
    // Counted once the page is open, so that the one request more below belongs to the reconnect.
    const int maps = server.Count<SituationDiagramReq>();
    server.Answer<DeclareWinInfoReq>(DeclareWinInfoRep::Data{.battleTime = 60 * Minute, .selfRank = 8, .voteType = 1});
    Reconnect();
    EXPECT_EQ(Text(page->PersonRank), "8");
    EXPECT_EQ(server.Count<SituationDiagramReq>(), maps + 1);
}

TEST_F(SituationTest, WhoeverComesBackToTheOverviewSeesHowItStandsNow)
{
    const auto page = Show<PanelSituation>(Tab::PanelSituation);
    // Turns the tab as a tap would, within the same window. The page from above stays the same
    // object, and the test can see whether it is refreshed.
    const auto choose = [](Tab tab) {
        PanelSituationMain::Instance()->TabCom->GetController("tab")->SetSelectedIndex(static_cast<int>(tab));
    };
    choose(Tab::PanelBattleRank);
    Settle();
    // The answers change while another tab is shown, so the old page can learn of it only by
    // asking again on return.
    server.Answer<DeclareWinInfoReq>(DeclareWinInfoRep::Data{.firstGangId = Own, .battleTime = Minute, .voteType = 1});
    server.Answer<LogicGangRankReq>(
        LogicGangRankRep::Data{.gangRankInfoList = {Share(LogicGangRankInfo{.gangId = Own, .rank = 1})}});
    const int maps = server.Count<SituationDiagramReq>();
    choose(Tab::PanelSituation);
    Settle();
    EXPECT_EQ(PageOf(page->Panel, "Victory"), "on");
    EXPECT_EQ(Text(page->GangRank), "1");
    EXPECT_EQ(server.Count<SituationDiagramReq>(), maps + 1);
}

TEST_F(SituationTest, TheLeadingAllianceDeclaresItsVictory)
{
    DeclareWinInfoRep::Data info{
        .firstGangId = Other, ._firstGangName = "Night Owls", .battleTime = Minute, .voteType = 1};
    const auto page = Show<PanelSituation>(Tab::PanelSituation);
    // The button needs both a lead of the player's own alliance and no time left to wait. No
    // leader, a rival, and the own side with 500 still to go each leave it off.
    for (const auto& [leader, left, shown] :
         {std::tuple(int64_t{0}, 0, "off"), {Other, 0, "off"}, {Own, 500, "off"}, {Own, 0, "on"}}) {
        info.firstGangId = leader;
        info.canDeclareTimeRemain = left;
        Tell(info);
        EXPECT_EQ(PageOf(page->Panel, "Victory"), shown) << leader << " " << left;
    }
    server.Answer<DeclareWinReq>(DeclareWinRep::Data{});
    // The whole structure is assigned anew, so what the loop left in it doesn't reach the vote.
    info = {.firstGangId = Own,
            ._firstGangName = "Red Wolves",
            .voteState = 1,
            .totalVoterCnt = 3'000'000,
            .yesVoterCnt = 2'000'000,
            .noVoterCnt = 1'000'000,
            .myVoterCnt = 1'000'000,
            .nextRefreshTime = 5000,
            .winNeedPercent = 70,
            .battleTime = Minute,
            .voteType = 1};
    server.Answer<DeclareWinInfoReq>(info);
    Click(page, "OnVoteWinButtonClick");
    Picture("situation_vote.png");
    // Two of three million are 66.66 per cent and are cut to 66.6%, not rounded to 66.7%. It stays
    // below the 70 that are needed, so the vote is still open.
    EXPECT_EQ(Text(page->GVoterYesPercent), "66.6%");
    EXPECT_EQ(Text(page->GMyVoterText), "Your votes: 1000000 (33.3%)");

    server.Answer<DeclareWinVoteReq>(DeclareWinVoteRep::Data{});
    EXPECT_FALSE(page->VoteNoBtn->IsEnabled()) << "a second tap on 'Declare victory' would be a vote";
    // The buttons are locked for about a second after the vote appears, and a click before that
    // would do nothing.
    Pass(1.1);
    Click(page, "OnVoteNoClick");
    ASSERT_TRUE(server.Last<DeclareWinVoteReq>());
    // A vote against is sent as 2, together with the alliance that it is about.
    EXPECT_EQ(server.Last<DeclareWinVoteReq>()->voteType, 2);
    EXPECT_EQ(server.Last<DeclareWinVoteReq>()->voteGangId, Own);
    EXPECT_EQ(PageOf(page->Panel, "voterState"), "no");
    // The answer named 5000 milliseconds until the next refresh. Waiting 5.5 seconds passes that
    // moment once, so exactly one more request is due.
    const int asked = server.Count<DeclareWinInfoReq>();
    Pass(5.5);
    EXPECT_EQ(server.Count<DeclareWinInfoReq>(), asked + 1);
}

TEST_F(SituationTest, WhoeverIsLateToDeclareVictoryDoesNotVoteAgainstIt)
{
    const auto page = Show<PanelSituation>(Tab::PanelSituation);
    DeclareWinInfoRep::Data info{.firstGangId = Own, .battleTime = Minute, .voteType = 1};
    Tell(info);
    ASSERT_EQ(PageOf(page->Panel, "Victory"), "on");
    // The vote appears under the finger of a player who was about to declare victory himself. The
    // lock has to come from this news too, not just from his own tap.
    info.voteState = 1; // another member has declared it
    Tell(info);
    server.Answer<DeclareWinVoteReq>(DeclareWinVoteRep::Data{});
    EXPECT_FALSE(page->VoteNoBtn->IsEnabled());
    Pass(1.1);
    Click(page, "OnVoteNoClick");
    // After the pause the same button works, so the lock is a delay and not a refusal.
    EXPECT_TRUE(server.Last<DeclareWinVoteReq>());
}

TEST_F(SituationTest, AVoteOnMoreTimeSaysWhenItIsDecided)
{
    const auto page = Show<PanelSituation>(Tab::PanelSituation);
    // Type 2 is a vote on more time: 30 minutes are offered, and half of the two votes decide it.
    DeclareWinInfoRep::Data info{.totalVoterCnt = 2,
                                 .yesVoterCnt = 0,
                                 .nextRefreshTime = 5000,
                                 .winNeedPercent = 50,
                                 .voteExtendTime = 30 * Minute,
                                 .voteType = 2};
    Tell(info);
    EXPECT_EQ(Text(page->VotingGangName), "More time +30M0S");
    EXPECT_EQ(Text(page->GVoterYesPercent), "0%");
    EXPECT_EQ(Text(page->GVoteTimeText), "5S");
    // One of two votes is 50%, which reaches what is needed. The text turns from an offer into a
    // result, and the countdown disappears.
    info.yesVoterCnt = 1;
    Tell(info);
    EXPECT_EQ(Text(page->GVoterYesPercent), "50%");
    EXPECT_EQ(Text(page->Tip), "The battle goes on for 30M0S.");
    EXPECT_EQ(Text(page->GVoteTimeText), "");
}

// --- Ways out

TEST_F(SituationTest, ABattleIsGivenUpOnceTheServerAgrees)
{
    const auto page = Show<PanelSituation>(Tab::PanelSituation);
    Click(page, "OnSituationHelpClick");
    Picture("situation_rules.png");
    EXPECT_EQ(Texts(Opened<PanelSituationDialog>()->GRewardsList).size(), 3u);
    Click(Opened<PanelSituationDialog>(), "OnCloseClick");

    Click(page, "OnLevelBattleClick");
    Picture("leave_battle.png");
    Click(Opened<PanelSituationLeaveBattle>(), "OnLeaveBattleClick");
    const auto sure = Opened<PanelSituationLeaveBattleTip>();
    Picture("leave_battle_sure.png");
    // Sets the next answer before the click that asks for it. The same confirmation window is used
    // three times, so it has to stay open after a refusal.
    const auto answer = [&](const QuitBattlefieldRes::Data& reply) {
        server.Answer<QuitBattlefieldReq>(reply);
        Click(sure, "OnYesClick");
    };
    // This refusal brings a wait in seconds: 65 is shown as 1M5S, in a box of its own.
    answer({.retCode = 7, .needTime = 65});
    const auto box = Opened<PanelConsumeDialog>();
    ASSERT_TRUE(box);
    EXPECT_NE(Text(box->Panel).find("You can leave in 1M5S."), std::string::npos) << Text(box->Panel);
    // Closed by hand, because the check after the next refusal would otherwise find this box still
    // open.
    UIManager::Instance()->RemovePopupPanel<PanelConsumeDialog>();
    // Other refusals give a short notice and no box.
    answer({.retCode = 1305});
    EXPECT_FALSE(IsOpen<PanelConsumeDialog>());
    EXPECT_EQ(TakeNotice(), "This is not the time for it.");
    answer({});
    EXPECT_NE(Text(Opened<PanelConsumeDialog>()->Panel).find("You have left"), std::string::npos);
}

// --- Rankings

TEST_F(SituationTest, RankingsShowThePlayersOwnPlace)
{
    const auto page = Show<PanelBattleRank>(Tab::PanelBattleRank);
    ASSERT_TRUE(page);
    Picture("battle_rank.png");
    // The server sent Oduya first, but the list goes by rank, so Lind with rank 1 is on top.
    EXPECT_EQ(Texts(page->ItemList)[0], "1  Lind  0  0  0  1200");
    EXPECT_EQ(PageOf(page->Panel, "myInfoState"), "own");
    // Opening the page also stores the player's rank in the game's own data, which others can read
    // without the window.
    EXPECT_EQ(GameManager::Instance()->RankData().roleRank, 1);
    page->TabComponent->GetController("tab")->SetSelectedPage("alliance");
    Settle();
    Picture("battle_rank_alliances.png");
    EXPECT_EQ(Texts(page->ItemList)[1], "2  Red Wolves  0/0  0  0");
    EXPECT_EQ(GameManager::Instance()->RankData().gangRank, 2);
    // Taken before going back to the first tab, whose list is already there and must not be asked
    // for again.
    const int asked = server.Count<LogicAllMemberRankReq>();
    page->TabComponent->GetController("tab")->SetSelectedPage("commander");
    Settle();
    EXPECT_EQ(server.Count<LogicAllMemberRankReq>(), asked) << "each is asked for once";

    Click(page->ItemList->GetChild(0)); // the player himself
    EXPECT_FALSE(IsOpen<PanelCommonMenuDialog>());
    // Oduya has no alliance, as his id of -1 says, so the menu can offer to invite him.
    Click(page->ItemList->GetChild(1));
    const auto menu = Opened<PanelCommonMenuDialog>();
    ASSERT_TRUE(menu);
    EXPECT_NE(Text(menu->Panel).find("Invite to the alliance"), std::string::npos) << Text(menu->Panel);
}

TEST_F(SituationTest, TheAllianceRankingOpensAtOnce)
{
    // Set before the page opens, since the row about the player's own alliance depends on it.
    // Without one the list still shows both alliances.
    PlayerManager::MainPlayer()._ganId = -1;
    const auto page = Show<PanelBattleRank>(Tab::PanelBattleRank, PanelBattleRank::PanelWarNews_Rank_Gang);
    EXPECT_EQ(Texts(page->ItemList).size(), 2u);
    EXPECT_EQ(PageOf(page->Panel, "myInfoState"), "withoutAlliance");
}

// --- The story

TEST_F(SituationTest, AStoryGoesFromStageToStage)
{
    Content::SetRows<TLobbyGangBattlescoreLevel>({{.level = 3, ._icon = "gang_star"}});
    Session::EnterBattleData->battleId = 2;
    const int64_t now = ServerClock::Now();
    // The stage began 119 minutes ago and a minute is left, so it lasts two hours.
    LogicBattlePlotRep::Data story{.curId = 2, .startTime = now - 119 * Minute};
    story.battlePlotReward[1] = Share(BattlePlotRewardBean{.id = 1, .state = 1, .curNum = {3}, .maxNum = {3}});
    // Two goals in one stage: the first is reached with 2 of 2, the second stands at 1 of 10.
    story.battlePlotReward[2] = Share(BattlePlotRewardBean{.id = 2, .curNum = {2, 1}, .maxNum = {2, 10}});
    server.Answer<LogicBattlePlotReq>(story);
    const auto page = Show<PanelSituationBattlePlot>(Tab::PanelSituationBattlePlot);
    ASSERT_TRUE(page);
    Picture("battle_plot.png");
    // Joins the states of all stages into one line, each followed by a space, so that one
    // comparison covers their number and order too.
    const auto states = [&] {
        std::string all;
        for (int i = 0; i < page->TabList->CountChildren(); i++)
            all += PageOf(page->TabList->GetChild(i).As<ui::Container>(), "Task_status") + " ";
        return all;
    };
    // The third stage comes from the tables, as the server sent nothing about it, and stays locked
    // behind the running one.
    EXPECT_EQ(states(), "finished running locked ");
    EXPECT_EQ(Text(page->Describe), "Own two cities: 2/2. Destroy ten enemy troops: 1/10.");
    EXPECT_EQ(Text(page->EndTime), "1M0S left");
    // One second more than was left, so the countdown has to pass zero and not show a negative
    // time.
    Pass(61);
    EXPECT_EQ(Text(page->EndTime), "Over");

    ClickItem(page->TabList, 0);
    EXPECT_EQ(Text(page->Title), "1. The landing");
    // Both answers are prepared before the click: one confirms the reward, the other is the story
    // as it stands afterwards, with the first stage marked as taken.
    server.Answer<LogicTakeBattlePlotRewardReq>(LogicTakeBattlePlotRewardRep::Data{.plotId = 1});
    story.battlePlotReward[1]->state = 2;
    server.Answer<LogicBattlePlotReq>(story);
    Click(page, "OnGetRewardClick");
    EXPECT_EQ(server.Last<LogicTakeBattlePlotRewardReq>()->plotId, 1);
    EXPECT_EQ(PageOf(page->Panel, "Claim_State"), "taken");
    // The new story still names stage 2 as the current one, but the player's choice of stage 1 has
    // to survive the refresh.
    EXPECT_EQ(Text(page->Title), "1. The landing");

    // An id of -1 ends the story: what was reached stays finished, and the running and the locked
    // stage are both over.
    story.curId = -1;
    Tell(story);
    EXPECT_EQ(states(), "finished over over ");
    Click(page, "OnJumpRecordClick");
    Picture("battle_plot_record.png");
    const auto record = Opened<PanelPlotRecord>();
    EXPECT_EQ(Text(record->Info2), "00:52:00");
    EXPECT_EQ(Text(record->Info4), "Captain Moss");
    EXPECT_EQ(Text(record->RootList->GetChild(0)), "Officers  Oduya  Moreau");
}

// --- Special products

TEST_F(SituationTest, SpecialCitiesAreListedByWhatTheyBring)
{
    Content::SetRows<TInitGConfig>({{.battlefieldId = 1, .specialCity = 1, .produceGoodsShow = 1, .produceGoods = 4}});
    const auto page = Show<PanelSituationSpecialProduct>(Tab::PanelSituationSpecialProduct);
    ASSERT_TRUE(page);
    Picture("special_products.png");
    EXPECT_EQ(Texts(page->CityInfoList), (Lines{"Mining town  0  +40", "River port  1  +20"}));
    // The number held is multiplied by what such a city brings: 0 times 40 and 1 times 20 make 20.
    EXPECT_EQ(Text(page->CityProductNum), "+20");
    EXPECT_EQ(Text(page->RankLabel), "Rank 3 in the battle");
    EXPECT_EQ(Text(page->DayProductReward), "+3");
    EXPECT_EQ(Text(page->RankProductReward), "2");
    // A rank of 0 means that the player has none yet, so no reward is promised for it.
    Tell(DeclareWinInfoRep::Data{.selfRank = 0, .voteType = 1});
    EXPECT_EQ(Text(page->DayProductReward), "--");
}

TEST_F(SituationTest, WhatACityHasBroughtFloatsUp)
{
    const Vector2D place{1100, 1700};
    // The tables have to lead to one another: the place gives the territory, the territory the
    // rule 3, and the rule 20 of goods 4, the same goods that the battlefield shows.
    Content::SetRows<TSpecialCityRules>({{.id = 3, ._produceGoods = "4|20"}});
    Content::SetRows<TInitGConfig>({{.battlefieldId = 1, .specialCity = 1, .produceGoodsShow = 1, .produceGoods = 4}});
    Content::SetRows<TMapDataEditor>(
        {{._mapId = "river", .terId = GameUtils::GetTerrainId(place), .cityType = 2, .cityRule = 3}});
    PlayerManager::MainPlayer().Take(SynCityList::Data{.cities = {Share(CityAttr{Id(Me, 7), 2005, place})}});
    const int64_t now = ServerClock::Now();
    server.Answer<LogicSpecialProductReq>(LogicSpecialProductRes::Data{.produceLastTime = now - Minute, .period = 60});
    UIManager::Instance()->AddSceneUI<PanelCharacterHead>();
    Pass(7.5);
    // Nothing may float yet; otherwise the check at the end could be met by an earlier text and
    // not by the news told here.
    ASSERT_FALSE(Scene::Get<PanelHudText>());
    Tell(LogicSpecialProductRes::Data{.productGoods = 20, .produceLastTime = now + 8000, .period = 60});
    ASSERT_TRUE(Scene::Get<PanelHudText>());
}

TEST_F(SituationTest, TheSpecialProductTellsWhatItIs)
{
    Content::SetRows<TInitGConfig>({{.battlefieldId = 1, .specialCity = 1, .produceGoodsShow = 1, .produceGoods = 4}});
    server.Answer<LogicSpecialProductReq>(LogicSpecialProductRes::Data{.productGoods = 20, .period = 60});
    UIManager::Instance()->AddSceneUI<PanelCharacterHead>();
    Settle();
    // The tip is removed after each tap, so the second tap has to open one of its own.
    const auto tap = [this](const Ref<ui::Loader>& product) {
        Click(product->GetComponent());
        EXPECT_TRUE(IsOpen<PanelGoodsTip>());
        UIManager::Instance()->RemovePopupPanel<PanelGoodsTip>();
    };
    tap(Show<PanelSituation>(Tab::PanelSituation)->ProductIcon);
    Picture("special_product.png");
    SitutationManager::Instance()->HidePanel();
    tap(Show<PanelSituationSpecialProduct>(Tab::PanelSituationSpecialProduct)->ProductIcon);
}

TEST_F(SituationTest, ASpecialEnemyGlowsUntilItWasSeen)
{
    const auto npc = Share(NpcPosBean{.id = Id(Foe, 3), .weaponId = 1003});
    // An enemy counts as seen only if his own entry, 9,3 up to the bar, is in the list, wherever
    // it stands. Another number, 9,4, doesn't count, and neither does a longer entry that merely
    // begins the same way.
    for (const auto& [seen, glows] : {std::pair("", true), {"9,4|", true}, {"9,3,1|", true}, {"1,1|9,3|", false}}) {
        // Stored before the point gets its data, because it is then that the point decides whether
        // to glow.
        SeenPoints::Keep(SeenPoints::SpecialNpc, seen);
        const auto point = SkeinTools::CreateGComponentWithScript<PanelSpecialNpcPoint>();
        MapObjId clicked;
        point->SetData(npc, [&](const NpcPosBean& which) { clicked = which.id; });
        Settle();
        EXPECT_EQ(point->Panel->GetTransition("t0")->IsPlaying(), glows) << seen;
        Click(point->Panel);
        EXPECT_EQ(clicked, npc->id);
        // The points are made without a window that would clear them away, so each case removes
        // its own.
        point->Panel->Destroy();
    }
}
