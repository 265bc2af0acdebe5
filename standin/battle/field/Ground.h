#pragma once

#include "standin/battle/field/Ways.h"

#include <set>
#include <string>
#include <utility>
#include <vector>

namespace qv {
struct MapDataSet;
struct MapDefine;
}

namespace standin {

enum class Branch : int32_t;

// What the map has to offer.
struct Ground {
    struct Territory {
        int32_t id;
        int32_t area; // of those that players start from
        qv::Vector2D place;
        bool isCity;
        std::string name{};
    };
    static constexpr int32_t CityKind = 1; // in the upper four bits of a territory's id

    explicit Ground(const qv::MapDataSet& map);
    explicit Ground(std::vector<Territory> territories) : territories(std::move(territories)) {}

    std::vector<Territory> territories;
    std::vector<qv::Vector2D> waters{};              // blocks that are open on all sides
    std::vector<qv::Vector2D> roadsteads{};          // corners of blocks around which a ship has room
    std::vector<qv::Vector2D> meadows{};             // the middles of blocks on which one can build
    std::set<std::pair<int32_t, int32_t>> rough{};   // blocks with sea or mountains in them or beside them
    std::set<std::pair<int32_t, int32_t>> borders{}; // territories that touch, the lower id first
    Ways roads{}, sea{};                             // for troops on land, and for ships

    // The territory at a place, and its area.
    int32_t LandAt(const qv::Vector2D& place) const;
    int32_t AreaAt(const qv::Vector2D& place) const;
    bool IsRough(const qv::Vector2D& place) const;
    // The nearest one at which such units can stand: ships stay on the water, and troops on land.
    qv::Vector2D PlaceFor(Branch branch, const qv::Vector2D& place) const;
    // The nearest place on which one can build.
    qv::Vector2D MeadowAt(const qv::Vector2D& place) const;
    // The nearest place for a ship: here, when this is water.
    qv::Vector2D WaterAt(const qv::Vector2D& place) const;

private:
    void FindBorders(const qv::MapDefine& map);
};

}
