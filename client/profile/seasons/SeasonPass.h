#pragma once

#include "protocol/messages/lobby/tournament.h"

#include "client/names.h"

#include <array>
#include <optional>
#include <vector>

namespace qv {
struct BattlepassReward;
}

// How far a role has come on a season's pass: levels that season points reach, each with a reward for everybody and two
// for those who have bought them.
class SeasonPass {
public:
    SeasonPass() = default;
    explicit SeasonPass(SeasonRewardListRep::Data reply);

    enum EBattlepassBuyState { e_free, e_normal, e_epic }; // also the track that it opens
    static constexpr std::array Tracks{e_free, e_normal, e_epic};
    int32_t BuyState() const { return _reply.pay; }

    const std::vector<const BattlepassReward*>& Levels() const { return _levels; } // from the lowest
    int32_t Level() const { return _level; }
    int32_t Points() const { return _reply.activityNum; }
    // At which the next level is reached; at the last one, those that it took.
    int32_t NextPoints() const { return _nextPoints; }

    struct Reward {
        int32_t goods = 0, count = 0;
        enum State { Locked, Claimed, Claimable } state = Locked;
    };
    std::optional<Reward> GetReward(const BattlepassReward& at, EBattlepassBuyState track) const;
    // The levels with something to claim.
    std::vector<int32_t> GetClaimable() const;

private:
    SeasonRewardListRep::Data _reply;
    std::vector<const BattlepassReward*> _levels;
    int32_t _level = 1;
    int32_t _nextPoints = 0;
};
