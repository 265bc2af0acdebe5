/*
 * Checks what is sold for money or given away: month cards, gift bags, daily deals and bags that
 * the player fills himself. Sell puts goods into the Catalogue and waits for the store's products;
 * OnSale then reads them back for a page that Show has made without the events window around it.
 * Sell therefore has to come before OnSale. Paid purchases pass through the store and are waited
 * for, while free ones are answered by the lobby alone.
 */
#include "client/core/time/ServerClock.h"
#include "client/events/deals/PanelDailyDealBuyItem.h"
#include "client/events/deals/PanelDailyDealMain.h"
#include "client/events/sales/PanelActivityCustomGiftItem.h"
#include "client/events/sales/PanelActivityCustomGiftMain.h"
#include "client/events/sales/PanelEventsGiftStore.h"
#include "client/events/sales/PanelEventsGiftStoreItem.h"
#include "client/events/sales/PanelMonthCard.h"
#include "client/events/sales/PanelMonthCardItem.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/shop.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/WithStore.h"

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::Not;

namespace {

class SalesTest : public WithStore {
protected:
    template <class Page>
    static Ref<Page> Show()
    {
        // The page stands alone, with no window to lay it out, so it is given a size here.
        const auto page = SkeinTools::CreateGComponentWithScript<Page>();
        page->Panel->SetSize({1460, 800});
        return page;
    }

    // Needs at least one item, since it waits for the first one's _waresId to turn up among the
    // store's products. Until then a page would have no price to show.
    void Sell(std::vector<Shared<GemItemBean>> items)
    {
        server.Answer<GetGemShopReq>(GetGemShopRep::Data{.gemItems = items});
        Catalogue::Instance()->RequestProducts();
        Wait([&] { return Catalogue::MapProductInfo.contains(items[0]->_waresId); });
    }
    // The vector is new, but its pointers are the catalogue's own: changing an item through it
    // changes the item on sale.
    static std::vector<Shared<GemItemBean>> OnSale()
    {
        std::vector<Shared<GemItemBean>> items;
        for (const auto& [id, item] : Catalogue::MapGemItemBean)
            items.push_back(item);
        return items;
    }
};

}

TEST_F(SalesTest, AMonthCardGivesAMonthAndARewardADay)
{
    // The productId is the id of the month card, so card 1 can be bought and card 2 has no offer.
    const auto sold = Share(GemItemBean{.itemId = 301, ._waresId = "card", .price = 4.99, .type = 8, .productId = 1});
    Sell({sold});
    const auto card = [](int32_t id, int32_t state, int32_t days) {
        return Share(MothcardBean{.id = id, .monthCardState = state, .monthCardDays = days});
    };
    server.Answer<CheckPayReq>(LobbyRequestRes::Data{.reqType = CheckPayReq::PROTOCOL_TYPE});
    server.Answer<GainMonthcardReq>(GainMonthcardRep::Data{});
    const auto page = Show<PanelMonthCard>();
    page->SetData(Share(GetMonthcardListRep::Data{.monthcardList = {card(1, 1, 0), card(2, 0, -1)}}));
    Settle();
    const auto items = page->ItemList->Owner().GetAllBelow<PanelMonthCardItem>();
    ASSERT_EQ(items.size(), 2u);
    EXPECT_FALSE(items[1]->PayBtn->IsEnabled()) << "nobody sells it";
    Picture("monthcards.png");

    // With the lobby silent, the purchase cannot be confirmed. Passing 31 seconds outlasts the
    // wait for its reply, and the player is asked to try again.
    server.Ignore<CheckPayReq>();
    Click(items[0], "OnBuyClick");
    Pass(31);
    EXPECT_THAT(Text(Opened<PanelConsumeDialog>()->Panel), testing::HasSubstr("Please try again")) << "nothing is paid";
    UIManager::Instance()->RemoveAllPopPanel();
    server.Answer<CheckPayReq>(LobbyRequestRes::Data{.reqType = CheckPayReq::PROTOCOL_TYPE});
    Click(items[0], "OnBuyClick");
    ASSERT_TRUE(Wait([&] { return IsOpen<PanelGoodsResultShowDialog>(); }));
    // The card began with 0 days. The purchase adds 30, and today counts as well while its reward
    // is open, which makes 31.
    EXPECT_EQ(Text(items[0]->Time), "31 days") << "today's reward is still to be had";
    UIManager::Instance()->RemovePopupPanel();
    Click(items[0], "OnGetRewardClick");
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    UIManager::Instance()->RemovePopupPanel();
    EXPECT_FALSE(items[0]->GetRewardBtn->IsEnabled());

    page->SetData(Share(GetMonthcardListRep::Data{.monthcardList = {card(1, 2, 90)}}));
    Settle();
    // Counted beforehand, as the purchases above have already sent this request; with 90 days
    // left, a click must not add another.
    const int asked = server.Count<CheckPayReq>();
    // SetData has filled the list anew, so the card is looked up again instead of being taken from
    // items.
    Click(page->ItemList->Owner().GetBelow<PanelMonthCardItem>(), "OnBuyClick");
    EXPECT_EQ(server.Count<CheckPayReq>(), asked) << "it lasts long enough";
}

TEST_F(SalesTest, AGiftBagIsSoldAsOftenAsItMayBe)
{
    const auto bag = [](int32_t item, int32_t row, double price, int32_t bought) {
        return Share(GemItemBean{.itemId = item,
                                 ._waresId = "b",
                                 ._name = "Bag",
                                 .price = price,
                                 .type = 2,
                                 .productId = row,
                                 .buyCount = bought});
    };
    // In turn: a paid bag not bought yet, one bought 5 times, and a free one, whose price of 0
    // sends it past the store.
    Sell({bag(201, 201, 0.99, 0), bag(202, 202, 4.99, 5), bag(203, 203, 0, 3)});
    server.Answer<BuyFreeGiftBagReq>(BuyFreeGiftBagRep::Data{.goodsMap = {{2001, 1}}});
    const auto page = Show<PanelEventsGiftStore>();
    page->SetData(OnSale(), 0);
    Settle();
    const auto cards = page->GItemList->Owner().GetAllBelow<PanelEventsGiftStoreItem>();
    ASSERT_EQ(cards.size(), 3u);
    EXPECT_FALSE(cards[1]->GBuyBtn->IsEnabled());
    // Shows what is left, not what was bought: 5 allowed less 5 bought gives 0.
    EXPECT_EQ(Text(cards[1]->GBuyCountLimitText), "0/5");
    Picture("giftstore.png");
    Click(cards[2], "OnBuyItemClick");
    EXPECT_EQ(server.Last<BuyFreeGiftBagReq>()->id, 203);
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    UIManager::Instance()->RemovePopupPanel();
    // A paid bag goes through the store first, so the dialog has to be waited for; the free one
    // above had its reply with the click.
    Click(cards[0], "OnBuyItemClick");
    ASSERT_TRUE(Wait([&] { return IsOpen<PanelGoodsResultShowDialog>(); }));
    EXPECT_EQ(Text(cards[0]->GBuyBtn), "Bought");
}

TEST_F(SalesTest, ABagWithMoreGoodsThanFitShowsThatThereAreMore)
{
    Sell({Share(GemItemBean{.itemId = 205, ._waresId = "b", .price = 9.99, .type = 2, .productId = 205})});
    const auto page = Show<PanelEventsGiftStore>();
    page->SetData(OnSale(), 0);
    Settle();
    const auto goods = page->GItemList->Owner().GetBelow<PanelEventsGiftStoreItem>()->GGoodsList;
    ASSERT_EQ(goods->CountChildren(), 6);
    const Rect all = goods->OnStage(), fifth = goods->GetChild(4)->OnStage();
    // Six goods do not fit. More than 20 units of the fifth have to lie inside the list's right
    // edge, so that a cut item hints at the rest: if it starts at 400, the list must end beyond
    // 420.
    EXPECT_GT(all.x + all.width, fifth.x + 20);
}

// However he leaves what he has received.
TEST_F(SalesTest, ADealThatWasBoughtIsGone)
{
    Content::SetRows<TComboGiftbag>({{.id = 901, ._giftbagIds = "205"}, {.id = 902, ._giftbagIds = "206"}});
    const auto deal = [](int32_t id) {
        return Share(GemItemBean{.itemId = id, ._waresId = "d", .type = Catalogue::DailyDeal, .productId = id});
    };
    // The rows say 5, yet the page is to show the store's own "EUR 4.99". Only 901 has a name,
    // which tells the two deals apart below.
    Content::SetRows<TPayPrototype>({{.itemId = 901, ._name = "Stones", .price = 5}, {.itemId = 902, .price = 5}});
    Sell({deal(901), deal(902)});
    server.Answer<LobbyDayIndulgenceGiftbagReq>(LobbyDayIndulgenceGiftbagRep::Data{});
    server.Answer<CheckPayReq>(LobbyRequestRes::Data{.reqType = CheckPayReq::PROTOCOL_TYPE});
    const auto page = Open<PanelDailyDealMain>();
    Click(page->BuyItemList->Owner().GetAllBelow<PanelDailyDealBuyItem>()[0], "OnBuyClick");
    ASSERT_TRUE(Wait([&] { return IsOpen<PanelGoodsResultShowDialog>(); }));
    Settle();
    // The dialog with the goods is still open here: the deal has to be marked as bought when the
    // purchase is done, not when the player closes what he received.
    EXPECT_THAT(Texts(page->BuyItemList),
                testing::ElementsAre(testing::AllOf(HasSubstr("Stones"), HasSubstr("Bought")), HasSubstr("EUR 4.99")));
}

TEST_F(SalesTest, ABagOfOnesOwnIsSoldOnceItIsFull)
{
    const auto bag = Share(GemItemBean{
        .itemId = 206, ._waresId = "own", ._name = "Your own bag", .price = 2.99, .type = 2, .productId = 206});
    // The last number is the place in the bag. Places 0 and 1 are filled and 2 is empty, so the
    // bag cannot be sold yet.
    bag->customGoodsList = {Share(CustomGoodsBean{2001, 3, 0}), Share(CustomGoodsBean{2002, 5, 1})};
    Sell({bag});
    const auto page = Show<PanelActivityCustomGiftMain>();
    page->SetData(OnSale(), 0);
    Settle();
    const auto card = page->GItemList->Owner().GetBelow<PanelActivityCustomGiftItem>();
    EXPECT_FALSE(card->GBuyBtn->IsEnabled()) << "one place is empty";
    Picture("customgift.png");
    auto full = OnSale();
    // Fills the last place. The page does not notice a change in the item by itself, so SetData
    // has to follow.
    full[0]->customGoodsList.push_back(Share(CustomGoodsBean{2003, 4, 2}));
    page->SetData(full, 0);
    Settle();
    Click(page->GItemList->Owner().GetBelow<PanelActivityCustomGiftItem>(), "OnBuyItemClick");
    EXPECT_TRUE(Wait([&] { return IsOpen<PanelGoodsResultShowDialog>(); }));

    // Used up, it keeps its price.
    full[0]->buyCount = 2;
    // The row's price decides whether the bag is free; the amount comes from the store, so 2.99 in
    // the row still reads "EUR 4.99".
    for (const auto& [price, text] : std::map<double, std::string>{{0, "Free"}, {2.99, "EUR 4.99"}}) {
        Content::SetRows<TPayPrototype>({{.itemId = 206, .price = price}});
        page->SetData(full, 0);
        Settle();
        const auto button = page->GItemList->Owner().GetBelow<PanelActivityCustomGiftItem>()->GBuyBtn;
        EXPECT_EQ(Text(button), text);
        EXPECT_FALSE(button->IsEnabled()) << text;
    }
}
