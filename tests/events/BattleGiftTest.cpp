/*
 * Checks the window that sells packs of gifts for a battlefield, against a server whose replies
 * the tests set. Packs are paid for in gems, in real money or in goods that gems can make up for.
 * The fixture prepares two packs and one bag; each test opens the window, pays and then looks at
 * both the requests sent and the window. A reply given with Answer has to be in place before the
 * click that asks for it, while Send pushes a message unasked.
 */
#include "client/events/battlegift/PanelBattleGift.h"
#include "client/session/player/PlayerManager.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/PayManager.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/GoodType.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/shop.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/WithStore.h"

// On battlefield 4, in the sixth level there.
class BattleGiftTest : public WithStore {
protected:
    BattleGiftTest()
    {
        Session::RoleData->gem = 500;
        SkeinManager::LoadPackage(SkeinManager::Icons);
        Session::EnterBattleData->battleId = 4;
        Object::Make("players")->Add<PlayerManager>();
        PlayerManager::MainPlayer()._level = 6;
        // Pack 9 is sold for gems alone. Pack 8 wants four of item 2411, of which the bag below
        // holds one, at 50 gems for each that is missing.
        Content::SetRows<TBattlefieldGiftpackage>(
            {{.id = 9, ._name = "Star", .diamond = 60, .sceneId = 4},
             {.id = 8, ._name = "Box", .sceneId = 5, .itemNum = 4, .itemId = 2411}});
        // With the player at level 6, the rewards of levels 1 and 5 can be taken and those of
        // level 10 can't.
        Content::SetRows<TBattlefieldGiftpackageInfo>(
            {{9, 1, "2001,5|2002,1"}, {9, 5, "2001,5|2002,1"}, {9, 10, "12,60"}});
        Content::SetRows<TLobbyShop>({{.id = 2411, .originalPrice = 50}});
        server.Answer<LobbyBagListReq>(
            LobbyBagListRep::Data{.itemList = {Share(OfficerBagBean{.itemId = 2411, .itemNum = 1})}});
        Tell(false, {});
    }
    // Puts the level back to 0, so that the 6 doesn't carry over into a later test.
    ~BattleGiftTest() override { PlayerManager::MainPlayer()._level = 0; }

    // Replaces the reply for the next time the window asks for the list; a window that is open
    // learns nothing from this call itself.
    void Tell(bool isBought, std::vector<int32_t> taken)
    {
        server.Answer<GiftPackageRecieveListReq>(
            GiftPackageRecieveListRep::Data{.recieveList = std::move(taken), .bought = isBought});
    }
};

TEST_F(BattleGiftTest, APackGivesSomethingForEachLevel)
{
    const auto window = Open<PanelBattleGift>(9);
    EXPECT_EQ(Text(window->TitleText), "Star");
    Picture("battle_gift.png");
    server.Answer<GiftPackageBuyReq>(GiftPackageBuyRep::Data());
    Click(window, "OnBuyClick");
    Tell(true, {});
    Click(Opened<PanelConsumeDialog>(), "PayBtn");
    // Pack 9 asks for no items, so the request has no goods to name.
    EXPECT_TRUE(server.Last<GiftPackageBuyReq>()->goodsMap.empty());

    const auto levels = window->ItemList->Owner().GetAllBelow<PanelBattleGiftItem>();
    ASSERT_EQ(levels.size(), 3);
    // A refusal has to end in a notice, without the dialog that shows rewards.
    server.Answer<GiftRecieveReq>(GiftRecieveRep::Data{.code = 1309});
    Click(levels[0], "OnBtnGetClick");
    EXPECT_EQ(TakeNotice(), "There is no more of this.");
    EXPECT_FALSE(IsOpen<PanelGoodsResultShowDialog>());
    server.Answer<GiftRecieveReq>(GiftRecieveRep::Data());
    // Set before the click, because the window takes the state of its levels from the list and not
    // from the reply to the claim.
    Tell(true, {1, 5});
    Click(levels[1], "OnBtnGetClick");
    // The click on level 5 claims level 1 as well; level 10 isn't reached at level 6.
    EXPECT_EQ(server.Last<GiftRecieveReq>()->levels, (std::vector<int32_t>{1, 5})) << "all at once";
    EXPECT_EQ(levels[1]->Panel->GetController("Contr_GetState")->GetSelectedIndex(), PanelBattleGiftItem::Taken);
    Pass(1);
    // Equal goods of both levels are added up: 5 + 5 boxes and 1 + 1 orders.
    EXPECT_EQ(Texts(Opened<PanelGoodsResultShowDialog>()->RewardList), (Lines{"10  Supply box", "2  Market order"}));
    UIManager::Instance()->RemovePopupPanel<PanelGoodsResultShowDialog>();
    Picture("battle_gift_taken.png");
    EXPECT_EQ(server.Count<LobbyBagListReq>(), 1);
}

TEST_F(BattleGiftTest, APackThatIsPaidForIsNotSoldAgainBeforeItArrives)
{
    Content::SetRows<TBattlefieldGiftpackage>({{.id = 9, ._name = "Star", .dollar = 5, .sceneId = 4}});
    // The price of 4.99 differs from the 5 in the table, which shows that the window displays what
    // the store tells.
    const GemItemBean pack{
        .itemId = 5, ._waresId = "w5", .price = 4.99, .type = Catalogue::Battle_gift, .productId = 9};
    server.Answer<GetGemShopReq>(GetGemShopRep::Data{.gemItems = {Share(pack)}});
    const auto window = Open<PanelBattleGift>(9);
    ASSERT_TRUE(Wait([&] { return Text(window->CostText) == "EUR 4.99"; }));
    Click(window, "OnBuyClick");
    // The list still answers that the pack isn't bought, as the constructor set it, so the payment
    // alone has to hide the price.
    EXPECT_TRUE(Wait([&] { return !IsShown(window->CostText); }));
}

// The store was slow: the lobby has credited the pack while its window is open.
TEST_F(BattleGiftTest, APackThatArrivesLateIsNotSoldAgain)
{
    Session::Battle = Object::Make("battle")->Add<SessionPlayer>();
    // Ties the paid item 5 to pack 9; the lobby's message below names only the item.
    Content::SetRows<TPayPrototype>({{.itemId = 5, .type = Catalogue::Battle_gift, .productId = 9}});
    const auto window = Open<PanelBattleGift>(9);
    server.Send(LobbySynPoolRep::Data{._sessionId = "S", .payItemId = 5});
    Settle();
    EXPECT_EQ(server.Count<RefreshGiftReq>(), 1) << "the battle learns of it";
    server.Send(GiftPackageRecieveListRep::Data{.bought = true});
    Settle();
    EXPECT_FALSE(IsShown(window->CostText));
}

TEST_F(BattleGiftTest, GemsPayForGoodsThatAreMissing)
{
    const auto window = Open<PanelBattleGift>(8);
    EXPECT_EQ(Text(window->CostText), "1/4");
    server.Answer<GiftPackageBuyReq>(GiftPackageBuyRep::Data());
    Click(window, "OnBuyClick");
    Click(Opened<PanelConsumeDialog>(), "PayBtn");
    const auto request = server.Last<GiftPackageBuyReq>();
    EXPECT_EQ(request->goodsMap[2411], 1);
    // Three are missing: (4 - 1) * 50 = 150 gems.
    EXPECT_EQ(request->goodsMap[GT_DIAMOND], 150);

    server.Answer<LobbyBagListReq>(LobbyBagListRep::Data{});
    UIManager::Instance()->RemoveAllPopPanel();
    Click(Open<PanelBattleGift>(8), "OnBuyClick");
    Click(Opened<PanelConsumeDialog>(), "PayBtn");
    const auto forGems = server.Last<GiftPackageBuyReq>();
    // The item has to be named in the request even when the bag has none of it.
    EXPECT_TRUE(forGems->goodsMap.Get(2411)) << "with 0 of them";
    // With an empty bag all four are paid for: 4 * 50 = 200.
    EXPECT_EQ(forGems->goodsMap[GT_DIAMOND], 200);
}

TEST_F(BattleGiftTest, WhatTheStoreLacksCostsGems)
{
    Content::SetRows<TBattlefieldGiftpackage>({{.id = 9, ._name = "Star", .diamond = 60, .dollar = 5, .sceneId = 4}});
    // The pack has both prices, but the store lists no item for it, so the window falls back to
    // the 60 gems.
    server.Answer<GetGemShopReq>(GetGemShopRep::Data());
    server.Answer<GiftPackageBuyReq>(GiftPackageBuyRep::Data());
    const auto window = Open<PanelBattleGift>(9);
    EXPECT_EQ(Text(window->CostText), "60");
    Click(window, "OnBuyClick");
    Click(Opened<PanelConsumeDialog>(), "PayBtn");
    EXPECT_EQ(server.Count<GiftPackageBuyReq>(), 1);
}
