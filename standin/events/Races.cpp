#include "config/tables/Lists.h"
#include "config/tables/activity.h"
#include "config/tables/ranking.h"
#include "protocol/messages/lobby/ranklist.h"
#include "standin/events/Rewards.h"
#include "standin/world/Feature.h"
#include "standin/world/Refusals.h"

#include <set>

// Activities that rank players. The role was fifth, and has still to take its reward.

namespace standin {

using namespace qv;
using qvio::Share;

struct TakenPrizes : std::set<int32_t> {}; // activities

constexpr int32_t Runners = 60, PlaceInRace = 5;

static RoleRankListBean Runner(const Role& role, int32_t place)
{
    constexpr const char* Names[] = {"Ann",    "Bo",    "Cornelius of the Northern Straits", "Dirk", "Eve",
                                     "Fatima", "Gustav"};
    const bool isOwn = place == PlaceInRace;
    return {.roleId = isOwn ? role.id : 900000 + place,
            ._roleName = isOwn ? role.name : Names[place % std::size(Names)],
            ._gangName = place % 3 ? "Red Wolves" : "--",
            .rank = place,
            .level = 5,
            .battlescore = 1234567 / place};
}

static const Feature races([](World& world) {
    world.On<ActivityRanklistReq>([](const auto& request, Role& role, Peer& client) {
        ActivityRoleRanklistRep::Data reply{.selfRankPosition = PlaceInRace,
                                            .selfRankInfo = Runner(role, PlaceInRace),
                                            .isGetReward = role.Kept<TakenPrizes>().contains(request.activityId)};
        for (int32_t place = 1; place <= Runners; place++)
            reply.roleRankListMap[place] = Share(Runner(role, place));
        client.Send<ActivityRoleRanklistRep>(reply);
    });
    world.On<GetActivityRankRewardtReq>([&world](const auto& request, Role& role, Peer& client) {
        static const auto races = world.content.ReadTable<TActivityRanking>("tactivity_ranking");
        static const auto prizes = world.content.ReadTable<TRankReward>("trank_reward");
        const ActivityRanking* race = races.Get(request.activityId);
        if (!race || !role.Kept<TakenPrizes>().insert(request.activityId).second)
            return client.Send<GetActivityRankRewardtRep>({.code = NothingToClaim});
        for (const RankReward& row : prizes._data) {
            const auto places = config::ReadInts(row._rank, ',');
            if (row.id != race->rewardId || places.size() != 2 || PlaceInRace < places[0] || PlaceInRace > places[1])
                continue;
            Give(role, config::ReadGoods(row._goods, '|', ','));
        }
        client.Send<GetActivityRankRewardtRep>({});
    });
});

}
