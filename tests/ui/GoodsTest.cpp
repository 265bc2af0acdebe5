/*
 * Compares the texts and places of goods icons, first-win rewards, tips and the crystal payment
 * dialog with what table rows and counts call for. The fixture is also the player state and holds
 * a purse of 30 crystals, against which costs are measured. Rows have to be set before a component
 * gets its data, and Settle has to run before places are read.
 */
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/PanelConsumeCrystalDialog.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelGoodsTip.h"
#include "client/ui/goods/PanelPartFlagGoods.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/GoodType.h"
#include "config/tables/battlefield_reward.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"

#include <gmock/gmock.h>

class GoodsTest : public ClientTest, protected PlayerState {
protected:
    GoodsTest() { PlayerState::Set(this); }
    ~GoodsTest() override { PlayerState::Set(nullptr); }

    Purse GetPurse() override { return {.crystal = 30}; }

    Ref<PanelPartGoods> Icon(int32_t id, int32_t count)
    {
        const auto icon = SkeinTools::CreateGComponentWithScript<PanelPartGoods>();
        icon->SetData(id, count);
        Settle();
        return icon;
    }
};

TEST_F(GoodsTest, AnIconTellsCountNameAndTimeLeft)
{
    // countDownShow chooses the source of the time: with 1 it is countDown in hours, so 120 reads
    // 5D; with 2 it is vVal in minutes, so 90 reads 1H30M and -1 reads For ever. Type 9 has no
    // row, and its goods still show count and name.
    Content::SetRows<TGoodsType>({{.id = 1}, {.id = 2, .countDownShow = 1}, {.id = 3, .countDownShow = 2}});
    Content::SetRows<TGoods>({{.id = 1, ._name = "Steel", .goodsType = 1, .countDown = 5},
                              {.id = 2, ._name = "Truce", .goodsType = 2, .countDown = 2},
                              {.id = 3, ._name = "Frame", .goodsType = 2, .countDown = 120},
                              {.id = 4, ._name = "Boost", .goodsType = 3, .vVal = 90},
                              {.id = 5, ._name = "Medal", .goodsType = 3, .vVal = -1},
                              {.id = 6, ._name = "Box", .goodsType = 9},
                              {.id = GT_EXP, ._name = "Experience", .goodsType = 1}});
    GoodsManager::ExpRate = 1.5f;
    // A count of 0 leaves the name alone, and experience is multiplied by the rate and cut: 3 *
    // 1.5 = 4.5 reads 4.
    const struct {
        int32_t id, count;
        const char* text;
    } cases[] = {{1, 7, "7  Steel"},        {1, 0, "Steel"},
                 {2, 1, "1  2H0M  Truce"},  {3, 1, "1  5D  Frame"},
                 {4, 1, "1  1H30M  Boost"}, {5, 1, "1  For ever  Medal"},
                 {6, 1, "1  Box"},          {GT_EXP, 3, "4  Experience"}};
    for (const auto& each : cases)
        EXPECT_EQ(Text(Icon(each.id, each.count)->Panel), each.text);
    // The rate is static and would carry over into later tests.
    GoodsManager::ExpRate = 1;

    // An unknown id is logged, shows its count alone and opens no tip.
    Expect("id = 77");
    const Ref<PanelPartGoods> unknown = Icon(77, 2);
    EXPECT_EQ(Text(unknown->Panel), "2");
    unknown->Panel->Click();
    EXPECT_FALSE(UIManager::Instance()->Popuping());
}

TEST_F(GoodsTest, AFirstWinGivesMoreOfSomeRewards)
{
    Content::SetRows<TBattlefieldFirstWin>({{.id = 1, ._goodsId = "44|2004", .multiple = 3}});
    // Row 1 triples the goods in its list. Goods 4 gains nothing from the 44 there, so ids are
    // compared whole, and first win 2 has no row. The component is used again, so the x3 of the
    // first case has to go, too.
    const struct {
        int32_t goods, firstWin;
        const char* text;
    } cases[] = {{2004, 1, "5  1D  Truce  x3"}, {4, 1, "5  Rare metal"}, {2004, 2, "5  1D  Truce"}};
    const auto reward = SkeinTools::CreateGComponentWithScript<PanelPartFlagGoods>();
    reward->Panel->SetPlace({900, 400});
    for (const auto& each : cases) {
        reward->SetData(each.goods, 5, each.firstWin);
        Settle();
        EXPECT_EQ(Text(reward->Panel), each.text);
        if (each.goods == 2004 && each.firstWin == 1) Picture("first_win.png");
    }
}

// In each corner of the screen there is room on another side.
TEST_F(GoodsTest, ATapTellsMoreNextToTheIcon)
{
    const Ref<PanelPartGoods> icon = Icon(2004, 1);
    for (const Vector2 place : {Vector2(100, 100), Vector2(1700, 100), Vector2(100, 850), Vector2(1700, 850)}) {
        icon->Panel->SetPlace(place);
        icon->Panel->Click();
        Settle();
        const Ref<PanelGoodsTip> tip = Opened<PanelGoodsTip>();
        EXPECT_THAT(Text(tip->Panel), testing::StartsWith("Truce  For a time  Nobody may attack your city"));
        const Rect box = tip->Bg->OnStage(), target = icon->Panel->OnStage();
        const Vector2 middle{target.x + target.width / 2, target.y + target.height / 2};
        // The tip has a corner at the icon's middle and spreads to the roomier side: from (1700,
        // 850) its right and bottom edges lie there, from (100, 100) its left and top ones.
        EXPECT_NEAR(place.x > 1000 ? box.Right() : box.x, middle.x, 1);
        EXPECT_NEAR(place.y > 500 ? box.Bottom() : box.y, middle.y, 1);
        if (place == Vector2(100, 100)) Picture("goods_tip.png");
        Click(tip, "OnCloseClick");
        EXPECT_FALSE(IsOpen<PanelGoodsTip>());
    }
}

static std::string Repeat(const char* sentence, int times)
{
    std::string text;
    while (times-- > 0)
        text += sentence;
    return text;
}

TEST_F(GoodsTest, ALongTipBeginsOnTheScreen)
{
    const Ref<PanelPartGoods> icon = Icon(2004, 1);
    icon->Panel->SetPlace({100, 560});
    // In the lower half a tip grows upwards, and eighty sentences could take it past the top edge.
    Goods goods;
    goods._name = "Truce", goods._description = Repeat("Nobody may attack. ", 80);
    const auto tip = Open<PanelGoodsTip>(goods, icon->Panel);
    Settle();
    EXPECT_GE(tip->Bg->OnStage().y, 0);
}

TEST_F(GoodsTest, ALongQuestionLeavesItsPriceAboveTheButtons)
{
    const auto dialog = Open<PanelConsumeCrystalDialog>(Repeat("Finish the tank now? ", 30), 50, [] {});
    Settle();
    EXPECT_LE(dialog->GTargetCostText->OnStage().Bottom(), dialog->Panel->OnStage().Bottom() - 140);
    Picture("long_question.png");
}

TEST_F(GoodsTest, APaymentInCrystalsTellsWhatIsLacking)
{
    int paid = 0;
    // With 30 crystals in the purse, 50 lacks 20 and adds a line about gems, 30 is just enough,
    // and 0 reads Free.
    const struct {
        int32_t cost;
        const char* text;
    } cases[] = {{50, "x50  Pay with gems  20  20"}, {30, "x30"}, {0, "Free"}};
    for (const auto& each : cases) {
        const auto dialog = Open<PanelConsumeCrystalDialog>("Finish the tank now?", each.cost, [&paid] { paid++; });
        EXPECT_EQ(Text(dialog->Panel),
                  std::string("Please confirm  Finish the tank now?  ") + each.text + "  Cancel  OK");
        if (each.cost == 50) Picture("crystals.png");
        // The case of 30 is cancelled, so three dialogs make two payments.
        Click(dialog, each.cost == 30 ? "OnCancelClick" : "OnConfirmClick");
        EXPECT_FALSE(IsOpen<PanelConsumeCrystalDialog>());
    }
    EXPECT_EQ(paid, 2);
}
