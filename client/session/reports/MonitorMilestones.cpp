// What the social service is told: a few milestones.

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/reports/Monitor.h"
#include "config/tables/battlefield.h"
#include "config/tables/mission.h"
#include "engine/device/Preferences.h"

#include <charconv>

namespace {

// These are battlefield numbers as in entry->battleId, not ids of single battles. The teaching
// battle is left out by EnterGameScene and is the one battle whose missions CompleteBattleMission
// reports; the beginners' battle gets a second event with its rewards.
constexpr int32_t TeachingBattle = 10, BeginnersBattle = 106;

// Of the start that finds no config on the device, until its first login is over.
bool _isFirstTime = false;
// Set when a bundle download begins and cleared when it ends. Still being set at the next
// beginning means that the earlier download never reached its end.
bool _isWaitingDownloadBundlesFinished = false;
bool _isLogin = false; // begun, and not yet successful
// Kept from BeginLogin because LoginSuccess is not told the type.
std::string _loginType;

int64_t BattlefieldId()
{
    // Without entry data CurrentBattle is not asked and the id is 0.
    return Session::EnterBattleData ? CurrentBattle::Id() : 0;
}

ReportValues WithBattle(ReportValues values = {})
{
    // Written last, so it replaces a battleId among the given values. InBattle of the analytics
    // reports does the reverse and lets the caller's value win.
    values["battleId"] = BattlefieldId();
    return values;
}

}

// --- First start and login

void Monitor::BeginDownloadConfig(bool isFirstTime)
{
    // Has to be set before the test, as the later steps of the first start also read it. A further
    // call with false ends the first-time reports.
    _isFirstTime = isFirstTime;
    if (_isFirstTime) AddFacebookEvent(MonitorEvent::FirstTimeBeginDownloadConfig);
}

void Monitor::EndDownloadConfig()
{
    if (_isFirstTime) AddFacebookEvent(MonitorEvent::FirstTimeEndDownloadConfig);
}

void Monitor::BeginDownloadBundles()
{
    // A second beginning without an end in between closes the first start. The first call sends
    // the event and sets the waiting flag; the second finds both flags set, clears _isFirstTime
    // and sends nothing, and the following steps no longer count as first-time ones.
    if (_isFirstTime && _isWaitingDownloadBundlesFinished)
        _isFirstTime = false;
    else if (_isFirstTime)
        AddFacebookEvent(MonitorEvent::FirstTimeBeginDownloadBundles);
    _isWaitingDownloadBundlesFinished = true;
}

void Monitor::EndDownloadBundles()
{
    // The flag is cleared whether or not this is a first start, so a repeated end, or one without
    // a beginning, sends nothing.
    const bool hasBegun = std::exchange(_isWaitingDownloadBundlesFinished, false);
    if (hasBegun && _isFirstTime) AddFacebookEvent(MonitorEvent::FirstTimeEndDownloadBundles);
}

void Monitor::BeginLogin(const std::string& loginType)
{
    _loginType = loginType;
    const ReportValues type{{"LoginType", loginType}};
    // A login begun while the last one has not succeeded is a retry and ends the first start. The
    // first attempt sends both events, the retry only BeginLogin. This must come before _isLogin
    // is set below, or the first attempt would already look like a retry.
    _isFirstTime = _isFirstTime && !_isLogin;
    if (_isFirstTime) AddFacebookEvent(MonitorEvent::FirstTimeBeginLogin, type);
    AddFacebookEvent(MonitorEvent::BeginLogin, type);
    _isLogin = true;
}

void Monitor::LoginSuccess()
{
    // A success is accepted once for each login begun; one that comes without a beginning, or a
    // second time, is ignored.
    if (!std::exchange(_isLogin, false)) return;
    const ReportValues type{{"LoginType", _loginType}};
    // Reading and clearing the flag in one step ends the first start here, so later logins send
    // just the general event.
    if (std::exchange(_isFirstTime, false)) AddFacebookEvent(MonitorEvent::FirstTimeLoginSuccess, type);
    AddFacebookEvent(MonitorEvent::LoginSuccess, type);
}

void Monitor::FreshmanClickStart()
{
    constexpr const char* Last = "PREF_LAST_FRESHMAN_ID";
    const int64_t role = Session::RoleId();
    // Only the last role is remembered: role 42 twice in a row is reported once, but 42, 43, 42
    // three times. A role id of 0 or less is never taken as already reported.
    if (role > 0 && Preferences::GetText(Last) == std::to_string(role)) return;
    Preferences::SetText(Last, std::to_string(role));
    AddFacebookEvent(MonitorEvent::FreshmanBattleStart);
}

// --- Lobby

void Monitor::EnterLobby()
{
    const auto& entry = Session::EnterBattleData;
    // Level and gang come from the entry data, so without it there is nothing to report.
    if (!entry) return;
    AddFacebookEvent(MonitorEvent::EnterLobby,
                     ReportValues{{"lobbyLevel", entry->lobbyRoleLevel}, {"hasGang", entry->gangId > 0}});
}

void Monitor::ChangeName()
{
    AddFacebookEvent(MonitorEvent::ChangeName);
}

void Monitor::ApplyJoinGang()
{
    AddFacebookEvent(MonitorEvent::ApplyJoinGang);
}

void Monitor::MissionCompleted(const Mission& mission)
{
    MissionCompleted(std::to_string(mission.id));
}

void Monitor::MissionCompleted(const std::string& missionId)
{
    // The event is named by text and not by the enum, so each mission is an event of its own:
    // mission 12 is sent as "MissionComplete-12".
    AddFacebookEvent("MissionComplete-" + missionId);
}

// --- Battles

void Monitor::SkipTeachBattle()
{
    AddFacebookEvent(MonitorEvent::SkipTeachBattle);
}

// Once for each battle, also when the player comes back to it.
void Monitor::EnterGameScene()
{
    const auto& entry = Session::EnterBattleData;
    if (!entry || entry->battleId == TeachingBattle) return;
    const auto* battlefield = Config<TBattlefield>().Get(entry->battleId);
    if (!battlefield) return;
    const bool isForGangs = battlefield->memberType == Battlefield::Alliances;
    // Battlefields of a kind other than these two are not reported, and nothing is stored for
    // them.
    if (!isForGangs && battlefield->memberType != Battlefield::Personal) return;
    // Gang and personal battles are remembered separately. After personal battle 7001 and gang
    // battle 8001, a return to 7001 is still recognised, which one shared key would not allow.
    const char* last = isForGangs ? "LastGangBattleId" : "LastRoleBattleId";
    // Compares the id of the single battle, not of the battlefield, so a new battle on the same
    // battlefield is reported again.
    if (Preferences::GetInt(last) == entry->id) return;
    AddFacebookEvent(isForGangs ? MonitorEvent::StartGangBattle : MonitorEvent::StartRoleBattle,
                     ReportValues{{"battleId", int64_t{battlefield->id}}});
    Preferences::SetInt(last, entry->id);
}

void Monitor::EnterBattle(int32_t battleProtoId, int32_t battleLevel, int32_t cityCount, int32_t otherDistrictCount,
                          int32_t troopCount)
{
    AddFacebookEvent(MonitorEvent::EnterBattle, ReportValues{{"battleId", int64_t{battleProtoId}},
                                                             {"battleLevel", battleLevel},
                                                             {"cityCount", cityCount},
                                                             {"otherDistrictCount", otherDistrictCount},
                                                             {"troopCount", troopCount}});
}

void Monitor::CompleteBattleMission(int32_t missionId, int32_t battleId)
{
    // In other battles a completed mission is dropped here. Mission 3 in battle 10 gives
    // "MissionComplete-3", in battle 106 nothing.
    if (battleId == TeachingBattle) MissionCompleted(std::to_string(missionId));
}

void Monitor::Rebirth(int32_t elapsedTime)
{
    AddFacebookEvent(MonitorEvent::Rebirth, WithBattle({{"elapsedTime", elapsedTime}}));
}

void Monitor::Surrendered(int32_t elapsedTime)
{
    AddFacebookEvent(MonitorEvent::Surrendered, WithBattle({{"elapsedTime", elapsedTime}}));
}

void Monitor::GetBattleResultRewards(int32_t battleId, BattleResult result, int32_t duration)
{
    AddFacebookEvent(
        MonitorEvent::GetBattleResultRewards,
        ReportValues{{"battleId", int64_t{battleId}}, {"result", GetEventTypeStr(result)}, {"duration", duration}});
    // Comes in addition to the event above, so the beginners' battle sends two.
    if (battleId == BeginnersBattle) AddFacebookEvent(MonitorEvent::FreshmanBattleClosed);
}

// --- Orders

void Monitor::Move()
{
    AddFacebookEvent(MonitorEvent::Move_new, WithBattle());
}

void Monitor::Attack(int32_t targetType, bool hasSpecialTarget)
{
    AddFacebookEvent(MonitorEvent::Attack_new,
                     WithBattle({{"hasSpecialTarget", hasSpecialTarget}, {"targetType", int64_t{targetType}}}));
}

void Monitor::Occupy(int32_t buildingType)
{
    AddFacebookEvent(MonitorEvent::Occupy_new, WithBattle({{"targetType", int64_t{buildingType}}}));
}

void Monitor::BuildOrUpgradeBuilding(const std::string& buildName, int32_t level)
{
    AddFacebookEvent(MonitorEvent::Build_new, WithBattle({{"buildType", buildName}, {"level", level}}));
}

// Uses the same value names as BuildOrUpgradeBuilding, so the event alone tells a gang's building
// from a player's own.
void Monitor::BuildOrUpgradeGangBuilding(const std::string& buildName, int32_t level)
{
    AddFacebookEvent(MonitorEvent::BuildGangBuilding, WithBattle({{"buildType", buildName}, {"level", level}}));
}

void Monitor::ProduceWeapon(int32_t weaponType)
{
    AddFacebookEvent(MonitorEvent::ProduceWeapon, WithBattle({{"weaponType", int64_t{weaponType}}}));
}

void Monitor::TrainTroop(int32_t weaponType)
{
    AddFacebookEvent(MonitorEvent::TrainTroop, WithBattle({{"weaponType", int64_t{weaponType}}}));
}
