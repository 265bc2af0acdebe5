#pragma once

#include "client/shop/offers/ShopOffersPage.h"

// Deals for money: gems and gold for less, so many a day, and the extra queue.
class PanelCrazyGoodMain : public ShopOffersPage {
public:
    Ref<ui::Text> GLeftDayText, GBoughtText;

    // An order that finds no place in a battle leads here, whatever is on offer.
    bool IsHaveGift() const override { return true; }

protected:
    bool SellsQueue() const override { return true; }
    std::vector<Shared<GemItemBean>> GetOffers() const override;
    void AddRow(const Shared<GemItemBean>& offer) override;
    void ShowDetail(const GemItemBean& offer) override;
};
