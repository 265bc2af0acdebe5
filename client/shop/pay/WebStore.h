#pragma once

#include "client/shop/pay/IStore.h"

#include <nlohmann/json_fwd.hpp>

// For devices without a store of their own: one that the servers offer under the switch "storeServer".
class WebStore : public IStore {
public:
    void Connect(Connected done) override;
    void FetchProducts(const std::vector<std::string>& ids, Fetched done) override;
    void PurchaseProduct(const std::string& productId) override;
    void ConfirmPurchase(const std::string& purchaseId) override;

private:
    // The answer is null when the store can't be reached.
    using Answered = std::function<void(const nlohmann::json& answer, const std::string& error)>;
    void Ask(const std::string& what, nlohmann::json request, Answered done);
};
