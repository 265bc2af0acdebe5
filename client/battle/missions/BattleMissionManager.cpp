#include "client/battle/missions/BattleMissionManager.h"

#include "client/core/ResourceLoader.h"
#include "client/core/SocketWorker.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/ErrCodeManager.h"
#include "client/ui/GoodsManager.h"
#include "client/ui/PanelTaskComplete.h"
#include "client/ui/PlayerState.h"
#include "client/ui/PopGuidePanelManager.h"
#include "client/ui/UIManager.h"
#include "config/tables/mission.h"
#include "engine/Clock.h"

#include <algorithm>

static constexpr int32_t Goal = 1;    // of isGoal; those for newcomers have 3 and 4
static constexpr double AskEvery = 2; // seconds, at most

Ref<BattleMissionManager> BattleMissionManager::_instance;

const Mission* BattleMissionManager::RowOf(const LogicMissionData& mission)
{
    return ResourceLoader::GetConfig<TMission>().Get(mission.id);
}

void BattleMissionManager::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<LogicSynMissionDataRep>(this, &BattleMissionManager::OnLogicSynMissionDataRep);
    SocketWorker::AddProtListener<LogicSubmitMissionRep>(this, &BattleMissionManager::OnLogicSubmitMissionRep);
    SocketWorker::AddProtListener<LogicMissionCanSubmitRep>(this, &BattleMissionManager::OnLogicMissionCanSubmitRep);
    SocketWorker::AddProtListener<LogicNoobMissionNumRep>(this, &BattleMissionManager::OnLogicNoobMissionNumRep);
    SocketWorker::AddProtListener<StartTeachBattleRes>(this, &BattleMissionManager::OnStartTeachBattleRes);
}

void BattleMissionManager::Start()
{
    StartRoutine(AskUntilAnswered());
}

// --- What the server tells

void BattleMissionManager::OnStartTeachBattleRes(const StartTeachBattleRes::Data& reply)
{
    hasTeachBattleBegun = reply.retCode == 0;
    if (!hasTeachBattleBegun) UIManager::Instance()->ShowErrorMessage("StartTeachBattleRes Return Error!");
}

Routine BattleMissionManager::AskUntilAnswered()
{
    co_await Until([this] {
        return PlayerState::Current().IsTeachBattle() ? hasTeachBattleBegun
                                                      : SocketWorker::Instance()->BattleConnected();
    });
    for (int wait = 13; !isAnswered; wait += 10) {
        SendSynMissionDataReq();
        co_await Seconds(wait);
    }
}

void BattleMissionManager::SendSynMissionDataReq()
{
    lastQuestion = Clock::Now();
    SocketWorker::Instance()->SendProtocol<LogicSynMissionDataReq>({});
}

void BattleMissionManager::OnLogicSynMissionDataRep(const LogicSynMissionDataRep::Data& reply)
{
    isAnswered = true;
    if (reply.retCode != 0) return;
    GoodsManager::ExpRate = reply.expRate;
    _paramMap = reply.paramMap;
    Take(reply.curMissionList);
}

// Several may come at once.
void BattleMissionManager::OnLogicMissionCanSubmitRep(const LogicMissionCanSubmitRep::Data& notice)
{
    if (!notice.needDisplay || nextQuestion.IsRunning()) return;
    nextQuestion = After(std::max(0.0, lastQuestion + AskEvery - Clock::Now()), [this] { SendSynMissionDataReq(); });
}

void BattleMissionManager::OnLogicNoobMissionNumRep(const LogicNoobMissionNumRep::Data& notice)
{
    OnBattleGoalChanged.Raise(notice.targetNum);
    IsGetRewardQuit = notice.isDoneGoal;
}

void BattleMissionManager::Take(const std::vector<Shared<LogicMissionData>>& missions)
{
    for (const auto& mission : missions)
        if (RowOf(*mission)) _progressMissions[mission->id] = mission;
    OnMissionChanged.Raise();
    OfferReward();
}

const LogicMissionData* BattleMissionManager::CurGoalMission() const
{
    for (const auto& [id, mission] : _progressMissions)
        if (RowOf(*mission)->isGoal == Goal) return mission.get();
    return nullptr;
}

const ParamListBean* BattleMissionManager::ParamsOf(int32_t mission) const
{
    const Shared<ParamListBean>* params = _paramMap.Get(mission);
    return params ? params->get() : nullptr;
}

static bool Waits(const BattleMissionManager::Missions::Entry& mission)
{
    return mission.second->state == BattleMissionManager::Finished;
}

bool BattleMissionManager::CanSubmit() const
{
    return std::ranges::any_of(_progressMissions, Waits);
}

// --- Rewards

void BattleMissionManager::OfferReward()
{
    UIManager::Instance()->WhenFree("mission", [this, self = Ref(this)] {
        if (!self) return;
        const auto waits = std::ranges::find_if(_progressMissions, [this](const auto& each) {
            const int32_t kind = RowOf(*each.second)->isGoal;
            return Waits(each) && (kind == Goal || kind >= 3) && !offered.contains(each.first);
        });
        if (waits != _progressMissions.end()) Offer(*waits->second);
    });
}

bool BattleMissionManager::OfferNextReward()
{
    const auto waits = std::ranges::find_if(_progressMissions, Waits);
    if (waits == _progressMissions.end()) return false;
    Offer(*waits->second);
    return true;
}

void BattleMissionManager::Offer(const LogicMissionData& mission)
{
    offered.insert(mission.id);
    const auto panel = UIManager::Instance()->AddPopupPanel<PanelTaskComplete>();
    panel->SetData(*RowOf(mission), [id = mission.id] {
        if (const auto missions = BattleMissionManager::Instance()) missions->SubmitBattleMission(id);
    });
    PopGuidePanelManager::Instance()->AddBattlePopPanel(BattlePopPanelOrder::PanelTaskComplete, &panel->Owner());
}

void BattleMissionManager::SubmitBattleMission(int32_t id)
{
    UIManager::Instance()->BeginWaiting();
    SocketWorker::Instance()->SendProtocol<LogicSubmitMissionReq>({.missionIds = {id}});
}

void BattleMissionManager::OnLogicSubmitMissionRep(const LogicSubmitMissionRep::Data& reply)
{
    UIManager::Instance()->EndWaiting();
    if (reply.retCode != 0) {
        offered.clear(); // the reward still waits
        return ErrCodeManager::ShowServerError(reply.retCode);
    }
    for (const int32_t id : reply.missionIds) {
        if (_progressMissions.Get(id))
            Monitor::ClaimBattleTask(id, ResourceLoader::GetConfig<TMission>().Get(id)->isGoal);
        Monitor::CompleteBattleMission(id, Session::EnterBattleData->battleId);
        _progressMissions.erase(id);
    }
    Take(reply.curMainMissionList);
}
