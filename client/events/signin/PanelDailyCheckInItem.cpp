/*
 * Draws one reward of the month from the row and state it is handed, and passes a tap on to the
 * page's callback.
 */
#include "client/events/signin/PanelDailyCheckInItem.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelDailyCheckInItem, nodes(Goods), clicks(OnGetRewardClick), controllers(State_Change));

void PanelDailyCheckInItem::SetData(const DailySign* info, State state, std::function<void()> claim)
{
    _info = info;
    _state = state;
    _claim = std::move(claim);
    SkeinPanel::SetData();
}

void PanelDailyCheckInItem::UpdateView()
{
    SetPage("State_Change", _state);
    Goods->SetVisible(_info);
    if (_info)
        SkeinManager::CreateGLoaderObject<PanelPartGoods>(Goods)->SetData(_info->goodsId, _info->goodsNum,
                                                                          _state != CanTake);
}

void PanelDailyCheckInItem::OnGetRewardClick(ui::Event&)
{
    // The callback carries no number, as the page has at most one place in CanTake. Taps in other
    // states are dropped.
    if (_state == CanTake) _claim();
}
