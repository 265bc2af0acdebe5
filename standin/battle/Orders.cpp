/*
 * Turns what clients order into orders of single units, which the battlefield's marches carry out.
 * Where an order can be refused, its handler checks that first and answers with a reason. The
 * first set of handlers orders at once; the second also lets orders wait behind those a unit has,
 * which a last argument of true asks for. Batches go through their units one by one, so that some
 * can be refused while the others leave. Goals are adjusted on the way, so that units end side by
 * side and not on one point.
 */
#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/client/order_queue.h"
#include "protocol/messages/ls/army_order.h"
#include "standin/battle/BattleServer.h"
#include "standin/world/Payments.h"
#include "standin/world/Refusals.h"

#include <algorithm>
#include <functional>

// Where units go, whom they attack, and what they do after that.

namespace standin {

using namespace qv;
using qvio::Share;

// The commands that orders come from.
constexpr int32_t InHaste = 1; // a march, or an assault

// An army that is sent together stands side by side, also where some of it can't stand: planes take no place of tanks.
static Vector2D PlaceAmong(const Player& player, const MapObjId& id, const Vector2D& goal, std::vector<Vector2D>& taken)
{
    // Each place that is handed out goes into the list, and the next unit must find one that
    // touches none of them. So the first unit of a batch has the free choice, and the caller has
    // to keep one list for the whole batch. A unit that isn't found gets the goal as it is.
    const Unit* unit = player.field.Find(id);
    const auto isFree = [&](const Vector2D& place) {
        return std::ranges::none_of(taken, [&](const Vector2D& other) { return Touch(place, other); });
    };
    return taken.emplace_back(unit ? player.field.marches.FindPlace(*unit, goal, isFree) : goal);
}

// So does one where each is sent by itself.
static Vector2D PlaceBeside(const Player& player, const MapObjId& id, const Vector2D& goal)
{
    const Unit* unit = player.field.Find(id);
    return unit ? player.field.marches.PlaceBesideOthers(*unit, goal) : goal;
}

// Whoever attacks somebody finds his place before him.
static Vector2D AimOf(const Player& player, const MapObjId& id, const Vector2D& goal, const MapObjId& target)
{
    // An empty id means an attack on a place, where the unit needs room to stand as after a march;
    // with a target the goal passes unchanged.
    return target == MapObjId() ? PlaceBeside(player, id, goal) : goal;
}

// Ships would wait at the shore, and troops there for ships.
static bool IsOutOfReach(const Player& player, const MapObjId& id, const MapObjId& target)
{
    const Unit *unit = player.field.Find(id), *foe = player.field.Find(target);
    return unit && foe && !player.field.marches.CanReach(*unit, *foe);
}

static bool IsUnderShield(const Player& player, const MapObjId& target)
{
    const Unit* city = player.field.Find(target);
    return city && Shields::Covers(*city);
}

// Why it may not attack that one; 0: it may.
static int32_t RefusalOf(const Player& player, const MapObjId& id, const MapObjId& target)
{
    // The first reason that applies is the one the client hears, so the order of the checks
    // matters. When the target isn't found, the later three object to nothing, and only the state
    // of the attacker can refuse.
    if (player.field.bases.IsFarFromShore(id)) return NoShore;
    if (player.field.bases.IsInFlight(id)) return OutOfReach;
    const Unit* foe = player.field.Find(target);
    if (foe && !player.field.borders.MayAttack(player.roleId, *foe)) return TooFarToAttack;
    if (IsUnderShield(player, target)) return IsShielded;
    return IsOutOfReach(player, id, target) ? OutOfReach : 0;
}

static const BattleFeature orders([](BattleServer& server) {
    server.On<MoveTo>([](const auto& order, Player& player, Peer& client) {
        if (player.field.bases.IsFarFromShore(order.id)) return Refuse<MoveTo>(client, NoShore);
        // The client sends the path itself, and its last point is the goal. An empty path has
        // none, so it is dropped without an answer.
        if (!order.toList.empty())
            player.field.marches.Order(
                player.side, order.id,
                {.eventType = Marches::Move, .despos = order.toList.back(), .pathList = order.toList});
    });
    server.On<MoveFindPathReq>([](const auto& order, Player& player, Peer& client) {
        if (player.field.bases.IsFarFromShore(order.id)) return Refuse<MoveFindPathReq>(client, NoShore);
        player.field.marches.Order(player.side, order.id,
                                   {.eventType = Marches::Move, .despos = PlaceBeside(player, order.id, order.despos)});
        if (order.type == InHaste) player.field.behaviours.Hurry(player.side, order.id);
    });
    server.On<MoveFindPathReqBatch>([](const auto& order, Player& player, Peer& client) {
        bool isRefused = false; // for some of them: the others go
        // The list of places lives as long as the loop, so later units see those of earlier ones.
        // A refused unit takes no place, and one refusal after the loop stands for however many
        // there were.
        for (std::vector<Vector2D> taken; const auto& bean : order.beans)
            if (player.field.bases.IsFarFromShore(bean->id))
                isRefused = true;
            else
                player.field.marches.Order(
                    player.side, bean->id,
                    {.eventType = Marches::Move, .despos = PlaceAmong(player, bean->id, bean->despos, taken)});
        if (isRefused) Refuse<MoveFindPathReqBatch>(client, NoShore);
    });
    server.On<FollowToReq>([](const auto& order, Player& player, Peer& client) {
        bool isRefused = false; // for some of them: the others go
        for (const MapObjId& id : order.followIds)
            if (player.field.bases.IsFarFromShore(id))
                isRefused = true;
            else
                player.field.marches.Follow(player.side, id, order.followTargetId);
        if (isRefused) Refuse<FollowToReq>(client, NoShore);
    });
    server.On<MapObjHoldReq>([](const auto& order, Player& player, Peer& client) {
        if (player.field.bases.IsFarFromShore(order.id)) return Refuse<MapObjHoldReq>(client, NoShore);
        player.field.marches.Order(player.side, order.id,
                                   {.eventType = Marches::Hold, .despos = PlaceBeside(player, order.id, order.dest)});
    });
    server.On<AttackToReq>([](const auto& order, Player& player, Peer& client) {
        if (const int32_t refusal = RefusalOf(player, order.id, order.targetId))
            return client.Send<AttackToRep>({.retCode = refusal});
        player.field.marches.Order(player.side, order.id,
                                   {.eventType = Marches::Attack,
                                    .despos = AimOf(player, order.id, order.dest, order.targetId),
                                    .targetId = order.targetId});
        if (order.type == InHaste) player.field.behaviours.Hurry(player.side, order.id);
    });
    server.On<StopAttackBatch>([](const auto& order, Player& player, Peer&) {
        for (const MapObjId& id : order.attackerIds)
            player.field.marches.Stop(player.side, id);
    });
});

// Why no other order can wait behind those of the troop; 0: one can. Several are told at once, and clients look only at
// the first of them.
static int32_t RefusalToWait(const Player& player, const MapObjId& id)
{
    if (player.field.bases.IsFarFromShore(id)) return NoShore;
    const Unit* unit = player.field.Find(id);
    if (!unit || unit->orders.empty()) return 0;
    // An order to enter or to hold ends a queue: nothing is accepted behind it.
    const int32_t last = unit->orders.back()->eventType;
    if (last == Marches::Enter || last == Marches::Hold) return StaysThere;
    // With 3 orders in mind, a unit that has 3 still takes another and one that has 4 is refused,
    // so the list may hold one more than that count.
    return static_cast<int32_t>(unit->orders.size()) > CountOrdersInMind(player.role) ? int32_t{QueueIsFull} : 0;
}

// Those that it has still to make. Trucks and engineers only come along to a place.
static auto CountAttacks(const Unit& unit)
{
    // A unit without range counts an attack only if it has no target, since that one leads to a
    // place; armed units count each attack.
    return std::ranges::count_if(unit.orders, [&](const auto& order) {
        return order->eventType == Marches::Attack && (unit.state.objAttr.range > 0 || order->targetId == MapObjId());
    });
}

// Whoever takes no part in an attack would be where the army goes afterwards long before it.
static bool WouldGoAlone(const Player& player, const MapObjId& id, const AddExecuteListReqBatch::Data& order)
{
    // Only a unit without range is held back, and only while another in the same message has more
    // attacks to make. If a tank has 2 attacks on targets waiting and a truck the same 2, they
    // count as 2 and 0, and the truck stays; with 0 for both it goes along. Comparing the unit
    // with itself changes nothing, as its count can't exceed itself.
    const Unit* unit = player.field.Find(id);
    return unit && unit->state.objAttr.range <= 0 && std::ranges::any_of(order.beans, [&](const auto& bean) {
               const Unit* other = player.field.Find(bean->id);
               return other && CountAttacks(*other) > CountAttacks(*unit);
           });
}

// The nearest of the selected troops alone goes, also when clients show what another one does next: it is named.
static void SendToCapture(const Player& player, const MapObjId& army, const MapObjId& city, bool waits, Peer& client)
{
    // The flag decides whether the troop goes now or after its present orders. The answer follows
    // only if the unit is found, as kind and name come from it.
    player.field.marches.GoTo(player.side, army, Marches::Capture, city, waits);
    if (const Unit* unit = player.field.Find(army))
        client.Send<MoveToTargetThenActionStateOfOccupy>({.reqType = OccupyReq::PROTOCOL_TYPE,
                                                          .weapType = unit->state.objAttr.weaType,
                                                          ._armyName = unit->state._name});
}

static const BattleFeature queues([](BattleServer& server) {
    server.On<OccupyReq>([](const auto& order, Player& player, Peer& client) {
        if (player.side.Holds(order.dstid.owner)) return Refuse<OccupyReq>(client, IsYours);
        const Unit* target = player.field.Find(order.dstid);
        // Capturing at once needs a city that lies in ruins already, unlike the capture that waits
        // in the queue below.
        if (!target || !Has(target->state, MapObjState::RUIN)) return Refuse<OccupyReq>(client, NotInRuins);
        if (IsUnderShield(player, order.dstid)) return Refuse<OccupyReq>(client, IsShielded);
        if (player.field.bases.IsFarFromShore(order.srcid)) return Refuse<OccupyReq>(client, NoShore);
        SendToCapture(player, order.srcid, order.dstid, false, client);
    });
    server.On<AddExecuteListReq>([](const auto& order, Player& player, Peer& client) {
        if (order.eventType == Marches::Build) return; // engineers have a queue of their own
        if (const int32_t refusal = RefusalToWait(player, order.id)) return Refuse<AddExecuteListReq>(client, refusal);
        if (order.eventType == Marches::Attack)
            if (const int32_t refusal = RefusalOf(player, order.id, order.targetId))
                return Refuse<AddExecuteListReq>(client, refusal);
        if (order.eventType == Marches::Capture && player.side.Holds(order.targetId.owner))
            return Refuse<AddExecuteListReq>(client, IsYours);
        // Ruins aren't asked for here, because attacks that wait before this order may still bring
        // the city down.
        if (order.eventType == Marches::Capture && IsUnderShield(player, order.targetId))
            return Refuse<AddExecuteListReq>(client, IsShielded);
        // Clients name only what it is done to.
        if (order.eventType == Marches::Capture) return SendToCapture(player, order.id, order.targetId, true, client);
        if (order.eventType == Marches::Enter)
            return player.field.marches.GoTo(player.side, order.id, order.eventType, order.targetId, true);
        // Capture and Enter have returned above, since they are given only a target; what is left
        // needs a point to go to.
        const Vector2D aim = AimOf(player, order.id, order.despos, order.targetId);
        // The fields are filled by position, so their order here must follow the struct.
        player.field.marches.Order(
            player.side, order.id,
            {order.eventType, order.moveMapId, order.curpos, aim, order.moveType, order.targetId}, true);
    });
    server.On<AddExecuteListReqBatch>([](const auto& order, Player& player, Peer& client) {
        int32_t refusal = 0; // for some of them: the others go
        for (std::vector<Vector2D> taken; const auto& bean : order.beans)
            if (const int32_t why = RefusalToWait(player, bean->id))
                refusal = why;
            else if (!WouldGoAlone(player, bean->id, order))
                player.field.marches.Order(
                    player.side, bean->id,
                    {order.eventType, order.moveMapId, bean->curPos, PlaceAmong(player, bean->id, bean->despos, taken)},
                    true);
        if (refusal != 0) Refuse<AddExecuteListReqBatch>(client, refusal);
    });
    server.On<RemoveExecuteListReq>(
        [](const auto& order, Player& player, Peer&) { player.field.marches.DropWaiting(player.side, order.id); });
    server.On<QueryAllEventListReq>([](const auto&, Player& player, Peer& client) {
        QueryAllEventListRep::Data reply{.eventNum = CountOrdersInMind(player.role)};
        // Lists the asker's own units alone, and of these just the ones with orders, so one that
        // is missing from the answer has an empty queue.
        for (const auto& unit : player.field.Units())
            if (unit.state.id.owner == player.roleId && !unit.orders.empty())
                reply.eventLists.push_back(Share(ExecuteListBeans{unit.state.id, unit.orders}));
        client.Send<QueryAllEventListRep>(reply);
    });
});

}
