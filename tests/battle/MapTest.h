#pragma once

#include "client/battle/map/TerrainDatabase.h"
#include "client/core/ResourceLoader.h"
#include "config/tables/map.h"
#include "client/core/Archive.h"
#include "tests/ui/fixtures/ClientTest.h"
#include "tools/content/Maps.h"
#include "tools/content/Data.h"

// The battlefield of content/, as it comes from its server.
class MapTest : public ClientTest {
protected:
    MapTest()
    {
        static const auto map = Load();
        TerrainDatabase::ChangeMap(map);
    }
    ~MapTest() override { TerrainDatabase::ChangeMap(nullptr); }

public:
    static std::shared_ptr<const MapDataSet> Load()
    {
        content::Bundles bundles;
        content::Faults faults;
        const content::Files maps = content::MakeMaps(TESTS_FOLDER "/../../content", bundles, faults);
        auto map = std::make_shared<MapDataSet>();
        Utils::Unzip(maps.at("river"), [&](const std::string&, std::string bytes) {
            qvio::OctetsStream os({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
            map->Unmarshal(os);
        });
        return map;
    }
};
