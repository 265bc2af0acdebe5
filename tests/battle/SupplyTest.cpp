/*
 * Checks the window through which a city hands food and bullets to troops. The fake server answers
 * the request for the list, the window sorts and counts what it got, and the request it sends in
 * the end is compared with what was picked. Further tests open it by command after the city has
 * left the map, switch between long lists, and answer with an alliance's kind of list. The answer
 * has to be set before the window opens, since opening it sends the request.
 */
#include "client/battle/supply/PanelTroopSupplyMain.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/settings.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/login.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"

// How a city supplies troops.
class SupplyTest : public InBattle {
protected:
    const MapObjId city = Id(Me, 40);

    // Both stocks are out of 100, so an army lacks 100 less the number given; bullets are full
    // unless a test says otherwise.
    static Shared<ArmySupplyBean> Army(int32_t instance, int32_t food, int32_t bullet = 100)
    {
        return Share(ArmySupplyBean{.id = Id(Me, instance),
                                    .weaponType = 1003,
                                    ._name = "No. " + std::to_string(instance),
                                    ._roleName = "Ann",
                                    .food = food,
                                    .maxfood = 100,
                                    .bullet = bullet,
                                    .maxbullet = 100,
                                    .armyLevel = 1});
    }
};

TEST_F(SupplyTest, ACityFillsUpTheHungryFirst)
{
    SupplyListRes::Data list{.id = city,
                             .food = 100,
                             .bullet = 5,
                             .myList = {Army(1, 20), Army(2, 19), Army(3, 100, 90), Army(4, 100, 3)},
                             .alliesList = {Army(9, 50)}};
    server.Answer<SupplyListReq>(list);
    // The window's callback holds a reference to this counter, which shows later that it ran
    // exactly once.
    int ended = 0;
    auto window = Open<PanelTroopSupplyMain>(city, 1, [&ended] { ended++; });
    const auto page = [&](const char* name) { return window->MainPageCom->GetController(name)->GetSelectedIndex(); };
    // No. 2 with 19 food comes first and No. 4 with 3 bullets second, both ahead of No. 1 with 20
    // food. So neither food alone nor the smallest stock decides the order.
    EXPECT_EQ(Text(window->GItemList->GetChild(0)).substr(0, 5), "No. 2");
    EXPECT_EQ(Text(window->GItemList->GetChild(1)).substr(0, 5), "No. 4");
    ClickItem(window->GItemList, 1);
    EXPECT_EQ(Text(window->GBulletText), "-5") << "97 lack, and there are no more";
    EXPECT_EQ(Text(window->GFoodText), "0");
    // The four lack 161 food together but the city has 100, so the cost shown stops at 100.
    Click(window, "OnSelectedAllClick");
    EXPECT_EQ(Text(window->GSelectedCountText), "4/4");
    EXPECT_EQ(Text(window->GFoodText), "-100") << "80 and 81 lack";
    Picture("supply.png");

    // The other list takes nothing along.
    Click(window->TabCom->GetChild(1));
    EXPECT_EQ(Text(window->GSelectedCountText), "0/1");
    EXPECT_EQ(page("SelectAll_State"), 0);
    list.alliesList.clear();
    // The same message arrives again while the window is open on the allies' list, which is now
    // empty; the page and the count must follow at once.
    Tell(list);
    EXPECT_EQ(page("Troops_IsExist"), 2);
    EXPECT_EQ(Text(window->GSelectedCountText), "0/0");
    Click(window->TabCom->GetChild(0));
    // All four were selected before the change of lists. The request below names No. 2 alone, so
    // that selection did not come back with the first list.
    ClickItem(window->GItemList, 0);
    Click(window, "OnSupplyClick");
    EXPECT_EQ(server.Last<MultiSupplyReq>()->srcId, city);
    EXPECT_EQ(server.Last<MultiSupplyReq>()->armyList, std::vector{Id(Me, 2)});
    EXPECT_EQ(ended, 1);

    // Too small a city says so and asks for nothing.
    Content::SetRows<TFunctionOpenLimit>({{.id = 3, ._value = "4"}});
    // Earlier windows have asked already, so later counts are compared with this one and not with
    // zero.
    const int asked = server.Count<SupplyListReq>();
    window = Open<PanelTroopSupplyMain>(city, 3);
    EXPECT_EQ(Text(window->GLockedText), "A city supplies troops from level 4 on.");
    EXPECT_EQ(server.Count<SupplyListReq>(), asked);
    // Level 3 is below the limit of 4 and was refused. Ship, given in the place of the level, is
    // not held to the limit and asks once more.
    Open<PanelTroopSupplyMain>(city, PanelTroopSupplyMain::Ship);
    EXPECT_EQ(server.Count<SupplyListReq>(), asked + 1);
}

TEST_F(SupplyTest, ACitySuppliesAlsoWhileThePlayerLooksElsewhere)
{
    constexpr int32_t Supply = 53;
    Tell(SynRoleInfo::Data{.roleId = Me, .cities = {Share(CityInfo{.id = city, .level = 1})}});
    Enter({Unit(city, {Meadow.x, Meadow.z + 40}, 2005)});
    Select(city.instance);
    // The city is selected and then taken off the map, while the player's own list of cities still
    // has it. The command must open the window without the map object.
    Tell(MoveToLeave::Data{.leaveList = {city}});
    CommandManager::Instance()->InvokeCmd(Supply);
    EXPECT_TRUE(IsOpen<PanelTroopSupplyMain>());
}

TEST_F(SupplyTest, AlliedTroopsBeginWithTheHungriest)
{
    SupplyListRes::Data list{.id = city};
    // Both lists are equally long, so a scroll position kept from the first would also fit the
    // second. Changing the tab has to return to the top by itself.
    for (int32_t i = 1; i <= 30; i++) {
        list.myList.push_back(Army(i, 50));
        list.alliesList.push_back(Army(100 + i, 50));
    }
    server.Answer<SupplyListReq>(list);
    const auto window = Open<PanelTroopSupplyMain>(city, 1);
    ExpectFromTop(window->GItemList, [&] { Click(window->TabCom->GetChild(1)); });
}

TEST_F(SupplyTest, AnAllianceSuppliesTroopsToo)
{
    // This hides the fixture's city: the owner here is a number with 2 in the bits from 60 up, not
    // the player.
    const MapObjId city{.owner = int64_t{2} << 60, .instance = 5};
    // The request is the usual one but the answer is of another type. The window has to fill its
    // list from it and also stop waiting.
    server.Answer<SupplyListReq>(GangSupplyListRes::Data{.id = city, .food = 100, .myList = {Army(1, 20)}});
    const auto window = Open<PanelTroopSupplyMain>(city, 1);
    EXPECT_EQ(Text(window->GSelectedCountText), "0/1");
    EXPECT_FALSE(Waiting::IsAny()) << "nothing else will come";
}
