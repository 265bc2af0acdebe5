#include "client/battle/troops/PanelTroopPropItem.h"

PANEL(PanelTroopPropItem, controllers(Contro_IconType, Contro_Stage));

void PanelTroopPropItem::SetData(Property property, int32_t stageLevel)
{
    Panel->GetController("Contro_IconType")->SetSelectedIndex(property);
    Panel->GetController("Contro_Stage")->SetSelectedIndex(stageLevel);
}
