/*
 * Keeps the server's order lists by object. Start subscribes to the replies, entering the world
 * asks for the full set, and the replies end in SetQueue or SetMaxQueueNum. Both store first and
 * raise their signal afterwards, so that a listener reading back gets the new state.
 */
#include "client/battle/objects/OrderQueues.h"

#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/scenes/Game.h"

Ref<OrderQueues> OrderQueues::_instance;

void OrderQueues::Start()
{
    SocketWorker::AddProtListener<AddExecuteListRep>(this, &OrderQueues::OnRecvActorExecuteQueue);
    SocketWorker::AddProtListener<AddExecuteListBatchRep>(this, &OrderQueues::OnRecvActorExecuteQueueBatch);
    SocketWorker::AddProtListener<QueryAllEventListRep>(this, &OrderQueues::OnRecvAllActorExeQueueInfo);
    SocketWorker::AddProtListener<LogicSycBuyArmyEventRep>(this, &OrderQueues::OnRecvLogicSycRet);
    Game::OnEnterWorld.Add(this, &OrderQueues::OnEnterWorld);
}

void OrderQueues::OnEnterWorld()
{
    SocketWorker::Instance()->SendProtocol<QueryAllEventListReq>({.roleId = Session::RoleId()});
}

void OrderQueues::SetQueue(const MapObjId& id, const Orders& orders)
{
    // Without the erase, GetExecuteQueue would hand out an empty list where it promises none.
    if (orders.empty())
        _executeQueueData.erase(id);
    else
        _executeQueueData[id] = orders;
    OnExecuteQueueChange.Raise(id);
}

void OrderQueues::SetMaxQueueNum(int32_t count)
{
    _maxQueueNum = count;
    OnMaxQueueNumChange.Raise();
}

void OrderQueues::OnRecvActorExecuteQueue(const AddExecuteListRep::Data& reply)
{
    SetQueue(reply.id, reply.eventList);
}

void OrderQueues::OnRecvActorExecuteQueueBatch(const AddExecuteListBatchRep::Data& reply)
{
    for (const auto& each : reply.list)
        SetQueue(each->id, each->eventList);
}

void OrderQueues::OnRecvAllActorExeQueueInfo(const QueryAllEventListRep::Data& reply)
{
    // The limit goes first, so that whoever listens to the queues below already reads the new one.
    SetMaxQueueNum(reply.eventNum);
    for (const auto& each : reply.eventLists)
        SetQueue(each->id, each->queueList);
}

void OrderQueues::OnRemoveExecuteListReq(const MapObjId& id)
{
    // Changes nothing here: the local queue stays as it is until a reply brings another through
    // SetQueue.
    SocketWorker::Instance()->SendProtocol<RemoveExecuteListReq>({.id = id});
}
