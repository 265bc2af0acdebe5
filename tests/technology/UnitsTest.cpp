/*
 * Follows the units from the list to the window of one of them: order and groups, unlocking, the
 * price and payment of levels, and the choice of skins. The fixture holds the lobby's list of
 * units, goods and technology money, which serves both as the answer for the list window and as an
 * argument of the price functions. OpenUnit opens a single unit without the list window. Answers
 * to a click are scripted before it, and what the lobby got is read from the last request or the
 * number of them.
 */
#include "client/core/ConfigSets.h"
#include "client/technology/TroopSkinManager.h"
#include "client/technology/units/NumEffect.h"
#include "client/technology/units/PanelTechnology.h"
#include "client/technology/units/PanelTechnologyDetail.h"
#include "client/technology/units/PanelTechnologyDetailMain.h"
#include "client/technology/units/PanelTechnologyDetailSkin.h"
#include "client/technology/units/PanelTechnologyDetailTip.h"
#include "client/technology/units/PanelTechnologyUnclockDialog.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/people/PanelSingleSkinTips.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/skin.h"
#include "config/tables/tech.h"
#include "config/tables/weapon.h"
#include "tests/technology/TechnologyTest.h"

using testing::HasSubstr;
using testing::StartsWith;

class UnitsTest : public TechnologyTest {
protected:
    UnitsTest()
    {
        // Not in the order of the ids, so that the list window has to sort: it shows Infantry,
        // ScoutCar, Tank.
        for (const auto& [unit, level] : {std::pair(Infantry, 3), std::pair(Tank, 1), std::pair(ScoutCar, 5)})
            list.techList.push_back(Share(LobbyRoleTechBean{.weaponId = unit, .level = level}));
        // 26 are the ladder coins that the title of the unit's window shows. The 75 of technology
        // money below pay for one level of the Tank, but not for the next.
        list.needGood = {{13, Share(GoodBean{13, 5000})}, {26, Share(GoodBean{26, 12})}};
        list.techMoneyMap = {{2301, 75}};
        server.Answer<LobbyTechInfoTreeReq>(list);
    }

    // With the window of one unit.
    Ref<PanelTechnologyDetail> OpenUnit(Unit unit, LobbyTechSkinInfoRep::Data skins = {})
    {
        skins.techId = unit;
        server.Answer<LobbyTechSkinInfoReq>(skins);
        const auto* info = Config<TLobbyTechInfo>().Get(unit);
        // Leaves the window in the field for the tests that change its tab or close it. The unit
        // is the whole list to leaf through here.
        window = Open<PanelTechnologyDetailMain>(Share(list), *info, std::vector{info});
        return window->DetailPanel->Owner().Get<PanelTechnologyDetail>();
    }

    // An empty component that can stand for a battle, since the test needs nothing but that one is
    // there.
    class Place : public Component {};

    UnitTechs::List list;
    Ref<PanelTechnologyDetailMain> window;
};

TEST_F(UnitsTest, UnitsThatCanBeUnlockedComeFirstAndThoseOfHigherRankLast)
{
    const auto technology = Open<PanelTechnology>(e_ground);
    // The Truck can be unlocked, so it leads, though its id is behind those of the three owned
    // units. These follow by id and not by level: 3, 5, 1.
    EXPECT_THAT(Texts(technology->ItemList0),
                testing::ElementsAre(StartsWith("Truck"), HasSubstr("Lv.3/5"), HasSubstr("Lv.5/5"), HasSubstr("Lv.1/5"),
                                     HasSubstr("Higher rank"), HasSubstr("Higher rank")));
    Picture("technology.png");
    // Index 1 is the grouped view, which fills ItemList1 instead of ItemList0.
    technology->ArmamentPageCom->GetController("List_State")->SetSelectedIndex(1);
    Settle();
    EXPECT_THAT(Texts(technology->ItemList1),
                testing::ElementsAre(StartsWith("Infantry"), StartsWith("Vehicle"), StartsWith("Armour")));
    Picture("technology_grouped.png");
    ClickItem(technology->TabTreeList, 3);
    EXPECT_THAT(Texts(technology->ItemList1), testing::ElementsAre(StartsWith("Aircraft")));
}

TEST_F(UnitsTest, EachServiceBeginsWithItsFirstUnits)
{
    const auto technology = Open<PanelTechnology>(e_all);
    technology->ArmamentPageCom->GetController("List_State")->SetSelectedIndex(1);
    Settle();
    ui::Scroll& list = *technology->ItemList1->GetScroll();
    // The list is moved away from its top first, or the zero below would prove nothing.
    list.ScrollToBottom();
    ClickItem(technology->TabTreeList, 2);
    // A list that fits whole stands at zero anyway; this makes sure that it could be elsewhere.
    EXPECT_TRUE(list.CanMove(1)) << "there is more below";
    EXPECT_EQ(list.GetPosition().y, 0);
}

TEST_F(UnitsTest, WhoLookedAtAUnitsSkinsCanStillUnlockIt)
{
    constexpr int32_t Truck = 1005;
    // All three answers are needed before the first click: the skins when the unit opens, then the
    // unlocking and its confirmation.
    server.Answer<LobbyTechSkinInfoReq>(LobbyTechSkinInfoRep::Data{.techId = Truck});
    server.Answer<LobbyTechInfoUnLockReq>(
        LobbyTechInfoUnLockRep::Data{.tech = {.weaponId = Truck, .level = 1}, .needGood = list.needGood});
    server.Answer<LobbyTechInfoUnLockConfirmReq>(LobbyTechInfoUnLockConfirmRep::Data());
    const auto technology = Open<PanelTechnology>(e_ground);
    ClickItem(technology->ItemList0, 0);
    window = Opened<PanelTechnologyDetailMain>();
    // To the skins and back to the unit, which must leave the button as it was.
    for (const int tab : {1, 0}) {
        window->Panel->GetController("tab")->SetSelectedIndex(tab);
        Settle();
    }
    Click(window->DetailPanel->Owner().Get<PanelTechnologyDetail>(), "OnOnlyButtonClick");
    UIManager::Instance()->RemovePopupPanel<PanelTechnologyUnclockDialog>();
    UIManager::Instance()->RemovePopupPanel<PanelTechnologyDetailMain>();
    // The lobby has not sent its list again, so the new level comes from the answer to the
    // unlocking.
    EXPECT_THAT(Texts(technology->ItemList0),
                testing::Contains(testing::AllOf(StartsWith("Truck"), HasSubstr("Lv.1"))));
}

// He can spend them in the shop, which he reaches from there.
TEST_F(UnitsTest, AnOpenUnitShowsWhatIsLeftOfTheLadderCoins)
{
    server.Answer<LobbyTechSkinInfoReq>(LobbyTechSkinInfoRep::Data{.techId = Infantry});
    const auto technology = Open<PanelTechnology>(e_ground);
    ClickItem(technology->ItemList0, 1);
    const auto title = Opened<PanelTechnologyDetailMain>()->TitleResourceCom->Owner().Get<PanelTitleResource>();
    EXPECT_EQ(title->TiantiText->GetText(), "12");
    // Sent while the window is open: the number must change without opening it again.
    list.needGood = {{26, Share(GoodBean{26, 5})}};
    server.Send(list);
    Settle();
    EXPECT_EQ(title->TiantiText->GetText(), "5");
}

TEST_F(UnitsTest, WhoeverLeafsThroughHisUnitsNeverWaits)
{
    server.Answer<LobbyTechSkinInfoReq>(LobbyTechSkinInfoRep::Data{.techId = Infantry});
    const auto technology = Open<PanelTechnology>(e_ground);
    ClickItem(technology->ItemList0, 1);
    // The first unit has its skins; from here on the lobby is silent, so those of the next unit do
    // not arrive.
    server.Ignore<LobbyTechSkinInfoReq>();
    Click(Opened<PanelTechnologyDetailMain>()->DetailPanel->Owner().Get<PanelTechnologyDetail>(), "OnNextClick");
    EXPECT_EQ(server.Last<LobbyTechSkinInfoReq>()->techId, ScoutCar);
    EXPECT_FALSE(Waiting::IsAny());
    Opened<PanelTechnologyDetailMain>()->Panel->GetController("tab")->SetSelectedPage("skins");
    // An empty page is right as long as the answer is missing. Skins of the Infantry under the
    // name of the ScoutCar would be wrong.
    EXPECT_EQ(Text(Opened<PanelTechnologyDetailMain>()->SkinPanel), "") << "those of the unit before";
}

// Technology money pays first; goods pay for what is missing of it.
TEST_F(UnitsTest, PriceOfTheNextLevel)
{
    using Goods = config::GoodsCount;
    // Level 2 costs 50 of the technology money 2301, or 80 of goods 7 for a player who has none of
    // it.
    Content::SetRows<TLobbyTechCost>({{.weaponId = Tank, .level = 2, ._cost = "7|80", ._costGoods = "2301|50"}});
    const auto& info = *Config<TLobbyTechInfo>().Get(Tank);
    const struct {
        int32_t held;
        Goods techMoney, goods;
    } cases[] = {{30, {2301, 30}, {7, 20}}, {0, {}, {7, 80}}, {50, {2301, 50}, {}}, {60, {2301, 50}, {}}};
    for (const auto& [held, techMoney, goods] : cases) {
        list.techMoneyMap[2301] = held;
        const auto price = UnitTechs::PriceOfNext(list, info);
        EXPECT_EQ(price.techMoney, techMoney) << held;
        EXPECT_EQ(price.goods, goods) << held;
        // The red point shows where technology money alone pays the level; having to add goods is
        // not enough.
        EXPECT_EQ(UnitTechs::IsShowRedPoint(list, info), held >= 50) << held;
    }
    // Without a price in technology money none is used, though the last case has left 60 of it in
    // the list.
    Content::SetRows<TLobbyTechCost>({{.weaponId = Tank, .level = 2, ._cost = "7|80"}});
    EXPECT_EQ(UnitTechs::PriceOfNext(list, info).goods, (Goods{7, 80})) << "goods alone";
}

TEST_F(UnitsTest, ARedPointLeadsToNoUnitOfAHigherRank)
{
    // The 75 held pay the price of 50 in both cases, so the rank alone decides: the player has the
    // second.
    Content::SetRows<TLobbyTechCost>({{.weaponId = Artillery, .level = 2, ._costGoods = "2301|50"}});
    for (const auto& [rank, shows] : {std::pair(2, true), std::pair(3, false)})
        EXPECT_EQ(UnitTechs::IsShowRedPoint(list, {.weaponId = Artillery, .rank = rank}), shows);
}

TEST_F(UnitsTest, ALevelIsPaidAndTheNumbersRunUp)
{
    const auto page = OpenUnit(Tank);
    Picture("technology_unit.png");
    const std::string before = page->Power->GetText();
    EXPECT_EQ(page->CurLevel->GetText(), "Lv.1");
    EXPECT_EQ(page->NeedTechMoneyNum->GetText(), "40");

    // The answer tells of the new level but not of the technology money that is left. The page has
    // to take off the 40 itself: 75 - 40 = 35.
    server.Answer<LobbyTechInfoLevelUpReq>(
        LobbyTechInfoLevelUpRep::Data{.tech = {.weaponId = Tank, .level = 2}, .needGood = list.needGood});
    Click(page, "OnOnlyButtonClick");
    EXPECT_EQ(server.Last<LobbyTechInfoLevelUpReq>()->techId, Tank);
    EXPECT_EQ(page->CurLevel->GetText(), "Lv.2");
    EXPECT_EQ(page->NeedTechMoneyNum->GetText(), "35"); // of 80: the rest costs gold
    EXPECT_EQ(page->NeedGoodsNum->GetText(), "45");
    // The level jumps at once, while the power still shows its old number and then runs up within
    // about a second.
    EXPECT_EQ(page->Power->GetText(), before);
    Pass(1.1);
    EXPECT_GT(std::stoi(page->Power->GetText()), std::stoi(before));
    EXPECT_EQ(TroopSkinManager::Instance()->GetTroopInfo(Tank)->level, 2);

    // Refused with a code: the player is told, and the level must stay as it is.
    server.Answer<LobbyTechInfoLevelUpReq>(LobbyTechInfoLevelUpRep::Data{.resCode = 1302});
    Click(page, "OnOnlyButtonClick");
    EXPECT_EQ(TakeNotice(), "You don't have enough money.");
    EXPECT_EQ(page->CurLevel->GetText(), "Lv.2");
    Click(page, "OnTipClick");
    Picture("technology_values.png");
}

// Its factories make what the player has paid for.
TEST_F(UnitsTest, ABattleLearnsOfANewLevel)
{
    // The battle is known by a static field that outlives the test, so it is set back at the end.
    // The check between is an EXPECT, which lets the test go on to that line even if it fails.
    Session::Battle = Object::Make("Battle")->Add<Place>();
    server.Answer<LobbyTechInfoLevelUpReq>(LobbyTechInfoLevelUpRep::Data{.tech = {.weaponId = Tank, .level = 2}});
    Click(OpenUnit(Tank), "OnOnlyButtonClick");
    EXPECT_EQ(server.Last<NoticeTechChangeReq>()->techId, Tank);
    Session::Battle = nullptr;
}

TEST_F(UnitsTest, NumbersKeepAllTheirDigits)
{
    // Zero shows nothing, not even a sign. 1.1f is slightly more than 1.1 as a double and must not
    // show its tail. From a million on, a format with six digits would turn to exponents, and
    // 2000000001 would lose its last digit in a float.
    const struct {
        double value;
        std::string shown, gain;
    } cases[] = {{0, "", ""},
                 {0.5, "0.5", "+0.5"},
                 {1.1f, "1.1", "+1.1"},
                 {999999, "999999", "+999999"},
                 {1000000, "1000000", "+1000000"},
                 {1234567, "1234567", "+1234567"},
                 {2000000001, "2000000001", "+2000000001"}};
    for (const float seconds : {0.f, 1.f})
        for (const auto& [value, shown, gain] : cases) {
            const auto number = ui::Node::Make<ui::Text>(), more = ui::Node::Make<ui::Text>();
            // An old text, to see that zero clears it and that the others replace it.
            number->SetText("12");
            NumEffect::Show(number, value, seconds);
            NumEffect::Show(more, value, seconds, "+{0}");
            // Both ways, at once and running up over a second, must end with the same text; the
            // 0.1 is there to get past the end.
            Pass(seconds + 0.1);
            EXPECT_EQ(number->GetText(), shown) << seconds;
            EXPECT_EQ(more->GetText(), gain) << seconds;
        }
}

TEST_F(UnitsTest, AnUnlockedUnitIsShownOnceItIsConfirmed)
{
    // The Artillery is not in the fixture's list, so its button unlocks.
    const auto page = OpenUnit(Artillery);
    server.Answer<LobbyTechInfoUnLockReq>(
        LobbyTechInfoUnLockRep::Data{.tech = {.weaponId = Artillery, .level = 1}, .needGood = list.needGood});
    server.Answer<LobbyTechInfoUnLockConfirmReq>(LobbyTechInfoUnLockConfirmRep::Data());
    Click(page, "OnOnlyButtonClick");
    EXPECT_TRUE(IsOpen<PanelTechnologyUnclockDialog>());
    // The same button now offers the next level.
    EXPECT_EQ(page->Panel->GetController("Button_State")->GetSelectedPage(), "rise");
    Picture("technology_unlocked.png");
}

// A skin for a time gives only its look and its effect together.
TEST_F(UnitsTest, TheChoiceOfSkinsIsSentWhenThePageIsLeft)
{
    // The Tank wears Desert for look and effect, but has it for 50 hours only; the default skin 0
    // and the Winter tank are for ever.
    OpenUnit(Tank, {.curSkinId = Desert,
                    .curShowSkinId = Desert,
                    .skinMap = {{0, ForEver}, {Desert, In(50)}, {WinterTank, ForEver}}});
    window->Panel->GetController("tab")->SetSelectedIndex(1);
    Settle();
    const auto page = window->SkinPanel->Owner().Get<PanelTechnologyDetailSkin>();
    Picture("technology_skins.png");
    ClickItem(page->SkinList, 2);
    EXPECT_EQ(page->SkinName->GetText(), "Winter tank");
    // Changes the look alone. As Desert has an end, its effect can't be kept under another look,
    // which is why there is a question to agree to.
    Click(page, "OnUseSkinShowClick");
    Agree();
    AskAgain(NetChannelType::Lobby); // the player comes back from the shop
    Settle();
    EXPECT_EQ(page->SkinName->GetText(), "Winter tank") << "what is chosen stays";
    // So far the choice lives in the page; closing the window sends it, once the player has
    // settled on one.
    EXPECT_EQ(server.Count<LobbyChangeTechSkinReq>(), 0);
    Click(window, "OnCloseClick");
    Settle();
    const auto choice = server.Last<LobbyChangeTechSkinReq>();
    ASSERT_TRUE(choice);
    EXPECT_EQ(choice->techId, Tank);
    EXPECT_EQ(choice->showSkinId, WinterTank);
    // The effect of Desert was given up with its look, so the default skin takes its place.
    EXPECT_EQ(choice->skinId, TroopSkinManager::DEFAULT_SKINID);
}

TEST_F(UnitsTest, WhatASkinDoesIsToldInColours)
{
    Content::SetRows<TTechSkinInfo>({{.techId = Tank, ._propertyDesc = "[color=#ff0000]+5%[/color]"}});
    // As the marks would make the text far wider than "+5%", a small width shows that they were
    // read as colour. Three places are checked: the unit, its page of skins and the tip.
    constexpr float WithItsMarks = 200;
    EXPECT_LT(OpenUnit(Tank)->SkinDes->GetTextSize().x, WithItsMarks);
    window->Panel->GetController("tab")->SetSelectedPage("skins");
    Settle();
    const auto skins = window->SkinPanel->Owner().Get<PanelTechnologyDetailSkin>();
    EXPECT_LT(skins->SkinDes->GetTextSize().x, WithItsMarks);
    EXPECT_LT(Open<PanelSingleSkinTips>(0, window->SkinPanel, Tank)->GDescText->GetTextSize().x, WithItsMarks);
}

TEST_F(UnitsTest, AWindowWithoutSkinsSavesNone)
{
    // Not by OpenUnit, which would script an answer. Here the skins never arrive, so there is no
    // choice, and closing must not send an empty one over what the lobby has.
    server.Ignore<LobbyTechSkinInfoReq>();
    const auto* info = Config<TLobbyTechInfo>().Get(Tank);
    Open<PanelTechnologyDetailMain>(Share(list), *info, std::vector{info});
    Click(Opened<PanelTechnologyDetailMain>(), "OnCloseClick");
    Settle();
    EXPECT_EQ(server.Count<LobbyChangeTechSkinReq>(), 0);
}
