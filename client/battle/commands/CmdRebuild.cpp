#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/hud/PanelCityHeadState.h"
#include "client/battle/objects/ActorManager.h"

// Builds a ruined building of a city up again; shows first what that costs.
class CmdRebuild : public BuildingOrder {
public:
    bool CanRun() override
    {
        const PickInfo* ruin = Selected();
        return ruin && ActorKind::IsSubBuildingTp(ruin->_armyType) && IsQuietRuin(*ruin);
    }
    void Run() override
    {
        const PickInfo* ruin = Selected();
        if (const Ref<Actor> actor = ruin ? ActorManager::Instance()->TryGetActor(ruin->_id) : nullptr)
            PanelCityHeadState::AskWhetherToRebuild(*actor);
        Finish();
    }
};
COMPONENT(CmdRebuild);
