/*
 * Keeps the role's limited offers, those of the lobby and those of the battle in separate lists,
 * and handles reading and buying them. Received lists pass through Take, which drops what can't be
 * sold; the getters then work on a merged, unexpired and sorted copy. Purchases go through the
 * store or a request to the server, and both ways end in OnBought. Views follow along through the
 * signals for list, read mark and purchase.
 */
#include "client/events/offers/ConditionGiftManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/RoleManager.h"
#include "client/core/time/ServerClock.h"
#include "client/session/battlefield/GameDataManager.h"
#include "client/session/login/LobbySession.h"
#include "client/session/player/AfterLogin.h"
#include "client/session/player/RemindType.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/PayManager.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/shop.h"

#include <algorithm>

// Whoever goes straight back into his battle asks there. The manager hears of it.
static const AfterLogin offers([] {
    // Comes before the check, so that the manager exists and listens in a battle too.
    const auto manager = ConditionGiftManager::Instance();
    if (!GameDataManager::IsInBattle()) manager->OnConditionGiftReq(true);
});

static constexpr int32_t CostOfStore = 3; // ConditionGiftpackage.costType

// Null for an unknown id. Code below that dereferences the result at once relies on Take having
// let in just offers with a row.
static const ConditionGiftpackage* RowOf(int32_t giftId)
{
    return Config<TConditionGiftpackage>().Get(giftId);
}

Ref<ConditionGiftManager> ConditionGiftManager::Instance()
{
    static Ref<ConditionGiftManager> instance;
    return GameUtils::AddRoleManager(instance);
}

void ConditionGiftManager::OnCreate()
{
    using This = ConditionGiftManager;
    SocketWorker::AddProtListener<LobbySynPoolRep>(this, &This::OnLobbySynPoolRep);
    SocketWorker::AddProtListener<EnterBattleFromLobbyRep>(this, &This::OnEnterBattleFromLobbyRep);
    SocketWorker::AddProtListener<LobbyConditionGiftRes>(this, &This::OnLobbyConditionGiftRes);
    SocketWorker::AddProtListener<LogicConditionGiftRes>(this, &This::OnLogicConditionGiftRes);
    SocketWorker::AddProtListener<LobbyConditionGiftReadRes>(this, &This::OnLobbyConditionGiftReadRes);
    SocketWorker::AddProtListener<LogicConditionGiftReadRes>(this, &This::OnLogicConditionGiftReadRes);
}

// --- What is on offer

void ConditionGiftManager::OnConditionGiftReq(bool isLobby)
{
    if (isLobby) return AskQuietly<LobbyConditionGiftReq, LobbyConditionGiftRes>(this);
    // Emptied before the request, so the old offers don't stand in while the answer is on its way.
    _battleGiftInfoList.clear(); // of the last battle
    SocketWorker::Instance()->SendProtocol<LogicConditionGiftReq>({});
}

void ConditionGiftManager::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply)
{
    const uint8_t* hasNews = reply.remindMap.Get(static_cast<int32_t>(RemindType::ConditionPackage));
    // The entry may be absent or zero; neither leads to a request.
    if (LobbySession::IsOfSession(reply) && hasNews && *hasNews) OnConditionGiftReq(true);
}

// What no table knows can be neither shown nor bought. What has just been paid for is listed until it is credited.
static bool IsForSale(const ConditionGiftInfo& offer)
{
    const ConditionGiftpackage* row = RowOf(offer.id);
    return row && (row->costType != CostOfStore || !Catalogue::Instance()->IsPaid(row->costVaule));
}

// Replaces the whole list and raises the signal even if nothing is left. The two arguments must
// not be the same list, as the first is cleared before the second is read.
void ConditionGiftManager::Take(Offers& offers, const Offers& received)
{
    offers.clear();
    std::ranges::copy_if(received, std::back_inserter(offers), [](const auto& offer) { return IsForSale(*offer); });
    _conditionGiftListChange.Raise();
}

int64_t ConditionGiftManager::GetEndTime(const ConditionGiftInfo& offer)
{
    // In milliseconds, and 64 bits wide so that the product is too: 40,000 minutes are 2.4 billion
    // milliseconds, more than 32 bits hold with a sign. An offer of 30 minutes ends 1,800,000
    // after its start.
    constexpr int64_t Minute = 60'000;
    return offer.startTime + RowOf(offer.id)->duration * Minute;
}

// Expired offers are left out on reading and stay in the stored lists. An offer that ends exactly
// now is already over. The id breaks ties, so offers with the same end keep a fixed order.
ConditionGiftManager::Offers ConditionGiftManager::GetConditionGiftList() const
{
    Offers offers = _lobbyGiftInfoList;
    if (GameUtils::IsInBattle()) offers.insert(offers.end(), _battleGiftInfoList.begin(), _battleGiftInfoList.end());
    const int64_t now = ServerClock::Now();
    std::erase_if(offers, [now](const auto& offer) { return GetEndTime(*offer) <= now; });
    std::ranges::sort(offers, {}, [](const auto& offer) { return std::pair(GetEndTime(*offer), offer->id); });
    return offers;
}

Shared<ConditionGiftInfo> ConditionGiftManager::GetConditionGiftShortest() const
{
    const Offers offers = GetConditionGiftList();
    // The list is sorted by end time, so the first is the one that ends soonest.
    return offers.empty() ? nullptr : offers.front();
}

ConditionGiftManager::Offers ConditionGiftManager::GetNoticeConditionGift() const
{
    Offers offers = GetConditionGiftList();
    std::erase_if(offers, [](const auto& offer) { return RowOf(offer->id)->noticeType != 1; });
    return offers;
}

// Goes by the filtered list, so an expired offer counts as not there, and a battle's offer counts
// just during a battle.
bool ConditionGiftManager::IsHaveGift(int32_t giftId) const
{
    return std::ranges::any_of(GetConditionGiftList(), [giftId](const auto& offer) { return offer->id == giftId; });
}

// The field works against its name: 0 means not yet read, and MarkRead sets it to 1.
bool ConditionGiftManager::IsNewConditionGift(int32_t giftId) const
{
    return std::ranges::any_of(GetConditionGiftList(),
                               [giftId](const auto& offer) { return offer->id == giftId && offer->isNew == 0; });
}

bool ConditionGiftManager::IsHaveNewGift() const
{
    return std::ranges::any_of(GetConditionGiftList(), [](const auto& offer) { return offer->isNew == 0; });
}

// --- What the player does with it

// In a battle the lobby's offers stand beside those of the battle.
bool ConditionGiftManager::IsLobbyGift(int32_t giftId)
{
    constexpr int32_t OfLobby = 2;
    const ConditionGiftpackage* row = RowOf(giftId);
    // In the lobby the id doesn't matter. Elsewhere the row's type decides, and an unknown id goes
    // to the battle.
    return GameUtils::IsInLobby() || (row && row->type == OfLobby);
}

void ConditionGiftManager::OnConditionGiftReadReq(int32_t conditionGiftId)
{
    // Stops repeated requests for an offer that is already marked. The mark isn't set here but in
    // MarkRead.
    if (!IsNewConditionGift(conditionGiftId)) return;
    if (IsLobbyGift(conditionGiftId))
        LobbyRequest<LobbyConditionGiftReadReq>({.id = conditionGiftId});
    else
        SocketWorker::Instance()->SendProtocol<LogicConditionGiftReadReq>({.id = conditionGiftId});
}

// Writes through the shared pointers, so copies of the list see the mark too, although the list
// itself is const.
bool ConditionGiftManager::MarkRead(const Offers& offers, int32_t giftId)
{
    bool isMarked = false;
    for (const auto& offer : offers)
        if (offer->id == giftId) offer->isNew = isMarked = true;
    return isMarked;
}

void ConditionGiftManager::OnRead(int32_t giftId)
{
    // Both calls run before the test; joined directly by || the second would be skipped whenever
    // the first found something.
    const bool inLobby = MarkRead(_lobbyGiftInfoList, giftId), inBattle = MarkRead(_battleGiftInfoList, giftId);
    if (inLobby || inBattle) _conditionGiftReadChange.Raise();
}

void ConditionGiftManager::OnConditionGiftBuyReq(int32_t giftId)
{
    constexpr int32_t OfferIsOver = 708;
    // Also ensures that the row read next exists, since listed offers have one.
    if (!IsHaveGift(giftId)) return ErrCodeManager::ShowServerError(OfferIsOver);
    if (RowOf(giftId)->costType == CostOfStore) {
        const auto item = GetStoreItem(giftId);
        if (!item) return;
        return PayManager::Instance()->CheckPay(item, 1, Ref(this), [this, giftId](const PayFinishedEventArgs& paid) {
            // Any other outcome of the payment leaves the offer in the list.
            if (paid.code == PayCode::Success) OnBought(giftId);
        });
    }
    const auto bought = [this, giftId](const auto&) { OnBought(giftId); };
    if (IsLobbyGift(giftId))
        Ask<LobbyConditionGiftBuyReq, LobbyConditionGiftBuyRes>(this, {.id = giftId}, bought);
    else
        Ask<LogicConditionGiftBuyReq, LogicConditionGiftBuyRes>(this, {.id = giftId}, bought);
}

// Null if the id is unknown, if the offer isn't paid through the store, or if the catalogue has no
// such item.
Shared<GemItemBean> ConditionGiftManager::GetStoreItem(int32_t giftId)
{
    const ConditionGiftpackage* row = RowOf(giftId);
    if (!row || row->costType != CostOfStore) return nullptr;
    const auto* item = Catalogue::MapGemItemBean.Get(row->costVaule);
    return item ? *item : nullptr;
}

void ConditionGiftManager::OnBought(int32_t giftId)
{
    // First, so that the window closes before the next offer would show in it and count as seen.
    _conditionGiftBuySuccess.Raise(giftId);
    // Taken out locally, without waiting for a new list.
    RemoveConditionGiftById(giftId);
    std::vector<ShowInfo> received;
    for (const auto& [id, count] : config::ReadGoods(RowOf(giftId)->reward(), '|', '_'))
        received.push_back({.id = id, .num = count});
    // A reward that yields no goods opens no window.
    if (!received.empty()) UIManager::Instance()->ShowGoodsResultShowDialog(std::move(received));
    GameUtils::SynPlayerGem();
}

void ConditionGiftManager::RemoveConditionGiftById(int32_t giftId)
{
    const auto isIt = [giftId](const auto& offer) { return offer->id == giftId; };
    // The sum makes both lists get searched, and the signal is raised once, if at least one offer
    // went.
    if (std::erase_if(_lobbyGiftInfoList, isIt) + std::erase_if(_battleGiftInfoList, isIt) > 0)
        _conditionGiftListChange.Raise();
}
