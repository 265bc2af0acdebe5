#pragma once

#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/select/PickInfo.h"
#include "engine/maths/Vector.h"

#include <vector>

// A tap on the map that completes an order.
class MapTap {
public:
    explicit MapTap(const std::vector<PickInfo>& picks);

    // What stands there. Its own place is not the tap's.
    const std::vector<PickInfo>& picks;
    const Vector3& Point() const { return _point; }
    Vector2D Point2D() const { return {_point.x, _point.z}; }

    // A place near the tap, another one each time: the more units are selected, the wider they spread.
    Vector2D Spread() const { return GameUtils::RandomPlace(Point2D(), _radius); }
    // The same on ground that the unit can cross. False when the tap itself is none: the player is told.
    bool FindPlace(const PickInfo& unit, Vector2D& place);
    // Whether such units can go where the player has tapped.
    bool CanPass(int32_t armyType) const { return IsOpen(armyType) || GameUtils::CanPass(Point2D(), armyType); }

private:
    // The map's ground does not decide: for ships, on the sea and near buildings that change it.
    bool IsOpen(int32_t armyType) const;

    Vector3 _point;
    float _radius;
};
