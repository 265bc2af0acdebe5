/*
 * Asks the player to confirm and then requests the destruction of the selected facility. The
 * request needs only the id, which the callback keeps as a copy, so the order can finish before
 * the answer.
 */
#include "client/battle/commands/BuildingOrder.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/OkOrNo.h"
#include "protocol/messages/ls/facilities.h"
#include "toolkit/widgets/RichText.h"

// The same for what engineers have built on the map.
class CmdDestroyFacility : public BuildingOrder {
public:
    bool CanRun() override
    {
        if (Session::IsTeachBattle) return false;
        const PickInfo* facility = Selected();
        // A facility that is busy in one of these five states is refused. Nothing selected gives
        // true.
        return !facility || !IsOneOf(*facility, {MapObjState::Buiding, MapObjState::Leveluping, MapObjState::Destroying,
                                                 MapObjState::Pacifying, MapObjState::Repairing});
    }
    void Run() override
    {
        // CanRun doesn't test IsFacility, so another kind of building gets this far and the order
        // just finishes.
        if (const PickInfo* facility = Selected(); facility && IsFacility(*facility))
            Confirm(
                this, "GAMEUNITFUNC_FACILITY_BUILDING_DESTROY",
                ui::RichText::Format(Localization::Get("DESTROY_FACILITY_BUILDING_CONFIRM"), {facility->_name}),
                [id = facility->_id] {
                    Send<DestroyFacilityReq>({.buildId = id});
                    PlaySound("action_build_destroy");
                },
                OkOrNo);
        Finish();
    }
};
COMPONENT(CmdDestroyFacility);
