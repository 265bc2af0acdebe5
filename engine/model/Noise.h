#pragma once

#include <cstdint>

namespace engine {

// Makes a texture of soft spots of several sizes. It can be laid side by side: the edges fit together.
uint32_t MakeNoise();

// How many of the finest patterns stand side by side in it.
constexpr int NoiseGrains = 6;

}
