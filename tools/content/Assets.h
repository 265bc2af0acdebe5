#pragma once

#include "tools/content/Bundles.h"

namespace content {

// Each folder in bundles/ is a bundle of that name, with its files as they are. The models of models/ are one too.
void AddAssets(const std::filesystem::path& folder, Bundles& bundles);

}
