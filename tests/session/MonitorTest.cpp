/*
 * These tests check which reports Monitor sends, in which order and with which values. Received
 * takes the place of both services and keeps what arrives, and a test compares that with the list
 * it expects. The first test goes the whole way into a battle, and the others call Monitor
 * directly.
 */
#include "client/session/reports/Monitor.h"
#include "client/core/time/ServerClock.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/scenes/Game.h"
#include "engine/device/Device.h"
#include "tests/session/SessionTest.h"

// Reads what the services would have received, one line a report.
struct Received : AnalyticsService, FacebookManager {
    // Registers itself with both services, so that their reports end up in one list and keep their
    // common order. The destructor takes both pointers back, since they would outlive the object.
    Received()
    {
        AnalyticsService::Set(this);
        FacebookManager::Set(this);
    }
    ~Received() override
    {
        AnalyticsService::Set(nullptr);
        FacebookManager::Set(nullptr);
    }
    void SetAccountId(const std::string& id) override { account = id; }
    // Kept apart from the values of single events, because these are set once for the reports as a
    // whole.
    void SetSuperProperties(const ReportValues& values) override { always = values; }
    void Track(const std::string& event, const ReportValues& values) override
    {
        lines.push_back(event);
        last = values;
    }
    void LogAppEvent(const std::string& event, std::optional<float>, const std::optional<ReportValues>& values) override
    {
        // The prefix tells the two services apart, as both write into the same list.
        lines.push_back("social " + event);
        // An event without values empties this, so a check never sees the values of an earlier
        // event.
        last = values.value_or(ReportValues());
    }
    // Empties the list as it hands it over, so the next check sees only what has come since.
    Lines Take() { return std::exchange(lines, {}); }

    Lines lines;
    ReportValues last, always;
    std::string account;
};

class MonitorTest : public SessionTest {
protected:
    void EnterBattle()
    {
        OpenBattle();
        GameLobbyManager::Instance()->RequestEnterBattle(Session::EnterBattleData->roleId);
        Wait([] { return Game::Instance() && Game::Instance()->IsEnterWorld; });
        // The world is entered before the cover in front of it has gone, so both have to be waited
        // for.
        Wait([] { return !UIManager::Instance()->IsShowBg(); });
    }
    Received received;
};

TEST_F(MonitorTest, TheWayOfANewPlayerIntoABattleIsTold)
{
    // The configuration is dropped from memory and its file from the disk, so that this start has
    // to download it as a first start does. The reports about the download depend on that.
    ConfigSets::Use(nullptr);
    std::filesystem::remove(Files::DataFolder() / "configsets.dat");
    Start();
    LogInAsGuest();
    EnterLobby();
    EXPECT_EQ(received.Take(), (Lines{"social FirstTimeBeginDownloadConfig", "social FirstTimeEndDownloadConfig",
                                      "e_startLoadAssetBundle", "e_endLoadAssetBundle", "e_loginUserAgreement",
                                      "e_accountPlatfrom", "social FirstTimeBeginLogin", "social BeginLogin",
                                      "e_version", "e_newLogin", "social FirstTimeLoginSuccess", "social LoginSuccess",
                                      "e_version", "e_newLogin", "e_newLoginEnter", "social EnterLobby"}));
    EXPECT_EQ(received.account, std::to_string(Session::EnterBattleData->userId));
    EXPECT_EQ(received.always, (ReportValues{{"deviceModel", Device::Id()}}));

    EnterBattle();
    const SynRoleInfo::Data role{.roleId = Session::EnterBattleData->roleId, .level = 3, .curArmyNum = 5};
    // The same role arrives twice, but the battle may be reported only once.
    for (int i = 0; i < 2; i++)
        SocketWorker::Instance()->Receive(NetChannelType::Battle, SynRoleInfo::PROTOCOL_TYPE,
                                          qvio::ToBytes(role).View());
    Settle();
    EXPECT_EQ(received.Take(), (Lines{"social StartRoleBattle", "social EnterBattle"}));
    // The level 3 and the 5 troops come from the role sent above, and the counts of cities and
    // districts are 0.
    EXPECT_EQ(received.last, (ReportValues{{"battleId", int64_t{Session::EnterBattleData->battleId}},
                                           {"battleLevel", 3},
                                           {"cityCount", 0},
                                           {"otherDistrictCount", 0},
                                           {"troopCount", 5}}));

    // The way back into the same battle is no new start of it.
    Game::ReturnLobby();
    Wait(IsInLobby);
    // Throws away what the way back to the lobby has reported, so that the empty list below speaks
    // of the second entry alone.
    received.Take();
    EnterBattle();
    EXPECT_EQ(received.Take(), Lines());
}

TEST_F(MonitorTest, AFirstLoginThatFailsEndsTheStoryOfTheFirstStart)
{
    // Set by hand, as this test never goes through Start.
    Monitor::IsInit = true;
    // Reports nothing, since no login has begun: the one LoginSuccess in the list below is that of
    // the last call.
    Monitor::LoginSuccess();
    Monitor::BeginDownloadConfig(true);
    Monitor::BeginLogin("Device");
    // The second attempt means that the first has failed. From here on only the plain events come,
    // so the success is not reported as that of a first start.
    Monitor::BeginLogin("Device");
    Monitor::LoginSuccess();
    EXPECT_EQ(received.Take(), (Lines{"social FirstTimeBeginDownloadConfig", "social FirstTimeBeginLogin",
                                      "social BeginLogin", "social BeginLogin", "social LoginSuccess"}));

    CommonConfig::Use("storeChannel:huawei");
    Monitor::BeginLogin("Device");
    Monitor::SetOpenPayStore();
    EXPECT_EQ(received.Take(), Lines{"e_openPaystore"}) << "the social service knows nothing of this store";
}

TEST_F(MonitorTest, ReportsHaveTheFormThatTheirReadersCountOn)
{
    Monitor::IsInit = true;
    // The names shift on the way: the id 77 is reported as battleId, and the battleId 12 as
    // battleProtoId. There is no battle yet, so its time and day are 0.
    Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.userId = 9, .id = 77, .battleId = 12});
    Monitor::CreateGang(5, "Wolves", 3, EGangOptionJoinType::Need_Approval, 2);
    EXPECT_EQ(received.last, (ReportValues{{"battleId", 77},
                                           {"battleProtoId", 12},
                                           {"battleTime", int64_t{0}},
                                           {"battleDay", int64_t{0}},
                                           {"gangId", "5"},
                                           {"gangName", "Wolves"},
                                           {"gang_badge_id", "3"},
                                           {"gang_option_join_type", "Need_Approval"},
                                           {"gang_option_min_battlescore_level", 2}}));
    // Places are cut towards zero and not rounded: 12.9 becomes 12 and -3.7 becomes -3.
    Monitor::SetCommandClicked(8, 2, {12.9f, -3.7f});
    EXPECT_EQ(received.last["map_pos_x"], ReportValue(12));
    EXPECT_EQ(received.last["map_pos_y"], ReportValue(-3));
    Monitor::DataChanged("title", "param", 0);
    EXPECT_EQ(received.last["battleId"], ReportValue(int64_t{12})) << "here it is the battlefield";
    // It began nine hours ago: that was yesterday here, but not at the servers.
    Session::ServerTimeOffsetHours = 8;
    // Any object will do, as the session only has to have a battle for the day to be counted.
    Session::Battle = UIManager::Instance();
    // The time is in milliseconds, so nine hours are 9 times 3,600,000, which is 32,400,000.
    CurrentBattle::SetFirstPlayerCreateCityTime(ServerClock::Now() - 9 * 3'600'000);
    EXPECT_EQ(CurrentBattle::getBattleDay(), 2);
    Session::Battle = nullptr;
    // This one call sends two reports, the rewards and the end of the freshman battle, which is
    // why the list below is longer than the row of calls.
    Monitor::GetBattleResultRewards(106, BattleResult::Win, 60);
    EXPECT_EQ(received.Take(), (Lines{"e_createGang", "e_commandClicked", "e_dataChanged",
                                      "social GetBattleResultRewards", "social FreshmanBattleClosed"}));
}
