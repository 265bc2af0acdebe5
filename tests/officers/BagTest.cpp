/*
 * Opens the bag window against a scripted lobby and checks what it lists, selects, sells, uses,
 * exchanges and takes apart. A test sets the answer to the bag request, mostly with Fill, opens
 * the window with OpenBag, clicks its way into a dialog and then compares texts, the last request
 * sent and Session::RoleData. An answer has to be set before the click that causes its request.
 * Sums such as 1200 money or 59 gems start from what the fixture logs in with.
 */
#include "client/core/Session.h"
#include "client/officers/bag/PanelBagMain.h"
#include "client/officers/bag/PanelBagSale.h"
#include "client/officers/bag/PanelBagSelectedExchange.h"
#include "client/officers/bag/PanelBagUse.h"
#include "client/officers/bag/PanelDismantleMain.h"
#include "client/session/player/RoleProgress.h"
#include "client/technology/skins/PanelGetSkinShow.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/goods.h"
#include "protocol/messages/lobby/common.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"

#include <gmock/gmock.h>

class BagTest : public LoggedIn {
protected:
    // The values are positions in TabCom, because Show hands them to GetChild. A tab put between
    // them shifts those behind it.
    enum { Daily, TimePolicy, Cosmetic, Event, Others };

    BagTest() : LoggedIn({.money = 1000, .gem = 50, .hornCnt = 4}) { SkeinManager::LoadPackage(SkeinManager::Icons); }

    void Fill(const std::map<int32_t, int32_t>& goods)
    {
        LobbyBagListRep::Data bag;
        // A map holds each id once and is walked by rising id, so a bag with the same goods twice
        // has to be built by hand.
        for (const auto& [id, number] : goods)
            bag.itemList.push_back(Share(OfficerBagBean{.itemId = id, .itemNum = number}));
        server.Answer<LobbyBagListReq>(bag);
    }
    Ref<PanelBagMain> OpenBag(int tab = Daily)
    {
        const auto bag = Open<PanelBagMain>();
        Show(bag, tab);
        return bag;
    }
    void Show(const Ref<PanelBagMain>& bag, int tab) { Click(bag->TabCom->GetChild(tab)); }
    static int Page(const Ref<SkeinPanel>& panel, const char* controller)
    {
        return panel->Panel->GetController(controller)->GetSelectedIndex();
    }
};

TEST_F(BagTest, GoodsStandInTheirTabsTheCheapestAndBestFirst)
{
    // The map hands over 2001, 2002, 2008 and 8017 in that order, so the expected 2008, 8017,
    // 2001, 2002 shows that the window sorts for itself.
    Fill({{2001, 1}, {2002, 1234567}, {2008, 3}, {8017, 6}, {2005, 3}, {2202, 1}, {2007, 1}, {99999, 1}});
    const auto bag = OpenBag();
    EXPECT_EQ(Texts(bag->ItemList), (Lines{"3  Reserve crate", "6  Horn", "1  Supply box", "1234567  Market order"}));
    EXPECT_EQ(bag->GoodNameText->GetText(), "Reserve crate");
    // The login said 4 horns and the bag holds 6 of goods 8017. The number from the bag replaces
    // the older one.
    EXPECT_EQ(Session::RoleData->hornCnt, 6) << "for the chat";
    Picture("bag.png");

    Show(bag, Cosmetic);
    ClickItem(bag->ItemList, 1);
    EXPECT_EQ(bag->GoodNameText->GetText(), "Desert tank, part");
    // Three parts are in the bag, too few for the five that one use takes.
    EXPECT_EQ(Page(bag, "Val1_Color"), 1) << "it takes five";
    Picture("bag_parts.png");
    Show(bag, Event);
    EXPECT_TRUE(IsShown(bag->GoodLimitTimeText));
    Picture("bag_event.png");
    Show(bag, Others);
    EXPECT_FALSE(IsShown(bag->ItemList));
    Picture("bag_empty.png");
}

TEST_F(BagTest, GoodsWhoseTimeRunsOutTellNoneAnyMore)
{
    LogIn({.serverTimeWithTimeZone = 1769896740000}); // 31 January 2026, 21:59 UTC
    // The end lies 60 seconds after the login time, hence "1M0S". Passing 61 seconds goes one
    // beyond it, and the text must then be empty instead of counting below zero.
    Content::SetRows<TGoods>({{.id = 1, ._endTime = "2026-01-31 22:00:00", ._tab = "1"}});
    Fill({{1, 1}});
    const auto time = OpenBag()->ItemList->Owner().GetBelow<PanelBagGoods>()->LimitTimeText;
    EXPECT_EQ(Text(time), "1M0S");
    Pass(61);
    EXPECT_EQ(Text(time), "");
}

TEST_F(BagTest, AnotherTabBeginsWithItsFirst)
{
    LobbyBagListRep::Data bag;
    // Built without Fill because each id comes sixty times. 2001 belongs to the first tab and 2005
    // to Cosmetic, so both tabs get a long list.
    for (int32_t i = 0; i < 60; i++)
        for (const int32_t goods : {2001, 2005})
            bag.itemList.push_back(Share(OfficerBagBean{.itemId = goods, .itemNum = i}));
    server.Answer<LobbyBagListReq>(bag);
    const auto window = OpenBag();
    ExpectFromTop(window->ItemList, [&] { Show(window, Cosmetic); });
}

TEST_F(BagTest, TheSelectedGoodsStayUntilTheyAreGone)
{
    Fill({{2001, 2}, {2002, 3}});
    const auto bag = OpenBag();
    ClickItem(bag->ItemList, 1);
    const auto sell = [&](const std::map<int32_t, int32_t>& left) {
        // The sale makes the window ask for the bag again, so what is left must be the lobby's
        // answer before anything is sold.
        Fill(left);
        server.Answer<LobbySoldGoodsReq>(LobbySoldGoodsRep::Data{.money = 200});
        Click(bag, "OnSaleClick");
        Click(Opened<PanelBagSale>(), "OnSaleClick");
        // The result dialog would otherwise still be open when the next round clicks in the bag.
        UIManager::Instance()->RemovePopupPanel<PanelGoodsResultShowDialog>();
        return bag->GoodNameText->GetText();
    };
    EXPECT_EQ(sell({{2001, 2}, {2002, 1}}), "Market order");
    // Goods 2002 are gone from this bag, so the selection falls back to the first entry. One round
    // earlier a single one was left and it stayed selected.
    EXPECT_EQ(sell({{2001, 2}}), "Supply box");
}

TEST_F(BagTest, WhatIsSoldPaysAtOnce)
{
    Fill({{2001, 7}});
    const auto bag = OpenBag();
    Click(bag, "OnSaleClick");
    const auto sale = Opened<PanelBagSale>();
    // One costs 50. The typed 99 is cut to the 7 owned, which makes 7 * 50 = 350.
    Type(sale->InputText, "99");
    EXPECT_EQ(sale->TotalPrice->GetText(), "350") << "there are seven";
    sale->InputText->Press(engine::Key::Backspace, false);
    EXPECT_EQ(sale->TotalPrice->GetText(), "50") << "at least one";
    // Three clicks raise the number from 1 to 4, so the price is 4 * 50 = 200. The same 4 must
    // later stand in the request.
    for (int i = 1; i < 4; i++)
        Click(sale, "OnAddClick");
    EXPECT_EQ(sale->TotalPrice->GetText(), "200");
    Picture("bag_sale.png");
    server.Answer<LobbySoldGoodsReq>(LobbyRequestRes::Data{.reqType = LobbySoldGoodsReq::PROTOCOL_TYPE, .ret = 1301});
    Click(sale, "OnSaleClick");
    EXPECT_TRUE(IsOpen<PanelBagSale>()) << "refused";
    EXPECT_EQ(TakeNotice(), "This can't be sold.");

    server.Answer<LobbySoldGoodsReq>(LobbySoldGoodsRep::Data{.money = 200});
    // Counted only now, since opening the bag has asked already. The accepted sale must add
    // exactly one request, and the refused one before it stays out of the sum.
    const int asked = server.Count<LobbyBagListReq>();
    Click(sale, "OnSaleClick");
    EXPECT_EQ(server.Last<LobbySoldGoodsReq>()->goodNum, 4);
    EXPECT_FALSE(IsOpen<PanelBagSale>());
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    EXPECT_EQ(Session::RoleData->money, 1200);
    EXPECT_EQ(server.Count<LobbyBagListReq>(), asked + 1);
}

TEST_F(BagTest, UsingPartsOfASkinShowsIt)
{
    Fill({{2005, 12}});
    const auto bag = OpenBag(Cosmetic);
    Click(bag, "OnUseClick");
    const auto use = Opened<PanelBagUse>();
    // Of 12 parts the dialog offers 5, and the click on add below must not raise that: the request
    // still says 5.
    EXPECT_EQ(use->InputText->GetText(), "5") << "no more than it takes";
    Click(use, "OnAddClick");
    Picture("bag_use.png");
    server.Answer<LobbyExchangeGoodsReq>(LobbyExchangeGoodsRep::Data{.goodId = 2005, .techTreeFreeTime = 5000});
    Click(use, "OnUseClick");
    EXPECT_EQ(server.Last<LobbyExchangeGoodsReq>()->goodNum, 5);
    EXPECT_TRUE(IsOpen<PanelGetSkinShow>());
    EXPECT_EQ(RoleProgress::TechTreeFreeTime(), 5000);
}

TEST_F(BagTest, ALookIsUsedOnceHoweverManyThereAre)
{
    Fill({{2006, 9}});
    Click(OpenBag(Cosmetic), "OnUseClick");
    EXPECT_EQ(Opened<PanelBagUse>()->InputText->GetText(), "1");
}

TEST_F(BagTest, ChoicesNeverExceedWhatIsOwned)
{
    Fill({{2008, 4}});
    const auto bag = OpenBag();
    Click(bag, "OnUseClick");
    const auto dialog = Opened<PanelBagSelectedExchange>();
    const auto rows = dialog->SelectedItemList->Owner().GetAllBelow<PanelBagSelectedExchangeItem>();
    // An assertion that ends the test, because the rows are used by index from here on.
    ASSERT_EQ(rows.size(), 3);
    EXPECT_FALSE(dialog->ConfirmBtn->IsEnabled()) << "nothing is chosen";
    Click(rows[0], "OnSubtractionClick");
    Click(rows[0], "OnAddClick");
    // The first row went below nothing and stayed at 0, then rose to 1. Of the 4 owned that leaves
    // 3, so the typed 9 becomes 3 and the second row gets none. The request therefore names two
    // goods, not three.
    Type(rows[2]->InputText, "9");
    Click(rows[1], "OnAddClick");
    EXPECT_EQ(Text(dialog->ProcessRichText), "4 of 4 chosen");
    Picture("bag_choose.png");
    server.Answer<LobbySelectExchangeGoodsReq>(
        LobbySelectExchangeGoodsRep::Data{.goodId = 2008, .diamond = 9, .goods = {{2301, 20}, {2005, 3}}});
    Click(dialog, "OnConfirmClick");
    const auto request = server.Last<LobbySelectExchangeGoodsReq>();
    EXPECT_EQ(request->goodNum, 4);
    EXPECT_EQ(request->goods.size(), 2);
    EXPECT_EQ(request->goods[2005], 3);
    EXPECT_EQ(Session::RoleData->gem, 59);
    EXPECT_FALSE(IsOpen<PanelBagSelectedExchange>());
}

TEST_F(BagTest, GoodsAreTakenApartInWholePortions)
{
    Fill({{2005, 10}});
    const auto bag = OpenBag(Cosmetic);
    Click(bag, "OnDismantleClick");
    const auto window = Opened<PanelDismantleMain>();
    // The window begins with one portion and can't go below it. A portion is 3 parts and yields
    // 200.
    Click(window, "OnDelClick");
    EXPECT_EQ(window->GResultNumText->GetText(), "200");
    // Ten parts hold three whole portions, so the most is 9 parts and one is left over. Adding
    // beyond that changes nothing. The answer further down pays 3 * 200 = 600.
    Click(window, "OnMaxClick");
    Click(window, "OnAddClick");
    EXPECT_EQ(window->GOrgianlNumText->GetText(), "9");
    Picture("bag_dismantle.png");
    Click(window, "OnConfirmClick");
    Refuse();
    EXPECT_EQ(server.Count<LobbyDismantleGoodsReq>(), 0);
    server.Answer<LobbyDismantleGoodsReq>(LobbyDismantleGoodsRep::Data{.returnGoodId = 2301, .returnGoodNum = 600});
    Click(window, "OnConfirmClick");
    Agree();
    EXPECT_EQ(server.Last<LobbyDismantleGoodsReq>()->portionNum, 3);
    EXPECT_TRUE(IsOpen<PanelGoodsResultShowDialog>());
    EXPECT_FALSE(IsOpen<PanelDismantleMain>());

    UIManager::Instance()->RemoveAllPopPanel();
    // Two parts are less than one portion of 3, so the confirm button is grey from the start.
    const auto few = Open<PanelDismantleMain>(2005, 2, PanelDismantleMain::Dismantled());
    EXPECT_EQ(Page(few, "confirm_gray"), 1);
    Picture("bag_dismantle_few.png");
}
