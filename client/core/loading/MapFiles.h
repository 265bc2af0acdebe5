#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

namespace qv {
struct MapDataSet;
}

// Battlefields' maps on the device. A server's folder of maps ends in their version: "http://host/maps/123/".
namespace MapFiles {

// The last part of the address; empty when there is none.
std::string GetMapVersion(std::string_view urlPrefix);

// None when it is missing or broken.
std::shared_ptr<qv::MapDataSet> LoadCachedMap(const std::string& urlPrefix, const std::string& mapFile);
std::shared_ptr<qv::MapDataSet> LoadStreamAssetMap(const std::filesystem::path& file);

// Takes a map out of its archive and keeps it under the version of the address. False when the archive is broken or the
// device is full; none when the archive holds no map.
bool SaveCachedMap(std::string_view archive, const std::string& urlPrefix, const std::string& mapFile,
                   std::shared_ptr<qv::MapDataSet>& map);

}
