#pragma once

#include "engine/maths/Rect.h"
#include "engine/maths/Vector.h"
#include "engine/object/Signal.h"

#include <cstdint>
#include <map>
#include <unordered_map>
#include <unordered_set>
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

    // Watches an area of the map, by a number of the caller's, or moves the one that it watches: tells who comes into
    // it and who is outside. By whole squares: it's meant for large areas.
    void UpdateCustomRange(int32_t type, const engine::Rect& area);
    engine::Signal<int32_t, Actor&> OnObjEnterRange, OnObjLeaveRange;

private:
    static constexpr int32_t GROUP_SIZE = 64;
    struct CustomRange {
        engine::Rect area;
        std::unordered_set<uint64_t> inside;

        // Whether the square has come in or gone out.
        bool Update(uint64_t group);
    };
    static int32_t GetPlace(float coordinate);
    static uint64_t GetGroupID(int32_t column, int32_t row);
    void RaiseRange(int32_t type, Actor& actor);

    std::unordered_map<uint64_t, std::vector<Actor*>> _groups;
    std::map<int32_t, CustomRange> m_customRange;
};
