/*
 * Drives a city's market window against a scripted server: buying a ware, paying for a new offer
 * with items or gems, and the mark for an unseen offer. OpenWith sets the server's answers first
 * and then opens the window, which needs them to fill itself. Later a test changes an answer
 * before the click or message that makes the window ask again, and then looks at the last request
 * sent.
 */
#include "client/battle/market/PanelExchangeDialog.h"
#include "client/battle/market/PanelTradeExchangeMain.h"
#include "client/battle/objects/behaviours/BhBuildingMarks.h"
#include "client/core/Session.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/goods/PanelGoodsTip.h"
#include "config/GoodType.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/lobby/shop.h"
#include "protocol/messages/ls/common.h"
#include "tests/fixtures/InBattle.h"

#include <fmt/format.h>

// What a city's market offers.
class MarketTest : public InBattle {
protected:
    // Gems take the place of all items that pay for a new offer.
    Ref<PanelTradeExchangeMain> OpenWith(const TradingMarketInfoRes::Data& offer, int32_t gems)
    {
        server.Answer<TradingMarketInfoReq>(offer);
        server.Answer<TradingMarketBuyReq>(TradingMarketBuyRes::Data{.wareId = 1});
        server.Answer<TradingMarketRefreshDiamondReq>(TradingMarketRefreshDiamondRes::Data{.diamond = gems});
        server.Answer<TradingMarketRefreshReq>(offer);
        const auto window = UIManager::Instance()->AddPopupPanel<PanelTradeExchangeMain>();
        window->SetData(city, {});
        Settle();
        return window;
    }

    const MapObjId city = Id(Me, 40);
};

TEST_F(MarketTest, AWareIsPaidForAsItWasOffered)
{
    const auto ware = [](int32_t goods) {
        return Share(TradingMarketWare{
            .instanceId = 1, .goodsId = goods, .goodsNumber = 2, .costId = GT_MONEY, .costNumber = 90});
    };
    TradingMarketInfoRes::Data offer{
        .id = city, .nextRefreshTime = 90000, .wares = {ware(2001)}, .goodsId = 2002, .costNum = 3, .maxNum = 1};
    const auto window = OpenWith(offer, 30);
    Picture("market.png");
    // Calling the row's handler would not show which part of the row takes the finger, so both
    // halves of a tap go through the stage, scaled from its own units.
    const auto touch = [&](float across) {
        const Rect row = window->GItemList->GetChild(0)->OnStage();
        const Vector2 finger{row.x + row.width * across, row.y + row.height / 2};
        for (const auto kind : {InputEvent::Kind::TouchBegin, InputEvent::Kind::TouchEnd})
            ui::Stage::Take({.kind = kind, .place = finger * ui::Stage::GetScale()});
        Settle();
    };
    touch(0.75f);
    EXPECT_TRUE(IsOpen<PanelExchangeDialog>());
    EXPECT_FALSE(IsOpen<PanelGoodsTip>()) << "it would take the tap after the purchase";
    Picture("market_buy.png");
    Click(Opened<PanelExchangeDialog>(), "OnBuyClick");
    EXPECT_EQ(server.Last<TradingMarketBuyReq>()->wareId, 1);
    UIManager::Instance()->RemovePopupPanel<PanelGoodsResultShowDialog>();

    Click(window, "OnRefreshBtnClick");
    // The question about the gems is still open when a new offer arrives, so agreeing to it must
    // no longer send a refresh.
    offer.wares = {ware(2003)};
    Tell(offer);
    Agree();
    EXPECT_FALSE(server.Last<TradingMarketRefreshReq>()) << "a new offer has come for nothing";
    Click(window, "OnRefreshBtnClick");
    Agree();
    // One item is held and three are asked. The item is spent and gems cover the other two: 30 * 2
    // / 3 = 20.
    EXPECT_EQ(server.Last<TradingMarketRefreshReq>()->costNum, 1);
    EXPECT_EQ(server.Last<TradingMarketRefreshReq>()->costDiamond, 20);
    // With five items held the three suffice, so no question comes up and the click itself sends
    // the request.
    offer.maxNum = 5;
    server.Answer<TradingMarketRefreshReq>(offer);
    Tell(offer);
    Pass(1);
    Click(window, "OnRefreshBtnClick");
    EXPECT_FALSE(window->GRefreshBtn->IsEnabled()) << "whoever taps twice would pay for two offers";
    EXPECT_EQ(server.Last<TradingMarketRefreshReq>()->costNum, 3);
    EXPECT_EQ(server.Last<TradingMarketRefreshReq>()->costDiamond, 0);

    // A server that is late isn't asked in each frame.
    offer.nextRefreshTime = -5000;
    server.Answer<TradingMarketInfoReq>(offer);
    // The window has asked before, so only the increase counts. At least two more show that it
    // keeps asking, at most 20 that it pauses in between.
    const int asked = server.Count<TradingMarketInfoReq>();
    Tell(offer);
    Pass(20);
    EXPECT_GE(server.Count<TradingMarketInfoReq>(), asked + 2);
    EXPECT_LE(server.Count<TradingMarketInfoReq>(), asked + 20);
}

TEST_F(MarketTest, AnOfferIsNewUntilThePlayerHasSeenIt)
{
    EXPECT_TRUE(BhBuildingMarks::HasNewOffers(city));
    OpenWith({.id = city, .nextRefreshTime = 90000, .goodsId = 2002}, 0);
    // Opening the window is what marks the offer as seen.
    EXPECT_FALSE(BhBuildingMarks::HasNewOffers(city));
    UIManager::Instance()->RemovePopupPanel();
    // The offer had 90000 ms left, so after 91 seconds it has run out and the next one is unseen.
    Pass(91);
    EXPECT_TRUE(BhBuildingMarks::HasNewOffers(city));
    // What another client has kept on this device.
    Preferences::SetText(fmt::format("{}{}{}TradeRefreshTime", Session::EnterBattleData->id, city.owner, city.instance),
                         "12/31/2099 11:59:59 PM");
    EXPECT_FALSE(BhBuildingMarks::HasNewOffers(city));
}

TEST_F(MarketTest, WhatWasJustBoughtPaysForANewOffer)
{
    constexpr int32_t Order = 2002;
    TradingMarketInfoRes::Data offer{.id = city, .nextRefreshTime = 90000, .goodsId = Order, .costNum = 2};
    offer.wares = {Share(TradingMarketWare{.instanceId = 1, .goodsId = Order, .goodsNumber = 2, .costId = GT_MONEY})};
    const auto window = OpenWith(offer, 20);
    ClickItem(window->GItemList, 0);
    offer.maxNum = 2;
    // The ware is two of the very item that pays for a refresh. The first answer left maxNum
    // unset, so the window must ask again after the purchase to learn of these two.
    server.Answer<TradingMarketInfoReq>(offer);
    Click(Opened<PanelExchangeDialog>(), "OnBuyClick");
    UIManager::Instance()->RemovePopupPanel<PanelGoodsResultShowDialog>();
    Click(window, "OnRefreshBtnClick");
    EXPECT_FALSE(IsOpen<PanelConsumeDialog>()) << "no gems are taken";
    EXPECT_EQ(server.Last<TradingMarketRefreshReq>()->costNum, 2);
}

TEST_F(MarketTest, WhatTheShopHasJustSoldPaysForANewOffer)
{
    TradingMarketInfoRes::Data offer{.id = city, .nextRefreshTime = 90000, .goodsId = 2002, .costNum = 3};
    const auto window = OpenWith(offer, 30);
    offer.maxNum = 3;
    // This purchase is made outside the window. Its message must lead the window to ask again, or
    // it would still reckon with the first answer and want gems.
    server.Answer<TradingMarketInfoReq>(offer);
    server.Send(LobbyPurchaseItemRep::Data{});
    Settle();
    Click(window, "OnRefreshBtnClick");
    ASSERT_FALSE(IsOpen<PanelConsumeDialog>()) << "no gems are taken";
    EXPECT_EQ(server.Last<TradingMarketRefreshReq>()->costNum, 3);
}
