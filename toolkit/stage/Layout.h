#pragma once

#include "toolkit/stage/Container.h"

namespace ui {

// Works out sizes and places. Nothing is laid out before somebody asks for a place or a size or draws, and then only
// what has changed and what depends on it.
class Layout {
public:
    // Up to date after this: the node and everything that it shares a tree with.
    static void Settle(const Node& node);

    // The size that a node wants when so much width is there.
    static Vector2 SizeOf(Node& node, float width);
    static void Put(Node& node, Vector2 place, Vector2 size);

    // The children of a component, or of one of its groups, in this flow.
    static Vector2 Measure(const Flow& flow, const Container& parent, const Group* group, float width);
    static void Arrange(const Flow& flow, const Container& parent, const Group* group, Vector2 size);
    // Columns of a grid, where it says no number: as many of this width as there is room for.
    static int ColumnsOf(const Flow& flow, float room, float width);

    // "top right", "centre", "fill".
    static void ReadAnchors(std::string_view words, Placing& placing);
};

}
