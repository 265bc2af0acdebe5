#pragma once

#include "client/battle/map/FacilitySize.h"
#include "client/names.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace qv {
struct Vector2D;
}

// Where in a part of the map a kind of facility may stand, in squares of 8 logic units.
class PlacementGrid {
public:
    static constexpr int32_t Blocks = 32, Squares = Blocks * 8;

    // The higher ones are told first.
    enum Reason : uint8_t { Free, Bound, Terrain, Relation, Army, Build };

    void SetFacility(int32_t weaponId);
    // From that block on.
    void Fill(int32_t column, int32_t row);

    Reason At(int32_t x, int32_t z) const { return _squares[x + static_cast<size_t>(z) * Squares]; }
    // For all squares that the facility would cover, anywhere on the map.
    Reason WhyNot(const Vector2D& middle) const;

private:
    // A part of the map, in squares from its corner.
    struct Part {
        int32_t left, bottom, width, depth;

        static Part Around(const Vector2D& middle, FacilitySize size);
        Part Shared(const Part& other) const;
        template <class Visit>
        void ForSquares(Visit visit) const;
    };

    // Row by row.
    std::vector<Reason> Look(const Part& part) const;
    Reason OfLand(int32_t column, int32_t row) const;
    // What stands there and is in the way, with the squares that it covers.
    template <class Take>
    void ForObjects(const Part& part, Take take) const;

    // What the facility needs.
    std::vector<int32_t> mapTerrainNeedList, domainNeedList;
    FacilitySize _size;
    // What the facility stops: troops of that kind are in its way.
    int32_t _blockId = 0;
    std::vector<Reason> _squares = std::vector<Reason>(static_cast<size_t>(Squares) * Squares);
};
