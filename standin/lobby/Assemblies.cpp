#include "client/core/time/UtilityTools.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"
#include "config/tables/season.h"
#include "config/tables/settings.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/freefight.h"
#include "standin/world/Feature.h"
#include "standin/world/Inbox.h"
#include "standin/world/Pace.h"
#include "standin/world/RoleBattles.h"

// Battles for which players register in advance, until the time in their row. In a game that is faster than others a
// match begins soon after somebody has registered; the first try finds no place left, and a reward consoles.

namespace standin {

using namespace qv;

constexpr int64_t TimeToBegin = 6000;

struct Registration {
    int32_t match = 0; // none
    int32_t battlefield = 0;
    int64_t begins = 0;
    bool hasFailed = false;
    bool isConsoled = false;

    LobbyFreeFightRegisterRes::Data Tell() const
    {
        LobbyFreeFightRegisterRes::Data reply;
        if (match != 0) (hasFailed ? reply.defeatList : reply.battleList).push_back(match);
        return reply;
    }
};

static const Feature assemblies([](World& world) {
    // Whoever is still registered when his match begins can enter. He may be in another battle.
    world.OnPoll([battlefields = world.content.ReadTable<TBattlefield>("tbattlefield")](Role& role,
                                                                                        LobbySynPoolRep::Data& reply) {
        Registration& own = role.Kept<Registration>();
        if (own.match == 0 || own.hasFailed || own.begins > Now()) return;
        // The battle would take the place of a reward that waits.
        if (role.Kept<RoleBattles>().Has(own.battlefield, LobbyBattlecopyBean::Ended)) return;
        own.match = 0;
        role.Kept<RoleBattles>().all[own.battlefield] = {.state = LobbyBattlecopyBean::Playing, .since = Now()};
        reply.isRefreshRoleActiveBattles = true;
        const Battlefield* row = battlefields.Get(own.battlefield);
        role.Kept<Inbox>().CallTo(own.battlefield, row ? row->_name : "");
    });
    world.On<LobbyFreeFightSelectReq>([](const auto&, Role& role, Peer& client) {
        client.Send<LobbyFreeFightRegisterRes>(role.Kept<Registration>().Tell());
    });
    world.On<LobbyFreeFightRegisterReq>([&world,
                                         matches = world.content.ReadTable<TLeagueMatchTime>("tleague_match_time")](
                                            const auto& request, Role& role, Peer& client) {
        const LeagueMatchTime* match = request.registerType == 1 ? matches.Get(request.registerId) : nullptr;
        Registration& own = role.Kept<Registration>();
        own = {.isConsoled = own.isConsoled};
        if (match) {
            const bool isFast = world.Kept<Pace>().times > 1;
            own.match = match->id;
            own.battlefield = match->battleId;
            own.begins = isFast ? Now() + TimeToBegin : UtilityTools::ReadDate(match->startBattleTime()).value_or(0);
            own.hasFailed = isFast && !own.isConsoled;
        }
        client.Send<LobbyFreeFightRegisterRes>(own.Tell());
    });
    const auto settings = world.content.ReadTable<TClientConfig>("tclient_config");
    world.On<LobbyFreeFightFailRewardReq>([reward = config::ReadGoods(settings.Text("eNEnrollreward", ""), ',', '|')](
                                              const auto&, Role& role, Peer& client) {
        LobbyFreeFightFailRewardRes::Data reply;
        // Whoever asks again may have registered anew.
        if (!role.Kept<Registration>().hasFailed) return client.Send<LobbyFreeFightFailRewardRes>(reply);
        for (const auto& [id, count] : reward)
            reply.rewardMap[id] = count;
        role.Kept<Registration>() = {.isConsoled = true};
        for (const auto& [id, count] : reply.rewardMap)
            Give(role, {{id, count}});
        client.Send<LobbyFreeFightFailRewardRes>(reply);
    });
});

}
