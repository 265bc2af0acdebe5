/*
 * Tells a role its honour, goods and alliance at login and on request, and sends a letter with 100
 * diamonds for its first alliance. The login and the poll share the role's Past: the first login
 * has to come before the first poll, as it marks an alliance that was there from the start.
 */
#include "standin/people/Membership.h"

#include "standin/people/Achievements.h"
#include "standin/people/AllianceRecords.h"
#include "standin/people/Letters.h"
#include "standin/world/Feature.h"
#include "standin/world/ScoreLevels.h"

#include <utility>

// What the lobby tells a role of itself and of its alliance, at its login and whenever it asks.

namespace standin {

using namespace qv;

static HonorInfoBean HonorOf(World& world, Role& role)
{
    const LobbyRoleBattlescoreLevel& level = ScoreLevelOf(world, role);
    // Null on the highest level; the next score is then the role's own, so nothing is left to
    // reach.
    const LobbyRoleBattlescoreLevel* next = ScoreLevelAfter(world, level);
    HonorInfoBean honor{._name = level._name,
                        .curScore = ScoreOf(role),
                        .nextScore = next ? next->battlescore : ScoreOf(role),
                        ._scoreIcon = level._icon};
    if (const Alliance* alliance = world.alliances.Of(role.id))
        honor.gangFlagBean = AllianceRecord::FlagOf(world, *alliance);
    return honor;
}

namespace {

struct Past {
    bool hadAlliance = false;
    bool wasHere = false;
};

}

static const Feature membership([](World& world) {
    world.OnPoll([&world](Role& role, LobbySynPoolRep::Data&) {
        // The exchange runs only for a role with an alliance, so the mark is set at the poll that
        // sends the letter. Leaving and joining another brings no second one.
        if (!world.alliances.Of(role.id) || std::exchange(role.Kept<Past>().hadAlliance, true)) return;
        WriteFromHeadquarters(role, "##MAIL_FIRST_ALLIANCE", "##MAIL_FIRST_ALLIANCE_TEXT", {{GT_DIAMOND, 100}});
    });
    world.OnLogin([&world](Role& role, LobbyLoginRep::Data& reply) {
        const Alliance* alliance = world.alliances.Of(role.id);
        reply.honorInfo = HonorOf(world, role);
        Past& past = role.Kept<Past>();
        // One that the role begins with brings nothing.
        if (!std::exchange(past.wasHere, true)) past.hadAlliance = alliance != nullptr;
        // Also true for a role that has joined but not polled since, and it stays true after
        // leaving.
        reply.firstJoinGang = past.hadAlliance || alliance;
        if (!alliance) return;
        reply.gangId = alliance->id;
        reply._gangName = alliance->name;
        reply._badgeId = alliance->badge;
    });
    world.On<LobbySynRoleInfoReq>([&world](const auto&, Role& role, Peer& client) {
        client.Send<LobbySynRoleInfoRep>(DescribeRole(world, role));
    });
});

LobbySynRoleInfoRep::Data DescribeRole(World& world, Role& role)
{
    LobbySynRoleInfoRep::Data described{.gem = role.purse.Count(GT_DIAMOND),
                                        .money = role.purse.Count(GT_GOLD),
                                        .crystal = role.purse.Count(GT_CRYSTAL),
                                        .level = role.rank.level,
                                        .curExp = role.rank.experience,
                                        .maxExp = role.rank.next,
                                        .canReceiveAchievement = CanReceiveAchievement(world, role)};
    const Alliance* alliance = world.alliances.Of(role.id);
    described.honorInfoBean = HonorOf(world, role);
    // Without an alliance these fields keep their defaults.
    if (alliance) {
        described.gangId = alliance->id;
        described._gangName = alliance->name;
        described._gangBadge = alliance->badge;
    }
    return described;
}

}
