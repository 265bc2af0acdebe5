#include "client/battle/affairs/CentreBuildings.h"

#include "client/battle/affairs/CommonInfoManager.h"
#include "client/battle/map/SpecialCities.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorKind.h"
#include "client/core/ConfigSets.h"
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

static bool IsCentreKind(int32_t weaponType)
{
    const CombatWeaponInfo* kind = KindOf(weaponType);
    return kind && ActorKind::IsCenterBuildingTp(kind->armyType);
}

CentreBuildings::CentreBuildings(const Shared<BuildListInfoRes::Data>& list, const MapObjId& centre,
                                 const Vector2D& land)
    : IsSpecialCity(GameUtils::IsSpecialCity(land)), _list(list)
{
    if (const auto* known = list->currBuildInfoMap.Get(centre)) _centre = *known;
    const MapDataEditor* rules = GameUtils::GetMapData(land);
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

// --- What a line takes

std::vector<CentreBuildings::Cost> CentreBuildings::CostsOf(const BuildId& row) const
{
    const int32_t money = row._mapInfo ? row._mapInfo->money : row._buidInfo->money;
    std::vector<Cost> costs;
    if (money > 0) costs.push_back({GT_MONEY, money, _list->money >= money});
    for (const auto& [goods, count] : row._mapInfo ? row._mapInfo->ress : row._buidInfo->ress) {
        if (count < 1) continue;
        const auto* stock = _list->ress.Get(goods);
        costs.push_back({goods, count, stock && (*stock)->num >= count});
    }
    return costs;
}

bool CentreBuildings::IsAtMaxLevel(const BuildId& row) const
{
    const CombatWeaponInfo* kind = KindOf(row.WeaponType());
    return kind && (row._mapInfo ? row._mapInfo->level : 0) >= kind->maxLevel;
}

bool CentreBuildings::CanLevelUpOrBuild(const BuildId& row) const
{
    const auto& conditions = row._mapInfo ? row._mapInfo->conditions : row._buidInfo->conditions;
    return !IsAtMaxLevel(row) && std::ranges::all_of(conditions, [](const auto& each) { return each->state; }) &&
           std::ranges::all_of(CostsOf(row), &Cost::isEnough);
}

// --- Order

// The centre takes none of its places.
bool CentreBuildings::HasFreePlace() const
{
    if (!_centre) return false;
    const auto& places = CommonInfoManager::Instance()->GetCenterCityCanBuildNum();
    const auto found = places.find(_centre->weapType);
    return found != places.end() && static_cast<int32_t>(_list->currBuildInfoMap.size()) - 1 < found->second;
}

std::vector<BuildId> CentreBuildings::Rows(OrderType order) const
{
    return order == Type ? RowsByType() : RowsByState();
}

// What is busy, or asks for something.
static bool IsPressing(const CurrBuildInfo& building)
{
    constexpr int32_t states[] = {MapObjState::Pacifying, MapObjState::RebuildingToCity, MapObjState::Destroying,
                                  MapObjState::Buiding,   MapObjState::Leveluping,       MapObjState::RUIN};
    return IsCentreKind(building.weapType) ||
           std::ranges::any_of(states, [&](int32_t state) { return ActorKind::MatchState(building.state, state); });
}

// 0: it can be built now; 1: something is lacking; 2: not yet. None when there are as many as may be.
static int32_t RankOf(const CentreBuildings& buildings, const BuildId& row)
{
    const CreateUnitInfo& info = *row._buidInfo;
    constexpr int32_t None = -1;
    if (info.state.value == ToBuildState::can && info.currnum < info.maxnum)
        return buildings.CanLevelUpOrBuild(row) ? 0 : 1;
    return info.currnum == info.maxnum ? None : 2;
}

std::vector<BuildId> CentreBuildings::RowsByState() const
{
    enum Group { Pressing, Buildable, Upgradable, Others, Lacking, NotYet, Finished };
    std::vector<std::pair<Group, BuildId>> rows;
    for (const auto& building : All()) {
        const BuildId row{building};
        rows.emplace_back(IsPressing(*building)    ? Pressing
                          : CanLevelUpOrBuild(row) ? Upgradable
                          : IsAtMaxLevel(row)      ? Finished
                                                   : Others,
                          row);
    }
    std::ranges::sort(rows, {},
                      [](const auto& row) { return std::tuple(row.second.WeaponType(), row.second.Id().instance); });
    if (!CannotCreate && HasFreePlace())
        for (const auto& building : _list->createUnitInfoList) {
            const BuildId row{nullptr, building};
            constexpr Group groups[] = {Buildable, Lacking, NotYet};
            if (const int32_t rank = RankOf(*this, row); rank >= 0) rows.emplace_back(groups[rank], row);
        }
    std::ranges::stable_sort(rows, {}, &std::pair<Group, BuildId>::first);
    std::vector<BuildId> sorted;
    for (const auto& [group, row] : rows)
        sorted.push_back(row);
    return sorted;
}

std::vector<BuildId> CentreBuildings::RowsByType() const
{
    std::vector<BuildId> rows, notYet;
    for (const auto& building : All())
        rows.push_back({building});
    if (!CannotCreate && HasFreePlace())
        for (const auto& building : _list->createUnitInfoList) {
            const BuildId row{nullptr, building};
            if (const int32_t rank = RankOf(*this, row); rank >= 0) (rank == 2 ? notYet : rows).push_back(row);
        }
    std::ranges::stable_sort(rows, {},
                             [](const BuildId& row) { return std::tuple(row.WeaponType(), row.Id().instance); });
    rows.insert(rows.end(), notYet.begin(), notYet.end());
    return rows;
}

// --- Work

std::vector<Shared<CurrBuildInfo>> CentreBuildings::GetCurrBuildInfoList() const
{
    std::vector<Shared<CurrBuildInfo>> busy = All();
    std::erase_if(busy, [](const auto& building) {
        return building->currState.type == 0 || building->currState.type == MapObjState::Repairing;
    });
    std::ranges::stable_sort(
        busy, {}, [](const auto& building) { return building->currState.restTime - building->currState.tatalTime; });
    return busy;
}
