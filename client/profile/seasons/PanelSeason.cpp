#include "client/profile/seasons/PanelSeason.h"

#include "client/events/DeadlineMissionManager.h"
#include "client/profile/seasons/PanelSeasonGangRank.h"
#include "client/profile/seasons/PanelSeasonInfo.h"
#include "client/profile/seasons/PanelSeasonMission.h"
#include "client/profile/seasons/PanelSeasonReward.h"
#include "client/profile/seasons/PanelSeasonRoleRank.h"
#include "client/profile/seasons/SeasonPass.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/waiting/Ask.h"

PANEL(PanelSeason, nodes(TabCom, Tab0, TitleResourceCom, RewardTab, MissionTab), clicks(OnCloseClick));

void PanelSeason::JumpTab(Tab tab)
{
    _jumpTab = tab;
    if (IsStart()) _tabController->SetSelectedIndex(_jumpTab);
}

void PanelSeason::Start()
{
    AddTab<PanelSeasonInfo>(Info);
    AddTab<PanelSeasonReward>(Reward)->SetData([this] { JumpTab(Mission); });
    AddTab<PanelSeasonMission>(Mission);
    AddTab<PanelSeasonRoleRank>(RoleRank);
    AddTab<PanelSeasonGangRank>(GangRank);
    _tabController->SetSelectedIndex(_jumpTab);
    InitTabs();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    Listen<SeasonRewardListRep>(&PanelSeason::OnSeasonRewardListRep);
    DeadlineMissionManager::AddUpdateFunc(this, &PanelSeason::OnDeadlineMissionUpdate);
    AskQuietly<SeasonRewardListReq, SeasonRewardListRep>(this);
    OnDeadlineMissionUpdate(DeadlineMissionMsgType::UpdateRed, 0);
    SetStart();
}

// --- Something can be claimed

void PanelSeason::OnSeasonRewardListRep(const SeasonRewardListRep::Data& reply)
{
    RewardTab->GetController("red")->SetSelectedIndex(!SeasonPass(reply).GetClaimable().empty());
}

void PanelSeason::OnDeadlineMissionUpdate(DeadlineMissionMsgType, int32_t)
{
    MissionTab->GetController("red")->SetSelectedIndex(
        DeadlineMissionManager::Instance()->FreshAndGetActiveCanGetSeason());
}
