/*
 * Tells clients who holds which territory and what kind of city stands there. The diagram packs
 * both facts into one byte per territory, from HolderFor and KindOf, and it is relative to the
 * player who asks: the same land is his own for one and an enemy's for another. Two further
 * requests give the names behind a single territory and the lands of each ranked alliance. All of
 * it is read from the field at the moment of asking, and nothing is kept.
 */
#include "protocol/messages/ls/situation.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/battlearrange.h"
#include "standin/battle/BattleServer.h"

#include <algorithm>

// Who holds what, for the map of the whole battlefield.

namespace standin {

using namespace qv;
using qvio::Share;

// These numbers go to the client in the upper four bits of a byte, so they must stay as they are
// and below 16.
enum class Holder : uint8_t { Enemy, Friend, Player, Nobody, Raiders, FriendlyAlliance = 6, Neutral = 8 };
// The lower four bits of the same byte.
enum class CityKind : uint8_t { Usual, Capital, Monument = 3 };

// Land of nobody and of raiders is sorted out first, so that diplomacy is asked only about the
// remaining owners. A standing not named below counts as hostile.
static Holder HolderFor(const Battlefield& field, const Side& side, int64_t owner)
{
    if (owner == 0) return Holder::Nobody;
    if (MapObjId::isNpc(owner)) return Holder::Raiders;
    switch (field.diplomacy.StandingOf(side.id, owner)) {
    case RelationType::Self:
        return Holder::Player;
    case RelationType::League:
        return Holder::Friend;
    case RelationType::Alliance:
        return Holder::FriendlyAlliance;
    case RelationType::Neutrality:
        return Holder::Neutral;
    default:
        return Holder::Enemy;
    }
}

static CityKind KindOf(const Battlefield& field, const Ground::Territory& territory)
{
    const Unit* city = field.land.CityAt(territory);
    if (!city) return CityKind::Usual;
    // Asked before the owner, so the citadel stays a monument even if somebody has made it his
    // capital.
    if (city == field.land.Citadel()) return CityKind::Monument;
    // An owner without a side has no capital, and his city is a usual one.
    const auto side = field.Sides().find(city->state.id.owner);
    return side != field.Sides().end() && side->second.city == city->state.id ? CityKind::Capital : CityKind::Usual;
}

static const BattleFeature situation([](BattleServer& server) {
    server.On<SituationDiagramReq>([](const auto&, Player& player, Peer& client) {
        SituationDiagramRes::Data reply{.npcRefreshList = ReturnPoints(player.battle)};
        const auto owners = player.field.land.Holders();
        // The player's own capital becomes 2 << 4 | 1 = 33, and land of nobody without a city 3 <<
        // 4 | 0 = 48.
        for (const auto& territory : player.field.land.Territories())
            reply.cities[territory.id] = static_cast<uint8_t>(
                static_cast<int>(HolderFor(player.field, player.side, owners.at(territory.id))) << 4 |
                static_cast<int>(KindOf(player.field, territory)));
        client.Send<SituationDiagramRes>(reply);
    });
    server.On<CityBelongInfoReq>([](const auto& request, Player& player, Peer& client) {
        CityBelongInfoRes::Data reply{.terId = request.terId};
        for (const auto& territory : player.field.land.Territories()) {
            if (territory.id != request.terId) continue;
            reply._cityName = territory.name;
            // Only a place meant for a city, with none standing on it, gets the special answer
            // below. The others go on to the search for their owner.
            if (!territory.isCity || player.field.land.CityAt(territory)) continue;
            // Whoever owns the land has no city there.
            reply._roleName = "##SITUATION_MAP_NO_CITY";
            return client.Send<CityBelongInfoRes>(reply);
        }
        const auto owners = player.field.land.Holders();
        // An unknown territory, or one whose owner has no side, leaves the names of role and
        // alliance empty.
        const int64_t* owner = owners.Get(request.terId);
        const auto side = owner ? player.field.Sides().find(*owner) : player.field.Sides().end();
        if (side != player.field.Sides().end()) {
            reply._roleName = side->second.name;
            reply._gangName = side->second.allianceName;
        }
        client.Send<CityBelongInfoRes>(reply);
    });
    server.On<GangSituationMapReq>([](const auto&, Player& player, Peer& client) {
        std::map<int64_t, std::vector<int32_t>> lands;
        // Gathers the land by alliance first, so the field is gone through once and not again for
        // each alliance.
        for (const auto& [territory, owner] : player.field.land.Holders())
            if (const auto side = player.field.Sides().find(owner); side != player.field.Sides().end())
                lands[side->second.alliance].push_back(territory);
        GangSituationMapRes::Data reply;
        // The list keeps the order of the ranking. An alliance without land is listed as well,
        // with no territories.
        for (const auto& alliance : RankAlliances(player.battle))
            reply.gangSituationMapList.push_back(Share(GangSituationMapBean{
                .gangId = alliance->gangId,
                ._gangName = alliance->_name,
                .gangFlagBean = {._gangIcon = alliance->gangFlagBean._gangIcon, .scoreLevel = 1, .flagLevel = 1},
                .score = static_cast<int32_t>(alliance->score),
                .terIdList = lands[alliance->gangId]}));
        client.Send<GangSituationMapRes>(reply);
    });
});

}
