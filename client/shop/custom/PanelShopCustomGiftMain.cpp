/*
 * Lists the gift bags whose goods the player chooses. UpdateView takes the lobby gifts from the
 * catalogue, keeps those that IsCustomBag accepts, sorts them by pri and gives each a card. The
 * card adds the sign for popular bags to the view it inherits.
 */
#include "client/shop/custom/PanelShopCustomGiftMain.h"

#include "client/shop/custom/PanelShopCustomGiftItem.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/Offers.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/Lists.h"
#include "config/tables/shop.h"
#include "engine/device/Device.h"

#include <algorithm>

PANEL(PanelShopCustomGiftMain, nodes(GItemList), clicks(), controllers(Tips));
PANEL(PanelShopCustomGiftItem,
      nodes(GTitleText, GDescText, GPercentText, GEndTimeText, GBuyCountLimitText, GGoodsList, GBuyBtn, GBgLoader),
      clicks(OnBuyItemClick), controllers(ShowLeftTime, ShowBuyCount, HasPercent, sign));

static bool IsForThisCountry(const LobbyGiftbag& row)
{
    const auto countries = config::Split(row.areaCode(), '#');
    // A code of "-1" lets every country in; otherwise "DE#FR" accepts FR and refuses US.
    return row.areaCode() == "-1" || std::ranges::find(countries, Device::Country()) != countries.end();
}

static bool IsCustomBag(const GemItemBean& bag)
{
    enum { NeverOffered = -1, InTheShop = 1, ChooseTheGoods = 42 };
    const LobbyGiftbag* row = Catalogue::GetGiftBag(bag);
    // The null test has to stay first, since the others read the row.
    return row && row->showType == InTheShop && row->type == ChooseTheGoods && row->status != NeverOffered &&
           GameUtils::IsGiftBagBetweenLimiteTime(*row) && IsForThisCountry(*row);
}

void PanelShopCustomGiftMain::UpdateView()
{
    auto bags = Catalogue::GetGemItemsByType(Catalogue::Lobby_gift);
    std::erase_if(bags, [](const auto& bag) { return !IsCustomBag(*bag); });
    // Sorting must follow the erasing: IsCustomBag has turned away bags without a row, so the
    // lookup can be dereferenced here.
    std::ranges::stable_sort(bags, {}, [](const auto& bag) { return Catalogue::GetGiftBag(*bag)->pri; });
    SetPage("Tips", !bags.empty());
    SkeinTools::SetGListData<PanelShopCustomGiftItem>(GItemList, bags,
                                                      [](auto& row, const auto& bag, int32_t) { row.SetData(bag); });
}

void PanelShopCustomGiftItem::UpdateView()
{
    PanelActivityCustomGiftItem::UpdateView();
    SetPage("sign", _bean->isHot);
}
