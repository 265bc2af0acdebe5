#pragma once

#include <cstdint>
#include <string_view>

// The names are part of file names and go to the servers; the values are kept on the device.
enum class Language : uint8_t {
    none = 0,
    ar = 1,
    cn = 6,
    en = 10,
    fr = 14,
    ge = 15, // German
    it = 21,
    po = 27,  // Polish
    por = 28, // Portuguese
    ru = 30,
    sp = 34, // Spanish
    tu = 37,
    unkown = 40,
    tc = 41,    // traditional Chinese
    debug = 255 // shows the keys
};

std::string_view NameOf(Language language);
// As the rest of the world calls it: "de" for German.
std::string_view CultureOf(Language language);
// Of a device that is set to this language and country ("zh", "TW"). English for those that have no texts.
Language LanguageOfDevice(std::string_view language, std::string_view country);
