#pragma once

#include "client/battle/view/WayArrow.h"

// Shows where the orders that the selected unit has yet to begin will lead it.
class PathArrowNew : public WayArrow {
protected:
    void Start() override;
    std::vector<Vector3> FindWay() override;

private:
    void OnLayerChange(int32_t from, int32_t to);
};
