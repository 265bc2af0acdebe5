#pragma once

#include "client/shop/pay/PayManager.h"

// A purchase as windows offer it.
namespace GemShop {

// Buys the item, or claims it when it is free, and shows the player what it has brought. `bought` comes after a
// success, while its owner lives; by then the item's buyCount has grown. Failures are told already.
void Buy(const Shared<GemItemBean>& item, Ref<Component> owner, std::function<void()> bought = {});
// The same for what the lobby wants to be asked about first: month cards, passes and funds.
void CheckAndBuy(const Shared<GemItemBean>& item, Ref<Component> owner, std::function<void()> bought = {});

}
