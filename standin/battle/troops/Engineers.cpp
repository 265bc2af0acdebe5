/*
 * Answers players' requests about the queues of their engineers and puts upgrades of facilities
 * into them. An upgrade is checked first, then PayEngineers tests the army and takes the price,
 * and last the order goes into the queue together with what was paid. After a deletion or a change
 * of order the client gets the queue as it stands now.
 */
#include "config/tables/settings.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/facilities.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Prices.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// Facilities are built, upgraded and repaired by engineers, who do one thing after the other.

namespace standin {

using namespace qv;
using qvio::Share;

// Gives 0 when the price has been paid, otherwise the reason for refusing. Paying comes last, so
// an army that can't take the order costs nothing. The order of the tests also decides which
// reason the player hears if several apply.
int32_t PayEngineers(Player& player, const MapObjId& army, const Purse::Goods& price)
{
    const Engineers& engineers = player.field.engineers;
    if (!engineers.AreOf(player.side, army)) return NotUsable;
    if (player.field.bases.IsFarFromShore(army)) return NoShore;
    return engineers.HavePlace(player.side, army) ? Pay(player, price) : int32_t{QueueIsFull};
}

static const BattleFeature engineers([](BattleServer& server) {
    // Read once and shared, because the handler below keeps it for battles that open long after
    // this function has returned.
    const auto settings =
        std::make_shared<const TClientConfig>(server.content.ReadTable<TClientConfig>("tclient_config"));
    server.OnOpen([settings](Battle& battle) {
        battle.field.engineers.most = settings->Int("eEngineeringVehicleBuildQueueLimit", battle.field.engineers.most);
    });
    // Without a capture and static, so the handlers below can use it without capturing it. The
    // list is taken by value because an empty one, which asks for all the player's engineers, is
    // filled here.
    static const auto tellQueues = [](Player& player, Peer& client, int32_t taskId, std::vector<MapObjId> armies) {
        if (armies.empty())
            for (const auto& unit : player.field.Units())
                if (unit.state.id.owner == player.roleId && unit.state.objAttr.weaType == Weapon::Engineers)
                    armies.push_back(unit.state.id);
        // Armies of other owners are left out of the reply without a refusal.
        LogicFacilityBuildQueueRep::Data reply{.taskId = taskId};
        for (const MapObjId& army : armies)
            if (army.owner == player.roleId)
                reply.buildQueue[army] = Share(player.field.engineers.QueueOf(player.side, army));
        client.Send<LogicFacilityBuildQueueRep>(reply);
    };
    server.On<LogicFacilityBuildQueueReq>([](const auto& request, Player& player, Peer& client) {
        tellQueues(player, client, request.taskId, request.armyId);
    });
    server.On<LogicFacilityBuildQueueDeleteReq>([](const auto& request, Player& player, Peer& client) {
        player.field.engineers.Drop(player.side, request.armyId, request.idx);
        tellQueues(player, client, request.taskId, {request.armyId});
    });
    server.On<LogicFacilityBuildQueueChangeIndexReq>([](const auto& request, Player& player, Peer& client) {
        player.field.engineers.MoveToTop(player.side, request.armyId, request.idx);
        tellQueues(player, client, request.taskId, {request.armyId});
    });
    server.On<LogicFacilityBuildQueueClearReq>([](const auto& request, Player& player, Peer& client) {
        player.field.engineers.Drop(player.side, request.armyId);
        client.Send<LogicFacilityBuildQueueClearRep>({});
    });
    // The request isn't looked at: with 10 seconds for an upgrade the answer is 5 for any
    // facility, the time that engineers of level 2 need.
    server.On<FacilityRemainTimesReq>([](const auto&, Player&, Peer& client) {
        // Engineers of the first level need twice as many seconds.
        client.Send<FacilityRemainingTimesRes>({.remainTimes = static_cast<int64_t>(Works::UpgradeTime / 2)});
    });
    server.On<UpgradeFacilityReq>([](const auto& request, Player& player, Peer& client) {
        const auto* facility = player.field.Find(request.buildId);
        // A missing facility has to be refused before its level is read below.
        if (!facility || request.buildId.owner != player.roleId) return Refuse<UpgradeFacilityReq>(client, IsLost);
        // The price is that of the level to be reached: a facility of level 2 pays for level 3.
        const Purse::Goods price =
            player.field.UnitLevels().PriceOf(facility->state.objAttr.weaType, facility->state.level + 1);
        // CanWorkOn knows just what is going on at the facility now. The queues are asked as well,
        // or the same upgrade could be ordered and paid for again while it waits there.
        const bool isPossible = player.field.works.CanWorkOn(player.side, request.buildId, MapObjState::Leveluping) &&
                                !player.field.engineers.WillUpgrade(player.side, request.buildId);
        // PayEngineers is called only if the upgrade is possible, so nothing is taken for one that
        // isn't. Any number but 0 is a refusal.
        if (const int32_t refusal = isPossible ? PayEngineers(player, request.armyId, price) : int32_t{NotNow})
            return Refuse<UpgradeFacilityReq>(client, refusal);
        // The price stays with the order, so it is known later what this one has cost, even if
        // prices depend on the level by then.
        player.field.engineers.Assign(
            player.side,
            {.army = request.armyId, .type = FacilityWorkType::Upgrade, .facility = request.buildId, .paid = price},
            request.priority == 1);
    });
});

}
