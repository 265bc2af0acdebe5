/*
 * Shows the first task of the activity with its rewards, and a button that leads to the pay store
 * or claims. A change of the role's info makes a shown page ask for the activities again.
 */
#include "client/events/PanelFirstChargeActivity.h"

#include "client/events/PanelEvents.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelFirstChargeActivity, nodes(GTipsBtn, GItemList), clicks(OnGetRewardClick), controllers(claimBTN_state));

void PanelFirstChargeActivity::Start()
{
    Listen<LobbySynRoleInfoRep>(&PanelFirstChargeActivity::OnLobbySynRoleInfoRep);
    SetStart();
}

void PanelFirstChargeActivity::UpdateView()
{
    if (_info->tasks.empty()) return;
    GTipsBtn->SetTooltip(_info->GetContent());
    // The state's number is the page's index, so the enum and the controller must keep the same
    // order.
    SetPage("claimBTN_state", static_cast<int32_t>(_info->tasks.front()->_state));
    ShowRewards(GItemList, _info->tasks.front()->rewards);
}

void PanelFirstChargeActivity::OnGetRewardClick(ui::Event&)
{
    constexpr int32_t DiamondShop = 0;
    const auto& tasks = _info->tasks;
    // Only an unfinished task leads to the store. Every other state, and an empty list, goes on to
    // Claim.
    if (!tasks.empty() && tasks.front()->_state == DeadlineMissionInfo::State::NotFinished)
        return UIManager::Instance()->ShowPayStore(DiamondShop);
    Claim(tasks);
}

// Something was bought: it may have been the first.
void PanelFirstChargeActivity::OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data&)
{
    if (Panel->IsShown()) PanelEvents::SendLobbyActivityPageInfoReq();
}
