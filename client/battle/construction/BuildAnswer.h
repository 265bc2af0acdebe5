#pragma once

#include <cstdint>
#include <functional>

// Told once what the player wants built: a row of the combat weapons, or NoChoice when the player leaves without one.
using BuildAnswer = std::function<void(int32_t weapon)>;
constexpr int32_t NoChoice = -1;
