#include "config/tables/activity.h"
#include "protocol/messages/lobby/ranklist.h"
#include "standin/events/RankRewards.h"
#include "standin/events/Rewards.h"
#include "standin/world/Deeds.h"
#include "standin/world/Feature.h"
#include "standin/world/Refusals.h"

#include <set>

// Activities that rank players by their victories. Veterans were fifth, and have still to take their reward.

namespace standin {

using namespace qv;
using qvio::Share;

struct TakenPrizes : std::set<int32_t> {}; // activities

constexpr int32_t Runners = 60, None = 0;

static int32_t PlaceOf(Role& role)
{
    return role.Kept<Deeds>().IsVeteran() ? 5 : None;
}

static int32_t VictoriesOf(Role& role)
{
    return role.Kept<Deeds>().Ever(DeedKind::WinBattleTimes);
}

static RoleRankListBean Runner(Role& role, int32_t place)
{
    constexpr const char* Names[] = {"Ann", "Bo", "Cornelius North", "Dirk", "Eve", "Fatima", "Gustav"};
    const bool isOwn = place == PlaceOf(role);
    return {.roleId = isOwn ? role.id : 900000 + place,
            ._roleName = isOwn ? role.name : Names[place % std::size(Names)],
            ._gangName = place % 3 ? "Red Wolves" : "--",
            .rank = place,
            .level = 5,
            .battlescore = isOwn ? VictoriesOf(role) : 1050 / place};
}

static const Feature races([](World& world) {
    world.On<ActivityRanklistReq>([](const auto& request, Role& role, Peer& client) {
        const int32_t own = PlaceOf(role);
        ActivityRoleRanklistRep::Data reply{
            .selfRankPosition = own,
            .selfRankInfo = {.roleId = role.id, ._roleName = role.name, .battlescore = VictoriesOf(role)},
            .isGetReward = own == None || role.Kept<TakenPrizes>().contains(request.activityId)};
        if (own != None) reply.selfRankInfo = Runner(role, own);
        for (int32_t place = 1; place <= Runners; place++)
            reply.roleRankListMap[place] = Share(Runner(role, place));
        client.Send<ActivityRoleRanklistRep>(reply);
    });
    world.On<GetActivityRankRewardtReq>([&world](const auto& request, Role& role, Peer& client) {
        static const auto races = world.content.ReadTable<TActivityRanking>("tactivity_ranking");
        const ActivityRanking* race = races.Get(request.activityId);
        if (!race || PlaceOf(role) == None || !role.Kept<TakenPrizes>().insert(request.activityId).second)
            return client.Send<GetActivityRankRewardtRep>({.code = NothingToClaim});
        GiveReward(role, RankReward(world, race->rewardId, PlaceOf(role)));
        client.Send<GetActivityRankRewardtRep>({});
    });
});

}
