/*
 * Shows an activity pass: what it costs at the store, its levels in order, and what can be
 * claimed. Everything is drawn from _info, which PassPage changes in place after a purchase or a
 * claim before it asks for a redraw. The claim button and a tap on a level's reward both end in
 * ReceiveClickCallback, which gathers the levels and hands them to ClaimLevels.
 */
#include "client/events/pass/PanelActivityPassMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/events/pass/PanelActivityPassRewardItem.h"
#include "client/events/pass/PassLevels.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/activity.h"
#include "config/tables/shop.h"

#include <algorithm>

using State = DeadlineMissionInfo::State;

PANEL(PanelActivityPassMain, nodes(GActivityName, TimeLabel, GActivityTitle, GTipsBtn, GBuyBtn, GPaidIcon, GItemList),
      clicks(OnBuyClick, OnGetAllClick), controllers(IsBuy));

void PanelActivityPassMain::UpdateView()
{
    GActivityName->SetText(_info->GetTitle());
    GTipsBtn->SetTooltip(_info->GetContent());
    ShowTime(TimeLabel);
    ShowOffer();
    ShowTrack();
    // Other redraws, such as the one after a claim, don't scroll the list back to the top.
    if (IsAnother()) GItemList->ScrollTo(0);
}

// --- The pass itself

void PanelActivityPassMain::ShowOffer()
{
    // The icon comes from the config table and so doesn't wait for the store; the price and the
    // enabled button do.
    const auto& rows = Config<TPayPrototype>()._data;
    const auto pass = std::ranges::find_if(rows, [this](const PayPrototype& row) {
        return row.type == Catalogue::activityPass && row.productId == _info->activityId;
    });
    ShowIcon(GPaidIcon, pass == rows.end() ? "" : pass->icon());
    const auto item = FindItem();
    GBuyBtn->SetEnabled(bool(item));
    GBuyBtn->SetText(item ? Catalogue::PriceText(*item) : "--");
    SetPage("IsBuy", _info->IsBought());
}

void PanelActivityPassMain::OnBuyClick(ui::Event&)
{
    Buy();
}

// --- Its levels

void PanelActivityPassMain::ShowTrack()
{
    std::vector<Shared<DeadlineMissionInfo>> levels;
    // Tasks without a config row are left out, since the sorting and the rows below read it.
    std::ranges::copy_if(_info->tasks, std::back_inserter(levels), [](const auto& task) { return task->active_task; });
    std::ranges::stable_sort(levels, {}, [](const auto& task) { return task->active_task->order; });
    GActivityTitle->SetText("");
    GItemList->ReturnItems();
    if (levels.empty()) return;

    // Each row gets the target of the level before it: targets of 100, 250 and 400 give 0, 100 and
    // 250. After the loop before is 400, the last target, so reached >= before means that the
    // whole track is done.
    int32_t reached = 0, before = 0;
    for (const auto& level : levels) {
        reached = std::max(reached, level->_progress);
        SkeinManager::GListAddItemFromPool<PanelActivityPassRewardItem>(GItemList)->SetData(
            level, _info->IsBought(), before, [this] { ReceiveClickCallback(); });
        before = PassLevels::GetTarget(*level->active_task);
    }
    // The suffix is added before formatting, so the reached level is filled into the joined text.
    std::string title = _info->active_info->conditionText();
    if (reached >= before) title += Localization::Get("ACTIVITYPASS_FINISHED");
    GActivityTitle->SetText(ui::Format(title, {PassLevels::ToText(*levels.front()->active_task, reached)}));
}

// --- Claiming

void PanelActivityPassMain::OnGetAllClick(ui::Event&)
{
    ReceiveClickCallback();
}

// All that is there, whichever was tapped.
void PanelActivityPassMain::ReceiveClickCallback()
{
    std::vector<int32_t> ids;
    // The state tells which half was taken. Finished has both left, GetActivityPassPayReward still
    // has the free one, and GetActivityPassFreeReward has only the paid one, which counts just for
    // those who bought the pass. This must agree with GetFree and GetPaid in
    // PanelActivityPassRewardItem, or a reward would look claimable and not be sent.
    for (const auto& level : _info->tasks)
        if (level->_state == State::Finished || level->_state == State::GetActivityPassPayReward ||
            (level->_state == State::GetActivityPassFreeReward && _info->IsBought()))
            ids.push_back(level->_taskId);
    if (ids.empty()) return Tell("ACTIVITYPASS_NOGOODS");
    ClaimLevels(ids);
}
