#pragma once

#include "standin/battle/field/Borders.h"
#include "standin/battle/field/Engineers.h"

namespace standin {

// What a player has on his screen: he hears of units that come into it and leave it.
class Sight {
public:
    Sight(Forces& forces, const Borders& borders, const Engineers& engineers)
        : forces(forces), borders(borders), engineers(engineers)
    {
    }

    // Everything in view, from now on also what changes. A new connection takes the place of the last.
    void Show(Side& side, std::weak_ptr<Peer> player, const qv::ViewParam& view);
    void Look(Side& side, const qv::MapId& map, const qv::ViewParam& view, bool isFirst);
    // Something beside the units has changed there.
    void LookAgain(Side& side) { Look(side, {1, 1}, qv::ViewParam(side.view), false); }
    // Units walk in and out.
    void Pass();

private:
    Forces& forces;
    const Borders& borders;
    const Engineers& engineers;
};

}
