/*
 * Carries a purchase from the store to the pay server and back. DoPay records an order and asks
 * the store; a pending purchase is matched to that order, and its receipt is saved and sent
 * through Validate. DoFinishTransaction takes the verdict and confirms the purchase at the store,
 * and OnPurchaseConfirmed closes it. Orders are saved along the way, so RequestValidateTransaction
 * can take them up again at the step where they stopped. Results reach the caller through the
 * callback that Init sets.
 */
#include "client/shop/pay/AndroidPayChannel.h"

#include "client/shop/pay/PayManager.h"
#include "client/shop/pay/PayRecords.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/object/Class.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <cmath>

COMPONENT(AndroidPayChannel);

using nlohmann::ordered_json;

void AndroidPayChannel::OnCreate()
{
    // Loaded before the handlers are added: a purchase that the store hands over is looked up
    // among these orders and would otherwise find none.
    _orders.Load();
    IStore& store = IStore::Instance();
    store.onPurchasePending.Add(this, &AndroidPayChannel::OnPurchasePending);
    store.onPurchaseConfirmed.Add(this, &AndroidPayChannel::OnPurchaseConfirmed);
    store.onPurchaseAnswered.Add(this, &AndroidPayChannel::OnPurchaseAnswered);
    store.onPurchaseFailed.Add(this, &AndroidPayChannel::OnPurchaseFailed);
    store.onDisconnected.Add(this, &AndroidPayChannel::OnDisconnected);
}

void AndroidPayChannel::Init(const std::string&, const std::string&, Finished finished)
{
    // Set before Connect, so that whatever the connection leads to can be reported.
    _payManagerCallback = std::move(finished);
    Connect();
    RequestValidateTransaction();
}

void AndroidPayChannel::Dispose()
{
    // Only the callback goes. The orders stay, and results are dropped by the test in Report.
    _payManagerCallback = nullptr;
}

void AndroidPayChannel::Report(PayCode code, const std::string& message, const std::string& orderId)
{
    if (_payManagerCallback) _payManagerCallback({.code = code, .msg = message, .orderId = orderId});
}

// --- The store

void AndroidPayChannel::Connect()
{
    // One attempt at a time. Callers that come meanwhile leave their orders in _waiting or their
    // products in _wanted, and the one answer serves them all.
    if (_isConnected || _isConnecting) return;
    _isConnecting = true;
    Log::Info("Connecting to store.");
    IStore::Instance().Connect([self = Ref(this)](const std::string& error) {
        if (!self) return;
        self->_isConnecting = false;
        self->_isConnected = error.empty();
        if (!self->_isConnected) Log::Warning("The store can't be reached: {}", error);
        // The list is emptied before the loop, so an order that a callback adds meanwhile neither
        // disturbs it nor is taken twice. After a failed connection Purchase ends these orders
        // with an error.
        for (const PayOrder& order : std::exchange(self->_waiting, {}))
            self->Purchase(order);
        // A product request that came before the connection is served now. Without a connection it
        // still gets an answer, made of what is known.
        if (!self->_isAsked) return;
        if (self->_isConnected) return self->Fetch();
        self->ReportProducts();
    });
}

void AndroidPayChannel::OnDisconnected(const std::string& message)
{
    Log::Warning("Store disconnected details: {}", message);
    // Nothing reconnects here; the next payment or product request does.
    _isConnected = false;
}

void AndroidPayChannel::DoFetchProducts(const std::vector<std::string>& products)
{
    constexpr double Patience = 15;
    _wanted = products;
    _isAsked = true;
    // Answers after 15 seconds even if the store stays silent. _isAsked remains set then, so a
    // later connection still fetches.
    _patience = After(Patience, [this] { ReportProducts(); });
    if (_isConnected)
        Fetch();
    else
        Connect();
}

void AndroidPayChannel::Fetch()
{
    IStore::Instance().FetchProducts(
        _wanted, [self = Ref(this)](const std::vector<IStore::Product>& products, const std::string& error) {
            if (!self) return;
            if (error.empty()) {
                // Only a success replaces the known products and clears _isAsked. After a failure
                // the old list is reported and the next connection tries again.
                self->_known = products;
                self->_isAsked = false;
            } else
                Log::Warning("Products fetch failed: {}", error);
            self->ReportProducts();
        });
}

// What is known by now. What the store says later is reported then.
void AndroidPayChannel::ReportProducts()
{
    // Otherwise the timer would report the same request a second time.
    _patience.Stop();
    std::vector<ProductInfo> products;
    std::string text;
    for (const IStore::Product& each : _known) {
        // A price of 4.99 gives 4990000 micros. It is rounded, not cut, because the floating-point
        // product may fall just short of the whole number.
        products.push_back({.id = each.id,
                            .localPrice = ui::Format("{0:N2}", {each.price}),
                            .localCurrencyCode = each.currency,
                            .priceAmountMicros = std::llround(each.price * 1e6)});
        // Joins id:price:currency with '#', as in "a:0.99:EUR#b:4.99:EUR".
        text += fmt::format("{}{}:{}:{}", text.empty() ? "" : "#", each.id, products.back().localPrice, each.currency);
    }
    if (_payManagerCallback) _payManagerCallback({.code = PayCode::Products, .msg = text, .state = products});
    // A further chance for unfinished orders: the store may be connected by now, which the call in
    // Init may have come too early for.
    RequestValidateTransaction();
}

// --- A purchase

void AndroidPayChannel::DoPay(const std::string& productId, int32_t, const std::string& orderId, const Ordered& ordered)
{
    const PayOrder order{
        .orderId = orderId, .roleId = ordered.order.role_id, .productId = productId, .time = Clock::DeviceTime()};
    if (_isConnected) return Purchase(order);
    // Queued before Connect, so that the order is in the list whenever the answer comes.
    _waiting.push_back(order);
    Connect();
    // The store does not open long after the player has given up.
    constexpr double Patience = 30;
    // Fails the order only if it is still waiting. One that Purchase has taken has left the list,
    // and the store may need longer than 30 seconds for it.
    After(Patience, [this, productId, orderId] {
        if (std::erase_if(_waiting, [&](const PayOrder& each) { return each.orderId == orderId; }) > 0)
            Report(PayCode::Error_android_connectStoreFailure, productId, orderId);
    });
}

void AndroidPayChannel::Purchase(const PayOrder& order)
{
    // The store's events name the product, not the order, so two unfinished orders for one product
    // could not be told apart. The old one is pushed on and the new one ends here.
    if (_orders.FindOpen(order.productId)) {
        RequestValidateTransaction();
        return Report(PayCode::Error_storingPurchase, order.productId, order.orderId);
    }
    if (!_isConnected) return Report(PayCode::Error_android_connectStoreFailure, order.productId, order.orderId);
    // Added before the store is asked, since OnPurchasePending has to find the order by its
    // product.
    if (!_orders.Add(order)) return Report(PayCode::Error_transactionFailed, "no room", order.orderId);
    Log::Info("Purchase {}, order {}", order.productId, order.orderId);
    IStore::Instance().PurchaseProduct(order.productId);
}

// What the pay server wants to see. Empty when the store's receipt is none.
static std::string MakeVerifyData(const std::string& orderId, const IStore::Purchase& purchase)
{
    // With exceptions turned off, a malformed receipt becomes a discarded value, for which
    // is_object is false. Both texts are then empty, and so is the result.
    const auto receipt = ordered_json::parse(purchase.receipt, nullptr, false);
    const auto text = [&](const char* member) {
        const bool isThere = receipt.is_object() && receipt.contains(member) && receipt[member].is_string();
        return isThere ? receipt[member].get<std::string>() : std::string();
    };
    const std::string signature = text("signature"), original = text("json");
    if (signature.empty() || original.empty()) return {};
    // ordered_json keeps the members in the order written here. The replace handler substitutes
    // invalid UTF-8, where the default one would throw.
    return ordered_json{
        {"orderId", orderId}, {"signature", signature}, {"originalJson", original}, {"productId", purchase.productId},
        {"retCode", 0},       {"message", nullptr}}
        .dump(-1, ' ', false, ordered_json::error_handler_t::replace);
}

// Comes for a new purchase, and at each connection for those that were not confirmed.
void AndroidPayChannel::OnPurchasePending(const IStore::Purchase& purchase)
{
    // The purchase id comes first: a purchase that is shown again belongs to the order that
    // already carries its id. Only a new one is matched by product.
    PayOrder* order = _orders.FindPurchase(purchase.id);
    if (!order) order = _orders.FindUnpaid(purchase.productId);
    // Never confirmed: the store gives the money back.
    if (!order) return Log::Warning("There is no order for the purchase {} of {}", purchase.id, purchase.productId);
    // The pay server has accepted it earlier, so only the confirmation is repeated.
    if (order->isAccepted) return IStore::Instance().ConfirmPurchase(purchase.id);
    if (!order->IsPaid()) {
        const std::string verifyData = MakeVerifyData(order->orderId, purchase);
        if (verifyData.empty()) {
            // Keeps OnPurchaseAnswered from reporting this order a second time.
            order->hasFailed = true;
            return Report(PayCode::Error_transactionFailed, "no receipt", order->orderId);
        }
        order->purchaseId = purchase.id;
        order->verify_data = verifyData;
        // Saved before it is sent: if the game ends before the verdict, the receipt can be sent
        // again after the next start.
        _orders.Save();
    }
    Validate(*order);
}

// It may have shown an old purchase again, or none.
void AndroidPayChannel::OnPurchaseAnswered(const std::string& productId)
{
    const PayOrder* order = _orders.FindUnpaid(productId);
    if (order && !order->hasFailed) OnPurchaseFailed(productId, 0, "nothing was sold");
}

void AndroidPayChannel::OnPurchaseFailed(const std::string& productId, int32_t reason, const std::string& details)
{
    Log::Warning("Purchase failed - Product: '{}',PurchaseFailureReason: {},Purchase Failure Details: {}", productId,
                 reason, details);
    PayOrder* order = _orders.FindUnpaid(productId);
    // A copy, because Remove below ends the order while the report still needs its id.
    const std::string orderId = order ? order->orderId : "";
    if (reason != IStore::UserCancelled) {
        // It may have been paid for all the same: a new connection hands it over then.
        if (order) order->hasFailed = true;
        _orders.Save();
        // Dropping the flag lets Connect run again, as it returns at once while connected.
        _isConnected = false;
        Report(PayCode::Error_transactionFailed, "transactionFailed", orderId);
        return Connect();
    }
    if (order) _orders.Remove(orderId);
    Report(PayCode::Error_userCanceled, "userCanceled", orderId);
}

void AndroidPayChannel::Validate(const PayOrder& order)
{
    PayManager::Instance()->RequestValidateTransaction({.orderId = order.orderId,
                                                        .verify_data = order.verify_data,
                                                        .roleId = order.roleId,
                                                        .userData = order.productId});
}

void AndroidPayChannel::RequestValidateTransaction()
{
    // A copy, since a verdict or a confirmation may change or remove orders while the loop runs.
    const std::vector<PayOrder> all = _orders.All();
    for (const PayOrder& order : all) {
        if (order.isAccepted && !order.isConfirmed && _isConnected)
            IStore::Instance().ConfirmPurchase(order.purchaseId);
        if (order.IsOpen()) Validate(order);
    }
}

void AndroidPayChannel::DoFinishTransaction(const std::string& orderId, const std::string&, Verdict verdict)
{
    constexpr int32_t MostRefusals = 4;
    PayOrder* order = _orders.Find(orderId);
    if (!order) return;
    // What is not accepted is shown again with the next products, purchase or login.
    switch (verdict) {
    // Not counted as a refusal; the order and its receipt stay as they are.
    case Verdict::Unknown:
        return;
    case Verdict::Accepted:
        // Stored before the store is told. If the confirmation gets lost, this mark lets it be
        // repeated without the receipt, which is no longer needed.
        order->isAccepted = true;
        order->verify_data.clear();
        _orders.Save();
        return IStore::Instance().ConfirmPurchase(order->purchaseId);
    case Verdict::Refused:
        // Refusals one to three are counted and saved, and the order is tried again later; the
        // fourth removes it.
        order->refusals++;
        if (order->refusals < MostRefusals) return _orders.Save();
        Log::Error("The pay server refuses the receipt of order {}", orderId);
        _orders.Remove(orderId);
    }
}

void AndroidPayChannel::OnPurchaseConfirmed(const std::string& purchaseId)
{
    PayOrder* order = _orders.FindPurchase(purchaseId);
    // Confirmations are asked for until this mark is set, so more than one may arrive for a
    // purchase.
    if (!order || order->isConfirmed) return;
    order->isConfirmed = true;
    _orders.Save();
}
