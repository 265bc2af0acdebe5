#pragma once

#include "client/battle/objects/ArmyType.h"
#include "client/battle/select/PickInfo.h"
#include "engine/object/Object.h"

// Shows where the new units of a base gather, and the way there.
class RallyPoint {
public:
    // Army types of the bases that have one.
    static bool HasOne(const PickInfo* building)
    {
        return building && building->_armyType >= ArmyType::LandBase && building->_armyType <= ArmyType::AirBase;
    }

    // In another colour when the units can't gather there.
    void Show(const PickInfo& building, const Vector2D& place, bool valid);
    void Hide();
    // From near alone.
    void SetLayer(int32_t layer);

private:
    Ref<Object> _flag, _way;
    bool _isShown = false;
};
