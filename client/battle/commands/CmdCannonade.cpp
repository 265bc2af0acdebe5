#include "client/battle/commands/BehaviorOrder.h"
#include "client/battle/objects/ActorManager.h"
#include "client/ui/boxes/Confirm.h"

// Shells a place for as long as it is told to. It must lie in reach.
class CmdCannonade : public BehaviorPickOrder<MapObjState::SpecialBehavior2> {
public:
    CmdCannonade() : BehaviorPickOrder("CANNONADE") {}

protected:
    void OnPick(MapTap& tap) override
    {
        bool isReached = false;
        for (const PickInfo& unit : Executors())
            if (IsInReach(unit, tap.Point())) {
                SendTo(unit, tap.Spread());
                isReached = true;
            }
        if (isReached) return Finish();
        Tell("Error_CmdCannonade");
    }

private:
    // Of a gun out of view only the server knows.
    static bool IsInReach(const PickInfo& unit, Vector3 place)
    {
        const Ref<Actor> gun = ActorManager::Instance()->TryGetActor(unit._id);
        return !gun || glm::distance(gun->TransformPosLogic(), place) <= gun->Attr().objAttr.range;
    }
};
COMPONENT(CmdCannonade);
