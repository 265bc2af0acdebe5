#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/Localization.h"
#include "client/core/ResourceLoader.h"
#include "client/core/Session.h"
#include "client/session/GameLobbyManager.h"
#include "client/session/PlayerManager.h"
#include "client/ui/CostList.h"
#include "client/ui/UIManager.h"
#include "config/GoodType.h"
#include "config/tables/building.h"
#include "protocol/messages/ls/army_building.h"
#include "toolkit/Format.h"

// Makes a building better; shows first what that costs.
class CmdUpgradeBuilding : public BuildingOrder {
public:
    bool CanRun() override
    {
        const PickInfo* building = Selected();
        return !GameLobbyManager::IsTeachBattle && building && !IsFacility(*building) &&
               !IsOneOf(*building,
                        {MapObjState::Buiding, MapObjState::Leveluping, MapObjState::Destroying, MapObjState::RUIN,
                         MapObjState::RebuildingToDistrict, MapObjState::RebuildingToCity}) &&
               FindNextLevel(*building);
    }
    void Run() override
    {
        const PickInfo* building = Selected();
        if (const BuildingCost* next = building ? FindNextLevel(*building) : nullptr) Ask(*building, *next);
        Finish();
    }
    void RunAtOnce(Actor& building) override { SendUpgradeBuildingReq(building.Id()); }

private:
    static void SendUpgradeBuildingReq(const MapObjId& id)
    {
        Send<UpgradeBuildingReq>({.targetId = id});
        PlaySound("action_build_construct");
    }
    static const BuildingCost* FindNextLevel(const PickInfo& building)
    {
        const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(building._id);
        return actor ? ResourceLoader::GetConfig<TBuildingCost>().Get(
                           {Session::EnterBattleData->battleId, actor->WeaponType(), actor->InstLevel() + 1})
                     : nullptr;
    }
    static void Ask(const PickInfo& building, const BuildingCost& next)
    {
        const auto city = PlayerManager::Instance()->GetOwnerCityInfo(building._id);
        std::vector<ConsumeData> costs = GameUtils::GetCostListByCost(next, city.get());
        for (ConsumeData& cost : costs)
            if (cost.GoodType == GT_MONEY) cost.OwnerCount = PlayerManager::MainPlayer()._money;
        UIManager::Instance()->ShowConsumeDialog(
            Localization::Get("GAMEUNITFUNC_UPGRADE"),
            ui::Format(Localization::Get("UPGRADE_CONFIRM"), {building._name, next.level}), costs,
            EShowStyle::e_confirmAndCancel, Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO"),
            [id = building._id] { SendUpgradeBuildingReq(id); });
    }
};
COMPONENT(CmdUpgradeBuilding);
