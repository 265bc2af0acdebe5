#pragma once

#include <ctime>

// What calendar and clock of the player's device show now.
std::tm LocalTime();
