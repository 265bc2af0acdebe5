#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "toolkit/stage/Event.h"

// Turns its object's camera around a model, for a preview. Scenes place it; whoever shows the preview hands it the
// gestures of its node.
class CameraController : public Component {
public:
    Ref<Object> target; // the model stands in it
    float distanceToTarget = 12;
    float minPosY = 1, maxPosY = 10;
    float minDistance = 9, maxDistance = 15;
    float scrollSpeed = 10;
    float rotationSpeedX = 180, rotationSpeedY = 180; // degrees for a swipe across the whole screen

    // In place of the one that it shows.
    void AddTarget(Ref<Object> model);
    bool IsLoadTroop(std::string_view name) const;
    void ResetCameraTransform();

    void OnPinch(ui::Event& event);
    void OnSwipe(ui::Event& event);
    // Follows the finger; points of the screen go from 0 to 1, from the bottom left.
    void UpdatePosition(Vector2 point);

protected:
    void OnCreate() override;

private:
    void Place();

    Vector3 _initCameraPos{};
    Quaternion _initCameraQuaternion{};
    Vector2 previousPosition{};
};
