/*
 * Works on the weapon table: factors by kind of defence, changes that hold for one battlefield,
 * and the goods that unlock a weapon. EnterBattlefield overwrites rows in place and keeps their
 * earlier contents in `replaced`, from which the next call writes them back before it applies its
 * own effects.
 */
#include "config/tables/weapon.h"

#include "config/GoodType.h"

#include <algorithm>

namespace qv {

float CombatWeaponInfo::AttackFactor(int32_t defenceType) const
{
    // A type outside 1 to 7 gets the factor 0.
    switch (defenceType) {
    case 1:
        return infantryFactor;
    case 2:
        return vehicleFactor;
    case 3:
        return armorFactor;
    case 4:
        return buildFactor;
    case 5:
        return airFactor;
    case 6:
        return shipFactor;
    case 7:
        return subFactor;
    default:
        return 0;
    }
}

// Overwrites the listed fields whatever the effect holds, zeros included; fields not named here
// keep the weapon's own values.
static void Replace(CombatWeaponInfo& weapon, const WeaponMapEffect& effect)
{
    weapon.viewRadius = effect.viewRadius;
    weapon.hpFactor = effect.hpFactor;
    weapon.infantryFactor = effect.infantryFactor;
    weapon.vehicleFactor = effect.vehicleFactor;
    weapon.armorFactor = effect.armorFactor;
    weapon.buildFactor = effect.buildFactor;
    weapon.airFactor = effect.airFactor;
    weapon.shipFactor = effect.shipFactor;
    weapon.subFactor = effect.subFactor;
    weapon.attackRange = effect.attackRange;
    weapon.defenceVal = effect.defenceVal;
    weapon.moveSpeed = effect.moveSpeed;
    weapon.foodFactor = effect.foodFactor;
    weapon.bulletFactor = effect.bulletFactor;
    weapon.fuelFactor = effect.fuelFactor;
    weapon.maxFood = effect.maxFood;
    weapon.maxBullet = effect.maxBullet;
    weapon.maxFuel = effect.maxFuel;
    weapon.morale = effect.morale;
    weapon._artPrefix = effect.artPrefix();
}

void TCombatWeaponInfo::EnterBattlefield(int32_t battleId, const TWeaponMapEffect& effects)
{
    // Get gives const pointers, but the rows belong to this table, which isn't const here, so they
    // may be written.
    const auto rowOf = [this](int32_t weaponId) { return const_cast<CombatWeaponInfo*>(Get(weaponId)); };
    // Must come before the new effects, or the old battlefield's values would be saved as if they
    // were the weapon's own. A battle without effects ends after this step.
    for (const CombatWeaponInfo& weapon : replaced)
        *rowOf(weapon.id) = weapon;
    replaced.clear();
    for (const WeaponMapEffect& effect : effects._data) {
        CombatWeaponInfo* weapon = effect.battleId == battleId ? rowOf(effect.weaponId) : nullptr;
        if (!weapon) continue;
        // The copy has to be taken before Replace changes the row.
        replaced.push_back(*weapon);
        Replace(*weapon, effect);
    }
}

std::vector<config::GoodsCount> WeaponLockCost::Goods() const
{
    std::vector<config::GoodsCount> goods;
    if (costMoney > 0) goods.push_back({GT_MONEY, costMoney});
    const config::GoodsCount pairs[] = {{resId1, num1}, {resId2, num2}, {resId3, num3}};
    for (const auto& [id, count] : pairs)
        if (id > 0) config::SetCount(goods, id, count);
    // Goods come out by ascending id, whatever columns they stood in.
    std::ranges::sort(goods, {}, &config::GoodsCount::goodsId);
    return goods;
}

}
