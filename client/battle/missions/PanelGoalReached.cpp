#include "client/battle/missions/PanelGoalReached.h"

#include "client/ui/panels/PopGuidePanelManager.h"

PANEL(PanelGoalReached, nodes(TaskDesc, RewardList), clicks(OnRewardClick));

bool PanelGoalReached::TakeBackKey()
{
    return PopGuidePanelManager::Instance()->IsScreenFree() && PanelTaskComplete::TakeBackKey();
}
