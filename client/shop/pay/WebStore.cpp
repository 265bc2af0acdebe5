#include "client/shop/pay/WebStore.h"

#include "client/core/GameSwitches.h"
#include "engine/assets/Download.h"
#include "engine/device/Device.h"

#include <nlohmann/json.hpp>

using nlohmann::json;

static IStore* taken = nullptr;

IStore& IStore::Instance()
{
    static WebStore store;
    return taken ? *taken : store;
}

void IStore::Set(IStore* store)
{
    taken = store;
}

void WebStore::Ask(const std::string& what, json request, Answered done)
{
    std::string server;
    if (!GameUtils::TryGetValueInGameJson("storeServer", server) || server.empty())
        return done(nullptr, "this device has no store");
    request["device"] = engine::Device::Id();
    engine::Download::PostJson(server + "/" + what, request.dump(), {}, [done](engine::Download& reply) {
        json answer = json::parse(reply.Body(), nullptr, false);
        if (answer.is_discarded()) answer = nullptr;
        done(answer, reply.Error().empty() && answer.is_null() ? "no answer" : reply.Error());
    });
}

static IStore::Purchase ReadPurchase(const json& purchase)
{
    return {purchase.value("id", ""), purchase.value("product", ""), purchase.value("receipt", "")};
}

void WebStore::Connect(Connected done)
{
    Ask("pending", {}, [this, done](const json& answer, const std::string& error) {
        for (const json& purchase : answer)
            onPurchasePending.Raise(ReadPurchase(purchase));
        done(error);
    });
}

void WebStore::FetchProducts(const std::vector<std::string>& ids, Fetched done)
{
    Ask("products", {{"products", ids}}, [done](const json& answer, const std::string& error) {
        std::vector<Product> products;
        for (const json& each : answer)
            products.push_back({each.value("id", ""), each.value("price", 0.0), each.value("currency", "")});
        done(products, error);
    });
}

void WebStore::PurchaseProduct(const std::string& productId)
{
    Ask("purchase", {{"product", productId}}, [this, productId](const json& answer, const std::string& error) {
        if (!error.empty()) return onPurchaseFailed.Raise(productId, 0, error);
        for (const json& purchase : answer["purchases"])
            onPurchasePending.Raise(ReadPurchase(purchase));
        if (answer.contains("reason")) onPurchaseFailed.Raise(productId, answer["reason"], answer.value("details", ""));
    });
}

void WebStore::ConfirmPurchase(const std::string& purchaseId)
{
    Ask("confirm", {{"id", purchaseId}}, [this, purchaseId](const json&, const std::string& error) {
        if (error.empty()) onPurchaseConfirmed.Raise(purchaseId);
    });
}
