/*
 * Runs the list and the detail beside it for pages that supply the offers. UpdateView rebuilds the
 * rows and ends in Choose, which a click on a row also calls, so the detail is drawn in one place.
 */
#include "client/shop/offers/ShopOffersPage.h"

#include "client/shop/pay/GemShop.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"

#include <algorithm>

void ShopOffersPage::Start()
{
    GItemList->onItemClick.Add(this, &ShopOffersPage::OnItemClick);
    ShopPage::Start();
}

void ShopOffersPage::UpdateView()
{
    _offers = GetOffers();
    SetPage("Tips", !_offers.empty());
    GItemList->ReturnItems();
    for (const auto& offer : _offers)
        AddRow(offer);
    // Compares ids, not pointers, as the new list may hold other beans for the same offers. It
    // needs the old _chosen, so it must run before that is cleared.
    const auto same =
        std::ranges::find_if(_offers, [&](const auto& each) { return _chosen && each->itemId == _chosen->itemId; });
    _chosen = {};
    // If the old choice is now at index 2, that is chosen again; if it has gone, the first offer
    // is. An empty list leaves _chosen null.
    if (!_offers.empty()) Choose(same == _offers.end() ? 0 : same - _offers.begin());
}

void ShopOffersPage::OnItemClick(ui::Event&)
{
    if (const int index = GItemList->GetSelectedIndex(); index >= 0) Choose(index);
}

void ShopOffersPage::Choose(size_t index)
{
    _chosen = _offers[index];
    GItemList->SetSelectedIndex(static_cast<int>(index));
    GNameText->SetText(_chosen->name());
    ShowIcon(GIconLoader, _chosen->icon());
    GPriceText->SetText(Catalogue::PriceText(*_chosen));
    SkeinTools::SetGListData<PanelPartGoods>(GGoodsList, Catalogue::GetGoods(*_chosen),
                                             [](auto& item, const ShowInfo& goods, int32_t) { item.SetData(goods); });
    ShowDetail(*_chosen);
}

void ShopOffersPage::OnBuyClick(ui::Event&)
{
    GemShop::Buy(_chosen, this);
}
