/*
 * Draws one level of the pass: a bar from the level before to this one, one free reward and up to
 * two paid ones. GetFree and GetPaid work out from the level's state whether each side can be
 * claimed, and both the drawing and the taps rely on them, so what looks claimable is what reacts.
 * The claim itself is left to the callback from SetData.
 */
#include "client/events/pass/PanelActivityPassRewardItem.h"

#include "client/events/pass/PanelActivityPassRewardItemGood.h"
#include "client/events/pass/PassLevels.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/activity.h"

#include <algorithm>

using State = DeadlineMissionInfo::State;

PANEL(PanelActivityPassRewardItem, nodes(GProgress, GProgressTex, GRewardLoader1, GRewardLoader2, GRewardLoader3),
      clicks(OnFreeItemClick, OnPayItemClick), controllers(unlock1, unlock2));

void PanelActivityPassRewardItem::SetData(Shared<DeadlineMissionInfo> level, bool isBought, int32_t preNum,
                                          std::function<void()> claim)
{
    _deadlineMissionInfo = std::move(level);
    _isBought = isBought;
    _preNum = preNum;
    _receiveClickCallback = std::move(claim);
    SkeinPanel::SetData();
}

void PanelActivityPassRewardItem::UpdateView()
{
    const DeadlineMissionInfo& level = *_deadlineMissionInfo;
    const int32_t target = PassLevels::GetTarget(*level.active_task);
    const bool isReached = level._progress >= target;
    GProgressTex->SetText(PassLevels::ToText(*level.active_task, target));
    // The bar measures only the stretch since the level before. With preNum 100, a target of 250
    // and a progress of 160 it shows 60 of 150; a progress of 80 is held at 0. A reached level
    // shows 1 of 1, however far the progress has gone beyond it.
    GProgress->SetMax(isReached ? 1 : target - _preNum);
    GProgress->SetValue(isReached ? 1 : std::max(0, level._progress - _preNum));
    SetPage("unlock1", isReached);
    // The paid side needs both the level and the pass.
    SetPage("unlock2", isReached && _isBought);
    ShowReward(GRewardLoader1, level.rewards, 0, GetFree());
    ShowReward(GRewardLoader2, level.payRewards, 0, GetPaid());
    ShowReward(GRewardLoader3, level.payRewards, 1, GetPaid());
}

// With only the paid reward taken, the free one is still there.
PanelActivityPassRewardItem::Get PanelActivityPassRewardItem::GetFree() const
{
    switch (_deadlineMissionInfo->_state) {
    case State::NotFinished:
        return NotYet;
    case State::Finished:
    case State::GetActivityPassPayReward:
        return Claimable;
    default:
        return Claimed;
    }
}

// Without the pass a reached level stays at NotYet here; buying it turns the same state into
// Claimable.
PanelActivityPassRewardItem::Get PanelActivityPassRewardItem::GetPaid() const
{
    switch (_deadlineMissionInfo->_state) {
    case State::NotFinished:
        return NotYet;
    case State::Finished:
    case State::GetActivityPassFreeReward:
        return _isBought ? Claimable : NotYet;
    default:
        return Claimed;
    }
}

void PanelActivityPassRewardItem::ShowReward(const Ref<ui::Loader>& loader,
                                             const std::vector<config::GoodsCount>& rewards, size_t index, Get state)
{
    // A level with fewer rewards hides the loaders that are left over.
    loader->SetVisible(index < rewards.size());
    // The tip is turned off for a claimable reward, where a tap claims instead.
    if (index < rewards.size())
        SkeinManager::CreateGLoaderObject<PanelActivityPassRewardItemGood>(loader)->SetData(
            rewards[index].goodsId, rewards[index].count, state, state != Claimable);
}

void PanelActivityPassRewardItem::OnFreeItemClick(ui::Event&)
{
    // The callback takes no level: PanelActivityPassMain claims all that is there, not just this
    // one.
    if (GetFree() == Claimable) _receiveClickCallback();
}

void PanelActivityPassRewardItem::OnPayItemClick(ui::Event&)
{
    if (GetPaid() == Claimable) _receiveClickCallback();
}
