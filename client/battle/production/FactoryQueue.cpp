/*
 * Ties a production window to the building selected when it is created: the queue is requested for
 * that id, and orders and cancellations carry it along with the kind of goods.
 */
#include "client/battle/production/FactoryQueue.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/Selector.h"
#include "client/session/reports/Monitor.h"
#include "protocol/messages/ls/army_production.h"

void FactoryQueue::OnCreate()
{
    QueueBase::OnCreate();
    // Taken once, so a later selection doesn't redirect the window.
    if (const PickInfo* selected = Selector::Instance()->ActiveSelection()) _factory = selected->_id;
}

void FactoryQueue::Start()
{
    QueueBase::Start();
    RequestQueue();
}

void FactoryQueue::Order(int32_t goods)
{
    SendOrder<ManufactureReq>({.factoryId = _factory, .goodsType = {_goodsType}, .type = goods});
    ActorManager::Instance()->RequestBuildingStateUpdate();
}

void FactoryQueue::RequestCancel(const QueueItemData& entry)
{
    // In a queue of 5, 5, 7 the type alone can't tell the first 5 from the second, so the index
    // goes too.
    SendOrder<CancelQueueReq>(
        {.factoryId = _factory, .goodsType = {_goodsType}, .type = entry.id, .index = entry.index});
    ActorManager::Instance()->RequestBuildingStateUpdate();
    (_goodsType == GoodsType::Supply ? Monitor::CancelMakeSupply : Monitor::CancelProduceWeapon)(entry.id);
}
