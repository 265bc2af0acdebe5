#pragma once

#include <cstdint>
#include <string>

namespace standin {

// What a written answer can say of the player who asks, and of the time: $roleName, $gold, now.
struct Facts {
    int64_t now = 0; // milliseconds since 1970 (UTC)
    int64_t roleId = 1;
    std::string roleName = "Commander";
    int64_t gold = 0, gem = 0, crystal = 0;
    int32_t level = 1, experience = 0, score = 0, scoreLevel = 0;
    std::string gangName = "--"; // as rankings say that there is none
    std::string head;
    int32_t headFrame = 0;
    std::string (*headOf)(int64_t roleId) = nullptr; // of others
};

}
