#pragma once

#include "tools/content/Bundles.h"

namespace content {

// What the client brings along for the time before it has loaded anything: the panels of the resident package, its
// own texts in all languages, and builtin/ as it is.
Files MakeBuiltIn(const std::filesystem::path& folder, const Bundles& bundles);

}
