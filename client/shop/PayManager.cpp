/*
 * Keeps the catalogue of what is sold for real money and carries purchases to their end. The
 * lobby's reply fills the catalogue, the store adds prices in MapProductInfo, and items that are
 * neither free nor known to the store drop out of MapGemItemBean. A purchase goes from Pay to
 * RealPay, which asks the pay server for an order, and on to OnOrder, which hands it to a channel.
 * Channels report through OnPayFinished, which finds the purchase by order id, and End closes it.
 * Init must come before any purchase, because it builds the server addresses.
 */
#include "client/shop/PayManager.h"

#include "client/core/ChannelManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/Manager.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/cheats/Cheater.h"
#include "client/session/login/LobbySession.h"
#include "client/session/player/AfterLogin.h"
#include "client/session/reports/Monitor.h"
#include "client/shop/pay/IPayChannel.h"
#include "client/shop/pay/PanelOfficialPayPopup.h"
#include "client/shop/pay/PayRecords.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/shop.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/assets/Download.h"
#include "protocol/messages/ls/battletechtrees.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <algorithm>

COMPONENT(PayManager);

// Both names are passed to the channels as text, so the compiler won't notice when the class or
// PayChannelCallback is renamed.
static constexpr const char* CALLBACK_OBJECT = "PayManager";
static constexpr const char* CALLBACK_METHOD = "PayChannelCallback";
static constexpr const char* PAY_CENTER_URL_0 = "{0}/order/register";
static constexpr const char* PAY_CENTER_VALIDATE_URL_0 = "{0}/notify/{1}";
static constexpr double AnswerTime = 30; // as long as the waiting indicator

// Static, so that windows can read them without an instance. They outlive the component, which is
// why OnCreate empties them.
Map<int32_t, Shared<GemItemBean>> PayManager::MapGemItemBean;
std::map<std::string, ProductInfo> PayManager::MapProductInfo;
Map<int32_t, int64_t> PayManager::GiftEndTimes;
int64_t PayManager::catalogueTime = 0;

static const AfterLogin loggedIn([] { PayManager::Instance()->Init(); });

Ref<PayManager> PayManager::Instance()
{
    static Ref<PayManager> instance;
    return GameUtils::AddManager(instance);
}

Event<>& PayManager::CatalogueChanged()
{
    static Event<> changed;
    return changed;
}

Event<>& PayManager::PurchaseArrived()
{
    static Event<> arrived;
    return arrived;
}

void PayManager::OnCreate()
{
    MapGemItemBean.clear();
    MapProductInfo.clear();
    GiftEndTimes.clear();
    RegistPayChannels();
    SocketWorker::AddProtListener<GetGemShopRep>(this, &PayManager::OnGetGemShopRep);
    SocketWorker::AddProtListener<LobbyGiftInfoListRep>(this, &PayManager::OnLobbyGiftInfoListRep);
    SocketWorker::AddProtListener<LobbySynPoolRep>(this, &PayManager::OnLobbySynPoolRep);
}

void PayManager::OnDestroy()
{
    for (const auto& [id, channel] : channels)
        channel->Dispose();
}

// --- Ways to pay

void PayManager::RegistPayChannels()
{
    // The component is created from the class name in the channel table. A class that is no
    // IPayChannel is left out, and for a repeated id the first channel stays.
    for (const PayChannel* way : ChannelManager::GetPayChannels()) {
        const Ref<IPayChannel> channel = Owner().Add(way->className).As<IPayChannel>();
        if (channel) channels.emplace(way->vyqPayChannelId, channel);
    }
}

// Without a name that of the store's first way.
std::string PayManager::GetChannelId(const std::string& payChannel)
{
    for (const PayChannel* way : ChannelManager::GetPayChannels())
        if (payChannel.empty() || way->payChannel == payChannel) return way->vyqPayChannelId;
    // No channel is registered under this text unless the table itself uses it, so GetChannel
    // normally comes back empty and RealPay ends with Error_purchasedDisable.
    return "UNKNOW";
}

Ref<IPayChannel> PayManager::GetChannel(const std::string& payChannel) const
{
    const auto found = channels.find(GetChannelId(payChannel));
    return found == channels.end() ? Ref<IPayChannel>() : found->second;
}

void PayManager::Init()
{
    // Servers may name a scheme: with https nobody on the way reads along.
    std::string server = Session::RoleData->_payServer;
    // Only a server without a scheme gets one here; a scheme that the server names is kept.
    if (server.find("://") == server.npos) server = "http://" + server;
    orderAddress = ui::Format(PAY_CENTER_URL_0, {server});
    validateAddress = ui::Format(PAY_CENTER_VALIDATE_URL_0, {server, GetChannelId()});
    if (!GetChannel({})) Log::Warning("channel doesn't exist! channelId = {}", GetChannelId());
    // The channels exist since OnCreate, but are given their callbacks only now, after login. A
    // missing default channel is merely logged, since free items can still be listed without it.
    for (const auto& [id, channel] : channels)
        channel->Init(CALLBACK_OBJECT, CALLBACK_METHOD,
                      [this](PayFinishedEventArgs event) { OnPayFinished(std::move(event)); });
    RequestProducts();
}

void PayManager::PayChannelCallback(const std::string& text)
{
    // Only the first colon separates: "7:a:b" arrives as 7 and "a:b". Text without a colon is
    // passed on as "NULL", and a text that doesn't start with a number gives code 0.
    const size_t colon = text.find(':');
    const Ref<IPayChannel> channel = GetChannel({});
    if (channel)
        channel->OnPayChannelCallback(std::atoi(text.c_str()),
                                      colon == text.npos ? std::string("NULL") : text.substr(colon + 1));
}

// --- What is sold

void PayManager::RequestProducts(Ref<Component> owner, Finished callback)
{
    // What they say decides which gift bags there are.
    LobbyGiftInfoListReq::Data gifts;
    Identify<LobbyGiftInfoListReq>(gifts);
    SocketWorker::Instance()->SendHttpProtocol<LobbyGiftInfoListReq>(gifts);
    GetGemShopReq::Data request;
    Identify<GetGemShopReq>(request);
    SocketWorker::Instance()->Ask<GetGemShopReq>(
        request, NetChannelType::Lobby, GetGemShopRep::PROTOCOL_TYPE,
        [self = Ref(this), owner, callback = std::move(callback)](const qvio::Body& answer) {
            // Requests without a callback, like those of Init and Refresh, end here. Their result
            // reaches the windows through OnGetGemShopRep and CatalogueChanged.
            if (!self || !callback || !owner) return;
            if (!answer.As<GetGemShopRep>()) return callback({.code = PayCode::Error_requestProductsFailed});
            self->waitingForProducts.push_back({owner, callback});
            // While the store is being asked, the question waits for OnProducts. Otherwise the
            // prices are already known and it is answered at once.
            if (!self->isFetching) self->TellProducts();
        });
}

void PayManager::OnGetGemShopRep(const GetGemShopRep::Data& reply)
{
    catalogue = reply.gemItems;
    std::ranges::stable_sort(catalogue, {}, [](const auto& item) { return item->itemId; });
    catalogueTime = ServerClock::Now();
    // Holds the whole catalogue for the moment, because FetchProducts collects its ids from here.
    // OnProducts later narrows it to what can be sold.
    MapGemItemBean.clear();
    for (const auto& item : catalogue)
        MapGemItemBean[item->itemId] = item;
    // The store is asked only when some item that costs money has no price yet. In that case
    // OnProducts raises CatalogueChanged, so the event isn't raised here as well.
    const bool allKnown = std::ranges::all_of(
        catalogue, [](const auto& item) { return IsFree(*item) || MapProductInfo.contains(item->_waresId); });
    if (!allKnown) return FetchProducts();
    CatalogueChanged().Raise();
}

void PayManager::OnLobbyGiftInfoListRep(const LobbyGiftInfoListRep::Data& reply)
{
    // The reply replaces the whole list, so a gift bag that it no longer names is gone.
    GiftEndTimes.clear();
    for (const auto& gift : reply.gifts)
        GiftEndTimes[gift->id] = gift->time;
    CatalogueChanged().Raise();
}

void PayManager::FetchProducts()
{
    // Set before anything is asked, because the branches without a store call OnProducts within
    // this very call, and that clears it again.
    isFetching = true;
    if (Cheater::GetValue(Cheater::KEY_ShowDebugLogin))
        return OnPayFinished({.code = PayCode::Products, .state = MakeDebugProducts()});
    std::vector<std::string> ids;
    // Several items may share one waresId, and the store is asked for each id once. Free items are
    // not the store's business.
    for (const auto& [id, item] : MapGemItemBean)
        if (!IsFree(*item) && std::ranges::find(ids, item->_waresId) == ids.end()) ids.push_back(item->_waresId);
    if (const Ref<IPayChannel> channel = GetChannel({})) return channel->DoFetchProducts(ids);
    // An empty list still has to go through OnProducts: it ends the fetch, leaves only the free
    // items on sale and answers the waiting questions.
    OnPayFinished({.code = PayCode::Products, .state = std::vector<ProductInfo>()});
}

// For developers without a store: what the lobby says.
std::vector<ProductInfo> PayManager::MakeDebugProducts() const
{
    std::vector<ProductInfo> products;
    for (const auto& [id, item] : MapGemItemBean)
        products.push_back({item->_waresId, fmt::format("{}", item->price), "CNY"});
    return products;
}

// A way to pay may know them as a text only: id:price:currency#id:price:currency
static std::vector<ProductInfo> ReadProducts(const std::string& text)
{
    std::vector<ProductInfo> products;
    for (const std::string& each : config::Split(text, '#')) {
        const std::vector<std::string> fields = config::Split(each, ':');
        // An entry with fewer than three fields is dropped and further fields are ignored:
        // "a:4.99:EUR#b:2" yields only the product a.
        if (fields.size() >= 3) products.push_back({fields[0], fields[1], fields[2]});
    }
    return products;
}

void PayManager::OnProducts(const PayFinishedEventArgs& event)
{
    isFetching = false;
    // The pointer form of any_cast gives null instead of throwing when the state holds another
    // type; then the products are read from the message text.
    const auto* listed = std::any_cast<std::vector<ProductInfo>>(&event.state);
    MapProductInfo.clear();
    for (const ProductInfo& product : listed ? *listed : ReadProducts(event.msg))
        MapProductInfo[product.id] = product;
    // The store may know more than the last time.
    MapGemItemBean.clear();
    // Rebuilt from the full catalogue and not from the map's former content, so an item the store
    // did not know last time can come back.
    for (const auto& item : catalogue)
        if (IsFree(*item) || MapProductInfo.contains(item->_waresId)) MapGemItemBean[item->itemId] = item;
    TellProducts();
    CatalogueChanged().Raise();
}

void PayManager::TellProducts()
{
    std::vector<ProductInfo> products;
    for (const auto& [id, product] : MapProductInfo)
        products.push_back(product);
    // The list is emptied before the first callback runs, so a callback that asks again adds to a
    // fresh list and doesn't disturb this loop. Owners that have gone meanwhile are skipped.
    for (const Question& each : std::exchange(waitingForProducts, {}))
        if (each.owner) RunStep([&] { each.callback({.code = PayCode::Products, .state = products}); });
}

std::vector<Shared<GemItemBean>> PayManager::GetGemItemsByType(ProductType type)
{
    std::vector<Shared<GemItemBean>> items;
    for (const auto& [id, item] : MapGemItemBean)
        if (item->type == type) items.push_back(item);
    return items;
}

bool PayManager::IsFree(const GemItemBean& item)
{
    const PayPrototype* row = Config<TPayPrototype>().Get(item.itemId);
    // The config row's price takes precedence over the lobby's, which counts only for items
    // without a row.
    return (row ? row->price : item.price) <= 0;
}

double PayManager::ParsePrice(const ProductInfo& product)
{
    // The exact amount wins when the store gives one: 4990000 becomes 4.99.
    if (product.priceAmountMicros != 0) return static_cast<double>(product.priceAmountMicros) / 1e6;
    std::string digits = product.localPrice;
    // Commas are dropped before parsing, so "1,200.50" reads as 1200.5. Text that isn't a number
    // gives 0.
    std::erase(digits, ',');
    const double price = std::strtod(digits.c_str(), nullptr);
    // These stores write the price in hundredths.
    constexpr double MostPlain = 150;
    // The switch holds the currency codes that are written in hundredths, EUR by default. A EUR
    // price of "499" is above 150 and becomes 4.99, while "4.99" stays as it is.
    const bool isHundredth =
        GameUtils::Switch("localCurrencyCode", std::string("EUR")).find(product.localCurrencyCode) != std::string::npos;
    return isHundredth && price > MostPlain ? price / 100 : price;
}

std::string PayManager::PriceText(const GemItemBean& item)
{
    const auto product = MapProductInfo.find(item._waresId);
    if (product == MapProductInfo.end()) return {};
    return product->second.localCurrencyCode + " " + product->second.localPrice;
}

// --- A purchase

// Also for a success, when no window waits for it any more.
static void Tell(PayCode code)
{
    UIManager::Instance()->ShowErrorMessage(Localization::Get("PayCode_" + ToText(code)));
}

void PayManager::Pay(Shared<GemItemBean> item, int32_t count, Ref<Component> owner, Finished callback,
                     const std::string& payChannel)
{
    // Shared, because the popup, the download and the purchases list each hold on to it while the
    // answer is pending.
    const auto purchase = std::make_shared<Purchase>();
    *purchase = {.item = std::move(item),
                 .count = count,
                 .owner = owner,
                 .callback = std::move(callback),
                 .payChannel = payChannel};
    const auto product = MapProductInfo.find(purchase->item->_waresId);
    // Without a store price there is nothing to order, so an item missing from MapProductInfo
    // fails here before any waiting begins.
    if (product == MapProductInfo.end()) return End(purchase, {.code = PayCode::Error_invalidProducts});
    // The popup is only for official pay when the caller named no way to pay. Its choice is
    // written into the purchase and then takes the same path.
    if (!ChannelManager::GetIsOfficialPay() || !payChannel.empty()) return RealPay(purchase);
    const std::string price =
        ui::Format("{0} {1}", {product->second.localCurrencyCode, fmt::format("{}", ParsePrice(product->second))});
    UIManager::Instance()->AddPopupPanel<PanelOfficialPayPopup>()->SetData(
        purchase->item->name(), price, Session::EnterBattleData->userName(),
        [self = Ref(this), purchase](const std::string& way) {
            purchase->payChannel = way;
            if (self) self->RealPay(purchase);
        });
}

// False while the same is being bought.
bool PayManager::CheckLastByItemTime(const GemItemBean& item)
{
    constexpr float TicksInSecond = 1e7f;
    // The switch counts in ticks of a ten-millionth of a second: the default of 600000000 makes 60
    // seconds.
    const double wait = GameUtils::Switch("order_waiteTime", 60 * TicksInSecond) / TicksInSecond;
    return std::ranges::none_of(purchases, [&](const Order& each) {
        // End removes finished purchases from the list, so only one still under way blocks, and
        // only until the wait is over. The comparison is by waresId, so two items with the same
        // ware block each other.
        return each->item->_waresId == item._waresId && Clock::RealNow() - each->startedAt < wait;
    });
}

void PayManager::RealPay(const Order& purchase)
{
    const GemItemBean& item = *purchase->item;
    // Has to come before the purchase joins the list, or it would find itself and be refused.
    if (!CheckLastByItemTime(item)) return End(purchase, {.code = PayCode::Error_requestOrder_tooOften});
    purchase->channel = GetChannel(purchase->payChannel);
    if (!purchase->channel) return End(purchase, {.code = PayCode::Error_purchasedDisable});
    purchase->startedAt = Clock::RealNow();
    // From here on End must be reached to lift the pause lock and the waiting indicator set below.
    purchases.push_back(purchase);
    ResourceLoader::IsForceNoPause = true;
    const ProductInfo& product = MapProductInfo.at(item._waresId);
    const bool mayTakeLong = ChannelManager::GetIsGoogle() || ChannelManager::GetIsXsolla();
    UIManager::Instance()->BeginWaiting(mayTakeLong ? UIWaitingEndType::Never : UIWaitingEndType::Close);
    const auto& role = *Session::EnterBattleData;
    // The pay server gets the item by its itemId, whereas the store gets the waresId in OnOrder.
    // The price is the parsed number, not the text shown to the player.
    const PayOrderReq order{.user_id = std::to_string(role.userId),
                            .pay_channel_id = GetChannelId(purchase->payChannel),
                            .currency = product.localCurrencyCode,
                            .price = ParsePrice(product),
                            .item_id = item.itemId,
                            .app_id = ChannelManager::GetPayAppID(purchase->payChannel),
                            .role_id = std::to_string(role.roleId),
                            .var_str2 = item.name()};
    Download::PostJson(orderAddress, order.ToJson(),
                       {.timeout = AnswerTime, .headers = {{"Accept", "application/json"}}},
                       [self = Ref(this), purchase, order](Download& reply) {
                           if (self) self->OnOrder(purchase, order, reply);
                       });
}

void PayManager::OnOrder(const Order& purchase, const PayOrderReq& order, Download& reply)
{
    if (!reply.Error().empty())
        return End(purchase, {.code = PayCode::Error_requestOrder_www, .msg = "#RequestOrder:" + reply.Error()});
    // A body that can't be read is treated as a default answer instead of being dropped, so it is
    // judged by the check below.
    const auto answer = PayOrderRes::Read(reply.Body()).value_or(PayOrderRes());
    if (answer.state_code != PayOrderRes::SUCCESS || answer.order_id.empty()) {
        // Codes from -1 down to Error_requestOrder_other are taken over as a PayCode. A code
        // outside that range, or a success without an order id, becomes Error_requestOrder_other.
        const bool isNamed =
            answer.state_code < 0 && answer.state_code >= static_cast<int32_t>(PayCode::Error_requestOrder_other);
        return End(purchase, {.code = isNamed ? PayCode(answer.state_code) : PayCode::Error_requestOrder_other,
                              .msg = answer.message});
    }
    // Must be set before DoPay, since OnPayFinished recognises the purchase by this id and a
    // channel may report at any time after.
    purchase->orderId = answer.order_id;
    const GemItemBean& item = *purchase->item;
    std::string ways;
    if (const AppChannel* store = ChannelManager::GetAppChannel()) ways = store->payChannel;
    Monitor::ChargeRequest(answer.order_id, item._waresId, order.price, order.currency, GemsOf(item), ways);
    purchase->channel->DoPay(item._waresId, purchase->count, answer.order_id, {order, answer});
}

int64_t PayManager::GetEndTime(const GemItemBean& item)
{
    // The lobby sends a remaining time, so it is added to the moment its reply came: 5000 left at
    // 100000 ends at 105000.
    return item.timeLeft > 0 ? catalogueTime + item.timeLeft : 0;
}

int32_t PayManager::GemsOf(const GemItemBean& item)
{
    // The first bonus replaces the regular one and is not added to it: with gem 100, firstGiftGem
    // 100 and giftGem 10 the first purchase brings 200. End then zeroes firstGiftGem, and the next
    // brings 110.
    return item.gem + (item.firstGiftGem != 0 ? item.firstGiftGem : item.giftGem);
}

void PayManager::RequestValidateTransaction(const Receipt& receipt)
{
    // A channel may present the same receipt again while the first request is under way; the
    // second is ignored.
    if (std::ranges::find(validating, receipt.orderId) != validating.end()) return;
    validating.push_back(receipt.orderId);
    const PayTransactionValidateReq request{.orderId = receipt.orderId, .verify_data = receipt.verify_data};
    Download::PostForm(validateAddress, {{"protocol", request.ToJson()}, {"roleId", receipt.roleId}},
                       {.timeout = AnswerTime}, [self = Ref(this), receipt](Download& reply) {
                           if (self) self->OnValidated(receipt, reply);
                       });
}

void PayManager::OnValidated(const Receipt& receipt, Download& reply)
{
    // Removed whatever the answer was, so that the receipt can be shown again after a failed
    // request.
    std::erase(validating, receipt.orderId);
    const auto answer = PayTransactionValidateRes::Read(reply.Body());
    const bool isKnown = reply.Error().empty() && answer;
    const bool isAccepted = isKnown && answer->state_code == PayTransactionValidateRes::SUCCESS;
    // With the switch on, the channel gets back its own userData instead of the server's
    // transaction id. The same happens when there is no readable answer to take an id from.
    const bool usesOwn = GameUtils::Switch("useClientPayTransactionId", false) && !receipt.userData.empty();
    using Verdict = IPayChannel::Verdict;
    if (const Ref<IPayChannel> channel = GetChannel({}))
        channel->DoFinishTransaction(receipt.orderId, usesOwn || !isKnown ? receipt.userData : answer->transaction_id,
                                     isAccepted ? Verdict::Accepted
                                     : isKnown  ? Verdict::Refused
                                                : Verdict::Unknown);
    // Comes after the channel has its verdict, because this may run the window's callback through
    // End.
    OnPayFinished({.code = isAccepted ? PayCode::Success
                           : isKnown  ? PayCode::Error_validateFailure
                                      : PayCode::Error_validateFailure_www,
                   .msg = isAccepted ? receipt.orderId
                          : isKnown  ? answer->message
                                     : "#transaction validate:" + reply.Error(),
                   .orderId = receipt.orderId});
}

void PayManager::OnPayFinished(PayFinishedEventArgs event)
{
    if (event.code == PayCode::Products) return OnProducts(event);
    const auto purchase = std::ranges::find(purchases, event.orderId, [](const Order& each) { return each->orderId; });
    // A purchase still waiting for its order has an empty id too, so an event without one must not
    // match it. The Order is copied because End erases the list element that the iterator points
    // to.
    if (!event.orderId.empty() && purchase != purchases.end()) return End(Order(*purchase), std::move(event));
    // An order of an earlier run, or one that the player was told to be patient about.
    if (event.code == PayCode::Error_validateFailure_www) return;
    Tell(event.code == PayCode::Success ? PayCode::Success_storingPurchase : event.code);
    // No purchase object exists to update here, so the gems and the catalogue are asked for anew.
    if (event.code == PayCode::Success) Refresh();
}

void PayManager::End(const Order& purchase, PayFinishedEventArgs event)
{
    const bool isBought = event.code == PayCode::Success;
    // A purchase that failed before RealPay listed it has neither lock nor indicator, so there is
    // nothing to take back.
    if (std::erase(purchases, purchase) > 0) {
        ResourceLoader::IsForceNoPause = false;
        UIManager::Instance()->EndWaiting();
    }
    if (isBought) {
        // The item is shared with the catalogue, so windows see the new counts at once, before the
        // lobby's next reply.
        purchase->item->buyCount++;
        purchase->item->todayCount++;
        purchase->item->firstGiftGem = 0;
        Monitor::ChargeSuccess(purchase->orderId);
        GameUtils::SynPlayerGem();
        // When the extra queue is bought during a battle, the battle is told as well.
        if (purchase->item->itemId == EXECUTE_EXTRA_QUEUE_ID && GameUtils::IsInBattle())
            SocketWorker::Instance()->SendProtocol<LogicSycBuyArmyEventReq>({.roleId = Session::RoleId()});
    } else
        Log::Warning("{}: {}", ToText(event.code), event.msg);
    const bool isAwaited = purchase->owner && purchase->callback;
    // A failure is always shown. A success is shown only when no callback is left to do it, as
    // after Dispose.
    if (!isBought || !isAwaited) Tell(event.code);
    event.item = purchase->item;
    if (isAwaited) purchase->callback(event);
    // Raised after the callback, so the buying window has handled its result before the others
    // refresh.
    if (isBought) PurchaseArrived().Raise();
}

void PayManager::Dispose(Ref<Component> owner)
{
    std::erase_if(waitingForProducts, [&](const Question& each) { return each.owner == owner; });
    // The purchase itself goes on, since it may already be paid. Without a callback, End tells the
    // player of a success by message.
    for (const Order& purchase : purchases)
        if (purchase->owner == owner) purchase->callback = nullptr;
}

// The lobby has credited a purchase. Ways to pay that have no receipt know it from here alone.
void PayManager::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply)
{
    constexpr int32_t Nothing = -1;
    if (reply.payItemId == Nothing || !LobbySession::IsOfSession(reply) || ChannelManager::GetIsXsolla()) return;
    const auto paid = std::ranges::find_if(purchases, [&](const Order& each) {
        // Only purchases with a named way to pay are closed from here; those on the store's own
        // way end through their receipt. The match is by itemId, as the message is not searched
        // for an order id.
        return !each->payChannel.empty() && each->item->itemId == reply.payItemId;
    });
    if (paid != purchases.end()) End(Order(*paid), {.code = PayCode::Success});
    // Runs even when no purchase matched, because the lobby has credited something all the same.
    Refresh();
}

// What the player owns, and what is sold to him now.
void PayManager::Refresh()
{
    GameUtils::SynPlayerGem();
    // Asked without an owner or callback: the new catalogue arrives through the listeners and
    // CatalogueChanged.
    RequestProducts();
    PurchaseArrived().Raise();
}
