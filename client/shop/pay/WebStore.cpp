/*
 * Sells through a server: each method posts a JSON request by way of Ask, which adds the device's
 * name and hands on the answer once it has been read. Purchases come out through
 * onPurchasePending, whether they were waiting at Connect or have just been made. Connect and
 * FetchProducts report to the callback they are given, buying and confirming by signals. A store
 * given to Set takes the place of this one.
 */
#include "client/shop/pay/WebStore.h"

#include "client/core/Archive.h"
#include "client/core/GameSwitches.h"
#include "engine/assets/Download.h"
#include "engine/device/Device.h"

#include <nlohmann/json.hpp>

#include <optional>

using nlohmann::json;

static IStore* taken = nullptr;

IStore& IStore::Instance()
{
    static WebStore store;
    return taken ? *taken : store;
}

void IStore::Set(IStore* store)
{
    // Only the pointer is kept: the caller owns the store and must set another or null before it
    // is destroyed. Null brings the WebStore back.
    taken = store;
}

// Whoever knows the device's id can log in as its player.
static std::string NameOfDevice()
{
    // The request carries this hash and not the id itself. Another prefix would give the same
    // device a new name.
    return Utils::MD5Hash("store " + engine::Device::Id());
}

// The whole answer is read before anything comes of it: a wrong one counts as none. `read` throws then.
template <class Answer>
static void Ask(const std::string& what, json request, Answer (*read)(const json&),
                std::function<void(const Answer&, const std::string& error)> done)
{
    std::string server;
    // Here done runs before Ask returns, otherwise from the download's callback, so callers must
    // cope with both.
    if (!GameUtils::TryGetValueInGameJson("storeServer", server) || server.empty())
        return done({}, "this device has no store");
    // Connect passes a null value, which becomes an object by this assignment.
    request["device"] = NameOfDevice();
    engine::Download::PostJson(server + "/" + what, request.dump(), {}, [read, done](engine::Download& reply) {
        // After an error this is still an empty list or false, so done may go through it before it
        // looks at the error.
        Answer answer{};
        std::string error = reply.Error();
        try {
            if (error.empty()) answer = read(json::parse(reply.Body()));
        } catch (const json::exception&) {
            error = "no answer";
        }
        done(answer, error);
    });
}

static std::vector<IStore::Purchase> ReadPurchases(const json& answer)
{
    std::vector<IStore::Purchase> purchases;
    // get_ref throws for anything but an array. A missing member becomes an empty text, one of the
    // wrong type throws.
    for (const json& each : answer.get_ref<const json::array_t&>())
        purchases.push_back({each.value("id", ""), each.value("product", ""), each.value("receipt", "")});
    return purchases;
}

void WebStore::Connect(Connected done)
{
    Ask<std::vector<Purchase>>("pending", {}, ReadPurchases,
                               [this, done](const auto& pending, const std::string& error) {
                                   // The waiting purchases are raised before the caller hears that
                                   // it is connected.
                                   for (const Purchase& purchase : pending)
                                       onPurchasePending.Raise(purchase);
                                   done(error);
                               });
}

static std::vector<IStore::Product> ReadProducts(const json& answer)
{
    std::vector<IStore::Product> products;
    for (const json& each : answer.get_ref<const json::array_t&>())
        products.push_back({each.value("id", ""), each.value("price", 0.0), each.value("currency", "")});
    return products;
}

void WebStore::FetchProducts(const std::vector<std::string>& ids, Fetched done)
{
    Ask<std::vector<Product>>("products", {{"products", ids}}, ReadProducts, done);
}

namespace {

struct Sale {
    std::vector<IStore::Purchase> purchases;
    std::optional<int32_t> refusal;
    std::string details;
};

Sale ReadSale(const json& answer)
{
    Sale sale{.purchases = ReadPurchases(answer.at("purchases")), .details = answer.value("details", "")};
    // A reason of 0 is a refusal too, hence the optional.
    if (answer.contains("reason")) sale.refusal = answer["reason"].get<int32_t>();
    return sale;
}

}

void WebStore::PurchaseProduct(const std::string& productId)
{
    Ask<Sale>("purchase", {{"product", productId}}, ReadSale,
              [this, productId](const Sale& sale, const std::string& error) {
                  if (!error.empty()) return onPurchaseFailed.Raise(productId, 0, error);
                  // An answer can hold purchases and a refusal. The purchases are raised first, so
                  // the refusal doesn't swallow them. After that exactly one signal ends the
                  // request: failed or answered.
                  for (const Purchase& purchase : sale.purchases)
                      onPurchasePending.Raise(purchase);
                  if (sale.refusal) return onPurchaseFailed.Raise(productId, *sale.refusal, sale.details);
                  onPurchaseAnswered.Raise(productId);
              });
}

void WebStore::ConfirmPurchase(const std::string& purchaseId)
{
    const auto isObject = [](const json& answer) { return answer.is_object(); };
    Ask<bool>("confirm", {{"id", purchaseId}}, isObject, [this, purchaseId](bool isConfirmed, const std::string&) {
        // A failed request raises nothing: listeners go on taking the purchase as unconfirmed.
        if (isConfirmed) onPurchaseConfirmed.Raise(purchaseId);
    });
}
