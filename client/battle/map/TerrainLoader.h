#pragma once

#include "client/battle/camera/TerrainCamera.h"
#include "client/session/battlefield/MapSwitch.h"
#include "engine/object/Object.h"

#include <cstdint>
#include <map>
#include <vector>

class Ground;

// Lays the ground and the terrain models around what the camera sees, some of them each frame.
class TerrainLoader : public Component {
public:
    // Everything is there: the player can enter.
    static bool IsIdle() { return _isIdle; }
    // Trees, bushes and rocks.
    static MapSwitch ShowMiscellaneous;

    void Update() override;

protected:
    void OnCreate() override;
    void Start() override;

private:
    // Column and row of the block where a model begins.
    using Place = std::pair<int32_t, int32_t>;
    struct Tile {
        uint8_t model;
        Ref<Object> object;
    };

    void TrimInvisibleTerrains();
    void UpdateTerrainsToLoad();
    void LoadTerrains();
    Ref<Object> TakeTile(uint8_t model, int32_t& made);
    Ref<Object> GetPrefab(uint8_t model);
    bool IsInView(const Place& place) const;
    void OnLayerChange(int32_t from, int32_t to);
    void OnShowMiscellaneous();

    static bool _isIdle;

    TerrainCamera::Blocks _rect{0, -1, 0, -1};
    std::map<Place, Tile> _visibleTerrains;
    std::vector<std::pair<Place, uint8_t>> _terrainsToLoad;
    // Hidden, to be used again.
    std::map<uint8_t, std::vector<Ref<Object>>> _terrainPools;
    std::map<uint8_t, Ref<Object>> _prefabs;
    Ref<Ground> _ground;
    int32_t _smartPerFrame = 100;
    int32_t _lodIndex = 0;
};
