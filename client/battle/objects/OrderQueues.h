#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/client/order_queue.h"
#include "protocol/messages/ls/battletechtrees.h"

#include <vector>

// The orders that the player's objects carry out one after the other, in view or not.
class OrderQueues : public Component {
public:
    static Ref<OrderQueues> Instance() { return _instance; }

    // The running one first. None when it has no order.
    using Orders = std::vector<Shared<ExecuteListBean>>;
    const Orders* GetExecuteQueue(const MapObjId& id) const { return _executeQueueData.Get(id); }
    // Of one object; also when it has none any more.
    Signal<const MapObjId&> OnExecuteQueueChange;
    // How many orders may wait behind the running one. The player can buy more.
    int32_t MaxQueueNum() const { return _maxQueueNum; }
    Signal<> OnMaxQueueNumChange;
    // Those that wait are forgotten.
    static void OnRemoveExecuteListReq(const MapObjId& id);

protected:
    void OnCreate() override { _instance = this; }
    void Start() override;

private:
    void OnEnterWorld();
    void SetQueue(const MapObjId& id, const Orders& orders);
    void SetMaxQueueNum(int32_t count);
    void OnRecvActorExecuteQueue(const AddExecuteListRep::Data& reply);
    void OnRecvActorExecuteQueueBatch(const AddExecuteListBatchRep::Data& reply);
    void OnRecvAllActorExeQueueInfo(const QueryAllEventListRep::Data& reply);
    void OnRecvLogicSycRet(const LogicSycBuyArmyEventRep::Data& reply) { SetMaxQueueNum(reply.num); }

    static Ref<OrderQueues> _instance;

    Map<MapObjId, Orders> _executeQueueData;
    int32_t _maxQueueNum = 5;
};
