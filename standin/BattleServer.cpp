/*
 * Runs the battles, one field for each role, and answers their clients. A connection is greeted
 * and remembered, then Enter ties it to a role and its field, and EnterWorld has the field shown.
 * From then on requests find their player through the connection and mostly become calls on his
 * field, while Tick moves all fields on. Players outlive their connections, so a role that comes
 * back finds its battle as it stands. The players' map also serves as the sign of life for the
 * timer.
 */
#include "standin/BattleServer.h"

#include "config/tables/battlefield.h"
#include "config/tables/map.h"
#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/client/order_queue.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/client/territory.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/gate/gate.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/gang_relation.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/relation.h"
#include "protocol/messages/ls/role.h"
#include "standin/Reports.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int BattlefieldId = 1;
constexpr int BlockSide = 64;
constexpr int CityKind = 1;
constexpr int WithoutAlliance = -1;
constexpr int AtTarget = 2;  // kind of an attack
// Both the pause between two ticks and the time that passes in the fields at each, so the battle
// keeps pace with the clock.
constexpr double Step = 0.2; // seconds
constexpr float CameraDistance = 300;
constexpr int OwnArea = 1;                       // of the map; whatever lies in others is the enemy's
constexpr int64_t BattleLasts = 4 * 3600 * 1000; // milliseconds

// The commands that orders come from.
enum OrderKind { Move = 2, Attack = Battlefield::AttackOrder, Hold = Battlefield::HoldOrder };

// The first two on the map.
static Battlefield::Cities FindCities(const MapDataSet& map)
{
    // A key point holds the column in its lowest 14 bits, the row in the next 14 and the kind
    // above them. So 268484623 is kind 1, column 15 and row 3, with its centre at (992, 224).
    // Points of other kinds are gathered as lands.
    std::vector<Vector2D> cities, lands;
    for (const int32_t point : map._map._keyPoints)
        (point >> 28 == CityKind ? cities : lands)
            .push_back({(static_cast<float>(point & 0x3FFF) + 0.5f) * BlockSide,
                        (static_cast<float>(point >> 14 & 0x3FFF) + 0.5f) * BlockSide});
    // Measured from the first city, which becomes the player's own.
    const auto away = [&](const Vector2D& land) { return std::hypot(land.x - cities[0].x, land.y - cities[0].y); };
    // The calls of at come first and throw on a map with fewer than two cities, so plain indexes
    // will do afterwards.
    const Vector2D middle{(cities.at(0).x + cities.at(1).x) / 2, (cities[0].y + cities[1].y) / 2};
    // Without lands the own city stands in, since the end of an empty list must not be
    // dereferenced. The waters are sorted by their distance from the middle between the cities.
    return {cities[0], cities[1], lands.empty() ? cities[0] : *std::ranges::min_element(lands, {}, away),
            Battlefield::FindWaters(map._map, middle)};
}

BattleServer::BattleServer(ServerThread& thread, World& world, std::function<std::string()> files)
    : thread(thread), world(world), content(world.content), files(std::move(files)),
      weapons(content.ReadTable<TCombatWeaponInfo>("tcombat_weapon_info"))
{
    const auto battlefields = content.ReadTable<TBattlefield>("tbattlefield");
    // The table must have the battlefield's row, for it is dereferenced unchecked.
    const auto map = content.ReadMap<MapDataSet>(battlefields.Get(BattlefieldId)->_mapFile);
    cities = FindCities(map);
    areas = map._subarea.subarea;
    // Comes after cities and areas are filled, because the answers read both.
    server = std::make_unique<TcpServer>(thread, MakeAnswers(), [this](const auto& client) { Greet(client); });
    thread.Run([this] { Tick(); });
}

BattleServer::~BattleServer()
{
    // The server goes first, so that its answers are gone before the players they work on.
    server.reset();
    // Lets go of what Tick's weak pointer watches, so a tick that is still due does nothing.
    thread.Run([this] { players.reset(); });
}

void BattleServer::Tick()
{
    // Fields of players without a connection go on as well.
    for (auto& [id, player] : *players)
        player.field.Pass(Step);
    // The callback may come due after this object is gone. It therefore looks at its own weak
    // pointer first and touches `this` just when the players still exist.
    thread.After(Step, [this, alive = std::weak_ptr(players)] {
        if (!alive.expired()) Tick();
    });
}

void BattleServer::Greet(const std::shared_ptr<Peer>& client)
{
    // The list holds weak pointers, and this is where those of closed connections are swept out.
    std::erase_if(clients, [](const auto& old) { return old.expired(); });
    // Enter looks for the client in this list, so it must be here before the first request is
    // answered.
    clients.push_back(client);
    client->Send<Challenge>({});
}

void BattleServer::CutConnections()
{
    thread.Run([this] {
        // The exchange empties the member before the first Close, so the loop is not upset if
        // closing changes the list.
        for (const auto& client : std::exchange(clients, {}))
            if (const auto peer = client.lock()) peer->Close();
    });
}

BattleServer::Player* BattleServer::Of(const Peer& client)
{
    // A lost connection locks to null and matches no client. None is found for a client that has
    // not entered, or whose role has since moved to another connection.
    for (auto& [id, player] : *players)
        if (player.connection.lock().get() == &client) return &player;
    return nullptr;
}

Answers BattleServer::MakeAnswers()
{
    Answers answers;
    AnswerTroops(answers);
    AnswerPolicies(answers);
    AnswerMarks(answers);
    AnswerEvents(answers);
    AnswerMissions(answers);
    AnswerCities(answers);
    AnswerEntry(answers);
    AnswerOrders(answers);
    AnswerQueues(answers);
    AnswerWork(answers);
    AnswerConstruction(answers);
    AnswerRelations(answers);
    AnswerBuildings(answers);
    AnswerSelection(answers);
    // What the battle does not answer itself goes to the world, with the role that the player has
    // there. A client that has not entered gets no answer.
    answers.OnOthers([this](const qvio::ProtocolItem& request, const qvio::Body& body, Peer& client) {
        if (const Player* player = Of(client)) world.Answer(request, body, &player->role, client);
    });
    return answers;
}

void BattleServer::AnswerEntry(Answers& answers)
{
    // This and the next two requests can come before the client has a player, so they are
    // registered without one. The two at the end are given the player.
    answers.On<MapDataURLReq>([this](const auto&, Peer& client) {
        // files is called for each request, so the address may change while the server runs.
        client.Send<MapDataURLRep>({._urlPrefix = files() + "/maps/" + content.MapVersion() + "/"});
    });
    answers.On<EnterBattleFromLobbyReq>(
        [this](const auto& request, Peer& client) { Enter(request._userName, request.roleId, client); });
    // The role's older connection goes; the one that asks is a newer one.
    answers.On<KickBattleFromLobbyReq>([this](const auto& request, Peer& client) {
        const auto player = players->find(request.roleId);
        // The connection is taken out of the player before it is closed, so neither Of nor Report
        // finds it any more. An unknown role is confirmed just the same.
        if (player != players->end())
            if (const auto old = std::exchange(player->second.connection, {}).lock()) old->Close();
        client.Send<KickBattleFromLobbyRes>({});
    });
    On<EnterWorld>(answers, [this](const auto& request, Player& player, Peer&) { ShowField(player, request.view); });
    On<ChangeViewSet>(answers, [](const auto& request, Player& player, Peer&) {
        player.field.Look(request.mapId, request.view, request.isFirst);
    });
}

void BattleServer::Enter(const std::string& name, int64_t roleId, Peer& client)
{
    // The answer gets a plain reference, but role and player need the weak pointer, so it is
    // looked up by address. Greet has put it into the list.
    const auto connection = std::ranges::find(clients, &client, [](const auto& peer) { return peer.lock().get(); });
    Role& role = world.Make(roleId);
    role.name = name;
    role.SetBattle(*connection);
    // A role that is already here keeps its player, with field and staff; the new Player built for
    // the call is then thrown away.
    Player& player = players->try_emplace(roleId, Player{roleId, role, {}, Battlefield(roleId, name, cities, weapons)})
                         .first->second;
    // A kept player still has his former connection, or none, so it is set in both cases.
    player.connection = *connection;
    // Must come before the relations are sent below, which ask the field whether it is at peace.
    if (peaceful.contains(roleId)) player.field.MakePeace();
    // The callback holds a reference to the player, so the map must not move its entries while
    // fields are running.
    player.field.onLoss = [this, &player](const EnterAttr& lost) { Report(player, lost); };
    const auto& units = player.field.Units();

    // The reply to the request goes first, followed by what the client is told unasked: the role,
    // its relations and the view. The first unit is the player's city and supplies the time, the
    // capital and the camp.
    client.Send<EnterBattleFromLobbyRep>({.firstPlayerCreateCityTime = units[0].state.lastUpdateTime});
    client.Send<SynRoleInfo>({.roleId = roleId,
                              ._roleName = name,
                              .level = 2,
                              .curXp = 20,
                              .maxXp = 100,
                              .capitalId = units[0].state.id.instance,
                              ._capitalName = units[0].state._name,
                              .money = role.purse.Count(GT_MONEY),
                              .moneyRate = 100,
                              .diamond = role.purse.Count(GT_DIAMOND),
                              .crystal = role.purse.Count(GT_CRYSTAL),
                              .curArmyNum = static_cast<int32_t>(Troops(player.field, roleId).size()),
                              .maxArmyNum = 40,
                              .curLeaderPower = 12,
                              .maxLeaderPower = 60,
                              .cities = {Share(CityOf(units[0].state))},
                              .currPolicyPoint = player.staff.policyPoints,
                              .maxPolicyPoint = 10,
                              .campId = units[0].state.campId,
                              .curGangLeaderPoint = 10});
    // The second list stays empty. The one other role is put among the enemies in war and among
    // the neutrals at peace, and the opposite list gets nobody.
    const std::vector<int64_t> other{Battlefield::Enemy}, nobody;
    const bool isAtPeace = player.field.IsAtPeace();
    client.Send<SynRelationship>({.enemies = isAtPeace ? nobody : other, .neutrals = isAtPeace ? other : nobody});
    client.Send<SynGangRelationship>({.gangId = WithoutAlliance});
    // The camera starts above the front, not above the city.
    client.Send<SynRoleView>(
        {.roleId = roleId, .mapId = {1, 1}, .view = {.target = player.field.Front(), .distance = CameraDistance}});
}

void BattleServer::ShowField(Player& player, const ViewParam& view)
{
    const auto peer = player.connection.lock();
    const auto& city = player.field.Units()[0].state;
    peer->Send<SynCityList>(
        {.roleId = city.id.owner, .cities = {Share(CityAttr{city.id, city.objAttr.weaType, city.curpos, city._name})}});
    // Both sides are entered as roles without an alliance, each with its camp; the enemy's is 0.
    SynTerritoryInfo::Data land{.gangs = {{city.id.owner, WithoutAlliance}, {Battlefield::Enemy, WithoutAlliance}},
                                .camps = {{city.id.owner, city.campId}, {Battlefield::Enemy, 0}}};
    // Each territory gets an owner from the area it lies in: area 1 goes to the player, and 2 or
    // any other number to the enemy.
    for (const auto& [territory, area] : areas)
        land.ters[territory] = area == OwnArea ? city.id.owner : Battlefield::Enemy;
    peer->Send<SynTerritoryInfo>(land);
    peer->Send<LogicRankRep>({.roleRank = 1, .startTime = city.lastUpdateTime, .leftTime = BattleLasts});
    // Comes last, when the client has been told who owns the cities and the land.
    player.field.Show(peer, view);
}

void BattleServer::AnswerOrders(Answers& answers)
{
    On<MoveTo>(answers, [](const auto& order, Player& player, Peer&) {
        // An empty path is ignored, as it has no last point to serve as the destination.
        if (!order.toList.empty())
            player.field.Order(order.id, {.eventType = Move, .despos = order.toList.back(), .pathList = order.toList});
    });
    On<MoveFindPathReq>(answers, [](const auto& order, Player& player, Peer&) {
        // No path comes with this request, so the field is given the destination alone.
        player.field.Order(order.id, {.eventType = Move, .despos = order.despos});
    });
    On<MoveFindPathReqBatch>(answers, [](const auto& order, Player& player, Peer&) {
        // The counter gives each unit a place of its own near the common destination: the first
        // gets 0, the next 1. Otherwise all would be sent to the same spot.
        for (size_t i = 0; const auto& bean : order.beans)
            player.field.Order(bean->id, {.eventType = Move, .despos = Battlefield::PlaceInCompany(bean->despos, i++)});
    });
    On<FollowToReq>(answers, [](const auto& order, Player& player, Peer&) {
        // Just the leader's present place is handed on, so the order does not know whom it
        // follows. If the leader is not found, nobody moves.
        if (const auto* leader = player.field.Find(order.followTargetId))
            for (const MapObjId& id : order.followIds)
                player.field.Order(id, {.eventType = Move, .despos = leader->state.curpos});
    });
    On<MapObjHoldReq>(answers, [](const auto& order, Player& player, Peer&) {
        player.field.Order(order.id, {.eventType = Hold, .despos = order.dest});
    });
    On<AttackToReq>(answers, [](const auto& order, Player& player, Peer&) {
        player.field.Order(order.id, {.eventType = Attack, .despos = order.dest, .targetId = order.targetId});
    });
    On<AttackToBatchReq>(answers, [](const auto& order, Player& player, Peer&) {
        // All attackers share the target, but each has its own destination.
        for (const auto& each : order.attackerList)
            player.field.Order(each->id, {.eventType = Attack, .despos = each->dest, .targetId = order.targetId});
    });
    On<StopMove>(answers, [](const auto& order, Player& player, Peer&) { player.field.Stop(order.id); });
    // Stopping an attack and stopping a march come to the same call, so either request halts
    // whatever the unit is doing.
    On<StopAttack>(answers, [](const auto& order, Player& player, Peer&) { player.field.Stop(order.attackerId); });
    On<StopAttackBatch>(answers, [](const auto& order, Player& player, Peer&) {
        for (const MapObjId& id : order.attackerIds)
            player.field.Stop(id);
    });
}

void BattleServer::AnswerQueues(Answers& answers)
{
    On<AddExecuteListReq>(answers, [](const auto& order, Player& player, Peer&) {
        // The values are given by position, so their order must match the members of the order
        // type. The final true marks an order for the queue; the direct orders above leave it out.
        player.field.Order(
            order.id, {order.eventType, order.moveMapId, order.curpos, order.despos, order.moveType, order.targetId},
            true);
    });
    On<AddExecuteListReqBatch>(answers, [](const auto& order, Player& player, Peer&) {
        // Places are dealt out as for a direct march of several units. Move type and target are
        // not passed and keep their defaults.
        for (size_t i = 0; const auto& bean : order.beans)
            player.field.Order(
                bean->id,
                {order.eventType, order.moveMapId, bean->curPos, Battlefield::PlaceInCompany(bean->despos, i++)}, true);
    });
    On<DeleteExecuteListReq>(answers, [](const auto& order, Player& player, Peer&) {
        // Takes one order out by its index, whereas the next request drops all that are waiting.
        player.field.DropOrder(order.id, static_cast<size_t>(order.index));
    });
    On<RemoveExecuteListReq>(
        answers, [](const auto& order, Player& player, Peer&) { player.field.DropWaitingOrders(order.id); });
    On<QueryAllEventListReq>(answers, [](const auto&, Player& player, Peer& client) {
        QueryAllEventListRep::Data reply{.eventNum = 5};
        for (const auto& unit : player.field.Units())
            if (!unit.orders.empty()) reply.eventLists.push_back(Share(ExecuteListBeans{unit.state.id, unit.orders}));
        client.Send<QueryAllEventListRep>(reply);
    });
}

}
