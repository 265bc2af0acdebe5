/*
 * Runs the page of a fund that is bought once and then pays out by level. The role's level and
 * experience come from the server and are kept in _roleData, from which the rows draw their
 * progress. UpdateView combines them with the activity's tasks, the purchase flag and the shop
 * item. Claiming gathers all stages that IsClaimable accepts, so a tap on one row claims every
 * ready one.
 */
#include "client/events/fund/PanelGrowthFundMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/events/fund/PanelGrowthFundProgressItem.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/activity.h"
#include "config/tables/shop.h"

#include <algorithm>

PANEL(PanelGrowthFundMain,
      nodes(BuyBtn, GActivityName, GSubActivityName, GTipsBtn, GValueBonus, GActivityItemList, GFirstRewardItemList),
      clicks(OnBuyButtonClick, OnGetRewardButtonClick), controllers(state, claimable));

void PanelGrowthFundMain::Start()
{
    SetProtocol();
    PassPage::Start();
}

void PanelGrowthFundMain::SendProtocol()
{
    AskToShow<LobbyRoleInfoReq, LobbyRoleInfoRep>(
        this, {.targetRoleId = Session::RoleId(), ._targetRoleName = Session::RoleData->roleName()},
        [this](const auto& reply) {
            _roleData = reply;
            UpdateAfterProtocol();
        });
}

PanelGrowthFundMain::Tasks PanelGrowthFundMain::GetStages() const
{
    // Works on a copy, so the activity's own task list keeps its order and its entries without a
    // table row.
    Tasks stages = _info->tasks;
    // The sort below and the rows dereference active_task, so stages without one are removed
    // beforehand.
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

static const LobbyGiftbag* FirstBagOf(const DeadlineActiveInfo& fund)
{
    // For a fund, jumpId is the id of the gift bag that comes with the purchase; 0 or less means
    // none.
    const int32_t id = fund.active_info ? fund.active_info->jumpId : 0;
    return id > 0 ? Config<TLobbyGiftbag>().Get(id) : nullptr;
}

static std::vector<ShowInfo> FirstRewardsOf(const DeadlineActiveInfo& fund)
{
    const LobbyGiftbag* bag = FirstBagOf(fund);
    return bag ? ToRewards(bag->Goods()) : std::vector<ShowInfo>();
}

void PanelGrowthFundMain::UpdateView()
{
    const bool isBought = _info->IsBought();
    const Shared<GemItemBean> item = FindItem();
    const LobbyGiftbag* bag = FirstBagOf(*_info);
    GActivityName->SetText(_info->GetTitle());
    GSubActivityName->SetText(_info->active_info ? _info->active_info->subTitle() : "");
    GTipsBtn->SetTooltip(_info->GetContent());
    SetPage("state", isBought ? "bought" : "open");
    SetPage("claimable", !GetClaimable().empty());
    BuyBtn->SetEnabled(bool(item));
    BuyBtn->SetText(item ? Catalogue::PriceText(*item) : Localization::Get("FUND_NOT_SOLD"));
    GValueBonus->SetText(bag ? bag->bonus() : "");
    ShowRewards(GFirstRewardItemList, FirstRewardsOf(*_info));
    ShowStages();
}

void PanelGrowthFundMain::ShowStages()
{
    const Tasks stages = GetStages();
    // With no stages this wraps around to the largest size_t. It does no harm, as the list then
    // has no rows to compare with it.
    const size_t last = stages.size() - 1;
    size_t next = stages.empty() ? 0 : last;
    // Goes backwards, so the last assignment is the earliest unfinished stage. With stages
    // finished, unfinished, unfinished, next becomes 2 and then 1. If none is unfinished, it stays
    // at the last.
    for (size_t i = stages.size(); i-- > 0;)
        if (stages[i]->_state == DeadlineMissionInfo::State::NotFinished) next = i;
    SkeinTools::SetGListData<PanelGrowthFundProgressItem>(
        GActivityItemList, stages, [&](auto& row, const auto& stage, int32_t index) {
            const bool isLast = static_cast<size_t>(index) == last;
            // next falls back to the last stage when all are finished, hence the second look at
            // the state.
            const bool isNext = _info->IsBought() && static_cast<size_t>(index) == next &&
                                stage->_state == DeadlineMissionInfo::State::NotFinished;
            // The last row has no stage behind it and gets -1, which also keeps index + 1 within
            // the vector.
            row.SetData(stage, _roleData.level, _roleData.curExp, _info->IsBought(), isNext,
                        isLast ? -1 : stages[static_cast<size_t>(index) + 1]->active_task->tValue1,
                        [this] { GetReward(); });
        });
    if (!stages.empty()) GActivityItemList->ScrollTo(static_cast<int>(next));
}

// --- Claiming and buying

void PanelGrowthFundMain::GetReward()
{
    const std::vector<int32_t> ids = GetClaimable();
    // The message depends on the purchase: a buyer has nothing to claim yet, others must buy
    // first.
    if (ids.empty()) return Tell(_info->IsBought() ? "ACTIVITYPASS_NOGOODS" : "ACTIVITYPASS_NOGBUY");
    ClaimLevels(ids);
}

void PanelGrowthFundMain::OnBuyButtonClick(ui::Event&)
{
    Buy([this] {
        if (const auto rewards = FirstRewardsOf(*_info); !rewards.empty())
            UIManager::Instance()->ShowGoodsResultShowDialog(rewards);
    });
}
