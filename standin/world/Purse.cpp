/*
 * Counts a role's goods, keeps no entry for those that run out, and calls onChange after taking or
 * adding.
 */
#include "standin/world/Purse.h"

#include <algorithm>
#include <limits>

namespace standin {

int32_t Purse::Count(int32_t id) const
{
    const auto found = goods.find(id);
    return found == goods.end() ? 0 : found->second;
}

int32_t Purse::FindLacking(const Goods& cost) const
{
    for (const auto& [id, number] : cost)
        if (number < 0 || Count(id) < number) return id;
    return 0;
}

void Purse::Set(int32_t id, int32_t number)
{
    goods.erase(id);
    if (number > 0) goods[id] = number;
}

void Purse::Take(const Goods& cost)
{
    // Nothing here checks that there is enough; FindLacking must have returned 0 for the same
    // cost.
    for (const auto& [id, number] : cost)
        if (number > 0 && (goods[id] -= number) == 0) goods.erase(id);
    if (onChange) onChange();
}

void Purse::Add(const Goods& more)
{
    constexpr int64_t most = std::numeric_limits<int32_t>::max();
    // Added in 64 bits and capped, so a full count stays at the maximum instead of overflowing.
    for (const auto& [id, number] : more)
        if (number > 0) goods[id] = static_cast<int32_t>(std::min(most, int64_t{Count(id)} + number));
    if (onChange) onChange();
}

}
