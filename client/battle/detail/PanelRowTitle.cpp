/*
 * Gives titles their own kind of row, filled by DetailPanelBase::CreateRowInfo.
 */
#include "client/battle/detail/PanelRowTitle.h"

PANEL(PanelRowTitle, nodes(TitleText));
