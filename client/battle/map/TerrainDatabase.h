#pragma once

#include "client/battle/map/Common.h"
#include "client/names.h"
#include "engine/maths/Vector.h"
#include "protocol/messages/common/map.h"

#include <cstdint>
#include <memory>
#include <string>

namespace qv {
struct MapCell;
struct MapDataEditor;
struct MapDataSet;
struct TerrainCell;
struct TerrainModel;
struct Vec2;
struct Vec2Int;
}

// The map of the battlefield: what covers each place, and who can cross it.
//
// A map is a square of blocks of 64 units. A terrain model covers one or more of them; each block has 8 x 8 squares
// that differ in who can pass.
class TerrainDatabase {
public:
    static constexpr float BlockSide = Common::BASICBLOCK_SIDELEN;
    static constexpr float SquareSide = Common::PASS_GRID_SIZE;
    // A territory's id says in which block its middle lies.
    static Vector2 PlaceOf(int32_t territory) { return Vector2(territory & 0x3FFF, territory >> 14 & 0x3FFF); }
    // Of that block, where its city stands. A logic position.
    static Vector2 MiddleOf(int32_t territory) { return (PlaceOf(territory) + 0.5f) * BlockSide; }

    // Later maps take the place of the first: a window may show another one.
    static void ChangeMap(std::shared_ptr<const MapDataSet> data);
    // None before the first map.
    static const MapDataSet* MapSet();
    // Blocks on a side; 0 without a map.
    static int32_t Side();
    static bool IsInside(const Vector2D& point);

    // All terrain models by id. They depend on the battlefield that the player is in.
    static const Map<uint8_t, TerrainModel>& TerrainModels();
    static uint8_t SeaId();
    // None outside the map.
    static const MapCell* FindBlock(int32_t column, int32_t row);
    // Of a model, that which lies on the block. None outside the map, and where the tile set doesn't know it.
    static const TerrainCell* FindCell(int32_t column, int32_t row);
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
    static const Map<Vec2Int, Vec2>* TryGetBuildingSlot(const Vector2D& centre);

    // What a square is made of. Maps may have more kinds.
    enum GroundKind : int32_t {
        Plain = 1,
        Forest = 2,
        Mountain = 3,
        Settlement = 8,
        Lake = 10,
        Ocean = 11,
        Shoal = 12,
        CliffCoast = 13
    };
    // Troops can gather and land there.
    static constexpr bool IsFirm(int32_t ground) { return ground == Plain || ground == Forest || ground == Settlement; }
    // The ocean lies around the map.
    static int32_t getPassabilityType(Vector3 logicPos);
    static bool CanPass(int32_t armyType, int32_t passabilityType);
};

namespace GameUtils {

// A random place so near to the point.
Vector2D RandomPlace(const Vector2D& point, float radius);
// Whether a unit of that army type can stand there.
bool CanPass(const Vector2D& point, int32_t armyType);
// Finds a place within the tolerance around which there is as much room. False when a random one has none; without a
// tolerance the player is told, too.
bool CheckCanPass(const Vector2D& point, int32_t armyType, float tolerance, Vector2D& place);

// The territory at a place, known by its key point; 0 on a map without any.
int32_t GetTerrainId(const Vector2D& point);
// The special rules of that territory, on battlefields that have some.
const MapDataEditor* GetMapData(const Vector2D& point);

}
