/*
 * Lists the officers on sale, works out what each costs this role and starts the purchase. What is
 * owned is gathered in _owned from the lobby's reply, from the catalogue's payments and from
 * purchases made here. UpdateView filters and sorts the config table and asks OfferOf for each
 * officer's price; the rows send clicks back to ShowDetail and Buy. Both ways of buying end in
 * OnBought, which marks the officer as owned and redraws.
 */
#include "client/shop/officers/PanelOfficersShopMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/ServerDate.h"
#include "client/core/time/UtilityTools.h"
#include "client/officers/OfficerStore.h"
#include "client/officers/PanelOfficerDetailMain.h"
#include "client/officers/PanelOfficerMain.h"
#include "client/session/player/RoleProgress.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/officer.h"
#include "engine/Log.h"

#include <algorithm>

PANEL(PanelOfficersShopMain, nodes(GItemList), clicks(), controllers(Tips));

void PanelOfficersShopMain::Start()
{
    Catalogue::Changed().Add(this, [this] { TryUpdateView(); });
    // The rows compare their price with the purse, so they must be drawn again when it changes.
    PlayerState::PurseChanged().Add(this, [this] { TryUpdateView(); });
    SetProtocol();
    SkeinPanel::SetData();
    SetStart();
}

void PanelOfficersShopMain::SendProtocol()
{
    AskToShow<LobbyOfficerReq, LobbyOfficerRep>(this, {}, &PanelOfficersShopMain::OnLobbyOfficerRep);
}

// Entries are added or replaced but never removed. A reply that has the officer replaces the bare
// entry that OnBought made for him.
void PanelOfficersShopMain::OnLobbyOfficerRep(const LobbyOfficerRep::Data& reply)
{
    // Who has just been bought stays: the lobby may not have credited him yet.
    for (const auto& officer : reply.officerList)
        _owned.insert_or_assign(officer->id, officer);
    // Must follow the loop above: OnBought leaves an existing entry alone, so the lobby's fuller
    // data is kept.
    for (const OfficerInfoNew& officer : Config<TOfficerInfoNew>()._data)
        if (Catalogue::Instance()->IsPaid(Catalogue::Officer, officer.id)) OnBought(officer.id);
    UpdateAfterProtocol();
}

// --- What is on sale

// Empty texts are no limit. One that is no date takes the officer from the shop.
static bool IsOnSale(const OfficerInfoNew& officer)
{
    const int64_t now = ServerClock::Now();
    const auto start = ReadServerDate(officer.startTime()), end = ReadServerDate(officer.endTime());
    // Tells a text that can't be read from an empty one: both give no date, but just the first is
    // an error.
    const bool isWrong = (!start && !officer.startTime().empty()) || (!end && !officer.endTime().empty());
    if (isWrong)
        Log::Error("The officer {} is on sale from {} to {}.", officer.id, officer.startTime(), officer.endTime());
    // The start belongs to the sale and the end doesn't: from 1000 to 2000, it is on at 1000 and
    // at 1999, but not at 2000.
    return !isWrong && (!start || *start <= now) && (!end || now < *end);
}

// Decides by the time of registration. With the border at 5000, a role from 4000 is old and one
// from exactly 5000 is new. Type 1 shows the officer to old roles, other values except 0 to new
// ones. Without a readable border he is hidden from both.
static bool IsForThisRole(const OfficerInfoNew& officer)
{
    enum { Everybody, OldRoles };
    if (officer.showNewOldtype == Everybody) return true;
    const auto border = UtilityTools::ReadDate(officer.diffNewOldTime());
    if (!border) return false;
    const bool isOld = RoleProgress::RegisterTime() < *border;
    return isOld == (officer.showNewOldtype == OldRoles);
}

// The store has an item for the usual price, and may have one for the lower price.
static OfficerOffer InStore(const OfficerInfoNew& officer)
{
    const auto end = ReadServerDate(officer.discountEndTime());
    // An empty text means that the lower price has no end of its own. A text that can't be read
    // leaves `end` empty, and an empty optional is never greater than a value, so the lower price
    // is then off.
    const bool isCheaper = officer.discountEndTime().empty() || end > ServerClock::Now();
    Shared<GemItemBean> regular, lower;
    for (const auto& item : Catalogue::GetGemItemsByType(Catalogue::Officer)) {
        if (item->productId != officer.id) continue;
        // An item with limitBattleId below 1 has the usual price, one with 1 or more the lower. If
        // there are several of a kind, the first is taken.
        auto& kind = item->limitBattleId < 1 ? regular : lower;
        if (!kind) kind = item;
    }
    if (lower && regular && isCheaper) return {OfficerOffer::Money, lower, regular, end};
    // Without a valid discount the usual item is sold, and the lower one just stands in when there
    // is no other. If the store has neither, the item stays null, which the row shows as "--" and
    // Buy answers with a message.
    return {OfficerOffer::Money, regular ? regular : lower};
}

OfficerOffer PanelOfficersShopMain::OfferOf(const OfficerInfoNew& officer) const
{
    // An offer without values has the kind Owned.
    if (_owned.contains(officer.id)) return {};
    // Money goes before gems, and gems before gold: with dollar 5 and diamond 300 the officer is
    // sold for money.
    OfficerOffer offer{officer.diamond > 0 ? OfficerOffer::Gems : OfficerOffer::Gold};
    if (officer.dollar > 0) offer = InStore(officer);
    // The end of a discount stays; otherwise the countdown runs to the end of the sale. That
    // includes a lower price without an end of its own.
    if (!offer.end) offer.end = ReadServerDate(officer.endTime());
    return offer;
}

void PanelOfficersShopMain::UpdateView()
{
    std::vector<const OfficerInfoNew*> officers;
    for (const OfficerInfoNew& officer : Config<TOfficerInfoNew>()._data) {
        // An owned officer stays in the list even without a price, but the tests for the sale's
        // time and for the role hold for him too.
        const bool isSold = officer.dollar > 0 || officer.diamond > 0 || officer.gold > 0;
        if ((isSold || _owned.contains(officer.id)) && IsOnSale(officer) && IsForThisRole(officer))
            officers.push_back(&officer);
    }
    // The highest quality comes first, and within it the highest id: (4, 12), (4, 7), (3, 20).
    std::ranges::sort(officers, std::greater(),
                      [](const auto* officer) { return std::pair(officer->qualityAssets, officer->id); });
    SetPage("Tips", !officers.empty());
    SkeinTools::SetGListData<PanelOfficersShopItem>(
        GItemList, officers, [this](auto& row, const auto* officer, int32_t) {
            // When a countdown ends, the list is built again from the clock, without a request:
            // OfferOf then finds the usual price, or IsOnSale drops the officer.
            row.SetData(*officer, OfferOf(*officer),
                        {.showDetail = [this](const auto& which, const auto& offer) { ShowDetail(which, offer); },
                         .buy = [this](const auto& which, const auto& offer) { Buy(which, offer); },
                         .over = [this] { TryUpdateView(); }});
        });
}

// --- Buying

void PanelOfficersShopMain::ShowDetail(const OfficerInfoNew& officer, const OfficerOffer& offer)
{
    const auto own = _owned.find(officer.id);
    // The callback runs later, when the page may be gone, so it holds a Ref that it tests, and the
    // id instead of the officer.
    UIManager::Instance()->AddPopupPanel<PanelOfficerDetailMain>()->SetData(
        offer.item ? Catalogue::PriceText(*offer.item) : "--", offer.item, officer, 1,
        PanelOfficerMain::GetMaxLevel(officer.expType), false,
        own == _owned.end() ? Shared<OfficerInfo>() : own->second, [self = Ref(this), id = officer.id](bool isBought) {
            if (self && isBought) self->OnBought(id);
        });
}

void PanelOfficersShopMain::Buy(const OfficerInfoNew& officer, const OfficerOffer& offer)
{
    const auto bought = [self = Ref(this), id = officer.id] {
        if (self) self->OnBought(id);
    };
    if (offer.kind == OfficerOffer::Money) {
        if (offer.item) return OfficerStore::Instance()->Buy(offer.item, officer, bought);
        return Tell("PayCode_Error_invalidProducts");
    }
    const bool isForGems = offer.kind == OfficerOffer::Gems;
    // Runs after this method has returned and keeps `officer` by reference through the request. He
    // must therefore be a row of the config table, not a local copy.
    const auto buy = [self = Ref(this), &officer, isForGems, bought] {
        if (!self) return;
        const int32_t way = isForGems ? LobbyBuyOfficerReq::diamond : LobbyBuyOfficerReq::gold;
        Ask<LobbyBuyOfficerReq, LobbyBuyOfficerRep>(self.Get(), {.buyType = way, .oid = officer.id},
                                                    [&officer, bought](const auto&) {
                                                        OfficerStore::ShowAcquired(officer);
                                                        bought();
                                                    });
    };
    UIManager::Instance()->ShowConsumeDialog({}, officer.name(), {OfficerStore::Price(officer, isForGems)},
                                             EShowStyle::e_buy, {}, {}, buy);
}

// Makes a bare entry with just the id, so that the officer counts as owned before the lobby lists
// him. For one who is already in _owned, emplace changes nothing.
void PanelOfficersShopMain::OnBought(int32_t officer)
{
    _owned.emplace(officer, Share(OfficerInfo{.id = officer, .use = false}));
    TryUpdateView();
}

// The battle learns of new officers, and so does the window of the officers below the shop.
void PanelOfficersShopMain::OnDisable()
{
    PanelOfficerMain::Refresh();
}
