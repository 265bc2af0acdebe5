#pragma once

#include "protocol/messages/common/map.h"

#include <cstdint>
#include <initializer_list>
#include <vector>

namespace qv {
struct MapDefine;
}

namespace standin {

// Where one can go on the map, and the shortest ways there.
class Ways {
public:
    // Everywhere.
    Ways() = default;
    // Over blocks of these terrain models.
    Ways(const qv::MapDefine& map, std::initializer_list<uint8_t> models);

    // This place, or the nearest one that is open.
    qv::Vector2D Nearest(const qv::Vector2D& place) const;
    // Each place at which it turns, and its end. It leads around what is closed. Where no way does, it crosses as
    // little of that as it can.
    std::vector<qv::Vector2D> Find(const qv::Vector2D& from, const qv::Vector2D& to) const;

private:
    bool IsOpen(const qv::Vector2D& place) const;
    // Of a straight line: its length, and much more where it is closed.
    float CostOf(const qv::Vector2D& from, const qv::Vector2D& to) const;
    size_t BlockAt(const qv::Vector2D& place) const;
    qv::Vector2D MiddleOf(size_t block) const;

    int32_t side = 0; // of the map, in blocks
    std::vector<uint8_t> open;
};

}
