/*
 * Answers three requests about areas: the state of each, a move to a chosen one, and a place in
 * any. Both ways of joining use settle, which sends the player his role and his cities before the
 * reply with his new home follows.
 */
#include "protocol/messages/ls/area.h"
#include "protocol/messages/ls/common.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Refusals.h"

// Where a player without a city begins: the area that he has chosen, or any.

namespace standin {

using namespace qv;
using qvio::Share;

static const BattleFeature areas([](BattleServer& server) {
    // Returns false and sends nothing when no city could be given.
    const auto settle = [&server](Player& player, int32_t area) {
        if (!player.field.settlers.Settle(player.side, area)) return false;
        server.TellRole(player);
        player.Tell<SynCityList>(player.field.land.CitiesOf(player.side));
        return true;
    };
    server.On<AreaCheckReq>([](const auto&, Player& player, Peer& client) {
        // Of each pair, the first number is sent and then the difference: 10 and 4 go out as 10
        // and 6.
        AreaCheckRep::Data reply{.limitArea = -1};
        for (const auto& [area, cities] : player.field.land.Areas())
            reply.areaMap[area] = Share(AreaInfo{cities.first, cities.first - cities.second});
        client.Send<AreaCheckRep>(reply);
    });
    // Who has a city elsewhere gives up all that he has there.
    server.On<AreaJoinReq>([settle](const auto& request, Player& player, Peer& client) {
        // Asked before Abandon, so that a full area doesn't cost him the cities that he has.
        if (!player.field.land.FindFreeCity(request.index)) return Refuse<AreaJoinReq>(client, AreaIsFull);
        player.field.conquests.Abandon(player.side);
        settle(player, request.index);
        client.Send<AreaJoinRep>({.pos = player.side.home});
    });
    server.On<AreaCheckAndJoinReq>([settle](const auto&, Player& player, Peer& client) {
        settle(player, 0);
        client.Send<AreaCheckAndJoinRep>({.pos = player.side.home, .campId = player.side.area});
    });
});

}
