// Reports that look at the battlefield.

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/missions/BattleMissionManager.h"
#include "client/battle/select/Selector.h"
#include "client/session/reports/Monitor.h"
#include "config/tables/mission.h"

// Reports the player's commands and guide steps with details from the battlefield. A command that
// is clicked goes out with the place of the first unit selected, a confirmed one with the place
// picked on the ground. Nothing is sent when the selection is empty or no goal mission is set.
void Monitor::SendSelectionStatsOnCommandClick(int32_t command)
{
    int32_t first = 0;
    const int32_t selected = Selector::Instance()->GetRealSelectionNum(first);
    if (selected < 1) return;
    SetCommandClicked(command, selected, Selector::Instance()->Selections()[first].LogicPos2D());
}

void Monitor::SendSelectionStatsOnCommandComfirmed(int32_t command)
{
    int32_t first = 0;
    const int32_t selected = Selector::Instance()->GetRealSelectionNum(first);
    if (selected < 1) return;
    // The picked point on the screen is projected onto the ground. The map's two coordinates are x
    // and z, so the height y is left out.
    const Vector3 place = TerrainCamera::Instance()->ScreenToGroundPoint(Selector::Instance()->PickScreenPos());
    SetCommandComfirmed(command, selected, {place.x, place.z});
}

void Monitor::GuideStepFinished(int32_t, int32_t stepId)
{
    const auto missions = BattleMissionManager::Instance();
    // There may be no mission manager or no current goal, and the step then goes unreported.
    const ExtMission* goal = missions ? missions->CurGoalMission() : nullptr;
    // Step 3 of mission 12 is reported as "12-3".
    if (goal) MissionCompleted(std::to_string(goal->Proto->id) + "-" + std::to_string(stepId));
}
