#include "client/events/draw/RandomdrawPool.h"

#include "client/core/ConfigSets.h"
#include "config/tables/activity.h"

#include <algorithm>

void RandomdrawPool::SetActivity(const RandomActivity& row)
{
    if (activity != &row) isKnown = false;
    activity = &row;
    prizes.clear();
    for (const RandomGoods& prize : Config<TRandomGoods>()._data)
        if (prize.groupId == row.randomGroupId) prizes.push_back(&prize);
}

const RandomGoods* RandomdrawPool::Find(int32_t prizeId) const
{
    const auto found = std::ranges::find(prizes, prizeId, &RandomGoods::id);
    return found == prizes.end() ? nullptr : *found;
}

void RandomdrawPool::Take(const ActivityRandomdrawRes::Data& reply)
{
    drawn = reply.rewardPoolMap;
    held = reply.consumeGoodsOwnMap;
    resets = reply.resetNum;
    isKnown = true;
}

void RandomdrawPool::Take(const DoRandomdrawRes::Data& reply)
{
    drawn = reply.rewardPoolMap;
    held = reply.consumeGoodsOwnMap;
}

int32_t RandomdrawPool::GetLeftCount(const RandomGoods& prize) const
{
    const int32_t* times = drawn.Get(prize.id);
    return prize.num - (times ? *times : 0);
}

int32_t RandomdrawPool::GetLeftCount() const
{
    int32_t left = 0;
    for (const RandomGoods* prize : prizes)
        left += GetLeftCount(*prize);
    return left;
}

int32_t RandomdrawPool::GetFullCount() const
{
    int32_t all = 0;
    for (const RandomGoods* prize : prizes)
        all += prize->num;
    return all;
}

bool RandomdrawPool::IsHaveGrandprize() const
{
    return std::ranges::any_of(
        prizes, [this](const RandomGoods* prize) { return prize->type > 0 && GetLeftCount(*prize) > 0; });
}

bool RandomdrawPool::IsHaveResetNum() const
{
    constexpr int32_t WithoutLimit = -1;
    return activity->reflash == WithoutLimit || activity->reflash > resets;
}

int32_t RandomdrawPool::GetHeld(int32_t goodsId) const
{
    const int32_t* count = held.Get(goodsId);
    return count ? *count : 0;
}
