#pragma once

#include "tools/content/Bundles.h"
#include "tools/content/Faults.h"

namespace content {

// The battlefields' maps, maps/NAME.txt, each as the file that a battle's server names. What their letters stand for,
// maps/ground.csv, becomes the tile set in the bundle "map".
Files MakeMaps(const std::filesystem::path& folder, Bundles& bundles, Faults& faults);
// The tile set alone, and one map alone. Throws when the map has a fault.
void AddTiles(const std::filesystem::path& folder, Bundles& bundles);
std::string MakeMap(const std::filesystem::path& folder, const std::string& name);

// Writes maps/VERSION/NAME.zip. Earlier versions go.
void WriteMaps(const Files& maps, const std::filesystem::path& out);

}
