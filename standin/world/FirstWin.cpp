/*
 * Finds the row that raises the reward of a first victory, and applies it. FirstWinOf gives the
 * row's id, which Multiply takes. The id must be fetched before the victory is counted in Deeds,
 * or the role seems to have won already.
 */
#include "standin/world/FirstWin.h"

#include "config/tables/Lists.h"
#include "config/tables/battlefield_reward.h"
#include "standin/world/Dates.h"
#include "standin/world/Deeds.h"

#include <algorithm>

namespace standin {

using namespace qv;

int32_t FirstWinOf(const World& world, Role& role, int32_t battlefield)
{
    // Victories in `past` don't count here.
    if (role.Kept<Deeds>().now.Of(DeedKind::WinBattleTimes, 0, battlefield) > 0) return 0;
    const auto rows = world.content.ReadTable<TBattlefieldFirstWin>("tbattlefield_first_win");
    const auto row = std::ranges::find_if(rows._data, [battlefield](const BattlefieldFirstWin& each) {
        return each.battlefieldId == battlefield && IsNow(each.startTime(), each.endTime());
    });
    return row == rows._data.end() ? 0 : row->id;
}

void Multiply(const World& world, int32_t firstWin, Purse::Goods& reward)
{
    const auto rows = world.content.ReadTable<TBattlefieldFirstWin>("tbattlefield_first_win");
    const BattlefieldFirstWin* row = rows.Get(firstWin);
    if (!row) return;
    // Only goods already in the reward grow: with a multiple of 2, 100 become 200, and none are
    // added.
    for (const int32_t id : config::ReadInts(row->goodsId(), '|'))
        if (const auto goods = reward.find(id); goods != reward.end()) goods->second *= row->multiple;
}

}
