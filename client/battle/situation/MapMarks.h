#pragma once

#include "client/names.h"
#include "toolkit/design/Picture.h"
#include "toolkit/stage/Node.h"

#include <array>
#include <map>
#include <string>
#include <vector>

// Small pictures all over a map. Thousands of them cost no more than drawing them.
class MapMarks : public ui::Node {
public:
    // The first four are what the player can choose to see.
    enum Layer { City, Marking, SpecialCity, Npc, Vote, LayerCount };

    static Ref<MapMarks> Create(Ref<ui::Container> map);

    void Clear(Layer layer) { _marks[layer].clear(); }
    // At a place of the map, from (0, 0) at the bottom left to (1, 1). The picture is one of the maps'.
    void Add(Layer layer, const std::string& picture, Vector2 place, Vector2 shift = {});
    void SetShown(Layer layer, bool isShown) { _hidden[layer] = !isShown; }
    size_t Count(Layer layer) const { return _marks[layer].size(); }

    void Draw(engine::Canvas& canvas) override;

private:
    struct Mark {
        const ui::Picture* picture;
        Vector2 place, shift;
    };

    std::map<std::string, ui::Picture> _pictures;
    std::array<std::vector<Mark>, LayerCount> _marks;
    std::array<bool, LayerCount> _hidden{};
};
