/*
 * Runs the battles: it opens them on demand, takes players in, moves the fields on and turns their
 * events into messages, deeds and alarms. Enter finds or opens the battle, joins a side, equips it
 * and settles it; the client's EnterWorld then makes ShowField send the field. Tick drives what
 * follows and removes players and battles that are done. The methods share battles and clients, so
 * work that starts outside the server thread is passed to it with thread.Run.
 */
#include "standin/battle/BattleServer.h"

#include "config/tables/map.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/client/territory.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/gate/gate.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/gang_relation.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/relation.h"
#include "protocol/messages/ls/role.h"
#include "standin/battle/Alarms.h"
#include "standin/battle/Nuclear.h"
#include "standin/battle/Reports.h"
#include "standin/goods/Wardrobe.h"
#include "standin/people/Ranked.h"
#include "standin/world/BattleSettings.h"
#include "standin/world/Battles.h"
#include "standin/world/Enemies.h"
#include "standin/world/FirstWin.h"
#include "standin/world/Inbox.h"
#include "standin/world/Pace.h"
#include "standin/world/Payments.h"
#include "standin/world/Refusals.h"
#include "standin/world/RoleBattles.h"

#include <algorithm>
#include <chrono>

namespace standin {

using namespace qv;
using qvio::Share;

// Both the time that one step simulates and the pause between ticks. With a pace of 3, a tick
// moves the field on by 3 * 0.2 = 0.6 seconds.
constexpr double Step = 0.2; // seconds
constexpr float CameraDistance = 300;

BattleServer::BattleServer(ServerThread& thread, World& world, std::function<std::string()> files)
    : thread(thread), world(world), content(world.content),
      weapons(content.ReadTable<TCombatWeaponInfo>("tcombat_weapon_info")),
      kinds(content.ReadTable<TCombatArmyType>("tcombatarmytype")),
      buildings(content.ReadTable<TBuildingCost>("tbuilding_cost")),
      troopLevels(content.ReadTable<TArmyUpLevelCost>("tarmy_upLevel_cost")),
      cityRules(content.ReadTable<TSpecialCityRules>("tspecial_city_rules")),
      centres(content.ReadTable<TCityProductRate>("tcity_product_rate")), files(std::move(files)),
      battlefields(content.ReadTable<TBattlefield>("tbattlefield")),
      levels(content.ReadTable<TRoleLevel>("trole_level")), settings(content.ReadTable<TInitGConfig>("tinit_g_config")),
      cities(content.ReadTable<TMapDataEditor>("tmap_data_editor")),
      techs(content.ReadTable<TLobbyTechCost>("tlobby_tech_cost")),
      dayRewards(content.ReadTable<TBattlefieldDayReward>("tbattlefield_day_reward"))
{
    // Players write to him as to everybody else.
    Role& marshal = world.Roles().try_emplace(Forces::Enemy, Forces::Enemy).first->second;
    marshal.name = "Marshal Oduya";
    marshal.Kept<NamedAlliance>().assign(Enemies::Everywhere);
    AnswerEntry();
    BattleFeature::StartAll(*this);
    // What has no handler of its own goes to the world, but only from a client that has a player.
    // Others get no answer to it.
    answers.OnOthers([this](const qvio::ProtocolItem& request, const qvio::Body& body, Peer& client) {
        if (const Player* player = Of(client)) this->world.Answer(request, body, &player->role, client);
    });
    // The answers are moved into the server, so each handler has to be registered before this
    // line.
    server = std::make_unique<TcpServer>(thread, std::move(answers), [this](const auto& client) { Greet(client); });
    thread.Run([this] { Tick(); });
}

// The server ends first, so that no request comes in while the battles go. They are released on
// the server thread, where Tick uses them, and a tick that still waits finds its weak pointer
// expired and does nothing.
BattleServer::~BattleServer()
{
    server.reset();
    thread.Run([this] { battles.reset(); });
}

void BattleServer::Tick()
{
    for (auto& [id, battle] : *battles)
        for (auto player = battle.players.begin(); player != battle.players.end();) {
            // Whoever has given up has answers as long as he looks at the battle.
            const bool hasGone = player->second.side.hasGivenUp && player->second.connection.expired();
            // erase returns the player after the removed one, so the loop itself must not step on.
            player = hasGone ? battle.players.erase(player) : std::next(player);
        }
    // Who has merely lost his connection still counts, so a battle goes on with nobody connected.
    // A new one isn't empty here, since Enter opens it and adds its player in one call.
    std::erase_if(*battles, [](const auto& each) { return each.second.players.empty(); });
    for (auto& [id, battle] : *battles) {
        // A faster pace means more steps, not longer ones, which keeps the simulation as fine as
        // at normal pace. The calls of eachStep still come once a tick.
        for (int32_t passed = 0; passed < world.Kept<Pace>().times; passed++)
            battle.field.Pass(Step);
        for (const auto& call : eachStep)
            call(battle);
        // Ticks come every 0.2 seconds, but Watch runs at most once in 1000 milliseconds, so about
        // every fifth tick gets this far.
        if (battle.nextLook > Now()) continue;
        battle.nextLook = Now() + 1000;
        Watch(battle);
    }
    // Asked for after the work, so a slow tick delays the next instead of overlapping it. The weak
    // pointer is tested before this is used, because the server may be gone by then.
    thread.After(Step, [this, alive = std::weak_ptr(battles)] {
        if (!alive.expired()) Tick();
    });
}

void BattleServer::Greet(const std::shared_ptr<Peer>& client)
{
    // The list holds weak pointers and doesn't keep connections open. Expired ones are cleared
    // whenever somebody new connects.
    std::erase_if(clients, [](const auto& old) { return old.expired(); });
    clients.push_back(client);
    client->Send<Challenge>({});
}

// Describes a side's alliance for Enemies, with that side as its only member and chief.
static Alliance AllianceOf(const Side& side)
{
    return {side.alliance, side.allianceName, side.badge, {{side.id, GangDuty::Chief}}};
}

// Each troop that attacks counts.
static void CountAttack(World& world, const Battlefield& field, int64_t by, int64_t on)
{
    // Both must have a side in the field, or at() throws. Attacks by or on a side without an
    // alliance aren't counted.
    const Side &attacker = field.Sides().at(by), &attacked = field.Sides().at(on);
    if (attacker.alliance > 0 && attacked.alliance > 0)
        world.Kept<Enemies>().Count(attacked.alliance, AllianceOf(attacker));
}

void BattleServer::CutConnections()
{
    thread.Run([this] {
        // The list is emptied before the first Close, so nothing that closing sets off can change
        // it during the loop.
        for (const auto& client : std::exchange(clients, {}))
            if (const auto peer = client.lock()) peer->Close();
        for (auto& [id, battle] : *battles)
            for (auto& [role, player] : battle.players)
                player.connection.reset(); // what a closed one was doing keeps it for a moment
    });
}

// Compares addresses through all battles, and gives nullptr for a client that hasn't entered one.
// The pointer holds only until Tick erases the player, so it isn't for keeping.
Player* BattleServer::Of(const Peer& client)
{
    for (auto& [number, battle] : *battles)
        for (auto& [id, player] : battle.players)
            if (player.connection.lock().get() == &client) return &player;
    return nullptr;
}

void BattleServer::AnswerEntry()
{
    // Asked on the way there, not by who has arrived.
    answers.On<MapDataURLReq>([this](const auto&, Peer& client) {
        if (!Of(client)) client.Send<MapDataURLRep>({._urlPrefix = files() + "/maps/" + content.MapVersion() + "/"});
    });
    answers.On<EnterBattleFromLobbyReq>([this](const auto& request, Peer& client) { Enter(request, client); });
    // The role's older connection goes; the one that asks is a newer one.
    answers.On<KickBattleFromLobbyReq>([this](const auto& request, Peer& client) {
        // The connection is taken from the player before it is closed, so Of no longer finds him
        // by it. The player stays in the battle, and the reply comes even if the role was in none.
        for (auto& [id, battle] : *battles)
            if (const auto player = battle.players.find(request.roleId); player != battle.players.end())
                if (const auto old = std::exchange(player->second.connection, {}).lock()) old->Close();
        client.Send<KickBattleFromLobbyRes>({});
    });
    On<QuitBattlefieldReq>([this](const auto&, Player& player, Peer& client) {
        client.Send<QuitBattlefieldRes>({});
        GiveUp(player);
    });
    On<EnterWorld>([this](const auto& request, Player& player, Peer&) { ShowField(player, request.view); });
    On<NoticeTechChangeReq>([this](const auto&, Player& player, Peer&) { Equip(player); });
    On<ChangeViewSet>([](const auto& request, Player& player, Peer&) {
        player.field.sight.Look(player.side, request.mapId, request.view, request.isFirst);
    });
}

// Returns the running battle of that id, whatever the battlefield. Otherwise it builds one, sets
// its rules and connects the field's events to the players.
Battle& BattleServer::Open(int32_t battlefield, int32_t id)
{
    if (const auto found = battles->find(id); found != battles->end()) return found->second;
    const qv::Battlefield* row = battlefields.Get(battlefield);
    // An unknown battlefield is replaced by the first one, whose row has to exist.
    if (!row) row = battlefields.Get(Battles::FirstBattlefield);
    const Ground ground(content.ReadMap<MapDataSet>(row->_mapFile));
    const Levels levels(troopLevels, buildings, row->id);
    // Puts the start into the past, and the end moves along: with hasBegun at 30, a limit of 120
    // minutes leaves 90.
    const int64_t start = Now() - world.Kept<Pace>().hasBegun * Minute;
    // The callbacks below keep a reference to this battle. They are stored in its own field, and
    // so end together with it.
    Battle& battle = battles->try_emplace(id, id, *row, ground, weapons, kinds, levels, start).first->second;
    world.Kept<Enemies>().Meet(AllianceOf(battle.field.Sides().at(Forces::Enemy)));
    // There may be no row of rules. Then only own neighbours aren't demanded, product is 0 and
    // repairedAtOnce keeps its default.
    const InitGConfig* rules = settings.Get(row->id);
    battle.field.borders.onlyNeighbours = rules && rules->neighborAttack == 1;
    battle.product = rules ? rules->produceGoods : 0;
    if (rules) battle.field.works.repairedAtOnce = static_cast<int32_t>(rules->eRepairHp);
    battle.field.fights.onLoss = [this, &battle](int64_t by, const EnterAttr& lost) { Report(battle, by, lost); };
    // Looks the player up at each event, because an owner may be the enemy or somebody who has
    // been removed. Then nothing happens.
    const auto tell = [&battle](int64_t id, auto what) {
        if (const auto player = battle.players.find(id); player != battle.players.end()) what(player->second);
    };
    battle.field.engineers.onForgotten = [tell](int64_t id, const Purse::Goods& paid) {
        tell(id, [&paid](Player& player) { Give(player, paid); });
    };
    // The building goes along, so what was paid returns to that building's city first. Forgotten
    // work above names no place, and its goods go to the capital first.
    battle.field.works.onFailure = [tell](int64_t payer, const MapObjId& id, const Purse::Goods& paid) {
        tell(payer, [&](Player& player) { Give(player, paid, id); });
    };
    battle.field.works.onBuilt = [tell, &battle](const EnterAttr& built) {
        tell(built.id.owner, [](Player& player) { Count(player, DeedKind::Build); });
        TellBuilding(battle, built, true);
    };
    // An upgrade is told to the alliance but, unlike a new building, is no deed.
    battle.field.works.onImproved = [&battle](const EnterAttr& better) { TellBuilding(battle, better, false); };
    battle.field.conquests.onCapture = [tell, &battle](int64_t by, const EnterAttr& lost) {
        TellCapture(battle, by, lost);
        // Only a lost city alarms the owner. The deed below counts for each capture, with the kind
        // of object taken.
        if (lost.objAttr.weaType == Weapon::City)
            tell(lost.id.owner, [&](Player& player) { TellOfLostCity(player, by, lost); });
        tell(by, [&lost](Player& player) { Count(player, DeedKind::Occupy, lost.objAttr.weaType); });
    };
    battle.field.conquests.onLastCity = [tell](int64_t by, int64_t from) {
        tell(from, [by](Player& player) { TellOfLastCity(player, by); });
    };
    battle.field.fights.onAttack = [this, &battle](int64_t by, const Unit& target) {
        // Counted once for the attack, while the loop below may warn several players, if more than
        // one holds the target.
        CountAttack(world, battle.field, by, target.state.id.owner);
        for (auto& [id, player] : battle.players)
            if (player.side.Holds(target.state.id.owner)) WarnOfAttack(player, by, target);
    };
    // Where land votes, the enemy begins with as much of it as a player, and nobody gets more without a fight.
    if (row->voteNeedPercent > 0) {
        battle.field.settlers.TakeVillage(battle.field.Join(Forces::Enemy, ""));
        battle.field.settlers.FortifyVillages();
    }
    // Last, so that these calls find the rules, callbacks and villages in place.
    for (const auto& call : onOpen)
        call(battle);
    return battle;
}

void BattleServer::Enter(const EnterBattleFromLobbyReq::Data& request, Peer& client)
{
    // The handler gets a plain reference, but the player has to keep a weak pointer, so the shared
    // one is looked up among those that Greet stored.
    const auto connection = std::ranges::find(clients, &client, [](const auto& peer) { return peer.lock().get(); });
    Role& role = world.Make(request.roleId);
    // It has ended while his connection was lost: a new one would be none of those that the lobby knows.
    if (role.Kept<RoleBattles>().Find(request.id))
        return client.Send<EnterBattleFromLobbyRep>({.retCode = BattleIsOver});
    role.name = request._userName;
    // Battles is asked for battlefield 1 if the request names 0 or less. Open gets the number as
    // it came and has its own fallback.
    Battle& battle = Open(request.battleId, world.Kept<Battles>().On(std::max(request.battleId, 1), role.id));
    role.SetBattle(*connection, battle.row.memberType);
    role.Kept<Inbox>().TakeCall(battle.id); // whichever way he has come
    role.Kept<Inbox>().TakeCallTo(battle.row.id);
    Side& side = battle.field.Join(role.id, role.name);
    battle.field.Rename(side, role.name);
    // Leaves a player who is already there as he is. Thus isNew tells a first arrival from a
    // return, and joining counts as a deed only once.
    const auto [place, isNew] = battle.players.try_emplace(role.id, role, battle, side);
    Player& player = place->second;
    if (isNew) {
        Count(player, DeedKind::JoinBattleTimes);
        Count(player, DeedKind::JoinSpecifiedBattleTimes, battle.row.id);
    }
    player.staff.hasComeBack = !isNew;
    player.connection = *connection;
    if (const Alliance* alliance = world.alliances.Of(role.id)) {
        side.alliance = alliance->id;
        side.allianceName = alliance->name;
        side.badge = alliance->badge;
    }
    // erase tells whether the battle was still marked, and removes the mark. The first new player
    // gets neutrality with the enemy, and the next one doesn't.
    if (isNew && peaceful.erase(battle.id) > 0)
        battle.field.diplomacy.Relate(role.id, Forces::Enemy, RelationType::Neutrality);
    Equip(player);
    // Where players choose, one who begins without a city is asked. Others land beside their allies.
    const bool isAsked = battle.row.areaSwitch && role.isHomeless;
    side.isBorn = isAsked && !role.isNewcomer;
    // The area of his alliance is tried first, then area 0 for any. More cities follow only if one
    // of the two gave him the first: with role.cities at 3, Extend runs twice.
    if (!isAsked && (battle.field.settlers.Settle(side, battle.field.land.AreaOf(side.alliance)) ||
                     battle.field.settlers.Settle(side, 0)))
        for (int32_t more = 1; more < role.cities; ++more)
            battle.field.settlers.Extend(side);
    // Only at the first arrival, so a citadel that he loses later doesn't return with his next
    // connection. Its present owner is joined as a side, because Give needs one that hands it
    // over.
    if (const auto* citadel = battle.field.land.Citadel(); isNew && role.hasCitadel && citadel) {
        battle.field.conquests.Give(battle.field.Join(citadel->state.id.owner, ""), citadel->state.id, role.id);
        CompleteWeapon(player);
    }

    // Who has yet to choose an area may have no city, and the time sent is then 0.
    const auto* city = battle.field.Find(side.city);
    client.Send<EnterBattleFromLobbyRep>({.firstPlayerCreateCityTime = city ? city->state.lastUpdateTime : 0,
                                          .battleSetting = role.Kept<BattleSettings>().values,
                                          .firstWinId = FirstWinOf(world, role, battle.row.id)});
    TellRole(player);
    // A connection that was lost goes on where it was.
    const bool wasHere = side.view.distance > 0;
    // A distance above 0 marks a view from before, which is sent back. Otherwise the camera starts
    // over the front of his side, at a distance of 300.
    client.Send<SynRoleView>(
        {.roleId = role.id,
         .mapId = {1, 1},
         .view = wasHere ? side.view : ViewParam{.target = battle.field.land.Front(side), .distance = CameraDistance}});
}

// Nothing of him stays there, and he doesn't come back. The last one ends the battle.
void BattleServer::GiveUp(Player& player)
{
    // A second call changes nothing, so the outcome is recorded once.
    if (player.side.hasGivenUp) return;
    player.field.conquests.Abandon(player.side);
    player.field.land.RecallOfficer(player.side);
    player.side.player.reset();
    player.side.destroyed = player.side.lost = 0;
    player.side.hasGivenUp = true;
    const Battle& battle = player.battle;
    // Taken after his cities are abandoned and the losses set to 0. Rewards and experience are
    // then emptied, so that giving up is recorded but pays nothing.
    Outcome outcome = OutcomeOf(player, "", false);
    outcome.reward = outcome.without = outcome.ofDay = {};
    outcome.own.experience = 0;
    // Enter looks for this record and answers BattleIsOver, and IsNews keeps quiet because of it.
    player.role.Kept<RoleBattles>().GiveUp({battle.id, battle.row.id, battle.start, outcome});
    player.role.Kept<Inbox>().Forget(battle.id);
    for (const auto& [id, other] : battle.players)
        other.role.Kept<Inbox>().ForgetOffer(player.roleId, battle.id);
    world.Kept<Battles>().GiveUp(player.roleId, battle.id);
    const auto hasGivenUp = [](const auto& each) { return each.second.side.hasGivenUp; };
    // He is still among the players here, as Tick removes him only when his connection is gone.
    // Those removed earlier had given up too, so asking the ones left is enough.
    if (std::ranges::all_of(battle.players, hasGivenUp)) End(battle);
}

// Whoever was called there and hasn't come is called no more.
void BattleServer::End(const Battle& battle)
{
    // Ends the battle for the lobby and the inboxes only. The object stays until Tick has removed
    // its last player.
    world.Kept<Battles>().End(battle.id);
    for (auto& [id, role] : world.Roles())
        role.Kept<Inbox>().TakeCall(battle.id);
}

// What the next levels of its technology make of a weapon.
static Levels::Strength StrengthBy(const TLobbyTechCost& techs, const CombatWeaponInfo& weapon, int32_t level)
{
    // Without a row for level 1 or for the present level, the technology changes nothing.
    const LobbyTechCost *first = techs.Get(weapon.id, 1), *now = techs.Get(weapon.id, level);
    if (!first || !now) return {};
    // Turns an addition into a factor: a base of 200 and 50 more give 250 / 200 = 1.25. A base of
    // 0 or less gives 1, which also avoids the division by 0.
    const auto growth = [](float base, float more) { return base > 0 ? (base + more) / base : 1; };
    // Fire power is a full value in each row, so its growth is the difference from level 1: 100
    // then and 130 now give 1.3. The other two are additions to the weapon's own values.
    return {.attack =
                growth(static_cast<float>(first->firePower), static_cast<float>(now->firePower - first->firePower)),
            .defence = growth(static_cast<float>(weapon.defenceVal), now->dfFactor),
            .hitPoints = growth(weapon.hpFactor, now->hpFactor)};
}

// What the lobby says of a skin. What makes it better against one kind does so against all.
static Levels::Strength EffectOf(int32_t skin)
{
    enum { WinterInfantry = 11, DesertTank = 31, WinterTank = 32, NightFighter = 41 };
    // These are factors that Equip multiplies in: 1.05 is 5 percent more. A skin that isn't listed
    // changes nothing.
    switch (skin) {
    case WinterInfantry:
        return {.defence = 1.02F};
    case DesertTank:
        return {.attack = 1.05F};
    case WinterTank:
        return {.hitPoints = 1.05F};
    case NightFighter:
        return {.speed = 1.03F};
    default:
        return {};
    }
}

// The same of an opened set of skins.
static Levels::Strength EffectOfSet(int32_t set, const CombatWeaponInfo& weapon)
{
    enum { WinterWar = 1, DesertStorm = 2 };
    constexpr int32_t FirstAircraft = 101; // army type
    // Only army types below 101 see further by this set. For 101 and above it falls through to the
    // next line, which leaves them unchanged.
    if (set == WinterWar && weapon.armyType < FirstAircraft) return {.sight = 1.05F};
    return set == DesertStorm ? Levels::Strength{.endurance = 1.05F} : Levels::Strength();
}

// Its units look as the role has chosen in the lobby, and are as good as all that it has makes them.
void BattleServer::Equip(Player& player) const
{
    const Wardrobe& wardrobe = player.role.Kept<Wardrobe>();
    for (const CombatWeaponInfo& weapon : weapons._data) {
        if (weapon.moveSpeed <= 0) continue; // no troop
        // Begins anew for each weapon, so Equip can run again when the technology changes. The
        // sources multiply: 1.25 from the level and 1.05 from a skin make 1.3125.
        Levels::Strength strength;
        // A weapon that the wardrobe doesn't have gets no look and no level, but the bonuses of
        // onEquip reach it all the same.
        if (const auto unit = wardrobe.units.find(weapon.id); unit != wardrobe.units.end()) {
            const Wardrobe::Worn worn = wardrobe.WornBy(weapon.id);
            player.field.Dress(player.side, weapon.id, worn.effect, worn.look);
            strength *= StrengthBy(techs, weapon, unit->second.level);
            strength *= EffectOf(worn.effect);
        }
        for (const auto& [set, isOpen] : wardrobe.sets)
            strength *= EffectOfSet(set, weapon);
        for (const Bonus& bonus : onEquip)
            strength *= bonus(player, weapon);
        player.field.Improve(player.side, weapon.id, strength);
    }
}

// Empties what the role was told last, so that WatchRole has nothing old to compare with. All
// players in the battle then get their relations again, because a change of one side changes the
// lists of the others.
void BattleServer::TellRole(Player& player)
{
    player.told.Clear();
    WatchRole(player);
    for (const auto& [id, each] : player.battle.players)
        TellRelations(each);
}

void BattleServer::TellRelations(const Player& player)
{
    // Who isn't connected is passed over; Enter calls TellRole, so he gets the lists when he
    // returns.
    const auto client = player.connection.lock();
    if (!client) return;
    const Side& side = player.side;
    SynRelationship::Data relations;
    SynGangRelationship::Data alliances{.gangId = side.alliance};
    for (const auto& [id, other] : player.field.Sides()) {
        if (id == player.roleId) continue;
        // Each other side goes into exactly one list. Friendship is asked first, then enmity, and
        // what is neither is neutral.
        const bool isFriend = player.field.diplomacy.RelationOf(side, other) == RelationType::Alliance,
                   isFoe = player.field.diplomacy.AreFoes(id, player.roleId);
        (isFriend ? relations.friends : isFoe ? relations.enemies : relations.neutrals).push_back(id);
        // Sides without an alliance, and those of his own, have no place in the lists of
        // alliances.
        if (other.alliance <= 0 || other.alliance == side.alliance) continue;
        // Here enemies are the rest: any relation that is neither neutrality nor alliance ends up
        // there.
        const int32_t relation = player.field.diplomacy.RelationOf(side.alliance, other.alliance);
        (relation == RelationType::Neutrality ? alliances.neutrals
         : relation == RelationType::Alliance ? alliances.friends
                                              : alliances.enemies)
            .push_back(other.alliance);
    }
    client->Send<SynRelationship>(relations);
    client->Send<SynGangRelationship>(alliances);
}

// Needs a connected player, as it is called for a request of his. Cities, land, rank and events go
// out before the view is opened, so the client knows the owners by then.
void BattleServer::ShowField(Player& player, const ViewParam& view)
{
    const auto peer = player.connection.lock();
    peer->Send<SynCityList>(player.field.land.CitiesOf(player.side));
    SynTerritoryInfo::Data land{.ters = player.field.land.Owners()};
    for (const auto& [id, side] : player.field.Sides()) {
        // Both maps get an entry for each side, also for one without land, so that an owner's id
        // leads to his alliance and area.
        land.gangs[id] = side.alliance;
        land.camps[id] = side.area;
    }
    peer->Send<SynTerritoryInfo>(land);
    TellRank(player, *peer);
    TellEvents(player);
    player.field.sight.Show(player.side, peer, view);
}

}
