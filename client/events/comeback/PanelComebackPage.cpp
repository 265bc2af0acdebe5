/*
 * Takes the code of an inviter and shows its reward and the comeback tasks. A confirmed code goes
 * to the lobby, and only the answer marks it as used, redraws the page and shows what was
 * received.
 */
#include "client/events/comeback/PanelComebackPage.h"

#include "client/ui/PlayerState.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/activity.h"
#include "config/tables/goods.h"

#include <algorithm>

PANEL(PanelComebackPage, nodes(GTaskList, GCodeInput, GRewardIconLoader, GRewardNumText),
      clicks(OnInviteCodeConfirmClick), controllers(show));

// What can be claimed comes first, then what is to be done.
static int32_t PlaceOf(const DeadlineMissionInfo& task)
{
    using State = DeadlineMissionInfo::State;
    return task._state == State::Finished ? 0 : task._state == State::NotFinished ? 1 : 2;
}

void PanelComebackPage::Start()
{
    // Submitting in the input field does the same as the confirm button.
    GCodeInput->onSubmit.Add(this, &PanelComebackPage::OnInviteCodeConfirmClick);
    SetStart();
}

void PanelComebackPage::UpdateView()
{
    GCodeInput->SetText("");
    SetPage("show", _activeInfo->used != 0);
    ShowReward();
    Tasks tasks = GetTasks(Comeback, _activeInfo->_invitePlayerType != 0, _activeInfo->active_info->specialTaskId());
    // Pairs compare by place, then by order: a finished task of order 9 gives (0, 9) and precedes
    // an unfinished one of order 1, (1, 1). Equal pairs keep their sequence.
    std::ranges::stable_sort(tasks, {},
                             [](const auto& task) { return std::pair(PlaceOf(*task), task->active_task->order); });
    CreateTaskList(tasks);
}

void PanelComebackPage::ShowReward()
{
    // Only the first reward is shown. An empty list or unknown goods clear both icon and number.
    const auto rewards = config::ReadGoods(_activeInfo->active_info->reward(), '|', ',');
    const Goods* goods = rewards.empty() ? nullptr : GoodsManager::GetGoods(rewards[0].goodsId);
    ShowIcon(GRewardIconLoader, goods ? goods->icon() : "");
    GRewardNumText->SetText(goods ? std::to_string(rewards[0].count) : "");
}

void PanelComebackPage::OnInviteCodeConfirmClick(ui::Event&)
{
    const std::string code = GCodeInput->GetText();
    if (code.empty()) return;
    Ask<LobbyUseActivityCodeReq, LobbyUseActivityCodeRep>(
        this, {.activityId = _activeInfo->activityId, ._ranCode = code}, &PanelComebackPage::OnLobbyUseActivityCodeRes);
}

void PanelComebackPage::OnLobbyUseActivityCodeRes(const LobbyUseActivityCodeRep::Data& reply)
{
    // Set by hand before the update, since UpdateView chooses the "show" page by it.
    _activeInfo->used = 1;
    TryUpdateView();
    GameUtils::SynPlayerGem();
    if (!reply.reward.empty()) UIManager::Instance()->ShowGoodsResultShowDialog(ToRewards(reply.reward));
}
