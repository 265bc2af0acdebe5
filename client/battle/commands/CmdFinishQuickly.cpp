#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/objects/Actor.h"
#include "client/core/Localization.h"
#include "client/session/GameLobbyManager.h"
#include "client/ui/UIManager.h"
#include "protocol/messages/ls/quick.h"

#include <algorithm>

// Ends what is being done to a building at once, for diamonds: asks the server for the price and the player whether
// that is all right.
class CmdFinishQuickly : public BuildingOrder {
public:
    bool CanRun() override
    {
        const PickInfo* pick = Selected();
        return pick && !MapObjId::isGang(pick->_id.owner) && FindDeed(*pick);
    }
    void Run() override;
    void RunAtOnce(Actor& building) override
    {
        if (const Deed* deed = FindDeed(PickInfo::Of(building))) End(building.Id(), *deed);
    }

private:
    struct Deed {
        int32_t process, function;
        const char* question;
    };
    static const Deed* FindDeed(const PickInfo& pick);
    void OnQuickProgressDiamondRes(const QuickProgressDiamondRes::Data& price);
    void AskForPrice(int32_t diamonds);
    static void End(const MapObjId& id, const Deed& deed)
    {
        Send<QuickProgressReq>({.id = id, .qucickFunction = {deed.function}});
    }

    PickInfo _pickInfo;
};
COMPONENT(CmdFinishQuickly);

const CmdFinishQuickly::Deed* CmdFinishQuickly::FindDeed(const PickInfo& pick)
{
    static constexpr Deed deeds[] = {
        {MapObjState::Buiding, QuickFunction::Build, "PROGRESS_FINISH_BUILD_QUICK"},
        {MapObjState::Leveluping, QuickFunction::BuildUpLevel, "PROGRESS_FINISH_LEVELUP_QUICK"},
        {MapObjState::RebuildingToCity, QuickFunction::RebuildCity, "PROGRESS_FINISH_REBUILD_QUICK"},
        {MapObjState::RebuildingToDistrict, QuickFunction::RebuildCity, "PROGRESS_FINISH_REBUILD_QUICK"},
        {MapObjState::Pacifying, QuickFunction::Pacify, "PROGRESS_FINISH_PACIFYING_QUICK"},
        {MapObjState::Destroying, QuickFunction::Destroy, "PROGRESS_FINISH_DESTROYBUILDING_QUICK"},
    };
    const auto* deed = std::ranges::find_if(deeds, [&](const Deed& each) { return IsOneOf(pick, {each.process}); });
    if (deed == std::end(deeds)) return nullptr;
    const bool isCentre = ActorKind::IsCenterBuildingTp(pick._armyType);
    return deed->process == MapObjState::Destroying && isCentre ? nullptr : deed;
}

void CmdFinishQuickly::Run()
{
    const PickInfo* pick = Selected();
    const Deed* deed = pick ? FindDeed(*pick) : nullptr;
    if (!deed) return Finish();
    _pickInfo = *pick;
    if (GameLobbyManager::IsTeachBattle) {
        AskForPrice(0);
    } else {
        SocketWorker::AddProtListener<QuickProgressDiamondRes>(this, &CmdFinishQuickly::OnQuickProgressDiamondRes);
        UIManager::Instance()->BeginWaiting(UIWaitingEndType::Close, "ConnectError_WaitingTimeOut");
        Send<QuickProgressDiamondReq>({.id = pick->_id, .qucickFunction = {deed->function}});
    }
    Finish();
}

void CmdFinishQuickly::OnQuickProgressDiamondRes(const QuickProgressDiamondRes::Data& price)
{
    if (price.id != _pickInfo._id) return;
    SocketWorker::RemoveProtListener<QuickProgressDiamondRes>(this, &CmdFinishQuickly::OnQuickProgressDiamondRes);
    UIManager::Instance()->EndWaiting();
    if (price.retCode == 0) AskForPrice(price.diamond);
}

void CmdFinishQuickly::AskForPrice(int32_t diamonds)
{
    const Deed* deed = FindDeed(_pickInfo);
    const bool rebuilds = deed->process == MapObjState::Pacifying && ActorKind::IsSubBuildingTp(_pickInfo._armyType);
    UIManager::Instance()->ShowCrystalCostBox(Localization::Get(rebuilds ? "PROGRESS_FINISH_REBUILD" : deed->question),
                                              diamonds, [id = _pickInfo._id, deed] { End(id, *deed); });
}
