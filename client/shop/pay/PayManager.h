#pragma once

#include "client/shop/pay/Catalogue.h"
#include "client/ui/waiting/Waiting.h"
#include "protocol/messages/lobby/common.h"

#include <memory>

class IPayChannel;
namespace engine {
class Download;
}
namespace qv {
struct PayOrderReq;
}

// A purchase for real money, from the tap to the goods.
//
//     void PanelDiamondShop::Buy(const Shared<GemItemBean>& item)
//     {
//         PayManager::Instance()->CheckPay(item, 1, Ref(this), [this](const PayFinishedEventArgs& paid) {
//             if (paid.code == PayCode::Success) ShowRewards(*paid.item);
//         });
//     }
//
// What was paid for arrives, whatever happens to the window, the connection or the client meanwhile.
class PayManager : public Component {
public:
    static Ref<PayManager> Instance();
    // After each login to the lobby.
    void Init();

    // For whoever shows what can be bought: something has just been paid for, or the lobby has credited it.
    static Signal<>& PurchaseArrived();

    // Each callback belongs to its own question: it comes once, and only while its owner lives.
    using Finished = std::function<void(const PayFinishedEventArgs&)>;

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
        std::string roleId; // who ordered; the one who plays when nobody knows
        std::string userData;
    };
    void RequestValidateTransaction(const Receipt& receipt);

    // Given names of what the catalogue knows.
    static inline auto& MapGemItemBean = Catalogue::MapGemItemBean;
    static inline auto& MapProductInfo = Catalogue::MapProductInfo;
    static auto GetGemItemsByType(Catalogue::ProductType type) { return Catalogue::GetGemItemsByType(type); }
    void RequestProducts() { Catalogue::Instance()->RequestProducts(); }

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    // From the tap to the answer.
    struct Purchase {
        Shared<GemItemBean> item;
        ProductInfo product{};
        int32_t count = 1;
        Ref<Component> owner;
        Finished callback;
        std::string payChannel;
        Ref<IPayChannel> channel;
        double startedAt = 0;
        std::string orderId{};
        Waiting step{};
    };
    using Order = std::shared_ptr<Purchase>;

    void RegistPayChannels();
    static std::string GetChannelId(const std::string& payChannel = {});
    Ref<IPayChannel> GetChannel(const std::string& payChannel) const;

    void FetchProducts(const std::vector<std::string>& ids);

    bool CheckLastByItemTime(const GemItemBean& item);
    void AskBuyer(const Order& purchase);
    void RealPay(const Order& purchase);
    void OnOrder(const Order& purchase, const PayOrderReq& order, engine::Download& reply);
    void OnValidated(const Receipt& receipt, engine::Download& reply);
    void End(const Order& purchase, PayFinishedEventArgs event);
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
    void OnArrived(int32_t itemId);

    std::map<std::string, Ref<IPayChannel>> _channels; // by the pay server's number
    std::string _orderAddress, _validateAddress;

    std::vector<Order> _purchases;
    std::vector<std::string> _validating; // orders whose receipt the pay server is looking at
};
