/*
 * Ties the goal panel to its nodes and its two clicks.
 */
#include "client/battle/missions/PanelGoalReached.h"

PANEL(PanelGoalReached, nodes(TaskDesc, RewardList), clicks(OnRewardClick, OnCloseClick));
