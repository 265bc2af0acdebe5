#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/construction/BuildingWork.h"
#include "client/battle/objects/Actor.h"
#include "protocol/messages/ls/quick.h"

// Ends what is being done to a building at once, for crystals.
class CmdFinishQuickly : public BuildingOrder {
public:
    bool CanRun() override
    {
        const PickInfo* pick = Selected();
        return pick && !MapObjId::isGang(pick->_id.owner) && FindDeed(*pick);
    }
    void Run() override
    {
        if (const PickInfo* pick = Selected(); pick && FindDeed(*pick)) BuildingWork::Instance()->FinishQuickly(*pick);
        Finish();
    }
    void RunAtOnce(Actor& building) override
    {
        if (const int32_t deed = FindDeed(PickInfo::Of(building)))
            Send<QuickProgressReq>({.id = building.Id(), .qucickFunction = {deed}});
    }

private:
    // One of QuickFunction's values; 0 when nothing is being done that can end at once.
    static int32_t FindDeed(const PickInfo& pick)
    {
        const int32_t deed = ActorKind::QuickFunctionOf(pick._state);
        return deed == QuickFunction::Destroy && ActorKind::IsCenterBuildingTp(pick._armyType) ? 0 : deed;
    }
};
COMPONENT(CmdFinishQuickly);
