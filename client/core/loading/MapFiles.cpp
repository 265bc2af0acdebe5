#include "client/core/loading/MapFiles.h"

#include "client/core/Archive.h"
#include "config/tables/map.h"
#include "engine/Log.h"
#include "engine/files/Files.h"

#include <algorithm>
#include <charconv>

using engine::Files;
using engine::Log;
using qv::MapDataSet;

static std::filesystem::path GetCacheMapPath(std::string_view urlPrefix, const std::string& mapFile)
{
    std::string name(urlPrefix.substr(std::min(urlPrefix.size(), std::string_view("http://").size())));
    name += mapFile;
    std::ranges::replace(name, '/', '_');
    return Files::DataFolder() / name;
}

static std::shared_ptr<MapDataSet> ReadMap(std::string_view bytes)
{
    auto map = std::make_shared<MapDataSet>();
    qvio::OctetsStream os({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    map->Unmarshal(os);
    return map;
}

std::string MapFiles::GetMapVersion(std::string_view urlPrefix)
{
    std::string last;
    int parts = 0;
    while (!urlPrefix.empty()) {
        const std::string_view part = urlPrefix.substr(0, urlPrefix.find('/'));
        urlPrefix.remove_prefix(std::min(urlPrefix.size(), part.size() + 1));
        if (part.empty()) continue;
        last = part;
        ++parts;
    }
    return parts < 2 ? "" : last;
}

std::shared_ptr<MapDataSet> MapFiles::LoadCachedMap(const std::string& urlPrefix, const std::string& mapFile)
{
    return LoadStreamAssetMap(GetCacheMapPath(urlPrefix, mapFile));
}

std::shared_ptr<MapDataSet> MapFiles::LoadStreamAssetMap(const std::filesystem::path& file)
{
    const auto bytes = Files::Read(file);
    if (!bytes) return nullptr;
    try {
        return ReadMap(*bytes);
    } catch (const std::exception& failure) {
        Log::Error("{}: {}", file.filename().string(), failure.what());
        return nullptr;
    }
}

bool MapFiles::SaveCachedMap(std::string_view archive, const std::string& urlPrefix, const std::string& mapFile,
                             std::shared_ptr<MapDataSet>& map)
{
    map = nullptr;
    const bool read = Utils::Unzip(archive, [&](const std::string& name, std::string bytes) {
        if (!map && name.find(".bytes") != name.npos) map = ReadMap(bytes);
    });
    if (!read || !map) return read;

    const std::string version = GetMapVersion(urlPrefix);
    map->_version = 0;
    std::from_chars(version.data(), version.data() + version.size(), map->_version);
    qvio::OctetsStream os;
    map->Marshal(os);
    const auto kept = os.Written();
    return Files::Write(GetCacheMapPath(urlPrefix, mapFile), {reinterpret_cast<const char*>(kept.data()), kept.size()});
}
