#pragma once

#include "client/battle/view/DynamicLeader.h"
#include "protocol/messages/client/order_queue.h"

// Shows where the orders that the selected unit has yet to begin will lead it.
class PathArrowNew : public Component {
public:
    void Update() override;

protected:
    void OnCreate() override;
    void Start() override;

private:
    static std::vector<Vector3> FindWay();
    void OnLayerChange(int32_t from, int32_t to);

    Ref<DynamicLeader> leader;
    int32_t _rebuildStep = 0;
};
