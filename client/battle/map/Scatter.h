#pragma once

#include "engine/model/Copy.h"
#include "engine/model/Renderer.h"

#include <vector>

// Many copies of one thing over a block of the map, trees or rocks, that stand differently in each block:
//
//     Scatter count=18 least=0.8 most=1.3
//         cylinder 0.5 1.6  at 0 0.8 0  #5e4a33
class Scatter : public engine::MeshRenderer {
public:
    int32_t count = 10;
    // How large they are.
    float least = 0.8f, most = 1.2f;
    // Two that have the same stand in the same places.
    int32_t seed = 0;

    void Show(engine::CameraView& view) override;

private:
    void Place(engine::Vector3 corner);

    std::vector<engine::Copy> _copies;
    // For which they were placed.
    engine::Vector3 _corner{-1};
};
