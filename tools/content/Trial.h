#pragma once

#include "toolkit/design/Design.h"
#include "toolkit/stage/Container.h"

#include <functional>
#include <string>
#include <vector>

namespace content {

// Lays a design out once more as players will see it: with texts three times as long, numbers of seven digits and full
// lists, on each page, at 16:9 and 20:9. Tells of each node that then leaves its parent, covers another or breaks
// inside a word, once. What lies over each other with the designed texts too is meant so.
//
// Two attributes of a design say more: most="99" is the longest text that a node shows, or the most rows of a list;
// untried="why" leaves out a node with all that stands in it.
void TryLongTexts(const ui::Design& design, const ui::Ref<ui::Container>& made,
                  const std::function<void(int line, const std::string& fault)>& tell);

// A text that players of this language can't read: cut off (0 pixels), or written smaller than 22 pixels on a screen of
// 1600 by 900.
struct Unreadable {
    // Where it is designed, which may be in another design within the tried one.
    const ui::Design* element;
    int line;
    bool isWithinOther;
    std::string text;
    float pixels;
};

// The texts that a node with says="tgoods.name" may show: those that this column names.
using TextsOf = std::function<std::vector<std::string>(const std::string& column)>;

// Looks at each page in the language that is set.
void TryToRead(const ui::Design& design, const ui::Ref<ui::Container>& made, const TextsOf& textsOf,
               const std::function<void(const Unreadable&)>& tell);

}
