/*
 * Calls off the repair of the one selected building; the request names the process to end by its
 * state, Repairing, and goes out without a question.
 */
#include "client/battle/commands/BuildingOrder.h"
#include "protocol/messages/ls/army_building.h"

class CmdRepairCancel : public BuildingOrder {
public:
    bool CanRun() override
    {
        const PickInfo* building = Selected();
        return building && ActorKind::IsBuildingTp(building->_armyType) && IsOneOf(*building, {MapObjState::Repairing});
    }
    void Run() override
    {
        if (Executors().size() == 1)
            Send<CancelProcessReq>({.type = MapObjState::Repairing, .id = Executors().front()._id});
        Finish();
    }
};
COMPONENT(CmdRepairCancel);
