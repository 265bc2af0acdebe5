/*
 * Copies a plan's owner, engineers and queue place into the component, and takes name and army
 * type from the weapon table; without a row the army type is 0.
 */
#include "client/battle/objects/FacilityTempItem.h"

#include "client/core/ConfigSets.h"
#include "config/tables/weapon.h"

void FacilityTempItem::Init(const qv::FacilityShadowBean& plan, const qv::FacilityShadowItemBean& item)
{
    const auto* weapon = Config<TCombatWeaponInfo>().Get(item.type);
    _name = weapon ? weapon->name() : "";
    _weaponType = item.type;
    _armyType = weapon ? weapon->armyType : 0;
    _roleId = plan.roleId;
    _gangId = plan.gangId;
    _roleName = plan.roleName();
    _gangName = plan.gangName();
    _armyId = plan.armyId;
    _idx = item.idx;
}
