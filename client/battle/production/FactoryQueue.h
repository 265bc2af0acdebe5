#pragma once

#include "client/battle/queues/QueueBase.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/common.h"

// What the windows of factories share: the building that was selected when they opened, its queue, and that the server
// answers each order with the queue as it is then, or with a refusal.
class FactoryQueue : public QueueBase {
protected:
    // One of GoodsType's.
    explicit FactoryQueue(int32_t goodsType) : goodsType(goodsType) {}
    void OnCreate() override;
    void Start() override;
    void RequestQueue() override;
    void RequestCancel(const QueueItemData& entry) override;

    virtual void SendRefreshRequest() = 0;
    // One more of these goods.
    void Order(int32_t goods);

    MapObjId _factory;

private:
    void OnError(const RequestRes::Data& result);

    const int32_t goodsType;
};
