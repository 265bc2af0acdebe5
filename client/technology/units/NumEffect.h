#pragma once

#include "client/names.h"
#include "toolkit/Text.h"

// Numbers that run from what shows to their new value.
class NumEffect {
public:
    // At once for no time, and for numbers below 1. Nothing shows for 0.
    static void Show(const Ref<ui::Text>& text, float value, float seconds, const char* format = "{0}");
};
