/*
 * Works out a role's level and the state of each reward from the server's reply and the config.
 * The constructor gathers the pass's levels and finds the current one; GetReward and GetClaimable
 * derive their answers from that on each call. _levels points into the config table, so its rows
 * must outlive this object.
 */
#include "client/profile/seasons/SeasonPass.h"

#include "client/core/ConfigSets.h"
#include "config/tables/season.h"

#include <algorithm>

SeasonPass::SeasonPass(SeasonRewardListRep::Data given) : _reply(std::move(given))
{
    for (const BattlepassReward& row : Config<TBattlepassReward>()._data)
        if (row.battlepassId == _reply.battlePassId) _levels.push_back(&row);
    if (_levels.empty()) return;
    // The searches below need ascending levels. If these ask for 0, 100 and 250 points, 120 points
    // give level 2 and _nextPoints 250; 300 points give level 3 and still 250.
    std::ranges::sort(_levels, {}, &BattlepassReward::battlepassLv);
    const auto next = std::ranges::find_if(_levels, [this](const auto* at) { return at->activityPoint > Points(); });
    if (next != _levels.begin()) _level = (*std::prev(next))->battlepassLv;
    // Searched by level, as _level stays 1 when even the first row asks for more points than there
    // are.
    const auto above = std::ranges::find_if(_levels, [this](const auto* at) { return at->battlepassLv > _level; });
    _nextPoints = (above == _levels.end() ? _levels.back() : *above)->activityPoint;
}

std::optional<SeasonPass::Reward> SeasonPass::GetReward(const BattlepassReward& at, EBattlepassBuyState track) const
{
    const std::vector<int32_t> goods = config::ReadInts(track == e_free     ? at.rewardFree()
                                                        : track == e_normal ? at.rewardPay()
                                                                            : at.rewardEpic(),
                                                        '|');
    // A reward is written as goods and count; anything else means none on this track.
    if (goods.size() != 2) return {};
    constexpr int32_t Nothing = -1;
    const int32_t* received = _reply.receivedMap.Get(at.battlepassLv); // the highest track that was taken
    Reward reward{.goods = goods[0], .count = goods[1]};
    // A higher purchase opens the lower tracks too. With e_normal bought and e_free received, free
    // is Claimed, normal Claimable and epic Locked.
    if (_level >= at.battlepassLv && BuyState() >= track)
        reward.state = (received ? *received : Nothing) < track ? Reward::Claimable : Reward::Claimed;
    return reward;
}

// A level is listed once, however many of its tracks are open.
std::vector<int32_t> SeasonPass::GetClaimable() const
{
    std::vector<int32_t> claimable;
    for (const BattlepassReward* at : _levels)
        if (std::ranges::any_of(Tracks, [&](auto track) {
                const auto reward = GetReward(*at, track);
                return reward && reward->state == Reward::Claimable;
            }))
            claimable.push_back(at->battlepassLv);
    return claimable;
}
