#pragma once

#include "tools/content/Bundles.h"
#include "tools/content/Faults.h"

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace content {

// As the client names them; each has a folder in texts/, but for English.
constexpr std::string_view Languages[] = {"ar", "cn", "en", "fr", "ge", "it", "po", "por", "ru", "sp", "tu", "tc"};

// The files of the config archive, from tables/FILE.csv. The first line of a table names fields; those without a column
// keep their defaults. A table of the kind "map" has its keys in the column "key". Cells follow the usual rules of CSV,
// with lists as "1;2;3" and maps as "1=5;2=7". One with nothing in it keeps its default, and "" is an empty text.
Files MakeConfig(const std::filesystem::path& folder, Faults& faults);
// What a column of such a table says, row by row.
std::vector<std::string> CellsOf(const std::filesystem::path& table, std::string_view column);

// The files of the language archive, from the lines "KEY,text" in texts/: data.csv has the texts that servers and
// tables name, all others are the client's own. texts/ge/ takes the place of single texts in that language.
Files MakeTexts(const std::filesystem::path& folder);

// What comes with the client, in all languages: the texts of core.csv, which it shows before its first download, and all
// that its code names. The texts of its servers needn't have these; those that they have take their place.
Files MakeCoreTexts(const std::filesystem::path& folder, const std::filesystem::path& code);

// The texts that belong to one battlefield's map, from maps/texts/MAP.csv and, instead of some, maps/texts/ge/MAP.csv.
Files MakeMapTexts(const std::filesystem::path& folder);

// Writes both as a lobby names them: archives/DIGEST_config and archives/DIGEST_texts. Earlier ones go.
void WriteData(const Files& config, const Files& texts, const std::filesystem::path& out);

}
