/*
 * Draws one stage of the fund: its level, first paid reward, claim state and the progress towards
 * the following stage. SetData stores what the owner worked out and redraws. The owner also calls
 * IsClaimable to gather the stages to claim, so the page shown and the request follow the same
 * rule.
 */
#include "client/events/fund/PanelGrowthFundProgressItem.h"

#include "client/core/ConfigSets.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/activity.h"
#include "config/tables/role.h"

#include <fmt/format.h>

using State = DeadlineMissionInfo::State;

PANEL(PanelGrowthFundProgressItem, nodes(GGoods, GPoint, GLevel, GProgress), clicks(OnClickRewardGoods),
      controllers(state, isNext));

void PanelGrowthFundProgressItem::SetData(Shared<DeadlineMissionInfo> stage, int32_t curLevel, int32_t curExp,
                                          bool isBought, bool isNext, int32_t nextTargetLevel,
                                          std::function<void()> claim)
{
    _curLevel = curLevel;
    _curExp = curExp;
    _deadlineMissionInfo = std::move(stage);
    _isBought = isBought;
    _isNext = isNext;
    _nextTargetLevel = nextTargetLevel;
    _clickCallBack = std::move(claim);
    SkeinPanel::SetData();
}

// There is no free reward: whatever else was noted of a stage, the paid one is still there.
bool PanelGrowthFundProgressItem::IsClaimable(const DeadlineMissionInfo& stage, bool isBought)
{
    return isBought && stage._state != State::NotFinished && stage._state != State::GetRewarded;
}

bool PanelGrowthFundProgressItem::IsEarned() const
{
    return _curLevel >= _deadlineMissionInfo->active_task->tValue1;
}

void PanelGrowthFundProgressItem::OnClickRewardGoods(ui::Event&)
{
    // Looks at the level alone, so an earned but unpaid stage also calls back, and the owner can
    // tell the player to buy.
    if (IsEarned()) _clickCallBack();
}

void PanelGrowthFundProgressItem::UpdateView()
{
    const DeadlineMissionInfo& stage = *_deadlineMissionInfo;
    GPoint->SetText(fmt::format("{}", stage.active_task->tValue1));
    SkeinTools::SetRoleLevelData(GLevel, stage.active_task->tValue1);
    SetPage("isNext", _isNext);
    // Unfinished and claimed are tested first, so "unpaid" is left for a finished stage of a fund
    // not bought.
    SetPage("state", stage._state == State::NotFinished   ? "ahead"
                     : stage._state == State::GetRewarded ? "claimed"
                     : IsClaimable(stage, _isBought)      ? "ready"
                                                          : "unpaid");
    GGoods->SetVisible(!stage.payRewards.empty());
    // Only the first paid reward is shown, and front() needs a list that is not empty.
    if (!stage.payRewards.empty())
        SkeinManager::CreateGLoaderObject<PanelPartGoods>(GGoods)->SetData(stage.payRewards.front().goodsId,
                                                                           stage.payRewards.front().count, !IsEarned());
    ShowProgress();
}

// Experience between two levels of the fund. Behind the last one there is nothing more to reach.
void PanelGrowthFundProgressItem::ShowProgress()
{
    const int32_t from = _deadlineMissionInfo->active_task->tValue1;
    // Adds up exp from first up to, but not including, end: 10 and 12 take levels 10 and 11.
    const auto needed = [](int32_t first, int32_t end) {
        double sum = 0;
        for (const LobbyRoleLevel& row : Config<TLobbyRoleLevel>()._data)
            if (first <= row.level && row.level < end) sum += row.exp;
        return sum;
    };
    const bool isPast = _curLevel >= from && (_nextTargetLevel < 0 || _curLevel >= _nextTargetLevel);
    GProgress->SetMax(isPast ? 100 : needed(from, _nextTargetLevel));
    // From 10 to 15 at level 12, the value is the exp of levels 10 and 11 plus curExp, against a
    // maximum of levels 10 to 14. Before level 10 it is 0.
    GProgress->SetValue(isPast ? 100 : _curLevel < from ? 0 : needed(from, _curLevel) + _curExp);
}
