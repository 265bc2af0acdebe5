/*
 * Draws one login day and sorts its two clicks by the day's state. The state isn't kept here:
 * GetState asks RoleProgress each time, so a click goes by the present state even if the item was
 * drawn earlier. The item sends nothing itself; a claim goes through the callback.
 */
#include "client/events/sevendays/PanelSevendaysLoginItem.h"

#include "client/session/player/RoleProgress.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelGoodsTip.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/goods.h"

PANEL(PanelSevendaysLoginItem, nodes(GBgLoader, GItemIcon, GDayText, GItemNameText, GItemNumText),
      clicks(OnGetRewardClick, OnShowTipsClick), controllers(state));

void PanelSevendaysLoginItem::SetData(const ActivitySevendaysLogin& day, std::function<void()> claim)
{
    // Keeps the address, not a copy, so the row must outlive the item. The main panel passes rows
    // of the config table.
    _sevendaysLoginConfig = &day;
    _claim = std::move(claim);
    SkeinPanel::SetData();
}

PanelSevendaysLoginItem::State PanelSevendaysLoginItem::GetState() const
{
    // A plain cast, so the numbers in RoleProgress must follow the order of State.
    return static_cast<State>(RoleProgress::OnGetSevendaysLogionStateByday(_sevendaysLoginConfig->id));
}

void PanelSevendaysLoginItem::UpdateView()
{
    const ActivitySevendaysLogin& day = *_sevendaysLoginConfig;
    const Goods* goods = GoodsManager::GetGoods(day.rewardsId);
    ShowIcon(GBgLoader, day.rewardsBg(), "7日登录");
    GDayText->Fill({day.id});
    ShowIcon(GItemIcon, goods ? goods->icon() : "");
    GItemNameText->SetText(goods ? goods->name() : "");
    GItemNumText->SetText(goods ? "x" + std::to_string(day.rewardsNum) : "");
    SetPage("state", GetState());
}

void PanelSevendaysLoginItem::OnGetRewardClick(ui::Event&)
{
    if (GetState() == CanTake) _claim();
}

void PanelSevendaysLoginItem::OnShowTipsClick(ui::Event& event)
{
    const Goods* goods = GoodsManager::GetGoods(_sevendaysLoginConfig->rewardsId);
    // The tip is for days that can't be claimed yet. In the other states this returns before Stop,
    // so the click travels on.
    if (GetState() != NotYet || !goods) return;
    event.Stop();
    UIManager::Instance()->AddPopupPanel<PanelGoodsTip>()->SetData(*goods, Panel);
}
