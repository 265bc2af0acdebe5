/*
 * Turns an icon to one of four pages by the type of the building or carrier that SetData was
 * given.
 */
#include "client/battle/view/PanelBuildingStateShown.h"

#include "client/battle/objects/ArmyType.h"

PANEL(PanelBuildingStateShown, controllers(icon_type));

void PanelBuildingStateShown::SetData(int32_t armyType)
{
    _ArmyType = armyType;
    SkeinPanel::SetData();
}

void PanelBuildingStateShown::UpdateView()
{
    // The values are the indices of the controller's pages, so their order has to match the
    // panel's design.
    enum IconPage { Troops, Aircraft, Ships, Goods };
    const auto show = [this](IconPage page) { Panel->GetController("icon_type")->SetSelectedIndexSilently(page); };
    switch (_ArmyType) {
    case ArmyType::LandBase:
    case ArmyType::GangLandBase:
        return show(Troops);
    case ArmyType::Carrier:
    case ArmyType::AirBase:
    case ArmyType::GangAirBase:
        return show(Aircraft);
    case ArmyType::NavalBase:
        return show(Ships);
    case ArmyType::Factory:
    case ArmyType::SupplyFactory:
    case ArmyType::GangFactory:
        return show(Goods);
    // A type without a page leaves the icon as it was.
    default:
        return;
    }
}
