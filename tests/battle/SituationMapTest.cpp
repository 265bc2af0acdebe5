/*
 * Checks the map of the whole battlefield: its marks, tips, legend and colours, the picture
 * painted behind it, and the windows of the nuclear weapon. The usual path is to set table rows
 * and server answers, open the window, let it settle, and then tap or read it. Taps and colours go
 * through the real stage and a picture of the screen, so places are converted from territory to
 * stage to pixels by the helpers of the fixture. Rows and answers have to be in place before a
 * window opens.
 */
#include "client/battle/marks/PointMarks.h"
#include "client/battle/nuclear/PanelNuclearBuildMain.h"
#include "client/battle/nuclear/PanelNuclearCityAttack.h"
#include "client/battle/situation/PanelGangSituationMap.h"
#include "client/battle/situation/PanelNpcRefeshPoint.h"
#include "client/battle/situation/PanelSituationJumpTip.h"
#include "client/battle/situation/PanelSituationMain.h"
#include "client/battle/situation/PanelSituationMapMain.h"
#include "client/battle/situation/PanelSpecialNpcPoint.h"
#include "client/battle/situation/TerritoryPicture.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "config/tables/battlefield.h"
#include "config/tables/settings.h"
#include "config/tables/territory.h"
#include "config/tables/weapon.h"
#include "engine/device/Preferences.h"
#include "engine/draw/Texture.h"
#include "engine/files/Files.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/territory.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"
#include "toolkit/stage/Touch.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Graph.h"

class SituationMapTest : public InBattle {
protected:
    SituationMapTest()
    {
        // The four bits from bit 28 on tell the kind of a territory, and those with a 1 there are
        // taken as cities. The id 1 << 28 | 5 gives 1 and is kept; a plain 5 gives 0 and is passed
        // over.
        for (const auto& [territory, cut] : TerrainDatabase::MapSet()->_subarea.cuts)
            if (territory >> 28 == 1) cities.push_back(territory);
    }
    // By the holder of each city, one after the other.
    SituationDiagramRes::Data Held(std::vector<uint8_t> holders)
    {
        // The first holder goes to cities[0], the second to cities[1] and so on. More holders than
        // the map has cities make at() throw, which ends the test instead of writing to a wrong
        // territory.
        SituationDiagramRes::Data reply;
        for (size_t i = 0; i < holders.size(); i++)
            reply.cities[cities.at(i)] = holders[i];
        return reply;
    }
    static Ref<PanelSituationMap> MapOf(Ref<PanelSituationMapMain> frame)
    {
        return frame->MapLoader->Owner().Get<PanelSituationMap>();
    }
    static Vector2 PlaceOf(Ref<PanelSituationMap> map, int32_t territory)
    {
        // The share counts from the bottom of the map and the stage from the top, hence 1 - y. A
        // territory at a share of 0.25 lies three quarters of the way down the panel.
        const Vector2 share = PanelSituationMap::ShareOfTerritory(territory);
        return map->Panel->ToStage(Vector2(share.x, 1 - share.y) * map->Panel->GetSize());
    }
    void TapAt(Ref<PanelSituationMap> map, int32_t territory) { TapStage(PlaceOf(map, territory)); }
    // The colour that a player sees there, so many pixels beside the middle.
    Colour Draw(Ref<PanelSituationMap> map, int32_t territory, Vector2 beside = {})
    {
        // The picture has to be taken first, since the colour is read from the file that this
        // writes.
        Picture("land.png");
        const std::string file = *Files::Read(InBuild("pictures/land.png"));
        const auto drawn = Texture::FromPng({reinterpret_cast<const uint8_t*>(file.data()), file.size()});
        // The step beside the middle is added after scaling, so it counts in pixels of the screen
        // and not in units of the stage.
        const Vector2 place = PlaceOf(map, territory) * ui::Stage::GetScale() + beside;
        // Rows of the texture count from the bottom: in a picture 100 high, a place at y = 0 is
        // read from row 99.
        return drawn->GetPixel(int(place.x), drawn->GetHeight() - 1 - int(place.y));
    }
    void TapStage(Vector2 place)
    {
        ui::Touch::Forget(); // a player looks first
        // A beginning and an end at the same place make a tap. Places on the stage are scaled
        // first, because input comes in pixels.
        for (const auto kind : {InputEvent::Kind::TouchBegin, InputEvent::Kind::TouchEnd})
            ui::Stage::Take({.kind = kind, .place = place * ui::Stage::GetScale()});
        Settle();
    }

    // Filled by the constructor from the map that is loaded then. The tests name cities by their
    // position here and rely on at least two.
    std::vector<int32_t> cities;
};

TEST_F(SituationMapTest, ATapTellsWhoseATerritoryIs)
{
    Content::SetRows<TInitGConfig>({{.battlefieldId = 1}}); // no special cities
    server.Answer<SituationDiagramReq>(Held({0x21, 0x00}));
    server.Answer<DeclareWinInfoReq>(
        DeclareWinInfoRep::Data{.voteState = 1, .layoutMap = {{cities[0], 1}, {cities[1], 3}}});
    const auto frame = Open<PanelSituationMapMain>();
    ASSERT_TRUE(frame);
    const auto map = MapOf(frame);
    Pass(0.5);
    Picture("situation_map.png");
    EXPECT_EQ(map->Marks().Count(MapMarks::City), 1u); // an ordinary city has no mark
    EXPECT_EQ(map->Marks().Count(MapMarks::Vote), 1u);

    // Plays the server's answer to a tap, so a test decides when it comes and for which territory.
    const auto tell = [&](int32_t territory) {
        Tell(CityBelongInfoRes::Data{.terId = territory, ._cityName = "Weir", ._roleName = "Ann"});
        Settle();
    };
    TapAt(map, cities[0]);
    EXPECT_EQ(server.Last<CityBelongInfoReq>()->terId, cities[0]);
    tell(cities[1]); // of an earlier tap
    EXPECT_FALSE(IsShown(frame->JumpTip));
    tell(cities[0]);
    EXPECT_TRUE(IsShown(frame->JumpTip));
    Picture("situation_tip.png");
    EXPECT_NE(Text(frame->JumpTip).find("Ann"), std::string::npos);
    // The same answer comes twice, and the tip has to stay exactly where it was.
    const Vector2 place = frame->JumpTip->GetPlace();
    tell(cities[0]); // the map has been asked for anew
    EXPECT_EQ(frame->JumpTip->GetPlace(), place) << "the player is about to tap it";
    const auto tip = frame->JumpTip->Owner().Get<PanelSituationJumpTip>();
    // An id holds x in its low 14 bits and y in the bits above, so this is the territory at 3, 3.
    tip->SetData({.terId = 3 << 14 | 3}, "", 0, frame->MapLoader);
    Settle();
    EXPECT_EQ(Text(tip->Position), "X2 Y2") << "as everywhere, the place of what stands in its middle";
    TapAt(map, cities[0]);
    EXPECT_FALSE(IsShown(frame->JumpTip));
    // The second tap closes the tip without a question to the server, so the one request is still
    // that of the first tap.
    EXPECT_EQ(server.Count<CityBelongInfoReq>(), 1);
}

TEST_F(SituationMapTest, ATapOnASpecialEnemyTellsOfHimAlone)
{
    // This is a copy of the rows. One of them is changed and all are handed back, so the other
    // weapons keep theirs. Row 1003 must exist, as the result of the search is used unchecked.
    auto weapons = Config<TCombatWeaponInfo>()._data;
    CombatWeaponInfo& boss = *std::ranges::find(weapons, 1003, &CombatWeaponInfo::id);
    boss._npcMapIcon = "npcRefresh";
    boss._description = "Armoured train";
    Content::SetRows<TCombatWeaponInfo>(weapons);
    // The enemy is put on the middle of a city on purpose: a tap there could mean either of them.
    const Vector2 city = TerrainDatabase::MiddleOf(cities[0]);
    server.Answer<SpecialNpcShowReq>(SpecialNpcShowRes::Data{
        .npcs = {Share(NpcPosBean{.id = Id(Foe, 3), .dest = {city.x, city.y}, .weaponId = 1003})}});
    server.Answer<SituationDiagramReq>(Held({0x21}));
    Open<PanelSituationMain>();
    const auto frame = Open<PanelSituationMapMain>();
    Pass(0.5);
    const auto enemy = MapOf(frame)->Owner().GetBelow<PanelSpecialNpcPoint>();
    ASSERT_TRUE(enemy);
    TapStage(enemy->Panel->ToStage(enemy->Panel->GetSize() / 2.f));
    EXPECT_NE(Text(frame->JumpTip).find("Armoured train"), std::string::npos);
    EXPECT_EQ(server.Count<CityBelongInfoReq>(), 0) << "the city below him isn't meant";
}

TEST_F(SituationMapTest, TheColoursOfTheLandAreExplainedBelowIt)
{
    const auto frame = Open<PanelSituationMapMain>();
    // Without this the land is mixed with what lies behind it, and no pixel would equal a colour
    // of the legend.
    MapOf(frame)->TexMap->SetAlpha(1);
    std::vector<Colour> explained;
    for (const auto& sample : frame->Owner().GetAllBelow<ui::Graph>())
        explained.push_back(sample->GetColour());
    // The holder sits in the upper four bits of the byte, so holder 6 is sent as 0x60.
    for (const int holder : {0, 1, 2, 3, 4, 6}) {
        Tell(Held({static_cast<uint8_t>(holder << 4)}));
        Pass(0.5);
        // Exactly one sample must match: none would leave a colour unexplained, and two would make
        // the legend ambiguous.
        EXPECT_EQ(std::ranges::count(explained, Draw(MapOf(frame), cities[0])), 1) << "holder " << holder;
    }
}

// Those of the alliances count too, where a battlefield has no others.
TEST_F(SituationMapTest, SpecialCitiesHaveMarksWhereTheirRulesHold)
{
    Content::SetRows<TMapDataEditor>({{._mapId = "river", .terId = cities[0], .cityRule = 3}});
    Content::SetRows<TSpecialCityRules>({{.id = 3, ._thumbnailIcon = "city_port", ._thumbnailDes = "A port"}});
    // One battlefield and what is expected there. The city and its rule are the same in each case;
    // the two settings decide whether the mark and the description appear.
    struct Case {
        int32_t special, ofGangs;
        size_t marks;
        std::string description;
    };
    server.Answer<SituationDiagramReq>(Held({0x00}));
    const Case cases[] = {{0, 0, 0, ""}, {0, 1, 1, "A port"}, {1, 0, 1, "A port"}};
    for (const auto& [special, ofGangs, marks, description] : cases) {
        Content::SetRows<TInitGConfig>({{.battlefieldId = 1, .specialCity = special, .specialGangCity = ofGangs}});
        const auto frame = Open<PanelSituationMapMain>();
        EXPECT_EQ(MapOf(frame)->Marks().Count(MapMarks::SpecialCity), marks);
        TapAt(MapOf(frame), cities[0]);
        // The answer carries nothing but the territory, so the description can come only from the
        // rule of the city.
        Tell(CityBelongInfoRes::Data{.terId = cities[0]});
        Settle();
        EXPECT_EQ(frame->JumpTip->Owner().Get<PanelSituationJumpTip>()->GDescText->GetText(), description);
        // The window is closed so that the next case opens one under its own settings.
        UIManager::Instance()->RemovePopupPanel(&frame->Owner());
        Settle();
    }
}

TEST_F(SituationMapTest, ThePlayerChoosesWhatTheMapShows)
{
    const auto frame = Open<PanelSituationMapMain>();
    Click(frame, "OnShowLegendClick");
    Settle();
    Picture("situation_legend.png");
    // A layer is found by its position in the legend. Position 3 is the one that shows and hides
    // the enemies on the map, so a change in the order of the list breaks this test.
    const auto isShown = [&](int layer) { return frame->LegendList->GetChild(layer).As<ui::Button>()->IsSelected(); };
    EXPECT_TRUE(isShown(3));
    EXPECT_TRUE(IsShown(MapOf(frame)->Npcs));
    ClickItem(frame->LegendList, 3);
    EXPECT_FALSE(IsShown(MapOf(frame)->Npcs));
    UIManager::Instance()->RemovePopupPanel();
    Settle();
    // The reference turns empty once its window is gone, which proves that the next line opens a
    // new one. The choice has to outlive the window.
    EXPECT_FALSE(frame);
    EXPECT_FALSE(IsShown(MapOf(Open<PanelSituationMapMain>())->Npcs));
}

// One that the player has looked at for a second rests.
TEST_F(SituationMapTest, ANewPointOfReturnBeats)
{
    // Of the three points that the server sends, 3 is shown, 4 is switched off by its row and 5
    // has no row, so one is expected on the map.
    Content::SetRows<TNpcRefresh>({{.id = 3, .battlefieldId = 1, .displayOnMap = 1, .atkpathshow = 1},
                                   {.id = 4, .battlefieldId = 1, .displayOnMap = 0}});
    SituationDiagramRes::Data reply;
    for (const int32_t id : {3, 4, 5})
        reply.npcRefreshList.push_back(
            Share(NpcRefreshBean{.id = id, ._bornPos = "900|900", ._attackPos = "300|400", .refreshTime = 5}));
    server.Answer<SituationDiagramReq>(reply);
    // Opens the map, measures the point eight times over two seconds and returns the greatest
    // scale. It starts from 1, so a point that rests gives exactly 1.
    const auto sizes = [this] {
        const auto frame = Open<PanelSituationMapMain>();
        Pass(2);
        const auto points = frame->Owner().GetAllBelow<PanelNpcRefeshPoint>();
        EXPECT_EQ(points.size(), 1u);
        float scale = 1;
        for (int i = 0; i < 8; i++) {
            Pass(0.25);
            scale = std::max(scale, points[0]->Panel->GetScale().x);
        }
        Pass(0.5);
        Picture("situation_return.png");
        UIManager::Instance()->RemovePopupPanel(&frame->Owner());
        Settle();
        return scale;
    };
    // The order matters: the first opening counts as having looked, and so the second finds the
    // point at rest.
    EXPECT_GT(sizes(), 1.2f);
    EXPECT_EQ(sizes(), 1);
}

TEST_F(SituationMapTest, LandHasTheColourOfItsAlliance)
{
    // The server sends the weaker alliance first, while the list puts the higher score on top. A
    // score of 30 beside 20000 is about 0.15 per cent and is shown as 1%, not as 0%.
    const auto gang = [&](int64_t id, int32_t score, int32_t territory) {
        return Share(GangSituationMapBean{
            .gangId = id, ._gangName = "Alliance " + std::to_string(id), .score = score, .terIdList = {territory}});
    };
    PlayerManager::MainPlayer()._ganId = 5;
    server.Answer<GangSituationMapReq>(
        GangSituationMapRes::Data{.gangSituationMapList = {gang(4, 30, cities[0]), gang(5, 20000, cities[1])}});
    const auto panel = Open<PanelGangSituationMap>();
    Pass(0.3);
    Picture("situation_alliances.png");
    EXPECT_EQ(Texts(panel->GRankList), (Lines{"1  Alliance 5  20000  100%", "2  Alliance 4  30  1%"}));
}

// However much there is to paint, a frame does its part, and nothing is lost between two.
TEST_F(SituationMapTest, APictureIsPaintedInParts)
{
    MapDataSet large;
    constexpr int32_t Side = TerritoryPicture::MAP_SIZE;
    auto& land = large._subarea.cuts[7].terList;
    // Fills the lower half of the picture row by row. With a side of 1024, i = 1029 would be x =
    // 5, y = 1. Row 0 also gets bit 28, and the pixels checked below show that such pieces stay
    // unpainted.
    for (int32_t i = 0; i < Side * Side / 2; i++)
        land.push_back(i % Side | i / Side << 14 | (i / Side == 0 ? 1 << 28 : 0));
    large._subarea.cuts[8].terList = {5 | 600 << 14, 0x3FFF | 0x3FFF << 14}; // the second lies outside
    // The map is changed before the picture is made, so that the picture finds these cuts.
    TerrainDatabase::ChangeMap(std::make_shared<const MapDataSet>(large));
    TerritoryPicture picture(Colour{0, 0, 0, 0});
    constexpr Colour Red{1, 0, 0, 1}, Blue{0, 0, 1, 1};
    picture.SetColour(7, Red);
    picture.SetColour(8, Blue);
    int frames = 0;
    // Paint returns true once nothing is left to do. The limit of 100 keeps a picture that never
    // gets done from hanging the test.
    while (!picture.Paint() && frames < 100)
        frames++;
    EXPECT_GE(frames, 3);
    EXPECT_LT(frames, 100);
    const Texture& texture = *picture.GetTexture();
    EXPECT_EQ(texture.GetPixel(5, 0), (Colour{0, 0, 0, 0})); // the border
    EXPECT_EQ(texture.GetPixel(5, 1), Red);
    // The last piece of the large territory: i = Side * Side / 2 - 1 gives this x and y. It shows
    // that the end isn't lost when the work is split.
    EXPECT_EQ(texture.GetPixel(Side - 1, Side / 2 - 1), Red);
    EXPECT_EQ(texture.GetPixel(5, 600), Blue);
    // Even the same colour gives the finished picture new work, which one call doesn't complete.
    picture.SetColour(8, Blue);
    EXPECT_FALSE(picture.Paint());
}

// --- The nuclear city

TEST_F(SituationMapTest, ANuclearWeaponIsBuiltByManyAndAimedByOne)
{
    // Each pair is the number of a resource and the amount needed of it. The factor divides
    // resource 1, so 500000 weighs as much as 500 of the others.
    Content::SetRows<TClientConfig>({{._enumName = "eNuclearBombResources", ._value = "1|500000,2|400,3|400"},
                                     {._enumName = "eMoneyFactor", ._value = "1000"}});
    const auto donor = [](const char* name, const char* gang, int64_t amount) {
        return Share(DonateRankingBean{._roleName = name, ._gangName = gang, .donatePercent = amount});
    };
    server.Answer<LogicNuclearInfoReq>(LogicNuclearInfoRes::Data{
        .rankingBeanList = {donor("Marshal Oduya", "Iron Circle", 120), donor("Lind", "Red Wolves", 300)},
        .resourceProcessList = {{1, 320000}, {2, 400}, {3, 150}}});
    server.Answer<LogicNuclearOpenChooseReq>(
        LogicNuclearOpenChooseRes::Data{.resourceProcessList = {{1, 500000}, {2, 400}, {3, 400}}, .chiefId = Me});
    server.Answer<LogicNuclearChooseAreaReq>(LogicNuclearChooseAreaRes::Data{.areaId = 1});
    const auto built = Open<PanelNuclearBuildMain>();
    Picture("nuclear_build.png");
    // Money weighs a thousandth.
    EXPECT_EQ(built->GNuclearSlider->GetValue(), 320 + 400 + 150);
    EXPECT_EQ(built->GNuclearSlider->GetMax(), 500 + 400 + 400);
    EXPECT_EQ(Texts(built->GResourceItemList)[2], "Steel  150 / 400");
    // The total is 500 + 400 + 400 = 1300, and 120 of it is 9.23%. Lind gave 300 and stands first,
    // although the server named her second.
    EXPECT_EQ(Texts(built->GRankingItemList)[1], "2  Marshal Oduya  Iron Circle  9.23%");
    Click(built, "OnCloseClick");
    Settle();

    const auto strike = Open<PanelNuclearCityAttack>();
    Picture("nuclear_attack.png");
    // Reads the button's state anew on each call: 1 means that the strike can be ordered.
    const auto mayStrike = [&] { return strike->Panel->GetController("StrikeBTN_State")->GetSelectedIndex() == 1; };
    EXPECT_FALSE(mayStrike());
    // Choosing an area on the map is what frees the button; a complete weapon and the right chief
    // aren't enough.
    Click(strike->GMapLoaer);
    EXPECT_TRUE(mayStrike());
    Click(strike, "OnAttackClick");
    Settle();
    EXPECT_EQ(Text(Opened<PanelConsumeDialog>()->CancelBtn), "No");
    Agree();
    Settle();
    // Areas count from 1, so 0 would mean that no choice was sent.
    EXPECT_GE(server.Last<LogicNuclearChooseAreaReq>()->areaId, 1);
    EXPECT_FALSE(IsOpen<PanelNuclearCityAttack>());
}

TEST_F(SituationMapTest, OnlyTheChiefOfACompleteWeaponChoosesItsAim)
{
    using Reply = LogicNuclearOpenChooseRes::Data;
    const Map<int32_t, int64_t> complete{{1, 500000}, {2, 400}, {3, 400}};
    // Each case fails one condition: the first lacks resources 1 and 3, the second has another
    // chief, and in the third an area has already been chosen. The text has to name the reason
    // that applies.
    const struct {
        Reply reply;
        const char* text;
    } cases[] = {
        {Reply{.resourceProcessList = {{2, 400}}, .chiefId = Me}, "BATTLE_NUCLEARCITY_ATTACK_DESC1"},
        {Reply{.resourceProcessList = complete, .chiefId = Foe}, "BATTLE_NUCLEARCITY_ATTACK_DESC3"},
        {Reply{.resourceProcessList = complete, .chiefId = Me, .areaIndex = 2}, "BATTLE_NUCLEARCITY_ATTACK_DESC4"}};
    for (const auto& each : cases) {
        server.Answer<LogicNuclearOpenChooseReq>(each.reply);
        const auto panel = Open<PanelNuclearCityAttack>();
        // The tap would choose an area in a window that allows it. Here the button has to stay
        // locked in spite of it.
        Click(panel->GMapLoaer);
        EXPECT_EQ(panel->GDescLabel->GetText(), Localization::Get(each.text));
        EXPECT_EQ(panel->Panel->GetController("StrikeBTN_State")->GetSelectedIndex(), 0) << each.text;
        Click(panel, "OnCloseClick");
        Settle();
    }
}
