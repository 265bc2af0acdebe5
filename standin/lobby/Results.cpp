#include "protocol/messages/lobby/battle_history.h"
#include "standin/lobby/Battles.h"
#include "standin/lobby/Lobby.h"
#include "standin/world/Refusals.h"
#include "standin/world/Reminders.h"
#include "standin/world/RoleBattles.h"

#include <algorithm>
#include <optional>

// How the role's battles have ended, and the rewards that wait.

namespace standin {

using namespace qv;
using qvio::Share;

struct EndedBattle {
    int32_t battlefield;
    Outcome outcome;
};

// None when no such battle of the role has ended, or its reward was taken.
static std::optional<EndedBattle> FindEnded(Role& role, int32_t id)
{
    for (const auto& [battlefield, battle] : role.Kept<RoleBattles>().all)
        if (Battles::On(battlefield, role.id) == id && battle.state == LobbyBattlecopyBean::Ended)
            return EndedBattle{battlefield, battle.outcome};
    return {};
}

// In seconds since 1970 (UTC).
static int32_t EndOf(const RoleBattles::One& battle)
{
    return static_cast<int32_t>(battle.since / 1000) + battle.outcome.duration;
}

static void Promote(Role::Rank& rank, const TLobbyRoleLevel& ranks)
{
    const LobbyRoleLevel* next = ranks.Get(rank.level + 1);
    if (!next || rank.experience < rank.next) return;
    rank = {next->level, rank.experience - rank.next, next->exp};
    Promote(rank, ranks);
}

void Lobby::AnswerResults(Answers& answers)
{
    world.OnPoll([](Role& role, LobbySynPoolRep::Data& reply) {
        const auto& battles = role.Kept<RoleBattles>().all;
        Remind(reply, Reminder::BattleReward, std::ranges::any_of(battles, [](const auto& each) {
                   return each.second.state == LobbyBattlecopyBean::Ended;
               }));
    });
    answers.On<LobbyBattlefieldHistoryReq>([this](const auto& request, Peer& client) {
        LobbyBattlefieldHistoryRes::Data reply;
        for (const auto& [battlefield, battle] : BattlesOf(request.roleId).all) {
            const bool hasEnded = battle.state == LobbyBattlecopyBean::Ended;
            reply.battlefields.push_back(Share(BattlefieldHistoryCard{.id = Battles::On(battlefield, request.roleId),
                                                                      .modelId = battlefield,
                                                                      .stopTime = hasEnded ? EndOf(battle) : 0,
                                                                      .state = false,
                                                                      .currState = hasEnded}));
        }
        client.Send<LobbyBattlefieldHistoryRes>(reply);
    });
    answers.On<LobbyBattlefieldHistoryDetailReq>([this](const auto& request, Peer& client) {
        const auto ended = FindEnded(world.Make(request.roleId), request.id);
        const Outcome outcome = ended ? ended->outcome : Outcome();
        LobbyBattlefieldHistoryDetailRes::Data reply{.id = request.id,
                                                     .originalType =
                                                         ended ? ended->battlefield : Battles::FirstBattlefield,
                                                     .armyNum = outcome.troops,
                                                     .armyNumLimit = outcome.mostTroops,
                                                     .leaderShip = outcome.leadership,
                                                     .leaderShipLimit = outcome.mostLeadership,
                                                     .reward = {.state = !ended}};
        outcome.WriteInto(reply);
        client.Send<LobbyBattlefieldHistoryDetailRes>(reply);
    });
    answers.On<LobbyCollectBattlefiledRewardReq>([this](const auto& request, Peer& client) {
        Role& role = world.Make(request.roleId);
        const auto ended = FindEnded(role, request.instanceId);
        if (!ended) return client.Send<LobbyCollectBattlefiledRewardRes>({.retCode = BattleIsOver});
        role.purse.Add({{GT_MONEY, ended->outcome.Money()}, {Outcome::Goods, Outcome::Count}});
        role.rank.experience += ended->outcome.experience;
        Promote(role.rank, ranks);
        DropBattle(role.id, ended->battlefield);
        client.Send<LobbyCollectBattlefiledRewardRes>({});
    });
}

}
