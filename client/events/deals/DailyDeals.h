#pragma once

#include "client/names.h"
#include "client/ui/goods/ShowInfo.h"

#include <vector>

namespace qv {
struct ComboGiftbag;
struct GemItemBean;
struct LobbyGiftbag;
}

// Single gift bags of the day, and the bundle of them all: rows of the combined gift bags.
namespace DailyDeals {

std::vector<const ComboGiftbag*> GetSingles();
const ComboGiftbag* GetBundle(); // or none
bool IsBundle(const ComboGiftbag& combo);
// The first bag in it, or none.
const LobbyGiftbag* GetBag(const ComboGiftbag& combo);
// Everything that its bags bring, added up.
std::vector<ShowInfo> GetRewards(const ComboGiftbag& combo);
// None while the store doesn't sell it.
Shared<GemItemBean> GetItem(const ComboGiftbag& combo);

}
