/*
 * Tells the client how a role's battles have ended and hands out the rewards. A battle can be
 * known in two ways: as the role's entry for a battlefield, of which there is one at a time, and
 * as a result with its own number. The poll looks at the entries, the history at both, details and
 * rewards at the results. Taking a reward marks the result first and then frees the battlefield.
 */
#include "protocol/messages/lobby/battle_history.h"
#include "standin/lobby/Lobby.h"
#include "standin/world/Battles.h"
#include "standin/world/Refusals.h"
#include "standin/world/Reminders.h"
#include "standin/world/RoleBattles.h"

#include <algorithm>
#include <utility>

// How the role's battles have ended, and the rewards that wait.

namespace standin {

using namespace qv;
using qvio::Share;

void Lobby::AnswerResults(Answers& answers)
{
    // Worked out anew with each poll, so the reminder ends once no entry is left in the state
    // Ended. No flag has to be reset when a reward is taken.
    world.OnPoll([](Role& role, LobbySynPoolRep::Data& reply) {
        const auto& battles = role.Kept<RoleBattles>().all;
        Remind(reply, Reminder::BattleReward, std::ranges::any_of(battles, [](const auto& each) {
                   return each.second.state == LobbyBattlecopyBean::Ended;
               }));
    });
    answers.On<LobbyBattlefieldHistoryReq>([this](const auto& request, Peer& client) {
        LobbyBattlefieldHistoryRes::Data reply;
        const RoleBattles& battles = BattlesOf(request.roleId);
        // The latest come first. Those that go on are the latest.
        for (const auto& [battlefield, battle] : battles.all)
            if (battle.ended == 0)
                reply.battlefields.push_back(
                    Share(BattlefieldHistoryCard{.id = world.Kept<Battles>().On(battlefield, request.roleId),
                                                 .modelId = battlefield,
                                                 .stopTime = static_cast<int32_t>(Now() / 1000),
                                                 .currState = BattlefieldHistoryCard::NotEnd}));
        // The start is in milliseconds, the duration in seconds: 1,700,000,000,000 and 90 give the
        // stop time 1,700,000,090. A battle given up gets the same mark as one whose reward is
        // taken.
        for (const RoleBattles::Result& result : battles.results)
            reply.battlefields.push_back(Share(
                BattlefieldHistoryCard{.id = result.id,
                                       .modelId = result.battlefield,
                                       .stopTime = static_cast<int32_t>(result.since / 1000) + result.outcome.duration,
                                       .state = result.isTaken || result.isGivenUp,
                                       .currState = BattlefieldHistoryCard::End}));
        client.Send<LobbyBattlefieldHistoryRes>(reply);
    });
    // Nobody records the role's own battles.
    answers.On<LobbySelectSceneHistoryReq>(
        [](const auto&, Peer& client) { client.Send<LobbySelectSceneHistoryRes>({}); });
    answers.On<LobbyBattlefieldHistoryDetailReq>([this](const auto& request, Peer& client) {
        const RoleBattles::Result* result = BattlesOf(request.roleId).Find(request.id);
        if (!result) return Refuse<LobbyBattlefieldHistoryDetailReq>(client, BattleGoesOn);
        const Outcome& outcome = result->outcome;
        LobbyBattlefieldHistoryDetailRes::Data reply{.id = request.id,
                                                     .originalType = result->battlefield,
                                                     .armyNum = outcome.troops,
                                                     .armyNumLimit = outcome.mostTroops,
                                                     .leaderShip = outcome.leadership,
                                                     .leaderShipLimit = outcome.mostLeadership,
                                                     .reward = {.state = result->isTaken},
                                                     .firstWinId = outcome.firstWin};
        outcome.WriteInto(reply);
        client.Send<LobbyBattlefieldHistoryDetailRes>(reply);
    });
    answers.On<LobbyCollectBattlefiledRewardReq>([this](const auto& request, Peer& client) {
        Role& role = world.Make(request.roleId);
        RoleBattles::Result* result = BattlesOf(role.id).Find(request.instanceId);
        // Marks the result as taken before anything is given, so a second request for it ends here
        // without a second reward. The null check has to stand first, as the exchange writes into
        // the result.
        if (!result || std::exchange(result->isTaken, true))
            return client.Send<LobbyCollectBattlefiledRewardRes>({.retCode = BattleIsOver});
        Give(role, result->outcome.reward);
        const RoleBattles& battles = BattlesOf(role.id);
        // The battlefield may hold another battle by now. For the result 7, an entry whose ended
        // is 7 is dropped, while one with 0, which still goes on, or with 8 stays.
        if (const auto button = battles.all.find(result->battlefield);
            button != battles.all.end() && button->second.ended == result->id)
            DropBattle(role.id, result->battlefield);
        client.Send<LobbyCollectBattlefiledRewardRes>({});
    });
}

}
