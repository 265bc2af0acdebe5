#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

namespace config {

// Neighbouring places of a ranking. In tables "#5" is the fifth place alone, "11,20" are ten, and "21" are all from
// there on.
struct Places {
    int32_t first = 0, last = std::numeric_limits<int32_t>::max();

    static Places Read(std::string_view text);
    bool IsOpen() const { return last == std::numeric_limits<int32_t>::max(); }
    bool Has(int32_t place) const { return first <= place && place <= last; }
    // "5", "11-20" or "21".
    std::string Text() const;
};

}
