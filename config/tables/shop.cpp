/*
 * Lists what a gift bag holds: the positive currency columns first, then the goods from two
 * parallel texts.
 */
#include "config/tables/shop.h"

#include "config/GoodType.h"

#include <algorithm>

namespace qv {

std::vector<config::GoodsCount> LobbyGiftbag::Goods() const
{
    std::vector<config::GoodsCount> goods;
    const config::GoodsCount pairs[] = {{GT_DIAMOND, diamond}, {GT_CRYSTAL, crystal}, {GT_GOLD, gold}};
    for (const auto& [id, count] : pairs)
        if (count > 0) goods.push_back({id, count});
    const std::vector<int32_t> ids = config::ReadInts(goodsIds(), '|');
    const std::vector<int32_t> counts = config::ReadInts(goodsCounts(), '|');
    // Pairs go by position up to the shorter list; repeated ids remain separate entries.
    for (size_t i = 0; i < std::min(ids.size(), counts.size()); ++i)
        if (ids[i] > 0) goods.push_back({ids[i], counts[i]});
    return goods;
}

}
