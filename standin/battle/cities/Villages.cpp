/*
 * Shows which of the player's cities a village could belong to, moves it to another one, and lets
 * a player choose an emblem. The handlers work on the land of the field: it knows which city a
 * place belongs to, and its GiveTo both makes a change and says whether it was possible. After
 * such a change the role is told again. The list of emblems is read once, when the handlers are
 * set up.
 */
#include "config/tables/territory.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/ls/army_village.h"
#include "protocol/messages/ls/bubble.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// Cities with the villages that belong to them, and the emblem that they carry.

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int64_t ThreeDays = 3 * 86'400'000; // milliseconds

static const BattleFeature villages([](BattleServer& server) {
    server.On<VillageOwnerInfoReq>([](const auto& request, Player& player, Peer& client) {
        const auto* village = player.field.Find(request.id);
        if (!village) return Refuse<VillageOwnerInfoReq>(client, IsLost);
        VillageOwnerInfoRes::Data reply{.id = request.id};
        // Counts the player's other places of the same kind as this village that belong to the
        // city; the city itself is left out by its id.
        const auto villagesOf = [&](const MapObjId& city) {
            return static_cast<int32_t>(std::ranges::count_if(player.field.Units(), [&](const auto& unit) {
                return unit.state.id.owner == player.roleId && unit.state.id != city &&
                       unit.state.objAttr.weaType == village->state.objAttr.weaType &&
                       player.field.land.CityOf(unit) == city;
            }));
        };
        for (const auto& city : player.field.land.CitiesOf(player.side).cities) {
            // It goes out divided by 100 and cut off: 2550 becomes 25.
            const float distance = Distance(city->pos, village->state.curpos);
            reply.cities.push_back(Share(OwnerCityInfo{.id = city->id,
                                                       ._name = city->_name,
                                                       .level = player.field.Find(city->id)->state.level,
                                                       .distance = static_cast<int32_t>(distance / 100),
                                                       .affiliated = villagesOf(city->id)}));
        }
        reply.curCityId = player.field.land.CityOf(*village);
        client.Send<VillageOwnerInfoRes>(reply);
    });
    server.On<VillageOwnerChangeReq>([&server](const auto& request, Player& player, Peer& client) {
        if (!player.field.land.GiveTo(player.side, request.id, request.newCityId))
            return Refuse<VillageOwnerChangeReq>(client, NotUsable);
        client.Send<VillageOwnerChangeRes>({});
        server.TellRole(player);
    });

    const auto logos = std::make_shared<const TCityLogo>(server.content.ReadTable<TCityLogo>("tcity_logo"));
    server.On<OpenCityLogoListReq>([logos](const auto&, Player& player, Peer& client) {
        OpenCityLogoListRep::Data reply{.usingCityLogo = player.side.emblem};
        // The right side is evaluated before the entry is made, so the map is still empty for the
        // first logo of the table: it gets -1, the others three days.
        for (const CityLogo& logo : logos->_data)
            reply.cityLogo[logo.id] = reply.cityLogo.empty() ? -1 : ThreeDays;
        client.Send<OpenCityLogoListRep>(reply);
    });
    server.On<SaveCityLogoReq>([](const auto& request, Player& player, Peer& client) {
        player.field.land.SetEmblem(player.side, request.iconId);
        client.Send<SaveCityLogoRep>({});
    });
});

}
