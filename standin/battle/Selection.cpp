#include "config/GoodType.h"
#include "config/tables/shop.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"
#include "protocol/messages/ls/view.h"
#include "protocol/messages/ls/view_protect.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Reports.h"
#include "standin/world/Refusals.h"

namespace standin {

using namespace qv;
using qvio::Share;
using std::chrono::steady_clock;

constexpr int32_t Truce = 2004; // raises a shield
constexpr std::chrono::hours ShieldLasts{8};

static int64_t SecondsTo(steady_clock::time_point end)
{
    return std::max<int64_t>(0, duration_cast<std::chrono::seconds>(end - steady_clock::now()).count());
}

// What the player asks about what is selected.
void BattleServer::AnswerSelection(Answers& answers)
{
    On<ShortcutInfoReq>(answers, [](const auto& request, Player& player, Peer& client) {
        if (const auto* unit = player.field.Find(request.targetId)) client.Send<ShortcutInfoRes>(Summary(unit->state));
    });
    On<MapObjectsStateReq>(answers, [](const auto& request, Player& player, Peer& client) {
        MapObjectsStateRes::Data reply;
        for (const MapObjId& id : request.mapobjects)
            if (const auto* unit = player.field.Find(id))
                reply.mapobjectStates[id] = unit->state.objAttr.curState.value;
        client.Send<MapObjectsStateRes>(reply);
    });
    On<CLMapObjInfoReq>(answers, [this](const auto& request, Player& player, Peer& client) {
        const auto* unit = player.field.Find(request.id);
        if (!unit) return;
        auto details = Details(unit->state, *weapons.Get(unit->state.objAttr.weaType));
        if (request.id.owner == player.roleId && !details.centerBuildingInfo.empty()) {
            details.centerBuildingInfo[0]->isCapital = request.id == player.side.city;
            details.centerBuildingInfo[0]->remainProtectTime = SecondsTo(player.shieldEnd);
        }
        client.Send<LCMapObjInfoRes>(details);
    });
    On<CommonBuildLevelupInfoReq>(answers, [](const auto& request, Player& player, Peer& client) {
        const auto* building = player.field.Find(request.id);
        if (!building) return;
        const int32_t level = building->state.level;
        client.Send<CommonBuildLevelUpInfoRes>({.id = request.id,
                                                .level = level,
                                                .money = UpgradePrice * level,
                                                .people = 50 * level,
                                                .time = 10,
                                                .ress = {{GT_STEEL, 300 * level}},
                                                .currMoney = player.role.purse.Count(GT_MONEY),
                                                .currPeople = 1200,
                                                .currReses = {{GT_STEEL, 1200}},
                                                .maxFacilityPoint = 10,
                                                .usedFacilityPoint = level,
                                                .kindFacilityPoint = level});
    });
    const auto shop = std::make_shared<const TLobbyShop>(content.ReadTable<TLobbyShop>("tlobby_shop"));
    On<ProtectSystemInfoReq>(answers, [](const auto& request, Player& player, Peer& client) {
        client.Send<ProtectSystemInfoRep>(
            {.sceneId = request.sceneId,
             .id = request.id,
             .remainTime = SecondsTo(player.shieldEnd),
             .itemList = {Share(ProtectItemInfo{.goodsId = Truce, .num = player.role.purse.Count(Truce)})}});
    });
    On<ProtectSystemBuyReq>(answers, [shop](const auto& request, Player& player, Peer& client) {
        const LobbyShop* offer = shop->Get(Truce);
        const Purse::Goods cost =
            request.isNeedBuy && offer ? Purse::Goods{{GT_DIAMOND, offer->originalPrice}} : Purse::Goods{{Truce, 1}};
        if (!player.role.purse.Pay(cost))
            return client.Send<RequestRes>({.reqType = ProtectSystemBuyReq::PROTOCOL_TYPE, .ret = LackGem});
        player.shieldEnd = steady_clock::now() + ShieldLasts;
    });
}

}
