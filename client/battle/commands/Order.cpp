/*
 * Gives the orders their common tools: who carries them out, how they end, how they line up behind
 * others and how they ask before a building queue is lost. The executors and the running order are
 * held by CommandManager, and the helpers here read them afresh at each call. Movers and Attackers
 * work on a copy of the executors and drop those whose state forbids the deed.
 */
#include "client/battle/commands/Order.h"

#include "client/battle/construction/EngineersQueue.h"
#include "client/battle/hud/commands/PanelCommands.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/OrderQueues.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/ErrCodeManager.h"

const std::vector<PickInfo>& Order::Executors()
{
    // A reference to the live list, not a copy: code that answers later should take what it needs
    // by value.
    return CommandManager::Instance()->_CurrentExecutor;
}

void Order::Finish()
{
    CommandManager::Instance()->NotifyFinished(*this);
}

bool Order::IsRunning() const
{
    return CommandManager::Instance()->IsRunning(*this);
}

static bool MayMove(const PickInfo& unit)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(unit._id);
    // A unit without an actor gets the benefit of the doubt and stays in.
    if (!actor || !actor->CanNotMove()) return true;
    ErrCodeManager::ShowServerError(194);
    return false;
}

static bool MayAttack(const PickInfo& unit)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(unit._id);
    // An attacker must be able to move as well. The attack is tested first, so a unit held back
    // from both brings up one message, not two.
    if (!actor || !actor->CanNotAttack()) return MayMove(unit);
    ErrCodeManager::ShowServerError(196);
    return false;
}

std::vector<PickInfo> Order::Movers()
{
    std::vector<PickInfo> units = Executors();
    // The type is tested first, so a building among the executors is dropped without a message.
    std::erase_if(units, [](const auto& unit) { return !ActorKind::IsTroopTp(unit._armyType) || !MayMove(unit); });
    return units;
}

std::vector<PickInfo> Order::Attackers()
{
    std::vector<PickInfo> units = Executors();
    std::erase_if(units, [](const auto& unit) { return !MayAttack(unit); });
    return units;
}

bool Order::IsQueued()
{
    return PanelCommands::Instance() && PanelCommands::Instance()->CanAddToQueue();
}

const ExecuteListBean* Order::LastQueued(const PickInfo& unit)
{
    const auto* queue = OrderQueues::Instance()->GetExecuteQueue(unit._id);
    // The pointer belongs to the queue; use it at once and don't keep it.
    return queue && !queue->empty() ? queue->back().get() : nullptr;
}

Vector2D Order::QueueStart(const PickInfo& unit)
{
    const ExecuteListBean* last = LastQueued(unit);
    // A unit at (0, 0) with marches to (5, 5) and then (9, 2) lined up begins the new order at (9,
    // 2).
    return last ? last->despos : unit.LogicPos2D();
}

void Order::Queue(int32_t order, const PickInfo& unit, AddExecuteListReq::Data entry)
{
    // These three fields are overwritten whatever the caller put there; the rest of the entry goes
    // out as given.
    entry.eventType = order;
    entry.id = unit._id;
    entry.curpos = QueueStart(unit);
    Send<AddExecuteListReq>(entry);
}

void Order::ConfirmClearQueue(std::function<void()> goOn)
{
    const FacilityBuildQueue* queue = EngineersQueue::Instance()->OfSelected();
    // Nothing to lose: the order goes on inside this call, before ConfirmClearQueue returns.
    if (!queue || queue->queueItem.empty()) return goOn();
    // The back key is a no, too: the order would run on, and keep the commands of whatever is selected next away.
    const Ref<Order> self = this;
    UIManager::Instance()->ShowConsumeDialog(
        {}, Localization::Get("CLEAR_BUILDING_QUEUE_TIP"), {}, EShowStyle::e_confirmAndCancel,
        Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO"),
        [self, goOn = std::move(goOn)] {
            // A yes counts only while this order still runs; otherwise it would act for a
            // selection that has changed.
            if (self && self->IsRunning()) goOn();
        },
        [self] {
            if (self) self->Finish();
        });
}
