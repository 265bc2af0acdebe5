/*
 * Drives the windows around a player's profile against a server that is played by the fixture:
 * figures, medals, heads, names, achievements, season passes and season tasks. Answer lays down a
 * standing reply for a kind of request, and a later Answer replaces it, so it has to come before
 * the click or the window that sends the request. Settle and Pass let the replies arrive and time
 * go by. The checks then read the texts on screen, the last request sent and the player's data in
 * Session, which several windows share and which must change only once the server has agreed.
 */
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/events/DeadlineMissionManager.h"
#include "client/profile/CharacterInfoManger.h"
#include "client/profile/achievements/PanelAchievementsMain.h"
#include "client/profile/achievements/PanelPersonalAndLeagueItem.h"
#include "client/profile/heads/PanelCharacterHeadIconMain.h"
#include "client/profile/medals/PanelCharacterMedal.h"
#include "client/profile/role/PanelChangeRoleName.h"
#include "client/profile/role/PanelCharacterInfo.h"
#include "client/profile/role/PanelDataStatistics.h"
#include "client/profile/role/PanelDesignationMain.h"
#include "client/profile/role/PanelPolicyStatistics.h"
#include "client/profile/seasons/PanelSeason.h"
#include "client/profile/seasons/PanelSeasonMission.h"
#include "client/profile/seasons/PanelSeasonMissionItem.h"
#include "client/profile/seasons/PanelSeasonReward.h"
#include "client/profile/seasons/PanelSeasonRewardItem.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/role.h"
#include "config/tables/season.h"
#include "config/tables/skin.h"
#include "engine/files/Files.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/pay.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"
#include "toolkit/stage/Stage.h"

#include <gmock/gmock.h>

#include <fstream>

using testing::HasSubstr;

// Logs in as Cleo with the head head_1. Tests that compare a name or a head with the player's own
// rely on these two values.
class ProfileTest : public LoggedIn {
protected:
    static constexpr int64_t Ann = 11, Bo = 12;

    ProfileTest() : LoggedIn({._roleName = "Cleo", ._headId = "head_1"}) {}

    // Goes the way the game goes: the reply is laid down, the profile is requested, and the window
    // is taken once it has opened. It also works while a profile is open already, and then gives
    // back the window with the new player in it. The reply stays in force afterwards, so a test
    // that expects another request must replace it first.
    Ref<PanelCharacterInfo> Ask(int64_t role, LobbyRoleInfoRep::Data reply)
    {
        server.Answer<LobbyRoleInfoReq>(reply);
        CharacterInfoManger::RequestCharacterInfo(role);
        Settle();
        return Opened<PanelCharacterInfo>();
    }
    // Has no behaviour. It merely gives Session::Battle something to point to, so that the code
    // takes the player to be in a battle.
    class Place : public Component {};
    static Shared<MedalBean> Medal(int32_t id, int32_t num = 1) { return Share(MedalBean{.id = id, .num = num}); }
};

TEST_F(ProfileTest, WhoeverClosesAProfileIsBackAtTheFirst)
{
    Ask(Ann, {._roleName = "Ann"});
    const auto window = Ask(Bo, {._roleName = "Bo"});
    EXPECT_EQ(Text(window->Name), "Bo") << "in the same window";
    // Closing Bo's profile asks the server for Ann again instead of showing what was kept of her.
    // Without this new reply the window would show Bo a second time.
    server.Answer<LobbyRoleInfoReq>(LobbyRoleInfoRep::Data{._roleName = "Ann"});
    Click(window, "OnCloseClick");
    Settle();
    EXPECT_EQ(Text(Opened<PanelCharacterInfo>()->Name), "Ann");
    EXPECT_EQ(server.Last<LobbyRoleInfoReq>()->targetRoleId, Ann);

    // A refused request closes the profile that is open, even though Ann's was still on screen.
    server.Answer<LobbyRoleInfoReq>(LobbyRequestRes::Data{.reqType = LobbyRoleInfoReq::PROTOCOL_TYPE, .ret = 1401});
    CharacterInfoManger::RequestCharacterInfo(Bo);
    Settle();
    EXPECT_FALSE(IsOpen<PanelCharacterInfo>()) << "there is nothing to show";
}

TEST_F(ProfileTest, FiguresAreTakenByBattle)
{
    struct Case {
        DataInfoBean data;
        const char *wins, *kills, *score;
    };
    // First row: 2 wins of 3 battles are 66.7%, 7 kills over 2 deaths are 3.5, and 250 points over
    // 3 battles are 83.3. The other two have zeros to divide by: kills without a death count as
    // they are (5), wins without a counted battle give 100%, and a score without battles gives 0.
    const Case cases[] = {
        {{.score = 250, .killCount = 7, .deadCount = 2, .winCount = 2, .joinBattleCount = 3}, "66.7%", "3.5", "83.3"},
        {{.score = 250, .killCount = 5, .winCount = 3}, "100%", "5", "0"},
        {{}, "0%", "0", "0"}};
    for (const Case& each : cases) {
        const auto window = Ask(Ann, {._roleName = "Ann", .dataStatistics = each.data});
        EXPECT_EQ(Text(window->WinCount), each.wins);
        EXPECT_EQ(Text(window->KillCount), each.kills);
        EXPECT_EQ(Text(window->Score), each.score);
    }
    Picture("profile_other.png");
}

TEST_F(ProfileTest, TheProfileLeadsToMoreFigures)
{
    const auto window = Ask(
        Me, {._roleName = "Cleo",
             ._gangName = "Red Wolves",
             .level = 3,
             .curExp = 10,
             .needExp = 90,
             .medalList = {Medal(1), Medal(2, 0), Medal(3, 2)},
             .activeMedalList = {{1, 3}},
             .dataStatistics = {.gameTime = 3725, .assessMap = {{1, 4}, {6, 9}}},
             .policyInfo = {.policyUseNum = {{1, 2}, {2, 1}, {3, 5}, {4, 0}, {5, 0}, {6, 0}}, .learnedPolicyNum = 3}});
    // Counts the kinds of medals the player has, not the pieces: medal 1 once and medal 3 twice
    // make 2, and medal 2 with a count of 0 is left out.
    EXPECT_EQ(Text(window->MedalButton), "2 in all");
    Picture("profile.png");
    Click(window, "OnMoreDataViewClick");
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds; the seconds are dropped.
    EXPECT_EQ(Texts(Opened<PanelDataStatistics>()->ShowDataList)[0], "Time played  01H02M");
    // The grades don't follow the keys of the map: key 6 is S and stands first, while key 1 is A.
    // Grades that the map lacks are shown with 0.
    EXPECT_EQ(Texts(Opened<PanelDataStatistics>()->EvaluationList),
              (Lines{"S  9", "A  4", "B  0", "C  0", "D  0", "E  0"}));
    Picture("profile_figures.png");
    Click(Opened<PanelDataStatistics>(), "OnCloseClick");
    Click(window, "OnPolicyClick");
    const auto policies = Opened<PanelPolicyStatistics>();
    // Six policies come in and five rows are shown, the most used one first. Policy 3 was used 5
    // times out of 2 + 1 + 5 = 8, which is 62.5% and is cut to 62%.
    EXPECT_EQ(policies->PolicyList->CountChildren(), 5);
    EXPECT_NE(Texts(policies->PolicyList)[0].find("62%"), std::string::npos) << Texts(policies->PolicyList)[0];
    EXPECT_EQ(Text(policies->TotalUsedText), "8");
    Picture("profile_policies.png");
    Click(policies, "OnCloseClick");
    Click(window, "OnDesignationClick");
    EXPECT_EQ(Opened<PanelDesignationMain>()->UnlockedList->CountChildren(), 2);
    Picture("titles.png");
}

TEST_F(ProfileTest, AMedalGoesToAFreePlace)
{
    server.Answer<LobbyAchievementMetalInfoReq>(LobbyAchievementMetalInfoRep::Data{
        .metalId = 3, .achievementState = {.achievementId = 3, .isFinished = true, .step = 2}});
    server.Answer<LobbyAchievementMetalWearReq>(LobbyAchievementMetalWearRep::Data{});
    // The medals are handed over out of order. They come out by id as 1, 2, 3, 4: medal 99 is
    // unknown and gets no row, while medal 2 keeps its row although the player has none of it. All
    // three places are taken at first, by medals 1, 4 and 5.
    const auto wall =
        Open<PanelCharacterMedal>(PanelCharacterMedal::MedalList{Medal(4), Medal(99), Medal(3), Medal(1), Medal(2, 0)},
                                  PanelCharacterMedal::Worn{{1, 1}, {2, 4}, {3, 5}}, std::function<void()>());
    EXPECT_EQ(Texts(wall->ItemList), (Lines{"First blood", "Iron fist", "Master builder", "Conqueror"}));
    ClickItem(wall->ItemList, 2);
    // The first 24 characters end inside the colour tag, so the check covers the condition and the
    // start of the mark that follows it, but not the colour.
    EXPECT_EQ(Text(wall->ConditionLabel).substr(0, 24), "Raise 5 buildings. [colo") << "done";
    Picture("medals.png");
    ClickItem(wall->ItemList, 0);
    Click(wall, "OnWearBtnClick");
    // Medal 1 is worn, so the same button takes it off. That frees place 1.
    EXPECT_FALSE(server.Last<LobbyAchievementMetalWearReq>()->isWear);
    ClickItem(wall->ItemList, 2);
    Click(wall, "OnWearBtnClick");
    // Medal 3 goes to place 1, the one that has just become free. Medal 5 in place 3 isn't even on
    // the wall's list and must survive the change.
    EXPECT_EQ(Session::RoleData->activeMedals.at(1), 3);
    EXPECT_EQ(Session::RoleData->activeMedals.at(3), 5) << "the others stay where they are";
}

// There would be nothing to wear or to show in chat.
TEST_F(ProfileTest, AWallOfMedalsThatIsRefusedCloses)
{
    server.Answer<LobbyRoleInfoReq>(LobbyRequestRes::Data{.reqType = LobbyRoleInfoReq::PROTOCOL_TYPE, .ret = 1401});
    // Here the wall gets a player instead of a list of medals, so it has to ask for that player's
    // data before it can show anything.
    UIManager::Instance()->AddPopupPanel<PanelCharacterMedal>()->SetData(Me, "", {});
    Settle();
    EXPECT_FALSE(IsOpen<PanelCharacterMedal>());
}

TEST_F(ProfileTest, OnlyWhatIsOpenCanBeWorn)
{
    // Of the heads named here head_9 is open, head_10 is known but locked, and frame 2502 is
    // owned. The window is opened with head_1 and frame 30, and both stay chosen until something
    // else is clicked.
    server.Answer<LobbyRoleOfficerHeadListReq>(
        LobbyRoleOfficerHeadListRep::Data{.headList = {"head_9"},
                                          .allHeadList = {"head_10", "head_9"},
                                          .headFrameList = {Share(HeadFrameBean{.id = 2502})},
                                          .specialHeadMap = {{"head_12", -1}}});
    // A general reply without an error code means that the choice was accepted. The window may
    // then close and call back with the head and the frame.
    server.Answer<LobbySaveHeadReq>(LobbyRequestRes::Data{.reqType = LobbySaveHeadReq::PROTOCOL_TYPE});
    std::pair<std::string, int32_t> saved;
    const auto heads = Open<PanelCharacterHeadIconMain>("head_1", 30, [&saved](const std::string& head, int32_t frame) {
        saved = {head, frame};
    });
    EXPECT_EQ(heads->HeadIconList->CountChildren(), 8);
    EXPECT_EQ(heads->HeadIconList->GetSelectedIndex(), 0);
    Picture("heads.png");
    ClickItem(heads->HeadIconList, 7);
    Picture("head_locked.png");
    Click(heads, "OnSaveClick");
    EXPECT_EQ(TakeNotice(), "This head is still locked.");
    // Heads and frames lie on different tabs but share one list, which is filled anew at each
    // change. An index therefore means something else after every click on a tab.
    Click(heads->TabCom->GetChild(3));
    EXPECT_EQ(heads->HeadIconList->CountChildren(), 5);
    Picture("frames.png");
    // Picks a frame the player lacks, then an open head on another tab. The choice of a frame
    // outlives the change of tab, so saving must check both parts and refuses although the head
    // alone would do.
    ClickItem(heads->HeadIconList, 2);
    Click(heads->TabCom->GetChild(1));
    ClickItem(heads->HeadIconList, 0); // the open one comes first
    Click(heads, "OnSaveClick");
    EXPECT_EQ(TakeNotice(), "You don't own this frame.");
    Click(heads->TabCom->GetChild(3));
    ClickItem(heads->HeadIconList, 1);
    Click(heads, "OnSaveClick");
    EXPECT_FALSE(IsOpen<PanelCharacterHeadIconMain>());
    // The pair is made of choices from two tabs: the head from the visit before and the frame just
    // clicked.
    EXPECT_EQ(saved, std::pair(std::string("head_9"), 2502));
}

TEST_F(ProfileTest, ANameIsChangedOnceItIsAccepted)
{
    const auto window = Ask(Me, {._roleName = "Cleo"});
    Click(window, "OnChangeNameClick");
    EXPECT_EQ(Text(Opened<PanelChangeRoleName>()->Input), "Cleo");
    Picture("rename.png");
    // The field still holds the present name. Confirming it must not cost a request.
    Click(Opened<PanelChangeRoleName>(), "OnConfirmClick");
    EXPECT_EQ(server.Count<LobbySaveNameReq>(), 0) << "he keeps his name";

    const auto dialog = Opened<PanelChangeRoleName>();
    // A result other than zero refuses the name. The dialog stays open for another try, and the
    // name in Session has to remain Cleo, since other windows read it from there.
    server.Answer<LobbySaveNameReq>(LobbySaveNameRep::Data{.result = 1321});
    Type(dialog->Input, "Dora");
    Click(dialog, "OnConfirmClick");
    EXPECT_EQ(server.Last<LobbySaveNameReq>()->name(), "Dora") << "in place of the old one";
    EXPECT_TRUE(IsOpen<PanelChangeRoleName>());
    EXPECT_EQ(Session::EnterBattleData->_userName, "Cleo");
    // Takes away the notice of the refusal before the second try.
    TakeNotice();
    server.Answer<LobbySaveNameReq>(LobbySaveNameRep::Data{._name = "Dora"});
    Click(dialog, "OnConfirmClick");
    EXPECT_FALSE(IsOpen<PanelChangeRoleName>());
    // One accepted answer has to reach three places: the profile that is open beneath the dialog,
    // the data used for entering a battle, and the role's own data.
    EXPECT_EQ(Text(window->Name), "Dora");
    EXPECT_EQ(Session::EnterBattleData->_userName, "Dora");
    EXPECT_EQ(Session::RoleData->_roleName, "Dora") << "also in a battle, far from the lobby's screen";
}

TEST_F(ProfileTest, ANameThatTheBattleRefusesIsTold)
{
    Session::Battle = Object::Make("Battle")->Add<Place>();
    // In a battle a new name needs two consents. The lobby grants it here, and then the battle is
    // told and refuses with 1321, which must reach the player as a notice.
    server.Answer<LobbySaveNameReq>(LobbySaveNameRep::Data{._name = "Dora"});
    server.Answer<NotifyChangeNameReq>(NotifyChangeNameRep::Data{.retCode = 1321});
    const auto dialog = Open<PanelChangeRoleName>();
    Type(dialog->Input, "Dora");
    Click(dialog, "OnConfirmClick");
    EXPECT_EQ(TakeNotice(), "This name is taken already.");
    Session::Battle = nullptr;
}

TEST_F(ProfileTest, ANameIsSentOnceWhileItsAnswerIsOnTheWay)
{
    UIManager::Instance()->Init(); // it has the sign that waits
    UIManager::Instance()->HideLoadingBkg();
    const auto dialog = Open<PanelChangeRoleName>();
    Type(dialog->Input, "Dora");
    // No answer has been laid down for the name, so the first request stays open. Enter is pressed
    // through the stage, as a player would, and the second press half a second later must find the
    // way blocked.
    for (int i = 0; i < 2; i++) {
        ui::Stage::Take({.kind = engine::InputEvent::Kind::KeyDown, .key = engine::Key::Enter});
        Pass(0.5);
    }
    EXPECT_EQ(server.Count<LobbySaveNameReq>(), 1);
}

TEST_F(ProfileTest, WhatCanBeClaimedComesFirst)
{
    // Builds an achievement at its first step. Whether it can be claimed isn't stated anywhere:
    // that follows from comparing the progress with what the step needs.
    const auto state = [](int32_t id, int32_t progress, bool isFinished = false) {
        return Share(AchievementState{.achievementId = id, .isFinished = isFinished, .step = 1, .progress = progress});
    };
    const CategorizedAchievementsSummary ready{.canReceive = true}, nothing{.canReceive = false};
    // The order sent is 1, 4, 2, 77. Achievement 1 is finished and goes to the end, 4 can be
    // claimed with a progress of 1 and goes to the top, and 2 falls short even with 7. So the bare
    // progress doesn't decide the order.
    server.Answer<LobbyAchievementCategorizedReq>(LobbyAchievementCategorizedRep::Data{
        .category = 1,
        .categorizedAchievements = {{1, state(1, 0, true)}, {4, state(4, 1)}, {2, state(2, 7)}, {77, state(77, 1)}},
        .roleAchievementsSummary = ready,
        .gangAchievementsSummary = nothing,
        .seasonAchievementsSummary = nothing,
        .achievementPoints = 30});
    const auto window = Open<PanelAchievementsMain>(PanelAchievementsMain::e_personalTab, std::function<void()>());
    const auto list = window->Tab0->GetChild("GItemList").As<ui::List>();
    const auto rows = list->Owner().GetAllBelow<PanelPersonalAndLeagueItem>();
    ASSERT_EQ(rows.size(), 3u) << "one is unknown";
    EXPECT_EQ(Text(rows[0]->GStepTitleText), "Conqueror");
    EXPECT_EQ(Text(rows[1]->GStepTitleText), "Iron fist");
    Picture("achievements.png");
    // The server answers a claim with the achievement's next step. A progress of 1 isn't enough
    // for step 2, so achievement 4 loses its first place to Iron fist.
    auto claimed = *state(4, 1);
    claimed.step = 2;
    server.Answer<LobbyAchievementReceiveReq>(LobbyAchievementReceiveRep::Data{.achievementState = claimed,
                                                                               .roleAchievementsSummary = nothing,
                                                                               .gangAchievementsSummary = nothing,
                                                                               .seasonAchievementsSummary = nothing});
    Click(rows[0], "OnClaimClick");
    EXPECT_EQ(server.Last<LobbyAchievementReceiveReq>()->achievementId, 4);
    // The rows are looked up again because the list has been put in a new order since the claim.
    EXPECT_EQ(Text(list->Owner().GetAllBelow<PanelPersonalAndLeagueItem>()[0]->GStepTitleText), "Iron fist");
    // Goes out because none of the three summaries in the answer has anything left to receive.
    EXPECT_FALSE(Reminders::Has(RemindType::Achievement));
    Click(window->TabCom->GetChild(4));
    Picture("achievement_heads.png");
}

TEST_F(ProfileTest, ASeasonsRewardsAreClaimedTogether)
{
    Content::SetRows<TBattlepass>({{.id = 1,
                                    ._startTime = "2020/1/1 0:00:00",
                                    ._payEndTime = "2098/1/1 0:00:00",
                                    ._endTime = "2099/1/1 0:00:00",
                                    ._showIconValue = "31|1003",
                                    .payIdPay = 901,
                                    .payIdEpic = 902}});
    Content::SetRows<TTechSkinInfo>({{.techId = 1003, .techSkinId = 31}});
    // The levels are given out of order and without a fourth, and level 2 has an epic reward
    // alone. Level 1 needs no points and has a reward on every track, which the cases at the end
    // make use of.
    Content::SetRows<TBattlepassReward>(
        {{.battlepassId = 1, .battlepassLv = 3, .activityPoint = 200, ._rewardFree = "13|3", ._rewardPay = "12|3"},
         {.battlepassId = 1, .battlepassLv = 1, ._rewardFree = "13|1", ._rewardPay = "12|1", ._rewardEpic = "24|1"},
         {.battlepassId = 1, .battlepassLv = 2, .activityPoint = 100, ._rewardEpic = "24|2"},
         {.battlepassId = 1, .battlepassLv = 5, .activityPoint = 300, ._rewardFree = "13|5"}});
    // 200 points reach level 3. The player has bought the normal pass, and the 0 stored for level
    // 1 says that its free reward has been taken but not the next one.
    SeasonRewardListRep::Data reached{.battlePassId = 1, .activityNum = 200, .pay = 1, .receivedMap = {{1, 0}}};
    server.Answer<SeasonRewardListReq>(reached);
    // What is left to claim is the paid reward of level 1 and both of level 3: item 13 three
    // times, and item 12 once and three times, which makes 4.
    server.Answer<SeasonGetRewardReq>(SeasonGetRewardRep::Data{.rewards = {{13, 3}, {12, 4}}});
    server.Answer<GetGemShopReq>(GetGemShopRep::Data{});
    const auto page = SkeinTools::CreateGComponentWithScript<PanelSeasonReward>();
    page->Panel->SetSize({1790, 800});
    Settle();
    EXPECT_EQ(Text(page->GLevelText), "Level 3");
    // The bar runs to the points of the next level that exists, which is level 5 with 300.
    EXPECT_EQ(page->GPointsProgressBar->GetMax(), 300) << "there is no fourth level";
    Picture("season_pass.png");
    const auto rows = page->GRewardItemList->Owner().GetAllBelow<PanelSeasonRewardItem>();
    // The page asks for the list again after a claim, so the new state must be ready before the
    // click.
    reached.receivedMap = {{1, 1}, {3, 1}};
    server.Answer<SeasonRewardListReq>(reached);
    Click(rows[2]->GFreeItemLoader);
    // A click on one reward claims whatever is open on the whole pass. Level 2 is left out, since
    // its single reward needs the epic pass.
    EXPECT_EQ(server.Last<SeasonGetRewardReq>()->rewardId, (std::vector{1, 3}));
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    Click(rows[2]->GFreeItemLoader);
    EXPECT_EQ(server.Count<SeasonGetRewardReq>(), 1) << "they are taken";

    // What an epic pass would bring can't be claimed without it.
    using Reward = SeasonPass::Reward;
    // The received number tells the highest track taken so far: -1 for none, 0 for free, 1 for
    // normal and 2 for epic. A track is claimed up to that number, locked above what was bought,
    // and claimable in between. Having bought 2 therefore opens the normal track as well.
    const struct {
        SeasonPass::EBattlepassBuyState track;
        int32_t bought, received;
        Reward::State state;
    } cases[] = {{SeasonPass::e_free, 0, -1, Reward::Claimable},  {SeasonPass::e_normal, 0, 0, Reward::Locked},
                 {SeasonPass::e_normal, 2, 0, Reward::Claimable}, {SeasonPass::e_epic, 1, 1, Reward::Locked},
                 {SeasonPass::e_epic, 2, 1, Reward::Claimable},   {SeasonPass::e_epic, 2, 2, Reward::Claimed}};
    for (const auto& each : cases) {
        // The activity points are left out, yet level 1 counts as reached.
        const SeasonPass pass({.battlePassId = 1, .pay = each.bought, .receivedMap = {{1, each.received}}});
        EXPECT_EQ(pass.GetReward(*pass.Levels().front(), each.track)->state, each.state);
    }
}

// The player was about to claim.
TEST_F(ProfileTest, ASeasonsPassStaysWhenItsTimeIsUp)
{
    Content::SetRows<TBattlepass>({{.id = 1, ._startTime = "2025/12/1 0:00:00", ._endTime = "2026/1/1 8:01:00"}});
    Content::SetRows<TBattlepassReward>(
        {{.battlepassId = 1, .battlepassLv = 1, .activityPoint = 50, ._rewardFree = "13|1"},
         {.battlepassId = 1, .battlepassLv = 2, .activityPoint = 100, ._rewardFree = "13|2"}});
    server.Answer<SeasonRewardListReq>(SeasonRewardListRep::Data{.battlePassId = 1, .activityNum = 10});
    server.Answer<GetGemShopReq>(GetGemShopRep::Data{});
    const auto page = SkeinTools::CreateGComponentWithScript<PanelSeasonReward>();
    Settle();
    // The player has 10 points and level 1 asks for 50, but the bar already aims at level 2 with
    // its 100.
    EXPECT_EQ(page->GPointsProgressBar->GetMax(), 100) << "everybody has the first level";
    // Carries the clock past the end of the season at 8:01:00. The page asks the server again,
    // which makes the second request, and keeps its list although no time is left.
    Pass(70);
    EXPECT_TRUE(IsShown(page->GRewardItemList));
    EXPECT_EQ(Text(page->GLeftTimeText), "--");
    EXPECT_EQ(server.Count<SeasonRewardListReq>(), 2);
}

TEST_F(ProfileTest, TheLevelOfASeasonsPassHasTheColourOfTheServersTexts)
{
    // The file is a temporary that is closed at the end of this statement. The new line is thus on
    // disk before the texts are read again below; a named stream could still hold it back.
    std::ofstream(Files::DataFolder() / "txt_client_en.csv", std::ios::app)
        << "SEASON_REWARD_LEVELCOLOR,[color=#ff0000]Tier {0}[/color]\n";
    Localization::Instance()->DoBeforeRelogin();
    Content::SetRows<TBattlepass>(
        {{.id = 1, ._startTime = "2020/1/1", ._payEndTime = "2098/1/1", ._endTime = "2099/1/1"}});
    Content::SetRows<TBattlepassReward>({{.battlepassId = 1, .battlepassLv = 1}});
    server.Answer<SeasonRewardListReq>(SeasonRewardListRep::Data{.battlePassId = 1});
    const auto page = SkeinTools::CreateGComponentWithScript<PanelSeasonReward>();
    Settle();
    // The server's text replaces the whole label, colour tag included, with the level put in for
    // {0}.
    EXPECT_EQ(page->GLevelText->GetText(), "[color=#ff0000]Tier 1[/color]");
}

TEST_F(ProfileTest, TheShopIsAskedForASeasonsPassesWhileNoneIsKnown)
{
    Content::SetRows<TBattlepass>(
        {{.id = 1, ._startTime = "2020/1/1 0:00:00", ._endTime = "2099/1/1 0:00:00", .payIdPay = 77}});
    server.Answer<SeasonRewardListReq>(SeasonRewardListRep::Data{.battlePassId = 1});
    server.Answer<GetGemShopReq>(GetGemShopRep::Data{.gemItems = {Share(GemItemBean{.itemId = 77})}});
    Catalogue::Instance(); // it listens since the login
    // The first page finds no passes in the catalogue and asks the shop. The second finds item 77,
    // which the season names as its normal pass, and must not ask again, so the count stays at 1
    // in both rounds.
    for (int i = 0; i < 2; i++) {
        const auto page = SkeinTools::CreateGComponentWithScript<PanelSeasonReward>();
        Settle();
        EXPECT_EQ(Text(page->GNormalBtn), "Free");
        EXPECT_EQ(server.Count<GetGemShopReq>(), 1);
    }
    EXPECT_EQ(server.Count<LobbyGiftInfoListReq>(), 0) << "they are no gift bags";
}

TEST_F(ProfileTest, TheTasksOfASeasonAreClaimedByActivity)
{
    const auto task = [](int32_t id, int32_t state) {
        return Share(TaskData{.taskId = id, .state = state, .progress = 1});
    };
    const auto alliance = Share(ActivityData{.activityId = 1112, .taskMap = {{111201, task(111201, 0)}}});
    // State 1 marks a task that can be claimed and state 2 one that has been taken. Battles thus
    // has two to claim and one taken, which gives the "1/3" below.
    const auto battles = Share(
        ActivityData{.activityId = 1111,
                     .taskMap = {{111101, task(111101, 1)}, {111102, task(111102, 2)}, {111103, task(111103, 1)}}});
    server.Answer<LobbyActivityPageInfoSeasonReq>(
        LobbyActivityPageInfoSeasonRes::Data{.activity = {.activityList = {alliance, battles}}});
    const auto manager = DeadlineMissionManager::Instance();
    // Sends an activity that has nothing to do with the season. The season's reply adds its two
    // activities to this one, which makes three; replacing the list would leave two.
    server.Send(LobbyRoleActivityListRep::Data{
        .activityList = {Share(ActivityData{.activityId = 1101, .taskMap = {{110101, task(110101, 1)}}})}});
    Settle();
    const auto window = Open<PanelSeason>();
    window->JumpTab(PanelSeason::Mission);
    Settle();
    EXPECT_EQ(manager->GetActiveMissions().size(), 3u) << "it forgets no other activity";
    const auto page = window->Owner().GetAllBelow<PanelSeasonMission>().front();
    // Battles stands first although the server sent it second.
    EXPECT_EQ(Texts(page->TabList), (Lines{"Battles  Hot", "Alliance"}));
    EXPECT_EQ(Text(page->NumInfoLabel), "1/3");
    Picture("season_tasks.png");
    Click(page->ItemList->Owner().GetAllBelow<PanelSeasonMissionItem>().front(), "OnGetRewardClick");
    // One click claims both open tasks of the activity. Task 111102 has been taken and must not be
    // sent again.
    EXPECT_EQ(server.Last<LobbyRoleActivityGetRewardReq>()->taskIds, (std::vector{111101, 111103}));
    // Counts from here, because opening the window has already asked for the page.
    const int asked = server.Count<LobbyActivityPageInfoSeasonReq>();
    server.Send(LobbyRoleActivityRewardRep::Data{.activityId = 1111, .taskIds = {111101, 111103}});
    // Gives the page time to ask again once the reward has arrived; one more request is expected,
    // not one for each of the two tasks.
    Pass(1);
    EXPECT_EQ(server.Count<LobbyActivityPageInfoSeasonReq>(), asked + 1);
    Click(page->TabList->GetChild(1));
    EXPECT_EQ(Text(page->TitleLabel), "Alliance tasks");
}
