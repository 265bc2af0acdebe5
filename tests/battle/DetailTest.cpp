/*
 * Selects objects on the battle map and checks what the card tells of them, then opens the windows
 * behind it for details, shields and upgrades. DetailTest sets up who is friend and foe, Build
 * puts a building into view, and Choose lays the server's answers ready before it turns the
 * Selector. The card gets its content from the map object, the answers and the tables together, so
 * many tests replace table rows first. Later parts of a test often reuse an answer with a few
 * fields changed, so the order of the steps matters.
 */
#include "client/battle/cities/PanelChangeOwnerMain.h"
#include "client/battle/cities/PanelCityProtectItem.h"
#include "client/battle/cities/PanelCityProtectMain.h"
#include "client/battle/cities/PanelHarborProtectMain.h"
#include "client/battle/cities/PanelMyCityMain.h"
#include "client/battle/construction/PanelBuildingUpgradeMain.h"
#include "client/battle/detail/PanelActorDetailSkinTips.h"
#include "client/battle/detail/PanelBuildingMain.h"
#include "client/battle/hud/commands/PanelCommands.h"
#include "client/battle/hud/commands/PanelCommandsItem.h"
#include "client/battle/hud/selection/PanelMultipleChoiceItem.h"
#include "client/battle/hud/selection/PanelSelectInfoMain.h"
#include "client/battle/objects/MapObjInfo.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/supply/PanelTroopSupplyMain.h"
#include "client/battle/troops/PanelSelectTroopList.h"
#include "client/battle/troops/PanelTroopMain.h"
#include "client/battle/view/PanelSceneListIcon.h"
#include "client/core/ConfigSets.h"
#include "client/session/player/PanelBattleSettingManager.h"
#include "client/session/scenes/Game.h"
#include "client/ui/AudioManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelSingleSkinTips.h"
#include "config/GoodType.h"
#include "config/tables/battlefield.h"
#include "config/tables/building.h"
#include "config/tables/skill.h"
#include "config/tables/tech.h"
#include "config/tables/territory.h"
#include "config/tables/weapon.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/facilities.h"
#include "protocol/messages/ls/view.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"
#include "toolkit/widgets/Loader.h"

// The card that tells what is selected, and the windows behind it.
class DetailTest : public InBattle {
protected:
    enum Weapon { City = 2005, Camp = 2001, Bunker = 2501 };
    static constexpr int64_t Friend = 8;

    // Told before a test begins, so that the owners Foe and Friend are already known as enemy and
    // friend when their buildings come into view.
    DetailTest() { Tell(SynRelationship::Data{.enemies = {Foe}, .friends = {Friend}}); }

    static PanelSelectInfoMain& Card() { return *Scene::Get<PanelSelectInfoMain>(); }
    static std::string Read() { return Text(Card().Panel); }
    // A building comes into view, north of the troops.
    MapObjId Build(int64_t owner, int32_t weapon, const std::string& name)
    {
        EnterAttr building = Unit(Id(owner, nextBuilding++), {Meadow.x + 10, Meadow.z + 20}, weapon);
        building._name = name;
        building.objAttr.speed = 0;
        Enter({building});
        return building.id;
    }
    int32_t nextBuilding = 9;
    // With the servers' answers.
    void Choose(const MapObjId& id, const LCMapObjInfoRes::Data& info = {}, const std::string& owner = "Oduya")
    {
        const Ref<Actor> actor = Find(id);
        server.Answer<CLMapObjInfoReq>(info);
        server.Answer<ShortcutInfoReq>(
            ShortcutInfoRes::Data{.targetId = id, ._name = actor->InstName(), ._roleName = owner});
        Selector::Instance()->TurnTo(PickInfo::Of(*actor));
        Settle();
    }
};

TEST_F(DetailTest, ACityOfOthersCostsLeadership)
{
    // The price of 8 comes from this row, which must match the battlefield, the kind of building
    // and its level 1. The player's 12 are enough for it.
    Content::SetRows<TCityProductRate>({{.battlefieldId = 1, .buildingId = City, .level = 1, .costLeaderShip = 8}});
    PlayerManager::MainPlayer()._curLeaderPower = 12;
    Choose(Build(Foe, City, "Southbank"));
    EXPECT_EQ(Read(), "Lv.1  Southbank  Belongs to: Oduya  100/100  Leadership to hold it  8");
    Picture("card_enemy_city.png");
}

TEST_F(DetailTest, WhatAnAllianceHasBuiltBelongsToIt)
{
    // The shift is done in 64 bits, since 2 << 60 doesn't fit an int. Own serves as the player's
    // alliance and as the owner of the buildings, which makes them the alliance's.
    constexpr int64_t Own = (int64_t{2} << 60) + 5;
    constexpr int32_t Stronghold = 2006, Wonder = 2027;
    PlayerManager::MainPlayer()._ganId = Own;
    for (const int32_t weapon : {Stronghold, Wonder}) {
        const MapObjId id = Build(Own, weapon, "Old bridge");
        // Only the alliance's name is given here and no player's, so the card can't fall back on a
        // single owner.
        server.Answer<ShortcutInfoReq>(ShortcutInfoRes::Data{.targetId = id, ._gangName = "Red Wolves"});
        Selector::Instance()->TurnTo(PickInfo::Of(*Find(id)));
        Settle();
        EXPECT_NE(Text(Card().BuildOwnerCity).find("Red Wolves"), std::string::npos) << Read();
    }
}

TEST_F(DetailTest, ACardHasTheSignThatStandsOverItsCity)
{
    // The settings are copied and changed in one field, so that the rest of the row stays as the
    // tests' content has it.
    auto settings = Config<TInitGConfig>()._data;
    settings.front().neighborAttack = 1;
    Content::SetRows<TInitGConfig>(settings);
    const MapObjId reached = Id(Foe, 9), apart = Id(Foe, 10);
    for (const MapObjId& id : {reached, apart}) {
        EnterAttr city = Unit(id, {Meadow.x + 10, Meadow.z + 20}, City);
        city.objAttr.curHp = 0; // only then it has a sign, too, when the player's land doesn't reach it
        Enter({city});
        Find(id)->SetExposed(true);
    }
    // Only one of the two cities can be attacked from the player's land, so the loop below sees
    // both kinds of sign.
    Tell(ChangeViewRes::Data{.canBeAttackedList = {reached}});
    for (const MapObjId& id : {reached, apart}) {
        Choose(id);
        const auto url = Card().Panel->GetChild<ui::Loader>("ConnectionIcon")->GetUrl();
        // Compares pictures and not names: the card's icon must have the same address as the first
        // icon of a sign list over that city.
        EXPECT_TRUE(std::ranges::any_of(Find(id)->Owner().GetAllBelow<PanelSceneListIcon>(), [&](const auto& signs) {
            return signs->IconList->GetChild(0)->GetIcon() == url;
        })) << url;
    }
}

TEST_F(DetailTest, OutOfViewACityIsAsItWasLastSeen)
{
    const MapObjId city = Build(Foe, City, "Southbank");
    Choose(city);
    // The city leaves the view while it is still selected. The card must keep the last numbers and
    // not fall to empty or zero.
    Tell(MoveToLeave::Data{.leaveList = {city}});
    Settle();
    EXPECT_EQ(Text(Card().BuildHPText), "100/100");
    EXPECT_EQ(Card().BuildHPBar->GetValue(), 100);
}

TEST_F(DetailTest, ASpecialCityGivesGoodsAndIsHeldByAnAlliance)
{
    // The same offsets as in Build. The map row below is found through the terrain at this spot,
    // so a change in one place needs the same change in the other.
    const Vector2D place{Meadow.x + 10, Meadow.z + 20};
    Content::SetRows<TInitGConfig>(
        {{.battlefieldId = 1, .specialCity = 1, .produceGoodsShow = 1, .gangTotalLeaderPoint = 20}});
    // The city leads to its goods in two steps: the map row names rule 3, and rule 3 names the
    // goods "5|7", shown as "Rubber  +7", and the price of 15.
    Content::SetRows<TMapDataEditor>({{._mapId = "river",
                                       .terId = GameUtils::GetTerrainId(place),
                                       .cityType = 2,
                                       .cityRule = 3,
                                       ._cityIcon = "river",
                                       ._cityInfo = "An old harbour."}});
    Content::SetRows<TSpecialCityRules>({{.id = 3, ._iconId = "camp", ._produceGoods = "5|7", .gangLeaderPoint = 15}});
    // With 20 in the settings and 10 here, the 15 that this city needs are too many, which is why
    // the page below is "lacking".
    PlayerManager::MainPlayer()._curGangLeaderPoint = 10;
    Choose(Build(Friend, City, "Southbank"));
    EXPECT_EQ(Read(), "Lv.1  Southbank  Belongs to: Oduya  100/100  Rubber  +7  Leadership to hold it  15");
    EXPECT_EQ(Card().GSpecialCityInfoBtn->GetTooltip(), "An old harbour.");
    EXPECT_EQ(Card().Panel->GetController("Contro_LeadershipEnough")->GetSelectedPage(), "lacking");
    EXPECT_TRUE(IsShown(Card().GLeaderTipsBtn));
    Picture("card_special_city.png");
}

TEST_F(DetailTest, APlannedFacilityTellsWhoPlansIt)
{
    FacilityShadowBean plan{.roleId = Friend, ._roleName = "Ann", .gangId = 4, ._gangName = "Rivermen"};
    plan.shadowList = {Share(FacilityShadowItemBean{.type = Bunker, .dest = {Meadow.x, Meadow.z + 20}})};
    Content::SetRows<TInitGConfig>({{.battlefieldId = 1, .produceGoodsShow = 1}});
    // The ground is selected first so that the bar for goods is on. The plan must switch it off
    // again, which a test that began with the plan couldn't show.
    Selector::Instance()->TurnTo(PickInfo::Ground(Meadow));
    EXPECT_EQ(Page("showProducebar"), "on");
    Tell(MoveToEnter::Data{.facilityShadows = {Share(plan)}});
    // The tap lands on the place the plan was given above, 20 north of the meadow's middle.
    TapMap(Meadow + Vector3(0, 0, 20));
    EXPECT_EQ(Read(), "Bunker  Planned  Owner: Ann (Rivermen)");
    EXPECT_EQ(Page("showProducebar"), "off");
    Picture("card_plan.png");
}

TEST_F(DetailTest, TheDetailedAnswerTellsEffectsAndSupplies)
{
    // Three effects are given and two are shown, since Hidden gets no entry. Rested and Hidden
    // come with the detailed answer, Forest with the map object itself.
    constexpr int32_t Rested = 101, Forest = 201, Hidden = 2;
    EnterAttr hidden = Unit(Id(Me, 1), {Meadow.x, Meadow.z});
    hidden.lastUpdateTime = 2000;
    hidden.terrainBuffs = {Forest};
    Tell(NotifyChange::Data{.mapObj = hidden});
    LCMapObjInfoRes::Data info{.type = 1, .weaponId = 1003};
    info.buffList = {Share(PNBuff{.buffId = Hidden, .lifetime = 60}),
                     Share(PNBuff{.buffId = Rested, .lifetime = 7260})};
    info.armedForces = {Share(PArmedForcesInfo{.normalCostFood = 5, .normalCostBullet = 5, .foodTime = 1.04f})};
    Choose(Id(Me, 1), info);
    EXPECT_EQ(Texts(Card().BuildBuffList), (Lines{"2H1M", ""}));
    // Three texts are joined to be checked at once. Food has a cost and a time of 1.04, bullets
    // have a cost but no time left, and oil has no cost at all.
    EXPECT_EQ(Text(Card().TroopSupply) + Text(Card().TroopBullet) + Text(Card().TroopOil), "<1.0H0M--");
    EXPECT_EQ(Card().Panel->GetController("bulletState")->GetSelectedPage(), "none");
    Picture("card_troop.png");

    // The effects stay below the open list.
    server.Answer<ArmyListGroupListReq>(ArmyListGroupListRes::Data{.groups = {Share(ArmyGroup{.armynum = 1})}});
    const auto list = In<PanelSelectTroopList>(Screen().Troops);
    Click(list, "OnTroopClick");
    Click(list->DirectoryList->GetChild(0).As<ui::Container>()->GetChildOf<ui::Button>());
    // All nine entries point to one army. That is enough here, where only the height of the list
    // counts.
    Tell(ArmyListGroupArmyListRes::Data{.armies = std::vector(9, Share(GroupArmy{.weapType = 1003}))});
    Settle();
    Picture("card_troop_and_list.png");
    // Compares the top of the effects with the lower edge of the list, both on the stage, where y
    // grows downwards.
    EXPECT_GE(Card().BuildBuffList->ToStage({}).y, list->TroopsList->ToStage(list->TroopsList->GetSize()).y);
}

TEST_F(DetailTest, ManyObjectsAreGroupedByKind)
{
    EnterAttr veteran = Unit(Id(Me, 3), {Meadow.x, Meadow.z + 10});
    veteran.level = 4;
    Enter({veteran, Unit(Id(Me, 4), {Meadow.x, Meadow.z + 20}, 1001)});
    const auto choose = [this](std::vector<MapObjId> ids) {
        std::vector<PickInfo> picks;
        for (const MapObjId& id : ids)
            picks.push_back(PickInfo::Of(*Find(id)));
        Selector::Instance()->SetMultiSelections(picks);
        Settle();
    };
    // The same four objects are picked in two different orders and must give the same groups, so
    // the order of picking has no say.
    for (const auto& ids : {std::vector{Id(Foe), Id(Me, 4), Id(Me, 1), Id(Me, 3)},
                            std::vector{Id(Me, 3), Id(Me, 1), Id(Foe), Id(Me, 4)}}) {
        // Troops 1 and 3 are of one kind and owner and share a group. It shows the higher of their
        // levels, 4, and the number 2. The foe and the troop of kind 1001 stand alone.
        choose(ids);
        // Level and number.
        EXPECT_EQ(Texts(Card().MultipleChoseList), (Lines{"1  1", "4  2", "1  1"}));
    }
    Picture("card_groups.png");
    // When all are of one kind there is nothing to group, so each troop has an entry with just its
    // level.
    choose({Id(Me, 1), Id(Me, 2), Id(Me, 3)});
    EXPECT_EQ(Texts(Card().MultipleChoseList), (Lines{"1", "1", "4"}));
    // The entry of the veteran must follow a change on the map without a new selection. Its level
    // 4 tells that it is the last of the three, child 2.
    EnterAttr hurt = veteran;
    hurt.lastUpdateTime = 2000;
    hurt.objAttr.curHp = 10;
    Tell(NotifyChange::Data{.mapObj = hurt});
    Pass(0.5);
    const auto last = In<PanelMultipleChoiceItem>(Card().MultipleChoseList->GetChild(2).As<ui::Container>());
    EXPECT_EQ(last->GHPBar->GetValue(), 10);
    ClickItem(Card().MultipleChoseList, 2);
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 3));
}

TEST_F(DetailTest, ASwipeTakesOutTheTroopUnderTheFinger)
{
    Enter({Unit(Id(Me, 3), {Meadow.x, Meadow.z + 10}), Unit(Id(Me, 4), {Meadow.x, Meadow.z + 20})});
    const auto choose = [this](int32_t last) {
        std::vector<PickInfo> picks;
        for (int32_t unit = 1; unit <= last; unit++)
            picks.push_back(PickInfo::Of(*Find(Id(Me, unit))));
        Selector::Instance()->SetMultiSelections(picks);
        Settle();
    };
    // Four are chosen before three, so that the swipe meets a list which has already been filled
    // once with another number of rows.
    choose(4);
    choose(3);
    // Measured once, before the finger goes down. A list that is laid out again in the meantime
    // must not move the points of the touch.
    const Rect row = Card().MultipleChoseList->GetChild(0)->OnStage();
    const auto touch = [&](InputEvent::Kind kind, float x) {
        // The row's place is in units of the stage, while the input comes in pixels of the screen,
        // hence the scale.
        ui::Stage::Take({.kind = kind, .place = Vector2(row.x + x, row.y + row.height / 2) * ui::Stage::GetScale()});
    };
    touch(InputEvent::Kind::TouchBegin, 5);
    // The finger goes 40 units to the right within the first row, that of troop 1.
    touch(InputEvent::Kind::TouchMove, 45);
    // News of the player arrives in the middle of the swipe. If it gave the row under the finger
    // to something else, the swipe would be lost or take out another troop.
    PlayerManager::Instance()->OnSynMainPlayer.Raise(); // he has earned something
    Settle();
    touch(InputEvent::Kind::TouchEnd, 45);
    std::vector<int32_t> left;
    for (const PickInfo& pick : Selector::Instance()->Selections())
        left.push_back(pick._id.instance);
    EXPECT_EQ(left, (std::vector{2, 3}));
}

TEST_F(DetailTest, NewsOfThePlayerTakeNoTap)
{
    Selector::Instance()->SetMultiSelections({PickInfo::Of(*Find(Id(Me, 1))), PickInfo::Of(*Find(Id(Me, 2)))});
    Settle();
    const Rect card = Card().MultipleChoseList->GetChild(1)->OnStage();
    const auto touch = [&](InputEvent::Kind kind) {
        ui::Stage::Take({.kind = kind, .place = Vector2(card.x + 5, card.y + 5) * ui::Stage::GetScale()});
    };
    // The finger goes down on the second entry, the news comes, and the finger goes up at the same
    // place. It must still count as a tap, which leaves troop 2 as the only selection.
    touch(InputEvent::Kind::TouchBegin);
    PlayerManager::Instance()->OnSynMainPlayer.Raise();
    Settle();
    touch(InputEvent::Kind::TouchEnd);
    ASSERT_EQ(Selector::Instance()->Selections().size(), 1u);
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, Id(Me, 2));

    Choose(Id(Me, 1), {.type = 1, .weaponId = 1003});
    // After this time the news makes the card ask for the details again. The server no longer
    // answers, so the button has to work with what was told before.
    Pass(4);
    server.Ignore<CLMapObjInfoReq>();
    PlayerManager::Instance()->OnSynMainPlayer.Raise();
    Click(&Card(), "OnBtnInfoClick");
    EXPECT_TRUE(IsOpen<PanelTroopMain>()) << "while its details are asked for anew";
}

TEST_F(DetailTest, TheInfoButtonOpensWhatFits)
{
    // Chosen without details. The full answer is laid ready only afterwards, so the window must
    // get it from a request of its own.
    Choose(Id(Foe));
    LCMapObjInfoRes::Data info{.type = 1, ._name = "Raiders", .weaponId = 1003, .level = 3};
    info.armedForces = {Share(PArmedForcesInfo{.curUnits = 20, .maxUnits = 30, .hasStorageInfo = true})};
    server.Answer<CLMapObjInfoReq>(info);
    Click(&Card(), "OnBtnInfoClick");
    const auto troop = Opened<PanelTroopMain>();
    ASSERT_TRUE(troop);
    EXPECT_EQ(Texts(troop->BaseInfoList),
              (Lines{"What is known of it", "Strength  20/30", "Breaks through where others stop."}));
    // A set keeps equal tooltips once, so the check asks for six different signs and not merely
    // for six children.
    std::set<std::string> names; // of its signs
    for (int32_t i = 0; i < troop->PropItemList->CountChildren(); i++)
        names.insert(troop->PropItemList->GetChild(i).As<ui::Container>()->GetChild(0)->GetTooltip());
    EXPECT_EQ(names.size(), 6u);
    Picture("detail_enemy.png");
    Click(troop, "OnCloseClick");

    Choose(Id(Me, 1), info);
    Click(&Card(), "OnBtnInfoClick");
    Picture("detail_troop.png");
    Click(Opened<PanelTroopMain>(), "OnCloseClick");

    // Of an enemy's building only this much is known.
    LCMapObjInfoRes::Data walls{.type = 2, ._name = "Camp", .weaponId = Camp, .level = 2, .maxLevel = 5};
    walls.commonBuildingInfo = {Share(PCommonBuildingInfo{.curDurability = 80, .maxDurability = 100})};
    Choose(Build(Foe, Camp, "Camp"), walls);
    Click(&Card(), "OnBtnInfoClick");
    EXPECT_EQ(Texts(Opened<PanelTroopMain>()->BaseInfoList),
              (Lines{"What is known of it", "Hit points  80/100", "Level  2/5", "Trains troops close to the front."}));
    Click(Opened<PanelTroopMain>(), "OnCloseClick");

    // Infantry that fights in its winter skin, and looks like it or not.
    constexpr int32_t Infantry = 1001, Winter = 11;
    // The skin is worn both times, but only in the first round does the troop look like it. The
    // look decides which of the two windows opens, and the other must stay closed. It also goes
    // into the instance number, which keeps the two troops apart: 41 and 30.
    for (const int32_t look : {Winter, 0}) {
        EnterAttr dressed = Unit(Id(Me, 30 + look), {Meadow.x - 20, Meadow.z}, Infantry);
        dressed.skinId = Winter;
        dressed.showSkinId = look;
        Enter({dressed});
        info.weaponId = Infantry;
        Choose(dressed.id, info);
        Click(&Card(), "OnBtnInfoClick");
        Click(Opened<PanelTroopMain>()->BuffList->GetChild(0));
        EXPECT_EQ(IsOpen<PanelSingleSkinTips>(), look == Winter);
        EXPECT_EQ(IsOpen<PanelActorDetailSkinTips>(), look != Winter);
        Picture("detail_skin_" + std::to_string(look) + ".png");
        // The skin's window lies on top, so it is removed before the troop's window is closed.
        UIManager::Instance()->RemovePopupPanel();
        Click(Opened<PanelTroopMain>(), "OnCloseClick");
    }

    // The answer is replaced as a whole, so that nothing of the troop is left in it.
    info = {.type = 3, ._name = "Northbank", .weaponId = City, .level = 2, .maxLevel = 10};
    info.commonBuildingInfo = {
        Share(PCommonBuildingInfo{.curDurability = 80, .maxDurability = 100, .extDurability = 5})};
    // 3700 seconds are one hour, one minute and 40 seconds. The text stops at the minutes: 1H1M.
    info.centerBuildingInfo = {Share(PCenterBuildingInfo{.moneyProduct = 100, .remainProtectTime = 3700})};
    info.centerBuildingInfo[0]->storage = {Share(PStorageItem{GT_STEEL, 500, 1000})};
    info.attackMap[-1] = Share(AttackInfoBean{.aV_DEFENCE = 3});
    Choose(Build(Me, City, "Northbank"), info);
    Click(&Card(), "OnBtnInfoClick");
    const auto city = Opened<PanelMyCityMain>();
    ASSERT_TRUE(city);
    EXPECT_EQ(Texts(city->BaseInfoList)[0], "Hit points  80/100  +5");
    EXPECT_EQ(Text(city->ProtectText), "1H1M");
    Click(city, "OnBuyProtectClick");
    EXPECT_TRUE(IsOpen<PanelCityProtectMain>());
    UIManager::Instance()->RemovePopupPanel();
    Picture("detail_city.png");
    city->Panel->GetController("Contro_tab")->SetSelectedPage("stock");
    EXPECT_EQ(Texts(city->ResAndSupplyList), (Lines{"Resources", "Steel  500/1000"}));
    city->Panel->GetController("Contro_tab")->SetSelectedPage("special");
    EXPECT_EQ(Texts(city->SpecialInfoList), Lines{"Defence points against raiders  +3"});
    Click(city, "OnCloseClick");

    // Only the kind and the weapon change. The rest of the city's answer stays, and the window for
    // plain buildings has to pick out what concerns it.
    info.type = 2;
    info.weaponId = Camp;
    info.resBuildingInfo = {Share(PExtProduceBuildingInfo{.product = 40, .productExt = -10})};
    Choose(Build(Me, Camp, "Camp"), info);
    Picture("card_camp.png");
    Click(&Card(), "OnBtnInfoClick");
    const auto building = Opened<PanelBuildingMain>();
    ASSERT_TRUE(building);
    // The loss of 10 is told beside the 40 and not taken off to make 30.
    EXPECT_EQ(Texts(building->FunctionList), Lines{"Production  40/h  -10"});
    Picture("detail_building.png");
}

TEST_F(DetailTest, CommandsTellWhatABuildingIsAt)
{
    enum Command { Manufacture = 4, Repair = 54, Trade = 62 };
    std::vector<CommandType> rows;
    for (const int32_t id : {Manufacture, Repair, Trade})
        rows.push_back({.id = id, ._script = "CmdStop", ._icon = "cmd_stop", ._name = "GAMEUNITFUNC_STOP"});
    Choose(Build(Me, Camp, "Camp"), {.type = 2, .buildingCmdNumFirst = 3});
    // Laid ready before the setting is sent, as the repair button's sign depends on the setting
    // having been saved.
    server.Answer<LogicSaveSettingReq>(LogicSaveSettingRep::Data{});
    PanelBattleSettingManager::Instance()->SendSaveSetting({{EBattleSettingType::AutoRepair, 1}});
    Settle();
    const Ref<ui::List> list = PanelCommands::Instance()->ItemList;
    std::vector<Ref<PanelCommandsItem>> buttons;
    for (const CommandType& row : rows) {
        // The buttons are put into the list by hand, so the test doesn't depend on which commands
        // a camp would offer. They stand in the order of the rows: 0 is Manufacture, 1 Repair, 2
        // Trade.
        buttons.push_back(SkeinManager::GListAddItemFromPool<PanelCommandsItem>(list));
        buttons.back()->SetData(row, false, true);
    }
    // The number is told when the building is asked about again.
    Pass(4);
    Choose(Selector::Instance()->ActiveSelection()->_id, {.type = 2, .buildingCmdNumFirst = 3});
    EXPECT_EQ(Text(buttons[0]->TroopsNumber), "3");
    const auto page = [&](int button, const char* controller) {
        return buttons[button]->Panel->GetController(controller)->GetSelectedPage();
    };
    EXPECT_EQ(page(1, "autoRepairIcon_show"), "on");
    EXPECT_EQ(page(2, "newIcon_show"), "on");
    Picture("card_commands.png");
}

TEST_F(DetailTest, EngineersShowWhereTheyWillBuild)
{
    PickInfo engineers = PickInfo::Of(*Find(Id(Me, 1)));
    // Set on the pick by hand, as troop 1 is no engineer by itself. The selection takes the
    // troop's kind from here.
    engineers._armyType = 20;
    LogicFacilityBuildQueueRep::Data reply{.taskId = 1};
    FacilityBuildQueue queue;
    for (const int32_t type : {FacilityWorkType::Create, FacilityWorkType::Upgrade}) {
        // The works lie apart by their kind: 20 times the type to the east. For an upgrade, type
        // 5, this makes the 100 that is checked below.
        FacilityBuildQueueInfo work{.type = type, .pos = {Meadow.x + 20.0f * type, Meadow.z + 20}};
        work.pathPreviewInfo.pathList = {{Meadow.x, Meadow.z}, work.pos};
        queue.queueItem.push_back(Share(work));
    }
    reply.buildQueue[Id(Me, 1)] = Share(queue);
    server.Answer<LogicFacilityBuildQueueReq>(reply);
    Selector::Instance()->TurnTo(engineers);
    Settle();
    ASSERT_TRUE(Scene::Find("target_buildFacility"));
    EXPECT_EQ(Scene::Find("target_upgradeFacility")->Position(), Vector3(Meadow.x + 100, 0, Meadow.z + 20));
    ASSERT_TRUE(Scene::Find("PathArrows")->Find("Path"));
    Picture("engineers.png");
    // Another selection has to clear the marks. The holder of the arrows stays in the scene and
    // only the path below it goes.
    Selector::Instance()->TurnTo(PickInfo::Of(*Find(Id(Me, 2))));
    Settle();
    EXPECT_FALSE(Scene::Find("PathArrows")->Find("Path"));
    EXPECT_FALSE(Scene::Find("target_buildFacility"));
}

TEST_F(DetailTest, AShieldIsRaisedWithWhatThePlayerHasOrBuys)
{
    constexpr int32_t Truce = 2004;
    const MapObjId city = Build(Me, City, "Northbank");
    PlayerManager::MainPlayer()._cityinfos = {Share(CityInfo{.id = city, .type = City, ._name = "Northbank"})};
    // The two times have different units: 60 is in seconds and reads 1M0S, 2000 is in milliseconds
    // and reads 2S.
    ProtectSystemInfoRep::Data info{.id = city, .remainTime = 60, .cd = 2000};
    // No number is given, so the player has none of them. Use then means buying, which is asked
    // first and sent with isNeedBuy.
    info.itemList = {Share(ProtectItemInfo{.goodsId = Truce})};
    server.Answer<ProtectSystemInfoReq>(info);
    int closed = 0;
    auto window = Open<PanelCityProtectMain>(city, [&] { closed++; });
    EXPECT_EQ(Text(window->GTimeText), "1M0S");
    EXPECT_EQ(Text(window->CDText), "2S");
    Picture("shield.png");
    // Longer than the two seconds of waiting, after which their text must be gone.
    Pass(2.5);
    EXPECT_FALSE(IsShown(window->CDText));
    const auto use = [&] {
        Click(window->GItemList->GetChild(0)->Owner().Get<PanelCityProtectItem>(), "OnBuyAndUseClick");
    };
    use();
    Picture("shield_buy.png");
    Agree();
    EXPECT_TRUE(server.Last<ProtectSystemBuyReq>()->isNeedBuy);
    EXPECT_EQ(closed, 1);

    info.retCode = 1; // means nothing here
    info.cd = 0;
    // With two in stock the use goes out without a question and without buying. The callback is
    // null this time, which the window must bear when it closes.
    info.itemList[0]->num = 2;
    server.Answer<ProtectSystemInfoReq>(info);
    window = Open<PanelCityProtectMain>(city, nullptr);
    use();
    EXPECT_FALSE(server.Last<ProtectSystemBuyReq>()->isNeedBuy);
    EXPECT_FALSE(IsOpen<PanelCityProtectMain>());

    const auto harbour = Open<PanelHarborProtectMain>(city, std::string("Haven"), std::function<void()>());
    EXPECT_EQ(Text(harbour->GHarborNameText), "Haven");
    Picture("shield_harbour.png");
    Click(harbour->GItemList->GetChild(0)->Owner().Get<PanelCityProtectItem>(), "OnBuyAndUseClick");
    // One request for each of the three uses. The harbour's window sends the same kind of request
    // as the city's.
    EXPECT_EQ(server.Count<ProtectSystemBuyReq>(), 3);
}

TEST_F(DetailTest, TextsOfTablesShowWhatTheyEmphasize)
{
    // One letter between marks. Read as marks it is a single narrow sign, but written out it is
    // eight characters and wider than the 50 allowed below.
    const std::string text = "[b]![/b]";
    // The rows are copied and get only a new text, since the windows still need their other
    // values.
    auto weapons = Config<TCombatWeaponInfo>()._data;
    for (CombatWeaponInfo& each : weapons)
        each._description = text;
    Content::SetRows<TCombatWeaponInfo>(weapons);
    auto levels = Config<TBuildingCost>()._data;
    for (BuildingCost& each : levels)
        each._levelUpRequirement = text;
    Content::SetRows<TBuildingCost>(levels);
    Content::SetRows<TEffect>({{.id = 1, ._specialPropertyDesc = text}});
    Content::SetRows<TTechTreesInfo>({{.id = 1, ._content = text}});
    // The ids tie these rows to the troop's details further down: technology 1 at level 1, and
    // effect 1.
    Content::SetRows<TTechTreesLevel>({{.id = 1, .level = 1}});
    const auto expectMarks = [](const std::vector<Ref<ui::Text>>& shown) {
        for (const Ref<ui::Text>& each : shown) {
            // An empty text is narrow too and would pass the check of the width.
            EXPECT_NE(each->GetText(), "");
            EXPECT_LT(each->GetTextSize().x, 50) << each->GetName() << " writes the marks out";
        }
    };
    const MapObjId camp = Build(Me, Camp, "Camp");
    Choose(camp, {.type = 2, .weaponId = Camp, .level = 1});
    Click(&Card(), "OnBtnInfoClick");
    expectMarks({Opened<PanelBuildingMain>()->FunctionContentText});
    Click(Opened<PanelBuildingMain>(), "OnCloseClick");

    Choose(Id(Me, 1), {.type = 1, .weaponId = 1003, .techMap = {{1, 1}}, .facilitiesEffectlist = {1}});
    Click(&Card(), "OnBtnInfoClick");
    expectMarks({Opened<PanelTroopMain>()->MilitaryInfoText, Opened<PanelTroopMain>()->GroupInfoText});
    Click(Opened<PanelTroopMain>(), "OnCloseClick");

    server.Answer<CommonBuildLevelupInfoReq>(CommonBuildLevelUpInfoRes::Data{.id = camp, .level = 1});
    const auto upgrade = UIManager::Instance()->AddPopupPanel<PanelBuildingUpgradeMain>();
    upgrade->Init(PickInfo::Of(*Find(camp)));
    Settle();
    expectMarks({upgrade->DescTextList, upgrade->UpgradeConText});
}

TEST_F(DetailTest, AnUpgradeTellsWhatItTakes)
{
    const MapObjId city = Build(Me, City, "Northbank");
    // The money is just enough, 800 of 800. No steel is told at all, which counts as having none,
    // so the button stays off.
    CommonBuildLevelUpInfoRes::Data info{
        .id = city, .level = 1, .money = 800, .ress = {{GT_STEEL, 300}}, .currMoney = 800};
    server.Answer<CommonBuildLevelupInfoReq>(info);
    const auto open = [&] {
        const auto window = UIManager::Instance()->AddPopupPanel<PanelBuildingUpgradeMain>();
        window->Init(PickInfo::Of(*Find(city)));
        Settle();
        return window;
    };
    auto window = open();
    // Level 2 is the last one for this city, which the text marks with MAX.
    EXPECT_EQ(Text(window->NextLevelText), "2(MAX)");
    EXPECT_EQ(Texts(window->ConsumeList), (Lines{"800", "300"}));
    EXPECT_FALSE(window->UpgradeBtn->IsEnabled()) << "there is no steel";
    Picture("upgrade.png");
    UIManager::Instance()->RemovePopupPanel();

    // Exactly the 300 that are needed will do. The window is opened anew, since it asks for the
    // prices when it opens.
    info.currReses = {{GT_STEEL, 300}};
    server.Answer<CommonBuildLevelupInfoReq>(info);
    Click(open(), "OnUpgradeClick");
    // A city's upgrade goes out as a request of its own, with the building as the target and no
    // engineers named.
    EXPECT_EQ(server.Last<UpgradeBuildingReq>()->targetId, city);
}
