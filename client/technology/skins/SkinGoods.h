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
// None for goods that have nothing to do with the skin.
const Goods* Find(const OfficerBagBean& item, int32_t skinId);
// Of parts, a skin takes several.
bool IsEnough(const Goods& goods, int32_t num);

}
