/*
 * Small helpers for texts that work on plain strings and keep no state. Prices and sizes are
 * handled byte by byte or by arithmetic, while the other two decode UTF-8 with ICU's macros.
 */
#include "client/core/texts/TextOperations.h"

#include <fmt/format.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>

static constexpr bool IsDigit(char each)
{
    return each >= '0' && each <= '9';
}

std::string GameUtils::ExtractPriceFromLocalPrice(const std::string& price)
{
    const auto begin = std::ranges::find_if(price, IsDigit);
    // The first character here is a digit, so end[-1] is not read before the text's begin.
    // "US$1,299.00" gives "1,299.00".
    auto end = begin;
    // A point or a comma belongs to the digits before it.
    while (end != price.end() && (IsDigit(*end) || ((*end == '.' || *end == ',') && IsDigit(end[-1]))))
        ++end;
    return begin == end ? price : std::string(begin, end);
}

std::string GameUtils::GetComputeSize(uint64_t size)
{
    constexpr uint64_t Kilo = 1024, Mega = Kilo * 1024, Giga = Mega * 1024;
    if (size < Kilo) return fmt::format("{}B", size);
    if (size < Mega) return fmt::format("{}KB", size / Kilo);
    const uint64_t unit = size < Giga ? Mega : Giga;
    // Dividing before multiplying by 100 keeps huge sizes from overflowing. For 1100000 bytes:
    // 1074 KB, times 100 / 1024 is 104, so the hundredths are 04 and the text is 1.04MB.
    const uint64_t hundredths = size / (unit / Kilo) * 100 / Kilo % 100;
    return fmt::format("{}.{:02}{}", size / unit, hundredths, unit == Mega ? "MB" : "GB");
}

std::string GameUtils::ToFirstUpperStr(const std::string& text)
{
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    const auto length = static_cast<int32_t>(text.size());
    int32_t rest = 0;
    UChar32 first = 0;
    U8_NEXT(bytes, rest, length, first);
    // Malformed UTF-8 gives a negative value and an empty text gives zero from the string's
    // terminator; both go back unchanged.
    if (first <= 0) return text;
    char upper[U8_MAX_LENGTH];
    int32_t end = 0;
    U8_APPEND_UNSAFE(upper, end, u_toupper(first));
    return std::string(upper, end) + text.substr(rest);
}

bool GameUtils::ContainsChinese(std::string_view text)
{
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    const auto length = static_cast<int32_t>(text.size());
    for (int32_t at = 0; at < length;) {
        UChar32 each = 0;
        U8_NEXT(bytes, at, length, each);
        // Japanese kanji lie in this range too, kana do not.
        if (each >= 0x4E00 && each <= 0x9FFF) return true;
    }
    return false;
}
