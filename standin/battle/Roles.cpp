/*
 * Works out a player's level, limits, income and holdings on a battlefield and keeps his client
 * informed of them. RoleOf builds the whole picture from his staff, purse, side and the units on
 * the field, and IncomeFrom, TakeIn and WatchRole draw on it. Watch drives this for a battle: the
 * registered calls may change a player first, his income follows when a minute has passed, and
 * WatchRole comes last, sending the picture only if its bytes differ from those told before.
 */
#include "standin/battle/BattleServer.h"
#include "standin/battle/Reports.h"

#include <algorithm>

// Who a player is on a battlefield, and what he has there. He is told whenever any of it has changed.

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int32_t MostPolicyPoints = 10;
constexpr int32_t ForVictory = 5; // experience: a first fight is not interrupted by what the next level opens

// A player starts at level 2 with 20 points, so one victory makes 25. If that level asks for 25,
// he goes on to level 3 with 0. Points beyond the price are kept, and one call raises him by one
// level at most.
void BattleServer::GainExperience(Player& player) const
{
    Staff& staff = player.staff;
    staff.experience += ForVictory;
    staff.earned += ForVictory;
    const RoleLevel* level = levels.Get({player.battle.row.id, staff.level});
    // On the last level there is no next row, so experience just goes on growing there.
    if (!level || staff.experience < level->exp || !levels.Get({player.battle.row.id, staff.level + 1})) return;
    staff.experience -= level->exp;
    staff.level++;
}

int32_t BattleServer::MostTroops(const Player& player) const
{
    const RoleLevel* level = levels.Get({player.battle.row.id, player.staff.level});
    return level ? level->armyNum : 0;
}

int32_t BattleServer::MostFacilityPoints(const Player& player) const
{
    const RoleLevel* level = levels.Get({player.battle.row.id, player.staff.level});
    return level ? level->facilityPointMax : 0;
}

// Halves the building by itself, whereas RoleOf halves the sum. Two centres with 7 each show 3 and
// 3 here, but bring 7 together there.
int32_t BattleServer::IncomeFrom(Player& player, const EnterAttr& building) const
{
    const auto* rate = centres.Get({player.battle.row.id, building.objAttr.weaType, building.level});
    const int32_t whole = rate ? static_cast<int32_t>(rate->moneyRate) : 0;
    return RoleOf(player).curLeaderPower < 0 ? whole / 2 : whole;
}

SynRoleInfo::Data BattleServer::RoleOf(Player& player) const
{
    const Side& side = player.side;
    const Purse& purse = player.role.purse;
    const RoleLevel* level = levels.Get({player.battle.row.id, player.staff.level});
    SynRoleInfo::Data role{.roleId = player.roleId,
                           ._roleName = side.name,
                           .level = player.staff.level,
                           .curXp = player.staff.experience,
                           .maxXp = level ? level->exp : 0,
                           .money = player.staff.money,
                           .diamond = purse.Count(GT_DIAMOND),
                           .crystal = purse.Count(GT_CRYSTAL),
                           .curArmyNum = static_cast<int32_t>(Troops(player.field, player.roleId).size()),
                           .maxArmyNum = MostTroops(player),
                           .maxLeaderPower = player.staff.study.points + (level ? level->leaderShip : 0),
                           .currPolicyPoint = player.staff.policyPoints,
                           .maxPolicyPoint = MostPolicyPoints,
                           .campId = side.area,
                           .curGangLeaderPoint = LeaderPoints(player)};
    role.curLeaderPower = role.maxLeaderPower; // what is left
    for (const auto& unit : player.field.Units())
        if (unit.depot && unit.state.id.owner == player.roleId)
            role.cities.push_back(Share(CityOf(unit.state, unit.depot->goods)));
    // Needs the finished list of cities, as the limit grows with their number.
    role.maxArmyNum += static_cast<int32_t>(role.cities.size()) * TroopsOfCity;
    if (const auto* capital = player.field.Find(side.city)) {
        role.capitalId = side.city.instance;
        role._capitalName = capital->state._name;
    }
    // A second pass, because a building can come before its city among the units, and the city
    // must be listed by then.
    for (const auto& unit : player.field.Units()) {
        if (unit.state.id.owner != player.roleId || IsTroop(unit.state)) continue;
        const MapObjAttr& building = unit.state.objAttr;
        if (const auto* rate = centres.Get({player.battle.row.id, building.weaType, unit.state.level})) {
            // What is left may fall below zero. That is allowed, and costs half of the income
            // further down.
            if (LeaderPointsFor(player.battle, unit.state) == 0) role.curLeaderPower -= rate->costLeaderShip;
            role.moneyRate += static_cast<int32_t>(rate->moneyRate);
        }
        const auto city = std::ranges::find(role.cities, player.field.land.CityOf(unit), &CityInfo::id);
        // A city stands on its own land, too, and must not be listed as its own annex.
        if (city != role.cities.end() && unit.state.id != (*city)->id)
            (*city)->affiliatedBuilds.push_back(unit.state.id.instance);
    }
    // Who holds more than he can lead gets half of it.
    if (role.curLeaderPower < 0) role.moneyRate /= 2;
    return role;
}

void BattleServer::Watch(Battle& battle)
{
    const bool isMinute = Now() >= battle.nextMinute;
    // Moves the old mark on instead of starting from Now(), so a late call doesn't shift the
    // minutes after it. Missed minutes are made up one per call.
    if (isMinute) battle.nextMinute += Minute;
    for (auto& [id, player] : battle.players) {
        Equip(player);
        for (const auto& call : eachSecond)
            call(player);
        if (isMinute) TakeIn(player);
        if (isMinute)
            for (const auto& call : eachMinute)
                call(player);
        // Last, so that what the calls above have changed goes out in one message.
        WatchRole(player);
    }
}

// What the cities bring in a minute.
void BattleServer::TakeIn(Player& player) const
{
    for (const auto& city : player.field.land.CitiesOf(player.side).cities)
        if (Depot* depot = player.field.land.DepotAt(city->id))
            for (const auto& [goods, more] : depot->Grow())
                Count(player, DeedKind::Collect, goods, more);
    // The rate is per hour: 150 brings 2 in a minute, and anything below 60 brings nothing.
    Give(player, {{GT_MONEY, RoleOf(player).moneyRate / 60}});
}

void BattleServer::WatchRole(Player& player) const
{
    const auto client = player.connection.lock();
    // While he is away, told stays as it was, so a later call with a connection still finds the
    // difference.
    if (!client) return;
    const SynRoleInfo::Data role = RoleOf(player);
    if (qvio::Octets bytes = qvio::ToBytes(role); !(bytes == player.told)) {
        player.told = std::move(bytes);
        client->Send<SynRoleInfo>(role);
    }
}

// The lobby knows it first.
static const BattleFeature names([](BattleServer& server) {
    server.On<NotifyChangeNameReq>([](const auto&, Player& player, Peer& client) {
        player.field.Rename(player.side, player.role.name);
        client.Send<NotifyChangeNameRep>({});
    });
});

}
