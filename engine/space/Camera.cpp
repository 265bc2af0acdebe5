/*
 * Keeps the list of enabled cameras and converts between world, viewport and screen. View and
 * Projection give the matrices for drawing, while the rays and the point conversions work from the
 * object's place and rotation, with HalfView as their common measure. Projection and HalfView must
 * agree on height and aspect, or points would be picked beside where they are drawn.
 */
#include "engine/space/Camera.h"

#include "engine/device/Screen.h"

#include <glm/ext/matrix_clip_space.hpp>
#include <glm/ext/matrix_transform.hpp>

#include <algorithm>
#include <cmath>

namespace engine {

COMPONENT(Camera, fieldOfView, orthographicSize, nearest, farthest, depth, draws);

namespace {

std::vector<Camera*> cameras;

}

const std::vector<Camera*>& Camera::GetActive()
{
    return cameras;
}

Ref<Camera> Camera::Main()
{
    // The order of enabling decides here, not the depth. Null when none draws.
    const auto found = std::ranges::find(cameras, true, &Camera::draws);
    return found == cameras.end() ? nullptr : *found;
}

void Camera::OnEnable()
{
    cameras.push_back(this);
}

void Camera::OnDisable()
{
    std::erase(cameras, this);
}

Matrix Camera::View() const
{
    // Its object's scale is of no matter.
    const Object& object = Owner();
    return glm::inverse(glm::translate(Matrix(1), object.Position()) * glm::mat4_cast(object.Rotation()));
}

Matrix Camera::Projection() const
{
    const Vector2 size = Screen::Size();
    // A window without height counts as one pixel high, which avoids a division by zero.
    const float aspect = size.x / std::max(size.y, 1.f);
    if (orthographicSize <= 0) return glm::perspectiveLH_NO(glm::radians(fieldOfView), aspect, nearest, farthest);
    // A size of 5 on 1920 by 1080 pixels sees 10 units in height and about 17.8 in width.
    const float width = orthographicSize * aspect;
    return glm::orthoLH_NO(-width, width, -orthographicSize, orthographicSize, nearest, farthest);
}

Vector2 Camera::HalfView(float distance) const
{
    const Vector2 size = Screen::Size();
    // In perspective the view widens with the distance: 60 degrees at 10 units give 10 * tan(30°),
    // about 5.77. Without perspective the distance doesn't matter.
    const float height = orthographicSize > 0 ? orthographicSize : distance * std::tan(glm::radians(fieldOfView) / 2);
    return {height * size.x / std::max(size.y, 1.f), height};
}

Ray Camera::RayThrough(Vector2 screen) const
{
    return RayThroughViewport(screen / Screen::Size());
}

Ray Camera::RayThroughViewport(Vector2 viewport) const
{
    const Object& object = Owner();
    const Vector3 near = FromViewport(viewport, nearest);
    // Without perspective all rays are parallel; otherwise they spread from the camera's place.
    // Both kinds begin on the near plane, so what lies before it isn't hit.
    if (orthographicSize > 0) return {near, object.Forward()};
    return {near, Normalized(near - object.Position())};
}

Vector3 Camera::FromViewport(Vector2 viewport, float distance) const
{
    // Takes 0 to 1 into -1 to 1, so 0.5 is the middle and 1 the upper or right edge.
    const Vector2 aside = (viewport * 2.f - 1.f) * HalfView(distance);
    return Owner().Position() + Owner().Rotation() * Vector3(aside, distance);
}

Vector3 Camera::ToScreen(Vector3 world) const
{
    const Vector3 seen = glm::inverse(Owner().Rotation()) * (world - Owner().Position());
    // Behind a perspective camera z is negative, and so is the half view. The point comes out
    // mirrored, and ToWorld undoes this with the same negative distance.
    const Vector2 half = HalfView(seen.z);
    // What lies in the camera's own plane is on no pixel.
    if (half.y == 0) return {0, 0, 0};
    return {(Vector2(seen) / half * 0.5f + 0.5f) * Screen::Size(), seen.z};
}

Vector3 Camera::ToWorld(Vector3 screen) const
{
    return FromViewport(Vector2(screen) / Screen::Size(), screen.z);
}

}
