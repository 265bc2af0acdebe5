/*
 * Reads a design's layout attributes into Flow. Set returns false for a name it doesn't know, and
 * Container and Group then pass it on to Node.
 */
#include "toolkit/design/Values.h"
#include "toolkit/stage/Container.h"

#include <algorithm>
#include <stdexcept>

namespace ui {

namespace {

void ReadPadding(std::string_view text, float (&padding)[4])
{
    const auto parts = Split(text);
    if (parts.empty() || parts.size() == 3 || parts.size() > 4)
        throw std::invalid_argument(
            "\"padding\" takes one number, two (across and down) or four (left, top, right, bottom)");
    // The numbers repeat in turn: 8 and 4 give left 8, top 4, right 8, bottom 4.
    for (size_t side = 0; side < 4; side++)
        padding[side] = ReadNumber(parts[side % parts.size()]);
}

}

bool Flow::Set(std::string_view attribute, const std::string& value)
{
    // The words stand in the order of their enum's values, so a new value goes to the same
    // position in both. Columns may be 0, which lets the grid choose how many fit.
    if (attribute == "flow")
        kind = ReadWord<Kind>(value, {"free", "row", "column", "stack", "grid"});
    else if (attribute == "gap")
        gap = ReadPair(value);
    else if (attribute == "padding")
        ReadPadding(value, padding);
    else if (attribute == "align")
        align = ReadWord<Align>(value, {"start", "centre", "end", "between"});
    else if (attribute == "across")
        across = static_cast<Placing::Anchor>(FindWord(value, {"start", "centre", "end", "stretch"}) + 1);
    else if (attribute == "columns")
        columns = std::clamp(ReadWhole(value), 0, 100);
    else if (attribute == "reads")
        reads = ReadBool(value);
    else
        return false;
    return true;
}

}
