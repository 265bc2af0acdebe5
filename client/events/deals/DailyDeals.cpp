/*
 * Reads the table of combined gift bags and links each row to its bags, their goods and its item
 * in the store. The pointers it returns lead into the config tables, so callers don't own them.
 */
#include "client/events/deals/DailyDeals.h"

#include "client/core/ConfigSets.h"
#include "client/shop/pay/Catalogue.h"
#include "config/tables/shop.h"

#include <algorithm>

static const auto& Rows()
{
    return Config<TComboGiftbag>()._data;
}

bool DailyDeals::IsBundle(const ComboGiftbag& combo)
{
    return combo.type == 1;
}

std::vector<const ComboGiftbag*> DailyDeals::GetSingles()
{
    std::vector<const ComboGiftbag*> singles;
    for (const ComboGiftbag& combo : Rows())
        if (!IsBundle(combo)) singles.push_back(&combo);
    return singles;
}

const ComboGiftbag* DailyDeals::GetBundle()
{
    const auto bundle = std::ranges::find_if(Rows(), IsBundle);
    return bundle == Rows().end() ? nullptr : &*bundle;
}

static std::vector<const LobbyGiftbag*> GetBags(const ComboGiftbag& combo)
{
    std::vector<const LobbyGiftbag*> bags;
    // Ids without a table row are skipped, so GetBag returns the first bag that exists, not
    // necessarily the first id listed.
    for (const int32_t id : config::ReadInts(combo.giftbagIds(), '|'))
        if (const LobbyGiftbag* bag = Config<TLobbyGiftbag>().Get(id)) bags.push_back(bag);
    return bags;
}

const LobbyGiftbag* DailyDeals::GetBag(const ComboGiftbag& combo)
{
    const auto bags = GetBags(combo);
    return bags.empty() ? nullptr : bags.front();
}

std::vector<ShowInfo> DailyDeals::GetRewards(const ComboGiftbag& combo)
{
    std::vector<ShowInfo> rewards;
    for (const LobbyGiftbag* bag : GetBags(combo))
        for (const auto& [id, count] : bag->Goods()) {
            // Goods found in several bags become one entry: 5 in one bag and 3 in another show as
            // 8. Entries keep the order in which the goods first appear.
            const auto same = std::ranges::find(rewards, id, &ShowInfo::id);
            if (same == rewards.end())
                rewards.push_back({.id = id, .num = count});
            else
                same->num += count;
        }
    return rewards;
}

Shared<GemItemBean> DailyDeals::GetItem(const ComboGiftbag& combo)
{
    const auto items = Catalogue::GetGemItemsByType(Catalogue::DailyDeal);
    // The store knows a deal by the id of its row.
    const auto item = std::ranges::find(items, combo.id, [](const auto& each) { return each->productId; });
    return item == items.end() ? nullptr : *item;
}
