/*
 * Checks the page on which officers are sent to fight, the saved plans beside it, and the
 * alliance's cities. OpenPlans enters a battle, prepares plan 1 and opens the window; after that
 * the tests choose officers with Add and change between the battle and the plans with SelectTab.
 * Changes stay on the page until the player leaves, uses the plan or agrees to save. The checks
 * therefore compare the places shown with the requests sent, and with those that must not be sent.
 */
#include "client/officers/PanelEditorNameDialog.h"
#include "client/officers/PanelFightOfficerMain.h"
#include "client/officers/PanelGangOfficerMain.h"
#include "client/officers/PanelOfficerDetailMain.h"
#include "client/officers/PanelOfficerMain.h"
#include "client/officers/PanelUnlockedDialog.h"
#include "client/ui/boxes/PanelConsumeCrystalDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "tests/officers/OfficersTest.h"

using testing::ElementsAre;
using testing::StartsWith;

// Plan 1 has Vera.
class PlansTest : public OfficersTest {
protected:
    // Empty until OpenPlans has run, because the arguments for the battle differ from test to
    // test.
    Ref<PanelOfficerMain> window;
    Ref<PanelFightOfficerMain> page;

    void OpenPlans(std::set<int32_t> fighting = {}, int32_t gangOfficer = 0)
    {
        EnterBattle(fighting, 0, gangOfficer);
        // Officer 999 isn't among the owned. The page has to pass over him, so this plan takes one
        // place and not two.
        server.Answer<LobbyAlternativePlanReq>(Plan(1, {Vera, 999}));
        window = Open<PanelOfficerMain>(PanelOfficerMain::e_fightOfficer, int64_t{0});
        page = window->Owner().GetBelow<PanelFightOfficerMain>();
    }
    static LobbyAlternativePlanRep::Data Plan(int32_t num, std::vector<int32_t> officers)
    {
        // The name belongs to plan 1 whatever num says, and officers are the only other part that
        // tests vary.
        return {.num = num, .officerList = std::move(officers), .planName = {{1, "Rivers"}}, .itemNum = 1};
    }
    int CountPlaces() const
    {
        int taken = 0;
        for (int i = 0; i < page->GItemList->CountChildren(); i++) {
            const auto place = page->GItemList->GetChild(i).As<ui::Container>();
            // A comparison adds 1 or 0, so locked and free places don't count.
            taken += place->GetController("Officer_status")->GetSelectedPage() == "taken";
        }
        return taken;
    }
    // The argument is a position in the list as it is shown now, not an officer's id. Sorting and
    // filter decide who stands there.
    void Add(int officer) { Click(page->GOwnerList->GetChild(officer)->Owner().Get<SkeinPanel>(), "OnSelectedClick"); }
    // Tab 0 is the battle, the tabs from 1 on are the plans.
    void SelectTab(int tab) { Click(page->GTabList->GetChild(tab)); }
};

TEST_F(PlansTest, WhoIsChosenFightsOnceThePlayerLeaves)
{
    OpenPlans({Tomas});
    EXPECT_EQ(CountPlaces(), 1);
    // Tomas is fighting already and stands last, which is why he is child 2 below. With level 10
    // he has nothing to rise to, so his effects show the highest level alone.
    EXPECT_THAT(Texts(page->GOwnerList), ElementsAre("Vera Lind  4  3%", StartsWith("Piet"), StartsWith("Tomas")));
    Picture("officers_fight.png");
    Click(page->GOwnerList->GetChild(2)->Owner().Get<SkeinPanel>(), "OnDetailClick");
    EXPECT_EQ(Text(Opened<PanelOfficerDetailMain>()->GLevelProgress), "Max");
    EXPECT_EQ(Text(Opened<PanelOfficerDetailMain>()->GEffectList).substr(0, 9), "Lv.10 Max");
    Picture("officer_highest.png");
    Click(Opened<PanelOfficerDetailMain>(), "OnCloseClick");
    Add(0);
    EXPECT_EQ(CountPlaces(), 2);
    // Choosing alone sends nothing; the request follows when the window closes.
    EXPECT_EQ(server.Count<LogicOfficerModifyReq>(), 0);
    UIManager::Instance()->RemovePopupPanel();
    Settle();
    EXPECT_THAT(server.Last<LogicOfficerModifyReq>()->officerList, ElementsAre(Vera, Tomas));

    // Nothing is sent that isn't known, or that hasn't changed.
    const int sent = server.Count<LogicOfficerModifyReq>();
    // Without an answer the page doesn't know who fights. Sending its empty places on leaving
    // would take everybody out of the battle.
    server.Ignore<LogicOfficerReq>();
    window = Open<PanelOfficerMain>(PanelOfficerMain::e_fightOfficer, int64_t{0});
    UIManager::Instance()->RemovePopupPanel();
    Settle();
    EXPECT_FALSE(IsOpen<PanelOfficerMain>());
    EXPECT_EQ(server.Count<LogicOfficerModifyReq>(), sent);
}

TEST_F(PlansTest, APlanIsMadeSavedAndTakenIntoBattle)
{
    // Tomas fights and Piet is in a city of the alliance. Piet may still be put into a plan, but
    // not into this battle.
    OpenPlans({Tomas}, Piet);
    SelectTab(1);
    EXPECT_EQ(Text(page->GTitleNameText), "Rivers");
    EXPECT_EQ(CountPlaces(), 1) << "of two, one isn't the role's any more";
    // Child 1 is Piet, as the request for saving shows later.
    Add(1);
    Picture("officers_plan.png");

    SelectTab(2);
    // Leaving a changed plan raises a question. Refusing must put the selection back to tab 1 as
    // well and keep the unsaved second place.
    Refuse();
    EXPECT_EQ(Text(page->GTitleNameText), "Rivers") << "the player stays";
    EXPECT_TRUE(page->GTabList->GetChild(1).As<ui::Button>()->IsSelected());
    EXPECT_EQ(CountPlaces(), 2);

    // News of the battle, a new name and a look at another page leave the plan as the player has it.
    Click(window->TabCom->GetChild(1));
    Click(window->TabCom->GetChild(0));
    window->Refresh();
    Settle();
    // This answer lists Vera alone, as the lobby hasn't seen the change yet. If the page took over
    // its officers, Piet would be lost, so two places must remain.
    server.Answer<LobbyAlternativePlanEditNameReq>(Plan(1, {Vera}));
    Click(page, "OnEditorNameClick");
    // The blanks around the name are cut off before it is sent.
    Type(Opened<PanelEditorNameDialog>()->GInputNameText, " Hills ");
    Click(Opened<PanelEditorNameDialog>(), "OnConfirmClick");
    EXPECT_EQ(server.Last<LobbyAlternativePlanEditNameReq>()->_name, "Hills");
    EXPECT_EQ(CountPlaces(), 2);

    server.Answer<LobbyModifyAlternativePlanReq>(Plan(1, {Vera, Piet}));
    // Agreeing saves the plan with both officers first. What then goes to the battle is the plan
    // without Piet.
    Click(page, "OnUsePlanClick");
    Agree();
    EXPECT_EQ(server.Last<LobbyModifyAlternativePlanReq>()->num, 1);
    EXPECT_THAT(server.Last<LogicOfficerModifyReq>()->officerList, ElementsAre(Vera)) << "Piet is in a city";
    EXPECT_EQ(TakeNotice(), "These officers now fight in this battle.");
    // No question appears this time, since nothing is left unsaved.
    UIManager::Instance()->RemovePopupPanel();
    Settle();
    EXPECT_FALSE(IsOpen<PanelOfficerMain>()) << "all is saved";
}

TEST_F(PlansTest, WhoeverLooksForAnOfficerTakesTheOneHeFindsAtOnce)
{
    OpenPlans();
    const auto filter = page->GPanelSelectCondition->Owner().Get<PanelOfficerSelectCondition>();
    Click(page, "OnSelectConditionClick");
    const auto choices = filter->Owner().GetAllBelow<ui::Button>();
    Click(Ref<ui::Node>(*std::ranges::find(choices, "B", [](const auto& each) { return Text(each); })));
    Click(filter, "OnConfirmClick");
    ASSERT_THAT(Texts(page->GOwnerList), ElementsAre(StartsWith("Tomas"), StartsWith("Piet")));
    // Position 0 now counts in the filtered list, so this is Tomas and not the first of all owned.
    Add(0);
    EXPECT_EQ(CountPlaces(), 1);
}

TEST_F(PlansTest, PlacesAndPlansAreOpenedOneByOne)
{
    OpenPlans();
    server.Answer<LogicOfficerClearReq>(LogicOfficerClearRep::Data{.retCode = 1302});
    // This place is still locked, so the click offers to buy it instead of choosing an officer.
    ClickItem(page->GItemList, 5);
    Click(Opened<PanelConsumeCrystalDialog>(), "OnConfirmClick");
    EXPECT_EQ(TakeNotice(), "You don't have enough money.");

    // A locked plan can't be selected by its tab, and the tab doesn't offer the purchase either.
    // That is left to the unlock button on it, which is clicked below.
    SelectTab(3);
    EXPECT_TRUE(page->GTabList->GetChild(0).As<ui::Button>()->IsSelected()) << "that one is locked";
    EXPECT_FALSE(IsOpen<PanelUnlockedDialog>());
    server.Answer<LobbyAlternativePlanOpenReq>(
        LobbyAlternativePlanRep::Data{.num = 3, .openNum = 1, .officerList = {Vera}});
    Click(page->GTabList->GetChild(3)->Owner().Get<SkeinPanel>(), "OnUnlockClick");
    Picture("officer_plan_open.png");
    Click(Opened<PanelUnlockedDialog>(), "OnConfirmClick");
    EXPECT_EQ(page->GTabList->GetChild(3).As<ui::Container>()->GetController("state")->GetSelectedPage(), "open");
    // The answer names Vera for plan 3. She must not appear among the places of the battle, which
    // is still the selected tab and has nobody fighting.
    EXPECT_EQ(CountPlaces(), 0) << "the player is still at the battle";
}

TEST_F(PlansTest, APlanWithoutOfficersLeavesTheBattleThoseItHas)
{
    // Plan 1 has Vera, who is in a city, and 999, whom the role doesn't own. Nobody remains, and
    // sending the empty list would remove Tomas from the battle.
    OpenPlans({Tomas}, Vera);
    SelectTab(1);
    Click(page, "OnUsePlanClick");
    EXPECT_EQ(server.Count<LogicOfficerModifyReq>(), 0);
    EXPECT_EQ(TakeNotice(), "No officer of this plan can fight in this battle.");
}

// --- The alliance's cities

class GangOfficersTest : public OfficersTest {
protected:
    static Shared<GangOffersList> City(int32_t id, const char* name, std::vector<int32_t> officers)
    {
        GangOffersList city{.cityId = id, ._cityName = name, .pos = {950, 420}, .level = 3, .weaponId = 2005};
        // The officers in a city carry a level of their own and belong to the alliance, so they
        // needn't be among the role's.
        for (const int32_t officer : officers)
            city.officerInfoList.push_back(Share(GangOfficer{.officerId = officer, .level = 2, ._name = "Bo"}));
        return Share(city);
    }
};

TEST_F(GangOfficersTest, OneOfficerGoesToOneCity)
{
    EnterBattle();
    // The first city has two officers and is full, the second has one. The flag says that the role
    // hasn't sent anybody yet.
    server.Answer<QueryAllGangOfficerReq>(QueryAllGangOfficerRep::Data{
        .gangCityList = {City(1, "Kassel", {Karl, Felix}), City(2, "Ulm", {Tomas})}, .isAddGangOffer = false});
    const auto window = Open<PanelOfficerMain>(PanelOfficerMain::e_gangOfficer, int64_t{0});
    const auto page = window->Owner().GetBelow<PanelGangOfficerMain>();
    const auto send = [&](int officer) {
        Click(page->GOwnerList->GetChild(officer)->Owner().Get<SkeinPanel>(), "OnSelectedClick");
    };
    // The first city is selected from the start, so this is turned away before any question about
    // the cost.
    send(0);
    EXPECT_FALSE(IsOpen<PanelConsumeDialog>()) << "two are in the first city";
    ClickItem(page->GItemList, 1);
    Picture("officers_alliance.png");

    // The second in the list is Tomas, who is in Ulm by the answer above.
    send(1);
    Agree();
    EXPECT_EQ(TakeNotice(), "This officer is in a city of the alliance already.");
    server.Answer<AddGangOfficerBattleReq>(AddGangOfficerBattleRep::Data{.retCode = 1302});
    send(0);
    Agree();
    EXPECT_EQ(TakeNotice(), "You don't have enough money.");

    server.Answer<AddGangOfficerBattleReq>(AddGangOfficerBattleRep::Data());
    // The refusal for lack of money didn't use up the one officer the role may send, so the same
    // one can be sent again.
    send(0);
    Agree();
    EXPECT_EQ(server.Last<AddGangOfficerBattleReq>()->officerId, Vera);
    EXPECT_EQ(server.Last<AddGangOfficerBattleReq>()->cityId, 2);
    EXPECT_EQ(server.Last<AddGangOfficerBattleReq>()->gangId, 5);
    // Another officer, but the role has now sent its one, so not even the question appears.
    send(2);
    EXPECT_FALSE(IsOpen<PanelConsumeDialog>()) << "one is sent";
}
