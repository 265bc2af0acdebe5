/*
 * Sorts goods with their shown numbers into one group per kind, and builds headed lists of rows
 * from the groups. The constructor does all the sorting through KindOf, which reads the goods and
 * army type tables. Goods and Arms then only join finished groups through Append, so they can be
 * called repeatedly.
 */
#include "client/battle/detail/StockRows.h"

#include "client/core/ConfigSets.h"
#include "client/ui/goods/GoodsManager.h"
#include "config/tables/army.h"
#include "config/tables/goods.h"
#include "engine/Log.h"

StockRows::StockRows(const std::vector<std::pair<int32_t, std::string>>& goods)
{
    for (const auto& [id, number] : goods)
        if (const Kind kind = KindOf(id); kind != Kinds)
            _groups[kind].push_back({.Title = GoodsManager::GetGoods(id)->name(), .NormalValue = number});
}

bool StockRows::IsArmament(int32_t goodsId)
{
    const qv::Goods* goods = GoodsManager::GetGoods(goodsId);
    return goods && goods->armyType >= 1;
}

StockRows::Kind StockRows::KindOf(int32_t goodsId)
{
    const qv::Goods* goods = GoodsManager::GetGoods(goodsId);
    if (!goods) return Kinds;
    // Below 1 there is no army type to look up, and goodsType alone decides. IsArmament draws the
    // line at the same value.
    if (goods->armyType < 1) {
        if (goods->goodsType == 2) return Resources;
        if (goods->goodsType == 1) return Supply;
        engine::Log::Error("Invalid good：{} , {}", goodsId, goods->name());
        return Kinds;
    }
    const auto* type = Config<qv::TCombatArmyType>().armyTypeMap.Get(goods->armyType);
    if (!type) return Kinds;
    if (type->serviceType == 1) return LandArms;
    if (type->serviceType == 2) return ShipArms;
    if (type->serviceType == 3) return AirArms;
    engine::Log::Error("Invalid arm：{} , {}", goodsId, goods->name());
    return Kinds;
}

void StockRows::Append(RowInfos& rows, Kind kind, const char* title) const
{
    // An empty group adds no heading either, so a list can come out wholly empty.
    if (_groups[kind].empty()) return;
    rows = std::move(rows) + RowInfos{RowInfo::Heading(title)} + _groups[kind];
}

RowInfos StockRows::Goods() const
{
    RowInfos rows;
    Append(rows, Resources, "ACTOR_DETAIL_INFO_RESOURCE");
    Append(rows, Supply, "ACTOR_DETAIL_INFO_SUPPLY_GOODS");
    return rows;
}

RowInfos StockRows::Arms() const
{
    RowInfos rows;
    Append(rows, LandArms, "ACTOR_DETAIL_INFO_LAND_ARM");
    Append(rows, AirArms, "ACTOR_DETAIL_INFO_AIR_ARM");
    Append(rows, ShipArms, "ACTOR_DETAIL_INFO_SHIP_ARM");
    return rows;
}
