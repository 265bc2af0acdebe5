/*
 * Answers two requests about the season's pass: one tells how far a role has come, the other hands
 * out the rewards of the levels it names. Progress is the number of points goods in the purse, the
 * track follows from what the role has bought, and Pass remembers by level what was taken. Both
 * handlers work out points and track afresh, so a purchase counts from the next request on.
 */
#include "config/tables/season.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/tournament.h"
#include "standin/world/Feature.h"
#include "standin/world/Payments.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// The season's pass: what a role has reached, bought and taken of it.

namespace standin {

using namespace qv;

namespace {

// The order matters: tracks are compared by size, and Nothing has to lie below Free so that an
// untouched level still pays its free reward.
enum Track { Nothing = -1, Free, Normal, Epic };

constexpr int32_t Points = 27; // goods that the season's tasks bring

struct Pass {
    qvio::Map<int32_t, int32_t> received; // by level: the highest track that was taken
};

int32_t TrackOf(Role& role, const Battlepass& pass)
{
    const BoughtItems& bought = role.Kept<BoughtItems>();
    // Epic is looked for first, so it wins if both were bought.
    return bought.contains(pass.payIdEpic) ? Epic : bought.contains(pass.payIdPay) ? Normal : Free;
}

void Add(Purse::Goods& goods, const std::string& reward)
{
    const std::vector<int32_t> parts = config::ReadInts(reward, '|');
    // Equal ids from several levels or tracks add up. Text that doesn't hold exactly an id and a
    // number adds nothing.
    if (parts.size() == 2) goods[parts[0]] += parts[1];
}

const Feature seasonPass([](World& world) {
    const auto passes = std::make_shared<const TBattlepass>(world.content.ReadTable<TBattlepass>("tbattlepass"));
    const auto rewards =
        std::make_shared<const TBattlepassReward>(world.content.ReadTable<TBattlepassReward>("tbattlepass_reward"));
    world.On<SeasonRewardListReq>([passes](const auto&, Role& role, Peer& client) {
        const Pass& pass = role.Kept<Pass>();
        const Battlepass& row = passes->_data.front();
        client.Send<SeasonRewardListRep>({.battlePassId = row.id,
                                          .activityNum = role.purse.Count(Points),
                                          .seasonNum = 1,
                                          .pay = TrackOf(role, row),
                                          .receivedMap = pass.received});
    });
    world.On<SeasonGetRewardReq>([passes, rewards](const auto& request, Role& role, Peer& client) {
        Pass& pass = role.Kept<Pass>();
        const int32_t track = TrackOf(role, passes->_data.front());
        Purse::Goods goods;
        for (const BattlepassReward& row : rewards->_data) {
            const bool isWanted = std::ranges::count(request.rewardId, row.battlepassLv) > 0;
            // The points are compared but not spent, so one balance opens all levels up to it.
            if (!isWanted || role.purse.Count(Points) < row.activityPoint) continue;
            const int32_t* taken = pass.received.Get(row.battlepassLv);
            const int32_t last = taken ? *taken : Nothing;
            // A track pays if it lies above the last one taken and within what the role has. With
            // Free taken (0) and Epic bought since (2), the normal and epic rewards are added, and
            // 2 is stored.
            if (last < Free) Add(goods, row.rewardFree());
            if (last < Normal && track >= Normal) Add(goods, row.rewardPay());
            if (last < Epic && track >= Epic) Add(goods, row.rewardEpic());
            pass.received[row.battlepassLv] = std::max(last, track);
        }
        if (goods.empty()) return Refuse<SeasonGetRewardReq>(client, NothingToClaim);
        Give(role, goods);
        SeasonGetRewardRep::Data reply{.rewardIds = request.rewardId};
        for (const auto& [id, number] : goods)
            reply.rewards.insert(id, number);
        client.Send<SeasonGetRewardRep>(reply);
    });
});

}

}
