/*
 * Maps each language to its own short name and to the name that devices use, and back from a
 * device's setting. Devices is read in both directions, by CultureOf and LanguageOfDevice.
 */
#include "client/core/texts/Language.h"

#include <utility>

static constexpr std::pair<Language, std::string_view> Names[] = {
    {Language::none, "none"}, {Language::ar, "ar"},         {Language::cn, "cn"},       {Language::en, "en"},
    {Language::fr, "fr"},     {Language::ge, "ge"},         {Language::it, "it"},       {Language::po, "po"},
    {Language::por, "por"},   {Language::ru, "ru"},         {Language::sp, "sp"},       {Language::tu, "tu"},
    {Language::tc, "tc"},     {Language::unkown, "unkown"}, {Language::debug, "debug"},
};

// As devices call them.
static constexpr std::pair<std::string_view, Language> Devices[] = {
    {"ar", Language::ar}, {"zh", Language::cn},  {"fr", Language::fr}, {"de", Language::ge}, {"it", Language::it},
    {"pl", Language::po}, {"pt", Language::por}, {"ru", Language::ru}, {"es", Language::sp}, {"tr", Language::tu},
};

std::string_view NameOf(Language language)
{
    for (const auto& [value, name] : Names)
        if (value == language) return name;
    // Ends because Names has an entry for unkown; without it this call would repeat forever.
    return NameOf(Language::unkown);
}

std::string_view CultureOf(Language language)
{
    if (language == Language::tc) return "zh-Hant";
    for (const auto& [name, value] : Devices)
        if (value == language) return name;
    // English has no entry in Devices and is answered here, together with none, debug and unkown.
    return "en";
}

Language LanguageOfDevice(std::string_view language, std::string_view country)
{
    // Must come before the loop, where "zh" gives cn for whatever country: "zh" with "HK" is tc,
    // "zh" with "CN" is cn.
    if (language == "zh" && (country == "TW" || country == "HK" || country == "MO")) return Language::tc;
    for (const auto& [name, value] : Devices)
        if (name == language) return value;
    return Language::en;
}
