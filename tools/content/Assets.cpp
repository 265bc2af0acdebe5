/*
 * Reads asset folders from disk into the bundles, each file under its path relative to its
 * bundle's folder.
 */
#include "tools/content/Assets.h"

#include "engine/files/Files.h"

namespace content {

namespace fs = std::filesystem;

static Files FilesBelow(const fs::path& folder)
{
    Files files;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file())
            files[fs::relative(entry.path(), folder).string()] = engine::Files::Read(entry.path()).value_or("");
    return files;
}

void AddAssets(const fs::path& folder, Bundles& bundles)
{
    // Merging keeps what is there already: of two files with the same name in one bundle, the one
    // added first stays.
    if (fs::exists(folder / "models")) bundles["models"].merge(FilesBelow(folder / "models"));
    if (!fs::exists(folder / "bundles")) return;
    for (const auto& entry : fs::directory_iterator(folder / "bundles"))
        bundles[entry.path().filename().string()].merge(FilesBelow(entry.path()));
}

}
