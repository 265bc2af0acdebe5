#include "client/core/time/UtilityTools.h"
#include "config/tables/season.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/freefight.h"
#include "standin/world/Feature.h"
#include "standin/world/RoleBattles.h"

#include <algorithm>

// Battles for which players register in advance. The second match is a popular one: there is no place left in it.

namespace standin {

using namespace qv;

constexpr int32_t FullMatch = 2;

struct Registration {
    int32_t match = 0; // none
    bool hasFailed = false;

    LobbyFreeFightRegisterRes::Data Tell() const
    {
        LobbyFreeFightRegisterRes::Data reply;
        if (match != 0) (hasFailed ? reply.defeatList : reply.battleList).push_back(match);
        return reply;
    }
};

// It is time: whoever is still registered can enter.
static void Begin(Role& role, const LeagueMatchTime& match)
{
    if (role.Kept<Registration>().match != match.id) return;
    role.Kept<Registration>() = {};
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
            own = match ? Registration{match->id, match->id == FullMatch} : Registration();
            const int64_t begin = match ? UtilityTools::ReadDate(match->startBattleTime()).value_or(0) : 0;
            if (match && !own.hasFailed)
                world.thread.After(double(begin - Now()) / 1000, [&role, match = *match] { Begin(role, match); });
            client.Send<LobbyFreeFightRegisterRes>(own.Tell());
        });
    world.On<LobbyFreeFightFailRewardReq>([](const auto&, Role& role, Peer& client) {
        LobbyFreeFightFailRewardRes::Data reply;
        if (std::exchange(role.Kept<Registration>(), {}).hasFailed) reply.rewardMap[GT_MONEY] = 500;
        for (const auto& [id, count] : reply.rewardMap)
            role.purse.Add({{id, count}});
        client.Send<LobbyFreeFightFailRewardRes>(reply);
    });
});

}
