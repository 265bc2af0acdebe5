/*
 * Works out what the next level of a unit type costs and whether the player can pay for it, by
 * joining the lobby's list (levels and technology money held) with the config tables (prices and
 * top levels). ReadPrice turns the tables' texts into numbers for both IsShowRedPoint and
 * PriceOfNext. Only DelTechMoneyByWeaponId changes the list; the other functions just read it.
 */
#include "client/technology/UnitTechs.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "config/tables/army.h"
#include "config/tables/tech.h"
#include "config/tables/weapon.h"

#include <algorithm>

namespace UnitTechs {

Shared<LobbyRoleTechBean> Find(const List& list, int32_t weaponId)
{
    const auto unit = std::ranges::find(list.techList, weaponId, [](const auto& each) { return each->weaponId; });
    return unit == list.techList.end() ? Shared<LobbyRoleTechBean>() : *unit;
}

int32_t GetTechMoneyByWeaponId(const List& list, int32_t goodsId)
{
    const int32_t* held = list.techMoneyMap.Get(goodsId);
    return held ? *held : 0;
}

void DelTechMoneyByWeaponId(List& list, int32_t goodsId, int32_t delNum)
{
    // Stops at 0: 30 held less 50 leaves 0. Goods that are not in the map are not added to it.
    if (int32_t* held = list.techMoneyMap.Get(goodsId)) *held = std::max(0, *held - delNum);
}

int32_t CountOfGoods(const List& list, int32_t goodsId)
{
    // The map's key is a place and not the goods id, so the values have to be searched.
    for (const auto& [place, goods] : list.needGood)
        if (goods->id == goodsId) return goods->num;
    return 0;
}

config::GoodsCount ReadPrice(const std::string& text)
{
    // "7|100" gives goods 7 and count 100; a part that is no number counts as 0.
    const auto parts = config::Split(text, '|');
    if (parts.size() != 2) return {};
    return {config::ReadInt(parts[0]).value_or(0), config::ReadInt(parts[1]).value_or(0)};
}

const LobbyTechCost* CostOf(int32_t weaponId, int32_t level)
{
    return Config<TLobbyTechCost>().Get({.weaponId = weaponId, .level = level});
}

const CombatArmyType* ArmyOf(int32_t weaponId)
{
    const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(weaponId);
    return weapon ? Config<TCombatArmyType>().armyTypeMap.Get(weapon->armyType) : nullptr;
}

bool IsRankLacking(const LobbyTechInfo& info)
{
    return Session::RoleData && info.rank > Session::RoleData->rankLevel;
}

bool IsShowRedPoint(const List& list, const LobbyTechInfo& info)
{
    const CombatWeaponInfo* weapon = Config<TCombatWeaponInfo>().Get(info.weaponId);
    const auto unit = Find(list, info.weaponId);
    if (!unit && IsRankLacking(info)) return false; // there is nothing to do yet
    const int32_t level = unit ? unit->level : 1;
    if (!weapon || weapon->maxLevel <= level) return false;
    const LobbyTechCost* cost = CostOf(info.weaponId, level + 1);
    if (!cost) return false;
    const auto [goods, count] = ReadPrice(cost->costGoods());
    const int32_t held = GetTechMoneyByWeaponId(list, goods);
    // The first test keeps the point hidden when nothing is held and the price is 0 or can't be
    // read.
    return held > 0 && held >= count;
}

Price PriceOfNext(const List& list, const LobbyTechInfo& info)
{
    const auto unit = Find(list, info.weaponId);
    const LobbyTechCost* cost = unit ? CostOf(info.weaponId, unit->level + 1) : nullptr;
    // A known unit without a row for the level above has nothing to pay.
    if (unit && !cost) return {};
    const auto techMoney = ReadPrice(cost ? cost->costGoods() : info.costGoods());
    const auto goods = ReadPrice(cost ? cost->cost() : info.goods());
    const int32_t held = std::min(GetTechMoneyByWeaponId(list, techMoney.goodsId), techMoney.count);
    // Without technology money the goods price is taken from the table as it stands, not worked
    // out from what is missing.
    if (held <= 0) return {.techMoney = {}, .goods = goods};
    // With a price of 100 and 30 held, this asks for 30 technology money and 70 goods; with 150
    // held, for 100 and no goods.
    Price price{.techMoney = {techMoney.goodsId, held}, .goods = {}};
    if (goods.goodsId > 0 && held < techMoney.count) price.goods = {goods.goodsId, techMoney.count - held};
    return price;
}

}
