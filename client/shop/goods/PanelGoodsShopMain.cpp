/*
 * Runs the pages that sell wares for what the role owns. A page asks for the list of its ShopType,
 * OnLobbyShopListRep stores wares and balances, and UpdateView draws the rows and the details of
 * the selected ware. Buying goes from OnBuyClick through the dialog to CallBack_BuyGoods, and a
 * successful reply asks for the list again so that stock and balances are current. The selection
 * is kept as an id, so it lasts when a new list replaces the beans.
 */
#include "client/shop/goods/PanelGoodsShopMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/ServerDate.h"
#include "client/session/reports/Monitor.h"
#include "client/shop/goods/PanelActivityGoodsShopMain.h"
#include "client/shop/goods/PanelBattlePassGoodsShopMain.h"
#include "client/shop/goods/PanelGoodsBuyDialog.h"
#include "client/shop/goods/PanelSkinShopMain.h"
#include "client/shop/pay/PayManager.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/goods.h"
#include "config/tables/shop.h"
#include "engine/Log.h"

#include <algorithm>

PANEL(PanelGoodsShopMain,
      nodes(GItemList, GNameText, GDescText, GPriceText, GCountText, GTimeText, GIconLoader, GConsumeIconLoader),
      clicks(OnBuyClick), controllers(Tips, isShowNum, isShowTime, consumeType, Sign, Purse));
PANEL(PanelSkinShopMain,
      nodes(GItemList, GNameText, GDescText, GPriceText, GCountText, GTimeText, GIconLoader, GConsumeIconLoader),
      clicks(OnBuyClick), controllers(Tips, isShowNum, isShowTime, consumeType, Sign, Purse));
PANEL(PanelBattlePassGoodsShopMain,
      nodes(GItemList, GNameText, GDescText, GPriceText, GCountText, GTimeText, GIconLoader, GConsumeIconLoader),
      clicks(OnBuyClick), controllers(Tips, isShowNum, isShowTime, consumeType, Sign, Purse));
PANEL(PanelActivityGoodsShopMain,
      nodes(GItemList, GNameText, GDescText, GPriceText, GCountText, GTimeText, GIconLoader, GConsumeIconLoader,
            CloseTime),
      clicks(OnBuyClick), controllers(Tips, isShowNum, isShowTime, consumeType, Sign, Purse, countDown));

void PanelGoodsShopMain::OnEnable()
{
    // Until SetStart has run, asking is left to Start; without the test the list could be
    // requested twice.
    if (IsStart()) SetProtocol();
}

void PanelGoodsShopMain::Start()
{
    // The list tells what the player can pay.
    PayManager::PurchaseArrived().Add(this, [this] {
        // A hidden page can skip this, because OnEnable asks again when it is shown.
        if (IsActive())
            AskQuietly<LobbyShopListReq, LobbyShopListRep>(this, {.type = ShopType()},
                                                           &PanelGoodsShopMain::OnLobbyShopListRep);
    });
    SetProtocol();
    SkeinPanel::SetData();
    SetStart();
}

void PanelGoodsShopMain::SendProtocol()
{
    AskToShow<LobbyShopListReq, LobbyShopListRep>(this, {.type = ShopType()}, &PanelGoodsShopMain::OnLobbyShopListRep);
}

// What is over by the server's clock is gone, though the list still has it.
void PanelGoodsShopMain::OnLobbyShopListRep(const LobbyShopListRep::Data& reply)
{
    // remainTime counts from the reply, so the time is noted here and EndOf adds to it: 60 seconds
    // left end at _listedAt + 60000. Reading the clock at drawing would push the end back with
    // each redraw.
    _listedAt = ServerClock::Now();
    _goodsMap = reply.goodsMap;
    _shopItemDataList.clear();
    // Wares without a time limit stay, whatever their remainTime says.
    for (const auto& item : reply.shopItemList)
        if (item->isLimitTime != 1 || item->remainTime > 0) _shopItemDataList.push_back(item);
    // The lowest pri comes first, and wares with the same pri keep the server's order.
    std::ranges::stable_sort(_shopItemDataList, {}, [](const auto& item) { return item->pri; });
    UpdateAfterProtocol();
}

void PanelGoodsShopMain::UpdateView()
{
    SetPage("Tips", !_shopItemDataList.empty());
    // Covers the first showing and a selected ware that has left the list. If the list is empty,
    // the old id stays and Selected gives null.
    if (!Selected() && !_shopItemDataList.empty()) _selectedItem = _shopItemDataList.front()->itemId;
    _csItemList.clear();
    SkeinTools::SetGListData<PanelGoodsShopItem>(
        GItemList, _shopItemDataList, [this](auto& row, const auto& item, int32_t) {
            // When a limited ware runs out, its row asks for a new list.
            row.SetData(
                item, EndOf(*item), [this](int32_t id) { ClickItemCallback(id); }, [this] { SetProtocol(); });
            row.RefreshSelected(item->itemId == _selectedItem);
            // Kept so that a click can move the mark without building the list again.
            _csItemList.push_back(Ref(&row));
        });
    RefreshRightPart();
}

void PanelGoodsShopMain::ClickItemCallback(int32_t itemId)
{
    _selectedItem = itemId;
    for (const auto& row : _csItemList)
        row->RefreshSelected(row->ItemId() == itemId);
    RefreshRightPart();
}

Shared<ShopItemBean> PanelGoodsShopMain::Selected() const
{
    const auto found =
        std::ranges::find(_shopItemDataList, _selectedItem, [](const auto& item) { return item->itemId; });
    return found == _shopItemDataList.end() ? Shared<ShopItemBean>() : *found;
}

void PanelGoodsShopMain::RefreshRightPart()
{
    const auto item = Selected();
    if (!item) return;
    // No callback for the end is passed, as the ware's row already asks for the new list.
    Show(*item, "Sign", EndOf(*item));
    GNameText->SetText(item->name());
    const Goods* goods = GoodsManager::GetGoods(item->goodsId);
    GDescText->SetText(ui::Marked{goods ? goods->description() : ""});
    const bool canPay = BalanceFor(*item) >= PriceOf(*item);
    // Stock is tested first, so a sold-out ware shows as gone even with a full purse. A ware
    // without a limit has no value in LeftOf, and that does not equal 0.
    SetPage("Purse", LeftOf(*item) == 0 ? "gone" : canPay ? "enough" : "lacking");
}

// --- Buying

void PanelGoodsShopMain::OnBuyClick(ui::Event&)
{
    const auto item = Selected();
    if (!item) return;
    // The page may be gone when the dialog answers, so self is tested. The shared item keeps the
    // ware alive even if a new list has replaced it.
    UIManager::Instance()->AddPopupPanel<PanelGoodsBuyDialog>()->SetData(
        [self = Ref(this), item](int32_t count) {
            if (self) self->CallBack_BuyGoods(*item, count);
        },
        *item, BalanceFor(*item));
}

int32_t PanelGoodsShopMain::BalanceFor(const ShopItemBean& item) const
{
    // A currency that the reply left out counts as a balance of 0.
    const float* balance = _goodsMap.Get(CurrencyOf(item));
    return balance ? ToInt(*balance) : 0;
}

// With the skins the lobby doesn't tell it.
int32_t PanelSkinShopMain::BalanceFor(const ShopItemBean& item) const
{
    const PlayerState::Purse purse = PlayerState::Current().GetPurse();
    switch (CurrencyOf(item)) {
    case GT_DIAMOND:
        return purse.diamond;
    case GT_GOLD:
        return purse.gold;
    case GT_CRYSTAL:
        return purse.crystal;
    // Other means of payment, such as goods, still come from the list's reply.
    default:
        return PanelGoodsShopMain::BalanceFor(item);
    }
}

void PanelGoodsShopMain::CallBack_BuyGoods(const ShopItemBean& item, int32_t count)
{
    // The callback holds its own copy of the ware, since the reference need not last until the
    // reply.
    Ask<LobbyPurchaseItemReq, LobbyPurchaseItemRep>(
        this, {.itemId = item.itemId, .purchaseCnt = count},
        [this, item, count](const auto& reply) { OnLobbyPurchaseItemRep(item, count, reply); });
}

void PanelGoodsShopMain::OnLobbyPurchaseItemRep(const ShopItemBean& item, int32_t count,
                                                const LobbyPurchaseItemRep::Data& reply)
{
    constexpr int32_t Horn = 8017;
    // Ends here without a result or a new list, as the code below needs a first entry.
    if (reply.purchaseList.empty()) return Log::Error("d.purchaseList.Count={}", reply.purchaseList.size());
    const auto& bought = reply.purchaseList.front();
    UIManager::Instance()->ShowGoodsResultShowDialog({{.id = bought->itemId, .num = bought->cnt}});
    if (item.goodsId == Horn) Session::RoleData->hornCnt += count;
    GameUtils::SynPlayerGem();
    if (const Goods* goods = GoodsManager::GetGoods(item.goodsId)) Monitor::Purchase(*goods, count, PriceOf(item));
    SetProtocol();
}

void PanelActivityGoodsShopMain::UpdateView()
{
    PanelGoodsShopMain::UpdateView();
    const LobbyShopShowTypeTime* time = Config<TLobbyShopShowTypeTime>().Get(ShopType());
    const auto end = time ? ReadServerDate(time->endTime()) : std::nullopt;
    // An empty optional is less than any time, so a missing row or date counts as closed and *end
    // is read only when it has a value.
    const bool isOpen = end > ServerClock::Now();
    SetPage("countDown", isOpen);
    if (isOpen)
        Countdown::Show(
            CloseTime, *end, [this] { SetPage("countDown", "off"); }, Countdown::InLargestPart);
}
