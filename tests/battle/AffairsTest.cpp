/*
 * Opens the window of internal affairs as a player would and checks what its pages show, which
 * requests they send and how they take later news. A test lays down with server.Answer what a
 * request will get, opens a page, clicks, and compares texts, the selection and what server.Last
 * or server.Count report. Answers for a page's first requests must be set before it opens, because
 * it asks at once. Later news come by Tell, often as a CancelProcessRes, after which Pass(2) gives
 * the build page time to fetch its lists again. The pages act on the selection on the map, the
 * preferences and the red mark outside the window too.
 */
#include "client/battle/affairs/CommonInfoManager.h"
#include "client/battle/affairs/GangLog.h"
#include "client/battle/affairs/PanelAffairBuyQueue.h"
#include "client/battle/affairs/PanelAffairBuyQueueItem.h"
#include "client/battle/affairs/PanelAffarisBuildItem.h"
#include "client/battle/affairs/PanelAffarisBuildQueueItem.h"
#include "client/battle/affairs/PanelAffarisBuildTab2Item.h"
#include "client/battle/affairs/PanelAffarisBuildWaitItem.h"
#include "client/battle/affairs/PanelBuildSelectPos.h"
#include "client/battle/affairs/PanelFacilityInfoDialog.h"
#include "client/battle/affairs/PanelInternalAffaris.h"
#include "client/battle/affairs/PanelInternalAffarisBuild.h"
#include "client/battle/affairs/PanelInternalAffarisCity.h"
#include "client/battle/affairs/PanelInternalAffarisCityTab.h"
#include "client/battle/affairs/PanelInternalAffarisCountry.h"
#include "client/battle/affairs/PanelInternalAffarisFacility.h"
#include "client/battle/affairs/PanelInternalAffarisFacilityItem.h"
#include "client/battle/affairs/PanelInternalOutputItem.h"
#include "client/battle/affairs/PanelLeaderImprovementMain.h"
#include "client/battle/affairs/PanelLeaderImprovementResItem.h"
#include "client/battle/cities/PanelCityProtectMain.h"
#include "client/battle/construction/PanelFacilityBuildChooseMain.h"
#include "client/battle/market/PanelTradeExchangeMain.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/supply/PanelTroopSupplyMain.h"
#include "client/battle/transport/PanelTransportMain.h"
#include "client/battle/troops/PanelTroopsLimitDialog.h"
#include "client/core/RoleManager.h"
#include "client/core/time/ServerClock.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/PanelConsumeCrystalDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/goods/PanelChangeNumDialog.h"
#include "config/GoodType.h"
#include "config/tables/battlefield.h"
#include "config/tables/building.h"
#include "config/tables/officer.h"
#include "config/tables/settings.h"
#include "config/tables/shop.h"
#include "config/tables/territory.h"
#include "engine/device/Preferences.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/lobby/pay.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/bubble.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"
#include "protocol/messages/ls/quick.h"
#include "protocol/messages/ls/supply.h"
#include "protocol/messages/ls/view_protect.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"
#include "toolkit/stage/Scroll.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/widgets/Slider.h"

// The window of internal affairs, in a battle.
class AffairsTest : public InBattle {
protected:
    // These are the weapType numbers of the records, and as the enum is unscoped they pass as
    // int32_t without a cast.
    enum Weapon { City = 2005, Camp = 2001, Factory = 2007, Works = 2002 };
    using Window = PanelInternalAffaris;

    // The caller has to name the class that belongs to the page number, since nothing here ties
    // the two together. Settle comes before the search, so that the window can build the page and
    // take in the answers first.
    template <class Page>
    Ref<Page> Show(Window::UIType page)
    {
        Window::OpenUI(page, {});
        Settle();
        return Scene::Get<Page>();
    }
    // The row's own class sits on the object that owns the list child. The row has to exist: the
    // index is not checked here.
    template <class Item>
    static Ref<Item> ItemOf(const Ref<ui::List>& list, int index)
    {
        return list->GetChild(index)->Owner().Get<Item>();
    }
    // The record is shared, and the caller may still change it, for instance to damage it. The
    // state is a mask, 1 << state, and 0 means that none is set. The instance number makes both
    // the name and the id, so House 40 is Id(Me, 40).
    static Shared<CurrBuildInfo> Building(int32_t instance, int32_t weapon, int32_t state = 0)
    {
        return Share(CurrBuildInfo{.id = instance,
                                   ._name = "House " + std::to_string(instance),
                                   .level = 1,
                                   .currHp = 100,
                                   .maxHp = 100,
                                   .weapType = weapon,
                                   .state = state,
                                   .mapObjId = Id(Me, instance),
                                   .pos = {Meadow.x, Meadow.z},
                                   .money = 500});
    }
    // It costs 100 unless told otherwise. List gives a stock of 1000, so a price of 5000 makes it
    // an offer that cannot be paid.
    static Shared<CreateUnitInfo> Offer(int32_t weapon, int32_t money = 100)
    {
        return Share(CreateUnitInfo{.type = weapon, .state = {ToBuildState::can}, .money = money, .maxnum = 3});
    }
    static Shared<CityAreaCenter> Centre(int32_t instance, int32_t weapon = City, bool isCapital = false)
    {
        return Share(CityAreaCenter{.id = Id(Me, instance),
                                    .weapType = weapon,
                                    ._name = "City " + std::to_string(instance),
                                    .level = 2,
                                    .pos = {Meadow.x, Meadow.z},
                                    .isCapital = isCapital});
    }
    // A centre with these buildings, all of them with the same stock.
    static BuildListInfoRes::Data List(const std::vector<Shared<CurrBuildInfo>>& buildings,
                                       const std::vector<Shared<CreateUnitInfo>>& offers = {})
    {
        BuildListInfoRes::Data list{.createUnitInfoList = offers, .queueMax = 3, .money = 1000};
        // The map is keyed by mapObjId: two buildings with the same instance number would become
        // one.
        for (const auto& building : buildings)
            list.currBuildInfoMap[building->mapObjId] = building;
        return list;
    }
    // The build page with two cities.
    Ref<PanelInternalAffarisBuild> ShowBuildings(const BuildListInfoRes::Data& list)
    {
        BuildCityListRep::Data cities;
        // The capital, 30, comes last in the second area, so a page that simply took the first
        // centre would ask for 31. The building list is the same whichever centre is asked for.
        cities.citys = {
            Share(CityList{.type = CityList::CityArea, .centers = {Centre(31)}}),
            Share(CityList{.type = CityList::CityArea, .centers = {Centre(32, Works), Centre(30, City, true)}})};
        server.Answer<BuildCityListReq>(cities);
        server.Answer<BuildListInfoReq>(list);
        return Show<PanelInternalAffarisBuild>(Window::Build);
    }
};

TEST_F(AffairsTest, MarkedCitiesAreKeptUntilThePlayerHasSeenThem)
{
    const auto affairs = CommonInfoManager::Instance();
    const auto red = [] { return Screen().City->GetController("red")->GetSelectedIndex(); };
    // Instance 5 is sent twice and kept once. The stored text has instance|owner for each, with a
    // comma after every entry, the last one too.
    Tell(InternalAffairsRedRes::Data{.centerBuildingIdList = {Id(Me, 5), Id(Me, 7), Id(Me, 5)}});
    EXPECT_EQ(affairs->GetInternalAffarisBuildPads(), (std::vector{Id(Me, 5), Id(Me, 7)}));
    EXPECT_EQ(Preferences::GetText("IAPad71"), "5|7,7|7,");
    EXPECT_EQ(red(), 1);

    // Just 5|9 can be read: x|9 and 8|y have a part that is no number, and 7 has no bar. Bad
    // entries are skipped and do not spoil the good one.
    Preferences::SetText("IAPad71", "5|9,x|9,7,8|y,");
    affairs->InitInternalAffarisBuildPads();
    EXPECT_EQ(affairs->GetInternalAffarisBuildPads(), std::vector{Id(9, 5)});

    Window::OpenUI();
    Settle();
    // Once the window has been opened and closed, the marks count as seen. The list and the red
    // mark on the screen have to be cleared together.
    Opened<Window>()->OnCloseClick(*std::make_unique<ui::Event>());
    Settle();
    EXPECT_TRUE(affairs->GetInternalAffarisBuildPads().empty());
    EXPECT_EQ(red(), 0);
}

TEST_F(AffairsTest, SettingsSayWhatCitiesHold)
{
    EXPECT_EQ(CommonInfoManager::Instance()->GetCenterCityCanBuildNum().at(City), 12);
    // The role is ended before the rows change and the manager is fetched anew after that, so that
    // the settings are read again and not remembered from before.
    GameUtils::EndRole();
    // abc has no number and is left out, 2005|x counts as 0, and of the two entries for 2001 the
    // later wins, 8 and not 6. A price that cannot be read becomes 0, while an empty shop id
    // between two commas keeps its place.
    Content::SetRows<TClientConfig>({{._enumName = "eNumberOfBuildingPositions", ._value = "2001|6,abc,2005|x,2001|8"},
                                     {._enumName = "equeueYuanjiaPrice", ._value = "free"},
                                     {._enumName = "eBuildingWaitingQueueID", ._value = "a,,b"}});
    const auto affairs = CommonInfoManager::Instance();
    EXPECT_EQ(affairs->GetCenterCityCanBuildNum(), (std::map<int32_t, int32_t>{{Camp, 8}, {City, 0}}));
    EXPECT_EQ(affairs->GetQueueYuanjia(), 0);
    EXPECT_EQ(affairs->GetQueueShopIds(), (Lines{"a", "", "b"}));
}

TEST_F(AffairsTest, TheCountryTellsWhatBringsMoney)
{
    PlayerManager::MainPlayer()._money = 1234567;
    NationalInfoRes::Data country{.areaNum = 3, .gangCityNum = 7};
    // The position is 1000 times the instance number and 150. The page divides by 100 and drops
    // the rest, so the building with instance 3 reads (30,1).
    const auto add = [&](const char* name, int32_t weapon, int32_t value, int32_t instance) {
        country.outputBuildingList.push_back(Share(OutputBuildingInfo{.weapType = weapon,
                                                                      ._key = name,
                                                                      .value = value,
                                                                      .pos = {static_cast<float>(1000 * instance), 150},
                                                                      .buildingId = Id(Me, instance)}));
    };
    add("Farm", 2022, 30, 1);
    add("Ruin", 2022, 0, 2);
    add("Farm", 2022, -5, 3);
    add("Great farm", 2038, 40, 4);
    server.Answer<NationalInfoReq>(country);
    const auto page = Show<PanelInternalAffarisCountry>(Window::Country);
    // The one without output is left out, and the great farm is not in this list though it counts
    // in the total. That is 30 + 40 = 70: the loss of 5 stands in its row but is not taken off.
    EXPECT_EQ(Texts(page->GFarmList), (Lines{"Farm  30/h  (10,1)", "Farm  -5/h  (30,1)"}));
    EXPECT_EQ(Text(page->GAllProductionText), "70/h");
    EXPECT_EQ(Text(page->GGangCityNumText), "7/5");
    Picture("affairs_country.png");
    Click(page, "OnBtnTroopLimitClick");
    EXPECT_TRUE(IsOpen<PanelTroopsLimitDialog>());
    UIManager::Instance()->RemovePopupPanel();
    Click(page, "OnBtnBuildingLimitClick");
    EXPECT_TRUE(IsOpen<PanelLeaderImprovementMain>());
    UIManager::Instance()->RemovePopupPanel();

    Click(ItemOf<PanelInternalOutputItem>(page->GFarmList, 1), "OnJumpClick");
    EXPECT_FALSE(IsOpen<Window>());
    ASSERT_TRUE(Selector::Instance()->ActiveSelection());
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 3)) << "the one that was tapped, not its namesake";
}

TEST_F(AffairsTest, TheServersWordsAreShown)
{
    const InternalAffairsRequestRes::Data begins{.type = 2, .pramList = {"Camp"}};
    Tell(begins);
    EXPECT_EQ(TakeNotice(), "") << "the window is closed";
    Window::OpenUI();
    Settle();
    Tell(begins);
    // The sentence has a place for a level too, but the message brought one word only: what is
    // lacking is left blank.
    EXPECT_EQ(TakeNotice(), "Camp is being raised to level .");
}

TEST_F(AffairsTest, CentresStandInOrderAndTheirBuildingsByWhatCanBeDone)
{
    BuildListInfoRes::Data list =
        List({Building(30, City), Building(41, Factory), Building(40, Camp, 1 << MapObjState::Leveluping)},
             {Offer(Camp), Offer(Factory, 5000)});
    const auto page = ShowBuildings(list);
    EXPECT_EQ(server.Last<BuildListInfoReq>()->id, Id(Me, 30)) << "the capital";
    // Three stand and two more are offered. Once the offers fall away further down, the same field
    // reads 3/3.
    EXPECT_EQ(Text(page->BuildingNum), "3/5");
    const Lines rows = Texts(page->BuildingList);
    ASSERT_EQ(rows.size(), 5u);
    // With a stock of 1000 the camp at 100 can be paid and the factory at 5000 cannot. The
    // building at work comes first and the offer out of reach comes last.
    const char* order[] = {"House 40", "House 30", "Camp", "House 41", "Weapon factory"};
    // Each row has to begin with the name; 0 is the place where it is found.
    for (size_t i = 0; i < rows.size(); i++)
        EXPECT_EQ(rows[i].find(order[i]), 0u) << rows[i];
    EXPECT_NE(rows[2].find("Can be built"), std::string::npos) << rows[2];
    EXPECT_NE(rows[4].find("Not enough resources"), std::string::npos) << rows[4];
    Picture("affairs_build.png");

    // Or by their kind, which the device remembers.
    const auto sort = [&](CentreBuildings::OrderType order) {
        // The click opens the drop-down, which is then the last child of the root. The order is
        // used as a row number below, so the rows have to stand as the values of the enum do.
        Click(page->SortOption);
        const auto root = ui::Stage::GetRoot();
        const auto dropDown = root->GetChild(root->CountChildren() - 1).As<ui::Container>();
        ClickItem(dropDown->GetChild<ui::List>("list"), order);
    };
    sort(CentreBuildings::Type);
    // 2001 is the lowest type here. Within it the offered camp comes before House 40, which is
    // standing already.
    EXPECT_EQ(Texts(page->BuildingList)[0].find("Camp"), 0u);
    EXPECT_EQ(Texts(page->BuildingList)[1].find("House 40"), 0u);
    EXPECT_EQ(Preferences::GetInt("AffarisBuild_OrderType7"), CentreBuildings::Type);
    // Back to the first order, because row 4 is the offered weapon factory there.
    sort(CentreBuildings::Common);

    // What the player has chosen stays when news arrive, also what is not built yet.
    ClickItem(page->BuildingList, 4);
    EXPECT_EQ(page->ChosenToBuild(), Factory);
    // The stock differs from before, so the page has something new to draw. CancelProcessRes makes
    // it ask, and 2 seconds are longer than the one second that it keeps between requests.
    list.money = 900;
    server.Answer<BuildListInfoReq>(list);
    Tell(CancelProcessRes::Data{});
    Pass(2);
    EXPECT_EQ(page->ChosenToBuild(), Factory);

    // Where nothing may be built, nothing is offered.
    Content::SetRows<TInitGConfig>({{.battlefieldId = 1, .specialCity = 1}});
    // The row is for the ground under Meadow, where all these buildings stand. The server's reply
    // still holds the offers, so it is the page that has to drop them, and the player's choice
    // with them.
    Content::SetRows<TMapDataEditor>(
        {{._mapId = "river", .terId = GameUtils::GetTerrainId({Meadow.x, Meadow.z}), .createType = 1}});
    list.money = 800;
    server.Answer<BuildListInfoReq>(list);
    Tell(CancelProcessRes::Data{});
    Pass(2);
    EXPECT_EQ(Text(page->BuildingNum), "3/3");
    EXPECT_EQ(page->ChosenToBuild(), 0);
}

TEST_F(AffairsTest, NothingIsCalledIdleBeforeTheServerHasTold)
{
    const auto isIdle = [](const auto& page) {
        return Text(page->ProductItem).find("Nothing is") != std::string::npos;
    };
    // The request stays unanswered, so the page knows nothing yet and must not claim that nothing
    // is going on. The second opening gets an answer without any work in it, and there the words
    // are right.
    server.Ignore<BuildCityListReq>();
    EXPECT_FALSE(isIdle(Show<PanelInternalAffarisBuild>(Window::Build)));
    Window::ClosePanel();
    EXPECT_TRUE(isIdle(ShowBuildings(List({Building(30, City)}))));
}

TEST_F(AffairsTest, AnotherCentreIsChosenOrShownOnTheMap)
{
    const auto page = ShowBuildings(List({Building(30, City)}, {Offer(Factory)}));
    EXPECT_EQ(server.Count<GetGemShopReq>(), 1) << "places in the queue are for sale";
    // A row is found by its caption, so the test need not know its place in the tree. Both returns
    // must have the same type, which is why the empty reference is spelled out.
    const auto row = [&](int32_t instance) {
        for (const auto& each : page->TabTree->Owner().GetAllBelow<PanelAffarisBuildTab2Item>())
            if (Text(each->CityName) == "City " + std::to_string(instance)) return each;
        return Ref<PanelAffarisBuildTab2Item>();
    };
    ClickItem(page->BuildingList, 1);
    // A click on the centre that is open already still fetches the cities again, exactly once, and
    // leaves the choice alone.
    const int asked = server.Count<BuildCityListReq>();
    Click(row(30)->Panel);
    EXPECT_EQ(server.Count<BuildCityListReq>(), asked + 1);
    EXPECT_EQ(page->ChosenToBuild(), Factory) << "it is the same centre";
    Click(row(31)->Panel);
    EXPECT_EQ(server.Last<BuildListInfoReq>()->id, Id(Me, 31));
    // Finding 32 on the map does not make it the page's centre: that is still 31 when the window
    // opens again, and not the capital either.
    Click(row(32), "OnFindClick");
    EXPECT_FALSE(IsOpen<Window>());
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 32));
    // It opens again where the player was.
    Show<PanelInternalAffarisBuild>(Window::Build);
    EXPECT_EQ(server.Last<BuildListInfoReq>()->id, Id(Me, 31));
}

TEST_F(AffairsTest, NewsAskTheServerOnceASecond)
{
    ShowBuildings(List({Building(30, City)}));
    const int before = server.Count<BuildListInfoReq>();
    // 20 messages within 2 seconds: at one request a second there is room for 3, at the start,
    // after 1 and after 2. At least one has to go out, or the news would be lost.
    for (int i = 0; i < 20; i++) {
        Tell(CancelProcessRes::Data{});
        Pass(0.1);
    }
    EXPECT_LE(server.Count<BuildListInfoReq>() - before, 3);
    EXPECT_GE(server.Count<BuildListInfoReq>() - before, 1);
}

// The stock grows meanwhile, and nobody tells of that.
TEST_F(AffairsTest, ThePageLooksAgainWhenAnybodyComesOrGoes)
{
    ShowBuildings(List({Building(30, City)}));
    // Requests from the opening have to be over before the count is taken, and each later wait of
    // 2 seconds keeps the next event clear of the pause between requests. So the count must rise
    // by exactly 1 each time.
    Pass(2);
    int asked = server.Count<BuildListInfoReq>();
    Enter({Unit(Id(Foe, 70), {Meadow.x - 30, Meadow.z})});
    Pass(2);
    EXPECT_EQ(server.Count<BuildListInfoReq>(), ++asked);
    Tell(DelMapObject::Data{.leaveList = {Id(Foe, 70)}});
    Pass(2);
    EXPECT_EQ(server.Count<BuildListInfoReq>(), ++asked);
}

TEST_F(AffairsTest, WorkIsFinishedOrGivenUpAsThePlayerSawIt)
{
    const auto busy = Building(40, Camp, 1 << MapObjState::Leveluping);
    // restTime is the moment of the end and not a duration. It lies 59999 milliseconds ahead, just
    // under a minute, and that is what makes finishing the work free.
    busy->currState = {.type = MapObjState::Leveluping, .tatalTime = 600000, .restTime = ServerClock::Now() + 59999};
    BuildListInfoRes::Data list = List({Building(30, City), busy});
    list.waitQueue = {Share(WaitQueueBean{.type = MapObjState::Leveluping, .weapType = City, .mapObjId = Id(Me, 30)})};
    const auto page = ShowBuildings(list);
    // The two counts run in opposite ways. QueueNum tells the places still free, so it rises to
    // 2/2 once the work is done; WaitNum tells the orders that wait, so it falls to 0/3 when one
    // is deleted.
    EXPECT_EQ(Text(page->QueueNum), "1/2");
    EXPECT_EQ(Text(page->WaitNum), "1/3");
    Picture("affairs_work.png");

    const auto work = page->ProductItem->Owner().Get<PanelAffarisBuildQueueItem>();
    EXPECT_EQ(Text(work->Cost), "Free") << "the last minute";
    Click(work, "OnCancelClick");
    EXPECT_EQ(Text(Opened<PanelConsumeDialog>()->CancelBtn), "No") << "'Cancel' could mean either";
    Click(Opened<PanelConsumeDialog>(), "ConfirmBtn");
    EXPECT_EQ(server.Last<CancelProcessReq>()->id, Id(Me, 40));
    EXPECT_EQ(server.Last<CancelProcessReq>()->type, MapObjState::Leveluping);
    Tell(CancelProcessRes::Data{});
    // The price is asked for first, and the box opens when it has come. The camp is taken out of
    // the server's list before the click that pays, since the page fetches that list again after
    // QuickProgressRes.
    Click(work, "OnQuickClick");
    EXPECT_EQ(server.Last<QuickProgressDiamondReq>()->id, Id(Me, 40));
    Tell(QuickProgressDiamondRes::Data{.id = Id(Me, 40), .diamond = 8});
    list.currBuildInfoMap.erase(Id(Me, 40));
    server.Answer<BuildListInfoReq>(list);
    Click(Opened<PanelConsumeCrystalDialog>(), "OnConfirmClick");
    EXPECT_EQ(server.Last<QuickProgressReq>()->id, Id(Me, 40));
    // Leveluping in the record becomes BuildUpLevel in the order: the function has to fit the work
    // that is hurried.
    EXPECT_EQ(server.Last<QuickProgressReq>()->qucickFunction.type, QuickFunction::BuildUpLevel);
    Tell(QuickProgressRes::Data{.id = Id(Me, 40)});
    Pass(2);
    EXPECT_EQ(Text(page->QueueNum), "2/2") << "what was paid for is done";

    // The count has to fall with this reply alone. No time passes, and the list that the server
    // would give still has the waiting entry.
    server.Answer<BuildDelQueueReq>(BuildDelQueueRep::Data{});
    Click(ItemOf<PanelAffarisBuildWaitItem>(page->WaitList, 0), "OnDeleteClick");
    EXPECT_EQ(server.Last<BuildDelQueueReq>()->type, MapObjState::Leveluping);
    EXPECT_EQ(Text(page->WaitNum), "0/3");
}

TEST_F(AffairsTest, WhatIsRepairedIsWholeAsSoonAsThatIsOver)
{
    const auto camp = Building(40, Camp, 1 << MapObjState::Repairing);
    camp->currHp = 50;
    camp->currState = {.type = MapObjState::Repairing, .tatalTime = 8000, .restTime = ServerClock::Now() + 5000};
    const auto page = ShowBuildings(List({Building(30, City), camp}));
    // The row is looked up at each call, because a redraw may have put another object in its
    // place. Row 1 is the camp.
    const auto isDamaged = [&] { return IsShown(ItemOf<PanelAffarisBuildItem>(page->BuildingList, 1)->Hp); };
    EXPECT_TRUE(isDamaged());
    // From here on the server would tell of a whole camp, but no message says so. The repair ends
    // after 5 of the 7 seconds, and the page has to ask again by itself.
    server.Answer<BuildListInfoReq>(List({Building(30, City), Building(40, Camp)}));
    Pass(7);
    EXPECT_FALSE(isDamaged());
}

TEST_F(AffairsTest, CitiesOutOfViewSupplyTroopsToo)
{
    // This city stands on the map, to be picked as the target later. City 30, which sends the
    // supplies, is known just from the lists and was never entered as an actor.
    EnterAttr other = Unit(Id(Me, 60), {Meadow.x + 40, Meadow.z}, City);
    other._name = "Ulm";
    Enter({other});
    const auto page = ShowBuildings(List({Building(30, City)}));
    const auto supply = page->CmdList->GetChild<ui::Container>("53");
    ASSERT_TRUE(supply);
    // It lights the red mark, so that the check below can tell whether the window that gave way
    // counts as seen.
    Tell(InternalAffairsRedRes::Data{.centerBuildingIdList = {Id(Me, 31)}});
    server.Answer<SupplyListReq>(SupplyListRes::Data{.id = Id(Me, 30), .food = 10});
    Click(supply);
    const auto window = Opened<PanelTroopSupplyMain>();
    ASSERT_TRUE(window);
    // The switch is told to the server at once, and the airdrop has to carry the same choice later
    // as aliesToggle.
    Click(window->GAirdropAlliedBtn);
    EXPECT_TRUE(server.Last<SupplySwitchReq>()->airdropToggle);

    // The player says on the map where to: the windows give way, and what they showed has been seen.
    Click(window, "OnAirDropClick");
    EXPECT_FALSE(IsOpen<Window>());
    EXPECT_FALSE(IsOpen<PanelTroopSupplyMain>());
    EXPECT_EQ(Screen().City->GetController("red")->GetSelectedIndex(), 0);
    // Meanwhile he looks at others; one of them dies.
    Enter({Unit(Id(Foe, 70), {Meadow.x - 30, Meadow.z})});
    // Turning to a foe changes the selection without answering the question where to, and the
    // foe's end clears it. The order has to outlive both and take the next city that is picked.
    Selector::Instance()->TurnTo(PickInfo::Of(*Find(Id(Foe, 70))));
    Tell(DelMapObject::Data{.leaveList = {Id(Foe, 70)}});
    EXPECT_TRUE(CommandManager::Instance()->WaitingForTap());
    Selector::Instance()->TurnTo(PickInfo::Of(*Find(Id(Me, 60))));
    Settle();
    Click(Opened<PanelConsumeDialog>(), "ConfirmBtn");
    ASSERT_TRUE(server.Last<StartSpecialSupplyReq>());
    // The source is the centre of the page, though the selection has moved to others since.
    EXPECT_EQ(server.Last<StartSpecialSupplyReq>()->srcId, Id(Me, 30));
    EXPECT_EQ(server.Last<StartSpecialSupplyReq>()->dstId, Id(Me, 60));
    EXPECT_TRUE(server.Last<StartSpecialSupplyReq>()->aliesToggle);
}

TEST_F(AffairsTest, ANewBuildingGetsThePlaceThatWasPicked)
{
    // A key point packs two square numbers of 14 bits each, x in the lower bits and y above.
    // Adding a half gives the middle of the square: 32771 is x 3 and y 2, thus (224, 160).
    const int32_t point = TerrainDatabase::MapSet()->_map._keyPoints.front();
    const Vector2D centre{(static_cast<float>(point & 0x3FFF) + 0.5f) * 64,
                          (static_cast<float>(point >> 14 & 0x3FFF) + 0.5f) * 64};
    const auto* slots = TerrainDatabase::TryGetBuildingSlot(centre);
    ASSERT_TRUE(slots);
    // Slots are counted from the start of the container, and the index has to be below its size.
    const auto placeOf = [&](size_t index) {
        const Vec2Int& place = (slots->begin() + static_cast<std::ptrdiff_t>(index))->first;
        return Vector2D{static_cast<float>(place.x), static_cast<float>(place.y)};
    };
    const auto city = Building(30, City), camp = Building(40, Camp);
    city->pos = centre;
    // The city stands at the key point whose slots were looked up, and the camp takes the first of
    // them, which the popup must then bar.
    camp->pos = placeOf(0);
    const auto page = ShowBuildings(List({city, camp}, {Offer(Factory)}));
    // Row 1 is the offered factory, which stands between the two buildings.
    ClickItem(page->BuildingList, 1);
    EXPECT_EQ(page->ChosenToBuild(), Factory);
    Click(page->CmdList->GetChild(0));

    auto popup = Opened<PanelBuildSelectPos>();
    ASSERT_TRUE(popup);
    EXPECT_FALSE(popup->Slots->GetChild(0)->IsTouchable()) << "somebody stands there";
    // The popup lists the slots in the order of the database, so its row 2 has to send placeOf(2).
    ClickItem(popup->Slots, 2);
    Picture("affairs_slots.png");
    Click(popup, "OnConfirmClick");
    EXPECT_EQ(server.Last<CreateCommonBuildingReq>()->type, Factory);
    EXPECT_EQ(server.Last<CreateCommonBuildingReq>()->pos, placeOf(2));
    EXPECT_EQ(CommandManager::Instance()->RunningCommandId(), 0);
    EXPECT_EQ(page->CmdList->CountChildren(), 0) << "the next one is chosen anew";

    ClickItem(page->BuildingList, 1);
    Click(page->CmdList->GetChild(0));
    popup = Opened<PanelBuildSelectPos>();

    // Whoever closes it without a choice ends the order.
    popup->OnCancelClick(*std::make_unique<ui::Event>());
    Settle();
    // Still the one request from the first round: closing the popup sends nothing.
    EXPECT_EQ(server.Count<CreateCommonBuildingReq>(), 1);
    EXPECT_EQ(CommandManager::Instance()->RunningCommandId(), 0);
}

TEST_F(AffairsTest, AnotherPlaceInTheQueueIsUsedOrBought)
{
    constexpr int32_t Permit = 2411;
    // Of the permit there is none, so its row is bought from; of 2002 there are three, so that row
    // uses one of them.
    server.Answer<InternalAffairsInfoReq>(InternalAffairsInfoRep::Data{.itemMap = {{Permit, 0}, {2002, 3}}});
    const auto popup = Open<PanelAffairBuyQueue>();
    Picture("affairs_places.png");
    Click(ItemOf<PanelAffairBuyQueueItem>(popup->ItemList, 0), "OnBuyClick");
    ASSERT_TRUE(IsOpen<PanelConsumeDialog>());
    // A purchase has to be confirmed in the box first, so the click alone may not send a request.
    // Cancelling leaves the popup open for the next step.
    EXPECT_EQ(server.Count<InternalAffairsBuyReq>(), 0);
    Click(Opened<PanelConsumeDialog>(), "OnCancelClick");

    Click(ItemOf<PanelAffairBuyQueueItem>(popup->ItemList, 1), "OnUseClick");
    EXPECT_FALSE(server.Last<InternalAffairsBuyReq>()->isNeedBuy);
    // A ret of 0 for this type of request closes the popup and makes one request for the cities.
    Tell(RequestRes::Data{.reqType = InternalAffairsBuyReq::PROTOCOL_TYPE, .ret = 0});
    EXPECT_FALSE(IsOpen<PanelAffairBuyQueue>());
    EXPECT_EQ(server.Count<BuildCityListReq>(), 1);
}

TEST_F(AffairsTest, TheCapitalMovesToTheCityThatTheBoxNamed)
{
    const auto city = [](int64_t owner, int32_t instance, float x, int32_t type = City) {
        // Instance 12 is the capital. transportId is the instance number plus 100, so a request
        // that took the wrong one of the two ids would show.
        CityBean bean{.id = Id(owner, instance),
                      .type = type,
                      ._name = "City " + std::to_string(instance),
                      .level = 1,
                      .pos = {x, 0},
                      .isCapital = instance == 12,
                      .transportId = Id(owner, instance + 100)};
        for (const int32_t goods : {GT_MONEY, GT_PEOPLE, GT_STEEL, GT_RUBBER, GT_OIL})
            bean.resMap[goods] = Share(ResInfo{.num = 1234567, .max = 5000000});
        return Share(bean);
    };
    // The reply is unsorted. The page puts the capital first and then the own cities by number, 3
    // before 9. City 1 comes last in spite of its low number; it has another owner and another
    // type.
    CityAndResRep::Data reply{.cityList = {city(Me, 9, 1), city(Me, 12, 2), city(Me, 3, 3), city(Foe, 1, 4, 2023)}};
    const auto output = [](int32_t value) { return Share(OutputInfo2{._key = "Mine", .value = value}); };
    reply.cityOutputs[Id(Me, 9)] =
        Share(CityOutputInfo2{.resMap = {{GT_STEEL, Share(ResOutputInfo2{{output(5), output(6)}})},
                                         {GT_OIL, Share(ResOutputInfo2{{output(7)}})}}});
    server.Answer<CityAndResReq>(reply);
    const auto page = Show<PanelInternalAffarisCity>(Window::Resource);
    Lines names;
    // The name ends at the first double space, and the rest of the tab's text is not compared.
    for (const std::string& tab : Texts(page->GTabList))
        names.push_back(tab.substr(0, tab.find("  ")));
    EXPECT_EQ(names, (Lines{"City 12", "City 3", "City 9", "City 1"}));

    Tell(BubbleEventRes::Data{
        .bubleEventList = {Share(
            BubbleEvent{.type = BubbleEvent::Type_MoveCapital, .state = BubbleEvent::State_Trigger, .price = 15})}});
    ClickItem(page->GTabList, 2);
    // The city has five goods, which do not fill the second line, so the list is filled up to 8.
    EXPECT_EQ(page->GCityItemList->CountChildren(), 8) << "two lines of four";
    Picture("affairs_city.png");
    Click(page, "OnSetCapitalClick");
    Tell(BubbleEventOprateRes::Data{}); // something else has happened: the page is drawn anew
    Click(Opened<PanelConsumeCrystalDialog>(), "OnConfirmClick");
    // The redraw has gone back to the first row, City 12, while the box was open. The order still
    // has to name City 9, for which the box was opened.
    EXPECT_EQ(server.Last<BubbleEventOprateReq>()->bubble.id, Id(Me, 9));

    // Each answer begins with the capital.
    ClickItem(page->GTabList, 2);
    // A check that is refused says why; 505 still lets resources be exchanged.
    server.Answer<CityAndResCheckReq>(CityAndResCheckRep::Data{.code = 505});
    Click(page, "OnTransportResourceClick");
    // The check goes by transportId, 100 + 9, where the protection below takes the city's own id.
    EXPECT_EQ(server.Last<CityAndResCheckReq>()->buildingId, Id(Me, 109));
    EXPECT_FALSE(IsOpen<PanelTransportMain>());
    Click(page, "OnConvertResourceClick");
    EXPECT_TRUE(IsOpen<PanelTradeExchangeMain>());
    UIManager::Instance()->RemovePopupPanel();
    Settle();
    ClickItem(page->GTabList, 2);
    Click(page, "OnBuyProtectClick");
    EXPECT_EQ(server.Last<ProtectSystemInfoReq>()->id, Id(Me, 9));
    // Closing the protection window has to fetch the cities and their resources again, and just
    // once.
    const int before = server.Count<CityAndResReq>();
    Click(Opened<PanelCityProtectMain>(), "OnCloseClick");
    EXPECT_EQ(server.Count<CityAndResReq>(), before + 1);
    // Row 1 in the page's own order is City 3, although it came third in the reply.
    Click(ItemOf<PanelInternalAffarisCityTab>(page->GTabList, 1), "OnJumpClick");
    EXPECT_FALSE(IsOpen<Window>());
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 3));
}

TEST_F(AffairsTest, ACityThatHasBecomeTheCapitalIsNotOfferedToBecomeIt)
{
    BubbleEvent move{.type = BubbleEvent::Type_MoveCapital, .state = BubbleEvent::State_Trigger, .price = 15};
    Tell(BubbleEventRes::Data{.bubleEventList = {Share(move)}});
    const auto page = ShowBuildings(List({Building(30, City)}));
    const auto canMove = [&] { return std::ranges::count(Texts(page->CmdList), "Capital") == 1; };
    EXPECT_TRUE(canMove());
    // The event named no city at first; the reply names 30, the centre that is open. From then on
    // the command has to be missing there, though the server's lists have not changed.
    move.id = Id(Me, 30);
    Tell(BubbleEventOprateRes::Data{.bubble = move});
    CommandManager::Instance()->OnCommandConfirm.Raise();
    Pass(2);
    EXPECT_FALSE(canMove());
}

TEST_F(AffairsTest, FacilitiesTellWhatTheyTakeUpAndLack)
{
    constexpr int32_t Bunker = 2501, Post = 2502;
    // Class 1 may take up 10 points and class 2 may take up 5. x_3 has no number for its class and
    // is left out.
    Content::SetRows<TInitGConfig>(
        {{.battlefieldId = 1, .enableFacilityes = 1, ._facilityPointArmyTypeMax = "1_10;2_5;x_3"}});
    Content::SetRows<TFacilitiesClassifiedLabels>({{.id = 1, ._buildingId = "2501"}, {.id = 2, ._buildingId = "2502"}});
    std::vector<BuildingCost> costs;
    // A bunker takes up as many points as its level, 1, 2 or 3, and a post twice that, 2, 4 or 6.
    for (const int32_t weapon : {Bunker, Post})
        for (int32_t level = 1; level <= 3; level++)
            costs.push_back({.battlefieldId = 1,
                             .buildingId = weapon,
                             .level = level,
                             .costFacilityPoint = level * (weapon - 2500)});
    Content::SetRows<TBuildingCost>(costs);

    FacilityListInfoRes::Data list{.maxPoint = 20};
    // The record is in the map already when it is returned, and being shared it can still be
    // changed there, as the calls below do.
    const auto add = [&](int32_t instance, int32_t weapon, int32_t level, int32_t state = 0) {
        const auto facility = Share(FacilityBuildInfo{.id = instance,
                                                      ._name = "Facility " + std::to_string(instance),
                                                      .level = level,
                                                      .currHp = 100,
                                                      .maxHp = 100,
                                                      .state = state,
                                                      .weapType = weapon,
                                                      .mapObjId = Id(Me, instance),
                                                      .pos = {1000.f * static_cast<float>(instance), 150}});
        list.buildInfoMap[facility->mapObjId] = facility;
        return facility;
    };
    // With state false the condition is not met, and the row has to say what is needed.
    const auto missing = [](int32_t type, int32_t id, int32_t level) {
        return Share(UnLockCondition{.type = {type}, .id = id, .level = level, .state = false});
    };
    add(50, Bunker, 1)->conditions = {missing(UnLockType::build, Camp, 4), missing(UnLockType::roleRank, 0, 7)};
    add(51, Bunker, 3)->facilityAvailable = 6;
    add(52, Bunker, 1)->currHp = 60;
    add(53, Bunker, 2, 1 << MapObjState::Repairing)->currHp = 40;
    add(60, Post, 1, 1 << MapObjState::Leveluping);
    server.Answer<FacilitiesListReq>(list);
    const auto page = Show<PanelInternalAffarisFacility>(Window::Facility);
    EXPECT_EQ(server.Last<FacilitiesListReq>()->type, FacilitiesListReq::InternalAffair);
    // The turrets take up 1 + 3 + 1 + 2 = 7. The post is at level 1 but on its way to 2, so it
    // counts 4 and not 2. Together that is 11 of 20.
    EXPECT_EQ(Texts(page->TabList), (Lines{"Turrets  7/10", "Posts  4/5"})) << "an upgrade counts already";
    EXPECT_EQ(Text(page->SumFacilityCount), "11/20");
    EXPECT_EQ(Texts(page->ItemList),
              (Lines{"Facility 50  Lv.1  Needs Camp level 4. Your level must be 7.   1  X500 Y1",
                     "Facility 51  Lv.3  It has no effect: you do not control the land.  3  X510 Y1",
                     "Facility 52  Lv.1  Can be upgraded  1  X520 Y1", "Facility 53  Lv.2  Repairing  2  X530 Y1"}));
    const auto hasBar = [&](int row) {
        return IsShown(ItemOf<PanelInternalAffarisFacilityItem>(page->ItemList, row)->Hp);
    };
    EXPECT_FALSE(hasBar(2)) << "damaged, and nobody repairs it";
    EXPECT_TRUE(hasBar(3));

    // What the player has selected stays when news arrive, until it has gone.
    ClickItem(page->ItemList, 2);
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 52));
    EXPECT_EQ(Texts(page->CmdList), (Lines{"Upgrade", "Repair", "Demolish", "Emote"}));
    Picture("affairs_facilities.png");
    Select(1); // as engineers are that were sent there
    // Child 1 is the repair. It has to work for facility 52 although another object is selected by
    // now, and the facility is selected again afterwards.
    Click(page->CmdList->GetChild(1));
    EXPECT_TRUE(IsOpen<PanelFacilityBuildChooseMain>());
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 52));
    UIManager::Instance()->RemovePopupPanel<PanelFacilityBuildChooseMain>();
    const auto tabs = Opened<Window>()->TabCom->GetController("tab");
    // The page numbers start at 1 and the tabs at 0.
    tabs->SetSelectedIndex(Window::Country - 1);
    Select(1);
    Tell(list);
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 1)) << "a late reply, on another page";
    tabs->SetSelectedIndex(Window::Facility - 1);
    Settle();
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 52));
    const int before = server.Count<FacilitiesListReq>();
    // A notice about the page's own request does not make it ask again. One that names the list
    // does, and once.
    Tell(RequestRes::Data{.reqType = FacilitiesListReq::PROTOCOL_TYPE});
    EXPECT_EQ(server.Count<FacilitiesListReq>(), before);
    Tell(RequestRes::Data{.reqType = FacilityListInfoRes::PROTOCOL_TYPE});
    EXPECT_EQ(server.Count<FacilitiesListReq>(), before + 1);
    EXPECT_TRUE(page->ItemList->GetChild(2).As<ui::Button>()->IsSelected());
    // The facility leaves the server's list before the news of its end, so that a page which
    // fetches the list on that news does not get it back. With its row gone the commands have to
    // go too.
    list.buildInfoMap.erase(Id(Me, 52));
    server.Answer<FacilitiesListReq>(list);
    Tell(DelFacility::Data{.id = Id(Me, 52)});
    EXPECT_EQ(page->ItemList->CountChildren(), 3);
    EXPECT_EQ(page->CmdList->CountChildren(), 0);

    Click(page, "OnDescClick");
    Picture("affairs_facility_help.png");
    Click(Opened<PanelFacilityInfoDialog>(), "OnCloseClick");
    ClickItem(page->TabList, 1);
    // The 4 is what level 2 takes up, to which the upgrade leads, beside the level 1 that the post
    // still has.
    EXPECT_EQ(Texts(page->ItemList), Lines{"Facility 60  Lv.1  Upgrading  4  X600 Y1"});
    Click(ItemOf<PanelInternalAffarisFacilityItem>(page->ItemList, 0), "OnFindClick");
    EXPECT_FALSE(IsOpen<Window>());
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 60));
}

TEST_F(AffairsTest, AnAlliancesLogIsToldInWords)
{
    const auto log = [](int64_t time, int32_t type, int32_t text,
                        std::vector<std::pair<std::string, std::string>> words) {
        GangLogInfo info{.time = time, .type = type, .template_ = text};
        for (const auto& [key, value] : words)
            info.paramMap.push_back(Share(LogProperty{key, value}));
        return Share(info);
    };
    const CityBean city{._name = "Northgate"};
    // Text 602 lists goods as pairs of name and number, 603 in groups of four with the number
    // last. The entry of 603 becomes a line for each of its goods, that of 602 puts them into one.
    // The third entry speaks of another city and is left out, and the newer of the others stands
    // first.
    const auto lines =
        GangLog::LinesOf(city, {log(1, 7, 602, {{"{0}", "{1}"}, {"{1}", "Northgate"}, {"{2}", "A|3|B|4"}}),
                                log(2, 1, 603, {{"{0}", "Ann"}, {"{1}", "Northgate"}, {"{2}", "A|p|q|3|B|p|q|4"}}),
                                log(3, 1, 603, {{"{1}", "Southbank"}})});
    Lines texts;
    for (const auto& line : lines)
        texts.push_back(line.content);
    // The word for {0} in the first entry is itself {1}. It is put in as it stands and not filled
    // in again, so the last line begins with {1}.
    EXPECT_EQ(texts, (Lines{"Northgate has handed Ax3 out to Ann", "Northgate has handed Bx4 out to Ann",
                            "{1} has given Ax3、Bx4 to Northgate"}));
}

TEST_F(AffairsTest, ALongListStaysWhereItIsWhenNewsCome)
{
    BuildCityListRep::Data cities;
    // With 60 centres in as many areas, and 30 buildings below, both lists are long enough to be
    // scrolled to the positions set further down.
    for (int32_t i = 0; i < 60; i++) {
        const auto centre = Centre(1000 + i, City, i == 0);
        centre->_name = "The Most Serene Northern Fortress";
        cities.citys.push_back(Share(CityList{.type = CityList::CityArea, .centers = {centre}}));
    }
    std::vector<Shared<CurrBuildInfo>> buildings;
    for (int32_t i = 0; i < 30; i++) {
        buildings.push_back(Building(1000 + i, i == 0 ? City : Factory));
        buildings.back()->_name = "Factory of heavy armoured vehicles";
        buildings.back()->money = 1234567;
        buildings.back()->ress = {{GT_STEEL, 7654321}, {GT_OIL, 7654321}};
    }
    auto list = List(buildings);
    server.Answer<BuildCityListReq>(cities);
    server.Answer<BuildListInfoReq>(list);
    const auto page = Show<PanelInternalAffarisBuild>(Window::Build);
    Picture("affairs_many.png");
    ui::Scroll &tree = *page->TabTree->GetScroll(), &rows = *page->BuildingList->GetScroll();
    tree.SetPosition({0, 1500});
    rows.SetPosition({0, 900});
    // Something changes in each of the two answers, a level and the stock, so both lists have news
    // to draw, and neither may jump back to its top.
    cities.citys[3]->centers[0]->level = 7;
    list.money = 2;
    server.Answer<BuildCityListReq>(cities);
    server.Answer<BuildListInfoReq>(list);
    Tell(CancelProcessRes::Data{});
    Pass(2);
    EXPECT_EQ(tree.GetPosition().y, 1500);
    EXPECT_EQ(rows.GetPosition().y, 900);
}

TEST_F(AffairsTest, ACityThatWasGivenUpIsNotAskedFor)
{
    ShowBuildings(List({Building(30, City)}));
    // The page asks for the cities first and for the buildings of its centre only after that
    // answer. While it is missing, nothing may be asked about 30, which might be gone.
    server.Ignore<BuildCityListReq>();
    const int before = server.Count<BuildListInfoReq>();
    Tell(CancelProcessRes::Data{});
    Pass(2);
    EXPECT_EQ(server.Count<BuildListInfoReq>(), before) << "the player would read the refusal";
    // 30 is no longer among the centres, so the page has to turn to the one that is left.
    Tell(BuildCityListRep::Data{.citys = {Share(CityList{.type = CityList::CityArea, .centers = {Centre(31)}})}});
    EXPECT_EQ(server.Last<BuildListInfoReq>()->id, Id(Me, 31));
}

TEST_F(AffairsTest, WhoLosesHisLastCityHasNothingToBuild)
{
    const auto page = ShowBuildings(List({Building(30, City), Building(41, Factory)}));
    EXPECT_EQ(page->BuildingList->CountChildren(), 2);
    // An empty list of cities, not a missing one: the page goes over to its state none and lets go
    // of the buildings that it had.
    server.Answer<BuildCityListReq>(BuildCityListRep::Data{});
    Tell(CancelProcessRes::Data{});
    Pass(2);
    EXPECT_EQ(page->Panel->GetController("HaveCity")->GetSelectedPage(), "none");
    EXPECT_FALSE(page->Buildings());
    // A building list that comes when no centre is left. Nothing is compared after it; the page
    // just has to get through it.
    Tell(BuildListInfoRes::Data{});
}

TEST_F(AffairsTest, ThePlayerSeesHowFarStudyLeads)
{
    // exp is what it takes to get beyond that level: 100 from level 0, then 200 from level 1 and
    // 300 from level 2.
    Content::SetRows<TLeaderShipPointLevel>({{.level = 0, .exp = 100, .lSP = 1},
                                             {.level = 1, .exp = 200, .lSP = 2},
                                             {.level = 2, .exp = 300, .lSP = 4},
                                             {.level = 3, .exp = 400, .lSP = 8}});
    // A level is left only when its exp is exceeded: 100 stays at 0, and 101 makes level 1 with 1
    // left. 350 less 100 less 200 leaves 50 at level 2. 650 gets to the last level, where 300 is
    // given, the full step of level 2, and not the 50 that remain.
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
    // Stocks are shown as whole numbers that fit an int32_t: 3e9 stops at 2147483647, and 40.9
    // steel becomes 40.
    EXPECT_EQ(Texts(window->GResList), (Lines{"0/2147483647", "0/40", "0/0", "0/0"}));
    EXPECT_FALSE(window->GConfirmBtn->IsEnabled());
    const auto steel = window->GResList->Owner().GetAllBelow<PanelLeaderImprovementResItem>().at(1);
    // 30 steel at a scale of 10 are 300, which with the 50 already there make 350. That leads to
    // level 2, whose lSP is 4.
    for (int i = 0; i < 30; i++)
        Click(steel, "OnAddClick");
    EXPECT_EQ(Text(window->GConventLeaderShipText), "+4");
    Click(steel, "OnChangeNumCountClick");
    Type(Opened<PanelChangeNumDialog>()->GCountInput, "9999");
    Click(Opened<PanelChangeNumDialog>(), "OnConfirmClick");
    EXPECT_EQ(Texts(window->GResList).at(1), "40/40") << "there are no more";
    for (int i = 0; i < 10; i++)
        Click(steel, "OnSubClick");
    EXPECT_EQ(Texts(window->GResList).at(1), "30/40");
    // With 30 steel the preview is at level 2 again, and 8 is the lSP of the level after it.
    EXPECT_EQ(Text(window->GConventAddText), "+8");
    Picture("leadership.png");
    // The amounts chosen so far go back to 0 with the change of city, so there is nothing to
    // confirm until something is added anew.
    ClickItem(window->GCityList, 1);
    EXPECT_FALSE(window->GConfirmBtn->IsEnabled()) << "the goods of another city";
    Click(steel, "OnAddClick");
    Click(window, "OnImproveBtnClick");
    EXPECT_EQ(server.Last<StudyLeaderReq>()->id, Id(Me, 2));
    EXPECT_EQ(server.Last<StudyLeaderReq>()->steel, 1);
    // The reply carries the new stock and level. 39 steel are left and none is chosen, and +2 is
    // the lSP of level 1.
    Tell(StudyLeaderRep::Data{
        .totalLeader = 52, .studyLeader = 1, .fortune = 33'333'335, .studyCity = {.id = Id(Me, 2), .steel = 39}});
    EXPECT_EQ(Texts(window->GResList).at(1), "0/39");
    EXPECT_EQ(Text(window->GConventLeaderShipText), "+2");

    Click(window->GResList->Owner().GetAllBelow<PanelLeaderImprovementResItem>().at(0), "OnChangeNumCountClick");
    Type(Opened<PanelChangeNumDialog>()->GCountInput, "99999999");
    Click(Opened<PanelChangeNumDialog>(), "OnConfirmClick");
    Click(window, "OnImproveBtnClick");
    // The stock is 33'333'335, and a float of this size holds only even numbers. Ordinary rounding
    // would give 33'333'336, one more than there is, so the amount has to be rounded down.
    EXPECT_EQ(static_cast<int32_t>(server.Last<StudyLeaderReq>()->fortune), 33'333'334) << "not more than he has";
    // Level 3 is the last row of the table, so there is no further step to measure the progress
    // against.
    Tell(StudyLeaderRep::Data{.studyLeader = 3});
    EXPECT_EQ(Text(window->GProgress->GetChild("title")), "--/--") << "all is learnt";
}
