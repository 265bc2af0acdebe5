#include "client/battle/construction/EngineersQueue.h"

#include "client/battle/select/Selector.h"
#include "client/battle/view/PathArrows.h"
#include "client/core/ConfigSets.h"
#include "client/core/network/SocketWorker.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/settings.h"

static constexpr int32_t EngineeringCar = 20; // their army type

Ref<EngineersQueue> EngineersQueue::_instance;

void EngineersQueue::OnCreate()
{
    _instance = this;
}

void EngineersQueue::Start()
{
    SocketWorker::AddProtListener<LogicFacilityBuildQueueRep>(this, &EngineersQueue::OnLogicFacilityBuildQueueRep);
    Selector::Instance()->OnSelectionChange.Add(this, &EngineersQueue::OnSelectionChange);
    arrows = Object::Make("PathArrows")->Add<PathArrows>();
}

void EngineersQueue::OnSelectionChange()
{
    arrows->SetData(Get());
    Ask();
}

const PickInfo* EngineersQueue::Selected()
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    return active && active->IsObject() && active->_armyType == EngineeringCar ? active : nullptr;
}

const FacilityBuildQueue* EngineersQueue::Get() const
{
    const PickInfo* selected = Selected();
    return selected && selected->_id == engineers ? queue.get() : nullptr;
}

int32_t EngineersQueue::Limit()
{
    return Config<TClientConfig>().Int("eEngineeringVehicleBuildQueueLimit", 0);
}

void EngineersQueue::Ask()
{
    const PickInfo* selected = Selected();
    if (!selected) return;
    UIManager::Instance()->BeginWaiting();
    SocketWorker::Instance()->SendProtocol<LogicFacilityBuildQueueReq>(
        {.taskId = OwnTask, .armyId = {selected->_id}, .needTargetInfo = false});
}

void EngineersQueue::OnLogicFacilityBuildQueueRep(const LogicFacilityBuildQueueRep::Data& reply)
{
    if (reply.taskId == ChooseTask) ErrCodeManager::ShowServerError(reply.retCode);
    if (reply.taskId != OwnTask) return;
    UIManager::Instance()->EndWaiting();
    const PickInfo* selected = Selected();
    engineers = selected ? selected->_id : MapObjId();
    const Shared<FacilityBuildQueue>* ordered = reply.buildQueue.Get(engineers);
    queue = ordered ? *ordered : nullptr; // none when all is built
    arrows->SetData(Get());
    OnChange.Raise();
}

void EngineersQueue::MoveToTop(const MapObjId& army, int32_t idx)
{
    SocketWorker::Instance()->SendProtocol<LogicFacilityBuildQueueChangeIndexReq>(
        {.taskId = ChooseTask, .armyId = army, .idx = idx, .needPathPreviewInfo = false});
}

void EngineersQueue::Delete(const MapObjId& army, int32_t idx)
{
    SocketWorker::Instance()->SendProtocol<LogicFacilityBuildQueueDeleteReq>(
        {.taskId = ChooseTask, .armyId = army, .idx = idx, .needPathPreviewInfo = false});
}
