/*
 * Feeds the same bytes to the readers of downloaded content in turn: archive, packed text, texts
 * with parameters, tables and map. The seeds are small samples of such forms, and each reader gets
 * them all, whichever form they began as. No result is looked at; a reader just has to get through
 * whatever it is given.
 */
#include "client/core/Archive.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/MapFiles.h"
#include "client/core/network/Inflate.h"
#include "client/core/texts/Localization.h"
#include "client/core/texts/TextFile.h"
#include "engine/Clock.h"
#include "engine/files/Files.h"
#include "tests/fuzz/Fuzz.h"
#include "tools/content/Bundles.h"

#include <exception>
#include <filesystem>

#include <unistd.h>

// What the client downloads beside its bundles: archives of texts, tables and maps; and texts with parameters.

std::vector<FuzzInput> Seeds()
{
    const std::string texts = "KEY,a text\\nwith two lines\r\n##PLACE,here\n";
    // The last seed is built with its length, since it holds zeros and would otherwise end at the
    // first.
    const std::string seeds[] = {
        content::Zip({{"txt_client_en.csv", texts}, {"river.bytes", std::string(60, '\1')}, {"../up", "x"}}),
        texts,
        R"(@@{"mainKey":"##KEY","parameters":["##KEY",1.5,"@@{\"mainKey\":\"##KEY\",\"parameters\":[]}"]})",
        "\x78\x9c\x4b\x4c\x4a\x06",
        std::string("\0\0\0\1\x08\0\0\0\1\0\0\0\0", 13),
    };
    std::vector<FuzzInput> inputs;
    for (const std::string& each : seeds)
        inputs.emplace_back(each.begin(), each.end());
    return inputs;
}

void TryInput(std::span<const uint8_t> input)
{
    // Static, so it is done once per process; the process id keeps runs side by side out of each
    // other's folder.
    [[maybe_unused]] static const bool prepared = [] {
        engine::Clock::Take(0);
        engine::Files::SetDataFolder(std::filesystem::temp_directory_path() / ("fuzz-" + std::to_string(getpid())));
        return true;
    }();
    const std::string bytes(input.begin(), input.end());
    Utils::Unzip(bytes, [](const std::string& name, const std::string&) {
        engine::Files::Inside(engine::Files::DataFolder(), name);
    });
    // An exception is a fair answer from this reader. One from the readers outside the try would
    // end the run.
    try {
        Utils::BrindleDecompressWithCache(input);
    } catch (const std::exception&) {
        // It is no packed text.
    }
    ReadTexts(bytes, true, [](const std::string&, const std::string&) {});
    Localization::TryParse(bytes);
    ConfigSets set;
    for (const char* table : {"tbattlefield", "tech", "tbuff", "tgangprivilege"})
        set.ParseConfig(table, input);
    std::shared_ptr<MapDataSet> map;
    MapFiles::SaveCachedMap(bytes, "http://host/1/", "map", map);
}
