#pragma once

#include "client/shop/pay/PayFinishedEventArgs.h"

#include <functional>
#include <vector>

namespace qv {
struct PayOrderReq;
struct PayOrderRes;
}

// A way to pay. It is a component that the build names by its class.
class IPayChannel {
public:
    virtual ~IPayChannel() = default;

    // Every result goes to `finished`. Platform code reaches the channel through PayManager's method of that name.
    using Finished = std::function<void(PayFinishedEventArgs)>;
    virtual void Init(const std::string& callbackObjectName, const std::string& callbackMethodName,
                      Finished finished) = 0;
    virtual void Dispose() = 0;

    // What the pay server has answered to an order, and the order itself.
    struct Ordered {
        const PayOrderReq& order;
        const PayOrderRes& reply;
    };
    virtual void DoPay(const std::string& productId, int32_t productNum, const std::string& orderId,
                       const Ordered& ordered) = 0;
    // Ends in Products, also when the store is away.
    virtual void DoFetchProducts(const std::vector<std::string>& products) = 0;
    virtual void OnPayChannelCallback(int32_t ret_code, const std::string& ret_msg) = 0;
    // Shows the pay server all receipts that it has not accepted yet.
    virtual void RequestValidateTransaction() = 0;

    // What the pay server said about a receipt.
    enum class Verdict { Accepted, Refused, Unknown };
    virtual void DoFinishTransaction(const std::string& orderId, const std::string& userData, Verdict verdict) = 0;
};
