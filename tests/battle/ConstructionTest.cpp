#include "client/battle/construction/PanelConstructs.h"
#include "client/battle/construction/PanelMilitaryFacilityMain.h"
#include "config/GoodType.h"
#include "config/tables/battlefield.h"
#include "config/tables/building.h"
#include "config/tables/weapon.h"
#include "protocol/messages/ls/facilities.h"
#include "tests/battle/HudTest.h"
#include "tests/fixtures/Content.h"

// What can be built, what it costs, and what stands in the way.
class ConstructionTest : public HudTest {
protected:
    static constexpr int32_t Turret = 2501, Wall = 2502, Bridge = 2503, Mine = 2504;

    static CreateUnitInfo Offer(int32_t type, ToBuildState state, int32_t built = 0, int32_t most = 3)
    {
        return {.type = type, .state = state, .currnum = built, .maxnum = most};
    }
    static const Shared<UnLockCondition> Missing(UnLockType type, int32_t id, bool isMet = false)
    {
        return Share(UnLockCondition{.type = type, .id = id, .level = 2, .state = isMet});
    }
    void Tell(const std::vector<CreateUnitInfo>& offers)
    {
        BuildingListRes::Data reply{.money = 1000, .maxPoint = 10, .usedPoint = 4, .ress = {{GT_STEEL, 100}}};
        for (const CreateUnitInfo& offer : offers)
            reply.createUnitInfoList.push_back(Share(offer));
        HudTest::Tell(reply);
    }
    template <class Item>
    static std::vector<int32_t> Shown(const Ref<ui::List>& list)
    {
        std::vector<int32_t> types;
        for (const Ref<Item>& item : list->Owner().GetAllBelow<Item>())
            if constexpr (std::is_same_v<Item, PanelConstructsItem>)
                types.push_back(item->Data().type);
            else
                types.push_back(item->unitInfo().type);
        return types;
    }
};

TEST_F(ConstructionTest, FacilitiesTellWhatStandsInTheirWay)
{
    Content::SetRows<TBattlefield>({{.id = 1, ._facilityesCreateList = "2504;2503;2502;2501"}});
    Content::SetRows<TInitGConfig>({{.battlefieldId = 1, ._facilityPointArmyTypeMax = "1_20;3_5"}});
    Content::SetRows<TFacilitiesClassifiedLabels>(
        {{.id = 1, ._buildingId = "2501;2503;2504"}, {.id = 3, ._buildingId = "2502"}});
    const auto window = UIManager::Instance()->AddPopupPanel<PanelMilitaryFacilityMain>();
    std::vector<int32_t> answers;
    window->SetData(Id(Me, 1), [&](int32_t weapon) { answers.push_back(weapon); });
    Settle();
    EXPECT_EQ(server.Last<FacilitiesListReq>()->armyId, Id(Me, 1));

    using Obstacle = PanelMilitaryFacilityItem::UnBuildType;
    const struct {
        std::function<void(CreateUnitInfo&)> change;
        Obstacle obstacle;
    } cases[] = {
        {[](auto& it) { it.money = 900, it.extMoney = 100; }, Obstacle::Default},
        {[](auto& it) { it.money = 900, it.extMoney = 100.2f; }, Obstacle::Res},
        {[](auto& it) {
             it.ress = {{GT_STEEL, 90}}, it.extRess = {{GT_STEEL, 20.f}};
         },
         Obstacle::Res},
        {[](auto& it) { it.costFacilityPoint = 6, it.costKind = 14; }, Obstacle::Default},
        {[](auto& it) { it.costFacilityPoint = 6, it.costKind = 15; }, Obstacle::Point},
        {[](auto& it) { it.costFacilityPoint = 7; }, Obstacle::Point}, // of all kinds
        {[](auto& it) { it.costFacilityPoint = 7, it.money = 2000; }, Obstacle::Res},
        {[](auto& it) { it.state = {ToBuildState::cannot}, it.currnum = 3; }, Obstacle::Full},
        {[](auto& it) { it.state = {ToBuildState::locked}, it.money = 2000; }, Obstacle::Condition},
    };
    for (const auto& [change, obstacle] : cases) {
        CreateUnitInfo turret = Offer(Turret, {ToBuildState::can});
        change(turret);
        Tell({turret});
        EXPECT_EQ(window->GItemList->Owner().GetBelow<PanelMilitaryFacilityItem>()->unBuildType(), obstacle)
            << &change - &cases[0].change;
    }

    CreateUnitInfo locked = Offer(Mine, {ToBuildState::locked});
    locked.conditions = {Missing({UnLockType::build}, 2001), Missing({UnLockType::build}, 2005, true)};
    CreateUnitInfo dear = Offer(Bridge, {ToBuildState::cannot});
    dear.ress = {{GT_STEEL, 1234567}, {GT_OIL, 5}};
    Tell({Offer(Turret, {ToBuildState::can}), locked, dear, Offer(9999, {ToBuildState::can}),
          Offer(Wall, {ToBuildState::can})});
    EXPECT_EQ(Shown<PanelMilitaryFacilityItem>(window->GItemList), (std::vector{Wall, Turret, Bridge, Mine}));
    Picture("hud_facilities.png");
    Click(window, "OnCommitClick");
    EXPECT_EQ(answers, std::vector{Turret}) << "news leave the choice alone";
    EXPECT_FALSE(IsOpen<PanelMilitaryFacilityMain>());
}

TEST_F(ConstructionTest, BuildingsStandInTheOrderOfTheirState)
{
    const auto window = UIManager::Instance()->AddPopupPanel<PanelConstructs>();
    std::vector<int32_t> answers;
    window->Init(Id(Me, 1), [&](int32_t weapon) { answers.push_back(weapon); });
    Settle();
    CreateUnitInfo camp = Offer(2001, {ToBuildState::can}, 1);
    camp.money = 500;
    camp.extMoney = 70; // not for buildings
    camp.ress = {{GT_STEEL, 100}};
    Tell({camp, Offer(2002, {ToBuildState::locked}, 0, 1), Offer(2003, {ToBuildState::cannot}, 0, 3),
          Offer(2004, {ToBuildState::cannot}, 2, 2), Offer(2005, {ToBuildState::can}, 5, 5),
          Offer(2006, {ToBuildState::can}, 0, 2)});
    EXPECT_EQ(Shown<PanelConstructsItem>(window->ConstructsList), (std::vector{2001, 2006, 2004, 2003, 2002, 2005}));
    EXPECT_EQ(Text(window->ConsumeList), "500  100");
    Picture("hud_constructs.png");
    window->OnReturnClick(*std::make_unique<ui::Event>());
    Settle();
    EXPECT_EQ(answers, std::vector{-1});

    const auto missing = [](std::vector<Shared<UnLockCondition>> conditions) {
        return PanelConstructsItem::GetConditionDesc(conditions);
    };
    const auto rank = Missing({UnLockType::roleRank}, 0), build = Missing({UnLockType::build}, 2001);
    EXPECT_EQ(missing({build, build}), missing({build}));
    EXPECT_EQ(missing({rank, build}), missing({rank}));
    EXPECT_EQ(missing({Missing({UnLockType::build}, 2001, true)}), "");
}
