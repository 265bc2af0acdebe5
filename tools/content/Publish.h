#pragma once

#include "tools/content/Faults.h"

#include <filesystem>

namespace content {

// Turns a content folder into what a file server hands out, and writes only what has changed. `out` is the folder of
// the bundles; in it stand archives/ with the tables and texts, maps/VERSION/ with the battlefields' maps, and
// builtin.zip, which comes with the client. What has a fault is left out. Trying out all designs takes a while.
void Publish(const std::filesystem::path& folder, const std::filesystem::path& out, Faults& faults,
             bool triesDesigns = false);

}
