/*
 * Plays the windows for troops in a base or aboard a carrier, and the troop list on the battle's
 * screen, against a scripted server. The fixture fills the cost tables, puts a base on the map,
 * selects it and sets default answers; the tests then open a page, tap, and compare the texts with
 * the requests sent. News comes in two ways: as an answer to a request, or pushed with Tell, which
 * is how a test controls the moment. Lists of type 1 belong to refilling and those of type 2 to
 * expanding, and a base's stock is asked for only when both have come. Most numbers in the tests
 * follow from the tables in the constructor, so a changed row there moves expectations in several
 * tests.
 */
#include "client/battle/hud/selection/PanelSelectInfoMain.h"
#include "client/battle/queues/PanelQueueBaseItemWorking.h"
#include "client/battle/troops/PanelExpandAndRefillItem.h"
#include "client/battle/troops/PanelExpandDialog.h"
#include "client/battle/troops/PanelFormationTroop.h"
#include "client/battle/troops/PanelRefillTroop.h"
#include "client/battle/troops/PanelSelectTroopList.h"
#include "client/battle/troops/PanelSelectTroopListItem2.h"
#include "client/battle/troops/PanelTroopLoadFactor.h"
#include "client/battle/troops/PanelTroopsExpand.h"
#include "client/battle/troops/PanelTroopsLimitDialog.h"
#include "client/battle/troops/PanelTroopsList.h"
#include "client/battle/troops/PanelTroopsMain.h"
#include "client/technology/units/PanelTechnologyDetailTip.h"
#include "client/ui/boxes/PanelConsumeCrystalDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/boxes/PanelPopMenu.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/army.h"
#include "config/tables/role.h"
#include "config/tables/weapon.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/ls/army_order.h"
#include "protocol/messages/ls/build.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities_nuclear.h"
#include "protocol/messages/ls/mission.h"
#include "protocol/messages/ls/quick.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"

// Troops in a base: who is there, what forming, refilling and expanding them takes, and what goes to the server.
class TroopsTest : public InBattle {
protected:
    // Camp is the building of the base and the key of its product rows; the others are weapon
    // types. Their numeric order matters where troops are otherwise equal.
    static constexpr int32_t Camp = 2001, Tank = 1003, Infantry = 1001, Truck = 1005, Carrier = 1203;
    const MapObjId base = Id(Me, 50);

    // Runs before each test. The tables, the player's level, the base and its selection must stand
    // before a window is opened, since the window takes its base from the selection.
    TroopsTest()
    {
        // Each row is the price of the step up to its level, in multiples of the unit's own cost;
        // the time is in minutes. From 1 to 3 the rows 2 and 3 add up: 3 times the money and
        // people, 5 minutes and 3 materials.
        Content::SetRows<TArmyUpLevelCost>({{.level = 2, .costMoney = 1, .costPeople = 1, .costTime = 2, .num = 1},
                                            {.level = 3, .costMoney = 2, .costPeople = 2, .costTime = 3, .num = 2},
                                            {.level = 4, .costMoney = 3, .costPeople = 3, .costTime = 4, .num = 3}});
        // The establishment is the highest troop level a player may reach. At level 2, set below,
        // that is 3; the 4 of level 9 is out of reach, so the limit of the player and that of the
        // battle can be told apart.
        Content::SetRows<TRoleLevel>({{.battlefieldId = 1, .level = 1, .establishment = 1},
                                      {.battlefieldId = 1, .level = 2, .establishment = 3},
                                      {.battlefieldId = 1, .level = 9, .establishment = 4}});
        // Two troops may be formed at a time. The refill and expansion queues are set for level 2
        // alone, which is the level the base reports; the factor 1.5 multiplies the materials of a
        // unit.
        Content::SetRows<TArmyBuildingProduct>(
            {{.battlefieldId = 1, .buildingId = Camp, .level = 1, .costNum = 1.5f, .buildQueue = 2},
             {.battlefieldId = 1,
              .buildingId = Camp,
              .level = 2,
              .costNum = 1.5f,
              .buildQueue = 2,
              .fillupQueue = 3,
              .levelupQueue = 3}});
        // The Tank's 3 pieces times the building's 1.5 are 4.5, which the tests expect as 5.
        Content::SetRows<TArmyProductCost>(
            {{.weaponId = Tank, .costMoney = 100, .costPeople = 50, .goodsId = 7, .num = 3},
             {.weaponId = Truck, .costMoney = 100, .costPeople = 50, .goodsId = 7, .num = 1}});
        Content::SetRows<TWeaponProductCost>({{.goodsId = 7, .num1 = 10}});
        PlayerManager::MainPlayer()._level = 2;
        Enter({Unit(base, {Meadow.x + 90, Meadow.z}, Camp)});
        Selector::Instance()->TurnTo(PickInfo::Of(*Find(base)));
        // Both the refill and the expansion request get this answer of type 1. Nothing of type 2
        // comes by itself, and a test has to push it, as OpenOn does.
        server.Answer<SupplyArmyListReq>(SupplyArmyListRep::Data{.type = 1});
        server.Answer<BuildListReq>(Formable());
        server.Answer<StockInfoReq>(Stock());
    }

    // The instance gives both the id and the name, so that a test can recognise a troop in
    // requests and texts. Only a Truck has room for others; a load above 0 makes it a loaded
    // carrier, which cannot be disbanded.
    static Shared<StockBean> Troop(int32_t instance, int32_t weapon, int32_t hp = 100, int32_t load = 0)
    {
        StockBean troop{.id = Id(Me, instance),
                        ._roleName = "Ann",
                        ._name = "No. " + std::to_string(instance),
                        .food = 20,
                        .maxfood = 100,
                        .bullet = 19,
                        .maxbullet = 100,
                        .armyLevel = 1,
                        .currHp = hp,
                        .maxHp = 100,
                        .currCapacity = load,
                        .maxCapacity = weapon == Truck ? 4 : 0};
        troop.type.weapType = weapon;
        return Share(troop);
    }
    // One damaged Tank, one loaded Truck and one Tank in full health: the three cases that
    // disbanding and expanding tell apart. Each call makes new troops, so a test may change its
    // own copy.
    StockInfoRep::Data Stock() const
    {
        return {.mapObjId = base,
                .curLoad = 3,
                .maxLoad = 10,
                .loadList = {Troop(1, Tank, 49), Troop(2, Truck, 100, 2), Troop(3, Tank)},
                .moneyFactor = 0.5f,
                .buildingLevel = 2};
    }
    // People and materials are cheap, so that money, health, level and weapon decide. The 1500 is
    // in milliseconds: a troop in the queue is done after 1.5 seconds. Five pieces of material are
    // there, which is just enough for the expansions ordered further down.
    static Shared<SupplyBean> Supply(int32_t instance, int32_t hp, int32_t money, int32_t level = 1,
                                     int32_t weapon = Tank)
    {
        return Share(SupplyBean{.army = Id(Me, instance),
                                ._unit = "No. " + std::to_string(instance),
                                .armyLevel = level,
                                .costPeople = 1,
                                .costMoney = money,
                                .costMaterials = 1,
                                .materials = 5,
                                .costTime = 1500,
                                .currHp = hp,
                                .maxHp = 100,
                                .goodsId = 7,
                                .weaponId = weapon});
    }
    // The Tank can be paid for. Infantry wants 5000 people where there are 900, and the Truck
    // wants goods 8, of which there are none. The time of 30 is in seconds, unlike that of the
    // queues.
    BuildListRes::Data Formable() const
    {
        return {.factoryId = base,
                .factoryLevel = 2,
                .buildList = {Share(CreateArmyInfo{
                                  .type = Tank, .money = 100, .people = 50, .goodsId = 7, .goodsNum = 3, .time = 30}),
                              Share(CreateArmyInfo{.type = Infantry, .people = 5000, .goodsId = 7, .goodsNum = 1}),
                              Share(CreateArmyInfo{.type = Truck, .money = 9000, .goodsId = 8, .goodsNum = 1})},
                .money = 1000,
                .people = 900,
                .ress = {{7, 100}}};
    }
    // Opens the window and brings it to the point where the stock has been asked for, by pushing
    // the expansion list that the default answer leaves out. For a base that is not the player's
    // own it stops before that.
    Ref<PanelTroopsMain> OpenOn(int32_t tab)
    {
        const auto window = Open<PanelTroopsMain>(tab);
        if (!window->IsOwn()) return window;
        Tell(SupplyArmyListRep::Data{.type = 2});
        return window;
    }
    // All pages exist below the window at once, so the active one of the wanted type is searched
    // for. The result is empty if the window stands on another page, and it has to be fetched
    // again after a change of tab.
    template <class Page>
    static Ref<Page> PageOf(const Ref<PanelTroopsMain>& window)
    {
        for (const Ref<Page>& page : window->Owner().GetAllBelow<Page>())
            if (page->IsActive()) return page;
        return {};
    }
};

TEST_F(TroopsTest, CostsAreThoseOfTheServer)
{
    const auto expect = [](const ConsumeResInfo& cost, float time, float money, float people, float materials) {
        EXPECT_EQ(cost.costTime, time);
        EXPECT_EQ(cost.costMoney, money);
        EXPECT_EQ(cost.costPeople, people);
        EXPECT_EQ(cost.costMaterials, materials);
    };
    using Rules = TroopWndManager;
    // No step, no cost, even in time.
    expect(Rules::GetExpandConsumeRes(3, 3, {100, 50}), 0, 0, 0, 0);
    // Rows 2 and 3 give (1 + 2) * 100 money, (1 + 2) * 50 people, 1 + 2 materials and (2 + 3) * 60
    // seconds.
    expect(Rules::GetExpandConsumeRes(1, 3, {100, 50}), 300, 300, 150, 3);
    // The third value of the unit scales the time alone; money, people and materials stay as they
    // were.
    expect(Rules::GetExpandConsumeRes(1, 3, {100, 50, 0.5f}), 150, 300, 150, 3);
    expect(Rules::GetFormationConsumeRes(1, 30, {100, 50}, 1), 30, 100, 50, 1);
    // Forming at level 3 is forming plus the two steps: 30 + 150 seconds, 100 + 300 money, 50 +
    // 150 people, 5 + 3 materials. The factor 0.5 halves only the time of the steps, not the 30
    // seconds.
    expect(Rules::GetFormationConsumeRes(3, 30, {100, 50, 0.5f}, 5), 180, 400, 200, 8);
    EXPECT_EQ(Rules::GetFormationMaterials(Tank, Camp, 1), 5) << "4.5, rounded up";
    // Without a row for the building's level, or for the weapon as in the next line, the answer is
    // 1 and not 0.
    EXPECT_EQ(Rules::GetFormationMaterials(Tank, Camp, 9), 1);
    EXPECT_EQ(Rules::GetFormationMaterials(99, Camp, 1), 1);

    // Stock is money, people and materials. Each case around {300, 150, 3}, the exact price from 1
    // to 3, lacks one thing and stops at 2. With plenty of everything the player's limit of 3
    // holds, but a troop that is already at 4 is not pushed back.
    const struct {
        int32_t level;
        Rules::Stock stock;
        int32_t reached;
    } cases[] = {
        {1, {99, 999, 9}, 1},  {1, {100, 50, 1}, 2},       {1, {300, 150, 3}, 3},      {1, {300, 149, 3}, 2},
        {1, {300, 150, 2}, 2}, {1, {99999, 99999, 99}, 3}, {3, {99999, 99999, 99}, 3}, {4, {99999, 99999, 99}, 4},
    };
    for (const auto& [level, stock, reached] : cases)
        EXPECT_EQ(Rules::ToExpandMaxLevel(level, {100, 50}, stock), reached) << stock.money << " " << stock.materials;

    // The highest establishment of all rows for this battle, not just of the player's level. The
    // next line gives the first player level at which expanding is possible at all.
    EXPECT_EQ(Rules::GetBattleLimitMaxExpandLevel(), 4);
    EXPECT_EQ(Rules::GetUnlockExpandBattleLevel(), 2);
    Session::EnterBattleData->battleId = 3; // nothing is said about it
    // Without rows the three answers fall back to different values: no expansion for the player, 5
    // as the limit, and 99 as a level to wait for.
    EXPECT_EQ(Rules::GetCurBattleLimitMaxExpandLevel(), 1);
    EXPECT_EQ(Rules::GetBattleLimitMaxExpandLevel(), 5);
    EXPECT_EQ(Rules::GetUnlockExpandBattleLevel(), 99);

    // The seconds are always written, even as 0S, while larger units appear only if they are not
    // 0: a full day is 1D0S.
    const std::pair<int32_t, const char*> times[] = {{0, "0S"},        {59, "59S"},     {60, "1M0S"},
                                                     {3725, "1H2M5S"}, {86400, "1D0S"}, {90061, "1D1H1M1S"}};
    for (const auto& [seconds, text] : times)
        EXPECT_EQ(Rules::GetDurationStr(seconds), text);
    // Here zero parts are left out altogether, so 0 gives an empty text, and days are counted as
    // hours: 90061 seconds are 25H1M1S.
    const std::pair<int32_t, const char*> hours[] = {{0, ""}, {59, "59S"}, {3600, "1H"}, {90061, "25H1M1S"}};
    for (const auto& [seconds, text] : hours)
        EXPECT_EQ(Rules::GetHoursStr(seconds), text);
}

TEST_F(TroopsTest, TheStockIsAskedForWhenBothQueuesAreKnownAndWheneverOneHasChanged)
{
    const auto window = Open<PanelTroopsMain>(e_troopList);
    EXPECT_EQ(server.Count<BuildListReq>(), 1);
    // One request for refilling and one for expanding. Both were answered with type 1, so the
    // expansion queue is still unknown and the stock must not be asked for yet.
    EXPECT_EQ(server.Count<SupplyArmyListReq>(), 2);
    EXPECT_EQ(server.Count<StockInfoReq>(), 0);
    // The first push completes the pair; the second is a mere change and has to lead to a new
    // request as well, or the list would go stale.
    for (int asked = 1; asked < 3; asked++) {
        Tell(SupplyArmyListRep::Data{.type = 2});
        EXPECT_EQ(server.Count<StockInfoReq>(), asked);
    }
    const auto page = PageOf<PanelTroopsList>(window);
    EXPECT_EQ(Text(page->CapacityValueLabel), "3/10");
    EXPECT_EQ(Texts(page->TroopsList).size(), 3);
    Picture("troops_list.png");

    // The window stays with its base, whatever the player selects.
    Select(1);
    Click(page, "OnSelectAllClick");
    Click(page, "OnLaunchClick");
    // The order names the base the window was opened on, although the selection has changed since.
    EXPECT_EQ(server.Last<UnloadReq>()->depotId, base);
    EXPECT_EQ(server.Last<UnloadReq>()->downList.size(), 3);
    EXPECT_FALSE(IsOpen<PanelTroopsMain>());
}

TEST_F(TroopsTest, LoadedCarriersAreNotDisbanded)
{
    const auto page = PageOf<PanelTroopsList>(OpenOn(e_troopList));
    const auto tap = [&](int32_t index) { Click(page->TroopsList->GetChild(index)); };
    // The Truck, which carries 2. It can be chosen, but alone there is nobody left to disband, so
    // no question is asked.
    tap(1);
    EXPECT_EQ(Text(page->SelectNumValueLabel), "1/3");
    Click(page, "OnDisbandBtnClick");
    EXPECT_FALSE(IsOpen<PanelConsumeDialog>());
    EXPECT_EQ(TakeNotice(), "Unload the carriers first.");
    tap(0);
    Click(page, "OnDisbandBtnClick");
    const auto box = Opened<PanelConsumeDialog>();
    // The Tank's 100 money, times 0.5 from the stock, times 49 of 100 health. The Truck adds
    // nothing, as it does not go.
    EXPECT_NE(Text(box->Panel).find("25"), std::string::npos) << "24.5, rounded up";
    Picture("troops_disband.png");
    Click(box, "ConfirmBtn");
    // The loaded Truck is not in the order, only the Tank.
    EXPECT_EQ(server.Last<SeveranceArmyReq>()->mapObjId, std::vector{Id(Me, 1)});
    Tell(Stock());
    // After a disbanding the choice is empty, although the pushed stock still has all three. Other
    // news leave a choice as it is, which a later test checks.
    EXPECT_EQ(Text(page->SelectNumValueLabel), "0/3");
}

TEST_F(TroopsTest, TroopsAreFormedAtTheChosenLevel)
{
    const auto window = OpenOn(e_train);
    const auto page = PageOf<PanelFormationTroop>(window);
    const auto items = page->FormationTroopList->Owner().GetAllBelow<PanelFormationTroopItem>();
    ASSERT_EQ(items.size(), 3);
    // At level 1 this is the server's own price, with 3 * 1.5 materials rounded up to 5.
    EXPECT_EQ(Text(items[0]->CostList), "30S  100  50  x5");
    // How often the materials suffice: 100 pieces at 5 each. The money would do for only 10.
    EXPECT_EQ(Text(items[0]->ReadyCountText), "20");
    EXPECT_TRUE(IsShown(items[0]->ReadyCountText));
    EXPECT_NE(Text(items[1]->Panel).find("Not enough people"), std::string::npos);
    // Money is short here, too, but the missing goods are what is named.
    EXPECT_NE(Text(items[2]->Panel).find("Not enough weapons"), std::string::npos);
    Click(page, "OnAddClick");
    Click(page, "OnAddClick");
    // A third tap from level 1 would lead to 4; it has to stop at 3.
    Click(page, "OnAddClick");
    EXPECT_EQ(Text(page->GSelectedExpandLevelText), "3") << "the player's limit";
    // 30 seconds and 5 minutes of steps, 4 times the money and people, 5 + 3 materials.
    EXPECT_EQ(Text(items[0]->CostList), "5M30S  400  200  x8");
    Click(page, "OnSubClick");
    EXPECT_EQ(Text(items[0]->CostList), "2M30S  200  100  x6");
    Click(page, "OnAddClick");
    Picture("troops_form.png");
    Click(items[0], "OnShowDetailClick");
    EXPECT_TRUE(IsOpen<PanelTechnologyDetailTip>());
    Picture("troops_form_unit.png");
    UIManager::Instance()->RemovePopupPanel();
    // The button may start either way, as its state is not set here, so the request is compared
    // with the opposite of what was found.
    const bool staysInside = page->GAutoActiveBtn->IsSelected();
    Click(page->GAutoActiveBtn);
    EXPECT_EQ(server.Last<BuildingBaseArmyAutoEnter>()->isActive, !staysInside);

    // Too few people: the tap must not reach the server at all.
    Click(items[1]->Panel);
    EXPECT_EQ(server.Count<CreateArmy>(), 0);
    Click(items[0]->Panel);
    EXPECT_EQ(server.Last<CreateArmy>()->factoryId, base);
    EXPECT_EQ(server.Last<CreateArmy>()->type, Tank);
    EXPECT_EQ(server.Last<CreateArmy>()->level, 3);

    // The queue of two is full now, with a Tank at work and Infantry behind it.
    BuildListRes::Data full = Formable();
    full.queueinfo = {.totalTime = 50000, .curTime = 20000, .curTotalTime = 30000, .buildList = {Tank, Infantry}};
    full.queueinfoLevel = {3, 1};
    Tell(full);
    EXPECT_EQ(Text(page->CountValueLabel), "2/2");
    EXPECT_EQ(Text(page->GSelectedExpandLevelText), "3") << "kept on the device";
    Click(items[0]->Panel);
    // Still the one order from before; the refusal comes from the window itself, without asking
    // the server.
    EXPECT_EQ(server.Count<CreateArmy>(), 1);
    EXPECT_EQ(TakeNotice(), "The queue is full.");
    Picture("troops_form_queue.png");
    // The list holds only those who wait; the one at work has a place of its own. The first entry
    // is therefore index 1 of the server's queue, and the wrong troop would be cancelled if the
    // two counts were mixed up.
    Click(page->QueueList->GetChild(0)->Owner().Get<PanelQueueBaseItem>(), "OnCacheBtnClick");
    EXPECT_EQ(server.Last<CancelCreateArmy>()->type, Infantry);
    EXPECT_EQ(server.Last<CancelCreateArmy>()->index, 1);
}

TEST_F(TroopsTest, EachTapRefillsTheTroopThatIsThere)
{
    SupplyArmyListRep::Data list{
        .supplyList = {Supply(1, 10, 1), Supply(2, 20, 1), Supply(3, 30, 1)}, .people = 100, .money = 100, .type = 1};
    server.Answer<SupplyArmyListReq>(list);
    const auto window = OpenOn(e_troopList);
    Click(window->TabCom->GetChild(2));
    // After the first order No. 1 is gone from the list and No. 2 moves to the top.
    list.supplyList.erase(list.supplyList.begin());
    server.Answer<SupplyArmyReq>(list);
    // The page and the entry are fetched at each tap, as a player would tap the same place twice.
    // The second order must name No. 2, not the troop that stood there when the page was opened.
    const auto tap = [&] { Click(PageOf<PanelRefillTroop>(window)->RefillTroopList->GetChild(0)); };
    tap();
    tap();
    EXPECT_EQ(server.Count<SupplyArmyReq>(), 2);
    EXPECT_EQ(server.Last<SupplyArmyReq>()->armys, std::vector{Id(Me, 2)});
}

TEST_F(TroopsTest, AsManyAreRefilledAsCanBePaidFor)
{
    // By health the list is No. 2, 4, 3, 5, 1. Numbers 3 and 4 are equally weak, and the Infantry
    // comes before the Tank. One troop is in the queue already, which leaves two of its three
    // places.
    server.Answer<SupplyArmyListReq>(
        SupplyArmyListRep::Data{.supplyList = {Supply(1, 80, 10), Supply(2, 10, 5000), Supply(3, 20, 60),
                                               Supply(4, 20, 60, 1, Infantry), Supply(5, 30, 1)},
                                .supplyQueue = {Supply(9, 5, 1)},
                                .people = 100,
                                .money = 130,
                                .diamond = 5,
                                .passTime = 500,
                                .type = 1});
    const auto window = OpenOn(e_troopList);
    Click(window->TabCom->GetChild(2));
    const auto page = PageOf<PanelRefillTroop>(window);
    ASSERT_TRUE(page);
    Picture("troops_refill.png");
    Click(page, "OnFillupQueueClick");
    // No. 2 costs 5000 and is passed over without ending the search. Then 60 + 60 fit into 130.
    // No. 5 could be paid for with the rest, but the queue is full by then.
    EXPECT_EQ(server.Last<SupplyArmyReq>()->armys, (std::vector{Id(Me, 4), Id(Me, 3)})) << "the weakest that fit";
    // The first entry is No. 2, which nobody can pay for: no request goes out.
    Click(page->RefillTroopList->GetChild(0));
    EXPECT_EQ(server.Count<SupplyArmyReq>(), 1) << "too dear";
    // Fourth in the order by health is No. 5.
    Click(page->RefillTroopList->GetChild(3));
    EXPECT_EQ(server.Last<SupplyArmyReq>()->armys, std::vector{Id(Me, 5)});
    Tell(SupplyArmyRep::Data{.retCode = 208});
    EXPECT_EQ(TakeNotice(), "Unload the carriers first.") << "a refusal says why";

    // The server offers to end it at once, for who is in the queue.
    Tell(ArmyQuickCostRep::Data{.mapObjId = Id(Me, 1), .type = 1, .diamond = 3});
    // No. 1 is not in the refill queue, so the offer concerns nothing that is shown and is
    // dropped.
    EXPECT_FALSE(IsOpen<PanelConsumeCrystalDialog>());
    Tell(ArmyQuickCostRep::Data{.mapObjId = Id(Me, 9), .type = 1, .diamond = 3});
    Click(Opened<PanelConsumeCrystalDialog>(), "OnConfirmClick");
    // Accepting the offer sends a refill order again, told apart by its type of 1.
    EXPECT_EQ(server.Last<SupplyArmyReq>()->type, 1);
    EXPECT_EQ(server.Last<SupplyArmyReq>()->armys, std::vector{Id(Me, 9)});
    // The queue is pushed once more, so that No. 9 is at work and can be cancelled.
    Tell(SupplyArmyListRep::Data{.supplyQueue = {Supply(9, 5, 1)}, .type = 1});
    Click(page->WorkingLoader->GetComponent()->Owner().Get<PanelQueueBaseItemWorking>(), "OnCacheBtnClick");
    Click(Opened<PanelConsumeDialog>(), "ConfirmBtn");
    EXPECT_EQ(server.Last<CancelSupplyArmyReq>()->armys, Id(Me, 9));
}

TEST_F(TroopsTest, AQueueTakesNoTapsUntilItShowsWhatComesNext)
{
    BuildListRes::Data forming = Formable();
    // Times in the queue are milliseconds: this Tank is finished after 2 seconds, within the 2.1
    // that pass below.
    forming.queueinfo = {.totalTime = 2000, .curTime = 2000, .curTotalTime = 2000, .buildList = {Tank}};
    const auto window = OpenOn(e_troopList);
    // Forming, refilling, and forming once more with the question for cancelling still open when
    // the time runs out.
    for (const auto& [tab, isAsked] : {std::pair(e_train, false), {e_refill, false}, {e_train, true}}) {
        server.Answer<BuildListReq>(forming);
        server.Answer<SupplyArmyListReq>(SupplyArmyListRep::Data{.supplyQueue = {Supply(9, 5, 1)}, .type = 1});
        Click(window->TabCom->GetChild(tab));
        // From here on the server keeps silent. What the page asks for at the end of the countdown
        // stays unanswered, and the wait can be seen until the test pushes the news itself.
        server.Ignore<BuildListReq>();
        server.Ignore<SupplyArmyListReq>();
        // Whether he is sure.
        if (isAsked) Click(PageOf<QueueBase>(window)->WorkingLoader->GetComponent()->GetChildOf<ui::Button>());
        EXPECT_EQ(IsOpen<PanelConsumeDialog>(), isAsked);
        Pass(2.1);
        EXPECT_TRUE(Waiting::IsAny()) << "who taps the next one would cancel the one behind it";
        // Both queues have run out by now, so both get their news, and only then may the waiting
        // end.
        Tell(Formable());
        Tell(SupplyArmyListRep::Data{.type = 1});
        EXPECT_FALSE(Waiting::IsAny());
    }
}

TEST_F(TroopsTest, WhoHasJustBeenFormedStandsInTheOpenList)
{
    BuildListRes::Data forming = Formable();
    forming.queueinfo = {.totalTime = 2000, .curTime = 2000, .curTotalTime = 2000, .buildList = {Tank}};
    server.Answer<BuildListReq>(forming);
    const auto page = PageOf<PanelTroopsList>(OpenOn(e_troopList));
    StockInfoRep::Data stock = Stock();
    stock.loadList.push_back(Troop(4, Tank));
    // Set only after the window has opened, so the fourth troop can come in only through a new
    // request. That request has to follow from the end of the countdown, as nothing is pushed
    // here.
    server.Answer<StockInfoReq>(stock);
    server.Answer<BuildListReq>(Formable());
    Pass(2.1);
    EXPECT_EQ(Texts(page->TroopsList).size(), 4);
}

TEST_F(TroopsTest, WhoHasJustBeenRefilledCanBeExpandedFromTheOpenList)
{
    server.Answer<SupplyArmyListReq>(SupplyArmyListRep::Data{.supplyQueue = {Supply(1, 49, 1)}, .type = 1});
    // Opened without OpenOn, because the expansion list pushed next must have No. 1 in it.
    const auto page = PageOf<PanelTroopsList>(Open<PanelTroopsMain>(e_troopList));
    // This list still knows No. 1 with 49 of 100 health and is not renewed later. The health that
    // counts afterwards has to come from the stock, where the troop is whole.
    Tell(SupplyArmyListRep::Data{.supplyList = {Supply(1, 49, 10)}, .people = 100, .money = 50, .type = 2});
    StockInfoRep::Data stock = Stock();
    stock.loadList[0] = Troop(1, Tank);
    server.Answer<StockInfoReq>(stock);
    server.Answer<SupplyArmyListReq>(SupplyArmyListRep::Data{.type = 1});
    // Just beyond the 1.5 seconds of the refill.
    Pass(1.6);
    ClickItem(page->TroopsList, 0);
    Click(page, "OnExpandClick");
    EXPECT_TRUE(IsOpen<PanelExpandDialog>()) << TakeNotice();
}

TEST_F(TroopsTest, TroopsAreExpandedToTheHighestLevelThatCanBePaidFor)
{
    // Reasons to be left out, one each: No. 1 is at the player's limit, No. 2 is damaged, No. 5 is
    // too dear. No. 3 and No. 4 remain.
    const SupplyArmyListRep::Data list{.supplyList = {Supply(1, 100, 10, 3), Supply(2, 50, 10), Supply(3, 100, 10, 1),
                                                      Supply(4, 100, 10, 2), Supply(5, 100, 1000, 2)},
                                       .people = 100,
                                       .money = 50,
                                       .type = 2};
    const auto window = OpenOn(e_troopList);
    // Only now, since the answer is of type 2 and opening the window still needs the one of type
    // 1.
    server.Answer<SupplyArmyListReq>(list);
    server.Answer<UpLevelArmyReq>(list);
    Click(window->TabCom->GetChild(3));
    const auto page = PageOf<PanelTroopsExpand>(window);
    Picture("troops_expand.png");
    // Those who cannot be expanded are listed all the same.
    EXPECT_EQ(Texts(page->ExpandList).size(), 5);
    Click(page, "OnExpandAllClick");
    const auto order = server.Last<UpLevelArmyReq>();
    ASSERT_EQ(order->armys.size(), 2);
    // No. 4 goes first and pays 2 * 10 for the step to 3. The remaining 30 are exactly what No. 3
    // needs for its two steps, and the materials come out even as well: 2 + 3 of 5.
    EXPECT_EQ(order->armys[0]->armyId, Id(Me, 4));
    EXPECT_EQ(order->armys[0]->armyLevel, 3);
    EXPECT_EQ(order->armys[1]->armyId, Id(Me, 3));
    EXPECT_EQ(order->armys[1]->armyLevel, 3);

    Click(page->ExpandList->GetChild(3)); // No. 3
    const auto dialog = Opened<PanelExpandDialog>();
    ASSERT_TRUE(dialog);
    // The dialog starts at the highest level that can be paid for, not at the next one.
    EXPECT_EQ(Text(dialog->GNextLevelText), "3");
    // Three times 10 money, and three times 1 for people and materials.
    EXPECT_EQ(Texts(dialog->GConsumeList), (Lines{"30", "3", "3"}));
    Picture("troops_expand_dialog.png");
    // From 3 down to 2, and the second tap must stay there, one above the troop's own level. Up to
    // 3 and down again then ends at 2; if the lower end were not held, it would end at 1.
    Click(dialog, "OnSubClick");
    Click(dialog, "OnSubClick");
    Click(dialog, "OnAddClick");
    Click(dialog, "OnSubClick");
    EXPECT_EQ(Text(dialog->GNextLevelText), "2");
    Click(dialog, "OnExpandClick");
    EXPECT_EQ(server.Last<UpLevelArmyReq>()->armys[0]->armyLevel, 2);

    // Behind this page somebody is refilled.
    server.Ignore<SupplyArmyListReq>();
    // The refill page is not the active one, hence the search with true. Its news may change what
    // can be paid for here, so the open page has to ask for its own list, type 2, again.
    window->Owner().GetBelow<PanelRefillTroop>(true)->RequestQueue();
    Tell(SupplyArmyListRep::Data{.type = 1});
    EXPECT_EQ(server.Last<SupplyArmyListReq>()->type, 2);

    // The server offers to end it at once.
    Tell(SupplyArmyListRep::Data{.supplyQueue = {Supply(8, 100, 1), Supply(9, 100, 1)}, .diamond = 5, .type = 2});
    // An offer names the troop, while the order wants its place in the queue: No. 9 is second, so
    // the index is 1.
    Tell(ArmyQuickCostRep::Data{.mapObjId = Id(Me, 9), .type = 2, .diamond = 3});
    Click(Opened<PanelConsumeCrystalDialog>(), "OnConfirmClick");
    ASSERT_TRUE(server.Last<QuickQueueSingleReq>());
    EXPECT_EQ(server.Last<QuickQueueSingleReq>()->index, 1);
}

TEST_F(TroopsTest, AnExpansionThatIsLostIsNotOverWhenSomebodyElseIsRefilled)
{
    const auto window = OpenOn(e_troopList);
    // Set after opening, for the same reason as in the test before. The order itself gets no
    // answer here.
    server.Answer<SupplyArmyListReq>(
        SupplyArmyListRep::Data{.supplyList = {Supply(1, 100, 10)}, .people = 100, .money = 50, .type = 2});
    Click(window->TabCom->GetChild(e_expand));
    Click(PageOf<PanelTroopsExpand>(window), "OnExpandAllClick");
    // News about refilling says nothing about the expansion that was ordered. Only a list of type
    // 2 could, so the waiting must go on.
    Tell(SupplyArmyListRep::Data{.type = 1});
    EXPECT_TRUE(Waiting::IsAny()) << "nobody would tell him";
}

TEST_F(TroopsTest, WhoIsAboardIsDisbandedOrLaunched)
{
    const MapObjId carrier = Id(Me, 2);
    StockInfoRep::Data load = Stock();
    load.mapObjId = carrier;
    const auto window = Open<PanelTroopLoadFactor>(carrier, std::function<void()>(), std::function<void()>());
    // The default answer carries the id of the base. The window has to compare that with its
    // carrier and drop it.
    EXPECT_EQ(Texts(window->GTroopsList).size(), 0) << "the base's troops are not aboard";
    EXPECT_EQ(Text(window->Panel).find("Nobody"), std::string::npos) << "nor is it known whether others are";
    Tell(load);
    EXPECT_EQ(Text(window->GCapacilyText), "3/10");
    Click(window, "OnSelectedAllClick");
    Picture("troops_aboard.png");
    Click(window, "OnDisbandBtnClick");
    Agree();
    EXPECT_EQ(server.Last<SeveranceArmyReq>()->factory, carrier);
    // Taken out as a copy, since the list is used below to remove the troops from the next load.
    const std::vector<MapObjId> gone = server.Last<SeveranceArmyReq>()->mapObjId;
    // All three were chosen, but the loaded Truck is left out here just as in the base.
    EXPECT_EQ(gone.size(), 2);
    std::erase_if(load.loadList, [&](const auto& troop) { return std::ranges::count(gone, troop->id) > 0; });
    Tell(load);
    // Launching has no such restriction: the Truck, the only one left, goes with its load, and
    // without a new choice.
    Click(window, "OnLanchOutClick");
    EXPECT_EQ(server.Last<UnloadReq>()->depotId, carrier);
    EXPECT_EQ(server.Last<UnloadReq>()->downList, std::vector{Id(Me, 2)});
    EXPECT_FALSE(IsOpen<PanelTroopLoadFactor>());
}

// Some orders are answered with a mere refusal, or not at all: then the player goes on as soon as he sees how things
// stand, and what he looks at next is not waited for in vain.
TEST_F(TroopsTest, AnOrderIsOverWhenItsOutcomeIsKnown)
{
    server.Answer<SupplyArmyListReq>(
        SupplyArmyListRep::Data{.supplyList = {Supply(1, 49, 10)}, .people = 100, .money = 100, .type = 1});
    const auto window = OpenOn(e_troopList);
    // The values of the tabs are also their places in the bar.
    const auto turnTo = [&](int32_t tab) { Click(window->TabCom->GetChild(tab)); };
    Click(PageOf<PanelTroopsList>(window)->TroopsList->GetChild(0));
    Click(PageOf<PanelTroopsList>(window), "OnDisbandBtnClick");
    Agree();
    EXPECT_TRUE(server.Last<SeveranceArmyReq>());
    // The disbanding is never answered. Looking at another page and coming back fetches the stock
    // anew, and that shows how things stand.
    turnTo(e_refill);
    turnTo(e_troopList);
    EXPECT_FALSE(Waiting::IsAny());

    turnTo(e_refill);
    Click(PageOf<PanelRefillTroop>(window)->RefillTroopList->GetChild(0));
    EXPECT_TRUE(Waiting::IsAny());
    Tell(SupplyArmyRep::Data{.retCode = 208});
    EXPECT_EQ(TakeNotice(), "Unload the carriers first.");
    // Even after a refusal the return to the page must not bring up a wait that nobody ends.
    turnTo(e_troopList);
    turnTo(e_refill);
    EXPECT_FALSE(Waiting::IsAny());

    turnTo(e_train);
    Click(PageOf<PanelFormationTroop>(window)->FormationTroopList->GetChild(0));
    EXPECT_TRUE(Waiting::IsAny());
    Tell(CreateArmyRes::Data{.retCode = 208});
    // For forming, the refusal alone ends the wait; no change of tab is needed. The same holds for
    // cancelling below.
    EXPECT_FALSE(Waiting::IsAny());

    BuildListRes::Data queue = Formable();
    queue.queueinfo = {.totalTime = 50000, .curTime = 20000, .curTotalTime = 30000, .buildList = {Tank, Infantry}};
    Tell(queue);
    Click(PageOf<PanelFormationTroop>(window)->QueueList->GetChild(0)->Owner().Get<PanelQueueBaseItem>(),
          "OnCacheBtnClick");
    EXPECT_TRUE(Waiting::IsAny());
    Tell(CancelCreateArmyRes::Data{.retCode = 208});
    EXPECT_FALSE(Waiting::IsAny());
}

// One troop can be looked into and raised from the list itself; allies are sent away.
TEST_F(TroopsTest, WhatCanBeDoneWithTheChosenOnes)
{
    StockInfoRep::Data stock = Stock();
    stock.alliesLoadList = {Troop(8, Tank)};
    // Changes only this test's own troop, as Stock makes new ones at each call.
    stock.loadList[1]->type.weapType = Carrier;
    server.Answer<StockInfoReq>(stock);
    const auto window = Open<PanelTroopsMain>(e_troopList);
    // No. 3 has to be in the expansion list for the dialog to open from the troop list, so the
    // default push of OpenOn would not do.
    Tell(SupplyArmyListRep::Data{
        .supplyList = {Supply(1, 49, 10), Supply(3, 100, 10)}, .people = 100, .money = 50, .type = 2});
    auto page = PageOf<PanelTroopsList>(window);
    Click(page->AutoBtn);
    // The tap asks for the opposite of what the stock reported.
    EXPECT_EQ(server.Last<BuildAutoSortieChangeReq>()->flag, !stock.autoSortie);

    ClickItem(page->TroopsList, 1);
    Click(page, "OnViewLoadingClick");
    // What a carrier has aboard is asked for with the same request as the stock of a base, only
    // with the carrier's id.
    EXPECT_EQ(server.Last<StockInfoReq>()->mapObjId, Id(Me, 2));
    StockInfoRep::Data load = Stock();
    load.mapObjId = Id(Me, 2);
    Tell(load);
    UIManager::Instance()->RemovePopupPanel();

    Tell(stock);
    EXPECT_EQ(Text(page->SelectNumValueLabel), "1/3") << "news leave the choice alone";
    // No. 2 is tapped again before No. 3, and the expansion then concerns No. 3.
    ClickItem(page->TroopsList, 1);
    ClickItem(page->TroopsList, 2);
    Click(page, "OnExpandClick");
    Click(Opened<PanelExpandDialog>(), "OnExpandClick");
    EXPECT_EQ(server.Last<UpLevelArmyReq>()->armys[0]->armyId, Id(Me, 3));

    window->TabCom->GetController("tab")->SetSelectedIndex(e_allied);
    Settle();
    // The same type of page serves the player's own troops and the allied ones, so it has to be
    // fetched again after the change of tab.
    page = PageOf<PanelTroopsList>(window);
    ClickItem(page->TroopsList, 0);
    Click(page, "OnExpelBtnClick");
    // Allies are sent away with the order that launches the player's own troops; its type is what
    // makes the difference.
    EXPECT_EQ(server.Last<UnloadReq>()->type, UnloadReq::Expel);
    EXPECT_EQ(server.Last<UnloadReq>()->downList, std::vector{Id(Me, 8)});
    EXPECT_FALSE(IsOpen<PanelTroopsMain>());
}

TEST_F(TroopsTest, CitiesCountFromALevelOn)
{
    // 45 is 40 for the player's level and 5 for one city. A city counts 5 from level 3 on, so
    // Kassel adds to the limit and Ulm does not.
    server.Answer<TroopsMaxLimitReq>(
        TroopsMaxLimitRep::Data{.totalArmy = 45,
                                .level = 2,
                                .levelValue = 40,
                                .cityNum = 1,
                                .cityValue = 5,
                                .step = 5,
                                .limitLevel = 3,
                                .cityList = {Share(TroopsCityInfo{._name = "Kassel", .level = 3}),
                                             Share(TroopsCityInfo{._name = "Ulm", .level = 2})}});
    // Counts the calls, so that a callback running twice would be noticed.
    int left = 0;
    const auto dialog = Open<PanelTroopsLimitDialog>([&left] { left++; });
    EXPECT_EQ(Texts(dialog->GCityList), (Lines{"Kassel  Lv.3  ≥3  +5", "Ulm  Lv.2  <3  +0"}));
    Picture("troops_limit.png");
    ClickItem(dialog->GCityList, 0);
    EXPECT_EQ(left, 1);
    EXPECT_FALSE(IsOpen<PanelTroopsLimitDialog>());
}

// --- On the battle's screen

static Shared<GroupArmy> Army(const MapObjId& id, int32_t weapon, int32_t level, int32_t officer = 0)
{
    // The name is made of weapon and level, so that the order of a list can be read from its
    // texts.
    return Share(GroupArmy{.id = id,
                           .weapType = weapon,
                           ._name = std::to_string(weapon) + "/" + std::to_string(level),
                           .level = level,
                           .officer = officer,
                           .curHp = 50,
                           .maxHp = 100});
}

TEST_F(InBattle, TroopsAreFoundByTheirGroups)
{
    ArmyListGroupListRes::Data groups;
    // Six groups, of which only 0 and 2 have armies. The flags show group 2 alone: empty ones get
    // none, and neither does group 0, the armies without a group.
    for (int32_t id = 0; id < 6; id++)
        groups.groups.push_back(Share(ArmyGroup{.id = id, .armynum = id == 0 ? 5 : id == 2 ? 1 : 0}));
    server.Answer<ArmyListGroupListReq>(groups);
    const auto list = In<PanelSelectTroopList>(Screen().Troops);
    Click(list, "OnTroopClick");
    EXPECT_EQ(Page("state"), "troops");
    EXPECT_EQ(Texts(list->FlagList), (Lines{"2"}));
    EXPECT_EQ(Texts(list->DirectoryList),
              (Lines{"No group  5", "Group 1  0", "Group 2  1", "Group 3  0", "Group 4  0", "Group 5  0"}));
    // The button within the row opens the list of armies; a tap on the row itself is tried further
    // down.
    Click(list->DirectoryList->GetChild(0).As<ui::Container>()->GetChildOf<ui::Button>());
    Tell(ArmyListGroupArmyListRes::Data{.id = 0,
                                        .armies = {Army(Id(Me, 1), 1201, 1), Army(Id(Me, 2), 1101, 1),
                                                   Army(Id(Me, 3), 1003, 3), Army(Id(Me, 4), 1003, 5),
                                                   Army(Id(Me, 5), 1003, 3, 7)}});
    Picture("troops.png");
    const Ref<ui::Node> fourth = list->TroopsList->GetChild(3);
    // Being in the list is not enough: the centre of the fourth row must lie within the visible
    // area.
    EXPECT_TRUE(list->TroopsList->OnStage().Contains(fourth->OnStage().Centre())) << "there is room for more than two";
    Lines names;
    for (const std::string& line : Texts(list->TroopsList))
        names.push_back(line.substr(line.find('1')));
    EXPECT_EQ(names.size(), 5u);
    // The answer had them in another order. The highest level comes first, and of the two at level
    // 1 the lower weapon number.
    EXPECT_EQ(Texts(list->TroopsList), (Lines{"5  1003/5", "3  1003/3", "3  1003/3", "1  1101/1", "1  1201/1"}));

    // An army moves to another group, and the groups are counted anew.
    Click(list->TroopsList->Owner().GetBelow<PanelSelectTroopListItem2>(), "OnAddClick");
    ClickItem(Opened<PanelPopMenu>()->ItemList, 3);
    // The first row is the 1003/5, which is No. 4.
    EXPECT_EQ(server.Last<ArmyListArmyToGroupReq>()->id, Id(Me, 4));
    EXPECT_EQ(server.Last<ArmyListArmyToGroupReq>()->group, 3);
    // Counted just before the answer, so that earlier requests do not matter.
    const int asked = server.Count<ArmyListGroupListReq>();
    Tell(ArmyListArmyToGroupRes::Data{});
    EXPECT_EQ(server.Count<ArmyListGroupListReq>(), asked + 1);

    // The flag's group is selected with its own list, not with the next that comes.
    Click(list->FlagList->GetChild(0));
    // A list for all armies that happens to arrive first. Taking it for the group's list would
    // select No. 1.
    Tell(ArmyListGroupArmyListRes::Data{.id = PanelSelectTroopList::ALL_INDEX, .armies = {Army(Id(Me, 1), 1003, 1)}});
    EXPECT_FALSE(Selector::Instance()->ActiveSelection());
    Tell(ArmyListGroupArmyListRes::Data{.id = 2, .armies = {Army(Id(Me, 2), 1003, 1)}});
    ASSERT_TRUE(Selector::Instance()->ActiveSelection());
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 2));
    const auto aboard = Army(Id(Me, 2), 1003, 1);
    // An army that is aboard something cannot be picked on the map. The tap on the flag must pass
    // without a notice.
    aboard->armyState.show.type = ArmyShowInfo::BeLoading;
    Click(list->FlagList->GetChild(0));
    Tell(ArmyListGroupArmyListRes::Data{.id = 2, .armies = {aboard}});
    EXPECT_EQ(TakeNotice(), "");

    // The last has gone.
    groups.groups[2] = Share(ArmyGroup{.id = 2});
    Tell(groups);
    Selector::Instance()->ClearSelection();
    Click(list, "OnExpendGroupClick");
    Click(list->DirectoryList->GetChild(2));
    EXPECT_FALSE(Selector::Instance()->ActiveSelection()->IsObject());
    Click(list->DirectoryList->GetChild(2).As<ui::Container>()->GetChildOf<ui::Button>());
    // Only the first sentence, 35 characters, is compared; what follows it is left open.
    EXPECT_EQ(Text(list->EmptyText).substr(0, 35), "There are no troops in group 2 yet.");
    Click(list, "OnExpendGroupClick");

    // The card of many kinds stays below the open list.
    Click(list->DirectoryList->GetChild(0).As<ui::Container>()->GetChildOf<ui::Button>());
    std::vector<PickInfo> many;
    // Twenty of them, so that the card is large enough to reach up to the list if nothing held it
    // back.
    for (int32_t i = 0; i < 20; i++)
        many.push_back({._id = Id(Me, 100 + i), ._weaponType = 1003});
    Selector::Instance()->SetMultiSelections(many);
    Settle();
    Picture("troops_and_many.png");
    const auto card = In<PanelSelectInfoMain>(Screen().SelectInfo);
    // Stage coordinates grow downwards: the top of the card must not be above the bottom of the
    // list.
    EXPECT_GE(card->MultipleChoseList->ToStage({}).y, list->TroopsList->ToStage(list->TroopsList->GetSize()).y);
}

TEST_F(InBattle, ATroopIsFoundWhereItIs)
{
    // The group has the default id 0, as has the list of armies pushed below, so the two belong
    // together.
    server.Answer<ArmyListGroupListReq>(ArmyListGroupListRes::Data{.groups = {Share(ArmyGroup{.armynum = 1})}});
    const auto list = In<PanelSelectTroopList>(Screen().Troops);
    Click(list, "OnTroopClick");
    Click(list->DirectoryList->GetChild(0).As<ui::Container>()->GetChildOf<ui::Button>());
    Tell(ArmyListGroupArmyListRes::Data{.armies = {Army(Id(Me, 4), 1003, 1)}});
    // It has marched on since the list came.
    Enter({Unit(Id(Me, 4), {Meadow.x + 30, Meadow.z})});
    Click(list->TroopsList->Owner().GetBelow<PanelSelectTroopListItem2>(), "OnTroopItemClick");
    // Leaves the camera time to get there; the tolerance of 5 is small against the 30 the army has
    // moved.
    Pass(2);
    EXPECT_NEAR(Camera().TargetLogicPos().x, Meadow.x + 30, 5);
}
