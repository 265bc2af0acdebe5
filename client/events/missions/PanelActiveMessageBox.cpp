#include "client/events/missions/PanelActiveMessageBox.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelActiveMessageBox, nodes(CostLb, ChangeLb, GoodsLeft, GoodsRight, Slider),
      clicks(OnAddClick, OnReduceClick, OnMaxClick, OnCancelClick, OnConfirmClick));

void PanelActiveMessageBox::SetData(const Exchange& exchange, std::function<void(int32_t)> confirm)
{
    offer = exchange;
    _callback = std::move(confirm);
    SkeinPanel::SetData();
}

void PanelActiveMessageBox::Start()
{
    Slider->SetWholeNumbers(true);
    Slider->onChange.Add(this, [this](ui::Event&) { Choose(static_cast<int32_t>(Slider->GetValue())); });
    SetStart();
}

void PanelActiveMessageBox::UpdateView()
{
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GoodsLeft)->SetData(offer.cost.goodsId, offer.held);
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GoodsRight)->SetData(offer.reward.goodsId, offer.reward.count);
    Slider->SetMin(1);
    Slider->SetMax(offer.most);
    Choose(count);
}

void PanelActiveMessageBox::Choose(int32_t wanted)
{
    count = std::clamp(wanted, 1, offer.most);
    Slider->SetValue(count);
    CostLb->SetText(fmt::format("{}/{}", count * offer.cost.count, offer.held));
    ChangeLb->SetText(fmt::format("{}/{}", count, offer.most));
}

void PanelActiveMessageBox::OnConfirmClick(ui::Event&)
{
    _callback(count);
    Close();
}
