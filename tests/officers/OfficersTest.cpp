/*
 * Covers the list of officers in the lobby, in a battle and for another role, along with its
 * filter, the detail window and the unlocking with files. It builds on the role and the lobby
 * answers of OfficersTest. LobbyOfficersTest opens the list before each test, so a test that needs
 * other answers from the start uses OfficersTest directly. The page itself is reached through
 * PanelOwnerOfficerMain::instance, which belongs to the list opened last.
 */
#include "tests/officers/OfficersTest.h"

#include "client/officers/PanelOfficerDetailMain.h"
#include "client/officers/PanelOfficerEffectItem.h"
#include "client/officers/PanelOfficerMain.h"
#include "client/officers/PanelOwnerOfficerMain.h"
#include "client/shop/officers/PanelOfficersShopMain.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/people/PanelAcquireOfficerDialog.h"
#include "engine/draw/Window.h"
#include "toolkit/stage/Stage.h"

using testing::HasSubstr;

class LobbyOfficersTest : public OfficersTest {
protected:
    // Must stay before page: members are initialised in the order of their declaration, and
    // opening this window is what sets the instance that page copies. The role id 0 stands for the
    // player's own officers.
    Ref<PanelOfficerMain> window = Open<PanelOfficerMain>(PanelOfficerMain::e_ownerOfficer, int64_t{0});
    Ref<PanelOwnerOfficerMain> page = PanelOwnerOfficerMain::instance;

    Lines Names(size_t count)
    {
        Lines names = Texts(page->GItemList);
        // A shorter list is filled up with empty names, so the comparison fails with a readable
        // message.
        names.resize(count);
        return names;
    }
};

TEST_F(LobbyOfficersTest, WhatThePlayerCanUseComesFirst)
{
    // Felix isn't owned but has all 30 files he needs, so he stands before the three owned. Ada,
    // the fifth, is not owned.
    EXPECT_EQ(Names(5), (Lines{"Felix Orban", "Vera Lind", "Tomas Hale", "Piet Varga", "Ada Corin"}));
    EXPECT_EQ(page->GItemList->CountChildren(), 16);
    EXPECT_EQ(window->GOfficerListTagBtn->GetController("red")->GetSelectedPage(), "on");
    Picture("officers.png");

    // What is ticked counts once it is confirmed.
    const auto tick = [&](const char* choice) {
        const auto filter = page->GPanelSelectCondition;
        // Takes the first visible button with that text. If there is none the test is marked as
        // failed but goes on.
        for (const auto& each : filter->Owner().GetAllBelow<ui::Button>())
            if (Text(each) == choice && each->IsShown()) return Click(Ref<ui::Node>(each));
        ADD_FAILURE() << choice;
    };
    Click(page, "OnSelectConditionClick");
    tick("S");
    tick("Not yet");
    EXPECT_THAT(Text(page->GPanelSelectCondition), testing::StartsWith("Filter  Owned"));
    Picture("officer_filter.png");
    const auto filter = page->GPanelSelectCondition->Owner().Get<PanelOfficerSelectCondition>();
    // A tap beside it only closes it, whatever lies there.
    const auto button = page->GSelectConditionButton;
    // The touches land in the middle of the button that opens the filter. They must close it and
    // not open it again, and the ticks made so far must not count, so all 16 stay listed.
    for (const auto kind : {engine::InputEvent::Kind::TouchBegin, engine::InputEvent::Kind::TouchEnd})
        ui::Stage::Take({.kind = kind, .place = button->ToStage(button->GetSize() / 2.f) * ui::Stage::GetScale()});
    Settle();
    EXPECT_FALSE(IsShown(filter->ConditionList));
    EXPECT_EQ(page->GItemList->CountChildren(), 16);
    Click(page, "OnSelectConditionClick");
    tick("B");
    tick("Armour");
    Click(filter, "OnConfirmClick");
    EXPECT_FALSE(IsShown(page->GItemList)) << "nobody is like that";
    Click(page, "OnSelectConditionClick");
    tick("A");
    Click(filter, "OnConfirmClick");
    EXPECT_EQ(Texts(page->GItemList), (Lines{"Mira Sandoval", "Jonas Wick"}));
    EXPECT_FALSE(page->GSelectConditionButton->IsSelected()) << "the filter is closed";
}

TEST_F(LobbyOfficersTest, AnOfficerIsUnlockedWithHisFiles)
{
    ClickItem(page->GItemList, 0);
    const auto felix = Opened<PanelOfficerDetailMain>();
    EXPECT_EQ(Text(felix->GCurFragmentText), "30");
    EXPECT_EQ(Text(felix->GNeedFragmentText), "30");
    Picture("officer_unlock.png");
    // The refusal leaves the window open, so the same button can be clicked again below.
    server.Answer<LobbyBuyOfficerReq>(LobbyBuyOfficerRep::Data{.retCode = 1302});
    Click(felix, "OnFragmentUnlockClick");
    EXPECT_EQ(TakeNotice(), "You don't have enough money.");
    EXPECT_TRUE(IsOpen<PanelOfficerDetailMain>());

    server.Answer<LobbyBuyOfficerReq>(LobbyBuyOfficerRep::Data());
    // Felix's unlocking must make the client fetch its officers once more, which is why the count
    // is taken just before.
    const int asked = server.Count<LobbyOfficerReq>();
    Click(felix, "OnFragmentUnlockClick");
    EXPECT_EQ(server.Last<LobbyBuyOfficerReq>()->oid, Felix);
    EXPECT_EQ(server.Last<LobbyBuyOfficerReq>()->buyType, 3);
    EXPECT_FALSE(IsOpen<PanelOfficerDetailMain>());
    EXPECT_TRUE(IsOpen<PanelAcquireOfficerDialog>());
    EXPECT_EQ(server.Count<LobbyOfficerReq>(), asked + 1);
    Pass(1);
    Picture("officer_won.png");
}

TEST_F(LobbyOfficersTest, TooFewFilesUnlockNobody)
{
    const Lines names = Texts(page->GItemList);
    // Karl's place in the list depends on the sorting, so it is looked up by name.
    ClickItem(page->GItemList, static_cast<int>(std::ranges::find(names, "Karl Dunmore") - names.begin()));
    const auto karl = Opened<PanelOfficerDetailMain>();
    // Karl has 5 files, unlike Felix, whose 30 are enough.
    EXPECT_FALSE(karl->GUnlockBtn->IsEnabled());
    EXPECT_EQ(Texts(karl->GTagList), (Lines{"Armour", "Attack", "Morale"}));
    // From the first level to the last.
    EXPECT_THAT(Text(karl->GEffectList), HasSubstr("Lv.1  Lv.10 Max"));
    EXPECT_THAT(Text(karl->GEffectList), HasSubstr("Attack against armour  +2%  (+18%)  100%  10%"));
    EXPECT_THAT(Text(karl->GEffectList), HasSubstr("Defence against Tank"));
    Picture("officer_detail.png");
}

TEST_F(LobbyOfficersTest, WhomTheShopBringsIsThereWhenItCloses)
{
    Open<PanelOfficersShopMain>();
    auto officers = Owned();
    officers.push_back(Share(OfficerInfo{.id = Felix, .level = 1}));
    // Set while the shop is already open, so the mark can only go off if the officers are fetched
    // after this point. Felix is now owned and no longer waits to be unlocked.
    server.Answer<LobbyOfficerReq>(LobbyOfficerRep::Data{.officerList = officers}); // he came with a gift
    UIManager::Instance()->RemovePopupPanel();
    Settle();
    EXPECT_EQ(window->GOfficerListTagBtn->GetController("red")->GetSelectedPage(), "off");
}

TEST_F(OfficersTest, AnotherRolesOfficersAreNotTheOwn)
{
    const auto own = Open<PanelOfficerMain>(PanelOfficerMain::e_ownerOfficer, int64_t{0});
    // The own list was read before this. The empty answer is meant for role 9 and must not wipe
    // out what is known of the player's officers, as the last two checks compare.
    server.Answer<LobbyOfficerReq>(LobbyOfficerRep::Data());
    const auto other = Open<PanelOfficerMain>(PanelOfficerMain::e_ownerOfficer, int64_t{9});
    EXPECT_EQ(server.Last<LobbyOfficerReq>()->targetRoleId, 9);
    EXPECT_FALSE(IsShown(PanelOwnerOfficerMain::instance->GItemList));
    EXPECT_TRUE(own->IsHaveUnlockedOfficer());
    EXPECT_FALSE(other->IsHaveUnlockedOfficer());
}

// Also when it has heard nothing new from the lobby.
TEST_F(OfficersTest, InABattleThoseAreShownThatItKnows)
{
    EnterBattle();
    // Has to follow EnterBattle, which sets a good answer to the same request. The error must
    // neither raise a notice nor empty the list.
    server.Answer<LogicSycOfficerReq>(LogicSycOfficerRep::Data{.code = 7});
    Open<PanelOfficerMain>(PanelOfficerMain::e_ownerOfficer, int64_t{0});
    EXPECT_EQ(TakeNotice(), "");
    EXPECT_THAT(Texts(PanelOwnerOfficerMain::instance->GItemList),
                testing::IsSupersetOf({"Vera Lind  4", "Piet Varga  3"}));
}

TEST_F(OfficersTest, LargeEffectsKeepAllTheirDigits)
{
    const auto line = SkeinTools::CreateGComponentWithScript<PanelOfficerEffectItem>();
    // Printed with six significant digits these would turn into 1.23457e+06. The second text is
    // the gain, 1234567.5 - 1234567 = 0.5, and a float still holds that half exactly at this size.
    line->SetData({.num = 1234567, .nextNum = 1234567.5, .maxNum = 2000000});
    EXPECT_EQ(line->GValueText->GetText() + line->GExtraValueText->GetText(), "+1234567(+0.5)");
}
