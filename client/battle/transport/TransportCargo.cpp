/*
 * Keeps the books for a new transport line: what the city has and what has been loaded of it.
 * Begin sets the stock, Load and Unload change the load, and Free is the difference of both. Load
 * checks the stock but not the weight, so a caller who cares for the limit has to ask Fits
 * beforehand.
 */
#include "client/battle/transport/TransportCargo.h"

#include "client/ui/goods/GoodsManager.h"
#include "config/tables/goods.h"
#include "toolkit/design/Format.h"

#include <algorithm>

static auto Find(const auto& list, int32_t goodsId)
{
    return std::ranges::find(list, goodsId, [](const auto& each) { return each->goodsId; });
}

void TransportCargo::Begin(const Goods& available)
{
    _goods = available;
    _loaded.clear();
}

int32_t TransportCargo::Free(int32_t goodsId) const
{
    const auto there = Find(_goods, goodsId);
    const auto taken = Find(_loaded, goodsId);
    // Goods missing from either list count as 0 there.
    return (there == _goods.end() ? 0 : (*there)->num) - (taken == _loaded.end() ? 0 : (*taken)->num);
}

void TransportCargo::Load(int32_t goodsId, int32_t count)
{
    // With 100 in stock and 70 loaded, a wish for 50 adds 30.
    const int32_t more = std::min(count, Free(goodsId));
    if (more < 1) return;
    if (const auto there = Find(_loaded, goodsId); there != _loaded.end())
        (*there)->num += more;
    else
        _loaded.push_back(Share(TransportAddItem{goodsId, more}));
}

void TransportCargo::Unload(int32_t goodsId)
{
    std::erase_if(_loaded, [goodsId](const auto& each) { return each->goodsId == goodsId; });
}

int64_t TransportCargo::WeightOf(int32_t goodsId, int32_t count)
{
    // The global name is needed, since Goods means the stock list inside this class.
    const ::Goods* row = GoodsManager::GetGoods(goodsId);
    // Rounds to the nearest hundredth instead of cutting off: 10 pieces at a float's 0.7 come out
    // just below 7 and would make 699 rather than 700.
    return row ? static_cast<int64_t>(static_cast<double>(row->loadFactor) * count * Parts + 0.5) : 0;
}

int64_t TransportCargo::Weight() const
{
    int64_t weight = 0;
    for (const auto& each : _loaded)
        weight += WeightOf(each->goodsId, each->num);
    return weight;
}

std::string TransportCargo::TextOf(int64_t weight)
{
    return ui::Format("{0:0.##}", {static_cast<double>(weight) / Parts});
}
