#pragma once

#include <cstdint>
#include <string>

// The picture of a unit type in one of its skins; 0 is its own look. Empty for a type that no table knows.
std::string TroopIcon(int32_t weapon, int32_t skin = 0);
