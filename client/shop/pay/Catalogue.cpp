/*
 * Joins the lobby's list of items with the store's prices, and answers what an item costs, what it
 * brings and whether the role may have it. RequestProducts asks the lobby, whose reply fills
 * _catalogue and the item map. If a price is lacking, FetchProducts asks the store, and OnProducts
 * then cuts the map down to items that are free or priced. Waiting pages are told, and Changed is
 * raised for everybody else. The static queries read the shared maps, so they reflect the last
 * answers.
 */
#include "client/shop/pay/Catalogue.h"

#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/RoleManager.h"
#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/session/cheats/Cheater.h"
#include "client/shop/pay/Offers.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/Lists.h"
#include "config/tables/shop.h"

#include <fmt/format.h>

#include <algorithm>

COMPONENT(Catalogue);

Map<int32_t, Shared<GemItemBean>> Catalogue::MapGemItemBean;
std::map<std::string, ProductInfo> Catalogue::MapProductInfo;
Map<int32_t, int64_t> Catalogue::GiftEndTimes;
int64_t Catalogue::catalogueTime = 0;

// Items that are more than their gems and gold.
enum SpecialItem { GEM_MONTH_CARD_ID = 0, GOLD_MONTH_CARD_ID = 11 };

Ref<Catalogue> Catalogue::Instance()
{
    static Ref<Catalogue> instance;
    return GameUtils::AddRoleManager(instance);
}

Signal<>& Catalogue::Changed()
{
    static Signal<> changed;
    return changed;
}

void Catalogue::OnCreate()
{
    // Static members outlive the component; without this a new one would go on with the items of
    // the one before.
    MapGemItemBean.clear();
    MapProductInfo.clear();
    GiftEndTimes.clear();
    SocketWorker::AddProtListener<GetGemShopRep>(this, &Catalogue::OnGetGemShopRep);
    SocketWorker::AddProtListener<LobbyGiftInfoListRep>(this, &Catalogue::OnLobbyGiftInfoListRep);
}

// --- What there is

void Catalogue::RequestProducts(Ref<SkeinPanel> page, std::function<void()> told)
{
    // What they say decides which gift bags there are.
    AskQuietly<LobbyGiftInfoListReq, LobbyGiftInfoListRep>(this);
    if (!page) return AskQuietly<GetGemShopReq, GetGemShopRep>(this);
    _waitingForProducts.push_back({page, std::move(told)});
    // Runs after an answer and after a failure alike. During a store fetch it does nothing,
    // because OnProducts tells the pages once the prices are there.
    const auto tell = [self = Ref(this)] {
        if (self && !self->_isFetching) self->TellProducts();
    };
    AskToShow<GetGemShopReq, GetGemShopRep>(
        page.Get(), {}, [tell](const auto&) { tell(); }, tell);
}

void Catalogue::OnGetGemShopRep(const GetGemShopRep::Data& reply)
{
    _catalogue = reply.gemItems;
    std::ranges::stable_sort(_catalogue, {}, [](const auto& item) { return item->itemId; });
    catalogueTime = ServerClock::Now();
    // Takes the old map away, so that items the lobby no longer lists drop out, while those still
    // listed can be found in it below.
    const auto shown = std::exchange(MapGemItemBean, {});
    for (auto& item : _catalogue) {
        const auto paid = _paid.find(item->itemId);
        // Soon after a payment the lobby may still send the old count. With 3 bought here and 2 in
        // the reply, the 3 is kept along with its count for today, and firstGiftGem is cleared so
        // that GemsOf goes over to giftGem.
        if (paid != _paid.end() && item->buyCount < paid->second->buyCount) {
            item->buyCount = paid->second->buyCount;
            item->todayCount = paid->second->todayCount;
            item->firstGiftGem = 0;
        }
        // Windows go on with the items that they have.
        if (const auto* known = shown.Get(item->itemId)) {
            **known = *item;
            item = *known;
        }
        MapGemItemBean[item->itemId] = item;
    }
    const bool allKnown = std::ranges::all_of(
        _catalogue, [](const auto& item) { return IsFree(*item) || MapProductInfo.contains(item->_waresId); });
    // One missing price is enough to fetch them all. Changed is then raised by OnProducts instead
    // of here.
    if (!allKnown) return FetchProducts();
    Changed().Raise();
}

void Catalogue::OnPaid(const Shared<GemItemBean>& item)
{
    constexpr double Minute = 60;
    _paid[item->itemId] = item;
    // From then on the lobby's own counts stand again.
    After(Minute, [this, id = item->itemId] { _paid.erase(id); });
}

bool Catalogue::IsPaid(ProductType type, int32_t product) const
{
    return std::ranges::any_of(
        _paid, [&](const auto& each) { return each.second->type == type && each.second->productId == product; });
}

void Catalogue::OnLobbyGiftInfoListRep(const LobbyGiftInfoListRep::Data& reply)
{
    // The reply replaces the former list: a gift that is missing from it no longer has an end
    // time, and IsOffered refuses it if its status depends on one.
    GiftEndTimes.clear();
    for (const auto& gift : reply.gifts)
        GiftEndTimes[gift->id] = gift->time;
    Changed().Raise();
}

// For developers without a store: what the lobby says.
static std::vector<ProductInfo> MakeDebugProducts()
{
    std::vector<ProductInfo> products;
    // The map still holds the lobby's full list here, as OnProducts cuts it down only afterwards.
    for (const auto& [id, item] : Catalogue::MapGemItemBean)
        products.push_back({item->_waresId, fmt::format("{}", item->price), "CNY"});
    return products;
}

void Catalogue::FetchProducts()
{
    // Set first, because OnProducts may run within this very call, for debugging or without a
    // store, and has to clear it.
    _isFetching = true;
    if (Cheater::GetValue(Cheater::KEY_ShowDebugLogin)) return OnProducts(MakeDebugProducts());
    std::vector<std::string> ids;
    // Several items may share one waresId; the store is asked for it once.
    for (const auto& item : _catalogue)
        if (!IsFree(*item) && std::ranges::find(ids, item->_waresId) == ids.end()) ids.push_back(item->_waresId);
    if (_askStore) return _askStore(ids);
    OnProducts({});
}

void Catalogue::OnProducts(const std::vector<ProductInfo>& products)
{
    _isFetching = false;
    MapProductInfo.clear();
    for (const ProductInfo& product : products)
        MapProductInfo[product.id] = product;
    // The store may know more than the last time.
    MapGemItemBean.clear();
    for (const auto& item : _catalogue)
        if (IsFree(*item) || MapProductInfo.contains(item->_waresId)) MapGemItemBean[item->itemId] = item;
    TellProducts();
    Changed().Raise();
}

void Catalogue::TellProducts()
{
    // The list is emptied first, so a page that asks again from `told` waits for the next answer
    // instead of changing the list under this loop.
    for (const Question& each : std::exchange(_waitingForProducts, {}))
        if (each.page) RunStep(each.told);
}

std::vector<Shared<GemItemBean>> Catalogue::GetGemItemsByType(ProductType type)
{
    std::vector<Shared<GemItemBean>> items;
    for (const auto& [id, item] : MapGemItemBean)
        if (item->type == type) items.push_back(item);
    return items;
}

// --- What it costs

bool Catalogue::IsFree(const GemItemBean& item)
{
    // The table's price goes before the lobby's, which counts only for items without a row.
    const PayPrototype* row = Config<TPayPrototype>().Get(item.itemId);
    return (row ? row->price : item.price) <= 0;
}

std::string Catalogue::PriceText(const GemItemBean& item)
{
    if (IsFree(item)) return Localization::Get("FREE_GIFTBAG_BUY");
    const auto product = MapProductInfo.find(item._waresId);
    // No text while the store hasn't named a price.
    if (product == MapProductInfo.end()) return {};
    return product->second.localCurrencyCode + " " + product->second.localPrice;
}

double Catalogue::ParsePrice(const ProductInfo& product)
{
    // The exact amount is preferred: 4990000 micros are 4.99. Zero means that none was given, as
    // with the debug products, and then the text is read.
    if (product.priceAmountMicros != 0) return static_cast<double>(product.priceAmountMicros) / 1e6;
    std::string digits = product.localPrice;
    // "1,234.50" has to become "1234.50", as strtod would stop at the comma and return 1.
    std::erase(digits, ',');
    const double price = std::strtod(digits.c_str(), nullptr);
    // These stores write the price in hundredths.
    constexpr double MostPlain = 150;
    const bool isHundredth =
        GameUtils::Switch("localCurrencyCode", std::string("EUR")).find(product.localCurrencyCode) != std::string::npos;
    // For a currency named in the switch, 499 is read as 4.99, while 150 and less are taken as
    // they stand.
    return isHundredth && price > MostPlain ? price / 100 : price;
}

// --- What it brings

int32_t Catalogue::GemsOf(const GemItemBean& item)
{
    // The first bonus replaces the usual one and isn't added to it: 100 gems with firstGiftGem 100
    // and giftGem 10 make 200, and 110 once firstGiftGem is 0.
    return item.gem + (item.firstGiftGem != 0 ? item.firstGiftGem : item.giftGem);
}

std::vector<ShowInfo> Catalogue::ReadGoods(const std::string& text)
{
    std::vector<ShowInfo> goods;
    // A part that isn't exactly two numbers is skipped: "5|2;7" yields only the id 5 with the
    // count 2.
    for (const std::string& each : config::Split(text, ';'))
        if (const std::vector<int32_t> pair = config::ReadInts(each, '|'); pair.size() == 2)
            goods.push_back({.id = pair[0], .num = pair[1]});
    return goods;
}

// A check server knows no special items.
static ShowInfo GetCurrency(const GemItemBean& item)
{
    const bool isPlain = Session::RoleData && Session::RoleData->isCheckServer;
    if (!isPlain && item.itemId == GEM_MONTH_CARD_ID && item.gem > 0)
        return {
            .id = GT_DIAMOND, .num = Catalogue::GemsOf(item), .msg = Localization::Get("PayStore_Tip_MailMonthCard")};
    if (!isPlain && item.itemId == GOLD_MONTH_CARD_ID && item.gold > 0)
        return {.id = GT_GOLD, .num = item.gold, .msg = Localization::Get("PayStore_Tip_MailMonthCardgold")};
    if (!isPlain && item.itemId == Catalogue::EXECUTE_EXTRA_QUEUE_ID) return {.id = GT_EXEQUEUE, .num = 1};
    // Without gems the item counts as gold, even if that is 0 as well; GetGoods leaves out such an
    // empty amount.
    if (item.gem < 1) return {.id = GT_GOLD, .num = item.gold};
    return {.id = GT_DIAMOND, .num = Catalogue::GemsOf(item)};
}

std::vector<ShowInfo> Catalogue::GetGoods(const GemItemBean& item)
{
    if (item.type == monthCard) {
        const Monthcard* card = Config<TMonthcard>().Get(item.productId);
        return card ? ReadGoods(card->currentReward()) : std::vector<ShowInfo>();
    }
    const LobbyGiftbag* bag = GetGiftBag(item);
    std::vector<ShowInfo> goods;
    // Reached by items that are no gift bag and by bags that the table doesn't know.
    if (!bag) {
        if (const ShowInfo bought = GetCurrency(item); bought.num > 0) goods.push_back(bought);
        return goods;
    }
    for (const auto& [id, count] : bag->Goods())
        if (id > 0) goods.push_back({.id = id, .num = count});
    for (const int32_t officer : config::ReadInts(bag->officerIds(), '|'))
        if (officer > 0) goods.push_back({.id = officer, .num = 1, .type = ShowInfo::InfoType::Officer});
    for (const auto& chosen : item.customGoodsList)
        goods.push_back({.id = chosen->goodsId, .num = chosen->goodsNum});
    return goods;
}

// --- Whether the role can have it

bool Catalogue::CanBuyMore(const GemItemBean& item)
{
    const LobbyGiftbag* bag = GetGiftBag(item);
    // Bags compare buyCount with their limit, other items todayCount. With a limitNum of 3, a
    // todayCount of 2 still passes and 3 does not; 0 or a missing row means no limit.
    if (bag) return IsFree(item) || item.buyCount < bag->limitSingleCount;
    const PayPrototype* row = Config<TPayPrototype>().Get(item.itemId);
    return !row || row->limitNum == 0 || item.todayCount < row->limitNum;
}

int64_t Catalogue::GetEndTime(const GemItemBean& item)
{
    // timeLeft counts from the lobby's reply. Added to the present time instead, the end would
    // move on with each call.
    return item.timeLeft > 0 ? catalogueTime + item.timeLeft : 0;
}

bool Catalogue::IsMonthCard(const GemItemBean& item)
{
    return item.itemId == GEM_MONTH_CARD_ID || item.itemId == GOLD_MONTH_CARD_ID;
}

const LobbyGiftbag* Catalogue::GetGiftBag(const GemItemBean& item)
{
    // The type has to be tested first: in other items productId belongs to another table, such as
    // that of the month cards.
    const bool isBag = item.type == Lobby_gift || item.type == FreeGift;
    return isBag ? Config<TLobbyGiftbag>().Get(item.productId) : nullptr;
}

// Some bags are sold to those who have bought another one.
static bool HasBoughtBag(int32_t id)
{
    const auto bags = Catalogue::GetGemItemsByType(Catalogue::Lobby_gift);
    const auto bag = std::ranges::find(bags, id, [](const auto& each) { return each->productId; });
    // A bag that isn't on sale does not stand in the way, and neither does an id that names none.
    // Only a listed bag with a buyCount of 0 blocks the one that follows it.
    return bag == bags.end() || (*bag)->buyCount > 0;
}

bool Catalogue::IsOffered(const LobbyGiftbag* row)
{
    enum { Never = -1, WhileToldSo = 2 }; // its status
    if (!row || row->status == Never || row->roleLevel > Session::RoleData->level) return false;
    const int64_t* end = GiftEndTimes.Get(row->id);
    // Only this status depends on the lobby's list: the bag needs an entry there whose end hasn't
    // passed. For others the end time isn't looked at.
    if (row->status == WhileToldSo && (!end || *end < ServerClock::Now())) return false;
    return HasBoughtBag(row->preGiftBagId) && GameUtils::IsGiftBagBetweenLimiteTime(*row);
}

std::vector<Shared<GemItemBean>> Catalogue::GetGiftBags()
{
    std::vector<Shared<GemItemBean>> bags = GetGemItemsByType(FreeGift);
    std::ranges::copy(GetGemItemsByType(Lobby_gift), std::back_inserter(bags));
    // This also removes bags without a row, which the sort below relies on when it reads pri
    // through the pointer.
    std::erase_if(bags, [](const auto& bag) { return !IsOffered(GetGiftBag(*bag)); });
    // Lowest pri first. The sort is stable, so among equals the free bags stay in front.
    std::ranges::stable_sort(bags, {}, [](const auto& bag) { return GetGiftBag(*bag)->pri; });
    return bags;
}
