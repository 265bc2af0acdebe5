#pragma once

#include "client/names.h"
#include "engine/maths/Colour.h"
#include "engine/object/Object.h"

// What a terrain model does to the ground under it. In its .prefab file:
//
//     object Ter_shan_01
//         GroundLook height=30 colour=#8b8474
class GroundLook : public Component {
public:
    // Above or below the plain, in the middle of a block.
    float height = 0;
    Colour colour{0.45f, 0.52f, 0.3f, 1};
};
