#pragma once

#include "client/shop/PayManager.h"
#include "client/ui/goods/ShowInfo.h"

namespace qv {
struct LobbyGiftbag;
}

// What windows do with the items of the gem shop, whatever they sell.
namespace GemShop {

// Of a gift bag; none for other items.
const LobbyGiftbag* GetGiftBag(const GemItemBean& item);
// Whether the lobby offers such a bag to the role now, sold out or not.
bool IsOffered(const LobbyGiftbag& row);
// All items with such a bag, in the order in which they are shown.
std::vector<Shared<GemItemBean>> GetGiftBags();
// Everything that the item brings: gems and gold, or what is in its gift bag, with the goods that the player has chosen
// for it.
std::vector<ShowInfo> GetGoods(const GemItemBean& item);
// "goods|count;goods|count", as month cards have it.
std::vector<ShowInfo> ReadGoods(const std::string& text);
// "EUR 4.99", or that it is free.
std::string PriceText(const GemItemBean& item);
// The two that are sold as a deal, and shown among the events.
bool IsMonthCard(const GemItemBean& item);
// False once the role has bought as many as it may.
bool CanBuyMore(const GemItemBean& item);

// Buys the item, or claims it when it is free, and shows the player what it has brought. `bought` comes after a
// success, while its owner lives; by then the item's buyCount has grown. Failures are told already.
void Buy(const Shared<GemItemBean>& item, Ref<Component> owner, std::function<void()> bought = {});
// The same for what the lobby wants to be asked about first: month cards, passes and funds.
void CheckAndBuy(const Shared<GemItemBean>& item, Ref<Component> owner, std::function<void()> bought = {});

}
