#include "client/battle/market/PanelExchangeDialog.h"
#include "client/battle/market/PanelTradeExchangeMain.h"
#include "config/GoodType.h"
#include "protocol/messages/ls/common.h"
#include "tests/fixtures/InBattle.h"

// What a city's market offers.
class MarketTest : public InBattle {
protected:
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
    server.Answer<TradingMarketInfoReq>(offer);
    server.Answer<TradingMarketBuyReq>(TradingMarketBuyRes::Data{.wareId = 1});
    server.Answer<TradingMarketRefreshDiamondReq>(TradingMarketRefreshDiamondRes::Data{.diamond = 30});
    server.Answer<TradingMarketRefreshReq>(offer);
    const auto window = UIManager::Instance()->AddPopupPanel<PanelTradeExchangeMain>();
    window->SetData(city, {});
    Settle();
    Picture("market.png");
    ClickItem(window->GItemList, 0);
    EXPECT_TRUE(IsOpen<PanelExchangeDialog>());
    Picture("market_buy.png");
    Tell(offer);
    EXPECT_TRUE(IsOpen<PanelExchangeDialog>()) << "the same offer was asked for anew";
    offer.wares = {ware(2003)};
    Tell(offer);
    EXPECT_FALSE(IsOpen<PanelExchangeDialog>()) << "it would be another ware";

    ClickItem(window->GItemList, 0);
    Click(Opened<PanelExchangeDialog>(), "OnBuyClick");
    EXPECT_EQ(server.Last<TradingMarketBuyReq>()->wareId, 1);
    UIManager::Instance()->RemovePopupPanel();

    Click(window, "OnRefreshBtnClick");
    Agree();
    EXPECT_EQ(server.Last<TradingMarketRefreshReq>()->costNum, 1);
    EXPECT_EQ(server.Last<TradingMarketRefreshReq>()->costDiamond, 20);
    offer.maxNum = 5;
    server.Answer<TradingMarketRefreshReq>(offer);
    Tell(offer);
    Pass(1);
    for (int taps = 0; taps < 2; taps++)
        Click(window, "OnRefreshBtnClick");
    EXPECT_EQ(server.Count<TradingMarketRefreshReq>(), 2) << "whoever taps twice pays for one offer";
    EXPECT_EQ(server.Last<TradingMarketRefreshReq>()->costNum, 3);
    EXPECT_EQ(server.Last<TradingMarketRefreshReq>()->costDiamond, 0);

    // A server that is late isn't asked in each frame.
    offer.nextRefreshTime = -5000;
    server.Answer<TradingMarketInfoReq>(offer);
    const int asked = server.Count<TradingMarketInfoReq>();
    Tell(offer);
    Pass(20);
    EXPECT_GE(server.Count<TradingMarketInfoReq>(), asked + 2);
    EXPECT_LE(server.Count<TradingMarketInfoReq>(), asked + 5);
}
