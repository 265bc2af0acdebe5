/*
 * Puts a map packed from the content folder, the main player, the game, the camera and the
 * selector into a scene for tests to build on. The constructor sets the map before it adds the
 * scene's components, runs one frame, stops the game's routines and then turns the camera to
 * Meadow. The destructor takes the map away again.
 */
#pragma once

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/select/Selector.h"
#include "client/core/Archive.h"
#include "client/core/Session.h"
#include "client/session/scenes/Game.h"
#include "config/tables/map.h"
#include "engine/Loop.h"
#include "protocol/messages/ls/view.h"
#include "tests/battle/ObjectsTest.h"
#include "tools/content/Maps.h"
#include "tools/folders/Folders.h"

// The battlefield of content/, seen by the camera.
class MapTest : public ObjectsTest {
protected:
    static constexpr Vector3 Meadow{1100, 0, 1700};

    MapTest()
    {
        // Packed and read once, by the first test, and then shared. A test that wants other map
        // data must change a copy.
        static const auto map = Load();
        TerrainDatabase::ChangeMap(map);
        Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.roleId = Me, .battleId = 1});
        const auto scene = Object::Make("map");
        scene->Add<PlayerManager>();
        PlayerManager::MainPlayer()._id = Me;
        scene->Add<Game>();
        scene->Add<TerrainCamera>();
        scene->Add<Selector>();
        Loop::Frame();
        Game::Instance()->StopRoutines(); // it would look for its servers
        Camera().LookAtLogicPosImmediate(Meadow);
        Settle();
    }
    ~MapTest() override { TerrainDatabase::ChangeMap(nullptr); }

    static TerrainCamera& Camera() { return *TerrainCamera::Instance(); }
    static Vector2 PixelOf(Vector3 place) { return Vector2(Camera().LogicPosToScreen(place)); }

public:
    // As it comes from its server.
    static std::shared_ptr<const MapDataSet> Load()
    {
        auto map = std::make_shared<MapDataSet>();
        // Each unzipped entry is read into the same map, so together they make one data set.
        Utils::Unzip(content::MakeMap(InSource("content"), "river"), [&](const std::string&, std::string bytes) {
            qvio::OctetsStream os({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
            map->Unmarshal(os);
        });
        return map;
    }
};
