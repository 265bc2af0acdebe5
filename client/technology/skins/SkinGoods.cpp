/*
 * Tells from the goods table which skin an item of the bag gives, and whether there is enough of
 * it.
 */
#include "client/technology/skins/SkinGoods.h"

#include "client/core/ConfigSets.h"
#include "client/ui/goods/GoodsManager.h"
#include "config/tables/Lists.h"
#include "config/tables/goods.h"
#include "protocol/messages/lobby/officer_bag.h"

namespace SkinGoods {

int32_t SkinOf(const Goods& goods)
{
    if (goods.vKey() != "skin" && goods.vKey() != "skin_fragment") return 0;
    // The second number is the skin: "12,345" gives 345, and a list with fewer than two numbers
    // gives 0.
    const auto numbers = config::ReadInts(goods.vVals(), ',');
    return numbers.size() < 2 ? 0 : numbers[1]; // behind its technology
}

const Goods* Find(const OfficerBagBean& item, int32_t skinId)
{
    const Goods* goods = Config<TGoods>().Get(item.itemId);
    return goods && SkinOf(*goods) == skinId ? goods : nullptr;
}

bool IsEnough(const Goods& goods, int32_t num)
{
    return !GoodsManager::IsFragment(goods.id) || static_cast<float>(num) >= goods.vVal;
}

}
