/*
 * Asks the player to confirm and then requests the destruction of the selected building. The
 * request leaves from the callback of the question, while the order itself finishes right after
 * asking.
 */
#include "client/battle/commands/BuildingOrder.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/OkOrNo.h"
#include "protocol/messages/ls/army_building.h"
#include "toolkit/widgets/RichText.h"

// Pulls a building down, after a question.
class CmdDestroyBuilding : public BuildingOrder {
public:
    bool CanRun() override
    {
        if (Session::IsTeachBattle) return false;
        const PickInfo* building = Selected();
        // True with nothing selected as well, so Run has to test the selection again.
        return !building ||
               !IsOneOf(*building, {MapObjState::Buiding, MapObjState::Leveluping, MapObjState::Destroying});
    }
    void Run() override
    {
        if (const PickInfo* building = Selected())
            Confirm(
                this, "GAMEUNITFUNC_BUILDING_DESTROY",
                ui::RichText::Format(Localization::Get("DESTROY_BUILDING_CONFIRM"), {building->_name}),
                [id = building->_id] {
                    // Only the copied id is used here, since the selection may have changed before
                    // the player answers.
                    Send<DestroyBuildingReq>({.targetId = id});
                    PlaySound("action_build_destroy");
                },
                OkOrNo);
        Finish();
    }
};
COMPONENT(CmdDestroyBuilding);
