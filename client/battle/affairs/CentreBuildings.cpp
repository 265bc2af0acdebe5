/*
 * Turns the server's building list for one centre into sorted lines for a page, and tells what
 * work goes on there. The constructor finds the centre in the list and reads the rules of the
 * land. Rows makes a BuildRow of each building and of the offers that are still open, then sorts
 * them with the help of GroupOf. The methods share one _list, which must be set before any that
 * reads it is called.
 */
#include "client/battle/affairs/CentreBuildings.h"

#include "client/battle/affairs/CommonInfoManager.h"
#include "client/battle/map/SpecialCities.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorKind.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/goods/Costs.h"
#include "config/GoodType.h"
#include "config/tables/territory.h"
#include "config/tables/weapon.h"
#include "protocol/messages/common/map_object.h"

#include <algorithm>
#include <tuple>

static const CombatWeaponInfo* KindOf(int32_t weaponType)
{
    return Config<TCombatWeaponInfo>().Get(weaponType);
}

// A weapon type without a table row is no centre.
static bool IsCentreKind(int32_t weaponType)
{
    const CombatWeaponInfo* kind = KindOf(weaponType);
    return kind && ActorKind::IsCenterBuildingTp(kind->armyType);
}

CentreBuildings::CentreBuildings(const Shared<BuildListInfoRes::Data>& list, const MapObjId& centre,
                                 const Vector2D& land)
    : IsSpecialCity(GameUtils::IsSpecialCity(land)), _list(list)
{
    // This is the same object as the map's entry, which lets IsCentre compare pointers. It stays
    // empty when the list lacks the centre, and then HasFreePlace finds no place.
    if (const auto* known = list->currBuildInfoMap.Get(centre)) _centre = *known;
    const MapDataEditor* rules = GameUtils::GetMapData(land);
    // Land without rules keeps the defaults: nothing is forbidden and the rule id is -1.
    if (!rules) return;
    CannotCreate = rules->createType == 1;
    CannotUpgrade = rules->upgradeType == 1;
    if (CannotCreate) SpecialCityRuleId = rules->cityRule;
}

std::vector<Shared<CurrBuildInfo>> CentreBuildings::All() const
{
    std::vector<Shared<CurrBuildInfo>> all;
    for (const auto& [id, building] : _list->currBuildInfoMap)
        all.push_back(building);
    return all;
}

// --- The lines

bool BuildRow::CanGrow() const
{
    // An empty list of conditions counts as met.
    return !isAtMaxLevel && std::ranges::all_of(conditions, [](const auto& each) { return each->state; }) &&
           IsEnough(costs);
}

// Money comes first, and whatever costs nothing is left out: money 300 with goods {5: 20, 6: 0}
// gives two entries, money and good 5. Goods that the stock does not name are listed with 0 in
// hand.
std::vector<ConsumeData> CentreBuildings::CostsOf(int32_t money, const Map<int32_t, int32_t>& goods) const
{
    std::vector<ConsumeData> costs;
    if (money > 0) costs.push_back({GT_MONEY, money, _list->money});
    for (const auto& [id, count] : goods) {
        const auto* stock = _list->ress.Get(id);
        if (count > 0) costs.push_back({id, count, stock ? (*stock)->num : 0});
    }
    return costs;
}

static bool IsAtMaxLevel(int32_t weaponType, int32_t level)
{
    // With a maxLevel of 10, level 10 and above are at the end. A type without a table row never
    // is.
    const CombatWeaponInfo* kind = KindOf(weaponType);
    return kind && level >= kind->maxLevel;
}

BuildRow CentreBuildings::RowOf(const Shared<CurrBuildInfo>& building) const
{
    return {.building = building,
            .weaponType = building->weapType,
            .conditions = building->conditions,
            .costs = CostsOf(building->money, building->ress),
            .isAtMaxLevel = IsAtMaxLevel(building->weapType, building->level)};
}

BuildRow CentreBuildings::RowOf(const Shared<CreateUnitInfo>& offer) const
{
    // Nothing stands there yet, so the offer is measured as level 0.
    return {.offer = offer,
            .weaponType = offer->type,
            .conditions = offer->conditions,
            .costs = CostsOf(offer->money, offer->ress),
            .isAtMaxLevel = IsAtMaxLevel(offer->type, 0)};
}

// The centre takes none of its places.
bool CentreBuildings::HasFreePlace() const
{
    if (!_centre) return false;
    const auto& places = CommonInfoManager::Instance()->GetCenterCityCanBuildNum();
    const auto found = places.find(_centre->weapType);
    // The centre has an entry in the map too, hence the minus one: with 4 places, 4 entries are 3
    // buildings and leave one place, 5 entries leave none. A centre type that the setting does not
    // name has no places.
    return found != places.end() && std::ssize(_list->currBuildInfoMap) - 1 < found->second;
}

// What is busy, or asks for something.
static bool IsPressing(const CurrBuildInfo& building)
{
    constexpr int32_t states[] = {MapObjState::Pacifying, MapObjState::RebuildingToCity, MapObjState::Destroying,
                                  MapObjState::Buiding,   MapObjState::Leveluping,       MapObjState::RUIN};
    // A building of a centre kind is pressing in any state, which keeps it in the first group.
    return IsCentreKind(building.weapType) ||
           std::ranges::any_of(states, [&](int32_t state) { return ActorKind::MatchState(building.state, state); });
}

namespace {

// In the order in which they stand.
enum Group { Pressing, Buildable, Upgradable, Others, Lacking, NotYet, Finished };

Group GroupOf(const BuildRow& row)
{
    // The lock is asked about first, so an offer that could be paid for but is locked is still
    // NotYet.
    if (row.offer) return row.IsLocked() ? NotYet : row.CanGrow() ? Buildable : Lacking;
    // The order of the questions matters: a building at its top level that is being destroyed is
    // Pressing, not Finished. A row without an offer must have a building, as it is read here
    // unchecked.
    return IsPressing(*row.building) ? Pressing : row.CanGrow() ? Upgradable : row.isAtMaxLevel ? Finished : Others;
}

}

std::vector<BuildRow> CentreBuildings::Rows(OrderType order) const
{
    std::vector<BuildRow> rows;
    for (const auto& building : All())
        rows.push_back(RowOf(building));
    // Offers appear only while the land allows new buildings and a place is free, and an offer
    // whose maxnum is reached is left out.
    if (!CannotCreate && HasFreePlace())
        for (const auto& offer : _list->createUnitInfoList)
            if (offer->currnum != offer->maxnum) rows.push_back(RowOf(offer));
    std::ranges::stable_sort(rows, {}, [order](const BuildRow& row) {
        const Group group = GroupOf(row);
        // Common sorts by the group's number, so the order of the enum is the order on the page.
        // Type only puts locked offers behind all the rest.
        const int32_t place = order == Type ? int32_t{group == NotYet} : int32_t{group};
        const bool isByKind = order == Type ? group != NotYet : !row.offer; // else as they came
        // Offers share the empty id, so where their kind is left out their keys are equal and the
        // stable sort keeps the server's order. By Type, a building and an open offer of 2007
        // stand together before those of 2008, and a locked 2007 comes after them all.
        return std::tuple(place, isByKind ? row.weaponType : 0, row.Id().instance);
    });
    return rows;
}

// --- Work

std::vector<Shared<CurrBuildInfo>> CentreBuildings::GetCurrBuildInfoList() const
{
    std::vector<Shared<CurrBuildInfo>> busy = All();
    std::erase_if(busy, [](const auto& building) {
        return building->currState.type == 0 || building->currState.type == MapObjState::Repairing;
    });
    // The key is minus the time that has run: 30 left of 100 gives -70 and 50 left of 60 gives
    // -10, so the work begun earlier comes first.
    std::ranges::stable_sort(
        busy, {}, [](const auto& building) { return building->currState.restTime - building->currState.tatalTime; });
    return busy;
}

std::string CentreBuildings::WorkOn(const CurrBuildInfo& building) const
{
    const int32_t process = building.currState.type;
    // Repairing does not count as work here, so a building under repair can still be told to wait
    // in the queue.
    if (process != 0 && process != MapObjState::Repairing) return WorkText(process, building.weapType);
    const bool waits =
        std::ranges::any_of(_list->waitQueue, [&](const auto& work) { return work->mapObjId == building.mapObjId; });
    return waits ? Localization::Get("AFFAIRS_WAITS") : "";
}

std::string CentreBuildings::WorkText(int32_t process, int32_t weaponType)
{
    const CombatWeaponInfo* kind = KindOf(weaponType);
    // Pacifying reads as rebuilding for a sub building only. When the table does not know the
    // type, it stays pacifying.
    const bool isRebuilt = process == MapObjState::RebuildingToCity || process == MapObjState::RebuildingToDistrict ||
                           (process == MapObjState::Pacifying && kind && ActorKind::IsSubBuildingTp(kind->armyType));
    // isRebuilt must be asked first, or a sub building would get the text for pacifying. A process
    // that is not named here reads as building.
    return Localization::Get(isRebuilt                            ? "AFFAIRS_REBUILDING"
                             : process == MapObjState::Leveluping ? "AFFAIRS_UPGRADING"
                             : process == MapObjState::Destroying ? "AFFAIRS_DESTROYING"
                             : process == MapObjState::Pacifying  ? "AFFAIRS_PACIFYING"
                             : process == MapObjState::Repairing  ? "AFFAIRS_REPAIRING"
                                                                  : "AFFAIRS_BUILDING");
}
