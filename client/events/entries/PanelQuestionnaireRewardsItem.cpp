/*
 * Binds the reward cell's loader and its Claimed pages.
 */
#include "client/events/entries/PanelQuestionnaireRewardsItem.h"

PANEL(PanelQuestionnaireRewardsItem, nodes(GGoodsLoader), clicks(), controllers(Claimed));
