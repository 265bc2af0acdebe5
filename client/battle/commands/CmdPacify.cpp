#include "client/battle/commands/BuildingOrder.h"
#include "client/ui/panels/TimeToRead.h"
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
        // Whoever taps twice means it once: the server would refuse the second one.
        const PickInfo* ruin = Selected();
        if (ruin && (ruin->_id != _last || _toRead.IsOver())) {
            Send<StartPacifyReq>({.targetId = ruin->_id});
            _last = ruin->_id;
            _toRead.Begin();
        }
        Finish();
    }

private:
    MapObjId _last;
    TimeToRead _toRead;
};
COMPONENT(CmdPacify);
