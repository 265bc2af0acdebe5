/*
 * Drops groups of raiders at set points of the battlefield again and again and sends them marching
 * to a target. ReturnEnemies runs at each step of a battle and keeps the state of each point in
 * that battle's Returns. ReturnPoints makes the client's list from it, on request and whenever a
 * point has changed.
 */
#include "config/tables/Lists.h"
#include "config/tables/territory.h"
#include "protocol/messages/ls/situation.h"
#include "standin/battle/BattleServer.h"

#include <algorithm>
#include <utility>

// Enemies who come back to the same place again and again.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

struct Returns {
    struct Point {
        std::string place, target;
        int64_t next = 0;    // milliseconds since 1970 (UTC)
        bool isFull = false; // nobody comes while so many of them are there
    };
    // By the id of the point in the table. A new entry has next at 0, so it's due at once.
    std::map<int32_t, Point> points;
};

}

// The time goes out in whole seconds from now: 2500 milliseconds become 2, a moment already past
// 0, and a full point has -1.
std::vector<qvio::Shared<NpcRefreshBean>> ReturnPoints(Battle& battle)
{
    std::vector<qvio::Shared<NpcRefreshBean>> list;
    for (const auto& [id, point] : battle.Kept<Returns>().points)
        list.push_back(
            Share(NpcRefreshBean{.id = id,
                                 ._bornPos = point.place,
                                 ._attackPos = point.target,
                                 .refreshTime = point.isFull ? -1 : std::max<int64_t>(0, point.next - Now()) / 1000}));
    return list;
}

static void ReturnEnemies(const TNpcRefresh& npcs, const TCombatWeaponInfo& weapons, Battle& battle)
{
    Returns& returns = battle.Kept<Returns>();
    bool isNews = false;
    for (const NpcRefresh& point : npcs._data) {
        if (point.battlefieldId != battle.row.id) continue;
        Returns::Point& known = returns.points[point.id];
        // Counts the raiders on the whole field, not those of this point, and only those that can
        // move. It's done again for each point, as the one before may just have added some.
        const auto left = std::ranges::count_if(battle.field.Units(), [](const Unit& unit) {
            return unit.state.id.owner == Forces::Raiders && unit.state.objAttr.speed > 0;
        });
        const bool wasFull = std::exchange(known.isFull, left >= point.numLimit);
        // Goes on in three cases: the point has just become full, has just stopped being full, or
        // isn't full and its time has come.
        if (known.isFull ? wasFull : !wasFull && known.next > Now()) continue;
        isNews = true;
        known.place = point._bornPos;
        known.target = point._attackCoordinates;
        // The interval is in seconds and starts anew in all three cases.
        known.next = Now() + point.intervals * 1000;
        const std::vector<int32_t> place = config::ReadInts(point._bornPos, '|');
        // Once one of them has fallen, the others take their time.
        if (known.isFull || wasFull || place.size() != 2) continue;
        Side& raiders = battle.field.Join(Forces::Raiders, Forces::NameOfRaiders);
        const Vector2D middle{static_cast<float>(place[0]), static_cast<float>(place[1])};
        // The units from this index on are taken for the new ones below, so Drop has to add at the
        // end.
        const size_t before = battle.field.Units().size();
        // The place moves on only for weapons that exist, so an unknown one leaves no gap in the
        // company.
        for (size_t i = 0; const int32_t weapon : config::ReadInts(point._npcConfig, '|'))
            if (weapons.Get(weapon)) battle.field.Drop(raiders, weapon, PlaceInCompany(middle, i++));
        const std::vector<int32_t> target = config::ReadInts(point._attackCoordinates, '|');
        // Without a proper target they stay where they were dropped.
        if (target.size() != 2) continue;
        const Vector2D goal{static_cast<float>(target[0]), static_cast<float>(target[1])};
        // Counted from the first new unit, so each has the same place in the company at the goal
        // as at the start.
        for (size_t i = before; i < battle.field.Units().size(); i++)
            battle.field.marches.Order(raiders, battle.field.Units()[i].state.id,
                                       {.eventType = Marches::Attack, .despos = PlaceInCompany(goal, i - before)});
    }
    // Most steps change nothing, and then the players hear nothing.
    if (!isNews) return;
    for (const auto& [id, player] : battle.players)
        player.Tell<SceneNpcRefreshInfoRes>({.npcRefreshList = ReturnPoints(battle)});
}

static const BattleFeature returns([](BattleServer& server) {
    // Shared with the step's handler, which needs the table long after this function has returned.
    const auto npcs = std::make_shared<const TNpcRefresh>(server.content.ReadTable<TNpcRefresh>("tnpc_refresh"));
    server.EachStep([&server, npcs](Battle& battle) { ReturnEnemies(*npcs, server.weapons, battle); });
    server.On<SceneNpcRefreshInfoReq>([](const auto&, Player& player, Peer& client) {
        client.Send<SceneNpcRefreshInfoRes>({.npcRefreshList = ReturnPoints(player.battle)});
    });
});

}
