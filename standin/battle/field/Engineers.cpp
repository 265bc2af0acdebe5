/*
 * Keeps a list of jobs for each side's engineers and leads them from order to work. Assign lists a
 * job, Dispatch turns an army's jobs into march orders, Come notes who has arrived, and Pass then
 * starts the work or forgets what can no longer be done. The job's idx ties these together: it is
 * in the list, in the order's moveType and in come. What was paid stays with the job and is
 * reported through onForgotten when the job is dropped or fails to begin. onNewPlans has to be set
 * before the first Dispatch.
 */
#include "standin/battle/field/Engineers.h"

#include "standin/battle/field/Places.h"

#include <algorithm>
#include <cmath>

namespace standin {

using namespace qv;
using qvio::Share;

void Engineers::Dispatch(Side& side, const MapObjId& army)
{
    const auto arrived = come;
    marches.Stop(side, army);
    come = arrived; // for their own jobs they stop without giving up what they wait for
    // The remaining orders are given anew, in the order of the list. A job whose army has already
    // come gets none, as it just waits for the next Pass.
    for (const Job& job : jobs[side.id])
        if (job.army == army && !HasCome(side.id, job))
            marches.Order(side, army, {.eventType = Marches::Build, .despos = job.place, .moveType = job.idx}, true);
    onNewPlans(side);
}

bool Engineers::AreOf(const Side& side, const MapObjId& army) const
{
    const Unit* unit = forces.FindOwn(side, army);
    return unit && unit->state.objAttr.weaType == Weapon::Engineers;
}

bool Engineers::HavePlace(const Side& side, const MapObjId& army) const
{
    // With most at 5, four jobs leave room for another and five don't. Assign itself doesn't ask.
    return std::ssize(QueueOf(side, army).queueItem) < most;
}

bool Engineers::WillUpgrade(const Side& side, const MapObjId& facility) const
{
    const auto own = jobs.find(side.id);
    return own != jobs.end() && std::ranges::any_of(own->second, [&](const Job& job) {
               return job.type == FacilityWorkType::Upgrade && job.facility == facility;
           });
}

bool Engineers::IsFree(const Vector2D& place) const
{
    return std::ranges::none_of(forces.units, [&place](const Unit& unit) {
        // A facility with a radius of 20 blocks places less than 36 away; at exactly 36 the place
        // is free.
        return BranchOf(unit.state) == Branch::Facility &&
               Distance(unit.state.curpos, place) < unit.state.objAttr.coliRadius + FacilityHalf;
    });
}

bool Engineers::WillBuildWithin(const Side& side, const Vector2D& place, float reach) const
{
    const auto own = jobs.find(side.id);
    return own != jobs.end() && std::ranges::any_of(own->second, [&](const Job& job) {
               // A square, not a circle: with a reach of 32, a job 31 off in both directions
               // counts, though it is almost 44 away.
               return job.facility == MapObjId() && std::abs(job.place.x - place.x) < reach &&
                      std::abs(job.place.y - place.y) < reach;
           });
}

void Engineers::Assign(Side& side, Job job, bool isFirst)
{
    if (!AreOf(side, job.army)) return;
    // For a facility that stands, its own place and weapon replace whatever the caller filled in.
    if (const Unit* facility = forces.Find(job.facility)) {
        job.place = facility->state.curpos;
        job.weapon = facility->state.objAttr.weaType;
    }
    job.idx = ++last;
    std::vector<Job>& own = jobs[side.id];
    // First means before the jobs of the side's other armies, too. That changes nothing for them,
    // as just the order within one army is read.
    own.insert(isFirst ? own.begin() : own.end(), job);
    Dispatch(side, job.army);
}

void Engineers::Drop(Side& side, const MapObjId& army, std::optional<int32_t> idx)
{
    Forget(side.id, [&](const Job& job) { return job.army == army && (!idx || job.idx == *idx); });
    Dispatch(side, army);
}

void Engineers::Recall(const MapObjId& army)
{
    const auto own = jobs.find(army.owner);
    if (own == jobs.end()) return;
    // The jobs themselves stay listed. The next Pass forgets those that no order leads to any
    // more.
    for (const Job& job : own->second)
        if (job.army == army) std::erase(come, std::pair(army.owner, job.idx));
}

bool Engineers::Forget(int64_t side, const std::function<bool(const Job&)>& isMeant)
{
    // onForgotten runs while the list is being closed up, so it must not add or remove jobs.
    return std::erase_if(jobs[side], [&](const Job& job) {
        if (!isMeant(job)) return false;
        if (onForgotten) onForgotten(side, job.paid);
        return true;
    });
}

bool Engineers::IsOnItsWay(const Job& job) const
{
    const Unit* army = forces.Find(job.army);
    return army && std::ranges::any_of(army->orders, [&](const auto& order) {
               return order->eventType == Marches::Build && order->moveType == job.idx;
           });
}

bool Engineers::HasCome(int64_t side, const Job& job) const
{
    return std::ranges::count(come, std::pair(side, job.idx)) > 0;
}

static int32_t StateFor(const Engineers::Job& job)
{
    return job.type == FacilityWorkType::Repair ? MapObjState::Repairing : MapObjState::Leveluping;
}

bool Engineers::Waits(const Side& side, const Job& job) const
{
    const Unit* facility = forces.Find(job.facility);
    // They wait just for work in progress. Without any, Begin tries at once, and a refusal ends
    // the job.
    return facility && facility->work && !works.CanWorkOn(side, job.facility, StateFor(job));
}

void Engineers::MoveToTop(Side& side, const MapObjId& army, int32_t idx)
{
    std::vector<Job>& own = jobs[side.id];
    const auto job = std::ranges::find(own, idx, &Job::idx);
    if (job == own.end()) return;
    // From 1, 2, 3 with 3 chosen comes 3, 1, 2: the others keep their order.
    std::rotate(own.begin(), job, job + 1);
    Dispatch(side, army);
}

bool Engineers::Begin(Side& side, const Job& job)
{
    const Unit* army = forces.Find(job.army); // none when they have fallen as they came
    if (job.facility != MapObjId())
        return works.WorkOn(side, job.facility, StateFor(job), job.paid, army ? army->state.level : 1);
    if (!IsFree(job.place)) return false; // others were quicker
    works.Construct(side, job.weapon, job.place, job.paid);
    return true;
}

void Engineers::Pass()
{
    // The list is emptied first, so whoever still waits can be put back in it without being met
    // again in this loop.
    for (const auto& [id, idx] : std::exchange(come, {})) {
        std::vector<Job>& own = jobs[id];
        const auto found = std::ranges::find(own, idx, &Job::idx);
        // A job dropped after they arrived leaves its entry behind, which ends here.
        if (found == own.end()) continue;
        Side& side = forces.sides.at(id);
        if (Waits(side, *found)) {
            come.emplace_back(id, idx);
            continue;
        }
        // This has to be a copy: erasing destroys the one in the list before Begin and onForgotten
        // need it.
        const Job job = *found;
        own.erase(found);
        if (!Begin(side, job) && onForgotten) onForgotten(id, job.paid);
        onNewPlans(side);
    }
    // Last go the jobs that nobody is on the way to or has come for, such as after another order.
    // Those that wait were put back above and are spared.
    for (auto& [id, own] : jobs)
        if (Forget(id, [this, side = id](const Job& job) { return !IsOnItsWay(job) && !HasCome(side, job); }))
            onNewPlans(forces.sides.at(id));
}

int32_t Engineers::StateOf(const MapObjId& army) const
{
    const auto own = jobs.find(army.owner);
    if (own == jobs.end()) return 0;
    // The list is in order, so the first job of the army is the one it does next.
    const auto job = std::ranges::find(own->second, army, &Job::army);
    if (job == own->second.end()) return 0;
    return job->type == FacilityWorkType::Repair    ? FacilityWorkState::ToRepair
           : job->type == FacilityWorkType::Upgrade ? FacilityWorkState::ToUpgrade
                                                    : FacilityWorkState::ToCreate;
}

FacilityBuildQueue Engineers::QueueOf(const Side& side, const MapObjId& army) const
{
    FacilityBuildQueue queue;
    const Unit* engineers = forces.Find(army);
    Vector2D place = engineers ? engineers->state.curpos : side.front;
    const auto own = jobs.find(side.id);
    if (own == jobs.end()) return queue;
    for (const Job& job : own->second) {
        if (job.army != army) continue;
        FacilityBuildQueueInfo work{.idx = job.idx, .type = job.type, .pos = job.place, .facilityId = job.facility};
        work.targetInfo.weapType = job.weapon;
        if (const CombatWeaponInfo* row = forces.weapons.Get(job.weapon)) work.targetInfo._name = row->_name;
        if (const Unit* facility = forces.Find(job.facility)) {
            work.targetInfo.level = facility->state.level;
            work.targetInfo.currHp = facility->state.objAttr.curHp;
            work.targetInfo.maxHp = facility->state.objAttr.maxHp;
        }
        // Each leg starts where the last one ended: from 0,0 with jobs at 10,0 and 10,20 the legs
        // are 0,0 to 10,0 and 10,0 to 10,20.
        work.pathPreviewInfo.pathList = {std::exchange(place, job.place), job.place};
        queue.queueItem.push_back(Share(work));
    }
    return queue;
}

std::vector<qvio::Shared<FacilityShadowBean>> Engineers::Plans(const Side& side) const
{
    std::vector<qvio::Shared<FacilityShadowBean>> all;
    for (const auto& [id, own] : jobs) {
        const Side& friendly = forces.sides.at(id);
        // Friends are here those in the same area, the side itself among them, whatever their
        // alliance.
        if (friendly.area != side.area) continue;
        qvio::Map<MapObjId, FacilityShadowBean> byArmy;
        for (const Job& job : own) {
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

}
