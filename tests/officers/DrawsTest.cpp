/*
 * Plays through drawing officers: the result with its cards, the preview with its chances, and the
 * page on which the player draws and claims prizes. The result is opened directly with the
 * fixture's Rewards, while the page lives on the lobby's answers about its state, a draw or a
 * claim. Each answer carries the new counts, and the page shows those. Time is moved by hand with
 * Pass and Settle, since cards, rewards and floating officers appear or move step by step.
 */
#include "client/officers/draw/PanelDrawOfficerCenterItem.h"
#include "client/officers/draw/PanelDrawOfficerMain.h"
#include "client/officers/draw/PanelDrawOfficerPreviewMain.h"
#include "client/officers/draw/PanelDrawOfficerRewardResult.h"
#include "client/officers/draw/PanelProbabilityMain.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/people/PanelAcquireOfficerDialog.h"
#include "client/ui/waiting/Waiting.h"
#include "tests/officers/OfficersTest.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

// Rewards gives five prizes of which four are officers, so four cards are expected wherever the
// whole list is shown. Goods 18000 plus an officer's id stand for that officer. Tests also pick
// single prizes by position: [1] is plain goods without a card, [2] an officer who is exchanged
// because the player has him. Changing the order changes those tests.
class DrawsTest : public OfficersTest {
protected:
    static constexpr int32_t Letters = 18001;

    static PanelDrawOfficerRewardResult::Rewards Rewards()
    {
        return {
            Share(DrawRewardBean{.goodsId = 18000 + Karl, .goodsNum = 1, .isExchange = false}),
            Share(DrawRewardBean{.goodsId = 2001, .goodsNum = 2, .isExchange = false}),
            Share(DrawRewardBean{.goodsId = 18000 + Tomas, .goodsNum = 1, .isExchange = true}), // the player has him
            Share(DrawRewardBean{.goodsId = 18000 + Piet, .goodsNum = 1, .isExchange = false}),
            Share(DrawRewardBean{.goodsId = 18000 + Vera, .goodsNum = 1, .isExchange = false})};
    }
};

TEST_F(DrawsTest, CardsComeFirstAndThenEverything)
{
    // Zero means that nobody called, since a further draw passes on how many it is for.
    int again = 0;
    const auto result = Open<PanelDrawOfficerRewardResult>(
        Rewards(), int32_t{PanelDrawOfficerRewardResult::DrawOfficer}, Letters, 4,
        [&again](int32_t count) { again = count; }, 2);
    auto card = Opened<PanelAcquireOfficerDialog>();
    EXPECT_EQ(Text(card->GNameText), "Karl Dunmore");
    Picture("officer_card.png");
    // The list stays empty as long as a card is open.
    EXPECT_EQ(result->RewardList->CountChildren(), 0);
    Click(card, "OnCloseClick");
    Settle();
    card = Opened<PanelAcquireOfficerDialog>();
    EXPECT_THAT(card->GNameText->GetText(), StartsWith("Tomas"));
    // Karl's card is closed already, so three more clicks are needed for the four officers. The
    // goods between them in the list bring no card.
    for (int officer = 1; officer < 4; officer++) {
        Click(Opened<PanelAcquireOfficerDialog>(), "OnCloseClick");
        Settle();
    }
    EXPECT_FALSE(IsOpen<PanelAcquireOfficerDialog>());
    EXPECT_EQ(result->RewardList->CountChildren(), 1);
    // The rewards come in one after the other, one more within 0.35 seconds. "Show all" then
    // brings the remaining three in the same span that one took before.
    Pass(0.35);
    EXPECT_EQ(result->RewardList->CountChildren(), 2);
    Click(result, "OnShowAllClick");
    Pass(0.35);
    EXPECT_EQ(result->RewardList->CountChildren(), 5);
    Pass(1);
    Picture("officer_draw.png");
    Click(result, "OnReDrawFiveClick");
    EXPECT_EQ(again, 5);
    EXPECT_FALSE(IsOpen<PanelDrawOfficerRewardResult>());
}

TEST_F(DrawsTest, QuickTapsAreForOneCardAfterTheOther)
{
    Open<PanelDrawOfficerRewardResult>(Rewards(), int32_t{PanelDrawOfficerRewardResult::Spin}, 0, 0,
                                       std::function<void(int32_t)>(), 1);
    Click(Opened<PanelAcquireOfficerDialog>(), "OnCloseClick");
    // The click above closed the first card. Each tap at the same place, 0.2 seconds later, must
    // meet the next card and close that one alone, so after three taps none is left. If a tap
    // closed two, the assertion inside the loop would end the test.
    for (int officer = 1; officer < 4; officer++) {
        Pass(0.2);
        ASSERT_TRUE(IsOpen<PanelAcquireOfficerDialog>());
        TapAgain();
    }
    EXPECT_FALSE(IsOpen<PanelAcquireOfficerDialog>());
}

TEST_F(DrawsTest, WhoClosesWhatHeReceivedCallsNobody)
{
    // This dialog is here for the place of its click: TapAgain below repeats it on the draw's
    // result. There it must close the result and not hit a button that draws again.
    const auto received = Open<PanelGoodsResultShowDialog>(std::vector<ShowInfo>{{.id = 2001, .num = 2}});
    Pass(1);
    Click(received, "OnRewardClick");
    int called = 0;
    // A single prize that isn't an officer, so no card stands between the tap and the result.
    Open<PanelDrawOfficerRewardResult>(
        PanelDrawOfficerRewardResult::Rewards{Rewards()[1]}, int32_t{PanelDrawOfficerRewardResult::DrawOfficer},
        Letters, 4, [&called](int32_t count) { called = count; }, 1);
    Pass(1);
    TapAgain();
    EXPECT_EQ(called, 0);
    EXPECT_FALSE(IsOpen<PanelDrawOfficerRewardResult>());
}

TEST_F(DrawsTest, ThePlayerSeesWhatThereIsAndHowLikely)
{
    const auto preview = Open<PanelDrawOfficerPreviewMain>(1);
    EXPECT_THAT(Texts(preview->GItemList),
                ElementsAre(StartsWith("Officers  Nadia Prescott"), StartsWith("Other goods")));
    Picture("officer_draw_preview.png");
    Click(preview, "OnProbabilityClick");
    const Lines groups = Texts(Opened<PanelProbabilityMain>()->GItemList);
    EXPECT_THAT(groups, ElementsAre(HasSubstr("Officers of quality S  10%"), HasSubstr("Vera Lind*1  5%")));
    Picture("officer_draw_chances.png");
}

// The lobby says how many draws count for it.
TEST_F(DrawsTest, TheLastPrizeIsClaimedAsOftenAsItIsEarned)
{
    // The 31 draws reported here are enough for the prize of level 3. The answer to the claim
    // leaves 1, which is too few, so the second click must not send another claim.
    server.Answer<LobbyOpenDrawOfficerReq>(
        LobbyOpenDrawOfficerRep::Data{.activityId = 1120, .rewardLevel = 3, .curDrawCount = 31});
    server.Answer<LobbyDrawOfficerReceiveReq>(
        LobbyDrawOfficerReceiveRep::Data{.activityId = 1120, .rewardLevel = 3, .curDrawCount = 1});
    const auto page = Open<PanelDrawOfficerMain>(Share(DeadlineActiveInfo(ActivityData{.activityId = 1120})));
    for (int i = 0; i < 2; i++)
        Click(page, "OnClaimClick");
    EXPECT_EQ(server.Count<LobbyDrawOfficerReceiveReq>(), 1);
}

// On a slow line.
TEST_F(DrawsTest, WhoeverLeavesThePageWhileItLoadsGoesOnAtOnce)
{
    // Without an answer the page keeps waiting, which is the state the test needs. Destroying the
    // page has to end the waiting too, because no answer will do it.
    server.Ignore<LobbyOpenDrawOfficerReq>();
    const auto page = Open<PanelDrawOfficerMain>(Share(DeadlineActiveInfo(ActivityData{.activityId = 1120})));
    Settle();
    EXPECT_TRUE(Waiting::IsAny());
    page->Owner().Destroy();
    Settle();
    EXPECT_FALSE(Waiting::IsAny());
}

TEST_F(DrawsTest, ADrawPaysAndCounts)
{
    // Kept in a variable because the test sends it again at the end with more letters. Six letters
    // are enough for one draw of five and not for two.
    LobbyOpenDrawOfficerRep::Data state{
        .activityId = 1120, .curDrawCount = 4, .consumeItemMap = {{Letters, 6}}, .isFreeDarw = 1};
    server.Answer<LobbyOpenDrawOfficerReq>(state);
    // Five draws turn 4 into 9 and cost five of the six letters. The page takes both numbers from
    // this answer.
    server.Answer<LobbyDoDrawOfficerReq>(LobbyDoDrawOfficerRep::Data{.activityId = 1120,
                                                                     .drawType = 2,
                                                                     .curDrawCount = 9,
                                                                     .consumeItemMap = {{Letters, 1}},
                                                                     .isFreeDarw = 1,
                                                                     .drawRewardList = {Rewards()[1]}});
    const auto activity = Share(DeadlineActiveInfo(ActivityData{.activityId = 1120}));
    const auto page = Open<PanelDrawOfficerMain>(activity);
    EXPECT_EQ(Text(page->GCountProgress), "4/5");
    EXPECT_EQ(Text(page->GToFreeLeftTimeText).substr(0, 13), "Free again in");
    Pass(1);
    Picture("officer_draw_page.png");
    Click(page, "OnFiveDrawOfficerClick");
    EXPECT_EQ(server.Last<LobbyDoDrawOfficerReq>()->drawType, 2);
    EXPECT_EQ(Text(page->GCurItemCountText), "1");
    // The count may pass the goal: 9 of 5 stays until the prize is claimed, and only then does the
    // next goal, 10, appear.
    EXPECT_EQ(Text(page->GCountProgress), "9/5");

    // Once more is too much, and the page says so.
    const auto result = Opened<PanelDrawOfficerRewardResult>();
    Settle();
    Click(result, "OnReDrawFiveClick");
    EXPECT_EQ(TakeNotice(), "You don't have enough letters of appointment.");
    // Still the one draw from before. With one letter left the page refuses by itself and doesn't
    // ask the lobby.
    EXPECT_EQ(server.Count<LobbyDoDrawOfficerReq>(), 1);

    server.Answer<LobbyDrawOfficerReceiveReq>(LobbyDrawOfficerReceiveRep::Data{
        .activityId = 1120, .rewardLevel = 1, .curDrawCount = 9, .drawRewardList = {Rewards()[2]}});
    Click(page, "OnClaimClick");
    EXPECT_EQ(Text(page->GCountProgress), "9/10");
    Settle();
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());

    // Elsewhere the player gets more letters.
    page->Owner().SetActive(false);
    // The page is hidden while the letters change, so it can't have heard of it. SetData on its
    // return must ask the lobby again to show 8.
    Settle();
    state.consumeItemMap[Letters] = 8;
    server.Answer<LobbyOpenDrawOfficerReq>(state);
    page->Owner().SetActive(true);
    page->SetData(activity);
    Settle();
    EXPECT_EQ(Text(page->GCurItemCountText), "8");
}

// Two draws share a page.
TEST_F(DrawsTest, ThePageOfAnotherDrawShowsOnceTheLobbyHasToldOfIt)
{
    const auto draw = [](int32_t id) { return Share(DeadlineActiveInfo(ActivityData{.activityId = id})); };
    server.Answer<LobbyOpenDrawOfficerReq>(
        LobbyOpenDrawOfficerRep::Data{.activityId = 1120, .curDrawCount = 4, .isFreeDarw = 1});
    const auto page = Open<PanelDrawOfficerMain>(draw(1120));
    const std::string first = Text(page->GTitleText);
    // From here the lobby is silent about the second draw, so the page must keep the title of the
    // first instead of mixing the two.
    server.Ignore<LobbyOpenDrawOfficerReq>();
    page->SetData(draw(1121));
    Settle();
    EXPECT_EQ(Text(page->GTitleText), first);
    // Long enough for the request to be given up. Agree answers the question that then appears,
    // and the second wait lets the next attempt run out as well.
    Pass(31);
    Agree();
    Pass(31);
    const int asked = server.Count<LobbyOpenDrawOfficerReq>();
    // The page was given draw 1121 but still shows 1120. A click must ask for the state once more
    // and must not draw, or the player would pay for a draw he doesn't see.
    Click(page, "OnOneDrawOfficerClick");
    EXPECT_EQ(server.Count<LobbyOpenDrawOfficerReq>(), asked + 1) << "the page shows the other one";
    EXPECT_EQ(server.Count<LobbyDoDrawOfficerReq>(), 0);
    // Comes unasked, like a late answer, and is what finally turns the page.
    server.Send(LobbyOpenDrawOfficerRep::Data{.activityId = 1121, .curDrawCount = 1});
    Settle();
    EXPECT_NE(Text(page->GTitleText), first);
    EXPECT_EQ(Text(page->GCountProgress), "1/5");
}

// Each draw shows the page anew.
TEST_F(DrawsTest, FeaturedOfficersFloatOnWhenThePageIsDrawnAnew)
{
    server.Answer<LobbyOpenDrawOfficerReq>(LobbyOpenDrawOfficerRep::Data{.activityId = 1120});
    const auto activity = Share(DeadlineActiveInfo(ActivityData{.activityId = 1120}));
    const auto page = Open<PanelDrawOfficerMain>(activity);
    const auto card = SkeinManager::CreateGLoaderObject<PanelDrawOfficerCenterItem>(page->GSpecifyOfficer1);
    const float start = card->GPlayCom->ToStage({}).y;
    Pass(1.5);
    const float height = card->GPlayCom->ToStage({}).y;
    // The card has moved more than 5 from its start. Were it to begin anew, it would be outside
    // the tolerance of 2 that is checked below.
    EXPECT_GT(height, start + 5);
    page->SetData(activity);
    Pass(0.05);
    EXPECT_NEAR(card->GPlayCom->ToStage({}).y, height, 2);
}
