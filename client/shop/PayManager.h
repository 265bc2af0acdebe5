#pragma once

#include "client/shop/PayFinishedEventArgs.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/pay.h"
#include "protocol/messages/lobby/shop.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class IPayChannel;
namespace engine {
class Download;
}
namespace qv {
struct PayOrderReq;
}

// Everything that is sold for real money: what there is, at which price, and each purchase from the tap to the goods.
//
//     void PanelDiamondShop::Start()
//     {
//         PayManager::Instance()->RequestProducts(Ref(this), [this](const auto&) { UpdateView(); });
//     }
//     void PanelDiamondShop::Buy(const Shared<GemItemBean>& item)
//     {
//         PayManager::Instance()->CheckPay(item, 1, Ref(this), [this](const PayFinishedEventArgs& paid) {
//             if (paid.code == PayCode::Success) ShowRewards(*paid.item);
//         });
//     }
//
// A purchase that was paid for arrives, whatever happens to the window, the connection or the client meanwhile.
class PayManager : public Component {
public:
    static Ref<PayManager> Instance();
    // After each login to the lobby.
    void Init();

    // GemItemBean.type
    enum ProductType : int32_t {
        Gem = 0,
        Officer = 1,
        Lobby_gift = 2,
        Battle_gift = 3,
        crazyGoodDeal = 5,
        monthCard = 8,
        activityPass = 14,
        FreeGift = 15,
        DailyDeal = 18,
    };
    // One more order can be queued in battles.
    static constexpr int32_t EXECUTE_EXTRA_QUEUE_ID = 13;

    // Each callback belongs to its own question: it comes once, and only while its owner lives.
    using Finished = std::function<void(const PayFinishedEventArgs&)>;

    // Asks the lobby what is sold, and the store for the prices. The answer is Products, or
    // Error_requestProductsFailed: then what was known before still stands.
    void RequestProducts(Ref<Component> owner = {}, Finished callback = {});
    // All that is on sale, by item id in ascending order. Without the store that is only what costs nothing.
    static Map<int32_t, Shared<GemItemBean>> MapGemItemBean;
    static std::map<std::string, ProductInfo> MapProductInfo; // by waresId
    static std::vector<Shared<GemItemBean>> GetGemItemsByType(ProductType type);
    // Gift bags that the lobby offers for a time, by their row: until when, in the servers' milliseconds.
    static Map<int32_t, int64_t> GiftEndTimes;
    static bool IsReady() { return !MapGemItemBean.empty(); }
    // For whoever shows what is sold, without having asked.
    static Event<>& CatalogueChanged();
    // For whoever shows what can be bought: something has just been paid for, or the lobby has credited it.
    static Event<>& PurchaseArrived();

    // Such an item is claimed at the lobby with BuyFreeGiftBagReq.
    static bool IsFree(const GemItemBean& item);
    // All that it brings.
    static int32_t GemsOf(const GemItemBean& item);
    // Of an offer for a limited time, in the servers' milliseconds; 0 for others.
    static int64_t GetEndTime(const GemItemBean& item);
    static double ParsePrice(const ProductInfo& product);
    // "EUR 4.99", as the player pays it.
    static std::string PriceText(const GemItemBean& item);

    // Buys. The waiting indicator shows meanwhile, and the player is told why it failed, before the callback comes.
    // After a success the item's buyCount and todayCount have grown, its first bonus is spent, and the player's gems
    // are asked for.
    void CheckPay(Shared<GemItemBean> item, int32_t count, Ref<Component> owner = {}, Finished callback = {})
    {
        Pay(std::move(item), count, owner, std::move(callback), {});
    }
    // The name is that of a way to pay; without one it is the store's own, or the player chooses.
    void Pay(Shared<GemItemBean> item, int32_t count, Ref<Component> owner, Finished callback,
             const std::string& payChannel);
    // Nothing that this owner has asked for comes back to it.
    void Dispose(Ref<Component> owner);

    // --- For the ways to pay
    void OnPayFinished(PayFinishedEventArgs event);
    // A text of the platform's own code for the current way to pay: "5:done".
    void PayChannelCallback(const std::string& text);
    // Shows the pay server the store's receipt, until that has answered once. The channel learns the answer first.
    struct Receipt {
        std::string orderId;
        std::string verify_data;
        std::string roleId; // who ordered
        std::string userData;
    };
    void RequestValidateTransaction(const Receipt& receipt);

    // What is sold, when it came with something else.
    void OnGetGemShopRep(const GetGemShopRep::Data& reply);
    void OnLobbyGiftInfoListRep(const LobbyGiftInfoListRep::Data& reply);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    // From the tap to the answer.
    struct Purchase {
        Shared<GemItemBean> item;
        int32_t count = 1;
        Ref<Component> owner;
        Finished callback;
        std::string payChannel;
        Ref<IPayChannel> channel;
        double startedAt = 0;
        std::string orderId{};
    };
    using Order = std::shared_ptr<Purchase>;

    void RegistPayChannels();
    static std::string GetChannelId(const std::string& payChannel = {});
    Ref<IPayChannel> GetChannel(const std::string& payChannel) const;

    void FetchProducts();
    std::vector<ProductInfo> MakeDebugProducts() const;
    void OnProducts(const PayFinishedEventArgs& event);
    void TellProducts();

    bool CheckLastByItemTime(const GemItemBean& item);
    void RealPay(const Order& purchase);
    void OnOrder(const Order& purchase, const PayOrderReq& order, engine::Download& reply);
    void OnValidated(const Receipt& receipt, engine::Download& reply);
    void End(const Order& purchase, PayFinishedEventArgs event);
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
    void Refresh();

    std::vector<Shared<GemItemBean>> catalogue;       // all of it, also what the store does not know
    static int64_t catalogueTime;                     // of the servers, when the lobby said what is sold
    std::map<std::string, Ref<IPayChannel>> channels; // by the pay server's number
    std::string orderAddress, validateAddress;

    struct Question {
        Ref<Component> owner;
        Finished callback;
    };
    std::vector<Question> waitingForProducts;
    bool isFetching = false;

    std::vector<Order> purchases;
    std::vector<std::string> validating; // orders whose receipt the pay server is looking at
};
