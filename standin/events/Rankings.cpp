#include "protocol/messages/lobby/ranklist.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "standin/events/RankRewards.h"
#include "standin/events/Rewards.h"
#include "standin/world/Deeds.h"
#include "standin/world/Feature.h"

#include <algorithm>

// Rankings that a role is rewarded for, once. Veterans were fifth, and have still to take that. Whoever is new stands
// where the points of his battles put him.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

constexpr int32_t None = 0, Waits = 1, Taken = 2; // the reward
constexpr int32_t NewcomerDays = 7, PlaceOfVeterans = 5;

// A list of others who never were, each of whom has fewer points than the one before.
struct Ranking {
    int32_t count, most, less;

    int32_t PointsAt(int32_t place) const { return most - less * place; }
    int32_t PointsOf(Role& role) const
    {
        const Deeds& deeds = role.Kept<Deeds>();
        return deeds.IsVeteran() ? PointsAt(PlaceOfVeterans) : deeds.now.Of(DeedKind::BattleScore);
    }
    // 0 without points.
    int32_t PlaceOf(Role& role) const
    {
        const int32_t points = PointsOf(role);
        int32_t place = points > 0 ? 1 : 0;
        while (place > 0 && place <= count && PointsAt(place) > points)
            ++place;
        return place;
    }
};
constexpr Ranking Newcomers{300, 90000, 250}, Ladder{10000, 30000, 2};

struct RankingRewards {
    bool newcomer = false, ladder = false; // taken
};

int32_t StateOf(Role& role, bool isTaken)
{
    return isTaken ? Taken : role.Kept<Deeds>().IsVeteran() ? Waits : None;
}

std::string GangNameOf(World& world, const Role& role)
{
    const Alliance* alliance = world.alliances.Of(role.id);
    return alliance ? alliance->name : "--";
}

RoleRankListBean NewcomerAt(int32_t place)
{
    return {.fluctuate = place % 3 - 1,
            .roleId = 5000 + place,
            ._roleName = "Newcomer " + std::to_string(place),
            ._gangName = "--",
            .rank = place,
            .level = 4,
            .battlescoreLevel = 1,
            .battlescore = Newcomers.PointsAt(place),
            .createTime = Now() - place % NewcomerDays * Day};
}

void AnswerNewcomers(World& world)
{
    world.On<LobbyNoobRoleRanklistReq>([&world](const auto&, Role& role, Peer& client) {
        const int32_t own = Newcomers.PlaceOf(role);
        LobbyRoleRanklistRep::Data reply{.selfRankPosition = own, .dyas = NewcomerDays};
        for (int32_t place = 1; place <= Newcomers.count; place++)
            reply.roleRankListMap[place] = Share(NewcomerAt(place));
        if (own > 0) {
            reply.selfRankInfo = {.roleId = role.id,
                                  ._roleName = role.name,
                                  ._gangName = GangNameOf(world, role),
                                  .rank = own,
                                  .level = role.rank.level,
                                  .battlescore = Newcomers.PointsOf(role),
                                  .falg = StateOf(role, role.Kept<RankingRewards>().newcomer),
                                  .createTime = Now() - (role.Kept<Deeds>().IsVeteran() ? 8 * Day : 0)};
            reply.roleRankListMap[own] = Share(reply.selfRankInfo);
        }
        client.Send<LobbyRoleRanklistRep>(reply);
    });
    const auto levels = std::make_shared<const TDiplomaRankingList>(
        world.content.ReadTable<TDiplomaRankingList>("tdiploma_ranking_list"));
    world.On<LobbyNoobRankRewardReq>([levels](const auto&, Role& role, Peer& client) {
        bool& isTaken = role.Kept<RankingRewards>().newcomer;
        if (StateOf(role, isTaken) != Waits) return client.Send<LobbyNoobRankRewardRep>({.state = 0});
        isTaken = true;
        const int32_t place = Newcomers.PlaceOf(role);
        for (const DiplomaRankingList& level : levels->_data)
            if (level.upper <= place && place <= level.lower) GiveReward(role, config::ReadGoods(level.reward(), ';', '|'));
        client.Send<LobbyNoobRankRewardRep>({.state = 1});
    });
}

RoleScoreIncreaseRankListBean ClimberAt(int32_t place)
{
    return {.roleId = 6000 + place,
            ._roleName = "Climber " + std::to_string(place),
            ._gangName = "--",
            .rank = place,
            .level = 12,
            .score = Ladder.PointsAt(place)};
}

void AnswerLadder(World& world)
{
    constexpr int32_t RewardsOfLadder = 4; // group
    world.On<LobbyRoleScoreIncreaseRanklistReq>([&world](const auto& request, Role& role, Peer& client) {
        const int32_t own = Ladder.PlaceOf(role);
        LobbyRoleScoreIncreaseRanklistRep::Data reply{.type = request.type,
                                                      .state = StateOf(role, role.Kept<RankingRewards>().ladder),
                                                      .selfRankPosition = own > 0 ? own : -1};
        for (int32_t place = 1; place <= Ladder.count; place++)
            reply.roleRankListMap[place] = Share(ClimberAt(place));
        if (own > 0) {
            reply.selfRankInfo = {.roleId = role.id,
                                  ._roleName = role.name,
                                  ._gangName = GangNameOf(world, role),
                                  .rank = own,
                                  .level = role.rank.level,
                                  .score = Ladder.PointsOf(role)};
            reply.roleRankListMap[own] = Share(reply.selfRankInfo);
        }
        client.Send<LobbyRoleScoreIncreaseRanklistRep>(reply);
    });
    world.On<LobbyRoleActivityRankRewardReq>([&world](const auto& request, Role& role, Peer& client) {
        bool& isTaken = role.Kept<RankingRewards>().ladder;
        if (StateOf(role, isTaken) == Waits) {
            GiveReward(role, RankReward(world, RewardsOfLadder, Ladder.PlaceOf(role)));
            isTaken = true;
        }
        client.Send<LobbyRoleActivityRankRewardRep>({.rankType = request.rankType, .state = StateOf(role, isTaken)});
    });
}

// Those of the invented players are written.
void AnswerPastSeasons(World& world)
{
    world.On<LobbyCompetitionRoleRanklistHistoryReq>([](const auto&, Role& role, Peer& client) {
        LobbyCompetitionRoleRanklistHistoryRep::Data reply{.roleId = role.id};
        if (role.Kept<Deeds>().IsVeteran())
            reply.rankMap = {{1, Share(RoleRankListBean{.rank = 4711, .starId = 1, .star = 2})},
                             {2, Share(RoleRankListBean{.rank = 812, .starId = 3, .star = 4})}};
        client.Send<LobbyCompetitionRoleRanklistHistoryRep>(reply);
    });
    world.On<LobbySeasonAchievementReq>([](const auto&, Role& role, Peer& client) {
        constexpr int32_t SeasonSoldier = 41;
        LobbySeasonAchievementRep::Data reply;
        if (role.Kept<Deeds>().IsVeteran())
            reply.seasonAchievements[2] =
                Share(SeasonAchievement{.achievementId = SeasonSoldier, .rank = 1240, .seasonScore = 830});
        client.Send<LobbySeasonAchievementRep>(reply);
    });
}

}

static const Feature rankings([](World& world) {
    AnswerNewcomers(world);
    AnswerLadder(world);
    AnswerPastSeasons(world);
});

}
