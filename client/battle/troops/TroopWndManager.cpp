/*
 * Reckons what forming and expanding troops cost, how far a stock reaches, and which expansion
 * levels the battle allows. GetExpandConsumeRes is the core: it sums the config rows of the steps
 * and scales them by the troop's price. Forming adds the level 1 cost to that, and
 * ToExpandMaxLevel tries it level by level against a stock. The limits come from the role levels
 * of the current battle, so they change with the battle. Nothing is stored here between calls.
 */
#include "client/battle/troops/TroopWndManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/TimeText.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerManager.h"
#include "config/tables/army.h"
#include "config/tables/role.h"
#include "engine/maths/Vector.h"
#include "protocol/messages/ls/supplyArmy.h"

#include <algorithm>
#include <cmath>

TroopWndManager::Price TroopWndManager::PriceOf(const SupplyBean& troop)
{
    return {troop.costMoney, troop.costPeople, troop.timeFactor};
}

bool TroopWndManager::Stock::Covers(const ConsumeResInfo& cost) const
{
    // Having exactly the cost is enough.
    return cost.costMoney <= static_cast<float>(money) && cost.costPeople <= static_cast<float>(people) &&
           cost.costMaterials <= static_cast<float>(materials);
}

// Doesn't check anything: without Covers beforehand the amounts can fall below zero.
void TroopWndManager::Stock::Pay(const ConsumeResInfo& cost)
{
    money -= ToInt(cost.costMoney);
    people -= ToInt(cost.costPeople);
    materials -= ToInt(cost.costMaterials);
}

// --- Costs

static const ArmyUpLevelCost* StepTo(int32_t level)
{
    return Config<TArmyUpLevelCost>().Get(level);
}

// The order of the operations decides the last digit, and the server has this one.
ConsumeResInfo TroopWndManager::GetExpandConsumeRes(int32_t fromLevel, int32_t toLevel, const Price& price)
{
    // The row of a level holds the step up to it, so going from 1 to 3 adds rows 2 and 3. Time is
    // in minutes there, and money and people are multiples of the price: steps of 1.5 and 2 at a
    // price of 100 cost 350. Materials are plain pieces and aren't scaled.
    float time = 0, money = 0, people = 0, materials = 0;
    for (int32_t level = fromLevel + 1; level <= toLevel; level++) {
        const ArmyUpLevelCost* step = StepTo(level);
        // A level without a row adds nothing to the sum.
        if (!step) continue;
        time += step->costTime;
        money += step->costMoney;
        people += step->costPeople;
        materials += static_cast<float>(step->num);
    }
    constexpr float Minute = 60;
    time *= Minute;
    if (price.timeFactor != 0) time *= price.timeFactor;
    return {time, money * static_cast<float>(price.money), people * static_cast<float>(price.people), materials};
}

ConsumeResInfo TroopWndManager::GetFormationConsumeRes(int32_t toLevel, int32_t baseTime, const Price& price,
                                                       float materials)
{
    // For level 1 the loop adds no steps, and just the base cost remains. baseTime is added
    // afterwards, so the time factor doesn't apply to it.
    ConsumeResInfo cost = GetExpandConsumeRes(1, toLevel, price);
    cost.costTime += static_cast<float>(baseTime);
    cost.costMoney += static_cast<float>(price.money);
    cost.costPeople += static_cast<float>(price.people);
    cost.costMaterials += materials;
    return cost;
}

float TroopWndManager::GetFormationMaterials(int32_t weaponId, int32_t buildingType, int32_t buildingLevel)
{
    const auto* product = Config<TArmyBuildingProduct>().Get({CurrentBattle::Id(), buildingType, buildingLevel});
    const auto* cost = Config<TArmyProductCost>().Get(weaponId);
    // Rounded up to whole pieces: 0.5 times 5 is 2.5 and takes 3. If either row is missing, it is
    // 1.
    return product && cost ? std::ceil(product->costNum * static_cast<float>(cost->num)) : 1;
}

int32_t TroopWndManager::ToExpandMaxLevel(int32_t level, const Price& price, const Stock& stock)
{
    // Each try reckons the whole way from `level`, not just the last step.
    int32_t most = level;
    // Costs only grow, and beyond a level without a row nobody knows them.
    for (int32_t next = level + 1; next <= GetCurBattleLimitMaxExpandLevel() && StepTo(next); next++)
        if (stock.Covers(GetExpandConsumeRes(level, next, price))) most = next;
    return most;
}

// --- Limits

int32_t TroopWndManager::GetCurBattleLimitMaxExpandLevel()
{
    // Without a row the limit is 1, which leaves a troop of level 1 nothing to expand to.
    const RoleLevel* row = Config<TRoleLevel>().Get({CurrentBattle::Id(), PlayerManager::MainPlayer()._level});
    return row ? row->establishment : 1;
}

static std::vector<const RoleLevel*> LevelsOfBattle()
{
    std::vector<const RoleLevel*> levels;
    for (const RoleLevel& row : Config<TRoleLevel>()._data)
        if (row.battlefieldId == CurrentBattle::Id()) levels.push_back(&row);
    // The callers rely on this order: one takes the last row as the highest level, the other the
    // first that allows expanding.
    std::ranges::sort(levels, {}, &RoleLevel::level);
    return levels;
}

int32_t TroopWndManager::GetBattleLimitMaxExpandLevel()
{
    constexpr int32_t Otherwise = 5;
    const auto levels = LevelsOfBattle();
    return levels.empty() ? Otherwise : levels.back()->establishment;
}

int32_t TroopWndManager::GetUnlockExpandBattleLevel()
{
    constexpr int32_t Never = 99;
    for (const RoleLevel* row : LevelsOfBattle())
        if (row->establishment > 1) return row->level;
    return Never;
}

// --- Texts

std::string TroopWndManager::GetDurationStr(int32_t seconds)
{
    std::string text;
    const auto add = [&text](int32_t count, char unit) {
        if (count > 0) text += std::to_string(count) + TimeUnit(unit);
    };
    // Parts that are 0 are left out, also in the middle: 86405 gives 1D5S.
    add(seconds / 86400, 'D');
    add(seconds % 86400 / 3600, 'H');
    add(seconds % 3600 / 60, 'M');
    return text + std::to_string(seconds % 60) + TimeUnit('S');
}

std::string TroopWndManager::GetHoursStr(int32_t seconds)
{
    std::string text;
    // Hours aren't split into days: 86405 gives 24H5S.
    for (const auto& [count, unit] : {std::pair{seconds / 3600, 'H'}, {seconds % 3600 / 60, 'M'}, {seconds % 60, 'S'}})
        if (count > 0) text += std::to_string(count) + TimeUnit(unit);
    return text;
}
