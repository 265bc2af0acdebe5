#pragma once

#include "client/shop/pay/IPayChannel.h"
#include "client/shop/pay/IStore.h"
#include "client/shop/pay/PayOrders.h"
#include "engine/object/Component.h"

// Sells through the platform's store. An order is kept from before the store is asked; the store's receipt is kept
// until the pay server has accepted it; and only then the store hears that the goods are there.
class AndroidPayChannel : public Component, public IPayChannel {
public:
    void Init(const std::string& callbackObjectName, const std::string& callbackMethodName, Finished finished) override;
    void Dispose() override;
    void DoPay(const std::string& productId, int32_t productNum, const std::string& orderId,
               const Ordered& ordered) override;
    void DoFetchProducts(const std::vector<std::string>& products) override;
    // The store reports to the channel itself.
    void OnPayChannelCallback(int32_t, const std::string&) override {}
    void RequestValidateTransaction() override;
    void DoFinishTransaction(const std::string& orderId, const std::string& userData, Verdict verdict) override;

protected:
    void OnCreate() override;

private:
    void Connect();
    void Fetch();
    void ReportProducts();

    void Purchase(const PayOrder& order);
    void OnPurchasePending(const IStore::Purchase& purchase);
    void OnPurchaseConfirmed(const std::string& purchaseId);
    void OnPurchaseAnswered(const std::string& productId);
    void OnPurchaseFailed(const std::string& productId, int32_t reason, const std::string& details);
    void OnDisconnected(const std::string& message);

    void Validate(const PayOrder& order);
    void Report(PayCode code, const std::string& message, const std::string& orderId);

    Finished _payManagerCallback;
    PayOrders _orders;

    bool _isConnected = false, _isConnecting = false;
    std::vector<PayOrder> _waiting;   // for the connection
    std::vector<std::string> _wanted; // products
    std::vector<IStore::Product> _known;
    bool _isAsked = false; // for products that the store has not told yet
    Timer _patience;
};
