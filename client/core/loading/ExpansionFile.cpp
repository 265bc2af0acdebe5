/*
 * Finds the newest expansion file in a folder and swaps it for the bundles it holds. UnZipObb asks
 * GetMainExpansionFile for the file, unpacks it beside itself and then removes it, whether or not
 * the unpacking worked. A missing folder counts as having no file, since its error goes into a
 * code instead of an exception.
 */
#include "client/core/loading/ExpansionFile.h"

#include "client/core/Archive.h"
#include "client/names.h"
#include "config/tables/Lists.h"
#include "engine/Log.h"

namespace fs = std::filesystem;

namespace {

struct BundleFiles : Utils::UnzipCallback {
    bool OnPreUnzip(const std::string& name) override { return !name.starts_with("__") && !name.starts_with('.'); }
    void OnPostUnzip(const std::string& name) override { Log::Info("unzip {} ok! saving it ...", name); }
};

}

std::string ExpansionFile::Folder;

std::optional<fs::path> ExpansionFile::GetMainExpansionFile(const fs::path& folder)
{
    const std::string begin = "main.", end = "." + folder.filename().string() + ".obb";
    std::optional<fs::path> newest;
    int32_t highest = -1;
    std::error_code missing;
    for (const fs::directory_entry& file : fs::directory_iterator(folder, missing)) {
        const std::string name = file.path().filename().string();
        // The length matters too: in folder a.b, main.a.b.obb passes both tests because they share
        // a dot, but its 12 characters are fewer than 5 + 8 and leave no version.
        if (!name.starts_with(begin) || !name.ends_with(end) || name.size() <= begin.size() + end.size()) continue;
        const auto version = config::ReadInt(name.substr(begin.size(), name.size() - begin.size() - end.size()));
        if (!version || *version <= highest) continue;
        highest = *version;
        newest = file.path();
    }
    return newest;
}

std::optional<fs::path> ExpansionFile::UnZipObb(const fs::path& folder)
{
    const auto file = GetMainExpansionFile(folder);
    if (!file) return {};
    BundleFiles wanted;
    const bool whole = Utils::UnzipFile(*file, folder, &wanted);
    std::error_code missing;
    fs::remove(*file, missing);
    return whole ? std::optional(folder / "Android") : std::nullopt;
}
