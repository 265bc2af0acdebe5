#pragma once

#include "tools/content/Faults.h"

#include <filesystem>

namespace content {

// Names each text that the code below a folder asks for by its whole key, and that texts/ doesn't have:
// Localization::Get("FRIEND_ADD"). Keys that code puts together can't be known here.
void CheckTextsOfCode(const std::filesystem::path& code, const std::filesystem::path& folder, Faults& faults);

}
