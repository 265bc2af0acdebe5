#pragma once

#include "client/shop/offers/ShopOffersPage.h"

// Gift bags for money that are on offer for a while.
class PanelSpecialOffersMain : public ShopOffersPage {
public:
    static std::vector<Shared<GemItemBean>> GetValidGiftBagProto();

protected:
    std::vector<Shared<GemItemBean>> GetOffers() const override { return GetValidGiftBagProto(); }
    void AddRow(const Shared<GemItemBean>& offer) override;
    void ShowDetail(const GemItemBean& offer) override;
};
