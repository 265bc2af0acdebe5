/*
 * Follows the result of a battle from the server's record to the window that shows it, and on to
 * the reward that is collected there. One full record feeds the first two tests: the window asks
 * for it by the battle's id, shares it among its tabs, and sends the claim when the button is
 * clicked. The other two cover a record that is refused and the notice a battle sends at its end,
 * which is turned into the same kind of record.
 */
#include "client/core/Session.h"
#include "client/profile/results/PanelBattlefieldResultMain.h"
#include "client/profile/results/PanelBattlefieldResultOverView.h"
#include "client/session/player/PlayerManager.h"
#include "engine/Scene.h"
#include "protocol/messages/lobby/common.h"
#include "tests/fixtures/LoggedIn.h"

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::Not;

// Nearly every figure differs from the others, so that a text found in the window points to the
// field it came from. The reward is still uncollected (state is false), or there would be nothing
// to click.
static BattlefieldResult LadderBattle()
{
    return {.id = 12,
            .originalType = 101,
            .duration = 3661,
            ._closeCauseId = "vote",
            .parames = {"Iron Guard"},
            .level = 9,
            .armyNum = 12,
            .armyNumLimit = 40,
            .kill = 31,
            .personalRank = 2,
            .reward = {.grade = LobbyReward::S, .goods = {{1, 500}}, .state = false},
            .builds = {{2005, Share(LobbyRecordInfo{.total = 40, .curr = 7})}},
            .resources = {{3, Share(LobbyRecordInfo{.total = 12345678, .curr = 1234567})}},
            .privateScore = 870,
            .result = 2,
            .selfGangVPointDetail = {._gangName = "Grey Wolves", .rank = 5, .gangScore = 4100},
            .otherGangVPointDetail = {._gangName = "Iron Guard of the Northern Isles", .gangScore = 1234567},
            .privateIncome =
                {.money = {.privateScore = 7, .campWinAddition = 20, .campWinIncome = 120, .totalIncome = 1270}},
            .silverCup = 2,
            ._winGangName = "Grey Wolves",
            ._failGangName = "Red Foxes",
            .winSeasonScore = {Share(SeasonScoreBean{._roleName = "Ann", .seasonScore = 1500, .changeValue = 15})},
            .failSeasonScore = {Share(SeasonScoreBean{._roleName = "Bo", .seasonScore = 1200, .changeValue = -9})},
            .firstWinId = 1};
}

TEST_F(LoggedIn, TheLobbyTellsHowABattleEndedAndHandsOutItsReward)
{
    server.Answer<LobbyBattlefieldHistoryDetailReq>(LadderBattle());
    // A code other than zero refuses the claim. This answer stands until the next Answer for the
    // same request takes its place further down.
    server.Answer<LobbyCollectBattlefiledRewardReq>(LobbyCollectBattlefiledRewardRes::Data{.retCode = 5});
    const auto panel = Open<PanelBattlefieldResultMain>();
    panel->Init(12);
    Settle();
    EXPECT_EQ(server.Last<LobbyBattlefieldHistoryDetailReq>()->id, 12);
    EXPECT_THAT(Text(panel->Panel), HasSubstr("Victory"));
    EXPECT_THAT(Text(panel->Panel), HasSubstr("Iron Guard"));
    EXPECT_THAT(Text(panel->Panel), HasSubstr("#5"));
    // The sentence is put together from the cause "vote" and the first of the record's parameters.
    EXPECT_THAT(Text(panel->Panel), HasSubstr("voted for the victory of Iron Guard"));
    const auto tabs = panel->TabCom->GetController("tab");
    // Page 1 joins campWinIncome 120 with campWinAddition 20 as "120 (20%)". Page 0 comes last, so
    // the panel is left on it for the clicks below.
    for (const auto& [page, shown] :
         std::vector<std::pair<int, std::string>>{{1, "120 (20%)"}, {2, "12345678"}, {3, "Red Foxes"}, {0, "1270"}}) {
        tabs->SetSelectedIndex(page);
        Settle();
        EXPECT_THAT(Text(panel->Panel), HasSubstr(shown));
        Picture("PanelBattlefieldResultMain-" + std::to_string(page) + ".png");
    }

    const auto overview = Scene::Get<PanelBattlefieldResultOverView>();
    Click(overview, "OnReceiveClick");
    Settle();
    EXPECT_THAT(Text(panel->Panel), Not(HasSubstr("Collected"))) << "the lobby has refused it";
    // An empty reply means success. The same button must still work after the refusal, so the
    // second click sends the claim again.
    server.Answer<LobbyCollectBattlefiledRewardReq>(LobbyCollectBattlefiledRewardRes::Data{});
    Click(overview, "OnReceiveClick");
    Settle();
    EXPECT_THAT(Text(panel->Panel), HasSubstr("Collected"));
    EXPECT_EQ(server.Last<LobbyCollectBattlefiledRewardReq>()->instanceId, 12);
}

// The battle's line is closed by then.
TEST_F(LoggedIn, ARewardThatIsCollectedInABattleThatIsOverShowsInThePurse)
{
    Session::Battle = Object::Make("battle")->Add<SessionPlayer>();
    server.Answer<LobbyBattlefieldHistoryDetailReq>(LadderBattle());
    server.Answer<LobbyCollectBattlefiledRewardReq>(LobbyCollectBattlefiledRewardRes::Data{});
    // The battle can't report the new sums any more, so they have to be asked of the lobby. The
    // amounts are found nowhere else in the test, which proves that the purse was filled from this
    // reply.
    server.Answer<LobbySynRoleInfoReq>(LobbySynRoleInfoRep::Data{.gem = 1234, .crystal = 56});
    Open<PanelBattlefieldResultMain>()->Init(12);
    Settle();
    Click(Scene::Get<PanelBattlefieldResultOverView>(), "OnReceiveClick");
    EXPECT_EQ(GameUtils::GemNum(), 1234);
    EXPECT_EQ(GameUtils::CrystalNum(), 56);
}

TEST_F(LoggedIn, ARefusedResultLeavesNoWindowBehind)
{
    // A refusal comes as a general reply that names the request it belongs to by its type. The
    // window is already open by then and has to close itself.
    server.Answer<LobbyBattlefieldHistoryDetailReq>(
        LobbyRequestRes::Data{.reqType = LobbyBattlefieldHistoryDetailReq::PROTOCOL_TYPE, .ret = 5});
    UIManager::Instance()->Init();
    Expect("/Skein/结算"); // its package is loaded again once it has gone, but nobody hands it out here
    UIManager::Instance()->HideLoadingBkg();
    Open<PanelBattlefieldResultMain>()->Init(12);
    Settle();
    EXPECT_FALSE(IsOpen<PanelBattlefieldResultMain>());
}

TEST_F(LoggedIn, TheNoticeOfABattlesEndIsReadLikeTheLobbysRecord)
{
    Object::Make("PlayerManager")->Add<PlayerManager>();
    // The notice below carries no army number. The 4 expected in the result can come from nowhere
    // but the main player, who must therefore exist before ReadResult is called.
    PlayerManager::MainPlayer()._curArmyNum = 4;
    // The battle counts its buildings in a type of its own, BattlefieldRecordInfo, and ReadResult
    // has to copy each entry into the lobby's type under the same key, here 2005.
    const auto result = ReadResult({.id = 12,
                                    .reward = {.grade = 2, .goods = {{1, 5}}},
                                    .builds = {{2005, Share(BattlefieldRecordInfo{.total = 3, .curr = 2})}},
                                    .selfGangVPointDetail = {._gangName = "Grey Wolves", .rank = 5},
                                    .privateIncome = {.battleScore = {.totalIncome = 9}}});
    EXPECT_EQ(result->armyNum, 4);
    EXPECT_FALSE(result->reward.state) << "the player has not collected it yet";
    EXPECT_EQ((*result->builds.Get(2005))->curr, 2);
    EXPECT_EQ(result->selfGangVPointDetail._gangName, "Grey Wolves");
    EXPECT_EQ(result->privateIncome.battleScore.totalIncome, 9);
}
