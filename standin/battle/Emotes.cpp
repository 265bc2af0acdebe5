/*
 * Lets players show expressions to everybody in their battle, with a limit for the day, a pause
 * after each and a price in goods. Both requests go through EmotesOf, which keeps the counters
 * with the role and starts them afresh on a new day.
 */
#include "protocol/messages/client/effect.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/role.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Now.h"
#include "standin/world/Refusals.h"

// Everybody in the battle sees what a player feels.

namespace standin {

using namespace qv;

constexpr int32_t Smiles = 2201;        // the goods that they cost
constexpr int64_t EveryMinute = 60'000; // milliseconds

// Of a role, in all its battles of a day.
struct Emotes {
    int64_t day = 0;
    int32_t left = 20;
    int64_t readyAt = 0;
};

static Emotes& EmotesOf(const Player& player)
{
    auto& emotes = player.role.Kept<Emotes>();
    // The new value also clears readyAt, so a pause doesn't reach into the next day.
    if (emotes.day != Now() / Day) emotes = {.day = Now() / Day};
    return emotes;
}

static const BattleFeature emotes([](BattleServer& server) {
    server.On<QueryExpressionReq>([](const auto&, Player& player, Peer& client) {
        const Emotes& mine = EmotesOf(player);
        client.Send<QueryExpressionRep>(
            {.count = mine.left, .time = std::max<int64_t>(mine.readyAt - Now(), 0), .itemId = Smiles, .itemNum = 1});
    });
    server.On<SendExpressionReq>([](const auto& request, Player& player, Peer& client) {
        Emotes& mine = EmotesOf(player);
        const bool isReady = Now() >= mine.readyAt && mine.left > 0;
        // Pay comes last: during a pause, or with none left, nothing is taken. Zero means that
        // there is no refusal, and only then do the counters change.
        if (const int32_t refusal = isReady ? Pay(player, {{Smiles, 1}}) : int32_t{NotNow})
            return Refuse<SendExpressionReq>(client, refusal);
        mine.readyAt = Now() + EveryMinute;
        mine.left--;
        for (const auto& [id, other] : player.battle.players)
            other.template Tell<SysExpressionRep>({.expressionId = request.expressionId, .id = request.id});
    });
});

}
