#include "tools/content/Assets.h"

#include "engine/files/Files.h"

namespace content {

namespace fs = std::filesystem;

void AddAssets(const fs::path& folder, Bundles& bundles)
{
    const fs::path all = folder / "bundles";
    if (!fs::exists(all)) return;
    for (const auto& entry : fs::recursive_directory_iterator(all)) {
        if (!entry.is_regular_file()) continue;
        const fs::path inside = fs::relative(entry.path(), all);
        const std::string bundle = inside.begin()->string();
        bundles[bundle][fs::relative(entry.path(), all / bundle).string()] =
            engine::Files::Read(entry.path()).value_or("");
    }
}

}
