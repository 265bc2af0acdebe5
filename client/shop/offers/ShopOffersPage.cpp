#include "client/shop/offers/ShopOffersPage.h"

#include "client/shop/Catalogue.h"
#include "client/ui/boxes/Confirm.h"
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
    offers = GetOffers();
    SetPage("Tips", !offers.empty());
    GItemList->ReturnItems();
    for (const auto& offer : offers)
        AddRow(offer);
    const auto same =
        std::ranges::find_if(offers, [&](const auto& each) { return chosen && each->itemId == chosen->itemId; });
    chosen = {};
    if (!offers.empty()) Choose(same == offers.end() ? 0 : same - offers.begin());
}

void ShopOffersPage::OnItemClick(ui::Event&)
{
    if (const int index = GItemList->GetSelectedIndex(); index >= 0) Choose(index);
}

void ShopOffersPage::Choose(size_t index)
{
    chosen = offers[index];
    GItemList->SetSelectedIndex(static_cast<int>(index));
    GNameText->SetText(chosen->name());
    ShowIcon(GIconLoader, chosen->icon());
    GPriceText->SetText(Catalogue::PriceText(*chosen));
    SkeinTools::SetGListData<PanelPartGoods>(GGoodsList, Catalogue::GetGoods(*chosen),
                                             [](auto& item, const ShowInfo& goods, int32_t) { item.SetData(goods); });
    ShowDetail(*chosen);
}

void ShopOffersPage::OnBuyClick(ui::Event&)
{
    if (!chosen) return;
    const auto isChosen = [id = chosen->itemId](const auto& each) { return each->itemId == id; };
    if (std::ranges::any_of(GetOffers(), isChosen)) return Buy(chosen);
    // It has ended since the list was drawn.
    Tell("PayCode_Error_invalidProducts");
    TryUpdateView();
}
