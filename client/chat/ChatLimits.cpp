#include "client/chat/ChatLimits.h"

#include <unicode/unistr.h>

std::string ChatLimits::Cut(const std::string& text, int32_t limit)
{
    auto units = icu::UnicodeString::fromUTF8(text);
    if (units.length() <= limit) return text;
    units.truncate(units.getChar32Start(limit)); // never half a character
    std::string cut;
    return units.toUTF8String(cut);
}
