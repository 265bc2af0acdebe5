/*
 * Checks missions from their wording to their rewards: target texts, the stored list of seen
 * missions, the window that lists and claims them, the offer of a reached goal, camera trips, and
 * the guide that leads to a place. Server messages feed the mission state, which the flag, the
 * window and the offer then show, and claims go back as requests. A scripted answer must be set
 * before the click that asks for it. The waits give offers and trips time to appear.
 */
#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/guide/BattleGuide.h"
#include "client/battle/missions/BattleMissionManager.h"
#include "client/battle/missions/CachedMissionData.h"
#include "client/battle/missions/PanelBattleMissions.h"
#include "client/battle/missions/PanelMissionFlag.h"
#include "client/battle/missions/PanelMissionsLayer.h"
#include "client/battle/missions/PanelMissions_Mission.h"
#include "client/battle/trips/CameraTripManage.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/guide/GuideManager.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/scenes/Game.h"
#include "client/ui/goods/PanelTaskComplete.h"
#include "config/tables/battlefield.h"
#include "config/tables/mission.h"
#include "engine/files/Files.h"
#include "protocol/messages/ls/facilities_nuclear.h"
#include "protocol/messages/ls/mission.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"

// --- What missions ask for, in words and numbers

TEST_F(ClientTest, MissionsSayWhatTheyAskForAndHowFarItIs)
{
    using T = MissionTargetType;
    // Targets point into this list by mission id 9 and an index from 0, so index 1 is the mill and
    // index 2 lies beyond the end.
    ParamListBean places{.paramBeans = {Share(ParamBean{}), Share(ParamBean{._name = "the mill"})}};
    ExtMissionTarget::_paramMap[9] = Share(places);
    // A target holds its type, two parameters, the progress, the mission's id and the index of its
    // place. The type decides which parameter is the amount: KillArmy counts to the first, 2/5,
    // and KillWeaponId to the second, 2/10. BuildingLevelUp names its second as the level and
    // counts to 1. ProtectDistrict shows the time left, 30 - 10 = 20 minutes, and dashes once 31
    // has passed 30.
    const struct {
        ExtMissionTarget target;
        std::string text;
    } cases[] = {
        {{T::KillArmy, 5, 0, 2}, "Destroy enemy troops 2/5"},
        {{T::KillWeaponId, 1003, 10, 2}, "Destroy: Tank 2/10"},
        {{T::BuildingLevelUp, 2001, 3, 1}, "Improve a building: Camp to level 3 1/1"},
        {{T::RecruitOfficerByServiceType, 2, 4, 0}, "Recruit officers of the navy 0/4"},
        {{T::ProtectDistrict, 0, 30, 10, 9, 1}, "Protect the mill: 20M0S"},
        {{T::ProtectDistrict, 0, 30, 31, 9, 1}, "Protect the mill: --"},
        {{T::OccupySpecified, 0, 1, 0, 9, 2}, "Take ?? 0/1"}, // its place was not told
        {{T::MoveTo, 3, 0, 0}, " 0/3"},
    };
    for (const auto& each : cases)
        EXPECT_EQ(each.target.GetTargetText(), each.text);
    Expect("Cannot find Goods id = 77! missionId = 9");
    EXPECT_EQ((ExtMissionTarget{T::Collect, 77, 1, 0, 9}).GetTargetText(), "Collect ?? 0/1");
    EXPECT_EQ(ExtMissionTarget::GetTargetNum(T::KillArmy, 5, 10, 7), 7); // the server's own count
    // The map is static and would keep mission 9 for later tests.
    ExtMissionTarget::_paramMap.clear();
}

// --- What the player has seen

static void WriteSeen(const std::string& bytes)
{
    Files::Write(Files::DataFolder() / "old_mission_list", bytes);
}

TEST_F(ClientTest, SeenMissionsBelongToARoleAndSurviveADamagedFile)
{
    // The cache goes by the role and battle in the session, so changing these is enough to switch
    // it.
    const auto play = [](int64_t role, int32_t battle) {
        Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.roleId = role, .id = battle});
    };
    const auto file = [] { return *Files::Read(Files::DataFolder() / "old_mission_list"); };
    using namespace std::string_literals;
    // Role 21 with battle 7 and missions 101 and 102; then a count that the file doesn't hold.
    const std::string whole = "\0\0\0\0\0\0\0\x15\0\0\0\0\0\0\0\1\0\0\0\7\0\0\0\2\0\0\0\x65\0\0\0\x66"s;
    WriteSeen(whole);
    play(21, 7);
    // The file knows this battle and lists 101 but not 103, so only 103 is new.
    EXPECT_FALSE(CachedMissionData::Instance().CheckIsNewInBattle(101));
    EXPECT_TRUE(CachedMissionData::Instance().CheckIsNewInBattle(103));
    play(21, 8);
    EXPECT_FALSE(CachedMissionData::Instance().CheckIsNewInBattle(103)); // nothing is known of this battle
    play(22, 7);
    EXPECT_FALSE(CachedMissionData::Instance().CheckIsNewInBattle(103));
    // The questions about an unknown battle and an unknown role must leave no trace in the saved
    // file.
    play(21, 7);
    CachedMissionData::Instance().SaveConfig();
    EXPECT_EQ(file(), whole);

    // The data breaks off inside battle 5, long before the count is reached. What could be read is
    // kept: saving writes one battle, 5, with an empty list.
    WriteSeen("\0\0\0\0\0\0\0\x17\x7F\xFF\xFF\xFF\0\0\0\5\0\0"s);
    play(23, 7);
    CachedMissionData::Instance().SaveConfig();
    EXPECT_EQ(file(), "\0\0\0\0\0\0\0\x17\0\0\0\1\0\0\0\5\0\0\0\0"s);
}

// --- The window

class MissionsTest : public InBattle {
protected:
    MissionsTest()
    {
        Files::Write(Files::DataFolder() / "old_mission_list", "");
        // CachedMissionData is one object for the whole run, so emptying the file may not be
        // enough. A new role keeps a test from meeting what an earlier one has seen.
        static int64_t role = 1000; // each begins anew
        Session::EnterBattleData->roleId = ++role;
        // Mission 1 is the goal, the others are minor ones. Their sortId gives another order than
        // their id, so the rows on the screen show which of the two is used.
        Content::SetRows<TMission>({{.id = 1, ._name = "Win", .tOne = 32, .tOnePOne = 5, .isGoal = 1, ._icon = "tank"},
                                    {.id = 5,
                                     ._name = "Build",
                                     .isGoal = 2,
                                     ._icon = "works",
                                     .sortId = 3,
                                     .rewardId1 = 1,
                                     .rewardNum1 = 1234567,
                                     .rewardId2 = 2001,
                                     .rewardNum2 = 5},
                                    {.id = 6, ._name = "Scout", .isGoal = 2, ._icon = "tank", .sortId = 1},
                                    {.id = 7, ._name = "Trade", .isGoal = 2, ._icon = "works", .sortId = 2}});
    }
    // Takes pairs of mission id and state, where 1 means finished. Every mission gets progress 2,
    // which the goal shows as 2/5.
    static LogicSynMissionDataRep::Data List(std::vector<std::pair<int32_t, uint8_t>> states)
    {
        LogicSynMissionDataRep::Data list{.expRate = 1};
        for (const auto& [id, state] : states)
            list.curMissionList.push_back(Share(LogicMissionData{.id = id, .state = state, .progress1 = 2}));
        return list;
    }
    Ref<PanelBattleMissions> OpenMissions()
    {
        Click(Screen().Mission->Owner().Get<PanelMissionFlag>(), "OnMissionClick");
        Settle();
        return Opened<PanelBattleMissions>();
    }
    // A group without missions takes no place in the window, so the index depends on the list:
    // minor missions are group 1 beside a goal and group 0 without one.
    static Ref<ui::List> Group(Ref<PanelBattleMissions> panel, int index)
    {
        return panel->MissionItemList->GetChild(index)->Owner().Get<PanelMissionsLayer>()->MissionItemList;
    }
    static std::string Description(Ref<ui::List> group, int index)
    {
        return group->GetChild(index)->Owner().Get<PanelMissions_Mission>()->DescLabel->GetText();
    }
};

TEST_F(MissionsTest, MinorRewardsAreClaimedTogetherAndARefusalLeavesThemThere)
{
    server.Answer<LogicSynMissionDataReq>(List({{1, 0}, {5, 1}, {6, 0}, {7, 1}}));
    // The message brings the goal alone. The other three come only with the answer set above, so
    // the client has to ask for it.
    Tell(List({{1, 0}}));
    const auto panel = OpenMissions();
    ASSERT_TRUE(panel);
    Picture("missions.png");
    ASSERT_EQ(panel->MissionItemList->CountChildren(), 2);
    EXPECT_EQ(Description(Group(panel, 0), 0), "Win (Destroy enemy troops 2/5)");
    // What waits comes first.
    EXPECT_EQ(Description(Group(panel, 1), 0), "Trade");
    // Finished missions are ordered by sortId, Trade with 2 before Build with 3. Scout has sortId
    // 1 but comes last, as it isn't finished.
    EXPECT_EQ(Description(Group(panel, 1), 1), "Build");
    const auto row = [&](int index) { return Group(panel, 1)->GetChild(index)->Owner().Get<PanelMissions_Mission>(); };
    EXPECT_FALSE(row(2)->ReceiveBtn->IsEnabled());

    server.Answer<LogicSubmitMissionReq>(LogicSubmitMissionRep::Data{.retCode = 3});
    Click(row(1), "OnReceiveClick");
    Settle();
    // One click claims all finished minor missions in the order shown, not just the row that was
    // clicked.
    EXPECT_EQ(server.Last<LogicSubmitMissionReq>()->missionIds, (std::vector<int32_t>{7, 5}));
    EXPECT_EQ(Group(panel, 1)->CountChildren(), 3);
    server.Answer<LogicSubmitMissionReq>(LogicSubmitMissionRep::Data{.missionIds = {7, 5}});
    Click(row(0), "OnReceiveClick");
    Settle();
    EXPECT_EQ(Group(panel, 1)->CountChildren(), 1);
}

TEST_F(MissionsTest, OnlyWhatHasComeSinceIsNew)
{
    // Tells the list, opens the window and gathers the rows whose Contro_IsNew is on page 1. The
    // next call is measured against what this one has shown, so the order of the calls matters.
    const auto news = [this](std::vector<std::pair<int32_t, uint8_t>> missions) {
        server.Answer<LogicSynMissionDataReq>(List(missions));
        Tell(List(missions));
        const auto panel = OpenMissions();
        Lines names;
        for (int i = 0; i < Group(panel, 0)->CountChildren(); i++)
            if (Group(panel, 0)->GetChild(i).As<ui::Container>()->GetController("Contro_IsNew")->GetSelectedIndex() ==
                1)
                names.push_back(Description(Group(panel, 0), i));
        Click(panel, "OnCloseClick");
        Settle();
        return names;
    };
    // Nothing is known of this battle yet, so nothing is marked as new. This first look only sets
    // down what has been seen.
    EXPECT_EQ(news({{5, 0}}), Lines{});
    EXPECT_EQ(news({{5, 0}, {6, 0}}), Lines{"Scout"});
    EXPECT_EQ(news({{5, 0}, {6, 0}}), Lines{});
}

static Ref<PanelTaskComplete> Offered()
{
    return UIManager::Instance()->FindPopup<PanelTaskComplete>();
}

// The player may close the offer. One that was refused waits in the window.
TEST_F(MissionsTest, AnUnclaimedGoalIsOfferedAgain)
{
    server.Answer<LogicSynMissionDataReq>(List({{1, 1}}));
    Tell(List({{1, 1}}));
    Pass(3);
    ASSERT_TRUE(Offered());
    UIManager::Instance()->RemovePopupPanel<PanelTaskComplete>();
    Pass(3);
    EXPECT_FALSE(Offered());
    // Closing was no refusal: the offer stays away only until the next list names the goal as
    // finished.
    Tell(List({{1, 1}}));
    Pass(3);
    ASSERT_TRUE(Offered());
    server.Answer<LogicSubmitMissionReq>(LogicSubmitMissionRep::Data{.retCode = 3});
    Click(Offered(), "OnRewardClick");
    Pass(3);
    // The same news that brought the offer back before does nothing after a refusal.
    Tell(List({{1, 1}}));
    Pass(3);
    EXPECT_FALSE(Offered());
    Reconnect();
    Pass(3);
    EXPECT_TRUE(Offered()) << "the battle is entered anew";
}

TEST_F(MissionsTest, ANewcomersAimIsRewardedBeforeTheGoal)
{
    // The newcomer's aim has isGoal 3. It stands second in the table and in the message, so its
    // kind must put it first, not its position.
    Content::SetRows<TMission>({{.id = 1, ._name = "Win", .isGoal = 1}, {.id = 2, ._name = "Settle", .isGoal = 3}});
    Tell(List({{1, 1}, {2, 1}}));
    Pass(3);
    ASSERT_TRUE(Offered());
    EXPECT_NE(Text(Offered()->Panel).find("Settle"), std::string::npos);
}

TEST_F(MissionsTest, TheFirstBattleHasNoMissionsBeforeItBegins)
{
    Session::IsTeachBattle = true;
    Tell(List({}));
    const int asked = server.Count<LogicSynMissionDataReq>();
    // The value is the number of questions expected so far. In the first round the battle has not
    // begun and the news is ignored. StartTeachBattleRes ends that round, so the second one asks
    // once.
    for (const int questions : {0, 1}) {
        Tell(LogicMissionCanSubmitRep::Data{.needDisplay = true});
        Pass(3);
        EXPECT_EQ(server.Count<LogicSynMissionDataReq>(), asked + questions);
        Tell(StartTeachBattleRes::Data{});
    }
}

// News may come while the offer is open, and the answer to the claim late.
TEST_F(MissionsTest, ARewardIsOfferedOnce)
{
    Tell(List({{1, 1}}));
    Pass(3);
    ASSERT_TRUE(Offered());
    Tell(List({{1, 1}}));
    Click(Offered(), "OnRewardClick");
    // No answer has been set, so the claim is still under way. The goal has to count as claimed
    // from the click on, or the finished state told before would bring the offer back.
    Pass(3);
    EXPECT_FALSE(Offered());
    Tell(LogicSubmitMissionRep::Data{.missionIds = {1}});
    Pass(3);
    EXPECT_FALSE(Offered());
}

TEST_F(MissionsTest, AMissionThatAListLeavesOutStaysAsItIs)
{
    Tell(List({{5, 1}, {6, 0}}));
    // Lists are merged by id: 6 goes from state 0 to 1, and 5, which is missing here, keeps its
    // state.
    Tell(List({{6, 1}}));
    const auto& missions = BattleMissionManager::Instance()->Get();
    ASSERT_EQ(missions.size(), 2u);
    EXPECT_EQ(missions.Get(5)->State, MissionState::Finished);
    EXPECT_EQ(missions.Get(6)->State, MissionState::Finished);
}

// --- Camera trips

class CameraTripTest : public MissionsTest {
protected:
    CameraTripTest()
    {
        // A copy, because the loaded map is shared between tests and the trip must not stay in it.
        auto map = std::make_shared<MapDataSet>(*TerrainDatabase::MapSet());
        // A point has a position, the camera's angles and the seconds until the next one: 2 to the
        // second point, 3 to the third and 1 until the end.
        map->_camTrip.cameraTrips = {{.id = 4,
                                      .path = {{{300, 150, 300}, {45, 0, 0}, 2},
                                               {{900, 200, 600}, {50, 30, 0}, 3},
                                               {{900, 100, 900}, {40, 0, 0}, 1}}}};
        TerrainDatabase::ChangeMap(map);
        Game::Instance()->IsEnterWorld = true;
    }
    static CameraTripManage& Trips() { return *CameraTripManage::Instance(); }
};

TEST_F(CameraTripTest, ATripShowsItsPlacesAndLeadsBack)
{
    const Vector3 home = Camera().Owner().Position();
    int ends = 0;
    Trips().PlayCameraTripByID(4, [&] {
        // The trip must already be over when its callback runs, so that whoever is called finds it
        // ended.
        ends++;
        EXPECT_FALSE(Trips().IsPlayingTrip());
    });
    EXPECT_TRUE(Trips().IsPlayingTrip());
    Pass(2);
    Picture("camera_trip.png");
    EXPECT_LT(glm::distance(Camera().Owner().Position(), Vector3(900, 200, 600)), 40);
    EXPECT_NEAR(Camera().Owner().Euler().y, 30, 3);
    Pass(3);
    EXPECT_LT(glm::distance(Camera().Owner().Position(), Vector3(900, 100, 900)), 10);
    EXPECT_EQ(ends, 0);
    // Five seconds have passed and the last point holds for one more, so the trip ends within this
    // step.
    Pass(1.2);
    EXPECT_EQ(ends, 1);
    EXPECT_LT(glm::distance(Camera().Owner().Position(), home), 0.1f);

    Trips().PlayCameraTripByID(5, [&] { ends++; }); // the map doesn't have it
    EXPECT_EQ(ends, 2);
    Trips().PlayCameraTripByID(4, [&] { ends++; });
    // The second start ends the first trip, whose callback raises the count to 3, while its own is
    // still to come. Home must remain where the camera stood before both.
    Trips().PlayCameraTripByID(4, [&] { ends++; });
    EXPECT_EQ(ends, 3);
    Pass(0.5);
    Trips().SkipCameraTrip();
    EXPECT_EQ(ends, 4);
    EXPECT_FALSE(Trips().IsPlayingTrip());
    EXPECT_LT(glm::distance(Camera().Owner().Position(), home), 0.1f);
}

TEST_F(CameraTripTest, AGoalBeginsWithItsTripAndEndsWithTheOther)
{
    // Mission 1 uses trip 4 for its beginning and its end. Mission 2 has -1 for both, which plays
    // none.
    Content::SetRows<TMission>({{.id = 1, ._name = "Win", .isGoal = 1, .startAnim = 4, .successAnim = 4},
                                {.id = 2, ._name = "Hold", .isGoal = 1, .startAnim = -1, .successAnim = -1}});
    Tell(List({{1, 0}}));
    Pass(0.2);
    EXPECT_TRUE(Trips().IsPlayingTrip());
    Tell(List({{1, 1}}));
    Pass(0.2);
    EXPECT_FALSE(Offered()); // not before the trip's end
    Trips().SkipCameraTrip();
    Pass(3);
    ASSERT_TRUE(Offered());
    server.Answer<LogicSubmitMissionReq>(
        LogicSubmitMissionRep::Data{.missionIds = {1}, .curMainMissionList = {Share(LogicMissionData{.id = 2})}});
    Click(Offered(), "OnRewardClick");
    Pass(0.5);
    // The claim sets off the closing trip of mission 1. Nothing follows once it is skipped, as
    // mission 2 has no opening trip.
    EXPECT_TRUE(Trips().IsPlayingTrip());
    Trips().SkipCameraTrip();
    Pass(0.5);
    EXPECT_FALSE(Trips().IsPlayingTrip());
    EXPECT_EQ(Text(Screen().Mission), "Hold");
}

// --- On the battle's screen

TEST_F(InBattle, AReachedGoalIsRewardedOnce)
{
    const auto flag = In<PanelMissionFlag>(Screen().Mission);
    EXPECT_FALSE(IsShown(flag->Panel));
    Tell(LogicSynMissionDataRep::Data{.curMissionList = {Share(LogicMissionData{.id = 1})}, .expRate = 1});
    EXPECT_EQ(Text(flag->Panel), "Open fire: tap a tank, then Attack, then an enemy.");
    Tell(LogicSynMissionDataRep::Data{.curMissionList = {Share(LogicMissionData{.id = 1, .state = 1})}, .expRate = 1});
    Pass(3);
    const auto reward = Offered();
    ASSERT_TRUE(reward);
    Picture("mission_reward.png");
    server.Answer<LogicSubmitMissionReq>(
        LogicSubmitMissionRep::Data{.missionIds = {1}, .curMainMissionList = {Share(LogicMissionData{.id = 2})}});
    Click(reward, "OnRewardClick");
    Pass(3);
    EXPECT_FALSE(Offered());
    EXPECT_EQ(Text(flag->Panel), "Call infantry: tap a camp, then Train.");
}

TEST_F(InBattle, WhoeverIsNewIsRemindedOfHisMissionUntilHeTaps)
{
    Content::SetRows<TInitGConfig>({{.battlefieldId = 1, .battlefieldMissionReminder = 1}});
    // The screen is built again so that the flag is made with the reminder's row in place.
    Screen().Owner().DestroyNow();
    UIManager::Instance()->AddSceneUI<PanelCharacterHead>();
    Settle();
    Tell(LogicSynMissionDataRep::Data{.curMissionList = {Share(LogicMissionData{.id = 1})}, .expRate = 1});
    const auto flag = In<PanelMissionFlag>(Screen().Mission);
    const auto arrow = [&] { return flag->Panel->GetController("show_guideArrow")->GetSelectedIndex(); };
    Tap(Meadow);
    EXPECT_EQ(arrow(), 0);
    Pass(21);
    EXPECT_EQ(arrow(), 1);
    // The finger's landing is enough: the arrow goes before the tap is complete.
    Touch(InputEvent::Kind::TouchBegin, Meadow);
    Settle();
    EXPECT_EQ(arrow(), 0) << "he taps where he has tapped last";
    Touch(InputEvent::Kind::TouchEnd, Meadow);
}

TEST_F(InBattle, AGoalLeadsToItsPlace)
{
    constexpr int32_t City = 2005, Search = 3;
    const MapObjId capital = Id(Me, 9);
    const Vector2D goal{Meadow.x + 150, Meadow.z + 50};
    Enter({Unit(capital, {Meadow.x, Meadow.z + 60}, City)});
    PlayerInfo& player = PlayerManager::MainPlayer();
    player._capitalId = capital.instance;
    player.Take(SynCityList::Data{.cities = {Share(CityAttr{capital, City, {Meadow.x, Meadow.z + 60}})}});
    Content::SetRows<TMissionguideConfig>({{.id = 1, .type = Search, .value2 = City}});
    Object::Make("guide")->Add<BattleGuide>();
    // The capital is selected beforehand, so that the last check can show that the guide lets go
    // of it.
    Select(9);
    server.Answer<GetCircleMapObjectsReq>(
        GetCircleMapObjectsRep::Data{.toList = {Share(SimpleMapObject{.pos = goal})}});
    // The camera starts far off and elsewhere, so the guide has to change both its distance and
    // its place.
    TerrainCamera::Instance()->SetViewParam({.target = {1000, 1000}, .distance = 1300});
    GuideManager::Instance()->InitMissionGuide(1);
    Pass(2);
    EXPECT_EQ(TerrainCamera::Instance()->LayerIndex(), 1) << "from far away his city is only a sign";
    const Vector3 seen = TerrainCamera::Instance()->TargetLogicPos();
    EXPECT_LT(glm::distance(Vector2(seen.x, seen.z), Vector2(goal.x, goal.y)), 1);
    EXPECT_FALSE(Find(capital)->IsSelected()) << "its panel would lie over the goal";
}

TEST_F(InBattle, HelpWithACampLeadsThereFromTheCapital)
{
    constexpr int32_t City = 2005, Camp = 2001;
    const MapObjId city = Id(Me, 9), camp = Id(Me, 10);
    Enter({Unit(city, {Meadow.x, Meadow.z + 60}, City), Unit(camp, {Meadow.x + 40, Meadow.z + 60}, Camp)});
    PlayerInfo& player = PlayerManager::MainPlayer();
    player._capitalId = city.instance;
    player.Take(SynCityList::Data{.cities = {Share(CityAttr{city, City, {Meadow.x, Meadow.z + 60}})}});
    Content::SetRows<TMissionguideConfig>({{.id = 1, .type = 2, .value1 = 61, .value2 = Camp}});
    Object::Make("guide")->Add<BattleGuide>();
    std::vector<MapObjId> selected;
    // The selection at the end would show only the camp. Keeping each change proves that the
    // capital came first.
    Selector::Instance()->OnSelectionChange.Add(&*GuideManager::Instance(), [&selected] {
        for (const PickInfo& pick : Selector::Instance()->Selections())
            selected.push_back(pick._id);
    });
    GuideManager::Instance()->InitMissionGuide(1);
    Settle();
    EXPECT_EQ(selected, (std::vector{city, camp}));
}

TEST_F(InBattle, HelpWithTheCapitalWaitsUntilItIsInView)
{
    constexpr int32_t City = 2005, Found = 1;
    const MapObjId capital = Id(Me, 9), taken = Id(Me, 10);
    // Only the other city of the same kind is on the map, and the capital is known from the
    // player's list alone. A choice by kind would take the wrong one.
    Enter({Unit(taken, {Meadow.x, Meadow.z + 60}, City)});
    PlayerInfo& player = PlayerManager::MainPlayer();
    player._capitalId = capital.instance;
    player.Take(SynCityList::Data{.cities = {Share(CityAttr{capital, City, {Meadow.x + 90, Meadow.z + 60}}),
                                             Share(CityAttr{taken, City, {Meadow.x, Meadow.z + 60}})}});
    Content::SetRows<TMissionguideConfig>({{.id = 1, .type = Found, .value1 = 73}});
    Object::Make("guide")->Add<BattleGuide>();
    GuideManager::Instance()->InitMissionGuide(1);
    Settle();
    // The guide began with no capital to select. Its arrival on the map must complete that step
    // without a second InitMissionGuide.
    Enter({Unit(capital, {Meadow.x + 90, Meadow.z + 60}, City)});
    Settle();
    ASSERT_TRUE(Selector::Instance()->ActiveSelection());
    EXPECT_EQ(Selector::Instance()->ActiveSelection()->_id, capital);
}
