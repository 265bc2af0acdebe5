#include "client/battle/construction/BuildingWork.h"

#include "client/battle/objects/ActorKind.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "protocol/messages/common/map_object.h"
#include "protocol/messages/ls/army_building.h"

#include <algorithm>

Ref<BuildingWork> BuildingWork::_instance;

void BuildingWork::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<QuickProgressDiamondRes>(this, &BuildingWork::OnQuickProgressDiamondRes);
}

static const char* QuestionFor(int32_t deed, bool isSubBuilding)
{
    if (deed == QuickFunction::Pacify && isSubBuilding) return "PROGRESS_FINISH_REBUILD";
    return deed == QuickFunction::Build          ? "PROGRESS_FINISH_BUILD_QUICK"
           : deed == QuickFunction::BuildUpLevel ? "PROGRESS_FINISH_LEVELUP_QUICK"
           : deed == QuickFunction::RebuildCity  ? "PROGRESS_FINISH_REBUILD_QUICK"
           : deed == QuickFunction::Pacify       ? "PROGRESS_FINISH_PACIFYING_QUICK"
                                                 : "PROGRESS_FINISH_DESTROYBUILDING_QUICK";
}

void BuildingWork::FinishQuickly(const PickInfo& building)
{
    asked = building;
    if (Session::IsTeachBattle) return Offer(0);
    UIManager::Instance()->BeginWaiting();
    SocketWorker::Instance()->SendProtocol<QuickProgressDiamondReq>(
        {.id = building._id, .qucickFunction = {ActorKind::QuickFunctionOf(building._state)}});
}

void BuildingWork::OnQuickProgressDiamondRes(const QuickProgressDiamondRes::Data& price)
{
    if (!asked.IsObject() || price.id != asked._id) return;
    UIManager::Instance()->EndWaiting();
    if (price.retCode == 0) return Offer(price.diamond);
    asked = {};
    ErrCodeManager::ShowServerError(price.retCode);
}

void BuildingWork::Offer(int32_t price)
{
    const PickInfo building = std::exchange(asked, {});
    const int32_t deed = ActorKind::QuickFunctionOf(building._state);
    UIManager::Instance()->ShowCrystalCostBox(
        Localization::Get(QuestionFor(deed, ActorKind::IsSubBuildingTp(building._armyType))), price,
        [id = building._id, deed] {
            SocketWorker::Instance()->SendProtocol<QuickProgressReq>({.id = id, .qucickFunction = {deed}});
        });
}

int32_t BuildingWork::Find(int32_t state)
{
    for (const int32_t process :
         {MapObjState::Occupying, MapObjState::Executing2, MapObjState::Executing, MapObjState::Pacifying,
          MapObjState::RebuildingToDistrict, MapObjState::RebuildingToCity, MapObjState::Destroying,
          MapObjState::Leveluping, MapObjState::Buiding})
        if (ActorKind::MatchState(state, process)) return process;
    return -1;
}

// Not all that it has cost comes back.
static bool IsCostly(int32_t process, int32_t armyType)
{
    constexpr int32_t costly[] = {MapObjState::Buiding, MapObjState::Leveluping, MapObjState::RebuildingToCity,
                                  MapObjState::RebuildingToDistrict};
    return std::ranges::count(costly, process) ||
           (process == MapObjState::Pacifying && ActorKind::IsSubBuildingTp(armyType));
}

void BuildingWork::Cancel(const PickInfo& building)
{
    const int32_t process = Find(building._state);
    if (process < 0) return;
    const char* question =
        IsCostly(process, building._armyType) ? "MESSAGEBOX_CANCELPROCESS" : "MESSAGEBOX_CANCELSIMPLE";
    UIManager::Instance()->ShowMessageBox(
        Localization::Get("GANG_TIPS"), Localization::Get(question), Localization::Get("MESSAGEBOX_YES"),
        Localization::Get("MESSAGEBOX_NO"), [process, id = building._id](int32_t button) {
            if (button != 0) return;
            SocketWorker::Instance()->SendProtocol<CancelProcessReq>({.type = process, .id = id});
            ActorManager::Instance()->RequestBuildingStateUpdate();
        });
}
