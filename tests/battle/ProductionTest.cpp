/*
 * Opens the weapon and supply windows of a factory against prepared answers and reads the rows as
 * the player sees them. A tap on a row becomes an order only if money, conditions and queue allow
 * it; otherwise the row names the obstacle or offers to unlock the weapon. New factory data,
 * pushed or asked for, must redraw the open window. The fixture selects the factory before a
 * window opens, and the orders go out in that building's name.
 */
#include "client/battle/production/PanelProduceSupplyItem.h"
#include "client/battle/production/PanelProduceSupplyMain.h"
#include "client/battle/production/PanelProductMain.h"
#include "client/battle/queues/PanelQueueBaseItem.h"
#include "client/technology/TroopSkinManager.h"
#include "client/ui/waiting/Waiting.h"
#include "config/GoodType.h"
#include "config/tables/building.h"
#include "config/tables/weapon.h"
#include "protocol/messages/lobby/gang_tech.h"
#include "protocol/messages/ls/common.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"

// What factories make, and their queues.
class ProductionTest : public InBattle {
protected:
    // The enum is unscoped so that its values fit straight into the int32_t ids of the messages
    // and queues.
    enum Weapon { Infantry = 1001, Scouts = 1002, Tank = 1003, Guns = 1004, Fighter = 1101, Bomber = 1102 };

    // The building has to be on the map and selected before a test opens a window. Its instance 9
    // is the factoryId in the answers below.
    ProductionTest()
    {
        Enter({Unit(Id(Me, 9), {Meadow.x, Meadow.z + 30}, 2007)});
        Select(9);
    }
    // A lacks other than 0 adds one unmet condition of that type; with 0 the offer is free to be
    // made, provided the money suffices.
    static Shared<CreateUnitInfo> Offer(int32_t weapon, int32_t money, int32_t lacks = 0)
    {
        // The time lies just below a minute on purpose: 59.95 seconds must be shown as 1M0S, with
        // the rounding carried into the minutes.
        CreateUnitInfo offer{.goodsId = weapon, .money = money, .time = 59.95f, .ress = {{GT_STEEL, 20}}};
        if (lacks != 0)
            offer.conditions = {Share(UnLockCondition{.type = {lacks}, .id = 2002, .level = 2, .state = false})};
        return Share(offer);
    }
    static ManufactureInfoRes::Data Factory(std::vector<int32_t> queue = {})
    {
        // The weapons are listed out of order, and the window is expected to show Infantry,
        // Scouts, Tank, Guns. With 1000 in money only the Tank at 5000 is too dear. The queue
        // holds two entries at most, so a single further order fills it.
        return {.factoryId = Id(Me, 9),
                .amyList = {Offer(Guns, 10, UnLockType::build), Offer(Scouts, 10, UnLockType::science),
                            Offer(Tank, 5000), Offer(Infantry, 50)},
                .airList = {Offer(Fighter, 10, UnLockType::armamentLock)},
                .queueinfo = {.disconnect = 1,
                              .totalTime = 90000,
                              .curTime = 30000,
                              .curTotalTime = 60000,
                              .buildList = std::move(queue),
                              .maxQueueCount = 2},
                .money = 1000,
                .ress = {{GT_STEEL, 100}, {Infantry, 7}}};
    }
};

TEST_F(ProductionTest, WeaponsAreOrderedUnlockedAndCancelled)
{
    Content::SetRows<TWeaponLockCost>({{.goodsId = Fighter, .costMoney = 300}});
    // The call is made for its effect: the manager has to exist before the message with the skins
    // arrives, or nobody would take note of it.
    TroopSkinManager::Instance();
    // The skin in use, 11, differs from the one shown, 0. The mark on the queue entry further down
    // depends on this difference.
    server.Send(LobbyTechInfoTreeRep::Data{
        .techList = {Share(LobbyRoleTechBean{.weaponId = Infantry, .skinId = 11, .showSkinId = 0})}});
    server.Answer<ManufactureInfoReq>(Factory({Infantry}));
    const auto window = Open<PanelProductMain>();
    const Lines rows = Texts(window->GItemList);
    ASSERT_EQ(rows.size(), 4u);
    EXPECT_NE(rows[0].find("Infantry"), std::string::npos);
    EXPECT_NE(rows[0].find("1M0S"), std::string::npos) << rows[0];
    EXPECT_NE(rows[1].find("Needs more research"), std::string::npos) << rows[1];
    EXPECT_NE(rows[2].find("Not enough resources"), std::string::npos) << rows[2];
    EXPECT_NE(rows[3].find("Needs Works at level 2"), std::string::npos) << rows[3];
    Picture("factory_weapons.png");

    // Row 2 is the Tank, at 5000 against 1000 in money.
    ClickItem(window->GItemList, 2);
    EXPECT_FALSE(server.Last<ManufactureReq>()) << "too dear";
    ClickItem(window->GItemList, 0);
    EXPECT_EQ(server.Last<ManufactureReq>()->type, Infantry);
    // Two entries reach maxQueueCount, so the next tap sends nothing and the count stays at the
    // one order from before.
    Tell(Factory({Infantry, Infantry}));
    ClickItem(window->GItemList, 0);
    EXPECT_EQ(server.Count<ManufactureReq>(), 1) << "the queue is full";
    EXPECT_EQ(Text(window->CountValueLabel), "2/2");
    const auto mark = window->QueueList->GetChild(0).As<ui::Container>()->GetController("SkinMirage_Show");
    EXPECT_EQ(mark->GetSelectedIndex(), 1) << "it fights like another skin";

    // The entry in work is not part of QueueList, so the first child there is the second of the
    // queue and is cancelled with index 1.
    Click(window->QueueList->GetChild(0)->Owner().Get<PanelQueueBaseItem>(), "OnCacheBtnClick");
    EXPECT_EQ(server.Last<CancelQueueReq>()->index, 1);
    Tell(Factory({Infantry}));

    // In the air: the list follows the server on every tab.
    window->TabCom->GetController("tab")->SetSelectedIndex(1);
    // Unlocking costs 300. The poor factory has 200 and cannot pay; the unstudied one has the
    // money but lacks research besides the unlocking, and its row must say both.
    auto poor = Factory({Infantry}), unstudied = Factory({Infantry});
    poor.money = 200;
    unstudied.airList[0]->conditions.push_back(Share(UnLockCondition{.type = {UnLockType::science}, .state = false}));
    for (const auto& [factory, text] :
         {std::pair(poor, "Not enough resources"), std::pair(unstudied, "Needs more research"),
          std::pair(unstudied, "Tap to unlock it.")}) {
        Tell(factory);
        const std::string row = Texts(window->GItemList)[0];
        EXPECT_NE(row.find(text), std::string::npos) << row;
        // If the first and the last find agree, the price does not stand in the row twice. A row
        // without the price would pass as well.
        EXPECT_EQ(row.find("300"), row.rfind("300")) << row;
    }
    ClickItem(window->GItemList, 0);
    // Both answers are prepared before the player agrees, so that the unlocking, and a new query
    // for the list after it, find the changed state. The next tap then orders the weapon and asks
    // nothing more.
    auto unlocked = Factory({Infantry});
    unlocked.airList[0]->conditions[0]->state = true;
    server.Answer<ManufactureInfoReq>(unlocked);
    server.Answer<UnlockWeaponReq>(UnlockWeaponRes::Data{.factoryId = Id(Me, 9), .weaponId = Fighter});
    Agree();
    EXPECT_EQ(server.Last<UnlockWeaponReq>()->weaponId, Fighter);
    ClickItem(window->GItemList, 0);
    EXPECT_EQ(server.Last<ManufactureReq>()->type, Fighter);
}

TEST_F(ProductionTest, AWeaponCanBeMadeAsSoonAsItsResearchIsDone)
{
    auto factory = Factory();
    server.Answer<ManufactureInfoReq>(factory);
    const auto window = Open<PanelProductMain>();
    factory.amyList[1]->conditions[0]->state = true;
    // The message about the finished research carries no data on weapons; the new state of the
    // Scouts is in this answer, which therefore has to be in place first.
    server.Answer<ManufactureInfoReq>(factory);
    server.Send(LobbyTechInfoLevelUpRep::Data{});
    Settle();
    EXPECT_EQ(Text(window->GItemList).find("Needs more research"), std::string::npos);
}

TEST_F(ProductionTest, SuppliesAreMadeForTheBuildingThatWasSelected)
{
    constexpr int32_t Food = 101;
    // The first item becomes "100 Food  1M5S  40": 65 seconds, a price of 40 and 100 pieces. The
    // second has a time of 0, shown as two dashes, and costs 5000 against 1000 in money.
    SupplyProductListRes::Data list{
        .id = Id(Me, 9),
        .itemList = {Share(SupplyProductItem{Food, 65, 40, 100}), Share(SupplyProductItem{102, 0, 5000, 50})},
        .money = 1000,
        .food = 30,
        .queueinfo = {.totalTime = 100, .curTime = 35, .curTotalTime = 65, .buildList = {Food}}};
    server.Answer<SupplyProductListReq>(list);
    const auto window = Open<PanelProduceSupplyMain>();
    Picture("factory_supplies.png");
    EXPECT_EQ(Texts(window->GItemList), (Lines{"100 Food  1M5S  40", "50 Fuel  Not enough resources  --  5000"}));
    // One entry is in the queue. The answer names no maximum, and the label then shows 10.
    EXPECT_EQ(Text(window->CountValueLabel), "1/10");
    // Another object is selected while the window is open. The order below must still name
    // building 9, for which the window was opened.
    Select(1);
    Click(window->GItemList->GetChild(0)->Owner().Get<PanelProduceSupplyItem>(), "GDescBtn");
    EXPECT_FALSE(server.Last<ManufactureReq>()) << "that only explains it";
    ClickItem(window->GItemList, 0);
    EXPECT_EQ(server.Last<ManufactureReq>()->factoryId, Id(Me, 9));
    EXPECT_EQ(server.Last<ManufactureReq>()->goodsType.value, GoodsType::Supply);
}

// The server has no list for some orders.
TEST_F(ProductionTest, AfterAGeneralResultTheQueueIsAskedFor)
{
    server.Answer<ManufactureInfoReq>(Factory());
    const auto window = Open<PanelProductMain>();
    ClickItem(window->GItemList, 0);
    EXPECT_TRUE(Waiting::IsAny());
    // Counted only after the order, so that the query made on opening stays out of the comparison.
    const int asked = server.Count<ManufactureInfoReq>();
    for (int i = 0; i < 2; i++) // the second one is about something else
        Tell(RequestRes::Data{.reqType = ManufactureReq::PROTOCOL_TYPE});
    // The first result ends the waiting and asks for the queue once. The second finds no order
    // pending and must not cause another query.
    EXPECT_FALSE(Waiting::IsAny());
    EXPECT_EQ(server.Count<ManufactureInfoReq>(), asked + 1);
}
