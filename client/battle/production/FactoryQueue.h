#pragma once

#include "client/battle/queues/QueueBase.h"
#include "client/ui/waiting/Ask.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_production.h"
#include "protocol/messages/ls/view_supply.h"

// What the windows of factories share: the building that was selected when they opened, its queue, and that the server
// answers each order with the queue as it is then, or with a refusal.
class FactoryQueue : public QueueBase {
protected:
    // One of GoodsType's.
    explicit FactoryQueue(int32_t goodsType) : _goodsType(goodsType) {}
    void OnCreate() override;
    void Start() override;
    void RequestCancel(const QueueItemData& entry) override;

    // One more of these goods.
    void Order(int32_t goods);

    // The window listens for the queue, as it may come unasked too.
    template <class Request>
    void AskForQueue(const typename Request::Data& body)
    {
        const auto taken = [](const auto&) {};
        if (_goodsType == GoodsType::Supply)
            Ask<Request, SupplyProductListRes>(this, body, taken);
        else
            Ask<Request, ManufactureInfoRes>(this, body, taken);
    }

    MapObjId _factory;

private:
    const int32_t _goodsType;
};
