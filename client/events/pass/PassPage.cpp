/*
 * Gives the pass pages their purchase and their claiming. Each asks the server first and, once the
 * answer is in, writes the result into the shared _info and redraws from it. The store's item is
 * looked up by activity id each time it is needed, because the catalogue can arrive or change
 * while the page is open.
 */
#include "client/events/pass/PassPage.h"

#include "client/events/PanelEvents.h"
#include "client/events/entries/ActiviteButtonManager.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/PayManager.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

void PassPage::Start()
{
    // Subscribed before the request, so that its result can't be missed.
    Catalogue::Changed().Add(this, [this] { TryUpdateView(); });
    if (!Catalogue::IsReady()) Catalogue::Instance()->RequestProducts();
    SetStart();
}

Shared<GemItemBean> PassPage::FindItem() const
{
    const auto passes = Catalogue::GetGemItemsByType(Catalogue::activityPass);
    const auto own = std::ranges::find(passes, _info->activityId, [](const auto& item) { return item->productId; });
    return own == passes.end() ? Shared<GemItemBean>() : *own;
}

void PassPage::Buy(std::function<void()> bought)
{
    const Shared<GemItemBean> item = FindItem();
    if (!item) return;
    const auto end = [this, bought = std::move(bought)](const PayFinishedEventArgs& paid) {
        // Any other outcome leaves the pass as it was, to be bought again.
        if (paid.code != PayCode::Success) return;
        // Set before the callback and the redraw, so that both already find the pass bought.
        _info->used = DeadlineActiveInfo::Bought;
        if (bought) bought();
        TryUpdateView();
    };
    // The payment starts only in the reply to this check. The item is captured, so what is paid
    // for is the very item that was checked, even if the catalogue changes in between.
    Ask<CheckPayReq, LobbyRequestRes>(
        this, {.itemId = item->itemId, .price = item->price},
        [this, item, end](const auto&) { PayManager::Instance()->CheckPay(item, 1, Ref(this), end); });
}

void PassPage::ClaimLevels(const std::vector<int32_t>& taskIds)
{
    constexpr int32_t Everything = 2;
    Ask<ActivityPassGetRewardReq, ActivityPassGetRewardRes>(
        this, {.activityId = _info->activityId, .taskIds = taskIds, .type = Everything}, &PassPage::OnClaimed);
}

void PassPage::OnClaimed(const ActivityPassGetRewardRes::Data& reply)
{
    for (const auto& claimed : reply.taskIds) {
        const auto level =
            std::ranges::find(_info->tasks, claimed->taskId, [](const auto& task) { return task->_taskId; });
        // A reply for a task that this activity doesn't have is skipped.
        if (level == _info->tasks.end()) continue;
        (*level)->_state = static_cast<DeadlineMissionInfo::State>(claimed->state);
        (*level)->_progress = claimed->progress;
    }
    if (!reply.rewards.empty()) UIManager::Instance()->ShowGoodsResultShowDialog(ToRewards(reply.rewards));
    // The refreshes come after the loop, so that they find the new states.
    GameUtils::SynPlayerGem();
    ActiviteButtonManager::Instance()->RefreshView();
    PanelEvents::RefreshReds();
    TryUpdateView();
}
