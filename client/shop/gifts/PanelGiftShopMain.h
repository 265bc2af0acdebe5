#pragma once

#include "client/shop/offers/ShopOffersPage.h"

namespace qv {
struct LobbyGiftbag;
}

// The lobby's gift bags, and the time that is left for those with an advert.
class PanelGiftShopMain : public ShopOffersPage {
public:
    Ref<ui::Text> GTimeText;

    bool IsHaveGift() const override { return !GetValidGiftBagProto2().empty(); }

protected:
    void UpdateView() override;
    // Those that the role can buy now.
    std::vector<Shared<GemItemBean>> GetValidGiftBagProto2() const;
    std::vector<Shared<GemItemBean>> GetOffers() const override;
    void AddRow(const Shared<GemItemBean>& offer) override;
    void ShowDetail(const GemItemBean& offer) override;
    // Whether a bag is for this page.
    virtual bool IsHere(const LobbyGiftbag& row) const;
};
