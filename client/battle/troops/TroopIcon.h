#pragma once

#include <cstdint>
#include <string>

// The picture of a unit type, as the player's own units look.
std::string TroopIcon(int32_t weapon);
