#include "client/battle/construction/EngineersQueue.h"

#include "client/battle/objects/OrderQueues.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/battle/view/PathArrows.h"
#include "client/core/ConfigSets.h"
#include "client/session/scenes/Game.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/settings.h"

#include <algorithm>

static constexpr int32_t EngineeringCar = 20; // their army type

Ref<EngineersQueue> EngineersQueue::_instance;

void EngineersQueue::OnCreate()
{
    _instance = this;
}

void EngineersQueue::Start()
{
    SocketWorker::AddProtListener<LogicFacilityBuildQueueRep>(this, &EngineersQueue::OnLogicFacilityBuildQueueRep);
    Selector::Instance()->OnSelectionChange.Add(this, [this] {
        _arrows->SetData(OfSelected());
        Refresh();
    });
    Selector::Instance()->OnSelectionStateChange.Add(this, &EngineersQueue::Refresh); // they have begun, or are done
    // An order can bring new work, or let them forget all that they had. The server needs a moment for it.
    const auto refreshSoon = [this] { After(1, [this] { Refresh(); }); };
    if (const auto commands = CommandManager::Instance()) commands->OnCommandConfirm.Add(this, refreshSoon);
    OrderQueues::Instance()->OnExecuteQueueChange.Add(this, [refreshSoon](const MapObjId& id) {
        if (const PickInfo* selected = Selected(); selected && selected->_id == id) refreshSoon();
    });
    // Of all: on a slow line the player sends some away before he hears of those he has selected.
    Game::OnEnterWorld.Add(
        this, [] { SocketWorker::Instance()->SendProtocol<LogicFacilityBuildQueueReq>({.taskId = OwnTask}); });
    _arrows = Object::Make("PathArrows")->Add<PathArrows>();
}

const PickInfo* EngineersQueue::Selected()
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    return active && active->IsObject() && active->_armyType == EngineeringCar ? active : nullptr;
}

std::vector<MapObjId> EngineersQueue::AllSelected()
{
    std::vector<MapObjId> armies;
    for (const PickInfo& unit : Selector::Instance()->Selections())
        if (unit.IsObject() && unit._armyType == EngineeringCar) armies.push_back(unit._id);
    return armies;
}

int32_t EngineersQueue::Limit()
{
    return Config<TClientConfig>().Int("eEngineeringVehicleBuildQueueLimit", 0);
}

const FacilityBuildQueue* EngineersQueue::Of(const MapObjId& army) const
{
    const Shared<FacilityBuildQueue>* known = _queues.Get(army);
    return known ? known->get() : nullptr;
}

const FacilityBuildQueue* EngineersQueue::OfSelected() const
{
    const PickInfo* selected = Selected();
    return selected ? Of(selected->_id) : nullptr;
}

bool EngineersQueue::Has(const MapObjId& army, int32_t idx) const
{
    const FacilityBuildQueue* queue = Of(army);
    return queue && std::ranges::any_of(queue->queueItem, [idx](const auto& work) { return work->idx == idx; });
}

bool EngineersQueue::HaveSelectedWork() const
{
    return std::ranges::any_of(AllSelected(), [this](const MapObjId& army) {
        const FacilityBuildQueue* queue = Of(army);
        return army == _expected || (queue && !queue->queueItem.empty());
    });
}

// --- What the server tells

void EngineersQueue::OnLogicFacilityBuildQueueRep(const LogicFacilityBuildQueueRep::Data& reply)
{
    for (const auto& [army, queue] : reply.buildQueue)
        _queues[army] = queue;
    Change();
}

// Whoever has nothing left to build is left out.
void EngineersQueue::Take(const MapObjId& army, const LogicFacilityBuildQueueRep::Data& answer)
{
    if (answer.buildQueue.Get(army)) return;
    _queues[army] = Share(FacilityBuildQueue());
    Change();
}

void EngineersQueue::Change()
{
    _expected = {};
    _arrows->SetData(OfSelected());
    OnChange.Raise();
}

// --- Requests

void EngineersQueue::Refresh()
{
    const std::vector<MapObjId> armies = AllSelected();
    if (armies.empty()) return; // without a name it would be for all
    AskToShow<LogicFacilityBuildQueueReq, LogicFacilityBuildQueueRep>(this, {.taskId = OwnTask, .armyId = armies},
                                                                      [this, armies](const auto& reply) {
                                                                          for (const MapObjId& army : armies)
                                                                              Take(army, reply);
                                                                      });
}

void EngineersQueue::MoveToTop(Task task, const MapObjId& army, int32_t idx)
{
    Ask<LogicFacilityBuildQueueChangeIndexReq, LogicFacilityBuildQueueRep>(
        this, {.taskId = task, .armyId = army, .idx = idx}, [this, army](const auto& reply) { Take(army, reply); });
}

void EngineersQueue::Delete(Task task, const MapObjId& army, int32_t idx)
{
    Ask<LogicFacilityBuildQueueDeleteReq, LogicFacilityBuildQueueRep>(
        this, {.taskId = task, .armyId = army, .idx = idx}, [this, army](const auto& reply) { Take(army, reply); });
}

void EngineersQueue::Clear(const MapObjId& army)
{
    Ask<LogicFacilityBuildQueueClearReq, LogicFacilityBuildQueueClearRep>(
        this, {.armyId = army}, [this, army](const auto&) {
            _queues[army] = Share(FacilityBuildQueue());
            Change();
        });
}
