#pragma once

#include "client/names.h"
#include "protocol/codec/Shared.h"

#include <cstdint>
#include <vector>

namespace qv {
struct Goods;
struct OfficerBagBean;
}

// What is in the player's bag and gives a skin: a package, or parts of one.
namespace SkinGoods {

using Bag = std::vector<Shared<OfficerBagBean>>;

// 0 for other goods.
int32_t SkinOf(const Goods& goods);
// With what is in the bag.
bool CanUnlock(const Bag& bag, int32_t skinId);
// The player has their skin for ever, or already in his bag: he can't use any more of them.
bool IsOwned(const Goods& goods, const Bag& bag);
// None for goods that have nothing to do with the skin.
const Goods* Find(const OfficerBagBean& item, int32_t skinId);
// Of parts, a skin takes several.
bool IsEnough(const Goods& goods, int32_t num);

}
