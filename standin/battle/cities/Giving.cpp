/*
 * Handles the requests by which cities pass from a player to the alliance, back to the player who
 * gave them, or to the raiders, and by which shared cities are rebuilt. A handler first looks for
 * a reason to refuse, then charges where there is a price, and then lets conquests change the
 * owner or works begin the rebuilding. The small lambdas before the handlers hold the conditions
 * that several of them have in common.
 */
#include "config/GoodType.h"
#include "protocol/messages/ls/army_city.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/gang_goods.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Refusals.h"

// Players give cities away: to their alliance, which any member can ask to have one back from, or to nobody.

namespace standin {

using namespace qv;

static const BattleFeature giving([](BattleServer& server) {
    // Being static, it can be used in the handlers without a capture.
    static const auto priceOf = [](const Player& player, int32_t building) {
        return player.field.UnitLevels().PriceOf(building);
    };
    // Nobody gives his last one away.
    const auto mayGive = [](const Player& player, const MapObjId& id) {
        // Find gives null for an unknown id, so that test comes first. A city that was already
        // rebuilt as something else has another weaType and can't be given. With two cities one
        // may go, with one the answer is no.
        const auto* city = player.field.Find(id);
        return city && id.owner == player.roleId && city->state.objAttr.weaType == Weapon::City &&
               player.field.land.CountCities(player.side) > 1;
    };
    server.On<CreateGangCityReq>([&server, mayGive](const auto& request, Player& player, Peer& client) {
        // Pay stands last in the chain, since it takes the price at once: whoever has no alliance
        // or no second city loses nothing. Zero means that it was paid.
        const int32_t refusal = player.side.alliance <= 0      ? WithoutAlliance
                                : !mayGive(player, request.id) ? LastCity
                                                               : Pay(player, priceOf(player, Weapon::AllianceCity));
        if (refusal != 0) return Refuse<CreateGangCityReq>(client, refusal);
        player.field.conquests.Share(player.side, request.id);
        server.TellRole(player);
    });
    // What its members share they can build on.
    const auto isShared = [](const Player& player, const MapObjId& id) {
        const auto* centre =
            player.side.alliance > 0 && id.owner == player.side.alliance ? player.field.Find(id) : nullptr;
        return centre && !centre->work && !Has(centre->state, MapObjState::RUIN);
    };
    const auto notShared = [](const Player& player) -> int32_t {
        return player.side.alliance > 0 ? NotNow : WithoutAlliance;
    };
    server.On<CreateGangMiracleReq>([&server, isShared, notShared](const auto& request, Player& player, Peer& client) {
        const Purse::Goods price = priceOf(player, Weapon::Wonder);
        const int32_t refusal = isShared(player, request.id) ? Pay(player, price) : notShared(player);
        if (refusal != 0) return Refuse<CreateGangMiracleReq>(client, refusal);
        player.field.works.Rebuild(player.side, request.id, Weapon::Wonder, price);
        server.TellRole(player);
    });
    server.On<CreateCenterBuildingReq>([isShared](const auto& request, Player& player, Peer& client) {
        // The type comes from the request and goes to Rebuild as it is. Without this check a
        // Wonder could be asked for here, where no price is charged.
        const bool isKnown = request.type == Weapon::AllianceCity || request.type == Weapon::Stronghold;
        if (!isKnown || !isShared(player, request.targetId)) return Refuse<CreateCenterBuildingReq>(client, NotNow);
        player.field.works.Rebuild(player.side, request.targetId, request.type, {});
    });
    // To him who gave it, whoever asks for that. What the alliance has conquered itself stays with it.
    server.On<ReturnCityAndMiracleToRoleReq>([&server, notShared](const auto& request, Player& player, Peer& client) {
        const auto* city = player.field.Find(request.id);
        const bool isShared = city && player.side.alliance > 0 && request.id.owner == player.side.alliance;
        if (!isShared) return Refuse<ReturnCityAndMiracleToRoleReq>(client, notShared(player));
        // A giver who isn't among the battle's players is treated like no giver: the city stays
        // with the alliance.
        const auto giver = player.battle.players.find(city->giver);
        if (giver == player.battle.players.end()) return Refuse<ReturnCityAndMiracleToRoleReq>(client, OwnConquest);
        player.field.conquests.Give(player.field.Join(request.id.owner, ""), request.id, giver->first);
        server.TellRole(giver->second);
    });
    server.On<AbandonCityAndMiracleToNpcReq>([&server, mayGive](const auto& request, Player& player, Peer& client) {
        if (!mayGive(player, request.id)) return Refuse<AbandonCityAndMiracleToNpcReq>(client, LastCity);
        // The result isn't used: the call is there for its effect on the field, before Give names
        // the raiders as the new owner.
        player.field.Join(Forces::Raiders, Forces::NameOfRaiders);
        player.field.conquests.Give(player.side, request.id, Forces::Raiders);
        server.TellRole(player);
    });
});

}
