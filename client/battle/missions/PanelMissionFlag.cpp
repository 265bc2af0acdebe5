/*
 * Runs the button that names the current goal, opens the list of missions and points an arrow at
 * itself when the player has been idle. UpdateView runs on changes of the missions and sets text
 * and pages, while Update watches the touches and decides about the arrow. The two share _hasGoal,
 * which spares Update the search for the goal. A tap on the tip starts the guide that belongs to
 * the goal.
 */
#include "client/battle/missions/PanelMissionFlag.h"

#include "client/battle/missions/BattleMissionManager.h"
#include "client/battle/missions/PanelBattleMissions.h"
#include "client/battle/missions/PanelMissions_Mission.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/guide/GuideManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/mission.h"
#include "config/tables/settings.h"
#include "engine/Clock.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/stage/Touch.h"

PANEL(PanelMissionFlag, nodes(MissionButton), clicks(OnMissionClick, OnTipClick),
      controllers(state, reward, show_guideArrow));

void PanelMissionFlag::Start()
{
    // The idle time counts from here, so the arrow can't appear as soon as the panel opens.
    _idleSince = Clock::Now();
    _reminds = GameUtils::IsShowMissionReminder(CurrentBattle::Id());
    _patience = Config<TClientConfig>().Int("eMissionReminderTime", 20);
    BattleMissionManager::Instance()->OnMissionChanged.Add(this, &PanelMissionFlag::TryUpdateView);
    SetStart();
    SetData();
}

void PanelMissionFlag::UpdateView()
{
    const auto missions = BattleMissionManager::Instance();
    const ExtMission* goal = missions->CurGoalMission();
    _hasGoal = goal;
    // There may be minor ones without any goal.
    Panel->SetVisible(!missions->Get().empty());
    MissionButton->SetText(goal ? goal->Proto->name() : Localization::Get("MISSIONS"));
    // Any finished mission sets this page, not just the goal that the button names.
    SetPage("reward", missions->CanSubmit());
    SetPage("state", goal && PanelMissions_Mission::CanShowTipGuide(*goal));
}

// Any touch counts as doing something.
void PanelMissionFlag::Update()
{
    const Vector2 touch = ui::Stage::GetTouchPlace();
    // The exchange stores the new place and returns the old one, so a moved place counts as
    // activity even when no touch is down. During a touch it is skipped, and _lastTouch catches up
    // in the first frame after it.
    const bool isBusy =
        ui::Touch::IsAny() || touch != std::exchange(_lastTouch, touch) || UIManager::Instance()->IsShowGuidePanel();
    if (isBusy) _idleSince = Clock::Now();
    // Idle since 100 s with a patience of 20 s, the arrow shows from 120 s on. Any activity moves
    // _idleSince forward and hides it again in the same frame.
    SetPage("show_guideArrow", _reminds && _hasGoal && Clock::Now() >= _idleSince + _patience);
}

void PanelMissionFlag::OnMissionClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelBattleMissions>();
}

void PanelMissionFlag::OnTipClick(ui::Event&)
{
    const ExtMission* goal = BattleMissionManager::Instance()->CurGoalMission();
    // The goal is looked up afresh and may be none by the time of the tap; then nothing happens.
    if (goal) GuideManager::Instance()->InitMissionGuide(goal->Proto->useMguideId);
}
