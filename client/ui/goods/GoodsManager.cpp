/*
 * Finds rows of the goods table by id or key and tells what kind of item they are. Most lookups go
 * through GetGoods, so an unknown id is logged there and they answer with false or null.
 */
#include "client/ui/goods/GoodsManager.h"

#include "client/core/ConfigSets.h"
#include "config/GoodType.h"
#include "config/tables/goods.h"
#include "config/tables/officer.h"
#include "engine/Log.h"
#include "engine/maths/Vector.h"

const Goods* GoodsManager::GetGoods(int32_t id)
{
    const Goods* goods = Config<TGoods>().Get(id);
    if (!goods) Log::Error("Goods里找不到 : id = {}的数据", id);
    return goods;
}

bool GoodsManager::IsFragment(int32_t id)
{
    const Goods* goods = GetGoods(id);
    // The key tells the kind of item. For a fragment, GoodsOperateBase reads vVal as the most that
    // can be used.
    return goods && goods->vKey() == "skin_fragment";
}

bool GoodsManager::IsSkinItem(int32_t id)
{
    const Goods* goods = GetGoods(id);
    return goods && (goods->vKey() == "skin" || goods->vKey() == "skin_fragment");
}

const OfficerInfoNew* GoodsManager::OfficerOf(int32_t id)
{
    const Goods* goods = GetGoods(id);
    if (!goods || goods->goodsType != GT_OFFICER) return nullptr;
    // For goods of this type vVal holds the officer's id.
    return Config<TOfficerInfoNew>().Get(ToInt(goods->vVal));
}

const Goods* GoodsManager::GetFrameIcon(std::string_view name)
{
    // Goes through the whole table and returns the first row with that key. A miss is not logged.
    for (const Goods& goods : Config<TGoods>()._data)
        if (goods.vKey() == name) return &goods;
    return nullptr;
}
