#pragma once

#include "client/shop/pay/Catalogue.h"
#include "client/ui/panels/SkeinPanel.h"

// Base of the shop's pages for money. Most learn what is on sale each time their tab is chosen; each is drawn again
// when that changes.
class ShopPage : public SkeinPanel {
public:
    // Without anything on offer the shop hides the tab.
    virtual bool IsHaveGift() const { return true; }

protected:
    void OnEnable() override;
    // After what a page prepares.
    void Start() override;
    void SendProtocol() override;

    // Such a page asks for the following.
    virtual bool SellsQueue() const { return false; }
    bool _hasExtraQueue = false;
    int64_t _queueEnd = 0; // server time, in milliseconds

    // By the order of the price table. The extra queue is the last once the role has it.
    std::vector<Shared<GemItemBean>> GetSorted(Catalogue::ProductType type) const;

private:
    void OnProducts();
    void OnGetDailyBoonUIRep(const GetDailyBoonUIRep::Data& reply);
};
