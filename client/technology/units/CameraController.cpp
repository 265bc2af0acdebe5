/*
 * Moves a camera around the model in target, driven by pinches and swipes. Both gestures go
 * through Place, which sets the camera back from the target along its own view, so the rotation
 * must be set before it. OnCreate keeps the start transform for ResetCameraTransform, which leaves
 * distanceToTarget as the last pinch made it.
 */
#include "client/technology/units/CameraController.h"

#include "client/core/GameSwitches.h"
#include "engine/object/Class.h"
#include "toolkit/stage/Stage.h"

#include <algorithm>

COMPONENT(CameraController, target, distanceToTarget, minPosY, maxPosY, minDistance, maxDistance);

void CameraController::OnCreate()
{
    rotationSpeedX = GameUtils::Switch("rotationSpeedX", 400.f);
    rotationSpeedY = GameUtils::Switch("rotationSpeedY", 500.f);
    scrollSpeed = GameUtils::Switch("scrollSpeed", 10.f);
    _initCameraPos = Owner().Position();
    _initCameraQuaternion = Owner().Rotation();
}

void CameraController::ResetCameraTransform()
{
    Owner().SetPosition(_initCameraPos);
    Owner().SetRotation(_initCameraQuaternion);
}

void CameraController::AddTarget(Ref<Object> model)
{
    while (target->ChildCount() > 0)
        target->Child(0)->DestroyNow();
    model->SetParent(target);
    model->SetLocalScale(Vector3(1));
    model->SetLocalPosition({});
    model->SetLocalEuler({});
}

bool CameraController::IsLoadTroop(std::string_view name) const
{
    return target && target->ChildCount() > 0 && target->Child(0)->Name() == name;
}

void CameraController::Place()
{
    Owner().SetPosition(target->Position() - Owner().Forward() * distanceToTarget);
}

void CameraController::OnPinch(ui::Event& event)
{
    // Spreading the fingers comes closer: a scale of 1.1 at speed 10 takes 1 off the distance,
    // within the two limits.
    distanceToTarget = std::clamp(distanceToTarget - (event.scale - 1) * scrollSpeed, minDistance, maxDistance);
    Place();
}

void CameraController::OnSwipe(ui::Event& event)
{
    if (event.finger > 0) return; // two fingers pinch
    const Vector2 screen = ui::Stage::GetSize();
    const Vector2 point{event.place.x / screen.x, 1 - event.place.y / screen.y};
    if (event.phase == ui::Event::Phase::Begin)
        previousPosition = point;
    else
        UpdatePosition(point);
}

void CameraController::UpdatePosition(Vector2 point)
{
    const Vector2 way = point - std::exchange(previousPosition, point);
    const float height = Owner().LocalPosition().y;
    float pitch = -way.y * rotationSpeedX;
    if ((height <= minPosY && pitch < 0) || (height >= maxPosY && pitch > 0)) pitch = 0;
    // The turn stands on the left to go around the upright axis, the pitch on the right to go
    // around the camera's own, so the horizon stays level.
    Owner().SetRotation(FromEuler({0, way.x * rotationSpeedY, 0}) * Owner().Rotation() * FromEuler({pitch, 0, 0}));
    Place();
    Vector3 place = Owner().LocalPosition();
    // The check of the pitch above sees only the old height, so one long swipe can still pass a
    // limit and has to be clamped here.
    place.y = std::clamp(place.y, minPosY, maxPosY);
    Owner().SetLocalPosition(place);
}
