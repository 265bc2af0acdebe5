/*
 * Checks the windows through which a player manages cities and troops: village owners, emblems,
 * emotes, morale and leadership study. The fixture supplies a purse with fixed sums. OpenFor opens
 * a window and hands it its data, while the server's part is played either by prepared answers,
 * which requests pick up, or by messages told directly. The tests then click through the window
 * and check its texts, the requests it sent and whether it is still open.
 */
#include "client/battle/affairs/PanelLeaderImprovementMain.h"
#include "client/battle/affairs/PanelLeaderImprovementResItem.h"
#include "client/battle/cities/PanelChangeOwnerMain.h"
#include "client/battle/cities/PanelCityFrameDialog.h"
#include "client/battle/emotes/PanelExpressionMain.h"
#include "client/battle/morale/PanelMoraleItem.h"
#include "client/battle/morale/PanelMoraleMain.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/PanelConsumeCrystalDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "config/GoodType.h"
#include "config/tables/officer.h"
#include "config/tables/territory.h"
#include "engine/Clock.h"
#include "engine/Scene.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/ls/common.h"
#include "tests/battle/HudTest.h"
#include "tests/fixtures/Content.h"

// What a player does with his cities, and with what stands around them.
class CityWindowsTest : public HudTest {
protected:
    CityWindowsTest() { PlayerState::Set(&player); }
    // The global pointer leads to a member of this fixture. It is cleared here because the body of
    // a destructor runs before the members are destroyed, and the next test would otherwise find a
    // dangling pointer.
    ~CityWindowsTest() override { PlayerState::Set(nullptr); }

    template <class Window, class... Data>
    Ref<Window> OpenFor(Data&&... data)
    {
        const auto window = UIManager::Instance()->AddPopupPanel<Window>();
        // The window is already on the stack when it gets its data, and requests that this causes
        // are settled before the caller sees it.
        window->SetData(std::forward<Data>(data)...);
        Settle();
        return window;
    }

private:
    struct : PlayerState {
        Purse GetPurse() override { return {.crystal = 50, .money = 5000}; }
    } player;
};

TEST_F(CityWindowsTest, AVillageGoesToAnotherCity)
{
    const auto window = OpenFor<PanelChangeOwnerMain>(Id(Me, 4));
    const auto city = [](int32_t instance, const char* name) {
        return Share(OwnerCityInfo{.id = Id(Me, instance), ._name = name, .level = 3, .distance = 12, .affiliated = 2});
    };
    // The window belongs to village 4, so this list for village 5 must leave no trace in the texts
    // below.
    Tell(VillageOwnerInfoRes::Data{.id = Id(Me, 5), .cities = {city(7, "Elsewhere")}}); // of another village
    Tell(VillageOwnerInfoRes::Data{
        .id = Id(Me, 4), .curCityId = Id(Me, 1), .cities = {city(1, "Highfort"), city(2, "Newport")}});
    EXPECT_EQ(Texts(window->GCityList), (Lines{"Highfort  Lv.3  2  12", "Newport  Lv.3  2  12"}));
    EXPECT_EQ(Text(window->GCurOwnerText), "Highfort");
    EXPECT_EQ(window->Panel->GetController("Btn_Gray")->GetSelectedPage(), "on");
    ClickItem(window->GCityList, 1);
    Picture("change_owner.png");
    // The window has to survive the refusal with its choice intact, since the second round submits
    // without picking a city again.
    for (const int32_t code : {1101, 0}) {
        server.Answer<VillageOwnerChangeReq>(VillageOwnerChangeRes::Data{.code = code});
        Click(window, "OnSubmitClick");
        Settle();
        EXPECT_EQ(server.Last<VillageOwnerChangeReq>()->newCityId, Id(Me, 2));
        EXPECT_EQ(server.Last<VillageOwnerChangeReq>()->oldCityId, Id(Me, 1));
        EXPECT_EQ(IsOpen<PanelChangeOwnerMain>(), code != 0);
        EXPECT_EQ(TakeNotice().empty(), code == 0) << "a refusal says why";
    }
}

TEST_F(CityWindowsTest, AnEmblemIsChosen)
{
    Content::SetRows<TCityLogo>({{.id = 2, ._name = "Star", ._icon = "star", .sort = 5},
                                 {.id = 3, ._name = "Gear", ._icon = "gear", .sort = 2},
                                 {.id = 4, ._name = "Crown", ._icon = "crown", .flag = 1, .sort = 9}});
    server.Answer<OpenCityLogoListReq>(
        OpenCityLogoListRep::Data{.cityLogo = {{2, -5}, {3, 90'000'000}, {4, 0}, {99, -1}}, .usingCityLogo = 3});
    server.Answer<SaveCityLogoReq>(SaveCityLogoRep::Data{.code = 1101});
    const auto window = Open<PanelCityFrameDialog>();
    // Gear, with sort 2, stands before Star with 5, whereas Crown leads the list in spite of its
    // 9; it is the one with a flag.
    EXPECT_EQ(Texts(window->ItemList), (Lines{"Crown  Left: --", "Gear  Left: 1D1H", "Star  Left: for ever"}));
    Picture("emblems.png");
    Click(window, "OnSaveClick");
    Settle();
    // Nothing was clicked in the list, so the number comes from the emblem that the server named
    // as in use.
    EXPECT_EQ(server.Last<SaveCityLogoReq>()->iconId, 3) << "the one in use is chosen already";
    EXPECT_TRUE(IsOpen<PanelCityFrameDialog>());
    TakeNotice();
    ClickItem(window->ItemList, 2);
    server.Answer<SaveCityLogoReq>(SaveCityLogoRep::Data{});
    Click(window, "OnSaveClick");
    Settle();
    EXPECT_EQ(server.Last<SaveCityLogoReq>()->iconId, 2);
    EXPECT_FALSE(IsOpen<PanelCityFrameDialog>());
}

TEST_F(CityWindowsTest, AnEmoteWaitsForTheLastOne)
{
    // The bag holds the same item, 2201, that the emote answer names as its cost, and that is
    // where the 7 in the prompt comes from.
    server.Answer<LobbyBagListReq>(
        LobbyBagListRep::Data{.itemList = {Share(OfficerBagBean{.itemId = 2201, .itemNum = 7})}});
    server.Answer<QueryExpressionReq>(QueryExpressionRep::Data{.count = 3, .time = 5500, .itemId = 2201});
    const auto window = OpenFor<PanelExpressionMain>(Id(Me, 1), 1, 1003);
    EXPECT_EQ(Text(window->GPromptText), "Each costs 1.  3 left today, you own 7.");
    const auto waits = [&] { return window->Panel->GetController("UseBtn_Disabled")->GetSelectedPage() == "on"; };
    EXPECT_TRUE(waits());
    Picture("emotes.png");
    // The answer left a wait of 5500 milliseconds, so six seconds are just enough to end it.
    Pass(6);
    EXPECT_FALSE(waits());
    EXPECT_EQ(Text(window->GTimeText), "60s");
    // The list counts from 0 and the emotes from 1, so item 7 is sent as emote 8.
    ClickItem(window->GExpressionList, 7);
    Click(window, "OnUseClick");
    EXPECT_EQ(server.Last<SendExpressionReq>()->expressionId, 8);
    EXPECT_EQ(server.Last<SendExpressionReq>()->id, Id(Me, 1));
}

TEST_F(CityWindowsTest, MoraleIsRaisedForMoneyAndTheWaitEndsForCrystals)
{
    // Takes the morale now, what one order would add and the upper limit, in this order.
    const auto troop = [](const char* name, int32_t now, int32_t more, int32_t most = 100) {
        return Share(
            ArmyMoraleBean{.weaponType = 1003, ._name = name, .curMorale = now, .morale = more, .maxMorale = most});
    };
    MoraleListRep::Data list{.id = Id(Me, 1),
                             .lastTime = 1000,
                             .moraleAutoSwitch = false,
                             .myList = {troop("One", 0, 3, 200), troop("Two", 99, 1, 200)},
                             .alliesList = {troop("Ally", 50, 20)},
                             ._nums = "1,300"};
    int ends = 0;
    const auto window = OpenFor<PanelMoraleMain>(Id(Me, 1), [&] { ends++; });
    Tell(list);
    // Each troop's gain is a share of its own limit: 3 of 200 is 1.5% and becomes 2, 1 of 200 is
    // 0.5% and becomes 0. Rounding halves up would give 3 in all.
    EXPECT_EQ(Text(window->GTotalAddText), "2%") << "halves go to the even neighbour";
    Click(window->GAutoBtn);
    EXPECT_EQ(window->GItemList->CountChildren(), 3);
    // The ally now counts as well, with 20 of 100, on top of the 2 from before.
    EXPECT_EQ(Text(window->GTotalAddText), "22%");
    EXPECT_TRUE(server.Last<MoraleSwitchReq>()->autotoggle);
    Picture("morale.png");

    // A refused order leaves the window open, whatever lists come later.
    server.Answer<AddMoraleReq>(RequestRes::Data{.reqType = AddMoraleReq::PROTOCOL_TYPE, .ret = 1101});
    Click(window, "OnAddMoraleClick");
    Click(Scene::Get<PanelConsumeDialog>(), "ConfirmBtn");
    Settle();
    // The order names two armies although the list now shows three.
    EXPECT_EQ(server.Last<AddMoraleReq>()->armyList.size(), 2u);
    TakeNotice();
    // One millisecond short of three minutes, so two whole minutes are charged. This list must
    // also not be taken for the success of the refused order, which would close the window.
    list.lastTime = 179'999;
    Tell(list);
    EXPECT_TRUE(IsOpen<PanelMoraleMain>());
    Picture("morale_waits.png");

    server.Answer<RemoveMoraleTimeReq>(RemoveMoraleTimeRep::Data{});
    Click(window, "OnAddMoraleClick");
    // During the wait the same button leads to the dialog for crystals instead of the one for
    // money.
    const auto price = Scene::Get<PanelConsumeCrystalDialog>();
    ASSERT_TRUE(price);
    EXPECT_NE(Text(price->Panel).find("10"), std::string::npos) << "two whole minutes";
    // The price is turned down, so the wait is not bought off and has to run out by itself in the
    // 180 seconds that follow.
    UIManager::Instance()->RemovePopupPanel();
    Pass(180);
    // An accepted order is answered with a morale list. Now that an order is open, the list closes
    // the window and the callback runs once.
    server.Answer<AddMoraleReq>(list);
    Click(window, "OnAddMoraleClick");
    Click(Scene::Get<PanelConsumeDialog>(), "ConfirmBtn");
    Settle();
    EXPECT_FALSE(IsOpen<PanelMoraleMain>());
    EXPECT_EQ(ends, 1);
}

TEST_F(CityWindowsTest, ThePlayerSeesHowFarStudyLeads)
{
    Content::SetRows<TLeaderShipPointLevel>({{.level = 0, .exp = 100, .lSP = 1},
                                             {.level = 1, .exp = 200, .lSP = 2},
                                             {.level = 2, .exp = 300, .lSP = 4},
                                             {.level = 3, .exp = 400, .lSP = 8}});
    // From level 0, 350 points pay 100 and 200 for two levels and leave 50. Exactly 100 only fill
    // level 0, and it takes one more to reach level 1. A start at level 1 with 150 stays there, as
    // that level needs 200.
    const struct {
        int32_t from;
        int64_t exp;
        int32_t level;
        int64_t left;
    } cases[] = {{0, 350, 2, 50}, {0, 100, 0, 100}, {0, 101, 1, 1}, {0, 650, 3, 300}, {1, 150, 1, 150}, {3, 50, 3, 50}};
    for (const auto& [from, exp, level, left] : cases) {
        const auto preview = StudyPreview::Of(from, exp);
        EXPECT_EQ(preview.level, level) << from << " " << exp;
        EXPECT_EQ(preview.exp, left) << from << " " << exp;
    }

    PlayerManager::MainPlayer()._level = 1;
    const auto city = [](int32_t instance, const char* name) {
        return Share(StudyCityInfo{
            .id = Id(Me, instance), ._name = name, .isCapital = instance == 1, .level = 2, .steel = 40.9f});
    };
    // The stocks test the limits of the display: 3e9 does not fit into 32 bits and is shown as the
    // largest such number, and 40.9 steel counts as 40 whole units.
    server.Answer<LeaderMaxLimitReq>(
        LeaderMaxLimitRep::Data{.fortuneScale = 0.5f,
                                .steelScale = 10,
                                .totalLeader = 51,
                                .battleLeader = 50,
                                .exp = 50,
                                .battleLevel = 3,
                                .fortune = 3e9,
                                .studyCityList = {city(1, "Highfort"), city(2, "Newport")}});
    const auto window = Open<PanelLeaderImprovementMain>();
    EXPECT_EQ(Texts(window->GResList), (Lines{"0/2147483647", "0/40", "0/0", "0/0"}));
    EXPECT_FALSE(window->GConfirmBtn->IsEnabled());
    const auto steel = window->GResList->Owner().GetAllBelow<PanelLeaderImprovementResItem>().at(1);
    // Each click adds one steel, worth 10 points. Thirty make 300, and with the 50 from the answer
    // 350, which leads to level 2: its row gives 4 and the next one 8.
    for (int i = 0; i < 30; i++)
        Click(steel, "OnAddClick");
    EXPECT_EQ(Text(window->GConventLeaderShipText), "+4");
    EXPECT_EQ(Text(window->GConventAddText), "+8");
    Picture("leadership.png");
    // Another city pays from its own stock, so what was put in before is dropped. The request
    // further down therefore carries 1 steel and not 31.
    ClickItem(window->GCityList, 1);
    EXPECT_FALSE(window->GConfirmBtn->IsEnabled()) << "the goods of another city";
    Click(steel, "OnAddClick");
    Click(window, "OnImproveBtnClick");
    EXPECT_EQ(server.Last<StudyLeaderReq>()->id, Id(Me, 2));
    EXPECT_EQ(server.Last<StudyLeaderReq>()->steel, 1);
    // The reply brings the city's new stock and the new study level. The window shows both without
    // being opened again, and the amount put in is back at 0.
    Tell(StudyLeaderRep::Data{.totalLeader = 52, .studyLeader = 1, .studyCity = {.id = Id(Me, 2), .steel = 39}});
    EXPECT_EQ(Texts(window->GResList).at(1), "0/39");
    EXPECT_EQ(Text(window->GConventLeaderShipText), "+2");
}
