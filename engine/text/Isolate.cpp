/*
 * Wraps a text that has right-to-left letters or isolating marks in a Unicode isolate and balances
 * the marks inside it. Text without them comes back unchanged.
 */
#include "engine/text/Isolate.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>

namespace engine {

std::string Isolate(std::string text)
{
    // UTF-8 bytes below this one, following bytes included, occur alone only in texts before the
    // Hebrew block, which need no closer look.
    constexpr auto FirstByteOfHebrew = static_cast<unsigned char>('\xD6');
    const auto isLatin = [](unsigned char each) { return each < FirstByteOfHebrew; };
    if (std::ranges::all_of(text, isLatin)) return text;

    constexpr const char *Begin = "\u2068", *End = "\u2069";
    std::string isolated = Begin;
    // Isolates that the text itself has opened and not yet closed.
    int open = 0;
    bool turns = false;
    for (size_t i = 0; i < text.size();) {
        const size_t begin = i;
        UChar32 character;
        U8_NEXT_OR_FFFD(text.data(), i, text.size(), character);
        const int direction = u_charDirection(character);
        const bool begins = direction >= U_FIRST_STRONG_ISOLATE && direction <= U_RIGHT_TO_LEFT_ISOLATE;
        const bool ends = direction == U_POP_DIRECTIONAL_ISOLATE;
        turns |= direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC || begins || ends;
        // It could end its own isolation.
        if (ends && open == 0) continue;
        open += begins - ends;
        isolated.append(text, begin, i - begin);
    }
    // Runs once more than there are open isolates; the last End belongs to Begin.
    for (; open >= 0; open--)
        isolated += End;
    return turns ? isolated : text;
}

}
