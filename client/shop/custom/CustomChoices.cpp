/*
 * Reads the choices of a gift bag from its config row and checks the player's saved goods against
 * them. SavedIn relies on the positions that Of gives.
 */
#include "client/shop/custom/CustomChoices.h"

#include "client/shop/pay/Catalogue.h"
#include "config/tables/shop.h"

namespace CustomChoices {

std::vector<config::GoodsCount> Of(const GemItemBean& bag)
{
    const LobbyGiftbag* row = Catalogue::GetGiftBag(bag);
    std::vector<config::GoodsCount> choices;
    for (const std::string& part : config::Split(row ? row->customGoods() : "", ';')) {
        const auto goods = config::ReadGoods(part, ';', '|');
        // A part without goods still takes an index: if the second of three is empty, the third
        // stays at position 2.
        choices.push_back(goods.empty() ? config::GoodsCount() : goods.front());
    }
    return choices;
}

std::vector<CustomGoodsBean> SavedIn(const GemItemBean& bag)
{
    const auto choices = Of(bag);
    std::vector<CustomGoodsBean> saved;
    for (const auto& chosen : bag.customGoodsList) {
        const bool isThere = chosen->pos >= 0 && chosen->pos < static_cast<int32_t>(choices.size());
        if (isThere && choices[chosen->pos] == config::GoodsCount{chosen->goodsId, chosen->goodsNum})
            saved.push_back(*chosen);
    }
    return saved;
}

}
