#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>
#include <unordered_map>
#include <vector>

class Actor;

// Files the map's objects by squares, so that asking who is near looks at those few alone.
class ActorGridManager {
public:
    void AddObj(Actor& actor);
    void RemObj(Actor& actor);
    // It has moved.
    void UpdateObj(Actor& actor);
    // Appends all that are nearer than the range, on the map's plane.
    void GetObj(engine::Vector3 centre, int32_t range, std::vector<Actor*>& found) const;

private:
    static constexpr int32_t GROUP_SIZE = 64;
    static int32_t GetPlace(float coordinate);
    static uint64_t GetGroupID(int32_t column, int32_t row);

    std::unordered_map<uint64_t, std::vector<Actor*>> groups;
};
