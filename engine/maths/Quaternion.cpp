/*
 * Converts between Euler angles in degrees and quaternions, and builds the rotation that faces a
 * direction.
 */
#include "engine/maths/Quaternion.h"

#include <algorithm>
#include <cmath>

namespace engine {

Quaternion FromEuler(Vector3 degrees)
{
    const Vector3 half = glm::radians(degrees) * 0.5f;
    const Quaternion pitch(std::cos(half.x), std::sin(half.x), 0, 0);
    const Quaternion yaw(std::cos(half.y), 0, std::sin(half.y), 0);
    const Quaternion roll(std::cos(half.z), 0, 0, std::sin(half.z));
    return yaw * pitch * roll;
}

Vector3 ToEuler(Quaternion q)
{
    const auto positive = [](float radians) {
        const float degrees = glm::degrees(radians);
        const float turned = degrees < 0 ? degrees + 360 : degrees;
        // A tiny negative angle plus 360 can round to 360 itself, which becomes 0 to stay below
        // the limit.
        return turned >= 360 ? 0 : turned;
    };
    // The sine of the pitch. Rounding can push it past 1, where asin gives no number; the branch
    // below catches that first.
    const float sine = 2 * (q.w * q.x - q.y * q.z);
    // Straight up or down, yaw and roll turn about the same axis: all of it counts as yaw.
    if (std::abs(sine) > 0.999999f) {
        const float yaw = 2 * std::atan2(q.y, q.w);
        return {positive(std::copysign(glm::radians(90.f), sine)), positive(std::remainder(yaw, 2 * float(M_PI))), 0};
    }
    return {positive(std::asin(sine)),
            positive(std::atan2(2 * (q.w * q.y + q.x * q.z), 1 - 2 * (q.x * q.x + q.y * q.y))),
            positive(std::atan2(2 * (q.w * q.z + q.x * q.y), 1 - 2 * (q.x * q.x + q.z * q.z)))};
}

Quaternion LookAlong(Vector3 direction, Vector3 up)
{
    const Vector3 ahead = Normalized(direction);
    if (ahead == Vector3(0)) return NoRotation;
    Vector3 right = Normalized(glm::cross(up, ahead));
    // With up along the direction the cross product vanishes, so x stands in as right.
    if (right == Vector3(0)) right = {1, 0, 0};
    return glm::normalize(glm::quat_cast(glm::mat3(right, glm::cross(ahead, right), ahead)));
}

}
