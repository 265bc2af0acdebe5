#pragma once

#include "client/names.h"
#include "engine/object/Event.h"
#include "engine/object/Object.h"
#include "engine/space/Camera.h"
#include "protocol/messages/common/map.h"
#include "toolkit/Event.h"

#include <vector>

// Shows the battlefield from above. It looks at a point of the map from one of several zoom layers, and tells the map
// server what is in view.
//
// A logic position is a place on the map: x and z from 0 to the map's side, y the height. The map server's Vector2D has
// z as its y. Screen points are pixels from the bottom left.
class TerrainCamera : public Component {
public:
    static Ref<TerrainCamera> Instance() { return _instance; }

    // The zoom, 0 for the nearest.
    int32_t LayerIndex() const { return _layerIndex; }
    // The old one and the new one. The camera is still on its way.
    Event<int32_t, int32_t> OnLayerChange;

    Camera& RawCamera() const { return *_myCamera; }
    Vector3 TargetLogicPos() const { return _targetLogicPos; }
    bool Swiping() const { return _swiping; }
    // A swipe, or its last momentum: heavy work waits.
    bool Moving() const { return _swiping || _slowingDown; }

    // The scene shows the map where it is.
    static Vector3 WorldPosToLogicPos(Vector3 position) { return position; }
    static Vector3 LogicPosToWorldPos(Vector3 position) { return position; }
    // In z the distance ahead, negative behind the camera.
    Vector3 LogicPosToScreen(Vector3 position) const { return _myCamera->ToScreen(position); }
    Vector3 ScreenToGroundPoint(Vector2 screen) const { return ScreenToFlatLayerPoint(screen, 0); }
    Vector3 ScreenToFlatLayerPoint(Vector2 screen, float height) const;

    // Glides there within a second; is there at once.
    void LookAtLogicPos(Vector3 position);
    void LookAtLogicPosImmediate(Vector3 position);
    // To the player's next city.
    void CityNavigate();
    // By an explosion; 1 is the hardest.
    void Shake(float weight);

protected:
    void OnCreate() override;

private:
    static Ref<TerrainCamera> _instance;

    Ref<Camera> _myCamera;
    Vector3 _targetLogicPos{0};
    int32_t _layerIndex = 0;
    bool _swiping = false, _slowingDown = false;
};
