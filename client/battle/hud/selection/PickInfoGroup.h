#pragma once

#include "client/battle/select/PickInfo.h"

#include <vector>

// Selected objects of one weapon type and one relation to the player.
struct PickInfoGroup {
    DiplomacyType diplomacy;
    int32_t weaponType;
    std::vector<PickInfo> pis;
    bool isGroup = true; // else it stands for the one object

    // The player's own first, enemies last. When all are of one kind, each object is a group of its own.
    static std::vector<PickInfoGroup> Of(const std::vector<PickInfo>& selections);
};
