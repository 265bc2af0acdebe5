/*
 * Plays the pages where a player wins or buys something: a board of cards, a pool of prizes, the
 * deals of a day and a growth fund. A test fills the configuration tables with its own rows, sets
 * the server's answers, opens the page and clicks handlers by name; then it reads texts,
 * controllers and the requests that were sent. An answer has to be set before the click or the
 * SetData that asks for it. Activities reach the pages through DeadlineMissionManager and store
 * items through Catalogue, so a test can change them under an open page.
 */
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/events/DeadlineMissionManager.h"
#include "client/events/PanelEvents.h"
#include "client/events/cards/PanelFlipcardItem.h"
#include "client/events/cards/PanelFlipcardMain.h"
#include "client/events/cards/PanelLineRewardItem.h"
#include "client/events/deals/PanelDailyDealBuyItem.h"
#include "client/events/deals/PanelDailyDealMain.h"
#include "client/events/draw/PanelRandomdrawMain.h"
#include "client/events/fund/PanelGrowthFundMain.h"
#include "client/events/fund/PanelGrowthFundProgressItem.h"
#include "client/session/login/LobbySession.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/PayManager.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "config/tables/role.h"
#include "config/tables/shop.h"
#include "tests/events/EventsTest.h"

#include <fmt/format.h>

using testing::ElementsAre;
using testing::HasSubstr;

// Pages of the events where something is won or bought.
class WinningsTest : public EventsTest {
protected:
    // Half a minute before midnight: the deals show 30S until the new day, and a pool that closes
    // at 00:01:00 shows 1M30S.
    static constexpr int64_t Evening = 1769903970000; // 31 January 2026, 23:59:30 UTC

    WinningsTest() { LobbySession::InitLobbyData({._sessionId = "S", .serverTimeWithTimeZone = Evening}); }

    // Sends the activity through the manager as if the lobby had listed it, and returns the
    // manager's own record of it. A page that is open follows a second call too: the fund test
    // changes its activity that way, without SetData.
    static Shared<DeadlineActiveInfo> Make(const ActivityData& activity)
    {
        DeadlineMissionManager::Instance()->OnLobbyRoleActivityListRep({.activityList = {Share(activity)}});
        return DeadlineMissionManager::Instance()->GetActiveInfoById(activity.activityId);
    }
    // What the store sells, without asking it.
    static void Sell(std::vector<GemItemBean> items)
    {
        Catalogue::MapGemItemBean.clear();
        for (const GemItemBean& item : items) {
            Catalogue::MapGemItemBean[item.itemId] = Share(item);
            Catalogue::MapProductInfo[item._waresId] = {item._waresId, "4.99", "EUR"};
        }
        // Raised after both maps are filled, so that a page that is already open finds the items
        // and their prices complete.
        Catalogue::Changed().Raise();
    }
};

// --- Cards

TEST_F(WinningsTest, AFullColumnBringsItsRewardOnce)
{
    constexpr int32_t Board = 1, Token = 2790;
    Content::SetRows<TActivityInfo>({{.id = 5, .type = ActivityType::FlipCards, ._title = "Cards", .jumpId = Board}});
    // A semicolon parts the lines, and a bar parts the good from its number. The second of the
    // four row entries is left empty.
    Content::SetRows<TActivityFlipCard>({{.id = Board,
                                          ._costGood = "2790|1",
                                          .reset = 1,
                                          ._lineRowReward = "2001|3;;13|500;12|5",
                                          ._lineColumnReward = "2002|1;2002|2;2002|3;2002|4",
                                          ._finalReward = "12|200"}});
    // A place is written as row|column, and the card at index i of the list lies at i / 4 and i %
    // 4. These three fill column 0 but for its last card, "3|0".
    ActivityFlipcardRes::Data board{.flipcardId = Board, .consumeGoodsMap = {{Token, 2}}};
    for (const char* key : {"0|0", "1|0", "2|0"})
        board.flipcardBeanMap[key] = Share(FlipcardBean{2001, 1, 1});
    server.Answer<ActivityFlipcardReq>(board);
    const auto page = Open<PanelFlipcardMain>(Make({.activityId = 5}));
    const auto reward = [&](int line) {
        return page->GRowRewardList->GetChild(line)->Owner().Get<PanelLineRewardItem>();
    };
    // The page is "going" while cards are missing, "ready" when the reward can be taken and
    // "claimed" afterwards.
    const auto stateOf = [&](int line) { return reward(line)->Panel->GetController("state")->GetSelectedPage(); };
    EXPECT_EQ(stateOf(0), "going");

    // The answer names just the new card and the tokens that are left. The page has to add the
    // card to the three it knows, or the column would never be full.
    server.Answer<DoFlipcardReq>(DoFlipcardRes::Data{.flipcardId = Board,
                                                     .flipcardBeanMap = {{"3|0", Share(FlipcardBean{13, 500, 1})}},
                                                     .consumeGoodsMap = {{Token, 1}}});
    // Index 12 is row 3, column 0: 12 / 4 = 3 and 12 % 4 = 0.
    const auto card = page->GFlipcardList->GetChild(12)->Owner().Get<PanelFlipcardItem>();
    Click(card, "DoClipCard");
    Click(card, "DoClipCard"); // it turns already
    EXPECT_EQ(server.Count<DoFlipcardReq>(), 1);
    Pass(1);
    EXPECT_EQ(stateOf(0), "ready");
    EXPECT_EQ(stateOf(1), "going");
    EXPECT_EQ(Text(page->GConsumeNumText), "1");
    Picture("cards.png");

    // With -1 in place of a row, the place means the whole of column 0. The answer leaves out
    // consumeGoodsMap, which mustn't be read as no tokens left: the count stays at 1.
    server.Answer<DoFlipcardReq>(
        DoFlipcardRes::Data{.flipcardId = Board, .flipcardBeanMap = {{"-1|0", Share(FlipcardBean{2001, 3, 1})}}});
    Click(reward(0), "DoClipCard");
    EXPECT_EQ(stateOf(0), "claimed");
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    EXPECT_EQ(Text(page->GConsumeNumText), "1") << "a reward takes no token";
}

// What a line of such a board gives is seen once it is taken.
TEST_F(WinningsTest, ABoardThatIsDoneIsLaidAnew)
{
    constexpr int32_t Board = 1, Token = 2790;
    Content::SetRows<TActivityInfo>({{.id = 5, .type = ActivityType::FlipCards, .jumpId = Board}});
    Content::SetRows<TActivityFlipCard>({{.id = Board,
                                          .type = 1,
                                          ._costGood = "2790|1",
                                          .reset = 1,
                                          ._lineRowReward = "2001|3;2001|1;2001|1;2001|1",
                                          ._lineColumnReward = "2001|1;2001|1;2001|1;2001|1",
                                          ._finalReward = "12|200"}});
    ActivityFlipcardRes::Data board{.flipcardId = Board, .consumeGoodsMap = {{Token, 1}}};
    // Starts at 1, so "0|0" is the one card still turned down; card 6, for example, gets "1|2".
    for (int card = 1; card < 16; card++)
        board.flipcardBeanMap[fmt::format("{}|{}", card / 4, card % 4)] = Share(FlipcardBean{2001, 1, 1});
    // Columns 1 to 3 and rows 0 to 3 are taken already. Column 0, "-1|0", and the final reward,
    // "-1|-1", are left for the test to take.
    for (const char* line : {"-1|1", "-1|2", "-1|3", "0|-1", "1|-1", "2|-1", "3|-1"})
        board.flipcardBeanMap[line] = Share(FlipcardBean{2001, 1, 1});
    server.Answer<ActivityFlipcardReq>(board);
    const auto page = Open<PanelFlipcardMain>(Make({.activityId = 5}));

    // Takes one reward and closes the window that shows it; left open, that window would satisfy
    // the check of the next reward as well.
    const auto take = [&](const char* place, const Ref<Component>& reward) {
        server.Answer<DoFlipcardReq>(
            DoFlipcardRes::Data{.flipcardId = Board, .flipcardBeanMap = {{place, Share(FlipcardBean{2001, 3, 1})}}});
        Click(reward, "DoClipCard");
        Pass(1);
        EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>()) << place;
        UIManager::Instance()->RemovePopupPanel<PanelGoodsResultShowDialog>();
    };
    // A refusal comes as the general answer: reqType says which request it belongs to, and ret is
    // the reason.
    server.Answer<DoFlipcardReq>(LobbyRequestRes::Data{.reqType = DoFlipcardReq::PROTOCOL_TYPE, .ret = 1320});
    Click(page->GRowRewardList->GetChild(0)->Owner().Get<PanelLineRewardItem>(), "DoClipCard");
    EXPECT_NE(TakeNotice(), "") << "the line isn't full: the lobby says so";
    board.flipcardBeanMap["0|0"] = Share(FlipcardBean{2001, 1, 1});
    server.Answer<ActivityFlipcardReq>(board);
    page->SetData(Make({.activityId = 5}));
    Settle();
    take("-1|0", page->GRowRewardList->GetChild(0)->Owner().Get<PanelLineRewardItem>());
    take("-1|-1", page->GFinalReward->Owner().Get<PanelLineRewardItem>());
    // An answer without cards. It replaces the whole board, where the answer to a turned card adds
    // to it.
    server.Answer<DoFlipcardResetReq>(ActivityFlipcardRes::Data{.flipcardId = Board, .resetNum = 1});
    Click(page, "OnResetClick");
    Agree();
    EXPECT_FALSE(IsShown(page->GFlipcardList->GetChild(0)->Owner().Get<PanelFlipcardItem>()->GCardFront));
}

// --- A pool of prizes

TEST_F(WinningsTest, DrawsTakePrizesOutOfThePool)
{
    constexpr int32_t Token = 2790;
    // The pool closes 90 seconds after Evening. Without a token, a single draw is paid by row 9 of
    // the lobby shop, at 30 gems.
    Content::SetRows<TRandomActivity>({{.id = 1,
                                        ._limitTimeCloseTime = "2026-02-01 00:01:00",
                                        ._title = "Draw",
                                        .singleId = Token,
                                        .singleNum = 1,
                                        .multiId = Token,
                                        .multiNum = 10,
                                        .multiNumoff = 9,
                                        .randomGroupId = 1,
                                        .reflash = 1,
                                        .lobbyShopIdSingle = 9}});
    // Six prizes in all: the grand prize once and prize 2 five times.
    Content::SetRows<TRandomGoods>({{.groupId = 1, .id = 1, .goodsId = 12, .goodsNum = 300, .type = 1, .num = 1},
                                    {.groupId = 1, .id = 2, .goodsId = 2001, .goodsNum = 2, .num = 5}});
    Content::SetRows<TLobbyShop>({{.id = 9, .originalPrice = 30}});
    // rewardPoolMap counts what has been taken out, by the id of the prize: one of six is gone, so
    // 5/6 are left.
    server.Answer<ActivityRandomdrawReq>(ActivityRandomdrawRes::Data{
        .randomActivityId = 1, .rewardPoolMap = {{2, 1}}, .consumeGoodsOwnMap = {{Token, 1}}});
    const auto page = Open<PanelRandomdrawMain>(&Config<TRandomActivity>()._data.front());
    EXPECT_EQ(Text(page->GLeftCountText), "5/6");
    EXPECT_EQ(Text(page->GLeftTimeText), "1M30S");
    Picture("draw.png");
    // Five prizes are left, so the page refuses ten draws itself and sends nothing, which the
    // count of requests at the end confirms.
    Click(page, "OnRandomMultiClick");
    EXPECT_THAT(TakeNotice(), HasSubstr("fewer than ten"));

    // rewardMap is what this draw won, while rewardPoolMap is the state of the pool after it: one
    // of each prize is taken, and 6 - 2 = 4.
    server.Answer<DoRandomdrawReq>(
        DoRandomdrawRes::Data{.randomActivityId = 1, .rewardMap = {{1, 1}}, .rewardPoolMap = {{1, 1}, {2, 1}}});
    Click(page, "OnRandomSingleClick");
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    UIManager::Instance()->RemovePopupPanel<PanelGoodsResultShowDialog>();
    EXPECT_EQ(Text(page->GLeftCountText), "4/6");
    EXPECT_EQ(page->Panel->GetController("resetBTN_state")->GetSelectedPage(), "open") << "the grand prize is gone";

    // Nothing is taken out of a pool that was just filled, so the map stays empty and all six are
    // back.
    server.Answer<ActivityRandomdrawResetReq>(ActivityRandomdrawRes::Data{.randomActivityId = 1});
    Click(page, "OnResetClick");
    Agree();
    Pass(1);
    EXPECT_EQ(Text(page->GLeftCountText), "6/6");
    // Just enough for the price of 30, so the page asks whether to spend them and doesn't go to
    // the shop.
    Session::RoleData->gem = 30;
    Click(page, "OnRandomSingleClick"); // the token is gone, too
    EXPECT_THAT(Text(Opened<PanelConsumeDialog>()->Panel), HasSubstr("30"));
    Agree();
    EXPECT_EQ(server.Count<DoRandomdrawReq>(), 2);
}

// A draw of ten begins with an effect, and its request would follow later. The page moves to the
// other pool before that, and the draw has to be dropped, or it would go out for a pool the player
// didn't choose.
TEST_F(WinningsTest, WhoGoesToAnotherPoolDoesNotDrawFromIt)
{
    Content::SetRows<TRandomActivity>(
        {{.id = 1, .singleId = 12, .multiId = 12, .randomGroupId = 1, ._effectMultiNum = "flash"},
         {.id = 2, .singleId = 12, .multiId = 12, .randomGroupId = 1, ._effectMultiNum = "flash"}});
    Content::SetRows<TRandomGoods>({{.groupId = 1, .id = 1, .goodsId = 12, .goodsNum = 300, .type = 1, .num = 20}});
    const auto& pools = Config<TRandomActivity>()._data;
    server.Answer<ActivityRandomdrawReq>(ActivityRandomdrawRes::Data{.randomActivityId = 1});
    const auto page = Open<PanelRandomdrawMain>(&pools.front());
    Click(page, "OnRandomMultiClick");
    server.Answer<ActivityRandomdrawReq>(ActivityRandomdrawRes::Data{.randomActivityId = 2});
    page->SetData(&pools.back());
    Pass(1);
    EXPECT_FALSE(server.Last<DoRandomdrawReq>());
}

// The list keeps its position when the same row is set again and goes to the top for another one,
// even though both pools hold the same prizes.
TEST_F(WinningsTest, AnotherPoolBeginsAtItsTop)
{
    Content::SetRows<TRandomActivity>({{.id = 1, .singleId = 12, .multiId = 12, .randomGroupId = 1},
                                       {.id = 2, .singleId = 12, .multiId = 12, .randomGroupId = 1}});
    std::vector<RandomGoods> prizes;
    // Sixty kinds make the list longer than its view; a short one couldn't scroll, and its
    // position would be 0 in either case.
    for (int32_t id = 1; id <= 60; id++)
        prizes.push_back({.groupId = 1, .id = id, .goodsId = 2001, .goodsNum = 1, .num = 1});
    Content::SetRows<TRandomGoods>(prizes);
    const auto& pools = Config<TRandomActivity>()._data;
    server.Answer<ActivityRandomdrawReq>(ActivityRandomdrawRes::Data{.randomActivityId = 1});
    const auto page = Open<PanelRandomdrawMain>(&pools.front());
    ui::Scroll& list = *page->GDrawList->GetScroll();
    list.ScrollToBottom();
    page->SetData(&pools.front());
    Settle();
    EXPECT_GT(list.GetPosition().y, 0) << "the same stays where it is";
    page->SetData(&pools.back());
    Settle();
    EXPECT_EQ(list.GetPosition().y, 0);
}

// The page learns of tokens through the lobby's answer, so it has to ask again when it is shown
// once more, even for the pool it showed before. The token then pays without a question to agree
// to.
TEST_F(WinningsTest, WhatWasBoughtMeanwhilePaysForADraw)
{
    constexpr int32_t Token = 2790;
    Content::SetRows<TRandomActivity>(
        {{.id = 1, .singleId = Token, .singleNum = 1, .multiId = Token, .randomGroupId = 1}});
    Content::SetRows<TRandomGoods>({{.groupId = 1, .id = 1, .goodsId = 12, .goodsNum = 300, .type = 1, .num = 20}});
    server.Answer<ActivityRandomdrawReq>(ActivityRandomdrawRes::Data{.randomActivityId = 1});
    const auto page = Open<PanelRandomdrawMain>(&Config<TRandomActivity>()._data.front());
    page->Owner().SetActive(false);
    server.Answer<ActivityRandomdrawReq>(
        ActivityRandomdrawRes::Data{.randomActivityId = 1, .consumeGoodsOwnMap = {{Token, 1}}});
    page->Owner().SetActive(true);
    page->SetData(&Config<TRandomActivity>()._data.front());
    Settle();
    Click(page, "OnRandomSingleClick");
    EXPECT_EQ(server.Count<DoRandomdrawReq>(), 1);
}

// Fewer than ten are left, and the grand prize is gone: the lobby refuses to draw ten.
TEST_F(WinningsTest, APoolCanBeFilledAgainAfterADrawWasRefused)
{
    constexpr int32_t Token = 2790, TooFewPrizes = 1329;
    Content::SetRows<TRandomActivity>({{.id = 1,
                                        .singleId = Token,
                                        .singleNum = 1,
                                        .multiId = Token,
                                        .multiNumoff = 9,
                                        .randomGroupId = 1,
                                        .reflash = 3}});
    Content::SetRows<TRandomGoods>({{.groupId = 1, .id = 1, .goodsId = 12, .goodsNum = 300, .num = 5}});
    server.Answer<ActivityRandomdrawReq>(
        ActivityRandomdrawRes::Data{.randomActivityId = 1, .consumeGoodsOwnMap = {{Token, 9}}});
    const auto page = Open<PanelRandomdrawMain>(&Config<TRandomActivity>()._data.front());
    server.Answer<DoRandomdrawReq>(
        LobbyRequestRes::Data{.reqType = DoRandomdrawReq::PROTOCOL_TYPE, .ret = TooFewPrizes});
    Click(page, "OnRandomMultiClick");
    Agree();
    EXPECT_NE(TakeNotice(), "");
    // Time for whatever the refused draw had begun to run out. The page mustn't go on waiting for
    // prizes that don't come, or the reset would never be asked for.
    Pass(20);
    Click(page, "OnResetClick");
    Agree();
    EXPECT_EQ(server.Count<ActivityRandomdrawResetReq>(), 1);
}

// The draw costs 100 gems, and the role has fewer. The page leaves for the shop without asking,
// and the events window beneath it closes as well.
TEST_F(WinningsTest, WhoLacksGemsForADrawGoesFromTheEventsToTheShop)
{
    Content::SetRows<TRandomActivity>({{.id = 1, .singleId = 12, .singleNum = 100, .multiId = 12, .randomGroupId = 1}});
    Content::SetRows<TRandomGoods>({{.groupId = 1, .id = 1, .goodsId = 2001, .goodsNum = 3, .type = 1, .num = 20}});
    server.Answer<ActivityRandomdrawReq>(ActivityRandomdrawRes::Data{.randomActivityId = 1});
    Open<PanelEvents>();
    Click(Open<PanelRandomdrawMain>(&Config<TRandomActivity>()._data.front()), "OnRandomSingleClick");
    EXPECT_FALSE(IsOpen<PanelEvents>());
    EXPECT_TRUE(UIManager::Instance()->FindPopup("PanelShopMain"));
}

// --- Deals of the day

TEST_F(WinningsTest, DealsAreThereAgainAtMidnight)
{
    // Deals 901 and 902 hold one gift bag each; 903 holds both and is the one behind the button
    // that buys all together.
    Content::SetRows<TComboGiftbag>({{.id = 901, ._giftbagIds = "1", ._discount = "-60%"},
                                     {.id = 902, ._giftbagIds = "2", ._discount = "-65%"},
                                     {.id = 903, ._giftbagIds = "1|2", .type = 1, ._discount = "-75%"}});
    Content::SetRows<TLobbyGiftbag>(
        {{.id = 1, .diamond = 20, ._goodsIds = "2001", ._goodsCounts = "3", ._typeName = "Deals"},
         {.id = 2, .diamond = 30, ._goodsIds = "2002", ._goodsCounts = "5"}});
    server.Answer<LobbyDayIndulgenceGiftbagReq>(LobbyDayIndulgenceGiftbagRep::Data{.dayIndulgenceBuyMap = {{901, 5}}});
    const auto page = Open<PanelDailyDealMain>();
    // productId ties an item of the store to its deal. The page is open by now, so it has to take
    // the items from the Changed event.
    Sell({{.itemId = 1, ._waresId = "a", ._name = "One", .price = 5, .type = Catalogue::DailyDeal, .productId = 901},
          {.itemId = 2, ._waresId = "b", ._name = "Two", .price = 5, .type = Catalogue::DailyDeal, .productId = 902},
          {.itemId = 3, ._waresId = "c", ._name = "All", .price = 8, .type = Catalogue::DailyDeal, .productId = 903}});
    EXPECT_THAT(Texts(page->BuyItemList), ElementsAre(HasSubstr("Bought"), HasSubstr("EUR 4.99")));
    EXPECT_EQ(Text(page->GLeftTimeText), "30S");
    EXPECT_FALSE(IsShown(page->GBuyBtn)) << "whoever has bought one can't have all together";
    Picture("deals.png");
    // Set before midnight comes, since the page asks for the deals of the new day by itself.
    server.Answer<LobbyDayIndulgenceGiftbagReq>(LobbyDayIndulgenceGiftbagRep::Data{});
    Pass(31);
    EXPECT_THAT(Texts(page->BuyItemList), ElementsAre(HasSubstr("EUR 4.99"), HasSubstr("EUR 4.99")));
    EXPECT_TRUE(IsShown(page->GBuyBtn));

    // Paid for, and not credited yet: no window sells it again.
    Catalogue::Instance()->OnPaid(Catalogue::MapGemItemBean.at(1));
    // The lobby's last answer still says that nothing was bought, so "Bought" on the new page has
    // to come from the payment that the catalogue was told of.
    UIManager::Instance()->RemoveAllPopPanel();
    EXPECT_THAT(Texts(Open<PanelDailyDealMain>()->BuyItemList), ElementsAre(HasSubstr("Bought"), HasSubstr("EUR")));
}

// --- The fund

TEST_F(WinningsTest, AFundPaysForEachRankThatWasReached)
{
    // Rank 2 reaches the tasks with a tValue1 of 1 and 2, but not the one with 5.
    server.Answer<LobbyRoleInfoReq>(LobbyRoleInfoRep::Data{.level = 2});
    Content::SetRows<TActivityInfo>({{.id = 21, .type = ActivityType::GrowthFund, ._title = "Fund"}});
    Content::SetRows<TActivityTask>({{.taskId = 1, .order = 1, .tValue1 = 1, ._payReward = "12,100"},
                                     {.taskId = 2, .order = 2, .tValue1 = 2, ._payReward = "12,200"},
                                     {.taskId = 3, .order = 3, .tValue1 = 5, ._payReward = "12,500"}});
    ActivityData fund{.activityId = 21};
    for (const auto& [id, state] : std::map<int32_t, int32_t>{{1, 1}, {2, 1}, {3, 0}})
        fund.taskMap[id] = Share(TaskData{.taskId = id, .state = state});
    const auto page = Open<PanelGrowthFundMain>(Make(fund));
    const auto stateOf = [&](int stage) {
        return page->GActivityItemList->GetChild(stage).As<ui::Container>()->GetController("state")->GetSelectedPage();
    };
    EXPECT_EQ(stateOf(0), "unpaid");
    Click(page->GActivityItemList->GetChild(0));
    EXPECT_THAT(TakeNotice(), HasSubstr("Buy the fund"));
    Picture("fund.png");

    // The same activity is sent again with the fund bought, and the open page turns its reached
    // stages from "unpaid" to "ready".
    fund.used = DeadlineActiveInfo::Bought;
    Make(fund);
    EXPECT_EQ(stateOf(0), "ready");
    // One request takes all stages that are ready: tasks 1 and 2, worth 100 + 200 = 300.
    server.Answer<ActivityPassGetRewardReq>(
        ActivityPassGetRewardRes::Data{.activityId = 21,
                                       .taskIds = {Share(ActivityPassBean{1, 2, 1}), Share(ActivityPassBean{2, 2, 2})},
                                       .rewards = {{12, 300}}});
    Click(page, "OnGetRewardButtonClick");
    EXPECT_THAT(server.Last<ActivityPassGetRewardReq>()->taskIds, ElementsAre(1, 2));
    EXPECT_EQ(stateOf(0), "claimed");
    EXPECT_EQ(stateOf(2), "ahead");
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    UIManager::Instance()->RemovePopupPanel<PanelGoodsResultShowDialog>();
    Click(page->GActivityItemList->GetChild(0));
    EXPECT_THAT(TakeNotice(), HasSubstr("nothing to take"));
}
