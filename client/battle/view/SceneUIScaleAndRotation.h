#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

#include <vector>

// Keeps a panel over the map readable: it faces the camera, is about as large on the screen from near and from afar,
// and is gone from a certain zoom on.
class SceneUIScaleAndRotation : public Component {
public:
    // For each zoom layer how high it stands over its object (y) and how far behind it (z). Without an entry it stays.
    void SetData(int32_t maxLayer, std::vector<Vector3> places, float scale);
    // Flat on the ground, as large as the land around it, until there is other data.
    void LieDown(Vector3 place, float scale);

    void LateUpdate() override;

protected:
    void OnCreate() override;

private:
    void UpdateView();

    int32_t _maxLayer = -1;
    std::vector<Vector3> _layerDefaultPosition;
    float _scale = 1;
    bool _lies = false;
    // Where the camera and the panel were: as long as both stay there is nothing to do.
    Matrix _cameraPlace{0}, _place{0};
};
