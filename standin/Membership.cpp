/*
 * Registers one feature with two handlers: one adds a role's alliance to the login reply, the
 * other answers LobbySynRoleInfoReq with purse, level and alliance. Both look the alliance up
 * afresh, so a change in world.alliances shows in the next reply and nothing has to be updated
 * here.
 */
#include "protocol/messages/lobby/login.h"
#include "standin/Feature.h"

// What the lobby tells a role of itself and of its alliance, at its login and whenever it asks.

namespace standin {

using namespace qv;

constexpr int32_t Level = 2;

static HonorInfoBean HonorOf(const Alliance& alliance)
{
    return {.gangFlagBean = {._gangIcon = alliance.badge, .scoreLevel = 1, .flagLevel = 1}};
}

static const Feature membership([](World& world) {
    world.OnLogin([&world](Role& role, LobbyLoginRep::Data& reply) {
        const Alliance* alliance = world.alliances.Of(role.id);
        // Without an alliance the gang fields of the reply keep their defaults.
        if (!alliance) return;
        reply.gangId = alliance->id;
        reply._gangName = alliance->name;
        reply._badgeId = alliance->badge;
        reply.honorInfo = HonorOf(*alliance);
    });
    world.On<LobbySynRoleInfoReq>([&world](const auto&, Role& role, Peer& client) {
        // Only the three purse counts differ from role to role; level, curExp and maxExp are the
        // same for each.
        LobbySynRoleInfoRep::Data reply{.gem = role.purse.Count(GT_DIAMOND),
                                        .money = role.purse.Count(GT_MONEY),
                                        .crystal = role.purse.Count(GT_CRYSTAL),
                                        .level = Level,
                                        .curExp = 100,
                                        .maxExp = 250};
        if (const Alliance* alliance = world.alliances.Of(role.id)) {
            reply.gangId = alliance->id;
            reply._gangName = alliance->name;
            reply._gangBadge = alliance->badge;
            reply.honorInfoBean = HonorOf(*alliance);
        }
        client.Send<LobbySynRoleInfoRep>(reply);
    });
});

}
