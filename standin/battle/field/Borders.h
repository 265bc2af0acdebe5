#pragma once

#include "standin/battle/field/Diplomacy.h"
#include "standin/battle/field/Land.h"

namespace standin {

// On some battlefields only those buildings may be attacked whose land touches the own.
class Borders {
public:
    Borders(const Forces& forces, const Ground& ground, const Diplomacy& diplomacy, const Land& land)
        : forces(forces), ground(ground), diplomacy(diplomacy), land(land)
    {
    }

    bool onlyNeighbours = false;
    bool MayAttack(int64_t side, const Unit& foe) const;
    // Also for those who may shoot at everything that they meet.
    bool IsInReach(const Side& side, const Unit& foe) const;
    // The foes' cities and works on land that touches the side's own.
    std::vector<qv::MapObjId> Reachable(const Side& side) const;

private:
    const Forces& forces;
    const Ground& ground;
    const Diplomacy& diplomacy;
    const Land& land;
};

}
