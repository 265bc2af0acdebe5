/*
 * Answers what a client asks about things selected on the map: short and full descriptions,
 * states, upgrade prices and the shield that protects a side. The handlers look units up by id in
 * the player's field and build their replies from the field, his staff and the server's tables.
 * Buying a shield is the one request here that changes something: it checks the waiting time,
 * takes the price through Pay, and only then raises the shield.
 */
#include "config/GoodType.h"
#include "config/tables/shop.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"
#include "protocol/messages/ls/view.h"
#include "protocol/messages/ls/view_protect.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Prices.h"
#include "standin/battle/Reports.h"
#include "standin/world/Refusals.h"

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int32_t Truce = 2004;             // raises a shield
// Day is in milliseconds like Now(), while shields are raised for a number of seconds.
constexpr int64_t ShieldLasts = Day / 1000; // seconds

// Milliseconds. A shield that outlasts the battle needs no second one.
static int64_t UntilNextShield(const Player& player)
{
    return player.side.shieldEnd > player.battle.end ? Shields::SecondsLeft(player.side) * 1000 : 0;
}

// What the player asks about what is selected.
static const BattleFeature selection([](BattleServer& server) {
    server.On<ShortcutInfoReq>([&server](const auto& request, Player& player, Peer& client) {
        // A unit can be gone by the time the client asks. Then there is no answer at all.
        if (const auto* unit = player.field.Find(request.targetId))
            client.Send<ShortcutInfoRes>(Summary(*unit, *server.weapons.Get(unit->state.objAttr.weaType),
                                                 player.field.StrengthOf(*unit).endurance));
    });
    server.On<GetCircleMapObjectsReq>([](const auto& request, Player& player, Peer& client) {
        GetCircleMapObjectsRep::Data reply;
        // The request knows two groups only: Hostile asks for foes, and any other relation for
        // everybody who is not a foe. Units with house set are left out of both.
        for (const auto& unit : player.field.Units())
            if (unit.state.objAttr.weaType == request.weaponType && !unit.house &&
                player.field.diplomacy.AreFoes(player.roleId, unit.state.id.owner) ==
                    (request.relationType == RelationType::Hostile))
                reply.toList.push_back(Share(SimpleMapObject{unit.state.id, unit.state.curpos, unit.state.level}));
        client.Send<GetCircleMapObjectsRep>(reply);
    });
    server.On<MapObjectsStateReq>([](const auto& request, Player& player, Peer& client) {
        MapObjectsStateRes::Data reply;
        // Ids that are no longer on the field are missing from the reply, which thus may be
        // shorter than the request.
        for (const MapObjId& id : request.mapobjects)
            if (const auto* unit = player.field.Find(id))
                reply.mapobjectStates[id] = unit->state.objAttr.curState.value;
        client.Send<MapObjectsStateRes>(reply);
    });
    server.On<CLMapObjInfoReq>([&server](const auto& request, Player& player, Peer& client) {
        const auto* unit = player.field.Find(request.id);
        if (!unit) return;
        const Depot* depot = player.field.land.DepotAt(request.id);
        // Anything without a depot is described with empty goods.
        auto details = Details(*unit, *server.weapons.Get(unit->state.objAttr.weaType), player.field,
                               depot ? depot->goods : Purse::Goods());
        // Income, money and the mark of the capital are filled in for the owner alone. Others get
        // the description without them.
        if (request.id.owner == player.roleId && !details.centerBuildingInfo.empty()) {
            PCenterBuildingInfo& centre = *details.centerBuildingInfo[0];
            centre.moneyProduct = server.IncomeFrom(player, unit->state);
            centre.curTotalMoney = player.staff.money;
            centre.isCapital = request.id == player.side.city;
        }
        // The shield's remaining time, in contrast, is shown to whoever asks.
        for (const auto& centre : details.centerBuildingInfo)
            centre->remainProtectTime = Shields::SecondsLeft(*unit);
        details.rallyPointPosition = unit->rally;
        client.Send<LCMapObjInfoRes>(details);
    });
    server.On<CommonBuildLevelupInfoReq>([&server](const auto& request, Player& player, Peer& client) {
        const auto* building = player.field.Find(request.id);
        if (!building) return Refuse<CommonBuildLevelupInfoReq>(client, IsLost);
        const int32_t level = building->state.level;
        const int32_t weapon = building->state.objAttr.weaType;
        const Levels& levels = player.field.UnitLevels();
        // The price belongs to the level that comes next, not to the present one.
        Purse::Goods cost = levels.PriceOf(weapon, level + 1);
        // Counts the next level as if it were built already: with 12 points in use and 3 more
        // needed, the client gets 15 to hold against the maximum.
        const int32_t points = FacilityPointsOf(player) + levels.PointsForNext(weapon, level);
        client.Send<CommonBuildLevelUpInfoRes>({.id = request.id,
                                                .level = level,
                                                .money = cost[GT_MONEY],
                                                .time = static_cast<int32_t>(Works::UpgradeTime),
                                                .ress = WithoutMoney(cost),
                                                .currMoney = player.staff.money,
                                                .currReses = WithoutMoney(StockOf(player)),
                                                .maxFacilityPoint = server.MostFacilityPoints(player),
                                                .usedFacilityPoint = points,
                                                .kindFacilityPoint = points});
    });
    // Read once when the feature is set up. The handler that sells shields holds a share of the
    // table, which keeps it alive as long as the handler.
    const auto shop = std::make_shared<const TLobbyShop>(server.content.ReadTable<TLobbyShop>("tlobby_shop"));
    // The units differ within this reply: remainTime is in seconds, cd in milliseconds.
    server.On<ProtectSystemInfoReq>([](const auto& request, Player& player, Peer& client) {
        client.Send<ProtectSystemInfoRep>(
            {.sceneId = request.sceneId,
             .id = request.id,
             .remainTime = Shields::SecondsLeft(player.side),
             .itemList = {Share(ProtectItemInfo{.goodsId = Truce, .num = player.role.purse.Count(Truce)})},
             .cd = UntilNextShield(player)});
    });
    server.On<ProtectSystemBuyReq>([shop](const auto& request, Player& player, Peer& client) {
        if (UntilNextShield(player) > 0) return Refuse<ProtectSystemBuyReq>(client, NotNow);
        const LobbyShop* offer = shop->Get(Truce);
        // Diamonds are taken only if the client asks to buy and the shop has an offer. In any
        // other case the price is one shield item from the purse.
        const Purse::Goods cost =
            request.isNeedBuy && offer ? Purse::Goods{{GT_DIAMOND, offer->originalPrice}} : Purse::Goods{{Truce, 1}};
        // A refused payment must end the request here, before the shield goes up.
        if (const int32_t refusal = Pay(player, cost)) return Refuse<ProtectSystemBuyReq>(client, refusal);
        player.field.shields.Raise(player.side, ShieldLasts);
    });
});

}
