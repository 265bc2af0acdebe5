#include "standin/world/Outcome.h"

#include "config/tables/Places.h"
#include "config/tables/battlefield_reward.h"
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

}
