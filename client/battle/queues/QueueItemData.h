#pragma once

#include "protocol/messages/common/map.h"

#include <cstdint>
#include <string>

// What a building's queue makes. The numbers are those of QuickFunction.
enum class QuickType : int32_t { Build = 1, BuildUpLevel, ArmyForm, ArmySupply, ArmyAugment, Armament, Supplies };

// An entry of such a queue.
struct QueueItemData {
    int32_t index = 0; // in the server's queue, 0 is in work
    int32_t id = 0;    // what is made; 0: nothing
    std::string name;
    std::string iconName;
    float costTime = 0; // seconds
    QuickType quickType = QuickType::Build;
    qv::MapObjId army;         // that is refilled or expanded
    int32_t level = 0;         // of a unit
    bool hasOtherSkin = false; // the unit fights like another skin than the one that it shows
};
