/*
 * Offers the mending of one damaged building and opens the window in which the player starts it.
 * CanRun decides from the live actor or, for a building out of view, from what the two building
 * panels know. Run opens one of two windows and ends the order at once, so the request goes out
 * later, from the window.
 */
#include "client/battle/affairs/PanelInternalAffarisBuild.h"
#include "client/battle/affairs/PanelInternalAffarisFacility.h"
#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/construction/PanelFacilityBuildChooseMain.h"
#include "client/battle/construction/PanelRepairDialog.h"
#include "client/battle/objects/ActorManager.h"
#include "client/ui/panels/UIManager.h"
#include "protocol/messages/ls/army_building.h"

// Mends a damaged building.
class CmdRepair : public BuildingOrder {
public:
    bool CanRun() override
    {
        // Without a single selected building there is nothing to measure damage on, so none means
        // no.
        const PickInfo* building = Selected();
        if (!building || !ActorKind::IsBuildingTp(building->_armyType) ||
            IsOneOf(*building,
                    {MapObjState::Repairing, MapObjState::Buiding, MapObjState::RUIN, MapObjState::Destroying,
                     MapObjState::RebuildingToCity, MapObjState::RebuildingToDistrict}))
            return false;
        // An actor in view has the last word; the panels are asked when there is none.
        if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(building->_id)) return actor->IsDamaged();
        const auto isDamaged = [](const auto* known) { return known && known->currHp != known->maxHp; };
        return isDamaged(PanelInternalAffarisBuild::Find(building->_id)) ||
               isDamaged(PanelInternalAffarisFacility::Find(building->_id));
    }
    void Run() override
    {
        if (Executors().size() == 1) {
            // The dialog's answer keeps a copy of the id, since the order has finished by then.
            const PickInfo& building = Executors().front();
            if (IsFacility(building))
                UIManager::Instance()->AddPopupPanel<PanelFacilityBuildChooseMain>()->SetData(
                    building, FacilityBuildChooseType::e_repair);
            else
                UIManager::Instance()->AddPopupPanel<PanelRepairDialog>()->SetData(
                    [id = building._id] { Send<StartRepairReq>({.targetId = id}); },
                    MapObjId::isGang(building._id.owner));
        }
        Finish();
    }
};
COMPONENT(CmdRepair);
