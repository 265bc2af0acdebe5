/*
 * Takes a purchase from the tap to the goods. Pay looks up the product and lets the player choose
 * or confirm where that is needed, RealPay registers an order with the pay server, and OnOrder
 * passes the order's number to the channel that takes the money. The result comes back through
 * OnPayFinished, often by way of a receipt check, or through the lobby's poll, and End closes the
 * purchase. Open purchases stay in _purchases, where results find them by order number; results
 * without a match are treated as late arrivals.
 */
#include "client/shop/pay/PayManager.h"

#include "client/core/ChannelManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/Manager.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/login/LobbySession.h"
#include "client/session/player/AfterLogin.h"
#include "client/session/reports/Monitor.h"
#include "client/shop/pay/IPayChannel.h"
#include "client/shop/pay/IStore.h"
#include "client/shop/pay/PanelOfficialPayPopup.h"
#include "client/shop/pay/PayRecords.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/shop.h"
#include "engine/Clock.h"
#include "engine/Log.h"
#include "engine/assets/Download.h"
#include "protocol/messages/ls/battletechtrees.h"
#include "protocol/messages/ls/bubble_gift.h"
#include "toolkit/design/Format.h"

#include <algorithm>

COMPONENT(PayManager);

static constexpr const char* CALLBACK_OBJECT = "PayManager";
static constexpr const char* CALLBACK_METHOD = "PayChannelCallback";
// {0} is the pay server with its scheme, {1} the id of the store's first way to pay. Init fills
// both in.
static constexpr const char* PAY_CENTER_URL_0 = "{0}/order/register";
static constexpr const char* PAY_CENTER_VALIDATE_URL_0 = "{0}/notify/{1}";
static constexpr double AnswerTime = 30;   // as long as the waiting indicator
static constexpr int32_t NothingPaid = -1; // in the lobby's poll

static const AfterLogin loggedIn([] { PayManager::Instance()->Init(); });

Ref<PayManager> PayManager::Instance()
{
    static Ref<PayManager> instance;
    return GameUtils::AddManager(instance);
}

Signal<>& PayManager::PurchaseArrived()
{
    // It lives apart from the instance, so a listener can subscribe without bringing the manager
    // into being.
    static Signal<> arrived;
    return arrived;
}

void PayManager::OnCreate()
{
    // The channels have to exist before Init, which hands them their callback after the login.
    RegistPayChannels();
    SocketWorker::AddProtListener<LobbySynPoolRep>(this, &PayManager::OnLobbySynPoolRep);
}

void PayManager::OnDestroy()
{
    for (const auto& [id, channel] : _channels)
        channel->Dispose();
}

// --- Ways to pay

void PayManager::RegistPayChannels()
{
    for (const PayChannel* way : ChannelManager::GetPayChannels()) {
        const Ref<IPayChannel> channel = Owner().Add(way->className).As<IPayChannel>();
        // A class that is no IPayChannel is left out. A purchase by that way then ends in RealPay
        // with Error_purchasedDisable.
        if (channel) _channels.emplace(way->vyqPayChannelId, channel);
    }
}

// Without a name that of the store's first way.
std::string PayManager::GetChannelId(const std::string& payChannel)
{
    for (const PayChannel* way : ChannelManager::GetPayChannels())
        if (payChannel.empty() || way->payChannel == payChannel) return way->vyqPayChannelId;
    // No channel is expected under this id, so GetChannel comes back empty for an unknown way, and
    // its callers test for that.
    return "UNKNOW";
}

Ref<IPayChannel> PayManager::GetChannel(const std::string& payChannel) const
{
    const auto found = _channels.find(GetChannelId(payChannel));
    return found == _channels.end() ? Ref<IPayChannel>() : found->second;
}

void PayManager::Init()
{
    // Servers may name a scheme: with https nobody on the way reads along.
    std::string server = Session::RoleData->_payServer;
    if (server.find("://") == server.npos) server = "http://" + server;
    _orderAddress = ui::Format(PAY_CENTER_URL_0, {server});
    _validateAddress = ui::Format(PAY_CENTER_VALIDATE_URL_0, {server, GetChannelId()});
    if (!GetChannel({})) Log::Warning("channel doesn't exist! channelId = {}", GetChannelId());
    // Init runs again after each login, so the channels must bear being initialised more than
    // once.
    for (const auto& [id, channel] : _channels)
        channel->Init(CALLBACK_OBJECT, CALLBACK_METHOD,
                      [this](PayFinishedEventArgs event) { OnPayFinished(std::move(event)); });
    // The catalogue has to know whom to ask for prices before the products are requested below.
    Catalogue::Instance()->AskForPricesAt([self = Ref(this)](const std::vector<std::string>& ids) {
        if (self) self->FetchProducts(ids);
    });
    Catalogue::Instance()->RequestProducts();
}

void PayManager::PayChannelCallback(const std::string& text)
{
    // Only the first colon divides: "5:a:b" gives 5 and "a:b", while "5" alone gives 5 and "NULL".
    // The number is read up to the colon.
    const size_t colon = text.find(':');
    const Ref<IPayChannel> channel = GetChannel({});
    if (channel)
        channel->OnPayChannelCallback(std::atoi(text.c_str()),
                                      colon == text.npos ? std::string("NULL") : text.substr(colon + 1));
}

// --- Prices

void PayManager::FetchProducts(const std::vector<std::string>& ids)
{
    if (const Ref<IPayChannel> channel = GetChannel({})) return channel->DoFetchProducts(ids);
    // Without a channel the catalogue still gets its answer, an empty list.
    Catalogue::Instance()->OnProducts({});
}

// A way to pay may know them as a text only: id:price:currency#id:price:currency
static std::vector<ProductInfo> ReadProducts(const std::string& text)
{
    std::vector<ProductInfo> products;
    for (const std::string& each : config::Split(text, '#')) {
        const std::vector<std::string> fields = config::Split(each, ':');
        // For example, "gem1:1.99:USD#gem2:5" gives one product, since the second entry has no
        // currency. priceAmountMicros stays 0, because the text doesn't carry it.
        if (fields.size() >= 3) products.push_back({fields[0], fields[1], fields[2]});
    }
    return products;
}

// --- A purchase

static void TellCode(PayCode code)
{
    Tell("PayCode_" + ToText(code));
}

// The item must not be null. The purchase is shared from here on, so the panel, the confirmation
// box and the download can each keep it alive, but it enters _purchases only in RealPay. Whoever
// closes the panel or the box before that leaves nothing to undo.
void PayManager::Pay(Shared<GemItemBean> item, int32_t count, Ref<Component> owner, Finished callback,
                     const std::string& payChannel)
{
    const auto purchase = std::make_shared<Purchase>();
    *purchase = {.item = std::move(item),
                 .count = count,
                 .owner = owner,
                 .callback = std::move(callback),
                 .payChannel = payChannel};
    const auto product = Catalogue::MapProductInfo.find(purchase->item->_waresId);
    if (product == Catalogue::MapProductInfo.end()) return End(purchase, {.code = PayCode::Error_invalidProducts});
    // This is a copy, so prices that arrive during the purchase don't change what is ordered.
    purchase->product = product->second;
    // A way named by the caller skips the choice. The confirmation box comes up only where the
    // store doesn't ask the buyer itself.
    if (!ChannelManager::GetIsOfficialPay() || !payChannel.empty())
        return IStore::Instance().AsksBuyer() ? RealPay(purchase) : AskBuyer(purchase);
    const std::string price =
        ui::Format("{0} {1}", {purchase->product.localCurrencyCode, Catalogue::ParsePrice(purchase->product)});
    UIManager::Instance()->AddPopupPanel<PanelOfficialPayPopup>()->SetData(
        purchase->item->name(), price, Session::EnterBattleData->userName(),
        [self = Ref(this), purchase](const std::string& way) {
            purchase->payChannel = way;
            if (self) self->RealPay(purchase);
        });
}

void PayManager::AskBuyer(const Order& purchase)
{
    const GemItemBean& item = *purchase->item;
    // Only gems get their amount behind the name; the other goods are shown by name and price.
    const std::string gems =
        item.type == Catalogue::Gem ? ": " + UtilityTools::GetFormatNum(Catalogue::GemsOf(item)) : "";
    Confirm(this, "MESSAGE_BOX_TITLE", item.name() + gems + "\n" + Catalogue::PriceText(item),
            [this, purchase] { RealPay(purchase); });
}

// False while the same is being bought. The store's own way always ends; of another the client may never hear again.
bool PayManager::CheckLastByItemTime(const GemItemBean& item)
{
    constexpr float TicksInSecond = 1e7f;
    // The switch counts in ticks of a ten-millionth of a second: 300000000 means 30 seconds, and
    // the default comes to 60.
    const double wait = GameUtils::Switch("order_waiteTime", 60 * TicksInSecond) / TicksInSecond;
    return std::ranges::none_of(_purchases, [&](const Order& each) {
        // An empty payChannel keeps a purchase open whatever its age. With a named way and the
        // default wait, one started 59 seconds ago still blocks the same goods, and one started 60
        // seconds ago no longer does.
        const bool isOpen = each->payChannel.empty() || Clock::RealNow() - each->startedAt < wait;
        return isOpen && each->item->_waresId == item._waresId;
    });
}

void PayManager::RealPay(const Order& purchase)
{
    const GemItemBean& item = *purchase->item;
    const ProductInfo& product = purchase->product;
    // This has to come before the purchase joins the list, or it would find itself there and be
    // refused.
    if (!CheckLastByItemTime(item)) return End(purchase, {.code = PayCode::Error_requestOrder_tooOften});
    purchase->channel = GetChannel(purchase->payChannel);
    if (!purchase->channel) return End(purchase, {.code = PayCode::Error_purchasedDisable});
    purchase->startedAt = Clock::RealNow();
    _purchases.push_back(purchase);
    // End sets this back when the last open purchase has left the list.
    ResourceLoader::IsForceNoPause = true;
    const bool mayTakeLong = ChannelManager::GetIsGoogle() || ChannelManager::GetIsXsolla();
    // The purchase holds the indicator itself, and End takes it down by clearing the step.
    purchase->step = Waiting(mayTakeLong ? UIWaitingEndType::Never : UIWaitingEndType::Close);
    const auto& role = *Session::EnterBattleData;
    const PayOrderReq order{.user_id = std::to_string(role.userId),
                            .pay_channel_id = GetChannelId(purchase->payChannel),
                            .currency = product.localCurrencyCode,
                            .price = Catalogue::ParsePrice(product),
                            .item_id = item.itemId,
                            .app_id = ChannelManager::GetPayAppID(purchase->payChannel),
                            .role_id = std::to_string(role.roleId),
                            .var_str2 = item.name()};
    // The order is copied into the answer's function because the channel needs it again in DoPay,
    // next to the server's reply.
    Download::PostJson(_orderAddress, order.ToJson(),
                       {.timeout = AnswerTime, .headers = {{"Accept", "application/json"}}},
                       [self = Ref(this), purchase, order](Download& reply) {
                           if (self) self->OnOrder(purchase, order, reply);
                       });
}

void PayManager::OnOrder(const Order& purchase, const PayOrderReq& order, Download& reply)
{
    if (!reply.Error().empty())
        return End(purchase, {.code = PayCode::Error_requestOrder_www, .msg = "#RequestOrder:" + reply.Error()});
    // A body that can't be read counts as a blank answer. Success without an order number is a
    // failure too, since no later result could be matched to it.
    const auto answer = PayOrderRes::Read(reply.Body()).value_or(PayOrderRes());
    if (answer.state_code != PayOrderRes::SUCCESS || answer.order_id.empty()) {
        // The server's codes from -4 to -1 are taken over as they are, so -2 becomes
        // Error_requestOrder_tooOften. The value -5 is kept for a server that wasn't reached; from
        // the server itself it turns into Error_requestOrder_other, as do -9 or 7.
        const bool isNamed =
            answer.state_code < 0 && answer.state_code >= static_cast<int32_t>(PayCode::Error_requestOrder_other);
        return End(purchase, {.code = isNamed ? PayCode(answer.state_code) : PayCode::Error_requestOrder_other,
                              .msg = answer.message});
    }
    // The number must be stored before DoPay, because a channel may report at once and
    // OnPayFinished finds the purchase by it.
    purchase->orderId = answer.order_id;
    const GemItemBean& item = *purchase->item;
    std::string ways;
    if (const AppChannel* store = ChannelManager::GetAppChannel()) ways = store->payChannel;
    Monitor::ChargeRequest(answer.order_id, item._waresId, order.price, order.currency, Catalogue::GemsOf(item), ways);
    purchase->channel->DoPay(item._waresId, purchase->count, answer.order_id, {order, answer});
}

void PayManager::RequestValidateTransaction(const Receipt& receipt)
{
    // A receipt handed in again while its order is being checked is dropped. OnValidated takes the
    // order off the list, so it can be shown again after that.
    if (std::ranges::find(_validating, receipt.orderId) != _validating.end()) return;
    _validating.push_back(receipt.orderId);
    const PayTransactionValidateReq request{.orderId = receipt.orderId, .verify_data = receipt.verify_data};
    const std::string role = receipt.roleId.empty() ? std::to_string(Session::RoleId()) : receipt.roleId;
    Download::PostForm(_validateAddress, {{"protocol", request.ToJson()}, {"roleId", role}}, {.timeout = AnswerTime},
                       [self = Ref(this), receipt](Download& reply) {
                           if (self) self->OnValidated(receipt, reply);
                       });
}

void PayManager::OnValidated(const Receipt& receipt, Download& reply)
{
    // Done first, so that the channel may hand in the same receipt again from within
    // DoFinishTransaction.
    std::erase(_validating, receipt.orderId);
    const auto answer = PayTransactionValidateRes::Read(reply.Body());
    // There are three outcomes: accepted, refused by a readable answer, and unknown after a failed
    // download or an unreadable body. Only the second is a verdict against the receipt.
    const bool isKnown = reply.Error().empty() && answer;
    const bool isAccepted = isKnown && answer->state_code == PayTransactionValidateRes::SUCCESS;
    const bool usesOwn = GameUtils::Switch("useClientPayTransactionId", false) && !receipt.userData.empty();
    using Verdict = IPayChannel::Verdict;
    if (const Ref<IPayChannel> channel = GetChannel({}))
        channel->DoFinishTransaction(receipt.orderId, usesOwn || !isKnown ? receipt.userData : answer->transaction_id,
                                     isAccepted ? Verdict::Accepted
                                     : isKnown  ? Verdict::Refused
                                                : Verdict::Unknown);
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
    if (event.code == PayCode::Products) {
        // This form of any_cast gives null when the state holds something else or nothing, and the
        // products are then read from the message.
        const auto* listed = std::any_cast<std::vector<ProductInfo>>(&event.state);
        return Catalogue::Instance()->OnProducts(listed ? *listed : ReadProducts(event.msg));
    }
    const auto purchase = std::ranges::find(_purchases, event.orderId, [](const Order& each) { return each->orderId; });
    // Purchases still waiting for their order have an empty number, so an event without one would
    // match them by mistake; hence the first test. End gets a copy of the pointer because it
    // erases the list's own element, which a reference would still point to.
    if (!event.orderId.empty() && purchase != _purchases.end()) return End(Order(*purchase), std::move(event));
    // An order of an earlier run, or one that the player was told to be patient about.
    TellCode(event.code == PayCode::Success ? PayCode::Success_storingPurchase : event.code);
    if (event.code != PayCode::Success) return;
    Catalogue::Instance()->RequestProducts();
    // The item of such a late purchase isn't known here, so no item number can be passed on.
    OnArrived(NothingPaid);
}

// Closes a purchase, whether or not it ever reached the list: for one refused early the erase
// finds nothing. The caller must pass a pointer of its own, not a reference into _purchases.
void PayManager::End(const Order& purchase, PayFinishedEventArgs event)
{
    const bool isBought = event.code == PayCode::Success;
    // The purchase leaves the list before the callback runs, so the callback may buy the same
    // goods again without being told that it is too often.
    std::erase(_purchases, purchase);
    ResourceLoader::IsForceNoPause = !_purchases.empty();
    purchase->step = {};
    if (isBought) {
        // The item is brought up to date before the callback, which therefore sees the new counts
        // and the spent bonus.
        purchase->item->buyCount++;
        purchase->item->todayCount++;
        purchase->item->firstGiftGem = 0;
        Catalogue::Instance()->OnPaid(purchase->item);
        Monitor::ChargeSuccess(purchase->orderId);
    } else
        Log::Warning("{}: {}", ToText(event.code), event.msg);
    // Also a success, when no window waits for it any more.
    const bool isAwaited = purchase->owner && purchase->callback;
    // Failures are told in each case. A success is told only when nobody is waiting for it, as the
    // callback can show it otherwise.
    if (!isBought || !isAwaited) TellCode(event.code);
    event.item = purchase->item;
    if (isAwaited) purchase->callback(event);
    if (!isBought) return;
    Catalogue::Instance()->RequestProducts(); // others may be on offer now
    OnArrived(purchase->item->itemId);
}

void PayManager::Dispose(Ref<Component> owner)
{
    // Only the callback is dropped. The purchase itself goes on, and End then tells the player of
    // a success by message.
    for (const Order& purchase : _purchases)
        if (purchase->owner == owner) purchase->callback = nullptr;
}

// The lobby has credited a purchase. Ways to pay that have no receipt know it from here alone.
void PayManager::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply)
{
    // Polls that report no payment and replies that belong to another session are ignored.
    if (reply.payItemId == NothingPaid || !LobbySession::IsOfSession(reply)) return;
    const auto paid = std::ranges::find_if(_purchases, [&](const Order& each) {
        // Only a way chosen by name is ended from here, and none with Xsolla; the others end
        // through OnPayFinished. The list is in order of starting, so of several purchases of the
        // same item the oldest is taken.
        return !ChannelManager::GetIsXsolla() && !each->payChannel.empty() && each->item->itemId == reply.payItemId;
    });
    if (paid != _purchases.end()) End(Order(*paid), {.code = PayCode::Success});
    // These two run even when no open purchase matched. After a match End has already done the
    // same, so listeners of PurchaseArrived must bear being called twice.
    Catalogue::Instance()->RequestProducts();
    OnArrived(reply.payItemId);
}

static void TellBattle(int32_t itemId)
{
    if (itemId == Catalogue::EXECUTE_EXTRA_QUEUE_ID)
        SocketWorker::Instance()->SendProtocol<LogicSycBuyArmyEventReq>({.roleId = Session::RoleId()});
    // The two tests are independent, so an item can set off both messages. An item number without
    // a row sends no gift refresh.
    const PayPrototype* row = Config<TPayPrototype>().Get(itemId);
    if (row && row->type == Catalogue::Battle_gift)
        SocketWorker::Instance()->SendProtocol<RefreshGiftReq>({.goodsId = itemId});
}

// What the player owns is asked for anew, and whoever shows it hears of it. What was bought for battles is there in the
// running one at once.
void PayManager::OnArrived(int32_t itemId)
{
    GameUtils::SynPlayerGem();
    if (GameUtils::IsInBattle()) TellBattle(itemId);
    // Raised last, after the requests for gems and for the battle have gone out.
    PurchaseArrived().Raise();
}
