#pragma once

#include "client/battle/view/DynamicLeader.h"

// A way on the ground, looked up anew several times a second.
class WayArrow : public Component {
public:
    void Update() override;

protected:
    void OnCreate() override;
    // Of points in the world; without any nothing shows.
    virtual std::vector<Vector3> FindWay() = 0;

    Ref<DynamicLeader> _leader;

private:
    int32_t _rebuildStep = 0;
};
