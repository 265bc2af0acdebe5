#pragma once

#include "client/shop/pay/PayFinishedEventArgs.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/SkeinPanel.h"
#include "engine/object/Signal.h"
#include "protocol/messages/lobby/pay.h"
#include "protocol/messages/lobby/shop.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace qv {
struct LobbyGiftbag;
}

// What is sold for real money: what there is, what it costs and brings, and whether the role can have it now.
//
//     void PanelDiamondShop::Start()
//     {
//         Catalogue::Changed().Add(this, [this] { TryUpdateView(); });
//         Catalogue::Instance()->RequestProducts();
//     }
class Catalogue : public Component {
public:
    static Ref<Catalogue> Instance();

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

    // --- What there is

    // All that is on sale, by item id in ascending order. Without the store that is only what costs nothing. An item
    // stays the same one when the lobby tells of it anew.
    static Map<int32_t, Shared<GemItemBean>> MapGemItemBean;
    static std::map<std::string, ProductInfo> MapProductInfo; // by waresId
    static std::vector<Shared<GemItemBean>> GetGemItemsByType(ProductType type);
    static bool IsReady() { return !MapGemItemBean.empty(); }
    static Signal<>& Changed();
    // Asks the lobby what is sold, and the store for the prices. `told` comes once, while its page lives; when nobody
    // has answered, what was known before still stands.
    void RequestProducts(Ref<SkeinPanel> page = {}, std::function<void()> told = {});
    // Who knows the prices, and what he has said.
    void AskForPricesAt(std::function<void(const std::vector<std::string>& ids)> store)
    {
        _askStore = std::move(store);
    }
    void OnProducts(const std::vector<ProductInfo>& products);
    // What is sold, when it came with something else.
    void OnGetGemShopRep(const GetGemShopRep::Data& reply);

    // --- What it costs

    // Such an item is claimed at the lobby with BuyFreeGiftBagReq.
    static bool IsFree(const GemItemBean& item);
    // "EUR 4.99", as the player pays it, or that it is free.
    static std::string PriceText(const GemItemBean& item);
    static double ParsePrice(const ProductInfo& product);

    // --- What it brings

    static int32_t GemsOf(const GemItemBean& item);
    // Gems with their bonus, or gold, or what is in its gift bag, with the goods that the player has chosen for it.
    static std::vector<ShowInfo> GetGoods(const GemItemBean& item);
    // "goods|count;goods|count", as month cards have it.
    static std::vector<ShowInfo> ReadGoods(const std::string& text);

    // --- Whether the role can have it

    // False once the role has bought as many as it may.
    static bool CanBuyMore(const GemItemBean& item);
    // What the player has just paid for counts as bought, also while the lobby hasn't credited it yet.
    void OnPaid(const Shared<GemItemBean>& item);
    bool IsPaid(int32_t itemId) const { return _paid.contains(itemId); }
    bool IsPaid(ProductType type, int32_t product) const;
    // Of an offer for a limited time, in the servers' milliseconds; 0 for others.
    static int64_t GetEndTime(const GemItemBean& item);
    // The two that are sold as a deal, and shown among the events.
    static bool IsMonthCard(const GemItemBean& item);
    // Of a gift bag; none for other items.
    static const LobbyGiftbag* GetGiftBag(const GemItemBean& item);
    // Whether the lobby offers such a bag to the role now, sold out or not. One that no table knows never is.
    static bool IsOffered(const LobbyGiftbag* row);
    // All items with such a bag, in the order in which they are shown.
    static std::vector<Shared<GemItemBean>> GetGiftBags();
    // Gift bags that the lobby offers for a time, by their row: until when, in the servers' milliseconds.
    static Map<int32_t, int64_t> GiftEndTimes;

protected:
    void OnCreate() override;

private:
    void OnLobbyGiftInfoListRep(const LobbyGiftInfoListRep::Data& reply);
    void FetchProducts();
    void TellProducts();

    std::vector<Shared<GemItemBean>> _catalogue;  // all of it, also what the store does not know
    static int64_t catalogueTime;                 // of the servers, when the lobby said what is sold
    std::map<int32_t, Shared<GemItemBean>> _paid; // within the last minute, by item id
    std::function<void(const std::vector<std::string>&)> _askStore;
    bool _isFetching = false;

    struct Question {
        Ref<SkeinPanel> page;
        std::function<void()> told;
    };
    std::vector<Question> _waitingForProducts;
};
