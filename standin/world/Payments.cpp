/*
 * Sells items for money from end to end: it lists them, plays both the store and the pay server
 * over local HTTP, and hands the goods to the role. A client registers an order, buys at the
 * store, shows the receipt to the pay server and confirms the purchase at the store. Validate ties
 * one purchase to one order and then calls Deliver, which free gift bags reach directly through
 * their lobby request. The counters that Deliver raises for a role decide first-purchase gems,
 * sold-out free gifts and the extra queue. Orders and purchases are kept in the world, the
 * counters in the role.
 */
#include "standin/world/Payments.h"

#include "client/core/time/UtilityTools.h"
#include "config/tables/Lists.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/lobby/pay.h"
#include "protocol/messages/lobby/shop.h"
#include "protocol/messages/ls/battletechtrees.h"
#include "standin/net/Form.h"
#include "standin/net/HttpServer.h"
#include "standin/world/Deeds.h"
#include "standin/world/Feature.h"
#include "standin/world/Refusals.h"
#include "tools/folders/Folders.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <fstream>

// What is sold for money, the store that sells it, and the pay server that knows who has ordered what.

namespace standin {

using namespace qv;
using nlohmann::json;
using qvio::Share;
using qvio::Shared;

struct PaidItem {
    int32_t id = NothingPaid;
};

int32_t TakePaidItem(Role& role)
{
    // Reading also resets it, so a second call gives NothingPaid until Validate has stored another
    // item.
    return std::exchange(role.Kept<PaidItem>(), {}).id;
}

// What a role has chosen for gift bags that have room for that, by their rows.
struct ChosenGoods : std::map<int32_t, std::vector<Shared<CustomGoodsBean>>> {};

int32_t CountOrdersInMind(Role& role)
{
    constexpr int32_t ExtraQueue = 13;
    // The handler of GetDailyBoonUIReq recognises the extra queue by a result above 5, so the two
    // places must change together.
    return role.Kept<BoughtItems>().contains(ExtraQueue) ? 7 : 5;
}

enum ItemType { LobbyGift = 2, BattleGift = 3, CrazyDeal = 5, FreeGift = 15 };

// Since midnight, by item.
struct BoughtToday {
    int64_t day = 0;
    std::map<int32_t, int32_t> times;

    static BoughtToday& Of(Role& role)
    {
        BoughtToday& today = role.Kept<BoughtToday>();
        // Whole days since 1970 are compared, so midnight is that of UTC. There is no timer: the
        // first access on a new day replaces the whole struct and with it the counts.
        if (today.day != Now() / Day) today = {.day = Now() / Day};
        return today;
    }
};

// --- What is sold

static const TLobbyGiftbag& GetBags(World& world)
{
    static const auto bags = world.content.ReadTable<TLobbyGiftbag>("tlobby_giftbag");
    return bags;
}

static GemItemBean Show(const PayPrototype& row, Role& role)
{
    const BoughtItems& bought = role.Kept<BoughtItems>();
    const auto count = bought.find(row.itemId);
    const int32_t times = count == bought.end() ? 0 : count->second;
    // The counts are those before the purchase that is being made. A first gift is therefore shown
    // only while the role has never bought the item, and Deliver relies on that.
    return {.itemId = row.itemId,
            ._waresId = row._waresId,
            ._name = row._name,
            ._icon = row._icon,
            ._desc = row._desc,
            ._extraDesc = row._extraDesc,
            .gem = row.gem,
            .giftGem = row.giftGem,
            .firstGiftGem = times == 0 ? row.firstGiftGem : 0,
            .price = row.price,
            .isDiscount = row.isDiscount != 0,
            .type = row.type,
            .productId = row.productId,
            .limitBattleId = row.limitBattleId,
            .buyCount = times,
            ._nameCopy = row._nameCopy,
            .gold = row.gold,
            .todayCount = BoughtToday::Of(role).times[row.itemId],
            .isHot = row.isHot,
            .customGoodsList = row.type == LobbyGift ? role.Kept<ChosenGoods>()[row.productId]
                                                     : std::vector<Shared<CustomGoodsBean>>()};
}

void Deliver(World& world, Role& role, const PayPrototype& item)
{
    // This has to come before the counters are raised at the end, or a first purchase would
    // already look like a second one and lose its first gift.
    const GemItemBean shown = Show(item, role);
    const int32_t gems = role.purse.Count(GT_DIAMOND);
    Purse::Goods goods;
    // The first gift replaces the usual one and isn't added to it. With gem 60, giftGem 6 and
    // firstGiftGem 60, the first purchase brings 120 and later ones 66. An item without a first
    // gift brings the usual one from the start.
    if (shown.gem > 0) goods[GT_DIAMOND] = shown.gem + (shown.firstGiftGem != 0 ? shown.firstGiftGem : shown.giftGem);
    if (shown.gold > 0) goods[GT_GOLD] = shown.gold;
    // Only for these two types is productId looked up in the table of bags. Goods are added to
    // what is there already, so gems in a bag come on top of the item's own.
    const bool isBag = item.type == LobbyGift || item.type == FreeGift;
    if (const LobbyGiftbag* bag = isBag ? GetBags(world).Get(item.productId) : nullptr)
        for (const auto& [id, count] : bag->Goods())
            goods[id] += count;
    for (const auto& chosen : shown.customGoodsList)
        goods[chosen->goodsId] += chosen->goodsNum;
    Give(role, goods);
    const Deliveries& others = world.Kept<Deliveries>();
    // A feature's own delivery runs after the goods are given but before the purchase is counted,
    // so in there BoughtItems still lacks this one. Gems that it adds are seen by the comparison
    // below.
    if (const auto own = others.find(item.type); own != others.end()) own->second(role, item);
    // Also cards and bags that hold gems, and packs that bring them in battles.
    if (item.price > 0 && (role.purse.Count(GT_DIAMOND) > gems || item.type == BattleGift))
        role.Kept<Deeds>().Count(DeedKind::BuyFromGameStore);
    role.Kept<BoughtItems>()[item.itemId]++;
    BoughtToday::Of(role).times[item.itemId]++;
}

// The same end as in the tables, which other windows read.
static int64_t TimeLeft(const LobbyGiftbag* bag)
{
    // Without a limit or a readable end the result is 0, and once the end has passed it is
    // negative.
    const auto end = bag && bag->isLimitTime == 1 ? UtilityTools::ReadDate(bag->limitTimeEndTime()) : std::nullopt;
    return end ? *end - Now() : 0;
}

// What is free is offered until a role has had all of it.
static bool HasTaken(World& world, Role& role, const PayPrototype& item)
{
    // For other types the bag stays null, so they never count as taken. A limit of 0 means that
    // there is none.
    const LobbyGiftbag* bag = item.type == FreeGift ? GetBags(world).Get(item.productId) : nullptr;
    return bag && bag->limitSingleCount > 0 && role.Kept<BoughtItems>()[item.itemId] >= bag->limitSingleCount;
}

std::vector<qvio::Shared<GemItemBean>> ListItems(World& world, Role& role)
{
    static const auto rows = world.content.ReadTable<TPayPrototype>("tpay_prototype");
    std::vector<qvio::Shared<GemItemBean>> items;
    for (const PayPrototype& row : rows._data) {
        if (HasTaken(world, role, row)) continue;
        items.push_back(Share(Show(row, role)));
        if (row.type == LobbyGift) items.back()->timeLeft = TimeLeft(GetBags(world).Get(row.productId));
    }
    return items;
}

// --- The store

namespace {

// Of orders and purchases. Clients remember those of earlier servers, and do nothing for the same number again.
std::string NewNumber(size_t known)
{
    // The moment of the first call is part of each number, which sets it apart from those of
    // earlier runs. The rest is the size of the container plus one, so orders and purchases must
    // not be erased: with one gone, the next number would repeat an existing one.
    static const int64_t start = Now();
    return fmt::format("{}-{}", start, known + 1);
}

struct Store {
    struct Purchase {
        std::string id, device, product;
        // Until this is set, the purchase is listed as pending for its device and blocks another
        // one of the same product there.
        bool isConfirmed = false;
    };
    std::vector<Purchase> purchases;

    static std::string TreatmentOf(const std::string& product)
    {
        // Read again for each purchase, so a changed line works without a restart. A line is a
        // product, a space and its treatment; the space keeps a product from matching a longer one
        // that begins alike. Without a line the sale goes the ordinary way.
        std::ifstream file(InSource("standin/store.txt"));
        for (std::string line; std::getline(file, line);)
            if (line.starts_with(product + " ")) return line.substr(product.size() + 1);
        return {};
    }
    static json Show(const Purchase& purchase)
    {
        const json data{{"purchase", purchase.id}, {"product", purchase.product}};
        // The receipt is text that holds JSON, whose own "json" is text again. The innermost one
        // carries the purchase and product that Validate compares with the order.
        return {{"id", purchase.id},
                {"product", purchase.product},
                {"receipt", json{{"json", data.dump()}, {"signature", "signed " + purchase.id}}.dump()}};
    }

    HttpReply Sell(const std::string& device, const std::string& product)
    {
        // Refusing and cancelling come before anything is recorded, so they leave nothing pending
        // and the product can be bought again at once.
        const std::string treatment = TreatmentOf(product);
        if (treatment == "refuses")
            return Answer({{"purchases", json::array()}, {"reason", 5}, {"details", "no money"}});
        if (treatment == "cancels") return Answer({{"purchases", json::array()}, {"reason", 4}});
        const auto isOwned = [&](const Purchase& each) {
            return each.device == device && each.product == product && !each.isConfirmed;
        };
        if (std::ranges::any_of(purchases, isOwned))
            return Answer({{"purchases", json::array()}, {"reason", 1}, {"details", "not confirmed yet"}});
        // Recorded before the treatments below: a "lost" purchase answers with status 500 but
        // exists, and the device finds it among its pending ones. With "twice" the same purchase
        // is handed over two times under one number, not bought two times.
        purchases.push_back({NewNumber(purchases.size()), device, product});
        if (treatment == "lost") return {.status = 500};
        json handed = json::array({Show(purchases.back())});
        if (treatment == "twice") handed.push_back(handed[0]);
        HttpReply reply = Answer({{"purchases", handed}});
        if (treatment == "late") reply.after = 10;
        return reply;
    }

    HttpReply Answer(const json& answer) const { return {.body = answer.dump(), .type = "application/json"}; }
};

struct PayServer {
    struct Order {
        int64_t role;
        int32_t item;
        // Empty until a receipt has been accepted; from then on it marks the order as delivered
        // and bars the purchase from paying for another order.
        std::string purchase{}; // that has paid for it
    };
    std::map<std::string, Order> orders;
};

}

static HttpReply ServeStore(Store& store, const TPayPrototype& items, const HttpRequest& request)
{
    const json asked = json::parse(request.body);
    const std::string device = asked["device"];
    if (request.path == "/store/products") {
        json products = json::array();
        // Free items are left out here; they go through BuyFreeGiftBagReq and never see the store.
        for (const PayPrototype& item : items._data)
            if (item.price > 0) products.push_back({{"id", item._waresId}, {"price", item.price}, {"currency", "EUR"}});
        return store.Answer(products);
    }
    if (request.path == "/store/purchase") return store.Sell(device, asked["product"]);
    if (request.path == "/store/confirm") {
        // An unknown number changes nothing and gets the same answer, so confirming can be
        // repeated.
        for (Store::Purchase& purchase : store.purchases)
            if (purchase.id == asked["id"]) purchase.isConfirmed = true;
        return store.Answer(json::object());
    }
    // Other paths below /store/ end here as well, with the device's unconfirmed purchases.
    json pending = json::array();
    for (const Store::Purchase& purchase : store.purchases)
        if (purchase.device == device && !purchase.isConfirmed) pending.push_back(Store::Show(purchase));
    return store.Answer(pending);
}

// --- The pay server

static json Register(PayServer& server, const HttpRequest& request)
{
    const json order = json::parse(request.body);
    const std::string id = NewNumber(server.orders.size());
    // The role comes as text and the item as a number. Whether the item exists is checked only
    // when a receipt is shown.
    server.orders[id] = {std::stoll(order["role_id"].get<std::string>()), order["item_id"]};
    return {{"state_code", 1}, {"order_id", id}};
}

// Each purchase pays for one order, and an order is delivered once, however often it is shown.
static json Validate(World& world, PayServer& server, const TPayPrototype& items, const HttpRequest& request)
{
    const json refused{{"state_code", -1}, {"message", "unknown receipt"}};
    // The form field holds JSON, its verify_data is text with JSON, and originalJson in that is
    // text with JSON once more, so each layer needs a parse of its own.
    const json shown = json::parse(ReadForm(request.body)["protocol"]);
    const json receipt = json::parse(shown["verify_data"].get<std::string>());
    const json paid = json::parse(receipt["originalJson"].get<std::string>());
    const std::string purchase = paid["purchase"];
    const auto found = server.orders.find(shown["orderId"]);
    if (found == server.orders.end()) return refused;
    auto& [id, order] = *found;
    const PayPrototype* item = items.Get(order.item);
    // The receipt must be for the product of the ordered item, or a cheap purchase could pay for
    // an expensive order.
    if (!item || paid["product"] != item->_waresId) return refused;
    // An order that has been paid skips this block but still gets state 1, so a client that missed
    // the first answer can ask again and finish.
    if (order.purchase.empty()) {
        for (const auto& [otherId, other] : server.orders)
            if (other.purchase == purchase) return refused;
        order.purchase = purchase;
        Role& role = world.Make(order.role);
        Deliver(world, role, *item);
        // Left for TakePaidItem. Only the latest item is remembered, so a second payment before
        // that call replaces the first.
        role.Kept<PaidItem>().id = order.item;
    }
    return {{"state_code", 1}, {"transaction_id", purchase}};
}

static HttpReply Serve(World& world, const TPayPrototype& items, const HttpRequest& request)
{
    try {
        // Paths outside /store/ belong to the pay server, where whatever isn't a registration is
        // treated as a receipt.
        if (request.path.starts_with("/store/")) return ServeStore(world.Kept<Store>(), items, request);
        PayServer& server = world.Kept<PayServer>();
        const bool isOrder = request.path == "/pay/order/register";
        const json answer = isOrder ? Register(server, request) : Validate(world, server, items, request);
        return {.body = answer.dump(), .type = "application/json"};
    } catch (const std::exception& fault) {
        // Malformed JSON, a wrong type or a role that isn't a number throws on the way and ends as
        // status 400 for this request alone.
        std::fprintf(stderr, "Stand-in: %s: %s\n", request.path.c_str(), fault.what());
        return {.status = 400};
    }
}

static const Feature payments([](World& world) {
    // Shared because the handler for free bags and the HTTP server both keep it after this
    // function has returned.
    const auto items = std::make_shared<const TPayPrototype>(world.content.ReadTable<TPayPrototype>("tpay_prototype"));
    world.On<GetGemShopReq>([&world](const auto&, Role& role, Peer& client) {
        client.Send<GetGemShopRep>({.gemItems = ListItems(world, role)});
    });
    world.On<LobbyGiftInfoListReq>([&world](const auto&, Role&, Peer& client) {
        constexpr int32_t OfferedForATime = 2;
        LobbyGiftInfoListRep::Data reply;
        // The time is counted from the beginning of the world and not from the request, so asking
        // again doesn't prolong an offer.
        for (const LobbyGiftbag& bag : GetBags(world)._data)
            if (bag.status == OfferedForATime)
                reply.gifts.push_back(Share(RoleGiftInfoBean{bag.id, world.begun + 30 * Hour}));
        client.Send<LobbyGiftInfoListRep>(reply);
    });
    world.On<SaveCustomGiftReq>([](const auto& request, Role& role, Peer& client) {
        // Replaces the earlier choice for that bag. Show finds it by the item's productId, and
        // Deliver adds it to the goods.
        role.Kept<ChosenGoods>()[request.giftbagId] = request.customGoodsList;
        Answer<SaveCustomGiftReq>(client);
    });
    world.On<CheckPayReq>([](const auto&, Role&, Peer& client) { Answer<CheckPayReq>(client); });
    world.On<BuyFreeGiftBagReq>([&world, items](const auto& request, Role& role, Peer& client) {
        const PayPrototype* item = items->Get(request.id);
        if (!item || item->price > 0) return client.Send<BuyFreeGiftBagRep>({.retCode = NotForSale});
        if (HasTaken(world, role, *item)) return client.Send<BuyFreeGiftBagRep>({.retCode = SoldOut});
        // A copy from before the delivery, since the reply tells only differences: 100 before and
        // 150 after give 50, and goods that are new count in full.
        const Purse::Goods before = role.purse.All();
        Deliver(world, role, *item);
        BuyFreeGiftBagRep::Data reply;
        for (const auto& [id, count] : role.purse.All())
            if (const auto had = before.find(id); had == before.end() || had->second != count)
                reply.goodsMap[id] = count - (had == before.end() ? 0 : had->second);
        client.Send<BuyFreeGiftBagRep>(reply);
    });

    world.On<GetDailyBoonUIReq>([](const auto&, Role& role, Peer& client) {
        client.Send<GetDailyBoonUIRep>({.curGem = role.purse.Count(GT_DIAMOND),
                                        .curCrystal = role.purse.Count(GT_CRYSTAL),
                                        .curGold = role.purse.Count(GT_GOLD),
                                        .isbuyEvent = CountOrdersInMind(role) > 5});
    });
    world.On<LogicSycBuyArmyEventReq>([](const auto&, Role& role, Peer& client) {
        client.Send<LogicSycBuyArmyEventRep>({.num = CountOrdersInMind(role)});
    });

    const auto server = std::make_shared<HttpServer>(
        world.thread, [&world, items](const HttpRequest& request) { return Serve(world, *items, request); });
    const std::string address = "http://127.0.0.1:" + std::to_string(server->Port());
    world.Kept<StoreAddress>().assign(address + "/store");
    // Capturing the server keeps it alive after this function returns, though the handler itself
    // needs only the address.
    world.OnLogin([server, address](Role&, LobbyLoginRep::Data& reply) {
        reply._payServer = address + "/pay";
        reply.isCheckServer = false;
    });
});

}
