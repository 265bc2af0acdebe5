#include "protocol/messages/client/effect.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/role.h"
#include "standin/world/Feature.h"
#include "standin/world/Now.h"
#include "standin/world/Refusals.h"

// Everybody sees what a player feels.

namespace standin {

using namespace qv;

constexpr int32_t Smiles = 2201;        // the goods that they cost
constexpr int64_t EveryMinute = 60'000; // milliseconds

struct Emotes {
    int32_t left = 20;
    int64_t readyAt = 0;
};

static const Feature emotes([](World& world) {
    world.On<QueryExpressionReq>([](const auto&, Role& role, Peer& client) {
        const Emotes& mine = role.Kept<Emotes>();
        client.Send<QueryExpressionRep>(
            {.count = mine.left, .time = std::max<int64_t>(mine.readyAt - Now(), 0), .itemId = Smiles, .itemNum = 1});
    });
    world.On<SendExpressionReq>([&world](const auto& request, Role& role, Peer& client) {
        Emotes& mine = role.Kept<Emotes>();
        if (Now() < mine.readyAt || mine.left == 0 || !role.purse.Pay({{Smiles, 1}}))
            return Refuse<SendExpressionReq>(client, NotNow);
        mine.readyAt = Now() + EveryMinute;
        mine.left--;
        for (auto& [id, other] : world.Roles())
            other.template Tell<SysExpressionRep>({.expressionId = request.expressionId, .id = request.id});
    });
});

}
