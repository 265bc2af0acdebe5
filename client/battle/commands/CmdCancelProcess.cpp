/*
 * Stops work on the selected object, or drops a facility that is only planned. Run prefers the
 * plan: while the selector has a facility item it asks first and leaves the rest to CancelPlan,
 * otherwise BuildingWork cancels what the object's state stands for.
 */
#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/construction/BuildingWork.h"
#include "client/battle/construction/EngineersQueue.h"
#include "client/battle/objects/FacilityTempItem.h"
#include "client/battle/select/SelectHandler.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/OkOrNo.h"
#include "protocol/messages/ls/facilities.h"

// Stops whatever is being done to an object, after a question.
class CmdCancelProcess : public BuildingOrder {
public:
    bool CanRun() override
    {
        const PickInfo* pick = Selected();
        // Find gives a negative number for a state with no work to cancel.
        return pick && BuildingWork::Find(pick->_state) >= 0;
    }
    void Run() override
    {
        if (Selector::Instance()->curFacilityItem())
            Confirm(this, "GANG_TIPS", Localization::Get("CANCEL_BUILDING_FACILITY_TIP"), CancelPlan, OkOrNo);
        else if (const PickInfo* pick = Selected())
            BuildingWork::Cancel(*pick);
        Finish();
    }

private:
    // The engineers forget a facility that is not there yet.
    static void CancelPlan()
    {
        const Ref<Selector> selector = Selector::Instance();
        // Read anew, because the plan may be gone by the time the player answers. Then no request
        // is sent, but the flag and the selection are still cleared.
        if (const Ref<FacilityTempItem> plan = selector->curFacilityItem())
            Send<LogicFacilityBuildQueueDeleteReq>({.taskId = EngineersQueue::WindowTask,
                                                    .armyId = plan->_armyId,
                                                    .idx = plan->_idx,
                                                    .needTargetInfo = false});
        SelectHandler::Instance()->ClearFlagTarget();
        selector->ClearSelection();
    }
};
COMPONENT(CmdCancelProcess);
