/*
 * Picks two controller pages, one by the property's enum value and one by the level.
 */
#include "client/battle/troops/PanelTroopPropItem.h"

PANEL(PanelTroopPropItem, controllers(Contro_IconType, Contro_Stage));

void PanelTroopPropItem::SetData(Property property, int32_t stageLevel)
{
    SetPage("Contro_IconType", property);
    SetPage("Contro_Stage", stageLevel);
}
