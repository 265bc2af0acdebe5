#include "config/tables/season.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/freefight.h"
#include "standin/world/Feature.h"
#include "standin/world/RoleBattles.h"

#include <utility>

// Battles for which players register in advance. The first try finds no place left, and a reward consoles. Nobody waits
// long: a match begins soon after somebody has registered, whatever its row says.

namespace standin {

using namespace qv;

constexpr double SecondsToBegin = 6;

struct Registration {
    int32_t match = 0; // none
    bool hasFailed = false;
    bool isConsoled = false;

    LobbyFreeFightRegisterRes::Data Tell() const
    {
        LobbyFreeFightRegisterRes::Data reply;
        if (match != 0) (hasFailed ? reply.defeatList : reply.battleList).push_back(match);
        return reply;
    }
};

// Whoever is still registered can enter.
static void Begin(Role& role, const LeagueMatchTime& match)
{
    if (std::exchange(role.Kept<Registration>().match, 0) != match.id) return;
    RoleBattles& battles = role.Kept<RoleBattles>();
    battles.all[match.battleId] = {.state = LobbyBattlecopyBean::Playing, .since = Now()};
    battles.isNews = true;
}

static const Feature assemblies([](World& world) {
    world.On<LobbyFreeFightSelectReq>([](const auto&, Role& role, Peer& client) {
        client.Send<LobbyFreeFightRegisterRes>(role.Kept<Registration>().Tell());
    });
    world.On<LobbyFreeFightRegisterReq>(
        [&world, matches = world.content.ReadTable<TLeagueMatchTime>("tleague_match_time")](const auto& request,
                                                                                            Role& role, Peer& client) {
            const LeagueMatchTime* match = request.registerType == 1 ? matches.Get(request.registerId) : nullptr;
            Registration& own = role.Kept<Registration>();
            own.match = match ? match->id : 0;
            own.hasFailed = match && !own.isConsoled;
            if (match && !own.hasFailed)
                world.thread.After(SecondsToBegin, [&role, match = *match] { Begin(role, match); });
            client.Send<LobbyFreeFightRegisterRes>(own.Tell());
        });
    world.On<LobbyFreeFightFailRewardReq>([](const auto&, Role& role, Peer& client) {
        LobbyFreeFightFailRewardRes::Data reply;
        if (role.Kept<Registration>().hasFailed) reply.rewardMap[GT_MONEY] = 500;
        role.Kept<Registration>() = {.isConsoled = true};
        for (const auto& [id, count] : reply.rewardMap)
            role.purse.Add({{id, count}});
        client.Send<LobbyFreeFightFailRewardRes>(reply);
    });
});

}
