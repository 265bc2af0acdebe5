/*
 * Lets the player pick a count between 0 and what is owned. The slider, the plus and minus clicks
 * and the number dialog all end in Choose, which limits the count, redraws the row and then tells
 * the listener given to SetData.
 */
#include "client/battle/affairs/PanelLeaderImprovementResItem.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelChangeNumDialog.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/goods.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

PANEL(PanelLeaderImprovementResItem, nodes(GIconLoader, GValueText, GValueSlider),
      clicks(OnSubClick, OnAddClick, OnChangeNumCountClick));

void PanelLeaderImprovementResItem::SetData(int32_t goodsId, int32_t owned, std::function<void(int32_t)> changed)
{
    _goodsId = goodsId;
    _curValue = 0;
    _maxValue = owned;
    _changed = std::move(changed);
    SkeinPanel::SetData();
}

void PanelLeaderImprovementResItem::Start()
{
    // Slider values may be fractions, and rounding up makes 2.1 count as 3.
    GValueSlider->onChange.Add(
        this, [this](ui::Event&) { Choose(static_cast<int32_t>(std::ceil(GValueSlider->GetValue()))); });
    SetStart();
}

void PanelLeaderImprovementResItem::UpdateView()
{
    const Goods* goods = GoodsManager::GetGoods(_goodsId);
    ShowIcon(GIconLoader, goods ? goods->icon() : "");
    SetValue();
}

void PanelLeaderImprovementResItem::SetValue()
{
    GValueText->SetText(fmt::format("{}/{}", _curValue, _maxValue));
    GValueSlider->SetMax(_maxValue);
    GValueSlider->SetValue(_curValue);
    GValueSlider->SetEnabled(_maxValue > 0);
}

void PanelLeaderImprovementResItem::Choose(int32_t count)
{
    // The inner max keeps the range valid when the owned count is negative, since std::clamp needs
    // low <= high. With 5 owned, 7 becomes 5 and -1 becomes 0.
    _curValue = std::clamp(count, 0, std::max(_maxValue, 0));
    SetValue();
    _changed(_curValue);
}

void PanelLeaderImprovementResItem::OnChangeNumCountClick(ui::Event&)
{
    // The dialog answers later, so the row is checked again before use.
    UIManager::Instance()->AddPopupPanel<PanelChangeNumDialog>()->SetData(
        _curValue, [self = Ref(this)](int32_t count) {
            if (self) self->Choose(count);
        });
}
