/*
 * Sets up the buildings of both sides and tells the client about them and about the engineers'
 * work. Build places everything relative to the line between the two cities and keeps the
 * engineers' id and the planned places. BuildQueue and Plans make their messages from these two,
 * so both follow whatever Build left there. AnswerBuildings looks up the units in the asking
 * player's field.
 */
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_building.h"
#include "standin/BattleServer.h"

#include <cmath>

// What stands around the cities and before the front, and what it does.

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int32_t Camp = 2001, Works = 2002, Bunker = 2501, EngineersWeapon = 1006, AllianceCentre = 2307;
constexpr float BuildingTakes = 90; // seconds
constexpr int32_t CampArmyType = 403, CentreArmyTypes[] = {300, 400};

void Battlefield::Build(const Cities& cities, const TCombatWeaponInfo& weapons)
{
    const Vector2D way{cities.enemy.x - cities.own.x, cities.enemy.y - cities.own.y};
    const float length = std::hypot(way.x, way.y);
    // So far from a city towards the other, and to the right.
    const auto from = [&](const Vector2D& city, float ahead, float aside) {
        // With cities at (0, 0) and (100, 0), 10 ahead and 70 aside of the first gives (10, -70).
        // The cities must lie apart, since their distance is the divisor.
        return Vector2D{city.x + (way.x * ahead + way.y * aside) / length,
                        city.y + (way.y * ahead - way.x * aside) / length};
    };
    // All rows are checked before the first Add, because they are dereferenced below. If one is
    // missing, no building is placed and no plan is made.
    for (const int32_t weapon : {Camp, Works, Bunker, EngineersWeapon, AllianceCentre})
        if (!weapons.Get(weapon)) return;
    Add(playerId, *weapons.Get(Camp), from(cities.own, 10, 70)).state.objAttr.curHp -= 400;
    Add(playerId, *weapons.Get(Works), cities.land);
    Add(playerId, *weapons.Get(Bunker), from(front, 20, -60));
    Add(Enemy, *weapons.Get(Camp), from(cities.enemy, -10, 70));
    // Nothing is left to do here when the work is done, hence the empty callback.
    StartWork(Add(playerId, *weapons.Get(Camp), from(cities.own, 10, -70)), MapObjState::Buiding, BuildingTakes,
              [](Unit&) {});
    Unit& ruin = Add(Enemy, *weapons.Get(Camp), from(cities.enemy, -10, -70));
    ruin.state.objAttr.curHp = 1;
    SetState(ruin, MapObjState::RUIN);
    Add(Enemy, *weapons.Get(AllianceCentre), from(cities.enemy, -95, 0)).state._gangIcon = "gang_Badge_1008";
    engineers = Add(playerId, *weapons.Get(EngineersWeapon), from(front, -20, 60)).state.id;
    plans = {from(front, 20, 60), from(front, 50, 20)};
}

FacilityBuildQueue Battlefield::BuildQueue() const
{
    FacilityBuildQueue queue;
    // The first path starts at the engineers, or at the front when they are no longer in the
    // field.
    Vector2D place = Find(engineers) ? Find(engineers)->state.curpos : front;
    for (const Vector2D& plan : plans) {
        FacilityBuildQueueInfo work{.type = FacilityWorkType::Create, .pos = plan};
        // The exchange yields the old place and stores this plan, so each path begins where the
        // one before it ended.
        work.pathPreviewInfo.pathList = {std::exchange(place, plan), plan};
        queue.queueItem.push_back(Share(work));
    }
    return queue;
}

std::vector<qvio::Shared<FacilityShadowBean>> Battlefield::Plans() const
{
    FacilityShadowBean shadows{.roleId = playerId, ._roleName = playerName, .gangId = -1, .armyId = engineers};
    for (const Vector2D& plan : plans) {
        // Taken before the push, so the first shadow gets 0 and the second 1.
        const auto index = static_cast<int32_t>(shadows.shadowList.size());
        shadows.shadowList.push_back(Share(FacilityShadowItemBean{.type = Bunker, .dest = plan, .idx = index}));
    }
    return {Share(shadows)};
}

void BattleServer::AnswerBuildings(Answers& answers)
{
    On<LogicBuildingStateShownReq>(answers, [](const auto& request, Player& player, Peer& client) {
        LogicBuildingStateShownRep::Data reply;
        for (const auto& building : request.buildings) {
            const auto* unit = player.field.Find(building->id);
            // A camp is shown when its unit is found in this field and has no process running.
            // Other army types get false.
            const bool works =
                building->armyType == CampArmyType && unit && unit->state.objAttr.curState.processes.empty();
            // The array holds the two ends of a range, not a list: 350 counts as a centre as well.
            const bool isCentre = building->armyType >= CentreArmyTypes[0] && building->armyType <= CentreArmyTypes[1];
            reply.buildings.push_back(Share(BuildingStateShown{
                .id = building->id, .armyType = building->armyType, .shown = works, .waitQueueNum = isCentre ? 2 : 0}));
        }
        client.Send<LogicBuildingStateShownRep>(reply);
    });
}

}
