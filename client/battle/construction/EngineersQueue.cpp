/*
 * Keeps the last build queue the server has told for each army and shows the selected army's as
 * arrows. Selecting an army draws what is known and asks for the current state. Answers are stored
 * in _queues and lead to Change, which redraws the arrows and raises OnChange. Moving or deleting
 * an entry leaves the stored queue alone until the server answers, so what is shown does not run
 * ahead of it.
 */
#include "client/battle/construction/EngineersQueue.h"

#include "client/battle/objects/OrderQueues.h"
#include "client/battle/select/Selector.h"
#include "client/battle/view/PathArrows.h"
#include "client/core/ConfigSets.h"
#include "client/ui/waiting/Ask.h"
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
    Selector::Instance()->OnSelectionChange.Add(this, [this] {
        // Draws from the stored queue first, so the arrows need not wait for the answer to
        // Refresh. The argument is null when no engineers are selected or nothing is known of them
        // yet.
        _arrows->SetData(OfSelected());
        Refresh();
    });
    // Sent elsewhere, they forget it all.
    OrderQueues::Instance()->OnExecuteQueueChange.Add(this, [this](const MapObjId& id) {
        // Only the selected army is asked about again; the others are when they get selected.
        if (const PickInfo* selected = Selected(); selected && selected->_id == id) Refresh();
    });
    // The callbacks above and Change use _arrows without a check, so they count on this line
    // having run before the first event.
    _arrows = Object::Make("PathArrows")->Add<PathArrows>();
}

const PickInfo* EngineersQueue::Selected()
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    // Anything but a selected object of this army type gives null, which the callers take as
    // nobody to ask about or draw for.
    return active && active->IsObject() && active->_armyType == EngineeringCar ? active : nullptr;
}

int32_t EngineersQueue::Limit()
{
    return Config<TClientConfig>().Int("eEngineeringVehicleBuildQueueLimit", 0);
}

const FacilityBuildQueue* EngineersQueue::Of(const MapObjId& army) const
{
    const Shared<FacilityBuildQueue>* known = _queues.Get(army);
    // Null means that nothing has been told about the army yet. A queue known to be empty gives an
    // empty FacilityBuildQueue instead.
    return known ? known->get() : nullptr;
}

const FacilityBuildQueue* EngineersQueue::OfSelected() const
{
    const PickInfo* selected = Selected();
    return selected ? Of(selected->_id) : nullptr;
}

// --- What the server tells

void EngineersQueue::OnLogicFacilityBuildQueueRep(const LogicFacilityBuildQueueRep::Data& reply)
{
    // Replaces the queues of the armies named in the message and leaves the others, so news of one
    // army does not wipe the rest.
    for (const auto& [army, queue] : reply.buildQueue)
        _queues[army] = queue;
    Change();
}

// Whoever has nothing left to build is left out.
void EngineersQueue::Take(const MapObjId& army, const LogicFacilityBuildQueueRep::Data& answer)
{
    // A queue that is in the answer is left to OnLogicFacilityBuildQueueRep, which listens for
    // this same message. Only a missing one is dealt with here: it is stored as empty, or the old
    // entries would stay on show.
    if (answer.buildQueue.Get(army)) return;
    _queues[army] = Share(FacilityBuildQueue());
    Change();
}

void EngineersQueue::Change()
{
    _arrows->SetData(OfSelected());
    OnChange.Raise();
}

// --- Requests

void EngineersQueue::Refresh()
{
    // The id is copied for the callback, since another army may be selected by the time the answer
    // comes.
    if (const PickInfo* selected = Selected())
        AskQuietly<LogicFacilityBuildQueueReq, LogicFacilityBuildQueueRep>(
            this, {.taskId = OwnTask, .armyId = {selected->_id}},
            [this, army = selected->_id](const auto& reply) { Take(army, reply); });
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
            // The answer to this request is of another type than the queue messages and cannot go
            // through Take, so the empty queue is stored here.
            _queues[army] = Share(FacilityBuildQueue());
            Change();
        });
}
