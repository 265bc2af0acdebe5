#include "client/battle/missions/PanelMissionFlag.h"

#include "client/battle/missions/BattleMissionManager.h"
#include "client/core/ResourceLoader.h"
#include "client/core/Session.h"
#include "client/session/BattlefieldSwitches.h"
#include "client/session/guide/GuideManager.h"
#include "client/ui/NotOpenYet.h"
#include "client/ui/UIManager.h"
#include "config/tables/battlefield.h"
#include "config/tables/mission.h"
#include "config/tables/settings.h"
#include "engine/Clock.h"
#include "toolkit/Stage.h"

PANEL(PanelMissionFlag, nodes(MissionButton), clicks(OnMissionClick, OnTipClick),
      controllers(state, reward, show_guideArrow));

void PanelMissionFlag::Start()
{
    idleSince = Clock::Now();
    reminds = GameUtils::IsShowMissionReminder(Session::EnterBattleData->battleId);
    patience = ResourceLoader::GetConfig<TClientConfig>().Int("eMissionReminderTime", 20);
    BattleMissionManager::Instance()->OnMissionChanged.Add(this, &PanelMissionFlag::TryUpdateView);
    SetStart();
    SetData();
}

static bool CanShowTipGuide(const LogicMissionData& mission)
{
    const auto* battlefield = ResourceLoader::GetConfig<TBattlefield>().Get(Session::EnterBattleData->battleId);
    return mission.state != BattleMissionManager::Finished && battlefield && battlefield->missionguideisOpen == 1 &&
           ResourceLoader::GetConfig<TMissionguideConfig>().Get(BattleMissionManager::RowOf(mission)->useMguideId);
}

void PanelMissionFlag::UpdateView()
{
    const auto missions = BattleMissionManager::Instance();
    const LogicMissionData* goal = missions->CurGoalMission();
    Panel->SetVisible(goal);
    if (!goal) return;
    MissionButton->SetText(BattleMissionManager::RowOf(*goal)->name());
    Panel->GetController("reward")->SetSelectedIndex(missions->CanSubmit());
    Panel->GetController("state")->SetSelectedIndex(CanShowTipGuide(*goal));
}

// Any touch counts as doing something.
void PanelMissionFlag::Update()
{
    const Vector2 touch = ui::Stage::GetTouchPlace();
    const bool isBusy = touch != std::exchange(lastTouch, touch) || UIManager::Instance()->IsShowGuidePanel();
    if (isBusy) idleSince = Clock::Now();
    Panel->GetController("show_guideArrow")->SetSelectedIndex(reminds && Clock::Now() >= idleSince + patience);
}

void PanelMissionFlag::OnMissionClick(ui::Event&)
{
    if (!BattleMissionManager::Instance()->OfferNextReward()) ShowNotOpenYet();
}

void PanelMissionFlag::OnTipClick(ui::Event&)
{
    if (const LogicMissionData* goal = BattleMissionManager::Instance()->CurGoalMission())
        GuideManager::Instance()->InitMissionGuide(BattleMissionManager::RowOf(*goal)->useMguideId);
}
