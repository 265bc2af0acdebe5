#include "client/officers/PanelEditorNameDialog.h"
#include "client/officers/PanelFightOfficerMain.h"
#include "client/officers/PanelGangOfficerMain.h"
#include "client/officers/PanelOfficerDetailMain.h"
#include "client/officers/PanelOfficerMain.h"
#include "client/officers/PanelUnlockedDialog.h"
#include "client/session/scenes/Game.h"
#include "client/ui/boxes/PanelConsumeCrystalDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/panels/ShownData.h"
#include "protocol/messages/ls/login.h"
#include "tests/officers/OfficersTest.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

// Plan 1 has Vera.
class PlansTest : public OfficersTest {
protected:
    Ref<PanelOfficerMain> window;
    Ref<PanelFightOfficerMain> page;

    void OpenPlans(std::set<int32_t> fighting = {}, int32_t gangOfficer = 0)
    {
        EnterBattle(fighting, 0, gangOfficer);
        server.Answer<LobbyAlternativePlanReq>(Plan(1, {Vera, 999}));
        window = Open<PanelOfficerMain>(PanelOfficerMain::e_fightOfficer, int64_t{0});
        page = window->Owner().GetBelow<PanelFightOfficerMain>();
    }
    static LobbyAlternativePlanRep::Data Plan(int32_t num, std::vector<int32_t> officers)
    {
        return {.num = num, .officerList = std::move(officers), .planName = {{1, "Rivers"}}, .itemNum = 1};
    }
    int CountPlaces() const
    {
        int taken = 0;
        for (int i = 0; i < page->GItemList->CountChildren(); i++) {
            const auto place = page->GItemList->GetChild(i).As<ui::Container>();
            taken += place->GetController("Officer_status")->GetSelectedPage() == "taken";
        }
        return taken;
    }
    void Add(int officer) { Click(page->GOwnerList->GetChild(officer)->Owner().Get<SkeinPanel>(), "OnSelectedClick"); }
    void SelectTab(int tab) { Click(page->GTabList->GetChild(tab)); }
};

TEST_F(PlansTest, WhoIsChosenFightsOnceThePlayerLeaves)
{
    OpenPlans({Tomas});
    EXPECT_EQ(CountPlaces(), 1);
    EXPECT_THAT(Texts(page->GOwnerList), ElementsAre(StartsWith("Vera"), StartsWith("Piet"), StartsWith("Tomas")));
    Picture("officers_fight.png");
    Click(page->GOwnerList->GetChild(2)->Owner().Get<SkeinPanel>(), "OnDetailClick");
    EXPECT_EQ(Text(Opened<PanelOfficerDetailMain>()->GLevelProgress), "Max");
    EXPECT_EQ(Text(Opened<PanelOfficerDetailMain>()->GEffectList).substr(0, 6), "Lv.10 ");
    Picture("officer_highest.png");
    Click(Opened<PanelOfficerDetailMain>(), "OnCloseClick");
    Add(0);
    EXPECT_EQ(CountPlaces(), 2);
    EXPECT_EQ(server.Count<LogicOfficerModifyReq>(), 0);
    UIManager::Instance()->RemovePopupPanel();
    Settle();
    EXPECT_THAT(server.Last<LogicOfficerModifyReq>()->officerList, ElementsAre(Vera, Tomas));

    // Nothing is sent that isn't known, or that hasn't changed.
    const int sent = server.Count<LogicOfficerModifyReq>();
    server.Ignore<LogicOfficerReq>();
    window = Open<PanelOfficerMain>(PanelOfficerMain::e_fightOfficer, int64_t{0});
    UIManager::Instance()->RemovePopupPanel();
    Settle();
    EXPECT_FALSE(IsOpen<PanelOfficerMain>());
    EXPECT_EQ(server.Count<LogicOfficerModifyReq>(), sent);
}

// The game may end, or the connection, before he leaves.
TEST_F(PlansTest, WhoIsChosenFightsAlsoWhileThePlayerGoesOnChoosing)
{
    OpenPlans({Tomas});
    server.Ignore<LogicOfficerReq>();
    page->RequestBattleOfficers();
    Add(0);
    Pass(2);
    EXPECT_THAT(server.Last<LogicOfficerModifyReq>()->officerList, ElementsAre(Vera, Tomas));
    server.Send(LogicOfficerRep::Data{.officerList = Owned({Tomas})}); // as it was when he asked
    Settle();
    EXPECT_EQ(CountPlaces(), 2);
}

// What he has chosen comes back from the battle a few seconds later. Those who fight stand last only in a new list.
TEST_F(PlansTest, WhoeverGoesOnChoosingFindsTheListInItsOrder)
{
    OpenPlans();
    Add(0);
    server.Answer<LogicOfficerReq>(LogicOfficerRep::Data{.officerList = Owned({Vera})});
    Pass(12);
    EXPECT_THAT(Texts(page->GOwnerList), ElementsAre(StartsWith("Vera"), StartsWith("Tomas"), StartsWith("Piet")));

    // Nor does it bring back whom he takes out meanwhile.
    Click(page, "OnClearClick");
    server.Answer<LogicOfficerReq>(LogicOfficerRep::Data{.officerList = Owned({Vera}), .officerLockSize = 1});
    ShownData::AskAnew(NetChannelType::Battle);
    Settle();
    EXPECT_EQ(CountPlaces(), 0);
    Pass(2);
    EXPECT_TRUE(server.Last<LogicOfficerModifyReq>()->officerList.empty());
}

// On a slow line the battle's answer comes when the player has already chosen.
TEST_F(PlansTest, ALateAnswerTakesNobodyBack)
{
    OpenPlans({Tomas});
    page->Refresh();
    Add(0);
    EXPECT_EQ(CountPlaces(), 2);
    Settle();
    ASSERT_EQ(CountPlaces(), 2);
    UIManager::Instance()->RemovePopupPanel();
    Settle();
    EXPECT_THAT(server.Last<LogicOfficerModifyReq>()->officerList, ElementsAre(Vera, Tomas));
}

TEST_F(PlansTest, APlanIsMadeSavedAndTakenIntoBattle)
{
    OpenPlans({Tomas}, Piet);
    SelectTab(1);
    EXPECT_EQ(Text(page->GTitleNameText), "Rivers");
    EXPECT_EQ(CountPlaces(), 1) << "of two, one isn't the role's any more";
    Add(1);
    Picture("officers_plan.png");

    SelectTab(2);
    Refuse();
    EXPECT_EQ(Text(page->GTitleNameText), "Rivers") << "the player stays";
    EXPECT_TRUE(page->GTabList->GetChild(1).As<ui::Button>()->IsSelected());
    EXPECT_EQ(CountPlaces(), 2);

    // News of the battle, a new name and a look at another page leave the plan as the player has it.
    Click(window->TabCom->GetChild(1));
    Click(window->TabCom->GetChild(0));
    window->Refresh();
    Settle();
    server.Answer<LobbyAlternativePlanEditNameReq>(Plan(1, {Vera}));
    Click(page, "OnEditorNameClick");
    Type(Opened<PanelEditorNameDialog>()->GInputNameText, " Hills ");
    Click(Opened<PanelEditorNameDialog>(), "OnConfirmClick");
    EXPECT_EQ(server.Last<LobbyAlternativePlanEditNameReq>()->_name, "Hills");
    EXPECT_EQ(CountPlaces(), 2);

    server.Answer<LobbyModifyAlternativePlanReq>(Plan(1, {Vera, Piet}));
    Click(page, "OnUsePlanClick");
    Agree();
    EXPECT_EQ(server.Last<LobbyModifyAlternativePlanReq>()->num, 1);
    EXPECT_THAT(server.Last<LogicOfficerModifyReq>()->officerList, ElementsAre(Vera)) << "Piet is in a city";
    EXPECT_EQ(TakeNotice(), "These officers now fight in this battle.");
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
    Add(0);
    EXPECT_EQ(CountPlaces(), 1);
}

// Those who fight stand last. Sorted later on, the list would move under the player's finger.
TEST_F(PlansTest, WhoeverMakesAPlanFindsTheListInItsOrder)
{
    OpenPlans();
    Add(0);
    server.Answer<LogicOfficerReq>(LogicOfficerRep::Data{.officerList = Owned({Vera})});
    SelectTab(1);
    EXPECT_THAT(Texts(page->GOwnerList), ElementsAre(StartsWith("Tomas"), StartsWith("Piet"), StartsWith("Vera")));
    server.Answer<LogicOfficerReq>(LogicOfficerRep::Data{.officerList = Owned({Tomas})});
    Click(page, "OnUsePlanClick");
    EXPECT_THAT(Texts(page->GOwnerList), ElementsAre(StartsWith("Vera"), StartsWith("Piet"), StartsWith("Tomas")));
    EXPECT_EQ(TakeNotice(), "These officers now fight in this battle.");
}

TEST_F(PlansTest, PlacesAndPlansAreOpenedOneByOne)
{
    OpenPlans();
    server.Answer<LogicOfficerClearReq>(LogicOfficerClearRep::Data{.retCode = 1302});
    ClickItem(page->GItemList, 5);
    Click(Opened<PanelConsumeCrystalDialog>(), "OnConfirmClick");
    EXPECT_EQ(TakeNotice(), "You don't have enough money.");

    SelectTab(3);
    EXPECT_TRUE(page->GTabList->GetChild(0).As<ui::Button>()->IsSelected()) << "that one is locked";
    Click(Opened<PanelUnlockedDialog>(), "OnCloseClick");
    server.Answer<LobbyAlternativePlanOpenReq>(
        LobbyAlternativePlanRep::Data{.num = 3, .openNum = 1, .officerList = {Vera}});
    Click(page->GTabList->GetChild(3)->Owner().Get<SkeinPanel>(), "OnUnlockClick");
    Picture("officer_plan_open.png");
    Click(Opened<PanelUnlockedDialog>(), "OnConfirmClick");
    EXPECT_EQ(page->GTabList->GetChild(3).As<ui::Container>()->GetController("state")->GetSelectedPage(), "open");
    EXPECT_EQ(CountPlaces(), 0) << "the player is still at the battle";
}

TEST_F(PlansTest, ABattleTakesNoMoreOfAPlanThanItHasPlacesFor)
{
    EnterBattle();
    LogicOfficerRep::Data owned;
    std::vector<int32_t> ids;
    for (int32_t id = 101; id <= 107; id++) {
        ids.push_back(id);
        owned.officerList.push_back(Share(OfficerInfo{.id = id, .level = 1}));
    }
    server.Answer<LogicOfficerReq>(owned);
    server.Answer<LobbyAlternativePlanReq>(Plan(1, ids));
    window = Open<PanelOfficerMain>(PanelOfficerMain::e_fightOfficer, int64_t{0});
    page = window->Owner().GetBelow<PanelFightOfficerMain>();
    SelectTab(1);
    EXPECT_EQ(CountPlaces(), 7);
    Click(page, "OnUsePlanClick");
    EXPECT_THAT(server.Last<LogicOfficerModifyReq>()->officerList, ElementsAre(101, 102, 103, 104, 105));
    EXPECT_EQ(TakeNotice(), "This battle has places for 5 officers. The first of the plan now fight.");
}

TEST_F(PlansTest, APlanWithoutOfficersLeavesTheBattleThoseItHas)
{
    OpenPlans({Tomas}, Vera);
    SelectTab(1);
    Click(page, "OnUsePlanClick");
    EXPECT_EQ(server.Count<LogicOfficerModifyReq>(), 0);
    EXPECT_EQ(TakeNotice(), "No officer of this plan can fight in this battle.");
}

TEST_F(PlansTest, AnOrderThatGoesWithTheConnectionIsNotCalledDone)
{
    OpenPlans({Tomas});
    SelectTab(1);
    server.Ignore<LogicOfficerReq>();
    Click(page, "OnUsePlanClick");
    SocketWorker::Instance()->DisconnectBattleField();
    EXPECT_EQ(TakeNotice(), "") << "the battle hasn't said so";
    Agree();

    server.Answer<LogicOfficerReq>(LogicOfficerRep::Data{.officerList = Owned({Vera})});
    Click(page, "OnUsePlanClick");
    EXPECT_EQ(TakeNotice(), "These officers now fight in this battle.");
}

// The filter and the buttons are there before the answer is.
TEST_F(PlansTest, ALostAnswerLeavesTheWindowUsable)
{
    EnterBattle();
    server.Ignore<LogicOfficerReq>();
    server.Answer<QueryAllGangOfficerReq>(QueryAllGangOfficerRep::Data());
    window = Open<PanelOfficerMain>(PanelOfficerMain::e_fightOfficer, int64_t{0});
    const auto tryPage = [this](const Ref<SkeinPanel>& shown) {
        Pass(31);
        Agree();
        Click(shown, "OnSelectConditionClick");
        Click(shown->Owner().GetBelow<PanelOfficerSelectCondition>(), "OnConfirmClick");
    };
    page = window->Owner().GetBelow<PanelFightOfficerMain>();
    tryPage(page);
    Click(page, "OnClearClick");
    Click(window->TabCom->GetChild(2));
    const auto cities = window->Owner().GetBelow<PanelGangOfficerMain>();
    tryPage(cities);

    server.Answer<LogicOfficerReq>(LogicOfficerRep::Data{.officerList = Owned()});
    Pass(5);
    EXPECT_EQ(cities->GOwnerList->CountChildren(), 3) << "asked for once more";
    server.Answer<LogicOfficerReq>(LogicOfficerRep::Data{.officerList = {Owned().front()}});
    ShownData::AskAnew(NetChannelType::Battle);
    Settle();
    EXPECT_EQ(cities->GOwnerList->CountChildren(), 1) << "connected again";
    UIManager::Instance()->RemovePopupPanel();
    Settle();
    EXPECT_FALSE(IsOpen<PanelOfficerMain>());
}

// --- The alliance's cities

class GangOfficersTest : public OfficersTest {
protected:
    static Shared<GangOffersList> City(int32_t id, const char* name, std::vector<int32_t> officers)
    {
        GangOffersList city{.cityId = id, ._cityName = name, .pos = {950, 420}, .level = 3, .weaponId = 2005};
        for (const int32_t officer : officers)
            city.officerInfoList.push_back(Share(GangOfficer{.officerId = officer, .level = 2, ._name = "Bo"}));
        return Share(city);
    }
};

// Officers stand by their levels, which rise while he looks: the question says whom he has tapped.
TEST_F(GangOfficersTest, WhoeverSendsAnOfficerReadsWhoItIsAndWhereHeGoes)
{
    EnterBattle();
    server.Answer<QueryAllGangOfficerReq>(QueryAllGangOfficerRep::Data{.gangCityList = {City(2, "Ulm", {})}});
    const auto window = Open<PanelOfficerMain>(PanelOfficerMain::e_gangOfficer, int64_t{0});
    const auto page = window->Owner().GetBelow<PanelGangOfficerMain>();
    const auto send = [&] { Click(page->GOwnerList->GetChild(1)->Owner().Get<SkeinPanel>(), "OnSelectedClick"); };
    EXPECT_THAT(Texts(page->GOwnerList), ElementsAre(StartsWith("Vera"), StartsWith("Tomas"), StartsWith("Piet")));
    auto officers = Owned();
    officers.front()->level = 11;
    server.Answer<LogicOfficerReq>(LogicOfficerRep::Data{.officerList = officers});
    ShownData::AskAnew(NetChannelType::Battle);
    Settle();
    EXPECT_THAT(Texts(page->GOwnerList), ElementsAre(StartsWith("Vera"), StartsWith("Piet"), StartsWith("Tomas")));
    send();
    EXPECT_THAT(Text(Opened<PanelConsumeDialog>()->ContentText), AllOf(HasSubstr("Piet"), HasSubstr("Ulm")));
    Picture("officer_to_city.png");
}

TEST_F(GangOfficersTest, OneOfficerGoesToOneCity)
{
    EnterBattle();
    QueryAllGangOfficerRep::Data cities{.gangCityList = {City(1, "Kassel", {Karl, Felix}), City(2, "Ulm", {Tomas})},
                                        .isAddGangOffer = false};
    server.Answer<QueryAllGangOfficerReq>(cities);
    const auto window = Open<PanelOfficerMain>(PanelOfficerMain::e_gangOfficer, int64_t{0});
    const auto page = window->Owner().GetBelow<PanelGangOfficerMain>();
    const auto send = [&](int officer) {
        Click(page->GOwnerList->GetChild(officer)->Owner().Get<SkeinPanel>(), "OnSelectedClick");
    };
    send(0);
    EXPECT_FALSE(IsOpen<PanelConsumeDialog>()) << "two are in the first city";
    ClickItem(page->GItemList, 1);
    Picture("officers_alliance.png");

    send(1);
    Agree();
    EXPECT_EQ(TakeNotice(), "This officer is in a city of the alliance already.");
    server.Answer<AddGangOfficerBattleReq>(AddGangOfficerBattleRep::Data{.retCode = 1302});
    cities.gangCityList.erase(cities.gangCityList.begin());
    server.Answer<QueryAllGangOfficerReq>(cities);
    send(0);
    Agree();
    EXPECT_EQ(TakeNotice(), "You don't have enough money.");
    EXPECT_EQ(Texts(page->GItemList).size(), 1u) << "what is there by now";

    server.Answer<AddGangOfficerBattleReq>(AddGangOfficerBattleRep::Data());
    send(0);
    Agree();
    EXPECT_EQ(server.Last<AddGangOfficerBattleReq>()->officerId, Vera);
    EXPECT_EQ(server.Last<AddGangOfficerBattleReq>()->cityId, 2);
    EXPECT_EQ(server.Last<AddGangOfficerBattleReq>()->gangId, 5);
    send(2);
    EXPECT_FALSE(IsOpen<PanelConsumeDialog>()) << "one is sent";
}
