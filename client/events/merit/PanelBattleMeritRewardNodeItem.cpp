/*
 * Draws a single stop on the merit track, with its reward, its state and the bar of the stretch
 * before it, and passes a tap on to the claim callback. SetData stores the node, the merit and the
 * callback; UpdateView reads them, so it needs a node with both task and row set.
 */
#include "client/events/merit/PanelBattleMeritRewardNodeItem.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/Lists.h"
#include "config/tables/activity.h"
#include "protocol/messages/lobby/role_activity.h"

PANEL(PanelBattleMeritRewardNodeItem, nodes(GRewardLoader, GProgressValue, GMeritValueText), clicks(OnRewardClick),
      controllers(state, isNext));

void PanelBattleMeritRewardNodeItem::SetData(const Node& node, int32_t curMeritValue, std::function<void()> claim)
{
    _node = node;
    _curMeritValue = curMeritValue;
    _rewardClickCallback = std::move(claim);
    SkeinPanel::SetData();
}

void PanelBattleMeritRewardNodeItem::UpdateView()
{
    const int32_t state = _node.task->state, merit = _node.row->tValue2;
    // The icon of a reward that waits leaves the tap to the node.
    if (const auto rewards = config::ReadGoods(_node.row->reward(), '|', ','); !rewards.empty())
        SkeinManager::CreateGLoaderObject<PanelPartGoods>(GRewardLoader)
            ->SetData(rewards.front().goodsId, rewards.front().count, state != Reached);
    SetPage("state", state == Claimed ? "done" : state == Reached ? "ready" : "ahead");
    // From 100 to 300, a merit of 150 makes this the next node, with the bar at 50 of 200. At 300
    // it no longer is, and a node that starts at 300 takes over.
    SetPage("isNext", _node.from <= _curMeritValue && _curMeritValue < merit);
    GProgressValue->SetMax(merit - _node.from);
    GProgressValue->SetValue(_curMeritValue - _node.from);
    GMeritValueText->SetText(std::to_string(merit));
}

void PanelBattleMeritRewardNodeItem::OnRewardClick(ui::Event&)
{
    if (_node.task->state == Reached) _rewardClickCallback();
}
