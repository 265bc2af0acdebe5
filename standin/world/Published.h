#pragma once

#include "client/core/CommonConfig.h"
#include "protocol/codec/Octets.h"

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace standin {

// What the content compiler has made: the servers hand it out, and read the same tables and maps as the client.
class Published {
public:
    // Throws when something that the client can't start without is missing.
    explicit Published(std::filesystem::path folder);

    // By its path on the file server.
    std::optional<std::string> File(const std::string& path) const;

    // The names of the archives with the tables and with the texts.
    const std::string& Config() const { return config; }
    const std::string& Texts() const { return texts; }
    const std::string& MapVersion() const { return mapVersion; }
    const CommonConfig& Client() const { return client; }

    template <class Table>
    Table ReadTable(std::string_view name) const
    {
        return Read<Table>(tables.at(std::string(name)));
    }
    template <class MapData>
    MapData ReadMap(const std::string& name) const
    {
        return Read<MapData>(FromArchive("maps/" + mapVersion + "/" + name + ".zip", name + ".bytes"));
    }

private:
    std::string FromArchive(const std::filesystem::path& archive, std::string_view name) const;
    template <class T>
    static T Read(const std::string& bytes)
    {
        T object;
        qvio::OctetsStream os({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
        object.Unmarshal(os);
        return object;
    }

    std::filesystem::path folder;
    std::map<std::string, std::string> tables; // their bytes, with the dates of today
    std::string config, configArchive, texts, mapVersion;
    CommonConfig client;
};

}
