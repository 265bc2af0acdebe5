/*
 * Sells a gift pack and hands out what its levels give. Start loads the pack's row and levels, and
 * SendProtocol asks what was bought and taken and what the bag holds. GetPayment alone picks the
 * means of payment, and both the shown cost and the buy click follow it. Purchases for items or
 * gems end in SendBuy; its reply, like that of Receive, asks for the list again, so that the rows'
 * states come from the server and are not guessed here.
 */
#include "client/events/battlegift/PanelBattleGift.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/PlayerManager.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/PayManager.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/effects/PanelEffects.h"
#include "client/ui/goods/CostList.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/goods.h"
#include "config/tables/shop.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelBattleGift, nodes(TitleText, CostText, CostIcon, ItemList, GEffectGraph), clicks(OnBuyClick, OnCloseClick),
      controllers(Contr_Buy, CostItem, CostTxt_Color));

void PanelBattleGift::SetData(int32_t giftId)
{
    // Only keeps the id. The base's SetData is called in Start, once the pack has been found,
    // because UpdateView needs _pack.
    _giftId = giftId;
}

void PanelBattleGift::Start()
{
    _pack = Config<TBattlefieldGiftpackage>().Get(_giftId);
    if (!_pack) return Close();
    _data = GameUtils::GetBattlefieldGiftPackageInfoList(_pack->id);
    // Kept apart because UpdateView replaces the node's text, while each redraw has to fill in the
    // designed one.
    _sourceTitleText = TitleText->GetDesigned();
    Listen<GiftPackageRecieveListRep>(&PanelBattleGift::OnGiftPackageRecieveListRep);
    // Only a pack with a price in money needs the store. The flag lets GetPayment tell a store
    // that has not answered from one that lacks the pack.
    if (_pack->dollar > 0)
        Catalogue::Instance()->RequestProducts(Ref(this), [this] {
            _hasStoreTold = true;
            TryUpdateView();
        });
    SetProtocol();
    SkeinPanel::SetData();
    SetStart();
}

void PanelBattleGift::SendProtocol()
{
    RequestGiftPackageRecieveList();
    AskQuietly<LobbyBagListReq, LobbyBagListRep>(this, {}, &PanelBattleGift::OnLobbyBagListRep);
}

void PanelBattleGift::RequestGiftPackageRecieveList()
{
    AskToShow<GiftPackageRecieveListReq, GiftPackageRecieveListRep>(this, {.giftId = _pack->id});
}

void PanelBattleGift::OnGiftPackageRecieveListRep(const Shared<GiftPackageRecieveListRep::Data>& reply)
{
    // UpdateView and StateOf read this reply, so it has to be in place before the view is drawn.
    _data_levelInfo = reply;
    UpdateAfterProtocol();
}

void PanelBattleGift::OnLobbyBagListRep(const LobbyBagListRep::Data& reply)
{
    // An item that is used up may be absent from the list; without the reset its old count would
    // stay.
    _itemOwnNum = 0;
    for (const auto& item : reply.itemList)
        if (item->itemId == _pack->itemId) _itemOwnNum = item->itemNum;
    TryUpdateView();
}

PanelBattleGiftItem::State PanelBattleGift::StateOf(const BattlefieldGiftpackageInfo& level) const
{
    using enum PanelBattleGiftItem::State;
    // Taken comes first, whatever the player's level. For a player of level 12, level 10 is CanGet
    // and level 15 BoughtBelow once the pack is bought; before that they are Reached and Below.
    const auto& taken = _data_levelInfo->recieveList;
    if (std::ranges::find(taken, level.level) != taken.end()) return Taken;
    const bool isReached = PlayerManager::MainPlayer()._level >= level.level;
    if (_data_levelInfo->bought) return isReached ? CanGet : BoughtBelow;
    return isReached ? Reached : Below;
}

void PanelBattleGift::UpdateView()
{
    TitleText->SetText(ui::Format(_sourceTitleText, {_pack->name()}));
    const bool isPaid = Catalogue::Instance()->IsPaid(Catalogue::Battle_gift, _pack->id);
    // Either sign of a purchase is enough to leave the buying page: the list reply, or the
    // catalogue that counts the pack as paid.
    SetPage("Contr_Buy", !_data_levelInfo->bought && !isPaid);
    UpdateCost();
    SkeinTools::SetGListData<PanelBattleGiftItem>(ItemList, _data, [this](auto& row, const auto* level, int32_t) {
        // A row's button takes no level along: Receive collects every level that can be taken,
        // whichever row was clicked.
        row.InitData(*level, StateOf(*level), PlayerManager::MainPlayer()._level, [this] { Receive(); });
    });
    // Stops the timer of the previous update, so that updates in quick succession play the effect
    // once and not once each.
    _embers.Stop();
    _embers = After(1, [this] { GameUtils::PlayParticleEffect(GEffectGraph, "RisingEmbers"); });
}

Shared<GemItemBean> PanelBattleGift::FindInStore() const
{
    // The store's entry for the pack is the one of type Battle_gift whose productId is the pack's
    // id; null if there is none.
    const auto items = Catalogue::GetGemItemsByType(Catalogue::Battle_gift);
    const auto item = std::ranges::find(items, _pack->id, [](const auto& each) { return each->productId; });
    return item == items.end() ? Shared<GemItemBean>() : *item;
}

// What the store lacks can be had for gems, if it has a price in gems.
PanelBattleGift::Payment PanelBattleGift::GetPayment() const
{
    // A price in items goes before all others. A pack with dollar 5 and diamond 300 has
    // Payment::None until the store has answered, Money if the store lists it, and Gems if the
    // store has answered without it. None keeps the player from paying gems merely because the
    // store is slow.
    if (_pack->itemId != 0 && _pack->itemNum != 0) return Payment::Items;
    if (_pack->dollar < 1) return Payment::Gems;
    if (FindInStore()) return Payment::Money;
    return _hasStoreTold && _pack->diamond > 0 ? Payment::Gems : Payment::None;
}

void PanelBattleGift::UpdateCost()
{
    const auto show = [this](const std::string& text, bool isLacking) {
        CostText->SetText(text);
        SetPage("CostTxt_Color", isLacking);
    };
    const Payment payment = GetPayment();
    SetPage("CostItem", static_cast<int32_t>(payment));
    switch (payment) {
    case Payment::Items: {
        const Goods* price = GoodsManager::GetGoods(_pack->itemId);
        ShowIcon(CostIcon, price ? price->icon() : "");
        // With 2 owned of 5 it reads 2/5 and takes the colour for lacking.
        return show(fmt::format("{}/{}", _itemOwnNum, _pack->itemNum), _itemOwnNum < _pack->itemNum);
    }
    case Payment::Gems:
        return show(std::to_string(_pack->diamond), GameUtils::GemNum() < _pack->diamond);
    case Payment::Money:
        return show(Catalogue::PriceText(*FindInStore()), false);
    case Payment::None:
        return show("", false);
    }
}

// --- Buying

void PanelBattleGift::OnBuyClick(ui::Event&)
{
    switch (GetPayment()) {
    case Payment::Items:
        return BuyForItems();
    case Payment::Money:
        return BuyInStore();
    case Payment::Gems:
        // The goods stay empty here, unlike in BuyForItems, which lists what it pays with.
        return AskForGems(Localization::Get("PanelBattleGift_BuyTip"), _pack->diamond, {});
    case Payment::None:
        return;
    }
}

void PanelBattleGift::BuyInStore()
{
    PayManager::Instance()->CheckPay(FindInStore(), 1, Ref(this), [this](const PayFinishedEventArgs& paid) {
        // Any other code ends here, with no message and no redraw.
        if (paid.code != PayCode::Success) return;
        Tell("PanelBattleGift_BuySuccess");
        TryUpdateView();
    });
}

// Gems take the place of those that are missing.
void PanelBattleGift::BuyForItems()
{
    // If the pack costs 5 items and the player owns 2, then 3 are missing. At an originalPrice of
    // 20 that makes 60 gems, and the request lists 2 of the item and 60 of GT_DIAMOND. With 5 or
    // more owned, only the 5 items are sent and no dialog appears.
    const int32_t missing = _pack->itemNum - _itemOwnNum;
    if (missing <= 0) return SendBuy({{_pack->itemId, _pack->itemNum}});
    const LobbyShop* price = Config<TLobbyShop>().Get(_pack->itemId);
    if (!price) return Tell("PanelBattleGift_NoPrice");
    const int32_t gems = missing * price->originalPrice;
    AskForGems(ui::Format(Localization::Get("PanelBattleGift_BuyTip2"), {missing}), gems,
               {{_pack->itemId, _itemOwnNum}, {GT_DIAMOND, gems}});
}

void PanelBattleGift::AskForGems(const std::string& text, int32_t gems, Map<int32_t, int32_t> goods)
{
    UIManager::Instance()->ShowConsumeDialog(Localization::Get("PanelBattleGift_BuyTitle"), text,
                                             {{GT_DIAMOND, gems, GameUtils::GemNum()}}, EShowStyle::e_pay, {}, {},
                                             [self = Ref(this), goods = std::move(goods)] {
                                                 if (self) self->SendBuy(goods);
                                             });
}

void PanelBattleGift::SendBuy(Map<int32_t, int32_t> goods)
{
    // Purchases for items go out with this buyType too; goodsMap tells them apart.
    Ask<GiftPackageBuyReq, GiftPackageBuyRep>(
        this, {.giftId = _pack->id, .buyType = GiftPackageBuyReq::diamond, .goodsMap = std::move(goods)},
        [this](const auto&) {
            // A purchase may have cost gems, so their number is fetched anew along with the list.
            GameUtils::SynPlayerGem();
            RequestGiftPackageRecieveList();
        });
}

// --- What it gives

void PanelBattleGift::Receive()
{
    GiftRecieveReq::Data request{.giftId = _pack->id};
    std::vector<config::GoodsCount> prizes;
    for (const auto* level : _data) {
        // The same test that the rows show, so the request holds just the levels marked CanGet.
        if (StateOf(*level) != PanelBattleGiftItem::CanGet) continue;
        request.levels.push_back(level->level);
        for (const auto& [id, count] : config::ReadGoods(level->prize(), '|', ',')) {
            // Goods that several levels give are added up: 100 from one level and 50 of the same
            // id from another appear as a single prize of 150.
            const auto same = std::ranges::find(prizes, id, &config::GoodsCount::goodsId);
            config::SetCount(prizes, id, count + (same == prizes.end() ? 0 : same->count));
        }
    }
    if (request.levels.empty()) return;
    // The prizes are copied, since the reply comes after this method has returned. They are worked
    // out beforehand because the new list will count these levels as Taken.
    const auto received = [this, prizes](const auto&) {
        RequestGiftPackageRecieveList();
        Tell("PanelBattleGift_HaveGetTip");
        std::vector<ShowInfo> shown;
        for (const auto& [id, count] : prizes)
            shown.push_back({.id = id, .num = count});
        UIManager::Instance()->ShowGoodsResultShowDialog(shown);
    };
    Ask<GiftRecieveReq, GiftRecieveRep>(this, request, received);
}
