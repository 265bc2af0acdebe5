#pragma once

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <cstdint>

namespace engine {

// Left-handed: x east, y up, z north.
using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Matrix = glm::mat4;

// Cuts towards zero, keeps within the range, and gives 0 for what is no number.
int32_t ToInt(double value);
int64_t ToLong(double value);

// The same direction with length 1; none for a vector without a length.
Vector3 Normalized(Vector3 vector);

}
