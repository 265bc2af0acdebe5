#pragma once

#include "client/names.h"
#include "protocol/messages/lobby/pay.h"

#include <any>
#include <cstdint>
#include <string>

// How a step of a purchase ended. The first five are the pay server's answers to an order.
enum class PayCode : int32_t {
    Error_requestOrder_www = -5, // it can't be reached
    Error_requestOrder_other = -4,
    Error_requestOrder_serverClosed = -3,
    Error_requestOrder_tooOften = -2,
    Error_requestOrder_param = -1,
    Success = 0,
    Products = 1,                  // what is sold, and for how much, is known
    Error_validateFailure = 2,     // the pay server does not accept the store's receipt
    Error_validateFailure_www = 3, // it can't be reached: it gets the receipt later
    Error_purchasedDisable = 10,
    Error_invalidProducts = 11,       // the store does not sell this
    Error_requestProductsFailed = 12, // the lobby does not say what is sold
    Error_userCanceled = 13,
    Error_transactionFailed = 14,
    Error_storingPurchase = 15, // the same was paid for before, and is still on its way
    Error_android_connectStoreFailure = 16,
    Error_android = 17,
    Success_storingPurchase = 18, // a purchase of an earlier run has arrived
};
// "Error_userCanceled"; its number when it has no name.
std::string ToText(PayCode code);

// A product of the store.
struct ProductInfo {
    std::string id; // GemItemBean.waresId
    std::string localPrice;
    std::string localCurrencyCode;
    int64_t priceAmountMicros = 0; // in millionths; 0 when the store does not say
};

struct PayFinishedEventArgs {
    PayCode code = PayCode::Success;
    std::string msg{};
    std::any state{};           // with Products: std::vector<ProductInfo>
    Shared<GemItemBean> item{}; // what was bought, or was to be
    std::string orderId{};      // the pay server's number for it
};
