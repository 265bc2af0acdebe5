/*
 * Opens the goods shops and the buy dialog against a scripted lobby and checks the texts of the
 * wares, the largest amount that can be bought, and what a purchase, a refusal or the end of an
 * offer changes. Sell only sets the answer to the next list request: a shop shows new wares when
 * it is opened or has a reason to ask again, such as an offer that ends or a purchase that
 * arrives. Choose goes from a row of the list to the dialog, where amount and total are worked
 * out. What the player owns comes both from the login and from the goodsMap of the list, so the
 * fixture keeps the two equal.
 */
#include "client/shop/goods/PanelActivityGoodsShopMain.h"
#include "client/shop/goods/PanelBattlePassGoodsShopMain.h"
#include "client/shop/goods/PanelGoodsBuyDialog.h"
#include "client/shop/goods/PanelSkinShopMain.h"
#include "client/shop/pay/PayManager.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/GoodType.h"
#include "config/tables/shop.h"
#include "protocol/messages/lobby/common.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

class GoodsShopTest : public LoggedIn {
protected:
    enum { Gems = 1, Gold, Crystals, Item };
    static constexpr int32_t Medal = 2202;
    // The numbers start at 1 and follow the order in which the constructor sells the wares. Choose
    // relies on that order and Sell takes the names by these numbers.
    enum Ware { Box = 1, Truce, Horn, Cards, Kits };

    // 250 gems and 3000000 gold are also what Sell reports by default.
    GoodsShopTest() : LoggedIn({.money = 3000000, .gem = 250, .hornCnt = 1})
    {
        SkeinManager::LoadPackage(SkeinManager::Icons);
        Sell({{.itemId = Box,
               .goodsId = 2001,
               .costType = Gems,
               .isDiscount = 1,
               .originalPrice = 100,
               .specialPrice = 80},
              {.itemId = Truce,
               .goodsId = 2004,
               .isHot = 1,
               .costType = Gems,
               .originalPrice = 80,
               .isLimitSingleCnt = 1,
               .remainSingleCnt = 2},
              {.itemId = Horn, .goodsId = 8017, .coner_mark = 2, .costType = Gold, .originalPrice = 1234567},
              {.itemId = Cards,
               .goodsId = 8088,
               .costType = Gems,
               .originalPrice = 5,
               .isLimitTime = 1,
               .remainTime = 90},
              {.itemId = Kits,
               .goodsId = 2002,
               .costType = Gems,
               .originalPrice = 5,
               .isLimitTime = 1,
               .remainTime = 90}});
    }

    // The wares are taken by value, because name and icon are filled in here. An itemId above 5
    // would read past the end of the names.
    void Sell(std::vector<ShopItemBean> wares, float gems = 250)
    {
        LobbyShopListRep::Data list{.goodsMap = {{GT_DIAMOND, gems}, {GT_GOLD, 3000000}, {Medal, 2}}};
        const char* names[] = {"", "Supply box", "Truce", "Horn", "Cards", "Kits"};
        for (ShopItemBean& ware : wares) {
            ware._name = names[ware.itemId];
            ware._icon = "item_box";
            list.shopItemList.push_back(Share(ware));
        }
        server.Answer<LobbyShopListReq>(list);
    }
    Ref<PanelGoodsBuyDialog> Choose(const Ref<PanelGoodsShopMain>& shop, int ware)
    {
        // Rows count from 0 and wares from 1. This holds while the list shows the constructor's
        // wares in full; after a shorter Sell the number is just a position.
        ClickItem(shop->GItemList, ware - 1);
        Click(shop, "OnBuyClick");
        return Opened<PanelGoodsBuyDialog>();
    }
};

TEST_F(GoodsShopTest, EachWareSaysWhatItIsAndWhatItCosts)
{
    // Added without waiting for the lobby, so that the page can be seen before its list has come.
    const auto shop = UIManager::Instance()->AddPopupPanel<PanelGoodsShopMain>();
    EXPECT_FALSE(IsShown(shop->GPriceText)) << "nobody knows yet what there is";
    Settle();
    EXPECT_EQ(server.Last<LobbyShopListReq>()->type, 1);
    // A discount shows the old price before the new one, 100 and then 80. The 90 seconds that are
    // left of an offer read as 1M, without the seconds.
    EXPECT_THAT(Texts(shop->GItemList),
                ElementsAre("Supply box  100  80  Sale", "Truce  Left  2  80  Popular", "Horn  1234567  New",
                            "Cards  1M  5  For a time", "Kits  1M  5  For a time"));
    Picture("shop_goods.png");

    // The selected ware stays when the list comes anew, as it does when an offer has ended.
    ClickItem(shop->GItemList, 1);
    // Cards has a time limit and no time left, so it must not be listed. Nothing is sent yet: the
    // shop asks again when the 90 seconds of its present offers have run out, which the 100 below
    // make sure of.
    Sell({{.itemId = Truce, .goodsId = 2004, .costType = Gems, .originalPrice = 80},
          {.itemId = Cards, .goodsId = 8088, .isLimitTime = 1}});
    Pass(100);
    EXPECT_EQ(Texts(shop->GItemList), Lines{"Truce  80"});
    // Truce has moved from row 1 to row 0, so the selection has to follow the ware and not the
    // row.
    EXPECT_EQ(Text(shop->GNameText), "Truce");

    // The price is now one Medal, an item, and neither gems nor gold.
    Sell({{.itemId = Truce, .goodsId = 2004, .costType = Item, .originalPrice = 1, .costGoodsId = Medal}});
    EXPECT_THAT(Texts(Open<PanelBattlePassGoodsShopMain>()->GItemList), ElementsAre("Truce  1"));
    Picture("shop_pass.png");

    // A limit with nothing remaining takes the ware off the list, and without a ware there is no
    // price to show.
    Sell({{.itemId = Truce, .goodsId = 2004, .costType = Gems, .originalPrice = 80, .isLimitSingleCnt = 1}});
    EXPECT_FALSE(IsShown(Open<PanelSkinShopMain>()->GPriceText)) << "none are left";
}

TEST_F(GoodsShopTest, NoMoreIsBoughtThanCanBePaid)
{
    const auto shop = Open<PanelGoodsShopMain>();
    const struct {
        Ware ware;
        const char* most;
        // Box: 250 gems at the special price of 80 pay for 3, which makes 240. Truce: the gems
        // would pay for 3 as well, but 2 are left, which makes 160. Horn: 3000000 gold at 1234567
        // pays for 2, which makes 2469134.
        const char* total;
    } cases[] = {{Box, "3", "240"}, {Truce, "2", "160"}, {Horn, "2", "2469134"}};
    for (const auto& each : cases) {
        const auto dialog = Choose(shop, each.ware);
        Click(dialog, "OnMaxClick");
        EXPECT_EQ(Text(dialog->InputText), each.most);
        EXPECT_EQ(Text(dialog->GTotalPriceText), each.total);
        Picture("shop_buy.png");
        // Closed in each round, so that the next Choose finds its own dialog and not this one.
        Click(dialog, "OnCloseClick");
    }

    const auto dialog = Choose(Open<PanelSkinShopMain>(), Horn);
    // The same wares are shown, but the skin shop asks with type 3 where the goods shop asks with
    // 1.
    EXPECT_EQ(server.Last<LobbyShopListReq>()->type, 3);
    // The request names the ware, number 3, and the answer names the goods, 8017. What is added to
    // the role comes from the answer.
    server.Answer<LobbyPurchaseItemReq>(
        LobbyPurchaseItemRep::Data{.purchaseList = {Share(PurchaseResult{.itemId = 8017, .cnt = 1})}});
    Type(dialog->InputText, "1");
    Click(dialog, "OnSaleClick");
    EXPECT_EQ(server.Last<LobbyPurchaseItemReq>()->itemId, Horn);
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    // The login gave one horn and the purchase adds one.
    EXPECT_EQ(Session::RoleData->hornCnt, 2);
}

// The lobby may credit them only when the player already looks at the goods.
TEST_F(GoodsShopTest, GemsThatWerePaidForBuyGoodsAsSoonAsTheyAreThere)
{
    const ShopItemBean truce{.itemId = Truce, .goodsId = 2004, .costType = Gems, .originalPrice = 80};
    // The role has logged in with 250 gems, but the list says 0, and the purse goes by the list.
    Sell({truce}, 0);
    const auto shop = Open<PanelGoodsShopMain>();
    const auto purse = shop->Panel->GetController("Purse");
    EXPECT_EQ(purse->GetSelectedPage(), "lacking");
    // Just sets the next answer. The event below is what makes the open shop ask for it.
    Sell({truce});
    PayManager::PurchaseArrived().Raise();
    Settle();
    EXPECT_EQ(purse->GetSelectedPage(), "enough");
}

TEST_F(GoodsShopTest, ARefusedPurchaseGivesNothing)
{
    Session::RoleData->gem = 0;
    const auto shop = Open<PanelGoodsShopMain>();
    server.Answer<LobbyPurchaseItemReq>(
        LobbyRequestRes::Data{.reqType = LobbyPurchaseItemReq::PROTOCOL_TYPE, .ret = 1309});
    Click(Choose(shop, Horn), "OnSaleClick");
    EXPECT_EQ(TakeNotice(), "There is no more of this.");
    EXPECT_FALSE(IsOpen<PanelGoodsResultShowDialog>());
    // Horns are counted after the lobby has agreed, so a refusal has nothing to take back.
    EXPECT_EQ(Session::RoleData->hornCnt, 1);

    // This list has no goodsMap, and the role's gems were set to 0 above, so 80 gems cannot be
    // paid.
    LobbyShopListRep::Data poor{
        .shopItemList = {Share(ShopItemBean{.itemId = 1, .goodsId = 2001, .costType = Gems, .originalPrice = 80})}};
    server.Answer<LobbyShopListReq>(poor);
    const auto dialog = Choose(Open<PanelGoodsShopMain>(), 1);
    // Index 1 is the page of the dialog for too few gems.
    EXPECT_EQ(dialog->Panel->GetController("enoughDiamond")->GetSelectedIndex(), 1);
    Picture("shop_poor.png");
}

TEST_F(GoodsShopTest, AnActivityTellsItsEnd)
{
    // Logs in once more to set the server's clock one minute before the end in the table. It has
    // to happen before the shop is opened.
    LogIn({.serverTimeWithTimeZone = 1769896740000}); // 31 January 2026, 21:59 UTC
    Content::SetRows<TLobbyShopShowTypeTime>({{.id = 5, ._endTime = "2026-01-31 22:00:00"}});
    const auto shop = Open<PanelActivityGoodsShopMain>();
    EXPECT_TRUE(IsShown(shop->CloseTime));
    Picture("shop_activity.png");
    // 61 seconds lead to 22:00:01, just past the end.
    Pass(61);
    EXPECT_FALSE(IsShown(shop->CloseTime));
    server.Answer<LobbyShopListReq>(LobbyShopListRep::Data());
    // With no wares at all the list itself is hidden.
    EXPECT_FALSE(IsShown(Open<PanelGoodsShopMain>()->GItemList));
}
