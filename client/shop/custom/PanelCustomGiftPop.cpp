/*
 * Lets the player fill the slots of a gift bag and sends the choice to the server.
 * _catchCustomGoodsBean is the working copy: SetData fills it from the saved choice, Tap changes
 * it, and ShowChoice draws slots, marks and button from it. The bag's own list changes only when
 * the reply to OnConfirmClick arrives, so closing earlier drops the changes.
 */
#include "client/shop/custom/PanelCustomGiftPop.h"

#include "client/shop/custom/CustomChoices.h"
#include "client/shop/custom/PanelCustomGiftPopSlotItem.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/shop.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/officer_bag.h"

#include <algorithm>

PANEL(PanelCustomGiftPop, nodes(GSlotList, GGoodsList), clicks(OnConfirmClick, OnCloseClick),
      controllers(ConfirmBTN_state));

void PanelCustomGiftPop::SetData(Shared<GemItemBean> bag, std::function<void()> saved)
{
    _gemItem = std::move(bag);
    _savecustomCallback = std::move(saved);
    _catchCustomGoodsBean = CustomChoices::SavedIn(*_gemItem);
    SkeinPanel::SetData();
}

size_t PanelCustomGiftPop::CountSlots() const
{
    const LobbyGiftbag* row = Catalogue::GetGiftBag(*_gemItem);
    // Raised to 0 first, because a negative customSlot would become a huge size_t.
    return row ? std::max(0, row->customSlot) : 0;
}

void PanelCustomGiftPop::UpdateView()
{
    _csGoodsItemList.clear();
    GGoodsList->ReturnItems();
    int32_t pos = -1;
    for (const auto& goods : CustomChoices::Of(*_gemItem)) {
        pos++;
        // pos has already moved on, so the rows may have gaps: with goods at 0 and 2 they carry 0
        // and 2, which Tap uses as indexes into Of.
        if (goods.goodsId < 1) continue;
        const auto item = SkeinManager::GListAddItemFromPool<PanelCustomGiftPopGoodsItem>(GGoodsList);
        item->SetData(pos, goods, [this](int32_t tapped) { Tap(tapped); });
        _csGoodsItemList.push_back(item);
    }
    ShowChoice();
}

// Once more takes it back.
void PanelCustomGiftPop::Tap(int32_t pos)
{
    const auto goods = CustomChoices::Of(*_gemItem)[pos];
    // A count above 0 means that the tap took a choice back. At 0 the goods are new and need a
    // free slot: with 3 slots and 3 chosen, a fourth is refused.
    if (std::erase_if(_catchCustomGoodsBean, [pos](const auto& chosen) { return chosen.pos == pos; }) == 0) {
        if (_catchCustomGoodsBean.size() >= CountSlots()) return Tell("ACTIVITY_CUSTOM_FULL");
        _catchCustomGoodsBean.push_back({.goodsId = goods.goodsId, .goodsNum = goods.count, .pos = pos});
    }
    ShowChoice();
}

void PanelCustomGiftPop::ShowChoice()
{
    const auto& chosen = _catchCustomGoodsBean;
    std::vector<std::optional<CustomGoodsBean>> slots(chosen.begin(), chosen.end());
    // Pads with empty slots: 2 chosen of 4 give two filled and two empty ones, and index 2 is
    // marked as next.
    slots.resize(CountSlots());
    SkeinTools::SetGListData<PanelCustomGiftPopSlotItem>(
        GSlotList, slots, [&](auto& slot, const auto& goods, int32_t index) {
            slot.SetData(goods, index == static_cast<int32_t>(chosen.size()), [this](int32_t pos) { Tap(pos); });
        });
    for (const auto& item : _csGoodsItemList)
        item->RefreshSelectedState(std::ranges::find(chosen, item->Pos(), &CustomGoodsBean::pos) != chosen.end());
    SetPage("ConfirmBTN_state", chosen.size() >= CountSlots());
}

void PanelCustomGiftPop::OnConfirmClick(ui::Event&)
{
    SaveCustomGiftReq::Data request{.giftbagId = _gemItem->productId};
    for (const auto& chosen : _catchCustomGoodsBean)
        request.customGoodsList.push_back(Share(chosen));
    // The callback holds the list that was sent, so taps made while waiting do not get into the
    // bag.
    Ask<SaveCustomGiftReq, LobbyRequestRes>(this, request, [this, saved = request.customGoodsList](const auto&) {
        _gemItem->customGoodsList = saved;
        _savecustomCallback();
        Close();
    });
}
