#include "client/technology/skins/SkinGoods.h"

#include "client/core/ResourceLoader.h"
#include "client/ui/GoodsManager.h"
#include "config/GoodType.h"
#include "config/tables/Lists.h"
#include "config/tables/goods.h"
#include "protocol/messages/lobby/officer_bag.h"

namespace SkinGoods {

const Goods* Find(const OfficerBagBean& item, int32_t skinId)
{
    constexpr int32_t OldDiamonds = 11;
    if (item.itemId == OldDiamonds || item.itemId == GT_DIAMOND) return nullptr;
    const Goods* goods = ResourceLoader::GetConfig<TGoods>().Get(item.itemId);
    const auto numbers = goods ? config::ReadInts(goods->vVals(), ',') : std::vector<int32_t>();
    return !numbers.empty() && numbers.back() == skinId ? goods : nullptr;
}

bool IsEnough(const Goods& goods, int32_t num)
{
    return !GoodsManager::IsFragment(goods.id) || static_cast<float>(num) >= goods.vVal;
}

}
