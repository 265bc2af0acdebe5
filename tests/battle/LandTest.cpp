/*
 * Checks what the map draws and answers about land: borders, scenery, building sites, footing,
 * protection times and who may pass. The fixture puts the ground and the frontier loader into the
 * scene; tests then tell messages or set config rows, let time pass, and read child objects, texts
 * or the results of queries. Rows are set before the units that use them enter, and borders are
 * counted only after some time has passed.
 */
#include "client/battle/commands/Footing.h"
#include "client/battle/map/DecorationLoader.h"
#include "client/battle/map/FrameUpdateManager.h"
#include "client/battle/map/FrontierLoader.h"
#include "client/battle/map/Ground.h"
#include "client/battle/map/PlacementGrid.h"
#include "client/battle/map/Scatter.h"
#include "client/battle/map/TerrainLoader.h"
#include "client/battle/view/CityProtectTime.h"
#include "config/tables/building.h"
#include "config/tables/terrain.h"
#include "config/tables/weapon.h"
#include "engine/Clock.h"
#include "engine/Scene.h"
#include "engine/model/TextMesh.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/OnMap.h"

// What lies on the map and shows whose it is.
class LandTest : public OnMap {
protected:
    LandTest()
    {
        FrameUpdateManager::Instance() = {}; // others had work
        Object::Make("ground")->Add<Ground>();
        Object::Make("frontiers")->Add<FrontierLoader>();
        Settle();
    }

    static int32_t Territory(float x, float z) { return GameUtils::GetTerrainId({x, z}); }
    // Tells the whole list of owners at once, so a territory left out of it has no owner any more:
    // Give({}) takes down the player's borders. Each owner also gets a gang and a camp entry. The
    // pass at the end gives the borders time to follow.
    void Give(Map<int32_t, int64_t> owners)
    {
        SynTerritoryInfo::Data all{.ters = owners};
        for (const auto& [territory, owner] : owners) {
            all.gangs[owner] = -1;
            all.camps[owner] = 0;
        }
        Tell(all);
        Pass(0.3);
    }
    // How many borders of each look there are.
    static int Count(const std::string& look)
    {
        const auto all = Scene::Find("frontiers");
        int count = 0;
        // Looks at direct children only; a matching name adds 1, as the bool converts to int.
        for (size_t i = 0; i < all->ChildCount(); i++)
            count += all->Child(i)->Name() == look;
        return count;
    }
};

TEST_F(LandTest, BordersShowWhatThePlayerWantsToSee)
{
    Give({{Territory(Meadow.x, Meadow.z), Me}});
    EXPECT_GT(Count("my"), 0);
    EXPECT_EQ(Count("in"), 0);
    FrontierLoader::ShowKeyPoint.Set(true);
    Pass(0.3);
    EXPECT_GT(Count("my"), 0);
    EXPECT_GT(Count("in"), 0);
    // The two switches work apart: key points added "in" beside "my", and turning the nation off
    // removes "my" alone.
    FrontierLoader::ShowNation.Set(false);
    Pass(0.3);
    EXPECT_EQ(Count("my"), 0);
    EXPECT_GT(Count("in"), 0);
}

TEST_F(LandTest, LandThatNobodyOwnsHasNoBorder)
{
    TerritoryChanged::Data change{.id = Territory(Meadow.x, Meadow.z), .newOwnerId = Me};
    Tell(change);
    Pass(0.3);
    EXPECT_EQ(Count("my"), 0) << "not before all is told";
    // Even an empty list counts as all being told; after it the very same change brings up a
    // border.
    Give({});
    Tell(change);
    Pass(0.3);
    EXPECT_GT(Count("my"), 0);
    FrontierLoader::ShowKeyPoint.Set(true);
    // The full list overrides the single change, so "my" goes, while "in" needs no owner and
    // stays. The pass inside Give also serves the switch set just before.
    Give({});
    EXPECT_EQ(Count("my"), 0);
    EXPECT_GT(Count("in"), 0);
}

TEST_F(LandTest, TreesCanBeSwitchedOff)
{
    const auto areShown = [](bool expected) {
        const auto all = Scene::GetAll<Scatter>(true);
        // all_of holds for an empty list, so without the first check the test would pass with no
        // scatter loaded at all.
        return !all.empty() && std::ranges::all_of(all, [=](auto& each) { return each->enabled == expected; });
    };
    const auto load = [] {
        // Runs one frame before asking, because a loader that has not yet noticed the new camera
        // place could still call itself idle.
        do
            Loop::Frame();
        while (!TerrainLoader::IsIdle());
    };
    Object::Make("terrain")->Add<TerrainLoader>();
    load();
    EXPECT_TRUE(areShown(true));
    TerrainLoader::ShowMiscellaneous.Set(false);
    EXPECT_TRUE(areShown(false));
    Camera().LookAtLogicPosImmediate({500, 0, 500});
    load();
    EXPECT_TRUE(areShown(false)) << "new ones";
}

TEST_F(LandTest, DecorationsStandWhereTheCameraIs)
{
    Content::SetRows<TTerrainDecoration>({{.id = 1, ._decName = "dec_hamlet"}, {.id = 2, ._decName = "dec_windmill"}});
    // The changes go into a copy of the map, which ChangeMap then puts in place of the current
    // one.
    auto map = std::make_shared<MapDataSet>(*TerrainDatabase::MapSet());
    map->_decorations.decorations = {{.id = 1, .scale = 2, .pos = {1100, 1700}, .angle = {1, 0}},
                                     {.id = 1, .scale = 1, .pos = {60, 60}}};
    map->_decorations.activeDecos = {{.scale = {3, 3, 3}, .pos = {900, 1700}, .modelId = 2}};
    TerrainDatabase::ChangeMap(map);
    const auto decorations = Object::Make("decorations");
    decorations->Add<DecorationLoader>();
    Pass(0.1);
    // Three decorations are listed but two are made, as the hamlet at 60, 60 is too far from the
    // camera. The checks below count on the active one, with scale 3, being child 0.
    ASSERT_EQ(decorations->ChildCount(), 2);
    EXPECT_EQ(decorations->Child(0)->Scale().x, 3);
    const auto hamlet = decorations->Child(1);
    EXPECT_EQ(Vector2(hamlet->Position().x, hamlet->Position().z), Vector2(1100, 1700));
    // The angle {1, 0} is a direction on the ground, not degrees, so forward comes out with x = 1.
    EXPECT_NEAR(hamlet->Forward().x, 1, 0.001);
    EXPECT_EQ(hamlet->Scale().x, 2);
    // Far away it takes the place of the other one.
    Camera().LookAtLogicPosImmediate({60, 0, 60});
    Pass(0.1);
    EXPECT_EQ(decorations->ChildCount(), 2);
    // The pointer taken before the move now reads 60: the same object was placed anew, which is
    // why the count stays at 2.
    EXPECT_EQ(hamlet->Position().x, 60);
}

TEST_F(LandTest, AFacilityFindsItsPlace)
{
    constexpr int32_t Facility = 5001, Pier = 5002, Tank = 1003;
    CombatWeaponInfo turret{.id = Facility, .armyType = 502}, tank{.id = Tank, .armyType = 3};
    tank._artPrefix = "tank";
    tank._navigateLabel = "7;9";
    Content::SetRows<TCombatWeaponInfo>({turret, tank});
    Content::SetRows<TFacilitiesBuildCondition>(
        {{.buildingId = Facility, ._mapTerrainNeed = "1", ._domainNeed = "4", ._facilityRect = "3;1"},
         {.buildingId = Pier, ._mapTerrainNeed = "12", ._facilityRect = "1;1"}});
    Content::SetRows<TBuildingCost>(
        {{.battlefieldId = 1, .buildingId = Facility, .level = 1, .modellevel = 1, .block = 9}});
    Give({{Territory(Meadow.x, Meadow.z), Me}});
    EnterAttr site = Unit(Id(Foe, 1), {1204, 1700}, Facility); // out of sight
    // curState holds one bit for each state, so the state's number is used as a shift.
    site.objAttr.curState.value = 1 << MapObjState::Buiding;
    EnterAttr other = site;
    other.id = Id(Foe, 3);
    other.curpos = {2100, 1700};
    Enter({site, other, Unit(Id(Me, 2), {1204, 1780}, Tank)});

    PlacementGrid grid;
    grid.SetFacility(Facility);
    grid.Fill(-2, 10);
    // Along x, a middle 16 away from the turret at 1204 is refused and one 24 away is free; along
    // z, 8 away from the tank is enough. The Relation case relies on the player having been given
    // the meadow's territory alone.
    const struct {
        Vector2D middle;
        PlacementGrid::Reason reason;
    } cases[] = {
        {{1100, 1700}, PlacementGrid::Free},     {{-20, 1700}, PlacementGrid::Bound},
        {{1204, 1700}, PlacementGrid::Build},    {{1220, 1700}, PlacementGrid::Build}, // their ends meet
        {{1228, 1700}, PlacementGrid::Free},     {{1204, 1780}, PlacementGrid::Army},
        {{1204, 1788}, PlacementGrid::Free},     {{1440, 1504}, PlacementGrid::Terrain}, // a wood
        {{1100, 2300}, PlacementGrid::Relation}, {{2100, 1700}, PlacementGrid::Build},   // far from what is drawn
    };
    for (const auto& [middle, reason] : cases)
        EXPECT_EQ(grid.WhyNot(middle), reason) << middle.x << ' ' << middle.y;

    // Changing the facility is enough for WhyNot to use the pier's own terrain need and rect; no
    // second Fill is made.
    grid.SetFacility(Pier);
    EXPECT_EQ(grid.WhyNot({1760, 1440}), PlacementGrid::Free) << "a shoal";
}

TEST_F(LandTest, ABridgeCarriesTanksAndStopsShipsThatAreTooHigh)
{
    constexpr int32_t Bridge = 3005, Tank = 1003, Ship = 1201, Boat = 1202;
    CombatWeaponInfo bridge{.id = Bridge, .armyType = 503}, tank{.id = Tank, .armyType = 3};
    CombatWeaponInfo ship{.id = Ship, .armyType = 202}, boat{.id = Boat, .armyType = 202};
    // Apart from their ids, ship and boat differ only in this label, so it decides which of them
    // the bridge stops.
    ship._navigateLabel = "7;9";
    Content::SetRows<TCombatWeaponInfo>({bridge, tank, ship, boat});
    Content::SetRows<TFacilitiesBuildCondition>({{.buildingId = Bridge, ._facilityRect = "3;3"}});
    Content::SetRows<TBuildingCost>({{.battlefieldId = 1, .buildingId = Bridge, .level = 1, .block = 9}});
    const Vector2D river{1500, 1400}, beside{river.x, river.y + 30};
    Enter({Unit(Id(Foe, 1), river, Bridge), Unit(Id(Foe, 2), beside, Tank), Unit(Id(Foe, 3), beside, Ship),
           Unit(Id(Foe, 4), beside, Boat)}); // out of sight
    // EachGroundLetsOthersPass shows that this spot of river refuses armyType 3, so a tank that
    // can step here owes it to the bridge. The y of a Vector2D becomes z.
    const Vector3 below(river.x, 0, river.y);
    for (const auto& [unit, passes] : {std::pair(2, true), {3, false}, {4, true}})
        EXPECT_EQ(Footing(*Find(Id(Foe, unit))).CanStep(below, below, 10), passes) << unit;
}

TEST_F(LandTest, ProtectionCountsDown)
{
    const auto dome = Object::Make("dome");
    const auto text = dome->Add<TextMesh>();
    const auto time = dome->Add<CityProtectTime>();
    // At most the two largest units are shown: 88200 seconds are a day and half an hour, hence
    // 1D0H. Seconds are rounded, not cut: 90 - 31.4 leaves 58.6 and shows 59S, and 88200 - 3600.01
    // shows 23H30M. With 3 - 2.5 no whole second is left and the text is empty.
    const struct {
        int64_t left;
        double passes;
        const char* text;
    } cases[] = {{86400 + 1800, 0, "1D0H"},
                 {86400 + 1800, 3600.01, "23H30M"},
                 {7200, 60.01, "1H59M"},
                 {90, 0, "1M30S"},
                 {90, 31.4, "59S"},
                 {3, 1.4, "2S"},
                 {3, 2.5, ""},
                 {0, 0, ""}};
    for (const auto& each : cases) {
        // Gives each case a later time of telling. The same dome serves them all and ignores a
        // second reset with a time it already knows, as the reset to 5 shows.
        Clock::Pass(0.001);
        const double told = Clock::Now();
        time->ResetTime(each.left, told);
        time->ResetTime(5, told); // the same message
        Clock::Pass(each.passes);
        Loop::Frame();
        EXPECT_EQ(text->text, each.text) << each.left << " after " << each.passes;
    }
}

TEST_F(LandTest, EachGroundLetsOthersPass)
{
    struct Case {
        const char* name;
        Vector2D place;
        bool isSea;
        bool tank, ship, plane;
    };
    // The first coordinate past the map's edge, since valid ones run from 0 to just below it.
    const float side = static_cast<float>(TerrainDatabase::Side()) * TerrainDatabase::BlockSide;
    // The bridge lets ships through although it is not sea, and outside the map not even planes
    // pass. The place at -1 matters because a plain conversion of -1 / 64.0 to int gives 0, a
    // block on the map. The halves pick the middle of a block: 27.5 * 64 = 1760.
    const Case cases[] = {
        {"meadow", {Meadow.x, Meadow.z}, false, true, false, true},
        {"river", {1500, 1400}, true, false, true, true},
        {"bridge", {27.5f * 64, 22.5f * 64}, false, true, true, true},
        {"mountain", {10, 10}, false, false, false, true},
        {"outside", {side, 100}, false, false, false, false},
        {"outside", {-1, 100}, false, false, false, false},
    };
    for (const auto& [name, place, isSea, tank, ship, plane] : cases) {
        SCOPED_TRACE(name);
        EXPECT_EQ(TerrainDatabase::IsSea({place.x, 0, place.y}), isSea);
        EXPECT_EQ(GameUtils::CanPass(place, 3), tank);
        EXPECT_EQ(GameUtils::CanPass(place, 202), ship);
        EXPECT_EQ(GameUtils::CanPass(place, 101), plane);
    }
}
