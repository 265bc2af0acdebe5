/*
 * Converts texts between UTF-8 and UTF-16LE, and measures and hashes them in UTF-16 units.
 * ForEachUnit serves measuring, encoding and hashing, so all three replace broken input in the
 * same way. Whoever encodes measures first, makes room for that many units and then passes the
 * same number on.
 */
#include "protocol/codec/Text.h"

namespace qvio {

Localization::DTryParse Localization::hook = nullptr;

namespace {

bool IsAscii(std::string_view text)
{
    size_t at = 0;
    for (uint64_t eight; text.size() - at >= sizeof eight; at += sizeof eight) {
        // Copied out, because the text need not be aligned for a 64-bit read.
        std::memcpy(&eight, text.data() + at, sizeof eight);
        if (eight & 0x8080808080808080u) return false;
    }
    uint8_t rest = 0;
    for (; at < text.size(); ++at)
        rest |= static_cast<uint8_t>(text[at]);
    return rest < 0x80;
}

// The next character of a UTF-8 text. A byte that is no part of one counts as U+FFFD.
uint32_t NextCharacter(std::string_view text, size_t& at)
{
    const uint8_t lead = static_cast<uint8_t>(text[at++]);
    if (lead < 0x80) return lead;
    // The number of bytes that must follow the lead; the last comparison itself yields 1 or 0. C0,
    // C1 and everything from F5 on can't begin a valid character.
    const int more = lead >= 0xF0 && lead < 0xF5 ? 3 : lead >= 0xE0 && lead < 0xF0 ? 2 : lead >= 0xC2 && lead < 0xE0;
    // On any failure only the lead byte has been consumed, so the next call tries again right
    // behind it.
    if (!more || text.size() - at < static_cast<size_t>(more)) return 0xFFFD;
    // Keeps the lead's payload bits. E2 82 AC grows from 2 to 0x82 to 0x20AC.
    uint32_t character = lead & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        const uint8_t byte = static_cast<uint8_t>(text[at + i]);
        if ((byte & 0xC0) != 0x80) return 0xFFFD;
        character = character << 6 | (byte & 0x3F);
    }
    const bool overlong = (more == 2 && character < 0x800) || (more == 3 && character < 0x10000);
    if (overlong || character > 0x10FFFF) return 0xFFFD;
    at += more;
    return character;
}

template <class F>
void ForEachUnit(std::string_view text, F&& unit)
{
    for (size_t at = 0; at < text.size();) {
        const uint32_t character = NextCharacter(text, at);
        if (character < 0x10000) {
            unit(static_cast<uint16_t>(character));
        } else {
            // 0xD7C0 is 0xD800 less 0x10000 >> 10: U+1F600 becomes D83D DE00.
            unit(static_cast<uint16_t>(0xD7C0 + (character >> 10)));
            unit(static_cast<uint16_t>(0xDC00 + (character & 0x3FF)));
        }
    }
}

// Only for characters from 0x80 on; DecodeUtf16 appends ASCII itself.
void AppendUtf8(uint32_t character, std::string& text)
{
    if (character < 0x800) {
        text += static_cast<char>(0xC0 | character >> 6);
    } else {
        if (character < 0x10000) {
            text += static_cast<char>(0xE0 | character >> 12);
        } else {
            text += static_cast<char>(0xF0 | character >> 18);
            text += static_cast<char>(0x80 | (character >> 12 & 0x3F));
        }
        text += static_cast<char>(0x80 | (character >> 6 & 0x3F));
    }
    text += static_cast<char>(0x80 | (character & 0x3F));
}

uint16_t UnitAt(ByteView utf16, size_t index)
{
    return static_cast<uint16_t>(utf16[2 * index] | utf16[2 * index + 1] << 8);
}

}

uint32_t Utf16Length(std::string_view text)
{
    if (IsAscii(text)) return static_cast<uint32_t>(text.size());
    uint32_t units = 0;
    ForEachUnit(text, [&](uint16_t) { ++units; });
    return units;
}

void EncodeUtf16(std::string_view text, uint32_t units, uint8_t* to)
{
    // Equal lengths alone don't prove ASCII: a stray byte FF also counts as one unit, U+FFFD.
    if (units == text.size() && IsAscii(text)) {
        for (const char c : text) {
            *to++ = static_cast<uint8_t>(c);
            *to++ = 0;
        }
        return;
    }
    ForEachUnit(text, [&](uint16_t unit) {
        *to++ = static_cast<uint8_t>(unit);
        *to++ = static_cast<uint8_t>(unit >> 8);
    });
}

void DecodeUtf16(ByteView utf16, std::string& text)
{
    // An odd last byte is ignored.
    const size_t units = utf16.size() / 2;
    // Sized for a text that is all ASCII; at the first other unit it is cut back to what was
    // decoded.
    text.resize(units);
    size_t ascii = 0;
    for (; ascii < units && UnitAt(utf16, ascii) < 0x80; ++ascii)
        text[ascii] = static_cast<char>(utf16[2 * ascii]);
    if (ascii == units) return;

    text.resize(ascii);
    for (size_t i = ascii; i < units; ++i) {
        const uint32_t unit = UnitAt(utf16, i);
        // A high surrogate counts as half of a pair only when a low one follows. D83D DE00 gives
        // 0x10000 + 0xF400 + 0x200, which is U+1F600.
        const bool pair = unit >= 0xD800 && unit < 0xDC00 && i + 1 < units && (UnitAt(utf16, i + 1) & 0xFC00) == 0xDC00;
        if (pair)
            AppendUtf8(0x10000 + ((unit & 0x3FF) << 10) + (UnitAt(utf16, ++i) & 0x3FF), text);
        else if (unit < 0x80)
            text += static_cast<char>(unit);
        else
            AppendUtf8(unit, text);
    }
}

int32_t HashHelper::GetHashCode(std::string_view text)
{
    // "ab" gives 31 * 97 + 98, which is 3105.
    uint32_t hash = 0;
    ForEachUnit(text, [&](uint16_t unit) { hash = 31 * hash + unit; });
    return static_cast<int32_t>(hash);
}

}
