#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

// How long, as players read it: TimeText({{2, 'D'}, {3, 'H'}}) is 2D3H, with the letters of the player's language.
struct TimePart {
    int64_t count;
    char unit; // D, H, M or S
    int digits = 1;
};
std::string TimeText(std::initializer_list<TimePart> parts);
// The letter alone, for a number that has a form of its own.
std::string TimeUnit(char unit);
