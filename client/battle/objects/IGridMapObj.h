#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>

// What the sight grid asks of an object that is filed in it.
class IGridMapObj {
public:
    virtual ~IGridMapObj() = default;
    virtual engine::Vector3 getPosition() const = 0;
    virtual void OnEnterSight() = 0;
    virtual void OnLeaveSight() = 0;
    // In logic units. From 5 on an object is filed by itself.
    virtual int32_t map_obj_body_size() const = 0;
};
