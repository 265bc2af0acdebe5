#pragma once

#include "tools/content/Faults.h"

#include <filesystem>
#include <functional>
#include <string_view>

namespace content {

// Names each text that the code below a folder asks for by its whole key, and that texts/ doesn't have:
// Localization::Get("FRIEND_ADD"). Keys that code puts together can't be known here.
void CheckTextsOfCode(const std::filesystem::path& code, const std::filesystem::path& folder, Faults& faults);

// Tells of a text's key whether the code below a folder names it, whole, without its number, or as a pattern:
// "DEFENCE_TYPE_{}".
std::function<bool(std::string_view key)> NamedIn(const std::filesystem::path& code);

}
