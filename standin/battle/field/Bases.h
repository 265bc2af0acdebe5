#pragma once

#include "standin/battle/field/Forces.h"
#include "standin/battle/field/Ground.h"

namespace standin {

// Troops in a base or aboard a ship neither see nor are seen. They come out when they are told to, or get an order.
class Bases {
public:
    Bases(Forces& forces, const Ground& ground) : forces(forces), ground(ground) {}

    const Unit& PutInto(Side& side, int32_t weapon, int32_t level, qv::MapObjId house);
    std::vector<const Unit*> In(const qv::MapObjId& house) const;
    void SendOut(Unit& troop);
    // All troops that it carries; a ship keeps its planes.
    void PutDown(const Unit& carrier, const qv::Vector2D& place);
    // Where the units of a base gather from now on. False when it isn't the side's own.
    bool Rally(const Side& side, const qv::MapObjId& base, const qv::Vector2D& place);

    void Refill(const qv::MapObjId& troop);
    void Raise(const qv::MapObjId& troop, int32_t level);
    // Takes a share of what it can stand.
    void Hurt(const qv::MapObjId& id, float share);

private:
    Forces& forces;
    const Ground& ground;
};

}
