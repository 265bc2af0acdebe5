#pragma once

#include "client/battle/view/WayArrow.h"

class Actor;

// Shows near by where the selected unit is still going.
class PathArrow : public WayArrow {
protected:
    std::vector<Vector3> FindWay() override;

private:
    static Ref<Actor> FindActor();
};
