/*
 * Draws one reward for a number of signed days, with its own stretch of the progress track, and
 * passes a tap to the page while the reward can be claimed.
 */
#include "client/events/signin/PanelSumSignInRewardItem.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

using enum e_SumSigninRewardState;

PANEL(PanelSumSignInRewardItem, nodes(GProgress, GItemLoader, GSumNumText), clicks(OnClick), controllers(State_Change));
// The big item inherits all its code, so its layout must offer the same nodes, click and
// controller names.
PANEL(PanelSumSignInRewardBigItem, nodes(GProgress, GItemLoader, GSumNumText), clicks(OnClick),
      controllers(State_Change));

void PanelSumSignInRewardItem::SetData(const DailySignTotal& reward, int32_t curProgress, int32_t maxProgress,
                                       e_SumSigninRewardState state, std::function<void()> clickCallback)
{
    // Only the address of the row is kept, so the row must outlive its use here. UpdateView reads
    // it unchecked and needs SetData to have run.
    _dailySignTotalConfig = &reward;
    _curProgress = curProgress;
    _maxProgress = maxProgress;
    _state = state;
    _clickCallback = std::move(clickCallback);
    SkeinPanel::SetData();
}

void PanelSumSignInRewardItem::UpdateView()
{
    GProgress->SetMax(_maxProgress);
    GProgress->SetValue(_curProgress);
    // A single piece is passed as 0, while 2 or more keep their number.
    const int32_t count = _dailySignTotalConfig->goodsNum;
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GItemLoader)
        ->SetData(_dailySignTotalConfig->goodsId, count < 2 ? 0 : count, _state != e_canReceive);
    SetPage("State_Change", static_cast<int32_t>(_state));
    GSumNumText->SetText(std::to_string(_dailySignTotalConfig->id));
}

void PanelSumSignInRewardItem::OnClick(ui::Event&)
{
    if (_state == e_canReceive) _clickCallback();
}
