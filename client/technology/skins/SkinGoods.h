#pragma once

#include "client/names.h"

#include <cstdint>

namespace qv {
struct Goods;
struct OfficerBagBean;
}

// What is in the player's bag and gives a skin: a package, or parts of one.
namespace SkinGoods {

// 0 for other goods.
int32_t SkinOf(const Goods& goods);
// The player has their skin for ever: he can't use them.
bool IsOwned(const Goods& goods);
// None for goods that have nothing to do with the skin.
const Goods* Find(const OfficerBagBean& item, int32_t skinId);
// Of parts, a skin takes several.
bool IsEnough(const Goods& goods, int32_t num);

}
