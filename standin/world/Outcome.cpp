/*
 * Looks up what a battlefield pays for a rank, taking the first row that fits and giving nothing
 * if none does, and turns a result into a grade.
 */
#include "standin/world/Outcome.h"

#include "config/tables/Places.h"
#include "config/tables/battlefield_reward.h"
#include "protocol/messages/lobby/battle_history.h"
#include "standin/world/Published.h"

namespace standin {

using namespace qv;

Purse::Goods Outcome::RewardFor(const Published& content, int32_t battlefield, int32_t rank)
{
    const auto rows = content.ReadTable<TBattlefieldReward>("tbattlefield_reward");
    for (const BattlefieldReward& row : rows._data) {
        if (row.id != battlefield || !config::Places::Read(row._rank).Has(rank)) continue;
        Purse::Goods reward;
        for (const auto& [id, count] : row.Goods())
            reward[id] = count;
        return reward;
    }
    return {};
}

int32_t Outcome::Grade() const
{
    using Reward = LobbyReward;
    constexpr int32_t Grades[] = {Reward::S, Reward::A, Reward::B, Reward::C, Reward::D, Reward::E};
    // Each result has two neighbouring grades, and a tie in troops takes the lower: Won with 31
    // against 14 gives index 2, B.
    return Grades[2 * (result - Champion) + (victories > lost ? 0 : 1)];
}

}
