/*
 * Draws one calendar day with its number, state and reward, and reports taps to the page with the
 * day's number.
 */
#include "client/events/signin/PanelDailySignInItem.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

using enum e_DailySigninState;

PANEL(PanelDailySignInItem, nodes(GDayText, GItemLoader), clicks(OnClick), controllers(State_Change));

void PanelDailySignInItem::SetData(int32_t day, const DailySign* reward, e_DailySigninState state,
                                   std::function<void(int32_t day)> clickCallback)
{
    _day = day;
    _dailySignConfig = reward;
    _state = state;
    _clickCallback = std::move(clickCallback);
    SkeinPanel::SetData();
}

void PanelDailySignInItem::UpdateView()
{
    GDayText->Fill({_day});
    SetPage("State_Change", static_cast<int32_t>(_state));
    GItemLoader->SetVisible(_dailySignConfig);
    if (!_dailySignConfig) return;
    // A single piece is passed as 0 and larger numbers as they are: 1 becomes 0, 5 stays 5.
    const int32_t count = _dailySignConfig->goodsNum;
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GItemLoader)
        ->SetData(_dailySignConfig->goodsId, count < 2 ? 0 : count, _state == e_cannotSignIn || _state == e_signedIn);
}

void PanelDailySignInItem::OnClick(ui::Event&)
{
    // Both open states share one callback. The page works out from the day whether it is a plain
    // sign-in or a make-up.
    if (_state == e_canSignIn || _state == e_makeUp) _clickCallback(_day);
}
