#include "client/battle/production/FactoryQueue.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/Selector.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/UIManager.h"
#include "protocol/messages/ls/army_production.h"

void FactoryQueue::OnCreate()
{
    if (const PickInfo* selected = Selector::Instance()->ActiveSelection()) _factory = selected->_id;
    Listen<RequestRes>(&FactoryQueue::OnError);
}

void FactoryQueue::Start()
{
    QueueBase::Start();
    RequestQueue();
}

void FactoryQueue::RequestQueue()
{
    SkeinPanel::SendProtocol();
    SendRefreshRequest();
}

void FactoryQueue::Order(int32_t goods)
{
    SkeinPanel::SendProtocol();
    SocketWorker::Instance()->SendProtocol<ManufactureReq>(
        {.factoryId = _factory, .goodsType = {goodsType}, .type = goods});
    ActorManager::Instance()->RequestBuildingStateUpdate();
}

void FactoryQueue::RequestCancel(const QueueItemData& entry)
{
    SkeinPanel::SendProtocol();
    SocketWorker::Instance()->SendProtocol<CancelQueueReq>(
        {.factoryId = _factory, .goodsType = {goodsType}, .type = entry.id, .index = entry.index});
    ActorManager::Instance()->RequestBuildingStateUpdate();
    (goodsType == GoodsType::Supply ? Monitor::CancelMakeSupply : Monitor::CancelProduceWeapon)(entry.id);
}

void FactoryQueue::OnError(const RequestRes::Data&)
{
    UIManager::Instance()->EndWaiting();
}
