#pragma once

#include "tools/content/Faults.h"

#include <filesystem>

namespace content {

// Warns of each text that a language lacks: it comes in English there. One that asks for other placeholders than the
// English text is a fault.
void CheckTranslations(const std::filesystem::path& folder, Faults& faults);

}
