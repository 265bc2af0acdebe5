#pragma once

#include "client/shop/offers/ShopPage.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/Text.h"

// Base of pages with offers in a list, and one of them beside it with all that it brings. The chosen one stays chosen
// while the list changes around it.
//
//     PANEL(PanelGiftShopMain, nodes(GItemList, GNameText, GDescText, GPriceText, GIconLoader, GGoodsList),
//           clicks(OnBuyClick), controllers(Tips));
class ShopOffersPage : public ShopPage {
public:
    Ref<ui::List> GItemList, GGoodsList;
    Ref<ui::Text> GNameText, GPriceText;
    Ref<ui::RichText> GDescText;
    Ref<ui::Loader> GIconLoader;
    void OnBuyClick(ui::Event& event);

    bool IsHaveGift() const override { return !GetOffers().empty(); }

protected:
    void Start() override;
    void UpdateView() override;

    virtual std::vector<Shared<GemItemBean>> GetOffers() const = 0;
    // A row of GItemList, which is a button that the list selects.
    virtual void AddRow(const Shared<GemItemBean>& offer) = 0;
    // What a page shows beside name, picture, contents and price.
    virtual void ShowDetail(const GemItemBean& offer) = 0;

private:
    void OnItemClick(ui::Event& event);
    void Choose(size_t index);

    std::vector<Shared<GemItemBean>> _offers;
    Shared<GemItemBean> _chosen;
};
