#pragma once

#include "standin/battle/field/Fights.h"
#include "standin/battle/field/Land.h"

namespace standin {

// What only some kinds of unit do: they dig in, dive, bombard a place, land troops or march in haste.
class Behaviours {
public:
    Behaviours(Forces& forces, const Land& land, Bases& bases, Marches& marches, Fights& fights, Works& works)
        : forces(forces), land(land), bases(bases), marches(marches), fights(fights), works(works)
    {
    }

    // By the constants of MapObjState; at once where the place is (0, 0).
    void Begin(Side& side, const qv::MapObjId& id, int32_t behaviour, const qv::Vector2D& place);
    // Artillery stays where it is, whatever it is to shell.
    bool IsOutOfRange(Side& side, const qv::MapObjId& id, int32_t behaviour, const qv::Vector2D& place) const;
    // At the place that the unit was sent to for it.
    void Arrive(Unit& unit, int32_t behaviour, const qv::Vector2D& place);
    void End(Side& side, const qv::MapObjId& id);
    // A march or an assault has begun. Some kinds of unit show it, and can break it off.
    void Hurry(Side& side, const qv::MapObjId& id);

private:
    void Bombard(Side& side, Unit& gun, const qv::Vector2D& place);
    void DigIn(Unit& unit);

    Forces& forces;
    const Land& land;
    Bases& bases;
    Marches& marches;
    Fights& fights;
    Works& works;
};

}
