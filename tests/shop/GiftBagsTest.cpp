/*
 * Drives the gift pages of the shop against a scripted server and checks which bags are listed,
 * how the goods of a custom bag are chosen and saved, and what a purchase or a refusal changes on
 * the page. Sell ties the pay prototypes, the bag table and the lobby's items together by the
 * bag's id, and a test that opens a page calls it first. OpenPage then opens the shop on a tab and
 * hands back the page below it. An answer is set before the click that makes the client ask for
 * it.
 */
#include "client/core/time/ServerClock.h"
#include "client/events/sales/PanelActivityCustomGiftGoods.h"
#include "client/shop/PanelShopMain.h"
#include "client/shop/custom/PanelCustomGiftPop.h"
#include "client/shop/custom/PanelCustomGiftPopSlotItem.h"
#include "client/shop/custom/PanelShopCustomGiftItem.h"
#include "client/shop/gifts/PanelGiftShopMain.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/goods/PanelGoodsTip.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/shop.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/WithStore.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::StartsWith;

class GiftBagsTest : public WithStore {
protected:
    enum { Plain = 1, Custom = 42, Draws = 44 };

    GiftBagsTest()
    {
        SkeinManager::LoadPackage(SkeinManager::Icons);
        server.AnswerFrom("PanelGameLobby");
        // With no gift infos at first, a bag of status 2 stays hidden until a test sends one for
        // it.
        server.Answer<LobbyGiftInfoListReq>(LobbyGiftInfoListRep::Data());
    }

    // An item of the shop for each; the first row's is number 1.
    void Sell(std::vector<LobbyGiftbag> bags, const std::vector<GemItemBean>& more = {})
    {
        GetGemShopRep::Data shop;
        std::vector<PayPrototype> prices;
        for (const LobbyGiftbag& bag : bags) {
            GemItemBean item{._waresId = "bag" + std::to_string(bag.id),
                             ._name = "Bag " + std::to_string(bag.id),
                             .price = 4.99,
                             .type = Catalogue::Lobby_gift};
            // Just the count bought and the saved choice are taken over from a row of the same
            // number. The comma keeps both assignments under the one condition.
            for (const GemItemBean& known : more)
                if (known.itemId == bag.id)
                    item.buyCount = known.buyCount, item.customGoodsList = known.customGoodsList;
            // One number leads from the item to the bag and to the price: bag 1 is item 1, product
            // 1 and ware "bag1".
            item.itemId = item.productId = bag.id;
            shop.gemItems.push_back(Share(item));
            prices.push_back({.itemId = bag.id, ._waresId = item._waresId, .price = item.price});
        }
        Content::SetRows<TPayPrototype>(prices);
        // The bags are moved away here, so this has to come after the loop that reads them.
        Content::SetRows<TLobbyGiftbag>(std::move(bags));
        server.Answer<GetGemShopReq>(shop);
        server.Send(shop); // the login has asked
        Wait([] { return Catalogue::MapProductInfo.contains("bag1"); });
    }
    static LobbyGiftbag Bag(int32_t id, int32_t type = Plain)
    {
        // A bag that passes every filter of the page; tests change single fields to hide it. A
        // higher id gives a lower pri, and the page lists the lowest first: bag 9 has 91 and
        // stands before bag 1 with 99.
        LobbyGiftbag bag{.id = id,
                         .status = 1,
                         ._goodsIds = "2001|2002",
                         ._goodsCounts = "2|5",
                         .limitSingleCount = 1,
                         .pri = 100 - id,
                         .type = type,
                         .showType = 1,
                         ._areaCode = "-1"};
        return bag;
    }
    template <class Page>
    Ref<Page> OpenPage(int32_t tab)
    {
        // The page is looked up below the shop, so it must be the one that belongs to the tab.
        const auto shop = Open<PanelShopMain>(tab);
        return shop->Owner().GetBelow<Page>();
    }
};

TEST_F(GiftBagsTest, OnlyWhatTheRoleCanHaveIsShown)
{
    std::vector<LobbyGiftbag> bags;
    for (int32_t id = 1; id <= 9; id++)
        bags.push_back(Bag(id));
    // Each change from here on gives one bag a single reason to be missing. The index is one less
    // than the id, so this is bag 2. Bags 1 and 9 stay as they are.
    bags[1].status = -1;
    bags[2].roleLevel = 99;
    bags[3].status = 2; // while the lobby says so
    // Bag 5 waits until bag 1 has been bought.
    bags[4].preGiftBagId = 1;
    bags[5].showType = 2;
    bags[6].type = Draws;
    bags[7].limitSingleCount = 0;
    Sell(bags);
    const auto page = OpenPage<PanelGiftShopMain>(PanelShopMain::e_limitedStates);
    // Seven of the nine are held back.
    EXPECT_THAT(Texts(page->GItemList), ElementsAre(StartsWith("Bag 9"), StartsWith("Bag 1")));
    Picture("shop_bags.png");
    // Bag 4 may now be shown for 5000 milliseconds. Its pri of 96 puts it between bag 9 with 91
    // and bag 1 with 99.
    server.Send(LobbyGiftInfoListRep::Data{.gifts = {Share(RoleGiftInfoBean{4, ServerClock::Now() + 5000})}});
    Settle();
    EXPECT_THAT(Texts(page->GItemList), ElementsAre(StartsWith("Bag 9"), StartsWith("Bag 4"), StartsWith("Bag 1")));
    // Bag 7 is missing from this page, but its type brings up the tab of the draws.
    EXPECT_TRUE(IsShown(Opened<PanelShopMain>()->TabCom->GetChild(std::to_string(PanelShopMain::e_drawOfficerStore))));

    // One that has been bought makes room for the next.
    ClickItem(page->GItemList, 2);
    Pass(6); // one has ended
    // Bag 1 was selected at index 2, and is still the one bought after bag 4 has left the list
    // above it.
    Click(page, "OnBuyClick");
    EXPECT_TRUE(Wait([this] { return IsOpen<PanelGoodsResultShowDialog>(); }));
    Settle();
    // Bag 1 had a limit of one and is gone. Bag 5, which named it as the bag to have before, takes
    // its place.
    EXPECT_THAT(Texts(page->GItemList), ElementsAre(StartsWith("Bag 9"), StartsWith("Bag 5")));
}

TEST_F(GiftBagsTest, ABagIsBoughtWithWhatIsSaved)
{
    LobbyGiftbag bag = Bag(1, Custom);
    bag.customSlot = 2;
    // The empty entry between the two semicolons is skipped, which leaves three goods to choose
    // from.
    bag._customGoods = "2001|5;;2003|3;2004|1";
    bag.limitSingleCount = 2;
    // One of the two slots is already filled with 2003, so a single further choice makes the bag
    // full.
    Sell({bag}, {{.itemId = 1, .customGoodsList = {Share(CustomGoodsBean{2003, 3, 2})}}});
    const auto page = OpenPage<PanelShopCustomGiftItem>(PanelShopMain::e_customGift);
    // The only bag on sale is a custom one, and still the tab of the limited bags has to be there.
    EXPECT_TRUE(IsShown(Opened<PanelShopMain>()->TabCom->GetChild(std::to_string(PanelShopMain::e_limitedStates))));
    // Looked up anew at each call, so that no cell is kept from before the list was filled again.
    const auto cells = [&] { return page->GGoodsList->Owner().GetAllBelow<PanelActivityCustomGiftGoods>(); };
    // Two fixed goods and two slots.
    ASSERT_EQ(cells().size(), 4);
    // One slot is still empty, and a bag is not sold until its whole choice has been saved.
    EXPECT_FALSE(page->GBuyBtn->IsEnabled());
    Picture("shop_custom.png");
    Click(cells()[3], "OnOpenCustomClick");
    const auto choice = Opened<PanelCustomGiftPop>();
    EXPECT_EQ(choice->GGoodsList->CountChildren(), 3);
    // 2001 goes into the free slot beside 2003. The next click, on 2004, finds no room.
    ClickItem(choice->GGoodsList, 0);
    ClickItem(choice->GGoodsList, 2);
    EXPECT_EQ(TakeNotice(), "Your bag is full. Take something out first.");
    Picture("shop_choice.png");
    const auto slot = choice->GSlotList->Owner().GetBelow<PanelCustomGiftPopSlotItem>();
    Click(slot->GItemLoader);
    EXPECT_TRUE(IsOpen<PanelGoodsTip>()) << "it tells what it is";
    UIManager::Instance()->RemovePopupPanel<PanelGoodsTip>();
    // Emptying the first slot makes room, and the same click on 2004 now passes without a notice.
    Click(slot, "OnDelClick");
    ClickItem(choice->GGoodsList, 2);
    EXPECT_EQ(TakeNotice(), "") << "there is room for another one";

    server.Answer<SaveCustomGiftReq>(LobbyRequestRes::Data{.reqType = SaveCustomGiftReq::PROTOCOL_TYPE, .ret = 1309});
    Click(choice, "OnConfirmClick");
    // The choice counts once the server has taken it. After a refusal the popup keeps it for
    // another try, and the page still cannot buy.
    EXPECT_TRUE(IsOpen<PanelCustomGiftPop>()) << "refused";
    EXPECT_FALSE(page->GBuyBtn->IsEnabled());
    TakeNotice();
    server.Answer<SaveCustomGiftReq>(LobbyRequestRes::Data{.reqType = SaveCustomGiftReq::PROTOCOL_TYPE});
    // The popup was opened with the item as it was before this request, and confirming has to work
    // all the same.
    Catalogue::Instance()->RequestProducts(); // what is sold comes anew meanwhile
    Settle();
    Click(choice, "OnConfirmClick");
    EXPECT_FALSE(IsOpen<PanelCustomGiftPop>());
    EXPECT_EQ(server.Last<SaveCustomGiftReq>()->customGoodsList.size(), 2);

    Click(page, "OnBuyItemClick");
    ASSERT_TRUE(Wait([this] { return IsOpen<PanelGoodsResultShowDialog>(); }));
    // One bought of the two that limitSingleCount allows.
    EXPECT_EQ(Text(page->GBuyCountLimitText), "1/2");
}

TEST_F(GiftBagsTest, APresentThatIsOverLeavesTheList)
{
    Sell({Bag(1), Bag(2)});
    // Sell has priced both bags. Written again without a price, number 2 is a present, which is
    // asked for with BuyFreeGiftBagReq and not paid for in the store.
    Content::SetRows<TPayPrototype>({{.itemId = 1, .price = 4.99}, {.itemId = 2}});
    const auto page = OpenPage<PanelGiftShopMain>(PanelShopMain::e_limitedStates);
    ASSERT_THAT(Texts(page->GItemList), ElementsAre(StartsWith("Bag 2"), StartsWith("Bag 1")));
    // The lobby's next list lacks bag 2. It has to be in place before the click, because the
    // refusal makes the client read the list again.
    server.Answer<GetGemShopReq>(GetGemShopRep::Data{.gemItems = {Catalogue::MapGemItemBean.at(1)}});
    server.Answer<BuyFreeGiftBagReq>(BuyFreeGiftBagRep::Data{.retCode = 1309});
    // Nothing was selected by hand, so this takes the first row, bag 2.
    Click(page, "OnBuyClick");
    EXPECT_NE(TakeNotice(), "");
    EXPECT_THAT(Texts(page->GItemList), ElementsAre(StartsWith("Bag 1")));
}

TEST_F(GiftBagsTest, ABagThatNoTableKnowsHasNothingToChoose)
{
    // No row with id 99 is set up. The popup has to open with an empty list instead of failing on
    // the missing bag.
    const auto choice =
        Open<PanelCustomGiftPop>(Share(GemItemBean{.type = Catalogue::Lobby_gift, .productId = 99}), [] {});
    EXPECT_EQ(choice->GGoodsList->CountChildren(), 0);
}
