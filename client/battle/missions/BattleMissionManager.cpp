#include "client/battle/missions/BattleMissionManager.h"

#include "client/battle/missions/CachedMissionData.h"
#include "client/battle/missions/PanelGoalReached.h"
#include "client/battle/trips/CameraTripManage.h"
#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/Game.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/PopGuidePanelManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/mission.h"
#include "engine/Clock.h"
#include "engine/device/Preferences.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

static constexpr double AskEvery = 2; // seconds, at most

Ref<BattleMissionManager> BattleMissionManager::_instance;

void BattleMissionManager::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<LogicSynMissionDataRep>(this, &BattleMissionManager::OnLogicSynMissionDataRep);
    SocketWorker::AddProtListener<LogicMissionCanSubmitRep>(this, &BattleMissionManager::OnLogicMissionCanSubmitRep);
    SocketWorker::AddProtListener<LogicNoobMissionNumRep>(this, &BattleMissionManager::OnLogicNoobMissionNumRep);
    SocketWorker::AddProtListener<StartTeachBattleRes>(this, &BattleMissionManager::OnStartTeachBattleRes);
    Game::OnEnterWorld.Add(this, [this] {
        _putOff.clear();
        if (!Session::IsTeachBattle) SendSynMissionDataReq();
    });
}

void BattleMissionManager::Start()
{
    StartRoutine(PlayTrips());
    StartRoutine(OfferRewards());
}

// --- What the server tells

void BattleMissionManager::OnStartTeachBattleRes(const StartTeachBattleRes::Data& reply)
{
    if (reply.retCode != 0) return UIManager::Instance()->ShowErrorMessage("StartTeachBattleRes Return Error!");
    SendSynMissionDataReq();
}

void BattleMissionManager::SendSynMissionDataReq()
{
    _lastQuestion = Clock::Now();
    AskToShow<LogicSynMissionDataReq, LogicSynMissionDataRep>(this);
}

// The first missions of a battle are not news.
static void LearnBattle(const std::vector<Shared<LogicMissionData>>& missions)
{
    CachedMissionData& seen = CachedMissionData::Instance();
    if (seen.KnowsBattle()) return;
    for (const auto& mission : missions)
        seen.SetBattleMissionOld(mission->id);
}

void BattleMissionManager::OnLogicSynMissionDataRep(const LogicSynMissionDataRep::Data& reply)
{
    if (reply.retCode != 0) return;
    _isKnown = true;
    GoodsManager::ExpRate = reply.expRate;
    ExtMissionTarget::_paramMap = reply.paramMap;
    LearnBattle(reply.curMissionList);
    // What the list doesn't name is over: its reward was claimed, whether the answer came or not.
    const auto isNamed = [&reply](const auto& known) {
        return std::ranges::any_of(reply.curMissionList, [&](const auto& each) { return each->id == known.first; });
    };
    for (const auto& known : Missions(_progressMissions))
        if (!isNamed(known)) _progressMissions.erase(known.first);
    Take(reply.curMissionList);
}

// Several may come at once.
void BattleMissionManager::OnLogicMissionCanSubmitRep(const LogicMissionCanSubmitRep::Data& notice)
{
    if (!notice.needDisplay || _nextQuestion.IsRunning()) return;
    _nextQuestion = After(std::max(0.0, _lastQuestion + AskEvery - Clock::Now()), [this] { SendSynMissionDataReq(); });
}

void BattleMissionManager::OnLogicNoobMissionNumRep(const LogicNoobMissionNumRep::Data& notice)
{
    OnBattleGoalChanged.Raise(notice.targetNum);
    IsGetRewardQuit = notice.isDoneGoal;
}

void BattleMissionManager::Take(const std::vector<Shared<LogicMissionData>>& missions)
{
    for (const auto& mission : missions) {
        if (ExtMission* known = _progressMissions.Get(mission->id))
            known->Update(*mission);
        else if (ExtMission::RowOf(mission->id))
            _progressMissions.insert(mission->id, ExtMission(*mission));
    }
    // One that was closed unclaimed is offered again.
    _rewards.clear();
    for (const auto& [id, mission] : _progressMissions) {
        const int32_t group = mission.Proto->isGoal;
        const bool isOffered = (group == Main || group >= Goal) && !_putOff.contains(id);
        if (mission.State == MissionState::Finished && isOffered) _rewards.push_back(id);
    }
    FollowGoal();
    OnMissionChanged.Raise();
}

const ExtMission* BattleMissionManager::CurGoalMission() const
{
    for (const auto& [id, mission] : _progressMissions)
        if (mission.Proto->isGoal == Main && mission.State != MissionState::Completed) return &mission;
    return nullptr;
}

bool BattleMissionManager::CanSubmit() const
{
    return std::ranges::any_of(_progressMissions,
                               [](const auto& each) { return each.second.State == MissionState::Finished; });
}

// --- Trips and rewards

// Nothing has opened beside the map: whoever chooses troops or a policy goes on.
static bool IsPlain()
{
    const Ref<BattleScreen> screen = BattleScreen::Current();
    return !screen || screen->Panel->GetController("state")->GetSelectedIndex() == int(BattleScreen::State::Plain);
}

static bool IsScreenFree()
{
    const auto manager = UIManager::Instance();
    return !manager->IsLoadingBkg() && !manager->Popuping() && !CameraTripManage::Instance()->IsPlayingTrip() &&
           PopGuidePanelManager::Instance()->IsScreenFree() && IsPlain();
}

// Whoever comes back to a battle has seen how his goal began.
static bool IsNewGoal(int32_t mission)
{
    const std::string last = fmt::format("BattleGoal_{}_{}", Session::EnterBattleData->id, Session::RoleId());
    if (Preferences::GetInt(last) == mission) return false;
    Preferences::SetInt(last, mission);
    return true;
}

// Of two goals one after the other, the end of the first comes before the beginning of the next.
void BattleMissionManager::FollowGoal()
{
    const ExtMission* next = CurGoalMission();
    const int32_t id = next ? next->Proto->id : 0;
    if (id == _goal) return;
    if (_goal != 0) _trips.push_back(ExtMission::RowOf(_goal)->successAnim);
    if (next && next->State == MissionState::Unfinished && IsNewGoal(id)) _trips.push_back(next->Proto->startAnim);
    _goal = id;
}

Routine BattleMissionManager::PlayTrips()
{
    for (;;) {
        co_await Until([this] { return !_trips.empty() && IsScreenFree(); });
        const int32_t trip = _trips.front();
        _trips.pop_front();
        if (trip >= 0) CameraTripManage::Instance()->PlayCameraTripByID(trip);
    }
}

// What the player opens or is about to tap comes first, also when an offer stands there already: it comes back.
Routine BattleMissionManager::OfferRewards()
{
    const auto mayOpen = [this] {
        return !_rewards.empty() && IsScreenFree() && !Waiting::IsAny() &&
               (_isAskedFor || PopGuidePanelManager::Instance()->MayInterrupt());
    };
    for (;;) {
        co_await Until(mayOpen);
        const int32_t id = _rewards.front();
        const auto panel = SkeinManager::OpenPanelByScriptName<PanelGoalReached>(ui::Depth::Window);
        _offer = panel;
        _toRead.Begin();
        panel->SetData(*ExtMission::RowOf(id), [id] {
            if (const auto missions = BattleMissionManager::Instance()) missions->SubmitBattleMission({id});
        });
        panel->OnPutOff = [id] {
            if (const auto missions = BattleMissionManager::Instance()) missions->_putOff.insert(id);
        };
        // The window of all missions offers it, too.
        const auto isOver = [&, this] {
            return !panel || !IsScreenFree() || !_progressMissions.contains(id) || _putOff.contains(id);
        };
        co_await Until(isOver);
        _isAskedFor = false;
        if (panel)
            panel->Owner().Destroy();
        else
            std::erase(_rewards, id);
    }
}

bool BattleMissionManager::OfferAims()
{
    if (_offer && _toRead.IsOver()) return false;
    bool isAny = false;
    for (const auto& [id, mission] : _progressMissions) {
        if (mission.State != MissionState::Finished || mission.Proto->isGoal < Goal) continue;
        isAny = true;
        _putOff.erase(id);
    }
    _isAskedFor = isAny;
    Take({});
    return isAny;
}

void BattleMissionManager::SubmitBattleMission(std::vector<int32_t> ids)
{
    Ask<LogicSubmitMissionReq, LogicSubmitMissionRep>(
        this, {.missionIds = ids}, &BattleMissionManager::OnLogicSubmitMissionRep, [this, ids] { OnRefused(ids); });
}

void BattleMissionManager::OnRefused(const std::vector<int32_t>& missions)
{
    _putOff.insert(missions.begin(), missions.end());
    SendSynMissionDataReq();
}

void BattleMissionManager::OnLogicSubmitMissionRep(const LogicSubmitMissionRep::Data& reply)
{
    for (const int32_t id : reply.missionIds) {
        if (_progressMissions.erase(id)) Monitor::ClaimBattleTask(id, ExtMission::RowOf(id)->isGoal);
        Monitor::CompleteBattleMission(id, CurrentBattle::Id());
    }
    Take(reply.curMainMissionList);
}
