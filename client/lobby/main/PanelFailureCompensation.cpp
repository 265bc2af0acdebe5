/*
 * Shows the reward for a failed registration and claims it from the lobby. SetData stores the
 * registration and the caller's callback; once the claim is answered, the callback runs, the panel
 * closes and the goods are shown.
 */
#include "client/lobby/main/PanelFailureCompensation.h"

#include "client/core/ConfigSets.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/settings.h"

PANEL(PanelFailureCompensation, nodes(GItemList), clicks(OnGetRewardClick, OnCloseClick));

void PanelFailureCompensation::SetData(int32_t registerId, std::function<void()> claimed)
{
    _registerId = registerId;
    _failureCompensationCallback = std::move(claimed);
    SkeinPanel::SetData();
}

void PanelFailureCompensation::UpdateView()
{
    // A preview from the config; the goods shown after claiming come from the reply.
    const ClientConfig* reward = Config<TClientConfig>().Get("eNEnrollreward");
    ShowRewards(GItemList, config::ReadGoods(reward ? reward->value() : "", ',', '|'));
}

void PanelFailureCompensation::OnGetRewardClick(ui::Event&)
{
    Ask<LobbyFreeFightFailRewardReq, LobbyFreeFightFailRewardRes>(
        this, {.registerId = _registerId}, &PanelFailureCompensation::OnLobbyFreeFightFailRewardRes);
}

void PanelFailureCompensation::OnLobbyFreeFightFailRewardRes(const LobbyFreeFightFailRewardRes::Data& reply)
{
    std::vector<ShowInfo> rewards;
    for (const auto& [goods, count] : reply.rewardMap)
        rewards.push_back({.id = goods, .num = count});
    // Runs before Close, while the panel still holds the callback. After Close only the local
    // rewards are used.
    _failureCompensationCallback();
    Close();
    UIManager::Instance()->ShowGoodsResultShowDialog(std::move(rewards));
}
