#pragma once

#include "client/names.h"
#include "engine/object/Object.h"
#include "engine/object/Signal.h"
#include "engine/object/Tween.h"
#include "engine/space/Camera.h"
#include "protocol/messages/common/map.h"
#include "toolkit/stage/Event.h"

#include <vector>

// Shows the battlefield from above. It looks at a point of the map from one of several zoom layers, and tells the map
// server what is in view.
//
// A logic position is a place on the map: x and z from 0 to the map's side, y the height. The map server's Vector2D has
// z as its y. Screen points are pixels from the bottom left.
class TerrainCamera : public Component {
public:
    static Ref<TerrainCamera> Instance() { return _instance; }

    struct ZoomLayer {
        float _slopAngel; // degrees below the horizon
        // How far the camera is away: where it rests, and what still belongs to the layer.
        float _disMin, _disMiddle, _disMax;
    };
    // The zoom, 0 for the nearest.
    int32_t LayerIndex() const { return _layerIndex; }
    const ZoomLayer& Layer() const;
    // The old one and the new one. The camera is still on its way.
    Signal<int32_t, int32_t> OnLayerChange;
    void StartLayerTween(int32_t index);

    Camera& RawCamera() const { return *_myCamera; }
    Vector3 TargetLogicPos() const { return _targetLogicPos; }
    // A coordinate outside the map leaves the old one.
    void SetTargetLogicPos(Vector3 position);
    bool Swiping() const { return _swiping; }
    // A swipe, or its last momentum: heavy work waits.
    bool Moving() const { return _swiping || _slowingDown; }

    // The scene shows the map where it is: both are the same place, and nobody here turns one into the other.
    static Vector3 WorldPosToLogicPos(Vector3 position) { return position; }
    static Vector3 LogicPosToWorldPos(Vector3 position) { return position; }
    // In z the distance ahead, negative behind the camera.
    Vector3 LogicPosToScreen(Vector3 position) const { return _myCamera->ToScreen(position); }
    Vector3 ScreenToGroundPoint(Vector2 screen) const { return ScreenToFlatLayerPoint(screen, 0); }
    Vector3 ScreenToFlatLayerPoint(Vector2 screen, float height) const;

    // What is in view, in logic units, with so much more on each side.
    void CalculateVisibleRectInLogic(Vector2& bottomLeft, Vector2& size, float space) const;
    // The same in blocks, the last ones included.
    struct Blocks {
        int32_t minCol = 0, maxCol = 0, minRow = 0, maxRow = 0;
        bool operator==(const Blocks&) const = default;
    };
    Blocks CalculateVisibleRectInBasicBlock(int32_t space) const;

    ViewParam GetViewParam() const;
    void SetViewParam(const ViewParam& view);
    // Asks the map server for what is in view. While the camera moves nothing is asked: it asks itself when it rests.
    void RequestCameraViewSet();

    // Glides there within a second; is there at once.
    void LookAtLogicPos(Vector3 position);
    void LookAtLogicPosImmediate(Vector3 position);
    // To the player's next city.
    void CityNavigate();
    // Sees the map from anywhere, as long as a trip leads it. SetViewParam brings it down to its layers again.
    void FlyTo(Vector3 eye, Quaternion rotation);
    // By an explosion; 1 is the hardest.
    void Shake(float weight);
    // The player can't move it meanwhile.
    void FreezingCamera(bool freeze);

    // By how much the fingers' distance has changed: 0.1 for a tenth more.
    void DoPinch(float delta);
    void SwipeCamera(const ui::Event& gesture);
    void SwipeCameraEnd();

    void Update() override;

protected:
    void OnCreate() override;
    void Start() override;
    void OnDestroy() override;

private:
    struct Pose {
        Vector3 target;
        float distance, slope;
        float turn = 0; // degrees; only on a trip it looks elsewhere than north
    };
    // A part of the map, in logic units.
    struct Area {
        Vector2 low, high;
    };

    // The farthest that may be used.
    static int32_t TopLayer();
    void ChangeLayer(int32_t index);
    void UpdateCamPos();
    // All the ground that the screen shows from there.
    Area AreaFrom(const Pose& pose) const;
    Pose GetPose() const { return {_targetLogicPos, _distance, _slope, _turn}; }
    void RequestCameraViewSetByTime();

    static Vector3 OnMap(Vector3 position);
    void GlideToLayer(float seconds);
    void ForgetSwipe();
    void SlowDown(float seconds);
    void StopMoving();
    void EndShake();
    void OnPinch(ui::Event& gesture);
    void OnSelectionChange();

    static Ref<TerrainCamera> _instance;

    Ref<Camera> _myCamera;
    Vector3 _targetLogicPos{0};
    float _distance = 0, _slope = 0, _turn = 0;
    int32_t _layerIndex = 0;

    bool _lerpZooming = false, _swiping = false, _slowingDown = false, _freezing = false;
    bool _flies = false;
    // The last steps of a swipe, from which its momentum comes.
    struct SwipeStep {
        Vector3 way;
        double time;
    };
    std::vector<SwipeStep> _lastSwipeVs;
    // Where a glide or the momentum of a swipe leads.
    Vector3 _restLogicPos{0};
    Tween _lookingAt, _shaking;
    // The city that the player has visited last.
    Vector2D _cityNavPos;

    Timer _requesting;
    double _lastRequestChangeViewSetTime = -1;
    bool _isFirstEnter = true;
};
