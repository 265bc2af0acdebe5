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

// Their orders on the map follow their queue.
void Battlefield::Dispatch(Side& side, const MapObjId& army)
{
    Stop(side, army);
    for (const Job& job : side.jobs)
        if (job.army == army)
            Order(side, army, {.eventType = BuildOrder, .despos = job.place, .moveType = job.idx}, true);
    Look(side, {1, 1}, side.view, false);
}

void Battlefield::Assign(Side& side, Job job, bool isFirst)
{
    if (const Unit* facility = Find(job.facility)) {
        job.place = facility->state.curpos;
        job.weapon = facility->state.objAttr.weaType;
    }
    job.idx = side.nextJob++;
    side.jobs.insert(isFirst ? side.jobs.begin() : side.jobs.end(), job);
    Dispatch(side, job.army);
}

void Battlefield::DropJobs(Side& side, const MapObjId& army, std::optional<int32_t> idx)
{
    std::erase_if(side.jobs, [&](const Job& job) { return job.army == army && (!idx || job.idx == *idx); });
    Dispatch(side, army);
}

void Battlefield::MoveJobToTop(Side& side, const MapObjId& army, int32_t idx)
{
    const auto job = std::ranges::find(side.jobs, idx, &Job::idx);
    if (job == side.jobs.end()) return;
    std::rotate(side.jobs.begin(), job, job + 1);
    Dispatch(side, army);
}

// The engineers have come there.
void Battlefield::DoJob(Side& side, int32_t idx)
{
    const auto found = std::ranges::find(side.jobs, idx, &Job::idx);
    if (found == side.jobs.end()) return;
    const Job job = *found;
    side.jobs.erase(found);
    if (job.facility == MapObjId())
        Construct(side, job.weapon, job.place);
    else
        WorkOn(side, job.facility,
               job.type == FacilityWorkType::Repair ? MapObjState::Repairing : MapObjState::Leveluping);
    Look(side, {1, 1}, side.view, false);
}

FacilityBuildQueue Battlefield::BuildQueue(const Side& side, const MapObjId& army) const
{
    FacilityBuildQueue queue;
    Vector2D place = Find(army) ? Find(army)->state.curpos : side.front;
    for (const Job& job : side.jobs) {
        if (job.army != army) continue;
        FacilityBuildQueueInfo work{.idx = job.idx, .type = job.type, .pos = job.place, .facilityId = job.facility};
        work.targetInfo.weapType = job.weapon;
        if (const CombatWeaponInfo* row = weapons.Get(job.weapon)) work.targetInfo._name = row->_name;
        if (const Unit* facility = Find(job.facility)) {
            work.targetInfo.level = facility->state.level;
            work.targetInfo.currHp = facility->state.objAttr.curHp;
            work.targetInfo.maxHp = facility->state.objAttr.maxHp;
        }
        work.pathPreviewInfo.pathList = {std::exchange(place, job.place), job.place};
        queue.queueItem.push_back(Share(work));
    }
    return queue;
}

std::vector<qvio::Shared<FacilityShadowBean>> Battlefield::Plans(const Side& side) const
{
    std::vector<qvio::Shared<FacilityShadowBean>> all;
    for (const auto& [id, friendly] : sides) {
        if (friendly.area != side.area) continue;
        qvio::Map<MapObjId, FacilityShadowBean> byArmy;
        for (const Job& job : friendly.jobs) {
            if (job.facility != MapObjId()) continue;
            FacilityShadowBean& shadows = byArmy[job.army];
            shadows.roleId = id;
            shadows._roleName = friendly.name;
            shadows.gangId = friendly.alliance;
            shadows.armyId = job.army;
            shadows.shadowList.push_back(
                Share(FacilityShadowItemBean{.type = job.weapon, .dest = job.place, .idx = job.idx}));
        }
        for (const auto& [army, shadows] : byArmy)
            all.push_back(Share(shadows));
    }
    return all;
}

static const BattleFeature engineers([](BattleServer& server) {
    static const auto tellQueues = [](Player& player, Peer& client, int32_t taskId, std::vector<MapObjId> armies) {
        if (armies.empty())
            for (const auto& unit : player.field.Units())
                if (unit.state.id.owner == player.roleId && unit.state.objAttr.weaType == Battlefield::Engineers)
                    armies.push_back(unit.state.id);
        LogicFacilityBuildQueueRep::Data reply{.taskId = taskId};
        for (const MapObjId& army : armies)
            if (army.owner == player.roleId) reply.buildQueue[army] = Share(player.field.BuildQueue(player.side, army));
        client.Send<LogicFacilityBuildQueueRep>(reply);
    };
    server.On<LogicFacilityBuildQueueReq>([](const auto& request, Player& player, Peer& client) {
        tellQueues(player, client, request.taskId, request.armyId);
    });
    server.On<LogicFacilityBuildQueueDeleteReq>([](const auto& request, Player& player, Peer& client) {
        player.field.DropJobs(player.side, request.armyId, request.idx);
        tellQueues(player, client, request.taskId, {request.armyId});
    });
    server.On<LogicFacilityBuildQueueChangeIndexReq>([](const auto& request, Player& player, Peer& client) {
        player.field.MoveJobToTop(player.side, request.armyId, request.idx);
        tellQueues(player, client, request.taskId, {request.armyId});
    });
    server.On<LogicFacilityBuildQueueClearReq>([](const auto& request, Player& player, Peer& client) {
        player.field.DropJobs(player.side, request.armyId);
        client.Send<LogicFacilityBuildQueueClearRep>({});
    });
    server.On<FacilityRemainTimesReq>([](const auto&, Player&, Peer& client) {
        // Engineers of the first level need twice as many seconds.
        client.Send<FacilityRemainingTimesRes>({.remainTimes = static_cast<int64_t>(UpgradeTime / 2)});
    });
    server.On<UpgradeFacilityReq>([](const auto& request, Player& player, Peer& client) {
        const auto* facility = player.field.Find(request.buildId);
        if (!facility || request.buildId.owner != player.roleId) return;
        if (const int32_t refusal = Pay(player, PriceOfUpgrade(facility->state.level)))
            return client.Send<RequestRes>({.reqType = UpgradeFacilityReq::PROTOCOL_TYPE, .ret = refusal});
        player.field.Assign(player.side,
                            {.army = request.armyId, .type = FacilityWorkType::Upgrade, .facility = request.buildId},
                            request.priority == 1);
    });
});

}
