/*
 * Gathers the goods of battlefield rewards from fixed columns and, for daily ones, from a text
 * list. Later entries go through SetCount, so a repeated id replaces the earlier count and isn't
 * added to it.
 */
#include "config/tables/battlefield_reward.h"

#include "config/GoodType.h"

#include <cstdint>

namespace qv {

std::vector<config::GoodsCount> BattlefieldReward::Goods() const
{
    // These two stand first even with a count of 0.
    std::vector<config::GoodsCount> goods = {{GT_CHARACTEREXP, exp}, {GT_GOLD, gold}};
    const config::GoodsCount pairs[] = {
        {goodsId1, num1}, {goodsId2, num2}, {goodsId3, num3}, {goodsId4, num4}, {goodsId5, num5}};
    for (const auto& [id, count] : pairs)
        if (id > 0) config::SetCount(goods, id, count);
    return goods;
}

std::vector<config::GoodsCount> BattlefieldDayReward::Goods() const
{
    std::vector<config::GoodsCount> all;
    const config::GoodsCount pairs[] = {{GT_EXP, exp}, {GT_GOLD, gold}, {GT_DIAMOND, diamond}, {GT_CRYSTAL, crystal}};
    for (const auto& [id, count] : pairs)
        if (count > 0) all.push_back({id, count});
    // SIZE_MAX lets entries have any number of further parts; the first two are read.
    for (const auto& [id, count] : config::ReadGoods(goods(), ';', '|', SIZE_MAX))
        config::SetCount(all, id, count);
    return all;
}

}
