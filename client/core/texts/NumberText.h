#pragma once

#include "toolkit/design/Format.h"

#include <cstdint>
#include <string>

// A text around a value: "{0} h", "{0}'s area". Some servers send what follows the value alone; between stands then
// before it.
std::string WithValue(const std::string& key, const ui::Argument& value, const char* between = "");

// "Lv.5"; also of "5/10".
std::string LevelText(const ui::Argument& level);
// "LV.5", above all that is known of something.
std::string LevelHeading(int32_t level);
// "4th"
std::string PlaceText(int32_t place);
