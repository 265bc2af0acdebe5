#pragma once

#include "client/names.h"
#include "engine/maths/Vector.h"
#include "protocol/codec/Map.h"

#include <string>

// A decoration of the map that does something by itself: one of its model's components.
class IActiveDeco {
public:
    virtual ~IActiveDeco() = default;

    // What the map tells of this one.
    virtual void InitActiveDeco(const Map<std::string, std::string>& paramMap, Vector3 scale) = 0;
};
