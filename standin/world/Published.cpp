/*
 * Loads the compiled content and answers requests for its files. The constructor unpacks the
 * tables, writes dates into them and packs them again, so File serves that archive from memory and
 * other files from the folder.
 */
#include "standin/world/Published.h"

#include "client/core/Archive.h"
#include "engine/files/Files.h"
#include "standin/world/Dates.h"
#include "standin/world/Now.h"
#include "tools/content/Bundles.h"

#include <stdexcept>

namespace standin {

namespace fs = std::filesystem;

// The compiler removes what it made earlier, so there is one.
static std::string NameIn(const fs::path& folder, std::string_view ending)
{
    for (const auto& entry : fs::directory_iterator(folder))
        if (const std::string name = entry.path().filename(); name.ends_with(ending)) return name;
    throw std::runtime_error(folder.string() + " has no file " + std::string(ending));
}

// The folder is declared first in the class and thus ready when the other members look for their
// names in it.
Published::Published(fs::path from)
    : folder(std::move(from)), texts(NameIn(folder / "archives", "_texts")), mapVersion(NameIn(folder / "maps", "")),
      client(FromArchive("builtin.zip", "config.txt"))
{
    const fs::path archive = folder / "archives" / NameIn(folder / "archives", "_config");
    Utils::Unzip(engine::Files::Read(archive).value_or(""),
                 [this](const std::string& name, std::string bytes) { tables[name] = std::move(bytes); });
    // The dates must be written before zipping, so that clients download the same tables that
    // ReadTable reads. The name follows from the new bytes and therefore comes last.
    WriteDates(tables, Now());
    configArchive = content::Zip(tables);
    config = content::VersionOf(configArchive) + "_config";
}

std::optional<std::string> Published::File(const std::string& path) const
{
    constexpr std::string_view bundles = "/Android/";
    // "/Android/maps/a.zip" becomes "maps/a.zip"; other paths lose only their leading slash.
    const std::string_view name = std::string_view(path).substr(path.starts_with(bundles) ? bundles.size() : 1);
    if (name == "archives/" + config) return configArchive;
    const auto file = engine::Files::Inside(folder, name);
    return file ? engine::Files::Read(*file) : std::nullopt;
}

std::string Published::FromArchive(const fs::path& archive, std::string_view name) const
{
    std::optional<std::string> found;
    Utils::Unzip(engine::Files::Read(folder / archive).value_or(""), [&](const std::string& file, std::string bytes) {
        if (file == name) found = std::move(bytes);
    });
    if (!found) throw std::runtime_error((folder / archive).string() + " has no " + std::string(name));
    return std::move(*found);
}

}
