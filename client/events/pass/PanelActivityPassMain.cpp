#include "client/events/pass/PanelActivityPassMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/events/DeadlineMissionManager.h"
#include "client/events/pass/PanelActivityPassRewardItem.h"
#include "client/events/pass/PassLevels.h"
#include "client/shop/Catalogue.h"
#include "client/shop/GemShop.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/activity.h"
#include "config/tables/shop.h"

#include <algorithm>

using State = DeadlineMissionInfo::State;

PANEL(PanelActivityPassMain, nodes(GActivityName, TimeLabel, GActivityTitle, GTipsBtn, GBuyBtn, GPaidIcon, GItemList),
      clicks(OnBuyClick, OnGetAllClick), controllers(IsBuy));

void PanelActivityPassMain::Start()
{
    Catalogue::Changed().Add(this, [this] { TryUpdateView(); });
    SetStart();
}

void PanelActivityPassMain::UpdateView()
{
    GActivityName->SetText(_info->GetTitle());
    GTipsBtn->SetTooltip(_info->GetContent());
    ShowTime(TimeLabel);
    ShowOffer();
    ShowTrack();
}

// --- The pass itself

Shared<GemItemBean> PanelActivityPassMain::FindItem() const
{
    const auto passes = Catalogue::GetGemItemsByType(Catalogue::activityPass);
    const auto own = std::ranges::find(passes, _info->activityId, [](const auto& item) { return item->productId; });
    return own == passes.end() ? Shared<GemItemBean>() : *own;
}

void PanelActivityPassMain::ShowOffer()
{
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
    const Shared<GemItemBean> item = FindItem();
    if (!item) return;
    GemShop::CheckAndBuy(item, Ref(this), [this, id = _info->activityId] {
        // The page may show another pass meanwhile.
        if (const auto pass = DeadlineMissionManager::Instance()->GetActiveInfoById(id))
            pass->used = DeadlineActiveInfo::Bought;
        TryUpdateView();
        DeadlineMissionManager::Instance()->SendLobbyActivityPageInfoReq();
    });
}

// --- Its levels

void PanelActivityPassMain::ShowTrack()
{
    std::vector<Shared<DeadlineMissionInfo>> levels;
    std::ranges::copy_if(_info->tasks, std::back_inserter(levels), [](const auto& task) { return task->active_task; });
    std::ranges::stable_sort(levels, {}, [](const auto& task) { return task->active_task->order; });
    GActivityTitle->SetText("");
    GItemList->ReturnItems();
    if (levels.empty()) return;

    int32_t reached = 0, before = 0;
    for (const auto& level : levels) {
        reached = std::max(reached, level->_progress);
        SkeinManager::GListAddItemFromPool<PanelActivityPassRewardItem>(GItemList)->SetData(
            level, _info->IsBought(), before, [this] { ReceiveClickCallback(); });
        before = PassLevels::GetTarget(*level->active_task);
    }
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
    for (const auto& level : _info->tasks)
        if (level->_state == State::Finished || level->_state == State::GetActivityPassPayReward ||
            (level->_state == State::GetActivityPassFreeReward && _info->IsBought()))
            ids.push_back(level->_taskId);
    if (ids.empty()) return Tell("ACTIVITYPASS_NOGOODS");
    constexpr int32_t Everything = 2;
    Ask<ActivityPassGetRewardReq, ActivityPassGetRewardRes>(
        this, {.activityId = _info->activityId, .taskIds = ids, .type = Everything},
        &PanelActivityPassMain::OnActivityPassGetRewardRes);
}

void PanelActivityPassMain::OnActivityPassGetRewardRes(const ActivityPassGetRewardRes::Data& reply)
{
    if (const auto pass = DeadlineMissionManager::Instance()->GetActiveInfoById(reply.activityId))
        for (const auto& level : pass->tasks)
            for (const auto& claimed : reply.taskIds)
                if (claimed->taskId == level->_taskId) {
                    level->_state = static_cast<State>(claimed->state);
                    level->_progress = claimed->progress;
                }
    TryUpdateView();
    if (!reply.rewards.empty()) UIManager::Instance()->ShowGoodsResultShowDialog(ToRewards(reply.rewards));
    GameUtils::SynPlayerGem();
    DeadlineMissionManager::Instance()->SendLobbyActivityPageInfoReq(); // red points
}
