#pragma once

#include "client/battle/camera/TerrainCamera.h"
#include "engine/object/Object.h"

#include <vector>

namespace engine {
class Prefab;
}

// Draws the roads between territories, a few each frame, as they come into view.
class RoadLoader : public Component {
public:
    void Update() override;

protected:
    void Start() override;

private:
    struct Road {
        std::vector<Vector2> course;
        // All that it covers.
        Vector2 low, high;
        Ref<Object> object;
    };

    Ref<Object> MakeRoad(const Road& road);

    std::vector<Road> _roads;
    std::shared_ptr<Prefab> _roadDirtPrefab;
    TerrainCamera::Blocks _view;
    size_t _next = 0;
};
