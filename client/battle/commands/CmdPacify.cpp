/*
 * Requests pacification of the selected city centre.
 */
#include "client/battle/commands/BuildingOrder.h"
#include "protocol/messages/ls/army_order.h"

// Restores order in a ruined city.
class CmdPacify : public BuildingOrder {
public:
    bool CanRun() override
    {
        const PickInfo* ruin = Selected();
        return ruin && ActorKind::IsCenterBuildingTp(ruin->_armyType) && IsQuietRuin(*ruin);
    }
    void Run() override
    {
        // Only the selection is tested again; that it is a quiet ruin is up to CanRun.
        if (const PickInfo* ruin = Selected()) Send<StartPacifyReq>({.targetId = ruin->_id});
        Finish();
    }
};
COMPONENT(CmdPacify);
