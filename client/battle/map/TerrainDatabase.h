#pragma once

#include "client/names.h"
#include "engine/maths/Vector.h"
#include "protocol/messages/common/map.h"

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

namespace qv {
struct MapDataSet;
struct MapDefine;
struct TerrainModel;
struct Vec2;
struct Vec2Int;
}

// The map of the battlefield: what covers each place, and who can cross it.
//
// A map is a square of blocks of 64 units. A terrain model covers one or more of them; each block has 8 x 8 squares that
// differ in who can pass.
class TerrainDatabase {
public:
    static constexpr float BlockSide = 64;

    static void ChangeMap(std::shared_ptr<const MapDataSet> data);
    // None before the first map.
    static const MapDataSet* MapSet() { return _mapDataSet.get(); }
    // Blocks on a side; 0 without a map.
    static int32_t Side();
    static bool IsInside(const Vector2D& point);

    // All terrain models by id. They depend on the battlefield that the player is in.
    static const Map<uint8_t, TerrainModel>& TerrainModels();
    static uint8_t SeaId();
    static const TerrainModel* GetModelByName(const std::string& name);
    // Forgets the models when the player leaves the battlefield.
    static void LevelBattle();

    // The terrain model at a place; 11 outside the map.
    static int32_t getTerrainId(Vector3 logicPos);
    static bool IsSea(Vector3 logicPos);
    // A bridge stands there; a building that changes or blocks the ground does.
    static bool IsBridge(Vector3 logicPos);
    static bool IsTerrainChanged(const Vector2D& point);
    // The places around a centre building that stands there, each with the direction in which its building faces. None
    // when it has none.
    static const Map<Vec2Int, Vec2>* TryGetBuildingSlot(const MapObjId& centre, const Vector2D& point);

    // The kind of ground of the square at a place, as the army types' path tables count it; 0 outside the map.
    static int32_t getPassabilityType(Vector3 logicPos);
    static bool CanPass(int32_t armyType, Vector3 logicPos);

private:
    static std::shared_ptr<const MapDataSet> _mapDataSet;
};

namespace GameUtils {

// Whether a unit of that army type can stand there.
bool CanPass(const Vector2D& point, int32_t armyType);
// The same near a point: gives a place within the radius where it can. False when there is none.
bool CheckCanPass(const Vector2D& point, int32_t armyType, float radius, Vector2D& place);

}
