#pragma once

#include "client/shop/pay/IStore.h"

// For devices without a store of their own: one that the servers offer under the switch "storeServer".
class WebStore : public IStore {
public:
    void Connect(Connected done) override;
    void FetchProducts(const std::vector<std::string>& ids, Fetched done) override;
    void PurchaseProduct(const std::string& productId) override;
    bool AsksBuyer() const override { return false; }
    void ConfirmPurchase(const std::string& purchaseId) override;
};
