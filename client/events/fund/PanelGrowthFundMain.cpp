#include "client/events/fund/PanelGrowthFundMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/events/DeadlineMissionManager.h"
#include "client/events/fund/PanelGrowthFundProgressItem.h"
#include "client/shop/Catalogue.h"
#include "client/shop/GemShop.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/activity.h"
#include "config/tables/shop.h"

#include <algorithm>

PANEL(PanelGrowthFundMain,
      nodes(BuyBtn, GActivityName, GSubActivityName, GTipsBtn, GValueBonus, GActivityItemList, GFirstRewardItemList),
      clicks(OnBuyButtonClick, OnGetRewardButtonClick), controllers(state, claimable));

void PanelGrowthFundMain::Start()
{
    Catalogue::Changed().Add(this, [this] { TryUpdateView(); });
    PlayerState::PurseChanged().Add(this, [this] { TryUpdateView(); }); // the role may have reached a level
    Catalogue::Instance()->RequestProducts();
    SetStart();
}

PanelGrowthFundMain::Tasks PanelGrowthFundMain::GetStages() const
{
    Tasks stages = _info->tasks;
    std::erase_if(stages, [](const auto& stage) { return !stage->active_task; });
    std::ranges::stable_sort(stages, {}, [](const auto& stage) { return stage->active_task->order; });
    return stages;
}

std::vector<int32_t> PanelGrowthFundMain::GetClaimable() const
{
    std::vector<int32_t> ids;
    for (const auto& stage : GetStages())
        if (PanelGrowthFundProgressItem::IsClaimable(*stage, _info->IsBought())) ids.push_back(stage->_taskId);
    return ids;
}

Shared<GemItemBean> PanelGrowthFundMain::GetItem() const
{
    const auto items = Catalogue::GetGemItemsByType(Catalogue::activityPass);
    const auto item = std::ranges::find(items, _info->activityId, [](const auto& each) { return each->productId; });
    return item == items.end() ? nullptr : *item;
}

static const LobbyGiftbag* FirstBagOf(const DeadlineActiveInfo& fund)
{
    const int32_t id = fund.active_info ? fund.active_info->jumpId : 0;
    return id > 0 ? Config<TLobbyGiftbag>().Get(id) : nullptr;
}

std::vector<ShowInfo> PanelGrowthFundMain::GetFirstRewards() const
{
    const LobbyGiftbag* bag = FirstBagOf(*_info);
    return bag ? ToRewards(bag->Goods()) : std::vector<ShowInfo>();
}

void PanelGrowthFundMain::UpdateView()
{
    const bool isBought = _info->IsBought();
    const Shared<GemItemBean> item = GetItem();
    const LobbyGiftbag* bag = FirstBagOf(*_info);
    GActivityName->SetText(_info->GetTitle());
    GSubActivityName->SetText(_info->active_info ? _info->active_info->subTitle() : "");
    GTipsBtn->SetTooltip(_info->GetContent());
    SetPage("state", isBought ? "bought" : "open");
    SetPage("claimable", !GetClaimable().empty());
    BuyBtn->SetEnabled(bool(item));
    BuyBtn->SetText(item ? Catalogue::PriceText(*item) : Localization::Get("FUND_NOT_SOLD"));
    GValueBonus->SetText(bag ? bag->bonus() : "");
    ShowRewards(GFirstRewardItemList, GetFirstRewards());
    ShowStages();
}

void PanelGrowthFundMain::ShowStages()
{
    const Tasks stages = GetStages();
    const size_t last = stages.size() - 1;
    size_t next = stages.empty() ? 0 : last;
    for (size_t i = stages.size(); i-- > 0;)
        if (stages[i]->_state == DeadlineMissionInfo::State::NotFinished) next = i;
    const bool isFirst = GActivityItemList->CountChildren() == 0;
    SkeinTools::SetGListData<PanelGrowthFundProgressItem>(
        GActivityItemList, stages, [&](auto& row, const auto& stage, int32_t index) {
            const bool isLast = static_cast<size_t>(index) == last;
            const bool isNext = _info->IsBought() && static_cast<size_t>(index) == next &&
                                stage->_state == DeadlineMissionInfo::State::NotFinished;
            row.SetData(stage, _info->IsBought(), isNext,
                        isLast ? -1 : stages[static_cast<size_t>(index) + 1]->active_task->tValue1,
                        [this] { GetReward(); });
        });
    if (isFirst && !stages.empty()) GActivityItemList->ScrollTo(static_cast<int>(next));
}

// --- Claiming and buying

void PanelGrowthFundMain::GetReward()
{
    const std::vector<int32_t> ids = GetClaimable();
    if (ids.empty()) return Tell(_info->IsBought() ? "ACTIVITYPASS_NOGOODS" : "ACTIVITYPASS_NOGBUY");
    constexpr int32_t Paid = 2;
    Ask<ActivityPassGetRewardReq, ActivityPassGetRewardRes>(
        this, {.activityId = _info->activityId, .taskIds = ids, .type = Paid}, &PanelGrowthFundMain::OnClaimed);
}

void PanelGrowthFundMain::OnClaimed(const ActivityPassGetRewardRes::Data& reply)
{
    const auto fund = DeadlineMissionManager::Instance()->GetActiveInfoById(reply.activityId);
    for (const auto& claimed : reply.taskIds)
        for (const auto& stage : (fund ? fund : _info)->tasks)
            if (stage->_taskId == claimed->taskId) {
                stage->_state = static_cast<DeadlineMissionInfo::State>(claimed->state);
                stage->_progress = claimed->progress;
            }
    if (!reply.rewards.empty()) UIManager::Instance()->ShowGoodsResultShowDialog(ToRewards(reply.rewards));
    GameUtils::SynPlayerGem();
    TryUpdateView();
    DeadlineMissionManager::Instance()->SendLobbyActivityPageInfoReq();
}

void PanelGrowthFundMain::OnBuyButtonClick(ui::Event&)
{
    const Shared<GemItemBean> item = GetItem();
    if (!item) return;
    GemShop::CheckAndBuy(item, Ref(this), [this, id = _info->activityId] {
        if (const auto rewards = GetFirstRewards(); !rewards.empty())
            UIManager::Instance()->ShowGoodsResultShowDialog(rewards);
        if (const auto fund = DeadlineMissionManager::Instance()->GetActiveInfoById(id))
            fund->used = DeadlineActiveInfo::Bought;
        _info->used = DeadlineActiveInfo::Bought;
        TryUpdateView();
        DeadlineMissionManager::Instance()->SendLobbyActivityPageInfoReq(); // for whoever else shows it
    });
}
