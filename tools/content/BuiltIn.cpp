/*
 * Picks from finished bundles and the content folder the files that the client carries itself. The
 * bundles must already hold "data" and the resident package, or the lookups throw.
 */
#include "tools/content/BuiltIn.h"

#include "engine/files/Files.h"
#include "tools/content/Data.h"
#include "tools/folders/Folders.h"

#include <nlohmann/json.hpp>

namespace content {

static const std::string Resident = "常驻包";

Files MakeBuiltIn(const std::filesystem::path& folder, const Bundles& bundles)
{
    Files files;
    for (const auto& [name, bytes] : bundles.at("data"))
        if (name.starts_with("language_") ||
            (name.ends_with(".json") && nlohmann::json::parse(bytes)["packageName"] == Resident))
            files[name] = bytes;
    files[Resident + ".txt"] = bundles.at("Skein/" + Resident).at("package.txt");
    // Core texts don't replace names taken above, whereas files of builtin/ below replace whatever
    // has theirs.
    files.merge(MakeCoreTexts(folder, InSource("client")));
    if (std::filesystem::exists(folder / "builtin"))
        for (const auto& entry : std::filesystem::directory_iterator(folder / "builtin"))
            files[entry.path().filename().string()] = engine::Files::Read(entry.path()).value_or("");
    return files;
}

}
