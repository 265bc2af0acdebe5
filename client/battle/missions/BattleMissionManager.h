#pragma once

#include "client/session/missions/ExtMission.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/bubble.h"

#include <deque>
#include <set>
#include <vector>

// The player's missions on this battlefield. The goals come one after the other; the camera may show where they begin
// and what they have led to. As soon as a goal, or an aim for newcomers, is reached, the player is offered its reward.
class BattleMissionManager : public Component {
public:
    // None outside a battle.
    static Ref<BattleMissionManager> Instance() { return _instance; }

    // In the order in which they came, by id.
    using Missions = Map<int32_t, ExtMission>;
    const Missions& Get() const { return _progressMissions; }
    // The server has told which there are.
    bool IsKnown() const { return _isKnown; }
    Signal<> OnMissionChanged;

    // The goal of the battle, or none.
    const ExtMission* CurGoalMission() const;
    // Some reward waits for the player.
    bool CanSubmit() const;
    // Claims their rewards.
    void SubmitBattleMission(std::vector<int32_t> ids);

    // How many aims newcomers have, whenever the server tells.
    Signal<int32_t> OnBattleGoalChanged;
    // They have reached them all: who leaves the battle gets the reward.
    bool IsGetRewardQuit = false;

    // Of isGoal. Newcomers have aims and last ones.
    enum Group { Main = 1, Minor, Goal, Ultimate };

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
    void FollowGoal();
    Routine PlayTrips();
    Routine OfferRewards();

    static Ref<BattleMissionManager> _instance;
    Missions _progressMissions;
    bool _hasTeachBattleBegun = false;
    bool _isKnown = false;
    double _lastQuestion = 0;
    Timer _nextQuestion;
    // The goal that the player knows of; 0 for none.
    int32_t _goal = 0;
    std::deque<int32_t> _trips;   // that the camera has yet to make
    std::deque<int32_t> _rewards; // missions whose reward is yet to be offered
    std::set<int32_t> _refused;   // whose reward wasn't given: until the next entry only their window offers it
};
