#pragma once

#include "toolkit/design/Design.h"

#include <map>
#include <string>

namespace content {

// Pieces that many designs are made of. What <price .../> stands for is told once, in blocks/:
//
//     <block name="price" bind="" icon="coin">
//         <row gap="10" across="centre"><image icon="$icon" size="34 34"/><text bind="$bind" style="number"/></row>
//     </block>
//
// They are written out while building: the design then holds nodes of its own, which its class binds and names as it
// likes.
class Blocks {
public:
    // Throws when there is one of that name.
    void Add(const ui::Design& block);
    // Throws with the line when blocks stand for themselves.
    void WriteOut(ui::Design& design) const;

private:
    using Design = ui::Design;

    void WriteOut(Design& element, std::vector<Design>& controllers, int depth) const;
    static Design Make(const Design& block, const Design& use);

    std::map<std::string, Design, std::less<>> blocks;
};

// The text that reads as this design.
std::string ToXml(const ui::Design& design);

}
