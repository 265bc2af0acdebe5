/*
 * Keeps the battle's missions as the server reports them and derives from them what the player is
 * shown. Each list of missions goes through Take, which merges it, rebuilds the queue of rewards,
 * follows the goal and then raises OnMissionChanged. Two routines empty the queues, one playing
 * camera trips and one offering rewards, and both wait for a free screen. Notices from the server
 * carry no missions; they only lead to a new question, at a limited rate. Claims go out through
 * SubmitBattleMission, and their reply ends in Take again.
 */
#include "client/battle/missions/BattleMissionManager.h"

#include "client/battle/missions/CachedMissionData.h"
#include "client/battle/trips/CameraTripManage.h"
#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/Game.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelTaskComplete.h"
#include "client/ui/panels/PopGuidePanelManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/mission.h"
#include "engine/Clock.h"

#include <algorithm>

static constexpr double AskEvery = 2; // seconds, at most

Ref<BattleMissionManager> BattleMissionManager::_instance;

void BattleMissionManager::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<LogicSynMissionDataRep>(this, &BattleMissionManager::OnLogicSynMissionDataRep);
    SocketWorker::AddProtListener<LogicMissionCanSubmitRep>(this, &BattleMissionManager::OnLogicMissionCanSubmitRep);
    SocketWorker::AddProtListener<LogicNoobMissionNumRep>(this, &BattleMissionManager::OnLogicNoobMissionNumRep);
    SocketWorker::AddProtListener<StartTeachBattleRes>(this, &BattleMissionManager::OnStartTeachBattleRes);
    // While the connection was lost, nobody told what has been reached.
    Game::OnEnterWorld.Add(this, [this] {
        // Claims that failed get another chance after each entry.
        _refused.clear();
        // Before the first answer AskUntilAnswered is still asking by itself.
        if (_isKnown) SendSynMissionDataReq();
    });
}

void BattleMissionManager::Start()
{
    StartRoutine(AskUntilAnswered());
    StartRoutine(PlayTrips());
    StartRoutine(OfferRewards());
}

// --- What the server tells

void BattleMissionManager::OnStartTeachBattleRes(const StartTeachBattleRes::Data& reply)
{
    _hasTeachBattleBegun = reply.retCode == 0;
    if (!_hasTeachBattleBegun) UIManager::Instance()->ShowErrorMessage("StartTeachBattleRes Return Error!");
}

Routine BattleMissionManager::AskUntilAnswered()
{
    // A teaching battle has to be started by the server first; any other only needs the
    // connection.
    co_await Until(
        [this] { return Session::IsTeachBattle ? _hasTeachBattleBegun : SocketWorker::Instance()->BattleConnected(); });
    // The pauses grow by ten seconds: 13, 23, 33 and so on. An answer that comes during a pause
    // ends the loop when the pause is over.
    for (int wait = 13; !_isKnown; wait += 10) {
        SendSynMissionDataReq();
        co_await Seconds(wait);
    }
}

void BattleMissionManager::SendSynMissionDataReq()
{
    _lastQuestion = Clock::Now();
    SocketWorker::Instance()->SendProtocol<LogicSynMissionDataReq>({});
}

// The first missions of a battle are not news.
static void LearnBattle(const std::vector<Shared<LogicMissionData>>& missions)
{
    // Marking the first mission makes the battle known, so the test has to stand before the loop
    // and not in it. An empty list marks nothing, and the battle stays unknown until a list with
    // missions comes.
    CachedMissionData& seen = CachedMissionData::Instance();
    if (seen.KnowsBattle()) return;
    for (const auto& mission : missions)
        seen.SetBattleMissionOld(mission->id);
}

void BattleMissionManager::OnLogicSynMissionDataRep(const LogicSynMissionDataRep::Data& reply)
{
    // An answer with an error also ends the asking; the missions then stay as they are.
    _isKnown = true;
    if (reply.retCode != 0) return;
    // These are set before Take, because it raises OnMissionChanged and the listeners should find
    // the new values.
    GoodsManager::ExpRate = reply.expRate;
    ExtMissionTarget::_paramMap = reply.paramMap;
    LearnBattle(reply.curMissionList);
    Take(reply.curMissionList);
}

// Several may come at once.
void BattleMissionManager::OnLogicMissionCanSubmitRep(const LogicMissionCanSubmitRep::Data& notice)
{
    if (Session::IsTeachBattle && !_hasTeachBattleBegun) return;
    // A question that is already waiting will fetch the whole list, so further notices add nothing
    // to it.
    if (!notice.needDisplay || _nextQuestion.IsRunning()) return;
    // With the last question at 100 s, a notice at 100.5 s waits 1.5 s, while one at 105 s waits 0
    // s.
    _nextQuestion = After(std::max(0.0, _lastQuestion + AskEvery - Clock::Now()), [this] { SendSynMissionDataReq(); });
}

void BattleMissionManager::OnLogicNoobMissionNumRep(const LogicNoobMissionNumRep::Data& notice)
{
    OnBattleGoalChanged.Raise(notice.targetNum);
    IsGetRewardQuit = notice.isDoneGoal;
}

void BattleMissionManager::Take(const std::vector<Shared<LogicMissionData>>& missions)
{
    // A mission that is missing from the list is kept; only a successful claim erases one. New
    // ones without a row in the config are left out, so code that looks up the row of a kept
    // mission relies on this.
    for (const auto& mission : missions) {
        if (ExtMission* known = _progressMissions.Get(mission->id))
            known->Update(*mission);
        else if (ExtMission::RowOf(mission->id))
            _progressMissions.insert(mission->id, ExtMission(*mission));
    }
    // One that was closed unclaimed is offered again.
    _rewards.clear();
    // The queue is built anew from the states, so it can't hold duplicates. Finished minor
    // missions aren't put in it; they are claimed from their window.
    for (const auto& [id, mission] : _progressMissions) {
        const int32_t group = mission.Proto->isGoal;
        const bool isOffered = (group == Main || group >= Goal) && !_refused.contains(id);
        if (mission.State == MissionState::Finished && isOffered) _rewards.push_back(id);
    }
    // Rewards for newcomers' aims come before that of the main goal: a queue of Main, Goal,
    // Ultimate becomes Goal, Ultimate, Main. Within each part the order stays.
    std::ranges::stable_partition(_rewards, [](int32_t id) { return ExtMission::RowOf(id)->isGoal != Main; });
    FollowGoal();
    OnMissionChanged.Raise();
}

const ExtMission* BattleMissionManager::CurGoalMission() const
{
    // The first in order of arrival wins. The pointer leads into _progressMissions, from which a
    // claim erases, so don't keep it for later.
    for (const auto& [id, mission] : _progressMissions)
        if (mission.Proto->isGoal == Main && mission.State != MissionState::Completed) return &mission;
    return nullptr;
}

bool BattleMissionManager::CanSubmit() const
{
    // This counts minor missions and refused ones too, so it can be true while _rewards is empty.
    return std::ranges::any_of(_progressMissions,
                               [](const auto& each) { return each.second.State == MissionState::Finished; });
}

// --- Trips and rewards

static bool IsScreenFree()
{
    // Both routines wait for this, which keeps a trip from starting under a popup and a reward
    // from opening during a trip.
    const auto manager = UIManager::Instance();
    return !manager->IsLoadingBkg() && !manager->IsShowGuidePanel() && !manager->Popuping() &&
           !CameraTripManage::Instance()->IsPlayingTrip();
}

// Of two goals one after the other, the end of the first comes before the beginning of the next.
void BattleMissionManager::FollowGoal()
{
    const ExtMission* next = CurGoalMission();
    const int32_t id = next ? next->Proto->id : 0;
    // Lists come often with the same goal, and its trips must be queued only once.
    if (id == _goal) return;
    // From no goal to goal 5 only the start of 5 is queued; from 5 to 6 the success of 5 and then
    // the start of 6; from 6 to none only the success of 6.
    if (_goal != 0) _trips.push_back(ExtMission::RowOf(_goal)->successAnim);
    // A goal that is already reached when it appears gets no opening trip.
    if (next && next->State == MissionState::Unfinished) _trips.push_back(next->Proto->startAnim);
    _goal = id;
}

Routine BattleMissionManager::PlayTrips()
{
    for (;;) {
        co_await Until([this] { return !_trips.empty() && IsScreenFree(); });
        const int32_t trip = _trips.front();
        _trips.pop_front();
        // A negative number stands for no trip; it is taken off the queue and nothing plays.
        if (trip >= 0) CameraTripManage::Instance()->PlayCameraTripByID(trip);
    }
}

// One that was just claimed may be on the list until the server has answered.
Routine BattleMissionManager::OfferRewards()
{
    for (;;) {
        co_await Until([this] { return !_rewards.empty() && IsScreenFree() && !Waiting::IsAny(); });
        const int32_t id = _rewards.front();
        // If the player closes the panel without claiming, the next Take finds the mission still
        // finished and queues it again.
        _rewards.pop_front();
        const auto panel = UIManager::Instance()->AddPopupPanel<PanelTaskComplete>();
        panel->SetData(*ExtMission::RowOf(id), [id] {
            // The manager is looked up at the time of the tap, since the battle may be over by
            // then.
            if (const auto missions = BattleMissionManager::Instance()) missions->SubmitBattleMission({id});
        });
        PopGuidePanelManager::Instance()->AddBattlePopPanel(BattlePopPanelOrder::PanelTaskComplete, &panel->Owner());
        const auto isGone = [panel] { return !panel; };
        // One panel at a time: the next reward waits until this one is gone.
        co_await Until(isGone);
    }
}

void BattleMissionManager::SubmitBattleMission(std::vector<int32_t> ids)
{
    // On failure the ids are remembered, or the next Take would offer the same reward again and
    // again.
    Ask<LogicSubmitMissionReq, LogicSubmitMissionRep>(this, {.missionIds = ids},
                                                      &BattleMissionManager::OnLogicSubmitMissionRep,
                                                      [this, ids] { _refused.insert(ids.begin(), ids.end()); });
}

void BattleMissionManager::OnLogicSubmitMissionRep(const LogicSubmitMissionRep::Data& reply)
{
    for (const int32_t id : reply.missionIds) {
        // Take keeps what a list doesn't mention, so claimed missions have to be erased here,
        // before it runs. The claim is reported only for a mission that was still held.
        if (_progressMissions.erase(id)) Monitor::ClaimBattleTask(id, ExtMission::RowOf(id)->isGoal);
        Monitor::CompleteBattleMission(id, CurrentBattle::Id());
    }
    Take(reply.curMainMissionList);
}
