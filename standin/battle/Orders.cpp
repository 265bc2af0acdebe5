#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/client/order_queue.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Payments.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// Where units go, whom they attack, and what they do after that.

namespace standin {

using namespace qv;
using qvio::Share;

// The commands that orders come from.
constexpr int32_t InHaste = 1; // a march, or an assault

// Each of an army that marches is sent by itself, and all to the same place: they stand side by side there.
static Vector2D PlaceBeside(const Player& player, const MapObjId& id, const Vector2D& goal)
{
    constexpr float Touching = 0.9f; // of the gap between units
    const auto isTaken = [&](const Vector2D& place) {
        return std::ranges::any_of(player.field.Units(), [&](const Unit& unit) {
            return unit.state.id != id && unit.state.id.owner == id.owner && !unit.orders.empty() &&
                   Distance(unit.orders.back()->despos, place) < Touching * Gap;
        });
    };
    size_t index = 0;
    while (isTaken(PlaceInCompany(goal, index)))
        index++;
    return PlaceInCompany(goal, index);
}

// Ships would wait at the shore, and troops there for ships.
static bool IsOutOfReach(const Player& player, const MapObjId& id, const MapObjId& target)
{
    const Unit *unit = player.field.Find(id), *foe = player.field.Find(target);
    return unit && foe && !player.field.marches.CanReach(*unit, *foe);
}

// Why it may not attack that one; 0: it may.
static int32_t RefusalOf(const Player& player, const MapObjId& id, const MapObjId& target)
{
    const Unit* foe = player.field.Find(target);
    if (foe && !player.field.borders.MayAttack(player.roleId, *foe)) return TooFarToAttack;
    return IsOutOfReach(player, id, target) ? OutOfReach : 0;
}

static const BattleFeature orders([](BattleServer& server) {
    server.On<MoveTo>([](const auto& order, Player& player, Peer&) {
        if (!order.toList.empty())
            player.field.marches.Order(
                player.side, order.id,
                {.eventType = Marches::Move, .despos = order.toList.back(), .pathList = order.toList});
    });
    server.On<MoveFindPathReq>([](const auto& order, Player& player, Peer&) {
        player.field.marches.Order(player.side, order.id,
                                   {.eventType = Marches::Move, .despos = PlaceBeside(player, order.id, order.despos)});
        if (order.type == InHaste) player.field.behaviours.Hurry(player.side, order.id);
    });
    server.On<MoveFindPathReqBatch>([](const auto& order, Player& player, Peer&) {
        for (size_t i = 0; const auto& bean : order.beans)
            player.field.marches.Order(player.side, bean->id,
                                       {.eventType = Marches::Move, .despos = PlaceInCompany(bean->despos, i++)});
    });
    server.On<FollowToReq>([](const auto& order, Player& player, Peer&) {
        for (const MapObjId& id : order.followIds)
            player.field.marches.Follow(player.side, id, order.followTargetId);
    });
    server.On<MapObjHoldReq>([](const auto& order, Player& player, Peer&) {
        player.field.marches.Order(player.side, order.id, {.eventType = Marches::Hold, .despos = order.dest});
    });
    server.On<AttackToReq>([](const auto& order, Player& player, Peer& client) {
        if (const int32_t refusal = RefusalOf(player, order.id, order.targetId))
            return client.Send<AttackToRep>({.retCode = refusal});
        player.field.marches.Order(player.side, order.id,
                                   {.eventType = Marches::Attack, .despos = order.dest, .targetId = order.targetId});
        if (order.type == InHaste) player.field.behaviours.Hurry(player.side, order.id);
    });
    server.On<AttackToBatchReq>([](const auto& order, Player& player, Peer& client) {
        for (const auto& each : order.attackerList)
            if (const int32_t refusal = RefusalOf(player, each->id, order.targetId))
                client.Send<AttackToRep>({.retCode = refusal});
            else
                player.field.marches.Order(
                    player.side, each->id,
                    {.eventType = Marches::Attack, .despos = each->dest, .targetId = order.targetId});
    });
    server.On<StopMove>(
        [](const auto& order, Player& player, Peer&) { player.field.marches.Stop(player.side, order.id); });
    server.On<StopAttack>(
        [](const auto& order, Player& player, Peer&) { player.field.marches.Stop(player.side, order.attackerId); });
    server.On<StopAttackBatch>([](const auto& order, Player& player, Peer&) {
        for (const MapObjId& id : order.attackerIds)
            player.field.marches.Stop(player.side, id);
    });
});

// Behind the order that the troop carries out.
static bool HasPlace(const Player& player, const MapObjId& id)
{
    const Unit* unit = player.field.Find(id);
    return !unit || static_cast<int32_t>(unit->orders.size()) <= CountOrdersInMind(player.role);
}

static const BattleFeature queues([](BattleServer& server) {
    server.On<AddExecuteListReq>([](const auto& order, Player& player, Peer& client) {
        if (order.eventType == Marches::Build) return; // engineers have a queue of their own
        if (!HasPlace(player, order.id)) return Refuse<AddExecuteListReq>(client, QueueIsFull);
        if (order.eventType == Marches::Attack && IsOutOfReach(player, order.id, order.targetId))
            return Refuse<AddExecuteListReq>(client, OutOfReach);
        // Clients name only what it is done to.
        if (order.eventType == Marches::Enter || order.eventType == Marches::Capture)
            return player.field.marches.GoTo(player.side, order.id, order.eventType, order.targetId, true);
        player.field.marches.Order(
            player.side, order.id,
            {order.eventType, order.moveMapId, order.curpos, order.despos, order.moveType, order.targetId}, true);
    });
    server.On<AddExecuteListReqBatch>([](const auto& order, Player& player, Peer& client) {
        bool isFull = false; // for some of them: the others go
        for (size_t i = 0; const auto& bean : order.beans)
            if (HasPlace(player, bean->id))
                player.field.marches.Order(
                    player.side, bean->id,
                    {order.eventType, order.moveMapId, bean->curPos, PlaceInCompany(bean->despos, i++)}, true);
            else
                isFull = true;
        if (isFull) Refuse<AddExecuteListReqBatch>(client, QueueIsFull);
    });
    server.On<DeleteExecuteListReq>([](const auto& order, Player& player, Peer&) {
        player.field.marches.DropOrder(player.side, order.id, static_cast<size_t>(order.index));
    });
    server.On<RemoveExecuteListReq>(
        [](const auto& order, Player& player, Peer&) { player.field.marches.DropLastOrder(player.side, order.id); });
    server.On<QueryAllEventListReq>([](const auto&, Player& player, Peer& client) {
        QueryAllEventListRep::Data reply{.eventNum = CountOrdersInMind(player.role)};
        for (const auto& unit : player.field.Units())
            if (unit.state.id.owner == player.roleId && !unit.orders.empty())
                reply.eventLists.push_back(Share(ExecuteListBeans{unit.state.id, unit.orders}));
        client.Send<QueryAllEventListRep>(reply);
    });
});

}
