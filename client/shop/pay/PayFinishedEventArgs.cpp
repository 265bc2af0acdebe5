/*
 * Turns a PayCode into the name of its enumerator by searching a fixed table.
 */
#include "client/shop/pay/PayFinishedEventArgs.h"

#include <utility>

std::string ToText(PayCode code)
{
    // PayManager builds the key of the player's message from these names, such as
    // PayCode_Error_userCanceled, so a changed spelling changes the key too. A new enumerator
    // needs a row here.
    static constexpr std::pair<PayCode, const char*> names[] = {
        {PayCode::Error_requestOrder_www, "Error_requestOrder_www"},
        {PayCode::Error_requestOrder_other, "Error_requestOrder_other"},
        {PayCode::Error_requestOrder_serverClosed, "Error_requestOrder_serverClosed"},
        {PayCode::Error_requestOrder_tooOften, "Error_requestOrder_tooOften"},
        {PayCode::Error_requestOrder_param, "Error_requestOrder_param"},
        {PayCode::Success, "Success"},
        {PayCode::Products, "Products"},
        {PayCode::Error_validateFailure, "Error_validateFailure"},
        {PayCode::Error_validateFailure_www, "Error_validateFailure_www"},
        {PayCode::Error_purchasedDisable, "Error_purchasedDisable"},
        {PayCode::Error_invalidProducts, "Error_invalidProducts"},
        {PayCode::Error_requestProductsFailed, "Error_requestProductsFailed"},
        {PayCode::Error_userCanceled, "Error_userCanceled"},
        {PayCode::Error_transactionFailed, "Error_transactionFailed"},
        {PayCode::Error_storingPurchase, "Error_storingPurchase"},
        {PayCode::Error_android_connectStoreFailure, "Error_android_connectStoreFailure"},
        {PayCode::Error_android, "Error_android"},
        {PayCode::Success_storingPurchase, "Success_storingPurchase"},
    };
    for (const auto& [each, name] : names)
        if (each == code) return name;
    // A code without a row still gives a usable text: a value of 42 becomes "42".
    return std::to_string(static_cast<int32_t>(code));
}
