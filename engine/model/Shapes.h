#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Mesh;

// Solid shapes told in lines of text, from which one mesh is made:
//
//     box 2.4 0.7 4.2 at 0 0.8 0 top 2 3.4 #6b7446
//     cylinder 0.8 0.3 at 1.2 0.4 1.5 turn 0 0 90 mirror #202020
//
// A line begins with the shape and its sizes:
//     box WIDTH HEIGHT DEPTH          upright, with the depth from south to north
//     cylinder DIAMETER HEIGHT        a cone with "top 0"
//     prism SIDES DIAMETER HEIGHT
//     ball DIAMETER                   or an egg with three sizes
// and goes on with any of these:
//     at X Y Z                        where its middle stands
//     turn PITCH YAW ROLL             about its middle
//     top WIDTH [DEPTH]               the size at its upper end
//     lean X Z                        how far the upper end stands aside
//     mirror                          once more on the other side, at -X
//     round                           soft edges between its sides, as cylinders have
//     open                            without its ends, where other shapes hide them
//     team                            takes the colour of the owner's side
//     #RRGGBB
//
// Throws with the line when it can't be read. Equal texts give the same mesh.
std::shared_ptr<Mesh> MakeShapes(std::string_view text);

}
