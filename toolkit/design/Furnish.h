#pragma once

#include "toolkit/design/Design.h"

namespace ui {

// Turns the short ways of a design into the nodes that they stand for: a button into its icon and title, a window into
// its title bar and content, tabs into buttons. And gives every node its id.
void Furnish(Design& component);

// Elements that are no nodes: controllers, transitions, values of pages.
bool IsNodeKind(const Design& element);
// Rows, columns, stacks and grids: what stands in them are children of the component around them.
bool IsGroupKind(const Design& element);

}
