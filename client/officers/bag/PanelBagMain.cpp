/*
 * Shows the bag by tabs, with the details of one selected item, and opens the dialogs that use,
 * sell or dismantle it. The lobby's reply replaces all items; the view then takes those of the
 * tab, settles the selection and draws cells and details from it. After an operation the list is
 * requested again, while gains are added to the role's data at once. If there were any, closing
 * the bag asks the lobby for the role's data.
 */
#include "client/officers/bag/PanelBagMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/officers/bag/PanelBagSale.h"
#include "client/officers/bag/PanelBagSelectedExchange.h"
#include "client/officers/bag/PanelBagUse.h"
#include "client/officers/bag/PanelDismantleMain.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/technology/skins/SkinGoods.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"

#include <algorithm>

PANEL(PanelBagMain,
      nodes(TabCom, TitleResourceCom, DailyTabBtn, TimePolicyTabBtn, CosmeticTabBtn, EventTabBtn, OthersTabBtn, UseBtn,
            ItemList, GoodNameText, GoodNumText, GoodNeedNumText, GoodUnitPriceText, GoodLimitTimeText, GGoodDescText,
            GoodIconLoader),
      clicks(OnUseClick, OnSaleClick, OnDismantleClick, OnCloseClick),
      controllers(Contr_SaleState, Contr_IsLimit, Contr_OwnState, Val1_Color, Value_State, Contr_DismantleState));

void PanelBagMain::Start()
{
    // Counts from 1 to 5 along the buttons, giving BAGGAGE_LABEL_1 to BAGGAGE_LABEL_5. The buttons
    // must stay in the order of E_BagTabType.
    int32_t tab = e_daily;
    for (const auto& button : {DailyTabBtn, TimePolicyTabBtn, CosmeticTabBtn, EventTabBtn, OthersTabBtn})
        button->SetText(Localization::Get("BAGGAGE_LABEL_" + std::to_string(tab++)));
    TabCom->GetController("Contr_Tab")->onChange.Add(this, [this](ui::Event&) {
        UpdateView();
        ItemList->GetScroll()->ScrollToTop();
    });
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    // Registered before the first request, since SendProtocol passes no handler and the reply
    // arrives here.
    Listen<LobbyBagListRep>(&PanelBagMain::OnLobbyBagListRep);
    SetProtocol();
    SkeinPanel::SetData();
    SetStart();
}

void PanelBagMain::SendProtocol()
{
    AskToShow<LobbyBagListReq, LobbyBagListRep>(this);
}

void PanelBagMain::OnLobbyBagListRep(const LobbyBagListRep::Data& reply)
{
    // Brings new objects even for goods that were there before, so a selection can't be carried
    // over by pointer.
    _allItems.assign(reply.itemList.begin(), reply.itemList.end());
    ShowHorns();
    UpdateAfterProtocol();
}

// The chat counts them too.
void PanelBagMain::ShowHorns() const
{
    constexpr int32_t Horn = 8017;
    const auto horns = std::ranges::find(_allItems, Horn, [](const auto& item) { return item->itemId; });
    // No horns in the list means 0, which also clears a count from before the last one was used.
    Session::RoleData->hornCnt = horns == _allItems.end() ? 0 : (*horns)->itemNum;
}

// --- The list

// The cheapest first, and of these the best.
std::vector<Shared<OfficerBagBean>> PanelBagMain::ItemsOfTab() const
{
    // The controller counts from 0 and the tabs from 1: index 2 is tab 3, e_cosmetic.
    const int32_t tab = TabCom->GetController("Contr_Tab")->GetSelectedIndex() + e_daily;
    const auto& rows = Config<TGoods>();
    std::vector<Shared<OfficerBagBean>> items;
    for (const auto& item : _allItems) {
        const Goods* goods = rows.Get(item->itemId);
        // Goods without a table row are left out. Those whose tab can't be read as a number go to
        // the last tab.
        if (goods && config::ReadInt(goods->tab()).value_or(e_other) == tab) items.push_back(item);
    }
    // The smallest tuple comes first: price 5 before price 10, and at price 10 quality 4 before
    // quality 2, as -4 < -2. With both equal the higher id leads. The rows exist here, as the loop
    // above dropped items without one.
    std::ranges::sort(items, {}, [&rows](const auto& item) {
        const Goods* goods = rows.Get(item->itemId);
        return std::tuple(goods->price, -goods->quality, -goods->id);
    });
    return items;
}

// What the player has chosen stays chosen while there is any of it.
void PanelBagMain::UpdateView()
{
    const auto items = ItemsOfTab();
    SetPage("Contr_OwnState", !items.empty());
    // The id survives a new list from the lobby. With nothing selected 0 is searched for.
    const int32_t last = _selectedItem ? _selectedItem->itemId : 0;
    const auto same = std::ranges::find(items, last, [](const auto& item) { return item->itemId; });
    // If the former goods are gone or belong to another tab, the first item takes their place, and
    // an empty tab leaves none.
    _selectedItem = same != items.end() ? *same : items.empty() ? Shared<OfficerBagBean>() : items.front();
    ShowItems(items);
}

void PanelBagMain::ShowItems(const std::vector<Shared<OfficerBagBean>>& items)
{
    // The items are captured by value, so rows can still be filled after this method has returned.
    SetGListRows<PanelBagGoods>(ItemList, items.size(), [this, items](auto& cell, int32_t index) {
        cell.SetData(*items[index], [this](int32_t itemId) { SelectedCallback(itemId); });
        // Comparing pointers is enough, because the selection and the items both come from
        // _allItems.
        cell.SetSelectedState(items[index] == _selectedItem);
    });
    RefreshSelectedPanel();
}

void PanelBagMain::SelectedCallback(int32_t itemId)
{
    _selectedItem = *std::ranges::find(_allItems, itemId, [](const auto& item) { return item->itemId; });
    // Draws all cells again, so that the one selected before loses its mark.
    ShowItems(ItemsOfTab());
}

// --- The selected goods

void PanelBagMain::RefreshSelectedPanel()
{
    // Happens for an empty tab, for which UpdateView has already set Contr_OwnState to 0.
    if (!_selectedItem) return;
    const Goods& goods = *GoodsManager::GetGoods(_selectedItem->itemId);
    GoodNameText->SetText(goods.name());
    GGoodDescText->SetText(ui::Marked{goods.description()});
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GoodIconLoader)->SetData(goods.id, 0);
    GoodUnitPriceText->SetText(std::to_string(goods.price));
    SetPage("Contr_SaleState", goods.price < 1);
    SetPage("Contr_DismantleState", goods.dismantleGoods().empty());
    // Three cases: canUse 0 disables the button, 1 makes it work, and another value such as 2
    // leaves it enabled but without reaction to touch.
    UseBtn->SetEnabled(goods.canUse != 0);
    UseBtn->SetTouchable(goods.canUse == 1);
    // Depends on the date being given, not on its being ahead. Goods past their end therefore have
    // this page too, with "--" in place of a countdown.
    SetPage("Contr_IsLimit", !goods.endTime().empty());
    // Stopped before the text is set, or the countdown of the goods selected before could write
    // over it.
    Countdown::Stop(GoodLimitTimeText);
    GoodLimitTimeText->SetText("--");
    if (const auto end = PanelBagGoods::EndOf(goods)) Countdown::Show(GoodLimitTimeText, *end);
    ShowFragments(goods);
}

void PanelBagMain::ShowFragments(const Goods& goods)
{
    enum { NoFragment, TooFew, Enough };
    const bool isFragment = GoodsManager::IsFragment(goods.id);
    const int32_t owned = _selectedItem->itemNum;
    // Gives page 0 for goods that are no fragments, 1 for too few fragments and 2 for enough.
    SetPage("Val1_Color", !isFragment ? NoFragment : SkinGoods::IsEnough(goods, owned) ? Enough : TooFew);
    SetPage("Value_State", isFragment);
    GoodNeedNumText->SetText(std::to_string(ToInt(goods.vVal)));
    GoodNumText->SetText(std::to_string(owned));
}

// --- What is done with them

void PanelBagMain::OnUseClick(ui::Event&)
{
    constexpr int32_t ChooseOne = 28;
    const Goods* goods = _selectedItem ? GoodsManager::GetGoods(_selectedItem->itemId) : nullptr;
    if (!goods) return;
    // These goods let the player choose what he gets, so they have their own dialog. Both dialogs
    // end in OperateGoodsCallback.
    if (goods->goodsType == ChooseOne)
        UIManager::Instance()->AddPopupPanel<PanelBagSelectedExchange>()->InitPanel(
            *_selectedItem, [self = Ref(this)](const auto& reply) {
                if (self) self->OperateGoodsCallback(reply.money, reply.diamond, reply.exp);
            });
    else
        UIManager::Instance()->AddPopupPanel<PanelBagUse>()->InitPanel(*_selectedItem,
                                                                       [self = Ref(this), goods](const auto& reply) {
                                                                           // The reply may come when the bag is closed, so the
                                                                           // reference is tested then and not when the dialog
                                                                           // opens.
                                                                           if (self)
                                                                               self->UseGoodsCallback(*goods, reply);
                                                                       });
}

void PanelBagMain::UseGoodsCallback(const Goods& used, const LobbyExchangeGoodsRep::Data& reply)
{
    // A skin number of 0 means that the goods give no skin, and no skin window opens.
    if (const int32_t skin = SkinGoods::SkinOf(used)) UIManager::Instance()->OpenPanel("PanelGetSkinShow", skin);
    OperateGoodsCallback(reply.money, reply.diamond, reply.exp);
}

void PanelBagMain::OnSaleClick(ui::Event&)
{
    if (!_selectedItem) return;
    UIManager::Instance()->AddPopupPanel<PanelBagSale>()->InitPanel(*_selectedItem, [self = Ref(this)](int32_t money) {
        // A sale brings money alone; diamonds and experience keep their default of 0.
        if (self) self->OperateGoodsCallback(money);
    });
}

void PanelBagMain::OnDismantleClick(ui::Event&)
{
    if (!_selectedItem) return;
    UIManager::Instance()->AddPopupPanel<PanelDismantleMain>()->SetData(
        _selectedItem->itemId, _selectedItem->itemNum, [self = Ref(this)](int32_t goodsId, int32_t goodsNum) {
            // The new list is requested once the dialog with the result calls back, not while it
            // is being shown.
            UIManager::Instance()->ShowGoodsResultShowDialog({{.id = goodsId, .num = goodsNum}}, [self] {
                if (self) self->SetProtocol();
            });
        });
}

void PanelBagMain::OperateGoodsCallback(int32_t money, int32_t diamond, int32_t exp)
{
    // Comes before the early return, as the items have changed even when nothing was gained.
    SetProtocol();
    if (money < 1 && diamond < 1 && exp < 1) return;
    // Remembered until the bag closes, so that several sales lead to one request for the role's
    // data.
    _needSynRole = true;
    const auto& role = Session::RoleData;
    if (!GameUtils::IsInBattle()) role->money += money; // there the server tells it
    role->gem += diamond;
    role->curXp += exp;
    // Raised after the sums are added, so that listeners read the new values.
    PlayerState::PurseChanged().Raise();
}

void PanelBagMain::OnCloseClick(ui::Event&)
{
    const auto lobby = GameLobbyManager::Instance();
    // Skipped when no operation brought a gain or when there is no lobby to ask.
    if (_needSynRole && lobby) lobby->RequestSynRoleInfo();
    Close();
}
