#pragma once

#include "client/names.h"
#include "engine/maths/Colour.h"
#include "toolkit/stage/Node.h"

#include <map>
#include <memory>

namespace engine {
class Texture;
}
namespace qv {
struct MapDataSet;
}

// The territories of a battlefield, each in a colour of its own. A new colour wipes over the old one from the left.
class SituationMap : public ui::Node {
public:
    void SetMap(std::shared_ptr<const MapDataSet> data);
    // Territories that are not named here are white. One that keeps its colour stays as it is.
    void Paint(const std::map<int32_t, Colour>& colours, double seconds);
    // Where a territory lies, in this node's space.
    Vector2 PlaceOf(int32_t territory) const;

    void Draw(Canvas& canvas) override;

private:
    // Its shape within the texture, and its place on the map, both in cells from the top left.
    struct Area {
        Rect shape, place;
        Colour from{}, to{};
        double begin = 0, end = 0; // of the wipe
    };
    Area Measure(const std::vector<int32_t>& cells) const;
    void MakeTexture();

    std::shared_ptr<const MapDataSet> _data;
    std::map<int32_t, Area> _areas;
    std::shared_ptr<Texture> _shapes; // white, side by side
};
