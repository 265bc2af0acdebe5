#pragma once

#include "tools/content/Bundles.h"
#include "tools/content/Faults.h"

#include <filesystem>

namespace content {

// Turns the designs in panels/, the pictures in pictures/PACKAGE/ and the texts in texts/ into a bundle for each
// package, and into the bind data and the languages' texts in the bundle "data". Designs are tried out, and compared
// with the panel classes that this program knows.
void MakePanels(const std::filesystem::path& folder, Bundles& bundles, Faults& faults);
// The same without trying anything out: for whoever opens only a few of them.
void PackPanels(const std::filesystem::path& folder, Bundles& bundles, Faults& faults);

}
