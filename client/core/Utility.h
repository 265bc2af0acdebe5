#pragma once

#include <string>

class Utility {
public:
    // The two largest parts: 1D3H, 2H, 4M0S. "--" when there is no time left.
    static std::string SecondsToTimeLeftString(double seconds);
};
