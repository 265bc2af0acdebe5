#pragma once

#include "client/names.h"
#include "engine/maths/Vector.h"
#include "protocol/messages/common/map.h"

#include <cstdint>

namespace qv {
struct CombatWeaponInfo;
}
class Actor;

// Where a unit can set its foot, step by step: on ground that it can cross, over bridges, and not through buildings
// that stop it. One that stands in such a building gets out of it.
class Footing {
public:
    explicit Footing(const Actor& unit);

    // The way so far has so many points, the unit's own place included.
    bool CanStep(Vector3 from, Vector3 to, size_t points) const;

private:
    bool CanStandOn(Vector3 place, bool passesBuildings) const;
    // A step from square to square that leads past a corner.
    bool CanPassCorner(Vector3 from, Vector3 to, bool passesBuildings) const;
    bool IsStoppedBy(const Actor& building) const;

    const CombatWeaponInfo& _weapon;
    const int32_t _armyType;
    bool _isFree;
};
