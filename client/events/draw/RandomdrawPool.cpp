/*
 * Combines the prizes of an activity's group with the lobby's counts of what was drawn, held and
 * reset. SetActivity has to come first, as the other methods rely on its row and prizes; Take then
 * brings the counts.
 */
#include "client/events/draw/RandomdrawPool.h"

#include "client/core/ConfigSets.h"
#include "config/tables/activity.h"

#include <algorithm>

void RandomdrawPool::SetActivity(const RandomActivity& row)
{
    // Setting the same row again keeps the counts valid, so they needn't be fetched anew.
    if (_activity != &row) _isKnown = false;
    _activity = &row;
    _prizes.clear();
    for (const RandomGoods& prize : Config<TRandomGoods>()._data)
        if (prize.groupId == row.randomGroupId) _prizes.push_back(&prize);
}

const RandomGoods* RandomdrawPool::Find(int32_t prizeId) const
{
    const auto found = std::ranges::find(_prizes, prizeId, &RandomGoods::id);
    return found == _prizes.end() ? nullptr : *found;
}

void RandomdrawPool::Take(const ActivityRandomdrawRes::Data& reply)
{
    _drawn = reply.rewardPoolMap;
    _held = reply.consumeGoodsOwnMap;
    _resets = reply.resetNum;
    _isKnown = true;
}

void RandomdrawPool::Take(const DoRandomdrawRes::Data& reply)
{
    // A draw doesn't change the number of resets used, so that stays as it was.
    _drawn = reply.rewardPoolMap;
    _held = reply.consumeGoodsOwnMap;
}

int32_t RandomdrawPool::GetLeftCount(const RandomGoods& prize) const
{
    const int32_t* times = _drawn.Get(prize.id);
    // A prize that the map lacks hasn't been drawn yet. With a stock of 5, 2 drawn leave 3.
    return prize.num - (times ? *times : 0);
}

int32_t RandomdrawPool::GetLeftCount() const
{
    int32_t left = 0;
    for (const RandomGoods* prize : _prizes)
        left += GetLeftCount(*prize);
    return left;
}

int32_t RandomdrawPool::GetFullCount() const
{
    int32_t all = 0;
    for (const RandomGoods* prize : _prizes)
        all += prize->num;
    return all;
}

bool RandomdrawPool::IsHaveGrandprize() const
{
    return std::ranges::any_of(
        _prizes, [this](const RandomGoods* prize) { return prize->type > 0 && GetLeftCount(*prize) > 0; });
}

bool RandomdrawPool::IsHaveResetNum() const
{
    constexpr int32_t WithoutLimit = -1;
    // With reflash 3, a reset is possible after 2 but not after 3; -1 sets no limit.
    return _activity->reflash == WithoutLimit || _activity->reflash > _resets;
}

int32_t RandomdrawPool::GetHeld(int32_t goodsId) const
{
    const int32_t* count = _held.Get(goodsId);
    return count ? *count : 0;
}
