#include "config/tables/Lists.h"
#include "config/tables/ranking.h"
#include "protocol/messages/lobby/ranklist.h"
#include "standin/events/Rewards.h"
#include "standin/world/Feature.h"

// Rankings that a role is rewarded for, once.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

constexpr int32_t Waits = 1, Taken = 2; // the reward
constexpr int32_t NewcomerDays = 7, OwnPlace = 5;

struct RankingRewards {
    int32_t newcomer = Waits, ladder = Waits;
};

void AnswerNewcomers(World& world)
{
    world.On<LobbyNoobRoleRanklistReq>([](const auto&, Role& role, Peer& client) {
        LobbyRoleRanklistRep::Data reply{.selfRankPosition = OwnPlace, .dyas = NewcomerDays};
        for (int32_t place = 1; place <= 300; place++)
            reply.roleRankListMap[place] = Share(RoleRankListBean{.fluctuate = place % 3 - 1,
                                                                  .roleId = 5000 + place,
                                                                  ._roleName = "Newcomer " + std::to_string(place),
                                                                  ._gangName = "--",
                                                                  .rank = place,
                                                                  .level = 4,
                                                                  .battlescoreLevel = 1,
                                                                  .battlescore = 90000 - 250 * place,
                                                                  .createTime = Now() - place % NewcomerDays * Day});
        RoleRankListBean& own = *reply.roleRankListMap[OwnPlace];
        own.roleId = role.id;
        own._roleName = role.name;
        own.falg = role.Kept<RankingRewards>().newcomer;
        own.createTime = Now() - 8 * Day;
        reply.selfRankInfo = own;
        client.Send<LobbyRoleRanklistRep>(reply);
    });
    const auto levels = std::make_shared<const TDiplomaRankingList>(
        world.content.ReadTable<TDiplomaRankingList>("tdiploma_ranking_list"));
    world.On<LobbyNoobRankRewardReq>([levels](const auto&, Role& role, Peer& client) {
        int32_t& state = role.Kept<RankingRewards>().newcomer;
        if (state != Waits) return client.Send<LobbyNoobRankRewardRep>({.state = 0});
        state = Taken;
        for (const DiplomaRankingList& level : levels->_data)
            if (level.upper <= OwnPlace && OwnPlace <= level.lower)
                Give(role, config::ReadGoods(level.reward(), ';', '|'));
        client.Send<LobbyNoobRankRewardRep>({.state = 1});
    });
}

void AnswerLadder(World& world)
{
    world.On<LobbyRoleScoreIncreaseRanklistReq>([](const auto& request, Role& role, Peer& client) {
        LobbyRoleScoreIncreaseRanklistRep::Data reply{
            .type = request.type, .state = role.Kept<RankingRewards>().ladder, .selfRankPosition = OwnPlace};
        for (int32_t place = 1; place <= 10000; place++)
            reply.roleRankListMap[place] = Share(RoleScoreIncreaseRankListBean{
                .roleId = place == OwnPlace ? role.id : 6000 + place,
                ._roleName = place == OwnPlace ? role.name : "Climber " + std::to_string(place),
                ._gangName = "--",
                .rank = place,
                .level = 12,
                .score = 30000 - 2 * place});
        reply.selfRankInfo = *reply.roleRankListMap[OwnPlace];
        client.Send<LobbyRoleScoreIncreaseRanklistRep>(reply);
    });
    world.On<LobbyRoleActivityRankRewardReq>([](const auto& request, Role& role, Peer& client) {
        int32_t& state = role.Kept<RankingRewards>().ladder;
        if (state == Waits) Give(role, Purse::Goods{{12, 500}, {26, 250}, {2004, 1}});
        state = Taken;
        client.Send<LobbyRoleActivityRankRewardRep>({.rankType = request.rankType, .state = state});
    });
}

}

static const Feature rankings([](World& world) {
    AnswerNewcomers(world);
    AnswerLadder(world);
});

}
