#pragma once

#include "client/battle/queues/QueueBase.h"
#include "protocol/messages/common/kinds.h"

// What the windows of factories share: the building that was selected when they opened, and its queue.
class FactoryQueue : public QueueBase {
protected:
    // One of GoodsType's.
    explicit FactoryQueue(int32_t goodsType) : _goodsType(goodsType) {}
    void OnCreate() override;
    void Start() override;
    void RequestCancel(const QueueItemData& entry) override;

    // One more of these goods.
    void Order(int32_t goods);

    MapObjId _factory;

private:
    const int32_t _goodsType;
};
