#pragma once

#include "standin/battle/field/Forces.h"

namespace standin {

// For a while nobody can attack a side's cities.
class Shields {
public:
    explicit Shields(Forces& forces) : forces(forces) {}

    void Raise(Side& side, int64_t seconds);
    static int64_t SecondsLeft(const Side& side);
    static int64_t SecondsLeft(const Unit& city);
    static bool Covers(const Unit& city) { return !city.state.objAttr.nbuffs.empty(); }
    // Cities get new owners, and whoever comes later hears what is left.
    void Update(Unit& city);

private:
    Forces& forces;
};

}
