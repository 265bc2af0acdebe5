/*
 * Plays the morale window from the server's side and the player's: a list is told, the window
 * shows what the troops would gain, and clicks send requests whose answers are prepared
 * beforehand. The same list is told again with a longer wait and at last serves as the answer that
 * closes the window. An answer has to be set before the click that asks for it.
 */
#include "client/battle/morale/PanelMoraleMain.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/PanelConsumeCrystalDialog.h"
#include "engine/Scene.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/ls/common.h"
#include "tests/fixtures/InBattle.h"

class MoraleTest : public InBattle {
protected:
    // The state is a member of the test, so the pointer to it is taken back before the member
    // dies.
    MoraleTest() { PlayerState::Set(&player); }
    ~MoraleTest() override { PlayerState::Set(nullptr); }

private:
    struct : PlayerState {
        Purse GetPurse() override { return {.diamond = 30, .crystal = 50, .money = 5000}; }
    } player;
};

TEST_F(MoraleTest, MoraleIsRaisedForMoneyAndTheWaitEndsForCrystals)
{
    const auto troop = [](const char* name, int32_t now, int32_t more, int32_t most = 100) {
        return Share(
            ArmyMoraleBean{.weaponType = 1003, ._name = name, .curMorale = now, .morale = more, .maxMorale = most});
    };
    // 3 of 200 is 1.5 percent and 1 of 200 is 0.5. Rounded to even they give 2 and 0, so 2 in sum;
    // the ally's 20 of 100 makes it 22.
    MoraleListRep::Data list{.id = Id(Me, 1),
                             .lastTime = 1000,
                             .moraleAutoSwitch = false,
                             .myList = {troop("One", 0, 3, 200), troop("Two", 99, 1, 200)},
                             .alliesList = {troop("Ally", 50, 20)},
                             ._nums = "1,300"};
    int ends = 0;
    const auto window = Open<PanelMoraleMain>(Id(Me, 1), [&] { ends++; });
    Tell(list);
    EXPECT_EQ(Text(window->GTotalAddText), "2%") << "halves go to the even neighbour";
    Click(window->GAutoBtn);
    EXPECT_EQ(window->GItemList->CountChildren(), 3);
    EXPECT_EQ(Text(window->GTotalAddText), "22%");
    EXPECT_TRUE(server.Last<MoraleSwitchReq>()->autotoggle);
    EXPECT_EQ(Text(window->TitleResourceCom), "5000  50  30");
    Picture("morale.png");

    // A refused order leaves the window open, whatever lists come later.
    server.Answer<AddMoraleReq>(RequestRes::Data{.reqType = AddMoraleReq::PROTOCOL_TYPE, .ret = 1101});
    Click(window, "OnAddMoraleClick");
    Agree();
    Settle();
    EXPECT_EQ(server.Last<AddMoraleReq>()->armyList.size(), 2u);
    TakeNotice();
    // In milliseconds this is one short of three minutes, so two whole minutes are paid for, and
    // Pass(180) below outlasts the wait.
    list.lastTime = 179'999;
    Tell(list);
    EXPECT_TRUE(IsOpen<PanelMoraleMain>());
    Picture("morale_waits.png");

    server.Answer<RemoveMoraleTimeReq>(RemoveMoraleTimeRep::Data{});
    Click(window, "OnAddMoraleClick");
    const auto price = Scene::Get<PanelConsumeCrystalDialog>();
    ASSERT_TRUE(price);
    EXPECT_NE(Text(price->Panel).find("10"), std::string::npos) << "two whole minutes";
    UIManager::Instance()->RemovePopupPanel();
    Pass(180);
    server.Answer<AddMoraleReq>(list);
    Click(window, "OnAddMoraleClick");
    Agree();
    Settle();
    EXPECT_FALSE(IsOpen<PanelMoraleMain>());
    EXPECT_EQ(ends, 1);
}
