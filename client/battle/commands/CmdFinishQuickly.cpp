#include "client/battle/commands/BuildingOrder.h"
#include "client/battle/objects/Actor.h"
#include "client/core/Localization.h"
#include "client/session/GameLobbyManager.h"
#include "client/ui/UIManager.h"
#include "protocol/messages/ls/quick.h"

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
        if (const int32_t deed = FindDeed(PickInfo::Of(building))) End(building.Id(), deed);
    }

private:
    // One of QuickFunction's values; 0 when nothing is being done that can end at once.
    static int32_t FindDeed(const PickInfo& pick);
    static const char* QuestionFor(int32_t deed);
    void OnQuickProgressDiamondRes(const QuickProgressDiamondRes::Data& price);
    void AskForPrice(int32_t diamonds);
    static void End(const MapObjId& id, int32_t deed) { Send<QuickProgressReq>({.id = id, .qucickFunction = {deed}}); }

    PickInfo _pickInfo;
};
COMPONENT(CmdFinishQuickly);

int32_t CmdFinishQuickly::FindDeed(const PickInfo& pick)
{
    const int32_t deed = ActorKind::QuickFunctionOf(pick._state);
    return deed == QuickFunction::Destroy && ActorKind::IsCenterBuildingTp(pick._armyType) ? 0 : deed;
}

const char* CmdFinishQuickly::QuestionFor(int32_t deed)
{
    return deed == QuickFunction::Build          ? "PROGRESS_FINISH_BUILD_QUICK"
           : deed == QuickFunction::BuildUpLevel ? "PROGRESS_FINISH_LEVELUP_QUICK"
           : deed == QuickFunction::RebuildCity  ? "PROGRESS_FINISH_REBUILD_QUICK"
           : deed == QuickFunction::Pacify       ? "PROGRESS_FINISH_PACIFYING_QUICK"
                                                 : "PROGRESS_FINISH_DESTROYBUILDING_QUICK";
}

void CmdFinishQuickly::Run()
{
    const PickInfo* pick = Selected();
    const int32_t deed = pick ? FindDeed(*pick) : 0;
    if (deed == 0) return Finish();
    _pickInfo = *pick;
    if (GameLobbyManager::IsTeachBattle) {
        AskForPrice(0);
    } else {
        SocketWorker::AddProtListener<QuickProgressDiamondRes>(this, &CmdFinishQuickly::OnQuickProgressDiamondRes);
        UIManager::Instance()->BeginWaiting(UIWaitingEndType::Close, "ConnectError_WaitingTimeOut");
        Send<QuickProgressDiamondReq>({.id = pick->_id, .qucickFunction = {deed}});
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
    const int32_t deed = FindDeed(_pickInfo);
    const bool rebuilds = deed == QuickFunction::Pacify && ActorKind::IsSubBuildingTp(_pickInfo._armyType);
    UIManager::Instance()->ShowCrystalCostBox(
        Localization::Get(rebuilds ? "PROGRESS_FINISH_REBUILD" : QuestionFor(deed)), diamonds,
        [id = _pickInfo._id, deed] { End(id, deed); });
}
