#pragma once

#include "tools/content/Bundles.h"

namespace content {

// Sounds, models, maps: each folder in bundles/ is a bundle of that name, with its files as they are.
void AddAssets(const std::filesystem::path& folder, Bundles& bundles);

}
