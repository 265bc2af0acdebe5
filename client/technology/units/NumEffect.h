#pragma once

#include "client/names.h"
#include "toolkit/widgets/Text.h"

#include <string>

// Numbers that run from what shows to their new value.
class NumEffect {
public:
    // At once for no time, and for numbers below 1. Nothing shows for 0.
    static void Show(const Ref<ui::Text>& text, double value, float seconds, const char* format = "{0}");

    // With all digits before the point, and up to three behind it.
    static std::string Write(double value);
};
