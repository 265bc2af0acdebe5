#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/bubble.h"
#include "protocol/messages/ls/mission.h"

#include <set>

namespace qv {
struct Mission;
}

// The player's missions on this battlefield. As soon as the goal of the battle, or one for newcomers, is reached, the
// player is offered its reward.
class BattleMissionManager : public Component {
public:
    // None outside a battle.
    static Ref<BattleMissionManager> Instance() { return _instance; }

    // In the order in which they came, by id.
    using Missions = Map<int32_t, Shared<LogicMissionData>>;
    const Missions& Get() const { return _progressMissions; }
    Event<> OnMissionChanged;

    // The goal of the battle, or none.
    const LogicMissionData* CurGoalMission() const;
    // Some reward waits for the player.
    bool CanSubmit() const;
    void SubmitBattleMission(int32_t id);
    // Offers one that waits, however often it was offered before. False when none does.
    bool OfferNextReward();

    // How many aims newcomers have, whenever the server tells.
    Event<int32_t> OnBattleGoalChanged;
    // They have reached them all: who leaves the battle gets the reward.
    bool IsGetRewardQuit = false;

    // Names and places of a mission's targets; none when they have no names.
    const ParamListBean* ParamsOf(int32_t mission) const;

    enum MissionState { Unfinished, Finished, Completed };
    static const Mission* RowOf(const LogicMissionData& mission);

protected:
    void OnCreate() override;
    void Start() override;

private:
    Routine AskUntilAnswered();
    void SendSynMissionDataReq();
    void OnLogicSynMissionDataRep(const LogicSynMissionDataRep::Data& reply);
    void OnLogicSubmitMissionRep(const LogicSubmitMissionRep::Data& reply);
    void OnLogicMissionCanSubmitRep(const LogicMissionCanSubmitRep::Data& notice);
    void Take(const std::vector<Shared<LogicMissionData>>& missions);
    void OnLogicNoobMissionNumRep(const LogicNoobMissionNumRep::Data& notice);
    void OnStartTeachBattleRes(const StartTeachBattleRes::Data& reply);
    void OfferReward();
    void Offer(const LogicMissionData& mission);

    static Ref<BattleMissionManager> _instance;
    Missions _progressMissions;
    Map<int32_t, Shared<ParamListBean>> _paramMap;
    bool hasTeachBattleBegun = false;
    std::set<int32_t> offered;
    bool isAnswered = false;
    double lastQuestion = 0;
    Timer nextQuestion;
};
