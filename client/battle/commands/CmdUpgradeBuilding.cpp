/*
 * Offers the next level of a building and opens the window that fits it: facilities go to the
 * choice of engineers, other buildings to the upgrade panel. RunAtOnce is the short way, which
 * reports and sends the request for a given actor without a window.
 */
#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/construction/PanelBuildingUpgradeMain.h"
#include "client/battle/construction/PanelFacilityBuildChooseMain.h"
#include "client/battle/objects/Actor.h"
#include "client/core/Session.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/UIManager.h"
#include "protocol/messages/ls/army_building.h"

// Raises a building to its next level; shows first what that brings and costs.
class CmdUpgradeBuilding : public BuildingOrder {
public:
    bool CanRun() override
    {
        if (Session::IsTeachBattle) return false;
        const PickInfo* building = Selected();
        // With no single selection the command stays on offer, and Run then opens nothing and just
        // finishes.
        if (!building) return true;
        // Repairing holds back facilities alone; a city under repair can still be upgraded.
        return !IsOneOf(*building,
                        {MapObjState::RUIN, MapObjState::Buiding, MapObjState::Leveluping, MapObjState::Destroying,
                         MapObjState::RebuildingToCity, MapObjState::RebuildingToDistrict}) &&
               !(IsFacility(*building) && IsOneOf(*building, {MapObjState::Repairing}));
    }
    void Run() override
    {
        if (const PickInfo* building = Selected(); building && IsFacility(*building))
            UIManager::Instance()->AddPopupPanel<PanelFacilityBuildChooseMain>()->SetData(
                *building, FacilityBuildChooseType::e_upgrade);
        else if (building && ActorKind::IsBuildingTp(building->_armyType))
            UIManager::Instance()->AddPopupPanel<PanelBuildingUpgradeMain>()->Init(*building);
        Finish();
    }
    void RunAtOnce(Actor& building) override
    {
        const auto report =
            building.Id().isGang() ? Monitor::BuildOrUpgradeGangBuilding : Monitor::BuildOrUpgradeBuilding;
        // The report names the level to be reached: a building of level 3 is reported with 4.
        report(std::to_string(building.WeaponType()), building.InstLevel() + 1);
        Send<UpgradeBuildingReq>({.targetId = building.Id()});
        PlaySound("action_build_construct");
    }
};
COMPONENT(CmdUpgradeBuilding);
