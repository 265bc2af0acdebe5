#include "protocol/messages/lobby/ranklist.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "standin/events/RankRewards.h"
#include "standin/events/Rewards.h"
#include "standin/people/Letters.h"
#include "standin/world/Dates.h"
#include "standin/world/Deeds.h"
#include "standin/world/Feature.h"
#include "standin/world/Looks.h"
#include "standin/world/ReadAnswer.h"
#include "standin/world/ScoreLevels.h"

#include <algorithm>
#include <utility>

// Rankings that a role is rewarded for, once. Veterans were fifth among the newcomers, and have still to take that; on
// the ladder they go on from there. Whoever is new stands where the points of his battles put him.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

constexpr int32_t None = 0, Waits = 1, Taken = 2; // the reward
constexpr int32_t NewcomerDays = 7, PlaceOfVeterans = 5;
constexpr int32_t GroupOfLadder = 4; // among seasons and rewards

// Veterans are newcomers no longer: their place stands.
int32_t EarnedAsNewcomer(const Deeds& deeds)
{
    return deeds.IsVeteran() ? 0 : deeds.now.Of(DeedKind::BattleScore);
}

int32_t EarnedOnLadder(const Deeds& deeds)
{
    constexpr int32_t RankedIsles = 3; // battlefield
    return deeds.now.Of(DeedKind::BattleScore, 0, RankedIsles);
}

// A list of others who never were, each of whom has fewer points than the one before.
struct Ranking {
    int32_t count, most, less;
    int32_t (*earned)(const Deeds& deeds); // since this game began

    int32_t PointsAt(int32_t place) const { return most - less * place; }
    // Veterans begin just before whoever was there.
    int32_t PointsOf(Role& role) const
    {
        const Deeds& deeds = role.Kept<Deeds>();
        return (deeds.IsVeteran() ? PointsAt(PlaceOfVeterans) + 1 : 0) + earned(deeds);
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
constexpr Ranking Newcomers{300, 90000, 250, EarnedAsNewcomer}, Ladder{10000, 30000, 2, EarnedOnLadder};

struct RankingRewards {
    bool newcomer = false, ladder = false; // taken
    bool isTold = false;                   // the newcomer's, by a letter
};

int32_t StateAsNewcomer(Role& role)
{
    return role.Kept<RankingRewards>().newcomer ? Taken : role.Kept<Deeds>().IsVeteran() ? Waits : None;
}

// Whether a season of the ladder has begun, or has been counted, and isn't closed yet.
bool IsSince(std::string (RankActivity::*time)() const, const TRankActivity& seasons)
{
    return std::ranges::any_of(seasons._data, [time](const RankActivity& season) {
        return season.rankId == GroupOfLadder && IsNow((season.*time)(), season.closeTime());
    });
}

// It waits from the season's beginning on: whoever looks at the ladder when the season ends isn't told anew.
int32_t StateOnLadder(Role& role, const TRankActivity& seasons)
{
    if (role.Kept<RankingRewards>().ladder) return Taken;
    return IsSince(&RankActivity::openTime, seasons) && Ladder.PlaceOf(role) > 0 ? Waits : None;
}

// Whoever is there, and all behind him, stand one place further back.
template <class Row>
void Insert(const Row& own, qvio::Map<int32_t, qvio::Shared<Row>>& ranking)
{
    const auto others = std::exchange(ranking, {});
    for (const auto& [place, other] : others) {
        other->rank = place < own.rank ? place : place + 1;
        ranking[other->rank] = other;
    }
    ranking[own.rank] = Share(own);
}

// The role's own row says what is true of it. It stands in the list, too, at its place.
template <class Reply, class Row>
void AddOwn(World& world, Role& role, Row row, Reply& reply)
{
    const Alliance* alliance = world.alliances.Of(role.id);
    row.roleId = role.id;
    row._roleName = role.name;
    row._gangName = alliance ? alliance->name : "--";
    row._head = Looks::Of(role).head;
    row.headFrame = Looks::Of(role).frame;
    row.level = role.rank.level;
    reply.selfRankPosition = row.rank;
    reply.selfRankInfo = row;
    Insert(row, reply.roleRankListMap);
}

RoleRankListBean NewcomerAt(World& world, int32_t place)
{
    return {.fluctuate = place % 3 - 1,
            .roleId = 20000 + place,
            ._roleName = "Newcomer " + std::to_string(place),
            ._gangName = "--",
            ._head = Looks::FirstHead(20000 + place),
            .rank = place,
            .level = 4,
            .battlescoreLevel = ScoreLevelAt(world, Newcomers.PointsAt(place)).level,
            .battlescore = Newcomers.PointsAt(place),
            .createTime = world.begun - place % NewcomerDays * Day};
}

void AnswerNewcomers(World& world)
{
    world.On<LobbyNoobRoleRanklistReq>([&world](const auto&, Role& role, Peer& client) {
        LobbyRoleRanklistRep::Data reply{.dyas = NewcomerDays};
        for (int32_t place = 1; place <= Newcomers.count; place++)
            reply.roleRankListMap[place] = Share(NewcomerAt(world, place));
        if (const int32_t own = Newcomers.PlaceOf(role))
            AddOwn(world, role,
                   RoleRankListBean{.rank = own,
                                    .battlescoreLevel = ScoreLevelOf(world, role).level,
                                    .battlescore = Newcomers.PointsOf(role),
                                    .falg = StateAsNewcomer(role),
                                    .createTime = world.begun - (role.Kept<Deeds>().IsVeteran() ? 8 * Day : 0)},
                   reply);
        client.Send<LobbyRoleRanklistRep>(reply);
    });
    world.OnPoll([](Role& role, LobbySynPoolRep::Data&) {
        if (StateAsNewcomer(role) == Waits && !std::exchange(role.Kept<RankingRewards>().isTold, true))
            WriteFromHeadquarters(role, "##MAIL_NEWCOMER", "##MAIL_NEWCOMER_TEXT", {});
    });
    const auto levels = std::make_shared<const TDiplomaRankingList>(
        world.content.ReadTable<TDiplomaRankingList>("tdiploma_ranking_list"));
    world.On<LobbyNoobRankRewardReq>([levels](const auto&, Role& role, Peer& client) {
        if (StateAsNewcomer(role) != Waits) return client.Send<LobbyNoobRankRewardRep>({.state = 0});
        role.Kept<RankingRewards>().newcomer = true;
        const int32_t place = Newcomers.PlaceOf(role);
        for (const DiplomaRankingList& level : levels->_data)
            if (level.upper <= place && place <= level.lower)
                GiveReward(role, config::ReadGoods(level.reward(), ';', '|'));
        client.Send<LobbyNoobRankRewardRep>({.state = 1});
    });
}

RoleScoreIncreaseRankListBean ClimberAt(int32_t place)
{
    return {.roleId = 30000 + place,
            ._roleName = "Climber " + std::to_string(place),
            ._gangName = "--",
            ._head = Looks::FirstHead(30000 + place),
            .rank = place,
            .level = 12,
            .score = Ladder.PointsAt(place)};
}

void AnswerLadder(World& world)
{
    const auto seasons =
        std::make_shared<const TRankActivity>(world.content.ReadTable<TRankActivity>("trank_activity"));
    world.On<LobbyRoleScoreIncreaseRanklistReq>([&world, seasons](const auto& request, Role& role, Peer& client) {
        LobbyRoleScoreIncreaseRanklistRep::Data reply{
            .type = request.type, .state = StateOnLadder(role, *seasons), .selfRankPosition = -1};
        for (int32_t place = 1; place <= Ladder.count; place++)
            reply.roleRankListMap[place] = Share(ClimberAt(place));
        if (const int32_t own = Ladder.PlaceOf(role))
            AddOwn(world, role, RoleScoreIncreaseRankListBean{.rank = own, .score = Ladder.PointsOf(role)}, reply);
        client.Send<LobbyRoleScoreIncreaseRanklistRep>(reply);
    });
    world.On<LobbyRoleActivityRankRewardReq>([&world, seasons](const auto& request, Role& role, Peer& client) {
        // Until the season has been counted, a better place can be won.
        if (StateOnLadder(role, *seasons) == Waits && IsSince(&RankActivity::endCountTime, *seasons)) {
            GiveReward(role, RankReward(world, GroupOfLadder, Ladder.PlaceOf(role)));
            role.Kept<RankingRewards>().ladder = true;
        }
        client.Send<LobbyRoleActivityRankRewardRep>(
            {.rankType = request.rankType, .state = StateOnLadder(role, *seasons)});
    });
}

// --- Seasons

// Where a role was at the end of those before this one. Whoever is new wasn't there.
std::map<int32_t, RoleRankListBean> PastSeasonsOf(Role& role)
{
    if (!role.Kept<Deeds>().IsVeteran()) return {};
    return {{1, {.rank = 4711, .starId = 1, .star = 2}}, {2, {.rank = 812, .starId = 2, .star = 4}}};
}

// Everybody begins with the lowest rating. Each victory is a star, and five of them are the next rating.
void Rate(RoleRankListBean& row, int32_t victories)
{
    constexpr int32_t Stars = 5, Highest = 4;
    row.starId = std::min(1 + victories / Stars, Highest);
    row.star = std::min(victories - (row.starId - 1) * Stars, Stars);
}

void AnswerSeasons(World& world)
{
    constexpr int32_t Current = 3;
    // Whoever has no place in a season isn't told of its end.
    world.OnLogin([](Role& role, LobbyLoginRep::Data& reply) {
        constexpr int32_t Last = Current - 1;
        reply.seasonRank = PastSeasonsOf(role)[Last].rank;
    });
    // The others are written. In the current season the points of his battles put him among them.
    world.On<LobbyCompetitionRoleRanklistReq>([&world](const auto& request, Role& role, Peer& client) {
        auto reply = ReadAnswer<LobbyRoleRanklistRep, LobbyCompetitionRoleRanklistReq>(world, role, request);
        const auto past = PastSeasonsOf(role);
        if (const auto own = past.find(request.seasonNum); own != past.end()) {
            RoleRankListBean row = own->second;
            row.battlescore = (*reply.roleRankListMap.Get(row.rank))->battlescore;
            AddOwn(world, role, row, reply);
        } else if (request.seasonNum == Current) {
            const int32_t points = ScoreOf(role);
            const auto better = std::ranges::count_if(
                reply.roleRankListMap, [points](const auto& other) { return other.second->battlescore >= points; });
            RoleRankListBean row{.rank = static_cast<int32_t>(better) + 1, .battlescore = points};
            Rate(row, role.Kept<Deeds>().now.Of(DeedKind::WinBattleTimes));
            AddOwn(world, role, row, reply);
        }
        client.Send<LobbyRoleRanklistRep>(reply);
    });
    world.On<LobbyCompetitionRoleRanklistHistoryReq>([&world](const auto& request, Role& role, Peer& client) {
        LobbyCompetitionRoleRanklistHistoryRep::Data reply{.roleId = request.roleId};
        if (request.roleId == role.id)
            for (const auto& [season, row] : PastSeasonsOf(role))
                reply.rankMap[season] = Share(row);
        for (const int32_t season : {1, 2}) {
            const auto ranking =
                ReadAnswer<LobbyRoleRanklistRep, LobbyCompetitionRoleRanklistReq>(world, role, {.seasonNum = season});
            for (const auto& [place, row] : ranking.roleRankListMap)
                if (row->roleId == request.roleId)
                    reply.rankMap[season] =
                        Share(RoleRankListBean{.rank = place, .starId = row->starId, .star = row->star});
        }
        client.Send<LobbyCompetitionRoleRanklistHistoryRep>(reply);
    });
    world.On<LobbySeasonAchievementReq>([](const auto&, Role& role, Peer& client) {
        constexpr int32_t SecondSeason = 51;
        LobbySeasonAchievementRep::Data reply;
        if (role.Kept<Deeds>().IsVeteran())
            reply.seasonAchievements[2] =
                Share(SeasonAchievement{.achievementId = SecondSeason, .rank = 1240, .seasonScore = 830});
        client.Send<LobbySeasonAchievementRep>(reply);
    });
}

}

static const Feature rankings([](World& world) {
    AnswerNewcomers(world);
    AnswerLadder(world);
    AnswerSeasons(world);
});

}
