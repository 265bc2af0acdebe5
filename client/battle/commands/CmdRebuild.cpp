#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/Localization.h"
#include "client/core/ResourceLoader.h"
#include "client/core/Session.h"
#include "client/session/PlayerManager.h"
#include "client/ui/ConsumeData.h"
#include "client/ui/UIManager.h"
#include "config/GoodType.h"
#include "config/tables/building.h"
#include "protocol/messages/ls/army_order.h"
#include "toolkit/Format.h"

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
        if (const Ref<Actor> actor = ruin ? ActorManager::Instance()->TryGetActor(ruin->_id) : nullptr) Ask(*actor);
        Finish();
    }

private:
    static void Ask(const Actor& ruin)
    {
        const BuildingCost* cost = ResourceLoader::GetConfig<TBuildingCost>().Get(
            {Session::EnterBattleData->battleId, ruin.WeaponType(), ruin.InstLevel()});
        if (!cost) return;
        constexpr int32_t Minute = 60;
        UIManager::Instance()->ShowConsumeDialog(
            Localization::Get("GAMEUNITFUNC_REBUILD"), ui::Format(Localization::Get("Rebild_Tip"), {ruin.InstName()}),
            {{GT_MONEY, cost->rebuildCost, PlayerManager::MainPlayer()._money}, {0, cost->rebuildTime * Minute, -1}},
            EShowStyle::e_confirmAndCancel, Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO"),
            [id = ruin.Id()] { Send<StartPacifyReq>({.targetId = id}); });
    }
};
COMPONENT(CmdRebuild);
