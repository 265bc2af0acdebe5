/*
 * Runs the timed queues of work, forming, refilling and expanding, for each house and answers the
 * players' messages about them. A queue has no ticking parts: it stores when its first job began,
 * and Take works out from the clock what is ready. Enter builds a short-lived HouseWork and
 * settles the house before it is used, so that checks and lists see finished work already applied.
 * Begin takes payment before it lines up a job, and Drop gives that payment back. The houses are
 * kept by the battle, so a guest's job can stand in someone else's queue.
 */
#include "config/tables/army.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/ls/army_formation.h"
#include "protocol/messages/ls/army_order.h"
#include "protocol/messages/ls/army_stock.h"
#include "protocol/messages/ls/build.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/login_limit.h"
#include "protocol/messages/ls/quick.h"
#include "protocol/messages/ls/supplyArmy.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Queues.h"
#include "standin/battle/Reports.h"
#include "standin/goods/Wardrobe.h"
#include "standin/world/Now.h"
#include "standin/world/Refusals.h"

#include <algorithm>
#include <cmath>
#include <limits>

// Troops in bases and aboard ships: they are formed, refilled, expanded, sent out and disbanded.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

namespace {

constexpr int32_t EntryPrice = 5; // crystals: one that is ready at once
// Durations are in milliseconds, like the differences of Now() that they are compared with.
constexpr int64_t Second = 1000;
constexpr int64_t FormingTakes = 20 * Second, RefillTakes = 15 * Second;
constexpr int32_t HighestLevel = 5;
constexpr float Refunded = 0.5f;

// One piece of work in a queue. The level is the one the troop is formed at or raised to; for a
// refill it is just the present one.
struct Job {
    int32_t weapon = 0;
    int32_t level = 1;
    MapObjId army{}; // none yet when it is formed
    int64_t takes = 0;
    // Kept as it was paid, since the price of a refill depends on the damage at that moment and
    // could not be worked out again later.
    Purse::Goods paid{};
    int64_t payer = 0; // a guest, perhaps
};
// Jobs are worked on one after another, and the first alone makes progress. Its progress is not
// stored but follows from the clock and the moment it began.
struct Queue {
    std::vector<Job> jobs;
    int64_t since = 0; // the first is in work
    // Players name a job by its index in the list they were sent. Jobs that leave at the front
    // shift the indices, so this count is subtracted: after one has become ready, index 2 of the
    // old list is index 1 here. It goes back to 0 whenever a new list is put together for sending.
    size_t taken = 0;  // since the player has got the list

    // Capped at the job's length, because a formed troop can wait at the front for room long after
    // its time is up.
    int64_t Passed() const { return jobs.empty() ? 0 : std::min(Now() - since, jobs.front().takes); }
    void Add(Job job)
    {
        // The clock starts with the first job alone; a later one must not reset the progress of
        // the job in work.
        if (jobs.empty()) since = Now();
        jobs.push_back(job);
    }
    // Gives it, or an empty one.
    Job Drop(size_t index)
    {
        // Callers rely on this for jobs that are gone: an index that wrapped below zero is huge as
        // size_t and ends here too. The empty job has nothing paid, so nothing is given back for
        // it.
        if (index >= jobs.size()) return {};
        // The next job starts from nothing instead of inheriting the time that the dropped one had
        // already used.
        if (index == 0) since = Now();
        const Job dropped = jobs[index];
        jobs.erase(jobs.begin() + static_cast<ptrdiff_t>(index));
        return dropped;
    }
    bool Has(const MapObjId& army) const { return std::ranges::count(jobs, army, &Job::army) > 0; }
    // Those that are ready, as long as there is room for them. The next gets no further than to its end.
    std::vector<Job> Take(size_t room = std::numeric_limits<size_t>::max())
    {
        std::vector<Job> ready;
        while (ready.size() < room && !jobs.empty() && Now() - since >= jobs.front().takes) {
            // Moved on by the job's length, not to Now(), so that no time is lost between two
            // looks. With two jobs of 20 s and a look after 45 s, both are ready, and a third has
            // already had 5 s.
            since += jobs.front().takes;
            ready.push_back(jobs.front());
            jobs.erase(jobs.begin());
            taken++;
        }
        // While the first waits for room, time must not pile up for those behind it. If a job of
        // 20 s has waited for 100 s, the start is pulled up to 20 s ago; once it is taken, the
        // next begins at zero.
        if (!jobs.empty()) since = std::max(since, Now() - jobs.front().takes);
        return ready;
    }
};
struct House {
    std::map<int32_t, Queue> queues; // by the constants of QuickFunction
    bool sendsOut = false;           // new troops, as soon as they are formed
};
using Houses = qvio::Map<MapObjId, House>;

// Goods with ids from 1001 up, cut from the sorted stock; TellNewWeapons compares this part alone,
// so changes in money or people don't cause a new list.
Purse::Goods WeaponsOf(const Player& player)
{
    constexpr int32_t FirstWeapon = 1001;
    const Purse::Goods stock = StockOf(player);
    return {stock.lower_bound(FirstWeapon), stock.end()};
}
// The last list of new troops that the player has got.
struct ListShown {
    MapObjId house{};
    Purse::Goods weapons{};
};

// What work on a troop takes; money and people as shares of what a new one costs.
struct Effort {
    float money = 0, people = 0;
    int32_t pieces = 0;
    int64_t takes = 0;
};

// The tables that the handlers share. Some are references into the server, so the server has to
// outlive them; the last three are held here.
struct HouseTables {
    const BattleServer& server;
    const TCombatWeaponInfo& weapons;
    const TArmyUpLevelCost& steps;
    TArmyProductCost costs;
    TWeaponProductCost products;
    TArmyBuildingProduct queueSizes;

    // Sums the steps above the present level up to the wished one: from 2 to 4 adds the steps 3
    // and 4, and from 1 to 1 adds nothing. Each step is looked up without a check, so callers must
    // keep the level within HighestLevel.
    Effort ToRaise(int32_t from, int32_t to) const
    {
        // The table gives the time of a step in minutes, and fractions of a minute count as well.
        constexpr float Minute = 60 * Second;
        Effort effort;
        for (int32_t level = from + 1; level <= to; level++) {
            const ArmyUpLevelCost& step = *steps.Get(level);
            effort.money += step.costMoney;
            effort.people += step.costPeople;
            effort.pieces += step.num;
            effort.takes += static_cast<int64_t>(step.costTime * Minute);
        }
        return effort;
    }
    // What comes back for a troop that is sent home: a part of what it has cost, by its strength.
    Purse::Goods Refund(const EnterAttr& troop) const
    {
        const ArmyProductCost* cost = costs.Get(troop.objAttr.weaType);
        const WeaponProductCost* weapon = cost ? products.Get(cost->goodsId) : nullptr;
        // A troop without a price, or whose goods have no production cost, brings nothing back.
        if (!weapon) return {};
        const float strength = static_cast<float>(troop.objAttr.curHp) / static_cast<float>(troop.objAttr.maxHp);
        // Rounded up, so that even a weak troop gives at least one of whatever it cost. With a
        // cost of 75 at half strength, 0.5 * 37.5 is 18.75, which gives 19.
        const auto part = [=](float whole) { return static_cast<int32_t>(std::ceil(Refunded * (whole * strength))); };
        return {{GT_MONEY, part(cost->costMoney)},
                {GT_PEOPLE, part(cost->costPeople)},
                {GT_STEEL, part(static_cast<float>(weapon->num1))}};
    }
};

}

size_t CountForming(Player& player, const MapObjId& camp)
{
    // The house isn't settled first, so jobs whose time is up still count. Asking for an unknown
    // camp adds an empty house for it.
    return player.battle.Kept<Houses>()[camp].queues[QuickFunction::ArmyForm].jobs.size();
}

static int32_t MostTroopsOf(const BattleServer& server, const Player& player)
{
    // The limit grows and shrinks with the cities the side holds, so it can fall below the number
    // of troops already there.
    return server.MostTroops(player) + player.field.land.CountCities(player.side) * TroopsOfCity;
}

// What players see of a house, and what they do with it.
struct HouseWork {
    // The members are mostly references into the player and the battle, gathered by Enter for one
    // request or one tick. As the house is a reference, even const methods can change its queues.
    Player& player;
    Battlefield& field;
    Side& side;
    Purse& purse;
    Staff& staff;
    const TCombatWeaponInfo& weapons;
    const TArmyProductCost& costs;
    const TArmyBuildingProduct& queueSizes;
    const MapObjId id;
    House& house;
    // Worked out once on entering; a city won or lost afterwards counts from the next Enter on.
    const int32_t mostTroops;

    // How many troops more the player can lead.
    size_t CountFreePlaces() const
    {
        // Held at 0, because a player above the limit would otherwise get a negative number, which
        // as size_t would be endless room.
        return static_cast<size_t>(std::max<std::ptrdiff_t>(mostTroops - std::ssize(Troops(field, side.id)), 0));
    }
    // Whoever has paid for it has that back.
    void Drop(Queue& queue, size_t index)
    {
        const Job job = queue.Drop(index);
        const auto payer = player.battle.players.find(job.payer);
        // A payer who is no longer among the battle's players gets nothing back, but the job is
        // gone all the same.
        if (payer != player.battle.players.end()) Give(payer->second, job.paid, id);
    }
    // What is lined up in a house that has gone, or for a troop that has, is called off.
    void CallOff()
    {
        // Jobs for forming have no troop yet, so they go only with the house itself, whereas the
        // others go with their troop as well. The queues are walked from the end, since each Drop
        // erases an entry and would shift those still to be looked at.
        const bool isGone = !field.Find(id);
        for (auto& [kind, queue] : house.queues)
            for (size_t i = queue.jobs.size(); i-- > 0;)
                if (const MapObjId army = queue.jobs[i].army; isGone || (army != MapObjId() && !field.Find(army)))
                    Drop(queue, i);
    }
    // Applies all that has become ready. Enter and Finish call it, and calling it again does no
    // harm, since Take removes what it hands out.
    void Settle()
    {
        // Comes before the check of the owner, so that guests get their payment back from a house
        // that is gone, and before Take, so that jobs of troops that are gone are paid back rather
        // than carried out.
        CallOff();
        if (id.owner != side.id) return; // others only look at it
        // Formed troops that are over the limit stay at the front of the queue until there is room
        // again. Refills and expansions add no troop and need no such bound.
        for (const Job& job : house.queues[QuickFunction::ArmyForm].Take(CountFreePlaces())) {
            const auto& unit = field.bases.PutInto(side, job.weapon, job.level, id);
            TellFormed(player, unit.state);
            if (house.sendsOut) field.marches.Deploy(side, unit.state.id);
            Count(player, DeedKind::TrainArmy, job.weapon);
        }
        for (const Job& job : house.queues[QuickFunction::ArmySupply].Take())
            field.Renew(job.army);
        for (const Job& job : house.queues[QuickFunction::ArmyAugment].Take())
            field.bases.Raise(job.army, job.level);
    }
    int32_t Level() const
    {
        const auto* building = field.Find(id);
        // A house that is gone counts as level 1, so that lists can still be answered.
        return building ? building->state.level : 1;
    }
    // By its level. Others than camps take whatever comes.
    bool IsFull(int32_t queue) const
    {
        const Unit* building = field.Find(id);
        // The number of places depends on the battle, the kind of building and its level, and each
        // of the three queues has its own.
        const auto* most =
            building ? queueSizes.Get({player.battle.row.id, building->state.objAttr.weaType, building->state.level})
                     : nullptr;
        if (!most) return false;
        const int32_t places = queue == QuickFunction::ArmyForm     ? most->buildQueue
                               : queue == QuickFunction::ArmySupply ? most->fillupQueue
                                                                    : most->levelupQueue;
        return std::ssize(house.queues[queue].jobs) >= places;
    }
    // Pays for it and lines it up. Gives the reason when there is no place or too little for it, and 0 else.
    int32_t Begin(int32_t queue, Job job, const ArmyProductCost& cost, const Effort& effort)
    {
        // Checked before paying, so a full queue costs nothing. The price is the table's cost
        // times the shares in effort, cut to whole numbers: a cost of 200 at a share of 0.25 makes
        // 50.
        if (IsFull(queue)) return QueueIsFull;
        job.takes = effort.takes;
        job.payer = player.roleId;
        job.paid = {{GT_MONEY, static_cast<int32_t>(cost.costMoney * effort.money)},
                    {GT_PEOPLE, static_cast<int32_t>(cost.costPeople * effort.people)},
                    {cost.goodsId, effort.pieces}};
        const int32_t refusal = Pay(player, job.paid, id);
        // Lined up only once Pay has given 0, so whatever is in a queue has been paid for and can
        // be paid back.
        if (refusal == 0) house.queues[queue].Add(job);
        return refusal;
    }
    // Of what the player can form.
    const ArmyProductCost* CostOf(int32_t weapon) const
    {
        // Null both for a weapon that is still locked and for one without a price; CreateArmy
        // refuses either, and Forming leaves it out.
        return player.role.Kept<Wardrobe>().IsLocked(weapon) ? nullptr : costs.Get(weapon);
    }
    // Planes and ships can't come in: those that wait around an own camp are refilled there, too, but by one alone.
    bool IsRefilledOutside(const Unit& unit) const
    {
        // The water can lie far from all cities.
        const float around = BranchOf(unit.state) == Branch::Sea ? 1000 : 500;
        const Unit* camp = field.Find(id);
        // It must be outside of all houses, idle, no land troop, and of a kind that has a price.
        const bool waits = !unit.house && costs.Get(unit.state.objAttr.weaType) &&
                           BranchOf(unit.state) != Branch::Land && Has(unit.state, MapObjState::IDLE);
        // The camp must exist, have the same owner as the unit and not be a troop itself, since
        // ships are houses too.
        if (!waits || !camp || id.owner != unit.state.id.owner || IsTroop(camp->state) ||
            Distance(unit.state.curpos, camp->state.curpos) > around)
            return false;
        // Several camps can be near enough at once. The queues of all houses in the battle are
        // searched, so that the unit isn't lined up and paid for twice; this also holds for the
        // camp that is asked.
        return std::ranges::none_of(player.battle.Kept<Houses>(), [&unit](const auto& each) {
            const auto queue = each.second.queues.find(QuickFunction::ArmySupply);
            return queue != each.second.queues.end() && queue->second.Has(unit.state.id);
        });
    }
    // None when it isn't an own one in this house, or is in work already.
    const Unit* FindFree(const MapObjId& army, int32_t queue) const
    {
        const Unit* unit = army.owner == side.id ? field.Find(army) : nullptr;
        // Tried first because such a unit is not in the house and would fail the check below. Once
        // it is lined up this is false, and so a second order for it finds nothing.
        if (unit && queue == QuickFunction::ArmySupply && IsRefilledOutside(*unit)) return unit;
        return unit && unit->house == id && !house.queues[queue].Has(army) ? unit : nullptr;
    }
    size_t CountWorks(const QuickFunction& what) const
    {
        // Types from Armament up are production, which other functions take care of; the lower
        // ones are the keys of this house's own queues. The methods below divide them in the same
        // way.
        return what.type >= QuickFunction::Armament ? CountProduction(player, id) : house.queues[what.type].jobs.size();
    }
    // Of those, how many can be finished at once: troops only as long as the player can lead them.
    size_t CountAtOnce(const QuickFunction& what) const
    {
        // With 5 jobs for forming and room for 2 troops the answer is 2.
        const size_t works = CountWorks(what);
        return what.type == QuickFunction::ArmyForm ? std::min(works, CountFreePlaces()) : works;
    }
    // Why there are none.
    int32_t RefusalAtOnce(const QuickFunction& what) const { return CountWorks(what) > 0 ? TroopsAreFull : NotNow; }
    // Those that have left it since the player has got the list.
    size_t CountReady(const QuickFunction& what) const
    {
        return what.type >= QuickFunction::Armament ? CountMade(player, id) : house.queues[what.type].taken;
    }
    // One entry is next, and ready.
    void Finish(const QuickFunction& what, int32_t index)
    {
        if (what.type >= QuickFunction::Armament) return FinishProduction(player, id, index);
        std::vector<Job>& jobs = house.queues[what.type].jobs;
        if (index >= std::ssize(jobs)) return; // it was ready meanwhile
        // Brings the chosen job to the front and keeps the order of the others. With no time left
        // to take, it is ready at once and moves the start by 0, so the job that was in work keeps
        // its progress: A, B, C with index 2 becomes C, A, B, and after 8 s on A those 8 s still
        // count.
        std::rotate(jobs.begin(), jobs.begin() + index, jobs.begin() + index + 1);
        jobs.front().takes = 0;
        // The job is taken out here only for the house's owner, and a formed troop only when there
        // is room; the finish handler checks both before it takes crystals.
        Settle();
    }

    StockInfoRep::Data Stock() const;
    BuildListRes::Data Forming() const;
    void TellForming(Peer& client) const
    {
        // Remembered for TellNewWeapons, which sends the list again when the weapons differ from
        // these.
        player.Kept<ListShown>() = {id, WeaponsOf(player)};
        // From now on the player's indices refer to the list sent below.
        house.queues[QuickFunction::ArmyForm].taken = 0;
        client.Send<BuildListRes>(Forming());
    }
    SupplyArmyListRep::Data List(int32_t type) const;
    Shared<SupplyBean> Describe(const Unit& unit, int32_t type, int32_t level) const;
};

StockInfoRep::Data HouseWork::Stock() const
{
    const Unit* place = field.Find(id);
    // In a building nobody is left outside.
    const auto roomIn = [this](const Unit& unit) {
        // A carrier has the room that its own load leaves it; for a building the limit of the
        // player who looks at it is shown.
        return Bases::IsCarrier(unit) ? field.bases.RoomIn(unit) : mostTroops;
    };
    StockInfoRep::Data stock{.mapObjId = id,
                             .maxLoad = place ? roomIn(*place) : mostTroops,
                             .peopleFactor = Refunded,
                             .moneyFactor = Refunded,
                             .steelFactor = Refunded,
                             .autoSortie = house.sendsOut,
                             .buildingLevel = Level()};
    // Guests count towards the load too. The two lists are divided by the owner of the house, not
    // by who is looking, so a guest finds the own troops among the allies.
    for (const Unit* unit : field.bases.In(id)) {
        const EnterAttr& state = unit->state;
        const CombatWeaponInfo& weapon = *weapons.Get(state.objAttr.weaType);
        StockBean troop{.id = state.id,
                        ._roleName = state._pName,
                        ._name = state._name,
                        .food = unit->supplies.food,
                        .maxfood = weapon.maxFood,
                        .bullet = unit->supplies.bullets,
                        .maxbullet = weapon.maxBullet,
                        .fuel = unit->supplies.fuel,
                        .maxfuel = weapon.maxFuel,
                        .armyLevel = state.level,
                        .currHp = state.objAttr.curHp,
                        .maxHp = state.objAttr.maxHp,
                        .currCapacity = static_cast<int32_t>(field.bases.In(state.id).size()),
                        .maxCapacity = weapon.loadFactor > 0 ? roomIn(*unit) : 0};
        troop.type.weapType = weapon.id;
        (state.id.owner == id.owner ? stock.loadList : stock.alliesLoadList).push_back(Share(troop));
        stock.curLoad++;
    }
    return stock;
}

BuildListRes::Data HouseWork::Forming() const
{
    const Purse::Goods stock = StockOf(player);
    BuildListRes::Data list{.factoryId = id,
                            .factoryLevel = Level(),
                            .money = staff.money,
                            .people = stock.at(GT_PEOPLE),
                            .isAutoActive = !house.sendsOut};
    // Locked weapons are left out, but those the player has too few goods for are listed, with the
    // stock beside them in ress. Times here are in seconds, unlike those of the queue below.
    for (const ArmyProductCost& cost : costs._data)
        if (CostOf(cost.weaponId))
            list.buildList.push_back(Share(CreateArmyInfo{.type = cost.weaponId,
                                                          .money = static_cast<int32_t>(cost.costMoney),
                                                          .people = static_cast<int32_t>(cost.costPeople),
                                                          .goodsId = cost.goodsId,
                                                          .goodsNum = cost.num,
                                                          .time = static_cast<int32_t>(FormingTakes / Second)}));
    for (const auto& [goods, count] : stock)
        list.ress[goods] = count;
    // Looked up with find, so that showing a list adds no queue. Without jobs, the queue's part of
    // the answer keeps its defaults.
    const auto found = house.queues.find(QuickFunction::ArmyForm);
    if (found == house.queues.end() || found->second.jobs.empty()) return list;
    const Queue& queue = found->second;
    QueueInfo& info = list.queueinfo;
    info.curTotalTime = queue.jobs.front().takes;
    info.curTime = info.curTotalTime - queue.Passed();
    // The whole of what is left: it starts at minus the time passed, and each job adds its length.
    // Two jobs of 20 s after 8 s give 32 s in all and 12 s for the first.
    info.totalTime = -queue.Passed();
    for (const Job& job : queue.jobs) {
        info.totalTime += job.takes;
        info.buildList.push_back(job.weapon);
        list.queueinfoLevel.push_back(job.level);
    }
    return list;
}

// A better repair value shortens the refill: 1.5 makes 10 s of the 15 s.
static int64_t TimeToRefill(const Battlefield& field, const Unit& unit)
{
    return std::llround(static_cast<float>(RefillTakes) / field.StrengthOf(unit).repair);
}

Shared<SupplyBean> HouseWork::Describe(const Unit& unit, int32_t type, int32_t level) const
{
    const Purse::Goods stock = StockOf(player);
    const MapObjAttr& state = unit.state.objAttr;
    const ArmyProductCost* cost = costs.Get(state.weaType);
    // A refill, type 1, costs the share of strength that is missing; for other types the full
    // price is shown. A troop with 75 of 100 shows a quarter of it.
    const float lost = type == 1 ? 1 - static_cast<float>(state.curHp) / static_cast<float>(state.maxHp) : 1;
    const int32_t goods = cost ? cost->goodsId : 0;
    return Share(SupplyBean{.army = unit.state.id,
                            ._unit = unit.state._name,
                            .armyLevel = level,
                            .costPeople = static_cast<int32_t>(cost ? cost->costPeople * lost : 0),
                            .costMoney = static_cast<int32_t>(cost ? cost->costMoney * lost : 0),
                            .costMaterials = type == 1 ? 1 : 0,
                            .materials = stock.contains(goods) ? stock.at(goods) : 0,
                            .costTime = TimeToRefill(field, unit),
                            .currHp = state.curHp,
                            .maxHp = state.maxHp,
                            .goodsId = goods,
                            .weaponId = state.weaType});
}

SupplyArmyListRep::Data HouseWork::List(int32_t type) const
{
    const Purse::Goods stock = StockOf(player);
    SupplyArmyListRep::Data list{
        .people = stock.at(GT_PEOPLE), .money = staff.money, .diamond = purse.Count(GT_DIAMOND), .type = type};
    // Type 1 is the list for refilling; other values show the one for expanding.
    Queue& queue = house.queues[type == 1 ? QuickFunction::ArmySupply : QuickFunction::ArmyAugment];
    queue.taken = 0;
    list.passTime = queue.Passed();
    for (const Job& job : queue.jobs)
        if (const auto* unit = field.Find(job.army)) {
            list.supplyQueue.push_back(Describe(*unit, type, job.level));
            // Describe works out the time of a refill as it would be now, but a job runs for the
            // time fixed when it was lined up, and an expansion takes another time altogether.
            list.supplyQueue.back()->costTime = job.takes;
        }
    std::vector<const Unit*> troops = field.bases.In(id);
    if (type == 1)
        for (const Unit& unit : field.Units())
            if (IsRefilledOutside(unit)) troops.push_back(&unit);
    for (const Unit* unit : troops) {
        const bool waits = queue.Has(unit->state.id);
        const bool isHurt = unit->state.objAttr.curHp < unit->state.objAttr.maxHp;
        // Guests' troops and those in this queue already are left out; for a refill, so are those
        // at full strength, which SupplyArmyReq would skip as well.
        if (!waits && unit->state.id.owner == side.id && (type != 1 || isHurt))
            list.supplyList.push_back(Describe(*unit, type, unit->state.level));
    }
    return list;
}

static HouseWork Enter(const HouseTables& tables, Player& player, const MapObjId& house)
{
    HouseWork work{player,
                   player.field,
                   player.side,
                   player.role.purse,
                   player.staff,
                   tables.weapons,
                   tables.costs,
                   tables.queueSizes,
                   house,
                   player.battle.Kept<Houses>()[house],
                   MostTroopsOf(tables.server, player)};
    // Done before anyone gets to see the house, so that indices, free places and full queues are
    // judged by the state of this moment.
    work.Settle();
    return work;
}

// Without this, ready troops would appear only when somebody opens the house.
static void SettleHouses(const HouseTables& tables, Player& player)
{
    // Houses of other players are left to their owners, except those that are gone: there Settle
    // stops after paying back. Enter finds an existing key here, so the map doesn't grow while it
    // is walked.
    for (const auto& [id, house] : player.battle.Kept<Houses>())
        if (id.owner == player.roleId || !player.field.Find(id)) Enter(tables, player, id);
}

// Whoever waits in a camp for a weapon sees there that it is made.
static void TellNewWeapons(const HouseTables& tables, Player& player)
{
    const ListShown& shown = player.Kept<ListShown>();
    const auto client = player.connection.lock();
    // Any difference counts, weapons spent as well as made. TellForming stores the new stock, so
    // the same change isn't told again in the next second.
    if (client && shown.house.owner == player.roleId && shown.weapons != WeaponsOf(player))
        Enter(tables, player, shown.house).TellForming(*client);
}

static const BattleFeature houses([](BattleServer& server) {
    // Read once for the server. Each handler holds a copy of the pointer, which keeps the tables
    // alive for as long as there are handlers.
    const auto tables = std::make_shared<const HouseTables>(HouseTables{
        server, server.weapons, server.troopLevels, server.content.ReadTable<TArmyProductCost>("tarmy_product_cost"),
        server.content.ReadTable<TWeaponProductCost>("tweapon_product_cost"),
        server.content.ReadTable<TArmyBuildingProduct>("tarmy_building_product")});
    // The houses come first, so that a list sent afterwards shows the queue as it now stands.
    server.EachSecond([tables](Player& player) {
        SettleHouses(*tables, player);
        TellNewWeapons(*tables, player);
    });
    const auto enter = [tables](Player& player, const MapObjId& house) { return Enter(*tables, player, house); };

    server.On<StockInfoReq>([enter](const auto& request, Player& player, Peer& client) {
        client.Send<StockInfoRep>(enter(player, request.mapObjId).Stock());
    });
    server.On<BuildAutoSortieChangeReq>([enter](const auto& request, Player& player, Peer& client) {
        // Others see that its tick stays as it was.
        if (request.id.owner != player.roleId) return client.Send<StockInfoRep>(enter(player, request.id).Stock());
        enter(player, request.id).house.sendsOut = request.flag;
        if (!request.flag) return;
        // The ids are gathered before the first Deploy, so that no pointer to a unit is held while
        // troops move out.
        std::vector<MapObjId> inside;
        for (const Unit* unit : player.field.bases.In(request.id))
            inside.push_back(unit->state.id);
        for (const MapObjId& army : inside)
            if (army.owner == player.roleId && player.field.bases.CanSendOut(army))
                player.field.marches.Deploy(player.side, army);
        client.Send<StockInfoRep>(enter(player, request.id).Stock());
    });
    server.On<UnloadReq>([](const auto& order, Player& player, Peer& client) {
        UnloadRep::Data reply{.dstid = order.depotId};
        for (const MapObjId& army : order.downList) {
            const Unit* troop = player.field.Find(army);
            // The owner of a depot may also send out guests who stand in it.
            const bool isGuest = troop && troop->house == order.depotId && order.depotId.owner == player.roleId;
            if ((army.owner != player.roleId && !isGuest) || !player.field.bases.CanSendOut(army)) {
                // The answer has room for one code, so the last reason stays, while the list names
                // those that did go.
                reply.code = player.field.bases.IsFarFromShore(army) ? NoShore : NotUsable;
                continue;
            }
            // A guest marches for its own side, so the side is looked up by the troop's owner and
            // not by who gave the order.
            player.field.marches.Deploy(player.field.Join(army.owner, ""), army);
            reply.srcidList.push_back(army);
        }
        client.Send<UnloadRep>(reply);
    });
    server.On<SeveranceArmyReq>([enter, tables](const auto& order, Player& player, Peer& client) {
        for (const MapObjId& army : order.mapObjId) {
            const Unit* troop = army.owner == player.roleId ? player.field.Find(army) : nullptr;
            // Own troops in this very house only, and none that are dead, so that nothing is paid
            // back for those.
            if (!troop || troop->house != order.factory || Has(troop->state, MapObjState::DEAD)) continue;
            // The refund comes before Disband, because it is worked out from the strength the
            // troop still has.
            Give(player, tables->Refund(troop->state), order.factory);
            player.field.marches.Disband(player.side, army);
        }
        client.Send<StockInfoRep>(enter(player, order.factory).Stock());
    });

    // --- New troops
    server.On<BuildListReq>([enter](const auto& request, Player& player, Peer& client) {
        enter(player, request.factoryId).TellForming(client);
    });
    server.On<BuildingBaseArmyAutoEnter>([enter](const auto& request, Player& player, Peer&) {
        // This message and isAutoActive in the list have the opposite sense of sendsOut, while
        // autoSortie in the stock has the same.
        enter(player, request.buildingId).house.sendsOut = !request.isActive;
    });
    server.On<BuildingBaseRallyPointReq>([enter](const auto& order, Player& player, Peer& client) {
        if (!player.field.bases.Rally(player.side, order.buildingId, order.dest)) return;
        // Whoever says where they gather wants them there.
        enter(player, order.buildingId).house.sendsOut = true;
        client.Send<BuildingBaseRallyPointRep>({.buildingId = order.buildingId, .dest = order.dest});
    });
    server.On<CreateArmy>([enter, tables](const auto& order, Player& player, Peer& client) {
        HouseWork work = enter(player, order.factoryId);
        const ArmyProductCost* cost = work.CostOf(order.type);
        const int32_t level = std::clamp(order.level, 1, HighestLevel);
        // The steps up to the wished level come on top of one whole new troop. At level 1 that
        // leaves a share of 1 for money and people, the table's number of pieces and 20 s.
        Effort effort = tables->ToRaise(1, level);
        effort.money++;
        effort.people++;
        effort.pieces += cost ? cost->num : 0;
        effort.takes += FormingTakes;
        const bool isOwn = order.factoryId.owner == player.roleId && player.field.Find(order.factoryId);
        const int32_t refusal =
            cost && isOwn ? work.Begin(QuickFunction::ArmyForm, {.weapon = order.type, .level = level}, *cost, effort)
                          : int32_t{NotUsable};
        if (refusal != 0) return client.Send<CreateArmyRes>({.retCode = refusal, .factoryId = order.factoryId});
        Answer<CreateArmy>(client);
    });
    server.On<CancelCreateArmy>([enter](const auto& order, Player& player, Peer& client) {
        HouseWork work = enter(player, order.factoryId);
        Queue& queue = work.house.queues[QuickFunction::ArmyForm];
        // An index below the number already taken wraps to a huge value, for which Queue::Drop
        // gives an empty job.
        const size_t index = static_cast<size_t>(order.index) - queue.taken; // beyond all when it was ready meanwhile
        work.Drop(queue, index);
        Answer<CancelCreateArmy>(client);
    });

    // --- Refilled and expanded ones
    server.On<SupplyArmyListReq>([enter](const auto& request, Player& player, Peer& client) {
        client.Send<SupplyArmyListRep>(enter(player, request.mapObjId).List(request.type));
    });
    server.On<SupplyArmyReq>([enter, tables](const auto& order, Player& player, Peer& client) {
        HouseWork work = enter(player, order.mapObjId);
        int32_t refusal = 0;
        // Each troop is judged by itself: one refusal doesn't keep the others from being lined up,
        // and the last reason is the one that is told. A troop named twice is found once, since
        // the queue has it by then.
        for (const MapObjId& army : order.armys) {
            const Unit* unit = work.FindFree(army, QuickFunction::ArmySupply);
            const ArmyProductCost* cost = unit ? tables->costs.Get(unit->state.objAttr.weaType) : nullptr;
            if (!cost || unit->state.objAttr.curHp >= unit->state.objAttr.maxHp) continue;
            const MapObjAttr& state = unit->state.objAttr;
            // Money and people go by the missing strength, but the goods don't: each refill takes
            // one piece, however small the damage.
            const float lost = 1 - static_cast<float>(state.curHp) / static_cast<float>(state.maxHp);
            if (const int32_t why = work.Begin(
                    QuickFunction::ArmySupply, {.weapon = state.weaType, .level = unit->state.level, .army = army},
                    *cost, {.money = lost, .people = lost, .pieces = 1, .takes = TimeToRefill(player.field, *unit)}))
                refusal = why;
        }
        if (refusal != 0) Refuse<SupplyArmyReq>(client, refusal);
        client.Send<SupplyArmyListRep>(work.List(1));
    });
    server.On<UpLevelArmyReq>([enter, tables](const auto& order, Player& player, Peer& client) {
        HouseWork work = enter(player, order.mapObjId);
        int32_t refusal = 0;
        for (const auto& wish : order.armys) {
            const Unit* unit = work.FindFree(wish->armyId, QuickFunction::ArmyAugment);
            const ArmyProductCost* cost = unit ? tables->costs.Get(unit->state.objAttr.weaType) : nullptr;
            // A wish must lie above the present level and within HighestLevel, which also keeps
            // ToRaise inside its table. Wishes outside of that are passed over without a refusal.
            if (!cost || wish->armyLevel <= unit->state.level || wish->armyLevel > HighestLevel) continue;
            if (const int32_t why =
                    work.Begin(QuickFunction::ArmyAugment,
                               {.weapon = unit->state.objAttr.weaType, .level = wish->armyLevel, .army = wish->armyId},
                               *cost, tables->ToRaise(unit->state.level, wish->armyLevel)))
                refusal = why;
        }
        if (refusal != 0) Refuse<UpLevelArmyReq>(client, refusal);
        client.Send<SupplyArmyListRep>(work.List(2));
    });
    const auto cancel = [enter](const auto& order, int32_t queue, int32_t type, Player& player, Peer& client) {
        HouseWork work = enter(player, order.mapObjId);
        std::vector<Job>& jobs = work.house.queues[queue].jobs;
        // Here armys holds a single id. When its job isn't found, the index equals the size, and
        // Drop changes nothing; the new list is sent either way.
        const auto job = std::ranges::find(jobs, order.armys, &Job::army);
        work.Drop(work.house.queues[queue], static_cast<size_t>(job - jobs.begin()));
        client.Send<SupplyArmyListRep>(work.List(type));
    };
    server.On<CancelSupplyArmyReq>([cancel](const auto& order, Player& player, Peer& client) {
        cancel(order, QuickFunction::ArmySupply, 1, player, client);
    });
    server.On<CancelUpLevelArmyReq>([cancel](const auto& order, Player& player, Peer& client) {
        cancel(order, QuickFunction::ArmyAugment, 2, player, client);
    });

    // --- At once, for crystals. Other queues have a price, and that is all.
    server.On<QuickQueueSingleDiamondReq>([enter](const auto& request, Player& player, Peer& client) {
        const HouseWork work = enter(player, request.buildId);
        // Works out what could be finished now and changes nothing in the queues; paying is left
        // to the finish handler, which counts again.
        if (work.CountAtOnce(request.qucickFunction) == 0)
            return Refuse<QuickQueueSingleDiamondReq>(client, work.RefusalAtOnce(request.qucickFunction));
        client.Send<QuickQueueSingleDiamondRes>({.buildId = request.buildId,
                                                 .index = request.index,
                                                 .id = request.id,
                                                 .qucickFunction = request.qucickFunction,
                                                 .diamond = EntryPrice});
    });
    server.On<QuickQueueAllDiamondReq>([enter](const auto& request, Player& player, Peer& client) {
        const HouseWork work = enter(player, request.buildId);
        const auto count = static_cast<int32_t>(work.CountAtOnce(request.qucickFunction));
        if (count == 0) // the player would read that it is free
            return Refuse<QuickQueueAllDiamondReq>(client, work.RefusalAtOnce(request.qucickFunction));
        client.Send<QuickQueueAllDiamondRes>(
            {.buildId = request.buildId, .qucickFunction = request.qucickFunction, .diamond = EntryPrice * count});
    });
    const auto finish = [enter](Player& player, const MapObjId& id, const QuickFunction& what, size_t from,
                                size_t count) {
        HouseWork work = enter(player, id);
        const size_t all = work.CountWorks(what);
        // From a place beyond the end nothing is left, and "all" means what follows from that
        // place: of 5 works from place 3 on there are 2.
        count = std::min(count, all - std::min(from, all));
        if (count == 0 || id.owner != player.roleId) return int32_t{NotUsable};
        // Limited only after the check above, so that the player reads whether there is no such
        // work or no room for the troops. It also means that crystals are taken just for what can
        // be finished: with 5 jobs and room for 2, that is 10.
        count = std::min(count, work.CountAtOnce(what));
        if (count == 0) return int32_t{TroopsAreFull};
        if (const int32_t refusal = Pay(player, {{GT_CRYSTAL, EntryPrice * static_cast<int32_t>(count)}}))
            return refusal;
        // The place stays the same throughout, since each finished entry leaves the queue and the
        // next one slides into it.
        for (; count > 0; count--)
            work.Finish(what, static_cast<int32_t>(from));
        return 0;
    };
    server.On<QuickQueueSingleReq>([enter, finish](const auto& request, Player& player, Peer& client) {
        const QuickFunction& what = request.qucickFunction;
        const auto index = static_cast<size_t>(request.index);
        // Asked after settling. If 2 have become ready since the list was sent, index 1 is among
        // them and is free, while index 3 means the entry at place 1 now.
        const size_t ready = enter(player, request.buildId).CountReady(what);
        // What is ready meanwhile costs nothing.
        const int32_t refusal = index < ready ? 0 : finish(player, request.buildId, what, index - ready, 1);
        client.Send<QuickQueueSingleRes>({.retCode = refusal, .qucickFunction = what});
    });
    server.On<QuickQueueAllReq>([finish](const auto& request, Player& player, Peer& client) {
        // The count is open-ended, and finish cuts it down to what is there and has room.
        client.Send<QuickQueueAllRes>(
            {.retCode = finish(player, request.buildId, request.qucickFunction, 0, std::numeric_limits<size_t>::max()),
             .qucickFunction = request.qucickFunction});
    });

    server.On<TroopsMaxLimitReq>([&server](const auto&, Player& player, Peer& client) {
        constexpr int32_t LeastLevel = 1;
        TroopsMaxLimitRep::Data limit{.level = player.staff.level,
                                      .levelValue = server.MostTroops(player),
                                      .step = TroopsOfCity,
                                      .limitLevel = LeastLevel};
        for (const auto& city : player.field.land.CitiesOf(player.side).cities) {
            limit.cityList.push_back(Share(TroopsCityInfo{._name = city->_name,
                                                          .weaponType = city->type,
                                                          .level = player.field.Find(city->id)->state.level,
                                                          .position = city->pos}));
            limit.cityNum++;
        }
        // Cities add the same number each, whatever their level. The total below comes from the
        // function that also sets the bound for forming, so the player reads the limit that is
        // applied.
        limit.cityValue = limit.cityNum * TroopsOfCity;
        limit.totalArmy = MostTroopsOf(server, player);
        client.Send<TroopsMaxLimitRep>(limit);
    });
});

}
