#include "client/battle/view/PanelBuildingStateShown.h"

PANEL(PanelBuildingStateShown, controllers(icon_type));

enum IconPage { Troops, Aircraft, Ships, Goods };

void PanelBuildingStateShown::SetData(int32_t armyType)
{
    _ArmyType = armyType;
    SkeinPanel::SetData();
}

void PanelBuildingStateShown::UpdateView()
{
    const auto show = [this](IconPage page) { Panel->GetController("icon_type")->SetSelectedIndexSilently(page); };
    switch (_ArmyType) {
    case 403: // army base
    case 410:
        return show(Troops);
    case 201: // carrier
    case 405: // air base
    case 411:
        return show(Aircraft);
    case 404: // naval base
        return show(Ships);
    case 402: // factory
    case 406: // supply factory
    case 409:
        return show(Goods);
    default:
        return;
    }
}
