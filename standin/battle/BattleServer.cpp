#include "standin/battle/BattleServer.h"

#include "config/tables/map.h"
#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/client/order_queue.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/client/territory.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/gate/gate.h"
#include "protocol/messages/ls/area.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/gang_relation.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/relation.h"
#include "protocol/messages/ls/role.h"
#include "standin/battle/Reports.h"
#include "standin/battle/Techs.h"
#include "standin/goods/Wardrobe.h"
#include "standin/lobby/Battles.h"
#include "standin/world/BattleSettings.h"
#include "standin/world/Payments.h"
#include "standin/world/Refusals.h"
#include "standin/world/RoleBattles.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int AtTarget = 2;  // kind of an attack
constexpr double Step = 0.2; // seconds
constexpr float CameraDistance = 300;

// The commands that orders come from.
constexpr int32_t InHaste = 1; // a march, or an assault
enum OrderKind { Move = Battlefield::MoveOrder, Attack = Battlefield::AttackOrder, Hold = Battlefield::HoldOrder };

BattleServer::BattleServer(ServerThread& thread, World& world, std::function<std::string()> files)
    : thread(thread), world(world), content(world.content), files(std::move(files)),
      weapons(content.ReadTable<TCombatWeaponInfo>("tcombat_weapon_info")),
      armyCosts(content.ReadTable<TArmyProductCost>("tarmy_product_cost")),
      battlefields(content.ReadTable<TBattlefield>("tbattlefield")),
      levels(content.ReadTable<TRoleLevel>("trole_level")),
      centres(content.ReadTable<TCityProductRate>("tcity_product_rate")),
      missions(content.ReadTable<TMission>("tmission")), npcs(content.ReadTable<TNpcRefresh>("tnpc_refresh")),
      settings(content.ReadTable<TInitGConfig>("tinit_g_config")),
      cities(content.ReadTable<TMapDataEditor>("tmap_data_editor")),
      cityRules(content.ReadTable<TSpecialCityRules>("tspecial_city_rules"))
{
    world.Kept<CityStock>().pay = [this](Peer& client, const Purse::Goods& cost) {
        Player* player = Of(client);
        return player && Pay(*player, cost) == 0;
    };
    server = std::make_unique<TcpServer>(thread, MakeAnswers(), [this](const auto& client) { Greet(client); });
    thread.Run([this] { Tick(); });
}

BattleServer::~BattleServer()
{
    server.reset();
    thread.Run([this] {
        world.Kept<CityStock>() = {};
        battles.reset();
    });
}

void BattleServer::Tick()
{
    for (auto& [id, battle] : *battles) {
        battle.field.Pass(Step);
        ReturnEnemies(battle);
        WatchVote(battle);
        if (battle.nextLook > Now()) continue;
        battle.nextLook = Now() + 1000;
        Watch(battle);
    }
    thread.After(Step, [this, alive = std::weak_ptr(battles)] {
        if (!alive.expired()) Tick();
    });
}

void BattleServer::Greet(const std::shared_ptr<Peer>& client)
{
    std::erase_if(clients, [](const auto& old) { return old.expired(); });
    clients.push_back(client);
    client->Send<Challenge>({});
}

void BattleServer::CutConnections()
{
    thread.Run([this] {
        for (const auto& client : std::exchange(clients, {}))
            if (const auto peer = client.lock()) peer->Close();
    });
}

BattleServer::Player* BattleServer::Of(const Peer& client)
{
    for (auto& [number, battle] : *battles)
        for (auto& [id, player] : battle.players)
            if (player.connection.lock().get() == &client) return &player;
    return nullptr;
}

Answers BattleServer::MakeAnswers()
{
    Answers answers;
    AnswerTroops(answers);
    AnswerHouses(answers);
    AnswerSupplies(answers);
    AnswerTransport(answers);
    AnswerPolicies(answers);
    AnswerMarks(answers);
    AnswerEvents(answers);
    AnswerMissions(answers);
    AnswerSpoils(answers);
    AnswerPlots(answers);
    AnswerRanks(answers);
    AnswerReturns(answers);
    AnswerVotes(answers);
    AnswerCities(answers);
    AnswerEntry(answers);
    AnswerAreas(answers);
    AnswerOrders(answers);
    AnswerQueues(answers);
    AnswerWork(answers);
    AnswerConstruction(answers);
    AnswerAffairs(answers);
    AnswerFactories(answers);
    AnswerEngineers(answers);
    AnswerVillages(answers);
    AnswerGiving(answers);
    AnswerMorale(answers);
    AnswerStudy(answers);
    AnswerOfficers(answers);
    AnswerRelations(answers);
    AnswerAlliances(answers);
    AnswerMembers(answers);
    AnswerDiplomacy(answers);
    AnswerBuildings(answers);
    AnswerSelection(answers);
    AnswerSituation(answers);
    answers.OnOthers([this](const qvio::ProtocolItem& request, const qvio::Body& body, Peer& client) {
        if (const Player* player = Of(client)) world.Answer(request, body, &player->role, client);
    });
    return answers;
}

void BattleServer::AnswerEntry(Answers& answers)
{
    answers.On<MapDataURLReq>([this](const auto&, Peer& client) {
        client.Send<MapDataURLRep>({._urlPrefix = files() + "/maps/" + content.MapVersion() + "/"});
    });
    answers.On<EnterBattleFromLobbyReq>([this](const auto& request, Peer& client) { Enter(request, client); });
    // The role's older connection goes; the one that asks is a newer one.
    answers.On<KickBattleFromLobbyReq>([this](const auto& request, Peer& client) {
        for (auto& [id, battle] : *battles)
            if (const auto player = battle.players.find(request.roleId); player != battle.players.end())
                if (const auto old = std::exchange(player->second.connection, {}).lock()) old->Close();
        client.Send<KickBattleFromLobbyRes>({});
    });
    // For good, as far as the lobby knows. What the player had stays where it is.
    On<QuitBattlefieldReq>(answers, [](const auto&, Player& player, Peer& client) {
        RoleBattles& own = player.role.Kept<RoleBattles>();
        own.all.erase(player.battle.row.id);
        own.isNews = true;
        client.Send<QuitBattlefieldRes>({});
    });
    On<EnterWorld>(answers, [this](const auto& request, Player& player, Peer&) { ShowField(player, request.view); });
    On<NoticeTechChangeReq>(answers, [](const auto&, Player& player, Peer&) { Dress(player); });
    On<ChangeViewSet>(answers, [](const auto& request, Player& player, Peer&) {
        player.field.Look(player.side, request.mapId, request.view, request.isFirst);
    });
}

BattleServer::Battle& BattleServer::Open(int32_t battlefield, int32_t id)
{
    if (const auto found = battles->find(id); found != battles->end()) return found->second;
    const qv::Battlefield* row = battlefields.Get(battlefield);
    if (!row) row = battlefields.Get(Battles::FirstBattlefield);
    const Battlefield::Ground ground(content.ReadMap<MapDataSet>(row->_mapFile));
    Battle& battle = battles->try_emplace(id, id, *row, ground, weapons).first->second;
    const InitGConfig* rules = settings.Get(row->id);
    battle.field.attacksNeighbours = rules && rules->neighborAttack == 1;
    battle.field.onLoss = [this, &battle](const EnterAttr& lost) { Report(battle, lost); };
    const auto count = [&battle](int64_t id, auto what) {
        if (const auto player = battle.players.find(id); player != battle.players.end()) what(player->second.staff);
    };
    battle.field.onBuilt = [count](const EnterAttr& built) {
        count(built.id.owner, [](Staff& staff) { staff.built++; });
    };
    battle.field.onCapture = [count](int64_t by, const EnterAttr& lost) {
        count(by, [&lost](Staff& staff) { staff.captured[lost.objAttr.weaType]++; });
    };
    return battle;
}

void BattleServer::Enter(const EnterBattleFromLobbyReq::Data& request, Peer& client)
{
    const auto connection = std::ranges::find(clients, &client, [](const auto& peer) { return peer.lock().get(); });
    Role& role = world.Make(request.roleId);
    role.name = request._userName;
    role.SetBattle(*connection);
    Battle& battle = Open(request.battleId, Battles::On(std::max(request.battleId, 1), role.id));
    Battlefield::Side& side = battle.field.Join(role.id, role.name);
    const auto [place, isNew] = battle.players.try_emplace(role.id, Player{role.id, role, battle, battle.field, side});
    Player& player = place->second;
    if (!isNew && battle.row.dayReward) player.staff.isDayOver = true;
    player.connection = *connection;
    if (const Alliance* alliance = world.alliances.Of(role.id)) {
        side.alliance = alliance->id;
        side.allianceName = alliance->name;
        side.badge = alliance->badge;
    }
    if (peaceful.contains(role.id)) battle.field.MakePeace(side);
    Dress(player);
    // Where players choose, one who begins without a city is asked. Others land beside their allies.
    const bool isAsked = battle.row.areaSwitch && role.isHomeless;
    side.isBorn = isAsked && !role.isNewcomer;
    if (!isAsked && (battle.field.Settle(side, battle.field.AreaOf(side.alliance)) || battle.field.Settle(side, 0)))
        for (int32_t more = 1; more < role.cities; ++more)
            battle.field.Extend(side);
    if (const auto* citadel = battle.field.Citadel(); isNew && role.hasCitadel && citadel)
        battle.field.GiveAway(battle.field.Join(citadel->state.id.owner, ""), citadel->state.id, role.id);

    const auto* city = battle.field.Find(side.city);
    client.Send<EnterBattleFromLobbyRep>({.firstPlayerCreateCityTime = city ? city->state.lastUpdateTime : 0,
                                          .battleSetting = role.Kept<BattleSettings>().values});
    TellRole(player);
    // A connection that was lost goes on where it was.
    const bool wasHere = side.view.distance > 0;
    client.Send<SynRoleView>(
        {.roleId = role.id,
         .mapId = {1, 1},
         .view = wasHere ? side.view : ViewParam{.target = battle.field.Front(side), .distance = CameraDistance}});
}

// Its units look as the role has chosen in the lobby.
void BattleServer::Dress(Player& player)
{
    for (const auto& [weapon, unit] : player.role.Kept<Wardrobe>().units)
        player.field.Dress(player.side, weapon, unit.effect, unit.look);
}

void BattleServer::TellRole(Player& player)
{
    player.told.Clear();
    WatchRole(player);
    for (const auto& [id, each] : player.battle.players)
        TellRelations(each);
}

void BattleServer::TellRelations(const Player& player)
{
    const auto client = player.connection.lock();
    if (!client) return;
    const Battlefield::Side& side = player.side;
    SynRelationship::Data relations;
    SynGangRelationship::Data alliances{.gangId = side.alliance};
    for (const auto& [id, other] : player.field.Sides()) {
        if (id == player.roleId) continue;
        const bool isFriend = side.area != 0 && other.area == side.area,
                   isFoe = player.field.AreFoes(id, player.roleId);
        (isFriend ? relations.friends : isFoe ? relations.enemies : relations.neutrals).push_back(id);
        if (other.alliance <= 0 || other.alliance == side.alliance) continue;
        const int32_t pact = player.field.PactOf(side.alliance, other.alliance);
        (pact == RelationType::Neutrality                        ? alliances.neutrals
         : pact == RelationType::Alliance || (!pact && isFriend) ? alliances.friends
                                                                 : alliances.enemies)
            .push_back(other.alliance);
    }
    client->Send<SynRelationship>(relations);
    client->Send<SynGangRelationship>(alliances);
}

void BattleServer::ShowField(Player& player, const ViewParam& view)
{
    const auto peer = player.connection.lock();
    peer->Send<SynCityList>(player.field.CitiesOf(player.side));
    SynTerritoryInfo::Data land{.ters = player.field.Owners()};
    for (const auto& [id, side] : player.field.Sides()) {
        land.gangs[id] = side.alliance;
        land.camps[id] = side.area;
    }
    peer->Send<SynTerritoryInfo>(land);
    TellRank(player, *peer);
    player.field.Show(player.side, peer, view);
}

// Where a player without a city begins: the area that he has chosen, or any.
void BattleServer::AnswerAreas(Answers& answers)
{
    const auto settle = [this](Player& player, int32_t area) {
        if (!player.field.Settle(player.side, area)) return false;
        TellRole(player);
        if (const auto client = player.connection.lock()) client->Send<SynCityList>(player.field.CitiesOf(player.side));
        return true;
    };
    On<AreaCheckReq>(answers, [](const auto&, Player& player, Peer& client) {
        AreaCheckRep::Data reply{.limitArea = -1};
        for (const auto& [area, cities] : player.field.Areas())
            reply.areaMap[area] = Share(AreaInfo{cities.first, cities.first - cities.second});
        client.Send<AreaCheckRep>(reply);
    });
    // Also for one who has a city elsewhere.
    On<AreaJoinReq>(answers, [settle](const auto& request, Player& player, Peer& client) {
        const int32_t before = std::exchange(player.side.area, 0);
        if (settle(player, request.index)) return client.Send<AreaJoinRep>({.pos = player.side.home});
        player.side.area = before;
        client.Send<RequestRes>({.reqType = AreaJoinReq::PROTOCOL_TYPE, .ret = AreaIsFull});
    });
    On<AreaCheckAndJoinReq>(answers, [settle](const auto&, Player& player, Peer& client) {
        settle(player, 0);
        client.Send<AreaCheckAndJoinRep>({.pos = player.side.home, .campId = player.side.area});
    });
}

void BattleServer::AnswerOrders(Answers& answers)
{
    On<MoveTo>(answers, [](const auto& order, Player& player, Peer&) {
        if (!order.toList.empty())
            player.field.Order(player.side, order.id,
                               {.eventType = Move, .despos = order.toList.back(), .pathList = order.toList});
    });
    On<MoveFindPathReq>(answers, [](const auto& order, Player& player, Peer&) {
        player.field.Order(player.side, order.id, {.eventType = Move, .despos = order.despos});
        if (order.type == InHaste) player.field.Hurry(player.side, order.id);
    });
    On<MoveFindPathReqBatch>(answers, [](const auto& order, Player& player, Peer&) {
        for (size_t i = 0; const auto& bean : order.beans)
            player.field.Order(player.side, bean->id,
                               {.eventType = Move, .despos = Battlefield::PlaceInCompany(bean->despos, i++)});
    });
    On<FollowToReq>(answers, [](const auto& order, Player& player, Peer&) {
        for (const MapObjId& id : order.followIds)
            player.field.Follow(player.side, id, order.followTargetId);
    });
    On<MapObjHoldReq>(answers, [](const auto& order, Player& player, Peer&) {
        player.field.Order(player.side, order.id, {.eventType = Hold, .despos = order.dest});
    });
    On<BuildingBaseRallyPointReq>(answers, [](const auto& order, Player& player, Peer& client) {
        if (player.field.Rally(player.side, order.buildingId, order.dest))
            client.Send<BuildingBaseRallyPointRep>({.buildingId = order.buildingId, .dest = order.dest});
    });
    const auto isAllowed = [](const Player& player, const MapObjId& target, Peer& client) {
        const auto* foe = player.field.Find(target);
        if (!foe || player.field.MayAttack(player.roleId, *foe)) return true;
        client.Send<AttackToRep>({.retCode = TooFarToAttack});
        return false;
    };
    On<AttackToReq>(answers, [isAllowed](const auto& order, Player& player, Peer& client) {
        if (!isAllowed(player, order.targetId, client)) return;
        player.field.Order(player.side, order.id,
                           {.eventType = Attack, .despos = order.dest, .targetId = order.targetId});
        if (order.type == InHaste) player.field.Hurry(player.side, order.id);
    });
    On<AttackToBatchReq>(answers, [isAllowed](const auto& order, Player& player, Peer& client) {
        if (!isAllowed(player, order.targetId, client)) return;
        for (const auto& each : order.attackerList)
            player.field.Order(player.side, each->id,
                               {.eventType = Attack, .despos = each->dest, .targetId = order.targetId});
    });
    On<StopMove>(answers, [](const auto& order, Player& player, Peer&) { player.field.Stop(player.side, order.id); });
    On<StopAttack>(answers,
                   [](const auto& order, Player& player, Peer&) { player.field.Stop(player.side, order.attackerId); });
    On<StopAttackBatch>(answers, [](const auto& order, Player& player, Peer&) {
        for (const MapObjId& id : order.attackerIds)
            player.field.Stop(player.side, id);
    });
}

void BattleServer::AnswerQueues(Answers& answers)
{
    On<AddExecuteListReq>(answers, [](const auto& order, Player& player, Peer&) {
        player.field.Order(
            player.side, order.id,
            {order.eventType, order.moveMapId, order.curpos, order.despos, order.moveType, order.targetId}, true);
    });
    On<AddExecuteListReqBatch>(answers, [](const auto& order, Player& player, Peer&) {
        for (size_t i = 0; const auto& bean : order.beans)
            player.field.Order(
                player.side, bean->id,
                {order.eventType, order.moveMapId, bean->curPos, Battlefield::PlaceInCompany(bean->despos, i++)}, true);
    });
    On<DeleteExecuteListReq>(answers, [](const auto& order, Player& player, Peer&) {
        player.field.DropOrder(player.side, order.id, static_cast<size_t>(order.index));
    });
    On<RemoveExecuteListReq>(
        answers, [](const auto& order, Player& player, Peer&) { player.field.DropLastOrder(player.side, order.id); });
    On<QueryAllEventListReq>(answers, [](const auto&, Player& player, Peer& client) {
        QueryAllEventListRep::Data reply{.eventNum = CountOrdersInMind(player.role)};
        for (const auto& unit : player.field.Units())
            if (!unit.orders.empty()) reply.eventLists.push_back(Share(ExecuteListBeans{unit.state.id, unit.orders}));
        client.Send<QueryAllEventListRep>(reply);
    });
}

}
