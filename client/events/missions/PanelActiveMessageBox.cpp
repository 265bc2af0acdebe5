/*
 * Lets the player pick a count from 1 to the offer's limit and hands it to the callback on
 * confirmation. Slider and buttons all go through Choose, which clamps the count and brings slider
 * and labels in line with it.
 */
#include "client/events/missions/PanelActiveMessageBox.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>

PANEL(PanelActiveMessageBox, nodes(CostLb, ChangeLb, GoodsLeft, GoodsRight, Slider),
      clicks(OnAddClick, OnReduceClick, OnMaxClick, OnCancelClick, OnConfirmClick));

void PanelActiveMessageBox::SetData(const Exchange& exchange, std::function<void(int32_t)> confirm)
{
    _offer = exchange;
    _callback = std::move(confirm);
    SkeinPanel::SetData();
}

void PanelActiveMessageBox::Start()
{
    Slider->SetWholeNumbers(true);
    Slider->onChange.Add(this, [this](ui::Event&) { OnSlide(); });
    SetStart();
}

void PanelActiveMessageBox::UpdateView()
{
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GoodsLeft)->SetData(_offer.cost.goodsId, _offer.held);
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GoodsRight)->SetData(_offer.reward.goodsId, _offer.reward.count);
    Slider->SetMin(1);
    Slider->SetMax(_offer.most);
    // Clamps the present count again, as a new offer may allow fewer.
    Choose(_count);
}

// Among so many a single step is a finger that trembles.
void PanelActiveMessageBox::OnSlide()
{
    constexpr int32_t Many = 1000;
    const auto wanted = static_cast<int32_t>(Slider->GetValue());
    // With a limit of 5000 and a count of 200, a move to 201 is ignored and one to 202 counts.
    // With a limit of 1000, 201 counts too.
    if (_offer.most <= Many || std::abs(wanted - _count) > 1) Choose(wanted);
}

void PanelActiveMessageBox::Choose(int32_t wanted)
{
    // std::clamp needs a limit of at least 1, which whoever fills the Exchange must ensure.
    _count = std::clamp(wanted, 1, _offer.most);
    Slider->SetValue(_count);
    CostLb->SetText(fmt::format("{}/{}", _count * _offer.cost.count, _offer.held));
    ChangeLb->SetText(fmt::format("{}/{}", _count, _offer.most));
}

void PanelActiveMessageBox::OnConfirmClick(ui::Event&)
{
    _callback(_count);
    Close();
}
