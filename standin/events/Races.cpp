/*
 * Shows a ranking for each race and hands out its prize once. The players come from the general
 * ranking, asked for through its own request, and are given new places and victories here. A
 * role's place follows from whether it is a veteran, and the same check decides what the ranking
 * shows, whether a claim succeeds and whether a poll announces the race.
 */
#include "config/tables/activity.h"
#include "protocol/messages/lobby/ranklist.h"
#include "standin/events/RankRewards.h"
#include "standin/events/Rewards.h"
#include "standin/people/Ranked.h"
#include "standin/world/Deeds.h"
#include "standin/world/Feature.h"
#include "standin/world/ReadAnswer.h"
#include "standin/world/Refusals.h"

#include <set>

// Activities that rank players by their victories: the best of the ranking of all players. Veterans were fifth, and
// have still to take their reward.

namespace standin {

using namespace qv;
using qvio::Share;

// A type of its own, because what a role keeps is looked up by type; a bare set of numbers could
// be mistaken for another.
struct TakenPrizes : std::set<int32_t> {}; // activities

constexpr int32_t Runners = 60, None = 0;

static int32_t PlaceOf(Role& role)
{
    return role.Kept<Deeds>().IsVeteran() ? 5 : None;
}

// Looks only at the place and at what was taken, not at whether the race exists, so the claim
// checks the table first.
static bool HasPrize(Role& role, int32_t race)
{
    return PlaceOf(role) != None && !role.Kept<TakenPrizes>().contains(race);
}

// The race was over before this game began.
static int32_t VictoriesOf(Role& role)
{
    return role.Kept<Deeds>().past.Of(DeedKind::WinBattleTimes);
}

static const Feature races([](World& world) {
    const auto races =
        std::make_shared<const TActivityRanking>(world.content.ReadTable<TActivityRanking>("tactivity_ranking"));
    world.On<ActivityRanklistReq>([&world](const auto& request, Role& role, Peer& client) {
        const int32_t own = PlaceOf(role);
        const auto everybody = HearAnswer<LobbyRoleRanklistRep, LobbyRoleRanklistReq>(world, role, {.roleId = role.id});
        // Takes the player by value, so the general ranking stays as it was received.
        const auto run = [](RoleRankListBean player, int32_t place, int32_t victories) {
            player.rank = place;
            player.battlescore = victories;
            return player;
        };
        // isGetReward is true when there is nothing to take, which includes roles without a place.
        ActivityRoleRanklistRep::Data reply{.selfRankPosition = own,
                                            .selfRankInfo = run(everybody.selfRankInfo, own, VictoriesOf(role)),
                                            .isGetReward = !HasPrize(role, request.activityId)};
        // Places start at 1, so a role with None, which is 0, never replaces a runner. The general
        // ranking must hold all 60 places except the role's own.
        for (int32_t place = 1; place <= Runners; place++)
            reply.roleRankListMap[place] =
                Share(place == own ? reply.selfRankInfo
                                   : run(*everybody.roleRankListMap.at(place), place, VictoriesAt(place)));
        client.Send<ActivityRoleRanklistRep>(reply);
    });
    world.On<GetActivityRankRewardtReq>([&world, races](const auto& request, Role& role, Peer& client) {
        const ActivityRanking* race = races->Get(request.activityId);
        if (!race || !HasPrize(role, race->id)) return client.Send<GetActivityRankRewardtRep>({.code = NothingToClaim});
        // Recorded before the reward is given, so a second claim gets NothingToClaim.
        role.Kept<TakenPrizes>().insert(race->id);
        GiveReward(role, RankReward(world, race->rewardId, PlaceOf(role)));
        client.Send<GetActivityRankRewardtRep>({});
    });
    // A race is named in every poll until its prize is taken.
    world.OnPoll([races](Role& role, LobbySynPoolRep::Data& reply) {
        for (const ActivityRanking& race : races->_data)
            if (HasPrize(role, race.id)) reply.activityPointIds.push_back(race.id);
    });
});

}
