#pragma once

#include "engine/object/Signal.h"

#include <functional>
#include <string>
#include <vector>

// The store of the platform, as far as the client needs it. What it reports arrives with the messages of a frame.
class IStore {
public:
    virtual ~IStore() = default;
    // That of this device.
    static IStore& Instance();
    // A test brings its own; none gives back the device's.
    static void Set(IStore* store);

    struct Product {
        std::string id;
        double price = 0; // in the player's currency
        std::string currency;
    };
    struct Purchase {
        std::string id; // the store's own number
        std::string productId;
        std::string receipt; // {"json":"...","signature":"..."}
    };
    // Why a purchase failed; there are more.
    static constexpr int32_t UserCancelled = 4;

    // The calls that take a function answer once, with an error that is empty after success. By the answer to Connect
    // all purchases that were not confirmed have been handed over.
    using Connected = std::function<void(const std::string& error)>;
    virtual void Connect(Connected done) = 0;
    using Fetched = std::function<void(const std::vector<Product>& products, const std::string& error)>;
    virtual void FetchProducts(const std::vector<std::string>& ids, Fetched done) = 0;
    virtual void PurchaseProduct(const std::string& productId) = 0;
    // Does it show the price, and ask before it takes the money?
    virtual bool AsksBuyer() const { return true; }
    // The goods are there. What is never confirmed is handed over again at each connection, until the store gives the
    // money back.
    virtual void ConfirmPurchase(const std::string& purchaseId) = 0;

    // Paid for, now or earlier.
    engine::Signal<const Purchase&> onPurchasePending;
    engine::Signal<const std::string&> onPurchaseConfirmed;
    // Of a product: what the store hasn't handed over by now it hasn't sold.
    engine::Signal<const std::string&> onPurchaseAnswered;
    engine::Signal<const std::string&, int32_t, const std::string&> onPurchaseFailed; // product, reason, details
    engine::Signal<const std::string&> onDisconnected;
};
