/*
 * Opens the dialogs for numbers, rewards, missions and menus, plays clicks and keys, and compares
 * the shown texts and the callbacks' results with what is expected. The fixture is the player
 * state while a test runs and counts requests for the purse. Received reads the reward list of the
 * result dialog, which must be open at that time. Its rows appear over time unless the
 * GoodsResultShowEffect switch is false.
 */
#include "client/core/GameSwitches.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/PanelCommonMenuDialog.h"
#include "client/ui/boxes/PanelPopMenu.h"
#include "client/ui/goods/GoodsOperateBase.h"
#include "client/ui/goods/PanelChangeNumDialog.h"
#include "client/ui/goods/PanelGoodsResultShowDialog.h"
#include "client/ui/goods/PanelTaskComplete.h"
#include "config/tables/goods.h"
#include "config/tables/mission.h"
#include "config/tables/officer.h"
#include "config/tables/policy.h"
#include "config/tables/role.h"
#include "tests/fixtures/ClientTest.h"
#include "tests/fixtures/Content.h"
#include "toolkit/stage/Stage.h"
#include "tools/folders/Folders.h"

// Keeps a total at 5 for each piece. Nothing else updates total, so OnNumberChanged has to run for
// typed numbers too.
class PanelBuy : public GoodsOperateBase {
public:
    void SetData(int32_t goods, int32_t least, int32_t most) { InitPanel(goods, 4, least, most, false); }
    int32_t total = 0;

protected:
    void OnNumberChanged() override { total = OperateNum() * 5; }
};
PANEL(PanelBuy, nodes(GoodIconLoader, InputText), clicks(OnSubtractionClick, OnAddClick));

class DialogsTest : public ClientTest, protected PlayerState {
protected:
    DialogsTest()
    {
        PlayerState::Set(this);
        Content::Add(InSource("tests/fixtures/content"));
    }
    // The global state points at this object, so it is cleared before the object goes, and a
    // switch set by one test doesn't reach the next.
    ~DialogsTest() override
    {
        GameSwitches::Set("{}");
        PlayerState::Set(nullptr);
    }
    void RequestPurse() override { purseRequests++; }

    Lines Received() const { return Texts(Opened<PanelGoodsResultShowDialog>()->RewardList); }

    int purseRequests = 0;
};

TEST_F(DialogsTest, ANumberStaysWithinItsLimits)
{
    Content::SetRows<TGoods>(
        {{.id = 1, ._name = "Kit"}, {.id = 2, ._name = "Part", ._vKey = "skin_fragment", .vVal = 5}});
    // A number outside the limits moves to the nearest one: 25 becomes 10 and 0 becomes 1. If most
    // is below least, as with 3 and 2, least wins. The fragment, goods 2, is capped by its vVal of
    // 5 although most is 10, and 99999999999, too large for 32 bits, ends at 10 instead of
    // wrapping.
    const struct {
        int32_t goods, least, most;
        const char* typed;
        int32_t number;
    } cases[] = {
        {1, 1, 10, "25", 10}, {1, 1, 10, "0", 1}, {1, 3, 2, "9", 3}, {2, 1, 10, "8", 5}, {1, 1, 10, "99999999999", 10}};
    for (const auto& each : cases) {
        const Ref<PanelBuy> panel = Open<PanelBuy>(each.goods, each.least, each.most);
        panel->InputText->SetText("");
        Type(panel->InputText, each.typed);
        EXPECT_EQ(Text(panel->InputText), std::to_string(each.number)) << each.typed;
        EXPECT_EQ(panel->total, each.number * 5);
        UIManager::Instance()->RemoveAllPopPanel();
    }
    const Ref<PanelBuy> panel = Open<PanelBuy>(1, 1, 2);
    Lines numbers;
    // From 1 with a most of 2, the second click on add and the second on subtraction change
    // nothing.
    for (const char* click : {"OnAddClick", "OnAddClick", "OnSubtractionClick", "OnSubtractionClick"}) {
        Click(panel, click);
        numbers.push_back(Text(panel->InputText));
    }
    EXPECT_EQ(numbers, (Lines{"2", "2", "1", "1"}));

    int32_t chosen = -1;
    const std::function<void(int32_t)> choose = [&chosen](int32_t number) { chosen = number; };
    const auto dialog = Open<PanelChangeNumDialog>(12, choose);
    Picture("change_number.png");
    Click(dialog, "OnConfirmClick");
    EXPECT_EQ(chosen, 12);
    Type(Open<PanelChangeNumDialog>(12, choose)->GCountInput, "400");
    // Enter does the same as the confirm button, here with the typed 400 in place of the offered
    // 12.
    ui::Stage::Take({.kind = engine::InputEvent::Kind::KeyDown, .key = engine::Key::Enter});
    EXPECT_EQ(chosen, 400);
}

TEST_F(DialogsTest, WhatWasReceivedAppearsPieceByPiece)
{
    int closed = 0;
    const auto open = [&] {
        // Six entries make five rows, as 2003 has a count of 0. Its turn still passes: two rows
        // are there after 0.4 seconds and still two after 0.7.
        UIManager::Instance()->ShowGoodsResultShowDialog(
            {{2001, 1}, {2002, 2}, {2003, 0}, {2004, 4}, {2006, 1}, {13, 500}}, [&closed] { closed++; });
        Pass(0.1);
    };
    open();
    EXPECT_EQ(Received(), Lines{"1  Supply box"});
    Pass(0.3);
    EXPECT_EQ(Received(), (Lines{"1  Supply box", "2  Market order"}));
    // Nothing appears for none of it, but in its time.
    Pass(0.3);
    EXPECT_EQ(Received().size(), 2u);
    // While rows are still to come, a click shows them all and leaves the dialog open; a later
    // click closes it and runs the callback.
    Click(Opened<PanelGoodsResultShowDialog>(), "OnRewardClick");
    EXPECT_EQ(Received().size(), 5u);
    EXPECT_EQ(closed, 0);
    Pass(0.5);
    Picture("received.png");
    Click(Opened<PanelGoodsResultShowDialog>(), "OnRewardClick");
    EXPECT_FALSE(IsOpen<PanelGoodsResultShowDialog>());
    EXPECT_EQ(std::pair(closed, purseRequests), std::pair(1, 1));

    GameSwitches::Set(R"({"GoodsResultShowEffect": false})");
    open();
    EXPECT_EQ(Received().size(), 5u);
    UIManager::Instance()->RemovePopupPanel(); // by the back key
    EXPECT_EQ(closed, 2);
    // With nothing to show the callback still runs, before the call returns, so a caller waiting
    // for it goes on.
    UIManager::Instance()->ShowGoodsResultShowDialog({}, [&closed] { closed++; });
    EXPECT_EQ(closed, 3);
}

TEST_F(DialogsTest, AnExchangeMayBringAnything)
{
    GameSwitches::Set(R"({"GoodsResultShowEffect": false})");
    Content::SetRows<TLobbyAchievementMetal>({{.id = 7, ._name = "Iron star"}});
    Content::SetRows<TPolicy>({{.id = 3, ._name = "Blockade"}});
    Content::SetRows<TOfficerInfoNew>({{.id = 9, ._name = "Vera Lind"}});
    LobbyExchangeGoodsRep::Data reply{.money = 5, .exp = 8};
    reply.goods[2002] = 1;
    // The key 16777223 leads to row 7 of TLobbyAchievementMetal, the Iron star, and not to a row
    // of goods.
    reply.goods[(1 << 24) + 7] = 1;
    reply.policy[3] = 2;
    reply.officers[9] = 1;
    Open<PanelGoodsResultShowDialog>(reply);
    Pass(0.1);
    EXPECT_EQ(Received(), (Lines{"5  Gold", "8  Rank experience", "1  Market order", "1  Iron star", "2  Blockade",
                                 "1  Vera Lind"}));
}

TEST_F(DialogsTest, AMissionIsSubmittedWithItsRewards)
{
    // Only pairs with both an id and a number become rows: the second has a number alone and the
    // third an id alone, so the first and fourth remain.
    const Mission mission{._name = "Take the bridge",
                          .rewardId1 = 13,
                          .rewardNum1 = 10,
                          .rewardNum2 = 3,
                          .rewardId3 = 12,
                          .rewardId4 = 2001,
                          .rewardNum4 = 1};
    int submitted = 0;
    const auto submit = [&submitted] { submitted++; };
    Open<PanelTaskComplete>(mission, submit);
    UIManager::Instance()->RemoveAllPopPanel();
    EXPECT_EQ(submitted, 0);
    const auto panel = Open<PanelTaskComplete>(mission, submit);
    EXPECT_EQ(Texts(panel->RewardList), (Lines{"10  Gold", "1  Supply box"}));
    Picture("mission.png");
    Click(panel, "OnRewardClick");
    EXPECT_EQ(submitted, 1);
}

TEST_F(DialogsTest, AMenuTellsWhatWasChosen)
{
    std::vector<std::pair<int32_t, std::string>> chosen;
    const auto open = [&](Vector2 place) {
        const auto menu = UIManager::Instance()->ShowCommonPopUpMenu(
            place, {"MISSION_CLAIM", "OFFICER_DETAIL_Second", "MsgBox_OK"},
            [&chosen](int32_t index, const std::string& key) { chosen.emplace_back(index, key); });
        Settle();
        return menu;
    };
    auto menu = open({1900, 1060});
    EXPECT_EQ(Texts(menu->GItemList), (Lines{"Claim", "Officer", "OK"}));
    ClickItem(menu->GItemList, 1);
    // The first choice left the menu open for this second list, and a choice from the second
    // closes it whole.
    menu->ShowSecondMenu(1, {"MsgBox_Cancel", "ERROR"},
                         [&chosen](int32_t index) { chosen.emplace_back(index, "second"); });
    Settle();
    Picture("menu.png");
    ClickItem(menu->GSecondItemList, 1);
    EXPECT_FALSE(menu);
    ClickItem(open({300, 300})->GItemList, 2);
    menu = open({300, 300});
    // Closing without a choice still calls back, with index -1 and an empty key.
    menu->OnCloseClick(*std::make_unique<ui::Event>());
    Settle();
    EXPECT_FALSE(menu);
    EXPECT_EQ(chosen, (std::vector<std::pair<int32_t, std::string>>{
                          {1, "OFFICER_DETAIL_Second"}, {1, "second"}, {2, "MsgBox_OK"}, {-1, ""}}));
}

TEST_F(DialogsTest, AMenuAtTheEdgeStaysOnTheScreen)
{
    int32_t chosen = -1;
    const auto menu = Open<PanelPopMenu>(Vector2(1900, 1060), Lines{"All tanks", "All aircraft", "All ships"},
                                         [&chosen](int32_t index) { chosen = index; });
    // The place lies near the lower right corner, where a list has little room to the right or
    // below.
    const Rect list = menu->ItemList->OnStage(), screen = menu->Panel->OnStage();
    EXPECT_LE(list.Right(), screen.Right());
    EXPECT_LE(list.Bottom(), screen.Bottom());
    Picture("pop_menu.png");
    ClickItem(menu->ItemList, 1);
    EXPECT_EQ(chosen, 1);
    EXPECT_FALSE(IsOpen<PanelPopMenu>());
}
