#pragma once

#include "engine/maths/Vector.h"

#include <glm/gtc/quaternion.hpp>

namespace engine {

using Quaternion = glm::quat;

inline const Quaternion NoRotation{1, 0, 0, 0};

// Degrees of pitch, yaw and roll in x, y and z, applied as roll, then pitch, then yaw. Positive pitch looks down,
// positive yaw turns north towards east.
Quaternion FromEuler(Vector3 degrees);
// Each from 0 to below 360.
Vector3 ToEuler(Quaternion rotation);
// Turns z towards the direction, with y as near to up as it gets.
Quaternion LookAlong(Vector3 direction, Vector3 up = {0, 1, 0});

}
