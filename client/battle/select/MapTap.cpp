/*
 * Turns a tap into places for the selected units. The constructor fixes the ground point and the
 * spread, and FindPlace then picks a place for one unit at a time.
 */
#include "client/battle/select/MapTap.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "config/tables/army.h"

#include <algorithm>
#include <cmath>

static constexpr int32_t Naval = 2;

MapTap::MapTap(const std::vector<PickInfo>& picks) : picks(picks)
{
    const Ref<Selector> selector = Selector::Instance();
    _point = TerrainCamera::Instance()->ScreenToGroundPoint(selector->PickScreenPos());
    // The spread grows with the root of the number: 1 unit gives 0, 3 give 8, 9 give 16. An empty
    // selection counts as 1, as the unsigned difference would wrap.
    _radius = std::sqrt(32.f * static_cast<float>(std::max<size_t>(selector->Selections().size(), 1) - 1));
}

bool MapTap::IsOpen(int32_t armyType) const
{
    const auto* type = Config<TCombatArmyType>().armyTypeMap.Get(armyType);
    return !type || type->serviceType == Naval || TerrainDatabase::IsTerrainChanged(Point2D()) ||
           TerrainDatabase::IsSea(_point);
}

bool MapTap::FindPlace(const PickInfo& unit, Vector2D& place)
{
    place = Spread();
    if (IsOpen(unit._armyType)) return true;
    if (!GameUtils::CheckCanPass(Point2D(), unit._armyType, 0, place)) return false;
    _radius = std::min(_radius, 64.f);
    GameUtils::CheckCanPass(Point2D(), unit._armyType, _radius, place);
    return true;
}
