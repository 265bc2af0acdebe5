#pragma once

#include <filesystem>
#include <optional>
#include <string>

// A store can deliver the bundles of a version in one large file beside the client: main.VERSION.PACKAGE.obb, in a
// folder named after the package.
class ExpansionFile {
public:
    // Where the store puts it. Empty for builds of other stores.
    static std::string Folder;

    // The newest in the folder.
    static std::optional<std::filesystem::path> GetMainExpansionFile(const std::filesystem::path& folder);
    // Puts its bundles beside it, in place of the file, and gives their folder. None when there is no such file or it
    // is damaged: it is gone then too.
    static std::optional<std::filesystem::path> UnZipObb(const std::filesystem::path& folder);
};
