#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/objects/FacilityTempItem.h"
#include "client/battle/select/SelectHandler.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/facilities.h"

#include <algorithm>

// Stops whatever is being done to an object, after a question.
class CmdCancelProcess : public BuildingOrder {
public:
    bool CanRun() override
    {
        const PickInfo* pick = Selected();
        return pick && FindProcess(*pick) != None;
    }
    void Run() override
    {
        if (Selector::Instance()->curFacilityItem()) {
            Ask("GANG_TIPS", "CANCEL_BUILDING_FACILITY_TIP", "", CancelPlan);
            return Finish();
        }
        const PickInfo* pick = Selected();
        const int32_t process = pick ? FindProcess(*pick) : None;
        if (process != None)
            Ask("GANG_TIPS", IsCostly(*pick, process) ? "MESSAGEBOX_CANCELPROCESS" : "MESSAGEBOX_CANCELSIMPLE", "",
                [process, id = pick->_id] { Send<CancelProcessReq>({.type = process, .id = id}); });
        Finish();
    }

private:
    static constexpr int32_t None = -1;

    // The engineers forget a facility that is not there yet.
    static void CancelPlan()
    {
        const Ref<Selector> selector = Selector::Instance();
        if (const Ref<FacilityTempItem> plan = selector->curFacilityItem())
            Send<LogicFacilityBuildQueueDeleteReq>(
                {.taskId = 2, .armyId = plan->_armyId, .idx = plan->_idx, .needTargetInfo = false});
        SelectHandler::Instance()->ClearFlagTarget();
        selector->ClearSelection();
    }

    // Of several the one that began last.
    static int32_t FindProcess(const PickInfo& pick)
    {
        for (const int32_t process :
             {MapObjState::Occupying, MapObjState::Executing2, MapObjState::Executing, MapObjState::Pacifying,
              MapObjState::RebuildingToDistrict, MapObjState::RebuildingToCity, MapObjState::Destroying,
              MapObjState::Leveluping, MapObjState::Buiding})
            if (IsOneOf(pick, {process})) return process;
        return None;
    }
    // Not all that it has cost comes back.
    static bool IsCostly(const PickInfo& pick, int32_t process)
    {
        constexpr int32_t costly[] = {MapObjState::Buiding, MapObjState::Leveluping, MapObjState::RebuildingToCity,
                                      MapObjState::RebuildingToDistrict};
        return std::ranges::count(costly, process) ||
               (process == MapObjState::Pacifying && ActorKind::IsSubBuildingTp(pick._armyType));
    }
};
COMPONENT(CmdCancelProcess);
