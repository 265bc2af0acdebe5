#pragma once

#include "client/battle/view/DynamicLeader.h"

class Actor;

// Shows near by where the selected unit is still going.
class PathArrow : public Component {
public:
    void Update() override;

protected:
    void OnCreate() override;

private:
    static Ref<Actor> FindActor();
    static std::vector<Vector3> FindWay(const Actor& actor);

    Ref<DynamicLeader> leader;
    int32_t _rebuildStep = 0;
};
