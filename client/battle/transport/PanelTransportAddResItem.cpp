/*
 * Lets the player choose an amount of one kind of goods between 0 and a maximum, and offers it to
 * the callback given with SetData. Slider, step buttons and number dialog all end in Choose, which
 * clamps the amount and asks for a redraw. Confirming hands the amount to the callback, whose
 * answer decides whether it is put back.
 */
#include "client/battle/transport/PanelTransportAddResItem.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelChangeNumDialog.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/goods.h"

#include <algorithm>
#include <cmath>
#include <utility>

PANEL(PanelTransportAddResItem, nodes(GIconLoader, GValueText, GValueSlider, GConfirmBtn),
      clicks(OnSubClick, OnAddClick, OnChangeNumCountClick, OnConfirmClick));

void PanelTransportAddResItem::SetData(int32_t id, int32_t count, int32_t most, std::function<bool(int32_t)> onAdd)
{
    _goodsId = id;
    _maxValue = most;
    _curValue = std::min(count, most);
    _add = std::move(onAdd);
    SkeinPanel::SetData();
}

void PanelTransportAddResItem::Start()
{
    // Rounds up, so a slider at 2.3 chooses 3.
    GValueSlider->onChange.Add(this, [this](ui::Event&) { Choose(ToInt(std::ceil(GValueSlider->GetValue()))); });
    SetStart();
}

void PanelTransportAddResItem::UpdateView()
{
    const Goods* goods = GoodsManager::GetGoods(_goodsId);
    ShowIcon(GIconLoader, goods ? goods->icon() : "");
    GValueText->Fill({_curValue, _maxValue});
    GValueSlider->SetMin(0);
    GValueSlider->SetMax(_maxValue);
    GValueSlider->SetValue(_curValue);
    GConfirmBtn->SetEnabled(_curValue > 0);
}

void PanelTransportAddResItem::Choose(int32_t count)
{
    _curValue = std::clamp(count, 0, _maxValue);
    TryUpdateView();
}

void PanelTransportAddResItem::OnChangeNumCountClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelChangeNumDialog>()->SetData(
        _curValue, [self = Ref(this), id = _goodsId](int32_t count) {
            // The dialog can outlive this item or see it refilled with other goods; its number is
            // then dropped.
            if (self && self->_goodsId == id) self->Choose(count);
        });
}

void PanelTransportAddResItem::OnConfirmClick(ui::Event&)
{
    const auto answer = _add; // the list is drawn anew meanwhile
    // Zeroed before asking, so that Count gives 0 while the callback runs. A refused 30 is put
    // back as 30.
    const int32_t count = std::exchange(_curValue, 0);
    if (count > 0 && !answer(count)) _curValue = count;
}
