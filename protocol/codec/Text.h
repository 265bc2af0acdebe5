#pragma once

#include "protocol/codec/Octets.h"

// Texts are UTF-8 in memory and UTF-16LE on the wire. An unpaired surrogate keeps its three bytes in UTF-8, so that
// every received text goes back as it came.
namespace qvio {

// In UTF-16 units, as the limits that players see count them.
uint32_t Utf16Length(std::string_view text);

// `units` is Utf16Length(text), for which `to` has room.
void EncodeUtf16(std::string_view text, uint32_t units, uint8_t* to);
void DecodeUtf16(ByteView utf16, std::string& text);

struct HashHelper {
    // h = 31 h + unit, over the UTF-16 units.
    static int32_t GetHashCode(std::string_view text);
};

// The hook through which every text of a message or a config row passes before a player sees it. The client installs
// its language tables here.
class Localization {
public:
    using DTryParse = std::string (*)(const std::string& received);

    static void Init(DTryParse OnTryparse) { hook = OnTryparse; }
    static std::string TryParse(const std::string& received) { return hook ? hook(received) : received; }

private:
    static DTryParse hook;
};

}
