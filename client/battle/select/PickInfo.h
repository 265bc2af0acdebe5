#pragma once

#include "client/names.h"
#include "engine/maths/Vector.h"
#include "engine/object/Ref.h"
#include "protocol/messages/common/map.h"

#include <cstdint>
#include <string>

class Actor;
class FacilityTempItem;
enum class DiplomacyType;

// What the player has picked: a map object or a point on the ground.
struct PickInfo {
    // As the map object is now.
    static PickInfo Of(const Actor& actor);
    static PickInfo Ground(Vector3 logicPos);
    // One of the player's side, as a server's list tells of it. In view, it is as the map tells.
    static PickInfo OfRecord(const MapObjId& id, const std::string& name, int32_t weaponType, int32_t state,
                             const Vector2D& place);

    // MapObjId() for the ground, and for the place of a facility that is not built.
    MapObjId _id;
    std::string _name;
    // The player to whom it belongs, and his alliance. None of what has never been in view.
    std::string _ownerName, _gangName;
    // Where the player has seen it last.
    Vector3 _logicPos{0};
    // How near a tap must come.
    float _pickRange = 0;
    int32_t _weaponType = -1;
    int32_t _armyType = -1;
    int64_t _gangId = -1;
    int32_t _campId = 0;
    // Bits by the constants of MapObjState. Kept up to date while it is selected.
    int32_t _state = 0;
    // How far it shoots.
    float _range = 0;
    // 0 of what has never been in view.
    int32_t _level = 0;
    // Where its new units gather; (0, 0) when that is nowhere.
    Vector2D RallyPoint;
    // The planned facility whose place it is. None when it is something else, or has gone.
    Ref<FacilityTempItem> _plan;

    bool IsObject() const { return _id != MapObjId(); }
    bool IsPlan() const;
    // Where it is by now, as far as the player sees it.
    Vector3 LogicPos() const;
    Vector2D LogicPos2D() const;
    DiplomacyType GetDiplomacy() const;
};
