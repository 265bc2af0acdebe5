#pragma once

#include "client/shop/pay/Catalogue.h"
#include "client/ui/panels/SkeinPanel.h"

enum class Asking;

// Base of the shop's pages for money. A page learns what is on sale each time its tab is chosen, and is drawn again at
// each change of that.
class ShopPage : public SkeinPanel {
public:
    // Without anything on offer the shop hides the tab.
    virtual bool IsHaveGift() const { return true; }

protected:
    void OnEnable() override;
    // After what a page prepares.
    void Start() override;
    void SendProtocol() override;
    // Also after each purchase, then quietly: the player reads what he has received. Calls UpdateAfterProtocol, now or
    // once it knows more.
    virtual void OnProducts(Asking) { UpdateAfterProtocol(); }

    void Buy(const Shared<GemItemBean>& item);

    // For pages that sell the extra queue, in place of UpdateAfterProtocol.
    void AskForQueue(Asking how);
    bool _hasExtraQueue = false;
    int64_t _queueEnd = 0; // server time, in milliseconds

    // By the order of the price table. The extra queue is the last once the role has it.
    std::vector<Shared<GemItemBean>> GetSorted(Catalogue::ProductType type) const;
};
