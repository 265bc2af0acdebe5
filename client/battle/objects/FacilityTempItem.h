#pragma once

#include "engine/object/Object.h"
#include "protocol/messages/client/objects.h"

#include <string>

// The place of a facility that is planned but not there yet: a pale model that can be selected.
class FacilityTempItem : public engine::Component {
public:
    std::string _name;
    // Of the facility.
    int32_t _weaponType = 0, _armyType = 0;
    int64_t _roleId = 0, _gangId = 0;
    std::string _roleName, _gangName;
    // The engineers who will build it, and its place in their queue.
    qv::MapObjId _armyId;
    int32_t _idx = 0;

    void Init(const qv::FacilityShadowBean& plan, const qv::FacilityShadowItemBean& item);
};
