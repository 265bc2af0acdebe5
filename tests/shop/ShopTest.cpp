/*
 * Opens the shop's pages against a scripted lobby and a store played by the test, clicks through
 * them and compares what they show and what gets delivered. Sell sets the answer to coming
 * requests for the goods, so it comes before OpenShop; goods changed while a page is open show up
 * when the client asks again. The constructor's table rows decide which of the items made by Item
 * can be offered and how often.
 */
#include "config/tables/shop.h"
#include "client/core/texts/Localization.h"
#include "client/shop/PanelShopMain.h"
#include "client/shop/offers/PanelCrazyGoodMain.h"
#include "client/shop/offers/PanelDiamondShopItem.h"
#include "client/shop/offers/PanelDiamondShopMain.h"
#include "client/shop/offers/PanelSpecialOffersItem.h"
#include "client/shop/offers/PanelSpecialOffersMain.h"
#include "client/shop/pay/PanelOfficialPayPopup.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/Waiting.h"
#include "engine/files/Files.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/ls/battletechtrees.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/WithStore.h"
#include "toolkit/widgets/RichText.h"

#include <gmock/gmock.h>

#include <fstream>

using testing::HasSubstr;
using testing::StartsWith;

namespace {

class ShopTest : public WithStore {
protected:
    ShopTest()
    {
        // Row 3 has status -1 and stays out of the shop, whatever the lobby sends for it. Items
        // point to these rows by their productId.
        Content::SetRows<TLobbyGiftbag>({{.id = 1, ._name = "A", .diamond = 200, .limitSingleCount = 1, .showType = 2},
                                         {.id = 2, ._name = "B", .diamond = 300, .limitSingleCount = 9, .showType = 2},
                                         {.id = 3, ._name = "C", .status = -1, .limitSingleCount = 9, .showType = 2}});
        // Item 102 may be bought twice a day; a todayCount of 2 therefore means sold out.
        Content::SetRows<TPayPrototype>(
            {{.itemId = 13, .price = 9, .pri = 1}, {.itemId = 102, .price = 9, .pri = 2, .limitNum = 2}});
        server.Answer<GetDailyBoonUIReq>(GetDailyBoonUIRep::Data{});
    }

    static Shared<GemItemBean> Item(int32_t id, int32_t type, int32_t product = 0)
    {
        // The waresId is derived from the id, so two items with different ids are different
        // products to the store, too.
        return Share(GemItemBean{.itemId = id,
                                 ._waresId = "w" + std::to_string(id),
                                 ._name = "No. " + std::to_string(id),
                                 .gem = 60,
                                 .price = 4.99,
                                 .type = type,
                                 .productId = product});
    }
    void Sell(std::vector<Shared<GemItemBean>> items)
    {
        server.Answer<GetGemShopReq>(GetGemShopRep::Data{.gemItems = std::move(items)});
    }
    Ref<PanelShopMain> OpenShop(int32_t tab)
    {
        const auto shop = Open<PanelShopMain>(tab);
        // The page is looked at when both are there. A Wait that runs out isn't reported here; the
        // expectations of the test show it.
        Wait([] { return Catalogue::IsReady() && !Catalogue::MapProductInfo.empty(); });
        Settle();
        return shop;
    }
};

}

TEST_F(ShopTest, GemsComeWithTheirFirstBonus)
{
    const auto gems = Item(5, Catalogue::Gem);
    // The row shows 6480 and the first bonus of 1200 apart, the result shows their sum, 7680. The
    // giftGem of 3 appears in neither number while the first bonus holds.
    gems->gem = 6480, gems->firstGiftGem = 1200, gems->giftGem = 3, gems->isHot = false;
    Sell({gems});
    const auto shop = OpenShop(PanelShopMain::e_diamondShop);
    const auto row = shop->Owner().GetBelow<PanelDiamondShopItem>();
    ASSERT_TRUE(row);
    EXPECT_EQ(Text(row->Panel), "6480  +1200  the first time  EUR 4.99");
    Click(row, "OnBuyGoodsClick");
    ASSERT_TRUE(Wait([&] { return IsOpen<PanelGoodsResultShowDialog>(); }));
    Pass(2);
    EXPECT_THAT(Text(Opened<PanelGoodsResultShowDialog>()->Panel), HasSubstr("7680"));
}

// It stands in a text of the server's.
TEST_F(ShopTest, NamesAndAmountsHaveTheColourOfTheShop)
{
    // The line is appended to the file on disk, so Localization has to be told before a page takes
    // its texts from it.
    std::ofstream(Files::DataFolder() / "txt_client_en.csv", std::ios::app)
        << "ShopTextColor,[color=#ff0000]{0}[/color]\n";
    Localization::Instance()->DoBeforeRelogin();
    // One item for each of the three tabs below, as each tab lists one type.
    Sell({Item(5, Catalogue::Gem), Item(102, Catalogue::crazyGoodDeal), Item(101, Catalogue::Lobby_gift, 1)});
    for (const int32_t tab :
         {PanelShopMain::e_diamondShop, PanelShopMain::e_valuePack, PanelShopMain::e_specialOffers}) {
        const auto page = OpenShop(tab)->Owner().GetBelow<ShopPage>();
        for (const auto& text : page->Panel->GetChild("GItemList")->Owner().GetAllBelow<ui::RichText>()) {
            EXPECT_THAT(text->GetText(), StartsWith("[color=#ff0000]"));
            // Marks that were drawn as letters would make the text much wider than the few words
            // in it.
            EXPECT_LT(text->GetTextSize().x, 200) << "the marks can be read";
        }
    }
}

TEST_F(ShopTest, GemsAreOnShowAtOnceWhenTheirTabIsChosenAgain)
{
    Sell({Item(5, Catalogue::Gem)});
    const auto shop = OpenShop(PanelShopMain::e_diamondShop);
    const auto choose = [&](int32_t tab) { Click(shop->TabCom->GetChild(std::to_string(tab))); };
    choose(PanelShopMain::e_premiumStore);
    // Counted after the tab was left, so that the comparison covers nothing but the way back to
    // the gems.
    const int asked = server.Count<GetGemShopReq>();
    choose(PanelShopMain::e_diamondShop);
    EXPECT_EQ(server.Count<GetGemShopReq>(), asked);
    EXPECT_TRUE(IsShown(shop->Owner().GetBelow<PanelDiamondShopItem>()->GPriceText));
}

// Others are bought and end around it: what the player has chosen stays chosen, and is what he gets.
TEST_F(ShopTest, TheChosenOfferIsTheOneThatIsBought)
{
    // Item 103 points to the row with status -1, so two of the three are listed.
    const auto ending = Item(101, Catalogue::Lobby_gift, 1), lasting = Item(102, Catalogue::Lobby_gift, 2);
    ending->timeLeft = 5000;
    Sell({ending, lasting, Item(103, Catalogue::Lobby_gift, 3)});
    const auto shop = OpenShop(PanelShopMain::e_specialOffers);
    const auto page = shop->Owner().GetBelow<PanelSpecialOffersMain>();
    ASSERT_EQ(page->GItemList->CountChildren(), 2) << "one is never offered";
    EXPECT_EQ(Text(page->GNameText), "No. 101");
    ClickItem(page->GItemList, 1);
    EXPECT_EQ(Text(page->GNameText), "No. 102");
    // Takes effect with the client's next request. After Pass(6) the offer with timeLeft 5000 is
    // over and the list shrinks to one, which moves the chosen offer from index 1 to 0. A choice
    // kept as an index would be lost here.
    Sell({lasting});
    Pass(6);
    ASSERT_TRUE(Wait([&] { return page->GItemList->CountChildren() == 1; }));
    EXPECT_EQ(Text(page->GNameText), "No. 102");
    Click(page, "OnBuyClick");
    ASSERT_TRUE(Wait([&] { return IsOpen<PanelGoodsResultShowDialog>(); }));
    // The role and the item, as the pay server has booked them.
    EXPECT_EQ(payments.Delivered()[0].first, "7 102");
}

// On a slow line.
TEST_F(ShopTest, WhoeverLeavesTheShopWhileItLoadsGoesOnAtOnce)
{
    // The request gets no reply at all, so the waiting sign stays until the page itself goes.
    // Destroying the page has to take the sign along, or it would cover whatever comes next.
    server.Ignore<GetGemShopReq>();
    const auto page = Open<PanelDiamondShopMain>();
    Settle();
    EXPECT_TRUE(Waiting::IsAny());
    page->Owner().Destroy();
    Settle();
    EXPECT_FALSE(Waiting::IsAny());
}

TEST_F(ShopTest, WhoeverBuysGemsGoesOnAtOnce)
{
    Sell({Item(5, Catalogue::Gem)});
    const auto shop = OpenShop(PanelShopMain::e_diamondShop);
    // Set after the shop has opened, so that only what the client asks after the purchase stays
    // unanswered. The result has to show without it.
    server.Ignore<GetDailyBoonUIReq>();
    Click(shop->Owner().GetBelow<PanelDiamondShopItem>(), "OnBuyGoodsClick");
    ASSERT_TRUE(Wait([&] { return IsOpen<PanelGoodsResultShowDialog>(); }));
    EXPECT_FALSE(Waiting::IsAny());
}

TEST_F(ShopTest, WhatLiesBelowTheShopIsAskedOnceMoreWhenItCloses)
{
    server.Answer<LobbyBagListReq>(LobbyBagListRep::Data{});
    const Ref<SkeinPanel> below = Object::Make("Below")->Add<SkeinPanel>();
    // Ties the request to the panel, so that it can be sent again when the panel comes back into
    // view.
    AskToShow<LobbyBagListReq, LobbyBagListRep>(below.Get());
    Sell({});
    const auto shop = OpenShop(PanelShopMain::e_diamondShop);
    // The shop's opening may have caused requests of its own, so the count starts here and the
    // difference must be exactly one.
    const int asked = server.Count<LobbyBagListReq>();
    UIManager::Instance()->RemovePopupPanel();
    // The reference is empty once the panel's object has been destroyed.
    EXPECT_FALSE(shop);
    EXPECT_EQ(server.Count<LobbyBagListReq>() - asked, 1);
}

TEST_F(ShopTest, ADealIsSoldOutForTheDay)
{
    const auto queue = Item(Catalogue::EXECUTE_EXTRA_QUEUE_ID, Catalogue::crazyGoodDeal);
    const auto deal = Item(102, Catalogue::crazyGoodDeal);
    // Reaches the limitNum of 2 in the constructor's row for item 102.
    deal->todayCount = 2;
    Sell({queue, deal});
    // This marks the extra queue as owned, so it gives up its first place in the list: index 0 is
    // the deal, index 1 the queue.
    server.Answer<GetDailyBoonUIReq>(GetDailyBoonUIRep::Data{.isbuyEvent = 1});
    const auto shop = OpenShop(PanelShopMain::e_valuePack);
    const auto page = shop->Owner().GetBelow<PanelCrazyGoodMain>();
    EXPECT_EQ(Text(page->GNameText), "No. 102") << "the queue comes last once it is owned";
    EXPECT_EQ(Text(page->GBoughtText), "Sold out for today");
    ClickItem(page->GItemList, 1);
    EXPECT_EQ(Text(page->GBoughtText), "Bought");
    Picture("deals.png");
}

TEST_F(ShopTest, TheExtraQueueIsBoughtOnce)
{
    Sell({Item(Catalogue::EXECUTE_EXTRA_QUEUE_ID, Catalogue::crazyGoodDeal)});
    const auto page = OpenShop(PanelShopMain::e_valuePack)->Owner().GetBelow<PanelCrazyGoodMain>();
    Click(page, "OnBuyClick");
    ASSERT_TRUE(Wait([&] { return IsOpen<PanelGoodsResultShowDialog>(); }));
    Settle();
    // The page turns to this state because its one item is owned now and no other is left.
    EXPECT_EQ(page->Panel->GetController("components")->GetSelectedIndex(), 2) << "there is nothing left to buy";
}

// The store was slow: the lobby has credited the queue while the page is open.
TEST_F(ShopTest, AQueueThatArrivesLateIsNotSoldAgainAndOpensInTheBattle)
{
    // Without a battle to send to, the notice counted at the end would have no receiver.
    Session::Battle = Object::Make("battle")->Add<SessionPlayer>();
    Sell({Item(Catalogue::EXECUTE_EXTRA_QUEUE_ID, Catalogue::crazyGoodDeal)});
    const auto page = OpenShop(PanelShopMain::e_valuePack)->Owner().GetBelow<PanelCrazyGoodMain>();
    EXPECT_NE(Text(page->GBoughtText), "Bought");
    // The answer is changed before the push, since the push is what makes the client look again.
    server.Answer<GetDailyBoonUIReq>(GetDailyBoonUIRep::Data{.isbuyEvent = 1});
    server.Send(LobbySynPoolRep::Data{._sessionId = "S", .payItemId = Catalogue::EXECUTE_EXTRA_QUEUE_ID});
    Settle();
    EXPECT_EQ(Text(page->GBoughtText), "Bought");
    EXPECT_EQ(server.Count<LogicSycBuyArmyEventReq>(), 1);
}

TEST_F(ShopTest, ATabWithoutAnythingToSellIsHidden)
{
    Sell({Item(5, Catalogue::Gem)});
    const auto shop = OpenShop(PanelShopMain::e_diamondShop);
    const auto button = [&](int32_t tab) { return shop->TabCom->GetChild(std::to_string(tab)); };
    EXPECT_FALSE(IsShown(button(PanelShopMain::e_specialOffers)));
    Sell({Item(5, Catalogue::Gem), Item(101, Catalogue::Lobby_gift, 1)});
    // The open shop doesn't ask by itself here; the tab must appear without the shop being opened
    // anew.
    Catalogue::Instance()->RequestProducts();
    EXPECT_TRUE(Wait([&] { return IsShown(button(PanelShopMain::e_specialOffers)); })) << "an offer has come";
}

TEST_F(ShopTest, TheMakersAskHowToPay)
{
    std::vector<std::string> ways;
    // Collects each way that the window reports. The four clicks in the first window report one
    // way in all and close it; closing the second window reports none.
    const auto choose = [&](const std::string& way) { ways.push_back(way); };
    auto window = Open<PanelOfficialPayPopup>("60 gems", "EUR 0.99", "Ann", choose);
    Picture("paymethod.png");
    Click(window, "OnEnterWXPayClick");
    Click(window, "OnMorePayClick");
    Click(window, "OnEnterAliPayClick");
    Click(window, "OnAliPayClick");
    EXPECT_FALSE(IsOpen<PanelOfficialPayPopup>());
    window = Open<PanelOfficialPayPopup>("60 gems", "EUR 0.99", "Ann", choose);
    Click(window, "OnCloseClick");
    EXPECT_FALSE(IsOpen<PanelOfficialPayPopup>());
    EXPECT_EQ(ways, Lines{"zhifubao"});
}
