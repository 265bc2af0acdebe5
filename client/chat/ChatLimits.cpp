/*
 * Flattens a text to one line and cuts it by UTF-16 units.
 */
#include "client/chat/ChatLimits.h"

#include <unicode/unistr.h>

#include <algorithm>

std::string ChatLimits::Line(std::string text, int32_t limit)
{
    // Compared as unsigned: where char is signed, the bytes of multi-byte characters are negative
    // and would become spaces.
    std::ranges::replace_if(
        text, [](char each) { return static_cast<uint8_t>(each) < ' '; }, ' ');
    auto units = icu::UnicodeString::fromUTF8(text);
    if (units.length() <= limit) return text;
    units.truncate(units.getChar32Start(limit)); // never half a character
    std::string cut;
    return units.toUTF8String(cut);
}
